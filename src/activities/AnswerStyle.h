// How an answer of the assistant looks.
//
// It stands from right to left, but one in English or French doesn't: its full stops and lists would be at the wrong end.
#pragma once

#include <QColor>
#include <QFont>
#include <QRectF>
#include <QTextDocument>

struct AnswerStyle {
    QFont font; // of its paragraphs, with a size in pixels
    QColor color;
    bool isDark = false;

    QColor faint(float share) const;
    QColor codeGround() const { return isDark ? 0x3A3A3A : 0xECEFF1; }
};

// Fills an empty document. HTML stays text, pictures are told by their words only, and links lead to the web or nowhere.
void readAnswer(QTextDocument &answer, const QString &markdown, const AnswerStyle &style);

// What lies behind the text where it is laid out: boxes of code, and bars beside quotes.
struct AnswerMark {
    QRectF box;
    QColor color;
};
QList<AnswerMark> answerMarks(const QTextDocument &answer, const AnswerStyle &style);
