// The keyboard in a field where people write messages: Enter sends, Control and Shift together turn the writing
// direction, emoticons become emoji while they are typed, and pictures can be pasted if the field takes them. When the
// user types after a click beside the field, the field takes the keys.
#pragma once

#include <QPointer>
#include <QQuickItem>

#include <optional>

class QTextDocument;

class ChatKeys : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *field READ field WRITE setField NOTIFY fieldChanged REQUIRED) // a TextArea
    // Keys that are pressed anywhere in this item, and have no effect there, go to the field.
    Q_PROPERTY(QQuickItem *around READ around WRITE setAround NOTIFY fieldChanged)
    Q_PROPERTY(bool takesPictures MEMBER m_takesPictures NOTIFY fieldChanged)
    Q_PROPERTY(bool makesEmoji MEMBER m_makesEmoji NOTIFY fieldChanged)
    // The direction of the interface's language, until the user turns it.
    Q_PROPERTY(bool rightToLeft READ isRightToLeft WRITE setRightToLeft NOTIFY directionChanged)

public:
    explicit ChatKeys(QObject *parent = nullptr);

    QQuickItem *field() const { return m_field; }
    void setField(QQuickItem *field);
    QQuickItem *around() const { return m_around; }
    void setAround(QQuickItem *around);
    bool isRightToLeft() const;
    void setRightToLeft(bool is);
    Q_INVOKABLE bool hasPicture() const; // whether a picture can be pasted
    Q_INVOKABLE void forgetEdits(); // so that they can't be undone

    bool eventFilter(QObject *item, QEvent *event) override;

Q_SIGNALS:
    void fieldChanged();
    void directionChanged();
    void submitted();
    void picturePasted();

private Q_SLOTS:
    void replaceEmoticon();
    void turnText();

private:
    QTextDocument *document() const; // null without a field
    bool takeOver(QKeyEvent &key);
    bool handlePress(const QKeyEvent &key);
    void setDirection();

    QPointer<QQuickItem> m_field;
    QPointer<QQuickItem> m_around;
    bool m_takesPictures = false;
    bool m_makesEmoji = true;
    std::optional<bool> m_rightToLeft;
    bool m_isTurned = false; // by the user, so the text itself runs that way, whatever its letters are
    // Set while Control and Shift are down and no other key has followed: then they are released to turn the direction
    std::optional<bool> m_nextDirection;
    QSet<quint32> m_heldKeys; // all that are down but Control and Shift
};
