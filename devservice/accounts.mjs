// Accounts, their sessions and the registered names.
//
// The service's own short keys are used everywhere here: `tp` is somebody's role in a room (roles.mjs), `RT` the kind of
// his registered name, R for a plain and P for a premium one, `MOD` the mood that he shows with it, and `PIC` its picture.
import { b64, decodeB64, filled, from, is, optional } from './contract.mjs';
import * as people from './contents/people.mjs';
import { Refusal } from './replies.mjs';
import { secret, sign, verify } from './tokens.mjs';

export function accounts(service) {
    service.keep('accounts', () =>
        people.accounts.map((account) => ({
            ...account,
            // Copied, because the account's owner can change it.
            ...(account.registered && { registered: { ...account.registered } }),
            googleId: `1088${account.id}55137`,
            profileKey: secret(12), // lets its owner change the profile of his registered name
            seconds: { talk: 0, duration: 0 },
        })),
    );
    service.keep('sessions', () => ({ generation: 0 }));

    service.post('check_registered_name', { display_name: b64 }, ({ display_name }) => {
        const registered = registeredName(service, decodeB64(display_name));
        if (!registered) return { success: true, is_registered: false };
        const { RT, MOD, is_valid = true } = registered;
        return {
            success: true,
            is_registered: true,
            data: { display_name: registered.display_name, RT, ...(MOD && { MOD }), is_valid },
        };
    });

    const stats = {
        session_token: filled,
        display_name: b64,
        action: is('duration', 'talk'),
        value: from(1),
    };
    service.post('update_registered_name_stats', stats, ({ session_token, display_name, action, value }) => {
        const account = signedIn(service, session_token);
        if (account.registered?.display_name !== decodeB64(display_name)) return { success: false };
        account.seconds[action] += value;
        return { success: true };
    });

    service.post(
        '/kit/delete_account.php',
        { session_token: filled, app: is('tavu') },
        ({ session_token }) => {
            const account = signedIn(service, session_token);
            const already_pending = account.isLeaving === true;
            account.isLeaving = true;
            return { success: true, already_pending };
        },
    );

    service.get('/_control/accounts', {}, () => ({
        accounts: service.state.accounts.map(({ key, id, name, email, provider, googleId }) => ({
            key,
            id,
            name,
            email,
            provider,
            google_id: googleId,
        })),
    }));
    // Opens a session without a sign-in page.
    service.post(
        '/_control/sessions',
        { account: filled, seconds: optional(from(1)) },
        ({ account, seconds }) => newSession(service, accountNamed(service, account), seconds),
    );
    service.delete('/_control/sessions', {}, () => {
        ++service.state.sessions.generation;
        return {};
    });
}

// Members are called user_<id>_<number> in rooms. Gives the id, or 0 for the service's own participants.
export const userIdOf = (identity) => Number(/^user_(\d+)_/.exec(identity)?.[1] ?? 0);

// Simulated members have no account here, but what is told of them names one of Google's for each.
export const googleIdOf = (userId) => `2099${userId}55137`;

export function accountNamed(service, key) {
    const account = service.state.accounts.find((each) => each.key === key);
    if (!account) throw new Refusal('bad_request', `There is no account ${key}`);
    return account;
}

// The reply to a successful sign-in. The token itself says whose it is, so a client stays signed in when the service is
// started anew.
export function newSession(service, account, seconds = account.sessionSeconds ?? people.usualSessionSeconds) {
    const expires_at = Math.floor(Date.now() / 1000) + seconds;
    const { generation } = service.state.sessions;
    const claims = { account: account.key, generation, exp: expires_at, jti: secret(12) };
    const session_token = sign(claims, service.sessionKey);
    const { id, email, name, provider, googleId } = account;
    return {
        success: true,
        session_token,
        expires_at,
        user: { id, email, name, google_id: googleId, auth_provider: provider },
    };
}

export function ownerOf(service, session_token) {
    const session = verify(session_token, service.sessionKey);
    if (session?.generation !== service.state.sessions.generation) return null;
    return service.state.accounts.find((account) => account.key === session.account);
}

// The account behind a session token, or the refusal that makes the client ask for a new sign-in.
export function signedIn(service, session_token) {
    const account = ownerOf(service, session_token);
    if (!account) throw new Refusal('invalid_session', 'انتهت الجلسة، سجّل الدخول من جديد');
    return account;
}

// Names are compared as people see them: without regard to case and surrounding space.
export const sameName = (one, other) => one.trim().toLowerCase() === other.trim().toLowerCase();

export function registeredName(service, name) {
    const own = service.state.accounts.flatMap(({ registered }) => registered ?? []);
    return [...own, ...people.strangersNames].find(({ display_name }) => sameName(display_name, name));
}
