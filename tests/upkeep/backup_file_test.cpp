/*
 * Writes an archive into a packed backup, restores it and checks what is left on disk when either
 * job is stopped, fails or meets damaged input. The fixture prepares a file to save and an old
 * target; restore() reads the header first and passes it on to the restore, as that call needs it.
 * After a refused restore the target must still be the old file with nothing left beside it.
 * Further cases read older layouts, exchange files with another packer and keep the copies of
 * archives with one name apart.
 */
#include "norvo/upkeep/backup_file.h"

#include "database/engine.h"
#include "kt4/base/memory.h"
#include "kt4/files/deflate_stream.h"
#include "kt4/files/replace.h"
#include "norvo/session/session.h"
#include "tests/files/power_cut.h"
#include "tests/files/scratch.h"
#include "tests/volumes/judge.h"

#include <gtest/gtest.h>

#include <random>

namespace norvo {

namespace {

using Bytes = std::vector<std::byte>;

class BackupFile : public testing::Test {
protected:
    BackupFile()
    {
        // A fixed seed gives the same bytes in each run. One byte in 64 is random and the others
        // are zero, so the file packs well, which a size check below relies on, without being
        // uniform.
        std::mt19937 random(5);
        for (std::size_t i = 0; i < saved.size(); ++i)
            saved[i] = static_cast<std::byte>(i % 64 ? 0 : random());
        EXPECT_GE(replace_file(scratch / "saved", saved), 0);
        EXPECT_GE(replace_file(target, old), 0);
    }

    Bytes content(const std::string& path)
    {
        Bytes bytes;
        EXPECT_GE(read_file(path, bytes), 0) << path;
        return bytes;
    }
    void write(const std::string& path, std::span<const std::byte> bytes)
    {
        ASSERT_GE(replace_file(path, bytes), 0);
    }
    Result restore()
    {
        BackupHeader header;
        const Result read = read_backup_header(backup, header);
        // A header that can't be read ends the restore here, before the target is touched, and its
        // error is handed on.
        return read.ok() ? restore_one_backupfile(backup, target, id("NORV"), header) : read;
    }
    // What a refused restore leaves: the old file, and nothing beside it.
    void expect_old_file()
    {
        EXPECT_TRUE(content(target) == old);
        // The three are the saved file, the backup and the target. A fourth would be a temporary
        // file that was left behind.
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(scratch.folder), {}), 3);
    }

    Scratch scratch;
    // 3145733 bytes, an odd length, so the last block is a partial one whatever even size the
    // packer works with.
    Bytes saved = Bytes((3 << 20) + 5);
    Bytes old = Bytes(10);
    std::string backup = scratch / "Prova_2.sqzz";
    std::string target = scratch / "Prova.SOLV";
};

}

TEST_F(BackupFile, gives_back_what_was_saved)
{
    // 61 letters and the two UTF-8 bytes of à make 63 bytes, so the name that is read back ends
    // just there, with its last letter whole.
    const std::string name = std::string(61, 'x') + "àbc.SOLV";
    ASSERT_EQ(write_backup(scratch / "saved", backup, name, 77), 0);
    EXPECT_LT(content(backup).size(), saved.size() / 4);
    BackupHeader header;
    ASSERT_EQ(read_backup_header(backup, header), 0);
    EXPECT_EQ(header.name, std::string(61, 'x') + "à");
    EXPECT_EQ(header.seal.value().identity, 77);
    EXPECT_EQ(restore(), 0);
    EXPECT_TRUE(content(target) == saved);

    // Stops once some progress is reported, so that the job is interrupted after it has begun and
    // has something to clean up.
    const auto stop = [](std::int64_t done, std::int64_t) { return done > 0; };
    write(target, old);
    EXPECT_EQ(restore_one_backupfile(backup, target, 0, header, stop), stopped_by_caller);
    const Bytes before = content(backup);
    EXPECT_EQ(write_backup(scratch / "saved", backup, "y", 1, stop), stopped_by_caller);
    // Stopping while an existing backup is written anew must leave the former one byte for byte.
    EXPECT_TRUE(content(backup) == before);
    expect_old_file();
}

