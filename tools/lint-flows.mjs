// Finds coroutines that GCC 12 compiles wrongly. One with `co_await` in the condition of an `if` or a loop and without
// any variable of its own ends at once, doing nothing. One with `co_await` within `a ? b : c` or within the braces of an
// initialiser corrupts memory.
//
//     node tools/lint-flows.mjs FOLDERS...
import {readdirSync, readFileSync} from 'node:fs'
import {join} from 'node:path'

const flowStart = /\bTask<[^;{}=]*\)\s*(?:const\s*)?\{|->\s*Task<[^;{}]*>\s*\{/g
const variable = /(?:^|[;{}(])\s*(?:static |const |constexpr )*(?:auto|[A-Za-z_][\w:]*(?:<[^;{}]*>)?)[ &*]+(?:\w+|\[[\w, ]+\])\s*(?:=(?!=)|[;({]|:(?!:))/m
const notATypeName = /\b(?:co_return|co_await|return|else|throw|case|delete|new|Q_EMIT)\b/g

// Returns the text between the bracket at `start` and its partner.
function enclosed(text, start) {
    const [open, close] = text[start] === '(' ? '()' : '{}'
    let depth = 0
    for (let i = start; i < text.length; ++i) {
        if (text[i] === open)
            ++depth
        else if (text[i] === close && --depth === 0)
            return text.slice(start + 1, i)
    }
    return ''
}

// What stands before a brace that opens a block. All others belong to initialisers, in which only lambdas have blocks.
const lambdaStart = /(?:[)\]]|\b(?:mutable|noexcept)|->[\s\w:<>,*&]+)\s*$/
const blockStart = /(?:^|[;{}]|\b(?:else|do|try|const|default:|case [^;{}]*:))\s*$/

function awaitsInInitialiser(body) {
    const isBlock = [true]
    for (const {0: token, index} of body.matchAll(/[{}]|\bco_await\b/g)) {
        const before = body.slice(0, index)
        if (token === '{')
            isBlock.push(lambdaStart.test(before) || (isBlock.at(-1) && blockStart.test(before)))
        else if (token === '}')
            isBlock.pop()
        else if (!isBlock.at(-1))
            return true
    }
    return false
}

function isBroken(body) {
    if (/\?[^;{}]*\bco_await\b/.test(body) || awaitsInInitialiser(body))
        return true
    const conditions = [...body.matchAll(/\b(?:if|while|switch) \(/g)]
    return conditions.some(each => enclosed(body, each.index + each[0].length - 1).includes('co_await'))
        && !variable.test(body.replace(notATypeName, '!'))
}

let broken = 0
for (const folder of process.argv.slice(2)) {
    for (const name of readdirSync(folder, {recursive: true}).filter(each => /\.(cpp|h)$/.test(each))) {
        const text = readFileSync(join(folder, name), 'utf8').replace(/\/\/.*|"(?:\\.|[^"\\\n])*"/g, '""')
        for (const flow of text.matchAll(flowStart)) {
            if (!isBroken(enclosed(text, flow.index + flow[0].length - 1)))
                continue
            const line = text.slice(0, flow.index).split('\n').length
            console.log(`${join(folder, name)}:${line}: this flow breaks; give what it awaits a name`)
            ++broken
        }
    }
}
process.exit(broken ? 1 : 0)
