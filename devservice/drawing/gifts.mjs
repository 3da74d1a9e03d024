// The drawings of the gifts, in a square of 1 × 1. One description serves pictures, moving pictures and Lottie files.
import { box, Canvas, ellipse, star, triangle, turned } from './canvas.mjs';
import { encodeGif } from './gif.mjs';
import { encodeLottie } from './lottie.mjs';
import { encodeWebp } from './webp.mjs';

const side = 160;
const frames = 12;

const at = (shape) => (x, y, width, height, colour, more) => ({ shape, x, y, width, height, colour, ...more });
const oval = at('ellipse');
const block = at('box');
const dot = (x, y, size, colour) => oval(x, y, size, size, colour);
const burst = (x, y, radius, colour, more) => ({ shape: 'star', x, y, radius, colour, ...more });
const corner = (colour, ...corners) => ({ shape: 'triangle', colour, corners });

// How far a drawing has moved to one side (-1 to 1) after this share of its round.
const wave = (share) => Math.sin(2 * Math.PI * share);
const movement = (more) => (share) => ({ lift: 0, turn: 0, scale: 1, ...more(share) });
const sways = movement((share) => ({ turn: 8 * wave(share) }));
const beats = movement((share) => ({ scale: 0.9 + 0.08 * wave(share) }));
const floats = movement((share) => ({ lift: 0.05 * wave(share), turn: 3 * wave(share + 0.25) }));

export const figures = {
    rose: {
        move: sways,
        parts: [
            block(0.5, 0.7, 0.035, 0.46, '#2E7D32'),
            oval(0.4, 0.72, 0.2, 0.09, '#43A047', { turn: 30 }),
            oval(0.6, 0.8, 0.2, 0.09, '#43A047', { turn: -30 }),
            oval(0.4, 0.34, 0.26, 0.32, '#C62828', { turn: -25 }),
            oval(0.6, 0.34, 0.26, 0.32, '#C62828', { turn: 25 }),
            oval(0.5, 0.38, 0.3, 0.3, '#E53935'),
            oval(0.5, 0.3, 0.2, 0.16, '#FF8A80'),
            oval(0.5, 0.29, 0.11, 0.08, '#C62828'),
        ],
    },
    coffee: {
        move: floats,
        parts: [
            oval(0.5, 0.86, 0.7, 0.1, '#B0BEC5'),
            oval(0.76, 0.58, 0.24, 0.24, '#6D4C41'),
            oval(0.76, 0.58, 0.13, 0.13, '#FFE0B2'),
            block(0.48, 0.62, 0.48, 0.44, '#8D6E63', { round: 0.12 }),
            oval(0.48, 0.42, 0.48, 0.1, '#3E2723'),
            oval(0.4, 0.22, 0.05, 0.18, '#CFD8DC', { turn: 12 }),
            oval(0.56, 0.2, 0.05, 0.2, '#CFD8DC', { turn: -12 }),
        ],
    },
    heart: {
        move: beats,
        parts: [
            block(0.5, 0.52, 0.42, 0.42, '#E91E63', { turn: 45 }),
            dot(0.352, 0.372, 0.42, '#E91E63'),
            dot(0.648, 0.372, 0.42, '#E91E63'),
            oval(0.33, 0.32, 0.12, 0.07, '#F8BBD0', { turn: -35 }),
        ],
    },
    balloon: {
        move: floats,
        parts: [
            block(0.5, 0.8, 0.012, 0.34, '#78909C'),
            corner('#3949AB', [0.45, 0.69], [0.55, 0.69], [0.5, 0.61]),
            oval(0.5, 0.36, 0.48, 0.56, '#5C6BC0'),
            oval(0.4, 0.26, 0.1, 0.16, '#C5CAE9', { turn: 25 }),
        ],
    },
    star: {
        move: beats,
        parts: [burst(0.5, 0.52, 0.46, '#FFB300'), burst(0.5, 0.52, 0.3, '#FFE082')],
    },
    cake: {
        move: beats,
        parts: [
            oval(0.5, 0.88, 0.86, 0.1, '#B0BEC5'),
            block(0.5, 0.71, 0.72, 0.32, '#F48FB1', { round: 0.05 }),
            block(0.5, 0.47, 0.48, 0.22, '#FFF3E0', { round: 0.05 }),
            block(0.5, 0.58, 0.72, 0.05, '#FFFFFF', { round: 0.02 }),
            block(0.5, 0.29, 0.04, 0.18, '#4FC3F7'),
            oval(0.5, 0.15, 0.06, 0.11, '#FFA000'),
        ],
    },
    lantern: {
        move: sways,
        parts: [
            dot(0.5, 0.1, 0.12, '#F9A825'),
            dot(0.5, 0.1, 0.06, '#4E342E'),
            corner('#F9A825', [0.28, 0.32], [0.72, 0.32], [0.5, 0.12]),
            block(0.5, 0.55, 0.44, 0.46, '#00897B', { round: 0.04 }),
            oval(0.5, 0.55, 0.24, 0.36, '#FFF59D'),
            burst(0.5, 0.55, 0.1, '#FB8C00', { points: 8, depth: 0.6 }),
            block(0.5, 0.83, 0.56, 0.09, '#F9A825', { round: 0.03 }),
        ],
    },
    crown: {
        move: floats,
        parts: [
            corner('#FFB300', [0.12, 0.26], [0.14, 0.72], [0.46, 0.72]),
            corner('#FFC107', [0.5, 0.14], [0.26, 0.72], [0.74, 0.72]),
            corner('#FFB300', [0.88, 0.26], [0.86, 0.72], [0.54, 0.72]),
            block(0.5, 0.75, 0.74, 0.16, '#FF8F00', { round: 0.03 }),
            dot(0.5, 0.13, 0.1, '#E53935'),
            dot(0.12, 0.25, 0.08, '#1E88E5'),
            dot(0.88, 0.25, 0.08, '#1E88E5'),
            dot(0.5, 0.75, 0.09, '#E53935'),
            dot(0.28, 0.75, 0.07, '#43A047'),
            dot(0.72, 0.75, 0.07, '#43A047'),
        ],
    },
    dhow: {
        move: movement((share) => ({ turn: 5 * wave(share), lift: 0.02 * wave(2 * share) })),
        parts: [
            block(0.47, 0.42, 0.025, 0.62, '#5D4037'),
            corner('#FFF8E1', [0.5, 0.1], [0.5, 0.66], [0.9, 0.62]),
            corner('#FFE0B2', [0.44, 0.16], [0.44, 0.66], [0.16, 0.62]),
            corner('#6D4C41', [0.08, 0.68], [0.92, 0.68], [0.5, 1.02]),
            oval(0.5, 0.93, 0.96, 0.14, '#29B6F6'),
        ],
    },
    palace: {
        move: beats,
        parts: [
            block(0.5, 0.7, 0.8, 0.4, '#FFCC80'),
            oval(0.5, 0.42, 0.36, 0.36, '#26A69A'),
            block(0.18, 0.56, 0.12, 0.68, '#FFE0B2'),
            block(0.82, 0.56, 0.12, 0.68, '#FFE0B2'),
            oval(0.18, 0.22, 0.16, 0.16, '#26A69A'),
            oval(0.82, 0.22, 0.16, 0.16, '#26A69A'),
            block(0.5, 0.56, 0.4, 0.12, '#FFE0B2'),
            oval(0.5, 0.76, 0.18, 0.24, '#6D4C41'),
            block(0.5, 0.83, 0.18, 0.14, '#6D4C41'),
            burst(0.5, 0.18, 0.07, '#FFD54F'),
        ],
    },
};

