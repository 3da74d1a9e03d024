/*
 * Sends the requests that list, keep, erase and upload stickers, each with the session token given
 * at construction. Those that change something give makeChange() two functions: `send` makes the
 * request, and `holds` reads the list again to tell whether the change has taken effect. `holds`
 * answers nothing when the list can't be read, which differs from a plain no.
 */
#include "StickerCalls.h"

#include "base/Background.h"
#include "base/Json.h"
#include "chat/ChatLinks.h"
#include "chat/StickerFile.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

Task<ApiReply> StickerCalls::post(QString call, QString address, int tries) const
{
    if (m_token.isEmpty())
        co_return withoutSession();
    QJsonObject body{{"session_token", m_token}};
    if (!address.isEmpty())
        body.insert("sticker_url", address);
    co_return co_await m_api.postJson(m_api.addresses().fixedApiUrl(call), body, ServiceApi::defaultLimit, tries);
}

Task<std::optional<QStringList>> StickerCalls::list() const
{
    const ApiReply reply = co_await post("get_my_stickers", QString(), ServiceApi::defaultTries);
    // An absent list counts as an empty one, while a value of another type counts as a failure, so
    // that a strange reply isn't taken for "no stickers".
    if (!reply.isSuccess() || !isListOrAbsent(reply.json["stickers"]))
        co_return std::nullopt;
    QStringList addresses = reply.json["stickers"].toVariant().toStringList();
    addresses.removeIf([](const QString &address) { return !isPictureAddress(address); });
    co_return addresses;
}

Task<ChangeResult> StickerCalls::keep(QString address) const
{
    return change("save_sticker", address, true);
}

Task<ChangeResult> StickerCalls::erase(QString address) const
{
    return change("delete_sticker", address, false);
}

// Adds the address to the service's list or removes it, as `isWanted` says.
Task<ChangeResult> StickerCalls::change(QString call, QString address, bool isWanted) const
{
    Change change;
    // The lambdas may refer to the parameters, as these live in this coroutine until makeChange()
    // has ended. A single try is asked for, because a request whose answer was lost may already
    // have done its work.
    change.send = [&] { return post(call, address, ServiceApi::once); };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const auto now = co_await list();
        // After an erase, a list without the address gives false == false, so the change holds.
        // After a keep, the same list gives false == true, so it doesn't.
        co_return now ? std::optional(now->contains(address) == isWanted) : std::nullopt;
    };
    change.looksWhenRefused = !isWanted; // the user may have deleted it on another device
    co_return co_await makeChange(m_clock, std::move(change));
}

Task<StickerCalls::Upload> StickerCalls::upload(CopiedPicture picture, std::optional<QStringList> before) const
{
    const auto prepare = [picture] { return prepareStickerImage(picture); };
    const StickerFile file = co_await inBackground(*QThreadPool::globalInstance(), prepare);
    // An empty file means that the picture couldn't be read, so nothing is sent.
    if (file.bytes.isEmpty())
        co_return Upload{.result = {.kind = ChangeResult::NotDone}};
    const FileUpload form{.address = m_api.addresses().fixedApiUrl("upload_sticker"),
                          .fields = {{"session_token", m_token}},
                          .name = "sticker",
                          .fileName = file.name,
                          .bytes = file.bytes,
                          .limit = 15s};
    Upload upload;
    Change change;
    change.send = [&] { return m_api.postMultipartFile(form); };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const auto now = co_await list();
        if (!now || !before)
            co_return std::nullopt;
        // With a and b before, and c, a and b now, c is the new one. Without the earlier list any
        // sticker could be it, hence no answer above.
        const auto added = std::ranges::find_if(*now, [&](const QString &each) { return !before->contains(each); });
        if (added != now->end())
            upload.address = *added;
        co_return !upload.address.isEmpty();
    };
    upload.result = co_await makeChange(m_clock, std::move(change));
    // The address in the reply comes first. The one that `holds` may have found is used when the
    // reply has none, as after a lost answer.
    upload.address = upload.result.reply.json["url"].toString(upload.address);
    if (upload.result.isDone() && !isPictureAddress(upload.address))
        upload.result.kind = ChangeResult::NotDone; // a sticker that nobody can show is none
    co_return upload;
}
