/*
 * Loads one member's showcase and turns the reply into the lists and maps that the properties hand
 * to QML. load() fills m_profile, and the getters work their values out from it at each call, so
 * emitting changed is enough to refresh them. The privacy switches act on a draft that is kept
 * beside the last saved settings; a successful save makes the draft the saved state and loads the
 * showcase again. The gift log gets its pages through fetchLog(), which reads the chosen filter.
 */
#include "GiftShowcase.h"

#include "Gift.h"
#include "GiftNumbers.h"
#include "LedgerLine.h"
#include "services/RefusalText.h"

namespace {

struct Badge {
    QString icon;
    QRgb color;
};

// A name that isn't in the table gets the default icon and colour passed to value(), so a badge
// that the service adds later still shows something.
Badge badgeOf(const QString &name)
{
    static const QHash<QString, Badge> badges{
        {"silver", {"workspace-premium", 0xC0C0C0}},
        {"gold", {"emoji-events", 0xFFD700}},
        {"platinum", {"shield", 0xE5E7EB}},
        {"diamond", {"diamond", 0x67E8F9}},
        {"ruby", {"favorite", 0xE11D48}},
        {"emerald", {"eco", 0x10B981}},
        {"legend", {"auto-awesome", 0xE879F9}},
    };
    return badges.value(name, {"military-tech", 0xCD7F32});
}

// In the order in which the privacy tab shows them
const std::array<std::pair<const char *, bool ShowcasePrivacy::*>, 7> privacyChoices{{
    {"privacy_received", &ShowcasePrivacy::showReceivedWall},
    {"privacy_sent", &ShowcasePrivacy::showSentWall},
    {"privacy_supporters", &ShowcasePrivacy::showTopSupporters},
    {"privacy_social_names", &ShowcasePrivacy::showSocialNames},
    {"privacy_values", &ShowcasePrivacy::showValues},
    {"privacy_level", &ShowcasePrivacy::showLevel},
    {"privacy_leaderboard", &ShowcasePrivacy::showOnLeaderboard},
}};

// save() runs its change under this key and load() waits for the same key, so the two have to
// agree on it.
const QString privacyMatter = QStringLiteral("showcase privacy");

} // namespace

GiftShowcase::GiftShowcase(const GiftNeeds &needs, GiftShowcases &showcases, Redemption &redemption,
                           const GiftShowcases::Person &person, const QString &viewerName)
    : m_needs(needs), m_showcases(showcases), m_redemption(redemption), m_person(person),
      m_people(needs, needs.sessionStore, showcases, viewerName), m_earnings(needs, showcases, redemption)
{
    connect(&redemption, &Redemption::changed, this, &GiftShowcase::changed);
    // An open "sign_in" offer is taken to mean that nobody is signed in. Only a showcase whose
    // session had ended loads again, and as reload() clears m_isSessionOver first, the next signal
    // doesn't start it once more.
    connect(&needs.openers, &Openers::changed, this, [this] {
        const bool isSignedIn = !m_needs.openers.offers("sign_in");
        if (m_isSessionOver && isSignedIn)
            reload();
    });
    reload();
}

// Until the first reply an empty profile stands in, so the getters needn't check for one. It is
// static because a reference to it is returned.
const ShowcaseProfile &GiftShowcase::profile() const
{
    static const ShowcaseProfile unknown;
    return m_profile ? *m_profile : unknown;
}

void GiftShowcase::reload()
{
    // All this is reset before load() starts, since load() sets the same members at its end. The
    // old profile stays on show meanwhile, and also if the new load fails.
    m_isLoading = true;
    m_isSessionOver = false;
    m_errorText.clear();
    m_loading.restart(load());
    Q_EMIT changed();
    Q_EMIT privacyChanged();
}

