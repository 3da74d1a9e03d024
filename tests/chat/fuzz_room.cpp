// Sends a room random rubbish: messages of every kind with wrong contents, odd names, broken metadata.
//
//     fuzz_room [--seconds 5] [--seed N]
//
// It is meant for the build with sanitizers, which stop it at the first fault. In every other round the senders are
// plain members. Then it also checks that nobody gains a right. The same seed repeats the same messages.
#include "WholeRoom.h"
#include "base/Assets.h"
#include "chat/MessageRuns.h"
#include "chat/RowTexts.h"
#include "room/MessageKinds.h"
#include "support/Places.h"

#include <QCommandLineParser>
#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QRandomGenerator>

using namespace std::chrono_literals;

namespace {

// The keys that the program reads. A key that is missing here is never tried.
const QStringList keys =
    QString(
        "RT action additionalTime amount_credits animation_size approved audioData avatar background_image "
        "bgMusicEnabled data detail dur duration durationMs durationSeconds duration_minutes emoji expires_at "
        "from fromName gift_id gift_name id identity idx imageUrl isSticker is_broadcast_muted "
        "is_camera_muted is_chat_muted is_dark is_master is_mic_muted is_muted is_private_muted is_registered "
        "is_reseller is_shared maxTalkers message messageId messageType msgId name newTime new_tp options "
        "permissions poll pollId priv private queue quotedMessage receiver_identity receiver_name "
        "recipientIdentity rejectPM resync role sendAsChat send_balance senderIdentity senderName senderTp "
        "sender_identity sender_name shared speaker speakers status talkTimeMember target targetIdentity "
        "target_google_id target_identity target_name target_user_id template_data template_id text textColor "
        "allowMultiple createdAt isAnonymous optionIndex question votes " // of polls
        "prizePoints " // of the lucky wheel
        "admin_name answer_count competition_id correct_answer display_name end_time is_correct leaderboard " // of quizzes
        "option_a planned_question_count question_id question_number rank results seconds time_limit total_score "
        "timeRemaining title to toLabel total tp trArgs trKey trPrefix transaction_id ts user_id")
        .split(u' ');

// Identities for senders and for the contents of messages. The user herself is among them, so a
// message can claim to come from her or be about her.
const QStringList people{ali, alina, staff, guest, layla, "admin_viewer_1", "music_bot_1"};

// Makes the random contents. Its results come from one generator, so they depend on the seed and
// on the order of the calls: one more draw anywhere changes whatever follows for the same seed.
class Chaos
{
public:
    explicit Chaos(quint32 seed) : m_random(seed) {}

    // Gives 0 to end - 1, so `end` must be positive. Callers see to that: text() adds 1 to a size
    // that may be 0, and spoilt() stops when no bytes are left.
    int below(int end) { return int(m_random.bounded(end)); }
    bool chance(int percent) { return below(100) < percent; }
    template <typename T>
    T oneOf(const QList<T> &all)
    {
        return all[below(int(all.size()))];
    }

    QString text()
    {
        static const QStringList nasty{"",
                                       " ",
                                       "hello",
                                       "سلام 😀",
                                       "master",
                                       "ma\u017fter",
                                       "Layla",
                                       "La\u00adyla",
                                       "\u3164",
                                       "\u202egnp.exe",
                                       "👨‍👩‍👧‍👦",
                                       "\U0001F1F8\U0001F1E6",
                                       "@Layla @Ali",
                                       "https://a.example/x.png",
                                       "http://127.0.0.1:1/",
                                       "file:///etc/passwd",
                                       "<img src='file:///etc/passwd'><b>",
                                       "%1 {name} {0}",
                                       "__CLEAR_ALL_MESSAGES__",
                                       "true",
                                       "-1",
                                       "9999-12-31T23:59:59Z",
                                       "#ffffff",
                                       ":) <3 :D",
                                       "error.muted_all",
                                       "a12",
                                       "r12.png",
                                       "../../x",
                                       "📢 a: b",
                                       "\n\n\n\n\n",
                                       "e\u0301\u0301\u0301\u0301"};
        QString text = chance(30) ? oneOf(people) : oneOf(nasty);
        // Up to 2999 copies, to try very long texts. With 0 copies the text becomes empty.
        if (chance(5))
            text = text.repeated(below(3000));
        if (chance(10))
            text.insert(below(int(text.size()) + 1), QChar(below(0x10000))); // also half a character
        return text;
    }

