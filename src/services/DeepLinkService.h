// Addresses that open the program on a room: "tavu://room/42", or a link to a room on the service's site.
//
// One comes with the start, others while the program runs, from each further start. The room stays pending until the
// home screen has taken it.
#pragma once

#include "engine/Messenger.h"

#include <QObject>
#include <QStringList>
#include <QUrl>

#include <optional>

class DeepLinkService : public QObject
{
    Q_OBJECT

public:
    // The arguments are those of the program's start.
    DeepLinkService(Messenger &messenger, QStringList arguments, const QString &serviceOrigin,
                    QObject *parent = nullptr);

    // Takes the link that the program was started with. A second call does nothing.
    void start();

    void handleLink(const QString &link);

    std::optional<qint64> pendingRoomNumber() const { return m_pendingRoomNumber; }
    void clearPendingRoom() { m_pendingRoomNumber.reset(); }

Q_SIGNALS:
    void roomNumberArrived(qint64 roomNumber);
    // Agreed, although this program doesn't need it: its own sign-in comes back through account/LoopbackServer.h. The
    // address holds secrets: never log or store it.
    void appleCallbackArrived(const QUrl &address);

private:
    std::optional<qint64> roomNumberIn(const QUrl &page) const;

    const QStringList m_arguments;
    const QString m_domain;
    bool m_isStarted = false;
    std::optional<qint64> m_pendingRoomNumber;
};
