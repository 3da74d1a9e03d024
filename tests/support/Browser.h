// A browser that follows the addresses that it is given, and a person who chooses on the page that signs him in.
#pragma once

#include "base/Task.h"
#include "platform/NetworkHttpClient.h"
#include "platform/UrlLauncher.h"

#include <QUrlQuery>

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
            m_flows.run([this, page]() -> Task<> {
                const HttpRequest request{.address = page};
                co_await m_http.send(request);
            });
        }
        return true;
    }

    QList<QUrl> opened;
    QString choice; // what the person taps; empty: he leaves the page open

private:
    NetworkHttpClient m_http;
    Scope m_flows;
};
