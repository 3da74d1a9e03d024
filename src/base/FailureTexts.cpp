/*
 * Turns failures into text: one Arabic sentence for screens without wording of their own, a short
 * key, and translated texts for recording, playback and pictures. The sentences stand in two
 * tables, a general one and one for the connection to a room, and an entry can be found by failure
 * kind or by a word in a text. Only the kind `Other` leads from the first way to the second. The
 * translated texts depend on the kind alone, with a general key for kinds that have none of their
 * own.
 */
#include "FailureTexts.h"

#include "Translations.h"

namespace {

// One entry serves both lookups: `kinds` for a failure whose kind is known, `words` for a bare
// text, where a single match is enough.
struct Sentence {
    QList<Failure::Kind> kinds;
    QStringList words; // in lower case
    QString text;
};

const QString unknown = QStringLiteral("حدث خطأ، يرجى المحاولة مرة أخرى");

// The order counts: the first sentence with one of its words in the text.
const QList<Sentence> &sentences()
{
    // "Camera permission denied" gets the sentence for NotPermitted, as that entry stands above
    // the camera's. "File not found" has to meet its own entry before the wider "not found". A
    // word added high up takes texts away from the entries below it.
    static const QList<Sentence> sentences = {
        {{Failure::Offline}, {"socket", "network", "connection refused"}, "مشكلة في الاتصال بالإنترنت"},
        {{Failure::TimedOut}, {"timeout", "timed out"}, "انتهت مهلة الاتصال"},
        {{Failure::InsecureConnection}, {"handshake", "certificate"}, "مشكلة في الاتصال الآمن"},
        {{Failure::NotPermitted}, {"permission", "denied"}, "لا توجد صلاحية للقيام بهذا الإجراء"},
        {{Failure::FileNotFound}, {"file not found", "no such file"}, "الملف غير موجود"},
        {{Failure::FileTooLarge}, {"file too large", "size"}, "حجم الملف كبير جداً"},
        {{Failure::Camera}, {"camera"}, "حدث خطأ في الكاميرا"},
        {{Failure::Sound}, {"microphone", "audio"}, "حدث خطأ في الصوت"},
        {{Failure::Recording}, {"recording"}, "حدث خطأ في التسجيل"},
        {{Failure::Server, Failure::Unavailable}, {"500", "server error"}, "خطأ في السيرفر"},
        {{Failure::NotFound}, {"404", "not found"}, "المورد غير موجود"},
        {{Failure::SessionEnded}, {"401", "unauthorized"}, "جلسة منتهية، يرجى إعادة تسجيل الدخول"},
        {{Failure::Forbidden}, {"403", "forbidden"}, "غير مصرح بهذا الإجراء"},
        {{Failure::RateLimited}, {"429", "too many requests"}, "طلبات كثيرة في وقت قصير، انتظر قليلًا ثم حاول مرة أخرى"},
    };
    return sentences;
}

const QList<Sentence> &roomSentences()
{
    // The entry with the empty word must stay last: the search by text never gets past it.
    static const QList<Sentence> sentences = {
        {{Failure::RoomUnreachable},
         {"mediaconnect", "peerconnection", "ice connectivity"},
         "تعذر الاتصال بالغرفة\nيرجى التحقق من اتصالك بالإنترنت"},
        {{Failure::RoomDisconnected}, {"disconnect"}, "تم قطع الاتصال بالغرفة"},
        {{Failure::RoomReconnecting}, {"reconnect"}, "جاري إعادة الاتصال..."},
        {{Failure::RoomFailed}, {""}, "حدث خطأ في الاتصال"}, // for any other text, as each contains ""
    };
    return sentences;
}

QString sentenceFor(const QList<Sentence> &sentences, const QString &lowerCased)
{
    for (const Sentence &sentence : sentences) {
        for (const QString &word : sentence.words) {
            // A plain, case-sensitive substring search: a capital letter in a table's word would
            // never match the lower-cased text.
            if (lowerCased.contains(word))
                return sentence.text;
        }
    }
    return unknown;
}

} // namespace

QString describeLoadError(const Failure &failure)
{
    // No entry lists `Other`, `Refused` or `Unreadable`, so these get past both tables. `Other` is
    // then judged by its message; the other two get the general sentence, whatever their message
    // says.
    for (const auto &list : {sentences(), roomSentences()}) {
        for (const Sentence &sentence : list) {
            if (sentence.kinds.contains(failure.kind))
                return sentence.text;
        }
    }
    return failure.kind == Failure::Other ? describeLoadError(failure.message) : unknown;
}

QString describeLoadError(const QString &text)
{
    const QString lowerCased = text.toLower();
    // Texts about the connection to a room name the media server's software.
    return sentenceFor(lowerCased.contains("livekit") ? roomSentences() : sentences(), lowerCased);
}

QString errorReasonKey(const Failure &failure)
{
    // Asked before the service's own code, so that a rate limit has the same key whether or not
    // the reply carried a code.
    if (failure.kind == Failure::RateLimited)
        return "rate_limited";
    if (!failure.code.isEmpty())
        return failure.code;
    switch (failure.kind) {
    case Failure::Offline:
    case Failure::TimedOut:
        return "network_error";
    case Failure::InsecureConnection:
        return "tls_error";
    // Named apart from the default because nobody may have answered: with status 0 the default
    // would give "unknown".
    case Failure::Unavailable:
        return "http_error";
    default:
        // A 404 without a code gives "http_error"; a camera failure, which has status 0, gives
        // "unknown".
        return failure.status ? "http_error" : "unknown"; // it was answered, but not with what was asked for
    }
}

QString recordingErrorText(const Translations &texts, Failure::Kind kind)
{
    static const QHash<int, QString> keys{{Failure::NotPermitted, "voice.permission_required"},
                                          {Failure::Sound, "voice.microphone_silent"},
                                          {Failure::Recording, "voice.microphone_silent"},
                                          {Failure::FileTooLarge, "voice.message_too_large"}};
    return texts.text(keys.value(kind, "voice.recording_failed"));
}

QString describeAudioPlaybackError(const Translations &texts, Failure::Kind kind)
{
    static const QHash<int, QString> keys{{Failure::Unreadable, "voice.unknown_format"},
                                          {Failure::FileNotFound, "voice.not_loaded"}};
    return texts.text(keys.value(kind, "voice.playback_failed"));
}

QString imageUploadErrorMessage(const Translations &texts, Failure::Kind kind)
{
    static const QHash<int, QString> keys{{Failure::FileTooLarge, "error.image_too_large"},
                                          {Failure::Unreadable, "error.image_unknown_format"},
                                          {Failure::TimedOut, "error.image_upload_timeout"}};
    return texts.text(keys.value(kind, "error.image_upload_failed"));
}
