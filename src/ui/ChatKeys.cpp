#include "ChatKeys.h"

#include "base/ChatText.h"
#include "base/Translations.h"
#include "ui/CopiedPicture.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QQuickTextDocument>
#include <QQuickWindow>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QTextOption>

namespace {

// Qt has one name for both; X11 and Windows tell them apart.
bool isRightShift(const QKeyEvent &key)
{
    return key.nativeVirtualKey() == 0xFFE2 || key.nativeScanCode() == 0x36;
}

bool isForText(const QKeyEvent &key)
{
    if (key.matches(QKeySequence::Paste))
        return true;
    constexpr Qt::KeyboardModifiers altGr = Qt::ControlModifier | Qt::AltModifier; // as Windows reports it
    const bool isCommand = key.modifiers() & (altGr | Qt::MetaModifier) && !key.modifiers().testFlags(altGr);
    if (isCommand)
        return false;
    const bool isLetter = !key.text().isEmpty() && key.text().at(0).isPrint();
    return isLetter || key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
}

// Where a key is on the keyboard. Its name changes with Shift, so it can't tell which key is released.
quint32 place(const QKeyEvent &key)
{
    return key.nativeScanCode() ? key.nativeScanCode() : quint32(key.key());
}

} // namespace

ChatKeys::ChatKeys(QObject *parent) : QObject(parent)
{
    connect(&Translations::present(), &Translations::localeChanged, this, &ChatKeys::setDirection);
}

bool ChatKeys::isRightToLeft() const
{
    return m_rightToLeft.value_or(Translations::present().isRightToLeft());
}

void ChatKeys::setRightToLeft(bool is)
{
    m_rightToLeft = is;
    setDirection();
}

bool ChatKeys::hasPicture() const
{
    return m_takesPictures && CopiedPicture::isAmong(CopiedPicture::kindsAtHand()).value_or(false);
}

void ChatKeys::setField(QQuickItem *field)
{
    if (m_field == field)
        return;
    if (m_field) {
        m_field->removeEventFilter(this);
        disconnect(m_field, nullptr, this, nullptr);
    }
    m_field = field;
    if (m_field) {
        m_field->installEventFilter(this);
        // Queued: the caret is moved only after this signal.
        connect(m_field, SIGNAL(textChanged()), this, SLOT(replaceEmoticon()), Qt::QueuedConnection);
        connect(m_field, SIGNAL(textChanged()), this, SLOT(turnText()), Qt::QueuedConnection);
    }
    setDirection();
    Q_EMIT fieldChanged();
}

void ChatKeys::setAround(QQuickItem *around)
{
    if (m_around == around)
        return;
    if (m_around)
        m_around->removeEventFilter(this);
    m_around = around;
    if (m_around)
        m_around->installEventFilter(this);
    Q_EMIT fieldChanged();
}

bool ChatKeys::takeOver(QKeyEvent &key)
{
    if (!isForText(key) || !m_field || !m_field->isVisible() || m_field->hasActiveFocus())
        return false;
    const QQuickItem *writer = m_field->window()->activeFocusItem();
    if (writer && writer->isVisible() && writer->flags().testFlag(QQuickItem::ItemAcceptsInputMethod))
        return false; // another text field has the focus, and didn't want this key
    m_field->forceActiveFocus();
    QCoreApplication::sendEvent(m_field, &key);
    key.accept();
    return true;
}

bool ChatKeys::eventFilter(QObject *item, QEvent *event)
{
    if (item != m_field)
        return event->type() == QEvent::KeyPress && takeOver(static_cast<QKeyEvent &>(*event));
    if (event->type() == QEvent::FocusOut) {
        m_heldKeys.clear();
        m_nextDirection.reset();
    }
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease)
        return QObject::eventFilter(item, event);
    const auto &key = static_cast<const QKeyEvent &>(*event);
    if (event->type() == QEvent::KeyRelease) {
        m_heldKeys.remove(place(key));
        if (const auto direction = std::exchange(m_nextDirection, {})) {
            m_isTurned = true;
            setRightToLeft(*direction);
            turnText();
        }
        return false;
    }
    m_nextDirection.reset();
    replaceEmoticon(); // for the key before, when the next one comes before the queued call
    if (handlePress(key)) {
        event->accept();
        return true;
    }
    if (key.key() != Qt::Key_Control && key.key() != Qt::Key_Shift)
        m_heldKeys.insert(place(key));
    return false;
}

