/*
 * Loads the media library when a room is first asked for, sends it requests as protobuf messages,
 * and brings what it calls back with to the right receiver. Requests get a direct answer; where
 * the result comes later, a callback waits in m_waiting under the event's kind and id. The library
 * calls hear() on its own threads: audio and video frames go straight to the stream's taker, while
 * other events are queued to the engine's thread and end in handle(). So m_rooms and m_waiting are
 * used without a lock, and m_streams has one.
 */
#include "MediaEngine.h"

#include "EngineRoom.h"

#include "platform/FreeMemory.h"

#include <QLibrary>
#include <QThreadPool>

#include <shared_mutex>

using namespace fields;

namespace {

#ifdef Q_OS_WIN
constexpr auto libraryFile = "/media-engine.dll";
#else
constexpr auto libraryFile = "/media-engine.so";
#endif

// The library calls back without telling which engine is meant, so there can be only one.
std::shared_mutex presentLock;
// Set by load() and cleared by the destructor. Readers share the lock, so several library threads
// can deliver at the same time.
MediaEngine *present = nullptr;

// The part of a room event that describes an object which the engine hands over to us.
ProtoReader ownedBy(int kind, const ProtoReader &event)
{
    switch (kind) {
    case engine::ParticipantConnected:
        return event.message(ParticipantConnected::Info);
    case engine::TrackPublished:
    case engine::TrackSubscribed:
        return event.message(ParticipantEvent::Detail);
    case engine::DataReceived:
        return event.message(DataPacketReceived::User).message(UserPacket::Data);
    // Other kinds hand over no object, and an empty reader stands for that.
    default:
        return ProtoReader();
    }
}

} // namespace

struct MediaEngine::Library {
    explicit Library(const QString &file) : library(file) {}

    template <typename Function>
    void resolve(Function &function, const char *name)
    {
        // The cast is unchecked, so the pointer types below must match the library's functions
        // exactly.
        function = reinterpret_cast<Function>(library.resolve(name));
        if (!function)
            throw FailureError({Failure::RoomFailed, 0, "media_engine", library.errorString()});
    }

    QLibrary library;
    void (*initialize)(void (*)(const uint8_t *, size_t), bool, const char *, const char *);
    uint64_t (*request)(const uint8_t *, size_t, const uint8_t **, size_t *);
    bool (*dropHandle)(uint64_t);
    void (*dispose)();
};

EngineHandle::~EngineHandle()
{
    // An id of 0 means that this handle owns nothing.
    if (m_id)
        m_engine->drop(m_id);
}

MediaEngine::MediaEngine(const QString &dataFolder, Clock &clock, QObject *parent)
    : QObject(parent), m_file(dataFolder + libraryFile), m_clock(clock), m_ownAddresses(clock)
{}

MediaEngine::~MediaEngine()
{
    if (!m_library)
        return;
    // Outside the lock: the library waits here for its threads, and these may be calling us.
    m_library->dispose();
    // Waits until calls of hear() that are still running have ended. Later ones find null and do
    // nothing.
    const std::unique_lock lock(presentLock);
    present = nullptr;
}

MediaRooms MediaEngine::rooms()
{
    // Loading is put off until the returned function is called, which may throw if the library is
    // missing. The function holds this engine and must not outlive it.
    return [this] {
        load();
        return std::make_unique<EngineRoom>(*this);
    };
}

void MediaEngine::load()
{
    if (m_library)
        return;
    // Stays local until all functions are found. If one is missing, resolve() throws, m_library
    // remains null and the next call tries again.
    auto library = std::make_unique<Library>(m_file);
    library->library.setLoadHints(QLibrary::ResolveAllSymbolsHint);
    library->resolve(library->initialize, "livekit_ffi_initialize");
    library->resolve(library->request, "livekit_ffi_request");
    library->resolve(library->dropHandle, "livekit_ffi_drop_handle");
    library->resolve(library->dispose, "livekit_ffi_dispose");
    {
        // Comes before initialize(), as hear() discards whatever arrives while no engine is
        // present.
        const std::unique_lock lock(presentLock);
        Q_ASSERT(!present);
        present = this;
    }
    m_library = std::move(library);
    // A value set from outside is kept.
    if (!qEnvironmentVariableIsSet("RUST_LOG"))
        qputenv("RUST_LOG", "off"); // what it prints holds addresses and keys of connections
    // The library needn't send us its log. The texts name the language and version of what uses it.
    m_library->initialize(&MediaEngine::hear, false, "cpp", "1");
}

void MediaEngine::drop(quint64 handle) const
{
    m_library->dropHandle(handle);
}

QByteArray MediaEngine::request(const engine::Call &call, const ProtoWriter &message) const
{
    const QByteArray request = ProtoWriter().add(call.request, message).bytes();
    const uint8_t *answer = nullptr;
    size_t length = 0;
    // The answer's bytes exist as long as this handle.
    const EngineHandle owner(*this, m_library->request(reinterpret_cast<const uint8_t *>(request.data()),
                                                       size_t(request.size()), &answer, &length));
    if (!owner)
        qWarning("The media engine refused request %d", call.request);
    // Copied while the owner still holds the answer; its handle is dropped on return. A refused
    // request gives an empty array.
    return ProtoReader({answer, qsizetype(length)}).bytes(call.answer).toByteArray();
}

EngineHandle MediaEngine::make(const engine::Call &call, const ProtoWriter &message) const
{
    const QByteArray answer = request(call, message);
    return handleOf(ProtoReader(answer).message(Response::Made));
}

