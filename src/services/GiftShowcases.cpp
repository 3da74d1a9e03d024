/*
 * Reads showcases and lists from the service, and makes changes that can be checked by reading the
 * showcase again. Showcases pass through a small cache that is shared by views and checks: a check
 * asks for the newest state, so it goes past the cache but renews what is kept there. Saving
 * privacy choices first reads the present ones, merges them with the user's, and then sends the
 * result. Failed reading throws, while a change reports a refusal in its result.
 */
#include "GiftShowcases.h"

#include "base/FormMerge.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

static constexpr qsizetype mostKept = 50;

static QJsonObject contentOf(const ApiReply &reply)
{
    if (!reply.isSuccess())
        throw FailureError(reply.failure.value_or(Failure{.kind = Failure::Refused}));
    return reply.json;
}

Task<QJsonObject> GiftShowcases::get(QString call, AddressPairs parameters)
{
    const QString address = withQuery(m_api.addresses().fixedApiUrl(call), parameters);
    const ApiReply reply = co_await m_api.getJson(address);
    co_return contentOf(reply);
}

Task<ChangeResult> GiftShowcases::change(QString call, QJsonObject body, qint64 showcase, Holds holds)
{
    const QString token = co_await m_sessionStore.readSessionToken();
    // Unlike the reading functions, a change without a session returns a refusal instead of
    // throwing.
    if (token.isEmpty())
        co_return ChangeResult{ChangeResult::Refused, withoutSession()};
    body["session_token"] = token;
    Change change;
    change.tries = 3;
    // Both lambdas refer to this coroutine's parameters. They stay valid because the coroutine
    // waits for makeChange before it ends.
    change.send = [&] { return m_api.postJson(m_api.addresses().fixedApiUrl(call), body, 10s, ServiceApi::once); };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const Person whose{.userId = showcase};
        try {
            const ShowcaseProfile now = co_await fetchGiftShowcase(whose, Newest);
            co_return holds(now);
        } catch (const FailureError &) {
        }
        // When the showcase can't be read, nothing is known about the change. Answering false
        // would claim that it wasn't made.
        co_return std::nullopt;
    };
    co_return co_await makeChange(m_clock, std::move(change));
}

Task<QString> GiftShowcases::tokenOfMember()
{
    const QString token = co_await m_sessionStore.readSessionToken();
    if (token.isEmpty())
        throw FailureError({.kind = Failure::SessionEnded});
    co_return token;
}

Task<ShowcaseProfile> GiftShowcases::fetchGiftShowcase(Person person, Age age)
{
    if (person.userId < 1 && person.identity.isEmpty())
        throw FailureError({.kind = Failure::NotFound});
    const QString token = co_await m_sessionStore.readSessionToken();
    // The token is part of the key because the service may answer a member differently from a
    // guest. Account 42 without an identity gives "42||" for a guest and "42||" with the token
    // behind it for a member.
    const QString key = QStringList{QString::number(person.userId), person.identity, token}.join(u'|');
    const auto isIt = [&](const Kept &kept) { return kept.key == key; };
    const auto kept = std::find_if(m_cache.cbegin(), m_cache.cend(), isIt);
    const Clock::Duration now = m_clock.elapsed();
    if (age == Recent && kept != m_cache.cend()) {
        // While the user hurries from one showcase to the next, older ones are good enough, too.
        const bool isHurrying = m_askedAt && now - *m_askedAt < 500ms;
        // If the last request went out at 10.0 s, a showcase kept for minutes is still returned at
        // 10.4 s. At 10.6 s it must be younger than 30 s.
        if (isHurrying || now - kept->storedAt < 30s)
            co_return kept->profile;
    }

    AddressPairs parameters;
    if (!person.identity.isEmpty())
        parameters << AddressPairs::value_type{"identity", person.identity};
    if (person.userId > 0)
        parameters << AddressPairs::value_type{"user_id", QString::number(person.userId)};
    if (!person.displayName.isEmpty())
        parameters << AddressPairs::value_type{"display_name", person.displayName};
    if (!token.isEmpty())
        parameters << AddressPairs::value_type{"session_token", token};
    // Set just before a request, not when the cache answers, so going through kept showcases
    // doesn't prolong the hurry.
    m_askedAt = now;
    const QJsonObject reply = co_await get("gifts/showcase", parameters);
    // Only an explicit false means that there is no showcase; a reply without this field is read
    // as usual.
    if (reply["enabled"] == QJsonValue(false))
        throw FailureError({.kind = Failure::NotFound});
    const ShowcaseProfile profile = readShowcaseProfile(m_api.addresses(), reply);
    // Another call may have stored the same key during the wait. Its entry is replaced, and the
    // new one goes to the end.
    m_cache.removeIf(isIt);
    m_cache << Kept{key, profile, m_clock.elapsed()};
    // New entries are at the end, so the oldest go first: with 51 entries one is removed from the
    // front, with 50 or fewer none.
    m_cache.remove(0, std::max<qsizetype>(0, m_cache.size() - mostKept));
    co_return profile;
}

