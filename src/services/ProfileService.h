// Asks the service for people's profiles and photos. Recent answers are kept, so going back and forth between people
// needs no new request.
//
// Both fetch… functions throw FailureError when the service can't tell.
#pragma once

#include "services/SecureSessionStore.h"
#include "services/ServiceApi.h"
#include "services/UserProfile.h"

class ProfileService
{
public:
    ProfileService(Clock &clock, ServiceApi &api, SecureSessionStore &sessionStore)
        : m_clock(clock), m_api(api), m_sessionStore(sessionStore)
    {}

    // Recent: a kept answer will do, and also an old one when the service doesn't answer. Newest: the service is always
    // asked, as is needed before a profile is changed.
    enum Age { Recent, Newest };

    // Nothing when that name isn't registered. `editKey`: the key that lets the user edit this profile, where the service
    // has given him one.
    Task<std::optional<UserProfile>> fetchRegisteredProfile(QString name, Age age = Recent, QString editKey = {});
    Task<QList<ProfileGalleryImage>> fetchProfileGallery(QString name, Age age = Recent);

    // Forgets all answers, as the user has changed his profile or somebody else has signed in.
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

        // The kept answer, however old it is.
        std::optional<Answer> find(const QString &name) const
        {
            const auto found =
                std::find_if(m_answers.begin(), m_answers.end(), [&](const Answer &each) { return each.name == name; });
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

    Task<std::optional<UserProfile>> askForProfile(QString name, QString editKey);
    Task<QList<ProfileGalleryImage>> askForGallery(QString name);

    Clock &m_clock;
    ServiceApi &m_api;
    SecureSessionStore &m_sessionStore;
    Kept<UserProfile> m_profiles;
    Kept<QList<ProfileGalleryImage>> m_galleries;
    std::optional<Clock::Duration> m_askedAt; // when the service was last asked for a profile, whosever it was
    int m_changes = 0; // counts clear(): an answer to an older question isn't kept
};
