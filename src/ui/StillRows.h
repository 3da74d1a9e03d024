// A list whose rows hold still while somebody aims at one:
//
//     model: StillRows { source: RoomController.participants; key: "identity"; isHeld: aim.isHolding }
//
// Meanwhile rows keep their places: new ones are added at the end, and those that the source has removed stay and are
// marked `isGone`. Afterwards the order becomes the source's again, with as few movements as possible.
#pragma once

#include <QAbstractListModel>
#include <QQmlEngine>

class StillRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel *source READ source WRITE setSource NOTIFY sourceChanged)
    Q_PROPERTY(QString key MEMBER m_key) // the property by which a row is recognised that was removed and comes back
    Q_PROPERTY(int count READ count NOTIFY countChanged) // without the removed ones
    Q_PROPERTY(bool isHeld READ isHeld WRITE setHeld NOTIFY heldChanged)

public:
    using QAbstractListModel::QAbstractListModel;

    QAbstractItemModel *source() const { return m_source; }
    void setSource(QAbstractItemModel *source);
    int count() const { return m_source ? m_source->rowCount() : 0; }
    bool isHeld() const { return m_isHeld; }
    Q_INVOKABLE int sourceRow(int row) const { return m_hasOwnOrder ? m_rows.value(row, {-1}).source : row; }
    void setHeld(bool isHeld);

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

Q_SIGNALS:
    void sourceChanged();
    void heldChanged();
    void countChanged();

private:
    struct Row {
        int source;                   // its row in the source, or -1 when that has removed it
        QHash<int, QVariant> last{}; // what a removed row showed
    };

    static constexpr int isGone = 0x7000; // a role, far above those of any source

    void follow();
    void reset();
    void keepOrder();
    void add(int first, int last);
    void remember(int first, int last);
    void drop(int first, int last);
    void move(int first, int last, int before);
    void tellChange(int first, int last, const QList<int> &roles);
    void shift(int from, int steps);
    void settle();
    QVariant keyOf(const QVariant &shown) const;
    int rowOf(int source) const;

    QAbstractItemModel *m_source = nullptr;
    QString m_key;
    bool m_isHeld = false;
    bool m_hasOwnOrder = false; // else the order is the source's
    QList<Row> m_rows;
};
