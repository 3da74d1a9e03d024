/*
 * Keeps the user's edits apart from the profile they belong to. `m_profile` holds what the service
 * has, `m_entered` the texts he has entered, and `m_saved` what counts as saved. Reading a field
 * prefers the entered text; content() lays the entered texts over the loaded ones, and
 * `hasChanged` compares the result with `m_saved`. load() replaces all three, while setSaved() and
 * setLoaded() each bring one of them up to date and leave the entered texts alone.
 */
#include "ProfileForm.h"

#include "base/Times.h"
#include "services/UserProfile.h"
#include "ui/Theme.h"

namespace {

struct Field {
    const char *code; // the service's name for it
    QString label; // a text's key, or a name that is the same in every language
    QString hint;
    int longest; // number of characters; 0 means any length
    const char *icon;
    QColor color = {}; // without one the field has the account's colour
    int lines = 1;
};

// The background is in neither of the lists below, so fieldsOf() adds it separately. The gender is
// the one field whose text is translated to and from a code.
constexpr const char *genderCode = "GND", *nameBackgroundCode = "name_bg";

const QList<Field> &about()
{
    static const QList<Field> fields{
        {"RNM", "profile.field.real_name", "profile.field.real_name_hint", 100, "badge"},
        {genderCode, "profile.field.gender", "profile.field.gender_hint", 10, "wc"},
        {"BDT", "profile.field.birth_date", "YYYY-MM-DD", 0, "cake"},
        {"CNT", "profile.field.country", "profile.field.country_hint", 100, "flag"},
        {"LIV", "profile.field.living_in", "profile.field.living_in_hint", 100, "location-on"},
        {"RSP", "profile.field.relationship", "profile.field.relationship_hint", 50, "favorite", 0xE91E63},
        {"WRK", "profile.field.work", "profile.field.work_hint", 100, "work"},
        {"ABT", "profile.field.about", "profile.field.about_hint", 500, "info", {}, 4},
        {"MOD", "profile.field.mod", "profile.field.mod_hint", 200, "mood", 0xFFA000},
    };
    return fields;
}

const QList<Field> &social()
{
    static const QList<Field> fields{
        {"FCB", "Facebook", "https://www.facebook.com/username", 0, "facebook", 0x1877F2},
        {"INST", "Instagram", "https://www.instagram.com/username", 0, "photo-camera", 0xE4405F},
        {"TIKTOK", "TikTok", "https://www.tiktok.com/@username", 0, "tiktok", Qt::black},
        {"TWT", "Twitter/X", "https://x.com/username", 0, "alternate-email", 0x1DA1F2},
    };
    return fields;
}

QVariantList forView(const Translations &texts, const QList<Field> &fields)
{
    // The prefix tells a key from a finished text: "profile.field.work" is looked up, while
    // "Facebook" and "YYYY-MM-DD" stay as they are.
    const auto written = [&](const QString &text) { return text.startsWith("profile.") ? texts.text(text) : text; };
    QVariantList list;
    for (const Field &field : fields) {
        list << QVariantMap{{"code", field.code},          {"label", written(field.label)},
                            {"hint", written(field.hint)}, {"lines", field.lines},
                            {"icon", field.icon},          {"color", field.color}};
    }
    return list;
}

// The service writes some values as numbers, but wants all of them back as texts.
QString textOf(const QJsonValue &value)
{
    return value.toVariant().toString();
}

} // namespace

void ProfileForm::load(const QJsonObject &profile, const QHash<QString, QString> &unsaved)
{
    m_profile = profile;
    m_entered = unsaved;
    // loaded() reads the `m_profile` set above. The unsaved texts aren't in it, so where they
    // differ `hasChanged` is true at once.
    setSaved(loaded());
    Q_EMIT changed();
}

QHash<QString, QString> ProfileForm::unsaved() const
{
    QHash<QString, QString> texts = m_entered;
    // Compares the values as content() gives them, trimmed and with the gender as a letter, so a
    // mere space at the end doesn't count.
    texts.removeIf(
        [before = loaded(), now = content()](const auto &each) { return before[each.key()] == now[each.key()]; });
    return texts;
}

void ProfileForm::setSaved(const QJsonObject &content)
{
    // An empty object never equals content(), which has a value for each field even when nothing
    // was entered.
    m_saved = content;
    Q_EMIT entered();
}

void ProfileForm::enter(const QString &code, const QString &text)
{
    // Kept as typed, since text() gives it back to the field; content() trims it. `changed` isn't
    // emitted, as the field already shows this text.
    m_entered[code] = text;
    Q_EMIT entered();
}

void ProfileForm::setLoaded(const QJsonObject &content)
{
    // Replaces just the given codes, so the rest of `m_profile`, such as the dates that
    // accountFacts() reads, stays.
    for (const QString &code : content.keys())
        m_profile[code] = content[code];
}

