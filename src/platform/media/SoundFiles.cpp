/*
 * Hands sound files to a library loaded at run time and turns its empty answers into
 * FailureErrors. Each function gets the library through module(), so whichever is called first
 * loads it. Both readers pass their samples through checked().
 */
#include "SoundFiles.h"

#include "base/Assets.h"
#include "base/Failure.h"
#include "base/WholeFile.h"
#include "platform/VoiceRecorder.h"
#include "soundfiles/SoundFileModule.h"

#include <QLibrary>

namespace soundfiles {
namespace {

// In ms; some programs stop recording late.
constexpr int longest = std::chrono::milliseconds(longestVoiceNote + std::chrono::seconds(1)).count();

// When loading throws, the static stays uninitialized, and the next call tries again.
const SoundFileModule &module()
{
    static const SoundFileModule *const loaded = [] {
        QLibrary library(assets::path("../sound-files")); // stays loaded
        const auto get = reinterpret_cast<const SoundFileModule *(*)()>(library.resolve("tavu_sound_files"));
        if (!get)
            throw FailureError({.message = library.errorString()});
        return get();
    }();
    return *loaded;
}

// Callers can rely on at least one sample, as an empty result counts as an unreadable file.
std::vector<qint16> checked(std::vector<qint16> samples)
{
    if (samples.empty())
        throw FailureError({.kind = Failure::Unreadable, .message = "there is no sound in it"});
    return samples;
}

} // namespace

std::vector<qint16> readNote(const QByteArray &file)
{
    return checked(module().readNote(file, longest));
}

std::vector<qint16> readOwnSound(const QString &path)
{
    const auto file = readWholeFile(path);
    if (!file)
        throw FailureError({.kind = Failure::FileNotFound, .message = "the sound can't be opened"});
    return checked(module().readOwnSound(*file, longest));
}

// Some sounds need more bits than the encoder was asked to use. Then it is tried again with fewer.
QByteArray writeSpeech(const std::vector<qint16> &samples, qsizetype most)
{
    // Tries 32,000, 24,000, 18,000, 13,500 and 10,125; the next would be 7,593 and ends the loop.
    // An empty file ends it at once.
    for (int bitRate = 32'000; bitRate >= 8'000; bitRate = bitRate * 3 / 4) {
        const QByteArray file = module().writeSpeech(samples, bitRate);
        if (file.isEmpty())
            throw FailureError({.message = "the encoder fails"});
        if (file.size() <= most)
            return file;
    }
    throw FailureError({.kind = Failure::FileTooLarge, .message = "the recording is too long"});
}

} // namespace soundfiles
