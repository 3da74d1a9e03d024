import assert from 'node:assert/strict';
import { test } from 'node:test';
import { b64, startClient } from './client.mjs';

const redirect_uri = 'http://localhost:8080/';
const state = 'a-state-of-22-characters-or-more';
const device_info = 'Kestrel/windows/10.0.22631';

const googleAddress = (more) =>
    `/o/oauth2/v2/auth?${new URLSearchParams({
        client_id: 'desktop',
        redirect_uri,
        response_type: 'code',
        scope: 'email profile openid',
        access_type: 'offline',
        prompt: 'consent',
        state,
        ...more,
    })}`;

const appleAddress = (client, more) =>
    `/auth/authorize?${new URLSearchParams({
        client_id: 'desktop',
        redirect_uri: `${client.origin}/kit/apple_app_callback.php`,
        response_type: 'code id_token',
        response_mode: 'form_post',
        scope: 'email name',
        state: 'kestrel_desktop',
        nonce: 'n-1',
        ...more,
    })}`;

// Returns the address to which the reply sends the browser, with its query.
async function sentTo(reply) {
    const address = new URL((await reply).headers.get('location'));
    return { to: address.origin, ...Object.fromEntries(address.searchParams) };
}

const claims = (token) => JSON.parse(Buffer.from(token.split('.')[1], 'base64url'));

test('a Google account: page, code, tokens, session', async (t) => {
    const client = await startClient(t);
    const page = await (await client.fetch(googleAddress())).text();
    assert.match(page, /ليلى الحربي/);

    const answer = await sentTo(client.fetch(googleAddress({ account: 'omar' })));
    assert.equal(answer.to, 'http://localhost:8080');
    assert.equal(answer.state, state);

    const tokens = await client.post('desktop_auth', { code: answer.code, redirect_uri });
    assert.equal(tokens.name, 'عمر الشامي');
    assert.equal(
        (await client.post('desktop_auth', { code: answer.code, redirect_uri })).success,
        false,
        'used twice',
    );

    const session = await client.post('login', { google_id_token: tokens.id_token, device_info });
    assert.equal(session.user.email, 'omar.shami@example.com');
    const stats = { display_name: b64('عمر الشامي'), action: 'talk', value: 30 };
    assert.equal(
        (
            await client.post('update_registered_name_stats', {
                session_token: session.session_token,
                ...stats,
            })
        ).success,
        true,
    );
});

test('Google can refuse, confuse and fail', async (t) => {
    const client = await startClient(t);
    const outcome = (name) => sentTo(client.fetch(googleAddress({ outcome: name })));
    assert.equal((await outcome('refuse')).error, 'access_denied');
    assert.notEqual((await outcome('wrong_state')).state, state);
    const { code } = await outcome('bad_code');
    assert.equal((await client.post('desktop_auth', { code, redirect_uri })).success, false);

    await client.post('/_control/sign_in', { account: 'fahad' });
    const suspended = await sentTo(client.fetch(googleAddress()));
    const { id_token } = await client.post('desktop_auth', { code: suspended.code, redirect_uri });
    const refusal = await client.post('login', { google_id_token: id_token, device_info });
    assert.equal(refusal.error, 'account_suspended');
});

test('an Apple account: page, form post, callback, session', async (t) => {
    const client = await startClient(t);
    const page = await (await client.fetch(appleAddress(client))).text();
    const form = page.split('<form').find((each) => each.includes('Camille'));
    const fields = [...form.matchAll(/name="(\w+)" value="([^"]*)"/g)].map(([, name, value]) => [
        name,
        value.replace(/&#(\d+);/g, (_, code) => String.fromCodePoint(code)),
    ]);

    const answer = await sentTo(
        client.fetch('/kit/apple_app_callback.php', { method: 'POST', body: new URLSearchParams(fields) }),
    );
    assert.equal(answer.to, 'http://localhost:8082');
    assert.equal(claims(answer.id_token).nonce, 'n-1');
    const user = JSON.parse(answer.user);
    assert.equal(user.name.firstName, 'Camille');

    const session = await client.post('login', {
        apple_id_token: answer.id_token,
        email: user.email,
        apple_user_id: claims(answer.id_token).sub,
        name: 'Camille Laurent',
        device_info,
    });
    assert.equal(session.user.auth_provider, 'apple');

    const foreign = await sentTo(client.fetch(appleAddress(client, { outcome: 'wrong_nonce' })));
    assert.notEqual(claims(foreign.id_token).nonce, 'n-1');
});
