// Whose program is at the other end of a connection within this computer.
#pragma once

#include <QTcpSocket>

// False when it belongs to another user of the computer. Where the system doesn't tell, it counts as this user's.
bool isFromThisUser(const QTcpSocket &connection);