    QJsonValue value(int depth = 0)
    {
        // Several lie just outside what a type can hold: 2147483648 is one more than the largest
        // 32-bit int, 9007199254740993 is 2^53 + 1 and has no exact double, and -9.3e18 is below
        // the smallest 64-bit integer.
        static const QList<double> numbers{
            0, 1, 2, 3, 9, 10, -1, 0.5, 1001, 1e9, 2147483648.0, 9007199254740993.0, 1.7e308, -9.3e18};
        // Lists and objects are cases 8 and 9. From depth 4 on only 0 to 7 are drawn, which ends
        // the nesting. Above that, of ten draws on average two give a bool, three a number, one a
        // null, two a text, one a list and one an object.
        switch (below(depth < 4 ? 10 : 8)) {
        case 0:
        case 1:
            return chance(50);
        case 2:
        case 3:
        case 4:
            return oneOf(numbers);
        case 5:
            return QJsonValue::Null;
        case 8: {
            QJsonArray list;
            for (int i = below(5); i > 0; --i)
                list << value(depth + 1);
            return list;
        }
        case 9:
            return object(depth + 1);
        default:
            return text();
        }
    }

    QJsonObject object(int depth = 0)
    {
        QJsonObject object;
        // Up to 11 values. A key that is drawn twice keeps the later one, so there may be fewer.
        for (int i = below(12); i > 0; --i)
            object[oneOf(keys)] = value(depth);
        return object;
    }

    // Makes a message of this kind. Most of them have the values without which the program would drop them at once.
    QJsonObject message(const QString &kind, const QString &sender)
    {
        QJsonObject message = object();
        // A kind is a type, or a type and an action with a slash between them: "a/b" gives the
        // type "a" and the action "b". This replaces what object() may have put under these keys.
        message["type"] = kind.section(u'/', 0, 0);
        if (kind.contains(u'/'))
            message["action"] = kind.section(u'/', 1);
        // Each of these names the real sender in about 30 of 100 messages and somebody from
        // `people` in another 30. Otherwise it stays missing or keeps the rubbish from object().
        // Thus both honest and false claims about the sender occur.
        for (const char *key : {"from", "identity", "target", "target_identity"}) {
            if (chance(60))
                message[QLatin1String(key)] = chance(50) ? sender : oneOf(people);
        }
        if (chance(70))
            message["text"] = text();
        if (chance(70))
            message["messageId"] = 1 + below(50);
        return message;
    }

    QByteArray spoilt(QByteArray bytes)
    {
        // Does up to three damages, each of which overwrites one byte or cuts out up to 19. In a
        // quarter of the calls the count is 0 and the bytes stay whole.
        for (int i = below(4); i > 0 && !bytes.isEmpty(); --i) {
            const int place = below(int(bytes.size()));
            if (chance(50))
                bytes[place] = char(below(256));
            else
                bytes.remove(place, below(20));
        }
        return bytes;
    }

private:
    QRandomGenerator m_random;
};

// Reads everything that views would read.
void look(const ChatWorld &chat)
{
    // The names let the text builder look for mentions. What it returns is dropped, since only a
    // crash or a sanitizer's report matters here.
    const MessageReader reader{.ownName = "Layla", .knownNames = {"Ali", "Layla"}};
    for (const ChatMessage &row : chat.rows()) {
        buildMessageText(row.text, reader);
        RowTexts::systemText(row.text);
        RowTexts::welcomeText(row.text);
    }
}

// One room with the changes and messages that befall it. step() makes one random change, after
// which the caller asks hasNewRight() and wasPutOut(). With `onlyMembers` the senders have no
// rights at the start and the service gives them none, so a right that appears must come from a
// message or a name. The Chaos is shared with later rooms and must outlive this one.
class AttackedRoom
{
public:
    AttackedRoom(Chaos &chaos, bool onlyMembers) : m_chaos(chaos), m_onlyMembers(onlyMembers)
    {
        // The empty identity stands for a message without a sender. Plain rounds leave out the
        // staff member and the user, whose rights would be no finding.
        m_senders = onlyMembers ? QStringList{ali, alina, guest, QString()} : people + QStringList{QString()};
        m_chat.world.rooms.admitsAs = m_chat.world.self; // he enters anew when the service gives him another role
    }

