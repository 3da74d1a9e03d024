// A quiz in a room ("competition"): the service asks, everybody answers against the clock, and the best one wins. The
// simulated members play, too.
import { signedIn } from './accounts.mjs';
import { questionsIn } from './contents/quiz.mjs';
import { bool, filled, from, int, is, like, optional, text } from './contract.mjs';
import { bits } from './moderation.mjs';
import { Refusal } from './replies.mjs';
import { rightsIn } from './roles.mjs';
import { findRoom } from './rooms.mjs';

const number = like('a number', /^\d+$/);
const letters = ['A', 'B', 'C', 'D'];
const mayHost = bits.dashboard | bits.settings | bits.challenges;
const usual = { pause_ms: 5000, answer_seconds: undefined, results: 'once' };

export function quiz(service) {
    service.keep(
        'quiz',
        (random) => ({ random, nextId: 501, running: new Map(), last: new Map(), past: [], order: { ...usual } }),
        ({ running }) => running.forEach((each) => each.stop()),
    );
    const state = () => service.state.quiz;
    const running = (room_number) => state().running.get(Number(room_number));
    const known = (id) => [...state().running.values(), ...state().past].find((each) => each.id === Number(id));

    const order = {
        pause_ms: optional(from(0)),
        answer_seconds: optional(from(1)),
        results: optional(is('once', 'twice', 'late', 'never')),
    };
    service.post('/_control/quiz', order, (wanted) => {
        Object.assign(state().order, wanted);
        return {};
    });
    service.get('/_control/quiz', {}, () => ({
        quizzes: [...state().past, ...state().running.values()].map((each) => ({
            id: each.id,
            room_number: each.room_number,
            answers: each.answers,
            leaderboard: each.leaderboard(),
        })),
    }));

    service.get('competition/current', { room_number: number }, ({ room_number }) => ({
        success: true,
        competition: running(room_number)?.describe() ?? null,
    }));
    service.get('competition/last_results', { room_number: number }, ({ room_number }) => {
        const last = state().last.get(Number(room_number));
        return { success: true, ...(last && { competition_id: last.id, title: last.title, leaderboard: last.leaderboard() }) };
    });
    service.get('competition/get_question', { competition_id: number, google_id: text }, ({ competition_id, google_id }) => ({
        success: true,
        question: known(competition_id)?.describeQuestion(google_id) ?? null,
    }));
    const which = { competition_id: number, question_id: optional(number) };
    service.get('competition/get_results', which, ({ competition_id, question_id }) => {
        const found = known(competition_id);
        if (!found) return { success: false };
        if (!question_id) return { success: true, leaderboard: found.isOver ? found.leaderboard() : [] };
        return { success: true, ...found.results(Number(question_id)) };
    });

    const member = { competition_id: int, google_id: filled };
    service.post('competition/join', { ...member, display_name: filled }, ({ competition_id, google_id, display_name }) => ({
        success: known(competition_id)?.join(google_id, display_name) ?? false,
    }));
    service.post('competition/withdraw', member, ({ competition_id, google_id }) => ({
        success: known(competition_id)?.players.delete(google_id) ?? false,
    }));
    const answer = {
        ...member,
        question_id: int,
        room_number: from(1),
        display_name: filled,
        answer: is(...letters),
        response_time_ms: from(0),
    };
    service.post('competition/submit_answer', answer, (sent) => {
        const total_score = known(sent.competition_id)?.take(sent);
        return total_score === undefined ? { success: false } : { success: true, total_score };
    });

    // The host
    const host = { competition_id: int, room_number: from(1), admin_google_id: filled, display_name: filled, session_token: filled };
    const asHost = ({ room_number, admin_google_id, session_token }) => {
        const account = signedIn(service, session_token);
        const room = findRoom(service, room_number);
        if (account.googleId !== admin_google_id || !room || !(rightsIn(room, account) & mayHost))
            throw new Refusal('not_authorized', 'لا تملك صلاحية إدارة المسابقات');
    };
    const hosted = (sent) => {
        asHost(sent);
        const found = running(sent.room_number);
        if (found?.id !== sent.competition_id) throw new Refusal('no_competition', 'انتهت هذه المسابقة');
        return found;
    };
    const draft = {
        room_number: from(1),
        title: filled,
        admin_google_id: filled,
        admin_name: filled,
        session_token: filled,
        answer_time_seconds: is(30, 45, 60),
        question_language: is('ar', 'en', 'fr'),
        send_mode: is('auto'),
        planned_question_count: is(3, 5, 10, 15),
    };
    service.post('competition/create', draft, (sent) => {
        asHost(sent);
        if (running(sent.room_number)) throw new Refusal('already_running', 'توجد مسابقة في هذه الغرفة');
        const { session_token, ...wanted } = sent;
        const created = new Quiz(service, state().nextId++, wanted);
        state().running.set(sent.room_number, created);
        created.say('competition_started', {
            competition_id: created.id,
            title: created.title,
            admin_google_id: sent.admin_google_id,
            admin_name: sent.admin_name,
            question_language: sent.question_language,
            send_mode: 'auto',
            planned_question_count: sent.planned_question_count,
        });
        return { success: true, competition_id: created.id };
    });
    // Easy, medium and hard: clients send these words in every language.
    const kind = { topic: filled, difficulty: is('سهل', 'متوسط', 'صعب') };
    service.post('competition/start_auto', { ...host, ...kind }, (sent) => {
        const found = hosted(sent);
        if (found.isRunning) throw new Refusal('already_running', 'المسابقة جارية');
        found.run(sent.topic, sent.difficulty);
        return { success: true };
    });
    const signed = { ...host, competition_id: number, room_number: number };
    service.get('competition/question_status', signed, (sent) => {
        const found = hosted({ ...sent, competition_id: Number(sent.competition_id), room_number: Number(sent.room_number) });
        return { success: true, ...found.status() };
    });
    service.post('competition/end_question', { ...host, question_id: optional(int) }, (sent) => {
        const found = hosted(sent);
        const isOpen = found.isOpen && (sent.question_id ?? found.question.id) === found.question.id;
        if (isOpen) found.goOn();
        return { success: isOpen };
    });
    service.post('competition/finish', { ...host, send_results: bool }, (sent) => {
        const found = hosted(sent);
        const hasResults = sent.send_results && found.question !== undefined;
        found.finish(hasResults);
        return { success: true, results_sent: hasResults, leaderboard: hasResults ? found.leaderboard() : [] };
    });

    // Simulated members know the answer to more than half of the questions.
    const hear = (gathering, person, message) => {
        const open = message.type === 'question_broadcast' && running(gathering.number);
        if (!open || open.question?.id !== message.question_id || gathering.random.chance(0.1)) return;
        const { question } = open;
        const letter = gathering.random.chance(0.6) ? question.correct_answer : gathering.random.of(letters);
        const ms = gathering.random.between(0.1, 0.8) * question.time_limit * 1000;
        gathering.later(person, ms, () => {
            const { google_id, display_name } = person.metadata;
            open.join(google_id, display_name);
            open.take({ google_id, display_name, question_id: question.id, answer: letter, response_time_ms: Math.round(ms) });
        });
    };
    service.habits.push({ hear });
}

