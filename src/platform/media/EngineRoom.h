// A media room over the media engine.
#pragma once

#include "ArrivingTracks.h"
#include "OwnTracks.h"

class EngineRoom : public MediaRoom
{
    Q_OBJECT

public:
    explicit EngineRoom(MediaEngine &engine) : m_engine(engine) {}
    ~EngineRoom() override;

    Task<> join(QUrl address, QString token) override;
    Eventual<> leave() override;
    bool hasMoved() const override;
    Eventual<> send(const QByteArray &payload, const QString &topic, const QStringList &to,
                    MediaMessage::Delivery delivery) override;
    Eventual<> publish(MediaTrack::Source source, QSize size) override;
    Eventual<> unpublish(MediaTrack::Source source) override;
    void setMuted(MediaTrack::Source source, bool muted) override;
    void sendPicture(const QVideoFrame &picture) override;
    void setSoundOn(bool on) override;
    void showCameraTo(const QStringList &identities) override;
    std::shared_ptr<MediaSound> sound() override { return m_sound; }

protected:
    void subscribe(const QString &identity, const QString &sid, bool wanted) override;

private:
    struct Attempt; // a try to join

    Task<> beginToJoin(std::pair<QString, QString> who);
    Task<> findOwnAddress(QUrl server);
    void tryToJoin();
    void fail(const Failure &failure);
    void enter(const ProtoReader &joined);
    Eventual<> release();
    void end(quint64 reason);
    void handle(int kind, const ProtoReader &event, EngineHandle owned);
    void handleTrack(int kind, const ProtoReader &event, EngineHandle owned);
    void receive(const ProtoReader &event);
    void becomeKnownAfter(Clock::Duration delay);
    void onSelfAnnounced(const QString &connection);
    void countAsSpeaking(const QString &identity, Clock::Duration span);
    void tellSpeakers();
    void removeUnlessRenewed(const QString &identity);
    void setPermissions(bool hasCamera);
    void setPermissionsSoon(); // one request for all who come at the same time

    MediaEngine &m_engine;
    std::shared_ptr<Attempt> m_attempt;
    EngineHandle m_room;
    std::unique_ptr<OwnTracks> m_own;           // null outside of a room
    std::unique_ptr<ArrivingTracks> m_arriving; // null until a room is entered
    std::shared_ptr<EngineSound> m_sound;
    bool m_isSoundOn = true;
    std::map<QString, Clock::Timer> m_speaking; // each timer ends when its member has been silent for a while
    QString m_knownConnection; // the sid with which the user was announced last
    bool m_goesOn = false;     // after a break: the announced connection continues
    Clock::Timer m_introducing;
    QStringList m_cameraViewers;
    QByteArray m_permitted; // the permissions that the server was told last
    Clock::Timer m_permitting;
    QStringList m_unclear; // members who were reported as gone, but may only get a new connection
    Clock::Timer m_removing;
    QHostAddress m_ownAddress; // from which this computer reaches the server; null while that isn't known
    Scope m_flows;
};
