// Compares the texts of the three languages with each other and with the keys that the code uses.
// node check-translations.mjs PROJECT
import {readdirSync, readFileSync} from 'node:fs'
import {basename, join} from 'node:path'

const project = process.argv[2]
// The plural forms that a text must have. Where another one is missing, the program takes "other".
const forms = {ar: ['few', 'other'], en: ['one', 'other'], fr: ['one', 'other']}
const mistakes = []

function filesBelow(folder, endings) {
    return readdirSync(folder, {withFileTypes: true}).flatMap(entry => {
        const path = join(folder, entry.name)
        return entry.isDirectory() ? filesBelow(path, endings) : endings.test(entry.name) ? [path] : []
    })
}

// A text in plural forms counts as one key: {minutes: {one: …, other: …}}.
const texts = {}
for (const locale of Object.keys(forms)) {
    texts[locale] = new Map()
    for (const file of filesBelow(join(project, 'assets/translations', locale), /\.json$/)) {
        for (const [name, text] of Object.entries(JSON.parse(readFileSync(file, 'utf8')))) {
            const [, key, form] = `${basename(file, '.json')}.${name}`.match(/^(.*?)(?:\.(zero|one|two|few|many|other))?$/)
            if (typeof text !== 'string' || !text.trim())
                mistakes.push(`${locale} ${key}: no text`)
            if (locale === 'fr' && / [»?!;:]|« /.test(text))
                mistakes.push(`${locale} ${key}: a line may begin with a sign; its space must be a no-break one`)
            texts[locale].set(key, {...texts[locale].get(key), [form ?? 'only']: String(text)})
        }
    }
}

const valuesOf = text => new Set([...(text ?? '').matchAll(/\{(\w+)\}/g)].map(found => found[1]))
const keys = new Set(Object.values(texts).flatMap(locale => [...locale.keys()]))
for (const key of keys) {
    const all = Object.values(texts).flatMap(locale => Object.values(locale.get(key) ?? {}))
    const values = new Set(all.flatMap(text => [...valuesOf(text)]))
    for (const [locale, wanted] of Object.entries(forms)) {
        const text = texts[locale].get(key)
        if (!text) {
            mistakes.push(`${locale} ${key}: missing`)
            continue
        }
        if (!text.only)
            for (const form of wanted.filter(form => !text[form]))
                mistakes.push(`${locale} ${key}: has no form "${form}"`)
        for (const [form, words] of Object.entries(text))
            for (const value of [...values].filter(value => !valuesOf(words).has(value)))
                if (value !== 'count' || !['zero', 'one', 'two'].includes(form))
                    mistakes.push(`${locale} ${key}: forgets {${value}}`)
    }
}

// Only keys that stand in the code as a whole are checked, also in tables. Those that are put together from parts
// aren't found.
const groups = new Set([...keys].map(key => key.split('.')[0]))
for (const file of filesBelow(join(project, 'src'), /\.(qml|cpp|h)$/)) {
    const code = readFileSync(file, 'utf8').replace(/^\s*(\/\/|#include|import).*$/gm, '')
    for (const [, call, key, next] of code.matchAll(/(\bTr\.t\(|\btext\()?"([a-z]\w*(?:\.\w+)+)"(\s*\+)?/g))
        if (!next && !keys.has(key) && (call || groups.has(key.split('.')[0])) && !/\.(png|svg|json|wav|mp3)$/.test(key))
            mistakes.push(`${file.slice(project.length + 1)}: uses ${key}, which no language has`)
}

for (const mistake of new Set(mistakes))
    console.log(mistake)
process.exit(mistakes.length ? 1 : 0)
