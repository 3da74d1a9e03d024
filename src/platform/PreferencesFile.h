// The settings in a JSON file. It is read once and held in memory; changes are written behind the caller's back,
// several at a time, and never leave half a file.
#pragma once

#include "platform/Preferences.h"

#include <QJsonObject>
#include <QObject>
#include <QThreadPool>

#include <atomic>

class PreferencesFile : public Preferences
{
public:
    static QString defaultPath();

    explicit PreferencesFile(QString path = defaultPath());
    ~PreferencesFile() override; // writes what is left

    void flush(); // waits until all is written

    bool isAvailable() override;
    using Preferences::write;
    void write(const QString &key, const QJsonValue &value) override;
    void remove(const QString &key) override;

protected:
    QJsonValue value(const QString &key) override;

private:
    void changed();
    void save();

    const QString m_path;
    QJsonObject m_values;
    bool m_isRead = false;
    bool m_isChanged = false;
    std::atomic<bool> m_hasFailed = false; // to write; it is tried again with the next change, and at the end
    QThreadPool m_writer; // one thread: files are written in their order
    QObject m_context;
};
