// Confetti for a win on the lucky wheel. It falls over the whole window, or bursts out of the card with the result.
#pragma once

#include "ui/Particles.h"

class WheelConfettiPainter : public Particles
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Style style READ style WRITE setStyle NOTIFY changed)

public:
    enum Style { ScreenBackdrop, ModalBurst };
    Q_ENUM(Style)

    explicit WheelConfettiPainter(QQuickItem *parent = nullptr);

    Style style() const { return m_style; }
    void setStyle(Style style);

Q_SIGNALS:
    void changed();

private:
    Style m_style = ScreenBackdrop;
};
