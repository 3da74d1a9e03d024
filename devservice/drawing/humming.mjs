// A hummed tune as a file: 8,000 samples a second, a byte each (µ-law), in an MPEG-4 box.
const rate = 8000;

const u16 = (...values) => Buffer.concat(values.map((value) => Buffer.from([value >> 8, value & 255])));
const u32 = (...values) => Buffer.concat(values.map((value) => u16(Math.floor(value / 65536), value % 65536)));
const zeros = (count) => Buffer.alloc(count);
const box = (name, ...parts) => {
    const content = Buffer.concat(parts);
    return Buffer.concat([u32(content.length + 8), Buffer.from(name), content]);
};

// Encodes one sample. Quiet samples are stored more exactly than loud ones.
function muLaw(sample) {
    const level = Math.min(Math.abs(sample) * 32635, 32635) + 132;
    const exponent = Math.floor(Math.log2(level)) - 7;
    const mantissa = (level >> (exponent + 3)) & 15;
    return ~((sample < 0 ? 128 : 0) | (exponent << 4) | mantissa) & 255;
}

function wrap(samples) {
    const matrix = u32(0x10000, 0, 0, 0, 0x10000, 0, 0, 0, 0x40000000);
    const length = samples.length;
    const file = (start) => {
        const sound = box('ulaw', zeros(6), u16(1), zeros(8), u16(1, 16, 0, 0), u32(rate * 65536));
        const table = box(
            'stbl',
            box('stsd', u32(0, 1), sound),
            box('stts', u32(0, 1, length, 1)),
            box('stsc', u32(0, 1, 1, length, 1)),
            box('stsz', u32(0, 1, length)),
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
        return Buffer.concat([box('ftyp', Buffer.from('qt  '), u32(0), Buffer.from('qt  ')), box('moov', head, box('trak', track, media))]);
    };
    return Buffer.concat([file(file(0).length + 8), box('mdat', samples)]);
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
    const samples = tune(random, { rate, notes: 7 }).map(muLaw);
    return { file: wrap(Buffer.from(samples)), ms: Math.round((samples.length * 1000) / rate) };
}
