// Describes what clients must send with a call, field by field. A client that sends something else gets a 400 that
// names the field.

const type = (name, accepts) => ({ name, accepts, required: true });

export const text = type('a text', (value) => typeof value === 'string');
export const filled = type('a text that is not empty', (value) => typeof value === 'string' && value !== '');
export const int = type('a whole number', Number.isSafeInteger);
export const bool = type('true or false', (value) => typeof value === 'boolean');
export const object = type('an object', isObject);
export const file = type('a file', (value) => Buffer.isBuffer(value?.bytes) && value.bytes.length > 0);
export const listOfObjects = type(
    'a list of objects',
    (value) => Array.isArray(value) && value.every(isObject),
);
// How clients send names and free texts (encodeB64Text() in src/base/Json.h)
export const b64 = type('"B64:" and Base64, or empty', (value) => value === '' || isB64(value));

export const is = (...wanted) => type(wanted.join(' or '), (value) => wanted.includes(value));
export const from = (least, most = Infinity) =>
    type(
        `a whole number from ${least}${most === Infinity ? '' : ` to ${most}`}`,
        (value) => Number.isSafeInteger(value) && value >= least && value <= most,
    );
export const upTo = (length) =>
    type(
        `a text of 1 to ${length} characters`,
        (value) => typeof value === 'string' && value.trim() !== '' && [...value].length <= length,
    );
export const like = (name, pattern) =>
    type(name, (value) => typeof value === 'string' && pattern.test(value));
export const optional = (wanted) => ({ ...wanted, required: false });

// The keys that a client adds to a sign-in: all of them, or none when it could not collect them.
export const device = {
    persistent_id: filled,
    app_uuid: filled,
    device_model: text,
    device_brand: text,
    os_version: text,
    platform: is('windows'), // what the program says on Linux, too
    is_rooted: bool,
    is_emulator: bool,
    is_real_device: bool,
    has_google_services: is(false),
};

function isObject(value) {
    return value?.constructor === Object;
}

function isB64(value) {
    if (typeof value !== 'string' || !value.startsWith('B64:')) return false;
    const encoded = value.slice(4);
    return encoded !== '' && Buffer.from(encoded, 'base64').toString('base64') === encoded;
}

export function decodeB64(value) {
    return value.startsWith('B64:') ? Buffer.from(value.slice(4), 'base64').toString('utf8') : value;
}

// Complaints don't contain values, as these may be secrets.
function kindOf(value) {
    if (value === null) return 'null';
    if (value === '') return 'empty';
    return Array.isArray(value)
        ? 'a list'
        : ({ string: 'a text', object: 'an object' }[typeof value] ?? `a ${typeof value}`);
}

export function complaints(sent, fields) {
    const found = [];
    for (const [key, wanted] of Object.entries(fields)) {
        if (!(key in sent)) {
            if (wanted.required) found.push(`${key} is missing`);
        } else if (!wanted.accepts(sent[key])) {
            found.push(`${key} must be ${wanted.name}; it is ${kindOf(sent[key])}`);
        }
    }
    for (const key of Object.keys(sent)) {
        if (!(key in fields)) found.push(`${key} is not a key of this call`);
    }
    return found;
}
