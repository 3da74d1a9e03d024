// Profiles as they are seen and used. With TAVU_PICTURES set to a folder it saves pictures there.
#include "ProfileParts.h"
#include "base/Assets.h"
#include "support/DevService.h"
#include "support/LivePerson.h"
#include "support/Places.h"
#include "ui/Fonts.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// Omar's program. The room is played, the service is the stand-in.
struct Window : LivePerson {
    // The base class is built first, then the members below in the order of their declaration, and
    // only then this body. So the view already exists here, and the dialogs can be given its
    // content item as their host.
    Window(DevService &service, ScriptedMediaRooms &rooms, const QString &locale, bool isDark, QSize size)
        : LivePerson(service, rooms.factory(), "omar")
    {
        texts.setLocale(locale);
        settings.setDarkMode(isDark);
        // Collects what the QML engine complains about while the window lives. The test compares
        // this list with an empty one at its end, so a single binding error in one of the opened
        // profiles makes it fail.
        QObject::connect(view.engine(), &QQmlEngine::warnings, [this](const QList<QQmlError> &errors) {
            for (const QQmlError &error : errors)
                warnings << error.toString();
        });
        view.engine()->addImportPath("qrc:/qt/qml");
        view.setColor(isDark ? "#1E1E1E" : "#E3EDF7");
        view.resize(size);
        view.show();
        dialogs.setHost(view.contentItem());
        enter("عمر الشامي");
    }

    void open(int account, const QString &name)
    {
        openers.open("profile", {{"identity", QString("user_%1_101").arg(account)}, {"name", name}, {"hasProfile", true}});
    }

    // Searches what is visible now and gives null when nothing fits. Use see() for what may still
    // be loading.
    QQuickItem *find(const QString &text) const { return findIn(view.contentItem(), text); }
    void see(const QString &text) { QTRY_VERIFY2(find(text), qPrintable(text)); }
    void click(const QString &text)
    {
        see(text);
        QTest::qWait(300); // until it has come to rest
        // Looks for the item again, because the one that see() found may have been replaced or
        // moved during the wait. The click goes to its centre, converted to the window's
        // coordinates.
        const QQuickItem *item = find(text);
        QTest::mouseClick(&view, Qt::LeftButton, {}, item->mapToScene({item->width() / 2, item->height() / 2}).toPoint());
    }
    // Without the folder it returns before the wait, so ordinary runs don't lose 2.5 seconds for
    // each picture. The row's tag is part of the name, as in "profile-full-arabic.png", so the
    // rows don't overwrite each other's pictures.
    void save(const QString &name)
    {
        const QString folder = qEnvironmentVariable("TAVU_PICTURES");
        if (folder.isEmpty())
            return;
        QTest::qWait(2500);
        view.grabWindow().save(folder + "/profile-" + name + u'-' + QTest::currentDataTag() + ".png");
    }

    Theme theme{settings};
    // Has no host yet, as the view is declared further down. The constructor's body sets it.
    Dialogs dialogs{nullptr};
    const Ui ui{clock, texts, dialogs, notices, openers, navigator}; // real dialogs, in place of the person's
    // Must stand before the pictures, which take its path. It is also destroyed after them, and
    // removes the folder then.
    QTemporaryDir folder;
    Pictures pictures{http, clock, folder.path(), addresses.serviceOrigin()};
    ProfileParts parts{*this};
    QStringList warnings;
    // Stands last so that it is destroyed first, while what its QML uses and the list of warnings
    // still exist.
    QQuickView view;

private:
    // Goes through the tree depth first, and the last match wins. When a button and the label
    // inside it both have the text, the label is returned. A hidden item ends the search in its
    // branch, as its children are hidden with it.
    static QQuickItem *findIn(QQuickItem *item, const QString &text)
    {
        if (!item->isVisible())
            return nullptr;
        QQuickItem *found = item->property("text").toString() == text ? item : nullptr;
        for (QQuickItem *child : item->childItems()) {
            if (QQuickItem *inner = findIn(child, text))
                found = inner;
        }
        return found;
    }
};

} // namespace

class ProfileViewsTest : public QObject
{
    Q_OBJECT

public:
    // Qt Test calls this before it creates the application. The choice of renderer has to be made
    // before the first window exists, and the offscreen platform is given the software renderer,
    // which needs no graphics card.
    static void initMain()
    {
        if (qEnvironmentVariable("QT_QPA_PLATFORM") == "offscreen")
            QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    }

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        fonts::loadAppFont();
    }

    // Each row runs the whole tour below with a window of its own. Together they cover three
    // languages, both colour schemes and two sizes.
    void showsAllKinds_data()
    {
        QTest::addColumn<QString>("locale");
        QTest::addColumn<bool>("isDark");
        QTest::addColumn<QSize>("size");
        QTest::newRow("arabic") << "ar" << false << QSize(1280, 720);
        QTest::newRow("english-dark") << "en" << true << QSize(1280, 720);
        QTest::newRow("french-small") << "fr" << false << QSize(800, 600);
    }
    void showsAllKinds()
    {
        QFETCH(QString, locale);
        QFETCH(bool, isDark);
        QFETCH(QSize, size);
        DevService service;
        ScriptedMediaRooms rooms{.guest = MediaParticipant()};
        Window window(service, rooms, locale, isDark, size);
        const auto text = [&](const char *key) { return window.texts.text(QString("profile.view.") + key); };
        window.open(1201, "ليلى");
        window.see(text("my_message"));
        window.save("full");
        window.click(text("tab_info"));
        window.see(window.texts.text("profile.field.real_name"));
        window.save("info");
        window.click(text("tab_photos"));
        window.see("مكتبتي الصغيرة");
        window.save("photos");
        window.click("البحر عند الغروب، والناس يعودون إلى بيوتهم");
        window.see("ما أجملها! أين هذا المكان؟");
        window.save("photo");
        // Escape has to close the photo alone. The library's title is visible again only if the
        // profile and its photos tab are still open behind it.
        QTest::keyClick(&window.view, Qt::Key_Escape);
        window.see("مكتبتي الصغيرة");

        window.open(1202, "عمر الشامي");
        window.see("·");
        window.save("own");
        window.open(5003, "سلمان القحطاني");
        window.see(text("no_message"));
        window.save("bare");
        window.open(5001, "أبو فيصل");
        window.see("أهلاً بكم في بيتكم.");
        window.click(text("tab_info"));
        window.save("long-name");
        window.open(5005, "قمر");
        window.see(text("no_message"));
        window.save("marked");
        window.open(5010, "سارة");
        window.see(text("not_found"));
        window.save("expired");
        // Checked once at the end, so that these two lists speak for all the profiles opened
        // above.
        QCOMPARE(window.warnings, QStringList());
        QCOMPARE(service.problems(), QJsonArray());
    }
};

QTEST_MAIN(ProfileViewsTest)
#include "test_profile_views.moc"
