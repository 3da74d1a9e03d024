// What somebody has typed into a form of the control panel and sent, and what then couldn't be saved after he had closed
// it. The form shows it again when he opens it the next time.
#pragma once

#include <QHash>
#include <QJsonObject>

#include <memory>
#include <optional>

struct UnsavedForm {
    qint64 account = 0; // whose words these are
    QJsonObject loaded = {}; // the values before he changed them
    QJsonObject wanted = {};
};

class UnsavedForms
{
public:
    void keep(const QString &form, const UnsavedForm &values) const { (*m_forms)[form] = values; }

    std::optional<UnsavedForm> take(const QString &form, qint64 account) const
    {
        const auto found = m_forms->constFind(form);
        if (found == m_forms->constEnd())
            return std::nullopt;
        const UnsavedForm values = m_forms->take(form);
        return values.account == account ? std::optional(values) : std::nullopt;
    }

private:
    const std::shared_ptr<QHash<QString, UnsavedForm>> m_forms = std::make_shared<QHash<QString, UnsavedForm>>();
};
