// Layla records a voice note and sends a photo. Omar hears the note from his loudspeaker and sees the photo. Each has a
// program of his own with real sound, the real media engine and the stand-in service.
#include "LiveWriter.h"
#include "base/Assets.h"
#include "chat/ChatPhotos.h"
#include "chat/VoiceNotePlayer.h"
#include "chat/VoicePlayers.h"
#include "chat/VoiceRecording.h"
#include "platform/media/MediaEngine.h"
#include "platform/media/SystemMediaDevices.h"
#include "platform/media/SystemVoiceRecorder.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "support/SoundSystem.h"

#include <QImage>
#include <QRandomGenerator>

using namespace std::chrono_literals;

// Shared by the engine and both talkers' sound devices. Being static, it outlives the test object
// that holds them.
static SystemClock systemClock;

// A LiveWriter with real sound devices, a recorder and a scripted file picker. Members are
// initialised in the order of their declaration, and each takes references to earlier ones: the
// recorder needs the sound, the recording needs the recorder. Keep that order.
struct Talker : LiveWriter {
    Talker(DevService &service, MediaRooms rooms, const QString &account)
        : LiveWriter(service, std::move(rooms), account, std::make_unique<SystemMediaDevices>(systemClock))
    {}

    // Records two seconds, and sends them to the conversation that he has open.
    void say()
    {
        openers.open("voice_note");
        recording.startVoiceRecording();
        // On failure QTRY_COMPARE returns from the function around it. Inside a lambda it leaves
        // only the lambda, so the recording is still stopped below.
        [&] { QTRY_COMPARE(recording.elapsed(), "00:02"); }();
        recording.stopVoiceRecordingAndSend();
        [&] { QTRY_COMPARE(recording.state(), VoiceRecording::Idle); }();
    }
    // Sends a photo the way a user would: picks the gallery, chooses the file and accepts the
    // preview. The answers must be in place before the opener runs, as the dialogs ask for them on
    // the way.
    void show(const QString &path)
    {
        files.choice = path;
        dialogs.answers["PhotoSourceDialog"] = {QVariant("gallery")};
        dialogs.answers["PhotoPreviewDialog"] = {QVariant(true)};
        openers.open("chat_photo");
    }

    // The cast holds because the constructor above always hands a SystemMediaDevices to the base.
    SystemMediaDevices &sound = static_cast<SystemMediaDevices &>(*devices);
    SystemVoiceRecorder recorder{sound};
    ScriptedFilePicker files;
    const ChatNeeds needs{ui, settings, sounds, privacy, api, session};
    VoiceRecording recording{needs, room, chat, recorder};
    ChatPhotos photos{needs, room, chat, files};
};

class LiveMediaTest : public QObject
{
    Q_OBJECT

    SoundSystem m_soundSystem;
    DevService m_service;
    std::unique_ptr<MediaEngine> m_engine;
    // Declared after the service and the engine, so the talkers are destroyed before both even
    // when cleanup doesn't run to its end.
    std::unique_ptr<Talker> m_layla, m_omar;
    QTemporaryDir m_folder;

