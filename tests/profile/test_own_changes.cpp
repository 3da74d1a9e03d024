// Somebody changes his profile, photos, comments and stickers while answers of the service get lost. In the end, what
// he sees and reads must agree with what the service has stored.
#include "OwnDeeds.h"
#include "base/Assets.h"

#include <QTest>

// Rows made from ownDeeds() and the lost answers each try one deed while its call is disturbed.
// The stored value, the shown value and the words told are then compared. The service is reset and
// a new Owner made for each row, so rows don't build on each other.
class OwnChangesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }
    void init() { m_service.control("POST", "reset"); }
    void cleanup() { QCOMPARE(m_service.problems(), QJsonArray()); }

    void screenWordsAndServiceAgree_data() { addLostAnswers(ownDeeds()); }
    void screenWordsAndServiceAgree()
    {
        QFETCH(int, deed);
        QFETCH(int, answer);
        const OwnDeed &tried = ownDeeds()[deed];
        const LostAnswer lost = lostAnswers()[answer];
        Owner omar(m_service);
        if (tried.prepare)
            tried.prepare(omar);
        const QVariant before = tried.served(omar);
        QCOMPARE(tried.shown(omar), before);
        QJsonObject fault = lost.fault;
        // The fault comes after prepare and the first readings, so that it can't disturb them.
        fault.insert("endpoint", tried.call);
        m_service.control("POST", "faults", fault);
        // This empties the notice, so that older words aren't taken for the deed's.
        omar.notices.showSnackBar({});
        tried.act(omar);
        QTRY_VERIFY(omar.staysQuiet() && !omar.isBusy());
        // served() asks the service too, so the fault must be gone first.
        m_service.control("DELETE", "faults");

        const QVariant served = tried.served(omar);
        QCOMPARE(served != before, lost.isDone);
        QCOMPARE(tried.shown(omar), served);
        const QString told = omar.notices.text() + u'\n' + omar.dialogs.latest["text"].toString();
        const QString failure = lost.reason.isEmpty() ? omar.texts.text(tried.failure) : lost.reason;
        // If the deed was done, the failure must not be told; if it wasn't, it must be.
        QVERIFY2(told.contains(failure) != lost.isDone, qPrintable(told));
        QVERIFY2(!told.contains(omar.texts.text("error.outcome_unknown")), qPrintable(told));
    }

private:
    DevService m_service;
};

QTEST_MAIN(OwnChangesTest)
#include "test_own_changes.moc"