Task<> GiftShowcase::load()
{
    // What an earlier panel is still sending would be missing.
    co_await m_needs.changes.settled(privacyMatter);
    co_await m_needs.changes.settled(ShowcasePeople::matter);
    // Drawn before the request and passed to take() with the wallet, so it marks when the balance
    // was asked for, not when it arrived.
    const int asked = m_redemption.nextRequest();
    const auto account = co_await m_needs.sessionStore.loadSavedAccount();
    try {
        const ShowcaseProfile profile = co_await m_showcases.fetchGiftShowcase(m_person, GiftShowcases::Newest);
        // The service doesn't recognise the owner, so his session is over: this reply holds only what strangers may see.
        // A call for the owner alone is refused, and then the whole program knows.
        if (account && account->id == profile.userId && !profile.isOwner) {
            // If this call throws, its own failure reaches the handler below; if it gets through,
            // the session is still treated as ended.
            co_await m_showcases.fetchLedgerPage("gifts", 1);
            throw FailureError({.kind = Failure::SessionEnded});
        }
        m_profile = profile;
        // A reply without privacySettings leaves only the settings applied to this view, and they
        // then serve as the saved ones.
        takePrivacy(profile.privacySettings.value_or(profile.privacyApplied));
        if (profile.isOwner && profile.wallet)
            m_redemption.take(*profile.wallet, asked);
        m_people.show(profile);
        if (m_giftLog.isKnown())
            m_giftLog.reload();
    } catch (const FailureError &error) {
        m_isSessionOver = error.failure.kind == Failure::SessionEnded;
        m_errorText = m_isSessionOver ? m_needs.text("rooms.session_expired") : text("load_failed");
        if (m_isSessionOver)
            m_needs.openers.open("sign_in");
    }
    // Reached after a success and after a caught failure alike. privacyChanged has to follow, as
    // mayChangePrivacy() depends on m_isLoading.
    m_isLoading = false;
    Q_EMIT changed();
    Q_EMIT privacyChanged();
}

QVariantMap GiftShowcase::level() const
{
    const auto &level = profile().level;
    if (!level || !profile().privacyApplied.showLevel)
        return {};
    const Badge badge = badgeOf(level->badge);
    // Any locale but "en" takes the Arabic name, and so does "en" when there is no English one. If
    // the chosen name is empty, the key of the badge is shown instead.
    const bool isEnglish = m_needs.texts.locale() == "en" && !level->badgeNameEn.isEmpty();
    const QString name = isEnglish ? level->badgeNameEn : level->badgeNameAr;
    return {{"text", text("level_short", {{"level", level->level}})},
            {"name", name.isEmpty() ? level->badge : name},
            {"icon", badge.icon},
            {"color", QColor(badge.color)},
            {"progress", level->progress}};
}

QVariantList GiftShowcase::tiles() const
{
    const ShowcaseProfile &shown = profile();
    const auto tile = [this](const char *id, const char *icon, const QString &value) {
        return QVariantMap{{"id", id}, {"icon", icon}, {"value", value}, {"text", text(QString("stat_") + id)}};
    };
    QVariantList tiles{tile("gifts", "card-giftcard", QString::number(shown.receivedCount)),
                       tile("senders", "people", QString::number(shown.uniqueSenders))};
    // The owner sees his balance, or his net earnings while the balance is unknown. A visitor sees
    // the earnings if values may be shown, and otherwise just the two tiles above.
    if (const auto &balance = m_redemption.sendBalance(); isOwner() && balance)
        tiles << tile("balance", "account-balance-wallet", formatCompactCount(*balance));
    else if (isOwner() || shown.privacyApplied.showValues)
        tiles << tile("earned", "savings", formatCompactCount(shown.receivedNet));
    return tiles;
}

// False until a profile is loaded, because isOwner() is false then. A reply without a wallet
// counts like one with nothing left in it.
bool GiftShowcase::hasNoEarnings() const
{
    // Who has redeemed all that he earned has nothing left, either.
    return isOwner() && profile().receivedCount == 0 && (!profile().wallet || profile().wallet->earningsBalance == 0);
}

QVariantList GiftShowcase::tabs() const
{
    QVariantList tabs;
    // Each id is also the end of a text key: "wallet" gets its label from tab_wallet.
    const QStringList ids =
        isOwner() ? QStringList{"gallery", "supporters", "gift_log", "wallet", "following", "liked_out", "settings"}
                  : QStringList{"gallery"};
    for (const QString &id : ids)
        tabs << QVariantMap{{"id", id}, {"text", text("tab_" + id)}};
    return tabs;
}

// A shortened amount, such as 1.2K, takes the plural form of a round number.
QString GiftShowcase::creditsText(qint64 credits) const
{
    // The count only selects the plural form: 250 passes 250, while 1200 passes 1000 along with
    // its shortened text.
    return text("credits_short",
                {{"count", std::min<qint64>(credits, 1000)}, {"credits", formatCompactCount(credits)}});
}

QVariantList GiftShowcase::wall(const QList<WallItem> &gifts) const
{
    QVariantList tiles;
    const bool showsValues = profile().privacyApplied.showValues;
    for (const WallItem &gift : gifts) {
        // The value is empty both when the owner hides values and when the reply has no total for
        // this gift.
        const QString value = showsValues && gift.totalNet ? creditsText(*gift.totalNet) : QString();
        tiles << QVariantMap{{"thumbnail", gift.thumbUrl},
                             {"count", u'×' + QString::number(gift.count)},
                             {"value", value},
                             {"isLarge", isLargeGiftSize(gift.animationSize)}};
    }
    return tiles;
}

