#include "Translations.h"

#include "Assets.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

QString canonicalLanguage(const QString &locale)
{
    static const QHash<QString, QString> replaced = {
        {"in", "id"}, {"iw", "he"}, {"ji", "yi"}, {"jw", "jv"}, {"mo", "ro"},
    };
    const qsizetype end = locale.indexOf(QRegularExpression("[-_.@]"));
    const QString language = locale.left(end < 0 ? locale.size() : end);
    return replaced.value(language, language);
}

// In one pass: a value that holds braces is a text like any other.
static QString fill(const QString &text, const QVariantMap &values)
{
    if (values.isEmpty())
        return text;
    QString filled;
    qsizetype at = 0;
    for (;;) {
        const qsizetype open = text.indexOf(u'{', at);
        const qsizetype close = open < 0 ? -1 : text.indexOf(u'}', open);
        if (close < 0)
            return filled + text.mid(at);
        const auto value = values.constFind(text.mid(open + 1, close - open - 1));
        const bool known = value != values.constEnd();
        filled += text.mid(at, open - at) + (known ? value->toString() : text.mid(open, close - open + 1));
        at = close + 1;
    }
}

const QStringList &Translations::supportedLocales()
{
    static const QStringList locales = {"ar", "en", "fr"};
    return locales;
}

QString Translations::chooseStartLocale(const QString &locale)
{
    const QString language = canonicalLanguage(locale).toLower();
    for (const char *known : {"ar", "fr"}) {
        if (language.startsWith(QLatin1String(known)))
            return QString::fromLatin1(known);
    }
    return "en";
}

Translations::Translations(QObject *parent) : QObject(parent) {}

bool Translations::isRightToLeft() const
{
    return m_locale == "ar";
}

void Translations::setLocale(const QString &locale)
{
    if (locale == m_locale || !supportedLocales().contains(locale))
        return;
    if (m_english.isEmpty())
        m_english = load("en");
    m_texts = locale == "en" ? m_english : load(locale);
    m_locale = locale;
    Q_EMIT localeChanged();
}

QString Translations::text(const QString &key, const QVariantMap &values) const
{
    auto found = m_texts.constFind(key);
    if (found == m_texts.constEnd()) {
        found = m_english.constFind(key);
        if (found == m_english.constEnd())
            return key;
    }
    return fill(*found, values);
}

bool Translations::has(const QString &key) const
{
    return m_texts.contains(key);
}

Translations::Texts Translations::load(const QString &locale)
{
    QFile file(assets::path("translations/" + locale + ".json"));
    if (!file.open(QFile::ReadOnly)) {
        qWarning("TAVU: no texts for the language \"%s\"", qUtf8Printable(locale));
        return {};
    }
    const QJsonObject entries = QJsonDocument::fromJson(file.readAll()).object();
    Texts texts;
    texts.reserve(entries.size());
    for (auto entry = entries.begin(); entry != entries.end(); ++entry)
        texts.insert(entry.key(), entry.value().toString());
    return texts;
}
