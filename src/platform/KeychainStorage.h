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
    // Each waits for its turn.
    Task<std::optional<QString>> readInTurn(QString key);
    Task<> writeInTurn(QString key, QString value);
    Task<> removeInTurn(QString key);

    template <typename T>
    Task<T> finishAnyway(Task<T> call);

    Turns m_turns; // one call at a time, as each may ask the user for his password
    bool m_isRefused = false;
    Scope m_jobs;
};
