/*
 * Claims the place of the first instance, loads the engine, and runs its window until the event
 * loop ends. A start that doesn't get the first place returns 0 before the engine is loaded. If
 * the running program hangs and the user agrees, it is killed and this process replaces itself
 * with a fresh start.
 */
#include "MainWindow.h"
#include "runner/DebugOutput.h"
#include "runner/EngineLibrary.h"
#include "runner/Links.h"
#include "runner/Message.h"
#include "runner/Placement.h"

#include <QGuiApplication>

#include <cstdlib>
#include <optional>
#include <unistd.h>

using namespace runner;

namespace {

SingleInstance::Start startOf(const std::vector<std::string> &arguments)
{
    SingleInstance::Start start;
    if (auto token = std::getenv("XDG_ACTIVATION_TOKEN"))
        start.activationToken = token;
    // The first argument that yields a link wins; without one the link stays empty.
    for (std::string_view argument : arguments) {
        start.link = deepLinkIn(argument);
        if (!start.link.empty())
            break;
    }
    return start;
}

} // namespace

int main(int argc, char **argv)
{
    std::vector<std::string> arguments(argv + 1, argv + argc);
    auto folder = runtimeFolder();
    std::optional<SingleInstance> instance(folder);
    auto place = instance->claim(startOf(arguments));
    if (place == SingleInstance::Place::Stuck && askUser(runsButHangs)) {
        instance->endFirst();
        execv("/proc/self/exe", argv); // askUser() has started Qt here, but the application must do that itself
    }
    if (place != SingleInstance::Place::First)
        return 0;

    auto data = dataFolder();
    const TavuHostTable *engine = loadEngine(data);
    auto view = engine ? EngineView::create(*engine, {data, arguments, nullptr, windowWidth, windowHeight}) : nullptr;
    if (!view) {
        instance.reset(); // another start would else hand its link to this program, which only shows a message
        tellUser(cannotStart);
        return 1;
    }
    // Declared after `instance`, so it is destroyed first: it holds a notifier for second starts.
    MainWindow window(std::move(view), *instance, folder);
    return QGuiApplication::exec();
}
