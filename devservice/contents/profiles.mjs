// What registered people tell of themselves, their photos, and what others write about these. Whoever isn't listed here
// has told nothing.
//
// The service has short keys: GND is the gender, RNM the real name, BDT the birth date, CNT the country, LIV the town,
// RSP the relationship, WRK the work, ABT a text about oneself, MOD the mood, FCB to INST the pages elsewhere, name_bg
// the picture behind the name, PIC the photo, RT the kind of registration (P is premium). In `counts`, VWS are the
// views and BND the bans; DUR and TKT grow with the time in rooms and with talking, each by a measure of the service's own.
const day = 24 * 60 * 60_000;

export const empty = {
    GND: '',
    RNM: '',
    BDT: '',
    CNT: '',
    LIV: '',
    RSP: '',
    WRK: '',
    ABT: '',
    MOD: '',
    FCB: '',
    TWT: '',
    TIKTOK: '',
    INST: '',
    name_bg: '',
    PIC: '',
};

const sea = { picture: 'sea', caption: 'البحر عند الغروب، والناس يعودون إلى بيوتهم' };

export const details = {
    ليلى: {
        told: {
            GND: 'F',
            RNM: 'ليلى بنت سعد الحربي',
            BDT: '1996-04-12',
            CNT: 'السعودية',
            LIV: 'جدة',
            RSP: 'عزباء',
            WRK: 'معلمة لغة عربية',
            ABT: 'أحب القهوة والشعر والصوت الهادئ آخر الليل.\nمن جاء بالكلمة الطيبة فأهلاً به، ومن جاء بغيرها فالباب واسع.',
            INST: 'https://instagram.example/layla',
            TIKTOK: 'https://tiktok.example/@layla',
        },
        counts: { VWS: 1843, DUR: 640, TKT: 2210, BND: 0 },
        photos: [sea, { picture: 'coffee' }, { picture: 'books', caption: 'مكتبتي الصغيرة' }],
        comments: [
            { photo: 0, by: 'نورة', RT: 'R', text: 'ما أجملها! أين هذا المكان؟', age: 2 * day },
            { photo: 0, by: 'قمر', RT: 'P', emoji: '😍', age: 5 * 60 * 60_000 },
            { photo: 2, by: 'عمر الشامي', RT: 'P', text: 'أعيريني الرابع من اليمين', age: 40 * day },
        ],
    },
    'عمر الشامي': {
        told: {
            GND: 'M',
            RNM: 'عمر الشامي',
            BDT: '1988-11-02',
            CNT: 'سوريا',
            LIV: 'دبي',
            RSP: 'متزوج',
            WRK: 'مهندس صوت',
            ABT: 'صاحب غرفة «سهرة الشام». كل خميس نغني معاً.',
            FCB: 'https://facebook.example/omar.shami',
            TWT: 'https://twitter.example/omar',
            TIKTOK: 'https://tiktok.example/@omar',
            INST: 'https://instagram.example/omar',
        },
        counts: { VWS: 12345, DUR: 820, TKT: 6400, BND: 2 },
        photos: Array.from({ length: 14 }, (_, index) => ({ picture: `stage${index + 1}`, ...(index % 4 === 0 && { caption: `سهرة الخميس ${index + 1}` }) })),
        comments: [
            { photo: 0, by: 'ليلى', RT: 'R', text: 'كانت سهرة لا تُنسى 🎉', age: 3 * day },
            { photo: 0, by: 'أبو فيصل', RT: 'P', text: 'الله يديم هذه اللمة', age: 6 * day },
        ],
    },
    // A full one among those who keep company in the rooms
    'أبو فيصل': {
        told: {
            GND: 'ذكر', // some have the word in place of the letter
            RNM: 'عبدالعزيز بن فيصل بن عبدالرحمن آل سعيد الدوسري',
            BDT: '1971-01-30',
            CNT: 'الكويت',
            LIV: 'مدينة الكويت',
            RSP: 'متزوج وأب لخمسة',
            WRK: 'متقاعد، وأكتب الشعر النبطي',
            ABT: 'أهلاً بكم في بيتكم.',
            TWT: 'https://twitter.example/abufaisal',
            FCB: 'javascript:alert(1)', // must not be opened by a client
        },
        counts: { VWS: 9420, DUR: 3100, TKT: 7000, BND: 0 },
        photos: [{ picture: 'desert', caption: 'البر في الربيع' }, { picture: 'falcon' }],
        comments: [{ photo: 0, by: 'نورة', RT: 'R', text: 'ربيعكم جميل يا أبو فيصل', age: day }],
    },
    // Four dots in a mood mark the account: clients show gold in place of the text.
    قمر: { told: { MOD: 'هدوء الليل....', GND: 'F', CNT: 'لبنان' }, counts: { VWS: 4100, DUR: 510, TKT: 90, BND: 4 }, photos: [{ picture: 'night' }] },
    سارة: { hasExpired: true },
    Grace: {
        told: {
            GND: 'F',
            RNM: 'Grace Whitfield',
            BDT: '1984-07-21',
            CNT: 'United Kingdom',
            LIV: 'Leeds',
            WRK: 'Radio host',
            ABT: 'Kettle on, microphone off until nine.',
            INST: 'https://instagram.example/grace',
        },
        counts: { VWS: 2600, DUR: 300, TKT: 1500, BND: 0 },
        photos: [{ picture: 'garden', caption: 'First tulips' }, { picture: 'studio' }],
        comments: [{ photo: 0, by: 'Night Owl', RT: 'P', text: 'Mine are still asleep.', age: 50 * 60_000 }],
    },
    Youssef: {
        told: { GND: 'M', RNM: 'Youssef Benali', BDT: '1990-03-09', CNT: 'Maroc', LIV: 'Lyon', ABT: 'Bienvenue, entrez sans frapper.' },
        counts: { VWS: 780, DUR: 200, TKT: 480, BND: 0 },
        photos: [{ picture: 'lyon', caption: 'La Saône, hier soir' }],
    },
};
