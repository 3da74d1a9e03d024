// Opens the control panel on lists of 100 and of 10,000 entries, scrolls through them and searches the members. Prints
// the time for each entry, how many cards existed at once, and how much memory is taken after each ten openings.
#include "admin/AdminPanel.h"
#include "admin/AdminPanelDoor.h"
#include "admin/AdminWorld.h"
#include "admin/RoomMembers.h"
#include "base/Assets.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "ui/Fonts.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QElapsedTimer>
#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

#include <cstdio>
#include <malloc.h>

using namespace std::chrono_literals;

namespace {

// Real dialogs that also tell what they show.
class SeenDialogs : public Dialogs
{
public:
    SeenDialogs() : Dialogs(nullptr) {}
    Task<std::optional<QVariant>> showAppDialog(QString view, QVariantMap values) override
    {
        // Window::open() uses this pointer right after it has asked for the panel, so it's set
        // here, before the dialog is shown.
        panel = values["panel"].value<AdminPanel *>();
        return Dialogs::showAppDialog(view, values);
    }
    // Becomes null by itself when the panel is deleted, which is how Window::close() knows that
    // the panel is gone.
    QPointer<AdminPanel> panel;
};

// The same array serves as the online users and as the members, so both tabs get `count` entries.
// The bans are a list of their own with equally many.
QJsonObject dashboard(int count)
{
    QJsonArray users, bans;
    for (int i = 1; i <= count; ++i) {
        const QString number = QString::number(i);
        users << QJsonObject{{"user_id", i},
                             {"display_name", "عضو " + number},
                             {"ip_code", "0A" + number},
                             {"google_id", "2099" + number},
                             {"country", "المغرب"},
                             {"duration_text", "12 د"},
                             {"tp", i % 3}};
        bans << QJsonObject{{"id", i}, {"display_name", "عضو " + number}, {"created_at", "2026-12-29 20:16:00"}};
    }
    return {{"success", true},
            {"online_users", users},
            {"members", QJsonObject{{"members", users}}},
            {"bans", QJsonObject{{"device_bans", bans}}}};
}

// The order of the members matters, as they are built from top to bottom: the folder has to exist
// before the pictures take its path, and `shown`, `seen` and `files` before the door gets them.
struct Window : AdminWorld {
    Window()
    {
        texts.setLocale("ar");
        view.engine()->addImportPath("qrc:/qt/qml");
        QQmlComponent component(view.engine());
        // The root item makes itself the host of the dialogs as soon as it is complete, so this
        // has to happen before the first open().
        component.setData(
            "import QtQuick; import Tavu.Ui; Item { id: host; Component.onCompleted: Dialogs.host = host }", {});
        view.setContent({}, nullptr, component.create());
        // The root item takes the size of the window, so the 1280 by 720 below decide how many
        // cards are in sight.
        view.setResizeMode(QQuickView::SizeRootObjectToView);
        view.resize(1280, 720);
        view.show();
    }

    // Expects that the dialog is shown before openers.open() returns, as the panel is used in the
    // next line. Grabbing the window draws a frame at once, so whoever times this call also times
    // the drawing.
    void open(const QString &tab)
    {
        openers.open("admin_panel");
        seen.panel->open(tab);
        view.grabWindow();
    }

    void close()
    {
        seen.dismissAll();
        // Waiting runs the event loop, in which the panel can be deleted. Only then does this
        // return, so that the end of one opening doesn't count in the time of the next.
        while (seen.panel)
            QTest::qWait(10);
    }

    // The items that exist: those in sight, and some just beyond.
    QList<QQuickItem *> items(const char *type) const
    {
        // Walks the tree with a stack. The last child is looked at first, so the order of the
        // result isn't that of the children. What is below an invisible item is left out with it.
        QList<QQuickItem *> all{view.contentItem()}, found;
        while (!all.isEmpty()) {
            QQuickItem *item = all.takeLast();
            if (!item->isVisible())
                continue;
            // The name of a type that is written in QML ends with a number.
            if (item->inherits(type) || QByteArray(item->metaObject()->className()).startsWith(type))
                found << item;
            all << item->childItems();
        }
        return found;
    }

