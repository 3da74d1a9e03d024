/*
 * Signs in with Google by OAuth's code flow. The browser opens the authorization address and comes
 * back to the loopback server with a code, which authorize() hands to the service's own API in
 * exchange for tokens. Only the ID token goes on as a credential. Each way to fail ends in an
 * Authorization with a message, except a refusal at Google, whose message stays empty.
 */
#include "GoogleSignIn.h"

#include "account/SignInErrors.h"
#include "account/SignInResultPage.h"
#include "base/Json.h"
#include "services/RefusalText.h"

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
    // Google returns `state` unchanged, so only a visit with this attempt's secret counts. That
    // holds for refusals too, so the callback for unproven ones isn't needed here.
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
    // The browser gets its page before the exchange, whose outcome therefore shows only in the
    // program, and Authorization::browser stays unset.
    visit.answer(signInResultPage("تم استلام التفويض. جاري إكمال تسجيل الدخول…", SignInResultKind::Fine));
    // OAuth wants the same redirect address here as in the authorization request. The server has
    // closed by now, but address() needs only its port.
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
        const ApiReply answer = ServiceApi::decodeApiResponse(reply);
        // The service's own reason comes first, whatever the status; the checks below have only
        // general sentences.
        if (const QString reason = wordsOf(answer); answer.isFromService && answer.failure && !reason.isEmpty())
            co_return Authorization{.message = reason};
        if (reply.status != 200) {
            // The user is shown a sentence, and below it the reply's status for the support.
            const Failure failure{.kind = reply.status < 500 ? Failure::Other : Failure::Unavailable};
            const QVariantMap values{{"status", reply.status}};
            const QString detail = signInError(m_texts, "exchange_status", values);
            co_return Authorization{.message = signInError(m_texts, failure) + u'\n' + detail};
        }
        // Reached only with status 200, when the body still doesn't count as a success.
        if (!answer.isSuccess())
            co_return Authorization{.message = signInError(m_texts, "exchange")};
        const QString idToken = jsonText(answer.json["id_token"]);
        // The access token must be there as a sign of a complete answer, but it isn't passed on.
        if (idToken.isEmpty() || jsonText(answer.json["access_token"]).isEmpty())
            co_return Authorization{.message = signInError(m_texts, "no_tokens")};
        co_return Authorization{.credentials = {{"google_id_token", idToken}}};
    } catch (const FailureError &error) {
        co_return Authorization{.message = signInError(m_texts, error.failure)};
    }
}
