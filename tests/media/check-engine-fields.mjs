// Compares the numbers that the program uses with the media engine (EngineFields.h, EngineProtocol.h) with those that
// its package defines. They change between versions.
import { readFileSync, readdirSync } from 'node:fs';

const folder = 'node_modules/@livekit/rtc-ffi-bindings/proto';
const messages = new Map(); // of each message the fields' names, by their numbers
for (const file of readdirSync(folder).filter((name) => name.endsWith('_pb.js'))) {
    const source = readFileSync(`${folder}/${file}`, 'utf8');
    for (const [, name, body] of source.matchAll(/makeMessageType\(\s*"livekit\.proto\.([\w.]+)",\s*\(\) => \[([^]*?)\n  \]/g))
        messages.set(
            name,
            new Map([...body.matchAll(/no: (\d+), name: "(\w+)"/g)].map(([, no, field]) => [Number(no), field])),
        );
}

// Where our name stands for several messages or is a shorter one
const theirs = {
    OwnedHandle: ['FfiOwnedHandle'],
    ConnectResult: ['ConnectCallback.Result'],
    ParticipantWithTracks: ['ConnectCallback.ParticipantWithTracks'],
    CreateTrackRequest: ['CreateAudioTrackRequest', 'CreateVideoTrackRequest'],
    MuteRequest: ['LocalTrackMuteRequest'],
    EnablePublicationRequest: ['EnableRemoteTrackPublicationRequest'],
    SubscriptionPermissionsRequest: ['SetTrackSubscriptionPermissionsRequest'],
    CaptureAudioRequest: ['CaptureAudioFrameRequest'],
    CaptureVideoRequest: ['CaptureVideoFrameRequest'],
    NewProcessingRequest: ['NewApmRequest'],
    ProcessRequest: ['ApmProcessStreamRequest', 'ApmProcessReverseStreamRequest'],
    ComponentInfo: ['VideoBufferInfo.ComponentInfo'],
    StreamEvent: ['AudioStreamEvent', 'VideoStreamEvent'],
};
// Each is the common beginning of many messages, which the tests of the room cover.
const common = ['Owned', 'Response', 'Callback', 'RoomRequest', 'ParticipantEvent', 'FrameReceived'];

const problems = [];
const header = (name) => readFileSync(`src/platform/media/${name}`, 'utf8');
for (const [, name, body] of header('EngineFields.h').matchAll(/struct (\w+) \{\s*enum \{([^}]*)\}/g)) {
    if (common.includes(name)) continue;
    for (const message of theirs[name] ?? [name]) {
        if (!messages.has(message)) problems.push(`the package has no message ${message}`);
        for (const [, field, no] of body.matchAll(/(\w+) = (\d+)/g)) {
            const found = messages.get(message)?.get(Number(no)) ?? 'missing';
            if (!found.replaceAll('_', '').includes(field.toLowerCase()))
                problems.push(`field ${no} of ${message} is ${found}, and not ${field}`);
        }
    }
}
for (const [, call, ...numbers] of header('EngineProtocol.h').matchAll(/Call (\w+)\{(\d+), (\d+)(?:, (\d+))?\}/g)) {
    const names = ['FfiRequest', 'FfiResponse', 'FfiEvent'].map((message, i) => messages.get(message).get(Number(numbers[i])));
    if (names.some((name, i) => numbers[i] && name !== names[0])) problems.push(`${call} is ${names.join(', ')}`);
}
for (const problem of problems) console.log(problem);
process.exitCode = problems.length > 0 ? 1 : 0;
