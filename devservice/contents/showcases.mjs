// What happened before the service was started: Omar has got gifts for months and has many followers. Others begin with
// nothing.
import { members } from './company.mjs';

const day = 24 * 60 * 60_000;
const known = Object.values(members).flat().filter(({ is_guest }) => !is_guest);

// There are more people than names.
const people = Array.from({ length: 45 }, (_, index) => {
    const { name, RT, avatar } = known[index % known.length];
    return { userId: 6001 + index, name: index < known.length ? name : `${name} ${index}`, RT, avatar };
});

export function pastGifts({ accounts, gifts }, random) {
    const { id, name } = accounts.find(({ key }) => key === 'omar');
    const party = (person) => ({ userId: person.userId, identity: `user_${person.userId}_77`, name: person.name });
    const omar = party({ userId: id, name });
    return Array.from({ length: 200 }, (_, index) => {
        const { id: gift, price } = random.of(gifts.catalog.filter((each) => each.price <= 1000));
        const other = party(people[Math.floor(random.next() ** 2 * people.length)]);
        const [sender, receiver] = index % 4 === 3 ? [omar, other] : [other, omar];
        return { id: 50_001 + index, time: Date.now() - Math.round((200 - index) * 0.4 * day), room: 77, gift, price, sender, receiver };
    });
}

export function pastFollowers({ accounts }) {
    const omar = { userId: accounts.find(({ key }) => key === 'omar').id };
    const tie = (kind, from, to) => ({ kind, from, to, time: Date.now() - 30 * day });
    return [
        ...people.map((person) => tie('follow', person, omar)),
        ...people.slice(0, 28).map((person) => tie('like', person, omar)),
        ...people.slice(0, 24).map((person) => tie('follow', omar, person)),
        ...people.slice(5, 12).map((person) => tie('like', omar, person)),
    ];
}
