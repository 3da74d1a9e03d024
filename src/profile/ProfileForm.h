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
    // Each {code, label, hint, longest, lines, icon, color}; `longest` is missing when any length is allowed.
    Q_PROPERTY(QVariantList aboutFields READ aboutFields CONSTANT)
    Q_PROPERTY(QVariantList socialFields READ socialFields CONSTANT)
    // A file such as "r12.png"; empty without a pattern
    Q_PROPERTY(QString nameBackground READ nameBackground WRITE setNameBackground NOTIFY changed)
    Q_PROPERTY(bool hasChanged READ hasChanged NOTIFY entered) // something was changed and isn't saved yet
    Q_PROPERTY(QVariantList accountFacts READ accountFacts NOTIFY changed) // {label, value, color}

public:
    explicit ProfileForm(const Translations &texts) : m_texts(texts) {}

    // Starts anew with the profile as the service has it.
    void load(const QJsonObject &profile);
    // The fields as the service had them when the user last loaded or saved them, and with his changes
    QJsonObject loaded() const { return fieldsOf(m_profile); }
    QJsonObject content() const;
    static QJsonObject fieldsOf(const QJsonObject &profile);

    // Sets what counts as saved, and so what counts as a change. Call it with an empty object when saving has failed.
    void setSaved(const QJsonObject &content);
    void setLoaded(const QJsonObject &content);
    bool hasChanged() const { return content() != m_saved; }

    QVariantList aboutFields() const;
    QVariantList socialFields() const;
    Q_INVOKABLE QString text(const QString &code) const;
    Q_INVOKABLE void enter(const QString &code, const QString &text);

    QString nameBackground() const;
    void setNameBackground(const QString &file);

    QVariantList accountFacts() const;

    // "P" for a premium account, whose name can have a pattern behind it.
    QString accountType(const QString &inRoom) const;

Q_SIGNALS:
    void changed();
    void entered();

private:
    QString codeOf(const QString &code, const QString &text) const;

    const Translations &m_texts;
    QJsonObject m_profile;
    QHash<QString, QString> m_entered; // by the field's code
    QJsonObject m_saved;
};
