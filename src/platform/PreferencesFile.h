// The settings in a JSON file. It is read once and kept in memory. Changes are written later by another thread, several
// at a time, and never leave half a file. A copy lies beside it, in case the file gets damaged.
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
    void goWithout() override { m_isRead = m_isAlone = true; }
    QString place() const override { return m_path; }
    using Preferences::write;
    void write(const QString &key, const QJsonValue &value) override;
    void remove(const QString &key) override;
    Eventual<bool> stored() override;
    QJsonValue value(const QString &key) override;

private:
    void changed();
    void save();
    void store(const QByteArray &text);
    QString copy() const { return m_path + ".last"; } // read when the file itself is damaged or missing

    const QString m_path;
    QJsonObject m_values;
    bool m_isRead = false;
    bool m_isAlone = false; // the file is neither read nor written any more
    bool m_isChanged = false;
    // The last writing failed; it is tried again with the next change, and at the end.
    std::atomic<bool> m_hasFailed = false;
    QThreadPool m_writer; // one thread: files are written in their order
    QObject m_context;
};
