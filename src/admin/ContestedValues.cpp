#include "ContestedValues.h"

Task<std::optional<QJsonObject>> mergeAndAsk(const Ui &ui, FormMerge form, QHash<QString, QString> names)
{
    const QStringList contested = form.contested();
    if (contested.isEmpty())
        co_return form.merged();
    QStringList what;
    for (const QString &key : contested)
        what << "• " + ui.text(names.value(key));
    const Question question{.title = "admin.contested_title",
                            .text = "admin.contested_text",
                            .cancel = "admin.contested_theirs",
                            .confirm = "admin.contested_mine",
                            .values = {{"what", what.join(u'\n')}},
                            .icon = "group",
                            .iconColor = 0x2196F3};
    const auto wantsHisOwn = co_await ui.choose(question);
    co_return wantsHisOwn ? std::optional(form.merged(*wantsHisOwn)) : std::nullopt;
}
