// The lucky wheel: who may spin, when it appears, and what a spin brings; and the hint of a talk challenge. With
// `--company` both appear by themselves, else only when a test orders them.
import { signedIn } from './accounts.mjs';
import { challenge, description } from './contents/wheel.mjs';
import { bool, filled, from, int, optional } from './contract.mjs';
import { Refusal } from './replies.mjs';

const prizes = [5, 0, 10, 0, 25, 0, 50, 100];
const colors = ['#E53935', '#8E24AA', '#3949AB', '#00897B', '#F4511E', '#6D4C41', '#43A047', '#FB8C00'];
const segments = prizes.map((prize_points, index) => ({ segment_index: index, prize_points, color: colors[index] }));

export function wheel(service) {
    service.keep('wheel', (random) => ({
        random,
        minutes: service.hasCompany ? 1 : 0, // until the wheel appears; 0: never
        challenge: service.hasCompany ? challenge : undefined,
        prize: undefined, // given to the next spins
        spun: new Set(),
    }));
    const state = () => service.state.wheel;
    const isGuest = ({ provider }) => provider === 'guest';
    const canSpin = (account) => !isGuest(account) && !state().spun.has(account.key);

    const asked = { session_token: filled, room_number: optional(from(1)) };
    service.post('lucky_wheel/status', asked, ({ session_token }) => {
        const account = signedIn(service, session_token);
        const { minutes } = state();
        return {
            success: true,
            enabled: minutes > 0,
            is_guest: isGuest(account),
            can_spin: canSpin(account),
            room_auto_show_enabled: true,
            room_auto_show_minutes: minutes,
            campaign: { description, wheel_bg_color: '#E3F2FD', spin_cooldown_hours: 24 },
            segments,
        };
    });

    service.post('lucky_wheel/spin', asked, ({ session_token }) => {
        const account = signedIn(service, session_token);
        if (isGuest(account)) throw new Refusal('guest_not_allowed', 'سجّل الدخول لتدير العجلة');
        if (!canSpin(account)) return { success: false, message: 'عد غدًا', remaining_spins: 0 };
        const { random, prize, spun } = state();
        spun.add(account.key);
        const prize_points = prize ?? random.of(prizes);
        // The pointer stands at the top, where the first segment begins.
        const rotation_degrees = 360 * 6 - (prizes.indexOf(prize_points) + 0.5) * (360 / prizes.length);
        return { success: true, prize_points, rotation_degrees, remaining_spins: 0 };
    });

    service.post('talk_challenge/room_hint', asked, ({ session_token }) => {
        signedIn(service, session_token);
        const present = state().challenge;
        return { success: true, active: Boolean(present), ...(present && { id: 1, ...present }) };
    });

    const prize = { name: 'a prize of the wheel', accepts: (value) => prizes.includes(value), required: false };
    service.post('/_control/wheel', { minutes: optional(int), prize, has_challenge: optional(bool) }, (wanted) => {
        const { has_challenge = Boolean(state().challenge), ...more } = wanted;
        Object.assign(state(), more, { challenge: has_challenge ? challenge : undefined, spun: new Set() });
        return {};
    });

    const win = (gathering) => {
        const { random, present } = gathering;
        if (!random.chance(0.002)) return;
        const person = random.of(present);
        const prizePoints = random.of(prizes.filter((points) => points > 0));
        gathering.send(person, { type: 'lucky_wheel_win', winnerName: person.name, prizePoints, ts: Date.now() }, 'floor_control');
    };
    service.habits.push({ beat: win });
}
