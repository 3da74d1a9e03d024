// When the user goes back on the first page, asks whether he wants to end the program.
#pragma once

#include "base/AppWide.h"
#include "base/Task.h"

class Dialogs;

class ExitQuestion : public QObject, public AppWide<ExitQuestion>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    ExitQuestion(Dialogs &dialogs, std::function<void()> endProcess, QObject *parent = nullptr)
        : QObject(parent), m_dialogs(dialogs), m_endProcess(std::move(endProcess))
    {}

    Q_INVOKABLE void ask();

private:
    Dialogs &m_dialogs;
    const std::function<void()> m_endProcess;
    Scope m_flows;
};
