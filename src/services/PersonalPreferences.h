// The settings on this computer, as the program's parts use them. Its language and devices are the same for everybody who
// sits there. But what somebody has written, collected or chosen for himself belongs to his account: he finds it again,
// and nobody else does. PersonalPreferences.cpp lists which settings these are.
//
// What is stored while nobody is signed in, or by a guest, goes to the account that signs in next.
#pragma once

#include "platform/Preferences.h"

class PersonalPreferences : public Preferences
{
public:
    explicit PersonalPreferences(Preferences &stored);

    // From now on the personal settings are those of this account; 0 for a guest. A session that merely runs out changes
    // nothing.
    void signedIn(qint64 account);
    void signedOut();
    qint64 account();

    bool isAvailable() override { return m_stored.isAvailable(); }
    void goWithout() override { m_stored.goWithout(); }
    QString place() const override { return m_stored.place(); }
    Eventual<bool> stored() override { return m_stored.stored(); }

    using Preferences::write;
    void write(const QString &key, const QJsonValue &value) override { m_stored.write(nameOf(key), value); }
    void remove(const QString &key) override { m_stored.remove(nameOf(key)); }
    QJsonValue value(const QString &key) override { return m_stored.value(nameOf(key)); }

private:
    void setAccount(qint64 account);
    QString nameOf(const QString &key);
    void takeOver(const QString &key);

    Preferences &m_stored;
    std::optional<qint64> m_account; // unknown until the store can be read
};
