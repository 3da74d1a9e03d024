// What a room does together: gifts, quizzes, polls, the lucky wheel, the assistant, songs and games.
#include "QuizQuestion.h"
#include "activities/EntryHints.h"
#include "activities/Games.h"
#include "activities/LuckyWheel.h"
#include "screens.h"
#include "support/Tone.h"

#include <QTest>

using namespace std::chrono_literals;

// Builds the scenes for what people in a room do together, each a name paired with a function that
// drives a Stage. A function enters a room, prepares the service with control() or sends messages
// through media(), and then presses, types, checks texts and takes pictures. What the service is
// to answer has to be set before the step that makes the app ask for it. Waiting is mostly done by
// moving walk.clock, with real waits where something has to move or load. The quiz scenes share
// answer() for replies and tell() for messages, and sharedScenes() joins the gift and activity
// lists.
static QList<Scene> giftScenes()
{
    return {
        {"gift-picker",
         [](Stage &stage) {
             stage.enterAsMember();
             stage.open("send_gift", {{"identity", staffMember}, {"name", longName}});
             stage.walk.see("2,500");
             stage.picture("all");
             stage.press("gifts.picker.filter_large");
             // Gifts are found by their shown name, so it has to follow the locale; every locale
             // but "en" gets the Arabic name.
             stage.walk.click(stage.look.locale == "en" ? "Palace" : "قصر");
             stage.picture("too-dear");
             // Palace is clicked under the large filter and Rose under the small one, so the
             // filter has to change between the two.
             stage.press("gifts.picker.filter_small");
             stage.walk.click(stage.look.locale == "en" ? "Rose" : "وردة");
             stage.picture("chosen");
             stage.passBy("gifts.picker.sort_label", "sort");
         }},
        {"gift-price",
         [](Stage &stage) {
             stage.enterAsMember();
             stage.open("send_gift", {{"identity", staffMember}, {"name", longName}});
             stage.walk.click(stage.look.locale == "en" ? "Rose" : "وردة");
             stage.walk.clock.advance(1s);
             // The price changes at the service after the picker has been opened and Rose chosen.
             // Set before open(), the new price would be the one the picker starts with, and there
             // would be no change to ask about.
             stage.service.control("POST", "gifts", {{"gift_id", 1}, {"price", 700}});
             stage.service.control("POST", "faults", {{"endpoint", "gifts/send"}, {"front", 502}, {"times", 1}});
             // The send fault is used up after one call, while the ledger fault has no count. The
             // scene relies on both to end on send_unknown_title once send_anyway has been
             // pressed.
             stage.service.control("POST", "faults", {{"endpoint", "gifts/ledger"}, {"front", 502}});
             stage.press("gifts.picker.send_once");
             stage.see("gifts.price_changed_title");
             stage.picture("changed");
             stage.press("gifts.send_anyway");
             stage.walk.seeInTime(stage.walk.text("gifts.send_unknown_title"));
         }},
        {"gift-received",
         [](Stage &stage) {
             stage.enterRoom();
             stage.walk.clock.advance(31s); // the catalog is there
             // The gift number serves as the transaction number too, so the two calls below, with
             // 1 and 8, are two transactions. Giving the same number twice would repeat a
             // transaction.
             const auto give = [&](int gift) {
                 stage.media().receive({{"type", "gift_sent"},
                                        {"gift_id", gift},
                                        {"transaction_id", gift},
                                        {"receiver_identity", "user_5005_77"}},
                                       "gift", "user_5002_77");
             };
             give(1); // a small gift
             stage.see("gifts.incoming_teaser");
             stage.walk.pass(1s);
             stage.picture("teaser");
             // Both gifts are awaited by the same teaser text, so time moves on first; a teaser
             // left from the small gift could otherwise pass for that of the large one.
             stage.walk.clock.advance(4s);
             give(8); // a large one
             stage.see("gifts.incoming_teaser");
             stage.walk.pass(3500ms);
             stage.see("gifts.room_sent_badge_luxury");
             stage.walk.pass(1500ms);
             stage.picture("luxury");
             stage.walk.clock.advance(10s);
             stage.walk.pass(300ms);
         }},
        {"showcase",
         [](Stage &stage) {
             stage.enterRoom();
             stage.open("gift_showcase");
             stage.see("gifts.showcase.received_wall");
             stage.picture("gifts");
             // One word gives both the button and the picture: "wallet" presses
             // gifts.showcase.tab_wallet and names the picture "wallet". Wallet has to stay last,
             // because the scrolling and the redeem buttons after the loop work on the tab left
             // open.
             for (const QString tab : {"supporters", "gift_log", "following", "liked_out", "settings", "wallet"}) {
                 stage.press("gifts.showcase.tab_" + tab);
                 stage.picture(tab);
             }
             stage.walk.turnWheel(10);
             stage.picture("wallet-end");
             // Scrolls back by as much as was scrolled down, so that the buttons pressed next are
             // where they were before.
             stage.walk.turnWheel(-10);
             stage.passBy("gifts.showcase.redeem_log_btn", "redemptions");
             // The amount is passed as text with its comma, since the button is found by its
             // complete wording and a plain 1133 would give another string.
             stage.walk.click(stage.walk.text("gifts.showcase.redeem_pending_details_btn", {{"credits", "1,133"}}));
             stage.picture("pending");
             stage.walk.press(Qt::Key_Escape);
             stage.press("common.more");
         }},
        {"redemption",
         [](Stage &stage) {
             stage.enterRoom();
             stage.open("gift_showcase");
             stage.press("gifts.showcase.tab_wallet");
             // Redeeming is swallowed once and the ledger keeps failing, so the outcome stays
             // unknown. Both faults must be in place before the redemption is confirmed.
             stage.service.control("POST", "faults", {{"endpoint", "gifts/redeem"}, {"swallow", "drop"}, {"times", 1}});
             stage.service.control("POST", "faults", {{"endpoint", "gifts/ledger"}, {"front", 502}});
             stage.press("gifts.showcase.redemption_action");
             stage.walk.type("5");
             stage.picture("too-little");
             // Takes away the 5 typed before; without this the field would read 512000 instead of
             // 12000.
             stage.walk.press(Qt::Key_Backspace);
             stage.walk.type("12000");
             stage.picture("amount");
             stage.press("gifts.showcase.redemption_confirm");
             stage.walk.seeInTime(stage.walk.text("gifts.showcase.redemption_unknown_title"));
             stage.picture("unknown");
             stage.press("gifts.ok");
             stage.picture("unclear");
             // The ledger fault has no count and would last for the rest of the scene. Clearing
             // the faults lets the 20 seconds that follow run with a service that answers again.
             stage.service.control("DELETE", "faults");
             stage.walk.pass(20s);
             stage.picture("earlier");
             stage.press("gifts.showcase.redeem_log_btn");
         }},
        {"showcase-new",
         [](Stage &stage) {
             // James is chosen because the scene needs someone whose showcase has the zero
             // earnings title; the other showcase scenes enter as somebody else.
             stage.goHome("james");
             stage.walk.enterRoom("James");
             stage.open("gift_showcase");
             stage.see("gifts.showcase.zero_earnings_title");
         }},
        {"showcase-other",
         [](Stage &stage) {
             stage.enterAsMember();
             stage.open("member_showcase", {{"identity", staffMember}, {"name", "عمر الشامي"}});
             stage.see("gifts.showcase.received_wall");
             stage.picture("gifts");
             stage.press("gifts.showcase.stat_senders");
         }},
        {"showcase-failed",
         [](Stage &stage) {
             stage.enterRoom();
             // Set before the showcase opens, so that its very first request already fails.
             stage.service.control("POST", "faults", {{"endpoint", "gifts/showcase"}, {"status", 502}});
             stage.open("gift_showcase");
         }},
        {"supporters",
         [](Stage &stage) {
             stage.enterRoom();
             stage.open("gift_leaderboard");
             stage.walk.pass(2s);
             stage.picture("first");
             stage.walk.turnWheel(20);
             stage.walk.pass(1s);
         }},
        {"supporters-failed",
         [](Stage &stage) {
             stage.enterRoom();
             stage.service.control("POST", "faults", {{"endpoint", "gifts/leaderboard"}, {"status", 502}});
             stage.open("gift_leaderboard");
         }},
        {"supporter-comes",
         [](Stage &stage) {
             QJsonArray honoured;
             // Ranks run from 1 to 3 while the lists count from 0, hence rank - 1. Rank 2, for
             // example, becomes user 22, named "قمر", with tier 2 and the period "month".
             for (int rank = 1; rank < 4; ++rank) {
                 honoured << QJsonObject{{"user_id", 20 + rank},
                                         {"display_name", QStringList{longName, "قمر", longest}[rank - 1]},
                                         {"rank", rank},
                                         {"tier", rank},
                                         {"period", QStringList{"all", "month", "week"}[rank - 1]}};
             }
             const QJsonObject reply{{"success", true}, {"enabled", true}, {"entries", honoured}};
             // This reply is in place before the room is entered, so the honoured list is known by
             // the time these people arrive.
             stage.service.control("POST", "faults", {{"endpoint", "gifts/presence-vip"}, {"reply", reply}});
             stage.enterRoom();
             for (const auto &each : std::as_const(honoured)) {
                 // The identity is built from the same user_id as the entry, so user 21 joins as
                 // user_21_77. If the two differed, the arriving person would not be the one on
                 // the honoured list.
                 stage.media().addParticipant(
                     {.identity = QString("user_%1_77").arg(each.toObject()["user_id"].toInt()),
                      .name = each.toObject()["display_name"].toString()});
             }
             stage.walk.pass(1s);
         }},
    };
}

