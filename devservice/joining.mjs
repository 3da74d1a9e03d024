// Entering a room: the token that opens the media server, and what a client asks about itself right after.
import { registeredName, sameName, signedIn } from './accounts.mjs';
import { welcomes } from './contents/company.mjs';
import { roomLanguage } from './contents/rooms.mjs';
import { lastClientTheme, themes } from './contents/themes.mjs';
import { b64, bool, decodeB64, filled, from, int, is, like, optional, text } from './contract.mjs';
import { mutesOf, refuseBanned } from './moderation.mjs';
import { Refusal } from './replies.mjs';
import { rulesOf } from './room-settings.mjs';
import { isStaff, rightsIn, roleIn, roles, rolesByNumber } from './roles.mjs';
import { findRoom, roomNumbered } from './rooms.mjs';
import { needsUpdate } from './settings.mjs';
import { secret, sign } from './tokens.mjs';

// The key that signs room tokens. A media server that runs on its own must be given the same one.
export const mediaKey = process.env.TAVU_MEDIA_KEY ?? 'development';
export const mediaSecret = process.env.TAVU_MEDIA_SECRET ?? secret();
const tokenSeconds = Number(process.env.TAVU_TOKEN_SECONDS ?? 6 * 60 * 60);

// Usually the media server has the service's own address.
export const mediaAddress = ({ origin }) => process.env.TAVU_MEDIA_ADDRESS ?? origin.replace(/^http/, 'ws');

const masterNames = ['master', 'ماستر'];
const reservedNames = ['tavu', 'admin', 'support', 'الإدارة', 'الدعم الفني'];

export function joining(service) {
    service.keep('identities', () => new Map());

    const asked = {
        session_token: text,
        room_number: from(1),
        display_name: b64,
        device_id: filled,
        app_version: filled,
        persistent_id: filled,
        app_uuid: filled,
        platform: is('windows'),
    };
    service.post('generate_token', asked, ({ session_token, room_number, display_name, app_version }) => {
        const account = signedIn(service, session_token);
        if (needsUpdate(service, app_version))
            throw new Refusal('update_required', 'هذه النسخة قديمة', {
                detail: service.state.version.update_message,
            });
        const room = roomNumbered(service, room_number);
        const name = decodeB64(display_name).trim() || account.name;
        const tp = roleIn(room, account);
        refuseRoom(room, tp);
        refuseBanned(service, room, account);
        const registered = refuseName(service, account, name);
        service.state.company.gather(room);
        return admission(service, account, room, name, tp, registered);
    });

    const trace = {
        phase: filled,
        room_number: from(0),
        error_code: text,
        detail: like('a text of at most 1200 characters', /^[^]{0,1200}$/),
        success: bool,
        app_version: filled,
        platform: is('windows'),
        persistent_id: text,
        app_uuid: text,
        device_model: text,
        device_brand: text,
        os_version: text,
        session_token: optional(filled),
    };
    service.post('client/join_trace', trace, () => ({ success: true }));

    const who = { room_number: from(1), google_id: filled, session_token: text };
    const mutesIn = ({ room_number, session_token }) => {
        const { id } = signedIn(service, session_token);
        const room = findRoom(service, room_number);
        return { success: true, ...mutesOf(service, room, id) };
    };
    service.post('check_mute_status', { ...who, persistent_id: text, app_uuid: text }, mutesIn);
    // The older call for the same. Clients ask both, as a server may lack either.
    service.post('/kit/check_mute_status.php', who, mutesIn);

    service.post('get_chat_template', { room_number: int }, ({ room_number }) => {
        const room = findRoom(service, room_number);
        const chat_template = room?.chat_template ?? 1;
        const theme = chat_template > lastClientTheme && themes.find(({ id }) => id === chat_template);
        return { success: true, chat_template, chat_template_data: theme || null };
    });
    service.post('get_chat_templates', {}, () => ({ success: true, templates: themes }));
}

