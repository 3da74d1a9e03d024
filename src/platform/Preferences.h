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

    // While the store can't be reached nothing is found in it, and what is written to it is dropped. Whoever
    // changes a stored list asks first, or he would replace it by the little he knows.
    virtual bool isAvailable() = 0;

    // For a store that stays out of reach: from now on the user has the settings of a first start, and what he changes
    // holds until the program ends. What is stored stays as it is.
    virtual void goWithout() {}

    // Where it lies, for the user.
    virtual QString place() const { return {}; }

    // Called when changes begin not to be stored.
    std::function<void()> onSavingFailed = {};

    // Nothing when the key is absent or holds another type.
    std::optional<bool> boolean(const QString &key);
    std::optional<qint64> integer(const QString &key);
    std::optional<double> real(const QString &key);
    std::optional<QString> text(const QString &key);
    std::optional<QStringList> texts(const QString &key);

    // Seen by the next read at once; the file follows.
    virtual void write(const QString &key, const QJsonValue &value) = 0;
    void write(const QString &key, const QStringList &texts);
    virtual void remove(const QString &key) = 0;

    // Comes with whether all that was written so far has reached the store. For what the user is told to be saved.
    virtual Eventual<bool> stored() = 0;

protected:
    // Undefined when absent.
    virtual QJsonValue value(const QString &key) = 0;
};

// The store, or nothing when it can't be reached within the limit. For callers that would rather wait a moment
// than go on without.
Task<Preferences *> readPreference(Clock &clock, Preferences &preferences,
                                   Clock::Duration timeout = std::chrono::seconds(3));
