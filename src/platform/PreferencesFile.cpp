#include "PreferencesFile.h"

#include "base/WholeFile.h"

#include <QFileInfo>
#include <QJsonDocument>
#include <QStandardPaths>
#include <QThread>

// Only this user may read the file: it tells who he is and which rooms he was in.
static bool writeFile(const QString &path, const QByteArray &text)
{
    for (int attempt = 1; !writeWholeFile(path, text, forItsUserAlone); ++attempt) {
        if (attempt == 5)
            return false;
        QThread::msleep(30); // another program, such as a virus scanner, may hold the old file for a moment
    }
    return true;
}

namespace {

struct Content {
    enum State {
        Good,
        Missing,
        Damaged,
        Busy
    }; // busy: another program, such as a virus scanner, holds it for a moment

    State state = Good;
    QJsonObject values = {};
};

Content read(const QString &path)
{
    if (!QFile::exists(path))
        return {Content::Missing};
    const auto text = readWholeFile(path);
    if (!text)
        return {Content::Busy};
    const QJsonDocument document = QJsonDocument::fromJson(*text);
    return document.isObject() ? Content{Content::Good, document.object()} : Content{Content::Damaged};
}

} // namespace

QString PreferencesFile::defaultPath()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/tavu/settings.json";
}

PreferencesFile::PreferencesFile(QString path) : m_path(std::move(path))
{
    m_writer.setMaxThreadCount(1);
    // The start needs the language and other settings at once. So it waits a moment when another program holds the
    // file.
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
    Content content = read(m_path);
    if (content.state == Content::Busy)
        return false;
    const bool isDamaged = content.state == Content::Damaged;
    if (content.state != Content::Good) {
        // The file is also missing when an earlier start has set it aside and the disk was too full for a new one.
        content = read(copy());
        if (content.state == Content::Busy)
            return false; // else it would be replaced by what is known without it: nothing
        if (content.state == Content::Good)
            changed();
    }
    if (isDamaged) {
        qWarning("Preferences: the file is damaged; it is kept beside the new one");
        QFile::remove(m_path + ".damaged");
        QFile::rename(m_path, m_path + ".damaged");
    }
    m_values = content.values;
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

Eventual<bool> PreferencesFile::stored()
{
    const Eventual<bool> result;
    save();
    m_writer.start([this, result] { // after what is being written now
        QMetaObject::invokeMethod(
            &m_context, [this, result] { result.set(m_isRead && !m_isAlone && !m_hasFailed); }, Qt::QueuedConnection);
    });
    return result;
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
    if (!m_isAlone && (isChanged || m_hasFailed))
        m_writer.start([this, values = m_values] { store(QJsonDocument(values).toJson()); });
}

void PreferencesFile::store(const QByteArray &text)
{
    const bool hadFailed = m_hasFailed.exchange(!writeFile(m_path, text));
    if (!m_hasFailed) {
        writeFile(copy(), text);
    } else if (!hadFailed) {
        qWarning("Preferences: not written");
        const auto tell = [this] {
            if (onSavingFailed)
                onSavingFailed();
        };
        QMetaObject::invokeMethod(&m_context, tell, Qt::QueuedConnection);
    }
}
