// Requests over the network, with certificates checked and connections kept open between requests.
#pragma once

#include "platform/HttpClient.h"

#include <QNetworkAccessManager>

class NetworkHttpClient : public HttpClient
{
public:
    Task<HttpReply> send(HttpRequest request) override;
    Task<std::unique_ptr<HttpStream>> open(HttpRequest request) override;

private:
    Task<HttpReply> exchange(HttpRequest request);

    QNetworkAccessManager m_network;
};
