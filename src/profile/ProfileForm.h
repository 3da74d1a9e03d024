// The texts of the user's own profile while he edits them.
#pragma once

#include "base/Translations.h"

#include <QColor>
#include <QHash>
#include <QJsonObject>
#include <QQmlEngine>

class ProfileForm : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by ProfileEditor")
    // Each {code, label, hint, lines, icon, color}
    Q_PROPERTY(QVariantList aboutFields READ aboutFields CONSTANT)
    Q_PROPERTY(QVariantList socialFields READ socialFields CONSTANT)
    // A file such as "r12.png"; empty without a pattern
    Q_PROPERTY(QString nameBackground READ nameBackground WRITE setNameBackground NOTIFY changed)
    Q_PROPERTY(bool hasChanged READ hasChanged NOTIFY entered) // something was changed and isn't saved yet
    Q_PROPERTY(QVariantList accountFacts READ accountFacts NOTIFY changed) // {label, value, color}

public:
    explicit ProfileForm(const Translations &texts) : m_texts(texts) {}

    // Starts anew with the profile as the service has it, and with earlier texts of the user that couldn't be saved.
    void load(const QJsonObject &profile, const QHash<QString, QString> &unsaved = {});
    QHash<QString, QString> unsaved() const; // what he has entered and the service doesn't have, by the field's code
    QJsonObject loaded() const { return fieldsOf(m_profile); } // as the service had them at the last loading or saving
    QJsonObject content() const; // the same with the user's changes
    static QJsonObject fieldsOf(const QJsonObject &profile);

    // Sets what `hasChanged` compares with. After a failed save that is an empty object, so that he can save again.
    void setSaved(const QJsonObject &content);
    // Notes that the service has these values now. What the user has entered stays.
    void setLoaded(const QJsonObject &content);
    bool hasChanged() const { return content() != m_saved; }

    QVariantList aboutFields() const;
    QVariantList socialFields() const;
    // How long a text may be, in characters. One that is longer already may stay as long.
    Q_INVOKABLE int longest(const QString &code) const;
    bool isTooLong() const; // any of those that he has entered
    Q_INVOKABLE QString text(const QString &code) const;
    Q_INVOKABLE void enter(const QString &code, const QString &text);

    QString nameBackground() const;
    void setNameBackground(const QString &file);

    QVariantList accountFacts() const;

    // "P" for a premium account, whose name can have a pattern behind it, or "R". A profile that doesn't tell it has
    // the type that the room knows.
    QString accountType(const QString &inRoom) const;

Q_SIGNALS:
    void changed(); // the fields have to show other values
    void entered(); // the user has entered something, or it was saved

private:
    QString valueOf(const QString &code, const QString &text) const;

    const Translations &m_texts;
    QJsonObject m_profile;
    QHash<QString, QString> m_entered; // by the field's code
    QJsonObject m_saved;
};
