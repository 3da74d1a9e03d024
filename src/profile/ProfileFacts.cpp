/*
 * Turns a UserProfile into lists of maps for the views (detail cards, counted statistics, links to
 * accounts elsewhere) and works out ages, font sizes and the reading direction. Nothing is kept
 * between calls: the data comes in as arguments, with the texts and the current time taken from
 * Ui. The helpers in the unnamed namespace prepare single values; the list builders collect them
 * through lambdas that decide whether a blank one is dropped or gets a placeholder.
 */
#include "ProfileFacts.h"

#include "base/Languages.h"
#include <QLocale>

namespace {

// This is one Unicode block, which also holds Arabic digits and punctuation, so those count too.
// Presentation forms lie in other blocks and don't.
bool isArabic(QChar letter)
{
    return letter >= u'\u0600' && letter <= u'\u06FF';
}

qsizetype arabicLetters(const QString &text)
{
    return std::ranges::count_if(text, isArabic);
}

// The service's own label goes first. When the gender isn't known, its code is shown as it came,
// even if empty.
QString genderText(const Ui &ui, const UserProfile &profile)
{
    if (!profile.genderLabel.isEmpty())
        return profile.genderLabel;
    if (!profile.gender)
        return profile.genderCode;
    return ui.text(profile.gender == Gender::Female ? "registration.gender_female" : "registration.gender_male");
}

QString birthDateText(const Ui &ui, const UserProfile &profile)
{
    const auto years = [&ui](qint64 age) { return ui.text("profile.view.age_years", {{"count", age}}); };
    // Without a valid date the age stands alone. The -1 makes a missing age and a negative one
    // both end as an empty text.
    if (!profile.birthDate.isValid())
        return profile.age.value_or(-1) >= 0 ? years(*profile.age) : QString();
    const int age = ageInYears(profile.birthDate, QDateTime::fromMSecsSinceEpoch(ui.clock.msSinceEpoch()).date());
    const QString date = profile.birthDate.toString(Qt::ISODate);
    // A birth date in the future gives a negative age, which is left out.
    return age < 0 ? date : QString("%1 (%2)").arg(date, years(age));
}

// Each count has a picture for each of its levels; this is the level's number, which rises with
// each bound that is exceeded.
QString tier(qint64 count, std::initializer_list<qint64> bounds)
{
    // A bound itself still belongs to the lower level: with {500, 700}, 500 gives 1, 501 gives 2
    // and 701 gives 3.
    return QString::number(1 + std::ranges::count_if(bounds, [count](qint64 bound) { return count > bound; }));
}

QUrl webAddress(const QString &written)
{
    const QString text = written.trimmed();
    const QUrl address(text.contains("://") ? text : "https://" + text);
    const bool isWeb = address.scheme() == "https" || address.scheme() == "http";
    // Other schemes and hosts without a dot give an empty QUrl, which socialLinks() leaves out.
    return isWeb && address.host().contains(u'.') ? address : QUrl();
}

// Many people enter only their name, such as "@layla" or "layla.k". `profiles` is the beginning of the address
// that belongs to such a name.
QUrl socialAddress(const QString &written, const QString &profiles)
{
    const QString name = written.trimmed().remove(u'@');
    const bool isAddress = name.contains(QRegularExpression("^www\\.|[:/\\\\?#]"));
    if (isAddress || name.isEmpty())
        return webAddress(written);
    return QUrl(profiles + QString::fromLatin1(QUrl::toPercentEncoding(name)));
}

} // namespace

QVariantList buildProfileFieldCards(const Ui &ui, const UserProfile &profile)
{
    QVariantList cards;
    const auto add = [&](const char *key, const QString &value, const char *icon, const QVariantList &colors,
                         bool hasDarkText = false) {
        cards << QVariantMap{{"title", ui.text(QString("profile.field.") + key)},
                             {"value", value.trimmed()},
                             {"icon", icon},
                             {"colors", colors},
                             {"hasDarkText", hasDarkText}};
    };
    // A blank value becomes the placeholder here, so the card stays; addIfSet() drops the card
    // instead.
    const auto addAlways = [&](const char *key, const QString &value, const char *icon, const QVariantList &colors) {
        add(key, value.trimmed().isEmpty() ? ui.text("profile.name.placeholder") : value, icon, colors);
    };
    const auto addIfSet = [&](const char *key, const QString &value, const char *icon, const QVariantList &colors,
                              bool hasDarkText = false) {
        if (!value.trimmed().isEmpty())
            add(key, value, icon, colors, hasDarkText);
    };
    addAlways("real_name", profile.realName, "badge", {});
    addAlways("gender", genderText(ui, profile), "wc", {"#F093FB", "#F5576C"});
    addAlways("birth_date", birthDateText(ui, profile), "cake", {"#4FACFE", "#00F2FE"});
    addIfSet("country", profile.country, "public", {"#43E97B", "#38F9D7"});
    addIfSet("living_in", profile.livingIn, "home", {"#FA709A", "#FEE140"});
    addIfSet("relationship", profile.relationship, "favorite", {"#30CFD0", "#330867"});
    addIfSet("work", profile.work, "work", {"#A8EDEA", "#FED6E3"}, true);
    return cards;
}

