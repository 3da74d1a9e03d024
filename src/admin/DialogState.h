// What a dialog shows and changes, made for that one opening. The dialog takes it along, as its views use it while they fade
// out after the answer.
//
//     AppDialog {
//         required property PermissionEditor editor
//         onAboutToShow: editor.goWith(dialog)
#pragma once

#include "ui/Ui.h"

class DialogState : public QObject
{
    Q_OBJECT

public:
    // Takes the state over. `name` is the view's property for it.
    static Task<std::optional<QVariant>> show(const Ui &ui, QString view, QString name, DialogState *state);

    Q_INVOKABLE void goWith(QObject *dialog) { setParent(dialog); }
};
