// Draws assets/lottie/zero_earnings_gift.json anew: an open purse that waits for something to fall into it.
import { writeFileSync } from 'node:fs';
import { encodeLottie } from '../devservice/drawing/lottie.mjs';

const wave = (share) => Math.sin(2 * Math.PI * share);
const oval = (x, y, width, height, colour) => ({ shape: 'ellipse', x, y, width, height, colour });

const purse = {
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
};
writeFileSync(new URL('../assets/lottie/zero_earnings_gift.json', import.meta.url), encodeLottie(purse, { seconds: 2, sparks: 7 }));
