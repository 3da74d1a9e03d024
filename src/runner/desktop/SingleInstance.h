// Lets each user run the program only once. A second start hands its link to the running program and ends.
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

    // `folder` must belong to the user alone. Without one, every start counts as the first.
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

    // Ends a running program that doesn't answer. The next claim() takes its place.
    void endFirst() const;

    // In the first program: becomes readable when the program was started again. Reading the message also answers it.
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

// XDG_RUNTIME_DIR, or a folder that can replace it. Empty when there is none that belongs to this user alone.
std::filesystem::path runtimeFolder();

} // namespace runner
