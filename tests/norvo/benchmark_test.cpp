/*
 * Runs a benchmark from initbench to disposebench in a scratch data folder and checks that its
 * result line is written and that the file of the disk test is gone.
 */
#include "norvo/shell/benchmark.h"

#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace norvo;

TEST(Benchmark, leaves_its_line_and_nothing_else)
{
    const Scratch scratch;
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    auto benchmark = initbench("", "Disco: ", true);
    ASSERT_EQ(startbench(benchmark.get()), 0);
    EXPECT_EQ(testdisk_RW(50), 0);
    EXPECT_EQ(testcpu(50), 1);
    ASSERT_EQ(stopbench(benchmark.get()), 0);
    // Kept before disposebench takes the benchmark over, since the line has to end with this same
    // time.
    const std::string elapsed = std::to_string(benchmark->elapsed);
    ASSERT_EQ(disposebench(std::move(benchmark)), 0);
    std::vector<std::byte> line;
    ASSERT_EQ(read_file(scratch / "norvo/BenchResult.txt", line), 0);
    const std::string_view text(reinterpret_cast<const char*>(line.data()), line.size());
    EXPECT_TRUE(text.ends_with("\tDisco: " + elapsed)) << text;
    EXPECT_FALSE(std::filesystem::exists(scratch / "norvo/TestReadWrite.txt"));
    EXPECT_EQ(stopbench(nullptr), no_benchmark);
    unsetenv("XDG_DATA_HOME");
}
