#include "Stickers.h"

#include "base/Background.h"
#include "chat/ChatLinks.h"
#include "chat/StickerFile.h"

using namespace std::chrono_literals;

static constexpr Clock::Duration coolDown = 2s; // between two stickers that the user sends
static const QColor green = 0x4CAF50, red = 0xF44336;

Stickers::Stickers(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, OutgoingChat &outgoing)
    : m_needs(needs), m_session(session), m_conversations(conversations), m_outgoing(outgoing)
{
    connect(&session.localUser(), &LocalUser::changed, this, &Stickers::changed);
}

Stickers::State Stickers::state() const
{
    if (m_session.localUser().localAccountType().isEmpty())
        return RegisteredOnly;
    if (m_isLoading)
        return Loading;
    return m_hasFailed && m_list.rowCount() == 0 ? Failed : Ready;
}

void Stickers::tell(const QString &key, QColor color, Clock::Duration duration) const
{
    m_needs.notices.showSnackBar(m_needs.text(key), color, duration);
}

Task<ApiReply> Stickers::post(QString call, QString address)
{
    const QString token = co_await m_needs.session.readSessionToken();
    QJsonObject body{{"session_token", token}};
    if (!address.isEmpty())
        body.insert("sticker_url", address);
    // Requests that change the list must not be repeated.
    const int tries = address.isEmpty() ? ServiceApi::defaultTries : 1;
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
    const ApiReply reply = co_await post("get_my_stickers");
    m_isLoading = false;
    m_hasFailed = !reply.isSuccess() || !reply.json["stickers"].isArray();
    if (m_hasFailed) {
        if (m_list.rowCount() > 0)
            tell("chat.stickers.load_failed", red);
    } else {
        QStringList addresses = reply.json["stickers"].toVariant().toStringList();
        addresses.removeIf([](const QString &address) { return !isPictureAddress(address); });
        m_list.setStringList(addresses);
        m_isLoaded = true;
    }
    Q_EMIT changed();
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

void Stickers::sendStickerFromTab(const QString &address)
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
    if (!CopiedPicture::isAtHand() || !takeTurn())
        return;
    if (const CopiedPicture picture = CopiedPicture::take(); !picture.isNone())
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
    const QString token = co_await m_needs.session.readSessionToken();
    const FileUpload form{.address = m_needs.api.addresses().fixedApiUrl("upload_sticker"),
                          .fields = {{"session_token", token}},
                          .name = "sticker",
                          .fileName = file.name,
                          .bytes = file.bytes,
                          .limit = 15s};
    const ApiReply reply = co_await m_needs.api.postMultipartFile(form);
    const QString address = reply.json["url"].toString();
    if (reply.isSuccess() && isPictureAddress(address))
        co_return address;
    const bool isFull = reply.json["error"] == "limit_reached";
    tell(isFull ? "chat.sticker.limit_reached" : "chat.sticker.upload_failed", red, 4s);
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
        sendStickerFromTab(address);
    else if (answer == "delete")
        co_await deleteSticker(address);
}

Task<> Stickers::deleteSticker(QString address)
{
    const ApiReply reply = co_await post("delete_sticker", address);
    if (!reply.isSuccess()) {
        tell("chat.sticker_menu.delete_failed", red);
        co_return;
    }
    // Looked up only now, as the list may have changed during the request.
    const int row = int(m_list.stringList().indexOf(address));
    if (row >= 0)
        m_list.removeRow(row);
}

void Stickers::offerToSave(const QString &address)
{
    if (state() == RegisteredOnly)
        // Without a registered name he has no list in which he would find it.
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
    const ApiReply reply = co_await post("save_sticker", address);
    if (reply.isSuccess()) {
        add(address);
        tell("msg.sticker.saved", green);
    } else {
        const bool isFull = reply.json["error"] == "limit_reached";
        tell(isFull ? "msg.sticker.limit_reached" : "msg.sticker.save_failed", red);
    }
}
