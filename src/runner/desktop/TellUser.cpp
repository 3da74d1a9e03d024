#include "runner/Message.h"

#include <QGuiApplication>
#include <QIcon>
#include <QKeyEvent>
#include <QPainter>
#include <QPalette>
#include <QRasterWindow>

namespace {

// A text and a button. The toolkit's own dialogs would have to be loaded at every start.
class MessageWindow : public QRasterWindow
{
public:
    explicit MessageWindow(const QString &text) : m_text(text)
    {
        setFlags(Qt::Dialog);
        setTitle(QStringLiteral("Tavu"));
        setIcon(QIcon(QStringLiteral(":/runner/tavu.ico")));
        resize(440, 180);
        setMinimumSize(size());
        setMaximumSize(size());
    }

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
        painter.drawText(QRectF(24, 16, width() - 48, height() - 80), m_text, centred);

        painter.setPen(Qt::NoPen);
        painter.setBrush(palette.highlight());
        painter.drawRoundedRect(button(), 8, 8);
        painter.setPen(palette.highlightedText().color());
        painter.drawText(button(), Qt::AlignCenter, QStringLiteral("OK"));
    }

    void mouseReleaseEvent(QMouseEvent *event) override
    {
        if (button().contains(event->pos()))
            close();
    }

    void keyPressEvent(QKeyEvent *event) override
    {
        if (QList{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Space, Qt::Key_Escape}.contains(event->key()))
            close();
    }

private:
    QRect button() const { return {width() / 2 - 55, height() - 56, 110, 36}; }

    QString m_text;
};

} // namespace

void runner::tellUser(const Message &message)
{
    static char program[] = "tavu_app";
    static char *arguments[] = {program, nullptr};
    static int count = 1;
    if (!qGuiApp) // the application makes it, when it gets that far
        new QGuiApplication(count, arguments);
    const auto text = message.in(QLocale::system().name().toStdString());
    MessageWindow window(QString::fromUtf16(text.data(), qsizetype(text.size())));
    window.show();
    QGuiApplication::exec();
}
