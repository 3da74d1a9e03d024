// Two people write to each other, each with a program of his own, while connections break, one of them leaves, refuses
// private messages, deletes the talk or is muted, in any order. Whatever happens, nobody may believe that the other one
// has read what he hasn't: each line with a tick has stood on the other one's screen, and so has each text that was sent
// to all, or it is in its field again.
//
// The order of events follows from a seed. TAVU_SEED=5000 tries other ones.
#include "base/Assets.h"
#include "chat/Chat.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QRandomGenerator>
#include <QTest>

using namespace std::chrono_literals;

static const QString staff = "user_9_77";

struct Writer : RoomWorld {
    Writer(const QString &identity, const QString &other) : other(other)
    {
        replies["generate_token"] = {
            {"success", true}, {"token", "a.b.c"}, {"identity", identity}, {"tp", roles::member}};
        replies["check_mute_status"] = {{"success", true}};
        self = {.identity = identity, .name = identity};
        comeIn(true);
    }

    MediaParticipant present(const QString &identity) const
    {
        return {.identity = identity,
                .sid = identity + QString::number(connection),
                .name = identity,
                .metadata = metadataOf(identity == staff ? roles::admin : roles::member)};
    }
    QList<MediaParticipant> people(bool isOtherThere) const
    {
        QList<MediaParticipant> others{present(staff)};
        if (isOtherThere)
            others << present(other);
        return others;
    }
    void comeIn(bool isOtherThere)
    {
        enter(people(isOtherThere));
        connect(chat.outgoing());
    }
    // As the field does it.
    void connect(OutgoingChat *outgoing)
    {
        QObject::connect(outgoing, &OutgoingChat::submitted, &listener, [this, outgoing](const QString &text) {
            const QString peer = chat.conversations()->openPeer();
            outgoing->keepDraft(peer, outgoing->draft(peer).remove(text));
        });
    }
    void write(const QString &peer, const QString &text)
    {
        Conversations &talks = *chat.conversations();
        talks.closePrivateChat();
        if (!peer.isEmpty())
            talks.openPrivateChat(peer);
        if (talks.openPeer() != peer)
            return; // he was told why, and has no field to write in
        OutgoingChat &outgoing = *chat.outgoing();
        const QString before = outgoing.draft(peer);
        outgoing.keepDraft(peer, before.isEmpty() ? text : before + u'\n' + text);
        outgoing.submitChatMessage(outgoing.draft(peer));
    }
    bool isIn() const { return room.isInRoom(); }
    ScriptedMediaRoom *line() const { return isIn() ? rooms.last() : nullptr; }
    // For the server, which notices a broken connection after 45 seconds at the latest.
    bool isThere() const { return isIn() && !(isCutOff && clock.elapsed() - cutOffSince > 45s); }

    const QString other;
    int connection = 0;
    Clock::Duration cutOffSince{0};
    bool isCutOff = false; // nothing comes to him or goes out, whatever the programs believe
    QList<QJsonObject> orders; // of the staff, whose program repeats them until they arrive
    QStringList seen; // all that has ever stood on his screen
    ChatPrivacy privacy{preferences, ignored};
    Chat chat{{ui, settings, sounds, privacy, api, session}, room};
    QObject listener;
};

class Talk
{
public:
    explicit Talk(quint32 seed) : m_random(seed) {}

