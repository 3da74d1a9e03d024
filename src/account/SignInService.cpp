#include "SignInService.h"

#include "account/SignInErrors.h"
#include "account/SignInResultPage.h"
#include "base/Json.h"
#include "services/RefusalText.h"

#include <QRandomGenerator>

namespace {

constexpr auto patience = std::chrono::minutes(5); // how long the user may take in his browser

QString randomSecret()
{
    quint32 bits[8];
    QRandomGenerator::system()->fillRange(bits);
    const auto bytes = QByteArray::fromRawData(reinterpret_cast<const char *>(bits), sizeof bits);
    return QString::fromLatin1(bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals));
}

// Returns the service's own sentence if it sent one. The text of a broken connection or of an error page isn't shown.
QString refusalText(const Translations &texts, const ApiReply &reply)
{
    if (const QString words = wordsOf(reply); reply.isFromService && !words.isEmpty())
        return words;
    if (reply.hasStockMessage || !reply.isFromService)
        return signInError(texts, *reply.failure);
    const bool hasCode = !reply.json.value("error").toString().isEmpty();
    return signInError(texts, hasCode ? "failed" : "unsuccessful");
}

} // namespace

SignInService::SignInService(Clock &clock, ServiceApi &api, UrlLauncher &launcher, ThisDevice &device,
                             AuthService &auth, const Translations &texts, const ServiceSettings &settings)
    : m_clock(clock), m_api(api), m_launcher(launcher), m_device(device), m_auth(auth), m_texts(texts),
      m_google(api, texts, settings.googleOrigin, settings.googleClientId),
      m_apple(api.addresses(), texts, settings.appleOrigin, settings.appleClientId)
{}

Task<SignInResult> SignInService::signIn(IdentityProvider &provider)
{
    LoopbackServer server;
    if (!server.listen(provider.ports()))
        co_return SignInResult{.message = signInError(m_texts, "port_busy")};

    const auto authorization = co_await within(m_clock, patience, authorize(provider, server));
    if (!authorization)
        co_return SignInResult{.message = signInError(m_texts, "expired")};
    if (authorization->credentials.isEmpty())
        co_return SignInResult{.message = authorization->message};
    const SignInResult result = co_await login(authorization->credentials, provider.name());
    if (authorization->browser) {
        const QString message = result.account ? "تم تسجيل الدخول بنجاح! يمكنك إغلاق هذه الصفحة." : result.message;
        const auto kind = result.account ? SignInResultKind::Fine : SignInResultKind::Failed;
        authorization->browser->answer(signInResultPage(message, kind));
    }
    co_return result;
}

Task<IdentityProvider::Authorization> SignInService::authorize(IdentityProvider &provider, LoopbackServer &server)
{
    const Eventual<IdentityProvider::Authorization> outcome;
    const auto thereIsNoBrowser = [outcome, message = signInError(m_texts, "no_browser")] {
        outcome.set({.message = message});
    };
    const QString secret = randomSecret();
    Scope waiting;
    waiting.run([&]() -> Task<> {
        const auto onRefusal = [this](const QString &message) { m_auth.offerAnotherTry(message); };
        const auto authorization = co_await provider.authorize(server, secret, onRefusal);
        outcome.set(authorization);
    });
    if (!m_launcher.open(QUrl(provider.authorizationAddress(server.address(), secret)), thereIsNoBrowser))
        thereIsNoBrowser();
    co_return co_await outcome;
}

Task<SignInResult> SignInService::login(QJsonObject credentials, QString providerName)
{
    // The service recognises this computer by these numbers. They may lie in a locked key ring, so the user gets time
    // to unlock it.
    const DeviceSummary device = co_await m_device.loadDeviceSummary(std::chrono::minutes(1));
    QJsonObject body = deviceInfoToJson(device);
    // Kestrel is the service's name for Tavu, and it knows every desktop as "windows".
    body.insert("device_info", "Kestrel/windows/" + device.osVersion);
    for (auto each = credentials.begin(); each != credentials.end(); ++each)
        body.insert(each.key(), each.value());
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().fixedApiUrl("login"), body);
    if (!reply.isSuccess())
        co_return SignInResult{.message = refusalText(m_texts, reply)};

    const QJsonObject user = reply.json.value("user").toObject();
    const QString token = jsonText(reply.json.value("session_token"));
    const auto expiresAt = jsonInteger(reply.json.value("expires_at"));
    const auto id = jsonInteger(user.value("id"));
    if (token.isEmpty() || !expiresAt || !id)
        co_return SignInResult{.message = signInError(m_texts, "failed")};
    const StoredAccount account{
        .id = *id,
        .email = jsonText(user.value("email")),
        .name = jsonText(user.value("name")),
        .googleId = jsonText(user.value("google_id")),
        .authProvider = jsonText(user.value("auth_provider"), providerName),
    };
    m_auth.keepSession(token, *expiresAt, account);
    co_return SignInResult{.account = account};
}
