// Files that are written and read whole or not at all: when the disk is full or the program ends, the old one stays as it
// was, and when another program locks a part or the stick is pulled out, half a file isn't taken for all of it.
#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QFile>

#include <optional>

constexpr QFile::Permissions forItsUserAlone = QFile::ReadOwner | QFile::WriteOwner;

// False when the file is still the old one. Makes the folder where it is missing. `changedAt` is for who tells by the
// file's time how old it is, and goes by another clock than the computer's.
bool writeWholeFile(const QString &path, const QByteArray &content, QFile::Permissions permissions = {},
                    const QDateTime &changedAt = {});

std::optional<QByteArray> readWholeFile(const QString &path);
