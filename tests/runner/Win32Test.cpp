// What the program does with Windows' own messages and attributes.
#include "Program.h"

#include <gtest/gtest.h>
#include <windows.h>

// Attributes 35 and 36 are the colours of the title bar and its text, as 0x00BBGGRR. 20 tells that it is dark.
TEST(Win32, tintsTheTitleBar)
{
    Program program;
    program.next();
    EXPECT_EQ(program.ask("call tavuapp/titlebar setTitleBarColor r=25 g=118 b=210"), "success");
    EXPECT_EQ(program.ask("attribute 35"), "00d27619");
    EXPECT_EQ(program.ask("attribute 36"), "00ffffff");
    EXPECT_EQ(program.ask("call tavuapp/titlebar resetTitleBarColor"), "success");
    EXPECT_EQ(program.ask("attribute 35"), "ffffffff");
    EXPECT_EQ(program.ask("attribute 36"), "ffffffff");
}

TEST(Win32, putsABadgeOnTheTaskbarButton)
{
    Program program;
    program.next();
    EXPECT_EQ(program.ask("call tavuapp/taskbar_badge setBadge count=3 requestAttention=true"), "success");
    EXPECT_EQ(program.ask("overlay"), "16x16 00000000 ffff0000 [New notifications]");
    EXPECT_EQ(program.ask("call tavuapp/taskbar_badge setBadge count=0"), "success");
    EXPECT_EQ(program.ask("overlay"), "none []");
}

TEST(Win32, followsTheSystemsTheme)
{
    auto key = L"Software\\Microsoft\\Windows\\CurrentVersion\\Themes\\Personalize";
    auto setLight = [&](DWORD light) {
        RegSetKeyValueW(HKEY_CURRENT_USER, key, L"AppsUseLightTheme", REG_DWORD, &light, sizeof light);
    };
    DWORD before = 1, size = sizeof before;
    RegGetValueW(HKEY_CURRENT_USER, key, L"AppsUseLightTheme", RRF_RT_REG_DWORD, nullptr, &before, &size);

    setLight(0);
    Program program;
    program.next();
    EXPECT_EQ(program.ask("attribute 20"), "00000001");
    setLight(1);
    EXPECT_EQ(program.ask("theme"), "00000000");
    setLight(before);
}

TEST(Win32, fitsTheWindowToItsMonitor)
{
    Program program;
    program.next();
    EXPECT_EQ(program.ask("view"), "fills the window");
    EXPECT_EQ(program.ask("move"), "960x540");
    EXPECT_EQ(program.ask("view"), "fills the window");
}

TEST(Win32, takesOnlyWholeLinks)
{
    Program program;
    program.next();
    HWND window = FindWindowW(nullptr, L"Tavu");
    wchar_t link[] = L"tavu://room/42";
    auto send = [&](ULONG_PTR tag, DWORD size, void *data) {
        COPYDATASTRUCT record{tag, size, data};
        return SendMessageW(window, WM_COPYDATA, 0, reinterpret_cast<LPARAM>(&record));
    };
    constexpr ULONG_PTR tag = 0x54415655; // "TAVU": by it the program knows links from its own second start

    EXPECT_FALSE(send(tag, sizeof link - 1, link)) << "half a character";
    EXPECT_FALSE(send(tag, sizeof link - 2, link)) << "no end";
    wchar_t broken[] = {L'a', 0xD800, 0};
    EXPECT_FALSE(send(tag, sizeof broken, broken)) << "no valid text";
    EXPECT_TRUE(send(tag, sizeof link, link));
    EXPECT_EQ(program.next(), "tavuapp/deeplink onDeepLink [tavu://room/42]");

    send(tag, 0, nullptr);
    EXPECT_EQ(program.next(), "copied data for the engine");
    send(1, sizeof link, link);
    EXPECT_EQ(program.next(), "copied data for the engine");
    EXPECT_EQ(program.ask("frame"), "drawn");
}

TEST(Win32, restoresTheWindowForASecondStart)
{
    Program first;
    first.next();
    first.ask("frame");
    HWND window = FindWindowW(nullptr, L"Tavu");
    ShowWindow(window, SW_MINIMIZE);
    ASSERT_TRUE(IsIconic(window));
    Program second;
    EXPECT_EQ(second.exitCode(), 0);
    EXPECT_FALSE(IsIconic(window));
}

// The test is the first program here, one without a window: it is ending, or another user's.
TEST(Win32, waitsForOneThatIsEnding)
{
    HANDLE mutex = CreateMutexW(nullptr, TRUE, L"Global\\TavuApp_SingleInstance_Mutex");
    Program second;
    Sleep(300);
    ReleaseMutex(mutex);
    CloseHandle(mutex);
    EXPECT_EQ(second.next(), "start");
}

TEST(Win32, saysThatSomebodyElseHasItOpen)
{
    HANDLE mutex = CreateMutexW(nullptr, TRUE, L"Global\\TavuApp_SingleInstance_Mutex");
    Program second;
    while (!second.closeMessage())
        Sleep(100);
    EXPECT_EQ(second.exitCode(), 0);
    ReleaseMutex(mutex);
    CloseHandle(mutex);
}