Task<ShowcasePage<LedgerEntry>> GiftShowcases::fetchLedgerPage(QString category, int page)
{
    const QString token = co_await tokenOfMember();
    const AddressPairs parameters{
        {"session_token", token}, {"page", QString::number(page)}, {"limit", "20"}, {"category", category}};
    const QJsonObject reply = co_await get("gifts/ledger", parameters);
    co_return readLedgerPage(reply);
}

Task<ShowcasePage<ShowcaseUser>> GiftShowcases::fetchShowcaseSocialList(qint64 userId, QString type, int page)
{
    const QString token = co_await tokenOfMember();
    const AddressPairs parameters{{"session_token", token},
                                  {"showcase_user_id", QString::number(userId)},
                                  {"type", type},
                                  {"page", QString::number(page)},
                                  {"limit", "20"}};
    const QJsonObject reply = co_await get("gifts/showcase/social/list", parameters);
    co_return readUserListPage(m_api.addresses(), reply);
}

// Whether the user's wish holds in this showcase. It shows only the first names of a long list, so somebody whom it
// doesn't show may still be in the list: then there is no answer.
static std::optional<bool> holdsIn(const ShowcaseSocial &social, const GiftShowcases::SocialAction &action)
{
    // "unfollow" ends with "follow" as well, so this covers both directions.
    const bool isFollow = action.action.endsWith("follow") || action.action == "remove_follower";
    // For "unlike" the right side is true, so the wish holds when isLiked is false. For "like" it
    // holds when isLiked is true.
    if (action.targetUserId == 0)
        return (isFollow ? social.isFollowing : social.isLiked) != action.action.startsWith("un");
    const QList<ShowcaseUser> &shown = isFollow ? social.followers : social.likers;
    // A target is given when the owner removes somebody. If that person is still shown, the
    // removal hasn't happened.
    if (std::ranges::find(shown, action.targetUserId, &ShowcaseUser::userId) != shown.end())
        return false;
    // With 20 shown of 20, the missing person is gone. With 20 shown of 35, he may be among the
    // other 15.
    return shown.size() >= (isFollow ? social.followerCount : social.likeCount) ? std::optional(true) : std::nullopt;
}

Task<GiftShowcases::SocialResult> GiftShowcases::sendShowcaseSocialAction(SocialAction action)
{
    QJsonObject body{{"showcase_user_id", action.userId}, {"action", action.action}};
    if (const QString name = action.displayName.trimmed(); !name.isEmpty())
        body["display_name"] = name;
    if (action.targetUserId > 0)
        body["target_user_id"] = action.targetUserId;
    SocialResult result;
    const Holds isDone = [&](const ShowcaseProfile &profile) {
        result.social = profile.social;
        return holdsIn(profile.social, action);
    };
    result.change = co_await change("gifts/showcase/social", body, action.userId, isDone);
    // Done after a failure, too: a request whose answer was lost may still have changed the
    // showcase.
    invalidateShowcaseCache(action.userId);
    if (!result.change.reply.isSuccess())
        co_return result;
    try {
        // If the reply already holds the new state, this saves a second request.
        if (const QJsonValue social = result.change.reply.json["social"]; social.isObject()) {
            result.social = readShowcaseSocial(m_api.addresses(), social.toObject());
        } else {
            const Person whose{.userId = action.userId};
            const ShowcaseProfile now = co_await fetchGiftShowcase(whose, Newest);
            result.social = now.social;
        }
    } catch (const FailureError &) {
        // It is done all the same.
    }
    co_return result;
}

static QJsonObject toJson(const ShowcasePrivacy &privacy)
{
    QJsonObject json;
    for (const auto &[key, flag] : ShowcasePrivacy::flags)
        json[key] = privacy.*flag;
    return json;
}

// Saving replaces all choices. What he has hidden on another device meanwhile must not be shown again.
Task<ChangeResult> GiftShowcases::saveShowcasePrivacy(ShowcasePrivacy loaded, ShowcasePrivacy wanted)
{
    const auto account = co_await m_sessionStore.loadSavedAccount();
    // Without a saved account the number is 0. The fetch below then throws, and nothing is sent.
    const Person owner{.userId = account ? account->id : 0};
    ShowcasePrivacy present;
    try {
        const ShowcaseProfile now = co_await fetchGiftShowcase(owner, Newest);
        present = now.privacySettings.value_or(loaded);
    } catch (const FailureError &error) {
        // Without the present choices a merge could undo those made elsewhere, so saving stops
        // before any change is sent.
        ChangeResult nothing{ChangeResult::NotDone};
        nothing.reply.failure = error.failure;
        co_return nothing;
    }
    const QJsonObject merged = FormMerge{toJson(loaded), toJson(wanted), toJson(present)}.merged();
    const Holds isSaved = [&](const ShowcaseProfile &profile) {
        // Compared with the merged choices, not with the wanted ones, since the merged ones are
        // what was sent.
        return profile.privacySettings && toJson(*profile.privacySettings) == merged;
    };
    co_return co_await change("gifts/showcase/privacy", merged, owner.userId, isSaved);
}

void GiftShowcases::invalidateShowcaseCache(qint64 userId)
{
    // Compares the number in the profile, because a showcase that was asked for by identity alone
    // has 0 in its key.
    m_cache.removeIf([userId](const Kept &kept) { return kept.profile.userId == userId; });
}
