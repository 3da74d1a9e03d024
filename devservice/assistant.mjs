// The rooms' assistant: how their staff set it, and what it answers to members who ask it.
import { signedIn } from './accounts.mjs';
import { answers, hostile, voices } from './contents/assistant.mjs';
import { b64, bool, filled, from, int, is, listOfObjects, optional, text } from './contract.mjs';
import { bits, staffFor } from './moderation.mjs';
import { report } from './records.mjs';
import { html, StreamedReply } from './replies.mjs';
import { roomNumbered } from './rooms.mjs';

const pointsPerMinute = 0.055;
const ways = ['whole', 'cut', 'error', 'page', 'nothing', 'silence', 'broken', 'hostile', 'endless'];
const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms));

export function assistant(service) {
    service.keep('assistant', () => ({ rooms: new Map(), questions: 0, order: {} }));

    // Settings

    const inRoom = { session_token: filled, room_number: from(1) };
    const settingsFor = (sent) => {
        const { account, room } = staffFor(service, sent, bits.assistant | bits.settings);
        return { account, own: assistantOf(service, room) };
    };
    service.post('tavu_ai/config', inRoom, (sent) => ({ success: true, tavu_ai: told(settingsFor(sent).own) }));
    service.post('tavu_ai/voices', inRoom, (sent) => {
        settingsFor(sent);
        const address = (path) => path && service.origin + path;
        return { success: true, voices: voices.map((voice) => ({ ...voice, avatar_url: address(voice.avatar_url) })) };
    });
    const changes = { ...inRoom, bot_name: filled, voice_id: text, style: is('natural', 'funny', 'smart', 'warm', 'poetic') };
    service.post('tavu_ai/update_room', changes, ({ bot_name, voice_id, style, ...sent }) => {
        const { own } = settingsFor(sent);
        if (own.enabled) Object.assign(own, { bot_name, voice_id, style });
        return { success: own.enabled, tavu_ai: told(own) };
    });
    service.post('tavu_ai/set_active', { ...inRoom, active: bool }, ({ active, ...sent }) => {
        const { account, own } = settingsFor(sent);
        if (!own.enabled || (active && pointsOf(own) <= 0)) return { success: false };
        Object.assign(own, { points: pointsOf(own), since: active ? Date.now() : 0 });
        report(service, sent.room_number, account, { action: active ? 'tavu_ai_start' : 'tavu_ai_stop' });
        return { success: true };
    });

    // Questions

    const question = {
        session_token: filled,
        message: filled,
        room_number: from(0),
        display_name: b64,
        history: { ...listOfObjects, accepts: (value) => listOfObjects.accepts(value) && value.length <= 10 },
        timezone: filled,
        utc_offset_minutes: int,
    };
    service.post('/kit/ai_chat.php', question, ({ session_token, message }) => {
        signedIn(service, session_token);
        const { state } = service;
        const { way = 'whole', ms = 30, times = Infinity } = state.assistant.order;
        state.assistant.order.times = times - 1;
        if (times <= 1) state.assistant.order = {};
        if (way === 'page') return html('<h1>502 Bad Gateway</h1>', 502);
        const known = answers[languageOf(message)];
        const answer = way === 'hostile' ? hostile(service.origin) : known[state.assistant.questions++ % known.length];
        return new StreamedReply('text/event-stream; charset=utf-8', tell(answer, way, ms));
    });

    service.post('/_control/assistant', { way: optional(is(...ways)), ms: optional(from(0)), times: optional(from(1)) }, (order) => {
        service.state.assistant.order = order;
        return {};
    });
    service.post('/_control/assistant/room', { room_number: from(1), enabled: optional(bool), points: optional(from(0)), style: optional(text), voice_id: optional(text) }, ({ room_number, ...changed }) => {
        Object.assign(assistantOf(service, roomNumbered(service, room_number)), changed);
        return {};
    });
}

// Sends an answer in small pieces. With 'cut' they end before the last byte of a text, which can be within a letter.
async function* tell(answer, way, ms) {
    const lineEnd = way === 'cut' ? '\r\n' : '\n';
    const line = (payload) => `data: ${payload}${lineEnd}${lineEnd}`;
    const words = way === 'nothing' ? [] : answer.match(/[\s\S]{1,6}/gu);
    yield Buffer.from(`: thinking${lineEnd}`);
    await pause(15 * ms);
    while (way === 'endless') {
        yield Buffer.from(line(JSON.stringify({ content: '- and so on\n'.repeat(50) })));
        await pause(ms);
    }
    for (const [index, content] of words.entries()) {
        const bytes = Buffer.from(line(JSON.stringify({ content })));
        const afterText = `"}${lineEnd}${lineEnd}`.length;
        const cut = way === 'cut' ? bytes.length - afterText - 1 : bytes.length;
        yield bytes.subarray(0, cut);
        await pause(ms);
        yield bytes.subarray(cut);
        if (index < words.length / 2) continue;
        if (way === 'error') return yield Buffer.from(line('{"error":"انتهى رصيد اليوم"}'));
        if (way === 'silence') await new Promise(() => {});
        if (way === 'broken') throw new Error('on order');
    }
    yield Buffer.from(line('[DONE]'));
}

function languageOf(question) {
    if (/[\u0600-\u06ff]/.test(question)) return 'ar';
    return /[àâçèéêëîïôùû]|\b(bonjour|salut|merci|est|les?|la|une?|des|comment|quoi|oui)\b/i.test(question) ? 'fr' : 'en';
}

function assistantOf({ state }, room) {
    const { rooms } = state.assistant;
    if (!rooms.has(room.room_number))
        rooms.set(room.room_number, { enabled: room.is_premium === 1, bot_name: 'Tavu AI', voice_id: 'lulwa', style: 'natural', points: 12, since: 0 });
    return rooms.get(room.room_number);
}

// The assistant uses up its points while it is in the room.
const pointsOf = ({ points, since }) => Math.max(0, points - (since ? (Date.now() - since) / 60_000 : 0) * pointsPerMinute);

const told = (own) => ({
    enabled: own.enabled,
    active: own.since > 0 && pointsOf(own) > 0,
    bot_name: own.bot_name,
    points_balance: pointsOf(own),
    bot_identity: 'tavu_ai',
    voice_id: own.voice_id,
    style: own.style,
});
