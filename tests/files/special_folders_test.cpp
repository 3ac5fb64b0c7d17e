#include "kt4/files/special_folders.h"

#include "kt4/files/volumes.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace special_folder;

class SpecialFolders : public testing::Test {
protected:
    void SetUp() override
    {
        ::setenv("HOME", scratch.folder.c_str(), 1);
        for (const char* variable : {"XDG_CONFIG_HOME", "XDG_STATE_HOME"})
            ::unsetenv(variable);
    }
    void TearDown() override { ::setenv("HOME", home.c_str(), 1); }

    const Scratch scratch;
    const std::string home = ::getenv("HOME") ? ::getenv("HOME") : "/";
};

TEST_F(SpecialFolders, lie_where_the_desktop_says)
{
    FileSpec folder;
    EXPECT_EQ(FAFindSpecialFolder(user, folder), bad_argument);
    EXPECT_EQ(FAFindSpecialFolder(user | preferences, folder), file_error::not_found);
    EXPECT_EQ(FAFindSpecialFolder(documents, folder), 0);
    EXPECT_EQ(folder, scratch / "");
    EXPECT_EQ(FAFindSpecialFolder(user | preferences | create, folder), 0);
    EXPECT_EQ(folder, scratch / ".config/");
    EXPECT_EQ(FAFindSpecialFolder(user | logs | create, folder), 0);
    EXPECT_EQ(folder, scratch / ".local/state/");
    std::ofstream(scratch / ".config/user-dirs.dirs") << "# names\nXDG_DOCUMENTS_DIR=\"$HOME/Documenti\"\n";
    EXPECT_EQ(FAFindSpecialFolder(documents | create, folder), 0);
    EXPECT_EQ(folder, scratch / "Documenti/");
    EXPECT_EQ(FAFindSpecialFolder(special_folder::system | preferences, folder), 0);
    EXPECT_EQ(folder, "/etc/");
    EXPECT_EQ(FAGetProgramFileSpec(folder), 0);
    EXPECT_EQ(FAFileExists(folder + "test_files"), 1);
}

TEST(Volumes, tell_their_room)
{
    FAVolumeSearch search;
    int start_ups = 0;
    Result next = 0;
    while ((next = FAFindNextVolume(search)) == 0) {
        EXPECT_EQ(FAFileExists(search.folder), 2);
        EXPECT_GE(search.total_kb, search.free_kb) << search.folder;
        start_ups += search.flags & volume_flag::start_up ? 1 : 0;
    }
    EXPECT_EQ(next, 1);
    EXPECT_EQ(start_ups, 1);

    const Scratch scratch;
    std::int64_t free_kb = 0;
    std::int64_t total_kb = 0;
    EXPECT_EQ(FAGetVolumeFreeSpace(scratch / "new", &free_kb, &total_kb), 0);
    EXPECT_GT(free_kb, 0);
    EXPECT_GE(total_kb, free_kb);
    EXPECT_EQ(FAGetVolumeFreeSpace(scratch / "none/new", &free_kb, nullptr), file_error::not_found);
    EXPECT_EQ(FAFlushVolume(scratch / "new"), 0);
}
