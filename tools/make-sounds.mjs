// Makes assets/sounds anew: node tools/make-sounds.mjs assets/sounds
// Needs the MP3 encoder of Debian's package `lame`.
//
// Soft struck notes, such as a marimba's: short, so that they hardly disturb people who talk, and the more often one is
// played, the quieter it is. Rising notes mean that something begins, falling ones that it ends.
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';

const rate = 22050;
const places = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

// A note's overtones: how high, how loud, and how long they ring in seconds.
const struck = [
    [1, 1, 0.16],
    [2.01, 0.18, 0.1],
    [3.93, 0.22, 0.05],
    [9.2, 0.06, 0.02],
];
const bell = [
    [1, 1, 0.4],
    [2, 0.35, 0.3],
    [3.01, 0.2, 0.2],
    [5.02, 0.12, 0.12],
];

// [at which second, which note, how loud]
const sounds = {
    'talk.mp3': { voice: struck, notes: [[0, 'E5', 0.5], [0.09, 'B5', 0.6]] },
    'leave-mic.mp3': { voice: struck, notes: [[0, 'B5', 0.5], [0.09, 'E5', 0.6]] },
    'in.mp3': { voice: struck, notes: [[0, 'G5', 0.2], [0.07, 'C6', 0.22]] },
    'leave.mp3': { voice: struck, notes: [[0, 'C6', 0.18], [0.07, 'G5', 0.2]] },
    'private.mp3': { voice: struck, notes: [[0, 'A5', 0.5], [0.11, 'A5', 0.4], [0.22, 'D6', 0.5]] },
    'mention.wav': { voice: bell, notes: [[0, 'D6', 0.4], [0.13, 'A6', 0.4]] },
    'Gjoin.mp3': {
        voice: bell,
        notes: [[0, 'C5', 0.35], [0.1, 'E5', 0.35], [0.2, 'G5', 0.35], [0.3, 'C6', 0.45], [0.42, 'E6', 0.3]],
    },
    'Gleave.mp3': { voice: bell, notes: [[0, 'C6', 0.3], [0.12, 'G5', 0.3], [0.24, 'E5', 0.3], [0.36, 'C5', 0.35]] },
    'competitions.mp3': {
        voice: struck,
        notes: [[0, 'G4', 0.5], [0.12, 'C5', 0.5], [0.24, 'E5', 0.5], [0.4, 'G5', 0.7], [0.4, 'C6', 0.4]],
    },
};

function frequencyOf(note) {
    return 440 * 2 ** ((places[note[0]] - 9) / 12 + Number(note[1]) - 4);
}

function play({ voice, notes }) {
    const longest = Math.max(...voice.map(([, , ring]) => ring));
    const samples = new Float64Array(Math.ceil((notes.at(-1)[0] + 4 * longest) * rate));
    for (const [start, note, loudness] of notes) {
        for (const [height, share, ring] of voice) {
            const turn = (2 * Math.PI * height * frequencyOf(note)) / rate;
            for (let at = Math.round(start * rate), age = 0; at < samples.length; ++at, ++age) {
                const attack = Math.min(1, age / (0.003 * rate));
                const decay = Math.exp(-age / rate / ring);
                samples[at] += 0.6 * loudness * share * attack * decay * Math.sin(turn * age);
            }
        }
    }
    return samples;
}

function wav(samples) {
    const file = Buffer.alloc(44 + 2 * samples.length);
    file.write('RIFF', 0);
    file.writeUInt32LE(file.length - 8, 4);
    file.write('WAVEfmt ', 8);
    file.writeUInt32LE(16, 16);
    file.writeUInt16LE(1, 20); // PCM
    file.writeUInt16LE(1, 22); // one channel
    file.writeUInt32LE(rate, 24);
    file.writeUInt32LE(2 * rate, 28);
    file.writeUInt16LE(2, 32);
    file.writeUInt16LE(16, 34);
    file.write('data', 36);
    file.writeUInt32LE(2 * samples.length, 40);
    samples.forEach((sample, at) => {
        file.writeInt16LE(Math.round(32767 * Math.max(-1, Math.min(1, sample))), 44 + 2 * at);
    });
    return file;
}

for (const [name, sound] of Object.entries(sounds)) {
    const samples = wav(play(sound));
    const file = `${process.argv[2]}/${name}`;
    if (name.endsWith('.wav')) writeFileSync(file, samples);
    else execFileSync('lame', ['--quiet', '-V', '4', '-', file], { input: samples });
}
