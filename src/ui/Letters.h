// Gives the views only those keys that their user meant for them, as people write on without looking at the screen:
//
// - Letters that follow each other belong to the field where the first one went, also when something else gets the
//   keyboard meanwhile. Such a run ends with a pause, a click, Tab, Esc, or Enter in the field. What follows when the
//   field is gone, or belongs to somebody else (see `addressee` in MessageField.qml), reaches nobody.
// - Within a run, Space and Enter press no button.
// - What has just opened by itself is answered by no key, as nobody has had time to read it. Whoever was writing when it
//   opened may look up only some seconds later, and begins his next word with a space.
// - After a dialog with `endsWriting`, nothing is written until the user has clicked or chosen a field.
//
// What opens by itself leaves the keyboard to the page. Tab goes into it.
#pragma once

#include "base/Clock.h"

#include <QHash>
#include <QKeyEvent>
#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>

class OpenPopups;
class QInputMethodEvent;

class Letters : public QObject
{
    Q_OBJECT

public:
    // It hands the keys on to the window itself, past all other filters. So it is made before those who look at keys.
    Letters(Clock &clock, QQuickWindow &window, OpenPopups &openPopups);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private Q_SLOTS:
    void noteClosing();

private:
    struct Run {
        QPointer<QQuickItem> item; // where the letters go
        QVariant addressee; // who gets what is written there
        bool isSent = false; // with Enter: the next letter begins another run, unless the item is gone
    };
    struct Popup {
        QPointer<QQuickItem> item;
        Clock::Duration since;
        bool isAsked; // he has opened it himself
        bool isClosing = false;
    };

    void forgetClosedPopups();
    void watchFocus();
    void takeFocus(QQuickItem *field, Qt::FocusReason reason);
    void enterPopup();
    bool takePress(QKeyEvent &key);
    bool takeRelease(QKeyEvent &key);
    bool takeText(QQuickItem *item, const QInputMethodEvent &text); // from the system's input method
    const char *objection(const QKeyEvent &key) const;
    void note(const char *objection);
    const Popup *popupOf(const QQuickItem *item) const;
    bool isUnread(const QQuickItem *item, Clock::Duration limit) const;
    void write(QPointer<QQuickItem> item, QKeyEvent &key);
    static void give(QQuickItem *item, QKeyEvent &key);
    void begin(QQuickItem *item);
    void stopWriting();
    void endAfterPause();
    bool isGone() const;

    Clock &m_clock;
    QQuickWindow &m_window;
    OpenPopups &m_openPopups;
    std::optional<Run> m_run;
    Clock::Duration m_lastLetterAt{0};
    const char *m_objection = nullptr; // the latest one
    Clock::Duration m_objectedAt{0};
    std::optional<Clock::Duration> m_buttonAt; // when he has last pressed a button with a key
    QList<Popup> m_popups; // the open ones that have had the keyboard
    QHash<int, QPointer<QQuickItem>> m_elsewhere; // who got the presses of keys that the window didn't get
    bool m_isAmidText = false; // he has written in a field, and done nothing else since
    bool m_isTabbing = false; // the latest key was Tab
    bool m_isWritingOver = false; // until the user clicks or chooses a field
    bool m_isHandingOn = false;
};
