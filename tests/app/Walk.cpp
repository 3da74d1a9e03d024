#include "Walk.h"
#include "support/Items.h"
#include "support/Places.h"
#include "support/SignedIn.h"

#include <QTest>

namespace {

QString textOf(const QQuickItem &item)
{
    return item.property("text").toString();
}

bool isOpaque(const QQuickItem *item)
{
    for (; item; item = item->parentItem()) {
        if (item->opacity() < 0.99)
            return false;
    }
    return true;
}

enum class Fading { Skipped, Included }; // what is only half visible, as it comes or goes

// Searches in the order in which items are painted, so the last one that fits lies on top.
QQuickItem *findIn(QQuickItem &item, const QString &text, Fading fading = Fading::Skipped)
{
    if (!item.isVisible())
        return nullptr;
    QQuickItem *found = textOf(item) == text && (fading == Fading::Included || isOpaque(&item)) ? &item : nullptr;
    QList<QQuickItem *> children = item.childItems();
    std::ranges::stable_sort(children, {}, &QQuickItem::z);
    for (QQuickItem *child : std::as_const(children)) {
        if (QQuickItem *inner = findIn(*child, text, fading))
            found = inner;
    }
    return found;
}

bool isOverlay(const QQuickItem *item)
{
    return item->inherits("QQuickOverlay");
}

// Returns the open dialogs and menus, and the dark layers below them.
QList<QQuickItem *> visiblePopups(const QQuickItem &window)
{
    const QList<QQuickItem *> layers = window.childItems();
    const auto overlay = std::find_if(layers.begin(), layers.end(), isOverlay);
    QList<QQuickItem *> popups = overlay == layers.end() ? QList<QQuickItem *>() : (*overlay)->childItems();
    popups.removeIf([](const QQuickItem *each) { return !each->isVisible(); });
    return popups;
}

// While a popup opens or closes, it keeps keys and clicks from everything else.
bool hasMovingPopup(const QQuickItem &window)
{
    const QList<QQuickItem *> popups = visiblePopups(window);
    return std::any_of(popups.begin(), popups.end(), [](const QQuickItem *each) {
        const QObject *popup = each->parent();
        return popup && popup->inherits("QQuickPopup") && !popup->property("opened").toBool();
    });
}

// Whether a dialog covers the item and takes its clicks. It does so even while it fades out.
bool isBehindDialog(const QQuickItem *item, const QQuickItem &window)
{
    for (const QQuickItem *above = item; above; above = above->parentItem()) {
        if (isOverlay(above))
            return false;
    }
    const QList<QQuickItem *> popups = visiblePopups(window);
    return std::any_of(popups.begin(), popups.end(),
                       [&](const QQuickItem *each) { return each->size() == window.size(); });
}

QPointF middleOf(const QQuickItem *item)
{
    return item->mapToScene({item->width() / 2, item->height() / 2});
}

// Whether the item's page is still moving. Such a page takes no clicks.
bool isOnMovingPage(const QQuickItem *item)
{
    while (item && !item->inherits("QQuickStackView"))
        item = item->parentItem();
    return item && item->property("busy").toBool();
}

} // namespace

void Walk::beHereBefore(const Look &look)
{
    preferences.write("terms_accepted", true);
    preferences.write("app_language_selected", true);
    preferences.write("locale", look.locale);
    preferences.write("chat_dark_mode", look.isDark);
    m_windowSize = look.windowSize;
}

qint64 Walk::beSignedIn(const Look &look, const QString &account)
{
    beHereBefore(look);
    SecureSessionStore store(clock, secureStorage, preferences);
    return storeSession(store, m_service, account);
}

void Walk::start(const QStringList &arguments)
{
    end();
    m_hasEnded = false;
    // Views that act on what is gone, or that chase their own tail, tell only the log.
    QTest::failOnWarning(QRegularExpression(R"(^qrc:\S+\.qml:\d)"));
    m_view = std::make_unique<QQuickView>();
    m_view->setResizeMode(QQuickView::SizeRootObjectToView);
    m_view->resize(m_windowSize);
    m_messenger = std::make_unique<Messenger>();
    const Application::Start start{*m_view, *m_messenger, places::data(), arguments};
    m_application =
        std::make_unique<TavuApplication>(start, Platform{
                                                     .clock = clock,
                                                     .preferences = preferences,
                                                     .secureStorage = secureStorage,
                                                     .http = http,
                                                     .launcher = browser,
                                                     .cacheFolder = m_cache.path(),
                                                     .dataFolder = m_cache.path(),
                                                     .soundPlayer = soundPlayer,
                                                     .makeMediaRoom = makeMediaRoom,
                                                     .mediaDevices = mediaDevices,
                                                     .filePicker = files,
                                                     .voiceRecorder = voiceRecorder,
                                                     .makeAudioPlayer = makeAudioPlayer,
                                                     .bringToFront = [this](QWindow &) { ++m_timesInFront; },
                                                     .settings = standInSettings(m_service.origin()),
                                                     .endProcess = [this] { m_hasEnded = true; },
                                                 });
    m_view->show();
    m_view->requestActivate();
}

