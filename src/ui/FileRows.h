// What lies in a folder: its folders first, then the files with the wanted endings, the newest before the others.
//
// Roles: name, path, isFolder, and of pictures their address.
#pragma once

#include "base/Task.h"

#include <QAbstractListModel>
#include <QFileInfo>
#include <QStringList>
#include <QtQml/qqmlregistration.h>

class FileRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QStringList endings READ endings WRITE setEndings NOTIFY changed)
    Q_PROPERTY(QString folder READ folder WRITE setFolder NOTIFY folderChanged)
    Q_PROPERTY(QString parentFolder READ parentFolder NOTIFY folderChanged) // empty above all others
    Q_PROPERTY(bool isReading READ isReading NOTIFY changed)
    Q_PROPERTY(bool isEmpty READ isEmpty NOTIFY changed)

public:
    using QAbstractListModel::QAbstractListModel;

    const QStringList &endings() const { return m_endings; }
    void setEndings(const QStringList &endings); // a view may set them after the folder
    QString folder() const { return m_folder; }
    void setFolder(const QString &folder);
    QString parentFolder() const;
    bool isReading() const { return m_isReading; }
    bool isEmpty() const { return !m_isReading && m_files.isEmpty(); }

    int rowCount(const QModelIndex & = {}) const override { return int(m_files.size()); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

    // Where people keep such files.
    Q_INVOKABLE static QStringList places();

Q_SIGNALS:
    void folderChanged();
    void changed();

private:
    enum Role { NameRole = Qt::UserRole, PathRole, IsFolderRole, PictureRole };

    Task<> read();

    QStringList m_endings;
    QString m_folder;
    bool m_isReading = false;
    QFileInfoList m_files;
    Scope m_flows;
};