// What the whole room does together

static void answer(const Stage &stage, const QString &call, QJsonObject reply)
{
    // The reply is taken by value, so the caller's object stays as it was. Even an empty reply
    // becomes {"success": true}, and a "success" given by the caller would be overwritten. The
    // same call may be answered again later in a scene, as get_question is in playQuiz(), which
    // counts on the newer reply.
    reply.insert("success", true);
    stage.service.control("POST", "faults", {{"endpoint", "competition/" + call}, {"reply", reply}});
}

// The message carries nothing but its type, so whatever the app is to show must come from the
// service: call answer() first and tell() after. Each call also moves the clock on by a second,
// which adds up when it is repeated.
static void tell(const Stage &stage, const QString &type)
{
    stage.walk.clock.advance(1s);
    stage.media().receive({{"type", type}}, "competition");
}

// Takes a member through a quiz from the countdown to the winner. Each stage first changes what
// the service answers and then announces the stage, so swapping an answer() and its tell() would
// show the stage before.
static void playQuiz(Stage &stage)
{
    stage.enterAsMember();
    answer(stage, "join", {});
    // Succeeds without holding a question, which keeps the loading text up after the countdown
    // until a real question is set further down.
    answer(stage, "get_question", {});
    answer(stage, "submit_answer", {{"total_score", 1240}});
    const QJsonObject quiz{{"id", 900},
                           {"status", "active"},
                           {"auto_status", "running"},
                           {"question_language", stage.look.locale},
                           {"admin_name", longest}};
    answer(stage, "current", {{"competition", quiz}});
    tell(stage, "question_countdown");
    stage.see("competition.get_ready");
    stage.picture("ready");
    stage.walk.clock.advance(3s);
    stage.see("competition.loading_question");
    stage.picture("loading");
    // Built only now because it takes the clock: the countdown has already moved time on, and a
    // question made at the start would be that much older.
    const QJsonObject question = longQuizQuestion(stage.look.locale, stage.walk.clock);
    answer(stage, "get_question", {{"question", question}});
    tell(stage, "question_broadcast");
    // Options are shown with their letter in front, so the text to click is the letter, a colon, a
    // space and the option.
    const QString first = "A: " + question["option_a"].toString();
    stage.walk.see(first);
    stage.picture("question");
    stage.walk.click(first);
    stage.picture("answered");
    stage.press("competition.withdraw");
    stage.picture("leave");
    // Backs out of the withdraw question, so the member is still in the quiz when the results
    // come.
    stage.walk.press(Qt::Key_Escape);
    stage.press("competition.close");
    stage.picture("closed");
    QJsonArray results, board;
    for (const QString &name : {longest, QString("Omar"), longName, QString("James")}) {
        // Read before this person is added, so it runs 0, 1, 2, 3 and is the same place in both
        // lists. Only place 1, Omar, has a wrong answer.
        const int place = int(results.size());
        results << QJsonObject{{"display_name", name}, {"is_correct", place != 1}};
        // The scores come out as 50, 40, 30 and 20, with 5, 4, 3 and 2 correct answers and ranks 1
        // to 4, so the board is already in order.
        board << QJsonObject{{"display_name", name},
                             {"total_score", 50 - 10 * place},
                             {"correct_answers", 5 - place},
                             {"rank", place + 1}};
    }
    answer(stage, "get_results", {{"question_id", 1}, {"correct_answer", "A"}, {"results", results}});
    tell(stage, "question_results");
    stage.press("competition.fab_question_results");
    stage.picture("results");
    answer(stage, "last_results", {{"competition_id", 900}, {"leaderboard", board}});
    // From here on the service names no current quiz. It has to be so before final_results is
    // told, or the app could still be given the running one.
    answer(stage, "current", {});
    tell(stage, "final_results");
    stage.see("competition.winner");
    stage.walk.clock.advance(800ms);
    stage.picture("winner");
    stage.press("competition.close");
}

