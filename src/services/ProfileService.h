// Asks the service for people's profiles and photos. It keeps what came lately, so going back and forth between people
// costs nothing.
//
// Both throw FailureError when the service can't tell.
#pragma once

#include "services/SecureSessionStore.h"
#include "services/ServiceApi.h"
#include "services/UserProfile.h"

class ProfileService
{
public:
    ProfileService(Clock &clock, ServiceApi &api, SecureSessionStore &session) : m_clock(clock), m_api(api), m_session(session) {}

    // For whom something older does, it also stands in for an answer that doesn't come. Who wants to change a profile
    // needs the newest.
    enum Age { Recent, Newest };

    // Nothing when that name isn't registered.
    Task<std::optional<UserProfile>> fetchRegisteredProfile(QString name, Age age = Recent);
    Task<QList<ProfileGalleryImage>> fetchProfileGallery(QString name, Age age = Recent);

    // The user has changed something of his, or is another one now.
    void clear();

private:
    template <typename T>
    class Kept
    {
    public:
        struct Answer {
            QString name;
            T value;
            Clock::Duration at;
        };

        // However old it is
        std::optional<Answer> find(const QString &name) const
        {
            const auto found = std::find_if(m_answers.begin(), m_answers.end(), [&](const Answer &each) { return each.name == name; });
            return found == m_answers.end() ? std::nullopt : std::optional(*found);
        }
        void put(const Answer &answer)
        {
            m_answers.removeIf([&](const Answer &each) { return each.name == answer.name; });
            m_answers << answer;
            m_answers.remove(0, std::max<qsizetype>(0, m_answers.size() - 50));
        }
        void clear() { m_answers.clear(); }

    private:
        QList<Answer> m_answers; // the newest last
    };

    Task<std::optional<UserProfile>> askForProfile(QString name);
    Task<QList<ProfileGalleryImage>> askForGallery(QString name);

    Clock &m_clock;
    ServiceApi &m_api;
    SecureSessionStore &m_session;
    Kept<UserProfile> m_profiles;
    Kept<QList<ProfileGalleryImage>> m_galleries;
    std::optional<Clock::Duration> m_askedAt; // for any profile
    int m_changes = 0;                        // what was asked for before one is not kept
};
