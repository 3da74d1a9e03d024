// The two peer connections between a client and the server: one for what he sends, one for what he gets. Nothing
// outside this machine is asked.
import * as webrtc from 'werift';
import { trackTypes } from './room.mjs';

function connect(onFailure) {
    const connection = new webrtc.RTCPeerConnection({
        iceUseIpv4: false,
        iceUseIpv6: false,
        iceAdditionalHostAddresses: ['127.0.0.1'],
        bundlePolicy: 'max-bundle',
        codecs: { audio: [webrtc.useOPUS()], video: [webrtc.useVP8()] },
        headerExtensions: { audio: [webrtc.useAudioLevelIndication()], video: [] },
    });
    connection.connectionStateChange.subscribe((state) => state === 'failed' && onFailure());
    return connection;
}

async function describe(connection, description) {
    for (const transport of connection.dtlsTransports) {
        // Without this line, the library would ask a public server for its own address.
        transport.iceTransport.connection.stunServer = undefined;
        mend(transport);
    }
    await connection.setLocalDescription(description);
    return connection.localDescription.sdp;
}

// Removes candidates that are known already. Each description of the client repeats them, and the library would try
// them all again and after a while lose its connection.
function withoutRepetitions(connection, sdp) {
    return connection.remoteDescription ? sdp.replace(/^a=candidate:.*\r?\n/gm, '') : sdp;
}

// The library refuses a track that is only silent, and then also all later tracks in its place.
const withSilentPlaces = (sdp) => sdp.replace(/^m=(audio|video) 0 /gm, 'm=$1 9 ');

// The library numbers its encrypted records from the start again after the first one. The client takes them for
// repetitions, so one message would come a second late. This corrects the numbers.
const mended = new WeakSet();
function mend(transport) {
    if (mended.has(transport)) return;
    mended.add(transport);
    transport.onStateChange.subscribe((state) => {
        if (state === 'connected') transport.dtls.dtls.recordSequenceNumber += 100;
    });
}

export class Incoming {
    #connection;
    #tracks = new Map(); // by the id that the client gave it

    // `onMessage` gets each data message, `onStop` the id of each track that the client no longer sends. `onFailure` is
    // called when nothing has come through for so long that the connection is given up.
    constructor({ onMessage, onStop, onFailure }) {
        this.#connection = connect(onFailure);
        this.#connection.onDataChannel.subscribe((channel) => {
            channel.onMessage.subscribe((bytes) => onMessage(bytes, channel.label === '_reliable'));
        });
        this.onStop = onStop;
    }

    // `onPacket` gets the track's RTP packets, and for sound also how loud it is, from 0 to 1.
    listen(id, onPacket) {
        this.#track(id).onPacket = onPacket;
    }

    askForWholePicture(id) {
        const { receiver, ssrc } = this.#track(id);
        receiver?.sendRtcpPLI(ssrc);
    }

    addCandidate(candidate) {
        return this.#connection.addIceCandidate(candidate);
    }

    async answer(sdp) {
        const offer = withoutRepetitions(this.#connection, sdp);
        await this.#connection.setRemoteDescription({ type: 'offer', sdp: offer });
        const answer = await describe(this.#connection, await this.#connection.createAnswer());
        const sent = new Set();
        for (const transceiver of this.#connection.getTransceivers()) {
            const { receiver, offerDirection } = transceiver;
            // Without this line, the library would give the place to another track while this one is silent.
            transceiver.usedForSender = true;
            // The direction is the server's: what it only receives, the client sends.
            if (!['recvonly', 'sendrecv'].includes(offerDirection)) continue;
            sent.add(receiver.remoteTrackId);
            this.#receive(this.#track(receiver.remoteTrackId), receiver);
        }
        for (const [id, { receiver }] of this.#tracks) {
            if (!receiver || sent.has(id)) continue;
            this.#tracks.delete(id);
            this.onStop(id);
        }
        return withSilentPlaces(answer);
    }

    close() {
        return this.#connection.close();
    }

    #track(id) {
        if (!this.#tracks.has(id)) this.#tracks.set(id, { onPacket() {} });
        return this.#tracks.get(id);
    }

    #receive(track, receiver) {
        if (track.receiver) return;
        track.receiver = receiver;
        const media = receiver.tracks.at(-1);
        track.ssrc = media.ssrc;
        media.onReceiveRtp.subscribe((packet, extensions) => {
            const level = extensions?.[webrtc.RTP_EXTENSION_URI.audioLevelIndication]?.level;
            track.onPacket(packet, level === undefined ? 0 : 10 ** (-level / 20));
        });
    }
}

