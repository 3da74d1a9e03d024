#include "AnswerText.h"

#include <QAbstractTextDocumentLayout>
#include <QQuickTextDocument>
#include <QQuickWindow>
#include <QSGRectangleNode>
#include <QTextDocumentFragment>

#include <cmath>

AnswerText::AnswerText(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    connect(this, &AnswerText::changed, this, [this] {
        m_isStale = true;
        polish();
    });
    connect(this, &QQuickItem::widthChanged, this, [this] { update(); });
}

void AnswerText::begin()
{
    QTextDocument *shown = document();
    shown->setUndoRedoEnabled(false);
    connect(shown->documentLayout(), &QAbstractTextDocumentLayout::update, this, [this] { update(); });
    show();
}

QTextDocument *AnswerText::document() const
{
    return m_field->property("textDocument").value<QQuickTextDocument *>()->textDocument();
}

void AnswerText::show()
{
    if (!isComponentComplete() || !m_field || m_maximumWidth <= 0 || !std::exchange(m_isStale, false))
        return;
    QTextDocument answer;
    readAnswer(answer, m_text, {m_font, m_color, m_isDark});
    measure(answer);

    // The text is replaced while the answer grows, so the user's selection has to be restored.
    const int start = m_field->property("selectionStart").toInt();
    const int end = m_field->property("selectionEnd").toInt();
    QTextDocument *shown = document();
    shown->setIndentWidth(answer.indentWidth());
    QTextCursor all(shown);
    all.beginEditBlock(); // the text is laid out once at the end, not after each change
    all.select(QTextCursor::Document);
    all.insertFragment(QTextDocumentFragment(&answer));
    all.endEditBlock();
    if (start < end)
        QMetaObject::invokeMethod(m_field, "select", Q_ARG(int, start), Q_ARG(int, end));
    update();
}

// Measuring is slow, as it lays out the whole text. An answer that grows and already fills the width can't get
// narrower, so it isn't measured again.
void AnswerText::measure(QTextDocument &answer)
{
    const bool hasGrown = m_text.size() > m_measuredText.size() && m_text.startsWith(m_measuredText);
    const double needed = hasGrown && m_neededWidth >= m_maximumWidth ? m_maximumWidth : std::ceil(answer.idealWidth());
    m_measuredText = m_text;
    m_neededWidth = std::min(needed, m_maximumWidth);
    Q_EMIT measured();
}

QSGNode *AnswerText::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    delete old;
    auto *boxes = new QSGNode;
    for (const AnswerMark &mark : answerMarks(*document(), {m_font, m_color, m_isDark})) {
        QSGRectangleNode *box = window()->createRectangleNode();
        box->setRect(mark.box);
        box->setColor(mark.color);
        boxes->appendChildNode(box);
    }
    return boxes;
}
