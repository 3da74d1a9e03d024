/*
 * Holds the people and numbers around one profile and sends the user's changes to them. show()
 * sets whose they are; the lists then get their pages through fetchPage(), either from the service
 * or from what came with the profile. A change goes through send(), which lets one run at a time,
 * to act(), which has the user sign in, sends it and takes over the answer.
 */
#include "ShowcasePeople.h"

#include "MemberSignIn.h"
#include "services/RefusalText.h"

#include <QPointer>

ShowcasePeople::ShowcasePeople(const Ui &ui, SecureSessionStore &sessionStore, GiftShowcases &showcases,
                               const QString &viewerName)
    : m_ui(ui), m_sessionStore(sessionStore), m_showcases(showcases), m_viewerName(viewerName)
{}

void ShowcasePeople::show(const ShowcaseProfile &profile)
{
    m_userId = profile.userId;
    m_isOwner = profile.isOwner;
    m_social = profile.social;
    // The fields above must be set first, as fetchPage() reads them for the reload.
    for (PagedRows *list : {&m_followers, &m_likers, &m_following, &m_liked}) {
        if (list->isKnown())
            list->reload();
    }
    Q_EMIT changed();
}

PagedRows::Fetch ShowcasePeople::fetch(const QString &type)
{
    return [this, type](int number) { return fetchPage(type, number); };
}

// The owner can read all pages. Other viewers only get the latest people, who come with the showcase if he allows it.
Task<PagedRows::Page> ShowcasePeople::fetchPage(QString type, int number)
{
    ShowcasePage<ShowcaseUser> page;
    if (m_isOwner)
        page = co_await m_showcases.fetchShowcaseSocialList(m_userId, type, number);
    else if (type == "followers")
        page = {.entries = m_social.followers, .total = m_social.followerCount};
    else
        page = {.entries = m_social.likers, .total = m_social.likeCount};
    PagedRows::Page rows{.rows = {}, .total = page.total, .hasMore = page.hasMore};
    for (const ShowcaseUser &user : std::as_const(page.entries))
        rows.rows << PagedRows::Row{user.userId, QVariant::fromValue(user)};
    co_return rows;
}

void ShowcasePeople::remove(PagedRows *list, double userId, const QString &name)
{
    const qint64 id = qint64(userId);
    // In these two lists the row's person is the one who is followed or liked, so his id is the
    // action's user. askToRemove() has it the other way round: the owner is the user and the row's
    // person the target.
    if (list == &m_following || list == &m_liked)
        send({id, list == &m_following ? "unfollow" : "unlike"}, list, id);
    else
        m_question.restart(askToRemove(list, id, name));
}

Task<> ShowcasePeople::askToRemove(PagedRows *list, qint64 id, QString name)
{
    const Question question{.title = "gifts.showcase.social.remove_title",
                            .text = "gifts.showcase.social.remove_text",
                            .cancel = "common.cancel",
                            .confirm = "gifts.showcase.social.remove",
                            .values = {{"name", name}},
                            .isDangerous = true};
    const bool isSure = co_await m_ui.ask(question);
    if (isSure)
        send({.userId = m_userId,
              .action = list == &m_followers ? "remove_follower" : "remove_like",
              .targetUserId = id},
             list, id);
}

void ShowcasePeople::send(const GiftShowcases::SocialAction &action, PagedRows *list, qint64 removed)
{
    // The id is 0 until the first show().
    if (m_isBusy || m_userId < 1)
        return;
    // Set before the flow starts, so that a second click is dropped above. act() clears it at its
    // end, also when there was no sign-in.
    m_isBusy = true;
    Q_EMIT changed();
    m_flows.run(act(action, list, removed));
}

Task<> ShowcasePeople::act(GiftShowcases::SocialAction action, PagedRows *list, qint64 removed)
{
    const bool isMember = co_await ensureMember(m_ui, m_sessionStore, GuestSignInFeature::GiftShowcaseSocial);
    if (isMember) {
        action.displayName = m_viewerName;
        const auto send = [showcases = &m_showcases, action] { return showcases->sendShowcaseSocialAction(action); };
        // Neither function holds a bare `this`, as the view may be gone when the answer comes. A
        // refusal is shown in any case, success only if no view is left to show it.
        const auto tell = [ui = m_ui, view = QPointer(this)](const GiftShowcases::SocialResult &result) {
            const QString reason = refusalText(ui.texts, result.change, ui.text("gifts.showcase.social.failed"));
            if (!result.change.isDone())
                ui.notices.showSnackBar(reason, Notices::Warning);
            else if (!view)
                ui.tellDone();
        };
        const auto result = co_await m_ui.changes.run<GiftShowcases::SocialResult>(matter, send, tell);
        // When owner 7 unfollows 9 in his list, the answer is about 9 and must not replace the
        // numbers of 7. The same goes for an answer that comes after show() has changed the
        // profile.
        if (result.social && action.userId == m_userId)
            m_social = *result.social;
        // There is no list after follow() and like().
        if (result.change.isDone() && list)
            list->remove(removed);
    }
    m_isBusy = false;
    Q_EMIT changed();
}