    // Gives the path of the new file, or an empty string if it can't be opened or is written only
    // in part.
    QString write(const QString &name, const QByteArray &content)
    {
        QFile file(m_folder.filePath(name));
        return file.open(QFile::WriteOnly) && file.write(content) == content.size() ? file.fileName() : QString();
    }
    QString photo()
    {
        // Larger than what is sent, so that the photo has to be scaled down on its way.
        QImage image(4000, 3000, QImage::Format_RGB32);
        image.fill(Qt::darkCyan);
        const QString path = m_folder.filePath("photo.jpg");
        return image.save(path, "JPEG") ? path : QString();
    }

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), systemClock);
        m_layla = std::make_unique<Talker>(m_service, m_engine->rooms(), "layla");
        m_omar = std::make_unique<Talker>(m_service, m_engine->rooms(), "omar");
        m_layla->settings.setPreferredAudioInput("microphone", "microphone");
        QVERIFY(m_layla->enter("ليلى") && m_omar->enter("عمر الشامي"));
        QTRY_COMPARE(m_layla->people().size(), 2);
        QTRY_COMPARE(m_omar->people().size(), 2);
    }

    void cleanupTestCase()
    {
        // Both programs are closed before the list of problems is read, so it also covers what
        // they do while closing.
        m_omar.reset();
        m_layla.reset();
        QCOMPARE(m_service.problems(), QJsonArray());
    }

    void aToneIsHeardFromTheOthersLoudspeaker()
    {
        const Whistler person;
        m_layla->say();
        QVERIFY(m_layla->notices.text() == m_layla->texts.text("voice.sent_success"));
        QTRY_VERIFY(m_omar->latest().data.isValid());
        QVERIFY(!m_omar->latest().isPrivate);

        VoicePlayers players(m_omar->ui, m_omar->sound.notePlayers());
        VoiceNotePlayer note;
        note.setProperty("note", m_omar->latest().data);
        // Quiet before playback and loud during it: the two limits, 50 and 1000, lie far apart, so
        // background noise can't pass for the tone.
        QVERIFY(person.level() < 50);
        note.toggleVoiceMessagePlayback();
        QTRY_VERIFY(person.level() > 1000);
        QTRY_VERIFY(!note.isPlaying());

        m_layla->chat.conversations()->openPrivateChat(m_omar->identity());
        // Omar still has the public conversation open, so this second note counts as unread until
        // he opens the private one.
        m_layla->say();
        QTRY_COMPARE(m_omar->chat.conversations()->unreadCount(), 1);
        m_omar->chat.conversations()->openPrivateChat(m_layla->identity());
        QVERIFY(m_omar->latest().isPrivate);
        QCOMPARE(m_omar->latest().data, m_layla->latest().data);
    }

    void aPhotoArrivesWhereSheBegan()
    {
        m_layla->chat.conversations()->openPrivateChat(m_omar->identity());
        m_omar->chat.conversations()->openPrivateChat(m_layla->identity());
        m_layla->show(photo());
        // Layla closes the private chat right after sending. The photo must still go to the
        // conversation in which she chose it, not to the one open later.
        m_layla->chat.conversations()->closePrivateChat();
        // The latest message may still be a voice note from the case before, so the wait is for an
        // image address and not just for a message.
        QTRY_VERIFY(!m_omar->latest().imageUrl.isEmpty());
        QVERIFY(m_omar->latest().isPrivate);
        const HttpReply reply = wait(m_omar->http.send({.address = QUrl(m_omar->latest().imageUrl)}));
        // Both sides shrink by the same factor: 4000 × 0.48 = 1920 and 3000 × 0.48 = 1440.
        QCOMPARE(QImage::fromData(reply.body).size(), QSize(1920, 1440));
    }

    void whatGoesWrongIsTold_data()
    {
        QTest::addColumn<QString>("file");
        QTest::addColumn<QJsonObject>("fault");
        QTest::addColumn<QString>("reason");
        QImage noise(1900, 1900, QImage::Format_RGB32);
        // Random pixels hardly compress, so the PNG stays near 1900 × 1900 × 3 = 10,830,000 bytes,
        // though its sides are shorter than the 1920 seen above.
        for (int y = 0; y < noise.height(); ++y)
            QRandomGenerator::global()->fillRange(reinterpret_cast<quint32 *>(noise.scanLine(y)), noise.width());
        noise.save(m_folder.filePath("large.png"));
        // The name ends in .jpg but the content is text, so the ending alone must not decide.
        QTest::newRow("a text") << write("text.jpg", "Dear all") << QJsonObject() << "error.image_unknown_format";
        QTest::newRow("too large") << m_folder.filePath("large.png") << QJsonObject() << "error.image_too_large";
        QTest::newRow("slow") << photo() << QJsonObject{{"swallow", "silent"}} << "error.image_upload_timeout";
        QTest::newRow("failing") << photo() << QJsonObject{{"status", 500}} << "error.image_upload_failed";
    }
    void whatGoesWrongIsTold()
    {
        QFETCH(QString, file);
        QFETCH(QJsonObject, fault);
        QFETCH(QString, reason);
        // Rows with an empty fault leave the service as it is. The others disturb a single upload,
        // so the fault doesn't reach the next row.
        if (!fault.isEmpty()) {
            fault.insert("endpoint", "/photos/upload.php");
            fault.insert("times", 1);
            m_service.control("POST", "faults", fault);
        }
        // Takes away the notice of the row before, which could otherwise satisfy the wait below.
        m_layla->notices.hide();
        // QTRY_VERIFY gives up after five seconds by default. At speed 20 these cover 100 seconds
        // of her clock, enough for the upload's time limit to pass.
        m_layla->clock.setSpeed(20);
        m_layla->show(file);
        QTRY_VERIFY(m_layla->notices.text().contains(m_layla->texts.text(reason)));
        m_layla->clock.setSpeed(1);
        QVERIFY(!m_layla->dialogs.open.contains("LoadingDialog"));
    }
};

QTEST_MAIN(LiveMediaTest)
#include "test_live_media.moc"
