/*
 * Plays a story file against the program. play prepares a fresh home and a Story, play_file goes
 * through the lines, and step hands each to run_step, whose actions call back into the Story. A
 * StepFailed travels the other way: play_file adds file and line, play prints it and tries to save
 * a picture.
 */
#include "tests/drive/story.h"

#include "tests/drive/steps.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <unistd.h>

namespace drive {

Story::Story(std::string home_folder)
    : home(std::move(home_folder))
    , archives(home)
{
}

Session& Story::running()
{
    if (!session)
        throw StepFailed {"Norvo isn't running"};
    return *session;
}

void Story::step(const std::string& line)
{
    if (!run_step(*this, line))
        throw StepFailed {"there is no such step; see tests/README.md"};
    // The next step then meets a settled program. After a step that ended it there is no session
    // left to wait for.
    if (session)
        session->wait_until_idle();
}

void Story::play(std::initializer_list<const char*> lines)
{
    for (const char* line : lines)
        step(line);
}

void Story::play_file(const std::string& file)
{
    std::ifstream lines(file);
    if (!lines)
        throw StepFailed {file + ": no such story"};
    int number = 0;
    std::vector<std::string>* named = nullptr;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        const std::size_t begin = line.find_first_not_of(' ');
        if (begin == std::string::npos || line[begin] == '#')
            continue;
        // An unindented "steps name" opens a named block. The indented lines after it are stored,
        // not run, until the next unindented line closes it; outside a block an indented line runs
        // like any other.
        if (begin == 0)
            named = line.starts_with("steps ") ? &named_steps[line.substr(6)] : nullptr;
        if (named) {
            if (begin > 0)
                named->push_back(line.substr(begin));
            continue;
        }
        try {
            step(line.substr(begin));
        } catch (const StepFailed& failure) {
            throw StepFailed {
                file + ':' + std::to_string(number) + ": " + line.substr(begin) + "\n  " + failure.why};
        }
    }
}

bool play(const std::string& file)
{
    const std::filesystem::path path(file);
    const std::string name = path.stem();
    const std::string home
        = std::filesystem::temp_directory_path() / ("norvo-story-" + name + '-' + std::to_string(::getpid()));
    std::filesystem::remove_all(home);  // a story that failed under the same process number
    Story story(home);
    story.folder = path.parent_path();
    try {
        story.play_file(file);
    } catch (const StepFailed& failure) {
        const std::string picture = name + ".png";
        std::cerr << failure.why << '\n';
        try {
            // Fails when no program runs or it has ended, which the inner handler reports instead.
            story.running().picture(picture);
            std::cerr << "  the desk: " << std::filesystem::absolute(picture).string() << '\n';
        } catch (const StepFailed&) {
            std::cerr << "  the program has ended\n";
        }
        return false;
    }
    // Only after success; a failed story leaves its home behind to be looked at.
    std::filesystem::remove_all(home);
    return true;
}

}
