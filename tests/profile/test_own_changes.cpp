// Somebody changes his profile, photos, comments and stickers while answers of the service get lost. In the end, what
// he sees and reads must agree with what the service has stored. readUserProfile() explains the service's short keys.
#include "ProfileParts.h"
#include "base/Assets.h"
#include "chat/Chat.h"
#include "profile/PhotoComments.h"
#include "profile/ProfileEditor.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "support/ServedWorld.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QImage>
#include <QTest>

namespace {

const QString name = "عمر الشامي";

struct Owner : ServedWorld, ProfileParts {
    explicit Owner(DevService &service) : ServedWorld(service, "omar"), ProfileParts(static_cast<RoomWorld &>(*this))
    {
        files.choice = places::assets() + "/background/bgs13.png";
        dialogs.answers["ProfilePictureSheet"] = {"gallery"};
        flows.run([this]() -> Task<> { co_await room.connectToRoom(name, "Majlis", 101); });
        openers.open("profile_editor");
        chat.stickers()->loadMyStickers();
        commenter = {name, "P", record()["ALK"].toString()};
        comments = std::make_unique<PhotoComments>(needs, photos()[0].id, commenter);
        comments->reload();
    }

    bool isBusy() const
    {
        return editor.isSaving() || editor.isUploadingPicture() || chat.stickers()->isUploading() ||
               comments->isSending();
    }

    // These read what the service has stored.
    QJsonObject record() { return wait(profiles.fetchRegisteredProfile(name, ProfileService::Newest))->own; }
    QList<ProfileGalleryImage> photos() { return wait(profiles.fetchProfileGallery(name, ProfileService::Newest)); }
    qsizetype countComments() { return wait(ImageComments(api).fetchImageComments(photos()[0].id)).size(); }
    QStringList keptStickers()
    {
        const QJsonObject whose{{"session_token", wait(session.readSessionToken())}};
        return wait(api.postJson(addresses.fixedApiUrl("get_my_stickers"), whose))
            .json["stickers"]
            .toVariant()
            .toStringList();
    }

    void chooseForSticker(const QString &what)
    {
        dialogs.answers["StickerSheet"] = {what};
        if (what == "save")
            chat.stickers()->offerToSave(sticker);
        else
            chat.stickers()->openMenu(sticker);
    }

