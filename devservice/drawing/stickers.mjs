// What members send each other in place of words. Each is a file with its type.
import {
    below,
    box,
    Canvas,
    circle,
    common,
    ellipse,
    gradient,
    line,
    outline,
    star,
    triangle,
    union,
    without,
} from './canvas.mjs';
import { encodeGif } from './gif.mjs';

const side = 160;
const ink = '#3B2F2F';

const eyes = (y, apart = 0.11) => union(circle(0.5 - apart, y, 0.028), circle(0.5 + apart, y, 0.028));
const smile = (y, size = 0.07) =>
    common(
        outline(circle(0.5, y, size), 0.022),
        below(() => y + size * 0.25),
    );

const heartShape = (scale) => {
    const at = (value) => 0.5 + (value - 0.5) * scale;
    return union(
        circle(at(0.33), at(0.38), 0.2 * scale),
        circle(at(0.67), at(0.38), 0.2 * scale),
        triangle([at(0.17), at(0.5)], [at(0.83), at(0.5)], [at(0.5), at(0.9)]),
        circle(at(0.5), at(0.46), 0.14 * scale),
    );
};

function heart(scale = 1) {
    return new Canvas(side, side)
        .fill(heartShape(scale), gradient('#FF6B81', '#D6294B'))
        .fill(union(eyes(0.44), smile(0.5)), ink);
}

function cup() {
    const body = box(0.2, 0.4, 0.7, 0.86, 0.12);
    const steam = (x) => line(x, 0.14, x + 0.05, 0.3, 0.035);
    return new Canvas(side, side)
        .fill(union(steam(0.32), steam(0.44), steam(0.56)), '#B0BEC5')
        .fill(outline(circle(0.72, 0.6, 0.12), 0.06), '#8D6E63')
        .fill(body, gradient('#FFE0B2', '#FFB74D'))
        .fill(union(circle(0.36, 0.58, 0.026), circle(0.54, 0.58, 0.026)), ink)
        .fill(line(0.41, 0.68, 0.49, 0.68, 0.024), ink);
}

function moon() {
    const crescent = without(circle(0.5, 0.5, 0.38), circle(0.68, 0.4, 0.32));
    return new Canvas(side, side)
        .fill(crescent, gradient('#FFF59D', '#FBC02D'))
        .fill(star(0.72, 0.3, 0.12), '#FFD54F')
        .fill(star(0.82, 0.56, 0.06), '#FFD54F');
}

function tea() {
    return new Canvas(side, side)
        .fill(ellipse(0.5, 0.84, 0.36, 0.07), '#90A4AE')
        .fill(box(0.32, 0.24, 0.68, 0.82, 0.1), gradient('#FFCC80', '#BF360C', [0.5, 0.2, 0.5, 0.9]))
        .fill(union(eyes(0.5, 0.08), smile(0.55, 0.05)), '#FFFFFF');
}

// A heart that beats.
function beat() {
    const frames = [0.82, 0.86, 0.94, 1, 0.96, 0.88].map((scale) => heart(scale).pixels());
    return encodeGif(side, side, frames, 100);
}

const png = (canvas) => ({ type: 'image/png', bytes: canvas.png() });

export const drawings = {
    beat: () => ({ type: 'image/gif', bytes: beat() }),
    heart: () => png(heart()),
    cup: () => png(cup()),
    moon: () => png(moon()),
    tea: () => png(tea()),
};