// Here the service runs the quiz itself, and no replies are made up with answer(). A pause of 200
// ms brings the first question soon, and 600 seconds to answer keep it open while the pictures are
// taken.
static void hostQuiz(Stage &stage)
{
    stage.service.control("POST", "quiz", {{"pause_ms", 200}, {"answer_seconds", 600}});
    stage.enterRoom();
    stage.open("competitions");
    stage.picture("new");
    stage.press("competition.create_button");
    stage.see("competition.question_type_section");
    stage.picture("created");
    // The button shows label and value as one text, so the same two texts are put together here
    // through common.labelled. The value has to be the topic chosen at the start, general.
    stage.walk.click(stage.walk.text("common.labelled", {{"label", stage.walk.text("competition.topic_label")},
                                                         {"value", stage.walk.text("competition.topics.general")}}));
    stage.picture("topics");
    stage.press("competition.topics.history");
    stage.press("competition.start_auto");
    stage.picture("sure");
    stage.walk.press(Qt::Key_Return);
    // The question opens in the service's own time, so the broadcast is repeated at each try until
    // the withdraw button shows. Every try costs a second of the clock, which the 600 seconds
    // leave room for.
    const auto isOpen = [&] {
        tell(stage, "question_broadcast");
        return stage.walk.find(stage.walk.text("competition.withdraw")) != nullptr;
    };
    stage.walk.waitUntil(isOpen, "the first question");
    stage.picture("question");
    stage.press("competition.close");
    stage.picture("closed");
    // In a narrow room the button comes under the pointer, and its tip would be found in its place.
    QTest::mouseMove(QGuiApplication::focusWindow(), {1, 1});
    stage.press("competition.fab_admin_manage");
    stage.see("competition.end_question_now");
    stage.picture("running");
    stage.press("competition.finish_competition");
}