bool ChatKeys::handlePress(const QKeyEvent &key)
{
    // Where a language that runs from right to left is installed, Windows' Qt sends one of these for Ctrl+Shift, just
    // before the first of the two is released.
    if (key.key() == Qt::Key_Direction_L || key.key() == Qt::Key_Direction_R) {
        m_nextDirection = key.key() == Qt::Key_Direction_R;
        return true;
    }
    if (key.key() == Qt::Key_Shift && key.modifiers() & Qt::ControlModifier && m_heldKeys.isEmpty()) {
        m_nextDirection = isRightShift(key);
        return true;
    }
    if (key.key() == Qt::Key_Control && key.modifiers() & Qt::ShiftModifier && m_heldKeys.isEmpty()) {
        m_nextDirection = !isRightToLeft(); // which Shift is down can't be told any more
        return true;
    }
    if (key.matches(QKeySequence::Paste)) {
        const QStringList kinds = CopiedPicture::kindsAtHand();
        const auto isPicture =
            m_takesPictures || kinds.isEmpty() ? CopiedPicture::isAmong(kinds) : std::optional(false);
        if (isPicture.value_or(false))
            Q_EMIT picturePasted();
        return isPicture.value_or(true); // the field would ask a program that hangs once more
    }
    if ((key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) && !(key.modifiers() & Qt::ShiftModifier)) {
        if (!key.isAutoRepeat())
            Q_EMIT submitted();
        return true;
    }
    return false;
}

QTextDocument *ChatKeys::document() const
{
    const auto *holder = m_field ? m_field->property("textDocument").value<QQuickTextDocument *>() : nullptr;
    return holder ? holder->textDocument() : nullptr;
}

void ChatKeys::forgetEdits()
{
    if (QTextDocument *text = document())
        text->clearUndoRedoStacks();
}

void ChatKeys::setDirection()
{
    QTextDocument *text = document();
    const bool hasText = text && !text->isEmpty();
    if (hasText) { // an empty one follows the keyboard, see MessageField.qml
        QTextOption option = text->defaultTextOption();
        option.setTextDirection(isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight);
        text->setDefaultTextOption(option);
    }
    Q_EMIT directionChanged();
}

// Qt's field sets the direction of its whole text anew by the first letter, so each paragraph has its own. It is read
// by that for the sides, too.
void ChatKeys::turnText()
{
    QTextDocument *text = document();
    if (!text || !m_isTurned)
        return;
    QTextBlockFormat format;
    format.setLayoutDirection(isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight);
    format.setAlignment((isRightToLeft() ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignAbsolute);
    const QTextBlock first = text->begin(), last = text->lastBlock();
    const auto isRight = [&](const QTextBlock &block) {
        return block.blockFormat().layoutDirection() == format.layoutDirection();
    };
    if (isRight(first) && isRight(last))
        return;
    QTextCursor all(text);
    all.select(QTextCursor::Document);
    all.mergeBlockFormat(format);
    if (m_field->property("selectionStart") != m_field->property("selectionEnd"))
        return;
    const QVariant caret = m_field->property("cursorPosition"); // it would stay where the text was before
    m_field->setProperty("cursorPosition", caret.toInt() > 0 ? 0 : m_field->property("length").toInt());
    m_field->setProperty("cursorPosition", caret);
}

void ChatKeys::replaceEmoticon()
{
    if (!m_makesEmoji || !m_field || m_field->property("selectionStart") != m_field->property("selectionEnd"))
        return;
    const int caret = m_field->property("cursorPosition").toInt();
    const auto emoticon = emoticonBefore(m_field->property("text").toString(), caret);
    if (!emoticon)
        return;
    const int start = caret - emoticon->length;
    QMetaObject::invokeMethod(m_field, "remove", Q_ARG(int, start), Q_ARG(int, caret));
    QMetaObject::invokeMethod(m_field, "insert", Q_ARG(int, start), Q_ARG(QString, emoticon->emoji));
}
