// The service's web pages: download and rating, the conditions, the account and the administration.
import { readFileSync } from 'node:fs';
import { accountNamed } from './accounts.mjs';
import { optional, text } from './contract.mjs';
import { escape, languageOf, page } from './page-frame.mjs';

const logo = '<img class="logo" src="/app/logo.png" alt="Tavu">';
const documents = ['terms', 'privacy', 'child-safety'];

const texts = {
    ar: {
        app: 'Tavu لنظام Windows',
        tagline: 'غرف صوتية للحديث والغناء واللعب، بالعربية أولاً.',
        download: 'تنزيل آخر نسخة',
        rate: 'ما رأيك في Tavu؟',
        thanks: 'شكراً لتقييمك!',
        terms: 'شروط الاستخدام',
        privacy: 'سياسة الخصوصية',
        'child-safety': 'سلامة الأطفال',
        account: 'حسابي',
        chooseAccount: 'اختر الحساب الذي تريد رؤيته.',
        email: 'البريد الإلكتروني',
        number: 'رقم الحساب',
        registeredName: 'الاسم المسجَّل',
        talked: 'وقت الحديث بالثواني',
        leaving: 'طُلب حذف هذا الحساب',
        rooms: 'إدارة الغرف',
        room: 'الغرفة',
        online: 'المتصلون',
        country: 'البلد',
        locked: 'مقفلة',
    },
    en: {
        app: 'Tavu for Windows',
        tagline: 'Voice rooms to talk, sing and play. Arabic first.',
        download: 'Download the latest version',
        rate: 'How do you like Tavu?',
        thanks: 'Thank you for your rating!',
        terms: 'Terms of use',
        privacy: 'Privacy',
        'child-safety': 'Child safety',
        account: 'My account',
        chooseAccount: 'Choose the account that you want to see.',
        email: 'E-mail',
        number: 'Account number',
        registeredName: 'Registered name',
        talked: 'Seconds spoken',
        leaving: 'This account is about to be deleted',
        rooms: 'Room administration',
        room: 'Room',
        online: 'Online',
        country: 'Country',
        locked: 'locked',
    },
    fr: {
        app: 'Tavu pour Windows',
        tagline: 'Des salons vocaux pour parler, chanter et jouer. L’arabe d’abord.',
        download: 'Télécharger la dernière version',
        rate: 'Que pensez-vous de Tavu ?',
        thanks: 'Merci pour votre note !',
        terms: 'Conditions d’utilisation',
        privacy: 'Confidentialité',
        'child-safety': 'Protection des enfants',
        account: 'Mon compte',
        chooseAccount: 'Choisissez le compte à afficher.',
        email: 'E-mail',
        number: 'Numéro de compte',
        registeredName: 'Nom enregistré',
        talked: 'Secondes de parole',
        leaving: 'La suppression de ce compte est demandée',
        rooms: 'Administration des salons',
        room: 'Salon',
        online: 'En ligne',
        country: 'Pays',
        locked: 'verrouillé',
    },
};

export function pages(service) {
    service.get(/^\/app\/?$/, { rating: optional(text) }, ({ rating }, request) => {
        const language = languageOf(request);
        const words = texts[language];
        const stars = [1, 2, 3, 4, 5].map((count) => {
            const glyph = count <= (rating ?? 0) ? '★' : '☆';
            return `<a class="star" href="?rating=${count}" aria-label="${count}">${glyph}</a>`;
        });
        return page(
            language,
            words.app,
            `${logo}<h1>${words.app}</h1><p>${words.tagline}</p>
<p><a class="button" href="/app/">${words.download}</a></p>
<h2>${rating ? words.thanks : words.rate}</h2><p>${stars.join(' ')}</p>
${conditionLinks(language)}`,
        );
    });

    const path = /^\/app\/conditions\/(ar|en|fr)(?:\/?|\/(privacy|child-safety)\.html)$/;
    service.get(path, null, (_, { parts: [language, name = 'terms'] }) => {
        const source = readFileSync(
            new URL(`contents/conditions/${language}/${name}.md`, import.meta.url),
            'utf8',
        );
        return page(language, texts[language][name], logo + written(source) + conditionLinks(language));
    });

    // There is no session in the browser here, so the page shows the account named in the address.
    service.get(/^\/mytavu\/?$/, { account: optional(text) }, ({ account: key }, request) => {
        const language = languageOf(request);
        const words = texts[language];
        if (!key) {
            const choices = service.state.accounts.map(
                (account) => `<a class="choice" href="?account=${account.key}">
<img src="/avtr/uploads/avatar_${account.avatar}.png" alt=""><bdi>${escape(account.name)}</bdi></a>`,
            );
            return page(
                language,
                words.account,
                `${logo}<h1>${words.account}</h1>
<p class="soft">${words.chooseAccount}</p>${choices.join('')}`,
            );
        }
        const account = accountNamed(service, key);
        const facts = [
            [words.number, account.id],
            [words.email, account.email],
            [words.registeredName, account.registered?.display_name ?? '—'],
            [words.talked, account.seconds.talk],
        ];
        return page(
            language,
            words.account,
            `${logo}<h1><bdi>${escape(account.name)}</bdi></h1>
${account.isLeaving ? `<p><strong>${words.leaving}</strong></p>` : ''}${table([], facts)}`,
        );
    });

    service.get(/^\/root_panel\/?$/, {}, (_, request) => {
        const language = languageOf(request);
        const words = texts[language];
        const lines = service.state.rooms.map((room) => [
            room.room_number,
            room.room_name + (room.is_locked ? ` (${words.locked})` : ''),
            room.country_code ?? '—',
            `${room.online_count}/${room.max_participants}`,
        ]);
        return page(
            language,
            words.rooms,
            `${logo}<h1>${words.rooms}</h1>${table(['#', words.room, words.country, words.online], lines)}`,
        );
    });
}

function conditionLinks(language) {
    const links = documents.map((name) => {
        const file = name === 'terms' ? '' : `${name}.html`;
        return `<a href="/app/conditions/${language}/${file}">${texts[language][name]}</a>`;
    });
    return `<nav>${links.join('')}</nav>`;
}

function table(heads, lines) {
    const row = (tag, cells) =>
        `<tr>${cells.map((cell) => `<${tag}><bdi>${escape(cell)}</bdi></${tag}>`).join('')}</tr>`;
    const head = heads.length > 0 ? row('th', heads) : '';
    return `<table>${head}${lines.map((line) => row('td', line)).join('')}</table>`;
}

// Headings, lists, paragraphs and **bold**: all that the conditions are written with.
function written(source) {
    const blocks = source
        .trim()
        .split(/\n\s*\n/)
        .map((block) => {
            const inline = (words) => escape(words).replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>');
            const [, marks, heading] = /^(#+) (.*)/.exec(block) ?? [];
            if (marks) return `<h${marks.length}>${inline(heading)}</h${marks.length}>`;
            if (block.startsWith('- '))
                return `<ul>${block
                    .split('\n')
                    .map((line) => `<li>${inline(line.slice(2))}</li>`)
                    .join('')}</ul>`;
            return `<p>${inline(block)}</p>`;
        });
    return blocks.join('\n');
}
