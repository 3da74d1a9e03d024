#include "Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>

void Clipboard::forget()
{
    QClipboard &clipboard = *QGuiApplication::clipboard();
    if (clipboard.ownsClipboard())
        clipboard.clear();
    if (clipboard.ownsSelection()) // on Linux, the middle button pastes what was last selected
        clipboard.clear(QClipboard::Selection);
}

void Clipboard::copy(const QString &text, const QString &noticeKey)
{
    QGuiApplication::clipboard()->setText(text);
    m_ui.tell(noticeKey, {}, std::chrono::seconds(1));
}
