// Included by whatever plays sound through Qt.
#pragma once

#include <QtGlobal>

#ifdef Q_OS_LINUX
// Qt's other way to play is to crash where GStreamer lacks a plug-in. This has to be said before Qt plays anything.
inline const bool isPlayerBackendChosen =
    qEnvironmentVariableIsSet("QT_MEDIA_BACKEND") || qputenv("QT_MEDIA_BACKEND", "ffmpeg");
#endif
