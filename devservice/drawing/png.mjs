// Writes a PNG file: 8 bits for red, green, blue and opacity.
import { deflateSync } from 'node:zlib';

const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);

const crcTable = Array.from({ length: 256 }, (_, byte) => {
    let value = byte;
    for (let bit = 0; bit < 8; ++bit) value = value & 1 ? 0xedb88320 ^ (value >>> 1) : value >>> 1;
    return value;
});

function crc(bytes) {
    let value = -1;
    for (const byte of bytes) value = crcTable[(value ^ byte) & 0xff] ^ (value >>> 8);
    return ~value >>> 0;
}

function chunk(type, content) {
    const typed = Buffer.concat([Buffer.from(type, 'latin1'), content]);
    const frame = Buffer.alloc(8);
    frame.writeUInt32BE(content.length, 0);
    frame.writeUInt32BE(crc(typed), 4);
    return Buffer.concat([frame.subarray(0, 4), typed, frame.subarray(4)]);
}

export function encodePng(width, height, pixels) {
    const header = Buffer.alloc(13);
    header.writeUInt32BE(width, 0);
    header.writeUInt32BE(height, 4);
    header.set([8, 6], 8);

    // Each line is stored as its difference from the line above, which makes gradients small.
    const stride = width * 4;
    const lines = Buffer.alloc(height * (stride + 1));
    for (let row = 0; row < height; ++row) {
        const start = row * (stride + 1);
        lines[start] = 2;
        for (let at = 0; at < stride; ++at) {
            const above = row > 0 ? pixels[(row - 1) * stride + at] : 0;
            lines[start + 1 + at] = pixels[row * stride + at] - above;
        }
    }
    return Buffer.concat([
        signature,
        chunk('IHDR', header),
        chunk('IDAT', deflateSync(lines)),
        chunk('IEND', Buffer.alloc(0)),
    ]);
}
