// Signing in. The service plays the identity providers' pages, exchanges their codes and opens the session.
import { accountNamed, newSession } from './accounts.mjs';
import { device, filled, from, is, like, optional, text } from './contract.mjs';
import { escape, languageOf, page } from './page-frame.mjs';
import { redirect, Refusal } from './replies.mjs';
import { secret, sign, verify } from './tokens.mjs';

const tokenKey = secret(); // signs the ID tokens of this run
const applePort = 8082; // where the program waits for Apple's answer

// The ways in which a sign-in can end. A person clicks an account or the refusal. A test adds account=KEY and
// outcome=NAME to the address, or orders them before with /_control/sign_in.
const googleFaults = ['wrong_state', 'no_code', 'bad_code'];
const appleFaults = ['wrong_nonce', 'no_token', 'bad_token'];
const decision = {
    account: optional(filled),
    outcome: optional(is('accept', 'refuse', 'fail', ...googleFaults, ...appleFaults)),
};

export function signIn(service) {
    service.keep('orderedSignIns', () => []);
    service.post(
        '/_control/sign_in',
        { ...decision, times: optional(from(1)) },
        ({ times = 1, ...order }) => {
            service.state.orderedSignIns.push(...Array(times).fill(order));
            return {};
        },
    );

    google(service);
    apple(service);

    const login = (body) => ({
        ...('apple_id_token' in body
            ? { apple_id_token: filled, apple_user_id: text, email: text, name: text }
            : { google_id_token: filled }),
        // Kestrel is the service's name for the program.
        device_info: like('"Kestrel/windows/" and the system version', /^Kestrel\/windows\/./),
        ...('persistent_id' in body && device),
    });
    service.post('login', login, ({ google_id_token, apple_id_token, apple_user_id }) => {
        const claims = verify(apple_id_token ?? google_id_token, tokenKey);
        if (!claims || (apple_user_id && apple_user_id !== claims.sub))
            throw new Refusal('invalid_token', 'تعذّر التحقق من حسابك، حاول مرة أخرى');
        const account = accountNamed(service, claims.account);
        if (account.isSuspended) throw new Refusal('account_suspended', 'هذا الحساب موقوف، تواصل مع الدعم');
        const session = newSession(service, account);
        if (apple_id_token) {
            service.state.knownToApple.add(account);
            session.user.auth_provider = account.provider === 'google' ? 'apple' : account.provider;
        }
        return session;
    });
}

function google(service) {
    service.keep('codes', () => new Map()); // authorization code -> { account, redirect_uri }

    const redirectUri = like('http://localhost:PORT/', /^http:\/\/localhost:\d+\/$/);
    const asked = {
        client_id: filled,
        redirect_uri: redirectUri,
        response_type: is('code'),
        scope: is('email profile openid'),
        access_type: is('offline'),
        prompt: is('consent'),
        state: like('at least 128 random bits in URL-safe text', /^[\w-]{22,}$/),
        ...decision,
    };
    service.get('/o/oauth2/v2/auth', asked, (query, request) => {
        const { account, outcome } = decided(service, query);
        if (!outcome) {
            return accountPage(service, request, (choice) => ({
                method: 'get',
                action: request.endpoint,
                fields: { ...query, ...choice },
            }));
        }
        const answer = { state: outcome === 'wrong_state' ? secret(16) : query.state };
        if (outcome === 'refuse' || outcome === 'fail') {
            answer.error = outcome === 'refuse' ? 'access_denied' : 'server_error';
        } else if (outcome !== 'no_code') {
            answer.code = secret();
            if (outcome !== 'bad_code')
                service.state.codes.set(answer.code, { account, redirect_uri: query.redirect_uri });
        }
        return redirect(`${query.redirect_uri}?${new URLSearchParams(answer)}`);
    });

    service.post('desktop_auth', { code: filled, redirect_uri: redirectUri }, ({ code, redirect_uri }) => {
        const grant = service.state.codes.get(code);
        service.state.codes.delete(code);
        if (grant?.redirect_uri !== redirect_uri)
            return { success: false, error: 'رمز التفويض غير صالح أو سبق استخدامه' };
        const { email, name, googleId } = grant.account;
        const id_token = idToken(grant.account, { sub: googleId });
        return { success: true, id_token, access_token: secret(), email, name, google_id: googleId };
    });
}

