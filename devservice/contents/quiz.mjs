// Questions for a quiz, each in Arabic, English and French. The first answer is the right one; they are shuffled.
const questions = [
    [
        ['ما أكبر كوكب في المجموعة الشمسية؟', 'المشتري', 'زحل', 'المريخ', 'الأرض'],
        ['Which is the largest planet?', 'Jupiter', 'Saturn', 'Mars', 'The Earth'],
        ['Quelle est la plus grande planète ?', 'Jupiter', 'Saturne', 'Mars', 'La Terre'],
    ],
    [
        ['كم يومًا في السنة الكبيسة؟', '366', '365', '364', '360'],
        ['How many days are there in a leap year?', '366', '365', '364', '360'],
        ['Combien de jours compte une année bissextile ?', '366', '365', '364', '360'],
    ],
    [
        ['ما أطول أنهار أفريقيا؟', 'النيل', 'الكونغو', 'النيجر', 'زمبيزي'],
        ['Which is the longest river in Africa?', 'The Nile', 'The Congo', 'The Niger', 'The Zambezi'],
        ['Quel est le plus long fleuve d’Afrique ?', 'Le Nil', 'Le Congo', 'Le Niger', 'Le Zambèze'],
    ],
    [
        [
            'إذا انتهت مباراة في كرة القدم بالتعادل ولُعب بعدها وقت إضافي كامل بشوطيه، فكم دقيقة يستغرق هذا الوقت الإضافي؟',
            '30 دقيقة',
            '15 دقيقة',
            '20 دقيقة',
            '45 دقيقة، كشوط كامل من المباراة نفسها',
        ],
        [
            'When a football match ends in a draw and both halves of extra time are played, how long does that extra time last altogether?',
            '30 minutes',
            '15 minutes',
            '20 minutes',
            '45 minutes, as long as one half of the match itself',
        ],
        [
            'Quand un match de football se termine par un nul et que les deux périodes de prolongation sont jouées, combien de temps durent-elles ensemble ?',
            '30 minutes',
            '15 minutes',
            '20 minutes',
            '45 minutes, autant qu’une mi-temps du match lui-même',
        ],
    ],
    [
        ['ما عاصمة المغرب؟', 'الرباط', 'الدار البيضاء', 'مراكش', 'فاس'],
        ['What is the capital of Morocco?', 'Rabat', 'Casablanca', 'Marrakesh', 'Fez'],
        ['Quelle est la capitale du Maroc ?', 'Rabat', 'Casablanca', 'Marrakech', 'Fès'],
    ],
    [
        ['ما رمز الذهب في الكيمياء؟', 'Au', 'Ag', 'Fe', 'Cu'],
        ['Which is the chemical symbol of gold?', 'Au', 'Ag', 'Fe', 'Cu'],
        ['Quel est le symbole chimique de l’or ?', 'Au', 'Ag', 'Fe', 'Cu'],
    ],
    [
        ['من مؤلف كتاب «النبي»؟', 'جبران خليل جبران', 'نجيب محفوظ', 'محمود درويش', 'طه حسين'],
        ['Who wrote “The Prophet”?', 'Khalil Gibran', 'Naguib Mahfouz', 'Mahmoud Darwish', 'Taha Hussein'],
        ['Qui a écrit « Le Prophète » ?', 'Khalil Gibran', 'Naguib Mahfouz', 'Mahmoud Darwich', 'Taha Hussein'],
    ],
    [
        ['كم ضلعًا للشكل السداسي؟', '6', '5', '7', '8'],
        ['How many sides has a hexagon?', '6', '5', '7', '8'],
        ['Combien de côtés a un hexagone ?', '6', '5', '7', '8'],
    ],
    [
        ['ما أسرع حيوان على اليابسة؟', 'الفهد', 'الأسد', 'الحصان', 'الغزال'],
        ['Which is the fastest animal on land?', 'The cheetah', 'The lion', 'The horse', 'The gazelle'],
        ['Quel est l’animal terrestre le plus rapide ?', 'Le guépard', 'Le lion', 'Le cheval', 'La gazelle'],
    ],
    [
        ['أي المحيطات أكبر؟', 'الهادئ', 'الأطلسي', 'الهندي', 'المتجمد الشمالي'],
        ['Which ocean is the largest?', 'The Pacific', 'The Atlantic', 'The Indian Ocean', 'The Arctic Ocean'],
        ['Quel océan est le plus grand ?', 'Le Pacifique', 'L’Atlantique', 'L’océan Indien', 'L’océan Arctique'],
    ],
    [
        ['كم وترًا للكمان؟', '4', '3', '5', '6'],
        ['How many strings has a violin?', '4', '3', '5', '6'],
        ['Combien de cordes a un violon ?', '4', '3', '5', '6'],
    ],
    [
        ['ما الغاز الذي تمتصه النباتات في الضوء؟', 'ثاني أكسيد الكربون', 'الأكسجين', 'النيتروجين', 'الهيدروجين'],
        ['Which gas do plants take in by day?', 'Carbon dioxide', 'Oxygen', 'Nitrogen', 'Hydrogen'],
        ['Quel gaz les plantes absorbent-elles le jour ?', 'Le dioxyde de carbone', 'L’oxygène', 'L’azote', 'L’hydrogène'],
    ],
    [
        ['من صاحب الكتاب الذي سُمّي الجبر باسمه؟', 'الخوارزمي', 'ابن سينا', 'ابن بطوطة', 'الفارابي'],
        ['Whose book gave algebra its name?', 'Al-Khwarizmi', 'Ibn Sina', 'Ibn Battuta', 'Al-Farabi'],
        ['Quel savant a écrit le livre qui a donné son nom à l’algèbre ?', 'Al-Khwarizmi', 'Ibn Sina', 'Ibn Battuta', 'Al-Farabi'],
    ],
    [
        ['من أول إنسان مشى على القمر؟', 'نيل أرمسترونغ', 'يوري غاغارين', 'باز ألدرين', 'فالنتينا تيريشكوفا'],
        ['Who was the first to walk on the moon?', 'Neil Armstrong', 'Yuri Gagarin', 'Buzz Aldrin', 'Valentina Tereshkova'],
        ['Qui a marché le premier sur la Lune ?', 'Neil Armstrong', 'Youri Gagarine', 'Buzz Aldrin', 'Valentina Terechkova'],
    ],
    [
        ['أي هذه المدن تقع على الخليج؟', 'الدوحة', 'عمّان', 'دمشق', 'صنعاء'],
        ['Which of these cities lies on the Gulf?', 'Doha', 'Amman', 'Damascus', 'Sanaa'],
        ['Laquelle de ces villes est au bord du Golfe ?', 'Doha', 'Amman', 'Damas', 'Sanaa'],
    ],
];

export const questionsIn = (language) =>
    questions.map((texts) => {
        const [question, right, ...wrong] = texts[Math.max(0, ['ar', 'en', 'fr'].indexOf(language))];
        return { question, right, wrong };
    });
