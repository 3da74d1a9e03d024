/*
 * Finds the room that a link names, whether the link comes from the command line or, while the
 * program runs, through the messenger. Both ways meet in handleLink(), which announces a room
 * number or passes on a sign-in callback. start() takes the first link among the arguments, and
 * does so once at most.
 */
#include "DeepLinkService.h"

#include "base/Numbers.h"

#include <QRegularExpression>

static const std::string channel = "tavuapp/deeplink";

// A QUrl would take the number in "tavu://42" for a network address.
struct OwnLink {
    QString host;
    QString path;

    // "room/42", "42" and "join/42" all name the room 42. Agreed: so does "join/4/2", as slashes between digits don't
    // count.
    std::optional<qint64> roomNumber() const
    {
        const QStringList segments = path.split(u'/', Qt::SkipEmptyParts);
        // For "room/42" the number is in the path, for "42" in the host. Only the first segment
        // counts after "room": "room/4/2" is room 4, while "join/4/2" falls through to the next
        // line and gives 42.
        const auto number = readWholeNumber(host == "room" && !segments.isEmpty() ? segments.first() : host);
        return number ? number : readWholeNumber(segments.join(QString()));
    }
};

static std::optional<OwnLink> ownLink(const QString &link)
{
    static const QRegularExpression form("^\\s*tavu://([^/?#]*)([^?#]*)", QRegularExpression::CaseInsensitiveOption);
    const auto match = form.match(link);
    if (!match.hasMatch())
        return std::nullopt;
    return OwnLink{match.captured(1).toLower(), match.captured(2)};
}

DeepLinkService::DeepLinkService(Messenger &messenger, QStringList arguments, const QString &serviceOrigin,
                                 QObject *parent)
    : QObject(parent), m_arguments(std::move(arguments)), m_domain(QUrl(serviceOrigin).host())
{
    messenger.setHandler(channel, [this](const codec::MethodCall &call) {
        const std::string *link = call.arguments.as<std::string>();
        if (call.method == "onDeepLink" && link)
            handleLink(QString::fromStdString(*link));
        // A call with another method or without a text is ignored, but gets the same reply.
        return codec::Reply::success();
    });
}

void DeepLinkService::start()
{
    if (std::exchange(m_isStarted, true) || m_pendingRoomNumber) // that link is from a later start
        return;
    const auto isLink = [this](const QString &text) { return ownLink(text) || roomNumberIn(QUrl(text)); };
    const auto link = std::find_if(m_arguments.begin(), m_arguments.end(), isLink);
    if (link != m_arguments.end())
        handleLink(*link);
}

void DeepLinkService::handleLink(const QString &link)
{
    const auto own = ownLink(link);
    if (own && own->host == "apple-callback") {
        // The whole link goes on, with its query, and is never searched for a room.
        Q_EMIT appleCallbackArrived(QUrl(link));
        return;
    }
    const auto roomNumber = own ? own->roomNumber() : roomNumberIn(QUrl(link));
    if (!roomNumber || *roomNumber <= 0)
        return;
    // Stored before the signal, so that a receiver finds the new number. It also keeps a later
    // start() from going back to the arguments.
    m_pendingRoomNumber = roomNumber;
    Q_EMIT roomNumberArrived(*roomNumber);
}

std::optional<qint64> DeepLinkService::roomNumberIn(const QUrl &page) const
{
    // The dot admits subdomains, but not a different domain that merely ends in the same letters.
    const bool isOurs = page.host() == m_domain || page.host().endsWith(u'.' + m_domain);
    if (!isOurs || (page.scheme() != "https" && page.scheme() != "http"))
        return std::nullopt;
    const QStringList segments = page.path().split(u'/', Qt::SkipEmptyParts);
    // The first segment that is a number wins: "/rooms/42/7" gives 42.
    for (const QString &segment : segments) {
        if (const auto number = readWholeNumber(segment))
            return number;
    }
    return std::nullopt;
}
