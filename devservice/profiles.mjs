// Profiles of registered names: what people tell of themselves, their photos and the comments on them. Whoever has a
// profile's key (ALK) may change it. The service gives that key to everybody who asks for the profile.
import { googleIdOf, ownerOf, sameName, signedIn } from './accounts.mjs';
import { members } from './contents/company.mjs';
import { strangersNames } from './contents/people.mjs';
import { details, empty } from './contents/profiles.mjs';
import { b64, decodeB64, file, filled, int, is, like, text, upTo } from './contract.mjs';
import { stat } from './drawing/stats.mjs';
import { scene } from './drawing/scenes.mjs';
import { html, png, Refusal, Reply, written } from './replies.mjs';
import { secret } from './tokens.mjs';

const day = 24 * 60 * 60_000;
const largest = 5 << 20;
const number = like('a number', /^[1-9]\d*$/);
const genders = { M: 'ذكر', F: 'أنثى' };
const noKey = { success: false, error: 'لا يمكن تعديل هذا الملف بهذا المفتاح' };

export function profiles(service) {
    // Each of its `people` is {id, googleId, key, registered, counts, created, changed, expires, photos}.
    service.keep('profiles', () => {
        const { accounts } = service.state;
        const strangers = [...Object.values(members).flat().filter(({ RT }) => RT), ...strangersNames];
        const people = [
            ...accounts
                .filter(({ registered }) => registered)
                .map(({ id, googleId, profileKey, registered }) => ({ id, googleId, key: profileKey, registered })),
            ...strangers.map(({ userId, name, display_name = name, RT, MOD, name_bg, avatar, is_valid }, index) => ({
                id: userId ?? 7001 + index,
                googleId: googleIdOf(userId ?? 7001 + index),
                key: secret(12),
                registered: { display_name, RT, ...(MOD && { MOD }), ...(name_bg && { name_bg }), ...(avatar && { PIC: `${avatar}.png` }) },
                hasExpired: is_valid === false,
            })),
        ];
        const state = { people, comments: [], files: new Map(), last: 0 };
        for (const person of people) {
            const { told, counts, photos = [], comments = [], hasExpired = person.hasExpired } = details[person.registered.display_name] ?? {};
            // Changes the account's own record, from which room tokens are made.
            Object.assign(person.registered, { ...empty, ...person.registered, ...told });
            // VWS: views, DUR: time in rooms, TKT: time on the stage, BND: bans, COUNT: a number that no program shows
            person.counts = { VWS: 0, DUR: 0, TKT: 0, BND: 0, COUNT: 0, ...counts };
            person.created = Date.now() - 400 * day;
            person.changed = Date.now() - 20 * day;
            person.expires = Date.now() + (hasExpired ? -3 : 300) * day;
            person.photos = photos.map(({ picture, caption = '' }) => ({
                id: ++state.last,
                filename: `${picture}.png`,
                caption,
                uploaded_at: written(person.changed),
            }));
            for (const { photo, by, RT, text = '', emoji = '', age } of comments)
                state.comments.push({ id: ++state.last, photo: person.photos[photo].id, name: by, RT, text, emoji, at: Date.now() - age });
        }
        return state;
    });
    const state = () => service.state.profiles;
    const named = (name) => state().people.find(({ registered }) => sameName(registered.display_name, name));
    const withKey = (key, googleId) => state().people.find((each) => each.key === key && (!googleId || each.googleId === googleId));
    const keep = ({ bytes }) => {
        const type = bytes[0] === 0xff && bytes[1] === 0xd8 ? 'jpg' : bytes.subarray(1, 4).equals(Buffer.from('PNG')) ? 'png' : null;
        if (!type || bytes.length > largest) return null;
        const name = `own_${++state().last}.${type}`;
        state().files.set(name, new Reply(200, type === 'jpg' ? 'image/jpeg' : 'image/png', bytes));
        return name;
    };

    service.post('get_registered_name', { display_name: b64, increment_views: is(false) }, ({ display_name }) => {
        const person = named(decodeB64(display_name));
        if (!person) return { success: false, error: 'not_found' };
        const { id, googleId, key, registered, counts, created, changed, expires } = person;
        // FDT is when he was registered. JTM is another date, which no program shows.
        const dates = { created_at: written(created), updated_at: written(changed), FDT: written(created), JTM: written(created) };
        const gender_label = genders[registered.GND];
        return {
            success: true,
            data: {
                id,
                google_id: googleId,
                ALK: key,
                ...registered,
                ...(gender_label && { formatted: { gender_label } }),
                ...counts,
                ...dates,
                EXP: new Date(expires).toISOString(),
                is_active: 1,
            },
        };
    });

    service.post('record_profile_view', { session_token: filled, profile_name: filled }, ({ session_token, profile_name }) => {
        signedIn(service, session_token);
        const person = named(profile_name);
        if (person) ++person.counts.VWS;
        return { success: Boolean(person) };
    });

    const { PIC, ...texts } = empty; // the picture is changed by a call of its own
    const form = Object.fromEntries(Object.keys(texts).map((key) => [key, text]));
    service.post('/kit/update_profile.php', { ALK: filled, ...form }, ({ ALK, ...told }) => {
        const person = withKey(ALK);
        if (!person) return noKey;
        if (Object.entries(told).some(([key, value]) => person.registered[key] !== value)) person.changed = Date.now();
        Object.assign(person.registered, told);
        return { success: true };
    });

    service.upload('upload_profile_image', { ALK: filled, google_id: filled, profile_image: file }, ({ ALK, google_id, profile_image }) => {
        const person = withKey(ALK, google_id);
        const filename = person && keep(profile_image);
        if (!filename) return person ? { success: false, error: 'الملف ليس صورة يمكن عرضها' } : noKey;
        person.registered.PIC = filename;
        return { success: true, filename };
    });

    // Photos
    service.get('get_profile_gallery', { user_name: filled }, ({ user_name }) => ({
        success: true,
        images: named(user_name)?.photos ?? [],
    }));
    service.upload('upload_gallery_image', { ALK: filled, google_id: filled, gallery_image: file }, ({ ALK, google_id, gallery_image }) => {
        const person = withKey(ALK, google_id);
        const filename = person && keep(gallery_image);
        if (!filename) return person ? { success: false, error: 'الملف ليس صورة يمكن عرضها' } : noKey;
        person.photos.push({ id: ++state().last, filename, caption: '', uploaded_at: written(Date.now()) });
        return { success: true };
    });
    service.post('/kit/delete_gallery_image.php', { image_id: int, ALK: filled }, ({ image_id, ALK }) => {
        const photos = withKey(ALK)?.photos ?? [];
        const index = photos.findIndex(({ id }) => id === image_id);
        if (index < 0) return noKey;
        photos.splice(index, 1);
        return { success: true };
    });
    service.get(/^\/profile\/profiles_(?:photos|images)\/(own_\d+\.\w+)$/, null, (_, { parts: [name] }) =>
        state().files.get(name) ?? html('No such picture', 404),
    );
    const drawn = new Map();
    const picture = (path, draw) =>
        service.get(path, null, (_, { endpoint, parts }) => {
            if (!drawn.has(endpoint)) drawn.set(endpoint, draw(...parts));
            return png(drawn.get(endpoint));
        });
    picture(/^\/profile\/profiles_images\/(\w+)\.png$/, scene);
    picture(/^\/profile\/images\/main\/(vi[1-5]|av[1-3]|mic[1-5]|ban[1-3])\.png$/, stat);

    // Comments
    service.post('get_image_comments', { gallery_id: int }, ({ gallery_id }) => ({
        success: true,
        comments: state()
            .comments.filter(({ photo }) => photo === gallery_id)
            .map(({ id, name, RT, text, emoji, at }) => ({
                id,
                commenter_name: name,
                comment_type: emoji ? 'emoji' : 'text',
                comment_text: text,
                emoji,
                commented_at: new Date(at).toISOString(),
                commenter_rt: RT,
            })),
    }));
    const comment = {
        session_token: filled,
        gallery_id: number,
        commenter_name: filled,
        commenter_rt: is('R', 'P'),
        comment_type: is('text'),
        comment_text: upTo(500),
    };
    service.form('/kit/add_image_comment.php', comment, ({ session_token, gallery_id, commenter_name, comment_text }) => {
        const { registered } = signedIn(service, session_token);
        const photo = state().people.flatMap(({ photos }) => photos).find(({ id }) => id === Number(gallery_id));
        if (!photo || !registered || !sameName(registered.display_name, commenter_name))
            return { success: false, error: 'لا يمكن التعليق بهذا الاسم' };
        const { display_name: name, RT } = registered;
        state().comments.push({ id: ++state().last, photo: photo.id, name, RT, text: comment_text, emoji: '', at: Date.now() });
        return { success: true };
    });
    const deletion = (sent) => ({ comment_id: number, [sent.ALK ? 'ALK' : 'session_token']: filled });
    service.form('/kit/delete_image_comment.php', deletion, ({ comment_id, ALK, session_token }) => {
        const { comments } = state();
        const index = comments.findIndex(({ id }) => id === Number(comment_id));
        const writer = session_token && ownerOf(service, session_token)?.registered?.display_name;
        const isOwner = withKey(ALK)?.photos.some(({ id }) => id === comments[index]?.photo);
        if (index < 0 || !(isOwner || writer === comments[index].name)) return { success: false, error: 'لا يمكن حذف هذا التعليق' };
        comments.splice(index, 1);
        return { success: true };
    });

    // Simulated members look at clients' profiles now and then, and the client is told.
    const look = (gathering) => {
        const { random, present, room } = gathering;
        const looks = random.of(present);
        const seen = random.of([...room.people.values()].filter(({ client }) => client));
        const person = named(seen.name);
        if (person) ++person.counts.VWS;
        const message = { type: 'chat', action: 'profile_view', viewerName: looks.name, viewerIdentity: looks.identity, targetName: seen.name };
        gathering.send(looks, message, 'chat', [seen.identity]);
    };
    service.habits.push({ beat: (gathering) => gathering.random.chance(0.003) && look(gathering) });
    service.post('/_control/profiles/visit', { room_number: int }, ({ room_number }) => {
        const gathering = service.state.company.gathering(room_number);
        if (!gathering) throw new Refusal('bad_request', `Nobody is in room ${room_number}`);
        look(gathering);
        return {};
    });
}
