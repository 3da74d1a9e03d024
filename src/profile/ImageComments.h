// What people write below each other's photos. All throw FailureError.
#pragma once

#include "services/ServiceApi.h"

struct ImageComment {
    qint64 id = 0;
    QString commenterName = {};
    bool isPremium = false;
    QString text = {};
    bool isEmoji = false; // the text is one, to be shown large
    QString commentedAt = {};

    qint64 key() const { return id; }
    bool operator==(const ImageComment &) const = default;
};

class ImageComments
{
public:
    explicit ImageComments(ServiceApi &api) : m_api(api) {}

    struct Draft {
        qint64 photoId = 0;
        QString commenterName = {};
        QString accountType = {}; // "R" or "P"
        QString text = {};
    };

    // In the service's order, without those that can't be read.
    Task<QList<ImageComment>> fetchImageComments(qint64 photoId);
    Task<> addImageComment(Draft comment, QString sessionToken);

    // His own with his session, those below his photos with the key of his profile.
    enum Right { Session, EditKey };
    Task<> deleteImageComment(qint64 commentId, Right right, QString secret);

private:
    Task<> post(QString page, AddressPairs fields);

    ServiceApi &m_api;
};
