#include "AppleSignIn.h"

#include "account/SignInResultPage.h"
#include "base/Json.h"

AppleSignIn::AppleSignIn(const ServiceAddresses &addresses, QString origin, QString clientId)
    : m_addresses(addresses), m_origin(std::move(origin)), m_clientId(std::move(clientId))
{
}

QString AppleSignIn::authorizationAddress(const QString &, const QString &secret) const
{
    // The state is for the service's page, which doesn't hand it on; the nonce comes back in the token.
    return withQuery(m_origin + "/auth/authorize", {{"client_id", m_clientId},
                                                    {"redirect_uri", m_addresses.fixedKitUrl("apple_app_callback")},
                                                    {"response_type", "code id_token"},
                                                    {"response_mode", "form_post"},
                                                    {"scope", "email name"},
                                                    {"state", "kestrel_desktop"},
                                                    {"nonce", secret}});
}

Task<IdentityProvider::Authorization> AppleSignIn::authorize(LoopbackServer &server, QString secret)
{
    const LoopbackServer::Expectation isOurs = [secret](const auto &each) {
        const QString idToken = each.value("id_token");
        return idToken.isEmpty() || decodeJwtPayload(idToken).value("nonce") == QJsonValue(secret);
    };
    const auto visit = co_await server.visit(isOurs);
    if (visit.has("error")) {
        const bool isCancelled = visit.value("error") == "user_cancelled_authorize";
        const QString message = isCancelled ? "تم إلغاء تسجيل الدخول" : "فشل تسجيل الدخول مع Apple";
        visit.answer(signInResultPage(message, !isCancelled));
        co_return Authorization{.message = isCancelled ? QString() : message};
    }
    const QString idToken = visit.value("id_token");
    if (idToken.isEmpty()) {
        visit.answer(signInResultPage("لم يتم استلام رمز Apple", true));
        co_return Authorization{.message = "فشل الحصول على Apple ID Token"};
    }
    visit.answer(signInResultPage("تم تسجيل الدخول بنجاح! يمكنك إغلاق هذه الصفحة.", false));

    // Apple tells them only the first time.
    const QJsonObject user = decodeJson(visit.value("user").toUtf8()).toObject();
    const QJsonObject name = user.value("name").toObject();
    co_return Authorization{.credentials = {
                                {"apple_id_token", idToken},
                                {"apple_user_id", appleUserIdFromToken(idToken)},
                                {"email", jsonText(user.value("email"))},
                                {"name", (jsonText(name.value("firstName")) + u' '
                                          + jsonText(name.value("lastName"))).trimmed()},
                            }};
}

QString appleUserIdFromToken(const QString &idToken)
{
    return jsonText(decodeJwtPayload(idToken).value("sub"));
}
