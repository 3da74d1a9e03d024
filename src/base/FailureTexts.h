// What a failure is called: in a sentence for the user, and by a short key that screens choose their panels by.
#pragma once

#include "Failure.h"

#include <QStringList>

class Translations;

// For screens that have no text of their own for a failure. Agreed: it is one Arabic sentence, whatever the language of
// the interface. Only for a failure of the kind `Other` do the words in its text decide which sentence.
QString describeLoadError(const Failure &failure);
QString describeLoadError(const QString &text);

// The service's own error code, else "network_error", "tls_error", "http_error", "rate_limited" or "unknown".
QString errorReasonKey(const Failure &failure);

// What went wrong when the user recorded or played a sound, or sent a picture.
QString recordingErrorText(const Translations &texts, Failure::Kind kind);
QString describeAudioPlaybackError(const Translations &texts, Failure::Kind kind);
QString imageUploadErrorMessage(const Translations &texts, Failure::Kind kind);
