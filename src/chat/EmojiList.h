// The emoji in the panel: one category, the results of a search, or those used lately. Emoji that this computer's font
// can't draw as a single picture are left out.
#pragma once

#include "base/AppWide.h"
#include "platform/Preferences.h"

#include <QAbstractListModel>

class EmojiList : public QAbstractListModel, public AppWide<EmojiList>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    // A Category, or the number of a later icon
    Q_PROPERTY(int category READ category WRITE setCategory NOTIFY changed)
    // Searches the English names in all categories.
    Q_PROPERTY(QString search READ search WRITE setSearch NOTIFY changed)
    Q_PROPERTY(QStringList icons READ icons CONSTANT)

public:
    enum Role { Emoji = Qt::UserRole, Name };
    enum Category { UsedLately, Smileys };
    Q_ENUM(Category)

    explicit EmojiList(Preferences &preferences) : m_preferences(preferences) {}

    int category() const { return m_category; }
    void setCategory(int category);
    const QString &search() const { return m_search; }
    void setSearch(const QString &search);
    static QStringList icons();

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
        bool isSifted = false; // emoji that can't be drawn have been removed
    };

    void load();
    const QList<Entry> &entries(int category);
    QList<Entry> usedLately() const;
    QList<Entry> found();
    void show(QList<Entry> entries);

    Preferences &m_preferences;
    QList<Group> m_groups;
    QList<Entry> m_shown;
    int m_category = Smileys;
    QString m_search;
};
