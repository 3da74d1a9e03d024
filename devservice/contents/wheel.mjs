// What the lucky wheel and the talk challenge say of themselves.
export const description = 'أدر العجلة واربح نقاطًا كل يوم';
export const challenge = {
    title: 'تحدي الأسبوع',
    description: 'احكِ لنا في دقيقتين أجمل ذكرى من طفولتك، والفائز يختار موضوع السهرة القادمة.',
};
