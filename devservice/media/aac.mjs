// Encodes a hummed sound of 8,000 samples a second as AAC, the format of members' voice notes. It knows only what such
// a sound needs: one channel and tones below 1,450 Hz that don't begin suddenly.
export const samplesInFrame = 1024;
export const setup = [0x15, 0x88]; // for the decoder: the plain kind of AAC, this rate and one channel

const bands = 25;
const tones = 372; // in these bands, of the 1,024 in all
const gain = 126; // lets a tone at a third of the full loudness just fit
const step = 2 ** ((gain - 100) / 4);

const span = 2 * samplesInFrame; // each frame fades into the next
const fade = Float64Array.from({ length: span }, (_, place) => Math.sin((Math.PI * (place + 0.5)) / span));
const wave = Float64Array.from({ length: 4 * span }, (_, place) => Math.cos((Math.PI * place) / (2 * span)));

const bits = (value, count) => value.toString(2).padStart(count, '0');

// How loud each tone is in the samples from `start` on.
function measure(samples, start) {
    const faded = fade.map((share, place) => share * 32_768 * (samples[start + place] ?? 0));
    return Array.from({ length: tones }, (_, tone) => {
        const pitch = 2 * tone + 1;
        let sum = 0;
        for (let place = 0; place < span; ++place) {
            sum += faded[place] * wave[(pitch * (2 * place + 1 + samplesInFrame)) % wave.length];
        }
        return 2 * sum;
    });
}

// Two tones are written together. Of the many codes for a pair this uses two: for silence, and for numbers from 16 up,
// which follow in full.
function writePair(pair) {
    const levels = pair.map((loudness) => Math.round((Math.abs(loudness) / step) ** 0.75));
    if (Math.max(...levels) < 16) return '0000';
    const numbers = levels.map((level) => {
        const digits = Math.max(level, 16).toString(2);
        return '1'.repeat(digits.length - 5) + '0' + digits.slice(1);
    });
    return '00100' + pair.map((loudness) => (loudness < 0 ? '1' : '0')).join('') + numbers.join('');
}

function encodeFrame(samples, start) {
    const loudness = measure(samples, start);
    let text = bits(0, 7); // one channel
    text += bits(gain, 8);
    text += bits(0, 4) + bits(bands, 6) + '0'; // the frame isn't divided
    text += bits(11, 4) + bits(bands, 5) + bits(0, bands); // all bands have the same kind of code and the same gain
    text += '000'; // nothing of what else there could be
    for (let tone = 0; tone < tones; tone += 2) text += writePair(loudness.slice(tone, tone + 2));
    text += '111'; // the end
    return Buffer.from(text.match(/.{1,8}/g).map((byte) => parseInt(byte.padEnd(8, '0'), 2)));
}

// Takes samples from -1 to 1. A decoder needs the first frame only to begin: the sound starts with the second.
export function toAac(samples) {
    const frames = [];
    for (let start = -samplesInFrame; start < samples.length; start += samplesInFrame) {
        frames.push(encodeFrame(samples, start));
    }
    return frames;
}
