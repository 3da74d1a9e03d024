// The accounts that one can sign in with, and the names that are registered.

const day = 24 * 60 * 60;

export const accounts = [
    {
        key: 'layla',
        id: 1201,
        avatar: 1,
        name: 'ليلى الحربي',
        email: 'layla.alharbi@example.com',
        provider: 'google',
        about: { ar: 'حساب باسم مسجَّل', en: 'Registered name', fr: 'Nom enregistré' },
        registered: { display_name: 'ليلى', RT: 'R', MOD: 'القهوة أولاً ☕', name_bg: '', PIC: '1.png' },
    },
    {
        key: 'omar',
        id: 1202,
        avatar: 9,
        name: 'عمر الشامي',
        email: 'omar.shami@example.com',
        provider: 'google',
        about: { ar: 'حساب مميَّز، يملك غرفاً', en: 'Premium, owns rooms', fr: 'Premium, a des salons' },
        registered: {
            display_name: 'عمر الشامي',
            RT: 'P',
            MOD: 'على الهواء',
            name_bg: 'r12.png',
            PIC: '9.png',
        },
        isReseller: true,
    },
    {
        key: 'camille',
        id: 1203,
        avatar: 19,
        name: 'Camille Laurent',
        email: 'camille.laurent@example.com',
        provider: 'google',
        about: { ar: 'حساب عادي', en: 'Plain account', fr: 'Compte simple' },
    },
    {
        key: 'james',
        id: 1204,
        avatar: 16,
        name: 'James Carter',
        email: 'james.carter@example.com',
        provider: 'google',
        about: { ar: 'حساب عادي', en: 'Plain account', fr: 'Compte simple' },
    },
    {
        key: 'guest',
        id: 1205,
        avatar: 15,
        name: 'زائر 4821',
        email: 'guest.4821@example.com',
        provider: 'guest',
        about: { ar: 'زائر', en: 'Guest', fr: 'Invité' },
    },
    {
        key: 'reviewer',
        id: 1206,
        avatar: 12,
        name: 'Store Review',
        email: 'store.review@example.com',
        provider: 'reviewer',
        about: { ar: 'مراجِع المتجر', en: 'Store reviewer', fr: 'Vérificateur' },
    },
    {
        key: 'sara',
        id: 1207,
        avatar: 5,
        name: 'سارة المنصوري',
        email: 'sara.almansoori@example.com',
        provider: 'google',
        about: {
            ar: 'تنتهي جلستها بعد دقيقتين',
            en: 'Session ends in two minutes',
            fr: 'Session de deux minutes',
        },
        sessionSeconds: 120,
    },
    {
        key: 'fahad',
        id: 1208,
        avatar: 11,
        name: 'فهد العتيبي',
        email: 'fahad.alotaibi@example.com',
        provider: 'google',
        about: {
            ar: 'حساب موقوف: الخدمة ترفضه',
            en: 'Suspended: the service refuses it',
            fr: 'Suspendu : refusé',
        },
        isSuspended: true,
    },
    {
        key: 'master',
        id: 1209,
        avatar: 3,
        name: 'ريم من فريق Tavu',
        email: 'reem@example.com',
        provider: 'google',
        about: {
            ar: 'إدارة الخدمة، في كل الغرف',
            en: 'Service staff, in every room',
            fr: 'Équipe du service, partout',
        },
        isMaster: true,
    },
];

export const usualSessionSeconds = 30 * day;

// Registered names whose owners never sign in here.
export const strangersNames = [
    { display_name: 'نبض الخليج', RT: 'P', MOD: 'أهلاً بالجميع' },
    { display_name: 'أبو يزن', RT: 'R' },
    { display_name: 'Nour', RT: 'P', MOD: 'Bonsoir à tous' },
    { display_name: 'DJ Karim', RT: 'R' },
    { display_name: 'قمر الشام', RT: 'R', is_valid: false }, // its registration has run out
];
