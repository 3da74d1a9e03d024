// One request over HTTP, answered by status, headers and body. The body comes whole, or piece by piece.
#pragma once

#include "base/Task.h"

#include <QByteArray>
#include <QHash>
#include <QUrl>

#include <functional>
#include <memory>

// The values of headers by their names, in which upper and lower case are the same.
class HttpHeaders
{
public:
    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<std::pair<QByteArray, QByteArray>> headers)
    {
        for (const auto &[name, value] : headers)
            set(name, value);
    }

    QByteArray value(const QByteArray &name) const { return m_values.value(name.toLower()); }
    void set(const QByteArray &name, const QByteArray &value) { m_values.insert(name.toLower(), value); }
    void set(const HttpHeaders &others) { m_values.insert(others.m_values); }
    void remove(const QByteArray &name) { m_values.remove(name.toLower()); }

    auto asKeyValueRange() const { return m_values.asKeyValueRange(); }

private:
    QHash<QByteArray, QByteArray> m_values;
};

struct HttpRequest {
    QByteArray method = "GET";
    QUrl address;
    HttpHeaders headers = {};
    QByteArray body = {};
    qint64 longestReply = 32 * 1024 * 1024; // in bytes; a longer reply is given up

    // For addresses that somebody else may have named: nothing on this computer or in its own network is asked then,
    // also not by way of a redirect, unless it is the service itself. Only such requests follow a redirect to another
    // server: the addresses of all others may hold a session's token.
    bool onlyPublic = false;
    QUrl service = {};

    std::function<void()> onProgress = {}; // called when a part of the body has gone out, or come in
};

struct HttpReply {
    int status = 0;
    HttpHeaders headers = {};
    QByteArray body = {};
};

// A reply whose body is still arriving. Deleting this object gives up the rest.
class HttpStream
{
public:
    HttpStream() = default;
    Q_DISABLE_COPY_MOVE(HttpStream)
    virtual ~HttpStream() = default;

    // What has arrived since the last call; empty at the end. Throws FailureError when the connection breaks.
    virtual Task<QByteArray> next() = 0;

    int status = 0;
    HttpHeaders headers;
};

class HttpClient
{
public:
    HttpClient() = default;
    Q_DISABLE_COPY_MOVE(HttpClient)
    virtual ~HttpClient() = default;

    // Any status counts as a reply; throws FailureError when there was none. It has no time limit: the caller sets one,
    // and ending the flow aborts the request.
    virtual Task<HttpReply> send(HttpRequest request) = 0;

    // Returns as soon as status and headers are there. Redirects aren't followed.
    virtual Task<std::unique_ptr<HttpStream>> open(HttpRequest request) = 0;
};
