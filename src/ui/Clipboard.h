// Copies texts, and tells the user that it did.
#pragma once

#include "ui/Ui.h"

class Clipboard : public QObject, public AppWide<Clipboard>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    explicit Clipboard(const Ui &ui) : m_ui(ui) {}

    Q_INVOKABLE void copy(const QString &text, const QString &noticeKey);

    // Takes back what was copied in this program, also from its fields. What others have copied stays.
    static void forget();

private:
    const Ui &m_ui;
};
