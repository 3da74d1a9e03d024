#include "UserProfile.h"

#include "base/ChatText.h"
#include "base/Json.h"
#include "base/JsonRecord.h"
#include "base/Times.h"

static constexpr int longestMood = 35; // code points

UserProfile readUserProfile(const QJsonObject &reply)
{
    const JsonRecord record(reply);
    const QString genderCode = record.text("GND").trimmed();
    return {.id = record.integer("id"),
            .displayName = record.text("display_name"),
            .accountType = record.text("RT") == "P" ? RegistrationType::Premium : RegistrationType::Registered,
            .pictureName = record.text("PIC"),
            .mood = record.text("MOD"),
            .realName = record.text("RNM"),
            .gender = genderFromCode(genderCode),
            .genderCode = genderCode,
            .genderLabel = JsonRecord(record.value("formatted").toObject()).text("gender_label").trimmed(),
            .birthDate = parseBirthDate(record.text("BDT")),
            .age = jsonInteger(record.value("age")),
            .country = record.text("CNT"),
            .livingIn = record.text("LIV"),
            .relationship = record.text("RSP"),
            .work = record.text("WRK"),
            .about = record.text("ABT"),
            .facebook = record.text("FCB"),
            .twitter = record.text("TWT"),
            .tiktok = record.text("TIKTOK"),
            .instagram = record.text("INST"),
            .views = record.integer("VWS"),
            .presence = record.integer("DUR"),
            .talk = record.integer("TKT"),
            .bans = record.integer("BND"),
            .isActive = record.integer("is_active", 1) == 1,
            .expiresAt = tryParseDateTime(record.text("EXP"))};
}

bool isProfileExpired(const UserProfile &profile, const Clock &clock)
{
    return profile.expiresAt.isValid() && profile.expiresAt.toMSecsSinceEpoch() < clock.msSinceEpoch();
}

bool isProfileUsable(const UserProfile &profile, const Clock &clock)
{
    return profile.isActive && !isProfileExpired(profile, clock);
}

std::optional<Gender> genderFromCode(const QString &code)
{
    static const QStringList male{"M", "MALE", "ذكر"};
    static const QStringList female{"F", "FEMALE", "أنثى", "انثى"};
    const QString known = code.trimmed().toUpper();
    if (male.contains(known))
        return Gender::Male;
    return female.contains(known) ? std::optional(Gender::Female) : std::nullopt;
}

QDate parseBirthDate(const QString &text)
{
    static const QRegularExpression behindDate("[ T].*");
    return QDate::fromString(text.trimmed().remove(behindDate), Qt::ISODate);
}

ProfileMood parseProfileMood(const QString &text)
{
    if (text.contains("...."))
        return {.hasMarker = true};
    const QString shown = removeLoneSurrogates(text.section(u'»', 0, 0).trimmed());
    return {.text = QString::fromStdU32String(shown.toStdU32String().substr(0, longestMood))};
}

QList<ProfileGalleryImage> readProfileGallery(const ServiceAddresses &addresses, const QJsonValue &images)
{
    return jsonList(images, [&addresses](const QJsonObject &entry) -> std::optional<ProfileGalleryImage> {
        const QString name = jsonText(entry["filename"]);
        const QString url = jsonText(entry["url"]);
        if (url.isEmpty() && name.isEmpty())
            return std::nullopt;
        return ProfileGalleryImage{.id = jsonInteger(entry["id"]).value_or(0),
                                   .address = url.isEmpty() ? addresses.galleryPhoto(name) : url,
                                   .caption = jsonText(entry["caption"]).trimmed()};
    });
}
