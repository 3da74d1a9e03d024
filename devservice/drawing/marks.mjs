// The service's logo and the small pictures that its room list uses.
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
    union,
    without,
} from './canvas.mjs';

const purple = gradient('#8B5CF6', '#6D28D9');

// A speech bubble that holds a voice.
function bubble(canvas) {
    canvas.fill(union(box(0.06, 0.08, 0.94, 0.82, 0.26), line(0.3, 0.74, 0.22, 0.9, 0.1)), purple);
    [0.12, 0.26, 0.18, 0.08].forEach((half, index) =>
        canvas.fill(
            line(0.29 + 0.14 * index, 0.45 - half, 0.29 + 0.14 * index, 0.45 + half, 0.075),
            '#FFFFFF',
        ),
    );
    return canvas;
}

export const icon = () => bubble(new Canvas(64, 64)).png();

// The bubble and the name beside it.
export function logo() {
    const stroke = 0.105;
    const name = union(
        line(1.2, 0.2, 1.62, 0.2, stroke),
        line(1.41, 0.2, 1.41, 0.76, stroke),
        outline(circle(1.87, 0.58, 0.18), stroke),
        line(2.05, 0.4, 2.05, 0.76, stroke),
        line(2.22, 0.4, 2.37, 0.76, stroke),
        line(2.37, 0.76, 2.52, 0.4, stroke),
        common(
            outline(circle(2.84, 0.59, 0.17), stroke),
            below(() => 0.59),
        ),
        line(2.67, 0.4, 2.67, 0.59, stroke),
        line(3.01, 0.4, 3.01, 0.76, stroke),
    );
    return bubble(new Canvas(520, 160))
        .fill(name, gradient('#8B5CF6', '#7C3AED', [1.2, 0, 3, 0]))
        .png();
}

// A room without a picture: people around a microphone.
export function defaultRoom() {
    const canvas = new Canvas(160, 160).fill(everywhere, gradient('#A78BFA', '#6D28D9'));
    for (const [x, size, opacity] of [
        [0.24, 0.8, 0.65],
        [0.76, 0.8, 0.65],
        [0.5, 1, 1],
    ]) {
        const person = union(
            circle(x, 0.42, 0.13 * size),
            common(
                ellipse(x, 0.86, 0.23 * size, 0.26 * size),
                below(() => 0.4),
            ),
        );
        canvas.fill(person, '#FFFFFF', { opacity });
    }
    return canvas.png();
}

// Stands alone on a light or dark tile, or small over a darkened picture.
export function lock(first, second) {
    const body = box(0.2, 0.44, 0.8, 0.86, 0.09);
    const bow = without(outline(box(0.31, 0.14, 0.69, 0.8, 0.19), 0.1), box(0, 0.5, 1, 1));
    return new Canvas(128, 128)
        .fill(outline(union(body, bow), 0.05), '#FFFFFF')
        .fill(bow, second)
        .fill(body, gradient(first, second))
        .fill(union(circle(0.5, 0.61, 0.065), line(0.5, 0.62, 0.5, 0.73, 0.06)), '#FFFFFF')
        .png();
}
