// Random numbers that repeat: the same seed gives the same rooms, people and pictures on every machine.

export class Random {
    #state;

    constructor(seed) {
        // The FNV-1a hash of the seed.
        this.#state =
            [...String(seed)].reduce(
                (hash, character) => Math.imul(hash ^ character.codePointAt(0), 16777619),
                2166136261,
            ) >>> 0;
    }

    // Returns a number from 0 to below 1 (mulberry32).
    next() {
        this.#state = (this.#state + 0x6d2b79f5) >>> 0;
        let mixed = this.#state;
        mixed = Math.imul(mixed ^ (mixed >>> 15), mixed | 1);
        mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
        return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
    }

    between(least, most) {
        return least + (most - least) * this.next();
    }

    whole(least, most) {
        return Math.floor(this.between(least, most + 1));
    }

    chance(share) {
        return this.next() < share;
    }

    of(list) {
        return list[Math.floor(this.next() * list.length)];
    }

    shuffled(list) {
        const copy = [...list];
        for (let last = copy.length - 1; last > 0; --last) {
            const other = this.whole(0, last);
            [copy[last], copy[other]] = [copy[other], copy[last]];
        }
        return copy;
    }
}
