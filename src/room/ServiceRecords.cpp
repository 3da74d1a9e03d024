/*
 * Reads the JSON metadata of participants into records and caches them by identity. A record is
 * parsed again only when the metadata text has changed. Each parse also notes whether he is a
 * guest, in a set that outlives the cached record, so that this is still known after he has left.
 */
#include "ServiceRecords.h"

#include "base/Identity.h"
#include "base/Json.h"
#include "room/RoomConnection.h"

ServiceRecord readServiceRecord(const QString &metadata, const QString &identity)
{
    const QJsonObject json = decodeJson(metadata.toUtf8()).toObject();
    ServiceRecord record;
    record.exists = !json.isEmpty();
    if (const auto role = jsonInteger(json["tp"]))
        record.role = int(*role);
    record.userId = jsonInteger(json["user_id"]).value_or(0);
    record.googleId = jsonText(json["google_id"]);
    record.isGuest = json["is_guest"] == QJsonValue(true);
    record.mutes = readMuteFlags(json);
    // The first key with an acceptable name wins; later ones can't replace it.
    for (const char *key : {"display_name", "displayName", "name", "user_name"}) {
        const QString name = jsonText(json[QLatin1String(key)]).trimmed();
        if (record.displayName.isEmpty() && isPersonName(name, identity))
            record.displayName = name;
    }
    if (json["is_registered"] == QJsonValue(true)) {
        record.accountType = jsonText(json["RT"]);
        record.mood = jsonText(json["MOD"]);
        record.nameBackground = jsonText(json["name_bg"]);
        record.isReseller = jsonBool(json["is_reseller"]);
    }
    return record;
}

const ServiceRecord &ServiceRecords::of(const QString &identity) const
{
    static const ServiceRecord nothing;
    const MediaParticipant *participant = m_connection.find(identity);
    if (!participant) {
        m_read.erase(identity);
        return nothing;
    }
    // A new entry has empty metadata, so for a participant without any, nothing is parsed and an
    // earlier guest mark stays.
    Entry &entry = m_read[identity];
    if (entry.metadata != participant->metadata) {
        entry = {participant->metadata, readServiceRecord(participant->metadata, identity)};
        if (entry.record.isGuest)
            m_guests.insert(identity);
        else
            m_guests.remove(identity);
    }
    return entry.record;
}

bool ServiceRecords::isGuest(const QString &identity) const
{
    // of() must run first, as it may add him to m_guests or remove him.
    return of(identity).isGuest || m_guests.contains(identity);
}
