// The chat with rows of every kind, to look at: chat_gallery FOLDER saves pictures of all scenes.
#include "ChatStage.h"
#include "support/Places.h"
#include "ui/Fonts.h"

#include <QDir>
#include <QGuiApplication>
#include <QTest>

using namespace std::chrono_literals;

// Opens the menu of the first row with this text, and chooses an action of it, if one is given.
static void addAnnouncement(ChatStage &stage, const QString &text, const QString &picture = {})
{
    // The announcement goes in through the media layer, as if staff had sent it to the room, so
    // the chat has to build the row from the message itself. Without a picture, imageUrl is an
    // empty string.
    const QJsonObject announcement{
        {"type", "public_message"}, {"text", text}, {"sendAsChat", true}, {"imageUrl", picture}};
    stage.world.media().receive(announcement, "floor_control", staff);
}

// Rows are matched by their whole text and the loop goes on after a match, so pass a text that
// occurs once in the scene, such as "hi" or "👍" in talk().
static void press(ChatStage &stage, const QString &text, int action = -1)
{
    for (const ChatMessage &row : stage.rows()) {
        if (row.text == text)
            stage.actions.openMessageMenu(row, nullptr);
    }
    // The default of -1 leaves the menu open for the picture. 0 is a real action: Space without a
    // Tab before it.
    if (action < 0)
        return;
    QTest::qWait(500);
    // The action is the number of Tab presses from where the menu first puts the focus. "delete"
    // passes 3: three Tabs, then Space on the item reached. A new or moved menu item changes these
    // numbers.
    for (int i = 0; i < action; ++i)
        QTest::keyClick(&stage.view, Qt::Key_Tab);
    QTest::keyClick(&stage.view, Qt::Key_Space);
}

// Finds a button by its visible text and emits its signal directly, so neither its position nor
// the mouse matters. The key is translated in the stage's own language first, which lets one scene
// work in Arabic and in English.
static void click(ChatStage &stage, const QString &key)
{
    // Gives a dialog or panel that the caller has just opened time to create its buttons, before
    // they are searched.
    QTest::qWait(300);
    const QString text = stage.world.texts.text(key);
    QMetaObject::invokeMethod(findItem(stage.view.contentItem(),
                                       [&](QQuickItem *item) {
                                           // The class is checked by name because Qt keeps this
                                           // type in its private headers. The check also passes
                                           // over plain labels with the same text.
                                           return item->inherits("QQuickAbstractButton") &&
                                                  item->property("text") == text;
                                       }),
                              "clicked");
}

// Most scenes start from this conversation and depend on its details: press() looks for "hi" and
// "👍", and "reactors" clicks at a fixed point of the window. Adding, removing or resizing a row
// here can move the heart away from that point.
static void talk(ChatStage &stage)
{
    stage.line("أهلًا بكم في المجلس 🌹 Welcome!", "welcome");
    stage.line(stage.world.texts.text("error.user_joined", {{"name", "Ali"}}), "join");
    stage.say(ali, "السلام عليكم 😀 كيف حالكم اليوم؟");
    stage.say(staff, "Hello everybody, and welcome to the room. Be kind to each other.");
    stage.send("وعليكم السلام، أهلًا بك يا علي");
    stage.say(guest, "hi");
    stage.say(alina, "@Layla هل رأيت هذا؟ https://news.example/a/long/address/that/goes/on?page=1. شكرًا");
    stage.send("👍");
    // The three reactions go to the latest message, the "👍" just sent, so no other message may
    // come between. Two people choose the heart and one the laughing face, which gives one emoji
    // with two givers beside one with a single giver.
    stage.receive(ali,
                  {{"type", "reaction"}, {"messageId", stage.latest().id}, {"emoji", "❤️"}, {"senderIdentity", ali}});
    stage.receive(alina,
                  {{"type", "reaction"}, {"messageId", stage.latest().id}, {"emoji", "❤️"}, {"senderIdentity", alina}});
    stage.receive(staff,
                  {{"type", "reaction"}, {"messageId", stage.latest().id}, {"emoji", "😂"}, {"senderIdentity", staff}});
    stage.line(stage.world.texts.text("error.message_deleted_by", {{"deleter", "Omar"}, {"sender", "Ali"}}),
               "admin_alert");
    addAnnouncement(stage, "Tonight: a quiz about the seas, with prizes for everybody who stays until the end");
    stage.line(stage.world.texts.text("error.user_left", {{"name", "Ali"}}), "leave");
}

