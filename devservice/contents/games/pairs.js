// Sixteen cards, two of each. The fewest moves stay in the browser.
const signs = ['🦊', '🐪', '🦉', '🐬', '🌵', '🍉', '🪕', '🌙'];
const element = (id) => document.getElementById(id);
const cards = element('cards');
cards.style.cssText = 'display:grid;grid-template-columns:repeat(4,1fr);gap:8px;margin:16px 0';

let open = [];
let moves = 0;

function showScore() {
    element('moves').textContent = moves;
    element('best').textContent = localStorage.getItem('best') ?? '—';
}

function turn(card) {
    if (open.length === 2 || open.includes(card) || card.dataset.found) return;
    card.textContent = card.dataset.sign;
    open.push(card);
    if (open.length < 2) return;
    ++moves;
    const [first, second] = open;
    if (first.dataset.sign === second.dataset.sign) {
        for (const each of open) each.dataset.found = 'yes';
        open = [];
        if (!cards.querySelector('button:not([data-found])'))
            localStorage.setItem('best', Math.min(moves, Number(localStorage.getItem('best') ?? moves)));
    } else {
        const shown = open;
        setTimeout(() => {
            for (const each of shown) each.textContent = '';
            if (open === shown) open = []; // else a new game has begun
        }, 700);
    }
    showScore();
}

function begin() {
    const deck = [...signs, ...signs].map((sign) => ({ sign, place: Math.random() })).sort((a, b) => a.place - b.place);
    cards.replaceChildren(
        ...deck.map(({ sign }) => {
            const card = document.createElement('button');
            card.dataset.sign = sign;
            card.style.cssText = 'height:64px;font-size:32px;border-radius:12px;border:1px solid var(--line);background:var(--back)';
            card.onclick = () => turn(card);
            return card;
        }),
    );
    open = [];
    moves = 0;
    showScore();
}

element('again').onclick = begin;
begin();
