#include <QLibrary>
#include <QTest>

class MediaEngineTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void loads()
    {
        QLibrary engine(MEDIA_ENGINE);
        engine.setLoadHints(QLibrary::ResolveAllSymbolsHint);
        QVERIFY2(engine.load(), qPrintable(engine.errorString()));
        QVERIFY(engine.resolve("livekit_ffi_initialize"));
    }
};

QTEST_GUILESS_MAIN(MediaEngineTest)
#include "test_media_engine.moc"
