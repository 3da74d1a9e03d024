import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startClient } from './client.mjs';

const room_number = 77;

test('a quiz counts the answers that came in time, the latest of each', async (context) => {
    const client = await startClient(context);
    const session_token = await client.session('omar');
    const { accounts } = await client.get('/_control/accounts');
    const [layla, omar] = ['layla', 'omar'].map((wanted) => accounts.find(({ key }) => key === wanted).google_id);
    await client.post('/_control/quiz', { pause_ms: 10 });
    const draft = { room_number, title: 'Quiz', admin_google_id: omar, admin_name: 'Omar', session_token };
    const wishes = { answer_time_seconds: 30, question_language: 'en', send_mode: 'auto', planned_question_count: 3 };
    assert.equal((await client.post('competition/create', { ...draft, ...wishes })).success, true);
    assert.equal((await client.post('competition/create', { ...draft, ...wishes })).error, 'already_running');
    const { competition } = await client.get(`/api/competition/current?room_number=${room_number}`);
    const competition_id = competition.id;
    const host = { competition_id, room_number, admin_google_id: omar, display_name: 'Omar', session_token };
    const asLayla = { ...host, admin_google_id: layla };
    assert.equal((await client.post('competition/start_auto', { ...asLayla, topic: 'عام', difficulty: 'سهل' })).error, 'not_authorized');
    await client.post('competition/start_auto', { ...host, topic: 'عام', difficulty: 'سهل' });

    const question = async () => (await client.get(`/api/competition/get_question?competition_id=${competition_id}&google_id=${layla}`)).question;
    let open;
    while (!open) open = await question();
    assert.equal(open.correct_answer, undefined);
    const answer = (letter) =>
        client.post('competition/submit_answer', {
            competition_id,
            question_id: open.id,
            room_number,
            google_id: layla,
            display_name: 'Layla',
            answer: letter,
            response_time_ms: 100,
        });
    const scores = [];
    for (const letter of ['A', 'B', 'C', 'D']) scores.push((await answer(letter)).total_score);
    assert.deepEqual([...scores].sort(), [0, 0, 0, 10]);
    const right = 'ABCD'[scores.indexOf(10)];
    await answer(right);
    assert.equal((await client.post('competition/end_question', { ...host, question_id: open.id })).success, true);
    let results = {};
    while (!results.correct_answer)
        results = await client.get(`/api/competition/get_results?competition_id=${competition_id}&question_id=${open.id}`);
    assert.equal(results.correct_answer, right);
    assert.equal((await answer('A')).success, false);

    const { leaderboard } = await client.post('competition/finish', { ...host, send_results: true });
    assert.deepEqual(leaderboard, [{ google_id: layla, display_name: 'Layla', total_score: 10, correct_answers: 1, rank: 1 }]);
    assert.equal((await client.get(`/api/competition/last_results?room_number=${room_number}`)).competition_id, competition_id);
});
