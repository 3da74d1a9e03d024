// Somebody in a room who does what he is told, whatever happens to his connection:
//
//     room_member ORIGIN ACCOUNT NAME
//
// Used by try-orders.mjs, which starts several and breaks their connections. Each line of standard input is an order;
// `orders` below lists them. Standard output tells what happens, one line of JSON each. On "look" it tells what he sees.
#include "admin/Admin.h"
#include "base/Assets.h"
#include "chat/AnnouncementComposer.h"
#include "chat/LiveWriter.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"

#include <QGuiApplication>
#include <QSocketNotifier>

#include <cstdio>
#include <unistd.h>

// The flush matters because standard output is fully buffered when it is a pipe: without it,
// whoever reads would get a line only once the buffer has filled or the program has ended.
static void tell(const QJsonObject &what)
{
    std::puts(encodeJson(what).constData());
    std::fflush(stdout);
}

// An order comes in through obey(), which finds its function in m_orders. Orders that take time
// run as coroutines in m_flows, so further orders are read meanwhile, and a later line tells how
// they ended.
class Member : public LiveWriter
{
public:
    Member(DevService &service, MediaRooms rooms, const QString &account, const QString &name)
        : LiveWriter(service, std::move(rooms), account), m_name(name)
    {
        QObject::connect(&notices, &Notices::shown, &m_context, [this] {
            m_told << notices.text();
            tell({{"told", notices.text()}});
        });
        // listen() connects to the log that chatLog() returns at that moment, so it has to run
        // again at each change of session.
        QObject::connect(&room, &RoomController::sessionChanged, &m_context, [this] { listen(); });
        QObject::connect(&room, &RoomController::changed, &m_context, [this] {
            const bool isConnected = room.connectionState() == RoomConnectionState::Connected;
            // The signal also comes for other changes of the room. std::exchange stores the new
            // state and hands back the old one, so a line is told just when the two differ.
            if (std::exchange(m_isConnected, isConnected) != isConnected)
                tell({{"isConnected", isConnected}});
        });
    }

    void obey(const QString &line)
    {
        // "say Hello there" gives the order "say" and "Hello there" for the rest; "look" alone
        // gives an empty rest.
        const QString order = line.section(u' ', 0, 0), what = line.section(u' ', 1);
        if (const auto found = m_orders.find(order); found != m_orders.end())
            found->second(what);
        else
            tell({{"unknown", line}});
    }

private:
    void listen()
    {
        QObject::connect(room.chatLog(), &ChatLog::appended, &m_context, [](const ChatMessage &row) {
            tell({{"row", row.text}, {"from", row.senderLabel}, {"type", row.systemMessageType}});
        });
    }

    Task<> enter()
    {
        const bool isIn = co_await room.connectToRoom(m_name, "Majlis", roomNumber);
        tell({{"in", isIn}, {"refusal", room.refusalCode()}});
    }

    // The home page fetches a token for the first room of its list, which may be this one.
    Task<> goHome()
    {
        co_await room.leaveRoom();
        const QString token = co_await session.readSessionToken();
        co_await tokens.prefetchJoinToken(m_name, roomNumber, token);
        tell({{"home", true}});
    }

    // Opens somebody's menu, and the dialogs in which staff write. They stay open, so that their user can choose when he
    // has lost his connection.
    Task<> openMenu(QString name)
    {
        const Participants &people = *room.participants();
        for (int row = 0; row < people.rowCount(); ++row) {
            const auto one = people.data(people.index(row), Participants::Participant).value<ParticipantView>();
            if (one.name == name)
                m_other = one.identity;
        }
        // The order "warn" passes a text and no name, so whom it concerns is settled here.
        openers.open("warn_member", {{"identity", m_other}});
        m_menu = admin.openMenu(m_other);
        // Sleeping in a coroutine lets the event loop run on, so the reply can arrive. "menu" is
        // told after the loading, which is when "choose" finds its entries.
        while (m_menu->isLoading())
            co_await clock.sleep(std::chrono::milliseconds(50));
        tell({{"menu", m_other}});
    }