class Quiz {
    players = new Map(); // names by account
    answers = []; // each account's latest answer to each question
    question; // the open one, or the latest
    isRunning = false;
    isOver = false;
    #timers = new Set();
    #revealed = new Map(); // questions by id
    goOn = () => {}; // ends the present pause, or the time for answers

    constructor(service, id, wanted) {
        this.service = service;
        this.id = id;
        Object.assign(this, wanted);
        this.created_at = new Date().toISOString();
    }

    get isOpen() {
        return !this.isOver && Date.now() < (this.question?.end_time ?? 0);
    }

    say(type, message = {}) {
        this.service.state.media.room(this.room_number).say({ type, ...message }, { topic: 'competition' });
    }

    stop() {
        this.isOver = true;
        for (const timer of this.#timers) clearTimeout(timer);
    }

    #later(ms, act) {
        this.#timers.add(setTimeout(act, ms).unref());
    }

    // Waits until the time is over or goOn() is called.
    #pause(ms) {
        return new Promise((resolve) => {
            this.goOn = resolve;
            this.#later(ms, resolve);
        });
    }

    async run(topic, difficulty) {
        Object.assign(this, { isRunning: true, auto_topic: topic, auto_difficulty: difficulty });
        const { random, order } = this.service.state.quiz;
        const { pause_ms } = order;
        this.say('auto_run_started', { planned_question_count: this.planned_question_count });
        const chosen = random.shuffled(questionsIn(this.question_language)).slice(0, this.planned_question_count);
        for (const [index, { question, right, wrong }] of chosen.entries()) {
            this.say('question_generating');
            await this.#pause(pause_ms);
            this.say('question_countdown', { seconds: Math.min(3, Math.ceil(pause_ms / 1000)) });
            await this.#pause(Math.min(3000, pause_ms));
            await this.#ask(question, random.shuffled([right, ...wrong]), right, index + 1);
        }
        await this.#pause(pause_ms);
        this.finish(true);
    }

    async #ask(question_text, options, right, question_number) {
        const { order } = this.service.state.quiz;
        const time_limit = order.answer_seconds ?? this.answer_time_seconds;
        const shown = Object.fromEntries(options.map((option, index) => [`option_${'abcd'[index]}`, option]));
        this.question = {
            id: this.id * 100 + question_number,
            question_text,
            ...shown,
            time_limit,
            end_time: Date.now() + time_limit * 1000,
            admin_name: this.admin_name,
            question_number,
            total_questions: this.planned_question_count,
            correct_answer: letters[options.indexOf(right)],
        };
        const asked = this.question;
        const { id, correct_answer, ...told } = asked;
        this.say('question_broadcast', { question_id: id, ...told });
        await this.#pause(time_limit * 1000);
        asked.end_time = Math.min(asked.end_time, Date.now()); // the host may have ended it early
        const reveal = () => {
            this.#revealed.set(id, asked);
            this.say('question_results', { question_id: id, ...this.results(id) });
        };
        // By then the next question is already open.
        if (order.results === 'late') this.#later(2 * order.pause_ms + 3000, reveal);
        else if (order.results !== 'never') reveal();
        if (order.results === 'twice') this.#later(1000, reveal);
    }

    join(google_id, display_name) {
        if (this.isOver) return false;
        this.players.set(google_id, display_name);
        return true;
    }

    // Returns the player's score, or nothing when his answer came too late.
    take({ google_id, display_name, question_id, answer, response_time_ms }) {
        if (!this.isOpen || question_id !== this.question.id) return undefined;
        const is_correct = answer === this.question.correct_answer;
        this.answers = this.answers.filter((each) => each.question_id !== question_id || each.google_id !== google_id);
        this.answers.push({ question_id, google_id, display_name, answer, is_correct, points: is_correct ? 10 : 0, response_time_ms });
        this.say('answer_count_update', { answer_count: this.#to(question_id).length });
        return this.#scoreOf(google_id).total_score;
    }

    #to(question) {
        return this.answers.filter(({ question_id }) => question_id === question);
    }

    #scoreOf(account) {
        const own = this.answers.filter(({ google_id }) => google_id === account);
        const sum = (key) => own.reduce((total, each) => total + Number(each[key]), 0);
        return { total_score: sum('points'), correct_answers: sum('is_correct'), time: sum('response_time_ms') };
    }

    leaderboard() {
        const names = new Map([...this.players, ...this.answers.map(({ google_id, display_name }) => [google_id, display_name])]);
        return [...names]
            .map(([google_id, display_name]) => ({ google_id, display_name, ...this.#scoreOf(google_id) }))
            .sort((one, other) => other.total_score - one.total_score || one.time - other.time)
            .map(({ time, ...row }, index) => ({ ...row, rank: index + 1 }));
    }

    results(question_id) {
        const question = this.#revealed.get(question_id);
        if (!question) return {};
        const { question_number, total_questions, correct_answer } = question;
        const results = this.#to(question_id).map(({ google_id, question_id: _, ...shown }) => shown);
        return { correct_answer, results, question_number, total_questions };
    }

    describe() {
        const { id, title, admin_google_id, admin_name, answer_time_seconds, question_language, planned_question_count, created_at } = this;
        return {
            id,
            title,
            status: 'active',
            admin_google_id,
            admin_name,
            current_question_id: this.isOpen ? this.question.id : null,
            show_final_results: false,
            participant_count: this.players.size,
            question_count: planned_question_count,
            started_question_count: this.question?.question_number ?? 0,
            answer_time_seconds,
            question_language,
            send_mode: 'auto',
            planned_question_count,
            auto_status: this.isRunning ? 'running' : 'idle',
            auto_topic: this.auto_topic ?? '',
            auto_difficulty: this.auto_difficulty ?? '',
            created_at,
        };
    }

    describeQuestion(google_id) {
        if (!this.question || this.isOver) return null;
        const { correct_answer, ...shown } = this.question;
        const own = this.#to(shown.id).find((each) => each.google_id === google_id);
        return { ...shown, user_answer: own?.answer ?? null, ...(this.#revealed.has(shown.id) && { correct_answer }) };
    }

    status() {
        if (!this.isOpen) return { active: false };
        const answered = this.#to(this.question.id);
        const pending = [...this.players].filter(([account]) => !answered.some(({ google_id }) => google_id === account));
        return {
            active: true,
            question_id: this.question.id,
            answer_count: answered.length,
            pending: pending.map(([, display_name]) => ({ display_name })),
        };
    }

    finish(hasResults) {
        const { quiz } = this.service.state;
        this.stop();
        quiz.running.delete(this.room_number);
        quiz.past.push(this);
        const leaderboard = hasResults ? this.leaderboard() : [];
        if (hasResults) {
            quiz.last.set(this.room_number, this);
            this.say('final_results', { competition_id: this.id, leaderboard });
        }
        this.say('competition_ended', { competition_id: this.id, leaderboard });
    }
}