TEST_F(BackupFile, archives_of_one_name_keep_their_copies_apart)
{
    // Makes the folder that backup_folder names for this identity, puts a copy into it and answers
    // the folder's name. Identity 2 gets a folder with (2) because the plain name is taken by
    // identity 1; the later calls must find their own folders again. create_directory does no harm
    // where the folder exists.
    const auto copy = [&](std::int64_t identity, const char* day) {
        const FileSpec folder = backup_folder(scratch.folder, "Prova", identity);
        std::filesystem::create_directory(folder);
        EXPECT_EQ(
            write_backup(scratch / "saved", folder + '/' + day + backup_ending, "Prova.SOLV", identity), 0);
        return std::filesystem::path(folder).filename().string();
    };
    EXPECT_EQ(copy(1, "Prova_1"), "BackUp Prova");
    EXPECT_EQ(copy(2, "Prova_1"), "BackUp Prova (2)");
    EXPECT_EQ(copy(1, "Prova_2"), "BackUp Prova");
    EXPECT_EQ(copy(2, "Prova_2"), "BackUp Prova (2)");
}

// The head has room for 63 bytes of it.
TEST_F(BackupFile, keeps_the_whole_name_of_its_archive)
{
    const std::string name = "Ditta S.r.l. con una ragione sociale molto, molto lunga e pure un'università";
    // The backup is named after its archive, and the whole name comes back although it is longer
    // than the head's room. Above, where the backup is called Prova_2, the name stays cut.
    const std::string file = scratch / (name + "_3-a-mano.sqzz").c_str();
    ASSERT_EQ(write_backup(scratch / "saved", file, name + ".SOLV", 1), 0);
    BackupHeader header;
    ASSERT_EQ(read_backup_header(file, header), 0);
    EXPECT_EQ(header.name, name + ".SOLV");
}

TEST_F(BackupFile, those_of_earlier_installations_are_read)
{
    Bytes packed;
    // Packs the saved bytes without any head. A bare stream like this must be restored, too.
    StreamPacker packer([&](std::span<const std::byte> piece) {
        packed.insert(packed.end(), piece.begin(), piece.end());
        return Result(0);
    });
    ASSERT_EQ(packer.append(saved), 0);
    ASSERT_EQ(packer.finish(), 0);
    write(backup, packed);
    EXPECT_EQ(restore(), 0);
    EXPECT_TRUE(content(target) == saved);

    // A creator of zero is derived from the type, as NORV gives NORS; one that is set, as ABCD, is
    // kept.
    const struct {
        Code type;
        Code creator;
        Code expected;
    } cases[] = {
        {id("PWXL"), 0, id("PRDO")},
        {id("VLTE"), 0, id("VLTO")},
        {id("NORV"), 0, id("NORS")},
        {id("NORV"), id("ABCD"), id("ABCD")},
    };
    for (const auto& c : cases) {
        // Builds a head of 124 bytes by hand, with its numbers in big-endian order, and puts the
        // packed stream behind it. It has no seal, and the header must say so.
        Bytes head(124);
        store_big<Code>(&head[0], id("BKUP"));
        store_big<std::uint32_t>(&head[8], 1234);
        // The letter à is the single byte E0 here and must be read as UTF-8. The folder part in
        // front must not reach the file name.
        std::ranges::copy(std::as_bytes(std::span("../Citt\xE0")), &head[34]);
        store_big<Code>(&head[114], c.type);
        store_big<Code>(&head[118], c.creator);
        head.insert(head.end(), packed.begin(), packed.end());
        write(backup, head);
        BackupHeader header;
        ASSERT_EQ(read_backup_header(backup, header), 0);
        EXPECT_FALSE(header.seal);
        EXPECT_EQ(plain_file_name(header.name, "x"), "Città");
        EXPECT_EQ(restore_one_backupfile(backup, target, 0, header), 0);
        EXPECT_TRUE(content(target) == saved);
        FAFileInfo info;
        ASSERT_GE(FAGetInfo(target, info), 0);
        EXPECT_EQ(info.type, c.type);
        EXPECT_EQ(info.creator, c.expected);
    }
    // None of these leaves a usable file name, so the second argument is taken.
    for (const char* name : {"", "..", "a/..", ".", "a/"})
        EXPECT_EQ(plain_file_name(name, "otherwise"), "otherwise");
}

