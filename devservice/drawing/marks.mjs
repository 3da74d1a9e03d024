// The small pictures that the service's room list uses.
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

// A room without a picture: people around a microphone.
export function defaultRoom() {
    const canvas = new Canvas(160, 160).fill(everywhere, gradient('#64B5F6', '#1565C0'));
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

// A lock for closed rooms. Its white edge makes it visible on a light or dark tile, and over a picture.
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
