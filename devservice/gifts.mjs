// Gifts: what can be given, how many coins everybody has, and the ledger of all gifts.
import { accountNamed, signedIn, userIdOf } from './accounts.mjs';
import { balances, excludedRooms, gifts as offered } from './contents/gifts.mjs';
import { bool, filled, from, int, is, like, optional, text } from './contract.mjs';
import { figures, files } from './drawing/gifts.mjs';
import { html, Refusal, Reply } from './replies.mjs';

const uuid = like('a UUID', /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
const listOfRooms = { name: 'a list of room numbers', accepts: (value) => Array.isArray(value) && value.every(Number.isSafeInteger), required: true };
const drawn = new Map(); // path -> file

export function gifts(service) {
    service.keep('gifts', () => ({
        catalog: offered.map((gift) => ({ ...gift })),
        enabled: true,
        excludedRooms: [...excludedRooms],
        balances: new Map(Object.entries(balances)), // by account
        ledger: [], // {id, time, room, gift, price, sender: {userId, identity, name}, receiver: the same}
        answers: new Map(), // answers to gifts, by account and key
        keys: service.unkindness ? 'refused' : 'forgotten', // what a key is good for when a gift is sent once more; see the README
        answerMs: 0, // payments are answered so long after they were made
    }));
    const state = () => service.state.gifts;
    const balanceOf = ({ key }) => state().balances.get(key) ?? 0;
    const giftOf = (id) => state().catalog.find((gift) => gift.id === id);
    const isOnIn = (room) => state().enabled && !state().excludedRooms.includes(room);

    service.get('gifts/catalog', {}, () => ({
        success: true,
        enabled: state().enabled,
        excluded_rooms: state().excludedRooms,
        gifts: state().catalog.map((gift) => described(service, gift)),
    }));

    service.get('gifts/wallet', { session_token: filled }, ({ session_token }) => {
        const account = signedIn(service, session_token);
        return { success: true, enabled: state().enabled, send_balance: balanceOf(account) };
    });

    const enter = (room, gift, sender, receiver) => {
        const id = 90_001 + state().ledger.length;
        state().ledger.push({ id, time: Date.now(), room, gift: gift.id, price: gift.price, sender, receiver });
        return id;
    };

    const order = {
        room_number: from(1),
        gift_id: from(1),
        sender_google_id: filled,
        sender_display_name: text,
        sender_identity: text,
        receiver_identity: filled,
        receiver_display_name: text,
        session_token: filled,
        idempotency_key: uuid,
    };
    service.post('gifts/send', order, async (sent) => {
        const account = signedIn(service, sent.session_token);
        const key = `${account.key} ${sent.idempotency_key}`;
        const before = state().keys === 'forgotten' ? undefined : state().answers.get(key);
        if (before && state().keys === 'refused') return { success: false, error: 'duplicate', message: 'تم استلام هذا الطلب من قبل' };
        if (before) return before;
        const gift = giftOf(sent.gift_id);
        const receiverId = userIdOf(sent.receiver_identity);
        if (account.provider === 'guest') throw new Refusal('guest_not_allowed', 'سجّل الدخول لإرسال الهدايا');
        if (account.googleId !== sent.sender_google_id) throw new Refusal('wrong_account', 'الحساب غير مطابق');
        if (!isOnIn(sent.room_number)) throw new Refusal('gifts_disabled', 'الهدايا متوقفة في هذه الغرفة');
        if (!gift) throw new Refusal('gift_not_found', 'هذه الهدية لم تعد متاحة');
        const isGuest = service.state.accounts.some(({ id, provider }) => id === receiverId && provider === 'guest');
        if (!receiverId || isGuest || receiverId === account.id) throw new Refusal('bad_receiver', 'لا يمكن إرسال هدية إلى هذا العضو');
        if (balanceOf(account) < gift.price) return { success: false, error: 'insufficient_balance', message: 'رصيدك لا يكفي لهذه الهدية' };

        state().balances.set(account.key, balanceOf(account) - gift.price);
        const sender = { userId: account.id, identity: sent.sender_identity, name: sent.sender_display_name };
        const receiver = { userId: receiverId, identity: sent.receiver_identity, name: sent.receiver_display_name };
        const transaction_id = enter(sent.room_number, gift, sender, receiver);
        const answer = { success: true, send_balance: balanceOf(account), transaction_id };
        state().answers.set(key, answer);
        await answerTime(service);
        return answer;
    });

    // Simulated members give gifts, too. Every fourth gift is for a real person.
    const give = (gathering) => {
        const { random, room, number, present } = gathering;
        if (!random.chance(0.006) || !isOnIn(number)) return;
        const members = present.filter(({ member }) => !member.is_guest);
        const real = [...room.people.values()].filter(({ client, metadata }) => client && !metadata.is_guest);
        const [giver, other] = random.shuffled(members);
        const receiver = real.length > 0 && random.chance(0.25) ? random.of(real) : other;
        if (!giver || !receiver) return;
        const most = random.chance(0.2) ? 2500 : 100;
        const gift = random.of(state().catalog.filter(({ price }) => price <= most));
        const party = ({ identity, name }) => ({ userId: userIdOf(identity), identity, name });
        const transaction_id = enter(number, gift, party(giver), party(receiver));
        const message = {
            type: 'gift_sent',
            gift_id: gift.id,
            transaction_id,
            sender_name: giver.name,
            receiver_name: receiver.name,
            sender_identity: giver.identity,
            receiver_identity: receiver.identity,
            amount_credits: gift.price,
            animation_size: sizeOf(gift),
            gift_name: gift.name_ar,
        };
        gathering.send(giver, message, 'gift');
    };
    service.habits.push({ beat: give });

    service.get(/^\/gifts\/(\w+)\.(\w+)$/, null, (_, { endpoint, parts: [slug, ending] }) => {
        if (!drawn.has(endpoint)) drawn.set(endpoint, file(slug, ending));
        const { type, bytes } = drawn.get(endpoint) ?? {};
        return bytes ? new Reply(200, type, bytes, { 'Cache-Control': 'max-age=300' }) : html('No such gift', 404);
    });

    const changes = {
        account: optional(filled),
        balance: optional(from(0)),
        gift_id: optional(int),
        price: optional(from(0)),
        enabled: optional(bool),
        excluded_rooms: { ...listOfRooms, required: false },
        keys: optional(is('known', 'forgotten', 'refused')),
        answer_ms: optional(from(0)),
    };
    service.post('/_control/gifts', changes, ({ account, balance, gift_id, price, enabled, excluded_rooms, keys, answer_ms }) => {
        state().keys = keys ?? state().keys;
        state().answerMs = answer_ms ?? state().answerMs;
        if (gift_id) giftOf(gift_id).price = price;
        state().enabled = enabled ?? state().enabled;
        state().excludedRooms = excluded_rooms ?? state().excludedRooms;
        if (!account) return {};
        const { key, id } = accountNamed(service, account);
        state().balances.set(key, balance);
        for (const room of service.state.media.values())
            room.say({ type: 'gift_balance_updated', user_id: id, send_balance: balance }, { topic: 'gift' });
        return {};
    });
    service.get('/_control/gifts', {}, () => ({ balances: Object.fromEntries(state().balances), ledger: state().ledger }));
}

export const answerTime = ({ state }) => new Promise((resolve) => setTimeout(resolve, state.gifts.answerMs));

const sizeOf = ({ size, large }) => size ?? (large ? 'large' : 'small');

export function described({ origin }, gift) {
    const { id, slug, name_ar, name_en, price, small, large } = gift;
    const address = (ending) => `${origin}/gifts/${slug}.${ending}`;
    // The API has no type for GIF. Our program looks into the file instead.
    const type = { json: 'lottie', gif: 'webp' }[large ?? small] ?? large ?? small;
    return {
        id,
        slug,
        name_ar,
        ...(name_en && { name_en }),
        price_credits: price,
        thumb_url: address('png'),
        ...(small && { anim_small_url: address(small) }),
        ...(large && { anim_large_url: address(large) }),
        animation_type: type,
        animation_size: sizeOf(gift),
        freeze_days: 7,
    };
}

function file(slug, ending) {
    if (slug === 'broken' && ending === 'json') return { type: 'application/json', bytes: Buffer.from('{"v":"5.7.0","layers":[{"ty"') };
    const figure = figures[slug === 'broken' ? 'star' : slug];
    const lottie = offered.find((gift) => gift.slug === slug)?.lottie;
    return figure && files[ending]?.(figure, lottie);
}
