// The numbers by which the service recognises this computer, and what else it is told about it.
#pragma once

#include "platform/Machine.h"
#include "platform/Preferences.h"
#include "platform/SecureStorage.h"

#include <QJsonObject>

struct DeviceIdentity {
    QString installationUuid;
    QString hardwareId;

    // Both were really read, and neither was made up for the moment.
    bool isStable() const;
};

struct DeviceSummary {
    DeviceIdentity identity;
    QString model;
    QString brand;
    QString osVersion;
};

QJsonObject deviceInfoToJson(const DeviceSummary &summary);

class ThisDevice
{
public:
    ThisDevice(Clock &clock, SecureStorage &storage, Preferences &preferences,
               ReadMachine readMachine = readMachineFacts);

    // None of these fails. Where the key ring can't be read, the installation gets a temporary identifier, which is marked as
    // such.
    // The service wants three identifiers with each join. This one is the oldest, and is stored among the settings.
    Task<QString> getOrCreatePrefsDeviceId();
    Task<DeviceIdentity> readDeviceIdentity();

    // `patience` is how long to wait for a locked key ring, which asks the user for his password.
    Task<DeviceSummary> loadDeviceSummary(Clock::Duration patience = std::chrono::seconds(1));

    // Waits longer, as the key ring may not be ready at the start. When this is called there, nobody has to wait later.
    Task<DeviceIdentity> waitForDeviceIdentity();

private:
    Task<MachineFacts> machine();
    Task<DeviceIdentity> identity(Clock::Duration patience);
    Task<QString> getOrCreateDeviceUuid(Clock::Duration patience);
    Task<> readUuid();
    Task<QString> storedUuid();
    QString temporaryUuid() const;
    Task<> settle();

    Clock &m_clock;
    SecureStorage &m_storage;
    Preferences &m_preferences;
    const ReadMachine m_readMachine;

    Turns m_machineTurns;
    std::optional<MachineFacts> m_machine;
    QString m_uuid;
    Eventual<> m_uuidAnswered;
    Scope m_readingUuid; // one reading for all who ask meanwhile
    bool m_isSettling = false;
    Eventual<> m_settled;
    Scope m_settling;
};
