// Programs of others that judge what Norvo puts out.
#pragma once

#include "tests/files/scratch.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// What a shell command writes; after a failure "failed: " stands before it.
inline std::string output_of(const std::string& command)
{
    FILE* pipe = popen((command + " 2>&1").c_str(), "r");
    std::string output;
    for (int c = 0; (c = std::fgetc(pipe)) != EOF;)
        output += static_cast<char>(c);
    return pclose(pipe) == 0 ? output : "failed: " + output;
}

// A program in a folder of tests/ that CMake links beside ours.
inline std::string beside_tests(const std::string& file)
{
    return (std::filesystem::read_symlink("/proc/self/exe").parent_path() / file).string();
}

inline bool comes_true(const std::function<bool()>& condition)
{
    for (int tries = 0; tries < 1000 && !condition(); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return condition();
}

// Runs for as long as this lives.
class Server {
public:
    explicit Server(const std::string& command)
        : process(fork())
    {
        if (process == 0)
            _exit(execl("/bin/sh", "sh", "-c", ("exec " + command).c_str(), nullptr));
    }
    ~Server()
    {
        if (process > 0 && kill(process, SIGTERM) == 0)
            waitpid(process, nullptr, 0);
    }
    Server(const Server&) = delete;
    Server& operator=(const Server&) = delete;

private:
    const pid_t process;
};

// Two serial ports with a cable between them.
class Cable {
    Scratch scratch;

public:
    Cable()
    {
        comes_true([this] { return std::filesystem::exists(near) && std::filesystem::exists(far); });
    }

    const std::string near = scratch / "near";
    const std::string far = scratch / "far";

private:
    Server socat {"socat pty,raw,echo=0,link=" + near + " pty,raw,echo=0,link=" + far};
};
