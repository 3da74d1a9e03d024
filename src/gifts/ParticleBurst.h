// Confetti that falls over the room while a large gift is celebrated.
#pragma once

#include "ui/Particles.h"

class ParticleBurst : public Particles
{
    Q_OBJECT
    QML_ELEMENT
    // The confetti fades soon after its start, so that it doesn't hide the gift.
    Q_PROPERTY(bool fades MEMBER m_fades NOTIFY changed)

public:
    explicit ParticleBurst(QQuickItem *parent = nullptr);

Q_SIGNALS:
    void changed();

protected:
    double strength(Clock::Duration time) const override;

private:
    bool m_fades = false;
};
