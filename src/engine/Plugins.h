// The components of the platform, made once before the application starts.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <typeindex>

class Messenger;

class Plugins
{
public:
    explicit Plugins(Messenger &messenger) : m_messenger(messenger) {}

    struct Registration {
        const char *name;
        void (*make)(Plugins &plugins);
    };

    // In the order of the table. One that fails leaves its component out; the others are made.
    void registerAll(std::span<const Registration> table);

    template <typename Component>
    void add(std::unique_ptr<Component> component)
    {
        m_components[typeid(Component)] = std::shared_ptr<Component>(std::move(component));
    }

    // Null where the platform has no such component.
    template <typename Component>
    Component *find() const
    {
        const auto found = m_components.find(typeid(Component));
        return found == m_components.end() ? nullptr : static_cast<Component *>(found->second.get());
    }

    Messenger &messenger() const { return m_messenger; }

private:
    Messenger &m_messenger;
    std::map<std::type_index, std::shared_ptr<void>> m_components;
};
