// A question to everybody in the room, with up to a minute for the answer.
#pragma once

#include "activities/PollVotes.h"

#include <QColor>
#include <QQmlEngine>

// One of its options as views show it.
class PollOptionView
{
    Q_GADGET
    QML_VALUE_TYPE(pollOptionView)
    Q_PROPERTY(QString text MEMBER text)
    Q_PROPERTY(QColor color MEMBER color)
    Q_PROPERTY(int votes MEMBER votes)
    Q_PROPERTY(double share MEMBER share)
    Q_PROPERTY(QString voters MEMBER voters)
    Q_PROPERTY(bool isChosen MEMBER isChosen)
    Q_PROPERTY(bool isLeading MEMBER isLeading)

public:
    QString text;
    QColor color;
    int votes = 0;
    double share = 0;    // of those who voted, from 0 to 1
    QString voters;      // their names, if it is a poll with names
    bool isChosen = false; // by the user
    bool isLeading = false;
};

struct Poll {
    static constexpr int mostOptions = 4;

    QString id = {};
    QString question = {};
    QStringList options = {};
    bool allowMultiple = false;
    bool isAnonymous = true; // votes are kept by identity, else by name
    int durationSeconds = 60;
    QString creatorName = {};
    QString creatorIdentity = {};
    qint64 createdAt = 0; // by its creator's clock
    bool isClosed = false;
    PollVotes votes = {};

    void vote(int option, const QString &voter); // where only one may be chosen, his vote moves
    int leadingOption() const;                   // the first of those with most votes; -1 while nobody has voted
    PollOptionView option(int index) const;
    QList<PollOptionView> results() const; // all of them, most votes first
};

// Texts are made fit to be shown. Throws when a value is of another kind.
Poll readPoll(const QJsonObject &values);
QJsonObject pollToJson(const Poll &poll);

QString pollQuestion(const QString &text);
QString pollOption(const QString &text);
QColor pollOptionColor(int option);
