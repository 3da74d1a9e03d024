// Room pictures: a small scene in a few colours. The same room always has the same one.
import { Random } from '../random.mjs';
import {
    below,
    box,
    Canvas,
    circle,
    common,
    ellipse,
    everywhere,
    gradient,
    line,
    outline,
    star,
    turned,
    union,
    without,
} from './canvas.mjs';

// Sky from top to bottom, something that shines, and what lies in front, from far to near.
const palettes = [
    ['#FDBA74', '#F472B6', '#FFF7ED', '#C2410C', '#7C2D12'],
    ['#1E1B4B', '#6D28D9', '#FDE68A', '#4C1D95', '#2E1065'],
    ['#BAE6FD', '#FEF3C7', '#FDE047', '#0891B2', '#155E75'],
    ['#0F172A', '#1D4ED8', '#F8FAFC', '#1E3A8A', '#172554'],
    ['#FBCFE8', '#FDE68A', '#FFFFFF', '#BE185D', '#831843'],
    ['#064E3B', '#34D399', '#FEF9C3', '#065F46', '#022C22'],
    ['#FECACA', '#FED7AA', '#EF4444', '#B45309', '#78350F'],
    ['#312E81', '#DB2777', '#FBCFE8', '#581C87', '#3B0764'],
];

const wave = (random, height, swell) => {
    const [shift, pace] = [random.between(0, 6), random.between(4, 8)];
    return below((x) => height + swell * Math.sin(shift + pace * x));
};

const scenes = {
    dunes(canvas, random, [, , light, far, near]) {
        canvas
            .fill(circle(random.between(0.25, 0.75), 0.36, 0.14), light)
            .fill(wave(random, 0.62, 0.07), far)
            .fill(wave(random, 0.78, 0.06), near);
    },
    moon(canvas, random, [, , light, far, near]) {
        const x = random.between(0.35, 0.65);
        for (let count = 0; count < 14; ++count)
            canvas.fill(
                circle(random.next(), random.between(0, 0.6), random.between(0.004, 0.011)),
                '#FFFFFF',
            );
        canvas
            .fill(without(circle(x, 0.36, 0.17), circle(x + 0.08, 0.31, 0.15)), light)
            .fill(wave(random, 0.74, 0.05), far)
            .fill(wave(random, 0.86, 0.04), near);
    },
    tiles(canvas, random, [, , light, far]) {
        const rosette = (x, y, size) =>
            union(
                box(x - size, y - size, x + size, y + size),
                turned(box(x - size, y - size, x + size, y + size), x, y, Math.PI / 4),
            );
        for (const [x, y] of [
            [0, 0],
            [1, 0],
            [0, 1],
            [1, 1],
            [0.5, 0.5],
        ])
            canvas
                .fill(rosette(x, y, 0.22), far, { opacity: 0.85 })
                .fill(outline(rosette(x, y, 0.22), 0.018), light);
        canvas.fill(star(0.5, 0.5, 0.2, 8, 0.6), light);
    },
    sound(canvas, random, [, , light, far]) {
        canvas.fill(circle(0.5, 0.5, 0.38), far, { opacity: 0.55 });
        for (let bar = 0; bar < 7; ++bar) {
            const [x, half] = [0.26 + 0.08 * bar, random.between(0.05, 0.24 - 0.04 * Math.abs(bar - 3))];
            canvas.fill(line(x, 0.5 - half, x, 0.5 + half, 0.045), light);
        }
    },
    talk(canvas, random, [, , light, far]) {
        const bubble = (left, top, right, bottom, tail) =>
            union(
                box(left, top, right, bottom, 0.09),
                line(tail, bottom - 0.05, tail - 0.03, bottom + 0.05, 0.05),
            );
        canvas
            .fill(bubble(0.16, 0.2, 0.68, 0.52, 0.28), light)
            .fill(bubble(0.34, 0.46, 0.86, 0.76, 0.74), far);
        for (const step of [0, 1, 2]) canvas.fill(circle(0.5 + 0.1 * step, 0.61, 0.026), light);
    },
    city(canvas, random, [, , light, far, near]) {
        canvas.fill(circle(random.between(0.3, 0.7), 0.32, 0.11), light);
        for (let x = 0; x < 1; x += 0.13) canvas.fill(box(x, random.between(0.45, 0.68), x + 0.12, 1.1), far);
        const x = random.between(0.35, 0.55);
        canvas.fill(
            union(
                box(x, 0.68, x + 0.3, 1.1),
                ellipse(x + 0.15, 0.68, 0.13, 0.14),
                line(x + 0.15, 0.5, x + 0.15, 0.6, 0.014),
                box(x - 0.1, 0.42, x - 0.04, 1.1, 0.02),
                circle(x - 0.07, 0.41, 0.038),
            ),
            near,
        );
        for (const column of [0.06, 0.15, 0.24])
            canvas.fill(box(x + column - 0.022, 0.78, x + column + 0.022, 0.92, 0.022), light, {
                opacity: 0.9,
            });
    },
    coffee(canvas, random, [, , light, far, near]) {
        canvas
            .fill(ellipse(0.48, 0.79, 0.3, 0.05), near, { opacity: 0.5 })
            .fill(outline(circle(0.7, 0.56, 0.09), 0.04), light)
            .fill(common(ellipse(0.48, 0.44, 0.22, 0.34), box(0.2, 0.44, 0.8, 0.9)), light)
            .fill(ellipse(0.48, 0.44, 0.22, 0.045), far);
        for (const x of [0.41, 0.49, 0.57]) {
            const steam = (px, py) => Math.abs(px - x - 0.02 * Math.sin(py * 28)) - 0.011;
            canvas.fill(common(steam, box(0, 0.17, 1, 0.35)), light, { opacity: 0.8 });
        }
    },
    record(canvas, random, [, , light, far, near]) {
        canvas.fill(circle(0.46, 0.52, 0.33), near);
        for (const radius of [0.29, 0.25, 0.21, 0.17])
            canvas.fill(outline(circle(0.46, 0.52, radius), 0.006), light, { opacity: 0.25 });
        canvas
            .fill(circle(0.46, 0.52, 0.12), far)
            .fill(circle(0.46, 0.52, 0.025), light)
            .fill(
                union(
                    line(0.86, 0.16, 0.82, 0.5, 0.03),
                    line(0.82, 0.5, 0.7, 0.62, 0.03),
                    circle(0.86, 0.16, 0.055),
                ),
                light,
            );
    },
};

export function scene(number) {
    const random = new Random(`scene ${number}`);
    const palette = random.of(palettes);
    const canvas = new Canvas(200, 200).fill(
        everywhere,
        gradient(palette[0], palette[1], [0.2, 0, 0.5, 0.9]),
    );
    scenes[random.of(Object.keys(scenes))](canvas, random, palette);
    return canvas.png();
}