static void askPoll(Stage &stage)
{
    stage.enterRoom();
    stage.open("new_poll");
    stage.picture("new");
    stage.walk.type("شاي أم قهوة؟");
    // Options are numbered from 1, as in their hints. The first two fields are there from the
    // start, and the third has to be added before it can be clicked. Options 1 and 3 get the same
    // short text and option 2 the long one.
    for (int option = 1; option < 4; ++option) {
        if (option == 3)
            stage.press("poll.add_option");
        stage.walk.click(stage.walk.text("poll.option_hint", {{"n", option}}));
        stage.walk.type(option == 2 ? longText : "شاي");
    }
    stage.press("poll.duration_60s");
    stage.picture("written");
    stage.press("poll.start");
    stage.picture("announced");
    stage.walk.click("شاي");
    stage.picture("voted");
    stage.press("poll.end_early");
    stage.picture("ended");
    stage.press("poll.send_results");
    stage.walk.clock.advance(200ms);
    stage.see("poll.results_title");
    QTest::qWait(1000); // for the bars to grow
}

static void vote(Stage &stage)
{
    stage.enterAsMember();
    // With something half written, the poll is expected to announce itself through poll.is_here
    // and wait to be opened.
    stage.walk.type("I write");
    const QJsonObject poll{{"id", "a"},
                           {"question", longText},
                           {"options", QJsonArray{"Travelling", longText, "أطباق العيد", "Films"}},
                           {"allowMultiple", true},
                           {"isAnonymous", false}};
    stage.media().receive({{"type", "poll_create"}, {"poll", poll}}, "floor_control", staffMember);
    stage.see("poll.is_here");
    stage.picture("comes");
    stage.press("poll.is_here");
    stage.walk.see("Travelling");
    stage.picture("open");
    stage.walk.click("Travelling");
    // Seven voters over three options give the first 3 votes (voters 0, 3 and 6), the next two 2
    // each and the fourth none. Each has an identity of their own, so no vote stands in for
    // another.
    for (int voter = 0; voter < 7; ++voter) {
        stage.media().receive({{"type", "poll_vote"}, {"pollId", "a"}, {"optionIndex", voter % 3}}, "floor_control",
                              "guest_" + QString::number(voter));
    }
    stage.picture("chosen");
    // The poll sent above names no duration; after 71 seconds the scene expects it to have ended
    // and its results to show.
    stage.walk.clock.advance(71s);
    stage.see("poll.results_title");
    QTest::qWait(1000); // for the bars to grow
}

