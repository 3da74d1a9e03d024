/*
 * Creates the quiz's three parts for each room and offers the ways to them: a layer above the
 * chat, and an entry for those with access to the dashboard. The player and the host share one
 * RoomQuiz, which Parts therefore builds first.
 */
#include "Quiz.h"

Quiz::Quiz(const Ui &ui, SoundEffectsPlayer &sounds, ServiceApi &api, SecureSessionStore &sessionStore,
           RoomController &room)
    : m_parts(
          room,
          [&, ui](RoomSession &session) { return std::make_unique<Parts>(ui, sounds, api, sessionStore, session); },
          [this] { Q_EMIT roomChanged(); })
{
    // The handlers ask for host() when they are called, so they reach the current room's host.
    constexpr int order = 8; // among the layers above the chat, which RoomScreen.qml lists
    ui.openers.offerLayer(order, QUrl("qrc:/qt/qml/Tavu/Activities/QuizLayer.qml"));
    ui.openers.offer("competitions",
                     {.icon = "emoji-events",
                      .color = 0xFFA000,
                      .text = "room.admin_tools.competitions",
                      .isOpen = [this](const QVariantMap &) { return host()->hasDashboardAccess(); }},
                     [this](const QVariantMap &) { host()->openCompetitionManager(); });
}
