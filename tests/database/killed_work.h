// The program is killed in the middle of some work on an archive.
#pragma once

#include "tests/database/tested_disk.h"
#include "tests/files/power_cut.h"

#include <csignal>
#include <functional>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

// In a process of its own, at this write after the archive was opened. False: the work was done before.
inline bool is_killed(
    unsigned at_write, const std::function<void()>& open, const std::function<bool()>& succeeds)
{
    if (const pid_t child = fork()) {
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0);
        return WIFSIGNALED(status);
    }
    const TestedDisk disk;
    open();
    const DeadlyWrite death(at_write);
    _exit(succeeds() ? 0 : 1);
}
