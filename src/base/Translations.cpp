/*
 * Keeps one table of texts for the chosen language and one for English, and makes finished
 * sentences from them. setLocale() fills both tables; until it has run, text() finds nothing and
 * returns its key. text() looks the key up, with a plural form where there is a count, then fills
 * in the values, and last sets direction marks so that names in the other script don't disturb the
 * order on screen.
 */
#include "Translations.h"

#include "Languages.h"

#include "Assets.h"

#include <QDateTime>
#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

#include <optional>

QString canonicalLanguage(const QString &locale)
{
    static const QHash<QString, QString> replaced = {
        {"in", "id"}, {"iw", "he"}, {"ji", "yi"}, {"jw", "jv"}, {"mo", "ro"},
    };
    // Cut before the lookup, as the table knows bare codes only: "iw_IL" becomes "iw", then "he".
    const qsizetype end = locale.indexOf(QRegularExpression("[-_.@]"));
    const QString language = locale.left(end < 0 ? locale.size() : end);
    return replaced.value(language, language);
}

static bool hasLetters(const QString &text, bool rightToLeft)
{
    // Digits, spaces and punctuation have neither direction, so "123" has no letters for either
    // question.
    return std::any_of(text.begin(), text.end(), [&](QChar letter) {
        const QChar::Direction direction = letter.direction();
        return rightToLeft ? direction == QChar::DirAL || direction == QChar::DirR : direction == QChar::DirL;
    });
}

static QChar directionMark(bool rightToLeft)
{
    // The right-to-left and the left-to-right mark of Unicode: they are not drawn, but count as a
    // letter of their direction when text is ordered.
    return QChar(rightToLeft ? 0x200F : 0x200E);
}

// A number behind a foreign name would be drawn as a part of it, and so on its other side. A mark between them keeps both
// in their places.
static void separateNumbers(QString &filled, const QList<qsizetype> &endsOfForeignNames, bool rightToLeft)
{
    // From the back, because each insertion moves what lies behind it, while the ends further
    // ahead stay right.
    for (auto end = endsOfForeignNames.rbegin(); end != endsOfForeignNames.rend(); ++end) {
        // Spaces are skipped in the search, but the mark goes directly behind the name, before
        // them.
        const auto next =
            std::find_if_not(filled.begin() + *end, filled.end(), [](QChar sign) { return sign.isSpace(); });
        if (next != filled.end() && next->isDigit())
            filled.insert(*end, directionMark(rightToLeft));
    }
}

// All names are replaced in one pass, so braces in a value stay as they are.
static QString fill(const QString &text, const QVariantMap &values, bool rightToLeft)
{
    QString filled;
    QList<qsizetype> endsOfForeignNames;
    qsizetype at = 0;
    for (;;) {
        const qsizetype open = text.indexOf(u'{', at);
        const qsizetype close = open < 0 ? -1 : text.indexOf(u'}', open);
        // No complete placeholder is left, so the rest is copied as it is, even with an open brace
        // in it.
        if (close < 0) {
            filled += text.mid(at);
            separateNumbers(filled, endsOfForeignNames, rightToLeft);
            return filled;
        }
        const auto value = values.constFind(text.mid(open + 1, close - open - 1));
        const bool known = value != values.constEnd();
        // An unknown name stays in the text with its braces.
        filled += text.mid(at, open - at) + (known ? value->toString() : text.mid(open, close - open + 1));
        // The position is one in `filled`, not in `text`, since values and placeholders differ in
        // length. Foreign is a value with at least one letter of the opposite direction.
        if (known && hasLetters(value->toString(), !rightToLeft))
            endsOfForeignNames << filled.size();
        at = close + 1;
    }
}

// Qt takes a text's direction from its first letter. A sentence that begins with a foreign name would be turned, so it
// gets a mark of its language's direction. A text without any letter of that language is no sentence, and gets none.
static QString directed(const QString &text, bool rightToLeft)
{
    // Text without letters counts as left-to-right here, so in Arabic "123" gets past this line
    // and is returned unmarked by the next.
    if (text.isRightToLeft() == rightToLeft)
        return text;
    return hasLetters(text, rightToLeft) ? directionMark(rightToLeft) + text : text;
}

// Which of a text's plural forms goes with a count.
static QString pluralForm(const QString &locale, qint64 count)
{
    // French takes the singular for 0, English the plural.
    if (locale != "ar")
        return count == 1 || (count == 0 && locale == "fr") ? "one" : "other";
    static const char *const small[] = {"zero", "one", "two"};
    if (count >= 0 && count < 3)
        return QString::fromLatin1(small[count]);
    // Beyond 2 the last two digits decide: 103 leaves 3 and is "few", 111 leaves 11 and is "many",
    // 102 leaves 2 and is "other".
    const qint64 rest = qAbs(count) % 100;
    return rest < 3 ? "other" : rest <= 10 ? "few" : "many";
}

