// The system's key ring: the credential manager on Windows, the secret service on a Linux desktop.
#pragma once

#include "platform/SecureStorage.h"

class KeychainStorage : public SecureStorage
{
public:
    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString value) override;
    Task<> remove(QString key) override;

private:
    Turns m_turns;
};