// Numbers are written in Latin digits in every language, but with the language's own separators.
static QLocale::Language separatorsOf(Language language)
{
    switch (language) {
    case Language::Arabic:
    case Language::English:
        return QLocale::English;
    case Language::French:
        return QLocale::French;
    }
    return QLocale::English;
}

QVariantList profileStats(const Ui &ui, const ServiceAddresses &addresses, const UserProfile &profile)
{
    const QLocale locale(separatorsOf(languageOf(ui.texts.locale().toStdString())));
    const auto stat = [&](const char *key, const QString &value, const QString &picture, ProfileStatAnimation entrance,
                          const QVariant &color = {}) {
        return QVariantMap{{"text", ui.text("profile.view.stat_" + QString(key))},
                           {"value", value},
                           {"color", color},
                           {"picture", addresses.profileStatPicture(picture + ".png")},
                           {"entrance", int(entrance)}};
    };
    const auto [views, presence, talk, bans] = std::tuple(profile.views, profile.presence, profile.talk, profile.bans);
    // 2500 views exceed 1000 and 2000, so their picture is "vi3.png". Bans do without tier(): none
    // gives "ban3", one to three give "ban2", more give "ban1".
    return {stat("views", locale.toString(views), "vi" + tier(views, {1000, 2000, 4000, 9000}),
                 ProfileStatAnimation::BounceIn),
            stat("presence", locale.toString(presence), "av" + tier(presence, {500, 700}),
                 ProfileStatAnimation::BounceInLeft),
            stat("talk", locale.toString(talk), "mic" + tier(talk, {500, 2000, 3000, 6000}),
                 ProfileStatAnimation::BounceInRight),
            stat("bans", QString::number(bans),
                 bans == 0  ? "ban3"
                 : bans > 3 ? "ban1"
                            : "ban2",
                 ProfileStatAnimation::FlipInY,
                 bans == 0  ? "#008000"
                 : bans > 3 ? "#FF0000"
                            : "#FF9800")};
}

QVariantList socialLinks(const UserProfile &profile)
{
    QVariantList links;
    const auto add = [&links](const char *name, const char *icon, const char *color, const QString &written,
                              const char *profiles) {
        // A blank text gives an empty address too, so accounts that weren't filled in need no
        // check of their own.
        const QUrl address = socialAddress(written, profiles);
        if (!address.isEmpty())
            links << QVariantMap{{"name", name}, {"icon", icon}, {"color", color}, {"address", address}};
    };
    add("Facebook", "facebook", "#1877F2", profile.facebook, "https://www.facebook.com/");
    add("Twitter", "alternate-email", "#1DA1F2", profile.twitter, "https://twitter.com/");
    add("TikTok", "tiktok", "#000000", profile.tiktok, "https://www.tiktok.com/@");
    add("Instagram", "photo-camera", "#E1306C", profile.instagram, "https://www.instagram.com/");
    return links;
}

int ageInYears(QDate birth, QDate today)
{
    // Compares the month first, then the day. For a birth on 2000-06-15 and today 2024-06-14 it is
    // true and counts as 1, so the age is 24 - 1 = 23.
    const bool isBeforeBirthday = std::pair(today.month(), today.day()) < std::pair(birth.month(), birth.day());
    return today.year() - birth.year() - isBeforeBirthday;
}

int profileNameFontSize(const QString &name)
{
    // Tested first, so a name of 22 characters with 20 Arabic ones gets 16 and not 22.
    if (name.size() > 25 || arabicLetters(name) >= 20)
        return 16;
    return name.size() > 20 ? 22 : 25;
}

int moodFontSize(const QString &mood)
{
    const auto length = mood.size();
    return length <= 20 ? 18 : length <= 25 ? 16 : length <= 30 ? 14 : 12;
}

bool isMostlyArabic(const QString &name)
{
    // Spaces count in the size: 3 Arabic letters among 9 characters are too few (9 > 9 is false),
    // 4 are enough (12 > 9). An empty name gives false.
    return arabicLetters(name) * 3 > name.size();
}
