/*
 * Keeps to one question at a time: going back again meanwhile changes nothing.
 */
#include "ExitQuestion.h"

#include "ui/Dialogs.h"

void ExitQuestion::ask()
{
    if (m_flows.isRunning())
        return;
    m_flows.run([this]() -> Task<> {
        const bool exit = co_await m_dialogs.confirm("ExitDialog");
        if (exit)
            m_endProcess();
    });
}
