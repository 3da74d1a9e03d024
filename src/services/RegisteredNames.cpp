#include "RegisteredNames.h"

#include "base/Json.h"
#include "base/JsonRecord.h"
#include "services/RefusalKind.h"

using namespace std::chrono_literals;

static RegisteredNameRecord readRecord(const QJsonValue &data)
{
    if (!data.isObject())
        JsonRecord::refuse("data");
    const JsonRecord record(data.toObject());
    return {.displayName = record.text("display_name"),
            .accountType = record.text("RT") == "P" ? RegistrationType::Premium : RegistrationType::Registered,
            .isValid = record.truth("is_valid", true)};
}

Task<std::optional<RegisteredNameRecord>> RegisteredNames::checkRegisteredName(QString name)
{
    if (const auto known = m_answers.constFind(name);
        known != m_answers.constEnd() && m_clock.elapsed() - known->at < 5min)
        co_return known->record;

    HttpRequest request{.method = "POST",
                        .address = m_api.addresses().fixedApiUrl("check_registered_name"),
                        .headers = m_api.defaultHeaders(),
                        .body = encodeJson(QJsonObject{{"display_name", encodeB64Text(name)}})};
    try {
        const HttpReply reply = co_await m_api.sendOnce(std::move(request), 10s);
        const QJsonValue json = reply.status == 200 ? decodeJson(reply.body) : QJsonValue();
        if (!json.isObject())
            co_return std::nullopt;
        // Any other refusal means that nobody has registered the name.
        if (const auto refusal = readRefusal(json.toObject(), 200); refusal && refusal->kind != Failure::Refused)
            co_return std::nullopt;
        std::optional<RegisteredNameRecord> record;
        if (json["success"] == QJsonValue(true) && json["is_registered"] == QJsonValue(true))
            record = readRecord(json["data"]);
        m_answers.insert(name, {record, m_clock.elapsed()});
        co_return record;
    } catch (const FailureError &) {
        co_return std::nullopt;
    }
}
