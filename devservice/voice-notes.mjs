// Simulated members hum a voice note now and then. A private one is sent back to its sender, so that he hears himself.
import { humming } from './drawing/humming.mjs';

const pieceLength = 8192;
const pauseMs = 50;

function send(gathering, person, { text, ms }, to) {
    if (person.mutes.has(to ? 'private' : 'chat')) return;
    const msgId = Date.now() * 1000;
    const total = Math.ceil(text.length / pieceLength);
    const first = { dur: ms, priv: Boolean(to), sender: person.name, ts: Date.now(), ...(to && { to }) };
    const say = (message) => gathering.send(person, message, 'chat', to ? [to] : []);
    for (let idx = 0; idx < total; ++idx) {
        const data = text.slice(idx * pieceLength, (idx + 1) * pieceLength);
        const piece = { type: 'voice_chunk', msgId, idx, total, data, ...(idx === 0 && first) };
        gathering.later(person, idx * pauseMs, () => say(piece));
    }
    gathering.later(person, total * pauseMs, () => say({ type: 'voice_complete', msgId, ts: Date.now() }));
}

export function voiceNotes(service) {
    const hum = (gathering) => {
        const { random, present } = gathering;
        const person = random.of(present);
        if (!random.chance(0.004) || !person.member.RT) return;
        const { file, ms } = humming(random);
        send(gathering, person, { text: file.toString('base64'), ms });
    };
    // Each of them remembers the latest note that is being sent to him.
    const hear = (gathering, person, message, from) => {
        if (message.type !== 'voice_chunk') return;
        if (person.note?.id !== message.msgId) person.note = { id: message.msgId, pieces: [] };
        const { pieces } = person.note;
        pieces[message.idx] = message;
        const isWhole = Object.keys(pieces).length === message.total;
        if (!isWhole || !pieces[0].priv) return;
        const note = { text: pieces.map(({ data }) => data).join(''), ms: pieces[0].dur };
        gathering.later(person, 2000, () => send(gathering, person, note, from));
    };
    service.habits.push({ beat: hum, hear });
}
