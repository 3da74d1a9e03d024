// What the service may leave out, the program takes for empty, whatever the service writes in its place. From each reply
// the test takes away one value after the other, and compares what the program shows.
#include "ServiceReplies.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QJsonArray>
#include <QRegularExpression>
#include <QTest>

namespace {

// Every place in the reply, as the keys and numbers that lead there. Of a list, the last entry stands for all.
using Path = QVariantList;

// Puts a parent before what lies in it. A list gets a path of its own, but its last entry does
// not, only the keys inside that entry: {"a": [{"b": 1}, {"b": 2}]} gives a and a.1.b. So each
// path ends in a key, never in a number.
void collect(const QJsonValue &value, Path path, QList<Path> &paths)
{
    if (value.isObject()) {
        const QJsonObject object = value.toObject();
        for (const QString &key : object.keys()) {
            paths << path + Path{key};
            // The parameter takes a copy of the path, which matters because the call appends to
            // the list that last() refers into.
            collect(object[key], paths.last(), paths);
        }
    } else if (value.isArray() && !value.toArray().isEmpty()) {
        const qsizetype last = value.toArray().size() - 1;
        collect(value.toArray()[last], path + Path{last}, paths);
    }
}

// The same with another value in this place; an undefined one takes the place away.
QJsonValue with(const QJsonValue &value, Path path, const QJsonValue &other)
{
    // The end of the path is reached, so the new value replaces whatever stood here.
    if (path.isEmpty())
        return other;
    const QVariant place = path.takeFirst();
    if (value.isArray()) {
        QJsonArray list = value.toArray();
        list[place.toInt()] = with(list[place.toInt()], path, other);
        return list;
    }
    QJsonObject object = value.toObject();
    // Inserting an undefined value into a QJsonObject removes the key, and this is how a place is
    // taken away.
    object.insert(place.toString(), with(object[place.toString()], path, other));
    return object;
}

QJsonValue at(QJsonValue value, const Path &path)
{
    for (const QVariant &place : path)
        value = value.isArray() ? value[place.toInt()] : value[place.toString()];
    return value;
}

} // namespace

// Each row of both tests is one reply, passed as its index in m_replies.
class ServiceRepliesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // m_replies is filled when the test object is made, so serviceReplies() has already run by
    // now; the folder is set only for what the tests show later.
    void initTestCase() { assets::setFolder(places::assets()); }

    void mayLackWhatIsEmpty_data()
    {
        QTest::addColumn<int>("number");
        for (int i = 0; i < m_replies.size(); ++i)
            QTest::newRow(m_replies[i].name) << i;
    }
    // Faults are gathered over all places and reported together at the end, so one run shows
    // everything that differs in a reply.
    void mayLackWhatIsEmpty()
    {
        QFETCH(int, number);
        const ServiceReply &reply = m_replies[number];
        static const QRegularExpression failure("(error\\w*|hasFailed|\\w+Error): ",
                                                QRegularExpression::CaseInsensitiveOption);

        const QString inFull = reply.shown(reply.full, 200);
        QVERIFY2(!inFull.contains(failure), qPrintable(inFull));
        // If the full reply looked the same as a bare success, the comparisons below would prove
        // nothing.
        QVERIFY(inFull != reply.shown({{"success", true}}, 200));
        QStringList faults;
        QList<Path> paths;
        collect(reply.full, {}, paths);
        for (const Path &path : std::as_const(paths)) {
            QStringList names;
            for (const QVariant &place : path)
                names << place.toString();
            const QString name = names.join(u'.');
            const QJsonValue value = at(reply.full, path);
            const auto compare = [&](const char *what, const QJsonValue &other, const QString &expected) {
                if (const QString now = reply.shown(with(reply.full, path, other).toObject(), 200); now != expected)
                    faults << QString("%1 %2:\n  %3\n  %4").arg(name, QLatin1String(what), now, expected);
            };
            // This is the measure for null and empty below. A needed key may lead to a failure
            // when it is left out, but null and empty must still show the same as its absence.
            const QString without = reply.shown(with(reply.full, path, QJsonValue::Undefined).toObject(), 200);
            if (!reply.needed.contains(path.last().toString()) && without.contains(failure))
                faults << name + " left out:\n  " + without;
            compare("null", QJsonValue::Null, without);
            if (value.isString())
                compare("empty", "", without);
            if (value.isArray())
                compare("empty", QJsonArray(), without);
            // A whole number must show as before when a fraction is added: 3 sent as 3.25 is
            // compared with the full reply, not with the one lacking it.
            if (value.isDouble() && value.toDouble() == std::floor(value.toDouble()))
                compare("with a fraction", value.toDouble() + 0.25, inFull);
        }
        QVERIFY2(faults.isEmpty(), qPrintable(faults.join(u'\n')));
    }

    void mayRefuseWithAnyStatus_data() { mayLackWhatIsEmpty_data(); }
    void mayRefuseWithAnyStatus()
    {
        QFETCH(int, number);
        const ServiceReply &reply = m_replies[number];
        const QList<std::pair<QJsonObject, int>> refusals{{{{"error", "forbidden"}}, 403},
                                                          {{{"error", "ليس الآن"}}, 403},
                                                          {{{"message", "ليس الآن"}}, 403},
                                                          {{{"error", "rate_limited"}}, 429},
                                                          {{{"error", "invalid_session"}}, 401}};
        // Taken by value, since each refusal gets a further key below while the list is const.
        for (auto [refusal, status] : refusals) {
            if (QLatin1String(reply.name) == "spin" && refusal.contains("message"))
                continue; // with 200, these are words for who has won nothing
            refusal.insert("success", false);
            // The body alone must decide what is shown: a refusal sent with 200 has to look like
            // the same one sent with its own status.
            QCOMPARE(reply.shown(refusal, 200), reply.shown(refusal, status));
        }
    }

private:
    const QList<ServiceReply> m_replies = serviceReplies();
};

QTEST_MAIN(ServiceRepliesTest)
#include "test_service_replies.moc"
