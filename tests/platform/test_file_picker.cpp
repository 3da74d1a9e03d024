#include "base/Failure.h"
#include "platform/DesktopFilePicker.h"
#include "support/Wait.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVirtualObject>
#include <QTest>

namespace {

const QString root = "/org/freedesktop/portal/desktop";

// Plays the desktop's part, which would show the dialog.
class Portal : public QDBusVirtualObject
{
public:
    Portal()
    {
        // SubPath brings in the calls to paths below root too. Close goes to the request's own
        // path, which isn't known yet here.
        m_bus.registerVirtualObject(root, this, QDBusConnection::SubPath);
        m_bus.registerService("org.freedesktop.portal.Desktop");
    }
    ~Portal() override { m_bus.unregisterService("org.freedesktop.portal.Desktop"); }

    QString introspect(const QString &) const override { return {}; }
    bool handleMessage(const QDBusMessage &message, const QDBusConnection &bus) override
    {
        if (message.member() == "Close") {
            ++closed;
            return true;
        }
        // The arguments are the parent window, the title and the options.
        const auto options = qdbus_cast<QVariantMap>(message.arguments().value(2));
        // The path follows from the caller's bus name and its token, so the caller can work it out
        // before the reply comes. With the name ":1.42" and the token "t" it ends in
        // "/request/1_42/t".
        request = root + "/request/" + message.service().mid(1).replace(u'.', u'_') + u'/' +
                  options["handle_token"].toString();
        // Joins the types of the call, "ssa{sv}", and of the filters inside it, "a(sa(us))". The
        // filters travel in a variant, so the call's own signature doesn't show them.
        signature = message.signature() + options["filters"].value<QDBusArgument>().currentSignature();
        title = message.arguments().value(1).toString();
        return bus.send(message.createReply(QVariant::fromValue(QDBusObjectPath(request))));
    }

    // A response of 0 means that files were chosen, 1 that the user cancelled.
    void answer(uint response, const QStringList &addresses)
    {
        auto signal = QDBusMessage::createSignal(request, "org.freedesktop.portal.Request", "Response");
        signal << response << QVariantMap{{"uris", addresses}};
        m_bus.send(signal);
    }

    QString request, signature, title;
    int closed = 0;

private:
    QDBusConnection m_bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, "desktop");
};

} // namespace

// Runs on a bus of its own.
class FilePickerTest : public QObject
{
    Q_OBJECT

    DesktopFilePicker m_picker;
    const FileWish m_wish{.title = "Choose a picture", .endings = FileWish::pictures()};

private Q_SLOTS:
    void asksTheDesktop_data()
    {
        QTest::addColumn<uint>("answer");
        QTest::addColumn<QString>("path");
        // The space and the Arabic letters are percent-encoded in the address, so the picker has
        // to decode them to give back this path.
        QTest::newRow("chosen") << 0u << "/home/a b/صورة.jpg";
        QTest::newRow("cancelled") << 1u << "";
    }
    void asksTheDesktop()
    {
        QFETCH(uint, answer);
        QFETCH(QString, path);
        Portal portal;
        std::optional<QString> chosen;
        Scope flow;
        flow.run([&]() -> Task<> { chosen = co_await m_picker.pickFile(m_wish); });
        QTRY_VERIFY(!portal.request.isEmpty());
        QCOMPARE(portal.title, m_wish.title);
        QCOMPARE(portal.signature, "ssa{sv}a(sa(us))");
        portal.answer(answer, path.isEmpty() ? QStringList() : QStringList(QUrl::fromLocalFile(path).toEncoded()));
        QTRY_VERIFY(chosen);
        QCOMPARE(*chosen, path);
    }

    void closesWithTheFlow()
    {
        Portal portal;
        Scope flow;
        flow.run([&]() -> Task<> { co_await m_picker.pickFile(m_wish); });
        QTRY_VERIFY(!portal.request.isEmpty());
        // Nobody has answered yet. Ending the flow has to take the dialog away as well, which
        // reaches the portal as Close.
        flow.end();
        QTRY_COMPARE(portal.closed, 1);
    }

    // No Portal lives here, so the service name has no owner and the call has to fail instead of
    // waiting for an answer.
    void saysWhenThereIsNone() { QVERIFY_THROWS_EXCEPTION(FailureError, wait(m_picker.pickFile(m_wish))); }
};

QTEST_GUILESS_MAIN(FilePickerTest)
#include "test_file_picker.moc"
