#include "GoogleSignIn.h"

#include "account/SignInErrors.h"
#include "account/SignInResultPage.h"
#include "base/Json.h"

GoogleSignIn::GoogleSignIn(ServiceApi &api, const Translations &texts, QString origin, QString clientId)
    : m_api(api), m_texts(texts), m_origin(std::move(origin)), m_clientId(std::move(clientId))
{}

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

Task<IdentityProvider::Authorization> GoogleSignIn::authorize(LoopbackServer &server, QString secret, OnUnprovenRefusal)
{
    const LoopbackServer::Expectation isOurs = [secret](const auto &each) { return each.value("state") == secret; };
    const auto visit = co_await server.visit(isOurs);
    if (visit.has("error")) {
        // Agreed: who says no at Google sees the page of a failure, and who says no at Apple doesn't.
        visit.answer(signInResultPage("تم إلغاء تسجيل الدخول", SignInResultKind::Failed));
        co_return Authorization{};
    }
    if (!visit.has("code")) {
        visit.answer(signInResultPage("لم يتم استلام رمز التفويض", SignInResultKind::Failed));
        co_return Authorization{.message = signInError(m_texts, "no_code")};
    }
    visit.answer(signInResultPage("تم استلام التفويض. جاري إكمال تسجيل الدخول…", SignInResultKind::Fine));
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
        const auto limit = std::chrono::minutes(5); // as long as the whole sign-in may take
        const HttpReply reply = co_await m_api.sendOnce(request, limit);
        if (reply.status != 200) {
            // The user is shown a sentence, and below it the reply's status for the support.
            const Failure failure{.kind = reply.status < 500 ? Failure::Other : Failure::Unavailable};
            const QVariantMap values{{"status", reply.status}};
            const QString detail = signInError(m_texts, "exchange_status", values);
            co_return Authorization{.message = signInError(m_texts, failure) + u'\n' + detail};
        }
        const QJsonObject json = decodeJson(reply.body).toObject();
        if (json.value("success") != QJsonValue(true)) {
            const QString reason = jsonText(json.value("error"));
            co_return Authorization{.message = reason.isEmpty() ? signInError(m_texts, "exchange") : reason};
        }
        const QString idToken = jsonText(json.value("id_token"));
        if (idToken.isEmpty() || jsonText(json.value("access_token")).isEmpty())
            co_return Authorization{.message = signInError(m_texts, "no_tokens")};
        co_return Authorization{.credentials = {{"google_id_token", idToken}}};
    } catch (const FailureError &error) {
        co_return Authorization{.message = signInError(m_texts, error.failure)};
    }
}
