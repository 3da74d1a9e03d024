// The texts that the user reads, by dotted key, in the language that he chose.
#pragma once

#include "AppWide.h"

#include <QHash>
#include <QObject>
#include <QVariantMap>

class Translations : public QObject, public AppWide<Translations>
{
    Q_OBJECT
    Q_PROPERTY(QString locale READ locale NOTIFY localeChanged)
    Q_PROPERTY(bool rightToLeft READ isRightToLeft NOTIFY localeChanged)
    // To choose from: each with its code, its name, how speakers of another one call it, and the country whose flag
    // stands for it.
    Q_PROPERTY(QVariantList languages READ menuOfLanguages CONSTANT)

public:
    // Arabic, English, French: texts in these languages exist.
    static const QStringList &supportedLocales();
    static QVariantList menuOfLanguages();

    // Maps any locale to one of the three: what begins with "ar" or "fr", else English.
    static QString chooseStartLocale(const QString &locale);

    explicit Translations(QObject *parent = nullptr);

    // The locale in use: "ar", "en" or "fr".
    QString locale() const { return m_locale; }
    bool isRightToLeft() const;

    // Loads the texts of a supported locale; nothing happens for the one in use.
    void setLocale(const QString &locale);

    // The text in the current language, else in English, else the key. `{name}` in it becomes values["name"].
    // A text that depends on values["count"] has one entry for each plural form: "minutes.one", "minutes.other";
    // in Arabic also "zero", "two", "few" (3 to 10) and "many" (11 to 99). A missing form is "other".
    Q_INVOKABLE QString text(const QString &key, const QVariantMap &values = {}) const;
    bool has(const QString &key) const;

    // Agreed: the time of day beside a message is "3:05 PM" in French, too, with the language's own word for PM.
    // Elsewhere writtenTime() in Times.h writes it.
    Q_INVOKABLE QString messageTime(qint64 msSinceEpoch) const;

Q_SIGNALS:
    void localeChanged();

private:
    using Texts = QHash<QString, QString>;
    static Texts load(const QString &locale);

    QString m_locale;
    Texts m_texts;
    Texts m_english;
};

// The language code with deprecated codes replaced: "iw" is "he".
QString canonicalLanguage(const QString &locale);
