// Songs as the service lists them, the user's own and those of a room, and how one is added or deleted.
//
// `texts` is what the keys of the texts begin with: "admin.songs."
#pragma once

#include "platform/FilePicker.h"
#include "services/FileUpload.h"
#include "ui/CardContent.h"
#include "ui/Ui.h"

#include <QJsonObject>

struct Song {
    QJsonValue id; // whatever the service gave it
    QString title;
    qint64 seconds = 0;
    qint64 bytes = 0;

    QString key() const;
    CardContent card() const;
    bool operator==(const Song &) const = default;
};

Song readSong(const QJsonObject &json);

FileWish songWish(const QString &title);
Task<QString> askSongTitle(const Ui &ui, QString texts, QString path); // empty when the user cancels
FileUpload songForm(const QString &address, const QString &path, const QString &title);

Task<bool> askToDelete(const Ui &ui, QString texts, Song song);
