/*
 * Checks which format is chosen for a camera, and that pictures come where no camera exists. The
 * choice is a plain function from a list to an index, tried with a row for each preference. The
 * devices report through signals, so that test waits for a failure with an unknown id, then for
 * pictures with a listed one.
 */
#include "platform/media/CameraDevices.h"

#include <QTest>

class CameraDevicesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void choosesAFormat_data()
    {
        QTest::addColumn<QList<CameraFormat>>("formats");
        QTest::addColumn<int>("best");
        constexpr bool planar = true, packed = false;
        // Each differs from `wanted` in what a row is about: size, speed or layout.
        const CameraFormat small{{640, 480}, 30, planar}, wanted{{1280, 720}, 30, packed},
            slow{{1280, 720}, 10, planar}, large{{1920, 1080}, 30, planar}, unpacked{{1280, 720}, 30, planar},
            fast{{1280, 720}, 60, planar};
        // The right one is last, so taking the first wouldn't pass.
        QTest::newRow("the wanted size") << QList{large, small, wanted} << 2;
        QTest::newRow("rather small than slow") << QList{slow, small} << 1;
        QTest::newRow("rather small than large") << QList{large, small} << 1;
        QTest::newRow("one that needn't be unpacked") << QList{wanted, unpacked} << 1;
        QTest::newRow("not faster than needed") << QList{fast, unpacked} << 1;
        QTest::newRow("the only one") << QList{slow} << 0;
    }
    void choosesAFormat()
    {
        QFETCH(QList<CameraFormat>, formats);
        QTEST(int(bestFormat(formats)), "best");
    }

    void drawsPicturesWhereThereIsNoCamera()
    {
        // Must be set before the devices are created.
        qputenv("TAVU_DRAWN_CAMERA", "1");
        CameraDevices cameras;
        QList<QSize> pictures;
        int failures = 0;
        connect(&cameras, &CameraDevices::pictured, this,
                [&](const QVideoFrame &picture) { pictures << picture.size(); });
        connect(&cameras, &CameraDevices::failed, this, [&] { ++failures; });
        cameras.run("no such camera");
        QTRY_COMPARE(failures, 1);
        if (!cameras.list().first().id.startsWith("drawn"))
            QSKIP("There is a real one here");
        cameras.run(cameras.list().first().id);
        // More than two, so it isn't a single still picture.
        QTRY_VERIFY(pictures.size() > 2);
        cameras.stop();
        QCOMPARE(pictures.first(), QSize(640, 480));
    }
};

QTEST_MAIN(CameraDevicesTest)
#include "test_camera_devices.moc"
