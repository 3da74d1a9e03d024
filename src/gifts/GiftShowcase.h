// One member's gift showcase: the user's own or somebody else's. The service decides what the user may see of it.
#pragma once

#include "gifts/ShowcaseEarnings.h"
#include "ui/DialogState.h"
#include "ui/ShowcasePeople.h"

class GiftShowcase : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by ShowcaseDoors")
    Q_PROPERTY(ShowcasePeople *people READ people CONSTANT)
    Q_PROPERTY(ShowcaseEarnings *earnings READ earnings CONSTANT)
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)

    // The owner
    Q_PROPERTY(bool isOwner READ isOwner NOTIFY changed) // whether it is the user's own
    Q_PROPERTY(QString name READ name NOTIFY changed)
    Q_PROPERTY(QString picture READ picture NOTIFY changed)
    Q_PROPERTY(QString accountType READ accountType NOTIFY changed)
    // {text, name, icon, color, progress}; empty when the owner hides it. Agreed: its name is Arabic in French, too,
    // although the leaderboard has the English one there.
    Q_PROPERTY(QVariantMap level READ level NOTIFY changed)
    Q_PROPERTY(QVariantList tiles READ tiles NOTIFY changed) // {id, icon, value, text}
    Q_PROPERTY(bool hasNoEarnings READ hasNoEarnings NOTIFY changed) // the user is the owner and has earned nothing yet
    Q_PROPERTY(QVariantList tabs READ tabs NOTIFY changed) // {id, text}

    // The contents of the tabs
    Q_PROPERTY(bool isReceivedHidden READ isReceivedHidden NOTIFY changed)
    Q_PROPERTY(QVariantList receivedWall READ receivedWall NOTIFY changed) // {thumbnail, count, value, isLarge}
    Q_PROPERTY(QVariantList sentWall READ sentWall NOTIFY changed)
    // {name, gifts, credits}; the most generous first
    Q_PROPERTY(QVariantList supporters READ supporters NOTIFY changed)
    Q_PROPERTY(bool areSupportersHidden READ areSupportersHidden NOTIFY changed)
    Q_PROPERTY(PagedRows *giftLog READ giftLog CONSTANT) // its rows are LedgerLines
    Q_PROPERTY(GiftLogFilter giftLogFilter READ giftLogFilter WRITE selectGiftLogFilter NOTIFY filterChanged)

    // What the owner lets others see
    Q_PROPERTY(QVariantList privacy READ privacy NOTIFY privacyChanged) // {text, isOn}
    Q_PROPERTY(bool hasChangedPrivacy READ hasChangedPrivacy NOTIFY privacyChanged) // and not saved it yet
    Q_PROPERTY(bool isSavingPrivacy READ isSavingPrivacy NOTIFY privacyChanged)
    Q_PROPERTY(bool mayChangePrivacy READ mayChangePrivacy NOTIFY privacyChanged)

public:
    enum GiftLogFilter { All, Sent, Received };
    Q_ENUM(GiftLogFilter)

    // `viewerName` is the user's own name, with which he follows and likes people.
    GiftShowcase(const GiftNeeds &needs, GiftShowcases &showcases, Redemption &redemption,
                 const GiftShowcases::Person &person, const QString &viewerName);

    ShowcasePeople *people() { return &m_people; }
    ShowcaseEarnings *earnings() { return &m_earnings; }
    bool isKnown() const { return m_profile.has_value(); }
    bool isLoading() const { return m_isLoading; }
    const QString &errorText() const { return m_errorText; }

    bool isOwner() const { return profile().isOwner; }
    QString name() const { return profile().displayName.trimmed(); }
    QString picture() const { return profile().picture; }
    QString accountType() const { return profile().registrationType; }
    QVariantMap level() const;
    QVariantList tiles() const;
    bool hasNoEarnings() const;
    QVariantList tabs() const;

    bool isReceivedHidden() const { return profile().receivedHidden; }
    QVariantList receivedWall() const { return wall(profile().receivedWall); }
    QVariantList sentWall() const { return wall(profile().sentWall); }
    QVariantList supporters() const;
    bool areSupportersHidden() const { return !profile().privacyApplied.showTopSupporters; }
    PagedRows *giftLog() { return &m_giftLog; }
    GiftLogFilter giftLogFilter() const { return m_filter; }
    void selectGiftLogFilter(GiftLogFilter filter);

    QVariantList privacy() const;
    bool hasChangedPrivacy() const { return !m_isSaving && m_draft != m_savedPrivacy; }
    bool isSavingPrivacy() const { return m_isSaving; }
    // Not while it loads, as the switches may show old values then, nor while it saves, as what he changes then would
    // count as saved.
    bool mayChangePrivacy() const { return isOwner() && !m_isSaving && !m_isLoading; }
    Q_INVOKABLE void setPrivacy(int index, bool isOn);
    Q_INVOKABLE void savePrivacy();

    Q_INVOKABLE void reload();

Q_SIGNALS:
    void changed();
    void filterChanged();
    void privacyChanged();

private:
    const ShowcaseProfile &profile() const;
    QString text(const QString &key, const QVariantMap &values = {}) const
    {
        return m_needs.text("gifts.showcase." + key, values);
    }
    QString creditsText(qint64 credits) const;
    QVariantList wall(const QList<WallItem> &gifts) const;
    Task<> load();
    Task<> save();
    void takePrivacy(const ShowcasePrivacy &saved);
    Task<PagedRows::Page> fetchLog(int number);

    const GiftNeeds m_needs;
    GiftShowcases &m_showcases;
    Redemption &m_redemption;
    const GiftShowcases::Person m_person;
    std::optional<ShowcaseProfile> m_profile;
    bool m_isLoading = false;
    QString m_errorText;
    bool m_isSessionOver = false; // it is loaded again once the user has signed in
    ShowcasePrivacy m_savedPrivacy;
    ShowcasePrivacy m_draft; // with the user's changes
    bool m_isSaving = false;
    GiftLogFilter m_filter = All;
    PagedRows m_giftLog{[this](int number) { return fetchLog(number); }};
    ShowcasePeople m_people;
    ShowcaseEarnings m_earnings;
    Scope m_loading;
    Scope m_saving;
};
