// Writes a moving drawing in the Lottie format, from the figures that drawing/gifts.mjs knows.
import { colour } from './canvas.mjs';

const side = 400; // the size of the drawing's square, in the file's units
const steps = 8; // keys in one round of a movement

const fixed = (value) => ({ a: 0, k: value });
const linear = { i: { x: [1], y: [1] }, o: { x: [0], y: [0] } };

// Describes a movement by its key frames. It is repeated `rounds` times; `value(share)` gives the value after this
// share of a round.
function keyed(frames, value, rounds = 1) {
    const last = steps * rounds;
    const keys = Array.from({ length: last + 1 }, (_, key) => ({
        t: Math.round((frames * key) / last),
        s: [value(key / steps)].flat(),
        ...(key < last && linear),
    }));
    return { a: 1, k: keys };
}

const place = (x, y) => [x * side, y * side];
const still = { ty: 'tr', p: fixed([0, 0]), a: fixed([0, 0]), s: fixed([100, 100]), r: fixed(0), o: fixed(100) };

const outlines = {
    ellipse: ({ x, y, width, height }) => ({ ty: 'el', p: fixed(place(x, y)), s: fixed(place(width, height)) }),
    box: ({ x, y, width, height, round = 0 }) => ({
        ty: 'rc',
        p: fixed(place(x, y)),
        s: fixed(place(width, height)),
        r: fixed(round * side),
    }),
    star: ({ x, y, radius, points = 5, depth = 0.4 }) => ({
        ty: 'sr',
        sy: 1,
        p: fixed(place(x, y)),
        r: fixed(0),
        pt: fixed(points),
        or: fixed(radius * side),
        ir: fixed(radius * depth * side),
        os: fixed(0),
        is: fixed(0),
    }),
    triangle: ({ corners }) => {
        const nothing = corners.map(() => [0, 0]);
        const path = { c: true, v: corners.map(([x, y]) => place(x, y)), i: nothing, o: nothing };
        return { ty: 'sh', ks: fixed(path) };
    },
};

function group(part) {
    const [red, green, blue] = colour(part.colour);
    const turn = part.turn ? { ...still, p: fixed(place(part.x, part.y)), a: fixed(place(part.x, part.y)), r: fixed(part.turn) } : still;
    return { ty: 'gr', it: [outlines[part.shape](part), { ty: 'fl', c: fixed([red, green, blue, 1]), o: fixed(100), r: 1 }, turn] };
}

// In a Lottie file the uppermost layer and shape come first.
const layer = (index, frames, parts, transform) => ({
    ty: 4,
    ind: index + 1,
    ip: 0,
    op: frames,
    st: 0,
    sr: 1,
    ks: { o: fixed(100), r: fixed(0), p: fixed(place(0.5, 0.5)), a: fixed(place(0.5, 0.5)), s: fixed([100, 100]), ...transform },
    shapes: parts.map(group).reverse(),
});

// The drawing repeats its movement `rounds` times in `seconds`, at `rate` pictures a second. With `sparks`, stars rise
// around it.
export function encodeLottie({ parts, move }, { seconds, rounds = 1, sparks = 0, rate = 30 }) {
    const frames = Math.round(seconds * rate);
    const figure = layer(0, frames, parts, {
        p: keyed(frames, (round) => place(0.5, 0.5 + move(round).lift), rounds),
        r: keyed(frames, (round) => move(round).turn, rounds),
        s: keyed(frames, (round) => Array(2).fill(100 * move(round).scale), rounds),
    });
    const rising = Array.from({ length: sparks }, (_, index) => {
        const [x, phase] = [(index * 0.618 + 0.1) % 1, (index * 0.382) % 1];
        const star = { shape: 'star', x: 0.5, y: 0.5, radius: 0.02 + 0.02 * phase, colour: index % 2 ? '#FFD54F' : '#FFFFFF' };
        return layer(index + 1, frames, [star], {
            p: keyed(frames, (share) => place(x, 1 - 0.9 * Math.min(1, share * 0.7 + 0.3 * phase))),
            o: keyed(frames, (share) => 100 * Math.sin(Math.PI * share)),
        });
    });
    return JSON.stringify({ v: '5.7.0', fr: rate, ip: 0, op: frames, w: side, h: side, ddd: 0, assets: [], layers: [figure, ...rising] });
}
