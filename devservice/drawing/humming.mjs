// A hummed tune as a file: AAC in MPEG-4.
import { samplesInFrame, setup, toAac } from '../media/aac.mjs';

const rate = 8000;

const u16 = (...values) => Buffer.concat(values.map((value) => Buffer.from([value >> 8, value & 255])));
const u32 = (...values) => Buffer.concat(values.map((value) => u16(Math.floor(value / 65536), value % 65536)));
const zeros = (count) => Buffer.alloc(count);
const box = (name, ...parts) => {
    const content = Buffer.concat(parts);
    return Buffer.concat([u32(content.length + 8), Buffer.from(name), content]);
};

function wrap(frames) {
    const matrix = u32(0x10000, 0, 0, 0, 0x10000, 0, 0, 0, 0x40000000);
    const length = frames.length * samplesInFrame;
    const part = (kind, ...content) => {
        const bytes = Buffer.concat(content);
        return Buffer.concat([Buffer.from([kind, bytes.length]), bytes]);
    };
    const decoder = part(4, Buffer.from([0x40, 0x15]), zeros(11), part(5, Buffer.from(setup)));
    const stream = part(3, zeros(3), decoder, part(6, Buffer.from([2])));
    const file = (start) => {
        const format = box('esds', u32(0), stream);
        const sound = box('mp4a', zeros(6), u16(1), zeros(8), u16(1, 16, 0, 0), u32(rate * 65536), format);
        const table = box(
            'stbl',
            box('stsd', u32(0, 1), sound),
            box('stts', u32(0, 1, frames.length, samplesInFrame)),
            box('stsc', u32(0, 1, 1, frames.length, 1)),
            box('stsz', u32(0, 0, frames.length, ...frames.map((frame) => frame.length))),
            box('stco', u32(0, 1, start)),
        );
        const where = box('dinf', box('dref', u32(0, 1), box('url ', u32(1))));
        const media = box(
            'mdia',
            box('mdhd', u32(0, 0, 0, rate, length), u16(0x55c4, 0)),
            box('hdlr', u32(0, 0), Buffer.from('soun'), zeros(13)),
            box('minf', box('smhd', zeros(8)), where, table),
        );
        const track = box('tkhd', u32(7, 0, 0, 1, 0, length), zeros(12), u16(256, 0), matrix, zeros(8));
        const head = box('mvhd', u32(0, 0, 0, rate, length, 0x10000), u16(256), zeros(10), matrix, zeros(24), u32(2));
        const kind = box('ftyp', Buffer.from('M4A '), u32(0), Buffer.from('M4A '));
        return Buffer.concat([kind, box('moov', head, box('trak', track, media))]);
    };
    return Buffer.concat([file(file(0).length + 8), box('mdat', ...frames)]);
}

// Makes a tune of some notes up and down the scale, as samples from -1 to 1.
export function tune(random, { rate, notes }) {
    const scale = [0, 2, 4, 7, 9, 12];
    const samples = [];
    let place = 2;
    let turn = 0;
    for (let note = 0; note < notes; ++note) {
        place = Math.max(0, Math.min(scale.length - 1, place + random.of([-2, -1, 1, 1, 2])));
        const pitch = 196 * 2 ** (scale[place] / 12);
        const length = Math.floor(rate * random.of([0.3, 0.3, 0.6]));
        for (let time = 0; time < length; ++time) {
            turn += (2 * Math.PI * pitch * (1 + 0.004 * Math.sin((time * 40) / rate))) / rate;
            const swell = Math.min(1, (time * 20) / rate, ((length - time) * 10) / rate);
            samples.push(0.3 * swell * (Math.sin(turn) + 0.3 * Math.sin(2 * turn) + 0.1 * Math.sin(3 * turn)));
        }
    }
    return samples;
}

export function humming(random) {
    const samples = tune(random, { rate, notes: 7 });
    return { file: wrap(toAac(samples)), ms: Math.round((samples.length * 1000) / rate) };
}
