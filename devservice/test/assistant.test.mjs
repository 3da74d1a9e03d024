import assert from 'node:assert/strict';
import { test } from 'node:test';
import { b64, startClient } from './client.mjs';

test('the assistant answers in the language of the question, piece by piece', async (t) => {
    const client = await startClient(t);
    const session_token = await client.session('layla');
    const ask = async (message, order = {}) => {
        await client.post('/_control/assistant', { ms: 0, times: 1, ...order });
        const body = { session_token, message, room_number: 77, display_name: b64('Layla'), history: [], timezone: 'UTC', utc_offset_minutes: 0 };
        const reply = await client.fetch('/kit/ai_chat.php', { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) });
        return { status: reply.status, text: await reply.text() };
    };
    const said = ({ text }) => [...text.matchAll(/^data: (\{.*)/gm)].map(([, json]) => JSON.parse(json).content).join('');
    assert.match(said(await ask('كيف أصنع القهوة؟')), /^# القهوة/);
    assert.match(said(await ask('Comment vas-tu ?')), /^Avec plaisir/);
    const cut = await ask('Hello!', { way: 'cut' });
    assert.match(said(cut), /^Let me think/);
    assert.match(cut.text, /\r\n\r\ndata: \[DONE\]\r\n/);
    assert.match((await ask('Hi', { way: 'error' })).text, /"error":"[^"]+"\}\n\n$/);
    assert.equal(said(await ask('Hi', { way: 'nothing' })), '');
    assert.equal((await ask('Hi', { way: 'page' })).status, 502);
    await assert.rejects(ask('Hi', { way: 'broken' }));
});

test('a room’s staff set its assistant, whose points run down while it is there', async (t) => {
    const client = await startClient(t);
    const owner = { session_token: await client.session('omar'), room_number: 77 };
    const config = async () => (await client.post('tavu_ai/config', owner)).tavu_ai;
    assert.equal((await config()).active, false);
    await client.post('tavu_ai/update_room', { ...owner, bot_name: 'راوي', voice_id: 'nile', style: 'warm' });
    assert.equal((await client.post('tavu_ai/set_active', { ...owner, active: true })).success, true);
    const { active, bot_name, voice_id } = await config();
    assert.deepEqual({ active, bot_name, voice_id }, { active: true, bot_name: 'راوي', voice_id: 'nile' });
    while ((await config()).points_balance === 12);
    await client.post('/_control/assistant/room', { room_number: 77, points: 0 });
    assert.equal((await config()).active, false);
    assert.equal((await client.post('tavu_ai/set_active', { ...owner, active: true })).success, false);
    const stranger = { ...owner, session_token: await client.session('james') };
    assert.equal((await client.post('tavu_ai/config', stranger)).status, 403);
});