static void spinWheel(Stage &stage)
{
    // These numbers come back below: 5 minutes is how far the clock is moved before the wheel is
    // looked for, and 25 is the count in the winning line. Change them together.
    stage.enterAsMember({{"minutes", 5}, {"prize", 25}, {"has_challenge", true}});
    const EntryHints &hints = EntryHints::present();
    // The hints depend on answers from the service. Moving the clock before both titles are known
    // would spend the time before there is anything to show.
    const auto areKnown = [&] {
        return !hints.luckyWheel()->title().isEmpty() && !hints.talkChallenge()->title().isEmpty();
    };
    stage.walk.waitUntil(areKnown, "both hints");
    stage.walk.clock.advance(10s);
    QTest::qWait(600); // while the hints come in
    stage.picture("hints");
    stage.media().receive({{"type", "talk_mode_change"}, {"target", stage.media().self().identity}}, {}, staffMember);
    stage.see("error.talk_mode_shared");
    stage.picture("talk-mode");
    // Something half written makes the wheel announce itself with lucky_wheel.is_here; loseSpin()
    // writes nothing and finds the spin button straight away.
    stage.walk.type("I write");
    stage.walk.clock.advance(5min);
    stage.see("lucky_wheel.is_here");
    stage.picture("comes");
    stage.press("lucky_wheel.is_here");
    stage.see("lucky_wheel.spin");
    stage.picture("open");
    stage.press("lucky_wheel.spin");
    // The turn has to have begun before the clock moves, or the 6 seconds would pass without
    // turning the wheel.
    stage.walk.waitUntil([] { return LuckyWheel::present().phase() == LuckyWheel::Turning; }, "the wheel to turn");
    stage.walk.clock.advance(6s);
    stage.see("lucky_wheel.win_points_line", {{"count", 25}});
    stage.walk.pass(1s);
    stage.picture("won");
    stage.press("lucky_wheel.close");
    // Someone else's win, with 5 points rather than 25 so that its line cannot be mistaken for the
    // member's own.
    stage.media().receive({{"type", "lucky_wheel_win"}, {"prizePoints", 5}}, "floor_control", staffMember);
    stage.see("lucky_wheel.room_win_body", {{"count", 5}});
}

