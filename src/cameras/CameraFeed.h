// Brings the pictures of one camera to the view that shows them.
#pragma once

#include <QObject>
#include <QPointer>
#include <QVideoSink>
#include <QtQml/qqmlregistration.h>

class CameraFeed : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString identity MEMBER m_identity NOTIFY changed) // of its owner; empty for the user himself
    // While nobody can see the view it shows nothing new, and nothing is loaded for it.
    Q_PROPERTY(bool seen MEMBER m_isSeen WRITE setSeen NOTIFY changed)
    Q_PROPERTY(QVideoSink *sink READ sink WRITE setSink NOTIFY changed)
    Q_PROPERTY(bool hasPicture MEMBER m_hasPicture NOTIFY changed) // at least one picture has arrived

public:
    explicit CameraFeed(QObject *parent = nullptr);

    QVideoSink *sink() const { return m_sink; }
    void setSink(QVideoSink *sink);
    void setSeen(bool seen);

Q_SIGNALS:
    void changed();

private:
    void listen();
    void show(const QString &identity, const QVideoFrame &picture);

    QString m_identity;
    QPointer<QVideoSink> m_sink;
    bool m_isSeen = false;
    bool m_hasPicture = false;
};
