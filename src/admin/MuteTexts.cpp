#include "MuteTexts.h"

#include <QColor>

QString muteTypeLabel(const Translations &texts, MuteType type)
{
    return texts.text("error.mute_label_" + memberName(type));
}

QString muteTypeDescription(const Translations &texts, MuteType type)
{
    return texts.text("participants.mute.desc_" + memberName(type));
}

QColor muteTypeColor(MuteType type)
{
    switch (type) {
    case MuteType::Chat:
        return 0x2196F3;
    case MuteType::Mic:
        return 0xFF9800;
    case MuteType::Camera:
        return 0x9C27B0;
    case MuteType::Private:
        return 0x6A1B9A;
    default:
        return 0xF44336;
    }
}

QString muteTypeIcon(MuteType type)
{
    switch (type) {
    case MuteType::Chat:
        return "speaker-notes-off";
    case MuteType::Mic:
        return "mic-off";
    case MuteType::Camera:
        return "videocam-off";
    case MuteType::Private:
        return "forum";
    default:
        return "block";
    }
}

QString muteTypeEmoji(MuteType type)
{
    switch (type) {
    case MuteType::Chat:
        return "💬";
    case MuteType::Mic:
        return "🎤";
    case MuteType::Camera:
        return "📷";
    case MuteType::Private:
        return "🔒";
    default:
        return "🚫";
    }
}

QString muteTypeText(const Translations &texts, MuteType type)
{
    return muteTypeEmoji(type) + u' ' + muteTypeLabel(texts, type);
}

QString durationLabel(const Translations &texts, int minutes)
{
    const auto count = [&](const char *key, int number) { return texts.text(key, {{"count", number}}); };
    if (minutes < 60)
        return count("participants.duration.minutes", minutes);
    if (minutes == 60)
        return texts.text("participants.duration.hour");
    if (minutes < 1440)
        return count("participants.duration.hours", minutes / 60);
    if (minutes == 1440)
        return texts.text("participants.duration.24hours");
    return count("participants.duration.days", minutes / 1440);
}

QVariantList muteDurationOptions(const Translations &texts)
{
    static const QList<std::pair<QString, int>> options{
        {"permanent", 0}, {"5min", 5},     {"15min", 15},    {"30min", 30},     {"1hour", 60},
        {"3hours", 180},  {"6hours", 360}, {"12hours", 720}, {"24hours", 1440},
    };
    QVariantList shown;
    for (const auto &[name, minutes] : options) {
        shown << QVariantMap{{"id", QString::number(minutes)},
                             {"text", texts.text("participants.mute.duration_" + name)},
                             {"icon", minutes > 0 ? "schedule" : "all-inclusive"},
                             {"iconColor", QColor(minutes > 0 ? 0x9E9E9E : 0xF44336)}};
    }
    return shown;
}
