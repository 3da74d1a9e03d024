/*
 * Runs the application's test host as a child process and talks with it in lines over its standard
 * input and output. Process hides the system: one version uses Windows handles, the other fork and
 * file descriptors, and both offer the same methods to Program. A reader thread cuts the output
 * into lines and queues them under m_mutex, while next waits on m_changed and takes them from the
 * front. exitCode joins that thread and collects the process, so it can be called only once; the
 * destructor does the same by way of kill if it hasn't happened yet.
 */
#include "Program.h"

#include <chrono>
#include <utility>

#ifdef _WIN32
#include <windows.h>
#else
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>
#endif

namespace {
// Holds for each single wait, not for a whole test.
constexpr auto limit = std::chrono::minutes(2);
}

#ifdef _WIN32

// Takes up to 1024 UTF-16 units. For a longer text the conversion returns 0, and the result is
// empty.
static std::wstring wide(const std::string &text)
{
    wchar_t wide[1024];
    return {wide, size_t(MultiByteToWideChar(CP_UTF8, 0, text.data(), int(text.size()), wide, 1024))};
}

struct Program::Process {
    explicit Process(const std::vector<std::string> &arguments)
    {
        SECURITY_ATTRIBUTES inherited{sizeof inherited, nullptr, TRUE};
        HANDLE childInput, childOutput;
        CreatePipe(&childInput, &m_input, &inherited, 0);
        CreatePipe(&m_output, &childOutput, &inherited, 0);
        // The parent's ends must not be inherited: a child holding the write end of its own input
        // would never see that input end.
        SetHandleInformation(m_input, HANDLE_FLAG_INHERIT, 0);
        SetHandleInformation(m_output, HANDLE_FLAG_INHERIT, 0);

        std::wstring commandLine = L"host\\tavu_app.exe";
        for (const std::string &argument : arguments)
            commandLine += L" \"" + wide(argument) + L'"';
        STARTUPINFOW start{};
        start.cb = sizeof start;
        start.dwFlags = STARTF_USESTDHANDLES;
        start.hStdInput = childInput;
        start.hStdOutput = childOutput;
        start.hStdError = GetStdHandle(STD_ERROR_HANDLE);
        PROCESS_INFORMATION process{};
        CreateProcessW(nullptr, commandLine.data(), nullptr, nullptr, TRUE, 0, nullptr, nullptr, &start, &process);
        m_process = process.hProcess;
        // The parent has to give up the child's ends, or m_output would stay open for writing and
        // read would not notice the child's end.
        for (HANDLE handle : {process.hThread, childInput, childOutput})
            CloseHandle(handle);
    }

    ~Process()
    {
        for (HANDLE handle : {m_process, m_input, m_output})
            CloseHandle(handle);
    }

    size_t read(char *data, size_t size)
    {
        DWORD count = 0;
        return ReadFile(m_output, data, DWORD(size), &count, nullptr) ? count : 0;
    }

    void write(const std::string &text)
    {
        DWORD count;
        WriteFile(m_input, text.data(), DWORD(text.size()), &count, nullptr);
    }

    void kill() { TerminateProcess(m_process, 99); }
    // There is no SIGTERM to send here, so this ends the process at once, with code 99.
    void terminate() { kill(); }

    bool closeMessage()
    {
        WaitForInputIdle(m_process, DWORD(std::chrono::milliseconds(limit).count()));
        HWND message = FindWindowW(L"#32770", L"Tavu"); // the class of all dialogs
        return message && PostMessageW(message, WM_CLOSE, 0, 0);
    }

    int wait()
    {
        DWORD code = 0;
        WaitForSingleObject(m_process, INFINITE);
        GetExitCodeProcess(m_process, &code);
        return int(code);
    }

private:
    HANDLE m_process, m_input, m_output;
};

#else

