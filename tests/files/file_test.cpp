#include "kt4/files/file.h"

#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <sys/resource.h>

static std::string content(const std::string& path)
{
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

static void write(const std::string& path, std::string_view text)
{
    std::ofstream(path, std::ios::binary) << text;
}

TEST(Path, a_name_goes_beside_a_file_and_into_a_folder)
{
    const struct {
        const char* base;
        const char* name;
        const char* expected;
    } cases[] = {
        {"/Work/Data/ditta.solv", "a.txt", "/Work/Data/a.txt"},
        {"/Work/Data/", "a.txt", "/Work/Data/a.txt"},
        {"/Work/", "../etc/passwd", "/Work/passwd"},
        {"/Work/", "..", ""},
        {"/Work/", "12/", ""},
    };
    for (const auto& c : cases) {
        FileSpec spec = "old";
        EXPECT_EQ(FASetFileSpec(spec, c.base, c.name), *c.expected ? 0 : file_error::bad_name) << c.name;
        EXPECT_EQ(spec, c.expected);
    }
}

TEST(Path, extensions_name_types)
{
    EXPECT_EQ(FAGetIDFromExtension("archive.tar.gz"), id("GZ  "));
    EXPECT_EQ(FAGetIDFromExtension("a.jpeg"), id("JPEG"));
    EXPECT_EQ(FAGetIDFromExtension("a."), id("    "));
    EXPECT_EQ(FAGetIDFromExtension("a.b/name"), 0u);
    EXPECT_EQ(without_extension("Rossi s.r.l..solv", id("SOLV")), "Rossi s.r.l.");
    EXPECT_EQ(without_extension("Rossi s.r.l.", id("SOLV")), "Rossi s.r.l.");
}

TEST(Path, finds_makes_renames_and_deletes)
{
    const Scratch scratch;
    FileSpec folder;
    EXPECT_EQ(FACreateOrFindDirectory(scratch / "Città", false, &folder), not_found);
    ASSERT_EQ(FACreateOrFindDirectory(scratch / "Città", true, &folder), 0);
    EXPECT_EQ(FACreate(folder + "Listino.TXT", id("NORS"), id("TEXT")), 0);
    EXPECT_EQ(FACreate(folder + "Listino.TXT", 0, 0), file_error::exists);
    EXPECT_EQ(FACreate(scratch / "none/a", 0, 0), file_error::not_found);
    EXPECT_EQ(FAFileExists(folder), 2);
    EXPECT_EQ(FAFileExists(folder + "Listino.TXT"), 1);
    EXPECT_EQ(FAFileExists(scratch / "none/a"), 0);
    EXPECT_EQ(as_on_disk(folder + "listino.txt"), folder + "Listino.TXT");
    FAFileInfo info;
    ASSERT_EQ(FAGetInfo(folder + "Listino.TXT", info), 0);
    EXPECT_TRUE(info.type == id("TEXT") || info.type == id("TXT "));

    write(folder + "other", "kept");
    EXPECT_EQ(FARename(folder + "Listino.TXT", folder + "other"), file_error::exists);
    EXPECT_EQ(content(folder + "other"), "kept");
    EXPECT_EQ(FAMove(folder + "other", scratch.folder.string() + "/"), 0);
    std::string seen;
    EXPECT_EQ(FALoopThruFiles(scratch.folder,
                  [&](const FileSpec& item, bool is_folder) {
                      seen += FAGetFileName(item) + (is_folder ? "/ " : " ");
                  }),
        0);
    EXPECT_TRUE(seen == "Città/ Listino.TXT other " || seen == "other Città/ Listino.TXT ") << seen;

    FileSpec spec = folder;
    ASSERT_EQ(FAUniqueFileName(spec, "Listino", ".TXT"), 0);
    EXPECT_EQ(spec, folder + "Listino1.TXT");
    FileSpec found;
    EXPECT_EQ(
        FAFileSpecFromURLString(found, "file://" + scratch.folder.string() + "/Citt%C3%A0/Listino.TXT"), 0);
    EXPECT_EQ(found, folder + "Listino.TXT");
    EXPECT_EQ(FADelete(folder), file_error::exists);
    EXPECT_EQ(FADelete(folder + "Listino.TXT"), 0);
    EXPECT_EQ(FADelete(folder + "Listino.TXT"), file_error::not_found);
}

TEST(File, lines_end_in_any_way)
{
    const Scratch scratch;
    write(scratch / "lines", "ab\r\n\rc\n\nde");
    FAFileHandle file;
    ASSERT_EQ(FAOpen(file, scratch / "lines", file_mode::read), 0);
    const std::pair<int, const char*> lines[]
        = {{line_kind::crlf, "ab"}, {line_kind::cr, ""}, {line_kind::lf, "c"}, {line_kind::lf, ""},
            {line_kind::unfinished, "de"}, {file_error::end_of_file, ""}};
    for (const auto& [kind, text] : lines) {
        std::string line;
        EXPECT_EQ(FAReadLine(file, line), kind) << text;
        EXPECT_EQ(line, text);
    }
}

TEST(File, reads_and_writes_at_its_position)
{
    const Scratch scratch;
    FAFileHandle file;
    EXPECT_EQ(FAOpen(file, scratch / "a", file_mode::read), file_error::not_found);
    ASSERT_EQ(FACreateEx(file, scratch / "a", 0, 0, file_mode::open_new), 0);
    FAFileHandle second;
    EXPECT_EQ(FAOpen(second, scratch / "a", file_mode::read_write), file_error::open_for_writing);
    EXPECT_EQ(FAWrite(file, "abcdef"), 6);
    ASSERT_EQ(FASetPos(file, From::start, 2), 0);
    EXPECT_EQ(FAGetc(file), 'c');
    EXPECT_EQ(FAPutc(file, 'D'), 'D');
    EXPECT_EQ(FAGetPos(file), 4);
    std::byte bytes[10];
    EXPECT_EQ(FARead(file, bytes), 2);
    EXPECT_EQ(FAError(file), file_error::end_of_file);
    EXPECT_EQ(FAWriteEOL(file, line_kind::crlf), 2);
    EXPECT_EQ(FAGetEof(file), 8);
    EXPECT_EQ(FAClose(file), 0);
    EXPECT_EQ(content(scratch / "a"), "abcDef\r\n");
    EXPECT_EQ(FACreateEx(file, scratch / "a", 0, 0, file_mode::open_new), file_error::exists);
    ASSERT_EQ(FACreateEx(file, scratch / "a", 0, 0, file_mode::append), 0);
    EXPECT_EQ(FAGetPos(file), 8);
}

TEST(File, a_copy_is_whole_or_leaves_what_was_there)
{
    const Scratch scratch;
    const std::string big(600'000, 'x');
    write(scratch / "from", big);
    write(scratch / "to", "old");
    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", 0), file_error::exists);
    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "none", file_mode::replace_old), file_error::not_found);
    EXPECT_EQ(FADataCopy(scratch / "from", scratch / "from", file_mode::replace_old), bad_argument);
    for (const int flags : {file_mode::replace_old, file_mode::append})
        EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", flags,
                      [](std::int64_t copied, std::int64_t) { return copied > 0; }),
            stopped_by_caller);
    EXPECT_EQ(content(scratch / "to"), "old");

    rlimit before {};
    ::getrlimit(RLIMIT_FSIZE, &before);
    const rlimit little {300'000, before.rlim_max};
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    ::setrlimit(RLIMIT_FSIZE, &little);
    const Result full = FADataCopy(scratch / "to", scratch / "from", file_mode::replace_old);
    const Result full_end = FADataCopy(scratch / "to", scratch / "from", file_mode::append);
    ::setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(full, file_error::disk_full);
    EXPECT_EQ(full_end, file_error::disk_full);
    EXPECT_EQ(content(scratch / "to"), "old");

    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", file_mode::append), 0);
    EXPECT_EQ(content(scratch / "to"), "old" + big);
    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", file_mode::replace_old), 0);
    EXPECT_EQ(content(scratch / "to"), big);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(scratch.folder), {}), 2);
}
