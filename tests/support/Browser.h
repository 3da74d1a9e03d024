// A browser that follows the addresses that it is given, with a person who chooses something on the sign-in page.
#pragma once

#include "base/Task.h"
#include "platform/NetworkHttpClient.h"
#include "platform/UrlLauncher.h"

#include <QUrlQuery>

// The page at the end of all redirects. The program's own requests don't follow them to other servers.
inline Task<HttpReply> pageAt(HttpClient &http, QUrl address)
{
    for (;;) {
        const HttpRequest request{.address = address};
        HttpReply reply = co_await http.send(request);
        if (reply.status / 100 != 3)
            co_return reply;
        address = address.resolved(QUrl::fromEncoded(reply.headers.value("location")));
    }
}

class Browser : public UrlLauncher
{
public:
    bool canOpen(const QUrl &) const override { return true; }
    bool open(const QUrl &address, std::function<void()> = {}) override
    {
        opened << address;
        if (!choice.isEmpty()) {
            QUrl page = address;
            page.setQuery(address.query(QUrl::FullyEncoded) + u'&' + choice);
            m_flows.run([this, page]() -> Task<> { co_await pageAt(m_http, page); });
        }
        return true;
    }

    QList<QUrl> opened;
    QString choice; // what the person chooses on the page, as a query; without it he leaves the page open

private:
    NetworkHttpClient m_http;
    Scope m_flows;
};
