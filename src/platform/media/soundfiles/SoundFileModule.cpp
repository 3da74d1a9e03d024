#include "SoundFileModule.h"

#include "FFmpeg.h"
#include "ReadSound.h"
#include "WriteSpeech.h"

// No exception leaves the library.
template <auto function, typename... Arguments>
static auto attempt(Arguments... arguments) -> decltype(function(arguments...))
{
    try {
        return function(arguments...);
    } catch (const std::exception &) {
        return {};
    }
}

extern "C" Q_DECL_EXPORT const SoundFileModule *tavu_sound_files()
{
    av_log_set_level(AV_LOG_QUIET); // what others send is often broken
    static constexpr SoundFileModule module{
        .readNote = attempt<readNote, const QByteArray &, int>,
        .readOwnSound = attempt<readOwnSound, const QByteArray &, int>,
        .writeSpeech = attempt<writeSpeech, const std::vector<qint16> &, int>,
    };
    return &module;
}
