// The control panel's tab with the room's settings. It keeps the user's changes until he saves them.
#pragma once

#include "admin/PanelNeeds.h"
#include "base/FormMerge.h"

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
    bool hasChanged() const { return !isSaving() && (m_settings != m_loaded || !m_badTimes.isEmpty()); }
    QVariantList looks() const;
    QString selectedTemplateName() const;
    QVariantList talkTimes() const;
    bool isPremium() const { return m_needs.room.roomIsPremium(); }
    bool isMaster() const { return m_needs.room.localUser()->localRole() >= roles::master; }
    bool isSaving() const { return m_needs.changes->isSaving(); }
    bool isUploading() const { return m_needs.changes->isUploading(); }
    const QUrl &pickedImage() const { return m_needs.changes->pickedImage(); }

    Q_INVOKABLE void reload();
    Q_INVOKABLE QString talkTime(int row) const; // as it stands in its field
    Q_INVOKABLE void enterTalkTime(int row, const QString &text);
    // Empty while the time can be saved, else the range.
    Q_INVOKABLE QString talkTimeError(int row) const;
    Q_INVOKABLE void save();
    Q_INVOKABLE void chooseImage() { m_needs.changes->pickAndUploadRoomImage(); }

Q_SIGNALS:
    void changed();
    void looksChanged();

private:
    void takeWhatThePanelKnows();
    bool applySettingsToForm(const QJsonValue &settings);
    void showSaved(QJsonObject settings);
    void layOver(QJsonObject settings, const FormMerge &form); // what the user has typed
    Task<> fetchRoomSettings();
    Task<> fetchLooks();

    const PanelNeeds m_needs;
    RoomSettings m_loaded;
    RoomSettings m_settings; // with the user's changes
    RoomSettings m_sent; // the settings that are being saved
    QHash<int, QString> m_badTimes; // talk times that can't be saved, by their row
    QList<RoomTheme> m_looks = roomThemePresets();
    bool m_areLooksOurs = true;
    bool m_isKnown = false;
    QString m_errorText;
    Scope m_loading;
    Scope m_loadingLooks;
};
