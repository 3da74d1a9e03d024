// Joins the texts of one language, assets/translations/<locale>/<first part of the key>.json, into the one
// file that the program loads: node join-translations.mjs FOLDER OUT
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';

const [folder, out] = process.argv.slice(2);
const joined = {};
for (const file of readdirSync(folder).filter((name) => name.endsWith('.json')).sort()) {
    const texts = JSON.parse(readFileSync(join(folder, file), 'utf8'));
    for (const [key, text] of Object.entries(texts))
        joined[`${basename(file, '.json')}.${key}`] = text;
}
writeFileSync(out, JSON.stringify(joined, null, 1));
