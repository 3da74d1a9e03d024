// The service's calls for comments on photos.
#pragma once

#include "services/ServiceApi.h"

struct ImageComment {
    qint64 id = 0;
    QString commenterName = {};
    bool isPremium = false;
    QString text = {};
    bool isEmoji = false; // the text is a single emoji, which is shown large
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

    // In the service's order; comments that can't be read are left out. Throws FailureError.
    Task<QList<ImageComment>> fetchImageComments(qint64 photoId);
    Task<ApiReply> addImageComment(Draft comment, QString sessionToken);

    // By which right the user deletes a comment: his own comments with his session, all others below his photos with
    // the key that lets him edit his profile.
    enum Right { Session, EditKey };
    Task<ApiReply> deleteImageComment(qint64 commentId, Right right, QString secret);

private:
    Task<ApiReply> post(QString page, AddressPairs fields);

    ServiceApi &m_api;
};
