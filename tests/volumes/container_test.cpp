// Containers as a whole: files go in, come out again, and lie there as earlier installations wrote them.
#include "kt4/volumes/container.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

TEST(Container, gives_back_what_was_put_in)
{
    ASSERT_EQ(XJStart(), 1);
    const Scratch scratch;
    const std::string path = scratch / "one.NORV";
    ASSERT_EQ(XJCreate(path, id("NORS"), id("NORV")), 0);
    XJContainer container;
    ASSERT_EQ(XJOpen(container, path, 0), 0);
    ASSERT_EQ(XJCreateFile(container, "hopl", 1, id("hopl")), 0);
    XJFile file;
    ASSERT_EQ(XJOpenFile(file, container, "HOPL", file_mode::read_write), 0);
    std::vector<std::byte> data(300'000);
    for (std::size_t i = 0; i < data.size(); ++i)
        data[i] = static_cast<std::byte>(i * 7 + i / 1000);
    EXPECT_EQ(XJWriteFile(file, data), 300'000);
    XJCloseFile(file);
    ASSERT_EQ(XJClose(container), 0);

    ASSERT_EQ(XJOpen(container, path, cluster_flag::read_only), 0);
    ASSERT_EQ(XJOpenFile(file, container, "hopl", file_mode::read), 0);
    std::vector<std::byte> back(data.size());
    EXPECT_EQ(XJReadFile(file, back), 300'000);
    EXPECT_TRUE(back == data);
}