static void askAssistant(Stage &stage)
{
    stage.service.control("POST", "assistant", {{"ms", 1}});
    stage.enterRoom();
    stage.open("assistant");
    stage.picture("new");
    const auto ask = [&](const QString &question) {
        stage.walk.type(question);
        stage.walk.press(Qt::Key_Return);
        // Waits for the sending to end, whichever way it ends, so the same helper serves the
        // question that gets an error.
        stage.walk.waitUntil([] { return !Assistant::present().chat()->isSending(); }, "the answer");
        stage.walk.clock.advance(250ms);
    };
    ask(stage.look.locale == "ar" ? "كيف أصنع القهوة؟" : "How do I make tea?");
    // A negative turn goes back up, so the pictures answer0 to answer3 run from the end of the
    // answer towards its start.
    for (int page = 0; page < 4; ++page) {
        stage.picture(QString("answer%1").arg(page));
        stage.walk.turnWheel(-3);
    }
    // Set only after the first answer is complete, so that just the second question fails.
    stage.service.control("POST", "assistant", {{"ms", 1}, {"way", "error"}});
    ask("?");
    stage.picture("error");
    stage.walk.click("?");
}

static void playSongs(Stage &stage)
{
    stage.enterAsMember();
    stage.media().addParticipant({.identity = "music_bot_77", .metadata = R"({"bg_playing":true})"});
    stage.open("sound_library");
    stage.picture("empty");
    // The folder and the songs in it are removed when this function returns, so it has to be
    // declared outside the loop and outlive every use of the files.
    const QTemporaryDir folder;
    for (const QString &name : {longName, QString("يا مسهرني")}) {
        // This is the file the app will be given when it asks for one, so it must be set, and the
        // file written, before add_file is pressed.
        stage.walk.files.choice = folder.filePath(name + ".wav");
        // The second argument is the length in seconds: 5 is listed as 00:05 and 65 as 01:05,
        // which covers a song of more than a minute.
        writeTones(*stage.walk.files.choice, name == longName ? 5 : 65, {440});
        stage.press("user_songs.add_file");
        stage.see("user_songs.song_title");
        stage.picture("title");
        stage.press("user_songs.add");
        stage.walk.see(name == longName ? "00:05" : "01:05");
    }
    stage.walk.clock.advance(4s);
    stage.picture("songs");
    stage.passBy("user_songs.delete", "delete");
    // The library is closed to get at the microphone button and opened again once chat.mic.leave
    // shows that the member has the microphone; only then is a song played.
    stage.walk.press(Qt::Key_Escape);
    stage.press("chat.mic.ask");
    stage.see("chat.mic.leave");
    stage.open("sound_library");
    stage.press("user_songs.play");
    stage.see("user_songs.playing");
    stage.picture("playing");
    stage.walk.press(Qt::Key_Escape);
    stage.walk.clock.advance(5s);
}

static void playGames(Stage &stage)
{
    stage.enterRoom();
    stage.open("games");
    stage.press("room.drawer.games_title"); // once nothing moves any more
    QTest::qWait(1500);                     // for the page
    stage.picture("window");
    stage.press("games.minimize");
}

