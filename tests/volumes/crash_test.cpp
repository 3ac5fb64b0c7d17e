// Whatever happens to a container in the middle of its work, it opens again as it was at a sync point.
#include "tests/volumes/containers.h"

#include "kt4/base/sort.h"
#include "kt4/volumes/pre_images.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>

namespace {

class Crash : public testing::Test {
protected:
    void SetUp() override { ASSERT_GE(XJStart(), 0); }

    static Contents reopened(const std::string& file, int flags)
    {
        XJContainer container;
        EXPECT_EQ(XJOpen(container, file, flags), 0);
        // After a failed open there may be no blocks to walk. Empty contents then let the caller's
        // comparison go on beside the failure already noted.
        const Contents contents = container.cluster.blocks ? contents_of(container) : Contents {};
        EXPECT_EQ(XJClose(container), 0);
        return contents;
    }

    // Changes a new container and syncs it, several times. `to_come` is told what each sync point will hold,
    // `synced` when it stands. Answers the first error.
    Result work(unsigned seed, int rounds, const std::function<void(const Contents&)>& to_come,
        const std::function<void()>& synced)
    {
        // The changes depend on the seed alone, so a second run with the same arguments passes
        // through the same contents, round by round.
        std::mt19937 random(seed);
        Contents now;
        XJContainer container;
        if (const Result opened = XJOpen(container, path, cluster_flag::sync_by_call); !opened.ok())
            return opened;
        for (int round = 1; round <= rounds; ++round) {
            for (int i = 0; i < 4; ++i)
                change_something(container, now, random, 6'000);
            // Told before anything of this round is flushed or synced: a cut in the middle of the
            // sync may already leave the new state, and the caller must know it by then.
            to_come(now);
            if (round % 3 == 2)  // that reaches the file, but is no sync point
                if (const Result written = XJFlush(container); !written.ok())
                    return written;
            // The round number becomes the sync ID, by which a_killed_program_leaves_a_sync_point
            // finds the matching contents. The last round ends with the close instead, which is
            // given no number.
            if (const Result done = round == rounds ? XJClose(container) : XJSync(container, round);
                !done.ok())
                return done;
            synced();
        }
        return 0;
    }

    // The same while it returns to the sync point.
    static void cut_again(const std::filesystem::path& folder, const Contents& expected)
    {
        // Recording starts before the container is opened for writing, so the writes that put it
        // back are themselves cut at each place. Every state left by that must still lead to the
        // same contents.
        PowerCut power(folder);
        EXPECT_TRUE(reopened(folder / "one.NORV", 0) == expected);
        power.visit(
            [&](const std::filesystem::path& left, int) {
                EXPECT_TRUE(reopened(left / "one.NORV", 0) == expected) << "cut in its return";
            },
            PowerCut::Writes::in_any_order);
    }

    const Scratch scratch;
    const std::string path = scratch / "one.NORV";
};

}

TEST_F(Crash, a_power_cut_leaves_the_last_sync_point)
{
    ASSERT_EQ(XJCreate(path, 0, 0), 0);
    PowerCut power(scratch.folder);
    // Entry 0 is the empty container just created, so the number of marks passed is also the index
    // of the last sync point that stands.
    std::vector<Contents> points(1);
    ASSERT_EQ(work(
                  1, 4, [&](const Contents& next) { points.push_back(next); }, [&] { power.mark(); }),
        0);
    int states = 0;
    power.visit(
        [&](const std::filesystem::path& left, int marks) {
            if (HasFailure())
                return;
            const std::string file = left / "one.NORV";
            // Reading comes first because it leaves the files as the cut left them, for the
            // openings with write access that follow.
            const Contents read = reopened(file, cluster_flag::read_only);
            const auto last = points.begin() + marks;
            // After 2 marks the container holds points[2], or points[3] if the sync under way had
            // got far enough. After the fourth mark there is no next entry, and points[4] must be
            // there.
            EXPECT_TRUE(read == *last || (last + 1 != points.end() && read == last[1])) << "after " << marks;
            if (++states % 16 == 0)
                cut_again(left, read);
            EXPECT_TRUE(reopened(file, 0) == read) << "who writes finds the same";
            EXPECT_FALSE(std::filesystem::exists(volumes::pre_image_path(file)));
        },
        PowerCut::Writes::in_any_order);
    EXPECT_GT(states, 50);
}

TEST_F(Crash, a_failing_call_is_told_and_loses_nothing)
{
    install_error_reporter([](std::int32_t, Code, std::string_view, int) {});
    // Each pass lets a later call fail, with EIO for even n and ENOSPC for odd. The loop ends with
    // the first pass in which no call failed, as n has then gone beyond all calls that work makes.
    for (int n = 0; !HasFailure(); ++n) {
        ASSERT_EQ(XJCreate(path, 0, 0), 0);
        std::vector<Contents> points(1);
        std::size_t done = 0;
        bool failed = false;
        Result result = 0;
        {
            FailingCall call(n, n % 2 ? ENOSPC : EIO);
            result = work(
                2, 3, [&](const Contents& next) { points.push_back(next); }, [&] { ++done; });
            // Asked while the object still lives. The block then ends its effect, so that the
            // reopening below runs with calls that work.
            failed = call.failed();
        }
        const Contents left = reopened(path, 0);
        // If the second sync fails, done is 1 and points has three entries: points[1] is the last
        // that stood, points[2] the one under way. Either is whole, anything else is a mixture.
        EXPECT_TRUE(left == points[done] || left == points.back()) << n;
        EXPECT_TRUE(!result.ok() || done == 3) << n;
        if (!failed)
            break;
    }
    install_error_reporter(nullptr);
}

// Neither a killed program nor a full disk comes by way of what the other tests replace.
TEST_F(Crash, a_killed_program_leaves_a_sync_point)
{
    constexpr int rounds = 24;
    std::vector<Contents> points(1);
    ASSERT_EQ(XJCreate(path, 0, 0), 0);
    // An undisturbed run collects the contents for each round. The children below use the same
    // seed and number of rounds, so these contents hold for them as well.
    ASSERT_EQ(work(
                  3, rounds, [&](const Contents& next) { points.push_back(next); }, [] {}),
        0);
    std::set<std::int32_t> met;
    for (int round = 0; round < rounds; round += 2) {
        const bool disk_is_full = round == 0;
        int news[2] {};
        ASSERT_EQ(XJCreate(path, 0, 0), 0);
        ASSERT_EQ(::pipe(news), 0);
        const pid_t child = ::fork();
        // The child leaves through _exit on each path, so it never returns into the test run it
        // was copied from.
        if (child == 0) {
            const rlimit small {60'000, 60'000};
            if (disk_is_full)
                ::setrlimit(RLIMIT_FSIZE, &small);
            // Writing beyond the size limit raises SIGXFSZ, which would end the child by default.
            // Ignored, it lets the write fail with an error that work can answer.
            std::signal(SIGXFSZ, SIG_IGN);
            install_error_reporter([](std::int32_t, Code, std::string_view, int) {});
            const auto tell = [&] {
                if (::write(news[1], "s", 1) != 1)
                    ::_exit(2);
            };
            ::_exit(work(
                        3, rounds, [](const Contents&) {}, tell)
                        .ok()
                    ? 0
                    : 1);
        }
        char synced = 0;
        // One byte arrives for each sync point, so at least this many stand before the kill. The
        // pause then varies from round to round, 194 microseconds for round 2 and 388 for round 4,
        // to hit different places in the work.
        for (int i = 0; i < round; ++i)
            ASSERT_EQ(::read(news[0], &synced, 1), 1);
        if (!disk_is_full) {
            ::usleep(static_cast<unsigned>(round) * 97 % 1000);
            ::kill(child, SIGKILL);
        }
        int status = 0;
        ASSERT_EQ(::waitpid(child, &status, 0), child);
        ::close(news[0]);
        ::close(news[1]);
        if (disk_is_full) {
            EXPECT_EQ(WEXITSTATUS(status), 1) << "it says so";
        }
        XJContainer container;
        std::int32_t last = 0;
        ASSERT_EQ(XJOpen(container, path, 0), 0);
        ASSERT_EQ(XJGetSyncID(container, last), 0);
        const Contents left = contents_of(container);
        // The ID tells which sync point the container claims to hold: with 5 it must equal
        // points[5]. The last entry is allowed besides, for a child that got as far as its close.
        EXPECT_TRUE(left == points[static_cast<std::size_t>(last)] || left == points.back()) << last;
        met.insert(last);
    }
    // At least four different IDs must have been met, or the kills fell too close together to show
    // much.
    EXPECT_GT(met.size(), 3u);
}

// Earlier versions left pre-images of another making: block 0 isn't among them, a block may be saved twice,
// and what data blocks keep at the place of the check word must be found again.
TEST_F(Crash, what_earlier_versions_left_is_put_back)
{
    ASSERT_EQ(XJCreate(path, 0, 0), 0);
    Contents expected;
    XJContainer container;
    ASSERT_EQ(XJOpen(container, path, 0), 0);
    std::mt19937 random(4);
    for (int i = 0; i < 20; ++i)
        change_something(container, expected, random, 9'000);
    ASSERT_EQ(XJClose(container), 0);

    std::vector<std::byte> whole;
    ASSERT_EQ(read_file(path, whole), 0);
    std::vector<std::byte> now = whole;
    std::vector<std::byte> images;
    const auto save = [&images](std::span<const std::byte> block) {
        const std::size_t begin = images.size();
        images.insert(images.end(), block.begin(), block.end());
        images[begin] = std::byte {'%'};
        // The sum is taken over the block as it was, before the mark and the sum itself replace
        // three of its bytes. Whoever puts the block back has to restore these before the sum can
        // agree.
        store_big<std::uint16_t>(&images[begin + 18], static_cast<std::uint16_t>(Kt2CRC32(0, block)));
    };
    for (std::size_t at = volumes::block_size; at < whole.size(); at += volumes::block_size) {
        const auto block = std::span(whole).subspan(at, volumes::block_size);
        // Blocks that don't carry their own offset at byte 4 are neither saved nor damaged. In the
        // others the first 20 bytes stay, and the next 500 are spoilt.
        if (load_big<std::int32_t>(block.data() + 4) != static_cast<std::int32_t>(at))
            continue;
        save(block);
        std::ranges::fill(std::span(now).subspan(at + 20, 500), std::byte {0x55});
    }
    // Stored before the file grows, so it is the old length. The check below expects the file to
    // be cut back to it, without the 5'000 bytes added next.
    store_big<std::int32_t>(&now[28], static_cast<std::int32_t>(now.size()));
    now.resize(now.size() + 5'000, std::byte {0x66});
    const std::string beside = volumes::pre_image_path(path);
    const auto check = [&](std::size_t length, const Contents& content) {
        ASSERT_EQ(replace_file(path, now), 0);
        ASSERT_EQ(replace_file(beside, std::span(images).first(length)), 0);
        EXPECT_TRUE(reopened(path, cluster_flag::read_only) == content);
        EXPECT_EQ(std::filesystem::file_size(path), now.size()) << "who reads writes nothing";
        EXPECT_TRUE(reopened(path, 0) == content);
        EXPECT_EQ(std::filesystem::file_size(path), whole.size());
    };
    check(images.size(), expected);
    // This second image is taken from the spoilt file. Contents must come out as before, so the
    // image saved first has to win over a later one of the same block.
    save(std::span(now).subspan(volumes::block_size, volumes::block_size));
    images.insert(images.end(), 3'000, std::byte {'%'});  // cut off
    check(images.size(), expected);

    // One changed bit in the midst of the images, unlike the cut-off end above, must make the
    // opening fail.
    images[5'000] ^= std::byte {1};
    ASSERT_EQ(replace_file(path, now), 0);
    ASSERT_EQ(replace_file(beside, images), 0);
    install_error_reporter([](std::int32_t, Code, std::string_view, int) {});
    EXPECT_EQ(XJOpen(container, path, 0), volume_error::damaged) << "a mixture of two states would be worse";
    install_error_reporter(nullptr);
    // The refused opening must leave both files at their full length, so that nothing needed for a
    // rescue is gone.
    EXPECT_EQ(std::filesystem::file_size(path), now.size());
    EXPECT_EQ(std::filesystem::file_size(beside), images.size());
}
