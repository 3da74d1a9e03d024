// Clients that restart to change how they treat sound. They come back into the same room, and their place on the stage
// is kept meanwhile.
import { signedIn } from './accounts.mjs';
import { filled, from, text } from './contract.mjs';

export function transitions(service) {
    const session = { session_token: filled, room_number: from(1) };
    const device = { device_id: text, persistent_id: text, app_uuid: text };
    const step = (name, fields, act) =>
        service.post(name, fields, ({ session_token, room_number }) => {
            const account = signedIn(service, session_token);
            const identity = service.state.identities.get(`${account.id} ${room_number}`);
            const stage = service.state.floors.get(room_number);
            if (identity && stage) act(stage, identity);
            return { success: true };
        });
    step('prepare_audio_transition_rejoin', { ...session, ...device }, (stage, identity) => stage.expect(identity));
    step('abort_audio_transition', session, (stage, identity) => stage.cancel_transition(identity));

    const restartSometimes = (gathering) => {
        const { random, present } = gathering;
        if (random.chance(0.003)) gathering.restart(random.of(present), { comesBack: random.chance(0.8) });
    };
    service.habits.push({ beat: restartSometimes });
}
