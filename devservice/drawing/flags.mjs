// Country flags, simple enough to be told apart at the height of a line of text. One unit is a flag's height,
// its width is one and a half.
import {
    below,
    box,
    Canvas,
    circle,
    common,
    ellipse,
    everywhere,
    line,
    outline,
    star,
    triangle,
    turned,
    union,
    without,
} from './canvas.mjs';

const width = 1.5;
const white = '#FFFFFF';
const black = '#000000';

// A part of a flag paints itself on the canvas.
const paint = (shape, colour) => (canvas) => canvas.fill(shape, colour);
const field = (colour) => paint(everywhere, colour);
// Each strip reaches to the flag's far end and is partly covered by the next one, so that no gap shows between them.
const strips = (colours, strip) => (canvas) =>
    colours.forEach((colour, index) => canvas.fill(strip(index / colours.length), colour));
const rows = (...colours) => strips(colours, (from) => box(-1, from || -1, 3, 2));
const columns = (...colours) => strips(colours, (from) => box(from * width || -1, -1, 3, 2));
const disc = (x, y, radius, colour) => paint(circle(x, y, radius), colour);
const stars = (colour, points, ...places) =>
    paint(union(...places.map(([x, y, radius]) => star(x, y, radius, points))), colour);
const hoist = (depth, colour) => paint(triangle([0, 0], [depth, 0.5], [0, 1]), colour);
const corner = (right, bottom, colour) => paint(box(-1, -1, right, bottom), colour);
const crescent = (x, y, radius, colour, opening = 0.25) =>
    paint(without(circle(x, y, radius), circle(x + radius * opening, y, radius * 0.8)), colour);
const cross = (x, y, thickness, colour) =>
    paint(
        union(
            box(-1, y - thickness / 2, 2, y + thickness / 2),
            box(x - thickness / 2, -1, x + thickness / 2, 2),
        ),
        colour,
    );
const teeth = (count, x, colour) => (canvas) => {
    canvas.fill(box(-1, -1, x, 2), colour);
    for (let tooth = 0; tooth < count; ++tooth)
        canvas.fill(
            triangle([x, tooth / count], [x + 0.17, (tooth + 0.5) / count], [x, (tooth + 1) / count]),
            colour,
        );
};
// The British flag in the box from the upper left corner.
const unionJack = (size) => (canvas) => {
    const [right, bottom] = [width * size, size];
    const inside = (shape) => common(shape, box(-1, -1, right, bottom));
    const diagonals = (thickness) =>
        union(line(0, 0, right, bottom, thickness), line(right, 0, 0, bottom, thickness));
    const upright = (thickness) =>
        union(
            box(-1, bottom / 2 - thickness, 2, bottom / 2 + thickness),
            box(right / 2 - thickness, -1, right / 2 + thickness, 2),
        );
    canvas
        .fill(inside(everywhere), '#012169')
        .fill(inside(diagonals(0.2 * size)), white)
        .fill(inside(diagonals(0.07 * size)), '#C8102E')
        .fill(inside(upright(0.16 * size)), white)
        .fill(inside(upright(0.1 * size)), '#C8102E');
};

