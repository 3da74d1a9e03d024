// Portraits: a person put together from a few features. The same number always gives the same person.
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
    union,
    without,
} from './canvas.mjs';

const backgrounds = [
    ['#FDE68A', '#F59E0B'],
    ['#BAE6FD', '#38BDF8'],
    ['#DDD6FE', '#8B5CF6'],
    ['#FBCFE8', '#EC4899'],
    ['#BBF7D0', '#34D399'],
    ['#FED7AA', '#FB7185'],
    ['#C7D2FE', '#6366F1'],
    ['#CCFBF1', '#14B8A6'],
];
const skins = ['#F6D3B3', '#EDBE95', '#D9A074', '#B97A50', '#8D5A3A'];
const hairs = ['#1F1A17', '#3B2A20', '#5A3A22', '#8A5A2B', '#6B6B70'];
const clothes = ['#FFFFFF', '#1F2937', '#0F766E', '#7C3AED', '#BE123C', '#1D4ED8', '#F8FAFC', '#92400E'];

const head = ellipse(0.5, 0.44, 0.165, 0.2);
const kinds = ['headscarf', 'short', 'ghutra', 'long', 'curly', 'short', 'headscarf', 'long'];

export function portrait(number) {
    const random = new Random(`portrait ${number}`);
    const kind = random.of(kinds);
    const isWoman = kind === 'headscarf' || kind === 'long';
    const skin = random.of(skins);
    const hair = random.of(skin === skins.at(-1) ? hairs.slice(0, 2) : hairs);
    const cloth = random.of(clothes);
    const canvas = new Canvas(256, 256).fill(everywhere, gradient(...random.of(backgrounds)));

    // First the hair or cloth behind the head, then the body and the neck.
    if (kind === 'long')
        canvas.fill(union(ellipse(0.5, 0.42, 0.225, 0.25), box(0.275, 0.42, 0.725, 0.76, 0.12)), hair);
    if (kind === 'ghutra')
        canvas.fill(union(ellipse(0.5, 0.4, 0.215, 0.24), box(0.27, 0.42, 0.73, 0.86, 0.1)), '#F8FAFC');
    canvas
        .fill(ellipse(0.5, 1.02, 0.36, 0.3), cloth)
        .fill(box(0.43, 0.56, 0.57, 0.78, 0.06), skin)
        .fill(common(box(0.43, 0.56, 0.57, 0.78, 0.06), ellipse(0.5, 0.5, 0.17, 0.17)), '#000000', {
            opacity: 0.12,
        });
    if (kind === 'headscarf') {
        const scarf = random.of(['#7C3AED', '#0F766E', '#BE185D', '#334155', '#F1E4D3', '#1D4ED8']);
        canvas
            .fill(union(ellipse(0.5, 0.43, 0.23, 0.265), ellipse(0.5, 0.73, 0.24, 0.14)), scarf)
            .fill(ellipse(0.5, 0.45, 0.15, 0.185), skin)
            .fill(outline(ellipse(0.5, 0.45, 0.155, 0.19), 0.012), '#000000', { opacity: 0.12 });
    } else {
        canvas.fill(head, skin);
    }

    if (kind === 'ghutra') {
        const brow = below((x) => 0.345 + 0.35 * (x - 0.5) ** 2);
        canvas
            .fill(without(ellipse(0.5, 0.4, 0.215, 0.24), brow), '#F8FAFC')
            .fill(
                common(ellipse(0.5, 0.36, 0.212, 0.21), outline(ellipse(0.5, 0.42, 0.3, 0.17), 0.032)),
                '#111827',
            );
    } else if (!isWoman || kind === 'long') {
        const parting = random.between(0.46, 0.54);
        const brow = below((x) => 0.34 + (kind === 'long' ? 0.9 : 2) * (x - parting) ** 2);
        const tuft =
            kind === 'curly'
                ? union(
                      ...[0.34, 0.42, 0.5, 0.58, 0.66].map((x, index) =>
                          circle(x, 0.29 - 0.03 * (2 - Math.abs(index - 2)), 0.075),
                      ),
                  )
                : ellipse(0.5, 0.405, 0.178, 0.21);
        canvas.fill(without(tuft, brow), hair);
    }
    if (!isWoman && random.chance(0.5)) {
        const beard = common(
            ellipse(0.5, 0.45, 0.168, 0.203),
            below((x) => 0.5 - 1.8 * (x - 0.5) ** 2),
        );
        canvas.fill(without(beard, ellipse(0.5, 0.535, 0.06, 0.032)), hair, { opacity: 0.92 });
    }

    // Eyes, a smile, and glasses for some.
    for (const x of [0.435, 0.565])
        canvas.fill(circle(x, 0.44, 0.017), '#1F1A17').fill(circle(x + 0.005, 0.435, 0.005), '#FFFFFF');
    const smile = common(
        outline(ellipse(0.5, 0.51, 0.05, 0.04), 0.013),
        below(() => 0.525),
    );
    canvas.fill(smile, isWoman ? '#B4324F' : '#7A3B2E');
    if (random.chance(0.25)) {
        const glasses = union(
            outline(circle(0.435, 0.44, 0.047), 0.011),
            outline(circle(0.565, 0.44, 0.047), 0.011),
            line(0.482, 0.435, 0.518, 0.435, 0.011),
        );
        canvas.fill(glasses, '#1F2937');
    }
    return canvas.png();
}
