// Checks views with qmllint: lint-views.mjs QMLLINT IMPORT_FOLDERS... -- FILES...
//
// Qt 6.4's qmllint takes every id outside of a delegate for unknown inside it, and knows neither 64-bit numbers, lists
// of objects, our enumerations, Qt.callLater nor StandardKey. It also minds item["name"], which says that the type
// isn't known. Its warnings about these are left out here, so that what remains are mistakes.
import {spawnSync} from 'node:child_process'
import {readFileSync} from 'node:fs'

const [qmllint, ...rest] = process.argv.slice(2)
const imports = rest.slice(0, rest.indexOf('--')).flatMap(folder => ['-I', folder])
const files = rest.slice(rest.indexOf('--') + 1)

const run = spawnSync(qmllint, ['--bare', '--unqualified', 'warning', ...imports, '--json', '-', ...files], {encoding: 'utf8', maxBuffer: 1 << 28})
if (!run.stdout)
    throw new Error(run.stderr || `${qmllint} said nothing`)

let mistakes = 0
for (const {filename, warnings} of JSON.parse(run.stdout).files) {
    const text = readFileSync(filename, 'utf8')
    const lines = text.split('\n')
    const ids = new Set([...text.matchAll(/^\s*id:\s*(\w+)/gm), ...text.matchAll(/[{;]\s*id:\s*(\w+)/g)].map(found => found[1]))
    for (const warning of warnings) {
        const word = lines[warning.line - 1]?.slice(warning.column - 1).match(/^\w+/)?.[0]
        if (warning.message === 'Unqualified access' && (ids.has(word) || word === 'StandardKey') || warning.type !== 'warning')
            continue
        if (/^Type "(qlonglong|QList<.*>|Tavu::\w+)" of property/.test(warning.message))
            continue
        if (warning.message.startsWith('Property "callLater"'))
            continue
        const [, property] = warning.message.match(/^(?:Property|Member) "(\w+)" not found on type/) ?? []
        if (property && lines[warning.line - 1].includes(`["${property}"]`))
            continue
        console.log(`${filename}:${warning.line}:${warning.column}: ${warning.message}${word ? ` (${word})` : ''}`)
        ++mistakes
    }
}
process.exit(mistakes ? 1 : 0)
