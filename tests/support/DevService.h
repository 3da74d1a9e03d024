// The stand-in service, running for one test.
#pragma once

#include "base/Json.h"
#include "platform/NetworkHttpClient.h"
#include "support/Places.h"
#include "support/Wait.h"

#include <QDir>
#include <QLockFile>
#include <QProcess>
#include <QThread>

class DevService
{
public:
    static constexpr char appKey[] = "development-key-of-32-characters"; // it takes any of this length

    // For who needs the kind service, which answers in full and at once.
    static inline const QStringList kind{"--kind"};

    explicit DevService(const QStringList &options = {})
    {
        m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        // With --with-parent the service ends when its input closes, so also when the test crashes.
        m_process.start("node", QStringList{places::source() + "/devservice/main.mjs", "--with-parent"} + options);
        if (m_process.waitForReadyRead())
            m_origin = decodeJson(m_process.readLine()).toObject().value("origin").toString();
        if (m_origin.isEmpty())
            throw std::runtime_error("the stand-in service doesn't start");
    }
    explicit DevService(const QString &running) : m_origin(running) {} // uses one that runs already
    ~DevService()
    {
        m_process.closeWriteChannel();
        m_process.waitForFinished();
    }

    // Whether a real LiveKit server stands behind it, in place of its own media server.
    static bool isOnLiveKit() { return qEnvironmentVariableIsSet("TAVU_MEDIA_SERVER"); }

    void crash() { m_process.kill(); } // its clients only see that their connections break

    const QString &origin() const { return m_origin; }

    // Tells the service how to behave: control("POST", "faults", {{"endpoint", "login"}, {"status", 500}}).
    // devservice/README.md lists all that it can be told.
    QJsonObject control(const QByteArray &method, const QString &name, const QJsonObject &body = {})
    {
        const HttpReply reply = wait(m_http.send({
            .method = method,
            .address = QUrl(m_origin + "/_control/" + name),
            .headers = {{"Content-Type", "application/json"}},
            .body = method == "GET" ? QByteArray() : encodeJson(body),
        }));
        if (reply.status != 200)
            throw std::runtime_error(reply.body.toStdString());
        return decodeJson(reply.body).toObject();
    }

    // Changes a room, or adds one: changeRoom(77, {{"staff", QJsonObject{{"layla", roles::root}}}}).
    void changeRoom(qint64 number, QJsonObject changes)
    {
        changes.insert("room_number", number);
        control("POST", "rooms", {{"rooms", QJsonArray{changes}}});
    }

    // What is wrong with the requests that it has got.
    QJsonArray problems() { return control("GET", "problems").value("problems").toArray(); }

private:
    QProcess m_process;
    QString m_origin;
    NetworkHttpClient m_http;
};

// After a sign-in, the browser comes back to fixed ports. Only one test on the whole computer may wait there.
class SignInPorts
{
public:
    SignInPorts()
    {
        while (!m_lock.tryLock(0)) // lock() looks again only after up to five seconds
            QThread::msleep(20);
    }

private:
    QLockFile m_lock{QDir::tempPath() + "/tavu-sign-in-ports.lock"};
};
