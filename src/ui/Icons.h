// The icon font's glyphs by name.
#pragma once

#include <QHash>
#include <QQmlEngine>

class Icons : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString family READ family CONSTANT)

public:
    explicit Icons(QObject *parent = nullptr);

    QString family() const { return m_family; }

    // Empty for an unknown name, which is a mistake in our code.
    Q_INVOKABLE QString glyph(const QString &name) const;

    // Whether it shows a direction that turns with the reading direction.
    Q_INVOKABLE bool isDirectional(const QString &name) const;

private:
    QString m_family;
    QHash<QString, char32_t> m_glyphs;
};
