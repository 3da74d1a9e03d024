// One file with some fields beside it, as a web page's form sends them.
//
//     const FileUpload upload{.address = ..., .fields = {{"session_token", token}}, .name = "photo", .path = path};
//     const ApiReply reply = co_await m_api.postMultipartFile(upload);
#pragma once

#include "base/Clock.h"
#include "platform/HttpClient.h"

struct FileUpload {
    QString address;
    QList<std::pair<QString, QString>> fields = {};
    QString name;          // name of the form's field that holds the file
    QString fileName = {}; // the name that the service is told; without it the file's own
    QString path = {};     // where the file lies
    QByteArray bytes = {}; // its content, when it has no path
    Clock::Duration limit = std::chrono::seconds(60);
    bool withAppKey = true; // the page that takes photos for the chat gets none
};

// Reads the file on another thread. Throws FailureError when there is none.
Task<HttpRequest> formRequest(FileUpload upload);
