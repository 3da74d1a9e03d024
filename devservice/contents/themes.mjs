// The looks that the service offers for a room's chat. Clients have those up to 18 themselves, and are sent the others.

export const lastClientTheme = 18;

export const themes = [
    { id: 1, name: 'كلاسيكي', background_image: 'bgs0.png', primary_color: 'FF1976D2', app_bar_color: 'FF1976D2' },
    { id: 4, name: 'بنفسجي', background_image: 'bgs3.png', primary_color: 'FF7B1FA2', app_bar_color: 'FF7B1FA2' },
    { id: 10, name: 'ذهبي', background_image: 'bgs9.png', primary_color: 'FF946300', app_bar_color: 'FF946300' },
    {
        id: 14,
        name: 'فحمي',
        background_image: 'bgs13.png',
        is_dark: true,
        primary_color: 'FFB0BEC5',
        app_bar_color: 'FF212123',
    },
    {
        id: 19,
        name: 'زيتونة',
        background_image: 'bgs15.png',
        primary_color: '#4D7C0F',
        app_bar_color: '#3F6212',
        participants_bar_color: '#4D7C0F',
        private_chat_bar_color: '#365314',
        private_bubble_color: '#ECFCCB',
        private_bubble_text_color: '#365314',
        my_bubble_color: '#4D7C0F',
        welcome_message_color: '#65A30D',
    },
];
