// The system's key ring, and whether the program waits for it. A locked one asks the user for his password, in a window
// that he may not see: views tell him.
#pragma once

#include "base/AppWide.h"
#include "base/Clock.h"
#include "platform/SecureStorage.h"

class KeyRing : public QObject, public SecureStorage, public AppWide<KeyRing>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool isWaiting READ isWaiting NOTIFY changed)

public:
    KeyRing(Clock &clock, SecureStorage &storage) : m_clock(clock), m_storage(storage) {}

    bool isWaiting() const { return m_isWaiting; }

    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString value) override;
    Task<> remove(QString key) override;

Q_SIGNALS:
    void changed();

private:
    class Call;

    template <typename T>
    Task<T> watch(Task<T> call);
    void setWaiting(bool waiting);

    Clock &m_clock;
    SecureStorage &m_storage;
    int m_calls = 0;
    bool m_isWaiting = false;
    Clock::Timer m_patience;
};