    static inline const QString sticker = "https://a.test/9";
    ScriptedFilePicker files;
    ProfileEditor editor{needs, files, room};
    ChatPrivacy privacy{preferences, ignored};
    Chat chat{{ui, settings, sounds, privacy, api, session}, room};
    Commenter commenter;
    std::unique_ptr<PhotoComments> comments;
};

struct Deed {
    const char *name;
    const char *call;
    const char *failure; // what may be said when it isn't done
    std::function<void(Owner &)> act;
    std::function<QVariant(Owner &)> served; // the value on the service
    std::function<QVariant(Owner &)> shown; // the value on the screen
    std::function<void(Owner &)> prepare = {};
};

const QList<Deed> &deeds()
{
    const auto countPhotos = [](Owner &omar) { return QVariant(omar.photos().size()); };
    const auto photosShown = [](Owner &omar) { return QVariant(omar.editor.gallery()->images()->count()); };
    const auto countComments = [](Owner &omar) { return QVariant(omar.countComments()); };
    const auto commentsShown = [](Owner &omar) { return QVariant(omar.comments->rows()->count()); };
    const auto stickers = [](Owner &omar) { return QVariant(omar.keptStickers()); };
    const auto stickersShown = [](Owner &omar) {
        return QVariant(static_cast<QStringListModel *>(omar.chat.stickers()->list())->stringList());
    };
    static const QList<Deed> all{
        {"texts", "/kit/update_profile.php", "profile.error.save_failed",
         [](Owner &omar) { omar.editor.saveProfile(); },
         [](Owner &omar) { return QVariant(omar.record()["MOD"] == "Tea first"); },
         [](Owner &omar) { return QVariant(!omar.editor.form()->hasChanged()); },
         [](Owner &omar) { omar.editor.form()->enter("MOD", "Tea first"); }},
        {"picture", "upload_profile_image", "profile.error.upload_failed",
         [](Owner &omar) { omar.editor.pickAndUploadProfilePicture(); },
         [](Owner &omar) { return QVariant(omar.addresses.profilePhoto(omar.record()["PIC"].toString())); },
         [](Owner &omar) {
             const QUrl &picked = omar.editor.pickedPicture();
             return QVariant(picked.isEmpty() ? omar.editor.pictureAddress() : picked.toString());
         }},
        {"photo added", "upload_gallery_image", "profile.error.upload_failed",
         [](Owner &omar) { omar.editor.gallery()->addGalleryPhoto(); }, countPhotos, photosShown},
        {"photo deleted", "/kit/delete_gallery_image.php", "profile.gallery.delete_failed",
         [](Owner &omar) {
             omar.dialogs.answers["ConfirmDialog"] = {true};
             omar.editor.gallery()->deleteGalleryImage(omar.photos()[0].id);
         },
         countPhotos, photosShown},
        {"comment written", "/kit/add_image_comment.php", "profile.view.comment_failed",
         [](Owner &omar) { omar.comments->write("Lovely"); }, countComments, commentsShown},
        {"comment deleted", "/kit/delete_image_comment.php", "profile.view.comment_delete_failed",
         [](Owner &omar) {
             omar.dialogs.answers["ConfirmDialog"] = {true};
             omar.comments->rows()->choose(0, {});
         },
         countComments, commentsShown},
        {"sticker kept", "save_sticker", "msg.sticker.save_failed", [](Owner &omar) { omar.chooseForSticker("save"); },
         stickers, stickersShown},
        {"sticker deleted", "delete_sticker", "chat.sticker_menu.delete_failed",
         [](Owner &omar) { omar.chooseForSticker("delete"); }, stickers, stickersShown,
         [](Owner &omar) { omar.chooseForSticker("save"); }},
        {"sticker pasted", "upload_sticker", "chat.sticker.upload_failed",
         [](Owner &omar) {
             QImage picture(300, 200, QImage::Format_RGB32);
             picture.fill(Qt::red);
             QGuiApplication::clipboard()->setImage(picture);
             omar.chat.stickers()->paste();
         },
         stickers, stickersShown},
    };
    return all;
}

} // namespace

class OwnChangesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }
    void init() { m_service.control("POST", "reset"); }
    void cleanup() { QCOMPARE(m_service.problems(), QJsonArray()); }

    void screenWordsAndServiceAgree_data() { addLostAnswers(deeds()); }
    void screenWordsAndServiceAgree()
    {
        QFETCH(int, deed);
        QFETCH(int, answer);
        const Deed &tried = deeds()[deed];
        const LostAnswer lost = lostAnswers()[answer];
        Owner omar(m_service);
        if (tried.prepare)
            tried.prepare(omar);
        const QVariant before = tried.served(omar);
        QCOMPARE(tried.shown(omar), before);
        QJsonObject fault = lost.fault;
        fault.insert("endpoint", tried.call);
        m_service.control("POST", "faults", fault);
        omar.notices.showSnackBar({});
        tried.act(omar);
        QTRY_VERIFY(omar.staysQuiet() && !omar.isBusy());
        m_service.control("DELETE", "faults");

        const QVariant served = tried.served(omar);
        QCOMPARE(served != before, lost.isDone);
        QCOMPARE(tried.shown(omar), served);
        const QString told = omar.notices.text() + u'\n' + omar.dialogs.latest["text"].toString();
        const QString failure = lost.reason.isEmpty() ? omar.texts.text(tried.failure) : lost.reason;
        QVERIFY2(told.contains(failure) != lost.isDone, qPrintable(told));
        QVERIFY2(!told.contains(omar.texts.text("error.outcome_unknown")), qPrintable(told));
    }

private:
    DevService m_service;
};

QTEST_MAIN(OwnChangesTest)
#include "test_own_changes.moc"
