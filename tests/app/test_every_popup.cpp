// Somebody writes on without looking while each dialog, sheet, panel and menu of the program opens. His letters stay
// together in the field where he has begun, or reach nobody, and answer nothing. A kind of popup that opens in none of the
// scenes below makes it fail.
#include "WalkFixture.h"
#include "screens.h"

#include <QDirIterator>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// Rows for takesNoLetter are picked from the walk's scenes by these names. A name that matches no
// scene gives no row and no error, so a mistyped one shows only if leavesNoneOut then misses its
// popup.
const QStringList scenes{"about",
                         "assistant",
                         "announced",
                         "camera-dialog",
                         "camera-requests",
                         "camera-viewers",
                         "chat_photo-preview",
                         "color",
                         "delete-account",
                         "drawer",
                         "enter-avatars",
                         "enter-saved-names",
                         "exit",
                         "files",
                         "gift-picker",
                         "guest",
                         "home-menu",
                         "leave",
                         "message-pointer-menu",
                         "message-reaction",
                         "more",
                         "my-songs",
                         "panel-members",
                         "panel-master",
                         "panel-mutes",
                         "picture",
                         "points_agent",
                         "poll",
                         "private-chat-refused",
                         "profile-followers",
                         "profile_editor-background",
                         "profile_editor-picture",
                         "public_message",
                         "put-out",
                         "quiz-anothers",
                         "rating",
                         "reactors",
                         "redemption",
                         "refused-name-wants-account",
                         "refused-too-often",
                         "room_status",
                         "saved_messages",
                         "settings",
                         "showcase-new",
                         "sign-in",
                         "sign-out",
                         "staff-acts",
                         "staff-tools",
                         "stage-stuck",
                         "sticker-save",
                         "supporters-failed",
                         "voice_note-speaks",
                         "warning"};

