#include "PreferencesFile.h"

#include <QDir>
#include <QFile>
#include <QJsonDocument>
#include <QSaveFile>
#include <QStandardPaths>
#include <QThread>

// False when the file is still the old one.
static bool writeFile(const QString &path, const QByteArray &text)
{
    QDir().mkpath(QFileInfo(path).path());
    for (int attempt = 1;; ++attempt) {
        QSaveFile file(path);
        const bool isOpen = file.open(QFile::WriteOnly);
        // Who the user is and where he was concerns nobody else on this computer.
        file.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
        // Only the flush tells of a full disk; the file would take the old one's place without its contents.
        if (isOpen && file.write(text) == text.size() && file.flush() && file.commit())
            return true;
        if (attempt == 5) {
            qWarning("Preferences: not written: %s", qUtf8Printable(file.errorString()));
            return false;
        }
        QThread::msleep(30); // another program may hold the old one for a moment
    }
}

QString PreferencesFile::defaultPath()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/tavu/settings.json";
}

PreferencesFile::PreferencesFile(QString path) : m_path(std::move(path))
{
    m_writer.setMaxThreadCount(1);
    // The start needs the language and more at once, so it waits a moment for whoever holds the file.
    for (int attempt = 1; !isAvailable() && attempt < 10; ++attempt)
        QThread::msleep(20);
}

PreferencesFile::~PreferencesFile()
{
    flush();
}

void PreferencesFile::flush()
{
    m_writer.waitForDone();
    save();
    m_writer.waitForDone();
}

bool PreferencesFile::isAvailable()
{
    if (m_isRead)
        return true;
    QFile file(m_path);
    if (file.exists()) {
        // Another program, such as a virus scanner, may hold it for a moment.
        if (!file.open(QFile::ReadOnly))
            return false;
        const QJsonDocument document = QJsonDocument::fromJson(file.readAll());
        if (!document.isObject()) {
            qWarning("Preferences: the file is damaged; it is kept beside the new one");
            file.close();
            QFile::remove(m_path + ".damaged");
            file.rename(m_path + ".damaged");
        }
        m_values = document.object();
    }
    m_isRead = true;
    return true;
}

QJsonValue PreferencesFile::value(const QString &key)
{
    return isAvailable() ? m_values.value(key) : QJsonValue(QJsonValue::Undefined);
}

void PreferencesFile::write(const QString &key, const QJsonValue &value)
{
    if (!isAvailable() || m_values.value(key) == value)
        return;
    m_values.insert(key, value);
    changed();
}

void PreferencesFile::remove(const QString &key)
{
    if (!isAvailable() || !m_values.contains(key))
        return;
    m_values.remove(key);
    changed();
}

void PreferencesFile::changed()
{
    if (std::exchange(m_isChanged, true))
        return;
    QMetaObject::invokeMethod(&m_context, [this] { save(); }, Qt::QueuedConnection);
}

void PreferencesFile::save()
{
    const bool isChanged = std::exchange(m_isChanged, false);
    if (isChanged || m_hasFailed)
        m_writer.start([this, values = m_values] { m_hasFailed = !writeFile(m_path, QJsonDocument(values).toJson()); });
}
