#include "GoogleSignIn.h"

#include "account/SignInResultPage.h"
#include "base/FailureTexts.h"
#include "base/Json.h"

GoogleSignIn::GoogleSignIn(ServiceApi &api, QString origin, QString clientId)
    : m_api(api), m_origin(std::move(origin)), m_clientId(std::move(clientId))
{
}

QString GoogleSignIn::authorizationAddress(const QString &returnAddress, const QString &secret) const
{
    return withQuery(m_origin + "/o/oauth2/v2/auth", {{"client_id", m_clientId},
                                                      {"redirect_uri", returnAddress},
                                                      {"response_type", "code"},
                                                      {"scope", "email profile openid"},
                                                      {"access_type", "offline"},
                                                      {"prompt", "consent"},
                                                      {"state", secret}});
}

Task<IdentityProvider::Authorization> GoogleSignIn::authorize(LoopbackServer &server, QString secret)
{
    const LoopbackServer::Expectation isOurs = [secret](const auto &each) { return each.value("state") == secret; };
    const auto visit = co_await server.visit(isOurs);
    if (visit.has("error")) {
        visit.answer(signInResultPage("تم إلغاء تسجيل الدخول", true));
        co_return Authorization{};
    }
    if (!visit.has("code")) {
        const QString message = "لم يتم استلام رمز التفويض";
        visit.answer(signInResultPage(message, true));
        co_return Authorization{.message = message};
    }
    visit.answer(signInResultPage("تم استلام التفويض. جاري إكمال تسجيل الدخول…", false));
    co_return co_await exchangeGoogleCode(visit.value("code"), server.address());
}

Task<IdentityProvider::Authorization> GoogleSignIn::exchangeGoogleCode(QString code, QString returnAddress)
{
    const HttpRequest request{
        .method = "POST",
        .address = QUrl(m_api.addresses().fixedApiUrl("desktop_auth")),
        .headers = m_api.defaultHeaders(),
        .body = encodeJson(QJsonObject{{"code", code}, {"redirect_uri", returnAddress}}),
    };
    try {
        const HttpReply reply = co_await m_api.sendOnce(request, std::chrono::minutes(5));
        if (reply.status != 200)
            co_return Authorization{.message = QString("فشل في تبادل الرمز: %1").arg(reply.status)};
        const QJsonObject json = decodeJson(reply.body).toObject();
        if (json.value("success") != QJsonValue(true)) {
            const QString reason = jsonText(json.value("error"));
            co_return Authorization{.message = reason.isEmpty() ? "فشل في تبادل الرمز" : reason};
        }
        const QString idToken = jsonText(json.value("id_token"));
        if (idToken.isEmpty() || jsonText(json.value("access_token")).isEmpty())
            co_return Authorization{.message = "لم يتم استلام رموز الوصول"};
        co_return Authorization{.credentials = {{"google_id_token", idToken}}};
    } catch (const FailureError &error) {
        co_return Authorization{.message = describeLoadError(error.failure)};
    }
}
