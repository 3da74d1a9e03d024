// Changes the room itself for the control panel: its settings and its picture.
//
// What is sent belongs to the user's account, and goes on without the panel and the room. While he is in the room, this
// also tells the others what the service has stored.
#pragma once

#include "admin/PanelActions.h"
#include "admin/RoomSettings.h"
#include "admin/UnsavedForms.h"
#include "platform/FilePicker.h"
#include "room/RoomController.h"

#include <QUrl>

// The values in these are those of savedValues().
struct SettingsToSave {
    QJsonObject loaded; // before the user changed them
    QJsonObject wanted;
    QPointer<QObject> view; // the form, until he closes it
    QStringList leftOut = {}; // what isn't his to save
};

class RoomChanges : public QObject
{
    Q_OBJECT

public:
    RoomChanges(const Ui &ui, RoomController &room, RoomSession &session, PanelActions &actions, FilePicker &files,
                const UnsavedForms &unsaved);

    // For ModerationCalls::matter()
    static constexpr const char *settings = "records/settings", *picture = "records/picture";

    bool isSaving() const { return isUnderWay(settings); }
    bool isUploading() const { return isUnderWay(picture); }
    // The chosen file, until it has been uploaded and the service tells the new picture's address
    const QUrl &pickedImage() const { return m_pickedImage; }

    // Saves the settings that the user has changed; all others keep the service's present value.
    void saveRoomSettings(const SettingsToSave &form);
    void pickAndUploadRoomImage();
    void forgetPickedImage();

Q_SIGNALS:
    void changed(); // the picked picture
    void saved(const QJsonObject &settings); // all settings as the service has them now
    void imageUploaded(const QString &address);

private:
    bool isUnderWay(const char *what) const;
    Task<> save(SettingsToSave form);
    Task<> broadcastTemplateUpdate(int id);
    Task<> chooseImage();

    const Ui &m_ui;
    RoomController &m_room;
    RoomSession &m_session;
    PanelActions &m_actions;
    FilePicker &m_files;
    const UnsavedForms m_unsaved;
    QUrl m_pickedImage;
    Scope m_saving;
    Scope m_choosing;
};
