// Showcases of gifts: which ones everybody was given, who follows and likes him, and how he redeems his earnings. All
// sums are taken from the ledger.
import { accountNamed, ownerOf, signedIn, userIdOf } from './accounts.mjs';
import { pastGifts, pastFollowers } from './contents/showcases.mjs';
import { bool, filled, from, int, is, like, optional } from './contract.mjs';
import { answerTime, described } from './gifts.mjs';
import { Refusal, written } from './replies.mjs';

const day = 24 * 60 * 60_000;
const freezeMs = 7 * day;
const number = like('a number', /^\d+$/);
const options = [
    { type: 'gift', enabled: true, fee_percent: 5, min_net: 5000 },
    { type: 'points', enabled: true, fee_percent: 10, min_net: 10_000, points_per_100_credits: 1 },
];
const usualPrivacy = {
    show_received_wall: true,
    show_sent_wall: false,
    show_top_supporters: true,
    show_values: false,
    show_level: true,
    show_social_names: false,
    show_on_leaderboard: true,
};
const badges = [
    ['bronze', 'برونزي', 'Bronze'],
    ['silver', 'فضي', 'Silver'],
    ['gold', 'ذهبي', 'Gold'],
    ['platinum', 'بلاتيني', 'Platinum'],
    ['diamond', 'ماسي', 'Diamond'],
    ['ruby', 'ياقوتي', 'Ruby'],
    ['emerald', 'زمردي', 'Emerald'],
    ['legend', 'أسطوري', 'Legend'],
];
const levelXp = 3000;
const netOf = (price) => price - Math.floor((price * 30) / 100); // what the receiver earns
const total = (list, value) => list.reduce((sum, each) => sum + value(each), 0);

