/*
 * Fills a card's lists with maps whose values are found by their keys. Badges and facts share the
 * form that chip() makes, and the method that adds one decides whether it is tinted or a code.
 * Entries have a form of their own.
 */
#include "CardContent.h"

static QVariantMap chip(const QString &icon, const QString &text, const QColor &color, bool isTinted, bool isCode)
{
    return {{"icon", icon}, {"text", text}, {"color", color}, {"isTinted", isTinted}, {"isCode", isCode}};
}

void CardContent::addBadge(const QString &text, const QColor &color)
{
    badges << chip({}, text, color, true, false);
}

void CardContent::addFact(const QString &icon, const QString &text, const QColor &color)
{
    if (!text.isEmpty())
        facts << chip(icon, text, color, false, false);
}

void CardContent::addSign(const QString &icon)
{
    // Appended directly, as addFact() would drop it for its empty text.
    facts << chip(icon, {}, {}, false, false);
}

void CardContent::addChip(const QString &text, const QColor &color)
{
    facts << chip({}, text, color, true, false);
}

void CardContent::addCode(const QString &icon, const QString &text, const QColor &color)
{
    facts << chip(icon, text, color, true, true);
}

void CardContent::addCodeToFact(const QString &icon, const QString &text, const QColor &color)
{
    // The list holds the map inside a QVariant, so it is taken out, extended and put back. A fact
    // must have been added before: takeLast() needs a list that isn't empty.
    QVariantMap fact = facts.takeLast().toMap();
    fact.insert("code", chip(icon, text, color, true, true));
    facts << fact;
}

void CardContent::addEntry(const QString &id, const QString &icon, const QString &text, const QColor &color)
{
    entries << QVariantMap{{"id", id}, {"icon", icon}, {"text", text}, {"iconColor", color}};
}
