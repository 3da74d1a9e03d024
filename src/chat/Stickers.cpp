#include "Stickers.h"

#include "base/Background.h"
#include "base/Json.h"
#include "chat/ChatLinks.h"
#include "chat/StickerFile.h"
#include "services/RefusalText.h"
#include "ui/MemberSignIn.h"

using namespace std::chrono_literals;

static constexpr Clock::Duration coolDown = 2s; // between two stickers that the user sends

Stickers::Stickers(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, OutgoingChat &outgoing)
    : m_needs(needs), m_session(session), m_conversations(conversations), m_outgoing(outgoing)
{
    connect(&session.localUser(), &LocalUser::changed, this, &Stickers::changed);
}

Stickers::State Stickers::state() const
{
    if (!m_session.localUser().hasRegisteredName())
        return RegisteredOnly;
    if (m_isLoading)
        return Loading;
    return m_hasFailed && m_list.rowCount() == 0 ? Failed : Ready;
}

void Stickers::tell(const QString &key, Notices::Kind kind) const
{
    m_needs.notices.showSnackBar(m_needs.text(key), kind, 2s);
}

Task<ApiReply> Stickers::post(QString call, QString address)
{
    const bool isChange = !address.isEmpty();
    Task<QString> reading =
        isChange ? sessionToAct(m_needs, m_needs.sessionStore) : m_needs.sessionStore.readSessionToken();
    const QString token = co_await std::move(reading);
    if (token.isEmpty())
        co_return withoutSession();
    QJsonObject body{{"session_token", token}};
    if (isChange)
        body.insert("sticker_url", address);
    // Requests that change the list must not be repeated.
    const int tries = isChange ? ServiceApi::once : ServiceApi::defaultTries;
    co_return co_await m_needs.api.postJson(m_needs.api.addresses().fixedApiUrl(call), body, ServiceApi::defaultLimit,
                                            tries);
}

void Stickers::loadMyStickers()
{
    if (m_list.rowCount() == 0)
        refresh();
}

void Stickers::refresh()
{
    if (state() != RegisteredOnly && !m_isLoading)
        m_flows.run(load());
}

Task<> Stickers::load()
{
    m_isLoading = true;
    Q_EMIT changed();
    const bool isRead = co_await fetch();
    m_isLoading = false;
    m_hasFailed = !isRead;
    if (m_hasFailed && m_list.rowCount() > 0)
        tell("chat.stickers.load_failed", Notices::Failure);
    Q_EMIT changed();
}

// Loads the list. Answers whether the service has sent it.
Task<bool> Stickers::fetch()
{
    const ApiReply reply = co_await post("get_my_stickers");
    m_isUpToDate = reply.isSuccess() && isListOrAbsent(reply.json["stickers"]);
    if (!m_isUpToDate)
        co_return false;
    QStringList addresses = reply.json["stickers"].toVariant().toStringList();
    addresses.removeIf([](const QString &address) { return !isPictureAddress(address); });
    m_list.setStringList(addresses);
    m_isLoaded = true;
    co_return true;
}

// Adds the address to the service's list or removes it, as `isWanted` says.
Task<ChangeResult> Stickers::change(QString call, QString address, bool isWanted)
{
    Change change;
    change.send = [&] { return post(call, address); };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const bool isRead = co_await fetch();
        co_return isRead ? std::optional(m_list.stringList().contains(address) == isWanted) : std::nullopt;
    };
    change.looksWhenRefused = !isWanted; // the user may have deleted it on another device
    co_return co_await makeChange(m_needs.clock, std::move(change));
}

void Stickers::tellWhyNot(const ChangeResult &result, const QString &fullKey, const QString &failedKey) const
{
    const bool isFull = result.reply.json["error"] == "limit_reached";
    const QString text = isFull ? m_needs.text(fullKey) : refusalText(m_needs.texts, result, m_needs.text(failedKey));
    m_needs.notices.showSnackBar(text, Notices::Failure);
}

// Inserts the new sticker where the service would list it, until the list is loaded again.
void Stickers::add(const QString &address)
{
    if (!m_isLoaded || m_list.stringList().contains(address))
        return;
    m_list.insertRow(0);
    m_list.setData(m_list.index(0), address);
}

bool Stickers::takeTurn()
{
    if (state() == RegisteredOnly) {
        m_needs.tell("chat.sticker.registered_only");
        return false;
    }
    const Clock::Duration now = m_needs.clock.elapsed();
    if (m_lastSentAt && now - *m_lastSentAt < coolDown) {
        const auto remaining = std::chrono::ceil<std::chrono::seconds>(*m_lastSentAt + coolDown - now);
        m_needs.tell("chat.sticker.cooldown", {{"remaining", QString::number(remaining.count())}}, 1s);
        return false;
    }
    m_lastSentAt = now;
    return true;
}

void Stickers::sendSticker(const QString &address)
{
    if (takeTurn())
        m_flows.run(send(address, m_conversations.open()));
}

