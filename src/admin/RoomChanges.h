// Changes the room itself for the control panel: its settings and its picture.
//
// It belongs to the room's session, so closing the panel cuts nothing off, and the room always learns
// what the service has stored.
#pragma once

#include "admin/PanelActions.h"
#include "admin/RoomLooks.h"
#include "admin/RoomSettings.h"
#include "platform/FilePicker.h"
#include "room/RoomController.h"

#include <QUrl>

class RoomChanges : public QObject
{
    Q_OBJECT

public:
    RoomChanges(const Ui &ui, RoomController &room, RoomSession &session, PanelActions &actions, FilePicker &files);

    bool isSaving() const { return m_isSaving; }
    bool isUploading() const { return m_isUploading; }
    const QUrl &pickedImage() const { return m_pickedImage; } // the chosen file, until it has been uploaded

    // Saves the settings that differ between `loaded` and `wanted`; all others keep the service's present value. `look`
    // is the theme that belongs to the wanted settings, and is sent to everybody in the room.
    void saveRoomSettings(const RoomSettings &loaded, const RoomSettings &wanted, const QJsonObject &look);
    void pickAndUploadRoomImage();

Q_SIGNALS:
    void changed();
    void saved(const QJsonObject &settings); // all settings as the service has them now
    void imageUploaded(const QString &address);

private:
    Task<> save(RoomSettings loaded, RoomSettings wanted, QJsonObject look);
    Task<Outcome> mergeAndSave(QJsonObject loaded, QJsonObject wanted, QJsonObject look);
    void takeSaved(QJsonObject settings, const QJsonObject &question, const QJsonObject &look);
    void broadcastTemplateUpdate(int id, const QJsonObject &theme);
    Task<> chooseImage();
    Task<Outcome> uploadRoomImage(QString path);
    Task<std::optional<QString>> imageOnService() const;

    const Ui &m_ui;
    RoomController &m_room;
    RoomSession &m_session;
    PanelActions &m_actions;
    FilePicker &m_files;
    bool m_isSaving = false;
    bool m_isUploading = false;
    QUrl m_pickedImage;
    Scope m_saving;
    Scope m_choosing;
};
