// The control panel of a room, opened by somebody of its staff. The test plays the service.
#pragma once

#include "AdminWorld.h"
#include "admin/AdminPanel.h"
#include "admin/AdminPanelDoor.h"
#include "support/ScriptedFilePicker.h"
#include "ui/CardRows.h"

// Unless the test says otherwise, the user is the room's owner, whose role is called root.
struct PanelWorld : AdminWorld {
    explicit PanelWorld(const QJsonObject &grant = grantOf(roles::root), const QJsonObject &dashboard = {})
        : AdminWorld(grant)
    {
        texts.setLocale("en");
        show(dashboard);
        openers.open("admin_panel");
        panel = dialogs.latest["panel"].value<AdminPanel *>();
    }

    void show(const QJsonObject &dashboard)
    {
        replies["get_admin_dashboard"] = dashboard;
        replies["get_admin_dashboard"].insert("success", true);
    }

    // The names on the cards of the open tab, list by list.
    QStringList lists() const
    {
        QObject *tab = panel->content();
        QList<CardRows *> all;
        const QVariantList pages = tab->property("pages").toList();
        for (const QVariant &page : pages)
            all << page.toMap()["rows"].value<CardRows *>();
        if (pages.isEmpty())
            all << tab->property("rows").value<CardRows *>();
        QStringList lists;
        for (const CardRows *rows : std::as_const(all)) {
            QStringList names;
            for (int row = 0; row < rows->count(); ++row)
                names << card(*rows, row).name;
            lists << names.join(u',');
        }
        return lists;
    }

    static CardContent card(const CardRows &rows, int row)
    {
        return rows.data(rows.index(row, 0), CardRows::Card).value<CardContent>();
    }

    CardRows &rows(int page = 0) const
    {
        QObject *tab = panel->content();
        const QVariantList pages = tab->property("pages").toList();
        const QVariant rows = pages.isEmpty() ? tab->property("rows") : pages[page].toMap()["rows"];
        return *rows.value<CardRows *>();
    }

    static QStringList facts(const CardContent &card)
    {
        QStringList texts;
        for (const QVariant &fact : card.facts)
            texts << fact.toMap()["text"].toString();
        return texts;
    }

    ScriptedFilePicker files;
    AdminPanelDoor adminPanelDoor{ui, api, room, files};
    AdminPanel *panel = nullptr;
};

inline QJsonObject json(const QByteArray &text)
{
    return decodeJson(text).toObject();
}
