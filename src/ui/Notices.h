// Short notices at the window's lower edge, one at a time. Their time runs only while the window is in front, so that
// somebody who listens to a room behind other windows still reads why he was sent out.
#pragma once

#include "base/AppWide.h"
#include "base/Clock.h"

#include <map>

class Notices : public QObject, public AppWide<Notices>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool visible READ isVisible NOTIFY changed)
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(Kind kind READ kind NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    // How much of the page's lower edge the notice covers, set by its view. Lists with news at their end make room.
    Q_PROPERTY(double height MEMBER m_height NOTIFY heightChanged)

public:
    enum Kind { Plain, Success, Warning, Failure };
    Q_ENUM(Kind)

    explicit Notices(Clock &clock, QObject *parent = nullptr) : QObject(parent), m_clock(clock) {}

    // A second to see it, and then as long as slow readers need.
    static Clock::Duration readingTime(const QString &text);

    // Takes the place of the notice that is shown and stays for its own duration, or longer when its text needs it.
    void showSnackBar(const QString &text, Kind kind = Plain, Clock::Duration duration = std::chrono::seconds(4));
    // For what the user learns nowhere else, such as what became of an earlier payment: several of these wait for each
    // other, and when another notice takes its place, it comes again afterwards.
    void showForSure(const QString &text, Kind kind = Plain);

    // Says that something is being done, for as long as the object lives. Other notices take its place for their time.
    class Progress
    {
    public:
        Progress(Notices &notices, const QString &text);
        ~Progress();
        Q_DISABLE_COPY_MOVE(Progress)

    private:
        Notices &m_notices;
        const int m_id;
    };
    void forgetFormerUser(); // what is being done for him, and what he reads or was still to read
    Q_INVOKABLE void hide();
    void setWindowActive(bool active);

    bool isVisible() const { return m_isVisible; }
    QString text() const { return m_text; }
    Kind kind() const { return m_kind; }
    bool isBusy() const { return m_isBusy; }

Q_SIGNALS:
    void changed();
    void shown(); // a new one: the view moves in anew
    void heightChanged();

private:
    struct Lasting {
        QString text;
        Kind kind;
    };

    void show(const QString &text, Kind kind, Clock::Duration duration);
    void end(); // of the one that is shown
    void showNext();
    void showProgress();
    void runDown();

    Clock &m_clock;
    std::map<int, QString> m_progress; // what is being done, the latest last
    int m_lastProgress = 0;
    QList<Lasting> m_lasting; // what the user has still to read, the next one first
    bool m_isLasting = false; // that one is shown now
    bool m_isVisible = false;
    bool m_isWindowActive = true;
    Clock::Duration m_left{0}; // time that was left when the clock last began to run
    Clock::Duration m_since{0}; // when that was
    QString m_text;
    Kind m_kind = Plain;
    bool m_isBusy = false;
    double m_height = 0;
    Clock::Timer m_timer;
};