export class Outgoing {
    #connection;
    #channels;
    #places = new Map(); // for each track's sid, the place where it is or was sent
    #open;
    #isOffered = false;
    #isOutdated = false;
    #isClosed = false;

    // `offer` sends a description to the client. The next one waits until that is answered.
    constructor({ offer, onFailure }) {
        this.offer = offer;
        this.#connection = connect(onFailure);
        this.#channels = {
            reliable: this.#connection.createDataChannel('_reliable', { ordered: true }),
            lossy: this.#connection.createDataChannel('_lossy', { ordered: false, maxRetransmits: 0 }),
        };
        this.#open = new Promise((resolve) => {
            this.#channels.reliable.stateChanged.subscribe((state) => state === 'open' && resolve());
        });
    }

    send(bytes, reliable) {
        const channel = reliable ? this.#channels.reliable : this.#channels.lossy;
        const send = () => channel.readyState === 'open' && channel.send(Buffer.from(bytes));
        if (reliable) this.#open.then(send); // it takes a moment until a newcomer can get messages
        else send();
    }

    // Returns a function that sends the track's packets. A track that was sent before gets its old place.
    add({ type, sid }, publisher, onWholePictureWanted) {
        const known = this.#places.get(sid);
        const transceiver = known ?? this.#connection.addTransceiver(type === trackTypes.sound ? 'audio' : 'video');
        const { sender } = transceiver;
        transceiver.direction = 'sendonly';
        if (!known) {
            this.#places.set(sid, transceiver);
            sender.trackId = sid;
            sender.streamIds = [`${publisher}|${sid}`];
            sender.onPictureLossIndication.subscribe(onWholePictureWanted);
        }
        this.negotiate();
        return {
            write: ({ header, payload }) => {
                const { sequenceNumber, timestamp, marker } = header;
                const own = new webrtc.RtpHeader({ sequenceNumber, timestamp, marker });
                sender.sendRtp(new webrtc.RtpPacket(own, payload));
            },
            end: () => {
                transceiver.direction = 'inactive';
                this.negotiate();
            },
        };
    }

    addCandidate(candidate) {
        return this.#connection.addIceCandidate(candidate);
    }

    negotiate() {
        this.#isOutdated = this.#isOffered;
        if (this.#isOffered) return;
        this.#isOffered = true;
        this.#connection
            .createOffer()
            .then((offer) => describe(this.#connection, offer))
            .then((sdp) => this.offer(withSilentPlaces(sdp)))
            .catch((failure) => this.#isClosed || console.error(failure));
    }

    // Sends the last offer again to a client that may have missed it.
    repeatOffer() {
        if (this.#connection.signalingState === 'have-local-offer')
            this.offer(withSilentPlaces(this.#connection.localDescription.sdp));
    }

    async accept(sdp) {
        if (!this.#isOffered) return;
        const answer = withoutRepetitions(this.#connection, sdp);
        await this.#connection.setRemoteDescription({ type: 'answer', sdp: answer });
        this.#isOffered = false;
        if (this.#isOutdated) this.negotiate();
    }

    close() {
        this.#isClosed = true;
        return this.#connection.close();
    }
}
