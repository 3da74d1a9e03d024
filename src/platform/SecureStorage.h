// Secrets, kept by the system's own key ring.
#pragma once

#include "base/Task.h"

#include <QString>

#include <optional>

class SecureStorage
{
public:
    SecureStorage() = default;
    Q_DISABLE_COPY_MOVE(SecureStorage)
    virtual ~SecureStorage() = default;

    // Each throws FailureError when the key ring fails or there is none.
    virtual Task<std::optional<QString>> read(QString key) = 0; // nothing when there is no such entry
    virtual Task<> write(QString key, QString value) = 0;

    // Removing an entry that doesn't exist succeeds, also when there is no key ring.
    virtual Task<> remove(QString key) = 0;
};
