#include "Addresses.h"

#include <QRegularExpression>

QString withWebScheme(const QString &text)
{
    for (const QString scheme : {"http://", "https://"}) {
        if (text.startsWith(scheme, Qt::CaseInsensitive))
            return scheme + text.mid(scheme.size());
    }
    return "https://" + text;
}

QString withQuery(const QString &address, const AddressPairs &pairs)
{
    const auto encoded = [](const QString &text) {
        return QString::fromLatin1(QUrl::toPercentEncoding(text, "!*'()"));
    };
    QString result = address;
    for (const auto &[name, value] : pairs)
        result += (result.contains(u'?') ? u'&' : u'?') + encoded(name) + u'=' + encoded(value);
    return result;
}

QString withoutQueries(const QString &text)
{
    // In a message for people an address may be written with spaces in its query. The query then goes on as long as
    // parts with "&" or "=" follow.
    static const QRegularExpression query("([a-z][a-z0-9+.-]*://[^\\s?#]*)[?#][^\\s\"'<>]*"
                                          "(?: [^\\s\"'<>]*[&=][^\\s\"'<>]*)*",
                                          QRegularExpression::CaseInsensitiveOption);
    return QString(text).replace(query, "\\1");
}

bool isSecureAddress(const QUrl &address)
{
    static const QStringList here = {"localhost", "127.0.0.1", "::1"};
    return (address.scheme() == "https" && !address.host().isEmpty()) ||
           (address.scheme() == "http" && here.contains(address.host()));
}
