// The dialogs of polls: the form with which staff start one, the voting, which opens by itself, and the results.
#pragma once

#include "activities/RoomPoll.h"
#include "room/Stay.h"

class Polls : public QObject, public AppWide<Polls>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(RoomPoll *poll READ poll NOTIFY roomChanged)
    Q_PROPERTY(int mostOptions READ mostOptions CONSTANT)
    Q_PROPERTY(int longestQuestion READ longestQuestion CONSTANT)
    Q_PROPERTY(int longestOption READ longestOption CONSTANT)

public:
    Polls(const Ui &ui, SoundEffectsPlayer &sounds, RoomController &room);

    RoomPoll *poll() const { return &m_parts->poll; }

    // For the form of a new poll
    static int mostOptions() { return Poll::mostOptions; }
    static int longestQuestion() { return Poll::longestQuestion; }
    static int longestOption() { return Poll::longestOption; }
    Q_INVOKABLE static bool isPollDraftValid(const QString &question, const QStringList &options);
    Q_INVOKABLE static QColor optionColor(int option) { return pollOptionColor(option); }

Q_SIGNALS:
    void roomChanged();

private:
    struct Parts {
        Parts(const Ui &ui, SoundEffectsPlayer &sounds, RoomSession &session) : poll(ui, sounds, session) {}

        RoomPoll poll;
        Scope starting;
        Scope voting;
        Scope showingResults;
    };

    std::unique_ptr<Parts> makeParts(SoundEffectsPlayer &sounds, RoomSession &session);
    bool mayStart() const;
    void openPollDialog();
    Task<> startPollFromDialog();
    Task<> showVoting(bool isOpenedByHand);
    Task<> showResults(bool isAwaited); // others wait until the user is free

    const Ui m_ui;
    RoomController &m_room;
    const Stay<Parts> m_parts;
};
