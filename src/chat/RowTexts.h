// Prepares the texts of the chat's rows for drawing.
#pragma once

#include "room/ChatMessage.h"

struct SystemTextPart {
    bool highlighted = false; // it is a name
    QString text = {};

    bool operator==(const SystemTextPart &) const = default;
};

// Splits "Ali joined the room", so that names can be highlighted.
QList<SystemTextPart> splitSystemText(const QString &text);

class RowTexts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    // For Text.StyledText. What people have written in it is escaped.
    Q_INVOKABLE static QString systemText(const QString &text);
    // For Text.RichText. The emoji in the room's greeting are enlarged.
    Q_INVOKABLE static QString welcomeText(const QString &text);

    // Keeps each line in the direction of its own language. Otherwise the first line decides, and the full stop of an
    // English sentence below an Arabic one stands before it.
    Q_INVOKABLE static QString linesApart(const QString &text);

    // Whether the text is so long that only its beginning is shown at first.
    Q_INVOKABLE static bool isLong(const QString &text) { return text.size() > 200 || text.count(u'\n') >= 3; }
};
