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
    Task<DeviceSummary> loadDeviceSummary();

    // With patience, for a key ring that is still waking up. Asked at the start, it keeps nobody waiting later.
    Task<DeviceIdentity> waitForDeviceIdentity();

private:
    Task<MachineFacts> machine();
    Task<QString> getOrCreateDeviceUuid();
    Task<QString> storedUuid();
    Task<> settle();

    Clock &m_clock;
    SecureStorage &m_storage;
    Preferences &m_preferences;
    const ReadMachine m_readMachine;

    Turns m_turns; // so that two readers don't make two identifiers
    std::optional<MachineFacts> m_machine;
    QString m_uuid;
    bool m_isSettling = false;
    Eventual<> m_settled;
    Scope m_settling;
};
