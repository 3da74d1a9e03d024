// Every picture that the service hands out, drawn when it is first asked for.
import { readFileSync } from 'node:fs';
import { flag } from './drawing/flags.mjs';
import { defaultRoom, lock } from './drawing/marks.mjs';
import { portrait } from './drawing/portraits.mjs';
import { scene } from './drawing/scenes.mjs';
import { html, png, Reply } from './replies.mjs';

const avatars = 32;
const ours = (path) => readFileSync(new URL(`../${path}`, import.meta.url)); // the program's own file
const drawn = new Map(); // path -> file

export function pictures(service) {
    const picture = (path, draw) =>
        service.get(path, null, (_, { endpoint, parts }) => {
            if (!drawn.has(endpoint)) drawn.set(endpoint, draw(...(parts ?? [])));
            const file = drawn.get(endpoint);
            return file ? png(file) : html('No such picture', 404);
        });

    picture('/app/logo.png', () => ours('assets/images/logo-primary.png'));
    service.get('/favicon.ico', null, () => new Reply(200, 'image/svg+xml', ours('src/runner/tavu.svg')));
    picture('/list-img/default.png', defaultRoom);
    picture('/list-img/lock.png', () => lock('#94A3B8', '#475569'));
    picture('/list-img/prem-lock.png', () => lock('#FBBF24', '#B45309'));
    picture(/^\/avtr\/uploads\/avatar_(\d+)\.png$/, (number) => number <= avatars && portrait(number));
    picture(/^\/profile\/profiles_photos\/(\w+)\.png$/, portrait);
    picture(/^\/room-images\/(\d+)\.png$/, scene);
    picture(/^\/flags\/w(40|80)\/([a-z]{2})\.png$/, (width, country) =>
        flag(country.toUpperCase(), Number(width)),
    );

    // Pictures that give a client trouble.
    picture(/^\/room-images\/missing\/(\d+)\.png$/, () => null);
    service.get(/^\/room-images\/slow\/(\d+)\.png$/, null, async (_, { parts: [number] }) => {
        await new Promise((resolve) => setTimeout(resolve, 5000));
        return png(scene(number));
    });
    service.get(/^\/room-images\/broken\/(\d+)\.png$/, null, (_, { parts: [number] }) =>
        png(scene(number).subarray(0, 1500)),
    );

    service.get('/avtr/list.php', {}, () => {
        const numbers = Array.from({ length: avatars }, (_, index) => index + 1);
        const addresses = numbers.map((number) => `${service.origin}/avtr/uploads/avatar_${number}.png`);
        return { success: true, avatars: [...addresses, 'a7', 'a12'] }; // the last two come with the program
    });
}
