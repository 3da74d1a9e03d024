/*
 * Merges a form by comparing three versions of each value: as loaded, as the user wants it and as
 * the service has it now. contested finds the conflicts, merged settles them one way or the other,
 * and mergeAndAsk lets the user choose. After a save, hasTaken compares the versions again to see
 * whether it arrived.
 */
#include "FormMerge.h"

QStringList FormMerge::contested() const
{
    QStringList keys;
    for (const QString &key : wanted.keys()) {
        const bool isOwnChange = wanted[key] != loaded[key];
        // With 5 loaded and 7 wanted, a present 9 is contested. A present 5 isn't, as nobody else
        // changed it, and neither is a present 7, as both agree.
        if (isOwnChange && present[key] != loaded[key] && present[key] != wanted[key])
            keys << key;
    }
    return keys;
}

QJsonObject FormMerge::merged(bool withContested) const
{
    const QStringList others = withContested ? QStringList() : contested();
    // Starting from the present values keeps what others saved in fields the user left alone. If a
    // and b were 1, he wants 2 for both and b is now 3, the result is a=2, b=2 with the contested
    // ones and a=2, b=3 without. Keys missing from `wanted` are never removed.
    QJsonObject values = present;
    for (const QString &key : wanted.keys()) {
        if (wanted[key] != loaded[key] && !others.contains(key))
            values.insert(key, wanted[key]);
    }
    return values;
}

Task<QJsonObject> mergeAndAsk(const Ui &ui, FormMerge form, QHash<QString, QString> names)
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
    const bool wantsHisOwn = co_await ui.ask(question);
    co_return form.merged(wantsHisOwn);
}

bool hasTaken(const QJsonObject &saved, const QJsonObject &before, const QJsonObject &now)
{
    const QStringList keys = saved.keys();
    // If "Old" was replaced by " Hi " and the service now has "Hi", the value differs from both
    // but counts as taken; if it still has "Old", it doesn't. With nothing saved the result is
    // true.
    return std::all_of(keys.begin(), keys.end(),
                       [&](const QString &key) { return now[key] == saved[key] || now[key] != before[key]; });
}
