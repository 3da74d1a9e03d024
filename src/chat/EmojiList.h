// The emoji of the panel: those of a category, those that a search finds, or those used lately. Only what this machine's
// font has as one picture is offered.
#pragma once

#include "base/AppWide.h"
#include "platform/Preferences.h"

#include <QAbstractListModel>

class EmojiList : public QAbstractListModel, public AppWide<EmojiList>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(int category READ category WRITE setCategory NOTIFY changed) // by the place of its icon; 0: used lately
    Q_PROPERTY(QString search READ search WRITE setSearch NOTIFY changed)   // by English names, in all categories
    Q_PROPERTY(QStringList icons READ icons CONSTANT)

public:
    enum Role { Emoji = Qt::UserRole, Name };
    static constexpr int smileys = 1;

    explicit EmojiList(Preferences &preferences) : m_preferences(preferences) {}

    int category() const { return m_category; }
    void setCategory(int category);
    const QString &search() const { return m_search; }
    void setSearch(const QString &search);
    static QStringList icons();

    // Whether a message with that text can take one more.
    Q_INVOKABLE static bool mayAddTo(const QString &text);
    Q_INVOKABLE void rememberUse(const QString &emoji);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_shown.size()); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Emoji, "emoji"}, {Name, "name"}}; }

Q_SIGNALS:
    void changed();

private:
    struct Entry {
        QString emoji;
        QString name;
    };
    struct Group {
        QList<Entry> entries;
        bool isSifted = false; // of those that can't be drawn
    };

    void load();
    const QList<Entry> &entries(int category);
    QList<Entry> usedLately() const;
    QList<Entry> found();
    void show(QList<Entry> entries);

    Preferences &m_preferences;
    QList<Group> m_groups;
    QList<Entry> m_shown;
    int m_category = smileys;
    QString m_search;
};