static void leaveQuiz(Stage &stage)
{
    stage.enterAsMember();
    // The end lies 30 seconds ahead on the test clock, in milliseconds, so the question is still
    // open after leaving and rejoining. Only option B is given, which is why "B: 2" is looked for.
    const QJsonObject question{{"question_id", 1},
                               {"question_text", "1 + 1?"},
                               {"option_b", "2"},
                               {"end_time", stage.walk.clock.msSinceEpoch() + 30'000}};
    answer(stage, "join", {});
    answer(stage, "withdraw", {});
    answer(stage, "get_question", {{"question", question}});
    const QJsonObject quiz{
        {"id", 900}, {"status", "active"}, {"auto_status", "running"}, {"question_language", stage.look.locale}};
    answer(stage, "current", {{"competition", quiz}});
    tell(stage, "competition_started");
    stage.press("competition.withdraw");
    stage.see("competition.withdraw_title");
    // The same text is pressed twice: first on the quiz itself, which asks whether to leave, and
    // now in that dialog to confirm it.
    stage.press("competition.withdraw");
    stage.press("competition.fab_active_question");
    stage.see("competition.rejoin_title");
    stage.picture("rejoin");
    stage.press("competition.rejoin_button");
    stage.walk.see("B: 2");
    // No option was clicked in this scene and the reply lists no results, so the results are
    // expected to say there was no answer.
    answer(stage, "get_results", {{"question_id", 1}, {"correct_answer", "B"}});
    tell(stage, "question_results");
    stage.press("competition.fab_question_results");
    stage.see("competition.no_answer");
}

static void meetAnothersQuiz(Stage &stage)
{
    stage.enterRoom();
    // The quiz is active but carries an admin id that is not this user's, so the competitions page
    // meets a quiz someone else runs. It is set before the page opens.
    const QJsonObject quiz{{"id", 901}, {"status", "active"}, {"admin_google_id", "x"}, {"admin_name", longest}};
    answer(stage, "current", {{"competition", quiz}});
    stage.open("competitions");
}

static void beGuest(Stage &stage)
{
    // Guests come in through goHome() and enterRoom() instead of enterAsMember(), which takes the
    // wheel's settings itself, so they are set here before entering. The 5 minutes reappear as the
    // count in the hint.
    stage.service.control("POST", "wheel", {{"minutes", 5}, {"has_challenge", false}});
    stage.goHome("guest");
    stage.walk.enterRoom("ضيف");
    // The receiver of the gift is put into the room by hand, with a name and a role, before the
    // gift dialog is opened for that identity.
    stage.media().addParticipant({.identity = staffMember, .name = "عمر الشامي", .metadata = metadataOf(roles::root)});
    stage.open("send_gift", {{"identity", staffMember}, {"name", longName}});
    stage.see("gifts.picker.guest_sign_in_message");
    stage.picture("gift");
    stage.walk.press(Qt::Key_Escape);
    stage.walk.clock.advance(10s);
    stage.see("lucky_wheel.entry_hint_guest", {{"count", 5}});
    stage.picture("hint");
    stage.walk.clock.advance(5min);
    stage.see("lucky_wheel.guest_hint");
    stage.picture("wheel");
    stage.press("lucky_wheel.guest_spin");
    stage.see("guest_prompt.subtitle_lucky_wheel");
}

static void loseSpin(Stage &stage)
{
    stage.enterAsMember({{"minutes", 5}, {"prize", 0}, {"has_challenge", false}});
    const auto isKnown = [] { return !EntryHints::present().luckyWheel()->title().isEmpty(); };
    stage.walk.waitUntil(isKnown, "the hint"); // only then does the time run
    stage.walk.clock.advance(10s);
    stage.walk.clock.advance(5min);
    stage.see("lucky_wheel.spin");
    // Both calls are lost once: the spin, and the status that could tell how it went. The first
    // press therefore ends in no_connection. By the second both answer again, and no_spin_left
    // shows that the lost spin was counted.
    for (const char *call : {"lucky_wheel/spin", "lucky_wheel/status"})
        stage.service.control("POST", "faults", {{"endpoint", call}, {"swallow", "drop"}, {"times", 1}});
    stage.press("lucky_wheel.spin");
    stage.see("lucky_wheel.no_connection");
    stage.picture("unheard");
    stage.press("lucky_wheel.spin");
    stage.see("lucky_wheel.no_spin_left");
}

static void playBadGames(Stage &stage)
{
    // The tricks must be set before the games page is opened. Changing them later needs the page
    // closed and opened again, as is done below for "end".
    stage.service.control("POST", "games", {{"tricks", "alerts"}});
    stage.enterRoom();
    stage.open("games");
    stage.walk.see("You have won! ");
    stage.picture("alert");
    // Closed directly through Games rather than by a press, so that the next open() starts with
    // the new tricks.
    Games::present().closeGamesPanel();
    stage.service.control("POST", "games", {{"tricks", "end"}});
    stage.open("games");
    stage.see("games.load_failed");
}

// The scene functions above are static and reached only through this list, so a new one does
// nothing until it is entered here under a name.
static QList<Scene> activityScenes()
{
    return {
        {"quiz-left", leaveQuiz},    {"quiz-anothers", meetAnothersQuiz},
        {"guest", beGuest},          {"wheel-lost", loseSpin},
        {"games-bad", playBadGames}, {"quiz", playQuiz},
        {"quiz-host", hostQuiz},     {"poll", askPoll},
        {"poll-vote", vote},         {"wheel", spinWheel},
        {"assistant", askAssistant}, {"my-songs", playSongs},
        {"games", playGames},
    };
}

QList<Scene> sharedScenes()
{
    return giftScenes() + activityScenes();
}
