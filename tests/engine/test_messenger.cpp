/*
 * Checks the binary codec and the messenger that carries method calls between the program and its
 * host. The first test turns one nested value into bytes and back, then feeds damaged bytes. The
 * other two drive calls in both directions: out to a function registered with serveFromHost, and
 * in through callFromHost to a handler. Replies arrive inside the call, so each result can be
 * checked on the next line.
 */
#include "engine/Messenger.h"

#include <QTest>

using namespace codec;

class MessengerTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void carriesEveryKindOfValue()
    {
        const Value value =
            Map{{"nothing", Value()}, {"flag", true},    {"narrow", int32_t(-5)},  {"wide", int64_t(1) << 40},
                {"real", 0.25},       {"text", "مرحبا"}, {"bytes", Bytes{0, 255}}, {"list", List{1, List{}, Map{}}}};
        const Bytes bytes = encode(value);
        QVERIFY(decode(bytes.data(), bytes.size()) == value);

        // Nothing is read from bytes that are cut short, go on behind the value, or tell a wrong length.
        for (size_t size = 0; size < bytes.size(); ++size)
            QVERIFY(!decode(bytes.data(), size));
        Bytes longer = bytes;
        longer.push_back(0);
        QVERIFY(!decode(longer.data(), longer.size()));
        // 7 stands for a list, and the rest is its length.
        const Bytes endlessList = {7, 255, 255, 255, 255};
        // No element follows the claimed length, so decode has to give nothing instead of reading
        // behind the end.
        QVERIFY(!decode(endlessList.data(), endlessList.size()));
    }

    void asksTheHost()
    {
        Messenger messenger;
        QList<Reply> replies;
        const auto take = [&](Reply reply) { replies << reply; };

        messenger.call("tavuapp/titlebar", {"setTitleBarColor", Map{{"r", 25}}}, take);
        // A channel that nobody serves still answers, so that no caller waits without end.
        QCOMPARE(replies.takeLast().kind, Reply::NotImplemented);

        messenger.serveFromHost(
            "tavuapp/titlebar",
            [](void *, const uint8_t *data, size_t size, TavuReply reply, void *context) {
                const auto call = decodeCall(data, size);
                const Value *red = call->arguments.find("r");
                const Bytes answer = encodeReply(red ? Reply::success(*red) : Reply::error("INVALID_ARGS", "no r"));
                // `answer` ends with this function, so the bytes are valid only while reply runs.
                reply(context, answer.data(), answer.size());
            },
            nullptr);
        messenger.call("tavuapp/titlebar", {"setTitleBarColor", Map{{"r", 25}}}, take);
        QCOMPARE(replies.last().kind, Reply::Success);
        QCOMPARE(replies.takeLast().value.integer(), 25);
        // An empty Value is no map: find gives null for it, and the host answers with its error.
        messenger.call("tavuapp/titlebar", {"setTitleBarColor", Value()}, take);
        QCOMPARE(replies.last().kind, Reply::Error);
        QCOMPARE(replies.last().code, "INVALID_ARGS");
    }

    void answersTheHost()
    {
        Messenger messenger;
        std::string link;
        messenger.setHandler("tavuapp/deeplink", [&](const MethodCall &call) {
            link = *call.arguments.as<std::string>();
            return Reply::success();
        });
        const Bytes call = encodeCall({"onDeepLink", "tavu://room/42"});
        size_t answered = 0;
        const auto reply = [](void *context, const uint8_t *, size_t size) { *static_cast<size_t *>(context) = size; };
        messenger.callFromHost("tavuapp/deeplink", call.data(), call.size(), reply, &answered);
        QCOMPARE(link, "tavu://room/42");
        QVERIFY(answered > 0);
        // The reply comes with size 0 and overwrites the count that the first call left.
        messenger.callFromHost("tavuapp/lifecycle", call.data(), call.size(), reply, &answered);
        QCOMPARE(answered, size_t(0)); // nobody serves it yet
        // Three bytes are no whole call, so the handler doesn't run. The null reply belongs to a
        // host that wants no answer.
        messenger.callFromHost("tavuapp/deeplink", call.data(), 3, nullptr, nullptr);
        QCOMPARE(link, "tavu://room/42");
    }
};

QTEST_GUILESS_MAIN(MessengerTest)
#include "test_messenger.moc"
