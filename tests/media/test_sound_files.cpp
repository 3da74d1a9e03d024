// Voice notes can come from any program. Whatever they claim, reading one may cost no more than the longest valid note,
// which has eleven seconds: some programs stop recording a little late. Names of tables, such as "stsz", are those of
// MPEG-4.
#include "base/Assets.h"
#include "base/Failure.h"
#include "platform/MediaSound.h"
#include "platform/media/SoundFiles.h"
#include "support/Memory.h"
#include "support/Places.h"

#include <QProcess>
#include <QRandomGenerator>
#include <QTest>
#include <QUrl>
#include <QtEndian>

#include <cmath>

static constexpr size_t second = 2 * MediaSound::sampleRate; // samples, left and right

// A steady tone with a peak of 8000 on one channel, written in at most 100,000 bytes. Reading
// gives left and right, so twice as many samples come back.
static QByteArray note(int seconds)
{
    std::vector<qint16> tone(size_t(seconds) * MediaSound::sampleRate);
    for (size_t place = 0; place < tone.size(); ++place)
        tone[place] = qint16(8000 * std::sin(double(place) / 20));
    return soundfiles::writeSpeech(tone, 100'000);
}

// Writes numbers into a table of the file, `place` bytes after the table's name.
static QByteArray edit(QByteArray file, const char *table, int place, const QList<quint32> &numbers)
{
    // The 4 skips the name itself, which must occur in the file. In "stsz", place 4 passes version
    // and flags, so {1, 85'000'000} sets the frame size and then the number of frames.
    const qsizetype start = file.indexOf(table) + 4 + place;
    for (int i = 0; i < numbers.size(); ++i)
        qToBigEndian(numbers[i], file.data() + start + 4 * i);
    return file;
}

// A refused file counts as no samples, so tests may accept either a refusal or a short result.
// Other exceptions still fail the test.
static size_t samplesIn(const QByteArray &file)
{
    try {
        return soundfiles::readNote(file).size();
    } catch (const FailureError &) {
        return 0;
    }
}

class SoundFilesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void readsWhatItWrites()
    {
        const std::vector<qint16> samples = soundfiles::readNote(note(2));
        // A tenth of a second either way is allowed, as compression need not keep the exact
        // length.
        QVERIFY(samples.size() > 2 * second - second / 10 && samples.size() < 2 * second + second / 10);
        // Looks at the stretch from half a second to one second, away from the start and the end.
        const auto [lowest, highest] = std::minmax_element(samples.begin() + second / 2, samples.begin() + second);
        QVERIFY(*lowest < -7000 && *lowest > -9000 && *highest > 7000 && *highest < 9000);
        QVERIFY(soundfiles::readOwnSound(assets::path("sounds/in.mp3")).size() > second / 10);
        QVERIFY(soundfiles::readOwnSound(assets::path("sounds/mention.wav")).size() > second / 10);
    }

    // Whoever tries the program with simulated members shall hear them.
    void readsWhatSimulatedMembersHum()
    {
        // The fixed seed makes the same hum in each run.
        const QString script = R"(
            const { Random } = await import('%1/random.mjs');
            const { humming } = await import('%1/drawing/humming.mjs');
            process.stdout.write(humming(new Random(1)).file);
        )";
        // An import needs a URL for an absolute path on some platforms, and encoding keeps spaces
        // in the folder's name from breaking it.
        const QString service = QUrl::fromLocalFile(places::source() + "/devservice").toString(QUrl::FullyEncoded);
        QProcess node;
        // Errors go to the test's own output, so what is read below is only the file.
        node.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        node.start("node", {"--input-type=module", "--eval", script.arg(service)});
        QVERIFY(node.waitForFinished(-1));
        const std::vector<qint16> samples = soundfiles::readNote(node.readAll());
        QVERIFY(samples.size() > 2 * second);
        const auto [lowest, highest] = std::minmax_element(samples.begin(), samples.end());
        QVERIFY(*lowest < -7000 && *lowest > -15'000 && *highest > 7000 && *highest < 15'000);
    }

    void believesNoHeader_data()
    {
        // The rows below damage copies: edit() takes the file by value, and this note stays whole.
        const QByteArray good = note(1);
        QTest::addColumn<QByteArray>("file");
        // A well-formed note, but 20 seconds against the limit of eleven.
        QTest::newRow("too long") << note(20);
        QTest::newRow("85 million frames of one byte") << edit(good, "stsz", 4, {1, 85'000'000});
        QTest::newRow("85 million frames in a chunk")
            << edit(edit(good, "stsz", 4, {1, 85'000'000}), "stsc", 12, {85'000'000});
        QTest::newRow("4 billion chunks") << edit(good, "stco", 4, {0xFFFFFFFF});
        QTest::newRow("behind the end") << edit(good, "stco", 8, {0x7FFFFFFF});
        QTest::newRow("cut off") << good.first(good.size() / 2);
        QTest::newRow("a playlist") << QByteArray("#EXTM3U\nhttp://127.0.0.1:9/song.mp3\n");
        QTest::newRow("nothing") << QByteArray();
    }
    void believesNoHeader()
    {
        QFETCH(QByteArray, file);
        const qint64 before = mostMemory();
        QVERIFY(samplesIn(file) <= 11 * second);
        // With eight bytes for each of 85 million frames, a table alone would take 680 megabytes
        // and fail here.
        QVERIFY(mostMemory() - before < 500); // megabytes
    }

    void standsAnySpoiltFile()
    {
        const QByteArray good = note(1);
        // Differs in each run and is printed on failure; put in here as a constant, it repeats the
        // same damage.
        const quint32 seed = QRandomGenerator::global()->generate();
        QRandomGenerator random(seed);
        const qint64 before = mostMemory();
        for (int round = 0; round < 500; ++round) {
            // A fresh copy, so damage does not add up over the rounds.
            QByteArray spoilt = good;
            // Most of the numbers stand behind the sound.
            const qsizetype from = round % 2 ? spoilt.indexOf("moov") : 0;
            // Spoils 1 to 19 places, as the upper bound is excluded: in odd rounds from "moov" on,
            // in even rounds anywhere.
            for (int i = random.bounded(1, 20); i > 0; --i)
                spoilt[random.bounded(from, spoilt.size())] = char(random.bounded(256));
            QVERIFY2(samplesIn(spoilt) <= 11 * second, qPrintable(QString::number(seed)));
        }
        // Measured over all 500 rounds together, so memory kept by each reading would show as
        // well.
        QVERIFY2(mostMemory() - before < 500, qPrintable(QString::number(seed)));
    }
};

QTEST_GUILESS_MAIN(SoundFilesTest)
#include "test_sound_files.moc"
