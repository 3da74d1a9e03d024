// Turns a sound into Opus packets of 20 ms, as a microphone's track has them. It works on a thread of its own, so that
// the service can answer others meanwhile.
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads';

export const packetMs = 20;
const rate = 48_000;
const length = (rate * packetMs) / 1000;

// Takes a file's bytes, or samples from -1 to 1. Throws when the file is no sound.
export function toOpus({ bytes, samples, sampleRate }) {
    return new Promise((resolve, reject) => {
        const worker = new Worker(new URL(import.meta.url), { workerData: { bytes, samples, sampleRate } });
        worker.once('message', resolve).once('error', reject);
    });
}

if (!isMainThread) {
    // The native version of this package ends the process when a second thread uses it.
    const { Encoder } = await import('@evan/opus/wasm/index.mjs');
    const { samples, sampleRate } = workerData.bytes ? await read(workerData.bytes) : workerData;
    const encoder = new Encoder({ channels: 1, sample_rate: rate, application: 'audio' });
    const step = sampleRate / rate;
    const packet = new Int16Array(length);
    const packets = [];
    for (let at = 0; at * step < samples.length; at += length) {
        for (let i = 0; i < length; ++i) {
            const place = (at + i) * step;
            const before = Math.floor(place);
            const [one = 0, next = 0] = [samples[before], samples[before + 1]];
            packet[i] = 32_767 * (one + (next - one) * (place - before));
        }
        packets.push(Buffer.from(encoder.encode(packet)));
    }
    parentPort.postMessage(packets);
}

async function read(bytes) {
    const { default: decode } = await import('audio-decode');
    const { channelData, sampleRate } = await decode(bytes);
    return { samples: channelData[0], sampleRate };
}
