// Writes a moving WebP file: each frame holds 8 bits for red, green, blue and opacity, as for a PNG.
import { indicesOf, palette } from './gif.mjs';

// Collects single bits into bytes, the lowest bit first.
class Bits {
    #bytes = [];
    #bits = 0;
    #count = 0;

    put(value, width) {
        for (let at = 0; at < width; ++at) {
            this.#bits |= ((value >>> at) & 1) << this.#count;
            if (++this.#count < 8) continue;
            this.#bytes.push(this.#bits);
            this.#bits = this.#count = 0;
        }
    }

    // Writes a value from a table in which every value has 8 bits. These are written with the highest bit first.
    code(value) {
        for (let at = 7; at >= 0; --at) this.put(value >>> at, 1);
    }

    // Writes such a table for one part of the colour. `others` is how many values its alphabet has beyond 256.
    flatTable(others = 0) {
        this.put(0, 1);
        this.put(12 - 4, 4); // the tables' own alphabet, of which we use "8 bits" and "never"
        for (let at = 0; at < 12; ++at) this.put(at === 2 || at === 11 ? 1 : 0, 3);
        this.put(0, 1);
        for (let value = 0; value < 256 + others; ++value) this.put(value < 256 ? 1 : 0, 1);
    }

    // Writes a table for a part that is always 0. Its values then take no bits.
    emptyTable() {
        this.put(1, 4);
    }

    end() {
        this.put(0, (8 - this.#count) % 8);
        return Buffer.from(this.#bytes);
    }
}

const lengths = 24; // the format's alphabet for green has so many more values

function packed(width, height, pixels) {
    const bits = new Bits();
    bits.put(0x2f, 8);
    bits.put(width - 1, 14);
    bits.put(height - 1, 14);
    bits.put(1, 1); // some of it is transparent
    bits.put(0, 3);

    // Each colour is written as its difference from the one before. The last one is transparent.
    const count = 217;
    bits.put(0b111, 3);
    bits.put(count - 1, 8);
    bits.put(0, 1);
    bits.flatTable(lengths);
    for (let part = 0; part < 3; ++part) bits.flatTable();
    bits.emptyTable();
    const colour = (index) => (index < 0 ? [0, 0, 0, 0] : [...palette.subarray(index * 3, index * 3 + 3), index < count - 1 ? 255 : 0]);
    for (let index = 0; index < count; ++index) {
        const before = colour(index - 1);
        const [red, green, blue, opacity] = colour(index).map((value, part) => (value - before[part]) & 0xff);
        for (const value of [green, red, blue, opacity]) bits.code(value);
    }

    bits.put(0, 3);
    bits.flatTable(lengths);
    for (let part = 0; part < 4; ++part) bits.emptyTable();
    for (const index of indicesOf(pixels)) bits.code(index);
    return bits.end();
}

const number = (value, bytes) => Array.from({ length: bytes }, (_, at) => (value >>> (8 * at)) & 0xff);

const chunk = (name, content) =>
    Buffer.concat([Buffer.from(name, 'latin1'), Buffer.from(number(content.length, 4)), content, Buffer.alloc(content.length % 2)]);

export function encodeWebp(width, height, frames, msPerFrame) {
    const size = [...number(width - 1, 3), ...number(height - 1, 3)];
    const content = [
        chunk('VP8X', Buffer.from([0x12, 0, 0, 0, ...size])), // 0x12: it moves, and some of it is transparent
        chunk('ANIM', Buffer.alloc(6)),
        ...frames.map((pixels) => {
            const replaces = 2; // the frame before, which doesn't shine through
            const place = Buffer.from([0, 0, 0, 0, 0, 0, ...size, ...number(msPerFrame, 3), replaces]);
            return chunk('ANMF', Buffer.concat([place, chunk('VP8L', packed(width, height, pixels))]));
        }),
    ];
    return chunk('RIFF', Buffer.concat([Buffer.from('WEBP', 'latin1'), ...content]));
}
