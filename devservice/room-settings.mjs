// The settings that a room's staff can change, and its picture. Lock, look and welcome apply to those who come next,
// and talk times apply at once.
import { bool, file, filled, from, like, optional, text } from './contract.mjs';
import { stageRulesOf } from './floor.mjs';
import { membersOf } from './members.mjs';
import { bits, staffFor } from './moderation.mjs';
import { report } from './records.mjs';
import { html, Refusal, Reply } from './replies.mjs';
import { roles } from './roles.mjs';
import { pictureOf } from './rooms.mjs';

const days = 24 * 60 * 60_000;
const date = (ms) => new Date(ms).toISOString().slice(0, 10);
const talkTimes = { talk_time_visitor: 'talkTimeVisitor', talk_time_member: 'talkTimeMember', talk_time_admin: 'talkTimeAdmin' };

// The settings of a new room. `room.rules` holds what was changed.
const usual = {
    shared_talk_enabled: true,
    voice_message_mode: 0,
    camera_mode: 0,
    lock_message: '',
    private_chat_members_only: false,
    welcome_message: '',
    switch_login_enabled: true,
};
export const rulesOf = (room) => ({ ...usual, ...room.rules });

export function roomSettings(service) {
    service.keep('roomPictures', () => []);

    const inRoom = { session_token: filled, room_number: from(1) };
    service.post('get_room_settings', inRoom, (sent) => {
        const { room } = staffFor(service, sent, bits.settings);
        return { success: true, settings: settingsOf(service, room) };
    });

    const changes = {
        ...inRoom,
        shared_talk_enabled: bool,
        camera_mode: from(0),
        voice_message_mode: from(0),
        room_locked: bool,
        lock_message: text,
        private_chat_members_only: bool,
        welcome_message: text,
        talk_time_visitor: from(10, 600),
        talk_time_member: from(10, 600),
        talk_time_admin: from(10, 600),
        chat_template: from(1),
        description: optional(text),
        switch_login_enabled: optional(bool),
    };
    service.post('update_room_settings', changes, (sent) => {
        const { account, tp, room } = staffFor(service, sent, bits.settings);
        if ('description' in sent && !room.is_premium) throw new Refusal('premium_only', 'الوصف للغرف المميزة فقط');
        if ('switch_login_enabled' in sent && tp < roles.master) throw new Refusal('forbidden', 'لا تملك هذه الصلاحية');
        const kept = Object.keys(usual).filter((key) => key in sent).map((key) => [key, sent[key]]);
        const times = Object.entries(talkTimes).map(([key, name]) => [name, sent[key]]);
        room.rules = { ...room.rules, ...Object.fromEntries(kept) };
        room.stage = { ...room.stage, ...Object.fromEntries(times) };
        room.is_locked = sent.room_locked;
        room.chat_template = sent.chat_template;
        room.description = sent.description ?? room.description;
        service.state.floors.get(room.room_number)?.tell();
        report(service, room.room_number, account, { action: 'setting' });
        return { success: true };
    });

    const number = like('a number', /^[1-9]\d*$/);
    const form = { session_token: filled, google_id: filled, room_number: number, room_image: file };
    service.upload('upload_room_image', form, ({ room_image: { name, bytes }, ...sent }) => {
        const { account, room } = staffFor(service, { ...sent, room_number: Number(sent.room_number) }, bits.settings);
        const type = { jpg: 'image/jpeg', png: 'image/png' }[/\.(\w+)$/.exec(name)?.[1]];
        if (account.googleId !== sent.google_id) throw new Refusal('forbidden', 'الحساب غير مطابق');
        if (!room.is_premium) throw new Refusal('premium_only', 'الصورة للغرف المميزة فقط');
        if (!type) throw new Refusal('invalid_image', 'الملف ليس صورة');
        room.own_picture = `own/${service.state.roomPictures.push({ type, bytes })}`;
        return { success: true, image_url: pictureOf(room, service.origin), filename: room.own_picture };
    });
    service.get(/^\/room-images\/own\/(\d+)\.png$/, null, (_, { parts: [place] }) => {
        const found = service.state.roomPictures[place - 1];
        return found ? new Reply(200, found.type, found.bytes) : html('No such picture', 404);
    });
}

// The settings as the dashboard shows them
export function settingsOf(service, room) {
    const stage = stageRulesOf(room);
    const { admins, members } = membersOf(service, room.room_number);
    const count = (...wanted) => admins.filter(({ stored_tp }) => wanted.includes(stored_tp)).length;
    return {
        room_name: room.room_name,
        room_number: room.room_number,
        owner_name: room.owner_name,
        created_at: date(Date.now() - 412 * days),
        expires_at: date(Date.now() + 20 * days),
        max_participants: room.max_participants,
        ...rulesOf(room),
        ...Object.fromEntries(Object.entries(talkTimes).map(([key, name]) => [key, stage[name]])),
        room_locked: room.is_locked,
        chat_template: room.chat_template ?? 1,
        room_image_url: pictureOf(room, service.origin),
        description: room.description,
        max_admin: 5,
        max_member: 50,
        max_tp4: 2,
        max_tp5: 10,
        current_admins: count(roles.admin, roles.femaleAdmin, roles.root),
        current_members: members.length,
        current_tp4: count(roles.blueSupervisor),
        current_tp5: count(roles.greenSupervisor),
    };
}