    void go()
    {
        for (int event = 0; event < 60; ++event) {
            happen(m_random.bounded(2));
            pass(std::chrono::milliseconds(m_random.bounded(m_random.bounded(3) ? 1500 : 20'000)));
        }
        for (int who : {0, 1}) {
            heal(who);
            if (!people[who].isIn())
                comeBack(who);
        }
        pass(5min);
    }

    // What has a tick, and never stood on the other one's screen.
    QStringList falseTicks() const { return m_falseTicks; }

    // What was said to all in a room that nobody has left since, and is neither on the other one's screen nor in the
    // field any more.
    QStringList lost() const
    {
        QStringList lost;
        for (int who : {0, 1}) {
            const QString seen = people[1 - who].seen.join(u' '), draft = people[who].chat.outgoing()->draft({});
            for (const QString &text : m_saidToAll[who]) {
                if (!seen.contains(text) && !draft.contains(text))
                    lost << text;
            }
        }
        return lost;
    }

private:
    Writer &otherOf(int who) { return people[1 - who]; }

    void note(const QString &text) { log << QString::number(people[0].clock.elapsed().count() / 1000) + ' ' + text; }

    void happen(int who)
    {
        Writer &he = people[who];
        const QString name = QString("AB"[who]);
        if (!he.isIn()) {
            note(name + " comes back");
            return comeBack(who);
        }
        switch (m_random.bounded(16)) {
        case 0:
            note(name + " is cut off");
            if (!std::exchange(he.isCutOff, true))
                he.cutOffSince = he.clock.elapsed();
            he.isServiceAway = true;
            return;
        case 1:
        case 2:
            note(name + " notices it");
            if (he.isCutOff && he.line())
                he.line()->becomeReconnecting();
            return;
        case 3:
        case 4:
            note(name + " is connected again");
            return heal(who);
        case 5:
            note(name + " leaves");
            return leave(who);
        case 6:
            note(name + " refuses or takes private messages");
            return he.privacy.setRejectPrivateMessages(!he.privacy.rejectPrivateMessages());
        case 7:
            note(name + " deletes the talk");
            return he.chat.conversations()->deletePrivateConversation(he.other);
        case 8:
        case 9: {
            const bool isOn = m_random.bounded(2);
            note(name + (isOn ? " is muted" : " may write again"));
            if (isOn)
                m_saidToAll[who].clear(); // who was away and comes back takes nothing from him
            for (const char *call : {"generate_token", "check_mute_status"})
                he.replies[call].insert("is_chat_muted", isOn);
            for (Writer &each : people)
                each.orders << QJsonObject{{"type", "floor_control"},
                                           {"action", isOn ? "MUTE_CHAT" : "UNMUTE_CHAT"},
                                           {"target", he.self.identity}};
            return;
        }
        default:
            const QString text = name + QString::number(++m_written) + '.';
            const bool isPrivate = m_random.bounded(3) > 0;
            note(text + (isPrivate ? " privately" : " to all"));
            he.write(isPrivate ? he.other : QString(), text);
            // He may not have heard of his mute yet.
            const bool isMuted = he.replies["check_mute_status"]["is_chat_muted"].toBool();
            if (!isPrivate && !isMuted && he.room.session().connection().find(he.other))
                m_saidToAll[who] << text;
        }
    }

    void leave(int who)
    {
        people[who].isCutOff = people[who].isServiceAway = false;
        people[who].room.leaveRoom();
        for (QStringList &texts : m_saidToAll)
            texts.clear();
        if (ScriptedMediaRoom *other = otherOf(who).line())
            other->removeParticipant(people[who].self.identity, true);
    }

    void comeBack(int who)
    {
        Writer &he = people[who], &other = otherOf(who);
        ++other.connection;
        he.comeIn(other.isThere());
        if (other.line())
            other.line()->addParticipant(other.present(he.self.identity));
    }

    // He is connected anew, and the server introduces everybody to everybody.
    void heal(int who)
    {
        Writer &he = people[who], &other = otherOf(who);
        he.isServiceAway = false;
        if (!std::exchange(he.isCutOff, false) || !he.line() || he.line()->state() == MediaRoom::Connecting)
            return; // or he enters anew
        he.media().becomeReconnecting();
        he.media().removeParticipant(he.other);
        ++he.connection;
        if (other.isThere())
            he.media().addParticipant(he.present(he.other));
        he.media().becomeReconnected();
        ++other.connection;
        if (other.line())
            other.line()->addParticipant(other.present(he.self.identity));
    }

    void pass(std::chrono::milliseconds time)
    {
        for (; time > 0ms; time -= 250ms) {
            for (int who : {0, 1}) {
                noticeBreak(who);
                admitAnew(who);
                obey(people[who]);
                carry(people[who], otherOf(who));
            }
            for (Writer &each : people)
                each.clock.advance(250ms);
            RoomWorld::settle();
            look();
        }
    }

    // His program notices it after 20 seconds at the latest.
    void noticeBreak(int who)
    {
        Writer &he = people[who], &other = otherOf(who);
        if (!he.isCutOff || !he.isIn())
            return;
        if (he.clock.elapsed() - he.cutOffSince > 20s && he.line() && he.line()->state() == MediaRoom::Connected)
            he.line()->becomeReconnecting();
        if (!he.isThere() && !other.isCutOff && other.line())
            other.line()->removeParticipant(he.self.identity);
    }

    // After half a minute, his program gives up the old connection and enters once more.
    void admitAnew(int who)
    {
        Writer &he = people[who], &other = otherOf(who);
        if (he.isCutOff || !he.line() || he.line()->state() != MediaRoom::Connecting)
            return;
        ++he.connection;
        ++other.connection;
        he.media().admit(he.self, he.people(other.isThere()));
        if (other.line())
            other.line()->addParticipant(other.present(he.self.identity));
    }

    static void obey(Writer &he)
    {
        if (!he.isIn())
            he.orders.clear();
        else if (!he.isCutOff && he.room.session().connection().isConnected()) {
            for (const QJsonObject &order : std::exchange(he.orders, {}))
                he.media().receive(order, {}, staff);
        }
    }

    static void carry(Writer &from, Writer &to)
    {
        if (!from.line())
            return;
        for (const auto &one : std::exchange(from.line()->sent, {})) {
            const bool isFor = one.to.isEmpty() || one.to.contains(to.self.identity);
            if (isFor && to.line() && !from.isCutOff && !to.isCutOff)
                to.line()->receive(one.message, one.topic, from.self.identity);
        }
    }

    void look()
    {
        for (Writer &each : people) {
            for (const ChatMessage &row : each.room.chatLog()->chatMessages()) {
                if (!row.isLocal && row.senderIdentity == each.other && !each.seen.contains(row.text))
                    each.seen << row.text;
            }
        }
        for (int who : {0, 1}) {
            for (const ChatMessage &row : people[who].room.chatLog()->chatMessages()) {
                if (row.isLocal && row.isPrivate && row.hasArrived && !otherOf(who).seen.contains(row.text) &&
                    !m_falseTicks.contains(row.text)) {
                    m_falseTicks << row.text;
                    note("false tick: " + row.text);
                }
            }
        }
    }

public:
    Writer people[2]{{"user_2_77", "user_5_77"}, {"user_5_77", "user_2_77"}};
    QStringList log;

private:
    QRandomGenerator m_random;
    QStringList m_falseTicks;
    QStringList m_saidToAll[2];
    int m_written = 0;
};

class TalkTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void ticksAreTrue()
    {
        const int first = qEnvironmentVariableIntValue("TAVU_SEED");
        for (int seed = first; seed < first + 200; ++seed) {
            Talk talk(seed);
            talk.go();
            if (!talk.falseTicks().isEmpty() || !talk.lost().isEmpty())
                qWarning("%s", qUtf8Printable(talk.log.join(u'\n')));
            QVERIFY2(talk.falseTicks().isEmpty(), qPrintable("seed " + QString::number(seed)));
            QVERIFY2(talk.lost().isEmpty(), qPrintable(talk.lost().join(' ') + " seed " + QString::number(seed)));
        }
    }
};

QTEST_GUILESS_MAIN(TalkTest)
#include "test_talk.moc"
