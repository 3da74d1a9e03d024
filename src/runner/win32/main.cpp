#include "MainWindow.h"
#include "Text.h"
#include "runner/DebugOutput.h"
#include "runner/Links.h"
#include "runner/Message.h"
#include "runner/Placement.h"

#include <cstdio>
#include <io.h>
#include <iostream>
#include <optional>
#include <shellapi.h>

using namespace runner;

namespace {

constexpr auto title = L"Tavu";

// Without the program's own name. An argument that isn't valid text becomes an empty one.
std::vector<std::string> commandLineArguments()
{
    std::vector<std::string> arguments;
    int count = 0;
    wchar_t **texts = CommandLineToArgvW(GetCommandLineW(), &count);
    for (int i = 1; texts && i < count; ++i)
        arguments.push_back(toUtf8(texts[i]).value_or(""));
    LocalFree(texts);
    return arguments;
}

// The program joins the console that it was started from, and writes there if the streams lead to it. Without one, under
// a debugger, it opens a console of its own for them. The engine's library is loaded later and shares the streams.
void openConsole()
{
    if (AttachConsole(ATTACH_PARENT_PROCESS) || !IsDebuggerPresent() || !AllocConsole())
        return;
    // A stream that can't be reopened writes where the standard output leads.
    if (!std::freopen("CONOUT$", "w", stdout))
        _dup2(_fileno(stdout), 1);
    if (!std::freopen("CONOUT$", "w", stderr))
        _dup2(_fileno(stdout), 2);
    std::ios::sync_with_stdio();
}

constexpr UINT patience = 5000; // ms; the first one may still be starting

// Whether the window has answered.
bool send(HWND window, UINT message, LPARAM value, DWORD_PTR *answer)
{
    return SendMessageTimeoutW(window, message, 0, value, SMTO_NORMAL, patience, answer) != 0;
}

void sendDeepLink(HWND window, std::wstring_view commandLine)
{
    // The rest of the command line, from the link on. The receiver removes what doesn't belong to it.
    std::wstring link(deepLinkIn(commandLine));
    if (link.empty()) {
        debugLine("TAVU: No tavu:// URL found in command line");
        return;
    }
    debugLine("TAVU: Sending deep link: ", toUtf8(withoutQuery<wchar_t>(link)).value_or(""));
    COPYDATASTRUCT record{deepLinkTag, DWORD((link.size() + 1) * sizeof(wchar_t)), link.data()};
    DWORD_PTR taken = 0;
    send(window, WM_COPYDATA, reinterpret_cast<LPARAM>(&record), &taken);
    debugLine(taken ? "TAVU: SendMessage OK" : "TAVU: SendMessage FAILED");
}

void endProcessOf(HWND window)
{
    DWORD id = 0;
    GetWindowThreadProcessId(window, &id);
    HANDLE process = OpenProcess(PROCESS_TERMINATE | SYNCHRONIZE, FALSE, id);
    if (!process)
        return;
    TerminateProcess(process, 1);
    WaitForSingleObject(process, patience);
    CloseHandle(process);
}

// Returns the running program's window, which it may not have yet. It is null when there is none to be found: then the
// program is another user's. The result is empty when the running program ends meanwhile, which leaves this one the mutex.
std::optional<HWND> findRunning(HANDLE mutex)
{
    constexpr DWORD pause = 100;
    for (DWORD waited = 0; waited < patience; waited += pause) {
        // The class is given, too, as the window of a folder called Tavu has the same title.
        if (HWND window = FindWindowW(MainWindow::className, title))
            return window;
        if (!mutex) // it is another user's, and can't be opened
            Sleep(pause);
        else if (WaitForSingleObject(mutex, pause) != WAIT_TIMEOUT)
            return std::nullopt;
    }
    return nullptr;
}

// False when this program has to start after all: the running one has just ended, or it hangs and the user wants a new
// one.
bool handOver(HANDLE mutex, std::wstring_view commandLine)
{
    debugLine("TAVU: Second instance detected");
    debugLine("TAVU: Command line: ", toUtf8(withoutQuery(commandLine)).value_or(""));
    const std::optional<HWND> found = findRunning(mutex);
    if (!found)
        return false;
    HWND window = *found;
    if (!window) {
        debugLine("TAVU: Could NOT find existing window!");
        tellUser(runsForSomebodyElse);
        return true;
    }
    debugLine("TAVU: Found existing window");
    if (DWORD_PTR answer = 0; !send(window, WM_NULL, 0, &answer)) {
        debugLine("TAVU: The running instance doesn't answer");
        if (!askUser(runsButHangs))
            return true;
        endProcessOf(window);
        if (mutex)
            WaitForSingleObject(mutex, patience); // it is this program's now
        return false;
    }
    if (!commandLine.empty())
        sendDeepLink(window, commandLine);
    if (IsIconic(window))
        ShowWindow(window, SW_RESTORE);
    SetForegroundWindow(window);
    return true;
}

void release(HANDLE mutex)
{
    if (!mutex)
        return;
    ReleaseMutex(mutex);
    CloseHandle(mutex);
}

} // namespace

int WINAPI wWinMain(HINSTANCE, HINSTANCE, PWSTR commandLine, int)
{
    // Agreed: the program runs once on a computer, even when several people are signed in there.
    HANDLE mutex = CreateMutexW(nullptr, TRUE, L"Global\\TavuApp_SingleInstance_Mutex");
    bool isFirst = mutex && GetLastError() != ERROR_ALREADY_EXISTS;
    if (!isFirst && handOver(mutex, commandLine ? commandLine : L"")) {
        release(mutex);
        return 0;
    }

    openConsole();
    (void)CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
    MainWindow window(commandLineArguments());
    if (!window.create(title, {windowLeft, windowTop}, {windowWidth, windowHeight})) {
        window.destroy();
        release(mutex); // another start would else hand its link to this program, which only shows a message
        tellUser(cannotStart);
        return 1;
    }
    window.setQuitWhenDestroyed(true);

    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0) > 0) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    release(mutex);
    CoUninitialize();
    return 0;
}
