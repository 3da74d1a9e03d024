// The keyboard in a field where people write messages: Enter sends, Control and Shift together turn the
// writing direction, and emoticons become emoji while they are typed.
#pragma once

#include <QPointer>
#include <QQuickItem>

#include <optional>

class ChatKeys : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *field READ field WRITE setField NOTIFY fieldChanged REQUIRED) // a TextArea
    Q_PROPERTY(
        bool rightToLeft READ isRightToLeft NOTIFY directionChanged) // the locale's until somebody turns it

public:
    explicit ChatKeys(QObject *parent = nullptr);

    QQuickItem *field() const { return m_field; }
    void setField(QQuickItem *field);
    bool isRightToLeft() const;

    bool eventFilter(QObject *field, QEvent *event) override;

Q_SIGNALS:
    void fieldChanged();
    void directionChanged();
    void submitted();

private Q_SLOTS:
    void replaceEmoticon();

private:
    bool handlePress(const QKeyEvent &key);
    void setDirection();

    QPointer<QQuickItem> m_field;
    std::optional<bool> m_rightToLeft;
    QSet<quint32> m_heldKeys; // without Control and Shift
};
