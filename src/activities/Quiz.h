// Connects the quiz with the rest of the program: its panels over the room, and for hosts the entry among the staff's
// tools. The service calls a quiz "competition", and so do many names here.
#pragma once

#include "activities/QuizHost.h"
#include "activities/QuizPlayer.h"
#include "room/Stay.h"

class Quiz : public QObject, public AppWide<Quiz>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QuizPlayer *player READ player NOTIFY roomChanged)
    Q_PROPERTY(QuizHost *host READ host NOTIFY roomChanged)

public:
    Quiz(const Ui &ui, SoundEffectsPlayer &sounds, ServiceApi &api, SecureSessionStore &sessionStore,
         RoomController &room);

    QuizPlayer *player() const { return &m_parts->player; }
    QuizHost *host() const { return &m_parts->host; }
    RoomQuiz &quiz() const { return m_parts->quiz; }

Q_SIGNALS:
    void roomChanged();

private:
    struct Parts {
        Parts(const Ui &ui, SoundEffectsPlayer &sounds, ServiceApi &api, SecureSessionStore &sessionStore,
              RoomSession &session)
            : quiz(ui, sounds, api, session), player(ui, session.localUser(), quiz),
              host(ui, api, sessionStore, session.localUser(), quiz)
        {}

        RoomQuiz quiz;
        QuizPlayer player;
        QuizHost host;
    };

    const Stay<Parts> m_parts;
};
