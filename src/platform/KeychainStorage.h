// The system's key ring: the credential manager on Windows, the secret service on a Linux desktop.
//
// A locked key ring asks the user for his password. When he refuses he isn't asked again, except when he signs out.
#pragma once

#include "platform/SecureStorage.h"

class KeychainStorage : public SecureStorage
{
public:
    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString value) override;
    Task<> remove(QString key) override;

private:
    Task<std::optional<QString>> readNext(QString key);
    Task<bool> writeNext(QString key, QString value);
    Task<bool> removeNext(QString key);

    template <typename T>
    Task<T> inTurn(Task<T> job);

    Turns m_turns;
    bool m_isRefused = false;
    Scope m_jobs;
};
