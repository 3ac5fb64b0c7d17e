#include "tests/drive/story.h"

#include <algorithm>
#include <csignal>
#include <string_view>

// play FILE.story …: plays them one after the other. Started with --driven it is the program that a story
// drives.
int main(int argc, char** argv)
{
    if (argc > 1 && std::string_view(argv[1]) == "--driven") {
        std::rotate(argv + 1, argv + 2, argv + argc);
        argv[argc - 1] = nullptr;
        return drive::run_child(argc - 1, argv);
    }
    std::signal(SIGPIPE, SIG_IGN);
    bool good = argc > 1;
    for (int i = 1; i < argc; ++i)
        good = drive::play(argv[i]) && good;
    return good ? 0 : 1;
}
