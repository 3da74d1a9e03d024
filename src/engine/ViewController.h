// Owns Qt, the application and its window. The host holds it as a TavuView.
#pragma once

#include "Application.h"
#include "Messenger.h"

#include <QObject>
#include <QPointer>
#include <QQuickView>

#include <functional>
#include <vector>

class ViewController : public QObject
{
    Q_OBJECT

public:
    // The table that the library's exported function returns.
    static const TavuHostTable *hostTable(uint32_t version, const ApplicationType &type);

    ViewController(const ApplicationType &type, const TavuProject &project, void *parent, QSize size,
                   const QString &name);

    bool hasView() const { return m_application != nullptr; }
    void *nativeWindow() const;
    void redraw();
    void onNextFrame(std::function<void()> action);
    void reloadFonts() { m_application->reloadFonts(); }
    void onWindowMessage(uint32_t message, uintptr_t wParam);
    Messenger &messenger() { return m_messenger; }

private:
    void showAsPixel();
    void frameDrawn();

    Messenger m_messenger;
    std::vector<std::function<void()>> m_frameActions;
    bool m_embedded;
    bool m_isPixel = false; // the window is shown as a single pixel, until the first frame is drawn
    std::unique_ptr<QQuickView> m_view;
    std::unique_ptr<Application> m_application; // the last member, as it must be deleted before the view
};
