// What a player sees of the room's quiz, and what he can do.
#pragma once

#include "activities/RoomQuiz.h"

class QuizPlayer : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QuizDisplay::Panel panel READ panel NOTIFY changed)
    Q_PROPERTY(QuizDisplay::Button button READ button NOTIFY changed)
    // A panel, or the button that stands for it. The button for the previous quiz's results doesn't count.
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    // He takes part in a quiz that is going on, also between two questions and when he has closed one. So nothing else
    // may open, as it would cover the next question, or the winner before he was seen.
    Q_PROPERTY(bool isPlaying READ isPlaying NOTIFY changed)
    Q_PROPERTY(bool isAsked READ isAsked NOTIFY changed) // a question is open, or about to be
    Q_PROPERTY(int countdownSeconds READ countdownSeconds NOTIFY changed)
    Q_PROPERTY(int score READ score NOTIFY changed) // -1 while it isn't known
    Q_PROPERTY(bool isJoined READ isJoined NOTIFY changed)

    // The latest question
    Q_PROPERTY(QString questionText READ questionText NOTIFY changed)
    Q_PROPERTY(bool isShort READ isShort NOTIFY changed) // short questions are centred
    Q_PROPERTY(QStringList options READ options NOTIFY changed) // the answers A to D
    Q_PROPERTY(QString questionFrom READ questionFrom NOTIFY changed)
    Q_PROPERTY(QString questionPlace READ questionPlace NOTIFY changed) // "Question 2 of 5"
    Q_PROPERTY(bool isRightToLeft READ isRightToLeft NOTIFY changed)
    Q_PROPERTY(int remainingSeconds READ remainingSeconds NOTIFY changed)
    Q_PROPERTY(double remainingShare READ remainingShare NOTIFY changed)
    Q_PROPERTY(int answerCount READ answerCount NOTIFY changed)
    Q_PROPERTY(QString selectedAnswer READ selectedAnswer NOTIFY changed)

    // The question's results
    Q_PROPERTY(QString correctAnswer READ correctAnswer NOTIFY changed)
    Q_PROPERTY(OwnResult ownResult READ ownResult NOTIFY changed)
    Q_PROPERTY(QVariantList questionResults READ questionResults NOTIFY changed) // each a QuestionAnswerResult

    // The quiz's results, each a CompetitionLeaderboardRow
    Q_PROPERTY(QVariantList winners READ winners NOTIFY changed) // holds one row at most; none when nobody has points
    Q_PROPERTY(QVariantList secondAndThird READ secondAndThird NOTIFY changed)
    Q_PROPERTY(QVariantList others READ others NOTIFY changed)

public:
    enum OwnResult { NoAnswer, Correct, Wrong };
    Q_ENUM(OwnResult)

    QuizPlayer(const Ui &ui, const LocalUser &user, RoomQuiz &quiz);

    QuizDisplay::Panel panel() const { return m_state.display(m_quiz.now()).panel; }
    QuizDisplay::Button button() const { return m_state.display(m_quiz.now()).button; }
    bool isShown() const;
    bool isPlaying() const;
    bool isAsked() const;
    int countdownSeconds() const { return m_state.countdownSeconds; }
    int score() const;
    bool isJoined() const { return m_state.competitionJoined; }

    QString questionText() const { return question().text; }
    bool isShort() const;
    QStringList options() const { return question().options; }
    QString questionFrom() const;
    QString questionPlace() const;
    bool isRightToLeft() const;
    int remainingSeconds() const { return std::min(m_state.remainingQuestionSeconds(m_quiz.now()), totalSeconds()); }
    double remainingShare() const { return double(remainingSeconds()) / totalSeconds(); }
    int answerCount() const { return m_state.answerCount; }
    QString selectedAnswer() const { return m_state.chosenAnswer.isEmpty() ? m_state.myAnswer : m_state.chosenAnswer; }

    QString correctAnswer() const { return question().correctAnswer; }
    OwnResult ownResult() const;
    QVariantList questionResults() const;
    QVariantList winners() const;
    QVariantList secondAndThird() const;
    QVariantList others() const;

    Q_INVOKABLE void submitCompetitionAnswer(const QString &letter);
    Q_INVOKABLE void closeCompetitionPanel() { m_quiz.closePanel(); }
    Q_INVOKABLE void openCompetitionPanel() { m_quiz.openPanel(); } // the one for which the button stands
    Q_INVOKABLE void withdrawFromCompetition();
    Q_INVOKABLE void rejoinCompetition();

Q_SIGNALS:
    void changed();

private:
    void followQuiz();
    const CompetitionQuestion &question() const;
    QList<CompetitionLeaderboardRow> standings() const;
    int totalSeconds() const { return question().timeLimitSeconds > 0 ? question().timeLimitSeconds : 20; }
    Task<> sendAnswers();
    Task<> withdraw();
    Task<> rejoin();

    const Ui m_ui;
    const LocalUser &m_user;
    RoomQuiz &m_quiz;
    const QuizState &m_state = m_quiz.state();
    QuizDisplay::Panel m_panel = QuizDisplay::NoPanel; // the one that was open when the quiz changed last
    Clock::Duration m_openSince{};
    qint64 m_answeredQuestion = 0;
    std::optional<int> m_scoreBefore; // the score before the question that he has answered
    Scope m_answering;
    Scope m_joining;
};
