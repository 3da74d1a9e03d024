#include "AppleSignIn.h"

#include "account/SignInErrors.h"
#include "account/SignInResultPage.h"
#include "base/Json.h"

AppleSignIn::AppleSignIn(const ServiceAddresses &addresses, const Translations &texts, QString origin, QString clientId)
    : m_addresses(addresses), m_texts(texts), m_origin(std::move(origin)), m_clientId(std::move(clientId))
{}

QString AppleSignIn::authorizationAddress(const QString &, const QString &secret) const
{
    // The service's page reads the state, to know which program to send the browser to; Kestrel is its name for Tavu.
    // What proves that an answer belongs to this attempt is the nonce, which comes back in the token.
    return withQuery(m_origin + "/auth/authorize", {{"client_id", m_clientId},
                                                    {"redirect_uri", m_addresses.fixedKitUrl("apple_app_callback")},
                                                    {"response_type", "code id_token"},
                                                    {"response_mode", "form_post"},
                                                    {"scope", "email name"},
                                                    {"state", "kestrel_desktop"},
                                                    {"nonce", secret}});
}

Task<IdentityProvider::Authorization> AppleSignIn::authorize(LoopbackServer &server, QString secret,
                                                             OnUnprovenRefusal onRefusal)
{
    const LoopbackServer::Expectation isOurs = [this, secret, onRefusal](const LoopbackServer::Visit &each) {
        const QString idToken = each.value("id_token");
        if (idToken.isEmpty())
            answerRefusal(each, onRefusal);
        return !idToken.isEmpty() && decodeJwtPayload(idToken).value("nonce") == QJsonValue(secret);
    };
    const auto visit = co_await server.visit(isOurs);
    const QString idToken = visit.value("id_token");

    // Apple tells name and mail address only at somebody's first sign-in.
    const QJsonObject user = decodeJson(visit.value("user").toUtf8()).toObject();
    const QJsonObject name = user.value("name").toObject();
    co_return Authorization{
        .credentials =
            {
                {"apple_id_token", idToken},
                {"apple_user_id", appleUserIdFromToken(idToken)},
                {"email", jsonText(user.value("email"))},
                {"name", (jsonText(name.value("firstName")) + u' ' + jsonText(name.value("lastName"))).trimmed()},
            },
        .browser = visit};
}

// A refusal comes without the secret of this attempt, so any page in the browser could have sent it. The user is told,
// but the attempt goes on waiting.
void AppleSignIn::answerRefusal(const LoopbackServer::Visit &visit, const OnUnprovenRefusal &onRefusal) const
{
    if (visit.value("error") == "user_cancelled_authorize") {
        visit.answer(signInResultPage("تم إلغاء تسجيل الدخول", SignInResultKind::Fine));
        onRefusal({});
    } else if (visit.has("error")) {
        visit.answer(signInResultPage("فشل تسجيل الدخول مع Apple", SignInResultKind::Failed));
        onRefusal(signInError(m_texts, "apple"));
    } else {
        visit.answer(signInResultPage("لم يتم استلام رمز Apple", SignInResultKind::Failed));
        onRefusal(signInError(m_texts, "apple_no_token"));
    }
}

QString appleUserIdFromToken(const QString &idToken)
{
    return jsonText(decodeJwtPayload(idToken).value("sub"));
}
