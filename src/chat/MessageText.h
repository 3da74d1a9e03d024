// Draws a chat text: from right to left, as rooms are laid out in every language, with emoji larger than letters, names
// as chips, and links underlined. Its width is that of its longest line, at most `maximumWidth`.
#pragma once

#include "chat/MessageRuns.h"

#include <QColor>
#include <QQuickItem>
#include <QTextLayout>

class MessageText : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER m_text NOTIFY changed REQUIRED)
    Q_PROPERTY(double maximumWidth MEMBER m_maximumWidth NOTIFY changed REQUIRED)
    // 0 shows all lines; otherwise the last one ends in an ellipsis
    Q_PROPERTY(int maximumLines MEMBER m_maximumLines NOTIFY changed)
    // Of lines shorter than the longest: AlignRight or AlignHCenter
    Q_PROPERTY(Qt::Alignment alignment MEMBER m_alignment NOTIFY changed)
    Q_PROPERTY(QFont font MEMBER m_font NOTIFY changed)
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed)
    Q_PROPERTY(QColor linkColor MEMBER m_linkColor NOTIFY changed)
    Q_PROPERTY(QString ownName MEMBER m_ownName NOTIFY changed)
    Q_PROPERTY(QStringList knownNames MEMBER m_knownNames NOTIFY changed) // the names that an "@" can mean
    Q_PROPERTY(bool clickableLinks MEMBER m_clickableLinks NOTIFY changed)
    Q_PROPERTY(bool largeEmoji MEMBER m_largeEmoji NOTIFY changed) // a single emoji is drawn twice as large

public:
    explicit MessageText(QQuickItem *parent = nullptr);

    void paint(QPainter *painter) const;

Q_SIGNALS:
    void changed();
    void linkActivated(const QString &link);

protected:
    void componentComplete() override;
    void updatePolish() override;
    void itemChange(ItemChange change, const ItemChangeData &value) override;
    QSGNode *updatePaintNode(QSGNode *node, UpdatePaintNodeData *data) override;
    void hoverMoveEvent(QHoverEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    // A part of the text that is drawn or clicked differently.
    struct Span {
        MessageRun run;
        int start;
        int end;
    };

    void readRuns();
    void layOut();
    int breakLines();
    QRectF boxOf(const Span &span, const QTextLine &line) const;
    QString linkAt(const QPointF &point) const;

    QString m_text;
    double m_maximumWidth = 0;
    int m_maximumLines = 0;
    Qt::Alignment m_alignment = Qt::AlignRight;
    QFont m_font;
    QColor m_color;
    QColor m_linkColor;
    QString m_ownName;
    QStringList m_knownNames;
    bool m_clickableLinks = true;
    bool m_largeEmoji = true;

    QTextLayout m_layout;
    QList<Span> m_spans;
    QString m_pressedLink;
};
