// Turns an answer of the assistant into formatted text.
//
// Arabic answers run from right to left. English and French ones don't, because their full stops and lists
// would stand at the wrong end.
#pragma once

#include <QColor>
#include <QFont>
#include <QRectF>
#include <QTextDocument>

struct AnswerStyle {
    QFont font; // for paragraphs; its size must be given in pixels
    QColor color;
    bool isDark = false;

    QColor faint(float share) const;
    QColor codeGround() const { return isDark ? 0x3A3A3A : 0xECEFF1; }
};

// Fills an empty document with the answer. HTML is shown as text, pictures are replaced by their description, and
// only links to web pages work.
void readAnswer(QTextDocument &answer, const QString &markdown, const AnswerStyle &style);

// A coloured area behind the text: the box of a piece of code, or the bar beside a quote.
struct AnswerMark {
    QRectF box;
    QColor color;
};
QList<AnswerMark> answerMarks(const QTextDocument &answer, const AnswerStyle &style);