TEST_F(BackupFile, goes_to_and_comes_from_a_reader_of_another_hand)
{
    ASSERT_EQ(write_backup(scratch / "saved", backup, "Prova.SOLV", 1), 0);
    // The judge is another program that reads or writes the packed format. An empty answer means
    // that it had nothing to object to.
    EXPECT_EQ(judge("inflate " + backup + ' ' + scratch / "unpacked"), "");
    EXPECT_TRUE(content(scratch / "unpacked") == saved);
    EXPECT_EQ(judge("deflate " + scratch / "saved" + ' ' + backup), "");
    EXPECT_EQ(restore(), 0);
    EXPECT_TRUE(content(target) == saved);
}

TEST_F(BackupFile, a_damaged_one_leaves_the_old_file)
{
    ASSERT_EQ(write_backup(scratch / "saved", backup, "Prova.SOLV", 1), 0);
    const Bytes whole = content(backup);
    std::mt19937 random(9);
    for (int i = 0; i < 60; ++i) {
        // The first eight rounds cut at 0, 16 and so on up to 112 bytes, which is within the first
        // 124. Later ones cut at random lengths, each shorter than the whole.
        write(backup, std::span(whole).first(i < 8 ? 16 * i : random() % whole.size()));
        EXPECT_LT(restore(), 0);
        Bytes flipped = whole;
        flipped[124 + random() % (whole.size() - 124)] ^= std::byte {0x10};
        write(backup, flipped);
        if (const Result restored = restore(); restored.ok()) {  // a bit that means nothing
            EXPECT_TRUE(content(target) == saved);
            // The old file is put back, so that the next round and the last check start from it.
            write(target, old);
        }
    }
    expect_old_file();
    ASSERT_GE(LoadProgDict(), 0);
    EXPECT_FALSE(backup_error_text(backup_error::damaged).empty());
}

TEST_F(BackupFile, a_full_disk_or_an_open_archive_leaves_all_as_it_was)
{
    ASSERT_EQ(write_backup(scratch / "saved", backup, "Prova.SOLV", 1), 0);
    const Bytes whole = content(backup);
    for (int n = 1; n < 100; ++n) {
        // Round n lets one call fail as if the disk were full, a later one each time. The loop
        // ends when a restore finishes without having met its failing call; 100 merely bounds it.
        FailingCall failing(n - 1, ENOSPC);
        const Result restored = restore();
        const Bytes left = content(target);
        // The target may hold the new file even when an error is reported, since a call may fail
        // after the replacement. The old file is right only together with an error.
        EXPECT_TRUE(left == saved || (left == old && !restored.ok())) << n;
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(scratch.folder), {}), 3) << n;
        if (!failing.failed())
            break;
        write(target, old);
    }
    EXPECT_TRUE(content(target) == saved);
    write(target, old);

    const std::string archive = scratch / "Aperto.SOLV";
    ASSERT_EQ(database::create_archive(archive), 0);
    ASSERT_EQ(database::open_archive(archive), 0);
    BackupHeader header;
    ASSERT_EQ(read_backup_header(backup, header), 0);
    // An archive that is open must not be replaced underneath the program, nor may a backup be
    // unpacked onto itself, which would destroy it.
    EXPECT_EQ(restore_one_backupfile(backup, archive, 0, header), backup_error::destination);
    database::close_archive();
    EXPECT_EQ(restore_one_backupfile(backup, backup, 0, header), backup_error::destination);
    EXPECT_TRUE(content(backup) == whole);
}

}
