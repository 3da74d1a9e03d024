// Dialogs as questions that a flow asks:
//
//     const QVariantMap values = {{"roomName", name}};
//     const auto answer = co_await m_dialogs.showAppDialog("LeaveRoomDialog", values);
//
// The first argument names a view: LeaveRoomDialog.qml of any of our modules, made from AppDialog. It only
// emits `answered(value)`; the values given are its properties.
#pragma once

#include "base/AppWide.h"
#include "base/Clock.h"

#include <QPointer>
#include <QQuickItem>
#include <QVariantMap>

#include <optional>

class Dialogs : public QObject, public AppWide<Dialogs>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    // The item above which dialogs open, set by the root view. Without it none opens, and open ones close.
    Q_PROPERTY(QQuickItem *host READ host WRITE setHost)
    Q_PROPERTY(bool isOpen READ isOpen NOTIFY isOpenChanged)
    // What waits until the user is free, before it opens by itself: {id, icon, text} of each. A card tells of it
    // meanwhile.
    Q_PROPERTY(QVariantList waiting READ waiting NOTIFY waitingChanged)

public:
    explicit Dialogs(QObject *parent) : QObject(parent) {}

    QQuickItem *host() const { return m_host; }
    void setHost(QQuickItem *host);

    // The answer, or nothing when the dialog was dismissed. When the asking flow ends, the dialog closes. With the value
    // `outlastsPage` it stays open when the page below it closes.
    virtual Task<std::optional<QVariant>> showAppDialog(QString view, QVariantMap values = QVariantMap());

    // For questions that are answered by yes or no: anything but a yes is a no.
    Task<bool> confirm(QString view, QVariantMap values = QVariantMap());

    // The same for a view made from FloatingPanel, which opens beside what was tapped. An anchor that is gone opens
    // nothing.
    Task<std::optional<QVariant>> showFloatingPanelDialog(QString view, QPointer<QQuickItem> anchor,
                                                          QVariantMap values = QVariantMap());

    // A menu where somebody asked for one in that item (Pointer::menuAsked). The entries are as EntryMenu shows them,
    // and the answer is the chosen one's `id`.
    Task<std::optional<QVariant>> showMenu(QVariantList entries, QPointer<QQuickItem> item, QPointF at);

    // For views in which the user has written something: asks whether he wants to lose it. If so, calls asker.leave().
    Q_INVOKABLE void askToLeave(QObject *asker, const QVariantMap &question)
    {
        m_questions.restart(ask(asker, question));
    }

    virtual bool isOpen() const { return !m_open.isEmpty(); } // any of them
    virtual bool shows(const QString &view) const { return m_open.contains(view); }

    // The user types, has something open or has to answer something, so nothing may come by itself now.
    bool isBusy() const { return isOpen() || !mayOpen(); }
    // The same for dialogs, which lie above what is open (Ui::showWhenFree). What has come by itself keeps them away only
    // until the user could read it, unless he does something with it.
    bool mayOpen() const;
    // Whether he has typed, clicked or scrolled since that time, as Clock::elapsed() tells it.
    bool hasInputSince(Clock::Duration time) const { return m_lastInputAt && *m_lastInputAt > time; }
    // Whether something waits for the user's answer that keeps everything else away, such as a quiz question.
    std::function<bool()> hasToAnswer = [] { return false; };
    // Whether such a question is in sight, or about to be, so that nothing may cover it: not even what he has asked for.
    std::function<bool()> isAsked = [] { return false; };
    void watchInput(Clock &clock); // notices from now on whether the user types, clicks or scrolls

    // One entry of `waiting`, for as long as this object exists.
    class Waiting
    {
    public:
        Waiting(Dialogs &dialogs, const QString &icon, const QString &text);
        ~Waiting();
        Q_DISABLE_COPY_MOVE(Waiting)

        const Eventual<> called; // set when the user has clicked the card

    private:
        Dialogs &m_dialogs;
        const int m_id;
    };
    const QVariantList &waiting() const { return m_waiting; }
    Q_INVOKABLE void call(int id) { m_calls.value(id).set(); }

    // Closes all open dialogs, as if the user had dismissed each of them.
    void dismissAll() { Q_EMIT dismissed(); }
    // The same when a page closes by itself. What the user has to read in any case stays,
    // and so does what he is writing.
    void dismissWithPage() { Q_EMIT pageClosed(); }
    // The same when somebody else has signed in: he must neither see nor change what was the former user's. With the
    // value `outlastsAccount` a dialog stays.
    void dismissWithAccount() { Q_EMIT accountLeft(); }

Q_SIGNALS:
    void dismissed();
    void pageClosed();
    void accountLeft();
    void isOpenChanged();
    void asked(); // something else than a dialog has come that the user has to see now, such as a quiz question
    void waitingChanged();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    Task<> ask(QPointer<QObject> asker, QVariantMap question);
    void closeUpper();

    QPointer<QQuickItem> m_host;
    QStringList m_open; // the names of their views
    int m_openWithoutKeys = 0; // how many of the open ones leave the keyboard to the page, as they opened by themselves
    QVariantList m_waiting;
    QHash<int, Eventual<>> m_calls;
    int m_lastWaiting = 0;
    Clock *m_clock = nullptr;
    std::optional<Clock::Duration> m_lastInputAt;
    std::optional<Clock::Duration> m_lastArrivalAt; // of the last one that opened by itself
    Scope m_questions;
};
