// What the user tells of himself in his own profile, while he changes it.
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
    // Each {code, label, hint, longest, lines, icon, color}; a field without a limit has no `longest`.
    Q_PROPERTY(QVariantList aboutFields READ aboutFields CONSTANT)
    Q_PROPERTY(QVariantList socialFields READ socialFields CONSTANT)
    Q_PROPERTY(QString nameBackground READ nameBackground WRITE setNameBackground NOTIFY changed) // "r12.png", or none
    Q_PROPERTY(bool hasChanged READ hasChanged NOTIFY entered) // and it isn't saved yet
    Q_PROPERTY(QVariantList accountFacts READ accountFacts NOTIFY changed)                        // {label, value, color}

public:
    explicit ProfileForm(const Translations &texts) : m_texts(texts) {}

    // The profile as the service has it.
    void load(const QJsonObject &profile);
    // As it is saved. What the user hasn't touched goes back as it came.
    QJsonObject content() const;
    // That is on its way to the service now; nothing, when it didn't get there.
    void setSaved(const QJsonObject &content);
    bool hasChanged() const { return content() != m_saved; }

    QVariantList aboutFields() const;
    QVariantList socialFields() const;
    Q_INVOKABLE QString text(const QString &code) const;
    Q_INVOKABLE void enter(const QString &code, const QString &text);

    QString nameBackground() const;
    void setNameBackground(const QString &file);

    QVariantList accountFacts() const;

    // "P" is a premium account; it may have a background behind its name.
    QString accountType(const QString &inRoom) const;

Q_SIGNALS:
    void changed();
    void entered();

private:
    QString codeOf(const QString &code, const QString &text) const;

    const Translations &m_texts;
    QJsonObject m_profile;
    QHash<QString, QString> m_entered; // by code
    QJsonObject m_saved;
};
