// The service as its contract lets it be, and no kinder: what a reply may lack is left out now and then, what is empty
// comes as null, and refusals come in each form that the contract knows. A member's new role or mute stands in his
// metadata only when he enters anew. A change's answer and the room's message about it come in either order, up to a
// second apart. The same seed and the same order of calls give the same. Ordered faults come on top of this.
import { Random } from './random.mjs';
import { json } from './replies.mjs';

// Where a key is absent, clients take it for empty. These they take for something else, or can't do without them.
const neverLeftOut = new Set([
    'success',
    'error',
    'message',
    // on unless the service says no
    'enabled',
    'can_publish_video',
    'is_valid',
    'is_active',
    'shared_talk_enabled',
    'room_auto_show_enabled',
    'bgMusicEnabled',
    'show_received_wall',
    'show_top_supporters',
    'show_level',
    'show_on_leaderboard',
    // another key counts in their place
    'stored_tp',
    'available_earnings',
    'points_balance',
    // there is a usual value other than 0
    'max_participants',
    'max_admin',
    'max_member',
    'max_tp4',
    'max_tp5',
    'talk_time_visitor',
    'talk_time_member',
    'talk_time_admin',
    'max_songs',
    'fee_percent',
    'min_net',
    'xp_next',
    'xp_sender_percent',
]);

// What may be absent although there is something to say, by the call
const optional = {
    generate_token: ['identity'],
    get_rooms_list: ['page', 'limit'],
    get_profile_gallery: ['uploaded_at'],
    upload_profile_image: ['filename'],
    'gifts/ledger': ['page', 'limit'],
    'gifts/showcase/social/list': ['page', 'limit'],
    'gifts/redeem': ['wallet', 'net', 'points_added'],
    'competition/submit_answer': ['total_score'],
    get_registered_name: ['id', 'google_id', 'formatted'],
    get_user_songs: ['total_bytes', 'max_bytes'],
    play_user_song: ['duration_seconds'],
    'gifts/send': ['send_balance', 'transaction_id'],
    'gifts/showcase/social': ['social'],
    'tavu_ai/update_room': ['tavu_ai'],
    '/kit/get_user_info.php': ['country', 'connected_since'],
    '/kit/send_warning.php': ['text'],
};

// Clients do something else for each of these, so it always comes with its code.
const toldApart = new Set([
    'reserved_registered_name',
    'reserved_master_name',
    'name_requires_signin',
    'reserved_name',
    'name_in_use',
    'device_banned',
    'hardware_banned',
    'ip_banned',
    'banned',
    'room_locked',
    'room_inactive',
    'room_expired',
    'room_full',
    'no_google_id',
    'device_changed',
    'update_required',
    'limit_reached',
    'forbidden',
    'unauthorized',
    'invalid_text',
    'endpoint_not_found',
    'not_playing',
    'server_error',
    'bad_request',
]);

// Changes of which the room hears, too
const told = /^(floor|gifts\/send|competition\/(create|start_auto|end_question|finish|submit_answer|join|withdraw)|toggle_room_music|update_room_settings|\w+_user_song|\/kit\/(manage_\w+|ban_user)\.php)$/;
export const isToldToRoom = (endpoint, sent) => told.test(endpoint) && sent.action !== 'status';

const isEmpty = (value) =>
    value === '' || value === 0 || value === false || value === null || (Array.isArray(value) && value.length === 0);

export class Unkindness {
    #seed;
    #calls = new Map(); // how often each was answered

    constructor(seed) {
        this.#seed = seed;
    }

    // What this answer to a call is made with
    #chanceFor(endpoint) {
        const count = (this.#calls.get(endpoint) ?? 0) + 1;
        this.#calls.set(endpoint, count);
        return new Random(`${this.#seed} ${endpoint} ${count}`);
    }

    // How long an answer or a message is under way, in milliseconds
    delay(what) {
        const random = this.#chanceFor(`${what} is late`);
        return random.chance(0.1) ? random.whole(0, 1000) : 0;
    }

    answer(endpoint, reply) {
        // Without a success, a spin of the wheel has won nothing. That is no refusal.
        if (reply.success === false && endpoint !== 'lucky_wheel/spin') return this.#refused(endpoint, reply);
        const random = this.#chanceFor(endpoint);
        return thinned(random, reply, optional[endpoint] ?? []);
    }

    // The reason is a code, or a sentence in either of two keys.
    #refused(endpoint, { error, message, ...more }) {
        const isCode = /^[\w.-]+$/.test(error ?? '');
        if (isCode) return this.refusal(endpoint, { code: error, message, more, status: 403 });
        const random = this.#chanceFor(endpoint);
        const reason = message ?? error;
        const form = { ...more, ...(reason && { [random.chance(0.5) ? 'error' : 'message']: reason }) };
        return json(form, random.chance(0.5) ? 403 : 200);
    }

    refusal(endpoint, { code, message, more, status }) {
        const random = this.#chanceFor(endpoint);
        const form = { success: false, error: code, message, ...more };
        if (!toldApart.has(code) && message && random.chance(0.4)) delete form.error;
        const isOwnStatus = status >= 500 || code === 'bad_request' || random.chance(0.5);
        return json(form, isOwnStatus ? status : 200);
    }
}

function thinned(random, value, mayLack) {
    if (Array.isArray(value)) return value.map((each) => thinned(random, each, mayLack));
    if (value?.constructor !== Object) return value;
    const kept = {};
    for (const [key, each] of Object.entries(value)) {
        const isLeftOut = isEmpty(each) ? !neverLeftOut.has(key) && random.chance(0.6) : mayLack.includes(key) && random.chance(0.3);
        if (!isLeftOut) kept[key] = thinned(random, each, mayLack);
        else if (random.chance(0.5)) kept[key] = null;
    }
    return kept;
}
