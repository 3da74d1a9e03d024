// The panel that opens when the user clicks on somebody in the list of people, with what he can do there.
#pragma once

#include "admin/Admin.h"
#include "base/AppWide.h"
#include "chat/MessageActions.h"
#include "ui/MenuAction.h"

class PeopleMenus : public QObject, public AppWide<PeopleMenus>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    // The sections of the open panel. They change while it is open: rights arrive late, and people come and go.
    Q_PROPERTY(QVariantList sections READ sections NOTIFY sectionsChanged)
    // The id of the one section that the user has opened.
    Q_PROPERTY(QString unfolded MEMBER m_unfolded NOTIFY unfoldedChanged)
    Q_PROPERTY(bool isStaffToCome MEMBER m_isStaffToCome CONSTANT) // when a panel opens: more sections will follow

public:
    PeopleMenus(const Ui &ui, RoomController &room, Chat &chat, MessageActions &messages, const Admin &admin);

    const QVariantList &sections() const { return m_sections; }

    Q_INVOKABLE void onParticipantTileTap(QQuickItem *tile, const ParticipantView &participant);
    Q_INVOKABLE void openMenuAt(QQuickItem *tile, const ParticipantView &participant, const QPointF &at);

Q_SIGNALS:
    void sectionsChanged();
    void unfoldedChanged();

private:
    struct Section;
    enum Contents { Everything, StaffTools };
    struct Anchor { // where a panel opens: beside somebody's row, or where in it the menu was asked for
        QPointer<QQuickItem> tile;
        std::optional<QPointF> at = {};
    };

    MenuAction door(const QString &name, const QVariantMap &values = {}, const QString &text = {}) const;
    QList<MenuAction> profileQuickActions(const ParticipantView &self) const;
    QList<MenuAction> micQuickActions(const ParticipantView &self) const;
    QList<MenuAction> selfUnmuteQuickActions(const ParticipantView &self) const;
    QList<MenuAction> memberQuickActions(const ParticipantView &member, const MemberMenu &staff);
    QList<Section> staffSections(const MemberMenu &staff) const;
    void open(const Anchor &anchor, const ParticipantView &participant);
    void toggleIgnored(const ParticipantView &member);
    void offerStaffPanel();
    Task<> showMemberPanel(Anchor anchor, ParticipantView member, Contents contents);
    Task<> showLocalQuickPanel(Anchor anchor, ParticipantView self);
    Task<> choose(Anchor anchor, QString name, std::function<QList<Section>()> list);
    void refresh();
    QVariantList holdStill(const QVariantList &offered) const;

    const Ui &m_ui;
    RoomController &m_room;
    Chat &m_chat;
    MessageActions &m_messages;
    const Admin &m_admin;

    std::function<QList<Section>()> m_list; // makes the open panel's sections; empty while no panel is open
    QVariantList m_sections;
    QString m_unfolded;
    bool m_isStaffToCome = false;
    QHash<QString, std::function<void()>> m_actions; // by id, also vanished ones: one may vanish while it is clicked
    Scope m_open;
};
