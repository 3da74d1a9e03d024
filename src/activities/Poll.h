// A question to everybody in the room, which is open for up to a minute.
#pragma once

#include "activities/PollVotes.h"

#include <QColor>
#include <QQmlEngine>

// One of its options, with its result.
class PollOptionView
{
    Q_GADGET
    QML_VALUE_TYPE(pollOptionView)
    Q_PROPERTY(QString text MEMBER text)
    Q_PROPERTY(QColor color MEMBER color)
    Q_PROPERTY(int votes MEMBER votes)
    Q_PROPERTY(double share MEMBER share)
    Q_PROPERTY(QStringList voters MEMBER voters)
    Q_PROPERTY(bool isChosen MEMBER isChosen)
    Q_PROPERTY(bool isLeading MEMBER isLeading)

public:
    QString text;
    QColor color;
    int votes = 0;
    double share = 0;    // of all voters, from 0 to 1
    QStringList voters;  // their names; empty in an anonymous poll
    bool isChosen = false; // the user has voted for it
    bool isLeading = false;
};

struct Poll {
    static constexpr int mostOptions = 4;
    static constexpr int longestQuestion = 1000, longestOption = 200; // in characters

    QString id = {};
    QString question = {};
    QStringList options = {};
    bool allowMultiple = false;
    bool isAnonymous = true; // voters are stored by their identity; otherwise by their name
    int durationSeconds = 60;
    QString creatorName = {};
    QString creatorIdentity = {};
    qint64 createdAt = 0; // by the clock of its creator's program
    bool isClosed = false;
    PollVotes votes = {};

    // In a poll with a single choice this replaces the voter's earlier vote.
    void vote(int option, const QString &voter);
    int leadingOption() const;                   // the first option with the most votes, or -1 without any
    PollOptionView option(int index) const;
    QList<PollOptionView> results() const; // the option with the most votes first
};

// Cleans all texts for display. Throws when a value has an unexpected type.
Poll readPoll(const QJsonObject &values);
QJsonObject pollToJson(const Poll &poll);

QString pollQuestion(const QString &text);
QString pollOption(const QString &text);
QColor pollOptionColor(int option);