Task<> Stickers::send(QString address, PrivateConversation to)
{
    const OutgoingChat::Draft sticker{
        .imageUrl = address, .isSticker = true, .to = to.peerIdentity, .toLabel = to.peerName};
    co_await m_outgoing.sendChatMessage(sticker);
}

void Stickers::paste()
{
    const CopiedPicture picture = CopiedPicture::take();
    if (!picture.isNone() && takeTurn())
        m_flows.run(uploadAndSendPastedSticker(picture));
}

Task<> Stickers::uploadAndSendPastedSticker(CopiedPicture picture)
{
    const PrivateConversation to = m_conversations.open(); // the user may open another conversation during the upload
    ++m_uploads;
    Q_EMIT changed();
    const QString address = co_await upload(picture);
    --m_uploads;
    Q_EMIT changed();
    if (address.isEmpty())
        co_return;
    add(address);
    if (m_outgoing.ensureMaySendTo(to))
        co_await send(address, to);
}

// Returns the new sticker's address. When it is empty, the user has been told why.
Task<QString> Stickers::upload(CopiedPicture picture)
{
    const auto prepare = [picture] { return prepareStickerImage(picture); };
    const StickerFile file = co_await inBackground(*QThreadPool::globalInstance(), prepare);
    const QString token = co_await sessionToAct(m_needs, m_needs.sessionStore);
    const FileUpload form{.address = m_needs.api.addresses().fixedApiUrl("upload_sticker"),
                          .fields = {{"session_token", token}},
                          .name = "sticker",
                          .fileName = file.name,
                          .bytes = file.bytes,
                          .limit = 15s};
    // An older list may lack an earlier sticker, which would be taken for this one and sent.
    const auto before = m_isUpToDate ? std::optional(m_list.stringList()) : std::nullopt;
    QString address;
    Change change;
    change.send = [&] { return m_needs.api.postMultipartFile(form); };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const bool isRead = co_await fetch();
        if (!isRead || !before)
            co_return std::nullopt;
        const QStringList now = m_list.stringList();
        const auto added = std::ranges::find_if(now, [&](const QString &each) { return !before->contains(each); });
        if (added != now.end())
            address = *added;
        co_return !address.isEmpty();
    };
    ChangeResult result = co_await makeChange(m_needs.clock, std::move(change));
    address = result.reply.json["url"].toString(address);
    if (result.isDone() && isPictureAddress(address))
        co_return address;
    if (result.isDone())
        result.kind = ChangeResult::NotDone; // a sticker that nobody can show is none
    tellWhyNot(result, "chat.sticker.limit_reached", "chat.sticker.upload_failed");
    co_return QString();
}

void Stickers::openMenu(const QString &address)
{
    m_flows.run(askWhatToDo(address));
}

Task<> Stickers::askWhatToDo(QString address)
{
    const QVariantMap values{{"own", true}};
    const auto answer = co_await m_needs.dialogs.showAppDialog("StickerSheet", values);
    co_await act(address, answer);
}

void Stickers::openMenuAt(const QString &address, QQuickItem *item, const QPointF &at)
{
    m_flows.run(askWhatToDoAt(address, item, at));
}

Task<> Stickers::askWhatToDoAt(QString address, QPointer<QQuickItem> item, QPointF at)
{
    const QVariantMap send{{"id", "send"}, {"icon", "send"}, {"text", m_needs.text("chat.sticker_menu.send")}};
    const QVariantMap remove{
        {"id", "delete"}, {"icon", "delete"}, {"text", m_needs.text("chat.sticker_menu.delete")}, {"danger", true}};
    const QVariantList entries{send, remove};
    const auto answer = co_await m_needs.dialogs.showMenu(entries, item, at);
    co_await act(address, answer);
}

Task<> Stickers::act(QString address, std::optional<QVariant> answer)
{
    if (answer == "send")
        sendSticker(address);
    else if (answer == "delete")
        co_await deleteSticker(address);
}

Task<> Stickers::deleteSticker(QString address)
{
    const ChangeResult result = co_await change("delete_sticker", address, false);
    if (!result.isDone()) {
        tellWhyNot(result, {}, "chat.sticker_menu.delete_failed");
        co_return;
    }
    // Looked up only now, as the list may have changed during the request.
    const int row = int(m_list.stringList().indexOf(address));
    if (row >= 0)
        m_list.removeRow(row);
}

void Stickers::offerToSave(const QString &address)
{
    // Without a registered name he has no list in which he would find it.
    if (state() == RegisteredOnly)
        m_needs.tell("chat.sticker.registered_only");
    else
        m_flows.run(askToSave(address));
}

Task<> Stickers::askToSave(QString address)
{
    const QVariantMap values{{"own", false}};
    const auto answer = co_await m_needs.dialogs.showAppDialog("StickerSheet", values);
    if (answer == "save")
        co_await saveSticker(address);
}

Task<> Stickers::saveSticker(QString address)
{
    const ChangeResult result = co_await change("save_sticker", address, true);
    if (!result.isDone()) {
        tellWhyNot(result, "msg.sticker.limit_reached", "msg.sticker.save_failed");
        co_return;
    }
    add(address);
    tell("msg.sticker.saved", Notices::Success);
}
