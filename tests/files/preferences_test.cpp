/*
 * Checks how settings are made, changed, found and kept through damage, locks, failing calls, a
 * full disk and a killed program. Each test goes through open, write and read of the fixture,
 * which open the file, do one thing and close it again. The saving happens in the closing, so the
 * tests that disturb a save do it there. PowerCut and FailingCall stand in for the file system and
 * must be gone or switched off before the results are read in peace.
 */
#include "kt4/files/preferences.h"

#include "kt4/files/replace.h"
#include "tests/files/power_cut.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

static constexpr auto file_name = "settings.vprf";

static std::span<const std::byte> bytes(std::string_view text)
{
    return std::as_bytes(std::span(text));
}

class PreferencesTest : public testing::Test {
protected:
    void SetUp() override
    {
        std::filesystem::create_directory(places.program_folder);
        std::filesystem::create_directory(places.own_folder);
    }
    Result open()
    {
        // Runs only when the file has to be made, so `fills` tells how often settings were started
        // anew.
        return SR_open_generic_prefs(file, file_name, places, id("Norv"), [this](SRResFile& made) {
            ++fills;
            return SRAddResource(made, id("CPGM"), 1, bytes("first"));
        });
    }
    void write(std::string_view text)
    {
        ASSERT_EQ(open(), 0);
        ASSERT_EQ(SR_write_res_in_generic_prefs(file, id("CPGM"), 1, bytes(text)), 0);
        ASSERT_EQ(SR_close_generic_prefs(file), 0);
    }
    std::string read()
    {
        EXPECT_EQ(open(), 0);
        // The zeros end a shorter text. A longer one is cut to its first 20 characters.
        std::string buffer(20, '\0');
        EXPECT_EQ(
            SR_read_res_from_generic_prefs(file, id("CPGM"), 1, std::as_writable_bytes(std::span(buffer))),
            0);
        EXPECT_EQ(SR_close_generic_prefs(file), 0);
        return buffer.c_str();
    }

    Scratch scratch;
    PreferencesPlaces places {scratch / "program", scratch / "own"};
    const std::string own = places.own_folder + "/" + file_name;
    SRResFile file;
    int fills = 0;
};

TEST_F(PreferencesTest, are_made_once_and_kept)
{
    EXPECT_EQ(read(), "first");
    write("another length");
    EXPECT_EQ(read(), "another length");
    EXPECT_EQ(fills, 1);
    ASSERT_EQ(open(), 0);
    std::byte small[4];
    // A buffer that is too small gets the beginning, and this is no error.
    EXPECT_EQ(SR_read_res_from_generic_prefs(file, id("CPGM"), 1, small), 0);
    EXPECT_EQ(std::memcmp(small, "anot", 4), 0);
    EXPECT_EQ(SR_read_res_from_generic_prefs(file, id("CPGM"), 2, small), not_found);
}

TEST_F(PreferencesTest, a_file_in_the_program_folder_goes_first)
{
    write("mine");
    // With the file moved away, opening would have to make a new one in the own folder if it
    // didn't look in the program folder first.
    std::filesystem::rename(own, places.program_folder + "/" + file_name);
    EXPECT_EQ(read(), "mine");
    EXPECT_FALSE(std::filesystem::exists(own));
}

// Outside the fixture, because the reporter below captures nothing and couldn't reach a member.
static int errors_told = 0;

TEST_F(PreferencesTest, a_damaged_file_is_set_aside_and_told)
{
    install_error_reporter([](std::int32_t, Code, std::string_view, int) { ++errors_told; });
    for (const char* damage : {"", "not settings at all"}) {
        std::ofstream(own) << damage;
        EXPECT_EQ(read(), "first");
    }
    install_error_reporter(nullptr);
    EXPECT_EQ(errors_told, 2);
    EXPECT_EQ(std::filesystem::file_size(own + ".danneggiato"), 0u);
    // 19 is the length of the second damage. It gets a name of its own, so the first file set
    // aside isn't lost.
    EXPECT_EQ(std::filesystem::file_size(own + ".danneggiato-2"), 19u);
}

TEST_F(PreferencesTest, a_busy_file_is_waited_for_and_never_replaced)
{
    write("kept");
    SRResFile other;
    ASSERT_EQ(SROpenResFile(other, own, store_flag::write), 0);
    // The wait has an end: while the other holds the file, opening gives up with an error and
    // makes no new file.
    EXPECT_EQ(open(), file_error::open_for_writing);
    // Declared after `other`, so it is joined before `other` goes.
    std::jthread closing([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        EXPECT_EQ(SRCloseResFile(other), 0);
    });
    EXPECT_EQ(read(), "kept");
}