function refuseRoom(room, tp) {
    if (room.refusal) {
        const { code, message, detail, hours } = room.refusal;
        const expires_at = hours && Math.floor(Date.now() / 1000 + hours * 3600);
        throw new Refusal(code, message, { detail, expires_at });
    }
    if (room.is_locked && !isStaff(tp))
        throw new Refusal('room_locked', 'الغرفة مقفلة الآن', { detail: rulesOf(room).lock_message || undefined });
    if (room.online_count >= room.max_participants && !isStaff(tp))
        throw new Refusal('room_full', 'بلغت الغرفة الحد الأقصى');
}

// Refuses a name that the account may not use. Returns the registered name's record if it is the account's own.
function refuseName(service, account, name) {
    const isOneOf = (names) => names.some((each) => sameName(each, name));
    if (isOneOf(masterNames) && !account.isMaster)
        throw new Refusal('reserved_master_name', 'هذا الاسم محجوز للإدارة');
    if (isOneOf(reservedNames) && !account.isMaster) throw new Refusal('reserved_name', 'هذا الاسم محجوز');
    const registered = registeredName(service, name);
    if (!registered || registered === account.registered) return registered;
    if (account.provider === 'guest')
        throw new Refusal('name_requires_signin', 'سجّل الدخول لاستخدام هذا الاسم');
    throw new Refusal('reserved_registered_name', 'هذا الاسم مسجَّل لعضو آخر');
}

// A client that asks again for the same room gets the same identity, so the others see no new member.
function identityOf({ state: { identities } }, account, room) {
    const place = `${account.id} ${room.room_number}`;
    if (!identities.has(place)) identities.set(place, `user_${account.id}_${identities.size + 1}`);
    return identities.get(place);
}

function admission(service, account, room, name, tp, registered) {
    const identity = identityOf(service, account, room);
    const muted = mutesOf(service, room, account.id);
    const rules = rulesOf(room);
    // What the media server tells the others about this member. He can't change it himself.
    const metadata = {
        tp,
        user_id: account.id,
        google_id: account.googleId,
        display_name: name,
        is_guest: account.provider === 'guest',
        is_registered: Boolean(registered),
        ...(registered && { RT: registered.RT, MOD: registered.MOD, name_bg: registered.name_bg }),
        is_reseller: Boolean(account.isReseller),
        ...muted,
    };
    const stamp = service.unkindness?.answer('metadata', metadata) ?? metadata;
    const token = roomToken({ room_number: room.room_number, identity, name, metadata: stamp });
    return {
        success: true,
        token,
        livekit_url: mediaAddress(service),
        identity,
        tp,
        ...rolesByNumber[tp],
        member_permissions: rightsIn(room, account),
        is_master: tp === roles.master,
        welcome_message: rules.welcome_message || welcomes[roomLanguage(room)](room.room_name || room.room_number),
        can_publish_video: true,
        camera_mode: rules.camera_mode,
        private_chat_members_only: rules.private_chat_members_only,
        is_registered: Boolean(registered),
        ...(registered && {
            registration_type: registered.RT,
            registration_message: registered.MOD,
            registration_alk: account.profileKey,
            registration_name_bg: registered.name_bg,
            registration_pic: registered.PIC,
        }),
        is_reseller: Boolean(account.isReseller),
        ...muted,
    };
}

export function roomToken({ room_number, identity, name, metadata = {}, seconds = tokenSeconds }) {
    const now = Math.floor(Date.now() / 1000);
    const claims = {
        iss: mediaKey,
        sub: identity,
        name,
        metadata: JSON.stringify(metadata),
        video: {
            room: String(room_number),
            roomJoin: true,
            canPublish: true,
            canSubscribe: true,
            canPublishData: true,
        },
        nbf: now,
        exp: now + seconds,
        jti: secret(12),
    };
    return sign(claims, mediaSecret);
}
