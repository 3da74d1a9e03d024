// The home screen's options menu. Each entry opens the door of the same name, and is left out while that door is
// closed.
#pragma once

#include "base/AppWide.h"
#include "ui/Ui.h"

#include <QVariantMap>

class AuthService;

class HomeMenu : public QObject, public AppWide<HomeMenu>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool offersSignIn READ offersSignIn NOTIFY changed) // with a button in the header
    Q_PROPERTY(QString accountName READ accountName NOTIFY changed) // empty when nobody is signed in

public:
    HomeMenu(const Ui &ui, const AuthService &auth, QObject *parent = nullptr);

    bool offersSignIn() const;
    QString accountName() const;

    // The present entries, as EntryMenu shows them.
    Q_INVOKABLE QVariantList entries() const;

Q_SIGNALS:
    void changed();

private:
    QString textOf(const QString &door, const DoorEntry &entry) const;

    const Ui &m_ui;
    const AuthService &m_auth;
};
