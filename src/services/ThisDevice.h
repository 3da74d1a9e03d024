// By what the service knows this computer again, and what it is told of it.
#pragma once

#include "platform/Machine.h"
#include "platform/Preferences.h"
#include "platform/SecureStorage.h"

#include <QJsonObject>

struct DeviceIdentity {
    QString installationUuid;
    QString hardwareId;

    // Neither is a stand-in for one that could not be read.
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

    // None of these fails: an identifier that can't be had is replaced by one for the moment, which says so.
    Task<QString> getOrCreatePrefsDeviceId();
    Task<DeviceIdentity> readDeviceIdentity();

    // `patience` is with a locked key ring, which asks the user for his password.
    Task<DeviceSummary> loadDeviceSummary(Clock::Duration patience = std::chrono::seconds(1));

    // With patience, for a key ring that is still waking up. Asked at the start, it keeps nobody waiting later.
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
    Scope m_readingUuid; // once for all who ask meanwhile
    bool m_isSettling = false;
    Eventual<> m_settled;
    Scope m_settling;
};
