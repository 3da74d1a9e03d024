// What a form shows while its content is being sent: that this is under way, or why the content was refused. The form
// stays open until done().
#pragma once

#include <QQmlEngine>

class Sending : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool isRunning READ isRunning NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)

public:
    bool isRunning() const { return m_isRunning; }
    const QString &errorText() const { return m_errorText; }

    void begin() { show(true, {}); }
    void fail(const QString &reason) { show(false, reason); }
    void succeed(const QVariant &answer = true) // with the dialog's answer
    {
        reset();
        Q_EMIT done(answer);
    }
    void reset() { show(false, {}); }
    Q_INVOKABLE void forgetError() { show(m_isRunning, {}); }

Q_SIGNALS:
    void changed();
    void done(const QVariant &answer);

private:
    void show(bool isRunning, const QString &errorText)
    {
        m_isRunning = isRunning;
        m_errorText = errorText;
        Q_EMIT changed();
    }

    bool m_isRunning = false;
    QString m_errorText;
};
