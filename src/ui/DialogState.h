// What a dialog shows and changes, made for that one opening. The dialog owns it from the moment it opens: its views
// still use the state while they fade out, after the flow that asked has its answer.
//
//     co_await DialogState::show(m_ui, "PermissionEditorDialog", "editor", std::make_unique<PermissionEditor>(...));
//
//     AppDialog {
//         required property PermissionEditor editor
//         onAboutToShow: editor.setOwner(dialog)
//
// What the user has sent goes through although he closes the dialog meanwhile: a state that isSending() stays until that
// is done, and tells him how it ended.
#pragma once

#include "ui/Ui.h"

#include <memory>

class DialogState : public QObject
{
    Q_OBJECT
    QML_ANONYMOUS

public:
    // `name` is the view's property for the state.
    static Task<std::optional<QVariant>> show(const Ui &ui, QString view, QString name,
                                              std::unique_ptr<DialogState> state);

    // From now on `dialog` owns it.
    Q_INVOKABLE void setOwner(QObject *dialog);

    virtual bool isSending() const { return false; }

protected:
    bool isClosed() const { return m_staying.isRunning(); } // the user reads what it tells only in notices

private:
    Task<> stayWhileSending();

    std::optional<const Ui> m_ui;
    Scope m_staying;
};
