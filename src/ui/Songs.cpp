/*
 * Reads songs from the service's JSON, turns them into card content and holds the steps of adding
 * one: the wish for a file, the question for a title and the upload form. Nothing here sends a
 * request. The functions return values or the user's answers, and the caller carries on from
 * there.
 */
#include "Songs.h"

#include "base/Json.h"
#include "base/Numbers.h"
#include "base/Times.h"

#include <QFileInfo>

QString Song::key() const
{
    return encodeJson(id);
}

CardContent Song::card() const
{
    CardContent card{.name = title};
    // Zero is also what readSong() puts in for a number that it can't get, so the fact is left out
    // then.
    if (seconds > 0)
        card.addFact("schedule", formatMinutesSeconds(seconds * 1000));
    if (bytes > 0)
        card.addFact("storage", formatByteSize(bytes));
    return card;
}

Song readSong(const QJsonObject &json)
{
    return {.id = json["id"],
            .title = jsonText(json["title"]),
            .seconds = jsonInteger(json["duration_seconds"]).value_or(0),
            .bytes = jsonInteger(json["file_size"]).value_or(0)};
}

FileWish songWish(const QString &title)
{
    return {.title = title, .endings = {"mp3", "ogg", "wav", "m4a", "aac"}};
}

Task<QString> askSongTitle(const Ui &ui, QString texts, QString path)
{
    // The text offered is the file's name without its last ending: "my.song.mp3" gives "my.song".
    const QVariantMap values{
        {"title", ui.text(texts + "song_title")},       {"text", QFileInfo(path).completeBaseName()},
        {"placeholder", ui.text(texts + "title_hint")}, {"longest", 200},
        {"cancelText", ui.text(texts + "cancel")},      {"confirmText", ui.text(texts + "add")}};
    const auto answer = co_await ui.dialogs.showAppDialog("TextDialog", values);
    // A title of nothing but blanks ends up empty too, so callers can treat it like a cancelled
    // dialog.
    co_return answer ? answer->toString().trimmed() : QString();
}

FileUpload songForm(const QString &address, const QString &path, const QString &title)
{
    return {.address = address,
            .fields = {{"title", title}},
            .name = "file",
            .path = path,
            .limit = std::chrono::seconds(120)};
}

Task<bool> askToDelete(const Ui &ui, QString texts, Song song)
{
    const Question question{.title = texts + "delete_title",
                            .text = texts + "delete_confirm",
                            .cancel = texts + "cancel",
                            .confirm = texts + "delete",
                            .values = {{"title", song.title}},
                            .isDangerous = true};
    const bool isSure = co_await ui.ask(question);
    co_return isSure;
}