// The views that are popups: those whose root is one, also by way of another of our views.
QStringList popupViews()
{
    // Matches only at the start of a line, so imports in small letters and indented children are
    // passed over. "T.Popup {" in the first column gives "T.Popup".
    static const QRegularExpression root(R"(^([A-Z][\w.]*) \{)", QRegularExpression::MultilineOption);
    QMap<QString, QString> roots;
    for (QDirIterator files(":/qt/qml/Tavu", {"*.qml"}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        QFile file(files.next());
        if (file.open(QFile::ReadOnly))
            roots[files.fileInfo().baseName()] = root.match(QString::fromUtf8(file.readAll())).captured(1);
    }
    QStringList popups;
    for (const QString &view : roots.keys()) {
        // Follows the roots from view to view until a name is none of ours. If A's root is B and
        // B's root is T.Menu, A goes by B to T.Menu and counts as a popup.
        QString base = view;
        while (roots.contains(base))
            base = roots[base];
        if (QStringList{"T.Popup", "T.Menu", "T.Drawer"}.contains(base))
            popups << view;
    }
    return popups;
}

QString nameOf(const QMetaObject *kind)
{
    // The engine names the classes it makes for QML types after them, with an ending:
    // "Sheet_QMLTYPE_12" becomes "Sheet". Names without such an ending stay whole, so the results
    // can be compared with the views' file names.
    return QString(kind->className()).section("_QML", 0, 0);
}

using Texts = QHash<QQuickItem *, QString>;

void readFields(QQuickItem &item, Texts &texts)
{
    // The classes of the fields are private to Qt Quick, so they are recognised by name and read
    // by property.
    if (item.inherits("QQuickTextInput") || item.inherits("QQuickTextEdit"))
        texts.insert(&item, item.property("text").toString());
    const QList<QQuickItem *> children = item.childItems();
    for (QQuickItem *child : children)
        readFields(*child, texts);
}

// He begins just before a popup opens, writes on while it comes in, and then takes all of it back.
class Writer : public QObject
{
public:
    explicit Writer(Walk &walk) : m_walk(walk)
    {
        // He learns of the window when it gets the focus, so he must be there before the scene is
        // played.
        connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, &Writer::watch);
    }

    QSet<QString> kinds; // that have opened
    QStringList faults;

private:
    void watch(QWindow *window)
    {
        auto *view = qobject_cast<QQuickView *>(window);
        if (!view || view == m_window)
            return;
        m_window = view;
        QQmlComponent asking(view->engine()); // the window has its layer for popups only when somebody asks for it
        asking.setData("import QtQuick; import QtQuick.Templates; Item { property Item popups: Overlay.overlay }", {});
        m_asker.reset(qobject_cast<QQuickItem *>(asking.create()));
        // Overlay.overlay is null as long as the item is in no window, so the property may be read
        // only after this.
        m_asker->setParentItem(view->contentItem());
        const auto *layer = m_asker->property("popups").value<QQuickItem *>();
        connect(layer, &QQuickItem::childrenChanged, this, [this, layer] { findOpening(layer->childItems()); });
    }

    void findOpening(const QList<QQuickItem *> &layers)
    {
        // The new set is stored before any key is sent, because a key may open or close something
        // and so lead back here. A popup that has left the layer and returns counts as opening
        // again.
        const QSet<QQuickItem *> before = std::exchange(m_layers, {layers.begin(), layers.end()});
        for (QQuickItem *layer : layers) {
            // This is the owner of the object, not the item it is shown in. A shade that no popup
            // owns is left out here.
            QObject *popup = layer->parent();
            if (!before.contains(layer) && popup && popup->inherits("QQuickPopup") && !popup->inherits("QQuickToolTip"))
                begin(popup);
        }
    }

    void begin(QObject *popup)
    {
        // The classes above it are noted too: a popup made from another of our views counts for
        // both. This comes before the return below, so that a popup opening together with another
        // is still noted.
        for (const QMetaObject *kind = popup->metaObject(); kind; kind = kind->superClass())
            kinds << nameOf(kind);
        if (m_popup)
            return; // he is at it already
        m_popup = popup;
        // If the walk's clock has moved by the time goOn runs, the scene has gone on and the popup
        // is left alone.
        m_since = m_walk.clock.elapsed();
        m_before = fields();
        m_written.clear();
        // The space would press a button that has the focus, and q is the letter that check looks
        // for in new fields.
        write("1 q");
        m_field = nullptr;
        const Texts now = fields();
        // His field is the one whose text has changed through these keys. If none has, m_field
        // stays null and the letters must have reached nobody.
        for (auto [field, text] : now.asKeyValueRange()) {
            if (m_before.contains(field) && m_before[field] != text)
                m_field = field;
        }
        // Queued, so that the call which is opening the popup can finish before he writes on.
        QMetaObject::invokeMethod(this, &Writer::goOn, Qt::QueuedConnection);
    }

    void goOn()
    {
        const QPointer<QObject> popup = std::exchange(m_popup, nullptr);
        if (!popup || m_walk.clock.elapsed() != m_since) { // it was for a moment only, or he has made a pause
            // The old text is put back directly, since Backspace would go to whatever has the
            // keyboard by now.
            if (m_field)
                m_field->setProperty("text", m_before[m_field]);
            return;
        }
        // With the first part this makes "1 qq z", which must stand unbroken in his field.
        write("q z");
        check(*popup);
        // Takes the six letters back one by one, and none if he had no field. m_written is already
        // empty then, so the second check wants each old field exactly as it was before.
        for (qsizetype left = std::exchange(m_written, {}).size(); left > 0 && m_field; --left)
            press(Qt::Key_Backspace);
        check(*popup);
    }

    void write(const QString &text)
    {
        // Buttons go by the code of the space key, while fields take the text. The other letters
        // have no code, only their text.
        for (const QChar letter : text)
            press(letter == u' ' ? Qt::Key_Space : Qt::Key_unknown, letter);
        m_written += text;
    }

    // Qt Test would let other things happen between two keys.
    void press(Qt::Key key, const QString &text = {}) const
    {
        // Both halves are needed, as a button answers to the space only when it is released.
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key, {}, text);
            QCoreApplication::sendEvent(m_window, &event);
        }
    }

    Texts fields() const
    {
        Texts texts;
        readFields(*m_window->contentItem(), texts);
        return texts;
    }

    void check(const QObject &popup)
    {
        const QString name = nameOf(popup.metaObject());
        if (!popup.property("visible").toBool())
            faults << name + " was closed by letters";
        const Texts now = fields();
        for (auto [field, text] : now.asKeyValueRange()) {
            // "hi" with "1 qq z" behind it leaves "hi" and passes. If only "1 q" has arrived
            // there, nothing is removed and the text differs. A field that came with the popup has
            // no earlier text to compare, so it must just be free of q; a scene that fills such a
            // field itself must therefore avoid that letter.
            const QString rest = field == m_field ? QString(text).remove(m_written) : text;
            if (m_before.contains(field) ? rest != m_before[field] : text.contains(u'q'))
                faults << name + ": \"" + text + "\" in place of \"" + m_before.value(field) + m_written + '"';
        }
    }

    Walk &m_walk;
    QPointer<QQuickView> m_window;
    std::unique_ptr<QQuickItem> m_asker;
    QSet<QQuickItem *> m_layers; // the popups, and the shades below them
    QPointer<QObject> m_popup; // which is opening
    Clock::Duration m_since{};
    Texts m_before;
    QPointer<QQuickItem> m_field; // where he writes, if anywhere
    QString m_written;
};

} // namespace

// Each scene is a row of takesNoLetter, and m_kinds gathers over all rows what has opened.
// leavesNoneOut needs that sum, so it must stay behind takesNoLetter and fails when it is run
// alone.
class EveryPopupTest : public WalkFixture
{
    Q_OBJECT

public:
    EveryPopupTest() : WalkFixture({"--company"}) {}

private:
    QSet<QString> m_kinds;

private Q_SLOTS:
    void takesNoLetter_data()
    {
        QTest::addColumn<Scene>("scene");
        for (const Scene &scene : peopleScenes() + staffScenes() + sharedScenes()) {
            if (scenes.contains(scene.name))
                QTest::newRow(qPrintable(scene.name)) << scene;
        }
    }
    void takesNoLetter()
    {
        QFETCH(const Scene, scene);
        Walk walk(m_service);
        Writer writer(walk);
        const Look look;
        // Wherever the scene calls this, real time passes with the event loop running, so that
        // goOn gets its turn.
        Stage stage{m_service, walk, look, [](const QString &) { QTest::qWait(300); }};
        scene.play(stage);
        // Lets him finish with a popup that opened last, before his faults are read.
        QTest::qWait(300);
        m_kinds += writer.kinds;
        QVERIFY2(writer.faults.isEmpty(), qPrintable(writer.faults.join('\n')));
    }

    void leavesNoneOut()
    {
        QStringList left = popupViews();
        // Without any views found, the check below would pass for nothing.
        QVERIFY(!left.isEmpty());
        left.removeIf([this](const QString &view) { return m_kinds.contains(view); });
        QVERIFY2(left.isEmpty(), qPrintable(left.join(' ')));
    }
};

QTEST_MAIN(EveryPopupTest)
#include "test_every_popup.moc"
