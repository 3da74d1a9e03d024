// What the simulated staff ask, by the room's language.
export const questions = {
    ar: [
        { question: 'ما موضوع سهرتنا الليلة؟', options: ['شعر', 'سفر وذكريات', 'طبخ', 'أسئلة وأجوبة'] },
        { question: 'متى نلتقي غدًا؟', options: ['بعد العصر', 'بعد العشاء'] },
    ],
    fr: [
        { question: 'De quoi parlons-nous ce soir ?', options: ['Cinéma', 'Voyages', 'Cuisine'] },
        { question: 'À quelle heure demain ?', options: ['18 h', '20 h', '22 h'] },
    ],
    en: [
        { question: 'What shall we talk about tonight?', options: ['Films', 'Travelling', 'Food', 'Old stories'] },
        { question: 'Tea or coffee?', options: ['Tea', 'Coffee'] },
    ],
};
