#include "Dialogs.h"

#include "OpenPopups.h"

#include <QDir>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQuickWindow>
#include <QScopeGuard>

#include <array>

namespace {

// The file that has the view's name, in whichever of our modules it is. No two modules have views of the same name.
QUrl viewAddress(const QString &view)
{
    const QDir modules(":/qt/qml/Tavu");
    for (const QString &module : modules.entryList(QDir::Dirs)) {
        const QString file = modules.filePath(module + u'/' + view + ".qml");
        if (QFile::exists(file))
            return QUrl("qrc" + file);
    }
    return {};
}

class OpenDialog : public QObject
{
    Q_OBJECT

public:
    explicit OpenDialog(QObject *view) : m_view(view)
    {
        connect(view, SIGNAL(answered(QVariant)), SLOT(answer(QVariant)));
        connect(view, SIGNAL(closed()), SLOT(dismiss()));
        QMetaObject::invokeMethod(view, "open");
    }
    ~OpenDialog() override
    {
        if (!m_view)
            return;
        disconnect(m_view, nullptr, this, nullptr);
        // The view is deleted when it has faded out.
        connect(m_view, SIGNAL(closed()), m_view, SLOT(deleteLater()));
        if (m_view->property("visible").toBool())
            QMetaObject::invokeMethod(m_view, "close");
        else
            m_view->deleteLater();
    }

    const Eventual<std::optional<QVariant>> answered;

public Q_SLOTS:
    void dismiss() { answered.set(std::nullopt); }

private Q_SLOTS:
    void answer(const QVariant &value) { answered.set(value); }

private:
    QPointer<QObject> m_view;
};

} // namespace

void Dialogs::watchInput(Clock &clock)
{
    m_clock = &clock;
    qApp->installEventFilter(this);
}

bool Dialogs::eventFilter(QObject *watched, QEvent *event)
{
    // Who clicks or scrolls is about to do so again, and what opens now would come between. A key that is a shortcut
    // arrives only as that.
    constexpr std::array inputs{QEvent::KeyPress, QEvent::Shortcut, QEvent::MouseButtonPress, QEvent::TouchBegin,
                                QEvent::Wheel};
    if (std::ranges::find(inputs, event->type()) != inputs.end())
        m_lastInputAt = m_clock->elapsed();
    const bool isKey = event->type() == QEvent::KeyPress;
    if (!isKey)
        return QObject::eventFilter(watched, event);
    // Without the keyboard's focus, a dialog doesn't get this key itself.
    const bool isEscape = static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape;
    const bool isForOne = isOpen() && m_openWithoutKeys == m_open.size() && m_host && watched == m_host->window();
    if (isEscape && isForOne)
        closeUpper();
    return isEscape && isForOne;
}

void Dialogs::closeUpper()
{
    QObject *upper = nullptr;
    for (QObject *view : m_host->children()) {
        if (view->inherits("QQuickPopup") && view->property("visible").toBool())
            upper = view;
    }
    if (upper && upper->property("dismissible").toBool()) // the lucky wheel can't be closed while it turns
        QMetaObject::invokeMethod(upper, "close");
}

bool Dialogs::mayOpen() const
{
    constexpr Clock::Duration pause = std::chrono::seconds(4); // after the last key, click or turn of the wheel
    constexpr Clock::Duration toRead = std::chrono::seconds(10); // for what has come by itself
    const auto isPast = [this](const std::optional<Clock::Duration> &time, Clock::Duration span) {
        return !time || m_clock->elapsed() - *time >= span;
    };
    const bool isLeftOpen = m_lastArrivalAt && isPast(m_lastArrivalAt, toRead) && !hasInputSince(*m_lastArrivalAt) &&
                            m_openWithoutKeys == m_open.size();
    if ((isOpen() && !isLeftOpen) || hasToAnswer() || isAsked() || !isPast(m_lastInputAt, pause))
        return false;
    const QQuickWindow *window = m_host ? m_host->window() : nullptr;
    if (!window)
        return true;
    const auto isOther = [this](const QQuickItem *popup) {
        const bool isDialog = popup->parent()->parent() == m_host; // these are counted above
        const bool isTip = popup->parent()->inherits("QQuickToolTip"); // stays for as long as the pointer rests there
        return !isDialog && !isTip;
    };
    // Fields of several lines hold messages: one that he has begun counts, however long ago he typed.
    const QQuickItem *field = window->activeFocusItem();
    const bool isWriting = field && field->inherits("QQuickTextEdit") && !field->property("text").toString().isEmpty();
    return !isWriting && std::ranges::none_of(OpenPopups::visibleIn(*window), isOther);
}