static void longTexts(ChatStage &stage)
{
    const QString long1 =
        "هذا نص طويل جدًا لا يريد أن ينتهي، يمضي سطرًا بعد سطر ويحكي عن البحر والجبل والمدينة القديمة. ";
    stage.say(ali, long1.repeated(5));
    stage.say(staff,
              QString("A very long text that goes on and on over many lines until it has to be cut. ").repeated(5));
    // Tall because of its line breaks, while the next text, 300 letters without a space, offers no
    // place to break between words.
    stage.say(alina, "one\ntwo\nthree\nfour\nfive");
    stage.say(guest, QString("W").repeated(300));
    stage.say(ali, "<b>bold?</b> <img src='file:///etc/passwd'>");
    // A reply is chosen first and belongs to the next message sent, so the short answer quotes the
    // row with the tags.
    stage.outgoing().reply(stage.latest());
    stage.send("إجابة قصيرة");
    // This second reply is never sent, which leaves the quote waiting at the input when the
    // picture is taken.
    stage.outgoing().reply(stage.latest());
}

static void longNames(ChatStage &stage)
{
    const QStringList names{"أبو عبدالله الراوي صاحب المجلس الكبير والقهوة الطيبة",
                            "Camille de Saint-Rémy-lès-Chevreuse et de la Tour d'Auvergne", "🌙🌹 نور ✨ Noor ✨🌹🌙"};
    for (int i = 0; i < names.size(); ++i) {
        const QString identity = QString("user_%1_77").arg(20 + i);
        // The participant joins before speaking, so that his name can be found by the identity his
        // messages carry.
        stage.world.media().addParticipant({.identity = identity, .name = names[i]});
        stage.say(identity, "أهلًا");
        // Each one mentions the next, and the last mentions the first: for i = 2, (2 + 1) % 3 is
        // 0. The 3 has to stay equal to the length of the list.
        stage.say(identity, "@" + names[(i + 1) % 3] + " where are you?");
    }
    stage.line(stage.world.texts.text("error.message_deleted_by", {{"deleter", names[0]}, {"sender", names[1]}}),
               "admin_alert");
    stage.line(stage.world.texts.text("error.unsigned_notice", {{"text", "الخدمة تتوقف الليلة ساعة واحدة للصيانة"}}),
               "unsigned");
    addAnnouncement(stage, "", "https://pictures.example/a.png");
}

static void pictures(ChatStage &stage)
{
    stage.say(ali, "", {{"imageUrl", "https://pictures.example/photo.png"}});
    stage.say(staff, "a sticker", {{"imageUrl", "https://pictures.example/sticker.png"}, {"isSticker", true}});
    stage.say(alina, "صورة من الرحلة", {{"imageUrl", "https://pictures.example/trip.png"}});
}