export function showcases(service) {
    service.keep('showcases', (random) => ({
        earlier: pastGifts(service.state, random), // written like the entries of the ledger
        ties: pastFollowers(service.state), // {kind: 'follow' or 'like', from, to, time}
        privacy: new Map(), // by user id
        redemptions: [], // {id, time, userId, type, amount, fee, net, points}
        freedAt: 0, // earnings from gifts before that time are no longer held back
    }));
    const state = () => service.state.showcases;
    const given = () => [...state().earlier, ...service.state.gifts.ledger];
    const privacyOf = (userId) => state().privacy.get(userId) ?? usualPrivacy;
    const freeFrom = ({ time }) => (time <= state().freedAt ? time : time + freezeMs);
    const isHeld = (gift) => freeFrom(gift) > Date.now();

    const wallet = ({ id, key }) => {
        const received = given().filter(({ receiver }) => receiver.userId === id);
        const redeemed = state().redemptions.filter(({ userId }) => userId === id);
        const earnings_balance = total(received, ({ price }) => netOf(price)) - total(redeemed, ({ amount }) => amount);
        const frozen_earnings = total(received.filter(isHeld), ({ price }) => netOf(price));
        return {
            send_balance: service.state.gifts.balances.get(key) ?? 0,
            earnings_balance,
            frozen_earnings,
            available_earnings: Math.max(0, earnings_balance - frozen_earnings),
            redemption: options,
        };
    };

    // Describes somebody: by his account, else by what the rooms and the earlier gifts tell of him.
    const personOf = (userId, identity) => {
        const account = service.state.accounts.find(({ id }) => id === userId);
        if (account) return { userId, name: account.name, type: account.registered?.RT, avatar: account.avatar };
        const rooms = [...service.state.media.values()];
        const present = rooms.flatMap(({ people }) => [...people.values()]).find((each) => each.identity === identity);
        const seen = given().flatMap(({ sender, receiver }) => [sender, receiver]).find((each) => each.userId === userId);
        const tied = state().ties.find((tie) => tie.from.userId === userId)?.from;
        const { RT, avatar } = present?.member ?? tied ?? {};
        return { userId, name: present?.name ?? tied?.name ?? seen?.name ?? `عضو ${userId}`, type: RT, avatar };
    };
    const user = ({ userId, name, type, avatar }) => ({
        user_id: userId,
        display_name: name,
        ...(type && { registration_type: type, picture_url: `a${avatar}` }),
    });

    const lists = {
        followers: (id) => state().ties.filter(({ kind, to }) => kind === 'follow' && to.userId === id).map((tie) => tie.from),
        likes: (id) => state().ties.filter(({ kind, to }) => kind === 'like' && to.userId === id).map((tie) => tie.from),
        following: (id) => state().ties.filter((tie) => tie.kind === 'follow' && tie.from.userId === id).map(({ to }) => to),
        liked: (id) => state().ties.filter((tie) => tie.kind === 'like' && tie.from.userId === id).map(({ to }) => to),
    };
    const people = (type, id) => lists[type](id).reverse().map(({ userId }) => user(personOf(userId)));
    const social = (id, viewer) => {
        const followers = people('followers', id);
        const likers = people('likes', id);
        const names_visible = viewer?.id === id || privacyOf(id).show_social_names;
        return {
            follower_count: followers.length,
            like_count: likers.length,
            is_following: followers.some(({ user_id }) => user_id === viewer?.id),
            is_liked: likers.some(({ user_id }) => user_id === viewer?.id),
            can_interact: Boolean(viewer) && viewer.provider !== 'guest' && viewer.id !== id,
            names_visible,
            followers: names_visible ? followers.slice(0, 20) : [],
            likers: names_visible ? likers.slice(0, 20) : [],
        };
    };

    const wall = (gifts, showsValues) => {
        const counts = new Map();
        for (const { gift, price } of gifts) {
            const { count, net } = counts.get(gift) ?? { count: 0, net: 0 };
            counts.set(gift, { count: count + 1, net: net + netOf(price) });
        }
        return [...counts].map(([id, { count, net }]) => {
            const gift = described(service, service.state.gifts.catalog.find((each) => each.id === id));
            const { slug, name_ar, name_en, price_credits, thumb_url, animation_size } = gift;
            return { gift_id: id, slug, name_ar, name_en, price_credits, thumb_url, animation_size, count, ...(showsValues && { total_net: net }) };
        });
    };
    const supporters = (gifts, showsValues) => {
        const sums = new Map();
        for (const { sender, price } of gifts) {
            const { count = 0, credits = 0 } = sums.get(sender.userId) ?? {};
            sums.set(sender.userId, { name: sender.name, count: count + 1, credits: credits + price });
        }
        return [...sums.values()]
            .sort((one, other) => other.credits - one.credits)
            .slice(0, 20)
            .map(({ name, count, credits }) => ({ display_name: name, gift_count: count, ...(showsValues && { total_credits: credits }) }));
    };
    const level = (xp) => {
        const reached = Math.floor(xp / levelXp) + 1;
        const [badge, badge_name_ar, badge_name_en] = badges[Math.min(badges.length, reached) - 1];
        return { level: reached, badge, badge_name_ar, badge_name_en, xp, progress: (xp % levelXp) / levelXp };
    };

    const whose = { identity: optional(filled), user_id: optional(number), display_name: optional(filled), session_token: optional(filled) };
    service.get('gifts/showcase', whose, ({ identity, user_id, session_token }) => {
        const userId = Number(user_id ?? userIdOf(identity));
        if (!userId) throw new Refusal('not_found', 'لا يوجد معرض لهذا العضو');
        const viewer = session_token && ownerOf(service, session_token);
        const is_owner = viewer?.id === userId;
        const person = personOf(userId, identity);
        const privacy = privacyOf(userId);
        const shows = (flag) => is_owner || privacy[flag];
        const received = given().filter(({ receiver }) => receiver.userId === userId);
        const sent = given().filter(({ sender }) => sender.userId === userId);
        const showsValues = shows('show_values');
        return {
            success: true,
            enabled: service.state.gifts.enabled,
            is_owner,
            ...user(person),
            ...(shows('show_level') && { level: level(total(received, ({ price }) => price)) }),
            stats: {
                received_count: received.length,
                received_net: showsValues ? total(received, ({ price }) => netOf(price)) : 0,
                unique_senders: new Set(received.map(({ sender }) => sender.userId)).size,
                sent_count: sent.length,
            },
            privacy_applied: is_owner ? Object.fromEntries(Object.keys(privacy).map((flag) => [flag, true])) : privacy,
            ...(is_owner && { privacy_settings: privacy, wallet: wallet(viewer) }),
            received_wall: shows('show_received_wall') ? wall(received, showsValues) : [],
            received_hidden: !shows('show_received_wall'),
            sent_wall: shows('show_sent_wall') ? wall(sent, showsValues) : [],
            top_supporters: shows('show_top_supporters') ? supporters(received, showsValues) : [],
            social: social(userId, viewer),
        };
    });

    // The contract doesn't say whose name the ledger has: the one in the room, or the account's own.
    const nameInLedger = ({ userId, name }) =>
        (service.unkindness && service.state.accounts.find(({ id }) => id === userId)?.name) || name;

    // What somebody gave, received and redeemed, the newest first.
    const movements = (id, category) => {
        const gifts = given()
            .filter(({ sender, receiver }) => sender.userId === id || receiver.userId === id)
            .map((gift) => {
                const isSent = gift.sender.userId === id;
                const { thumb_url, animation_size, name_ar } = described(service, service.state.gifts.catalog.find((each) => each.id === gift.gift));
                return {
                    id: gift.id,
                    time: gift.time,
                    type: isSent ? 'gift_send' : 'gift_receive',
                    amount: isSent ? -gift.price : gift.price,
                    net_amount: isSent ? -gift.price : netOf(gift.price),
                    notes: `${nameInLedger(gift.sender)} → ${nameInLedger(gift.receiver)}`,
                    sender_display_name: nameInLedger(gift.sender),
                    receiver_display_name: nameInLedger(gift.receiver),
                    gift_name_ar: name_ar,
                    thumb_url,
                    animation_size,
                    ...(!isSent && isHeld(gift) && { freeze_until: new Date(freeFrom(gift)).toISOString() }),
                };
            });
        const redeemed = state()
            .redemptions.filter(({ userId }) => userId === id)
            .map(({ id: entry, time, type, amount, fee, net, points }) => ({
                id: entry,
                time,
                type: type === 'gift' ? 'redeem_gift' : 'redeem_app',
                amount: -amount,
                net_amount: net,
                fee,
                credits_converted: amount,
                ...(type === 'gift' ? { credits_received: net } : { points_received: points }),
            }));
        const wanted = {
            gifts: () => gifts,
            gift_send: () => gifts.filter(({ type }) => type === 'gift_send'),
            gift_receive: () => gifts.filter(({ type }) => type === 'gift_receive'),
            redemption: () => redeemed,
            pending_redeem: () => gifts.filter(({ freeze_until }) => freeze_until),
        };
        return (wanted[category]?.() ?? [...gifts, ...redeemed]).sort((one, other) => other.time - one.time);
    };
    const page = (list, number, limit) => ({
        total: list.length,
        page: Number(number),
        limit: Number(limit),
        part: list.slice((number - 1) * limit, number * limit),
    });

    const ledger = {
        session_token: filled,
        page: number,
        limit: number,
        category: optional(is('gifts', 'gift_send', 'gift_receive', 'redemption', 'pending_redeem')),
    };
    service.get('gifts/ledger', ledger, ({ session_token, page: wanted, limit, category }) => {
        const { part, ...place } = page(movements(signedIn(service, session_token).id, category), wanted, limit);
        const entries = part.map(({ time, ...entry }) => ({ ...entry, created_at: written(time) }));
        return { success: true, ...place, entries };
    });

    const list = { session_token: filled, showcase_user_id: number, type: is(...Object.keys(lists)), page: number, limit: number };
    service.get('gifts/showcase/social/list', list, ({ session_token, showcase_user_id, type, page: wanted, limit }) => {
        const viewer = signedIn(service, session_token);
        const id = Number(showcase_user_id);
        if (viewer.id !== id && !privacyOf(id).show_social_names) throw new Refusal('hidden', 'هذه القائمة خاصة');
        const { part, ...place } = page(people(type, id), wanted, limit);
        return { success: true, type, ...place, users: part };
    });

    const action = {
        session_token: filled,
        showcase_user_id: from(1),
        action: is('follow', 'unfollow', 'like', 'unlike', 'remove_follower', 'remove_like'),
        display_name: optional(filled),
        target_user_id: optional(from(1)),
    };
    service.post('gifts/showcase/social', action, ({ session_token, showcase_user_id, action: wanted, target_user_id }) => {
        const viewer = signedIn(service, session_token);
        const isRemoval = wanted.startsWith('remove_');
        if (viewer.provider === 'guest') throw new Refusal('guest_not_allowed', 'سجّل الدخول بحسابك أولاً');
        if ((viewer.id === showcase_user_id) !== isRemoval) throw new Refusal('not_allowed', 'لا يمكن تنفيذ ذلك على هذا المعرض');
        const kind = /follow/.test(wanted) ? 'follow' : 'like';
        const who = isRemoval ? target_user_id : viewer.id;
        state().ties = state().ties.filter((tie) => tie.kind !== kind || tie.from.userId !== who || tie.to.userId !== showcase_user_id);
        if (wanted === kind) state().ties.push({ kind, from: personOf(viewer.id), to: personOf(showcase_user_id), time: Date.now() });
        return { success: true, social: social(showcase_user_id, viewer) };
    });

    const flags = Object.fromEntries(Object.keys(usualPrivacy).map((flag) => [flag, bool]));
    service.post('gifts/showcase/privacy', { session_token: filled, ...flags }, ({ session_token, ...privacy }) => {
        state().privacy.set(signedIn(service, session_token).id, privacy);
        return { success: true };
    });

    // A redemption has no key, so each request is another one.
    const order = { session_token: filled, type: is('gift', 'points'), amount: int };
    service.post('gifts/redeem', order, async ({ session_token, type, amount }) => {
        const account = signedIn(service, session_token);
        const { fee_percent, min_net, points_per_100_credits = 0 } = options.find((option) => option.type === type);
        const fee = Math.floor((amount * fee_percent) / 100);
        const net = amount - fee;
        if (amount < 1 || amount > wallet(account).available_earnings) throw new Refusal('insufficient', 'الأرباح المتاحة لا تكفي');
        if (net < min_net) throw new Refusal('below_min', `الحد الأدنى للصافي هو ${min_net}`);
        const points = Math.floor((net * points_per_100_credits) / 100);
        state().redemptions.push({ id: 70_001 + state().redemptions.length, time: Date.now(), userId: account.id, type, amount, fee, net, points });
        const { balances } = service.state.gifts;
        if (type === 'gift') balances.set(account.key, (balances.get(account.key) ?? 0) + net);
        const answer = { success: true, ...(type === 'gift' ? { net } : { points_added: points }), wallet: wallet(account) };
        await answerTime(service);
        return answer;
    });

    service.get('/_control/showcases', { account: filled }, ({ account }) => {
        const { id, key } = accountNamed(service, account);
        return { wallet: wallet({ id, key }), redemptions: state().redemptions.filter(({ userId }) => userId === id) };
    });
    // Releases all earnings that are still held back.
    service.post('/_control/showcases/free', {}, () => {
        state().freedAt = Date.now();
        return {};
    });
}
