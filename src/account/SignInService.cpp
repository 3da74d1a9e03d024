#include "SignInService.h"

#include "base/FailureTexts.h"
#include "base/Json.h"

#include <QRandomGenerator>

namespace {

constexpr auto patience = std::chrono::minutes(5); // with the user, who is in his browser
const QString failed = QStringLiteral("فشل تسجيل الدخول");

QString randomSecret()
{
    quint32 bits[8];
    QRandomGenerator::system()->fillRange(bits);
    const auto bytes = QByteArray::fromRawData(reinterpret_cast<const char *>(bits), sizeof bits);
    return QString::fromLatin1(bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals));
}

// What the service has to say is meant for the user. What a broken connection or page says is not.
QString refusalText(const ApiReply &reply)
{
    static const QStringList unanswered = {"network_error", "parse_error", "endpoint_not_found"};
    if (unanswered.contains(reply.json.value("error").toString()))
        return describeLoadError(*reply.failure);
    const QString message = jsonText(reply.json.value("message"));
    if (!message.isEmpty())
        return message;
    return reply.failure ? failed : "تسجيل الدخول غير ناجح";
}

} // namespace

SignInService::SignInService(Clock &clock, ServiceApi &api, UrlLauncher &launcher, ThisDevice &device,
                             AuthService &auth, const ServiceSettings &settings)
    : m_clock(clock), m_api(api), m_launcher(launcher), m_device(device), m_auth(auth),
      m_google(api, settings.googleOrigin, settings.googleClientId),
      m_apple(api.addresses(), settings.appleOrigin, settings.appleClientId)
{
}

Task<SignInResult> SignInService::signIn(IdentityProvider &provider)
{
    LoopbackServer server;
    if (!server.listen(provider.ports()))
        co_return SignInResult{.message = "منفذ تسجيل الدخول مشغول. أغلق Tavu أو أعد تشغيل التطبيق ثم حاول مرة أخرى."};

    const QString secret = randomSecret();
    if (!m_launcher.open(QUrl(provider.authorizationAddress(server.address(), secret))))
        co_return SignInResult{.message = "تعذر فتح المتصفح. تأكد من وجود متصفح افتراضي على جهازك."};

    const auto authorization = co_await within(m_clock, patience, provider.authorize(server, secret));
    if (!authorization)
        co_return SignInResult{.message = "انتهت مهلة تسجيل الدخول"};
    if (authorization->credentials.isEmpty())
        co_return SignInResult{.message = authorization->message};
    co_return co_await login(authorization->credentials, provider.name());
}

Task<SignInResult> SignInService::login(QJsonObject credentials, QString providerName)
{
    const DeviceSummary device = co_await m_device.loadDeviceSummary();
    QJsonObject body = deviceInfoToJson(device);
    body.insert("device_info", "Kestrel/windows/" + device.osVersion);
    for (auto each = credentials.begin(); each != credentials.end(); ++each)
        body.insert(each.key(), each.value());
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().fixedApiUrl("login"), body);
    if (!reply.isSuccess())
        co_return SignInResult{.message = refusalText(reply)};

    const QJsonObject user = reply.json.value("user").toObject();
    const QString token = jsonText(reply.json.value("session_token"));
    const auto expiresAt = jsonInteger(reply.json.value("expires_at"));
    const auto id = jsonInteger(user.value("id"));
    if (token.isEmpty() || !expiresAt || !id || !user.value("email").isString())
        co_return SignInResult{.message = failed};
    const StoredAccount account{
        .id = *id,
        .email = jsonText(user.value("email")),
        .name = jsonText(user.value("name")),
        .googleId = jsonText(user.value("google_id")),
        .authProvider = jsonText(user.value("auth_provider"), providerName),
    };
    m_auth.sessionStore().saveSession(token, *expiresAt, account);
    co_return SignInResult{.account = account};
}
