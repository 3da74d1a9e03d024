// Draws assets/lottie anew: node tools/draw-lottie.mjs
import { mkdirSync, writeFileSync } from 'node:fs';
import { encodeLottie } from '../devservice/drawing/lottie.mjs';

const folder = new URL('../assets/lottie/', import.meta.url);
const block = (x, y, width, height, colour, more) => ({ shape: 'box', x, y, width, height, colour, ...more });
const oval = (x, y, width, height, colour) => ({ shape: 'ellipse', x, y, width, height, colour });
const dot = (x, y, size, colour) => oval(x, y, size, size, colour);
const wave = (share) => Math.sin(2 * Math.PI * share);

const drawings = {
    // A gold medal that grows and shrinks a little. It takes its steps in the slow beat of the program (ui/Beat.h), 66
    // ms each.
    first_place_badge: {
        figure: {
            move: (share) => ({ lift: 0, turn: 7 * wave(share), scale: 0.95 + 0.05 * wave(2 * share) }),
            parts: [
                { shape: 'star', x: 0.5, y: 0.5, radius: 0.49, points: 14, depth: 0.84, colour: '#B8860B' },
                { shape: 'star', x: 0.5, y: 0.5, radius: 0.45, points: 14, depth: 0.84, colour: '#FFC107' },
                dot(0.5, 0.5, 0.66, '#FFF3C4'),
                dot(0.5, 0.5, 0.6, '#F5A623'),
                block(0.52, 0.49, 0.1, 0.36, '#FFFFFF', { round: 0.02 }),
                block(0.465, 0.365, 0.15, 0.08, '#FFFFFF', { turn: -38, round: 0.02 }),
                block(0.52, 0.65, 0.24, 0.075, '#FFFFFF', { round: 0.02 }),
            ],
        },
        lottie: { seconds: 2.178, rate: 1000 / 66 }, // 33 steps
    },
    // An open purse that waits for something to fall into it.
    zero_earnings_gift: {
        figure: {
            move: (share) => ({ lift: 0.02 * wave(share), turn: 4 * wave(share + 0.25), scale: 0.96 + 0.03 * wave(2 * share) }),
            parts: [
                oval(0.5, 0.62, 0.78, 0.6, '#7C3AED'),
                oval(0.5, 0.68, 0.62, 0.42, '#8B5CF6'),
                oval(0.5, 0.4, 0.56, 0.2, '#FFC107'),
                oval(0.5, 0.4, 0.48, 0.13, '#2E1065'),
                oval(0.42, 0.31, 0.08, 0.08, '#FFD54F'),
                oval(0.58, 0.31, 0.08, 0.08, '#FFD54F'),
                { shape: 'star', x: 0.5, y: 0.68, radius: 0.1, colour: '#FFFFFF' },
            ],
        },
        lottie: { seconds: 2, sparks: 7 },
    },
};

mkdirSync(folder, { recursive: true });
for (const [name, { figure, lottie }] of Object.entries(drawings))
    writeFileSync(new URL(`${name}.json`, folder), encodeLottie(figure, lottie));
