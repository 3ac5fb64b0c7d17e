/*
 * Works on real files in a scratch folder: names and paths, attributes, open files and copies.
 * Most tests call one operation after the other on the same file, so later expectations rest on
 * earlier steps. The disk is read past the open handle, which shows when a change really arrives
 * there. Failures are provoked for real, by a limit on the length of files and by rights that are
 * taken away.
 */
#include "kt4/files/file.h"

#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <sys/resource.h>
#include <sys/stat.h>

// Replaces what the file held. The stream is a temporary, so the file is closed and complete when
// the statement ends.
static void write(const std::string& path, std::string_view text)
{
    std::ofstream(path, std::ios::binary) << text;
}

// No file gets longer than that while it lives.
class FullDisk {
public:
    // Lowers only the soft limit and keeps the hard one, so the destructor can raise it again
    // without special rights. The limit holds for the whole process, not for one file.
    explicit FullDisk(rlim_t longest)
    {
        ::getrlimit(RLIMIT_FSIZE, &before);
        const rlimit little {longest, before.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &little);
    }
    // The limit goes up before the handler returns, so the signal cannot strike in between.
    ~FullDisk()
    {
        ::setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
    }
    // A copy would put the old limit and handler back a second time.
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit before {};
    // Writing past the limit raises SIGXFSZ, which ends the program by default; ignored, it lets
    // the write fail with an error. A member is initialized before the constructor's body runs, so
    // this happens before the limit falls.
    void (*handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

TEST(Path, a_name_goes_beside_a_file_and_into_a_folder)
{
    // Only the last part of a name counts, so ../etc/passwd stays in /Work as passwd. Where no
    // usable name is left, the old spec is emptied; an empty expectation therefore stands for
    // bad_name.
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
    FileSpec spec;
    EXPECT_EQ(FASetFileSpec(spec, "/Work/", "Fatture %d-%s.txt", 7, "2026"), 0);
    EXPECT_EQ(spec, "/Work/Fatture 7-2026.txt");
    // The answer is the length of the new name without its folder: 9 for the prefix, 18 for the
    // old name and 1 for the tilde.
    EXPECT_EQ(FAAdjustFileName(spec, "Copia di ", "~"), 28);
    // 230 more characters would make 258, beyond the 255 bytes that Linux file systems commonly
    // allow. The refused change leaves the spec alone.
    EXPECT_EQ(FAAdjustFileName(spec, std::string(230, 'x'), ""), file_error::bad_name);
    EXPECT_EQ(spec, "/Work/Copia di Fatture 7-2026.txt~");
    EXPECT_THROW(ignore(FASetFileSpec(spec, "", "%s", std::string(1280, 'x')), "too long"), FatalExit);
}

TEST(Path, extensions_name_types)
{
    EXPECT_EQ(FAGetExtensionFromFileName("archive.tar.gz"), "gz");
    EXPECT_EQ(FAGetExtensionFromFileName("a."), "");
    // The type is the extension in upper case, filled up with blanks to four characters. A closing
    // dot gives four blanks, while the dot in a.b/name belongs to the folder and gives 0.
    EXPECT_EQ(FAGetIDFromExtension("archive.tar.gz"), id("GZ  "));
    EXPECT_EQ(FAGetIDFromExtension("a.jpeg"), id("JPEG"));
    EXPECT_EQ(FAGetIDFromExtension("a."), id("    "));
    EXPECT_EQ(FAGetIDFromExtension("a.b/name"), 0u);
}

TEST(Path, finds_makes_renames_and_deletes)
{
    const Scratch scratch;
    FileSpec folder;
    EXPECT_EQ(FACreateOrFindDirectory(scratch / "Città", false, &folder), not_found);
    // The folder comes back with its closing slash, which the sums of folder and name below rely
    // on.
    ASSERT_EQ(FACreateOrFindDirectory(scratch / "Città", true, &folder), 0);
    EXPECT_EQ(FACreate(folder + "Listino.TXT", id("NORS"), id("TEXT")), 0);
    EXPECT_EQ(FACreate(folder + "Listino.TXT", 0, 0), file_error::exists);
    EXPECT_EQ(FACreate(scratch / "none/a", 0, 0), file_error::not_found);
    // 2 stands for a folder, 1 for a file and 0 for nothing.
    EXPECT_EQ(FAFileExists(folder), 2);
    EXPECT_EQ(FAFileExists(folder + "Listino.TXT"), 1);
    EXPECT_EQ(FAFileExists(scratch / "none/a"), 0);
    // A name is found although its case differs, and as_on_disk gives the spelling that the disk
    // has.
    EXPECT_EQ(FAFileExists(folder + "listino.txt"), 1);
    EXPECT_EQ(as_on_disk(folder + "listino.txt"), folder + "Listino.TXT");
    // These characters have no upper or lower case, so a search that ignores case must still tell
    // them apart.
    write(scratch / "漢.txt", "");
    EXPECT_EQ(FAFileExists(scratch / "字.txt"), 0);
    EXPECT_EQ(FADelete(scratch / "漢.txt"), 0);
    FAFileInfo info;
    ASSERT_EQ(FAGetInfo(folder + "Listino.TXT", info), 0);
    // Where the file system keeps no attributes, the type comes from the extension.
    EXPECT_TRUE(info.type == id("TEXT") || info.type == id("TXT "));

    write(folder + "other", "kept");
    EXPECT_EQ(FARename(folder + "Listino.TXT", folder + "other"), file_error::exists);
    EXPECT_EQ(contents_of(folder + "other"), "kept");
    EXPECT_EQ(FAMove(folder + "other", scratch.folder.string() + "/"), 0);
    std::string seen;
    EXPECT_EQ(FALoopThruFiles(scratch.folder,
                  [&](const FileSpec& item, bool is_folder) {
                      seen += FAGetFileName(item) + (is_folder ? "/ " : " ");
                  }),
        0);
    // The order within a folder is up to the file system, but the content of a folder follows
    // right behind it, which leaves two possible orders.
    EXPECT_TRUE(seen == "Città/ Listino.TXT other " || seen == "other Città/ Listino.TXT ") << seen;

    FileSpec spec = folder;
    ASSERT_EQ(FAUniqueFileName(spec, "Listino", ".TXT"), 0);
    EXPECT_EQ(spec, folder + "Listino1.TXT");
    ASSERT_EQ(FAUniqueFileName(spec, {}, ".tmp", 20), 0);
    EXPECT_EQ(spec, folder + "_$$_$1.tmp");
    EXPECT_EQ(FAUniqueFileName(spec, "a", ".temp"), bad_argument);
    EXPECT_EQ(FAUniqueFileName(spec, "a", ".tmp", 7), bad_argument);
    // The new name comes without a folder, and the file stays where it is.
    EXPECT_EQ(FARenameDirect(folder + "Listino.TXT", "b.txt"), 0);
    EXPECT_EQ(FARenameDirect(folder + "b.txt", "Listino.TXT"), 0);
    FileSpec found;
    // %C3%A0 are the two UTF-8 bytes of à.
    EXPECT_EQ(
        FAFileSpecFromURLString(found, "file://" + scratch.folder.string() + "/Citt%C3%A0/Listino.TXT"), 0);
    EXPECT_EQ(found, folder + "Listino.TXT");
    // A folder that still holds a file is not deleted, and the answer is exists.
    EXPECT_EQ(FADelete(folder), file_error::exists);
    EXPECT_EQ(FADelete(folder + "Listino.TXT"), 0);
    EXPECT_EQ(FADelete(folder + "Listino.TXT"), file_error::not_found);
}

TEST(Path, attributes_are_kept)
{
    const Scratch scratch;
    const FileSpec spec = scratch / "a.txt";
    ASSERT_EQ(FACreate(spec, id("NORS"), id("PDIC")), 0);
    FAFileInfo info;
    ASSERT_EQ(FAGetInfo(spec, info), 0);
    info.modified = 1'000'000'000;
    ASSERT_EQ(FASetInfo(spec, info), 0);
    ASSERT_EQ(FAGetInfo(spec, info), 0);
    EXPECT_EQ(info.modified, 1'000'000'000);
    // Only the time of the last change was set far back; the creation still lies at the start of
    // this test.
    EXPECT_GT(info.created, info.modified);
    FAShellInfo shell;
    EXPECT_EQ(FAGetShellInfo(scratch / "none", shell), file_error::not_found);
    // The call before failed and left shell unfilled, and such a one is refused.
    EXPECT_EQ(FASetShellInfo(spec, shell), general_error(-14));
    ASSERT_EQ(FAGetShellInfo(spec, shell), 0);
    shell.bytes[9] = 'x';
    if (FASetShellInfo(spec, shell) != 0)
        GTEST_SKIP() << "this file system keeps no attributes";
    // Only the first eight bytes may change: TEXT, then four zeros for the 0. The x in byte 9
    // shows that the rest is kept.
    set_file_type(spec, 0, id("TEXT"));
    ASSERT_EQ(FAGetShellInfo(spec, shell), 0);
    EXPECT_EQ(std::string(shell.bytes.data(), 10), std::string("TEXT\0\0\0\0\0x", 10));
}

TEST(File, lines_end_in_any_way)
{
    const Scratch scratch;
    // The second \r follows a finished \r\n and so ends an empty line of its own, as does the
    // second \n after c. The last line has no ending and is told as unfinished; end_of_file comes
    // only with the read after it.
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
    // While the first handle is open for writing, nobody else gets to write.
    EXPECT_EQ(FAOpen(second, scratch / "a", file_mode::read_write), file_error::open_for_writing);
    EXPECT_EQ(FAWrite(file, "abcdef"), 6);
    ASSERT_EQ(FASetPos(file, From::start, 2), 0);
    // Reading and writing share one position: c moves it from 2 to 3, and D replaces d there and
    // leaves it at 4.
    EXPECT_EQ(FAGetc(file), 'c');
    EXPECT_EQ(FAPutc(file, 'D'), 'D');
    EXPECT_EQ(FAGetPos(file), 4);
    std::byte bytes[10];
    // Only ef is left of the ten bytes asked for. The short count is no error in itself; FAError
    // tells why, and writing can go on.
    EXPECT_EQ(FARead(file, bytes), 2);
    EXPECT_EQ(FAError(file), file_error::end_of_file);
    EXPECT_EQ(FAWriteEOL(file, line_kind::crlf), 2);
    EXPECT_EQ(FAGetEof(file), 8);
    EXPECT_EQ(FAClose(file), 0);
    EXPECT_EQ(contents_of(scratch / "a"), "abcDef\r\n");
    EXPECT_EQ(FACreateEx(file, scratch / "a", 0, 0, file_mode::open_new), file_error::exists);
    ASSERT_EQ(FACreateEx(file, scratch / "a", 0, 0, file_mode::append), 0);
    EXPECT_EQ(FAGetPos(file), 8);
}

TEST(File, lines_may_end_at_a_chosen_character_and_have_any_length)
{
    const Scratch scratch;
    FAFileHandle file;
    ASSERT_EQ(FACreateEx(file, scratch / "a", 0, 0, file_mode::open_new), 0);
    const std::string text(3000, 'x');
    // 3000 letters, the semicolon and two digits.
    EXPECT_EQ(FAPrintf(file, "%s;%d", text, 12), 3003);
    ASSERT_EQ(FAReopen(file, file_mode::read), 0);
    EXPECT_EQ(FAGetFileFS(file), scratch / "a");
    EXPECT_EQ(FAWrite(file, "x"), file_error::write_protected);
    std::string line;
    EXPECT_EQ(FAReadLine(file, line, ';'), ';');
    EXPECT_EQ(line, text);
    // With a chosen character the rest of the file comes along with end_of_file, not with
    // unfinished as for ordinary lines.
    EXPECT_EQ(FAReadLine(file, line, ';'), file_error::end_of_file);
    EXPECT_EQ(line, "12");
    std::byte bytes[3];
    // Two bytes before the end there are fewer than the three asked for. From 2999 they are the
    // last x, the semicolon and the 1.
    EXPECT_EQ(FAGetBytes(file, bytes, From::end, -2), file_error::end_of_file);
    EXPECT_EQ(FAGetBytes(file, bytes, From::start, 2999), 0);
    EXPECT_EQ(bytes[1], std::byte {';'});
    EXPECT_EQ(FASetPos(file, From::start, -1), before_start);
}

TEST(File, in_memory_it_changes_as_a_whole)
{
    const Scratch scratch;
    const FileSpec spec = scratch / "a";
    write(spec, "0123456789");
    FAFileHandle file;
    ASSERT_EQ(FAOpen(file, spec, file_mode::read_write | file_mode::in_memory), 0);
    EXPECT_EQ(FAGetEof(file), 10);
    // A refused move leaves the position where it was.
    EXPECT_EQ(FASetPos(file, From::end, 1), behind_end);
    EXPECT_EQ(FAGetPos(file), 0);
    // The length 2 keeps the closing zero of the literal out. The position then stands behind the
    // new bytes, so c follows them.
    EXPECT_EQ(FAPutBytes(file, std::as_bytes(std::span("ab", 2)), From::end), 0);
    EXPECT_EQ(FAPutc(file, 'c'), 'c');
    // Until the flush, the changes are in memory only.
    EXPECT_EQ(contents_of(spec), "0123456789");
    ASSERT_EQ(FAFlush(file), 0);
    EXPECT_EQ(contents_of(spec), "0123456789abc");
    EXPECT_EQ(FAFileIsWriteable(spec), 0) << "it stays locked";

    ASSERT_EQ(FASetPos(file, From::start, 4), 0);
    EXPECT_EQ(FAGetc(file), '4');
    ASSERT_EQ(FASetEof(file, 5), 0);
    EXPECT_EQ(FAGetc(file), file_error::end_of_file);
    {
        // The five bytes to be saved exceed the limit of 2, so saving fails halfway. The old 13
        // bytes must still be on the disk, and the handle must stay open with its content so that
        // a second close can succeed.
        const FullDisk full(2);
        EXPECT_EQ(FAClose(file), file_error::disk_full);
    }
    EXPECT_EQ(contents_of(spec), "0123456789abc");
    EXPECT_EQ(FAClose(file), 0) << "nothing was lost";
    EXPECT_EQ(contents_of(spec), "01234");
    // Closing has given up the lock.
    EXPECT_EQ(FAFileIsWriteable(spec), 1);

    // With scratch the content can be changed although the file was opened for reading, and
    // closing drops the changes.
    ASSERT_EQ(FAOpen(file, spec, file_mode::read | file_mode::in_memory | file_mode::scratch), 0);
    EXPECT_EQ(FAWrite(file, "xyz"), 3);
    EXPECT_EQ(FAClose(file), 0);
    EXPECT_EQ(contents_of(spec), "01234");
}

TEST(File, a_full_disk_is_told_at_the_latest_when_it_closes)
{
    const Scratch scratch;
    FAFileHandle file;
    ASSERT_EQ(FACreateEx(file, scratch / "a", 0, 0, file_mode::open_new), 0);
    // 2000 lines of 7 bytes make 14,000, so the limit is passed on the way. The answers of
    // FAPrintf are not looked at, and the FAGetPos in between must not swallow the error before
    // the close.
    const FullDisk full(10'000);
    for (int i = 0; i < 2000; ++i)
        FAPrintf(file, "%d\n", 100'000 + i);
    FAGetPos(file);
    EXPECT_EQ(FAClose(file), file_error::disk_full);
    // Unlike a file in memory, this one is given up by the failed close, so there is nothing left
    // to close.
    EXPECT_EQ(FAClose(file), bad_argument);
}

// The administrator may do everything, so the test steps back first.
TEST(File, what_may_not_be_written_stays)
{
    const Scratch scratch;
    const FileSpec spec = scratch / "a";
    write(spec, "old");
    ::chmod(spec.c_str(), 0444);
    ::chmod(scratch.folder.c_str(), 0555);
    // Only the effective user changes, so the old one can be taken back at the end. The rights are
    // withdrawn before that, since only the owner or the administrator may change them.
    const uid_t before = ::geteuid();
    ASSERT_EQ(::seteuid(before ? before : 65534), 0);
    FAFileHandle file;
    EXPECT_EQ(FAFileIsWriteable(spec), 0);
    EXPECT_EQ(FAOpen(file, spec, file_mode::read_write), file_error::write_protected);
    EXPECT_EQ(FACreateEx(file, spec, 0, 0, file_mode::replace_old), file_error::write_protected);
    EXPECT_EQ(FACreate(scratch / "b", 0, 0), file_error::write_protected);
    EXPECT_EQ(FADataCopy(scratch / "b", spec, 0), file_error::write_protected);
    EXPECT_EQ(FARenameDirect(spec, "b"), file_error::write_protected);
    FAFileInfo info;
    EXPECT_EQ(FAGetInfo(spec, info), 0);
    EXPECT_TRUE(info.locked);
    // Comes before the folder is opened again, which needs the owner's rights.
    EXPECT_EQ(::seteuid(before), 0);
    ::chmod(scratch.folder.c_str(), 0755);
    EXPECT_EQ(contents_of(spec), "old");
}

TEST(File, a_copy_is_whole_or_leaves_what_was_there)
{
    const Scratch scratch;
    const std::string big(600'000, 'x');
    write(scratch / "from", big);
    write(scratch / "to", "old");
    // The destination comes first. Without a flag, a file that is already there is left alone.
    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", 0), file_error::exists);
    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "none", file_mode::replace_old), file_error::not_found);
    EXPECT_EQ(FADataCopy(scratch / "from", scratch / "from", file_mode::replace_old), bad_argument);
    // The callback stops the copy only after something was copied, so there is a part to undo:
    // appending has to cut the file back to its three bytes.
    for (const int flags : {file_mode::replace_old, file_mode::append})
        EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", flags,
                      [](std::int64_t copied, std::int64_t) { return copied > 0; }),
            stopped_by_caller);
    EXPECT_EQ(contents_of(scratch / "to"), "old");

    {
        // Half of the source fits, so both ways of copying fail in the middle.
        const FullDisk full(300'000);
        for (const int flags : {file_mode::replace_old, file_mode::append})
            EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", flags), file_error::disk_full);
    }
    EXPECT_EQ(contents_of(scratch / "to"), "old");

    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", file_mode::append), 0);
    EXPECT_EQ(contents_of(scratch / "to"), "old" + big);
    EXPECT_EQ(FADataCopy(scratch / "to", scratch / "from", file_mode::replace_old), 0);
    EXPECT_EQ(contents_of(scratch / "to"), big);
    // Only from and to are left, and no half copy from the failed attempts.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(scratch.folder), {}), 2);
}
