// Somebody changes his profile while another member is in the room, with the real media engine and the stand-in
// service. What the service has stored in the end must be right.
#include "ProfileParts.h"
#include "base/Assets.h"
#include "platform/media/MediaEngine.h"
#include "profile/ProfileEditor.h"
#include "support/LivePerson.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"

#include <QTest>

// A member saves his profile and uploads a picture, and both the stored record and the other
// member's view of him are checked. The service, the engine and both people are set up once and
// shared by the tests, so what one test stores is there for the next. Both enter the room before
// the editor is opened, and the tests begin only when the profile is loaded. At the end the people
// are dropped before the engine from which they got their rooms.
struct ProfileOwnerInRoom : LivePerson, ProfileParts {
    template <typename... With>
    explicit ProfileOwnerInRoom(With &&...with)
        : LivePerson(std::forward<With>(with)...), ProfileParts(static_cast<LivePerson &>(*this))
    {
        files.choice = places::assets() + "/background/bgs13.png";
        dialogs.answers["ProfilePictureSheet"] = {"gallery"};
    }

    ScriptedFilePicker files;
    ProfileEditor editor{needs, files, room};
};

class LiveProfileEditorTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_omar = std::make_unique<ProfileOwnerInRoom>(m_service, m_engine->rooms(), "omar");
        m_camille = std::make_unique<LivePerson>(m_service, m_engine->rooms(), "camille");
        QVERIFY(m_omar->enter(name));
        QVERIFY(m_camille->enter("Camille"));
        m_omar->openers.open("profile_editor");
        // The first test saves at once, and that needs a loaded profile.
        QTRY_VERIFY(m_omar->editor.isKnown());
    }
    void cleanupTestCase()
    {
        QCOMPARE(m_service.problems(), QJsonArray());
        m_camille.reset();
        m_omar.reset();
    }

    void leavesWhatItSavesUnchangedAsItWas()
    {
        const QJsonObject before = record();
        // record() gives an empty object when the fetch fails, and two of those would be equal. A
        // text here shows that there is something to lose.
        QVERIFY(!before["ABT"].toString().isEmpty());
        m_omar->editor.saveProfile();
        // The save goes on after the call returns. Its message is the sign that the record can be
        // read again.
        QTRY_COMPARE(m_omar->dialogs.latest["text"].toString(), m_omar->texts.text("profile.success.saved"));
        QCOMPARE(record(), before);
    }

    void showsEverybodyHisNewPicture()
    {
        // The loop below uses the result of find() directly, so he must already be in her list.
        QTRY_VERIFY(m_camille->room.participants()->find(m_omar->identity()));
        const QString before = m_omar->editor.pictureAddress();
        m_omar->editor.pickAndUploadProfilePicture();
        QTRY_VERIFY(m_omar->editor.pictureAddress() != before);
        // The cast gives both pointers one type, which the list in braces needs. His own entry in
        // the room must change as well as the one that she sees.
        for (const LivePerson *each : {static_cast<LivePerson *>(m_omar.get()), m_camille.get()}) {
            QTRY_COMPARE(each->room.participants()->find(m_omar->identity())->avatarUrl,
                         m_omar->editor.pictureAddress());
        }
    }

private:
    QJsonObject record() const // what its owner can change
    {
        const auto profile = wait(m_omar->profiles.fetchRegisteredProfile(name, ProfileService::Newest));
        return profile ? ProfileForm::fieldsOf(profile->own) : QJsonObject();
    }

    static inline const QString name = "عمر الشامي";
    DevService m_service;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<ProfileOwnerInRoom> m_omar;
    std::unique_ptr<LivePerson> m_camille;
};

QTEST_MAIN(LiveProfileEditorTest)
#include "test_live_profile_editor.moc"