    // Needs an earlier "menu", since m_menu is null until then. The answers are laid ready before
    // the entry runs, because running it may ask for them.
    void choose(const QString &id)
    {
        dialogs.answers["RestrictionDialog"] = {"60"};
        dialogs.answers["ConfirmDialog"] = {true};
        const auto sections = m_menu->sections();
        for (const MemberMenu::Section &section : sections) {
            for (const MemberMenu::Entry &entry : section.entries) {
                if (entry.id == id)
                    return entry.run();
            }
        }
        tell({{"missing", id}});
    }

    // People are keyed by name, so two with the same name would show as one.
    void look()
    {
        QJsonObject people;
        const Participants &list = *room.participants();
        for (int row = 0; row < list.rowCount(); ++row) {
            const auto one = list.data(list.index(row), Participants::Participant).value<ParticipantView>();
            people.insert(one.name, QJsonObject{{"role", one.role},
                                                {"isMuted", one.chatMuted},
                                                {"speaks", one.stageMarker == ParticipantView::Speaker}});
        }
        QJsonArray rows;
        for (const ChatMessage &row : room.chatLog()->chatMessages())
            rows << row.text;
        tell({{"sees", QJsonObject{{"people", people},
                                   {"rows", rows},
                                   {"told", QJsonArray::fromStringList(m_told)},
                                   {"dialogs", QJsonArray::fromStringList(dialogs.shown)},
                                   {"why", room.removalNotice() + room.errorText()}}}});
    }

    const QString m_name;
    bool m_isConnected = false;
    QStringList m_told;
    QString m_other;
    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
    AnnouncementComposer m_composer{ui, room, chat};
    std::unique_ptr<MemberMenu> m_menu;
    Clock::Timer m_writing;
    int m_lines = 0;
    // The receiver of the connections above. Fields are destroyed in reverse order, so this one
    // goes before m_told and the others that the connected functions use; keep it below them.
    QObject m_context;
    Scope m_flows;

    const std::map<QString, std::function<void(const QString &)>> m_orders{
        {"enter", [this](const QString &) { m_flows.run(enter()); }},
        {"home", [this](const QString &) { m_flows.run(goHome()); }},
        {"menu", [this](const QString &name) { m_flows.run(openMenu(name)); }},
        {"choose", [this](const QString &id) { choose(id); }},
        {"warn", [this](const QString &text) { warnings.submitUserWarning(text); }},
        {"announce", [this](const QString &text) { m_composer.submitAnnouncementDialog(text, true); }},
        {"clear", [this](const QString &) { chat.outgoing()->clearAllChatMessages(); }},
        {"speak", [this](const QString &) { room.floor()->requestOrToggleFloor(); }},
        {"say", [this](const QString &text) { write(text); }},
        {"write", // a numbered line every three seconds
         [this](const QString &) {
             // m_lines isn't set back by "rest". After "Ann 1" and "Ann 2", a new "write" goes on
             // with "Ann 3", so a number stands for one line throughout the run.
             m_writing =
                 clock.every(std::chrono::seconds(3), [this] { write(m_name + u' ' + QString::number(++m_lines)); });
         }},
        {"rest", [this](const QString &) { m_writing.reset(); }},
        {"look", [this](const QString &) { look(); }},
    };
};

int main(int argc, char **argv)
{
    // Has to come before QGuiApplication, whose constructor picks the platform plugin. With
    // "offscreen" no display is needed.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    assets::setFolder(places::assets());
    DevService service(arguments.value(1));
    SystemClock clock;
    MediaEngine engine(places::data(), clock);
    Member member(service, engine.rooms(), arguments.value(2), arguments.value(3));
    tell({{"ready", true}});

    // Holds what has come without its line end. One read may bring "lo" and the next "ok\n";
    // "look" is obeyed after the second.
    QByteArray read;
    QSocketNotifier input(0, QSocketNotifier::Read);
    QObject::connect(&input, &QSocketNotifier::activated, &application, [&] {
        char bytes[1000];
        const auto count = ::read(0, bytes, sizeof bytes);
        // Zero means that the input was closed, so a member ends when whoever started him closes
        // the pipe or dies. A failed read ends him too.
        if (count <= 0)
            return application.quit();
        read.append(bytes, count);
        // Takes one whole line off the front at each turn. Decoding waits for the whole line, so a
        // UTF-8 character split between two reads stays intact.
        for (qsizetype end; (end = read.indexOf('\n')) >= 0; read.remove(0, end + 1))
            member.obey(QString::fromUtf8(read.left(end)));
    });
    return application.exec();
}
