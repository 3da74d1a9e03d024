// The numbers of the media engine's messages, as its package @livekit/rtc-ffi-bindings 0.12.73 defines them.
// EngineFields.h has the fields within each.
#pragma once

namespace engine {

// A request, its immediate answer, and for what takes longer the event that ends it.
struct Call {
    int request;
    int answer;
    int event = 0;
};

inline constexpr Call connectRoom{3, 3, 5};
inline constexpr Call disconnectRoom{4, 4, 7};
inline constexpr Call publishTrack{5, 5, 9};
inline constexpr Call unpublishTrack{6, 6, 10};
inline constexpr Call publishData{7, 7, 11};
inline constexpr Call setSubscribed{8, 8};
inline constexpr Call createVideoTrack{15, 15};
inline constexpr Call createAudioTrack{16, 16};
inline constexpr Call muteOwnTrack{17, 17};
inline constexpr Call newVideoStream{20, 20};
inline constexpr Call newVideoSource{21, 21};
inline constexpr Call captureVideo{22, 22};
inline constexpr Call newAudioStream{25, 25};
inline constexpr Call newAudioSource{26, 26};
inline constexpr Call captureAudio{27, 27}; // its event tells nothing
inline constexpr Call newProcessing{50, 49};
inline constexpr Call processSpoken{51, 50};
inline constexpr Call processHeard{52, 51};
inline constexpr Call enablePublication{42, 41};
inline constexpr Call permitSubscriptions{48, 47};
inline constexpr Call readyForEvents{83, 82};

enum Event { RoomEvent = 1, VideoFrame = 3, AudioFrame = 4, AudioCaptured = 13, Logs = 18, Panic = 20 };

// What a room event tells, by the number of its field.
enum RoomEventKind {
    ParticipantConnected = 2,
    ParticipantDisconnected = 3,
    TrackPublished = 7,
    TrackUnpublished = 8,
    TrackSubscribed = 9,
    TrackUnsubscribed = 10,
    TrackMuted = 12,
    TrackUnmuted = 13,
    ActiveSpeakers = 14,
    MetadataChanged = 17,
    NameChanged = 18,
    AttributesChanged = 19,
    QualityChanged = 20,
    Disconnected = 22,
    Reconnecting = 23,
    Reconnected = 24,
    EndOfEvents = 26,
    DataReceived = 27,
    ParticipantsUpdated = 38,
    PermissionChanged = 41,
    OwnTrackRepublished = 45,
};

enum ParticipantState { Active = 2 };

enum EndReason {
    UnknownReason = 0,
    Left = 1,
    JoinedElsewhere = 2,
    ServerShutdown = 3,
    Removed = 4,
    RoomDeleted = 5,
    RoomClosed = 10
};

enum TrackKind { Sound = 1 }; // else pictures

enum StreamType { NativeStream = 0 }; // frames as they come
enum SourceType { NativeSource = 0 }; // frames that the program itself hands over
enum VideoCodec { Vp8 = 0 };

enum BufferType { Rgba = 0, I420 = 5, Nv12 = 10 };

} // namespace engine
