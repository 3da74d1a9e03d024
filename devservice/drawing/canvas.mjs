// Draws shapes. A shape is a function that gives a point's distance from the shape's edge, negative inside. One unit is
// the canvas's height.
import { encodePng } from './png.mjs';

export class Canvas {
    #width;
    #height;
    #pixels; // red, green, blue and opacity of each pixel, 0 to 1, colours multiplied by the opacity

    constructor(width, height) {
        this.#width = width;
        this.#height = height;
        this.#pixels = new Float32Array(width * height * 4);
    }

    // `paint` is a colour, or a function that gives the colour of a point. The shape's edge is smoothed; `blur` softens
    // it further.
    fill(shape, paint, { opacity = 1, blur = 0 } = {}) {
        const edge = Math.max(1 / this.#height, blur);
        const plain = typeof paint === 'string' ? colour(paint) : null;
        for (let row = 0; row < this.#height; ++row) {
            const y = (row + 0.5) / this.#height;
            for (let column = 0; column < this.#width; ++column) {
                const x = (column + 0.5) / this.#height;
                const distance = shape(x, y);
                if (distance < edge / 2)
                    this.#blend(
                        row * this.#width + column,
                        plain ?? paint(x, y),
                        Math.min(1, 0.5 - distance / edge) * opacity,
                    );
                else
                    // The shape is still far away, so the next points can't touch it. Only half the way is skipped, as
                    // `below` a steep curve overstates the distance.
                    column += Math.floor(((distance - edge / 2) * this.#height) / 2);
            }
        }
        return this;
    }

    #blend(pixel, tint, cover) {
        const pixels = this.#pixels;
        const over = cover * (tint[3] ?? 1);
        for (let part = 0, at = pixel * 4; part < 3; ++part, ++at)
            pixels[at] = tint[part] * over + pixels[at] * (1 - over);
        pixels[pixel * 4 + 3] = over + pixels[pixel * 4 + 3] * (1 - over);
    }

    png() {
        return encodePng(this.#width, this.#height, this.pixels());
    }

    // The picture with 8 bits for red, green, blue and opacity.
    pixels() {
        const bytes = Buffer.alloc(this.#pixels.length);
        for (let at = 0; at < bytes.length; at += 4) {
            const alpha = this.#pixels[at + 3];
            for (let part = 0; part < 3; ++part)
                bytes[at + part] = alpha && Math.round(255 * Math.min(1, this.#pixels[at + part] / alpha));
            bytes[at + 3] = Math.round(255 * alpha);
        }
        return bytes;
    }
}

// Math.hypot guards against overflow and takes several times as long.
const length = (x, y) => Math.sqrt(x * x + y * y);

// '#rrggbb' or '#rrggbbaa'
export const colour = (text) => text.match(/[0-9a-f]{2}/gi).map((part) => parseInt(part, 16) / 255);

export const mixed = (one, other, share) => one.map((part, index) => part + (other[index] - part) * share);

// A paint that changes from `first` at the point (x1, y1) to `second` at (x2, y2).
export function gradient(first, second, [x1, y1, x2, y2] = [0, 0, 1, 1]) {
    const [start, end] = [colour(first), colour(second)];
    const [dx, dy] = [x2 - x1, y2 - y1];
    return (x, y) => {
        const share = ((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy);
        return mixed(start, end, Math.min(1, Math.max(0, share)));
    };
}

export const everywhere = () => -1;
export const circle = (cx, cy, radius) => (x, y) => length(x - cx, y - cy) - radius;
export const ellipse = (cx, cy, rx, ry) => (x, y) =>
    (length((x - cx) / rx, (y - cy) / ry) - 1) * Math.min(rx, ry);
export const box =
    (left, top, right, bottom, round = 0) =>
    (x, y) => {
        const dx = Math.abs(x - (left + right) / 2) - (right - left) / 2 + round;
        const dy = Math.abs(y - (top + bottom) / 2) - (bottom - top) / 2 + round;
        return length(Math.max(dx, 0), Math.max(dy, 0)) + Math.min(Math.max(dx, dy), 0) - round;
    };
// A line with round ends.
export const line = (x1, y1, x2, y2, thickness) => (x, y) => {
    const [dx, dy] = [x2 - x1, y2 - y1];
    const along = Math.min(1, Math.max(0, ((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy)));
    return length(x - x1 - along * dx, y - y1 - along * dy) - thickness / 2;
};
// Everything below a curve. It measures straight up or down; where the curve slants, its nearest point is closer.
export const below = (curve) => (x, y) => (curve(x) - y) * 0.8;
export const triangle =
    (...corners) =>
    (x, y) => {
        const sides = corners.map(([x1, y1], index) => {
            const [x2, y2] = corners[(index + 1) % 3];
            return ((x - x1) * (y2 - y1) - (y - y1) * (x2 - x1)) / length(x2 - x1, y2 - y1);
        });
        return Math.min(Math.max(...sides), -Math.min(...sides));
    };

export const outline = (shape, thickness) => (x, y) => Math.abs(shape(x, y)) - thickness / 2;
export const union =
    (...shapes) =>
    (x, y) =>
        Math.min(...shapes.map((shape) => shape(x, y)));
export const common =
    (...shapes) =>
    (x, y) =>
        Math.max(...shapes.map((shape) => shape(x, y)));
export const without = (shape, hole) => (x, y) => Math.max(shape(x, y), -hole(x, y));
export const turned = (shape, cx, cy, angle) => {
    const [cosine, sine] = [Math.cos(angle), Math.sin(angle)];
    return (x, y) =>
        shape(cx + (x - cx) * cosine + (y - cy) * sine, cy - (x - cx) * sine + (y - cy) * cosine);
};
// A star with that many points; `depth` is how far the inner corners lie, as a share of the radius.
export const star = (cx, cy, radius, points = 5, depth = 0.4) => {
    const half = Math.PI / points;
    const inner = [radius * depth * Math.cos(half), radius * depth * Math.sin(half)];
    const [dx, dy] = [inner[0] - radius, inner[1]];
    return (x, y) => {
        const angle = Math.atan2(x - cx, cy - y);
        const folded = Math.abs((((angle % (2 * half)) + 3 * half) % (2 * half)) - half);
        const distance = length(x - cx, y - cy);
        const [px, py] = [distance * Math.cos(folded), distance * Math.sin(folded)];
        return ((px - radius) * dy - py * dx) / length(dx, dy);
    };
};
