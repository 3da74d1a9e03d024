// A running tavu_app with the test engine in it. They talk by lines: the engine writes what the host asked it
// for and does what it is told.
#pragma once

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class Program
{
public:
    explicit Program(const std::vector<std::string> &arguments = {});
    ~Program(); // ends it where it still runs
    Program(const Program &) = delete;
    Program &operator=(const Program &) = delete;

    void tell(const std::string &command);
    std::string ask(const std::string &command);

    // The next line. "nothing" where none comes in time, "end" where the program has ended.
    std::string next();

    // Waits for the message that the host itself shows, and agrees.
    bool closeMessage();

    int exitCode();
    void kill();
    void terminate(); // asks it to end, as a system that shuts down does

private:
    void readLines();

    struct Process;
    std::unique_ptr<Process> m_process;
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<std::string> m_lines;
    bool m_ended = false;
    std::thread m_reader;
};
