// Who keeps people company in the rooms, and what they say there, by the room's language.
import { roles } from '../roles.mjs';

export const members = {
    ar: [
        { name: 'أبو فيصل', avatar: 3, tp: roles.root, RT: 'P', MOD: 'أهلاً بالجميع في بيتكم' },
        { name: 'نورة', avatar: 2, tp: roles.femaleAdmin, RT: 'R', MOD: 'ابتسم 🌸' },
        { name: 'سلمان القحطاني', avatar: 17, tp: roles.admin, RT: 'R' },
        { name: 'هدى', avatar: 14, tp: roles.blueSupervisor },
        { name: 'قمر', avatar: 8, tp: roles.member, RT: 'P', MOD: 'هدوء الليل', name_bg: 'r12.png' },
        { name: 'عاشق الشعر', avatar: 6, tp: roles.member, status: 'أقرأ قصيدة' },
        { name: 'بدر', avatar: 1 },
        { name: 'ريماس ✨', avatar: 12 },
        { name: 'أبو يزن', avatar: 13, status: 'على الطريق' },
        { name: 'سارة', avatar: 5, is_reseller: true, RT: 'R' },
        { name: 'عبدالرحمن بن محمد بن عبدالله الشمري', avatar: 7 },
        { name: 'زائر 3307', avatar: 22, is_guest: true },
        { name: 'زائر 9154', avatar: 20, is_guest: true },
    ],
    fr: [
        { name: 'Youssef', avatar: 6, tp: roles.root, RT: 'P', MOD: 'Bienvenue à tous' },
        { name: 'Camille', avatar: 16, tp: roles.femaleAdmin, RT: 'R' },
        { name: 'Salma', avatar: 8, tp: roles.member, RT: 'R', MOD: 'Toujours en retard' },
        { name: 'Antoine', avatar: 11, status: 'En cuisine' },
        { name: 'Leïla', avatar: 4 },
        { name: 'Jean-Baptiste de la Villardière', avatar: 15 },
        { name: 'Visiteur 2088', avatar: 21, is_guest: true },
        { name: 'Mehdi', avatar: 10 },
    ],
    en: [
        { name: 'Grace', avatar: 12, tp: roles.root, RT: 'P', MOD: 'Be kind' },
        { name: 'Omar K.', avatar: 3, tp: roles.admin, RT: 'R' },
        { name: 'Night Owl', avatar: 24, tp: roles.member, RT: 'P', MOD: 'Awake since 1994' },
        { name: 'Tom', avatar: 7, status: 'Making tea' },
        { name: 'Aisha', avatar: 2 },
        { name: 'Maximilian Featherstonehaugh', avatar: 15 },
        { name: 'Guest 6120', avatar: 23, is_guest: true },
        { name: 'Priya', avatar: 18 },
    ],
};

// No two of them share an id.
Object.values(members)
    .flat()
    .forEach((member, index) => Object.assign(member, { userId: 5001 + index }));

export const lines = {
    ar: [
        'السلام عليكم ورحمة الله',
        'مساء الخير يا أحباب 🌙',
        'الصوت واضح عندكم؟',
        'نعم واضح، تفضل',
        'من عنده قصيدة الليلة؟',
        'ههههه صدقت والله',
        'أحلى تحية للمتحدث 👏👏',
        'الجو عندنا بارد اليوم، كيف عندكم؟',
        'قهوة عربية وتمر، ماذا نريد أكثر من ذلك؟ ☕',
        'أختلف معك قليلاً، لكن كلامك جميل. المشكلة أن الناس لا تسمع بعضها قبل أن تردّ، ولو سمعت لوجدت أن أكثر الخلاف على الكلمات لا على المعاني.',
        '❤️',
        'كم الساعة عندكم الآن؟',
        'أعيدوا الأغنية السابقة لو سمحتم',
        'تشرفنا بالجدد 🌹',
    ],
    fr: [
        'Bonsoir tout le monde',
        'On vous entend très bien 👍',
        'Qui passe au micro après ?',
        'Haha, excellent',
        'Il pleut chez vous aussi ?',
        'Belle voix, vraiment.',
        '😂😂',
        "Je ne suis pas tout à fait d'accord, mais c'est joliment dit. Il faudrait en reparler un soir où nous aurons plus de temps.",
        'Un café et je reviens',
    ],
    en: [
        'Hi all 👋',
        'Loud and clear here',
        'Who is up next?',
        'That was beautiful',
        'lol',
        'Has anybody seen the match?',
        'I disagree, but politely: people mostly argue about words and not about what they mean, and an evening in here proves it every time.',
        '🎶🎶',
        'Back in five',
    ],
};

// The room's own words to whoever comes in.
export const welcomes = {
    ar: (room) => `أهلاً بك في ${room}`,
    fr: (room) => `Bienvenue dans ${room}`,
    en: (room) => `Welcome to ${room}`,
};

// What they answer, to all or in private. The first one also greets newcomers.
export const answers = {
    ar: ['أهلاً وسهلاً 🌹', 'وصلت رسالتك، أردّ عليك بعد قليل', 'شكراً لك'],
    fr: ['Bonsoir !', 'Bien reçu, je te réponds tout à l’heure', 'Merci 😊'],
    en: ['Hello there!', 'Got it, talk to you in a bit', 'Thanks 😊'],
};

export const reactions = ['👍', '❤️', '😂', '😮', '😢', '🙏'];
