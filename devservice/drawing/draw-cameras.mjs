// Draws the pictures of the simulated members' cameras anew, into contents/cameras/. It needs ImageMagick:
// node devservice/drawing/draw-cameras.mjs
import { execFileSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { portrait } from './portraits.mjs';

const folder = fileURLToPath(new URL('../contents/cameras/', import.meta.url));
const people = [2, 3, 8, 12, 16]; // by their portraits
const sway = [0, 2, 5, 7, 5, 2]; // he moves a little, in pixels

mkdirSync(folder, { recursive: true });
for (const number of people) {
    for (const [step, shift] of sway.entries()) {
        const crop = `320x240+${10 + Math.round(shift / 2)}+${36 + shift}`;
        // Only a lossy WebP file without transparency holds its picture in the form in which a camera sends it (VP8).
        const options = ['-resize', '340x340', '-crop', crop, '+repage', '-alpha', 'off', '-quality', '60'];
        execFileSync('convert', ['png:-', ...options, `${folder}${number}-${step + 1}.webp`], { input: portrait(number) });
    }
}
