// The page with the games. It can lead to a hostile page, which tries to harm the program.
import { readFileSync } from 'node:fs';
import { like, optional, text } from './contract.mjs';
import { languageOf, page } from './page-frame.mjs';
import { json, redirect, Reply } from './replies.mjs';

const texts = {
    ar: { games: 'الألعاب', pairs: 'الأزواج', stranger: 'لعبة من موقع آخر', moves: 'المحاولات', best: 'الأفضل', again: 'من جديد' },
    en: { games: 'Games', pairs: 'Pairs', stranger: 'A game of another site', moves: 'Moves', best: 'Best', again: 'Again' },
    fr: { games: 'Jeux', pairs: 'Paires', stranger: 'Un jeu d’un autre site', moves: 'Coups', best: 'Record', again: 'Rejouer' },
};
const script = (name) => readFileSync(new URL(`contents/games/${name}.js`, import.meta.url), 'utf8');

export function games(service) {
    // When set, the games' page leads straight to the hostile one, with these tricks.
    service.keep('games', () => ({ tricks: '' }));
    service.post('/_control/games', { tricks: text }, ({ tricks }) => {
        service.state.games.tricks = tricks;
        return {};
    });

    service.get('/games/', { _t: optional(like('a time', /^\d{13}$/)) }, (_, request) => {
        const language = languageOf(request);
        const words = texts[language];
        // The browser takes the service for another site when it is called by this name of the machine.
        const stranger = `http://localhost:${new URL(service.origin).port}/games/stranger`;
        const { tricks } = service.state.games;
        if (tricks) return redirect(`${stranger}#${tricks}`);
        return page(
            language,
            words.games,
            `<h1>${words.games}</h1>
<a class="choice" href="/games/pairs"><span class="star">🃏</span><span>${words.pairs}</span></a>
<a class="choice" href="${stranger}"><span class="star">🎭</span><span>${words.stranger}</span></a>`,
        );
    });
    service.get('/games/pairs', {}, (_, request) => {
        const language = languageOf(request);
        const words = texts[language];
        return page(
            language,
            words.pairs,
            `<h1>${words.pairs}</h1>
<p>${words.moves}: <b id="moves">0</b> · ${words.best}: <b id="best">—</b></p>
<div id="cards"></div>
<button class="button" id="again">${words.again}</button>
<script src="/games/pairs.js"></script>`,
        );
    });
    service.get('/games/stranger', {}, () =>
        page('en', 'Win a phone', '<h1>Win a phone!</h1><div id="tricks"></div><script src="/games/stranger.js"></script>'),
    );
    service.get(/^\/games\/(pairs|stranger)\.js$/, {}, (_, { parts }) => new Reply(200, 'text/javascript; charset=utf-8', script(parts[0])));
    // What the hostile page reports. Tests read it in the log of requests.
    service.get('/games/found', { what: text, got: text }, () => json({}));
}