static void voices(ChatStage &stage)
{
    // Raising the stage's own counter gives each note a new id. The duration is in milliseconds,
    // so 7300 is 7.3 seconds, and it is stated by the message, whatever the sound data holds.
    const auto speak = [&](const QString &sender, const QByteArray &sound, int duration) {
        stage.world.clock.advance(4s);
        stage.receive(sender, {{"type", "voice"},
                               {"audioData", QString(sound.toBase64())},
                               {"messageId", ++stage.lastId},
                               {"private", false},
                               {"durationMs", duration}});
    };
    speak(ali, someSound, 7300);
    speak(staff, someSound, 10'000);
    // The data are the letters of a text instead of a sound, for a note that can't be decoded.
    speak(alina, "a text", 2000);
    stage.send("سمعتك");
    // The stage's clock is moved by hand, so these four seconds of recording pass without any real
    // waiting. They must lie between start and stop to count for the note.
    stage.recording.startVoiceRecording();
    stage.world.clock.advance(4s);
    stage.recording.stopVoiceRecordingAndSend();
    stage.world.clock.advance(2s);
}

static void playFirst(ChatStage &stage)
{
    // The click has to come first: the last entry of made is then the player created for this
    // note, and the lines below set its state by hand.
    click(stage, "msg.voice.play");
    QTest::qWait(300);
    stage.audio.made.last()->length = 10'000;
    stage.audio.made.last()->set(true, 4000);
}

static void openVoiceDialog(ChatStage &stage, Clock::Duration held = {})
{
    stage.openers.open("voice_note");
    QTest::qWait(300);
    // Without a time the dialog stays as it opens, before any recording.
    if (held == Clock::Duration())
        return;
    // The recording is started but not stopped, so the picture catches it still running after the
    // given time.
    stage.recording.startVoiceRecording();
    stage.world.clock.advance(held);
}

static void lookAtPhoto(ChatStage &stage, const QString &file)
{
    // The choice must be in place before the button is clicked, since it stands in for what the
    // user would pick. "photo-refused" passes a sound here instead of a picture.
    stage.files.choice = assets::path(file);
    stage.openers.open("chat_photo");
    click(stage, "chat.photo.from_gallery");
    QTest::qWait(600);
}

// Leaves three sent messages in three states: the first read, the second delivered, the third
// without any receipt. Each receipt names the latest message, so it has to follow its own message
// directly.
static void privately(ChatStage &stage)
{
    stage.sayPrivately(ali, "هل أنت هنا؟");
    stage.conversations().openPrivateChat(ali);
    stage.send("نعم");
    stage.receive(ali, {{"type", "read_receipt"}, {"messageId", stage.latest().id}, {"recipientIdentity", layla}});
    stage.send("yes I am");
    stage.receive(ali, {{"type", "delivery_receipt"}, {"messageId", stage.latest().id}});
    stage.send("وأنت؟");
}

// Hands the message to the media layer under a chosen topic and sender. The sender is separate
// from the content, so a message that also names its author, as in "refused", has to give both.
static void command(ChatStage &stage, const QString &sender, QJsonObject message,
                    const QString &topic = "floor_control")
{
    stage.world.media().receive(message, topic, sender);
}

// The chat uses scripted dialogs, which show nothing. This shows the last one in the window.
static void showDialog(ChatStage &stage)
{
    stage.world.room.session().flows().run([&stage]() -> Task<> {
        // The qualified name is needed because the stage has a dialogs member of its own, which
        // hides the one of ChatWorld. The hidden one recorded what was asked; the stage's own
        // shows it. Something must have been asked before, or there is no last dialog to take.
        const ScriptedDialogs &asked = stage.ChatWorld::dialogs;
        co_await stage.dialogs.showAppDialog(asked.shown.last(), asked.latest);
    });
}

static void announce(ChatStage &stage)
{
    // Unlike addAnnouncement(), this leaves out sendAsChat and is shown as a dialog.
    command(stage, staff,
            {{"type", "public_message"},
             {"text", "مسابقة الليلة بعد ساعة.\nBring your friends!"},
             {"imageUrl", "https://pictures.example/quiz.png"}});
    showDialog(stage);
}

static void speakToAll(ChatStage &stage)
{
    // The role is set before the dialog opens, so that the dialog meets a user who already holds
    // it.
    stage.world.room.localUser()->setRole(roles::blueSupervisor, Permission::CanSendMessage);
    stage.openers.open("public_message");
    QTest::qWait(400);
}

static void speakInVain(ChatStage &stage)
{
    speakToAll(stage);
    // Relies on the dialog having given the focus to its text field, after the wait in
    // speakToAll(). The Tab below then moves from that field to the switch.
    stage.view.activeFocusItem()->setProperty("text", "مسابقة الليلة بعد ساعة.\nBring your friends!");
    QTest::keyClick(&stage.view, Qt::Key_Tab);
    QTest::keyClick(&stage.view, Qt::Key_Space); // switches on that the announcement also appears in the chat
    QTest::qWait(200);
    // Set only now, so that opening and filling in the dialog go normally and the failure meets
    // the sending.
    stage.world.media().failure.emplace();
    click(stage, "public_msg.send_to_all");
}

static void speak(ChatStage &stage)
{
    FloorState state;
    state.speakers = {layla};
    stage.world.room.floor()->applyFloorState(state);
}

static void openPanel(ChatStage &stage, bool withStickers = false)
{
    click(stage, "chat.input.emoji");
    // The stickers are a tab inside the panel, so its button can be clicked only once the panel is
    // open.
    if (withStickers)
        click(stage, "chat.emoji_tab.stickers");
    QTest::qWait(600);
}

static void saveTexts(ChatStage &stage)
{
    const QJsonArray texts{"السلام عليكم ورحمة الله وبركاته",
                           "Good evening everybody, and welcome to the room. Please be kind to "
                           "each other, and wait for your turn on the stage.",
                           "", "👏👏👏"};
    // Stored before the window is shown; the scenes open the dialog afterwards, in their second
    // step. The empty third text is kept as an entry.
    stage.world.preferences.write("saved_messages", QString::fromUtf8(encodeJson(texts)));
}

static void keepStickers(ChatStage &stage, int count)
{
    QJsonArray addresses;
    // The size of the list serves as the counter, too: a count of 3 gives 0.png, 1.png and 2.png.
    // A count of 0 gives a successful answer with an empty list, which differs from the error in
    // "stickers-failed".
    while (addresses.size() < count)
        addresses << QString("https://a.example/%1.png").arg(addresses.size());
    stage.world.replies["get_my_stickers"] = {{"success", true}, {"stickers", addresses}};
}

static void offerMore(ChatStage &stage)
{
    const QColor blue = 0x2196F3;
    stage.openers.offer(
        "camera", {.icon = "videocam", .color = blue, .text = "chat.more_option.camera", .state = DoorEntry::Active},
        {});
    stage.openers.offer(
        "voice_note", {.icon = "mic", .color = blue, .text = "chat.more_option.voice", .state = DoorEntry::Muted}, {});
    stage.moreOptions.open();
}

// play fills the chat before the window is shown; then runs afterwards, for steps that need
// visible items, focus or keys. Without then, the picture shows what play left. A scene that isn't
// registered gets an empty account.
struct Scene {
    const char *name;
    std::function<void(ChatStage &)> play;
    std::function<void(ChatStage &)> then = {};
    bool isRegistered = true;
};

static const QList<Scene> scenes = {
    {"talk", talk},
    {"long", longTexts},
    {"names", longNames},
    {"pictures", pictures},
    {"voices", voices},
    {"voice-playing", voices, playFirst},
    {"voice-dialog", talk, [](ChatStage &stage) { openVoiceDialog(stage); }},
    {"voice-opening", talk,
     [](ChatStage &stage) {
         // Set before the dialog opens, because openVoiceDialog() starts the recording itself. The
         // refusal in "voice-busy" follows the same order.
         stage.recorder.isSilent = true;
         openVoiceDialog(stage, 1s);
     }},
    {"voice-recording", talk, [](ChatStage &stage) { openVoiceDialog(stage, 7s); }},
    {"voice-busy", talk,
     [](ChatStage &stage) {
         stage.recorder.refusal = Failure::Recording;
         openVoiceDialog(stage, 1s);
     }},
    {"photo-source", talk, [](ChatStage &stage) { stage.openers.open("chat_photo"); }},
    {"photo-preview", talk, [](ChatStage &stage) { lookAtPhoto(stage, "avatars/avatar_5.png"); }},
    {"photo-refused", talk, [](ChatStage &stage) { lookAtPhoto(stage, "sounds/in.mp3"); }},
    {"private", privately},
    {"blocked", privately, [](ChatStage &stage) { stage.conversations().togglePrivateChatBlock(ali); }},
    {"empty", [](ChatStage &) {}},
    {"menu", talk, [](ChatStage &stage) { press(stage, "hi"); }},
    {"react", talk, [](ChatStage &stage) { press(stage, "👍", 1); }},
    {"delete", talk, [](ChatStage &stage) { press(stage, "👍", 3); }},
    {"viewer", pictures, [](ChatStage &stage) { stage.actions.showPicture("https://pictures.example/photo.png"); }},
    // A click on the heart below one of the messages
    {"reactors", talk, [](ChatStage &stage) { QTest::mouseClick(&stage.view, Qt::LeftButton, {}, {795, 627}); }},
    {"offline", privately, [](ChatStage &stage) { stage.world.media().removeParticipant(ali); }},
    {"on-stage", speak},
    {"paused", speak, [](ChatStage &stage) { stage.world.room.floor()->togglePauseMic(); }},
    {"not-heard", speak, [](ChatStage &stage) { stage.world.media().becomeReconnecting(); }},
    {"muted", talk,
     [](ChatStage &stage) {
         command(stage, staff, {{"type", "floor_control"}, {"action", "MUTE_CHAT"}, {"target", layla}});
     }},
    {"night", talk, [](ChatStage &stage) { command(stage, staff, {{"type", "template_update"}, {"template_id", 8}}); }},
    {"refused", talk,
     [](ChatStage &stage) {
         // The refusal of private messages has to arrive before the private chat is opened, so
         // that opening it asks the dialog shown below.
         command(stage, ali, {{"type", "floor"}, {"action", "profile"}, {"from", ali}, {"rejectPM", true}}, "floor");
         stage.conversations().openPrivateChat(ali);
         showDialog(stage);
     }},
    {"announcement", talk, announce},
    {"speak-to-all", talk, speakToAll},
    {"speak-to-all-in-vain", talk, speakInVain},
    {"warning", talk,
     [](ChatStage &stage) {
         command(stage, staff, {{"type", "user_warning"}, {"text", "من فضلك لا تكرر الرسالة نفسها."}});
         showDialog(stage);
     }},
    {"emoji", talk, [](ChatStage &stage) { openPanel(stage); }},
    {"emoji-search", talk,
     [](ChatStage &stage) {
         openPanel(stage);
         stage.emoji.setSearch("heart");
     }},
    {"stickers-guest", talk, [](ChatStage &stage) { openPanel(stage, true); }, false},
    {"stickers-loading", talk,
     [](ChatStage &stage) {
         // Must precede opening the panel, so that the request for stickers is still waiting when
         // the picture is taken.
         stage.world.http.arrival.emplace();
         openPanel(stage, true);
     }},
    {"stickers-none", talk,
     [](ChatStage &stage) {
         keepStickers(stage, 0);
         openPanel(stage, true);
     }},
    {"stickers", talk,
     [](ChatStage &stage) {
         keepStickers(stage, 10);
         openPanel(stage, true);
     }},
    {"stickers-failed", talk,
     [](ChatStage &stage) {
         stage.world.replies["get_my_stickers"] = {{"error", "x"}};
         openPanel(stage, true);
     }},
    {"sticker-menu", talk,
     [](ChatStage &stage) {
         stage.chat.stickers()->openMenu("https://a.example/1.png");
         showDialog(stage);
     }},
    {"more", talk, offerMore},
    {"saved", saveTexts, [](ChatStage &stage) { stage.openers.open("saved_messages"); }},
    {"saved-edit", saveTexts,
     [](ChatStage &stage) {
         stage.openers.open("saved_messages");
         click(stage, "chat.saved_messages.edit_tooltip");
     }},
    {"saved-none", talk, [](ChatStage &stage) { stage.openers.open("saved_messages"); }},
    {"away", talk,
     [](ChatStage &stage) {
         // Scrolls 400 pixels up, away from the newest rows, before three more messages arrive.
         stage.list()->setProperty("contentY", stage.list()->property("contentY").toDouble() - 400);
         QTest::qWait(100);
         for (const char *text : {"one", "two", "three"})
             stage.say(ali, text);
     }},
};

int main(int count, char **arguments)
{
    QGuiApplication application(count, arguments);
    assets::setFolder(places::assets());
    fonts::loadAppFont();
    const QDir folder(count > 1 ? arguments[1] : "chat-gallery");
    // Creates the folder itself, with any parents it needs; one that already exists is fine.
    folder.mkpath(".");
    for (const Scene &scene : scenes) {
        for (const QString &locale : {QString("ar"), QString("en")}) {
            for (const bool dark : {false, true}) {
                const QString name = QStringList{scene.name, locale, dark ? "dark" : "light"}.join('-');
                // The optional second argument selects pictures by the start of their names:
                // "talk-ar" gives talk-ar-light and talk-ar-dark, while "stickers" takes
                // "stickers-guest" and the other scenes that begin so, too.
                if (count > 2 && !name.startsWith(QString(arguments[2])))
                    continue;
                // Each picture gets a new stage, so nothing a scene changes, such as a role or a
                // failure, reaches the next one.
                ChatStage stage(locale, scene.isRegistered ? registered : QJsonObject());
                stage.world.settings.setDarkMode(dark);
                scene.play(stage);
                stage.show();
                QTest::qWait(300);
                if (scene.then)
                    scene.then(stage);
                // Lets animations and late changes settle, so that the picture shows the final
                // state.
                QTest::qWait(600);
                stage.view.grabWindow().save(folder.filePath(name + ".png"));
            }
        }
    }
    return 0;
}