function apple(service) {
    // Accounts whose name and mail address were told before: Apple tells them only once.
    service.keep('knownToApple', () => new Set());

    const callback = '/kit/apple_app_callback.php';
    const asked = {
        client_id: filled,
        redirect_uri: like(
            `the service's ${callback}`,
            new RegExp(`^http://(127\\.0\\.0\\.1|localhost):\\d+${callback}$`),
        ),
        response_type: is('code id_token'),
        response_mode: is('form_post'),
        scope: is('email name'),
        state: is('kestrel_desktop'),
        nonce: filled,
        ...decision,
    };
    service.get('/auth/authorize', asked, (query, request) => {
        const answer = ({ account, outcome }) => {
            if (outcome === 'refuse' || outcome === 'fail')
                return { error: outcome === 'refuse' ? 'user_cancelled_authorize' : 'server_error' };
            const person = accountNamed(service, account);
            const nonce = outcome === 'wrong_nonce' ? secret(16) : query.nonce;
            const id_token =
                outcome === 'bad_token' ? 'a.b.c' : idToken(person, { sub: `000${person.id}.tavu`, nonce });
            const [firstName, ...others] = person.name.split(' ');
            const user = { email: person.email, name: { firstName, lastName: others.join(' ') } };
            return {
                code: secret(),
                ...(outcome !== 'no_token' && { id_token }),
                ...(!service.state.knownToApple.has(person) && { user: JSON.stringify(user) }),
            };
        };
        const { account, outcome } = decided(service, query);
        if (outcome) return toProgram(answer({ account: account.key, outcome }));
        return accountPage(service, request, (choice) => ({
            method: 'post',
            action: query.redirect_uri,
            fields: { state: query.state, ...answer(choice) },
        }));
    });

    // What the provider posts here is sent on to the client, which listens on this machine.
    const posted = ['id_token', 'code', 'user', 'state', 'error'].map((name) => [name, optional(text)]);
    service.form(callback, Object.fromEntries(posted), ({ state, ...answer }) => toProgram(answer));

    function toProgram(answer) {
        return redirect(`http://localhost:${applePort}/?${new URLSearchParams(answer)}`);
    }
}

function idToken(account, claims) {
    const now = Math.floor(Date.now() / 1000);
    return sign(
        {
            ...claims,
            account: account.key,
            email: account.email,
            name: account.name,
            iat: now,
            exp: now + 3600,
        },
        tokenKey,
    );
}

// Returns the choice that the address or a test has made, or nothing when a person has to choose on the page.
function decided(service, query) {
    const wish = query.account || query.outcome ? query : service.state.orderedSignIns.shift();
    if (!wish) return {};
    return { account: accountNamed(service, wish.account ?? 'layla'), outcome: wish.outcome ?? 'accept' };
}

const texts = {
    ar: { title: 'اختر حساباً', hint: 'للمتابعة إلى Tavu. هذه حسابات للتجربة.', refuse: 'إلغاء' },
    en: {
        title: 'Choose an account',
        hint: 'to continue to Tavu. These accounts are for trying it out.',
        refuse: 'Cancel',
    },
    fr: {
        title: 'Choisissez un compte',
        hint: 'pour continuer vers Tavu. Ces comptes servent aux essais.',
        refuse: 'Annuler',
    },
};

// `formFor` returns the form that sends a choice: its method, action and fields.
function accountPage(service, request, formFor) {
    const language = languageOf(request);
    const { title, hint, refuse } = texts[language];
    const form = (choice, button) => {
        const { method, action, fields } = formFor(choice);
        const inputs = Object.entries(fields).map(
            ([name, value]) => `<input type="hidden" name="${name}" value="${escape(value)}">`,
        );
        return `<form method="${method}" action="${escape(action)}">${inputs.join('')}${button}</form>`;
    };
    const choices = service.state.accounts.map((account) =>
        form(
            { account: account.key },
            `
<button class="choice"><img src="/avtr/uploads/avatar_${account.avatar}.png" alt="">
<span><bdi>${escape(account.name)}</bdi>
<span class="soft">${escape(account.about[language])}</span></span></button>`,
        ),
    );
    return page(
        language,
        title,
        `<h1>${title}</h1><p class="soft">${hint}</p>${choices.join('')}
<p>${form({ outcome: 'refuse' }, `<button class="button">${refuse}</button>`)}</p>`,
        { isNarrow: true },
    );
}
