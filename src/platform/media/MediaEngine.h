// The media engine: a library of its own, loaded when the first room is joined.
//
//     MediaEngine engine(dataFolder, clock);
//     RoomController rooms(..., engine.rooms());
//
// There is one engine in the program, and it outlives its rooms. Everything below `rooms` is used by these only.
#pragma once

#include "EngineFields.h"
#include "EngineProtocol.h"
#include "Proto.h"

#include "base/Clock.h"
#include "platform/MediaRoom.h"
#include "platform/OwnAddresses.h"

#include <QObject>

#include <map>
#include <mutex>
#include <unordered_map>

class MediaEngine;

// An object inside the engine. It is released when this handle is deleted.
class EngineHandle
{
public:
    EngineHandle() = default;
    EngineHandle(const MediaEngine &engine, quint64 id) : m_engine(&engine), m_id(id) {}
    EngineHandle(EngineHandle &&other) noexcept : m_engine(other.m_engine), m_id(std::exchange(other.m_id, 0)) {}
    EngineHandle &operator=(EngineHandle &&other) noexcept
    {
        std::swap(m_engine, other.m_engine);
        std::swap(m_id, other.m_id);
        return *this;
    }
    ~EngineHandle();

    quint64 id() const { return m_id; }
    explicit operator bool() const { return m_id != 0; }

private:
    const MediaEngine *m_engine = nullptr;
    quint64 m_id = 0;
};

// Takes the frames of one track, on the engine's threads.
class EngineStream
{
public:
    virtual ~EngineStream() = default;
    virtual void take(const ProtoReader &frame) = 0;
};

class MediaEngine : public QObject
{
    Q_OBJECT

public:
    MediaEngine(const QString &dataFolder, Clock &clock, QObject *parent = nullptr);
    ~MediaEngine() override;

    MediaRooms rooms();

    // Loads the library. Throws a FailureError when that fails.
    void load();
    Clock &clock() const { return m_clock; }
    OwnAddresses &ownAddresses() { return m_ownAddresses; }

    // May be called on any thread. Empty when the engine refuses. The caller has to release objects in the answer.
    QByteArray request(const engine::Call &call, const ProtoWriter &message) const;

    // Makes an object in the engine, and returns its handle.
    EngineHandle make(const engine::Call &call, const ProtoWriter &message) const;
    EngineHandle handleOf(const ProtoReader &owned) const { return {*this, idOf(owned)}; }
    static quint64 idOf(const ProtoReader &owned)
    {
        return owned.message(fields::Owned::Handle).number(fields::OwnedHandle::Id);
    }

    // For requests that take longer. `answered` is also called for a refusal, which has an error.
    void request(const engine::Call &call, const ProtoWriter &message,
                 std::function<void(const ProtoReader &event)> answered);
    Eventual<> perform(const engine::Call &call, const ProtoWriter &message);

    // Called for each event of a room. The object `owned` is released unless the function keeps it.
    using RoomEvents = std::function<void(int kind, const ProtoReader &event, EngineHandle owned)>;
    void listen(quint64 room, RoomEvents events);

    void attach(quint64 stream, std::shared_ptr<EngineStream> taker);
    void detach(quint64 stream);

    // When the latest attempt of a user to enter a room ends, by his identity and the room. One that was given up goes on in
    // the engine.
    QHash<std::pair<QString, QString>, Eventual<>> &attempts() { return m_attempts; }

    // Leaves a room. `closed` is set when the server was told and all handles are released.
    Eventual<> close(EngineHandle room, std::vector<EngineHandle> others, Eventual<> closed = {});

private:
    friend class EngineHandle;
    struct Library;

    static void hear(const uint8_t *bytes, size_t length); // the library calls this for each event, on its threads
    void take(QByteArrayView bytes);
    void handle(const QByteArray &bytes);
    void drop(quint64 handle) const;

    const QString m_file;
    Clock &m_clock;
    OwnAddresses m_ownAddresses;
    std::unique_ptr<Library> m_library;

    std::unordered_map<quint64, std::shared_ptr<RoomEvents>> m_rooms;
    QHash<std::pair<QString, QString>, Eventual<>> m_attempts;
    std::map<std::pair<int, quint64>, std::function<void(const ProtoReader &)>>
        m_waiting; // by the kind of event and its number

    std::mutex m_streamsLock;
    std::unordered_map<quint64, std::shared_ptr<EngineStream>> m_streams;
};
