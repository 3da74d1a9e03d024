// The strongly blurred picture behind somebody's name, with round upper corners.
#pragma once

#include "ui/Pictures.h"

#include <QQuickPaintedItem>

class SoftCover : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString address READ address WRITE setAddress NOTIFY changed)
    Q_PROPERTY(double radius MEMBER m_radius NOTIFY changed)
    Q_PROPERTY(QColor color MEMBER m_color NOTIFY changed) // shown until the picture is loaded

public:
    explicit SoftCover(QQuickItem *parent = nullptr);

    QString address() const { return m_address; }
    void setAddress(const QString &address);
    void paint(QPainter *painter) override;

Q_SIGNALS:
    void changed();

private:
    Task<> load();

    QString m_address;
    double m_radius = 0;
    QColor m_color;
    QImage m_image;
    Scope m_loading;
};
