// The user's settings on this computer, by key.
#pragma once

#include "base/Clock.h"

#include <QJsonValue>
#include <QStringList>

#include <functional>
#include <optional>

class Preferences
{
public:
    Preferences() = default;
    Q_DISABLE_COPY_MOVE(Preferences)
    virtual ~Preferences() = default;

    // While the store can't be reached, all values are absent and writing has no effect. Ask this before changing a
    // stored list: a list that could not be read would be replaced by a nearly empty one.
    virtual bool isAvailable() = 0;

    // For a store that stays out of reach. From now on the settings are those of a first start, and changes last until
    // the program ends. What is stored isn't touched.
    virtual void goWithout() {}

    // Where the store lies, to tell the user.
    virtual QString place() const { return {}; }

    // Called when a change could not be stored, but not again until changes can be stored once more.
    std::function<void()> onSavingFailed = {};

    // Nothing when the key is absent or its value has another type.
    std::optional<bool> boolean(const QString &key);
    std::optional<qint64> integer(const QString &key);
    std::optional<double> real(const QString &key);
    std::optional<QString> text(const QString &key);
    std::optional<QStringList> texts(const QString &key);
    virtual QJsonValue value(const QString &key) = 0; // of any type; undefined when absent

    // The next read sees the value at once; the file is written later.
    virtual void write(const QString &key, const QJsonValue &value) = 0;
    void write(const QString &key, const QStringList &texts);
    virtual void remove(const QString &key) = 0;

    // Set when everything written so far is stored (true), or could not be. To be awaited before the user is told that
    // something is saved.
    virtual Eventual<bool> stored() = 0;
};

// Returns the store, or null when it can't be reached within a second. For callers that would rather wait a moment than
// do without the settings.
Task<Preferences *> awaitPreferences(Clock &clock, Preferences &preferences);
