#include "SavedProfiles.h"

#include <QRegularExpression>

namespace {

const QString listKey = QStringLiteral("saved_profiles");
const QString nameKey = QStringLiteral("display_name");
const QString avatarKey = QStringLiteral("selected_avatar");

QString write(const SavedProfile &profile)
{
    return profile.name + u'|' + profile.avatar;
}

// An entry is a name and an avatar with a "|" between them. The name can contain a "|", too.
std::optional<SavedProfile> read(const QString &entry)
{
    static const QRegularExpression address("https?://.*");
    const QStringList parts = entry.split(u'|');
    if (parts.size() < 2)
        return {};
    qsizetype at = parts.indexOf(address, 1);
    if (at < 0)
        at = parts.size() - 1;
    return SavedProfile{parts.mid(0, at).join(u'|'), parts[at]};
}

} // namespace

SavedProfiles::SavedProfiles(Preferences &preferences, const ServiceAddresses &addresses)
    : m_preferences(preferences), m_addresses(addresses)
{}

QList<SavedProfile> SavedProfiles::loadSavedProfiles()
{
    QList<SavedProfile> profiles;
    for (const QString &entry : m_preferences.texts(listKey).value_or(QStringList())) {
        if (const auto profile = read(entry))
            profiles << *profile;
    }
    return profiles;
}

SavedProfile SavedProfiles::lastIdentity()
{
    return {m_preferences.text(nameKey).value_or(QString()),
            m_preferences.text(avatarKey).value_or(defaultAvatarAddress())};
}

void SavedProfiles::storeLastIdentity(const SavedProfile &profile)
{
    m_preferences.write(nameKey, profile.name);
    m_preferences.write(avatarKey, profile.avatar);
}

bool SavedProfiles::upsertSavedProfile(const SavedProfile &profile)
{
    if (!m_preferences.isAvailable())
        return false;
    QStringList entries = m_preferences.texts(listKey).value_or(QStringList());
    const auto same = std::find_if(entries.begin(), entries.end(), [&](const QString &entry) {
        const auto stored = read(entry);
        return stored && stored->name == profile.name;
    });
    if (same == entries.end())
        entries << write(profile);
    else
        *same = write(profile);
    m_preferences.write(listKey, entries);
    return true;
}

bool SavedProfiles::deleteSavedProfile(const SavedProfile &profile)
{
    if (!m_preferences.isAvailable())
        return false;
    QStringList entries = m_preferences.texts(listKey).value_or(QStringList());
    const auto stored =
        std::find_if(entries.begin(), entries.end(), [&](const QString &entry) { return read(entry) == profile; });
    if (stored != entries.end())
        entries.erase(stored);
    m_preferences.write(listKey, entries);
    if (lastIdentity().name == profile.name)
        m_preferences.remove(nameKey);
    return true;
}
