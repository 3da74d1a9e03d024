// The control panel's tab with the room's settings. It keeps the user's changes until he saves them.
#pragma once

#include "admin/PanelNeeds.h"

class RoomSettingsForm : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("tabs are made by AdminPanel")
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)

    Q_PROPERTY(RoomSettings settings MEMBER m_settings NOTIFY changed)
    // Something was changed since the settings were loaded or saved.
    Q_PROPERTY(bool hasChanged READ hasChanged NOTIFY changed)
    Q_PROPERTY(QVariantList looks READ looks NOTIFY looksChanged) // each a roomTheme
    Q_PROPERTY(QString selectedTemplateName READ selectedTemplateName NOTIFY changed)
    Q_PROPERTY(QVariantList talkTimes READ talkTimes CONSTANT) // each {text, color}

    Q_PROPERTY(bool isPremium READ isPremium NOTIFY changed) // only premium rooms have a description and a picture
    Q_PROPERTY(bool isMaster READ isMaster NOTIFY changed)
    Q_PROPERTY(bool isSaving READ isSaving NOTIFY changed)
    Q_PROPERTY(bool isUploading READ isUploading NOTIFY changed)
    Q_PROPERTY(QUrl pickedImage READ pickedImage NOTIFY changed)

public:
    explicit RoomSettingsForm(const PanelNeeds &needs);

    bool isKnown() const { return m_isKnown; }
    const QString &errorText() const { return m_errorText; }
    bool hasChanged() const { return !isSaving() && m_settings != m_loaded; }
    QVariantList looks() const;
    QString selectedTemplateName() const;
    QVariantList talkTimes() const;
    bool isPremium() const { return m_needs.room.roomIsPremium(); }
    bool isMaster() const { return m_needs.room.localUser()->localRole() >= roles::master; }
    bool isSaving() const { return m_needs.changes->isSaving(); }
    bool isUploading() const { return m_needs.changes->isUploading(); }
    const QUrl &pickedImage() const { return m_needs.changes->pickedImage(); }

    Q_INVOKABLE void reload();
    Q_INVOKABLE int talkTime(int row) const;
    // Takes what the user is typing. While that is out of range, the time stays as it was before he began: "90" is no
    // choice of his when he types "900".
    Q_INVOKABLE void enterTalkTime(int row, const QString &text, int before);
    Q_INVOKABLE void save();
    Q_INVOKABLE void chooseImage() { m_needs.changes->pickAndUploadRoomImage(); }

Q_SIGNALS:
    void changed();
    void looksChanged();

private:
    void takeWhatThePanelKnows();
    bool applySettingsToForm(const QJsonValue &settings);
    void showSaved(QJsonObject settings);
    Task<> fetchRoomSettings();
    Task<> fetchLooks();

    const PanelNeeds m_needs;
    RoomSettings m_loaded;
    RoomSettings m_settings; // with the user's changes
    RoomSettings m_sent; // the settings that are being saved
    QList<RoomLook> m_looks = ownRoomLooks();
    bool m_areLooksOurs = true;
    bool m_isKnown = false;
    QString m_errorText;
    Scope m_loading;
    Scope m_loadingLooks;
};
