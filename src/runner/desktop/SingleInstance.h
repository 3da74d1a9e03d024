// One running program per user. A second start hands over what it was started with and ends.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace runner {

class SingleInstance
{
public:
    struct Start {
        std::string link;            // empty without one
        std::string activationToken; // lets the first window come to the front on Wayland
    };

    // `folder` belongs to the user alone. Without one every start is a first one.
    explicit SingleInstance(std::filesystem::path folder);
    ~SingleInstance();
    SingleInstance(const SingleInstance &) = delete;
    SingleInstance &operator=(const SingleInstance &) = delete;

    enum class Place {
        First,
        Second, // another one runs, and has taken `start`
        Stuck,  // another one runs and doesn't answer
    };
    Place claim(const Start &start);

    // For one that doesn't answer. The next claim takes its place.
    void endFirst() const;

    // In the first instance: readable when a second one has started. To receive it is the answer to it.
    int socket() const { return m_socket; }
    std::optional<Start> receive();

private:
    bool takeLock();
    void listen();
    int connectToFirst() const;

    std::filesystem::path m_folder;
    int m_lock = -1;
    int m_socket = -1;
};

// XDG_RUNTIME_DIR, or what stands in for it. Empty where nothing belongs to this user alone.
std::filesystem::path runtimeFolder();

} // namespace runner
