// Polls are messages between members, so the service has nothing to do with them. The simulated members vote, and tests
// can make one of them start a poll.
import { bool, int, optional } from './contract.mjs';
import { questions } from './contents/polls.mjs';
import { isStaff } from './roles.mjs';

const topic = 'floor_control';

export function polls(service) {
    service.keep('polls', () => ({ ordered: new Map() })); // the polls that staff shall start, by room number

    const order = { room_number: int, seconds: optional(int), multiple: optional(bool), creator_leaves: optional(bool) };
    service.post('/_control/polls', order, (wanted) => {
        service.state.polls.ordered.set(wanted.room_number, wanted);
        return {};
    });

    const ask = (gathering) => {
        const { ordered } = service.state.polls;
        const wanted = ordered.get(gathering.number);
        const person = wanted && gathering.present.find(({ metadata }) => isStaff(metadata.tp));
        if (!person) return;
        ordered.delete(gathering.number);
        const { seconds = 30, multiple = false, creator_leaves = false } = wanted;
        const { question, options } = gathering.random.of(questions[gathering.language]);
        const createdAt = Date.now();
        const poll = {
            id: `${createdAt}_${person.identity}`,
            question,
            options,
            allowMultiple: multiple,
            isAnonymous: true,
            durationSeconds: seconds,
            creatorName: person.name,
            creatorIdentity: person.identity,
            createdAt,
            votes: Object.fromEntries(options.map((_, index) => [index, []])),
            isClosed: false,
        };
        const tell = (message) => gathering.send(person, { ...message, ts: Date.now() }, topic);
        person.ownPoll = poll;
        tell({ type: 'poll_create', poll });
        if (creator_leaves) return gathering.later(person, (seconds * 1000) / 2, () => gathering.room.leave(person.identity));
        gathering.later(person, seconds * 1000, () => {
            person.ownPoll = undefined;
            tell({ type: 'poll_close', pollId: poll.id });
            tell({ type: 'poll_results', poll: { ...poll, isClosed: true } });
        });
    };

    const vote = (gathering, person, { id, options, durationSeconds }) => {
        const { random } = gathering;
        person.openPoll = id;
        if (random.chance(0.15)) return; // not everybody votes
        gathering.later(person, random.between(3000, Math.min(20, durationSeconds - 2) * 1000), () => {
            if (person.openPoll !== id) return;
            const optionIndex = random.whole(0, options.length - 1);
            // All polls are anonymous, and in those the identity stands in place of the name.
            const voter = { voterName: person.identity, voterIdentity: person.identity };
            gathering.send(person, { type: 'poll_vote', pollId: id, optionIndex, ...voter, ts: Date.now() }, topic);
        });
    };

    const count = ({ allowMultiple, votes }, { optionIndex, action }, from) => {
        const takeBack = (voters) => voters.includes(from) && voters.splice(voters.indexOf(from), 1);
        if (!allowMultiple) Object.values(votes).forEach(takeBack);
        else if (votes[optionIndex]) takeBack(votes[optionIndex]);
        if (action !== 'remove') votes[optionIndex]?.push(from);
    };

    const hear = (gathering, person, message, from) => {
        if (message.type === 'poll_create') vote(gathering, person, message.poll);
        if (message.type === 'poll_close') person.openPoll = undefined;
        if (message.type === 'poll_vote' && message.pollId === person.ownPoll?.id) count(person.ownPoll, message, from);
    };
    service.habits.push({ beat: ask, hear });
}