    Theme theme{settings};
    QTemporaryDir folder;
    Pictures pictures{http, clock, folder.path()};
    SeenDialogs seen;
    const Ui shown{clock, texts, seen, notices, openers, navigator, changes};
    ScriptedFilePicker files;
    AdminPanelDoor adminPanelDoor{shown, api, room, files};
    // Declared last and so destroyed first, while the theme, the pictures and the dialogs still
    // exist.
    QQuickView view;
};

// Leaves the panel open, so that its cards can be counted.
double openingTime(Window &window, int count)
{
    window.replies["get_admin_dashboard"] = dashboard(count);
    double best = 1e9;
    // The shortest of ten rounds counts, which leaves out what only the first one has to do, such
    // as loading the QML.
    for (int round = 0; round < 10; ++round) {
        window.http.requests.clear();
        QElapsedTimer timer;
        timer.start();
        window.open("online");
        // Microseconds for the whole opening. main() divides them by the number of entries.
        best = std::min(best, timer.nsecsElapsed() / 1000.0);
        if (round < 9)
            window.close();
    }
    return best;
}

// Returns the microseconds from one typed letter until its results are drawn.
double searchTime(Window &window, int count)
{
    window.replies["get_admin_dashboard"] = dashboard(count);
    window.open("members");
    // The tab has to be open by now, as the content is taken to be the list of members.
    auto *members = qobject_cast<RoomMembers *>(window.seen.panel->content());
    double best = 1e9;
    // Each query differs from the one before, so every round changes the text. The empty one takes
    // the filter away. The result is the time of the quickest query, not the mean.
    for (const char *query : {"1", "عضو 1", "9", "عضو", "3", "عضو 12", "5", "", "7"}) {
        QElapsedTimer timer;
        timer.start();
        members->setQuery(query);
        window.view.grabWindow();
        best = std::min(best, timer.nsecsElapsed() / 1000.0);
    }
    return best;
}

// Needs an open panel with a list in it. A step of 333 pixels is less than half the height of the
// window, and after each one a frame is drawn, so that the list can create and drop cards before
// they are counted.
int mostCards(Window &window)
{
    QQuickItem *list = window.items("QQuickListView").value(0);
    if (!list)
        qFatal("the list can't be found");
    qsizetype most = 0;
    for (double place = 0; place < 20'000; place += 333) {
        list->setProperty("contentY", place);
        window.view.grabWindow();
        most = std::max(most, window.items("Card_QMLTYPE").size());
    }
    return int(most);
}

} // namespace

int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    assets::setFolder(places::assets());
    fonts::loadAppFont();
    Window window;
    const double few = openingTime(window, 100) / 100;
    window.close();
    const double many = openingTime(window, 10'000) / 10'000;
    // A ratio near 1 means that the time grows in step with the list. What an opening costs
    // regardless of its entries is shared by only 100 of them in the first number, which pushes
    // the ratio down.
    std::printf("us an entry: %.1f of 100, %.1f of 10,000, ratio %.2f\n", few, many, many / few);
    std::printf("cards alive at most: %d\n", mostCards(window));
    window.close();
    const double search = searchTime(window, 100) / 100;
    window.close();
    const double searchMany = searchTime(window, 10'000) / 10'000;
    std::printf("us a member in a search: %.1f of 100, %.1f of 10,000, ratio %.2f\n", search, searchMany,
                searchMany / search);
    std::printf("cards alive at most: %d\n", mostCards(window));
    window.close();
    for (int opening = 0; opening <= 60; ++opening) {
        // Printed before the openings 0, 10, 20 and so on up to 60, so the first line is the state
        // to compare with. The number covers blocks that are allocated and not yet freed, not what
        // the process holds in reserve.
        if (opening % 10 == 0)
            std::printf("after %2d openings: %5.1f MB\n", opening, double(mallinfo2().uordblks) / 1e6);
        window.open(opening % 2 ? "bans" : "online");
        window.close();
        // Emptied each time, or these records would look like memory that the panel keeps.
        window.http.requests.clear();
        window.calls.clear();
    }
}
