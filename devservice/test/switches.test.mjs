import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { test } from 'node:test';
import { b64, Client, startClient } from './client.mjs';

test('faults come as ordered, as often as ordered', async (t) => {
    const client = await startClient(t);
    const order = (fault) =>
        client.post('/_control/faults', { endpoint: 'get_rooms_list', times: 1, ...fault });
    const fetchRooms = () => client.fetch('/api/get_rooms_list', { method: 'POST', body: '{}' });

    await order({ error: 'rate_limited' });
    await order({ status: 503, body: 'html' });
    await order({ status: 404, body: 'empty' });
    assert.equal((await client.rooms()).status, 429);
    const down = await fetchRooms();
    assert.deepEqual([down.status, down.headers.get('content-type')], [503, 'text/html']);
    const missing = await fetchRooms();
    assert.deepEqual([missing.status, await missing.text()], [404, '']);

    await order({ body: 'cut' });
    await assert.rejects(client.rooms(), SyntaxError);
    await order({ body: 'wrong_types' });
    assert.equal(typeof (await client.rooms()).page, 'string');
    await order({ merge: { total_online: 7 } });
    assert.equal((await client.rooms()).total_online, 7);
    await order({ swallow: 'drop' });
    await assert.rejects(client.rooms(), TypeError);
    assert.equal((await client.rooms()).success, true);
});

test('the service tells what it was sent and what was wrong, but no secrets', async (t) => {
    const client = await startClient(t);
    const session_token = await client.session('layla');
    const reply = await client.post('update_registered_name_stats', {
        session_token,
        display_name: 'ليلى',
        action: 'talk',
        value: '30',
    });
    assert.deepEqual([reply.status, reply.error], [400, 'bad_request']);

    const {
        requests: [request],
    } = await client.get('/_control/requests?endpoint=update_registered_name_stats');
    assert.equal(request.body.session_token, '(session of layla)');
    assert.equal(request.headers['x-app-key'], '(32 characters)');
    const { problems } = await client.get('/_control/problems');
    assert.equal(problems.length, 2);
    assert.match(problems.join(), /display_name must be .*value must be a whole number/);
});

test('settings, versions and sessions change on order', async (t) => {
    const client = await startClient(t);
    await client.post('/_control/settings', { announcement: 'hello' });
    assert.equal((await client.get('/api/get_app_settings?platform=windows')).announcement, 'hello');

    const check = () => client.post('check_version', { app_version: '1.0.27', platform: 'windows' });
    assert.equal((await check()).update_required, false);
    await client.post('/_control/version', { min_version: '1.0.100' });
    assert.equal((await check()).update_required, true);

    const session_token = await client.session('layla');
    const leave = () => client.post('/kit/delete_account.php', { session_token, app: 'tavu' });
    assert.equal((await leave()).already_pending, false);
    assert.equal((await leave()).already_pending, true);
    await client.fetch('/_control/sessions', { method: 'DELETE' });
    assert.equal((await leave()).error, 'invalid_session');

    const name = await client.post('check_registered_name', { display_name: b64('nour') });
    assert.deepEqual(name.data, { display_name: 'Nour', RT: 'P', MOD: 'Bonsoir à tous', is_valid: true });
});

test('the program says where it listens and ends with its parent', async () => {
    const service = spawn(process.execPath, ['devservice/main.mjs', '--with-parent'], {
        cwd: new URL('../..', import.meta.url),
        stdio: ['pipe', 'pipe', 'inherit'],
    });
    const [line] = await once(service.stdout, 'data');
    assert.ok((await new Client(JSON.parse(line).origin).rooms()).success);
    service.stdin.end();
    assert.deepEqual(await once(service, 'exit'), [0, null]);
});

test('a program stays signed in when the service starts anew, also at another port', async (t) => {
    const first = await startClient(t);
    const session_token = await first.session('layla');
    const second = await startClient(t, { port: Number(new URL(first.origin).port) });
    assert.notEqual(second.origin, first.origin);
    assert.ok((await second.post('/kit/delete_account.php', { session_token, app: 'tavu' })).success);
});
