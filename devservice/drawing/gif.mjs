// Writes a moving GIF file: each frame holds 8 bits for red, green, blue and opacity, as for a PNG.

// The palette has six steps each for red, green and blue. Entry 216 is transparent.
const steps = [0, 51, 102, 153, 204, 255];
const clear = 216;
export const palette = Buffer.alloc(256 * 3);
for (let colour = 0; colour < clear; ++colour)
    palette.set([steps[Math.floor(colour / 36)], steps[Math.floor(colour / 6) % 6], steps[colour % 6]], colour * 3);

// Finds each pixel's place in the palette.
export function indicesOf(pixels) {
    const step = (value) => Math.round(value / 51);
    return Uint8Array.from({ length: pixels.length / 4 }, (_, pixel) => {
        const [red, green, blue, opacity] = pixels.subarray(pixel * 4, pixel * 4 + 4);
        return opacity < 128 ? clear : step(red) * 36 + step(green) * 6 + step(blue);
    });
}

// Packs the indices as the format demands (LZW), in blocks of up to 255 bytes.
function packed(indices) {
    const [restart, end] = [256, 257];
    const bytes = [];
    let [bits, count, width] = [0, 0, 9];
    const put = (code) => {
        bits |= code << count;
        for (count += width; count >= 8; count -= 8, bits >>>= 8) bytes.push(bits & 0xff);
    };
    let known = new Map();
    put(restart);
    let run = indices[0];
    for (const next of indices.subarray(1)) {
        const longer = run * 256 + next;
        if (known.has(longer)) {
            run = known.get(longer);
            continue;
        }
        put(run);
        const code = end + 1 + known.size;
        known.set(longer, code);
        if (code === 1 << width) ++width;
        if (code === 4095) {
            put(restart);
            known = new Map();
            width = 9;
        }
        run = next;
    }
    put(run);
    put(end);
    if (count > 0) bytes.push(bits & 0xff);
    const blocks = [Buffer.from([8])];
    for (let at = 0; at < bytes.length; at += 255) {
        const block = bytes.slice(at, at + 255);
        blocks.push(Buffer.from([block.length, ...block]));
    }
    return Buffer.concat([...blocks, Buffer.from([0])]);
}

const short = (value) => [value & 0xff, value >> 8];

export function encodeGif(width, height, frames, msPerFrame) {
    const size = [...short(width), ...short(height)];
    const forever = Buffer.concat([
        Buffer.from([0x21, 0xff, 11]),
        Buffer.from('NETSCAPE2.0', 'latin1'),
        Buffer.from([3, 1, 0, 0, 0]),
    ]);
    return Buffer.concat([
        Buffer.from('GIF89a', 'latin1'),
        Buffer.from([...size, 0xf7, clear, 0]), // 0xf7: the palette follows, with 256 colours of 8 bits
        palette,
        forever,
        // 0x09: one entry of the palette is transparent, and the frame is wiped away before the next one.
        ...frames.flatMap((pixels) => [
            Buffer.from([0x21, 0xf9, 4, 0x09, ...short(msPerFrame / 10), clear, 0, 0x2c, 0, 0, 0, 0, ...size, 0]),
            packed(indicesOf(pixels)),
        ]),
        Buffer.from([0x3b]),
    ]);
}
