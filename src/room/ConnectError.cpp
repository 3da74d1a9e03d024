#include "ConnectError.h"

#include <QRegularExpression>

namespace {

const QString mediaWords = QStringLiteral("mediaconnectexception|peerconnection|ice connectivity|timed out waiting");

struct Rule {
    QString words; // a pattern
    QString name;
};

// The first rule that fits counts.
QString firstMatch(const QList<Rule> &rules, const QString &error)
{
    constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption;
    for (const Rule &rule : rules) {
        if (QRegularExpression(rule.words, options).match(error).hasMatch())
            return rule.name;
    }
    Q_UNREACHABLE();
}

} // namespace

QString classifyConnectError(const QString &error)
{
    static const QList<Rule> codes = {
        {"timeout.*connect|connect.*timeout", "W1011"},
        {mediaWords, "W1012"},
        {"socket|network|connection refused|failed host lookup", "W1013"},
        {"unauthorized|forbidden", "W1014"},
        {"", "W1015"},
    };
    return firstMatch(codes, error);
}

QString describeConnectError(const Translations &texts, const QString &error)
{
    static const QList<Rule> sentences = {
        {mediaWords, "error.connection_failed_check_internet"},
        {"timeout|timed out", "error.connection_timeout"},
        {"socket|network", "error.internet_issue"},
        {"handshake|certificate", "error.secure_connection"},
        {"connection refused|connection failed", "error.server_unavailable"},
        {"unauthorized|forbidden", "error.unauthorized"},
        {"not found", "error.room_not_found"},
        {"", "error.connection_failed_generic"},
    };
    return texts.text(firstMatch(sentences, error));
}

QString describeConnectError(const Translations &texts, const Failure &failure)
{
    switch (failure.kind) {
    case Failure::Offline:
        return texts.text("error.internet_issue");
    case Failure::TimedOut:
        return texts.text("error.connection_timeout");
    case Failure::InsecureConnection:
        return texts.text("error.secure_connection");
    case Failure::Server:
    case Failure::Unavailable:
    case Failure::NotFound:
        return texts.text("error.server_unavailable");
    case Failure::RateLimited:
        return texts.text("rooms.rate_limited_subtitle");
    default:
        return texts.text("error.token_failed");
    }
}
