/*
 * Asks the user whether his own or the others' values win where both changed the same ones, and
 * returns the merged form. The question lists the contested values by name. If the form's view is
 * gone, it first waits until the user is free, and a change of account during that wait settles
 * the matter without him.
 */
#include "ContestedValues.h"

Task<std::optional<QJsonObject>> askWhose(Ui ui, FormMerge form, QHash<QString, QString> names, QPointer<QObject> view)
{
    QStringList what;
    for (const QString &key : form.contested())
        what << "• " + ui.text(names.value(key));
    const Question question{.title = "admin.contested_title",
                            .text = "admin.contested_text",
                            .cancel = "admin.contested_theirs",
                            .confirm = "admin.contested_mine",
                            .values = {{"what", what.join(u'\n')}},
                            .icon = "group",
                            .iconColor = 0x2196F3};
    // Noted before the wait, so that the comparison after it can tell whether another account has
    // taken over. In that case the others' contested values stay and the remaining own changes are
    // still returned.
    const qint64 account = ui.changes.account();
    if (!view)
        co_await ui.waitUntilFree(question.icon, ui.text(question.title));
    if (account != ui.changes.account())
        co_return form.merged(false); // nobody is there to be asked
    const auto wantsHisOwn = co_await ui.choose(question);
    // An empty choice, from a closed question, must stay distinct from false, which means keeping
    // the others' values.
    co_return wantsHisOwn ? std::optional(form.merged(*wantsHisOwn)) : std::nullopt;
}
