/*
 * Loads, shows, adds and deletes the comments on one photo. Every load of the list goes through
 * fetch(), which numbers its requests so that a late answer can't replace a newer one. A new
 * comment passes from write() through send() and change() to deliver(); a chosen row passes
 * through confirmAndErase() and change() to erase(). Both ends use fetch() again to see what the
 * service has stored when an answer is lost. m_textBeingSent and m_deletedId mark the work of this
 * object, while m_matter also covers work begun by an earlier one for the same photo.
 */
#include "PhotoComments.h"

#include "base/PastTime.h"
#include "base/Times.h"
#include "services/RefusalText.h"
#include "ui/Avatars.h"
#include "ui/MemberSignIn.h"

PhotoComments::PhotoComments(const ProfileNeeds &needs, qint64 photoId, const Commenter &user)
    : m_needs(needs), m_photoId(photoId), m_user(user),
      m_rows([this](const ImageComment &comment) { return rowOf(comment); },
             [this](const ImageComment &comment, const QString &) {
                 // m_deletedId has room for one comment, so a row chosen while another is being
                 // deleted does nothing.
                 if (!isDeleting() && mayDelete(comment))
                     m_erasing.run(confirmAndErase(comment));
             })
{
    connect(&needs.changes, &AccountChanges::changed, this, [this](const QString &matter) {
        if (matter != m_matter)
            return;
        // A change that this object is neither sending nor deleting was begun by an earlier one
        // for the same photo, which had its own list. The list here is loaded again when that
        // change is over, and only if it was loaded before; otherwise loadOnce() will do it.
        const bool isOfEarlierView = m_textBeingSent.isEmpty() && !isDeleting();
        if (isOfEarlierView && m_isKnown && !isSending())
            reload();
        Q_EMIT changed();
    });
}

QVariantMap PhotoComments::rowOf(const ImageComment &comment) const
{
    const QString &name = comment.commenterName;
    const QDateTime time = tryParseDateTime(comment.commentedAt);
    // Taking the remainder at each step keeps the sum small and the result from 0 to 5. For "Ab",
    // 65 % 6 gives 5, then (5 + 98) % 6 gives 1. An empty name gives 0.
    const auto add = [](int sum, QChar letter) { return (sum + letter.unicode()) % 6; };
    return {{"name", name},
            {"initial", Avatars::nameInitial(name)},
            {"color", std::accumulate(name.begin(), name.end(), 0, add)},
            {"isPremium", comment.isPremium},
            {"time",
             time.isValid() ? relativeTimeText(m_needs.clock, m_needs.texts, time, "yyyy-MM-dd") : comment.commentedAt},
            {"text", comment.text},
            {"isEmoji", comment.isEmoji},
            {"mayDelete", mayDelete(comment)},
            {"isBeingDeleted", comment.id == m_deletedId}};
}

void PhotoComments::updateRights()
{
    // m_user is a reference, so the new name and key are here already. The rows are made again
    // because their "mayDelete" was worked out with the old ones.
    m_rows.showAnew();
    Q_EMIT changed();
}

bool PhotoComments::isOwn(const ImageComment &comment) const
{
    // Without the first test, a user who has no name yet would own the comments that came without
    // one.
    return !m_user.name.isEmpty() &&
           comment.commenterName.trimmed().compare(m_user.name.trimmed(), Qt::CaseInsensitive) == 0;
}

bool PhotoComments::mayDelete(const ImageComment &comment) const
{
    // 0 in m_deletedId means that nothing is being deleted, so a comment needs a number above it.
    // The edit key allows deleting other people's comments, too.
    return comment.id > 0 && (isOwn(comment) || !m_user.editKey.isEmpty());
}

qsizetype PhotoComments::countOwn(const QString &text) const
{
    return std::ranges::count_if(m_rows.records(),
                                 [&](const ImageComment &each) { return isOwn(each) && each.text.trimmed() == text; });
}

void PhotoComments::loadOnce()
{
    if (!m_isKnown && !isLoading() && !m_hasFailed && m_photoId > 0)
        reload();
}

void PhotoComments::reload()
{
    m_loading.restart(load());
}

Task<> PhotoComments::load()
{
    co_await fetch();
}

// Returns whether the list has come from the service.
Task<bool> PhotoComments::fetch()
{
    const int asked = ++m_asked;
    m_isLoading = true;
    Q_EMIT changed();
    std::optional<QList<ImageComment>> comments;
    try {
        comments = co_await m_calls.fetchImageComments(m_photoId);
    } catch (const FailureError &) {
    }
    // If request 2 is answered before request 1, m_shown is 2 and the answer to 1 is dropped. If 1
    // is answered first, its list is shown, but loading goes on until 2 is answered.
    if (asked > m_shown) {
        m_shown = asked;
        // A failure after a successful load leaves the old list known and in its place, with the
        // error beside it.
        m_isKnown = m_isKnown || comments;
        m_hasFailed = !comments;
        if (comments)
            m_rows.show(*comments);
    }
    if (asked == m_asked)
        m_isLoading = false;
    Q_EMIT changed();
    co_return comments.has_value();
}

