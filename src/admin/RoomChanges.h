// What staff change of the room itself in the control panel: how it is set, and its picture.
//
// It belongs to the room's session, so a panel that is closed ends nothing half way: what the service has stored, the room
// is told.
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
    const QUrl &pickedImage() const { return m_pickedImage; } // until it is the room's

    // The room gets the look that goes with them.
    void saveRoomSettings(const RoomSettings &settings, const QJsonObject &look);
    void pickAndUploadRoomImage();

Q_SIGNALS:
    void changed();
    void imageUploaded(const QString &address);

private:
    Task<> save(RoomSettings settings, QJsonObject look);
    QJsonObject question(const RoomSettings &settings) const;
    void broadcastTemplateUpdate(int id, const QJsonObject &theme);
    Task<> chooseImage();
    Task<Outcome> uploadRoomImage(QString path);
    void tell(const Outcome &outcome) const;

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
