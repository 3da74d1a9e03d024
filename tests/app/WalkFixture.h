// What the tests that walk through the whole program share.
#pragma once

#include "Walk.h"

class WalkFixture : public QObject
{
    Q_OBJECT

public:
    static void initMain(); // Qt Test calls it first of all

protected:
    explicit WalkFixture(const QStringList &serviceOptions = {}) : m_service(serviceOptions) {}

    static void addLooks(); // rows of a table: QFETCH(Look, look)
    static void addLargeAndSmall(); // the same, with one of them in a small window
    static void addSizes(); // the same with small windows and French, where a view may get too narrow

    DevService m_service;

private Q_SLOTS:
    void cleanup();
};
