// Fills a TextEdit with an answer of the assistant, and draws the boxes behind code and the bars beside quotes.
//
// The answer is first formatted in a document of its own, because the field's document would load the answer's
// pictures from wherever they lie.
#pragma once

#include "activities/AnswerStyle.h"

#include <QPointer>
#include <QQuickItem>

class AnswerText : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *field MEMBER m_field NOTIFY changed REQUIRED) // a TextEdit for rich text
    Q_PROPERTY(QString text MEMBER m_text NOTIFY changed REQUIRED)
    Q_PROPERTY(QFont font MEMBER m_font NOTIFY changed)
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)
    Q_PROPERTY(bool isDark MEMBER m_isDark NOTIFY changed)
    Q_PROPERTY(double maximumWidth MEMBER m_maximumWidth NOTIFY changed REQUIRED)
    // The width of the longest line, at most `maximumWidth`
    Q_PROPERTY(double neededWidth READ neededWidth NOTIFY measured)

public:
    explicit AnswerText(QQuickItem *parent = nullptr);

    double neededWidth() const { return m_neededWidth; }

    // The view calls it in the field's `Component.onCompleted`. Any earlier, and the field would delete the text again;
    // any later, and a list would have placed its rows without the text's height.
    Q_INVOKABLE void begin();

Q_SIGNALS:
    void changed();
    void measured();

protected:
    void updatePolish() override { show(); }
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *data) override;

private:
    QTextDocument *document() const; // of the field
    void show();
    void measure(QTextDocument &answer);

    bool m_isStale = true;
    QPointer<QQuickItem> m_field;
    QString m_text;
    QFont m_font;
    QColor m_color;
    bool m_isDark = false;
    double m_maximumWidth = 0;
    double m_neededWidth = 0;
    QString m_measuredText;
};