static QVariantMap shown(Language language)
{
    const auto as = [&](const char *name, const char *otherName, const char *country) {
        // A string_view need not end in a null character, so its size is passed along.
        const std::string_view code = codeOf(language);
        return QVariantMap{{"code", QString::fromUtf8(code.data(), qsizetype(code.size()))},
                           {"name", name},
                           {"otherName", otherName},
                           {"country", country}};
    };
    switch (language) {
    case Language::Arabic:
        return as("العربية", "Arabic", "SA");
    case Language::English:
        return as("English", "الإنجليزية", "US");
    case Language::French:
        return as("Français", "الفرنسية", "FR");
    }
    return {};
}

QVariantList Translations::menuOfLanguages()
{
    QVariantList all;
    for (const Language language : languages)
        all << shown(language);
    return all;
}

const QStringList &Translations::supportedLocales()
{
    // Built at the first call and kept, so the returned reference stays valid.
    static const QStringList locales = [] {
        QStringList codes;
        for (const Language language : languages)
            codes << QLatin1StringView(codeOf(language));
        return codes;
    }();
    return locales;
}

QString Translations::chooseStartLocale(const QString &locale)
{
    return QLatin1StringView(codeOf(languageOf(canonicalLanguage(locale).toLower().toStdString())));
}

Translations::Translations(QObject *parent) : QObject(parent) {}

bool Translations::isRightToLeft() const
{
    return m_locale == "ar";
}

void Translations::setLocale(const QString &locale)
{
    // An unsupported locale is ignored, and the language in use stays.
    if (locale == m_locale || !supportedLocales().contains(locale))
        return;
    // English is kept beside the chosen language, as text() falls back to it.
    if (m_english.isEmpty())
        m_english = load("en");
    // Texts and locale both change before the signal, so whoever reads them in answer to it gets
    // the new language.
    m_texts = locale == "en" ? m_english : load(locale);
    m_locale = locale;
    Q_EMIT localeChanged();
}

static std::optional<QString> find(const QHash<QString, QString> &texts, const QString &locale, const QString &key,
                                   const QVariantMap &values)
{
    // An entry under the plain key wins over plural forms, even when there is a count.
    if (const auto text = texts.constFind(key); text != texts.constEnd())
        return *text;
    if (const auto count = values.constFind("count"); count != values.constEnd()) {
        for (const QString &form : {pluralForm(locale, count->toLongLong()), QString("other")}) {
            if (const auto text = texts.constFind(key + u'.' + form); text != texts.constEnd())
                return *text;
        }
    }
    return {};
}

QString Translations::text(const QString &key, const QVariantMap &values) const
{
    auto text = find(m_texts, m_locale, key, values);
    // Searched with the plural rules of English: for a count of 3, Arabic asks for "few", but this
    // for "other".
    if (!text)
        text = find(m_english, "en", key, values);
    if (!text)
        return key;
    // Without values the text is returned untouched, with its braces and without a direction mark.
    return values.isEmpty() ? *text : directed(fill(*text, values, isRightToLeft()), isRightToLeft());
}

bool Translations::has(const QString &key) const
{
    // Asks for the exact key in the current language: neither English nor a plural form such as
    // "minutes.one" makes "minutes" present.
    return m_texts.contains(key);
}

QString Translations::messageTime(qint64 msSinceEpoch) const
{
    const QTime time = QDateTime::fromMSecsSinceEpoch(msSinceEpoch).time();
    // Hours 0 and 12 both read 12, and 15 reads 3.
    const int hour = time.hour() % 12 ? time.hour() % 12 : 12;
    return QString("%1:%2 %3")
        .arg(hour)
        .arg(time.minute(), 2, 10, QChar(u'0'))
        .arg(text(time.hour() < 12 ? "msg.time.am" : "msg.time.pm"));
}

Translations::Texts Translations::load(const QString &locale)
{
    QFile file(assets::path("translations/" + locale + ".json")); // the build joins a language's files into this one
    // With an empty table each lookup goes on to English.
    if (!file.open(QFile::ReadOnly)) {
        qWarning("TAVU: no texts for the language \"%s\"", qUtf8Printable(locale));
        return {};
    }
    // Unreadable JSON gives an empty object, and so an empty table.
    const QJsonObject entries = QJsonDocument::fromJson(file.readAll()).object();
    Texts texts;
    texts.reserve(entries.size());
    // A value that is no string is stored as an empty text.
    for (auto entry = entries.begin(); entry != entries.end(); ++entry)
        texts.insert(entry.key(), entry.value().toString());
    return texts;
}
