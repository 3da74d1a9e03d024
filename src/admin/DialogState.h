// What one dialog shows and changes while it is open. The dialog becomes its owner and deletes it, because its views
// still use the state while the dialog fades out.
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
    // Opens the dialog `view` and gives it `state` as its property `name`. The dialog deletes the state.
    static Task<std::optional<QVariant>> show(const Ui &ui, QString view, QString name, DialogState *state);

    Q_INVOKABLE void goWith(QObject *dialog) { setParent(dialog); }
};