qint64 Walk::startSignedIn(const Look &look, const QString &account)
{
    const qint64 id = beSignedIn(look, account);
    start();
    clock.advance(std::chrono::seconds(1));
    return id;
}

void Walk::changeAccount(const QString &account)
{
    const SignInPorts ports;
    Openers::present().open("sign_out");
    click(text("login.auth.logout_action"));
    click(text("login.auth.login_button"));
    browser.choice = "account=" + account;
    click("Google");
    seeNoMore(text("login.auth.login_button"));
}

void Walk::end()
{
    // The web engine deletes its pages some time after they were closed, and needs their profile until then.
    if (m_application && Games::present().isOpen()) {
        Games::present().closeGamesPanel();
        QTest::qWait(300);
    }
    // Rows that have left a list are deleted a little later, and their pictures still need the network.
    if (m_view) {
        m_view->setSource({});
        QTest::qWait(0);
    }
    m_application.reset();
    m_view.reset();
    m_messenger.reset();
}

void Walk::openLink(const QString &link)
{
    const codec::Bytes call = codec::encodeCall({"onDeepLink", link.toStdString()});
    m_messenger->callFromHost("tavuapp/deeplink", call.data(), call.size(), nullptr, nullptr);
}

void Walk::closeWindow()
{
    tellLifecycle("onWindowCloseRequested");
}

void Walk::endSession()
{
    tellLifecycle("onSessionEnding");
}

void Walk::tellLifecycle(const char *event)
{
    const codec::Bytes call = codec::encodeCall({event, {}});
    m_messenger->callFromHost("tavuapp/lifecycle", call.data(), call.size(), nullptr, nullptr);
}

