// Prints how long the program takes for a chat message while a large gift covers the room and while none does, and how
// much memory is left taken after two hundred gifts.
#include "chat/ChatStage.h"
#include "gifts/GiftPicker.h"
#include "gifts/Gifts.h"
#include "support/Wait.h"

#include <QElapsedTimer>
#include <QGuiApplication>

#include <cstdio>
#include <malloc.h>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {

// Ten seconds of twenty stars that turn.
QByteArray lottie()
{
    // Every layer ends in a comma so that the next can follow it. Each star starts 9 degrees
    // further than the one before, from 0 for the first to 171 for the last, and all reach 1800
    // degrees at frame 300.
    QByteArray layers;
    for (int i = 0; i < 20; ++i) {
        layers +=
            R"({"ty":4,"ip":0,"op":300,"st":0,"ks":{"o":{"a":0,"k":60},"p":{"a":0,"k":[200,200]},"a":{"a":0,"k":[0,0]},)"
            R"("s":{"a":0,"k":[100,100]},"r":{"a":1,"k":[{"t":0,"s":[)" +
            QByteArray::number(9 * i) +
            R"(],"i":{"x":[1],"y":[1]},"o":{"x":[0],"y":[0]}},{"t":300,"s":[1800]}]}},"shapes":[{"ty":"sr","sy":1,)"
            R"("p":{"a":0,"k":[0,0]},"r":{"a":0,"k":0},"pt":{"a":0,"k":9},"or":{"a":0,"k":190},"ir":{"a":0,"k":90},)"
            R"("os":{"a":0,"k":0},"is":{"a":0,"k":0}},{"ty":"fl","c":{"a":0,"k":[1,0.7,0.2,1]},"o":{"a":0,"k":100}}]},)";
    }
    // JSON allows no comma after the last element, so the last layer's comma is taken off.
    layers.chop(1);
    return R"({"v":"5.5.7","fr":30,"ip":0,"op":300,"w":400,"h":400,"assets":[],"layers":[)" + layers + "]}";
}

struct Stage : ChatStage {
    Stage()
    {
        // The capture copies the earlier answer before the assignment replaces it. Without the
        // copy, the function would call itself for each request that isn't for a ".json" file.
        world.http.answer = [api = world.http.answer](const HttpRequest &request) {
            return request.address.path().endsWith(".json") ? HttpReply{.status = 200, .body = lottie()} : api(request);
        };
        const QJsonObject gift{{"id", 1}, {"animation_size", "large"}, {"anim_large_url", "https://x.test/a.json"}};
        world.replies["catalog"] = {{"success", true}, {"gifts", QJsonArray{gift}}};
        // The reply must be in place before this fetch asks for it. The gift has the id 1, which
        // give() names.
        wait(catalog.fetchGiftCatalog(GiftCatalog::Newest));
        show();
        QQmlComponent component(view.engine());
        component.setData(
            "import QtQuick\nimport Tavu.Chat\nimport Tavu.Ui\n"
            "RoomLayer { anchors.fill: parent; content: (parent as ChatPanel).messages; composerHeight: 60;"
            "            source: 'qrc:/qt/qml/Tavu/Gifts/GiftCelebrationOverlay.qml' }",
            {});
        // The parent is given as an initial property because the bindings to the anchors and to
        // the content read it.
        QObject *layer = component.createWithInitialProperties({{"parent", QVariant::fromValue(view.rootObject())}});
        if (!layer)
            qFatal("%s", qPrintable(component.errorString()));
        // The parent property above places the layer on the screen but doesn't own it. This makes
        // the root object delete it.
        layer->setParent(view.rootObject());
    }

    void give()
    {
        // Each gift gets a transaction number of its own, so that no two of them look like the
        // same one.
        world.media().receive({{"type", "gift_sent"}, {"gift_id", 1}, {"transaction_id", ++transaction}}, "gift", ali);
    }

    void pass(Clock::Duration time, Clock::Duration step = 33ms)
    {
        // Moves the world's clock in steps and lets events run after each. Four seconds take 122
        // steps of 33 ms but little more than half a second of real time.
        for (; time > 0ms; time -= step) {
            world.clock.advance(step);
            QTest::qWait(5);
        }
    }

    // The time from a message's arrival until it is on the screen: the median of many.
    double messageCost()
    {
        QList<double> costs;
        for (int i = 0; i < 150; ++i) {
            // The clock moves on by a frame before each message, outside the measured time.
            world.clock.advance(33ms);
            QTest::qWait(5);
            QElapsedTimer timer;
            timer.start();
            world.room.chatLog()->append(
                {.id = ++lastId, .senderLabel = "علي", .text = "مساء الخير", .senderIdentity = ali});
            QCoreApplication::processEvents();
            // Grabbing the window draws it at once, so that the cost includes the drawing.
            view.grabWindow();
            costs << timer.nsecsElapsed() / 1e6;
        }
        std::ranges::sort(costs);
        return costs[costs.size() / 2];
    }

    int transaction = 0;
    // Members are built in this order, and each takes references to earlier ones, so the order
    // matters.
    GiftCatalog catalog{world.clock, world.api};
    GiftWallet wallet{world.api, world.session, catalog};
    GiftNeeds giftNeeds{ui, world.api, world.session, world.preferences, links};
    GiftSending sending{giftNeeds, wallet, world.room};
    Gifts gifts{ui, pictures, catalog, wallet, sending, world.room};
};

double megabytes()
{
    // Gives freed heap memory back to the system, as it would otherwise still count as resident.
    malloc_trim(0);
    QFile file("/proc/self/statm");
    file.open(QFile::ReadOnly);
    // The second field is the number of resident pages: 50000 pages of 4096 bytes are 204.8 MB.
    return file.readAll().split(' ')[1].toDouble() * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

} // namespace

int main(int argc, char *argv[])
{
    QGuiApplication program(argc, argv);
    assets::setFolder(places::assets());
    Stage stage;
    stage.messageCost(); // warms up
    const double without = stage.messageCost();
    stage.give();
    stage.pass(4s);
    if (stage.gifts.celebrations()->phase() != Celebrations::Animation)
        qFatal("the gift isn't there");
    // The 150 messages move the clock by 4.95 s. With the 4 s before, that stays within the ten
    // seconds of the animation.
    const double during = stage.messageCost();
    std::printf("a message: %.1f ms, during a gift %.1f ms, ratio %.2f\n", without, during, during / without);
    std::fflush(stdout);

    for (int gift = 1; gift <= 200; ++gift) {
        // Fifteen seconds are longer than the animation, so one gift is over before the next
        // comes.
        stage.pass(15s, 500ms);
        stage.give();
        // The recorded requests would otherwise grow with each gift and look like memory that the
        // gifts keep.
        stage.world.http.requests.clear();
        if (gift == 10 || gift == 100 || gift == 200)
            std::printf("memory after %d gifts: %.0f MB\n", gift, megabytes());
    }
}