// The rows keep the order of the reply; nothing is sorted here.
QVariantList GiftShowcase::supporters() const
{
    QVariantList rows;
    const bool showsValues = profile().privacyApplied.showValues;
    for (const TopSupporter &supporter : profile().topSupporters) {
        rows << QVariantMap{{"name", supporter.displayName},
                            {"gifts", text("supporter_gifts", {{"count", supporter.giftCount}})},
                            {"credits", showsValues && supporter.totalCredits
                                            ? formatCompactCount(*supporter.totalCredits)
                                            : QString()}};
    }
    return rows;
}

void GiftShowcase::selectGiftLogFilter(GiftLogFilter filter)
{
    if (filter == m_filter)
        return;
    // The filter has to be set before the reload, because fetchLog() reads it when it asks for a
    // page. forget() comes first so that rows of the old filter don't stay under the new one.
    m_filter = filter;
    m_giftLog.forget();
    m_giftLog.reload();
    Q_EMIT filterChanged();
}

Task<PagedRows::Page> GiftShowcase::fetchLog(int number)
{
    const QString category = m_filter == Sent ? "gift_send" : m_filter == Received ? "gift_receive" : "gifts";
    const ShowcasePage<LedgerEntry> page = co_await m_showcases.fetchLedgerPage(category, number);
    PagedRows::Page rows{.rows = {}, .total = page.total, .hasMore = page.hasMore};
    for (const LedgerEntry &entry : page.entries)
        rows.rows << PagedRows::Row{entry.id, QVariant::fromValue(giftLogLine(m_needs.texts, entry))};
    co_return rows;
}

// A choice's place in this list is the index that setPrivacy() expects, as both go by
// privacyChoices.
QVariantList GiftShowcase::privacy() const
{
    QVariantList choices;
    for (const auto &[key, flag] : privacyChoices)
        choices << QVariantMap{{"text", text(key)}, {"isOn", m_draft.*flag}};
    return choices;
}

// What the user has changed and not saved yet stays as he wants it.
void GiftShowcase::takePrivacy(const ShowcasePrivacy &saved)
{
    // If a switch was saved as on and the user has turned it off, draft and saved state differ,
    // and the draft stays off whatever the service reports. A switch that he hasn't touched takes
    // the reported value.
    for (const auto &[key, flag] : privacyChoices) {
        if (m_draft.*flag == m_savedPrivacy.*flag)
            m_draft.*flag = saved.*flag;
    }
    // Replaced only after the loop, which needs the old state to recognise the user's changes.
    m_savedPrivacy = saved;
}

// Changes the draft alone; nothing is sent before savePrivacy().
void GiftShowcase::setPrivacy(int index, bool isOn)
{
    if (!mayChangePrivacy() || index < 0 || index >= int(privacyChoices.size()))
        return;
    m_draft.*privacyChoices[index].second = isOn;
    Q_EMIT privacyChanged();
}

void GiftShowcase::savePrivacy()
{
    if (!mayChangePrivacy())
        return;
    // Set before the save starts: from here on setPrivacy() refuses changes, so the draft can be
    // taken as saved once the answer is there.
    m_isSaving = true;
    Q_EMIT privacyChanged();
    m_saving.run(save());
}

Task<> GiftShowcase::save()
{
    // Both functions hold copies or a pointer to the showcases, but not this object, since the
    // change can go on after the panel is gone.
    const auto send = [showcases = &m_showcases, loaded = m_savedPrivacy, wanted = m_draft] {
        return showcases->saveShowcasePrivacy(loaded, wanted);
    };
    const auto tell = [needs = m_needs](const ChangeResult &result) {
        if (result.isDone())
            return needs.tell("gifts.showcase.privacy_saved", {}, std::chrono::seconds(4));
        const QString failed = needs.text("gifts.showcase.privacy_failed");
        needs.notices.showSnackBar(refusalText(needs.texts, result, failed));
    };
    const ChangeResult result = co_await m_needs.changes.run<ChangeResult>(privacyMatter, send, tell);
    m_isSaving = false;
    Q_EMIT privacyChanged();
    // After a failure the draft is kept, so it still counts as changed and can be saved again.
    if (result.isDone()) {
        // This comes before reload(), so that takePrivacy() finds no unsaved changes and accepts
        // all that the service reports.
        m_savedPrivacy = m_draft;
        reload();
    }
}
