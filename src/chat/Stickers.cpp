/*
 * Keeps the user's sticker list, sends stickers to the open conversation, and uploads, saves and
 * deletes them. What the user orders runs as a coroutine in m_flows. Changes at the service go
 * through m_needs.changes, with one function that makes the request and one that tells the user
 * the outcome. After a success the local list is adjusted without loading it again. m_isUpToDate
 * notes whether that list can still serve as the earlier state when an upload has to find its new
 * sticker.
 */
#include "Stickers.h"

#include "services/RefusalText.h"
#include "ui/MemberSignIn.h"

#include <QPointer>

using namespace std::chrono_literals;

static constexpr Clock::Duration coolDown = 2s; // between two stickers that the user sends

Stickers::Stickers(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, OutgoingChat &outgoing)
    : m_needs(needs), m_session(session), m_conversations(conversations), m_outgoing(outgoing)
{
    // state() depends on whether the name is registered, so a change of the local user may change
    // it too.
    connect(&session.localUser(), &LocalUser::changed, this, &Stickers::changed);
}

Stickers::State Stickers::state() const
{
    if (!m_session.localUser().hasRegisteredName())
        return RegisteredOnly;
    if (m_isLoading)
        return Loading;
    // A failed refresh of a list with five stickers still gives Ready, since they can be used.
    // load() then tells of the failure in a notice instead.
    return m_hasFailed && m_list.rowCount() == 0 ? Failed : Ready;
}

Task<StickerCalls> Stickers::calls() const
{
    // Read anew each time, because a StickerCalls keeps its own copy of the token and wouldn't
    // notice a later one.
    const QString token = co_await m_needs.sessionStore.readSessionToken();
    co_return StickerCalls(m_needs.clock, m_needs.api, token);
}

Task<StickerCalls> Stickers::callsToChange() const
{
    const QString token = co_await sessionToAct(m_needs, m_needs.sessionStore);
    co_return StickerCalls(m_needs.clock, m_needs.api, token);
}

void Stickers::loadMyStickers()
{
    // A list that is empty after a failure, or because the user has no stickers, is asked for
    // again.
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
        m_needs.notices.showSnackBar(m_needs.text("chat.stickers.load_failed"), Notices::Failure, 2s);
    // Emitted after both fields are set, as state() is worked out from them.
    Q_EMIT changed();
}

// Loads the list. Answers whether the service has sent it.
Task<bool> Stickers::fetch()
{
    const StickerCalls calls = co_await this->calls();
    const auto addresses = co_await calls.list();
    // After a failure the former list stays visible, but it no longer counts as up to date.
    m_isUpToDate = addresses.has_value();
    if (!m_isUpToDate)
        co_return false;
    m_list.setStringList(*addresses);
    m_isLoaded = true;
    co_return true;
}

static void tellWhyNot(const Ui &ui, const ChangeResult &result, const QString &fullKey, const QString &failedKey)
{
    const bool isFull = result.reply.json["error"] == "limit_reached";
    const QString text = isFull ? ui.text(fullKey) : refusalText(ui.texts, result, ui.text(failedKey));
    ui.notices.showSnackBar(text, Notices::Failure);
}

static void tellDone(const Ui &ui, const QString &key)
{
    ui.notices.showSnackBar(ui.text(key), Notices::Success, 2s);
}

// Inserts the new sticker where the service would list it, until the list is loaded again.
void Stickers::add(const QString &address)
{
    // Nothing is added before the first load. Otherwise the list would hold this one sticker, and
    // loadMyStickers() would no longer fetch the others.
    if (!m_isLoaded || m_list.stringList().contains(address))
        return;
    m_list.insertRow(0);
    m_list.setData(m_list.index(0), address);
}

// Checks whether a sticker may go out and, if so, starts the waiting time at once. So callers ask
// for this last, when nothing else speaks against sending. A turn isn't given back if the upload
// or the sending fails later.
bool Stickers::takeTurn()
{
    if (state() == RegisteredOnly) {
        m_needs.tell("chat.sticker.registered_only");
        return false;
    }
    const Clock::Duration now = m_needs.clock.elapsed();
    if (m_lastSentAt && now - *m_lastSentAt < coolDown) {
        // Rounded up, so that the user never reads 0: when 0.7 seconds have passed, 1.3 remain and
        // he is told 2.
        const auto remaining = std::chrono::ceil<std::chrono::seconds>(*m_lastSentAt + coolDown - now);
        m_needs.tell("chat.sticker.cooldown", {{"remaining", QString::number(remaining.count())}}, 1s);
        return false;
    }
    m_lastSentAt = now;
    return true;
}

void Stickers::sendSticker(const QString &address)
{
    // The conversation is fixed now and handed over as a copy, so the sticker goes where the user
    // was when he chose it.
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
    // The picture is checked first, so a paste without one doesn't use up the turn.
    if (!picture.isNone() && takeTurn())
        m_flows.run(uploadAndSendPastedSticker(picture));
}

