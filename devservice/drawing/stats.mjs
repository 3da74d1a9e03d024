// The pictures of a profile's counts: a sign on a coin, which gets more precious with the count.
import { below, box, Canvas, circle, common, ellipse, gradient, line, outline, star, union } from './canvas.mjs';

const coins = [
    ['#CBD5E1', '#64748B'],
    ['#FDBA74', '#B45309'],
    ['#E2E8F0', '#475569'],
    ['#FDE68A', '#D97706'],
    ['#A5F3FC', '#7C3AED'],
];
// For bans the order is reversed: the best coin means that there was none.
const warnings = [
    ['#FCA5A5', '#B91C1C'],
    ['#FED7AA', '#EA580C'],
    ['#BBF7D0', '#15803D'],
];

// By the beginning of the file's name: views, presence in rooms, time on the stage, bans
const signs = {
    vi: union(outline(common(circle(0.5, 0.66, 0.28), circle(0.5, 0.26, 0.28)), 0.05), circle(0.5, 0.46, 0.07)),
    av: union(outline(circle(0.5, 0.46, 0.19), 0.05), line(0.5, 0.46, 0.5, 0.35, 0.05), line(0.5, 0.46, 0.58, 0.5, 0.05)),
    mic: union(
        box(0.43, 0.26, 0.57, 0.52, 0.07),
        common(
            outline(ellipse(0.5, 0.46, 0.14, 0.16), 0.04),
            below(() => 0.46),
        ),
        line(0.5, 0.62, 0.5, 0.7, 0.04),
    ),
    ban: outline(circle(0.5, 0.46, 0.18), 0.06),
};

export function stat(name) {
    const [, kind, tier] = /^(\D+)(\d)$/.exec(name);
    const [light, dark] = kind === 'ban' ? warnings[tier - 1] : coins[tier - 1];
    const canvas = new Canvas(120, 120)
        .fill(circle(0.5, 0.46, 0.42), dark)
        .fill(circle(0.5, 0.46, 0.37), gradient(light, dark))
        .fill(signs[kind], '#FFFFFF');
    if (kind === 'ban') canvas.fill(tier === '3' ? union(line(0.41, 0.47, 0.47, 0.53, 0.05), line(0.47, 0.53, 0.59, 0.4, 0.05)) : line(0.38, 0.34, 0.62, 0.58, 0.06), '#FFFFFF');
    else for (let count = 0; count < tier; ++count) canvas.fill(star(0.5 + (count - (tier - 1) / 2) * 0.15, 0.88, 0.08), '#F59E0B');
    return canvas.png();
}
