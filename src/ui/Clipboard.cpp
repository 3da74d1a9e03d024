#include "Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>

void Clipboard::copy(const QString &text, const QString &noticeKey)
{
    QGuiApplication::clipboard()->setText(text);
    m_ui.tell(noticeKey, {}, std::chrono::seconds(1));
}