void MediaEngine::request(const engine::Call &call, const ProtoWriter &message,
                          std::function<void(const ProtoReader &)> answered)
{
    const QByteArray answer = request(call, message);
    if (!answer.isEmpty()) {
        // To be called on the engine's thread. As take() queues events to that thread, the entry
        // is here before its event is handled. With id 12, for example, the callback waits under
        // {call.event, 12} until an event of that kind carries 12.
        m_waiting.emplace(std::pair(call.event, ProtoReader(answer).number(Response::AsyncId)), std::move(answered));
        return;
    }
    const auto refuse = [answered = std::move(answered)] {
        const auto event = ProtoWriter().add(Callback::Error, QString("refused by the media engine"));
        answered(ProtoReader(event.bytes()));
    };
    // Queued, so that the callback doesn't run inside this call, just as with an accepted request.
    QMetaObject::invokeMethod(this, refuse, Qt::QueuedConnection);
}

Eventual<> MediaEngine::perform(const engine::Call &call, const ProtoWriter &message)
{
    Eventual<> done;
    request(call, message, [done](const ProtoReader &event) {
        if (event.has(Callback::Error))
            done.fail(std::make_exception_ptr(FailureError({Failure::RoomFailed, 0, {}, event.text(Callback::Error)})));
        else
            done.set();
    });
    return done;
}

void MediaEngine::listen(quint64 room, RoomEvents events)
{
    // handle() drops events of rooms that aren't listed, so the entry is made before the engine is
    // told to begin.
    m_rooms[room] = std::make_shared<RoomEvents>(std::move(events));
    request(engine::readyForEvents, ProtoWriter().add(RoomRequest::RoomHandle, room));
}

void MediaEngine::attach(quint64 stream, std::shared_ptr<EngineStream> taker)
{
    const std::lock_guard lock(m_streamsLock);
    m_streams[stream] = std::move(taker);
}

void MediaEngine::detach(quint64 stream)
{
    // A frame that take() has already found a taker for may still reach it after this.
    const std::lock_guard lock(m_streamsLock);
    m_streams.erase(stream);
}

Eventual<> MediaEngine::close(EngineHandle room, std::vector<EngineHandle> others, Eventual<> closed)
{
    // From here on the room's events are dropped, even those already queued.
    m_rooms.erase(room.id());
    struct Kept {
        EngineHandle room;
        std::vector<EngineHandle> others;
    };
    // std::function needs a callback that can be copied, so the handles sit in a shared object
    // until the answer comes.
    const auto kept = std::make_shared<Kept>(std::move(room), std::move(others));
    request(engine::disconnectRoom, ProtoWriter().add(RoomRequest::RoomHandle, kept->room.id()),
            [closed, kept](const ProtoReader &) {
                // Emptied by hand, so that the handles are gone before memory is given back and
                // before the caller learns of the end. The answer isn't looked at: a refusal ends
                // the same way.
                kept->others.clear();
                kept->room = {};
                // Some 35 MB when the user had his camera on. He may still be in the room, over another connection.
                QThreadPool::globalInstance()->start(giveBackFreeMemory);
                closed.set();
            });
    return closed;
}

void MediaEngine::hear(const uint8_t *bytes, size_t length)
{
    const std::shared_lock lock(presentLock);
    if (present)
        present->take({bytes, qsizetype(length)});
}

void MediaEngine::take(QByteArrayView bytes)
{
    const ProtoReader envelope(bytes);
    const int kind = envelope.lastField();
    // Dropped before anything is copied or queued. A callback waiting for one of these kinds would
    // therefore never be called.
    if (kind == engine::AudioCaptured || kind == engine::Logs)
        return;
    if (kind != engine::AudioFrame && kind != engine::VideoFrame) {
        // Copied because handling happens later, when the library's bytes may be gone.
        QMetaObject::invokeMethod(this, [this, copy = bytes.toByteArray()] { handle(copy); }, Qt::QueuedConnection);
        return;
    }

    const ProtoReader event = envelope.message(kind);
    const ProtoReader frame = event.message(StreamEvent::FrameReceived);
    // Releases the frame's buffer at the end of this function, so a taker must copy the samples or
    // pixels that it wants to keep.
    const EngineHandle owned = handleOf(frame.message(FrameReceived::Buffer));
    if (!owned)
        return; // the stream's end
    // The lock covers just the search. The shared pointer keeps the taker alive if its stream is
    // detached meanwhile.
    std::shared_ptr<EngineStream> taker;
    {
        const std::lock_guard lock(m_streamsLock);
        if (const auto found = m_streams.find(event.number(StreamEvent::StreamHandle)); found != m_streams.end())
            taker = found->second;
    }
    if (taker)
        taker->take(frame);
}

void MediaEngine::handle(const QByteArray &bytes)
{
    const ProtoReader envelope(bytes);
    const int kind = envelope.lastField();
    const ProtoReader event = envelope.message(kind);
    if (kind == engine::RoomEvent) {
        const int what = event.lastField();
        const ProtoReader details = event.message(what);
        // Taken over before the room is looked up, so that an object sent to a room already closed
        // is released too.
        EngineHandle owned = handleOf(ownedBy(what, details));
        const auto room = m_rooms.find(event.number(fields::RoomEvent::RoomHandle));
        if (room == m_rooms.end())
            return;
        const auto events = room->second; // a copy, as the room may be deleted by its own event
        (*events)(what, details, std::move(owned));
    } else if (kind == engine::Panic) {
        qWarning("The media engine failed: %s", qPrintable(event.text(fields::Panic::Message)));
    } else if (auto waiting = m_waiting.extract({kind, event.number(Callback::AsyncId)})) {
        // The entry was taken out first, so a callback runs once at most and may itself make new
        // requests.
        waiting.mapped()(event);
    }
}
