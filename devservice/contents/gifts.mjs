// What members can give each other. `small` and `large` are the endings of the moving pictures that a gift has, and
// `lottie` tells how those in that format move (drawing/lottie.mjs). Two of them are there to give a client trouble.

export const gifts = [
    { id: 1, slug: 'rose', name_ar: 'وردة', name_en: 'Rose', price: 10, small: 'json', lottie: { seconds: 2 } },
    { id: 2, slug: 'coffee', name_ar: 'قهوة', name_en: 'Coffee', price: 20, small: 'gif' },
    { id: 3, slug: 'heart', name_ar: 'قلب', name_en: 'Heart', price: 30, small: 'json', lottie: { seconds: 1 } },
    { id: 4, slug: 'balloon', name_ar: 'بالون', name_en: 'Balloon', price: 50, small: 'webp' },
    { id: 5, slug: 'star', name_ar: 'نجمة', name_en: 'Star', price: 75, small: 'png' },
    { id: 6, slug: 'cake', name_ar: 'كعكة', name_en: 'Cake', price: 100, small: 'mp4' }, // no client here can play it
    {
        id: 7,
        slug: 'lantern',
        name_ar: 'فانوس رمضان',
        name_en: 'Lantern',
        price: 500,
        small: 'json',
        large: 'json',
        size: 'both',
        lottie: { seconds: 3, sparks: 8 },
    },
    { id: 8, slug: 'crown', name_ar: 'تاج', price: 1000, large: 'json', lottie: { seconds: 4, rounds: 2, sparks: 16 } },
    { id: 9, slug: 'dhow', name_ar: 'سفينة الصحراء والبحر', name_en: 'Dhow', price: 2500, large: 'webp' },
    {
        id: 10,
        slug: 'palace',
        name_ar: 'قصر',
        name_en: 'Palace',
        price: 12000,
        large: 'json',
        lottie: { seconds: 12, rounds: 6, sparks: 30 },
    },
    { id: 11, slug: 'broken', name_ar: 'هدية تالفة', name_en: 'Broken gift', price: 5, large: 'json' },
    { id: 12, slug: 'missing', name_ar: 'هدية مفقودة', name_en: 'Missing gift', price: 15, small: 'json' },
];

// How many coins each account has at the start.
export const balances = { layla: 2500, omar: 50_000, camille: 40, sara: 300, reviewer: 1000, master: 1_000_000 };

// The rooms without gifts: the support room.
export const excludedRooms = [1000];

// The levels of givers, by the coins they have given. Some have a number only.
export const levels = [
    { credits: 0 },
    { credits: 200, ar: 'كريم', en: 'Kind heart' },
    { credits: 1000, ar: 'داعم', en: 'Supporter' },
    { credits: 5000, ar: 'داعم ذهبي', en: 'Golden supporter' },
    { credits: 15_000, ar: 'سخيّ كالمطر', en: 'Generous as the rain' },
];
