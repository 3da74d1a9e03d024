#include "Letters.h"

#include "OpenPopups.h"

#include <QGuiApplication>
#include <QLoggingCategory>

#include <algorithm>

Q_LOGGING_CATEGORY(logLetters, "tavu.input")

namespace {

constexpr Clock::Duration aPause = std::chrono::seconds(1);
constexpr Clock::Duration aThought = std::chrono::seconds(4); // for the next word
constexpr Clock::Duration aGlance = std::chrono::milliseconds(400);

bool isField(const QQuickItem *item)
{
    return item && (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit"));
}

// Also the games' pages, which have fields of their own and need all keys.
bool takesText(const QQuickItem *item)
{
    if (isField(item))
        return true;
    while (item && !item->inherits("QQuickWebEngineView"))
        item = item->parentItem();
    return item;
}

// The popup in which the item lies, if any.
QQuickItem *popupAround(const QQuickItem *item)
{
    return const_cast<QQuickItem *>(OpenPopups::layerOf(item));
}

// Whether a popup with this property lies over the item. It can have left the keyboard to the page, and has none before
// it has faded in.
bool isBehind(const QQuickItem *item, const char *property)
{
    if (popupAround(item))
        return false; // then the popup has the keyboard itself
    return std::ranges::any_of(OpenPopups::visibleIn(*item->window()), [property](const QQuickItem *popup) {
        return popup->parent()->property(property).toBool();
    });
}

bool isMenu(const QQuickItem *popup) // it is short, and people know it
{
    return popup->parent()->inherits("QQuickMenu");
}

// The uppermost one over the page that takes its clicks but not the keyboard
QQuickItem *popupWithoutKeys(const QQuickWindow &window)
{
    QQuickItem *top = nullptr;
    const QList<QQuickItem *> popups = OpenPopups::visibleIn(window);
    for (QQuickItem *popup : popups) {
        if (popup->parent()->property("modal").toBool())
            top = popup;
    }
    return top && !top->parent()->property("focus").toBool() ? top : nullptr;
}

bool isEnter(const QKeyEvent &key)
{
    return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
}

bool isPress(const QKeyEvent &key)
{
    return isEnter(key) || key.key() == Qt::Key_Space;
}

bool isLetter(const QKeyEvent &key)
{
    constexpr Qt::KeyboardModifiers altGr = Qt::ControlModifier | Qt::AltModifier; // as Windows reports it
    const bool isCommand = key.modifiers() & (altGr | Qt::MetaModifier) && !key.modifiers().testFlags(altGr);
    return !isCommand && !key.text().isEmpty() && key.text().at(0).isPrint();
}

bool isArrow(const QKeyEvent &key) // or Home or End
{
    return key.key() >= Qt::Key_Home && key.key() <= Qt::Key_Down;
}

// What changes a text or moves in it
bool isForText(const QKeyEvent &key)
{
    return isLetter(key) || isEnter(key) || key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Delete ||
           isArrow(key) || key.matches(QKeySequence::Paste);
}

int lengthOf(const QQuickItem *field)
{
    return field->property("length").toInt();
}

} // namespace

Letters::Letters(Clock &clock, QQuickWindow &window, OpenPopups &openPopups)
    : m_clock(clock), m_window(window), m_openPopups(openPopups)
{
    qGuiApp->installEventFilter(this);
    connect(&window, &QQuickWindow::activeFocusItemChanged, this, &Letters::watchFocus);
}

bool Letters::eventFilter(QObject *object, QEvent *event)
{
    const bool isWindow = object == &m_window;
    switch (event->type()) {
    case QEvent::KeyPress:
        return isWindow && takePress(static_cast<QKeyEvent &>(*event));
    case QEvent::KeyRelease:
        return isWindow && takeRelease(static_cast<QKeyEvent &>(*event));
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin:
        if (isWindow) {
            stopWriting();
            m_isWritingOver = false; // he looks at the screen
            forgetClosedPopups(); // none of them gives the keyboard to what gets it now
        }
        return false;
    case QEvent::InputMethod: {
        auto *item = qobject_cast<QQuickItem *>(object);
        return item && item->window() == &m_window && !m_isHandingOn &&
               takeText(item, static_cast<QInputMethodEvent &>(*event));
    }
    case QEvent::FocusIn:
        if (auto *item = qobject_cast<QQuickItem *>(object); m_isWritingOver && takesText(item))
            takeFocus(item, static_cast<QFocusEvent *>(event)->reason());
        return false;
    default:
        return false;
    }
}

void Letters::forgetClosedPopups()
{
    m_popups.removeIf([](const Popup &each) { return !each.item || !each.item->isVisible(); });
}

void Letters::watchFocus()
{
    forgetClosedPopups();
    QQuickItem *popup = popupAround(m_window.activeFocusItem());
    if (!popup || !popup->parent() || popupOf(popup))
        return;
    // One without `focus` gets the keyboard only when its user has gone into it.
    const bool isAsked = m_openPopups.isAsked(popup) || !popup->parent()->property("focus").toBool();
    m_popups << Popup{popup, m_clock.elapsed(), isAsked};
    connect(popup->parent(), SIGNAL(aboutToHide()), SLOT(noteClosing()));
    if (popup->parent()->property("endsWriting").toBool())
        m_isWritingOver = true;
}

// While it fades out, it can still be seen, but nobody reads any more what is written there.
void Letters::noteClosing()
{
    for (Popup &each : m_popups)
        each.isClosing |= each.item && each.item->parent() == sender();
}

// A popup that closes gives the keyboard back by itself, and so does the system when its user comes back to the window.
// After Esc the popup does it as if by Tab, so that buttons show where the keyboard is.
void Letters::takeFocus(QQuickItem *field, Qt::FocusReason reason)
{
    const bool isAsByTab = reason == Qt::TabFocusReason || reason == Qt::BacktabFocusReason;
    // Newer Qts tell no reason then.
    const bool isGivenBack = reason == Qt::PopupFocusReason || reason == Qt::ActiveWindowFocusReason ||
                             (reason == Qt::OtherFocusReason && std::ranges::any_of(m_popups, &Popup::isClosing));
    if (isAsByTab ? m_isTabbing : !isGivenBack) {
        m_isWritingOver = false;
        return;
    }
    const auto leave = [field] { field->setFocus(false); };
    QMetaObject::invokeMethod(field, leave, Qt::QueuedConnection); // the window is still at work on the focus
}

const Letters::Popup *Letters::popupOf(const QQuickItem *item) const
{
    const QQuickItem *popup = popupAround(item);
    const auto found = std::ranges::find_if(m_popups, [popup](const Popup &each) { return each.item == popup; });
    return popup && found != m_popups.end() ? &*found : nullptr;
}

bool Letters::isUnread(const QQuickItem *item, Clock::Duration limit) const
{
    const Popup *popup = popupOf(item);
    return popup && !popup->isAsked && m_clock.elapsed() - popup->since < limit && !isMenu(popup->item);
}

bool Letters::isGone() const
{
    const QQuickItem *item = m_run->item;
    if (!item || !item->isVisible() || !item->isEnabled() || item->property("addressee") != m_run->addressee)
        return true;
    const Popup *popup = popupOf(item);
    return popup && popup->isClosing;
}

void Letters::begin(QQuickItem *item)
{
    m_run = {item, item ? item->property("addressee") : QVariant()};
}

void Letters::stopWriting()
{
    m_run.reset();
    m_isAmidText = false;
}

void Letters::endAfterPause()
{
    if (m_run && m_clock.elapsed() - m_lastLetterAt >= aPause)
        m_run.reset();
    if (m_run && m_run->isSent && !isGone())
        m_run.reset();
}

// Why nobody gets the key, or null when somebody does.
const char *Letters::objection(const QKeyEvent &key) const
{
    if (m_run && isGone())
        return "the field for which its text was begun is gone";
    if (m_run)
        return isPress(key) && !takesText(m_run->item) ? "within a text it presses no button" : nullptr;
    const QQuickItem *item = m_window.activeFocusItem();
    if (!item || isField(item))
        return nullptr;
    if (isPress(key) && isUnread(item, m_isAmidText ? aThought : aPause))
        return "its dialog has opened by itself just now";
    const Popup *popup = popupOf(item);
    if (isPress(key) && popup && m_buttonAt && popup->since >= *m_buttonAt &&
        m_clock.elapsed() - *m_buttonAt < aGlance && !isMenu(popup->item))
        return "its dialog has just been opened by a key, which may have been pressed twice";
    if (isPress(key) && isBehind(item, "modal"))
        return "its button is behind a dialog";
    // Letters that have no effect here would be taken over by the page's field.
    if (m_isWritingOver && !isArrow(key) && !(isPress(key) && item->inherits("QQuickAbstractButton")))
        return "its text was begun for somebody else, and no field has been chosen since";
    return nullptr;
}

// What has opened by itself has left the keyboard to the page.
void Letters::enterPopup()
{
    if (popupAround(m_window.activeFocusItem()))
        return;
    if (const QQuickItem *popup = popupWithoutKeys(m_window))
        QMetaObject::invokeMethod(popup->parent(), "forceActiveFocus", Q_ARG(Qt::FocusReason, Qt::TabFocusReason));
}

// Tells the log once for a whole text.
void Letters::note(const char *objection)
{
    const Clock::Duration before = std::exchange(m_objectedAt, m_clock.elapsed());
    if (std::exchange(m_objection, objection) != objection || m_objectedAt - before > aThought)
        qCInfo(logLetters, "A key is ignored: %s", objection);
}

bool Letters::takePress(QKeyEvent &key)
{
    endAfterPause();
    QQuickItem *item = m_window.activeFocusItem();
    if (isField(item) && isBehind(item, "endsWriting")) {
        m_isWritingOver = true;
        item->setFocus(false);
        item = m_window.activeFocusItem();
    }
    const bool isEscape = key.key() == Qt::Key_Escape;
    m_isTabbing = key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab;
    if (isEscape || m_isTabbing) {
        stopWriting();
        if (m_isTabbing)
            enterPopup();
        const bool isTooSoon = isEscape && isUnread(item, aGlance); // sooner, as it answers nothing
        if (isTooSoon)
            qCInfo(logLetters, "Esc is ignored: its dialog has opened by itself just now");
        return isTooSoon;
    }
    if (!isForText(key))
        return false;
    const char *reason = objection(key);
    if (reason)
        note(reason);
    const bool isForNobody = reason;
    m_lastLetterAt = m_clock.elapsed();
    if (!m_run && isForNobody && !isPress(key))
        begin(nullptr); // nor does the space behind it press a button
    if (isForNobody)
        m_elsewhere.insert(key.key(), nullptr);
    else if (m_run && m_run->item != item)
        m_elsewhere.insert(key.key(), m_run->item);
    else
        m_elsewhere.remove(key.key());
    if (!isForNobody)
        write(m_run ? m_run->item.data() : m_window.activeFocusItem(), key);
    return true;
}

void Letters::write(QPointer<QQuickItem> item, QKeyEvent &key)
{
    const QPointer<QQuickItem> before = m_window.activeFocusItem();
    const bool wasField = isField(item);
    const int length = wasField ? lengthOf(item) : 0;
    if (isPress(key) && !takesText(item)) {
        m_buttonAt = m_clock.elapsed();
        m_openPopups.expect();
    }
    const Run sent{item, item ? item->property("addressee") : QVariant(), true};
    if (item && item == before && item->isVisible())
        static_cast<QObject &>(m_window).event(&key);
    else
        give(item, key);

    QQuickItem *now = m_window.activeFocusItem();
    const bool isLine = item && lengthOf(item) > length;
    const bool isSent = isEnter(key) && wasField && !isLine;
    if (wasField)
        m_isAmidText = !isSent;
    if (isSent) {
        m_run = sent;
    } else if (!m_run || now != before) {
        // It is the first letter, or was taken over by another field. Other keys only move the focus.
        m_run.reset();
        if (isLetter(key) && (takesText(now) || !isPress(key)))
            begin(now);
    }
}

// As the window does it: what a view has no use for goes to those around it.
void Letters::give(QQuickItem *item, QKeyEvent &key)
{
    while (item && !item->isVisible()) // it can keep the keyboard when it is hidden
        item = item->parentItem();
    for (QPointer<QQuickItem> each = item; each; each = each->parentItem()) {
        key.accept();
        QCoreApplication::sendEvent(each, &key);
        if (key.isAccepted() || !each)
            return;
    }
}

bool Letters::takeRelease(QKeyEvent &key)
{
    const auto found = m_elsewhere.constFind(key.key());
    if (found == m_elsewhere.cend())
        return false;
    const QPointer<QQuickItem> item = *found;
    if (!key.isAutoRepeat())
        m_elsewhere.erase(found);
    give(item, key);
    return true;
}

bool Letters::takeText(QQuickItem *item, const QInputMethodEvent &text)
{
    endAfterPause();
    if (text.commitString().isEmpty() && text.preeditString().isEmpty())
        return false;
    if (!m_run)
        begin(item);
    m_lastLetterAt = m_clock.elapsed();
    m_isAmidText = true;
    if (isGone() || m_run->item == item)
        return isGone();
    QInputMethodEvent same(text.preeditString(), text.attributes());
    same.setCommitString(text.commitString(), text.replacementStart(), text.replacementLength());
    m_isHandingOn = true;
    QCoreApplication::sendEvent(m_run->item, &same);
    m_isHandingOn = false;
    return true;
}
