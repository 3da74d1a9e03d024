// For objects that exist once while the program runs and that views use as typed singletons:
//
//     class Notices : public QObject, public AppWide<Notices> { Q_OBJECT QML_ELEMENT QML_SINGLETON ... };
//
// The folder `app` makes the one object, and views get that one. C++ code is handed a reference instead.
#pragma once

#include <QQmlEngine>

template <typename T>
class AppWide
{
public:
    static T *create(QQmlEngine *, QJSEngine *)
    {
        QJSEngine::setObjectOwnership(&present(), QJSEngine::CppOwnership);
        return &present();
    }

    // The one object. Only for items that views make: nobody can hand them a reference.
    static T &present()
    {
        Q_ASSERT_X(s_present, "AppWide", "a view uses an object that the program has not made");
        return static_cast<T &>(*s_present);
    }

protected:
    AppWide()
    {
        static_assert(!QQmlPrivate::QmlSingleton<T>::Value || !std::is_default_constructible_v<T>,
                      "the views' engine would make one of its own: give the constructor an argument");
        s_present = this;
    }
    ~AppWide()
    {
        if (s_present == this)
            s_present = nullptr;
    }

private:
    static inline AppWide *s_present = nullptr;
};
