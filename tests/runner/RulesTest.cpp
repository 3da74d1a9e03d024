#include "runner/Links.h"
#include "runner/Placement.h"
#include "runner/WindowChannels.h"

#include <gtest/gtest.h>

using namespace runner;
using namespace std::string_view_literals;

// A link is taken with all that follows it. Whoever receives it removes what doesn't belong to it.
TEST(Links, areFoundInACommandLine)
{
    EXPECT_EQ(deepLinkIn(LR"("tavu://room/42" --more)"sv), LR"(tavu://room/42" --more)");
    EXPECT_EQ(deepLinkIn("a tavu://1 tavu://2"sv), "tavu://1 tavu://2");
    EXPECT_EQ(deepLinkIn("TAVU://room/42 https://tavu/"sv), "");
}

TEST(Links, loseTheQuotesAroundThem)
{
    EXPECT_EQ(trimForwardedLink(R"(" tavu://room/42/" )"), "tavu://room/42");
    EXPECT_EQ(trimForwardedLink("/tavu://"), "/tavu:");
    EXPECT_EQ(trimForwardedLink(R"( "" )"), "");
    EXPECT_EQ(trimForwardedLink(""), "");
}

TEST(Links, areWrittenWithoutTheirSecrets)
{
    EXPECT_EQ(withoutQuery("tavu://apple-callback?code=1#x"sv), "tavu://apple-callback");
    EXPECT_EQ(withoutQuery(L"--a tavu://done#id_token=1"sv), L"--a tavu://done");
    EXPECT_EQ(withoutQuery("tavu://room/42"sv), "tavu://room/42");
}

TEST(Placement, followsTheMonitor)
{
    EXPECT_EQ(scaled(windowLeft, 144), 15);
    EXPECT_EQ(scaled(windowLeft, 120), 12);
    EXPECT_EQ(scaled(windowWidth, 120), 1600);

    EXPECT_EQ(fitted({15, 1920}, {0, 2560}), (Span{15, 1920}));
    EXPECT_EQ(fitted({15, 1920}, {0, 1920}), (Span{0, 1920})) << "moved";
    EXPECT_EQ(fitted({15, 1080}, {0, 1008}), (Span{0, 1008})) << "cut";
    EXPECT_EQ(fitted({10, 720}, {40, 1040}), (Span{40, 720})) << "below a taskbar at the top";
}

TEST(Caption, hasLegibleText)
{
    EXPECT_NEAR(luminance({25, 118, 210}), 0.395, 0.001);
    EXPECT_EQ(captionTextColor({25, 118, 210}).red, 255);
    EXPECT_EQ(captionTextColor({127, 127, 127}).red, 255);
    EXPECT_EQ(captionTextColor({128, 128, 128}).red, 0);
}

TEST(Badge, isARedDot)
{
    const char *rows[badgeSize] = {
        "................", "........#.......", ".....#######....", "....#########...",
        "...###########..", "..#############.", "..#############.", "..#############.",
        ".###############", "..#############.", "..#############.", "..#############.",
        "...###########..", "....#########...", ".....#######....", "........#.......",
    };
    BadgePixels pixels = badgePixels();
    for (size_t i = 0; i < pixels.size(); ++i)
        EXPECT_EQ(pixels[i], rows[i / badgeSize][i % badgeSize] == '#' ? 0xFFFF0000u : 0u) << i;
}
