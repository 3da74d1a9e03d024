// The fields of the media engine's messages, as far as they are used here, by the names that the engine's package
// (see EngineProtocol.h) gives to the messages and their fields.
#pragma once

namespace fields {

// clang-format off
// An object that the engine hands over: a room, a participant, a track, a stream, a buffer
struct Owned { enum { Handle = 1, Info = 2 }; };
struct OwnedHandle { enum { Id = 1 }; };

// The immediate answer to a request: the object that was made, or the number by which its event will come
struct Response { enum { Made = 1, AsyncId = 1 }; };
// That event
struct Callback { enum { AsyncId = 1, Error = 2, Result = 3 }; };
struct Panic { enum { Message = 1 }; };

// Room
struct ConnectRequest { enum { Url = 1, Token = 2, Options = 3 }; };
struct RoomOptions {
    enum { AutoSubscribe = 1, AdaptiveStream = 2, Dynacast = 3, JoinRetries = 6, SinglePeerConnection = 8 };
};
struct ConnectResult { enum { Room = 1, LocalParticipant = 2, Participants = 3 }; };
struct ParticipantWithTracks { enum { Participant = 1, Publications = 2 }; };
struct RoomRequest { enum { RoomHandle = 1 }; };
struct RoomEvent { enum { RoomHandle = 1 }; };
struct ParticipantConnected { enum { Info = 1 }; };
struct ParticipantsUpdated { enum { Participants = 1 }; };
struct ActiveSpeakersChanged { enum { Identities = 1 }; };
struct Disconnected { enum { Reason = 1 }; };
// All other events about one participant. `Detail` is what has changed: the name, the track, the track's sid, ...
struct ParticipantEvent { enum { Identity = 1, Detail = 2 }; };

struct ParticipantInfo {
    enum { Sid = 1, Name = 2, Identity = 3, State = 4, Metadata = 5, Attributes = 6, JoinedAt = 9, Permission = 11 };
};
struct AttributesEntry { enum { Key = 1, Value = 2 }; };
struct ParticipantPermission { enum { CanPublish = 2 }; };

// Messages
struct PublishDataRequest {
    enum { LocalParticipant = 1, DataPtr = 2, DataLen = 3, Reliable = 4, Topic = 6, DestinationIdentities = 7 };
};
struct DataPacketReceived { enum { Identity = 2, User = 4 }; };
struct UserPacket { enum { Data = 1, Topic = 2 }; };
struct BufferInfo { enum { DataPtr = 1, DataLen = 2 }; };

// Tracks
struct TrackInfo { enum { Sid = 1 }; };
struct TrackPublicationInfo { enum { Sid = 1, Kind = 3, Source = 4, Muted = 9 }; };
struct LocalTrackRepublished { enum { PreviousSid = 2, Info = 3 }; };
struct CreateTrackRequest { enum { Name = 1, Source = 2 }; };
struct PublishTrackRequest { enum { LocalParticipant = 1, Track = 2, Options = 3 }; };
struct TrackPublishOptions {
    enum { VideoEncoding = 1, VideoCodec = 3, Dtx = 4, Red = 5, Simulcast = 6, Source = 7 };
};
struct VideoEncoding { enum { MaxBitrate = 1, MaxFramerate = 2 }; };
struct UnpublishTrackRequest { enum { LocalParticipant = 1, TrackSid = 2, StopOnUnpublish = 3 }; };
struct MuteRequest { enum { Track = 1, Mute = 2 }; };
struct SetSubscribedRequest { enum { Subscribe = 1, Publication = 2 }; };
struct EnablePublicationRequest { enum { Publication = 1, Enabled = 2 }; };
struct SubscriptionPermissionsRequest { enum { LocalParticipant = 1, AllParticipantsAllowed = 2, Permissions = 3 }; };
struct ParticipantTrackPermission { enum { Identity = 1, AllowAll = 2, AllowedTrackSids = 3 }; };

// Sound
struct NewAudioSourceRequest { enum { Type = 1, Options = 2, SampleRate = 3, Channels = 4, QueueSizeMs = 5 }; };
struct AudioSourceOptions { enum { EchoCancellation = 1, NoiseSuppression = 2, AutoGainControl = 3 }; };
struct NewAudioStreamRequest {
    enum { Track = 1, Type = 2, SampleRate = 3, Channels = 4, FrameSizeMs = 7, QueueSizeFrames = 8 };
};
struct CaptureAudioRequest { enum { Source = 1, Buffer = 2 }; };
struct AudioFrameBufferInfo { enum { DataPtr = 1, Channels = 2, SampleRate = 3, SamplesPerChannel = 4 }; };
struct NewProcessingRequest {
    enum { EchoCanceller = 1, GainController = 2, HighPassFilter = 3, NoiseSuppression = 4 };
};
struct ProcessRequest { enum { Apm = 1, DataPtr = 2, Size = 3, SampleRate = 4, Channels = 5 }; };

// Pictures
struct NewVideoSourceRequest { enum { Type = 1, Resolution = 2 }; };
struct VideoSourceResolution { enum { Width = 1, Height = 2 }; };
struct NewVideoStreamRequest { enum { Track = 1, Type = 2, Format = 3, QueueSizeFrames = 5 }; };
struct CaptureVideoRequest { enum { Source = 1, Buffer = 2, TimestampUs = 3, Rotation = 4 }; };
struct VideoBufferInfo { enum { Type = 1, Width = 2, Height = 3, DataPtr = 4, Stride = 6, Components = 7 }; };
struct ComponentInfo { enum { DataPtr = 1, Stride = 2, Size = 3 }; };

// What a stream hands over, for sound and pictures alike
struct StreamEvent { enum { StreamHandle = 1, FrameReceived = 2 }; };
struct FrameReceived { enum { Buffer = 1, Rotation = 3 }; };

// clang-format on

} // namespace fields
