/*
 * Builds the body of a multipart form in memory: the fields first, then the file, whose bytes are
 * read from its path or taken as given.
 */
#include "FileUpload.h"

#include "base/Background.h"
#include "base/Failure.h"
#include "base/WholeFile.h"

#include <QUuid>

namespace {

// Writes a name into a header as browsers do.
QByteArray quoted(QString text)
{
    // A quote or line break would end the name or the header early: a"b.png is sent as
    // "a%22b.png".
    return '"' + text.replace(u'\r', "%0D").replace(u'\n', "%0A").replace(u'"', "%22").toUtf8() + '"';
}

} // namespace

Task<HttpRequest> formRequest(FileUpload upload)
{
    if (!upload.path.isEmpty()) {
        const auto read = [path = upload.path] { return readWholeFile(path); };
        const auto bytes = co_await inBackground(*QThreadPool::globalInstance(), read);
        if (!bytes)
            throw FailureError({.kind = Failure::FileNotFound, .message = "File not found"});
        upload.bytes = *bytes;
        // "/home/me/cat.png" gives "cat.png".
        if (upload.fileName.isEmpty())
            upload.fileName = upload.path.section(u'/', -1);
    }

    // The boundary must not occur in the content, so it is made anew for each request.
    const QByteArray boundary = "tavu-" + QUuid::createUuid().toByteArray(QUuid::Id128);
    const QByteArray next = "--" + boundary + "\r\nContent-Disposition: form-data; name=";
    HttpRequest request{.method = "POST",
                        .address = QUrl(upload.address),
                        .headers = {{"Content-Type", "multipart/form-data; boundary=" + boundary}}};
    for (const auto &[name, value] : upload.fields)
        request.body += next + quoted(name) + "\r\n\r\n" + value.toUtf8() + "\r\n";
    // The two dashes after the last boundary end the form.
    request.body += next + quoted(upload.name) + "; filename=" + quoted(upload.fileName) +
                    "\r\nContent-Type: application/octet-stream\r\n\r\n" + upload.bytes + "\r\n--" + boundary +
                    "--\r\n";
    co_return request;
}
