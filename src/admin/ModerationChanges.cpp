#include "ModerationChanges.h"

// What the service says of somebody in the room, as long as the user is there, too.
ServiceRecord ModerationChanges::recordOf(const QString &identity) const
{
    return m_session ? m_session->records().of(identity) : ServiceRecord();
}

Task<ChangeResult> ModerationChanges::giveRole(ModerationTarget target, int role) const
{
    Change change;
    change.tries = 2;
    change.send = [this, target, role] { return m_calls.postManageMember(target, role); };
    change.holds = [this, target, role]() -> Task<std::optional<bool>> {
        const auto members = co_await m_records.members();
        if (!members)
            co_return recordOf(target.identity).role == role ? std::optional(true) : std::nullopt;
        co_return std::any_of(members->begin(), members->end(), [&](const RoomMember &member) {
            return member.googleId == target.googleId && member.role == role && member.isActive;
        });
    };
    co_return co_await makeChange(m_clock, std::move(change));
}

// When a mute or a ban of so many minutes ends that is ordered now; invalid: never.
static QDateTime endOf(const Clock &clock, int minutes)
{
    return minutes == withoutEnd ? QDateTime() : clock.now().addSecs(minutes * 60);
}

// An earlier one, perhaps by somebody else, may end before that. Then it doesn't show that the wanted one was recorded.
static bool lastsUntil(const QDateTime &wanted, const QDateTime &end)
{
    return !end.isValid() || (wanted.isValid() && end > wanted.addSecs(-60));
}

// Mutes

// Staff without the right to read the room's records still see the mute that the service has written into the person's
// metadata. It may arrive late, so its absence proves nothing.
Task<std::optional<bool>> ModerationChanges::isMuted(ModerationTarget target, MuteType type, QDateTime until) const
{
    const auto mutes = co_await m_records.mutes();
    const auto kinds = MuteStatus::kindsNamed(memberName(type));
    const auto isOn = [&](const MuteStatus &status) {
        return std::all_of(kinds.begin(), kinds.end(), [&](const auto &kind) {
            const Mute &mute = status.*kind.mute;
            return mute.isOn && lastsUntil(until, mute.expiresAt);
        });
    };
    if (mutes)
        co_return isOn(muteStatusOf(*mutes, target.userId.value_or(0), target.googleId, m_clock.now()));
    co_return isOn(recordOf(target.identity).mutes) ? std::optional(true) : std::nullopt;
}

// The request is sent only once, as a second record would stay in force when the first one is lifted.
Task<ChangeResult> ModerationChanges::mute(ModerationTarget target, MuteType type, int minutes) const
{
    Change change;
    change.send = [this, target, type, minutes] { return m_calls.postAddMute(target, type, minutes); };
    change.holds = [this, target, type, until = endOf(m_clock, minutes)] { return isMuted(target, type, until); };
    co_return co_await makeChange(m_clock, std::move(change));
}

Task<ChangeResult> ModerationChanges::unmute(ModerationTarget target, MuteType type) const
{
    Change change;
    change.tries = 2;
    change.looksWhenRefused = true;
    change.send = [this, target, type] { return m_calls.removeMuteOnService(target, type); };
    change.holds = [this, target, type]() -> Task<std::optional<bool>> {
        const auto mutes = co_await m_records.mutes();
        if (!mutes)
            co_return std::nullopt;
        const MuteStatus status = muteStatusOf(*mutes, target.userId.value_or(0), target.googleId, m_clock.now());
        const auto kinds = MuteStatus::kindsNamed(memberName(type));
        co_return std::none_of(kinds.begin(), kinds.end(), [&](const auto &kind) { return (status.*kind.mute).isOn; });
    };
    co_return co_await makeChange(m_clock, std::move(change));
}

Task<ChangeResult> ModerationChanges::changeMute(MuteRecord mute, MuteType type) const
{
    Change change;
    change.tries = 2;
    change.send = [this, mute, type] { return m_calls.postUpdateMute(mute.id, type); };
    change.holds = [this, mute, type]() -> Task<std::optional<bool>> {
        const auto mutes = co_await m_records.mutes();
        if (!mutes)
            co_return std::nullopt;
        co_return std::any_of(mutes->begin(), mutes->end(),
                              [&](const MuteRecord &each) { return each.id == mute.id && each.type == type; });
    };
    co_return co_await makeChange(m_clock, std::move(change));
}

Task<ChangeResult> ModerationChanges::liftMute(MuteRecord mute) const
{
    Change change;
    change.tries = 2;
    change.looksWhenRefused = true;
    change.send = [this, mute] { return m_calls.removeMuteOnService(mute.id); };
    change.holds = [this, mute]() -> Task<std::optional<bool>> {
        const auto mutes = co_await m_records.mutes();
        if (!mutes)
            co_return std::nullopt;
        co_return std::none_of(mutes->begin(), mutes->end(),
                               [&](const MuteRecord &each) { return each.id == mute.id; });
    };
    co_return co_await makeChange(m_clock, std::move(change));
}

// Bans

Task<ChangeResult> ModerationChanges::ban(ModerationTarget target, BanKind kind, int minutes) const
{
    Change change;
    change.send = [this, target, kind, minutes] { return m_calls.postBanUser(target, kind, minutes); };
    change.holds = [this, target, kind, until = endOf(m_clock, minutes)] { return isBanned(target, kind, until); };
    co_return co_await makeChange(m_clock, std::move(change));
}

Task<std::optional<bool>> ModerationChanges::isBanned(ModerationTarget target, BanKind kind, QDateTime until) const
{
    const qint64 userId = target.userId.value_or(0);
    QString code = kind == BanKind::Ip ? target.ipCode : target.googleId;
    if (kind == BanKind::Ip && !isRealCode(code)) {
        const auto network = co_await m_records.networkOf(userId);
        if (!network)
            co_return std::nullopt;
        code = *network;
    }
    const auto bans = co_await m_records.bans(kind);
    if (!bans)
        co_return std::nullopt;
    co_return std::any_of(bans->begin(), bans->end(), [&](const BanRecord &ban) {
        return ban.isOf(userId, code) && lastsUntil(until, ban.expiresAt);
    });
}

// When two members of the staff have banned the same person, there are two records. Lifting one would leave him banned,
// so all of them are lifted.
Task<ChangeResult> ModerationChanges::liftBan(BanRecord ban) const
{
    const auto lift = [this](BanRecord which) {
        Change change;
        change.tries = 2;
        change.looksWhenRefused = true;
        change.send = [this, which] { return m_calls.postUnban(which.kind, which.id); };
        change.holds = [this, which]() -> Task<std::optional<bool>> {
            const auto bans = co_await m_records.bans(which.kind);
            if (!bans)
                co_return std::nullopt;
            co_return std::none_of(bans->begin(), bans->end(),
                                   [&](const BanRecord &each) { return each.id == which.id; });
        };
        return makeChange(m_clock, std::move(change));
    };
    ChangeResult result = co_await lift(ban);
    if (!result.isDone())
        co_return result;
    const auto bans = co_await m_records.bans(ban.kind);
    if (!bans)
        co_return result;
    for (const BanRecord &other : *bans) {
        if (other.id != ban.id && other.isOf(ban.userId, ban.code) && result.isDone())
            result = co_await lift(other);
    }
    co_return result;
}
