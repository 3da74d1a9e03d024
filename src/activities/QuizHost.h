// What a quiz's hosts do: they create a quiz, start its questions, end a question, or end the quiz.
//
// Each request is sent once. When its answer is lost, the quiz is read anew to see whether it was done.
#pragma once

#include "activities/RoomQuiz.h"
#include "services/SecureSessionStore.h"

class QuizHost : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool canManageActiveQuiz READ canManageActiveQuiz NOTIFY changed)
    Q_PROPERTY(Step step READ step NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed) // why the latest action has failed
    Q_PROPERTY(QString hostName READ hostName NOTIFY changed)
    Q_PROPERTY(int plannedQuestionCount READ plannedQuestionCount NOTIFY changed)
    // Entries of a menu; their ids are what the service expects.
    Q_PROPERTY(QVariantList topics READ topics CONSTANT)
    Q_PROPERTY(QVariantList difficulties READ difficulties CONSTANT) // likewise

    // The open question
    Q_PROPERTY(int countdownSeconds READ countdownSeconds NOTIFY changed) // until it opens
    Q_PROPERTY(bool isQuestionActive READ isQuestionActive NOTIFY changed)
    Q_PROPERTY(int remainingSeconds READ remainingSeconds NOTIFY changed)
    Q_PROPERTY(int answerCount READ answerCount NOTIFY changed)
    Q_PROPERTY(QStringList pendingAnswerers READ pendingAnswerers NOTIFY changed)
    Q_PROPERTY(bool knowsAnswerers READ knowsAnswerers NOTIFY changed) // else they are those of the question before
    // The key of the text that tells whether somebody is still to answer; empty when nobody takes part or it isn't known
    Q_PROPERTY(QString whoIsAwaited READ whoIsAwaited NOTIFY changed)

public:
    enum Step {
        Loading,
        Unreachable, // the service doesn't answer, so nobody knows whether there is a quiz
        Creating,
        HeldByAnother,
        Starting,
        Running,
    };
    Q_ENUM(Step)

    QuizHost(const Ui &ui, ServiceApi &api, SecureSessionStore &sessionStore, LocalUser &user, RoomQuiz &quiz);

    bool hasDashboardAccess() const;
    bool canManageActiveQuiz() const;
    Step step() const;
    bool isBusy() const { return m_isBusy; }
    const QString &errorText() const { return m_errorText; }
    QString hostName() const;
    int plannedQuestionCount() const
    {
        return m_state.activeCompetition ? m_state.activeCompetition->plannedQuestionCount : 0;
    }
    QVariantList topics() const;
    QVariantList difficulties() const;

    int countdownSeconds() const { return m_state.countdownSeconds; }
    bool isQuestionActive() const;
    int remainingSeconds() const { return m_state.remainingQuestionSeconds(m_quiz.now()); }
    int answerCount() const { return m_state.answerCount; }
    const QStringList &pendingAnswerers() const { return m_pendingAnswerers; }
    bool knowsAnswerers() const;
    QString whoIsAwaited() const;

    Q_INVOKABLE void openCompetitionManager();
    Q_INVOKABLE void refreshCompetitionPanel();
    Q_INVOKABLE void createCompetition(const QString &language, int questions, int answerSeconds);
    Q_INVOKABLE void startAutoCompetition(const QString &topic, const QString &difficulty);
    Q_INVOKABLE void endCompetitionQuestion();
    Q_INVOKABLE void finishCompetition();

Q_SIGNALS:
    void changed();

private:
    void act(Task<> action);
    Task<> manage();
    void followQuiz();
    Task<> followStatus();
    Task<bool> readAnew();
    Task<> settle();
    Task<bool> refreshCompetitionStatus();
    Task<bool> askWhile(std::function<bool()> isMeant, Question question) const;
    qint64 openQuestion() const;
    Task<QJsonObject> identity();
    Task<QJsonObject> identityToAct();
    void tellFailure(const QString &reason);
    Task<std::optional<QJsonObject>> ask(QString call, QJsonObject values, QString failed,
                                         std::function<bool()> isDone);
    Task<> create(QString language, int questions, int answerSeconds);
    Task<> start(QString topic, QString difficulty);
    Task<> endQuestion();
    Task<> finish();

    const Ui m_ui;
    ServiceApi &m_api;
    SecureSessionStore &m_sessionStore;
    const LocalUser &m_user;
    RoomQuiz &m_quiz;
    const QuizState &m_state = m_quiz.state();

    bool m_wasRunning = false; // the room's quiz, when it changed last
    bool m_isLoading = false;
    bool m_isRead = false; // the service has told whether there is a quiz
    bool m_isBusy = false;
    // While nobody knows whether the service has done what was asked for last: whether the quiz's state decides it now
    std::function<bool()> m_isSettled;
    QString m_errorText;
    qint64 m_activeQuestion = 0; // the number of the open question; hosts who don't play have it from here only
    QStringList m_pendingAnswerers;

    Scope m_loading;
    Scope m_acting;
    Scope m_managing; // the open dialog
};