Task<> Stickers::uploadAndSendPastedSticker(CopiedPicture picture)
{
    const PrivateConversation to = m_conversations.open(); // the user may open another conversation during the upload
    // A number rather than a flag, because the next paste is allowed after two seconds and the
    // former upload may still be running.
    ++m_uploads;
    Q_EMIT changed();
    const StickerCalls calls = co_await callsToChange();
    // An older list may lack an earlier sticker, which would be taken for this one and sent.
    const auto before = m_isUpToDate ? std::optional(m_list.stringList()) : std::nullopt;
    // Both functions hold copies and don't use `this`, as the request may outlast this object. The
    // one pointer back is a QPointer, which becomes null when the object is gone.
    const auto send = [calls, picture, before] { return calls.upload(picture, before); };
    // Who has left the room meanwhile finds it in his list, as it can't be sent any more.
    const auto tell = [ui = Ui(m_needs), list = QPointer(this)](const StickerCalls::Upload &upload) {
        // A failure is told in either case. A success needs no notice while this object exists,
        // since the sticker is then sent below.
        if (!upload.result.isDone())
            tellWhyNot(ui, upload.result, "chat.sticker.limit_reached", "chat.sticker.upload_failed");
        else if (!list)
            tellDone(ui, "msg.sticker.saved");
    };
    const StickerCalls::Upload upload = co_await m_needs.changes.run<StickerCalls::Upload>("stickers", send, tell);
    --m_uploads;
    // An unknown outcome may have changed the service's list, so the next upload must not compare
    // with ours. `&=` can only clear the flag; fetch() alone sets it again.
    m_isUpToDate &= upload.result.kind != ChangeResult::Unknown;
    Q_EMIT changed();
    if (!upload.result.isDone())
        co_return;
    add(upload.address);
    // Asked only after the upload, during which the permission may have been lost. The sticker is
    // in the list by then, whatever the answer.
    if (m_outgoing.ensureMaySendTo(to))
        co_await this->send(upload.address, to);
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
    // The ids must match the answers that act() compares with.
    const QVariantMap send{{"id", "send"}, {"icon", "send"}, {"text", m_needs.text("chat.sticker_menu.send")}};
    const QVariantMap remove{
        {"id", "delete"}, {"icon", "delete"}, {"text", m_needs.text("chat.sticker_menu.delete")}, {"danger", true}};
    const QVariantList entries{send, remove};
    const auto answer = co_await m_needs.dialogs.showMenu(entries, item, at);
    co_await act(address, answer);
}

Task<> Stickers::act(QString address, std::optional<QVariant> answer)
{
    // A menu closed without a choice gives no value, which equals neither word, so nothing
    // happens. Sending from here goes through takeTurn() as well, and to the conversation that is
    // open when the answer comes.
    if (answer == "send")
        sendSticker(address);
    else if (answer == "delete")
        co_await deleteSticker(address);
}

Task<> Stickers::deleteSticker(QString address)
{
    const StickerCalls calls = co_await callsToChange();
    const auto send = [calls, address] { return calls.erase(address); };
    const auto tell = [ui = Ui(m_needs)](const ChangeResult &result) {
        if (result.isDone())
            tellDone(ui, "chat.sticker_menu.deleted");
        else
            tellWhyNot(ui, result, {}, "chat.sticker_menu.delete_failed");
    };
    const ChangeResult result = co_await m_needs.changes.run<ChangeResult>("stickers", send, tell);
    m_isUpToDate &= result.kind != ChangeResult::Unknown;
    // Looked up only now, as the list may have changed during the request.
    const int row = int(m_list.stringList().indexOf(address));
    // The row is -1 when a refresh has already taken the sticker out. A failed request leaves the
    // list untouched.
    if (result.isDone() && row >= 0)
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
    // Here `own` is false, as the sticker isn't offered from the user's own list, and the answer
    // that counts is "save".
    const QVariantMap values{{"own", false}};
    const auto answer = co_await m_needs.dialogs.showAppDialog("StickerSheet", values);
    if (answer == "save")
        co_await saveSticker(address);
}

Task<> Stickers::saveSticker(QString address)
{
    const StickerCalls calls = co_await callsToChange();
    const auto send = [calls, address] { return calls.keep(address); };
    const auto tell = [ui = Ui(m_needs)](const ChangeResult &result) {
        if (result.isDone())
            tellDone(ui, "msg.sticker.saved");
        else
            tellWhyNot(ui, result, "msg.sticker.limit_reached", "msg.sticker.save_failed");
    };
    const ChangeResult result = co_await m_needs.changes.run<ChangeResult>("stickers", send, tell);
    m_isUpToDate &= result.kind != ChangeResult::Unknown;
    // An unknown outcome adds nothing, though the sticker may have been saved; the next successful
    // load shows it. Saving one that is already listed doesn't list it twice, as add() looks for
    // it first.
    if (result.isDone())
        add(address);
}