    void step()
    {
        ScriptedMediaRoom &media = m_chat.world.media();
        const QString sender = m_chaos.oneOf(m_senders);
        // Four of the 20 numbers change a member or the clock, and the other 16 send a message.
        switch (m_chaos.below(20)) {
        case 0:
            media.change(sender, [&](MediaParticipant &one) { one.name = m_chaos.text(); });
            break;
        case 1:
            // In plain rounds nothing happens here. Random metadata could contain a role, and
            // hasNewRight() would then report a right that the service itself gave.
            if (!m_onlyMembers) // the service itself may give rights
                media.change(sender, [&](MediaParticipant &one) { one.metadata = metadata(); });
            break;
        case 2:
            media.removeParticipant(sender);
            // The sender comes back under a random name. In plain rounds the metadata is empty, so
            // the return cannot bring a role with it.
            media.addParticipant(
                {.identity = sender, .name = m_chaos.text(), .metadata = m_onlyMembers ? QString() : metadata()});
            break;
        case 3:
            // Up to a minute passes at once, so that time limits run out between messages.
            m_chat.world.clock.advance(std::chrono::milliseconds(m_chaos.below(60'000)));
            break;
        default:
            tell(media, sender);
        }
        RoomWorld::settle();
    }

    void look() const { ::look(m_chat); }
    bool isOver() const { return !m_chat.world.room.isInRoom(); }

    // Whether the user or a sender has got a right.
    bool hasNewRight() const
    {
        // Rights prove nothing when the service hands out random metadata. A room that is over is
        // left to wasPutOut().
        if (!m_onlyMembers || isOver())
            return false;
        const RoomRoles &roles = m_chat.world.room.session().roles();
        return m_chat.world.room.localUser()->hasStaffAccess() ||
               std::any_of(m_senders.begin(), m_senders.end(), [&](const QString &one) { return roles.isStaff(one); });
    }
    // No plain member may end the user's stay, so in a plain round a room that is over counts as a
    // failure.
    bool wasPutOut() const { return m_onlyMembers && isOver(); }

private:
    // Damaged after encoding, so it is often no valid JSON. fromUtf8() puts replacement characters
    // where the bytes are no valid UTF-8.
    QString metadata() { return QString::fromUtf8(m_chaos.spoilt(encodeJson(m_chaos.object()))); }

    void tell(ScriptedMediaRoom &media, const QString &sender)
    {
        static const QStringList names = [] {
            QStringList names = MessageKind::all().keys();
            // Without a fixed order the same seed would pick other kinds in another process.
            names.sort(); // a hash has another order each time
            return names;
        }();
        const QString kind = m_chaos.oneOf(names);
        QByteArray message = encodeJson(m_chaos.message(kind, sender));
        if (m_chaos.chance(15))
            message = m_chaos.spoilt(message);
        const QStringList topics = MessageKind::all()[kind].topics + MessageKind::all()[kind].alsoTakenFrom;
        // Mostly uses a topic on which this kind is accepted, since elsewhere the contents might
        // never be read. In 5 of 100 cases the topic is a random text.
        media.receiveBytes(message, m_chaos.chance(95) ? m_chaos.oneOf(topics) : m_chaos.text(), sender);
    }

    Chaos &m_chaos;
    const bool m_onlyMembers;
    QStringList m_senders;
    WholeRoom m_chat;
};

} // namespace

int main(int count, char **arguments)
{
    // Must be set before the application object is made, which chooses its platform then. With
    // "offscreen" no display is needed.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(count, arguments);
    QCommandLineParser options;
    options.addOption({"seconds", "How long", "number", "5"});
    options.addOption(
        {"seed", "To do the same again", "number", QString::number(QRandomGenerator::global()->generate())});
    options.process(application);
    assets::setFolder(places::assets());
    const quint32 seed = options.value("seed").toUInt();
    printf("seed %u\n", seed);
    // Flushed at once, because a sanitizer may end the process before buffered output is written,
    // and without the seed the fault could not be repeated.
    fflush(stdout);

    Chaos chaos(seed);
    // Checked only between rooms, so the last room is still finished after the time is up.
    const QDeadlineTimer end(options.value("seconds").toInt() * 1000);
    qint64 steps = 0;
    for (int room = 0; !end.hasExpired(); ++room) {
        // Even rooms have plain senders only. Each round starts with a new room, so damage done in
        // one does not carry over to the next.
        AttackedRoom attacked(chaos, room % 2 == 0);
        // `steps` counts on across rooms, so the number in a failure message is the place in the
        // whole run, starting from 0.
        for (int i = 0; i < 300 && !attacked.isOver(); ++i, ++steps) {
            attacked.step();
            // Asked after each step, so the printed number belongs to the very change that caused
            // the failure.
            if (attacked.hasNewRight() || attacked.wasPutOut()) {
                printf("Step %lld: plain members have %s\n", steps,
                       attacked.wasPutOut() ? "put the user out" : "a right of staff");
                return 1;
            }
        }
        // Reads the rows that have gathered in the room, which needs the user to be still in it.
        if (!attacked.isOver())
            attacked.look();
    }
    printf("%lld messages and changes\n", steps);
    return 0;
}
