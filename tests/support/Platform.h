// The platform's components as tests want them: scripted, in memory, and able to fail.
#pragma once

#include "base/Failure.h"
#include "base/Json.h"
#include "platform/HttpClient.h"
#include "platform/Preferences.h"
#include "platform/SecureStorage.h"
#include "platform/UrlLauncher.h"

#include <map>

// A reply that the test sends piece by piece.
class ScriptedStream
{
public:
    void write(const QByteArray &piece) { give({piece, false}); }
    void end() { give({}); }
    void breakOff() { give({{}, true}); }

    class Reader : public HttpStream
    {
    public:
        explicit Reader(const std::shared_ptr<ScriptedStream> &stream) : m_stream(stream) { status = 200; }
        ~Reader() override { m_stream->isWanted = false; }
        Task<QByteArray> next() override
        {
            while (m_stream->m_pieces.isEmpty()) {
                m_stream->m_news = {};
                co_await m_stream->m_news;
            }
            const Piece piece = m_stream->m_pieces.takeFirst();
            if (piece.isBroken)
                throw FailureError({.kind = Failure::Offline, .message = "scripted"});
            co_return piece.bytes;
        }

    private:
        const std::shared_ptr<ScriptedStream> m_stream;
    };

    bool isWanted = true;

private:
    struct Piece {
        QByteArray bytes = {};
        bool isBroken = false;
    };
    void give(const Piece &piece)
    {
        m_pieces << piece;
        const Eventual<> news = m_news; // the reader goes on within set(), and puts another one into m_news
        news.set();
    }

    QList<Piece> m_pieces;
    Eventual<> m_news;
};

// For clients that have each reply as a whole: a stream gets it in one piece.
class WholeReplies : public HttpClient
{
public:
    Task<std::unique_ptr<HttpStream>> open(HttpRequest request) override
    {
        HttpReply reply = co_await send(std::move(request));
        co_return std::make_unique<Stream>(std::move(reply));
    }

private:
    class Stream : public HttpStream
    {
    public:
        explicit Stream(HttpReply reply) : m_body(std::move(reply.body))
        {
            status = reply.status;
            headers = std::move(reply.headers);
        }
        Task<QByteArray> next() override { co_return std::exchange(m_body, {}); }

    private:
        QByteArray m_body;
    };
};

// Answers each request with what `answer` returns. Without `answer`, no reply ever comes.
class ScriptedHttp : public WholeReplies
{
public:
    Task<std::unique_ptr<HttpStream>> open(HttpRequest request) override
    {
        if (!streams)
            co_return co_await WholeReplies::open(std::move(request));
        requests << request;
        const auto stream = std::make_shared<ScriptedStream>();
        *streams << stream;
        co_return std::make_unique<ScriptedStream::Reader>(stream);
    }
    Task<HttpReply> send(HttpRequest request) override
    {
        requests << request;
        if (!answer)
            co_await Eventual<>();
        if (travel)
            co_await travel(There);
        const HttpReply reply = answer(request);
        if (travel)
            co_await travel(Back);
        if (const auto later = arrival)
            co_await *later;
        co_return reply;
    }

    // The JSON body of the latest request.
    QJsonObject body() const { return decodeJson(requests.last().body).toObject(); }

    static HttpReply json(const QJsonObject &reply, int status = 200)
    {
        return {.status = status, .headers = {{"Content-Type", "application/json"}}, .body = encodeJson(reply)};
    }
    static HttpReply fail(Failure::Kind kind) { throw FailureError({.kind = kind, .message = "scripted"}); }

    std::function<HttpReply(const HttpRequest &)> answer;
    enum Way { There, Back };
    std::function<Task<>(Way)> travel; // makes requests and replies take their time
    std::optional<Eventual<>> arrival; // holds replies back: those to requests from now on arrive when it is set
    std::optional<QList<std::shared_ptr<ScriptedStream>>> streams; // give this a list, and open() adds a stream to it
    QList<HttpRequest> requests;
};

class MemoryPreferences : public Preferences
{
public:
    bool isAvailable() override { return available; }
    using Preferences::write;
    void write(const QString &key, const QJsonValue &value) override
    {
        if (available)
            values.insert(key, value);
    }
    void remove(const QString &key) override
    {
        if (available)
            values.remove(key);
    }

    Eventual<bool> stored() override
    {
        const Eventual<bool> result;
        result.set(available && !isFull);
        return result;
    }
    QJsonValue value(const QString &key) override
    {
        return available ? values.value(key) : QJsonValue(QJsonValue::Undefined);
    }

    QJsonObject values;
    bool available = true;
    bool isFull = false; // the disk is full, so nothing is stored
};

class MemoryStorage : public SecureStorage
{
public:
    Task<std::optional<QString>> read(QString key) override
    {
        ++reads;
        co_await opened();
        failWhen(refused, Failure::NotPermitted);
        failWhen(failing);
        const auto found = values.find(key);
        if (found == values.end())
            co_return std::nullopt;
        co_return found->second;
    }
    Task<> write(QString key, QString value) override
    {
        co_await opened();
        failWhen(refused, Failure::NotPermitted);
        failWhen(failing);
        values[key] = value;
    }
    Task<> remove(QString key) override
    {
        co_await opened();
        failWhen(undeletable.contains(key), Failure::NotPermitted);
        values.erase(key);
    }

    std::map<QString, QString> values;
    bool failing = false;
    bool refused = false; // the user doesn't unlock it
    QStringList undeletable;
    std::optional<Eventual<>> unlocked; // keeps it locked until the user has given his password
    int reads = 0;

private:
    Task<> opened()
    {
        if (const auto later = unlocked)
            co_await *later;
    }
    static void failWhen(bool fails, Failure::Kind kind = Failure::Other)
    {
        if (fails)
            throw FailureError({.kind = kind, .message = "key ring: scripted"});
    }
};

class ScriptedLauncher : public UrlLauncher
{
public:
    bool canOpen(const QUrl &) const override { return working; }
    bool open(const QUrl &address, std::function<void()> whenFailed = {}) override
    {
        failed = whenFailed;
        if (working)
            opened << address;
        return working;
    }

    QList<QUrl> opened;
    std::function<void()> failed; // call it to tell that the latest address was not opened after all
    bool working = true;
};
