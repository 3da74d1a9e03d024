// The program loads the media engine only when a room is joined. This tells earlier when the engine's package wants
// something that the system doesn't have.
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
