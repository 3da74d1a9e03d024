// All that somebody can change of his own profile, photos, comments and stickers, each with a way to do it and what the
// service and the screen have of it. readUserProfile() explains the service's short keys.
#pragma once

#include "ProfileParts.h"
#include "chat/Chat.h"
#include "profile/PhotoComments.h"
#include "profile/ProfileEditor.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "support/ServedWorld.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QImage>

// A signed-in owner is built with a photo, its comments and a sticker to work on, and a table
// lists the changes he can make to them. A row's act starts a change through the same objects that
// the screen uses. Its two readers then fetch the value from the service and from the screen's
// models, so that a test can compare them. A row's prepare, where it has one, must run before the
// first values are read, because it changes what they start from.
inline const QString ownerName = "عمر الشامي";

// ServedWorld comes first among the bases, because ProfileParts takes its clock, api, session, ui
// and room in its constructor and they must exist by then.
struct Owner : ServedWorld, ProfileParts {
    explicit Owner(DevService &service) : ServedWorld(service, "omar"), ProfileParts(static_cast<RoomWorld &>(*this))
    {
        files.choice = places::assets() + "/background/bgs13.png";
        dialogs.answers["ProfilePictureSheet"] = {"gallery"};
        flows.run([this]() -> Task<> { co_await room.connectToRoom(ownerName, "Majlis", 101); });
        token = wait(session.readSessionToken());
        openers.open("profile_editor");
        chat.stickers()->loadMyStickers();
        // record() passes commenter.editKey, which still has its initial value in this first call.
        // The key read here is what later calls pass.
        commenter = {ownerName, "P", record()["ALK"].toString()};
        // The account must have at least one photo. The comments can be made only after this, as
        // they need both the photo and the commenter.
        photo = photos()[0].id;
        comments = std::make_unique<PhotoComments>(needs, photo, commenter);
        comments->reload();
    }

    // True while a save, an upload or a comment is under way. Until it is false, the values on the
    // screen and on the service may still differ.
    bool isBusy() const
    {
        return editor.isSaving() || editor.isUploadingPicture() || chat.stickers()->isUploading() ||
               comments->isSending();
    }

    // These read what the service has stored.
    QJsonObject record()
    {
        // The fetch must succeed, because its result is used without asking whether there is one.
        // Remove a fault from the service before reading.
        return wait(profiles.fetchRegisteredProfile(ownerName, ProfileService::Newest, commenter.editKey))->own;
    }
    QList<ProfileGalleryImage> photos()
    {
        return wait(profiles.fetchProfileGallery(ownerName, ProfileService::Newest));
    }
    // This asks through an ImageComments of its own, so the count doesn't come from the rows with
    // which it is compared.
    qsizetype countComments() { return wait(ImageComments(api).fetchImageComments(photo)).size(); }
    QStringList keptStickers()
    {
        // The list is asked for directly, not through chat.stickers(), whose own list is the other
        // side of the comparison. An answer without "stickers" gives an empty list.
        const QJsonObject whose{{"session_token", token}};
        return wait(api.postJson(addresses.fixedApiUrl("get_my_stickers"), whose))
            .json["stickers"]
            .toVariant()
            .toStringList();
    }

    // The answer must be there before the sheet is opened. "save" goes through offerToSave(), and
    // another word, such as "delete", is chosen in the sticker's menu.
    void chooseForSticker(const QString &what)
    {
        dialogs.answers["StickerSheet"] = {what};
        if (what == "save")
            chat.stickers()->offerToSave(sticker);
        else
            chat.stickers()->openMenu(sticker);
    }

    QString token; // of his session, also when somebody else has signed in
    qint64 photo = 0;
    static inline const QString sticker = "https://a.test/9";
    ScriptedFilePicker files;
    // Members are built in the order of their declaration, so files must stand above the editor,
    // and privacy above the chat.
    ProfileEditor editor{needs, files, room};
    ChatPrivacy privacy{preferences, ignored};
    Chat chat{{ui, settings, sounds, privacy, api, session}, room};
    Commenter commenter;
    std::unique_ptr<PhotoComments> comments;
};

// The values of served and shown are compared directly, so both must have the same form: two
// counts, two lists, two addresses or two truth values.
struct OwnDeed {
    const char *name;
    const char *call;
    const char *failure; // what may be said when it isn't done
    std::function<void(Owner &)> act;
    std::function<QVariant(Owner &)> served; // the value on the service
    std::function<QVariant(Owner &)> shown; // the value on the screen
    std::function<void(Owner &)> prepare = {};
    bool isSeen = false; // in the room, when it is done
};

// The table is built at the first call and then kept, so an index into it means the same deed in
// later calls.
inline const QList<OwnDeed> &ownDeeds()
{
    const auto countPhotos = [](Owner &omar) { return QVariant(omar.photos().size()); };
    const auto photosShown = [](Owner &omar) { return QVariant(omar.editor.gallery()->images()->count()); };
    const auto countComments = [](Owner &omar) { return QVariant(omar.countComments()); };
    const auto commentsShown = [](Owner &omar) { return QVariant(omar.comments->rows()->count()); };
    const auto stickers = [](Owner &omar) { return QVariant(omar.keptStickers()); };
    const auto stickersShown = [](Owner &omar) {
        return QVariant(static_cast<QStringListModel *>(omar.chat.stickers()->list())->stringList());
    };
    // The first row compares truth values. After prepare the text is entered but not stored, so
    // both are false; once it is saved, both are true. If saving fails, both stay false.
    static const QList<OwnDeed> all{
        {"texts", "/kit/update_profile.php", "profile.error.save_failed",
         [](Owner &omar) { omar.editor.saveProfile(); },
         [](Owner &omar) { return QVariant(omar.record()["MOD"] == "Tea first"); },
         [](Owner &omar) { return QVariant(!omar.editor.form()->hasChanged()); },
         [](Owner &omar) { omar.editor.form()->enter("MOD", "Tea first"); }},
        {"picture", "upload_profile_image", "profile.error.upload_failed",
         [](Owner &omar) { omar.editor.pickAndUploadProfilePicture(); },
         [](Owner &omar) { return QVariant(omar.addresses.profilePhoto(omar.record()["PIC"].toString())); },
         [](Owner &omar) {
             // A picked picture hides the stored one. If it stayed picked after a failed upload,
             // this value would differ from the one on the service.
             const QUrl &picked = omar.editor.pickedPicture();
             return QVariant(picked.isEmpty() ? omar.editor.pictureAddress() : picked.toString());
         }},
        {"photo added", "upload_gallery_image", "profile.error.upload_failed",
         [](Owner &omar) { omar.editor.gallery()->addGalleryPhoto(); }, countPhotos, photosShown},
        {"photo deleted", "/kit/delete_gallery_image.php", "profile.gallery.delete_failed",
         [](Owner &omar) {
             omar.dialogs.answers["ConfirmDialog"] = {true};
             omar.editor.gallery()->deleteGalleryImage(omar.photo);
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
        {"sticker pasted",
         "upload_sticker",
         "chat.sticker.upload_failed",
         [](Owner &omar) {
             // The clipboard needs a QGuiApplication, so a test that uses this row can't run with
             // a main function without a GUI.
             QImage picture(300, 200, QImage::Format_RGB32);
             picture.fill(Qt::red);
             QGuiApplication::clipboard()->setImage(picture);
             omar.chat.stickers()->paste();
         },
         stickers,
         stickersShown,
         {},
         true},
    };
    return all;
}
