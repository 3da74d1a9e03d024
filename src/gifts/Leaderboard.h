// Who gives most: of all time, this week and this month, and where the user stands. It opens the door "gift_leaderboard".
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/GiftWallet.h"
#include "gifts/RankedGiver.h"
#include "room/RoomController.h"

class Leaderboard : public QObject, public AppWide<Leaderboard>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

    // The board of the chosen period
    Q_PROPERTY(Period period READ period WRITE choose NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(QVariantList rows READ rows NOTIFY changed)
    Q_PROPERTY(QString viewerText READ viewerText NOTIFY changed) // empty: nothing is known of the user
    Q_PROPERTY(bool isViewerRanked READ isViewerRanked NOTIFY changed)

    // The user wants to give something, and is to choose to whom.
    Q_PROPERTY(bool asksForReceiver READ asksForReceiver NOTIFY asksForReceiverChanged)

public:
    enum Period { All, Week, Month };
    Q_ENUM(Period)

    Leaderboard(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room);

    void openGiftLeaderboard();

    Period period() const { return m_period; }
    void choose(Period period);

    // What is known is good for a while, unless the user wants it anew.
    Q_INVOKABLE void loadGiftLeaderboard(bool force = false);

    bool isLoading() const { return board().isLoading; }
    QString errorText() const;
    QVariantList rows() const;
    QString viewerText() const;
    bool isViewerRanked() const;

    // What can be opened of somebody, as EntryMenu shows it.
    Q_INVOKABLE QVariantList menuOf(const RankedGiver &row) const;
    Q_INVOKABLE void open(const QString &door, const RankedGiver &row) const;

    Q_INVOKABLE void sendGift();
    bool asksForReceiver() const { return m_asksForReceiver; }
    Q_INVOKABLE void hidePickReceiverHint() { setAsksForReceiver(false); }

Q_SIGNALS:
    void changed();
    void asksForReceiverChanged();

private:
    // Each period has its own, so no reply comes under another's name. A new request ends the one before.
    struct Board {
        std::optional<LeaderboardReply> reply = {};
        QString token = {}; // of whom it was asked for
        Clock::Duration loadedAt{0};
        bool isLoading = false;
        bool hasFailed = false;
        Scope request;
    };

    Task<> show();
    Task<> load(Board &board, QString period, bool force);
    const Board &board() const { return m_boards[m_period]; }
    void forget();

    bool isOn() const;
    RankedGiver rowOf(const LeaderboardEntry &entry, qint64 mostCredits) const;
    QString identityOf(qint64 userId) const;
    void setAsksForReceiver(bool asks);

    const GiftNeeds m_needs;
    GiftWallet &m_wallet;
    RoomController &m_room;

    std::array<Board, 3> m_boards;
    Period m_period = All;
    qint64 m_viewerId = 0;
    bool m_asksForReceiver = false;
    Scope m_dialog;
};
