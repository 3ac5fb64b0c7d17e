/*
 * Plays both sides of a second start in one process: an archive handed over while the program
 * listens comes out as an open_file event, and before or after the listening nobody takes it.
 */
#include "norvo/shell/second_start.h"

#include "kt4/platform/desktop.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

using namespace norvo;

// Both sides in one process: the second start doesn't wait for an answer.
TEST(SecondStart, hands_its_archive_to_the_running_program)
{
    // mkdtemp writes the folder's real name over the six X, so it needs this writable string.
    std::string folder = (std::filesystem::temp_directory_path() / "norvo-XXXXXX").string();
    ASSERT_TRUE(mkdtemp(folder.data()));
    setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);
    std::string name = "norvo";
    char* arguments[] = {name.data(), nullptr};
    int count = 1;
    std::string why;
    ASSERT_GE(platform::start(count, arguments, "Norvo", {}, why), 0) << why;

    EXPECT_FALSE(hand_over_archive("PROVA")) << "nobody runs";
    listen_for_starts();
    EXPECT_TRUE(hand_over_archive("PROVA"));
    // Taken before the event is looked for.
    take_handed_archives();
    platform::Event event;
    ASSERT_TRUE(platform::peek_event(event, static_cast<unsigned>(platform::EventKind::open_file)));
    EXPECT_EQ(event.text, "PROVA");
    end_listening();
    EXPECT_FALSE(hand_over_archive("PROVA")) << "it has ended";

    platform::end();
    std::filesystem::remove_all(folder);
}
