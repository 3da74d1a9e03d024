// One entry of a menu: how it looks, and what choosing it does.
#pragma once

#include "ui/Ui.h"

struct MenuAction {
    QString icon = {};
    QColor color = {};
    QString text = {}; // its key, or a name that is shown as it stands
    std::function<void()> run = {};
    bool isOffered = true;
    bool isReady = true; // else it is shown grey and can't be chosen yet
    bool isActive = false; // it is in force now, and choosing it ends that
    QString id = text;

    // The entry that opens another feature's door. It isn't offered while the door is closed for these values. `text`
    // replaces the door's own wording.
    static MenuAction door(const Ui &ui, const QString &name, const QVariantMap &values = {}, const QString &text = {});
};
