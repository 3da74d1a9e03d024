// What the hosts of a quiz do: create it, let its questions come, end one of them or the whole.
//
// The service is asked once for each. Where no answer comes, the quiz as read anew tells whether it was done.
#pragma once

#include "activities/RoomQuiz.h"
#include "services/SecureSessionStore.h"

class QuizHost : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool canManage READ canManageActiveQuiz NOTIFY changed)
    Q_PROPERTY(Step step READ step NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed) // why the last thing wasn't done
    Q_PROPERTY(QString hostName READ hostName NOTIFY changed)
    Q_PROPERTY(int plannedQuestionCount READ plannedQuestionCount NOTIFY changed)
    Q_PROPERTY(QVariantList topics READ topics CONSTANT)             // entries of a menu, by what the service is sent
    Q_PROPERTY(QVariantList difficulties READ difficulties CONSTANT) // the same

    // The open question
    Q_PROPERTY(int countdownSeconds READ countdownSeconds NOTIFY changed) // until it comes
    Q_PROPERTY(bool isQuestionActive READ isQuestionActive NOTIFY changed)
    Q_PROPERTY(int remainingSeconds READ remainingSeconds NOTIFY changed)
    Q_PROPERTY(int answerCount READ answerCount NOTIFY changed)
    Q_PROPERTY(QStringList pendingAnswerers READ pendingAnswerers NOTIFY changed)

public:
    enum Step {
        Loading,
        Unreachable, // so nobody knows whether there is a quiz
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
    int plannedQuestionCount() const { return m_state.activeCompetition ? m_state.activeCompetition->plannedQuestionCount : 0; }
    QVariantList topics() const;
    QVariantList difficulties() const;

    int countdownSeconds() const { return m_state.countdownSeconds; }
    bool isQuestionActive() const;
    int remainingSeconds() const { return m_state.remainingQuestionSeconds(m_quiz.now()); }
    int answerCount() const { return m_state.answerCount; }
    const QStringList &pendingAnswerers() const { return m_pendingAnswerers; }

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
    Task<> followStatus();
    Task<bool> readAnew();
    Task<bool> refreshCompetitionStatus();
    Task<QJsonObject> identity();
    Task<std::optional<QJsonObject>> ask(QString call, QJsonObject values, QString failed, std::function<bool()> isDone);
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

    bool m_isLoading = false;
    bool m_isRead = false; // the service has answered whether there is one
    bool m_isBusy = false;
    QString m_errorText;
    qint64 m_activeQuestion = 0; // as the service says it, also to who doesn't play himself
    QStringList m_pendingAnswerers;

    Scope m_loading;
    Scope m_acting;
    Scope m_managing; // ends with its dialog
};
