// Golden circles that fall once, for the winner of a quiz.
#pragma once

#include "ui/Particles.h"

class CompetitionConfettiBurst : public Particles
{
    Q_OBJECT
    QML_ELEMENT

public:
    explicit CompetitionConfettiBurst(QQuickItem *parent = nullptr);
};