const shapes = {
    ellipse: ({ x, y, width, height }) => ellipse(x, y, width / 2, height / 2),
    box: ({ x, y, width, height, round = 0 }) => box(x - width / 2, y - height / 2, x + width / 2, y + height / 2, round),
    star: ({ x, y, radius, points, depth }) => star(x, y, radius, points, depth),
    triangle: ({ corners }) => triangle(...corners),
};

const radians = (degrees) => (degrees * Math.PI) / 180;

function drawn({ parts, move }, share) {
    const { lift, turn, scale } = share === undefined ? { lift: 0, turn: 0, scale: 1 } : move(share);
    const canvas = new Canvas(side, side);
    for (const part of parts) {
        const shape = shapes[part.shape](part);
        const own = part.turn ? turned(shape, part.x, part.y, radians(-part.turn)) : shape;
        const whole = turned((x, y) => scale * own(0.5 + (x - 0.5) / scale, 0.5 + (y - 0.5) / scale), 0.5, 0.5, radians(-turn));
        canvas.fill((x, y) => whole(x, y - lift), part.colour);
    }
    return canvas;
}

const moving = (figure) => Array.from({ length: frames }, (_, frame) => drawn(figure, frame / frames).pixels());

// Each file of a gift, by its ending.
export const files = {
    png: (figure) => ({ type: 'image/png', bytes: drawn(figure).png() }),
    gif: (figure) => ({ type: 'image/gif', bytes: encodeGif(side, side, moving(figure), 100) }),
    webp: (figure) => ({ type: 'image/webp', bytes: encodeWebp(side, side, moving(figure), 80) }),
    json: (figure, lottie) => ({ type: 'application/json', bytes: Buffer.from(encodeLottie(figure, lottie)) }),
};
