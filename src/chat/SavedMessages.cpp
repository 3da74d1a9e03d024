/*
 * Loads nine texts from the preferences, where they lie as a JSON array, and writes them back on
 * request. The state that a load leaves behind decides whether a save may write at all. An entry
 * offered to the openers shows the panel after starting a fresh load, and a text picked there goes
 * out through chosen().
 */
#include "SavedMessages.h"

#include "base/Json.h"

using namespace std::chrono_literals;

static const QString storedKey = "saved_messages";
static constexpr int count = 9;

// There are always nine texts, however many were stored.
static QStringList nine(QStringList texts)
{
    // Two stored texts are followed by seven empty ones, and of twelve the last three are dropped.
    texts.resize(count);
    return texts;
}

SavedMessages::SavedMessages(const Ui &ui, Preferences &preferences, RoomController &room)
    : m_ui(ui), m_preferences(preferences), m_texts(nine({}))
{
    const DoorEntry entry{.icon = "sticky-note-2", .color = 0x009688, .text = "chat.more_option.saved_messages"};
    ui.openers.offer("saved_messages", entry,
                     [this, &room](const QVariantMap &) { room.session().flows().run(choose()); });
}

Task<> SavedMessages::choose()
{
    reload();
    const auto text = co_await m_ui.dialogs.showAppDialog("SavedMessagesPanel");
    if (text)
        Q_EMIT chosen(text->toString());
}

Task<> SavedMessages::reloadSavedMessages()
{
    m_state = Loading;
    Q_EMIT changed();
    Preferences *preferences = co_await awaitPreferences(m_ui.clock, m_preferences);
    QStringList texts;
    if (preferences) {
        const QJsonArray stored = decodeJson(preferences->text(storedKey).value_or(QString()).toUtf8()).toArray();
        for (const auto &text : stored)
            texts << text.toVariant().toString();
    }
    m_texts = nine(texts);
    m_state = preferences ? Ready : Unreachable;
    Q_EMIT changed();
}

Task<> SavedMessages::save(QStringList texts)
{
    bool isStored = false;
    // While a reload is running the state is Loading, so a save begun then is refused as well.
    if (m_state == Ready && m_preferences.isAvailable()) {
        m_preferences.write(storedKey, QString::fromUtf8(encodeJson(QJsonArray::fromStringList(nine(texts)))));
        isStored = co_await m_preferences.stored();
    }
    if (!isStored) {
        m_ui.refuse("chat.saved_messages.not_saved");
        co_return;
    }
    // Taken over only after the storing has succeeded, so a refused save leaves the former texts
    // in place.
    m_texts = nine(texts);
    Q_EMIT changed();
    Q_EMIT saved();
    m_ui.notices.showSnackBar(m_ui.text("chat.saved_messages.saved"), Notices::Success, 1s);
}