QJsonObject ProfileForm::fieldsOf(const QJsonObject &profile)
{
    // A missing value becomes an empty text and a number its digits, so contents can be compared
    // however the service wrote them.
    QJsonObject values{{nameBackgroundCode, textOf(profile[nameBackgroundCode])}};
    for (const auto &fields : {about(), social()}) {
        for (const Field &field : fields)
            values[field.code] = textOf(profile[field.code]);
    }
    return values;
}

int ProfileForm::longest(const QString &code) const
{
    for (const Field &field : about()) {
        // toUcs4() counts an emoji's code point once, where QString's size can count two. With a
        // limit of 100, a loaded text of 130 gives 130 and one of 40 gives 100.
        if (code == field.code && field.longest > 0)
            return std::max(field.longest, int(textOf(m_profile[code]).toUcs4().size()));
    }
    return 32767; // Qt's own limit for a field
}

bool ProfileForm::isTooLong() const
{
    const QStringList codes = m_entered.keys();
    return std::ranges::any_of(codes,
                               [this](const QString &code) { return m_entered[code].toUcs4().size() > longest(code); });
}

QJsonObject ProfileForm::content() const
{
    QJsonObject content = loaded();
    for (auto entered = m_entered.begin(); entered != m_entered.end(); ++entered)
        content[entered.key()] = valueOf(entered.key(), entered->trimmed());
    return content;
}

QVariantList ProfileForm::aboutFields() const
{
    return forView(m_texts, about());
}

QVariantList ProfileForm::socialFields() const
{
    return forView(m_texts, social());
}

QString ProfileForm::text(const QString &code) const
{
    const auto entered = m_entered.constFind(code);
    // A text that he has emptied counts as entered too, so the loaded one doesn't come back.
    if (entered != m_entered.constEnd())
        return *entered;
    const QString text = textOf(m_profile[code]);
    const auto gender = code == genderCode ? genderFromCode(text) : std::nullopt;
    return gender ? m_texts.text("registration.gender_" + memberName(*gender)) : text;
}

// The user reads and writes his gender as a word of his language; the service knows it by a letter.
QString ProfileForm::valueOf(const QString &code, const QString &text) const
{
    if (code != genderCode)
        return text;
    for (const Gender gender : {Gender::Male, Gender::Female}) {
        const QString word = m_texts.text("registration.gender_" + memberName(gender));
        // Takes the code or the word, in capitals or not: where the word is "Male", "male" gives
        // "M". Other texts go on unchanged.
        if (genderFromCode(text) == gender || text.compare(word, Qt::CaseInsensitive) == 0)
            return gender == Gender::Male ? "M" : "F";
    }
    return text;
}

QString ProfileForm::nameBackground() const
{
    return m_entered.value(nameBackgroundCode, textOf(m_profile[nameBackgroundCode]));
}

void ProfileForm::setNameBackground(const QString &file)
{
    if (file == nameBackground())
        return;
    enter(nameBackgroundCode, file);
    // enter() emits just `entered`, but the property `nameBackground` is announced by `changed`.
    Q_EMIT changed();
}

QString ProfileForm::accountType(const QString &inRoom) const
{
    // The profile's own type goes before the room's, and a blank one counts as none: "" and then "
    // p " give "P".
    for (const QString &type : {textOf(m_profile["RT"]), inRoom}) {
        if (!type.trimmed().isEmpty())
            return type.trimmed().toUpper();
    }
    return "R";
}

QVariantList ProfileForm::accountFacts() const
{
    if (m_profile.isEmpty())
        return {};
    const QJsonValue active = m_profile["is_active"];
    // A status that is missing or null counts as active; the number 0 gives inactive.
    const bool isActive = active.isUndefined() || active.isNull() || int(active.toDouble()) == 1;
    QVariantList facts{QVariantMap{{"label", m_texts.text("profile.info.status_label")},
                                   {"value", m_texts.text(isActive ? "profile.info.active" : "profile.info.inactive")},
                                   {"color", isActive ? Theme::successColor() : Theme::dangerColor()}}};
    const auto addDate = [&](const QString &label, const QStringList &codes, const QColor &color) {
        // Takes the first code, in the order given, that is there and not null. When none is, the
        // row is left out.
        const auto code = std::find_if(codes.begin(), codes.end(), [this](const QString &code) {
            return m_profile.contains(code) && !m_profile[code].isNull();
        });
        if (code == codes.end())
            return;
        const QString text = textOf(m_profile[*code]);
        const QString date = writtenDate(m_texts, tryParseDateTime(text).date());
        // An empty text is shown as not specified, and one that gives no date is shown as the
        // service wrote it.
        const QString value = text.isEmpty()   ? m_texts.text("profile.date.not_specified")
                              : date.isEmpty() ? text
                                               : date;
        facts << QVariantMap{{"label", m_texts.text(label)}, {"value", value}, {"color", color}};
    };
    // Older records have only the other two dates. Agreed: EXP, the end of the account's time, then stands for its
    // renewal.
    addDate("profile.info.created_at", {"created_at", "FDT"}, {});
    addDate("profile.info.renewed_at", {"updated_at", "EXP"}, 0xFFA000);
    return facts;
}