struct Program::Process {
    explicit Process(const std::vector<std::string> &arguments)
    {
        std::vector<char *> parts{const_cast<char *>("host/tavu_app")};
        for (const std::string &argument : arguments)
            parts.push_back(const_cast<char *>(argument.c_str()));
        parts.push_back(nullptr);
        int input[2], output[2];
        // O_CLOEXEC keeps a second Program's child from inheriting the pipes of the first, which
        // would hold them open. The copies made by dup2 don't carry the flag and survive execv.
        if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0)
            std::abort();
        m_process = fork();
        if (m_process == 0) {
            dup2(input[0], STDIN_FILENO);
            dup2(output[1], STDOUT_FILENO);
            execv(parts[0], parts.data());
            _exit(127);
        }
        close(input[0]);
        close(output[1]);
        m_input = input[1];
        m_output = output[0];
    }

    ~Process()
    {
        close(m_input);
        close(m_output);
    }

    size_t read(char *data, size_t size)
    {
        auto count = ::read(m_output, data, size);
        return count > 0 ? size_t(count) : 0;
    }

    void write(const std::string &text) { (void)!::write(m_input, text.data(), text.size()); }
    void kill() { ::kill(m_process, SIGKILL); }
    void terminate() { ::kill(m_process, SIGTERM); }

    bool closeMessage()
    {
        // The key is only pressed: that closes the window, and releasing it there would fail.
        return std::system("timeout 120 xdotool search --sync --onlyvisible --name '^Tavu$' keydown Return") == 0;
    }

    // Gives -1 for a process ended by a signal, as after kill.
    int wait()
    {
        int status = 0;
        waitpid(m_process, &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

private:
    pid_t m_process;
    int m_input, m_output;
};

#endif

Program::Program(const std::vector<std::string> &arguments)
    : m_process(std::make_unique<Process>(arguments)), m_reader([this] { readLines(); })
{}

Program::~Program()
{
    // A joinable reader means that exitCode hasn't run yet.
    if (m_reader.joinable())
        kill();
}

void Program::readLines()
{
    // Keeps an unfinished line between reads: "suc" and then "cess\n" give one "success". What is
    // left without a line break at the end is dropped.
    std::string rest;
    char data[4096];
    // Reads without the lock, so that next can take lines while this thread waits for output.
    while (size_t size = m_process->read(data, sizeof data)) {
        std::lock_guard lock(m_mutex);
        for (char c : std::string_view(data, size)) {
            if (c == '\n')
                m_lines.push_back(std::exchange(rest, {}));
            else if (c != '\r')
                rest += c;
        }
        m_changed.notify_all();
    }
    std::lock_guard lock(m_mutex);
    m_ended = true;
    m_changed.notify_all();
}

void Program::tell(const std::string &command)
{
    m_process->write(command + '\n');
}

std::string Program::ask(const std::string &command)
{
    tell(command);
    // Returns the oldest line in the queue, so earlier lines must have been taken before.
    return next();
}

std::string Program::next()
{
    std::unique_lock lock(m_mutex);
    if (!m_changed.wait_for(lock, limit, [this] { return m_ended || !m_lines.empty(); }))
        return "nothing";
    // Reached only after the output has ended; lines still queued are handed out before "end".
    if (m_lines.empty())
        return "end";
    std::string line = std::move(m_lines.front());
    m_lines.pop_front();
    return line;
}

int Program::exitCode()
{
    {
        // The output ends when the program does.
        std::unique_lock lock(m_mutex);
        // Killing a program that exceeds the limit closes its output, which lets the join below
        // return. The lock is released before that, because the reader needs it to finish.
        if (!m_changed.wait_for(lock, limit, [this] { return m_ended; }))
            m_process->kill();
    }
    m_reader.join();
    return m_process->wait();
}

bool Program::closeMessage()
{
    return m_process->closeMessage();
}

void Program::terminate()
{
    m_process->terminate();
}

void Program::kill()
{
    m_process->kill();
    exitCode();
}