void PhotoComments::write(const QString &text)
{
    const QString comment = text.trimmed();
    // The length is counted in code points: 300 emoji of two UTF-16 units each count as 300, not
    // 600. Blanks at the ends count, too, as the text is measured untrimmed.
    if (comment.isEmpty() || text.toUcs4().size() > longest() || isSending() || !mayWrite())
        return;
    // Set before the sending starts, so isSending() holds at once and a second call is turned
    // away.
    m_textBeingSent = comment;
    Q_EMIT changed();
    m_writing.run(send(comment));
}

Task<> PhotoComments::send(QString text)
{
    const QString token = co_await sessionToAct(m_needs, m_needs.sessionStore); // somebody else's may be there later
    const std::function<Task<ChangeResult>()> deliverIt = [this, text, token] { return deliver(text, token); };
    const ChangeResult result = co_await change(deliverIt, "profile.view.comment_sent", "profile.view.comment_failed");
    m_textBeingSent.clear();
    Q_EMIT changed();
    if (result.isDone())
        Q_EMIT written(text);
}

// The open profile stays until this is done, also when its panel is closed.
Task<ChangeResult> PhotoComments::change(std::function<Task<ChangeResult>()> send, QString doneKey, QString failedKey)
{
    const auto tell = [needs = m_needs, doneKey, failedKey](const ChangeResult &result) {
        if (result.isDone())
            needs.tell(doneKey);
        else
            needs.notices.showSnackBar(refusalText(needs.texts, result, needs.text(failedKey)), Notices::Warning);
    };
    co_return co_await m_needs.changes.run<ChangeResult>(m_matter, send, tell);
}

// When the answer is lost, the comment may have been saved or not, and sending it again could put it there twice. So
// the list is loaded first, to see whether it has arrived.
Task<ChangeResult> PhotoComments::deliver(QString text, QString token)
{
    if (token.isEmpty())
        co_return ChangeResult{ChangeResult::Refused, withoutSession()};
    // Say he had one comment "Nice" and the answer to a second was lost. On the next try, two in
    // the fresh list mean that it has arrived, and it isn't sent again; one means that it has to
    // be sent.
    const bool mayBeThere = m_tried == text;
    if (mayBeThere || !m_isKnown) {
        const bool isUpToDate = co_await fetch();
        if (!isUpToDate)
            co_return ChangeResult{.kind = mayBeThere ? ChangeResult::Unknown : ChangeResult::NotDone};
    }
    if (!mayBeThere) {
        m_tried = text;
        // Counted only for a new text. On a second try the number from before the first must stay,
        // or a comment that did arrive would be counted as an old one.
        m_ownBefore = countOwn(text);
    }
    ChangeResult result{.kind = ChangeResult::Done};
    if (countOwn(text) <= m_ownBefore) {
        const ImageComments::Draft comment{m_photoId, m_user.name, m_user.accountType, text};
        Change change;
        change.send = [&] { return m_calls.addImageComment(comment, token); };
        change.holds = [&]() -> Task<std::optional<bool>> {
            const bool isUpToDate = co_await fetch();
            co_return isUpToDate ? std::optional(countOwn(text) > m_ownBefore) : std::nullopt;
        };
        result = co_await makeChange(m_needs.clock, std::move(change));
        if (result.reply.isSuccess())
            co_await fetch();
    }
    // Any other result settles whether the text has arrived. After Unknown it is kept, so that the
    // next try looks first.
    if (result.kind != ChangeResult::Unknown)
        m_tried.clear();
    co_return result;
}

void PhotoComments::setDeleted(qint64 id)
{
    m_deletedId = id;
    m_rows.showAnew();
}

Task<> PhotoComments::confirmAndErase(ImageComment comment)
{
    const Question question{.title = "profile.view.comment_delete_title",
                            .text = "profile.view.comment_delete_confirm",
                            .cancel = "profile.gallery.cancel",
                            .confirm = "profile.view.comment_delete",
                            .isDangerous = true};
    const bool isSure = co_await m_needs.ask(question);
    if (!isSure)
        co_return;
    setDeleted(comment.id);
    const QString token = co_await m_needs.sessionStore.readSessionToken();
    const std::function<Task<ChangeResult>()> eraseIt = [this, comment, token] { return erase(comment, token); };
    co_await change(eraseIt, "profile.view.comment_delete_success", "profile.view.comment_delete_failed");
    setDeleted(0);
}

// When the answer is lost, the list tells whether the comment is gone.
Task<ChangeResult> PhotoComments::erase(ImageComment comment, QString token)
{
    // Names change hands, so the profile's key decides where there is one.
    const auto right = m_user.editKey.isEmpty() ? ImageComments::Session : ImageComments::EditKey;
    const QString secret = right == ImageComments::EditKey ? m_user.editKey : token;
    const auto isIt = [&](const ImageComment &each) { return each.id == comment.id; };
    Change change;
    change.looksWhenRefused = true; // somebody else may have deleted it already
    change.send = [&] { return m_calls.deleteImageComment(comment.id, right, secret); };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const bool isUpToDate = co_await fetch();
        co_return isUpToDate ? std::optional(std::ranges::none_of(m_rows.records(), isIt)) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_needs.clock, std::move(change));
    if (result.reply.isSuccess()) {
        // The row goes at once, even if the load that follows fails.
        m_rows.removeIf(isIt);
        co_await fetch();
    }
    co_return result;
}
