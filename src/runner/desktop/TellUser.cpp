/*
 * Shows a small window with a message and buttons, and blocks until the user has answered or
 * closed it. tellUser() and askUser() both go through show(), which picks the text for the
 * system's language and runs Qt's event loop until the window closes. The window paints its
 * buttons itself, and painting and mouse clicks share the rectangles from button(). The first
 * answer means agreement; every other way out leaves `hasAgreed` false.
 */
#include "runner/Message.h"

#include <QGuiApplication>
#include <QIcon>
#include <QKeyEvent>
#include <QPainter>
#include <QPalette>
#include <QRasterWindow>

namespace {

const runner::Message yes{u"نعم", u"Yes", u"Oui"};
const runner::Message no{u"لا", u"No", u"Non"};

QString inSystemLanguage(const runner::Message &message)
{
    const auto text = message.in(QLocale::system().name().toStdString());
    return QString::fromUtf16(text.data(), qsizetype(text.size()));
}

// A window with a text and buttons. Qt's own dialogs would have to be loaded at every start.
class MessageWindow : public QRasterWindow
{
public:
    MessageWindow(const QString &text, const QStringList &answers) : m_text(text), m_answers(answers)
    {
        setFlags(Qt::Dialog);
        setTitle(QStringLiteral("Tavu"));
        setIcon(QIcon(QStringLiteral(":/runner/tavu.ico")));
        resize(440, 180);
        // Equal limits keep the user from resizing the window.
        setMinimumSize(size());
        setMaximumSize(size());
    }

    bool hasAgreed = false;

protected:
    void paintEvent(QPaintEvent *) override
    {
        const QPalette palette = QGuiApplication::palette();
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.fillRect(QRect({}, size()), palette.window());
        painter.setPen(palette.windowText().color());
        QTextOption centred(Qt::AlignCenter);
        centred.setTextDirection(m_text.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight);
        // At 440 by 180 the text gets 392 by 100 and ends at y = 116, 8 above the buttons.
        painter.drawText(QRectF(24, 16, width() - 48, height() - 80), m_text, centred);

        for (int i = 0; i < m_answers.size(); ++i) {
            painter.setPen(Qt::NoPen);
            painter.setBrush(i == 0 ? palette.highlight() : palette.button());
            painter.drawRoundedRect(button(i), 8, 8);
            painter.setPen((i == 0 ? palette.highlightedText() : palette.buttonText()).color());
            painter.drawText(button(i), Qt::AlignCenter, m_answers[i]);
        }
    }

    void mouseReleaseEvent(QMouseEvent *event) override
    {
        for (int i = 0; i < m_answers.size(); ++i) {
            if (button(i).contains(event->pos()))
                answer(i);
        }
    }

    void keyPressEvent(QKeyEvent *event) override
    {
        // Escape leaves `hasAgreed` as it is, so it counts as a refusal. The other keys choose the
        // highlighted first answer.
        if (event->key() == Qt::Key_Escape)
            close();
        else if (QList{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Space}.contains(event->key()))
            answer(0);
    }

private:
    void answer(int index)
    {
        hasAgreed = index == 0;
        close();
    }

    // The button's place: each is 110 wide, with 12 between them. They are counted in the direction of reading.
    QRect button(int index) const
    {
        const int count = int(m_answers.size());
        const int place = m_text.isRightToLeft() ? count - 1 - index : index;
        // Centres the row: two buttons take 2 * 122 - 12 = 232 of 440, so they start at x = 104
        // and 226. In a right-to-left text the first answer gets place 1, at 226.
        return {(width() - count * 122 + 12) / 2 + place * 122, height() - 56, 110, 36};
    }

    const QString m_text;
    const QStringList m_answers;
};

bool show(const runner::Message &message, const QStringList &answers)
{
    // Static, because QGuiApplication keeps references to the count and the arguments for as long
    // as it lives. It is never deleted here, so a later call finds it again.
    static char program[] = "tavu_app";
    static char *arguments[] = {program, nullptr};
    static int count = 1;
    if (!qGuiApp) // the application makes one, but the program may not have got that far
        new QGuiApplication(count, arguments);
    MessageWindow window(inSystemLanguage(message), answers);
    window.show();
    QGuiApplication::exec();
    return window.hasAgreed;
}

} // namespace

void runner::tellUser(const Message &message)
{
    show(message, {QStringLiteral("OK")});
}

bool runner::askUser(const Message &question)
{
    return show(question, {inSystemLanguage(yes), inSystemLanguage(no)});
}