Dialogs::Waiting::Waiting(Dialogs &dialogs, const QString &icon, const QString &text)
    : m_dialogs(dialogs), m_id(++dialogs.m_lastWaiting)
{
    dialogs.m_calls.insert(m_id, called);
    dialogs.m_waiting.prepend(QVariantMap{{"id", m_id}, {"icon", icon}, {"text", text}});
    Q_EMIT dialogs.waitingChanged();
}

Dialogs::Waiting::~Waiting()
{
    m_dialogs.m_calls.remove(m_id);
    m_dialogs.m_waiting.removeIf([this](const QVariant &each) { return each.toMap()["id"] == m_id; });
    Q_EMIT m_dialogs.waitingChanged();
}

void Dialogs::setHost(QQuickItem *host)
{
    m_host = host;
    if (!host)
        dismissAll();
}

Task<std::optional<QVariant>> Dialogs::showAppDialog(QString view, QVariantMap values)
{
    QQmlEngine *engine = m_host ? qmlEngine(m_host) : nullptr;
    if (!engine)
        co_return std::nullopt;
    const bool outlastsPage = values.take("outlastsPage").toBool();
    const bool outlastsAccount = values.take("outlastsAccount").toBool();
    QQmlComponent component(engine, viewAddress(view));
    values.insert("parent", QVariant::fromValue(m_host.data()));
    QObject *made =
        component.isReady() ? component.createWithInitialProperties(values, engine->rootContext()) : nullptr;
    if (!made) {
        qWarning("TAVU: the dialog %s can't be shown: %s", qUtf8Printable(view),
                 qUtf8Printable(component.errorString()));
        co_return std::nullopt;
    }
    made->setParent(m_host); // it may still fade out when the window is deleted
    const int withoutKeys = values.value("focus", true).toBool() ? 0 : 1;
    if (withoutKeys > 0 && m_clock)
        m_lastArrivalAt = m_clock->elapsed();
    m_openWithoutKeys += withoutKeys;
    m_open << view;
    if (m_open.size() == 1)
        Q_EMIT isOpenChanged(); // before the popup takes the focus, so that lists know that it opened from them
    const auto closed = qScopeGuard([this, withoutKeys, view] {
        m_openWithoutKeys -= withoutKeys;
        m_open.removeOne(view);
        if (m_open.isEmpty())
            Q_EMIT isOpenChanged();
    });
    OpenDialog dialog(made);
    QObject::connect(this, &Dialogs::dismissed, &dialog, &OpenDialog::dismiss);
    const auto leave = [made, &dialog] {
        if (!made->property("hasChanges").toBool()) // else he would lose what he is writing
            dialog.dismiss();
    };
    if (!outlastsPage)
        QObject::connect(this, &Dialogs::pageClosed, &dialog, leave);
    if (!outlastsAccount)
        QObject::connect(this, &Dialogs::accountLeft, &dialog, &OpenDialog::dismiss);
    co_return co_await dialog.answered;
}

Task<> Dialogs::ask(QPointer<QObject> asker, QVariantMap question)
{
    const bool isSure = co_await confirm("ConfirmDialog", question);
    if (isSure && asker)
        QMetaObject::invokeMethod(asker, "leave");
}

Task<bool> Dialogs::confirm(QString view, QVariantMap values)
{
    const auto answer = co_await showAppDialog(std::move(view), std::move(values));
    co_return (answer && answer->toBool());
}

Task<std::optional<QVariant>> Dialogs::showFloatingPanelDialog(QString view, QPointer<QQuickItem> anchor,
                                                               QVariantMap values)
{
    if (!anchor || !anchor->isVisible())
        co_return std::nullopt;
    values.insert("anchorItem", QVariant::fromValue(anchor.data()));
    co_return co_await showAppDialog(std::move(view), std::move(values));
}

Task<std::optional<QVariant>> Dialogs::showMenu(QVariantList entries, QPointer<QQuickItem> item, QPointF at)
{
    const QPointF place = item ? item->mapToScene(at) : at;
    const QVariantMap values{{"entries", entries}, {"at", place}};
    co_return co_await showAppDialog("PointerMenu", values);
}

#include "Dialogs.moc"
