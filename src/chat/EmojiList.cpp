#include "EmojiList.h"

#include "base/Assets.h"
#include "base/Json.h"
#include "ui/Emoji.h"

static const QString storedKey = "recent_emoji";
static constexpr int mostRecent = 40;

QStringList EmojiList::icons()
{
    return {"schedule",     "emoji-emotions",      "emoji-people",
            "emoji-nature", "emoji-food-beverage", "emoji-transportation",
            "emoji-events", "emoji-objects",       "emoji-symbols",
            "emoji-flags"};
}

// Runs when the panel is opened for the first time, because it takes some milliseconds.
void EmojiList::load()
{
    QFile file(assets::path("emoji/groups.json"));
    if (!file.open(QFile::ReadOnly))
        return;
    const QJsonArray groups = decodeJson(file.readAll()).toArray();
    for (const auto &group : groups) {
        const auto read = [](const QJsonObject &emoji) {
            return Entry{emoji["emoji"].toString(), emoji["name"].toString()};
        };
        m_groups.append({.entries = jsonList(group.toObject()["emojis"], read)});
    }
}

// Whether the font has an emoji is tested one category at a time, as testing all of them takes a while.
const QList<EmojiList::Entry> &EmojiList::entries(int category)
{
    if (m_groups.isEmpty())
        load();
    static const QList<Entry> none;
    if (category < 1 || category > m_groups.size())
        return none;
    Group &group = m_groups[category - 1];
    if (!group.isSifted)
        group.entries.removeIf([](const Entry &entry) { return !canDrawEmoji(entry.emoji); });
    group.isSifted = true;
    return group.entries;
}

QList<EmojiList::Entry> EmojiList::usedLately() const
{
    QList<Entry> entries;
    const QStringList emoji = m_preferences.texts(storedKey).value_or(QStringList());
    for (const QString &one : emoji)
        entries.append({one, one});
    return entries;
}

// Each typed word must be the beginning of a word in the emoji's name.
QList<EmojiList::Entry> EmojiList::found()
{
    const QStringList words = m_search.toLower().split(u' ', Qt::SkipEmptyParts);
    QList<Entry> found;
    for (int category = Smileys; category < icons().size(); ++category) {
        for (const Entry &entry : entries(category)) {
            const QString name = u' ' + entry.name.toLower();
            if (std::ranges::all_of(words, [&](const QString &word) { return name.contains(u' ' + word); }))
                found << entry;
        }
    }
    return found;
}

void EmojiList::setCategory(int category)
{
    m_category = category;
    m_search.clear();
    show(category == UsedLately ? usedLately() : entries(category));
}

void EmojiList::setSearch(const QString &search)
{
    if (m_search == search)
        return;
    if (search.trimmed().isEmpty())
        return setCategory(m_category);
    m_search = search;
    show(found());
}

void EmojiList::show(QList<Entry> entries)
{
    beginResetModel();
    m_shown = std::move(entries);
    endResetModel();
    Q_EMIT changed();
}

// The list on the screen isn't reordered, so that no emoji moves while the user is choosing.
void EmojiList::rememberUse(const QString &emoji)
{
    QStringList recent = m_preferences.texts(storedKey).value_or(QStringList());
    recent.removeAll(emoji);
    recent.prepend(emoji);
    m_preferences.write(storedKey, recent.mid(0, mostRecent));
}

QVariant EmojiList::data(const QModelIndex &index, int role) const
{
    const Entry &entry = m_shown[index.row()];
    return role == Emoji ? entry.emoji : entry.name;
}
