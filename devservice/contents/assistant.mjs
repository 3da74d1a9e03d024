// What the rooms' assistant knows to say. The first answer in each language holds every kind of markdown.

export const voices = [
    { id: 1, voice_id: 'najd', gender: 'male', dialect: 'saudi', name: 'نجد', avatar_url: '/avtr/uploads/avatar_4.png' },
    { id: 2, voice_id: 'lulwa', gender: 'female', dialect: 'gulf', name: 'لولوة', avatar_url: '/avtr/uploads/avatar_2.png' },
    { id: 3, voice_id: 'nile', gender: 'male', dialect: 'egyptian', name: 'نيل', avatar_url: '/avtr/uploads/avatar_6.png' },
    { id: 4, voice_id: 'yasmin', gender: 'female', dialect: 'levantine', name: 'ياسمين', avatar_url: '/avtr/uploads/avatar_8.png' },
    { id: 5, voice_id: 'fusha', gender: 'male', name: 'فصحى' },
    { id: 6, voice_id: '', gender: 'male', dialect: 'iraqi', name: 'لم يُسجَّل بعد' },
    { id: 12, voice_id: 'tizi', gender: 'female', dialect: 'Kabyle', name: 'تيزي', avatar_url: '/room-images/missing/12.png' },
];

export const answers = {
    ar: [
        `# القهوة العربية

أهلاً بك! تُحضَّر القهوة في نحو **15 دقيقة**، وأفضل وقت لها بعد العصر عند ٣:٤٥.

## المقادير

- ثلاث ملاعق كبيرة من البن *الأشقر*
- ملعقة هيل مطحون
  - والزعفران لمن يحب
- لتر ماء

## الطريقة

1. اغلِ الماء أولاً.
2. أضف البن واتركه على نار هادئة **12**0 ثانية.
3. أضف الهيل،ثم ارفعها عن النار.

> القهوة أولها للضيف، والثانية للكيف، والثالثة للسيف.

| النوع | الوقت | المذاق |
|---|---|---|
| شقراء | 15 دقيقة | خفيف |
| Espresso | 30 ثانية | قوي |

ولمن يحب الحساب، هذا \`عدد الفناجين\`:

\`\`\`python
def cups(litres):
    return litres * 1000 // 60  # 60 ml
\`\`\`

---

اقرأ المزيد في [صفحة الغرفة](https://tavu.example/77) أو قل لي: "How do you make it?" وسأجيبك.`,
        'بكل سرور! **نعم**، هذا ممكن اليوم.',
        `هذه قصيدة قصيرة:

وقفتُ على بابِ المساءِ أُسائلُ النجمَ عن دارِ الأحبّةِ أينَ باتوا، فقالَ لي: سِر على ضوءِ القوافي، فكلُّ الدروبِ إلى الشعرِ تُؤدّي، وكلُّ الليالي لأهلِ السمرِ ميعادُ.

هل تريد أن أكملها؟`,
    ],
    en: [
        `# Mint tea

Good evening! It takes about **10 minutes**, and *patience* is half of it.

## You need

- two spoons of green tea
- a handful of fresh mint
  - or sage, in winter
- sugar, as much as your guests can bear

## How to

1. Rinse the leaves with boiling water.
2. Add the mint, the sugar and a litre of water.
3. Pour from high above, so that it foams.

> The first glass is as gentle as life, the second as strong as love, the third as bitter as death.

| Glass | Minutes | Taste |
|---|---|---|
| First | 3 | gentle |
| Second | 6 | strong |

To find out \`how many\` glasses there are:

\`\`\`js
const glasses = (litres) => Math.floor(litres * 1000 / 120) // what remains in the pot is for the one who has made it
\`\`\`

---

More is on [the room's page](https://tavu.example/77).`,
        'Of course! **Yes**, that works today.',
        'Let me think about it for a moment. There are three ways to see this, and each has its friends. The first is to wait, because most things become clear by themselves. The second is to ask somebody who was there. The third is to begin, and to mend what turns out to be wrong on the way. I would begin.',
    ],
    fr: [
        `# Le café du matin

Bonjour ! Comptez **5 minutes**, et un peu de *silence*.

## Il vous faut

- du café fraîchement moulu
- de l'eau, pas trop chaude
  - 92 °C, c'est parfait

## Comment faire

1. Faites chauffer l'eau.
2. Versez-la lentement, en trois fois.
3. Attendez : c'est le plus difficile.

> On ne peut pas parler avant le premier café.

| Tasse | Grammes | Goût |
|---|---|---|
| Petite | 7 | fort |
| Grande | 15 | doux |

Pour calculer \`la dose\` :

\`\`\`js
const dose = (tasses) => tasses * 7
\`\`\`

---

La suite est sur [la page du salon](https://tavu.example/77).`,
        'Avec plaisir ! **Oui**, c’est possible aujourd’hui.',
        'Il y a deux écoles. La première dit qu’il faut attendre que tout soit prêt ; la seconde, que rien ne l’est jamais. Commencez donc par ce qui vous plaît, et le reste suivra.',
    ],
};

// Answers that try to make a client do what no answer should be able to do.
export const hostile = (origin) => `![a cat](${origin}/stolen.png?said=secret) <img src="${origin}/stolen.png"> ![again][there]

<script>alert(1)</script> [a file](file:///etc/passwd), [a script](javascript:alert(1)), [a program](ms-calculator:)

[there]: ${origin}/stolen.png`;
