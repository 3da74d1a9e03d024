#include "ImageComments.h"

#include "base/Json.h"
#include "base/JsonRecord.h"

using namespace std::chrono_literals;

static std::optional<ImageComment> readComment(const QJsonObject &entry)
{
    try {
        const JsonRecord comment(entry);
        const bool isEmoji = comment.text("comment_type") == "emoji";
        const QString text = comment.text("comment_text");
        const QString emoji = comment.text("emoji");
        return ImageComment{.id = comment.integer("id"),
                            .commenterName = comment.text("commenter_name"),
                            .isPremium = comment.text("commenter_rt") == "P",
                            .text = isEmoji && !emoji.isEmpty() ? emoji : text,
                            .isEmoji = isEmoji,
                            .commentedAt = comment.text("commented_at")};
    } catch (const FailureError &) {
        return std::nullopt;
    }
}

Task<QList<ImageComment>> ImageComments::fetchImageComments(qint64 photoId)
{
    const QJsonObject body{{"gallery_id", photoId}};
    const ApiReply reply =
        co_await m_api.postJson(m_api.addresses().fixedApiUrl("get_image_comments"), body, 12s, ServiceApi::once);
    if (!reply.isSuccess() || !isListOrAbsent(reply.json["comments"]))
        throw FailureError(reply.failure.value_or(Failure{.kind = Failure::Unreadable}));
    co_return jsonList(reply.json["comments"], readComment);
}

Task<ApiReply> ImageComments::addImageComment(Draft comment, QString sessionToken)
{
    const AddressPairs fields{{"session_token", sessionToken},
                              {"gallery_id", QString::number(comment.photoId)},
                              {"commenter_name", comment.commenterName},
                              {"commenter_rt", comment.accountType},
                              {"comment_type", "text"},
                              {"comment_text", comment.text}};
    co_return co_await post("add_image_comment", fields);
}

Task<ApiReply> ImageComments::deleteImageComment(qint64 commentId, Right right, QString secret)
{
    const AddressPairs fields{{"comment_id", QString::number(commentId)},
                              {right == EditKey ? "ALK" : "session_token", secret}};
    co_return co_await post("delete_image_comment", fields);
}

Task<ApiReply> ImageComments::post(QString page, AddressPairs fields)
{
    HttpRequest request{.method = "POST",
                        .address = QUrl(m_api.addresses().fixedKitUrl(page)),
                        .headers = m_api.defaultHeaders(),
                        .body = withQuery({}, fields).mid(1).toLatin1()};
    request.headers.set("Content-Type", "application/x-www-form-urlencoded; charset=utf-8");
    co_return co_await m_api.ask(std::move(request), 12s, ServiceApi::once);
}