const flags = {
    AE: [rows('#00732F', white, black), corner(0.38, 2, '#FF0000')],
    AM: [rows('#D90012', '#0033A0', '#F2A800')],
    AR: [rows('#74ACDF', white, '#74ACDF'), disc(0.75, 0.5, 0.11, '#F6B40E')],
    AT: [rows('#C8102E', white, '#C8102E')],
    AU: [
        field('#012169'),
        unionJack(0.5),
        stars(
            white,
            7,
            [0.38, 0.76, 0.13],
            [1.12, 0.2, 0.08],
            [1.12, 0.82, 0.08],
            [0.95, 0.45, 0.08],
            [1.3, 0.4, 0.08],
        ),
    ],
    AZ: [
        rows('#00B5E2', '#EF3340', '#509E2F'),
        crescent(0.71, 0.5, 0.13, white),
        stars(white, 8, [0.84, 0.5, 0.07]),
    ],
    BD: [field('#006A4E'), disc(0.68, 0.5, 0.3, '#F42A41')],
    BE: [columns(black, '#FAE042', '#ED2939')],
    BG: [rows(white, '#00966E', '#D62612')],
    BH: [field('#CE1126'), teeth(5, 0.32, white)],
    BR: [
        field('#009739'),
        paint((x, y) => (Math.abs(x - 0.75) / 0.61 + Math.abs(y - 0.5) / 0.4 - 1) * 0.33, '#FEDD00'),
        disc(0.75, 0.5, 0.21, '#012169'),
    ],
    CA: [
        columns('#D80621', white, white, '#D80621'),
        stars('#D80621', 7, [0.75, 0.46, 0.27]),
        paint(line(0.75, 0.5, 0.75, 0.78, 0.04), '#D80621'),
    ],
    CH: [field('#DA291C'), paint(union(box(0.45, 0.4, 1.05, 0.6), box(0.65, 0.2, 0.85, 0.8)), white)],
    CN: [
        field('#EE1C25'),
        stars(
            '#FFFF00',
            5,
            [0.26, 0.27, 0.16],
            [0.52, 0.11, 0.055],
            [0.61, 0.22, 0.055],
            [0.61, 0.36, 0.055],
            [0.52, 0.47, 0.055],
        ),
    ],
    CY: [
        field(white),
        paint(turned(ellipse(0.76, 0.4, 0.34, 0.15), 0.76, 0.4, 0.35), '#D57800'),
        paint(
            common(
                outline(ellipse(0.75, 0.66, 0.2, 0.12), 0.045),
                below(() => 0.68),
            ),
            '#4E5B31',
        ),
    ],
    CZ: [rows(white, '#D7141A'), hoist(0.75, '#11457E')],
    DE: [rows(black, '#DD0000', '#FFCC00')],
    DK: [field('#C8102E'), cross(0.55, 0.5, 0.15, white)],
    DZ: [
        columns('#006633', white),
        crescent(0.75, 0.5, 0.25, '#D21034'),
        stars('#D21034', 5, [0.87, 0.5, 0.12]),
    ],
    EG: [rows('#CE1126', white, black), disc(0.75, 0.5, 0.1, '#C09300')],
    ES: [
        rows('#AA151B', '#F1BF00', '#F1BF00', '#AA151B'),
        paint(box(0.38, 0.38, 0.56, 0.64, 0.05), '#AA151B'),
    ],
    FI: [field(white), cross(0.55, 0.5, 0.24, '#002F6C')],
    FR: [columns('#002654', white, '#ED2939')],
    GB: [unionJack(1)],
    GR: [
        rows(...Array.from({ length: 9 }, (_, row) => (row % 2 ? white : '#0D5EAF'))),
        corner(0.555, 5 / 9, '#0D5EAF'),
        paint(union(box(-1, 2 / 9, 0.555, 3 / 9), box(2 / 9, -1, 3 / 9, 5 / 9)), white),
    ],
    HU: [rows('#CE2939', white, '#477050')],
    ID: [rows('#CE1126', white)],
    IN: [
        rows('#FF9933', white, '#138808'),
        paint(outline(circle(0.75, 0.5, 0.12), 0.025), '#000080'),
        disc(0.75, 0.5, 0.03, '#000080'),
    ],
    IQ: [
        rows('#CE1126', white, black),
        paint(
            union(
                line(0.45, 0.53, 0.68, 0.53, 0.05),
                line(0.82, 0.53, 1.05, 0.53, 0.05),
                line(0.62, 0.44, 0.62, 0.53, 0.04),
                line(0.9, 0.44, 0.9, 0.53, 0.04),
            ),
            '#007A3D',
        ),
    ],
    IR: [
        rows('#239F40', white, '#DA0000'),
        paint(
            union(outline(ellipse(0.75, 0.5, 0.09, 0.09), 0.025), line(0.75, 0.4, 0.75, 0.6, 0.03)),
            '#DA0000',
        ),
    ],
    IT: [columns('#009246', white, '#CE2B37')],
    JO: [rows(black, white, '#007A3D'), hoist(0.75, '#CE1126'), stars(white, 7, [0.25, 0.5, 0.08])],
    JP: [field(white), disc(0.75, 0.5, 0.3, '#BC002D')],
    KR: [
        field(white),
        disc(0.75, 0.5, 0.25, '#0047A0'),
        paint(
            common(circle(0.75, 0.5, 0.25), (x, y) => y - 0.5 - 0.09 * Math.sin((x - 0.75) * 12.5)),
            '#CD2E3A',
        ),
        paint(
            union(
                ...[
                    [0.28, 0.2, 0.98],
                    [1.22, 0.2, -0.98],
                    [0.28, 0.8, -0.98],
                    [1.22, 0.8, 0.98],
                ].map(([x, y, angle]) => turned(box(x - 0.09, y - 0.07, x + 0.09, y + 0.07), x, y, angle)),
            ),
            black,
        ),
    ],
    KW: [
        rows('#007A3D', white, '#CE1126'),
        paint(
            common(
                box(-1, 0, 0.375, 1),
                (x, y) => (x - 0.375 + Math.max(0, Math.abs(y - 0.5) - 1 / 6) * (9 / 8)) * 0.66,
            ),
            black,
        ),
    ],
    LB: [
        rows('#EE161F', white, white, '#EE161F'),
        paint(
            union(triangle([0.53, 0.66], [0.75, 0.28], [0.97, 0.66]), box(0.72, 0.6, 0.78, 0.73)),
            '#00A850',
        ),
    ],
    LU: [rows('#EF3340', white, '#00A3E0')],
    LY: [
        rows('#E70013', black, black, '#239E46'),
        crescent(0.72, 0.5, 0.12, white),
        stars(white, 5, [0.85, 0.5, 0.06]),
    ],
    MA: [field('#C1272D'), paint(outline(star(0.75, 0.52, 0.25), 0.045), '#006233')],
    MR: [
        rows('#D01C1F', '#00A95C', '#00A95C', '#00A95C', '#00A95C', '#D01C1F'),
        paint(without(circle(0.75, 0.43, 0.27), circle(0.75, 0.34, 0.27)), '#FFD700'),
        stars('#FFD700', 5, [0.75, 0.4, 0.1]),
    ],
    MX: [columns('#006341', white, '#C8102E'), disc(0.75, 0.5, 0.12, '#8C6239')],
    MY: [
        rows(...Array.from({ length: 14 }, (_, row) => (row % 2 ? white : '#CC0001'))),
        corner(0.75, 8 / 14, '#010066'),
        crescent(0.3, 0.29, 0.19, '#FFCC00'),
        stars('#FFCC00', 11, [0.48, 0.29, 0.13]),
    ],
    NL: [rows('#AE1C28', white, '#21468B')],
    NO: [field('#BA0C2F'), cross(0.55, 0.5, 0.25, white), cross(0.55, 0.5, 0.12, '#00205B')],
    NZ: [
        field('#012169'),
        unionJack(0.5),
        stars('#E4002B', 5, [1.12, 0.22, 0.09], [1.12, 0.8, 0.1], [0.96, 0.46, 0.09], [1.28, 0.42, 0.08]),
    ],
    OM: [rows(white, '#DB161B', '#008000'), corner(0.38, 2, '#DB161B'), disc(0.19, 0.17, 0.08, white)],
    PH: [rows('#0038A8', '#CE1126'), hoist(0.87, white), stars('#FCD116', 8, [0.29, 0.5, 0.16])],
    PK: [
        field('#01411C'),
        corner(0.375, 2, white),
        crescent(0.92, 0.5, 0.27, white),
        stars(white, 5, [1.08, 0.38, 0.1]),
    ],
    PS: [rows(black, white, '#007A3D'), hoist(0.5, '#CE1126')],
    QA: [field('#8A1538'), teeth(9, 0.4, white)],
    RO: [columns('#002B7F', '#FCD116', '#CE1126')],
    RU: [rows(white, '#0039A6', '#D52B1E')],
    SA: [
        field('#006C35'),
        paint(
            union(
                line(0.42, 0.3, 1.08, 0.3, 0.05),
                line(0.45, 0.42, 1.05, 0.42, 0.06),
                ...[0.5, 0.64, 0.78, 0.92, 1.02].map((x) => line(x, 0.22, x, 0.42, 0.035)),
                line(0.45, 0.68, 1.05, 0.68, 0.04),
                line(0.98, 0.62, 0.98, 0.74, 0.035),
            ),
            white,
        ),
    ],
    SD: [rows('#D21034', white, black), hoist(0.5, '#007229')],
    SE: [field('#006AA7'), cross(0.55, 0.5, 0.2, '#FECC02')],
    SG: [
        rows('#EF3340', white),
        crescent(0.27, 0.25, 0.18, white, 0.4),
        stars(
            white,
            5,
            [0.48, 0.13, 0.04],
            [0.39, 0.21, 0.04],
            [0.57, 0.21, 0.04],
            [0.42, 0.33, 0.04],
            [0.54, 0.33, 0.04],
        ),
    ],
    SS: [
        rows(
            black,
            black,
            black,
            white,
            '#DA121A',
            '#DA121A',
            '#DA121A',
            white,
            '#078930',
            '#078930',
            '#078930',
        ),
        hoist(0.8, '#0F47AF'),
        stars('#FCDD09', 5, [0.27, 0.5, 0.15]),
    ],
    SY: [
        rows('#007A3D', white, black),
        stars('#CE1126', 5, [0.42, 0.51, 0.12], [0.75, 0.51, 0.12], [1.08, 0.51, 0.12]),
    ],
    TH: [rows('#A51931', white, '#2D2A4A', '#2D2A4A', white, '#A51931')],
    TN: [
        field('#E70013'),
        disc(0.75, 0.5, 0.27, white),
        crescent(0.75, 0.5, 0.19, '#E70013'),
        stars('#E70013', 5, [0.82, 0.5, 0.1]),
    ],
    TR: [field('#E30A17'), crescent(0.52, 0.5, 0.25, white), stars(white, 5, [0.85, 0.5, 0.12])],
    TW: [field('#FE0000'), corner(0.75, 0.5, '#000095'), stars(white, 12, [0.375, 0.25, 0.19])],
    UA: [rows('#0057B7', '#FFD700')],
    US: [
        rows(...Array.from({ length: 13 }, (_, row) => (row % 2 ? white : '#B22234'))),
        corner(0.6, 7 / 13, '#3C3B6E'),
        stars(
            white,
            5,
            ...Array.from({ length: 20 }, (_, place) => [
                0.08 + 0.11 * (place % 5),
                0.08 + 0.125 * Math.floor(place / 5),
                0.035,
            ]),
        ),
    ],
    UZ: [
        rows('#0099B5', white, '#1EB53A'),
        paint(union(box(-1, 0.32, 2, 0.35), box(-1, 0.65, 2, 0.68)), '#CE1126'),
        crescent(0.24, 0.16, 0.11, white, 0.4),
    ],
    VE: [
        rows('#FFCC00', '#00247D', '#CF142B'),
        stars(
            white,
            5,
            ...Array.from({ length: 8 }, (_, place) => {
                const angle = Math.PI * (0.12 + 0.109 * place);
                return [0.75 - 0.26 * Math.cos(angle), 0.62 - 0.22 * Math.sin(angle), 0.035];
            }),
        ),
    ],
    YE: [rows('#CE1126', white, black)],
    ZA: [
        rows('#E03C31', '#001489'),
        paint(box(-1, 0.3, 2, 0.7), white),
        hoist(0.92, white),
        paint(box(-1, 0.38, 2, 0.62), '#007749'),
        hoist(0.8, '#007749'),
        paint(triangle([0, 0.2], [0.5, 0.5], [0, 0.8]), '#FFB81C'),
        paint(triangle([0, 0.27], [0.4, 0.5], [0, 0.73]), black),
    ],
};

export const countries = Object.keys(flags);

// Draws a flag that is `pixels` wide. Returns null for a country without a flag here.
export function flag(country, pixels) {
    const parts = flags[country];
    if (!parts) return null;
    const canvas = new Canvas(pixels, Math.round(pixels / width));
    for (const part of parts) part(canvas);
    return canvas.png();
}
