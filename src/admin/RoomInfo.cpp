#include "RoomInfo.h"

#include "base/Failure.h"
#include "base/Times.h"
#include "ui/Theme.h"

static const QColor red = Theme::dangerColor(), orange = Theme::warningColor();

RoomInfo::RoomInfo(const PanelNeeds &needs)
    : DashboardSection(needs.dashboard, "settings", needs.ui.text("admin.info_no_data")), m_ui(needs.ui)
{
    follow();
}

bool RoomInfo::read(const QJsonValue &section)
{
    RoomSettings room;
    try {
        room = readRoomSettings(section);
    } catch (const FailureError &) {
        return false;
    }
    m_facts.clear();
    add("meeting-room", {}, "room_name", room.roomName);
    add("tag", 0x2196F3, "room_number", QString("#%1").arg(room.roomNumber));
    add("person", 0xFFA000, "owner", room.ownerName.isEmpty() ? m_ui.text("admin.info_not_specified") : room.ownerName);
    addDate("event", 0x4CAF50, "created_at", room.createdAt, Beginning);
    addDate("event-busy", 0xFF9800, "expires_at", room.expiresAt, End);
    add("groups", 0x9C27B0, "max_participants", m_ui.text("admin.info_user_count", {{"count", room.maxParticipants}}));
    // These labels are the service's own names, and the same in every language. It calls the room's admins masters here
    // ("number of masters"), the blue supervisors admins, and the green ones super admins.
    buildCapacityGauge("admin-panel-settings", 0x3F51B5, "عدد الماستر", room.currentAdmins, room.maxAdmin);
    buildCapacityGauge("shield", 0x2196F3, "عدد الأدمن", room.currentTp4, room.maxTp4);
    buildCapacityGauge("verified-user", 0x4CAF50, "عدد السوبر أدمن", room.currentTp5, room.maxTp5);
    buildCapacityGauge("badge", 0x009688, "عدد ممبر", room.currentMembers, room.maxMember);
    return true;
}

void RoomInfo::add(const QString &icon, const QColor &color, const QString &key, const QString &value,
                   const QVariantMap &more)
{
    QVariantMap fact{{"icon", icon}, {"color", color}, {"label", m_ui.text("admin.info_" + key)}, {"value", value}};
    fact.insert(more);
    m_facts << fact;
}

// The service writes some dates as 25/12/2025.
static QDateTime readDate(const QString &text)
{
    const QDateTime date = tryParseDateTime(text);
    return date.isValid() ? date : QDate::fromString(text.trimmed(), "d/M/yyyy").startOfDay();
}

void RoomInfo::addDate(const QString &icon, const QColor &color, const QString &key, const QString &text, DateKind kind)
{
    const bool isPast = kind == Beginning;
    const QString value = text.isEmpty() ? m_ui.text("admin.info_not_specified") : text;
    const QDateTime date = readDate(text);
    if (!date.isValid())
        return add(icon, color, key, value);

    const qint64 ahead = m_ui.clock.now().toLocalTime().date().daysTo(date.toLocalTime().date());
    const qint64 days = isPast ? -ahead : ahead;
    const auto badge = [&]() -> QString {
        if (!isPast && days < 0)
            return "expired";
        if (days < 1)
            return isPast ? "today" : "expires_today";
        return isPast ? "days_ago" : "days_left";
    }();
    const QColor badgeColor = isPast || days > 30 ? color : days <= 7 ? red : orange;
    add(icon, color, key, value,
        {{"badge", m_ui.text("admin.info_" + badge, {{"count", days}})}, {"badgeColor", badgeColor}});
}

void RoomInfo::buildCapacityGauge(const QString &icon, const QColor &color, const QString &label, int current, int most)
{
    const bool isFull = current >= most;
    const bool isNearlyFull = most > 0 && current >= 0.8 * most;
    QVariantMap fact{{"icon", icon},
                     {"color", color},
                     {"label", label},
                     {"value", QString("%1 / %2").arg(current).arg(most)},
                     {"share", most > 0 ? std::clamp(double(current) / most, 0.0, 1.0) : 0.0},
                     {"shareColor", isFull         ? red
                                    : isNearlyFull ? orange
                                                   : color}};
    if (isFull)
        fact.insert(QVariantMap{{"badge", "مكتمل"}, {"badgeColor", red}}); // "full"
    m_facts << fact;
}