void Walk::waitUntil(const std::function<bool()> &condition, const QString &what)
{
    const Deadline limit;
    const QDeadlineTimer usual(10'000);
    while (!condition()) {
        if (limit.hasExpired()) {
            save("failed");
            throw std::runtime_error("waited in vain for: " + what.toStdString());
        }
        QTest::qWait(3);
        // On a busy machine connections break. The program only repairs that when its time goes on.
        if (usual.hasExpired())
            clock.advance(std::chrono::milliseconds(10));
    }
}

QQuickItem *Walk::find(const QString &text) const
{
    return findIn(*m_view->contentItem(), text);
}

bool Walk::shows(const QString &part) const
{
    return findItem(m_view->contentItem(),
                    [&](QQuickItem *item) { return item->isVisible() && textOf(*item).contains(part); });
}

void Walk::see(const QString &text)
{
    waitUntil([&] { return find(text); }, text);
}

void Walk::seeInTime(const QString &text)
{
    const auto isComing = [&] {
        const bool isThere = findIn(*m_view->contentItem(), text, Fading::Included);
        if (!isThere)
            clock.advance(std::chrono::milliseconds(50));
        return isThere;
    };
    waitUntil(isComing, text);
    see(text);
}

void Walk::pass(Clock::Duration time)
{
    using namespace std::chrono_literals;
    for (; time > 0ms; time -= 33ms) {
        clock.advance(33ms);
        QTest::qWait(10);
    }
}

void Walk::seeNoMore(const QString &text)
{
    waitUntil([&] { return !find(text); }, text + " to disappear");
}

void Walk::turnWheel(int notches)
{
    turnWheel(m_view->contentItem()->boundingRect().center(), notches);
}

void Walk::turnWheel(const QPointF &place, int notches)
{
    QWheelEvent turn(place, m_view->mapToGlobal(place), {}, {0, -120 * notches}, Qt::NoButton, Qt::NoModifier,
                     Qt::NoScrollPhase, false);
    // Lists ignore a second turn of the wheel with the same time.
    turn.setTimestamp(QDeadlineTimer::current().deadline());
    QCoreApplication::sendEvent(m_view.get(), &turn);
}

// What brings an item nearer that a list around it hides
std::optional<Walk::Turn> Walk::turnTo(const QQuickItem *item)
{
    for (const QQuickItem *list = item->parentItem(); list; list = list->parentItem()) {
        const double place = item->mapToItem(list, {0, item->height() / 2}).y();
        if (!list->inherits("QQuickFlickable") || (place >= 0 && place < list->height()))
            continue;
        return Turn{list->mapToScene(list->boundingRect().center()), place < 0 ? -1 : 1};
    }
    return std::nullopt;
}

void Walk::click(const QString &text, int times)
{
    // An item that still moves can't be clicked. It rests when two frames, some time apart, show it in the same place.
    // On a slow machine a frame can be late, so all animations must have taken a step in between.
    QDeadlineTimer next(0);
    bool isDrawn = false;
    const QObject context;
    QObject::connect(m_view.get(), &QQuickWindow::frameSwapped, &context, [&] { isDrawn = true; });
    QPointF before;
    QPointF center;
    std::optional<Turn> latest;
    const auto isAtRest = [&] {
        m_view->update();
        if (!next.hasExpired() || !std::exchange(isDrawn, false))
            return false;
        next.setRemainingTime(20);
        const QQuickItem &window = *m_view->contentItem();
        const QQuickItem *item = find(text);
        if (!item && latest) // it has scrolled by
            turnWheel(latest->place, -latest->notches);
        if (!item || !item->isEnabled() || hasMovingPopup(window) || isBehindDialog(item, window) ||
            isOnMovingPage(item))
            return false;
        before = std::exchange(center, middleOf(item));
        if (before != center)
            return false;
        if (const auto turn = turnTo(item)) {
            latest = turn;
            turnWheel(turn->place, turn->notches);
            return false;
        }
        if (!window.contains(center))
            return false;
        QCoreApplication::processEvents();
        item = find(text);
        return item && middleOf(item) == center;
    };
    waitUntil(isAtRest, text);
    clickAt(center, times);
}

void Walk::clickAt(const QPointF &place, int times)
{
    waitUntil([&] { return !hasMovingPopup(*m_view->contentItem()); }, "what opens or closes");
    // He has seen what is there: nothing has come into the place of his last click just now, nor has a dialog opened.
    QTest::lastMouseTimestamp += 1500;
    if (!visiblePopups(*m_view->contentItem()).isEmpty()) {
        seeNextPictures(); // it may still grow with what has just come
        clock.advance(std::chrono::milliseconds(400));
    }
    // A switch goes back with the second press, so they have learned to press it once.
    const bool isSwitch = Pointer::costsNothing(Pointer::itemAt(*m_view->contentItem(), place, Qt::LeftButton));
    const bool isTwice = !isSwitch && (times == 2 || preferences.text("locale") == QString("ar") ||
                                       qEnvironmentVariableIsSet("TAVU_DOUBLE_CLICKS"));
    QTest::mouseClick(m_view.get(), Qt::LeftButton, {}, place.toPoint());
    if (!isTwice || !m_view)
        return;
    // The second press hits whatever the first one has opened in this place, so that must be drawn before.
    seeNextPictures();
    // By default, Qt Test sends clicks too far apart for a double click.
    QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval - 100;
    QTest::mouseClick(m_view.get(), Qt::LeftButton, {}, place.toPoint());
}

void Walk::seeNextPictures()
{
    int drawn = 0;
    const QObject context;
    QObject::connect(m_view.get(), &QQuickWindow::frameSwapped, &context, [&] { ++drawn; });
    const auto isDrawn = [&] {
        m_view->update();
        return drawn >= 2;
    };
    waitUntil(isDrawn, "the next pictures");
}

QString Walk::text(const QString &key, const QVariantMap &values) const
{
    return Translations::present().text(key, values);
}

void Walk::press(Qt::Key key, Qt::KeyboardModifiers with)
{
    const auto isListening = [&] { return m_view->isActive() && !hasMovingPopup(*m_view->contentItem()); };
    waitUntil(isListening, "the keyboard");
    clock.advance(std::chrono::seconds(1)); // he has read what has come: the program takes no key before
    QTest::keyClick(m_view.get(), key, with);
}

void Walk::type(const QString &text)
{
    const auto isField = [](const QQuickItem *item) {
        return item && (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit"));
    };
    waitUntil([&] { return isField(m_view->activeFocusItem()); }, "a field to type in");
    if (std::exchange(m_field, m_view->activeFocusItem()) != m_view->activeFocusItem())
        clock.advance(std::chrono::seconds(1)); // he looks before he writes elsewhere
    for (const QChar character : text)
        QTest::sendKeyEvent(QTest::Click, m_view.get(), Qt::Key_unknown, QString(character), Qt::NoModifier);
}

void Walk::writeOn(const QString &text)
{
    for (const QChar letter : text) {
        const bool isEnter = letter == u'\n';
        const int key = isEnter ? Qt::Key_Return : letter == u' ' ? Qt::Key_Space : Qt::Key_unknown;
        QTest::sendKeyEvent(QTest::Click, m_view.get(), Qt::Key(key), isEnter ? QString() : QString(letter), {});
    }
}

void Walk::enterRoom(const QString &name)
{
    click("ديوان القصيد");
    see(text("login.profile.name_hint"));
    type(name);
    save("enter");
    press(Qt::Key_Return);
    see(text("room.menu.tooltip"));
}

void Walk::enterRoomAndOpenOmarsMenu()
{
    enterRoom();
    mediaRooms.last()->addParticipant({.identity = "user_1202_77", .name = "عمر الشامي"});
    click("عمر الشامي");
}

void Walk::save(const QString &name)
{
    const QString folder = qEnvironmentVariable("TAVU_PICTURES");
    if (folder.isEmpty())
        return;
    const QString row = QTest::currentDataTag();
    // A popup that never comes to rest is in the picture, too.
    (void)QTest::qWaitFor([&] { return !hasMovingPopup(*m_view->contentItem()); });
    QTest::qWait(400); // until all movements have ended
    m_view->grabWindow().save(folder + u'/' + name + (row.isEmpty() ? QString() : u'-' + row) + ".png");
}
