// Who gives most: lists made from the ledger, and the givers whose coming and going is shown in every room.
import { ownerOf } from './accounts.mjs';
import { members } from './contents/company.mjs';
import { levels } from './contents/gifts.mjs';
import { filled, from, is, like, optional } from './contract.mjs';
import { Refusal } from './replies.mjs';

const day = 24 * 60 * 60_000;
const days = { all: Infinity, month: 30, week: 7 };
const visitMs = 60_000;
const number = like('a number', /^\d+$/);

export function supporters(service) {
    // With company there are earlier gifts, as the lists would be empty without any.
    service.keep('supporters', (random) => {
        if (service.hasCompany) service.state.gifts.ledger.push(...pastGifts(service, random));
        return { visits: new WeakMap() }; // when a supporter last came or left, by gathering
    });

    // Everybody who gave something in this period, with the most generous one first.
    const standing = (period) => {
        const sums = new Map();
        for (const { time, price, sender } of service.state.gifts.ledger) {
            if (Date.now() - time > days[period] * day) continue;
            const { credits = 0, count = 0 } = sums.get(sender.userId) ?? {};
            sums.set(sender.userId, { ...sender, credits: credits + price, count: count + 1 });
        }
        const sorted = [...sums.values()].sort((one, other) => other.credits - one.credits || one.userId - other.userId);
        return sorted.map((giver, index) => ({ ...giver, rank: index + 1 }));
    };

    const board = { period: is('all', 'week', 'month'), limit: number, session_token: optional(filled) };
    service.get('gifts/leaderboard', board, ({ period, limit, session_token }) => {
        const givers = standing(period);
        const viewer = session_token && ownerOf(service, session_token);
        return {
            success: true,
            enabled: service.state.gifts.enabled,
            period,
            entries: givers.slice(0, Number(limit)).map((giver) => entry(service, giver)),
            ...(viewer && { viewer: place(viewer, givers, Number(limit)) }),
        };
    });

    const honoured = () => {
        const best = (period, most) => standing(period).slice(0, most).map((giver) => ({ ...giver, period }));
        return [...best('week', 3), ...best('month', 3), ...best('all', 10)];
    };
    service.get('gifts/presence-vip', { limit: number, session_token: optional(filled) }, ({ limit }) => ({
        success: true,
        enabled: service.state.gifts.enabled,
        // Of somebody who is on several lists, clients keep the last entry. So a limit leaves out the first ones.
        entries: honoured()
            .slice(-Number(limit))
            .map(({ userId, name, rank, period }) => ({ user_id: userId, display_name: name, rank, period, tier: Math.min(rank, 4) })),
    }));

    // Every minute one of the top supporters enters or leaves.
    const visit = (gathering) => {
        const known = new Set(honoured().map(({ userId }) => userId));
        service.state.supporters.visits.set(gathering, Date.now());
        return gathering.comeOrGo(({ userId }) => known.has(userId));
    };
    service.habits.push({
        beat: (gathering) => {
            const { visits } = service.state.supporters;
            if (!visits.has(gathering)) visits.set(gathering, Date.now());
            if (Date.now() - visits.get(gathering) > visitMs) visit(gathering);
        },
    });
    service.post('/_control/supporters/visit', { room_number: from(1) }, ({ room_number }) => {
        const gathering = service.state.company.gathering(room_number);
        if (!gathering) throw new Refusal('bad_request', `Nobody is in room ${room_number}`);
        return visit(gathering);
    });
}

function pastGifts({ state }, random) {
    const people = [
        ...Object.values(members).flat().filter(({ is_guest }) => !is_guest),
        ...state.accounts.filter(({ key }) => key === 'layla' || key === 'omar').map(({ id, name }) => ({ userId: id, name })),
    ];
    const party = ({ userId, name }) => ({ userId, identity: `user_${userId}_77`, name });
    const gifts = [];
    people.forEach((giver, index) => {
        const affordable = state.gifts.catalog.filter(({ price }) => price <= (index % 3 === 0 ? 2500 : 500));
        for (let left = random.whole(2, 24); left > 0; --left) {
            const { id: gift, price } = random.of(affordable);
            const receiver = random.of(people.filter((other) => other !== giver));
            const time = Date.now() - Math.round(random.between(0, 90) * day);
            gifts.push({ time, room: 77, gift, price, sender: party(giver), receiver: party(receiver) });
        }
    });
    return gifts.sort((one, other) => one.time - other.time).map((gift, index) => ({ id: 80_001 + index, ...gift }));
}

function entry(service, { userId, name, credits, count, rank }) {
    const member = Object.values(members).flat().find((each) => each.userId === userId);
    const account = service.state.accounts.find(({ id }) => id === userId);
    const { RT, avatar } = { RT: account?.registered?.RT, ...account, ...member };
    const level = levels.findLastIndex(({ credits: least }) => credits >= least);
    const { ar, en } = levels[level];
    return {
        rank,
        user_id: userId,
        display_name: name,
        total_credits: credits,
        gift_count: count,
        gift_level: level + 1,
        ...(ar && { level_name_ar: ar, level_name_en: en }),
        has_profile: Boolean(RT),
        ...(RT && { registration_type: RT, avatar_key: `${service.origin}/avtr/uploads/avatar_${avatar}.png` }),
    };
}

function place({ id }, givers, limit) {
    const rank = givers.find(({ userId }) => userId === id)?.rank ?? 0;
    return {
        user_id: id,
        rank,
        is_ranked: rank > 0,
        in_top_list: rank > 0 && rank <= limit,
        in_top_ten: rank > 0 && rank <= 10,
        ...(rank > 1 && { previous_rank: rank - 1 }),
    };
}
