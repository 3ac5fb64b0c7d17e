// Steps that start and end the program.
#include "norvo/session/paths.h"
#include "tests/drive/shown.h"
#include "tests/drive/steps.h"
#include "tests/drive/story.h"

#include <filesystem>
#include <iterator>
#include <sstream>

namespace drive {

// "start" wipes the home first; "start again" keeps it, so the program finds what an earlier run
// left there.
void Story::start(const std::vector<std::string>& arguments, bool with_empty_home)
{
    if (session)
        throw StepFailed {"Norvo is running already"};
    if (with_empty_home)
        std::filesystem::remove_all(home);
    std::filesystem::create_directories(home);
    std::filesystem::permissions(home, std::filesystem::perms::owner_all);  // programs meet in it
    session = std::make_unique<Session>(home, around, arguments);
    // The look is answered only by a program that is up, so one that ends at once fails here and
    // not in a later step.
    session->look();
}

// Another start while the program runs: it hands its archive over, if it has one, and ends.
void Story::start_beside(const std::vector<std::string>& arguments)
{
    // Fails when nothing runs; session is used unchecked below.
    running();
    // The second process lives only for this expression. Waiting for it also clears its child
    // number, so the destructor has nothing to kill.
    if (const int code = Session(home, around, arguments).wait_for_end(); code != 0)
        throw StepFailed {"the other Norvo ended with exit code " + std::to_string(code)};
    session->turn();
}

// A copy of the program that lacks one of its files.
void Story::start_without(const std::string& file)
{
    namespace fs = std::filesystem;
    const fs::path folder = fs::path(home) / "program";
    const fs::path data = folder / "share" / "norvo";
    fs::create_directories(data);
    // The player and the driven program are the same executable, so the running one can be copied
    // as the program.
    fs::copy_file("/proc/self/exe", folder / "norvo", fs::copy_options::overwrite_existing);
    for (const char* own : {"norvo.res", "NorvoDic.vdic"}) {
        // The comparison is by text, as file is a std::string: for "norvo.res" only the other file
        // is copied.
        if (own != file)
            fs::copy_file(norvo::resource_file(own), data / own, fs::copy_options::overwrite_existing);
    }
    session = std::make_unique<Session>(home, around, std::vector<std::string> {}, folder / "norvo");
    session->look();
}

// Blocks until the process ends by itself. On a wrong code the session stays, but its process is
// already gone.
void Story::expect_end(int code)
{
    if (const int ended = running().wait_for_end(); ended != code)
        throw StepFailed {"Norvo ended with exit code " + std::to_string(ended)};
    session.reset();
}

// Ctrl+Q; a question on the way is the story's to answer before.
void Story::quit()
{
    // Success shows as a failure here: once the program is gone, look throws "the program has
    // ended". If it still answers, the throw inside the try lands in the same handler and is
    // passed on because its text differs. The text compared must therefore stay equal to the one
    // that Session::send and Session::receive throw.
    running().letter('Q', platform::modifier::command);
    try {
        const Look left = session->look();
        throw StepFailed {"Norvo didn't quit, it shows: "
            + (left.windows.empty() ? "nothing" : all_text(left.windows.front()))};
    } catch (const StepFailed& ended) {
        if (ended.why != "the program has ended")
            throw;
    }
    const int code = session->wait_for_end();
    // Dropped before the code is judged, so that the story no longer holds an ended program either
    // way.
    session.reset();
    if (code != 0)
        throw StepFailed {"Norvo ended with exit code " + std::to_string(code)};
}

// Splits at white space, so an argument can't contain a blank; an empty rest gives no arguments.
static std::vector<std::string> words_of(const Line& line)
{
    std::istringstream words(line.rest);
    return {std::istream_iterator<std::string>(words), {}};
}

// "today" and "screen" only change what the next Session is given; a program that is already
// running keeps its own. "ended" without a number expects exit code 0.
static const Steps steps {
    {"today", [](Story& story, const Line& line) { story.around.today = line.rest; }},
    {"screen", [](Story& story, const Line& line) { story.around.screen = line.rest; }},
    {"start", [](Story& story, const Line& line) { story.start(words_of(line), true); }},
    {"start again", [](Story& story, const Line& line) { story.start(words_of(line), false); }},
    {"also start", [](Story& story, const Line& line) { story.start_beside(words_of(line)); }},
    {"start-without", [](Story& story, const Line& line) { story.start_without(line.rest); }},
    {"ended", [](Story& story, const Line& line) { story.expect_end(std::atoi(line.rest.c_str())); }},
    {"quit", [](Story& story, const Line&) { story.quit(); }},
    {"leave", [](Story& story, const Line&) { story.running().leave(); }},
    {"kill",
        [](Story& story, const Line&) {
            story.running().kill();
            // With the session gone, Story::step doesn't wait for an answer and "start again" is
            // allowed.
            story.session.reset();
        }},
};

}