TEST_F(PreferencesTest, a_power_cut_leaves_the_old_settings_or_the_new_ones)
{
    const std::vector<std::string> versions = {"first", "second, longer", "third, the longest of them"};
    int images = 0;
    int unmade = 0;
    {
        PowerCut power_cut(places.own_folder);
        ASSERT_EQ(read(), versions[0]);
        for (std::size_t i = 1; i < versions.size(); ++i) {
            // Mark i stands between version i - 1, which is finished, and version i, which is
            // about to be saved.
            power_cut.mark();
            write(versions[i]);
        }
        power_cut.mark();
        power_cut.visit([&](const std::filesystem::path& left, int marks) {
            ++images;
            SRResFile store;
            const Result opened = SROpenResFile(store, left / file_name, store_flag::read);
            // Before the first mark the file may not exist yet. From then on it must.
            if (marks == 0 && opened == file_error::not_found) {
                ++unmade;
                return;
            }
            ASSERT_EQ(opened, 0);
            std::span<const std::byte> data;
            ASSERT_EQ(SRLoadResource(store, id("CPGM"), 1, data), 0);
            const std::string text(reinterpret_cast<const char*>(data.data()), data.size());
            // A text that is none of the versions gives 3, the number of versions.
            const auto version = std::ranges::find(versions, text) - versions.begin();
            // After two marks, for instance, version 1 is saved and version 2 under way, so either
            // may be found.
            EXPECT_TRUE(version == marks || version == marks - 1) << text << " after " << marks;
            // After the last mark an unknown text would pass the line above with its 3, so here
            // only the last version is allowed.
            EXPECT_TRUE(marks < 3 || version == 2) << text;
        });
    }
    EXPECT_GT(images, 15);
    // Shows that cuts before the file had its name were really among those visited.
    EXPECT_GT(unmade, 0);
}

// The same check finds the fault in a save that writes over the old file.
TEST_F(PreferencesTest, a_power_cut_shows_an_unsafe_save)
{
    const std::string path = places.own_folder + "/plain";
    // Written before PowerCut looks at the folder, so the old content counts as safe.
    std::ofstream(path) << std::string(2000, 'a');
    PowerCut power_cut(places.own_folder);
    const std::string now(2000, 'b');
    // Without O_TRUNC the old bytes stay until they are written over. A torn write then leaves 512
    // new bytes before 1488 old ones.
    const int open_file = file_system().open(path, O_WRONLY, 0);
    ASSERT_EQ(file_system().write_at(open_file, bytes(now), 0), 2000);
    ASSERT_EQ(file_system().sync(open_file), 0);
    ASSERT_EQ(file_system().close(open_file), 0);
    int mixtures = 0;
    power_cut.visit([&](const std::filesystem::path& left, int) {
        std::vector<std::byte> content;
        ASSERT_EQ(read_file(left / "plain", content), 0);
        mixtures += content.front() != content.back();
    });
    EXPECT_GT(mixtures, 0);
}

TEST_F(PreferencesTest, every_failing_call_is_reported_and_the_old_settings_stay)
{
    write("old");
    for (const int error : {ENOSPC, EIO}) {
        // Lets the first call fail, then the second and so on, until a save has fewer calls than
        // that and succeeds. The limit of 20 keeps the loop from running forever.
        for (int call = 0;; ++call) {
            ASSERT_LT(call, 20);
            ASSERT_EQ(open(), 0);
            ASSERT_EQ(SR_write_res_in_generic_prefs(file, id("CPGM"), 1, bytes("new")), 0);
            bool failed = false;
            {
                // Lives only while the file is closed, so opening before and reading after it
                // aren't disturbed.
                FailingCall failing(call, error);
                const Result closed = SR_close_generic_prefs(file);
                failed = failing.failed();
                EXPECT_EQ(closed.ok(), !failed) << call;
            }
            const std::string now = read();
            // A failure after the new file has taken its place may leave the new settings. Without
            // a failure the old ones are wrong.
            EXPECT_TRUE(now == "new" || (failed && now == "old")) << now << call;
            // No temporary file may be left beside the settings, even after a failure.
            EXPECT_EQ(std::distance(std::filesystem::directory_iterator(places.own_folder), {}), 1);
            if (!failed)
                break;
            write("old");
        }
    }
}

TEST_F(PreferencesTest, a_full_disk_keeps_what_was_there)
{
    write("old");
    rlimit before {};
    ::getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered, so the process can raise it again afterwards.
    const rlimit little {1000, before.rlim_max};
    // A write beyond the limit would end the process by this signal. Ignored, it lets the write
    // fail with an error instead.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    ASSERT_EQ(open(), 0);
    ASSERT_EQ(SR_write_res_in_generic_prefs(file, id("CPGM"), 1, bytes("new")), 0);
    ::setrlimit(RLIMIT_FSIZE, &little);
    const Result closed = SR_close_generic_prefs(file);
    ::setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(closed, file_error::disk_full);
    EXPECT_EQ(read(), "old");
}

TEST_F(PreferencesTest, a_killed_program_leaves_sound_settings)
{
    write("0");
    for (int round = 0; round < 15; ++round) {
        const pid_t child = ::fork();
        // The child saves without end and never gets back to the test framework; only the kill
        // stops it.
        if (child == 0) {
            for (int i = 0;; ++i)
                write(std::string(i % 100 + 1, '0'));
        }
        // The wait grows from 3 to 17 milliseconds, so the kill meets the saves at different
        // moments.
        std::this_thread::sleep_for(std::chrono::milliseconds(3 + round));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // Each version consists of zeros alone, so any other first character means damage.
        EXPECT_EQ(read().front(), '0');
    }
    // Made once, by the first write: in no round did the parent have to begin with new settings.
    EXPECT_EQ(fills, 1);
}
