// The frame of every web page: one look, light and dark, right to left for Arabic.
import { html } from './replies.mjs';

const languages = ['ar', 'en', 'fr'];

const style = `
:root { color-scheme: light dark; --back: #f2f7fc; --card: #ffffff; --text: #1f2a37; --soft: #5f6f82;
    --line: #dbe6f1; --accent: #1976d2; --on-accent: #ffffff; }
@media (prefers-color-scheme: dark) {
    :root { --back: #10161c; --card: #1a232d; --text: #e8eef5; --soft: #9fb0c2; --line: #2c3a49;
        --accent: #64b5f6; --on-accent: #0b2036; }
}
* { box-sizing: border-box; }
body { margin: 0; padding: 32px 16px; background: var(--back); color: var(--text);
    font: 17px/1.7 "Tajawal", "Segoe UI", "Noto Sans Arabic", "Noto Kufi Arabic", system-ui, sans-serif; }
main { max-width: 720px; margin: 0 auto; padding: 32px; background: var(--card); border-radius: 20px;
    border: 1px solid var(--line); }
main.narrow { max-width: 460px; }
h1 { margin: 0 0 8px; font-size: 28px; line-height: 1.3; }
h2 { margin: 32px 0 4px; font-size: 19px; }
p, ul { margin: 8px 0; }
ul { padding-inline-start: 22px; }
a { color: var(--accent); }
.soft { color: var(--soft); font-size: 15px; }
.logo { display: block; height: 44px; margin-bottom: 24px; }
nav { display: flex; flex-wrap: wrap; gap: 8px 20px; margin-top: 32px; padding-top: 16px;
    border-top: 1px solid var(--line); font-size: 15px; }
.button { display: inline-block; padding: 10px 24px; border: 0; border-radius: 999px;
    background: var(--accent); color: var(--on-accent); font: inherit; font-weight: 700;
    text-decoration: none; cursor: pointer; }
.star { font-size: 34px; line-height: 1; text-decoration: none; }
.choice { display: flex; align-items: center; gap: 14px; width: 100%; padding: 12px 4px; border: 0;
    border-bottom: 1px solid var(--line); background: none; color: inherit; font: inherit; text-align: start;
    text-decoration: none; cursor: pointer; }
.choice:hover { background: var(--back); }
.choice img { width: 44px; height: 44px; border-radius: 50%; }
.choice span { display: block; line-height: 1.4; }
table { width: 100%; border-collapse: collapse; font-size: 15px; }
th, td { padding: 8px 6px; border-bottom: 1px solid var(--line); text-align: start; }
`;

export const escape = (text) =>
    String(text).replace(/[&<>"']/g, (character) => `&#${character.codePointAt(0)};`);

// The language that the browser asks for: Arabic unless it prefers another of ours.
export function languageOf({ headers }) {
    const wanted = (headers['accept-language'] ?? '')
        .split(',')
        .map((each) => each.trim().slice(0, 2).toLowerCase());
    return wanted.find((each) => languages.includes(each)) ?? 'ar';
}

export function page(language, title, content, { isNarrow = false, status = 200 } = {}) {
    return html(
        `<!doctype html>
<html lang="${language}" dir="${language === 'ar' ? 'rtl' : 'ltr'}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escape(title)}</title>
<style>${style}</style>
</head>
<body>
<main${isNarrow ? ' class="narrow"' : ''}>
${content}
</main>
</body>
</html>
`,
        status,
    );
}
