// The top supporters of all time, of this month and of this week, and the user's own rank. It opens through
// the door "gift_leaderboard".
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

    // The list of the chosen period
    Q_PROPERTY(Period period READ period WRITE choose NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(QVariantList rows READ rows NOTIFY changed)
    Q_PROPERTY(QString viewerText READ viewerText NOTIFY changed) // empty while the user's own rank is unknown
    Q_PROPERTY(bool isViewerRanked READ isViewerRanked NOTIFY changed)

    // The user wants to send a gift, and a hint tells him to choose its receiver in the room. Agreed: it stays until he
    // closes it, also when he has chosen somebody.
    Q_PROPERTY(bool asksForReceiver READ asksForReceiver NOTIFY asksForReceiverChanged)

public:
    enum Period { All, Week, Month };
    Q_ENUM(Period)

    Leaderboard(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room);

    void openGiftLeaderboard();

    Period period() const { return m_period; }
    void choose(Period period);

    // Asks the service when the known list is older than 45 seconds, or than the user's last gift.
    Q_INVOKABLE void loadGiftLeaderboard() { ask(Recent); }
    Q_INVOKABLE void reload() { ask(Newest); }

    bool isLoading() const { return board().isLoading; }
    QString errorText() const;
    QVariantList rows() const;
    QString viewerText() const;
    bool isViewerRanked() const;

    // The entries of somebody's menu, as EntryMenu shows them.
    Q_INVOKABLE QVariantList menuOf(const RankedGiver &row) const;
    Q_INVOKABLE void open(const QString &door, const RankedGiver &row) const;

    Q_INVOKABLE void sendGift();
    bool asksForReceiver() const { return m_asksForReceiver; }
    Q_INVOKABLE void hidePickReceiverHint() { setAsksForReceiver(false); }

Q_SIGNALS:
    void changed();
    void asksForReceiverChanged();

private:
    // Each period has a board and a request of its own, so an answer can't end up under another period. A new request
    // for a period ends its previous one.
    struct Board {
        std::optional<LeaderboardReply> reply = {};
        QString token = {}; // the session token with which it was asked for
        Clock::Duration loadedAt{0};
        int walletState = 0; // `m_walletState` when it was asked for
        bool isLoading = false;
        bool hasFailed = false;
        Scope request;
    };

    enum Age { Recent, Newest };

    Task<> show();
    void ask(Age wanted);
    Task<> load(Board &board, QString period, Age wanted);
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
    int m_walletState = 0; // another number after each change; a gift that the user has paid changes the ranks, too
    qint64 m_viewerId = 0;
    bool m_asksForReceiver = false;
    Scope m_dialog;
};
