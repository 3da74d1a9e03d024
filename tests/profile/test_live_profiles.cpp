// Two people look at each other's profiles, over the real media engine and the stand-in service.
#include "ProfileParts.h"
#include "base/Assets.h"
#include "chat/LiveWriter.h"
#include "platform/media/MediaEngine.h"
#include "support/Places.h"

#include <QTest>

// Two visitors enter a room over one engine, open profiles there, and what one does is looked for
// on the other's side. open() takes the profile from the dialog it has just caused, and
// firstPhoto() goes on from there to the comments of a photo. A profile loads after it is opened,
// so the tests wait for its photos before they call firstPhoto(). In the second test the service
// itself plays the visitor.
struct Visitor : LiveWriter, ProfileParts {
    Visitor(DevService &service, MediaRooms rooms, const QString &account)
        : LiveWriter(service, std::move(rooms), account), ProfileParts(static_cast<LivePerson &>(*this))
    {}

    OpenProfile *open(const LivePerson &whom)
    {
        // Without this, a profile from an earlier call could be taken for the new one. If no
        // profile is shown, the result is null.
        dialogs.latest.clear();
        const QString shown = room.session().names().displayNameForIdentity(whom.identity()); // as in menus
        openers.open("profile", {{"identity", whom.identity()}, {"name", shown}});
        return dialogs.latest["profile"].value<OpenProfile *>();
    }
    static PhotoComments *firstPhoto(OpenProfile &profile)
    {
        // The list of photos must not be empty here. The id is passed as a double, which holds
        // whole numbers exactly up to 2^53.
        PhotoComments *comments = profile.comments(double(profile.photos()[0].value<ProfileGalleryImage>().id));
        comments->loadOnce();
        return comments;
    }
};

class LiveProfilesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void lookAtEachOther()
    {
        DevService service;
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        Visitor omar(service, engine.rooms(), "omar");
        Visitor layla(service, engine.rooms(), "layla");
        QVERIFY(omar.enter("عمر الشامي") && layla.enter("ليلى"));
        QTRY_VERIFY(omar.room.participants()->find(layla.identity()));
        QTRY_VERIFY(layla.room.participants()->find(omar.identity()));

        OpenProfile *seen = omar.open(layla);
        QVERIFY(seen);
        QTRY_VERIFY(seen->isKnown() && !seen->photos().isEmpty() && seen->people());
        QCOMPARE(seen->name(), "ليلى");
        // Opening her profile is enough for a message to reach her, in her own language and with
        // his name.
        QTRY_COMPARE(layla.latest().text, layla.texts.text("error.profile_viewed", {{"name", "عمر الشامي"}}));

        // He writes a comment; she reads it and deletes it.
        PhotoComments *his = Visitor::firstPhoto(*seen);
        QTRY_VERIFY(his->isKnown() && his->mayWrite());
        // The photo may have comments already, so the test counts from what it finds.
        const int before = his->rows()->count();
        // Right-to-left words, a joined emoji, markup, an entity, an empty line and two spaces in
        // a row must all come back unchanged.
        const QString comment = u"می‌خواهم 👨‍👩‍👧 <b>&amp;</b> code:345\n\nكلام  جميل"_qs;
        his->write(comment);
        QTRY_VERIFY(!his->isSending());
        QCOMPARE(his->rows()->count(), before + 1);
        OpenProfile *own = layla.open(layla);
        QTRY_VERIFY(own && own->isKnown() && !own->photos().isEmpty());
        QVERIFY(own->isOwn());
        PhotoComments *hers = Visitor::firstPhoto(*own);
        QTRY_VERIFY(hers->isKnown() && hers->mayWrite());
        QCOMPARE(hers->rows()->count(), before + 1);
        // The new comment is the last row. With two comments before, it has index 2 of three rows.
        QCOMPARE(hers->rows()->index(before, 0).data(CardRows::Card).toMap()["text"], comment);
        layla.dialogs.answers["ConfirmDialog"] << QVariant(true);
        hers->rows()->choose(before, {});
        QTRY_COMPARE(hers->rows()->count(), before);
        // He reads the list again from the service, which shows that her deletion was stored and
        // not just taken off her screen.
        his->reload();
        QTRY_COMPARE(his->rows()->count(), before);
        QCOMPARE(service.problems(), QJsonArray());
    }

    void hearsOfASimulatedVisitor()
    {
        if (DevService::isOnLiveKit())
            QSKIP("nobody simulated comes there");
        DevService service(QStringList{"--company"});
        SystemClock clock;
        MediaEngine engine(places::data(), clock);
        Visitor layla(service, engine.rooms(), "layla");
        QVERIFY(layla.enter("ليلى"));
        // The visit is made to a room number, so she must have entered that room before.
        service.control("POST", "profiles/visit", {{"room_number", LivePerson::roomNumber}});
        const auto isVisit = [](const ChatMessage &message) { return message.systemMessageType == "profile_view"; };
        // The whole log is searched, since other messages may stand before or after this one.
        QTRY_VERIFY(std::ranges::any_of(layla.room.chatLog()->chatMessages(), isVisit));
    }
};

QTEST_GUILESS_MAIN(LiveProfilesTest)
#include "test_live_profiles.moc"
