// The base of all tests that use the whole program (see Walk.h).
#pragma once

#include "Walk.h"

class WalkFixture : public QObject
{
    Q_OBJECT

public:
    static void initMain(); // called by Qt Test before anything else

protected:
    explicit WalkFixture(const QStringList &serviceOptions = {});

    static void addLooks(); // rows of a table: QFETCH(Look, look)
    static void addLargeAndSmall(); // the same, with one of them in a small window
    static void addSizes(); // the same with small windows and in French, whose texts need most space

    DevService m_service;

private Q_SLOTS:
    void cleanup();
};
