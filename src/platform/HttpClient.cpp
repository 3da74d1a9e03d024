/*
 * Supplies a body for the pure virtual open(), built on send(): the whole reply is awaited, then
 * handed out as a stream of one piece.
 */
#include "HttpClient.h"

namespace {

class WholeReply : public HttpStream
{
public:
    explicit WholeReply(HttpReply reply) : m_body(std::move(reply.body))
    {
        status = reply.status;
        headers = std::move(reply.headers);
    }

    // The exchange leaves an empty body behind, so the next call reports the end.
    Task<QByteArray> next() override { co_return std::exchange(m_body, {}); }

private:
    QByteArray m_body;
};

} // namespace

Task<std::unique_ptr<HttpStream>> HttpClient::open(HttpRequest request)
{
    HttpReply reply = co_await send(std::move(request));
    co_return std::make_unique<WholeReply>(std::move(reply));
}
