// What the archive keeps when the power goes, or when one call to the disk fails.
#include "company.h"

#include "database/sqlite.h"
#include "tests/database/tested_disk.h"
#include "tests/files/power_cut.h"

#include <sqlite3.h>

static constexpr Code orders = id("DBOR");
static constexpr int rows = 3;

// An order with three rows; a half-written one would miss some.
static Result save_order(std::string_view party)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, orders, request::write_new, 0);
    header.master_length = 1608;
    header.rows = rows;
    header.row_length = 378;
    Record card(static_cast<std::size_t>(header.master_length + rows * header.row_length));
    put_text(card, 38, party, 6);
    ZRTRequest* request = ZRTAppendData2Req(ZRTInitNewReq(header), card);
    const Result status = ZRTProcessReq(request);
    ZRTDestroyReq(request);
    return status;
}

static bool save_two_together(int saved)
{
    if (!begin_job().ok())
        return false;
    if (save_order(numbered('C', saved + 1)).ok() && save_order(numbered('C', saved + 2)).ok())
        return commit_job().ok();
    ignore(cancel_job(), "the next try begins anew");
    return false;
}

static void create(const std::string& path)
{
    ASSERT_EQ(database::create_archive(path), 0);
    ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, Record(946)), 1);
    ZRTServerUnloadCompany(0, 0);
}

// The orders that are there whole; -1 when the archive doesn't open or holds half of one.
static int whole_orders(const std::string& path)
{
    if (!ZRTServerLoadCompanyEx(path, 0, 0, 0).ok() || !ZRTInternalLogin(0).ok())
        return -1;
    int count = 0;
    Record order(1608);
    Record row(378);
    const Result scan = ZRTScanOpen(orders, 1);
    Result next = 0;
    while ((next = ZRTScanNext(orders, scan, order)).ok()) {
        const auto number = load_little<std::int32_t>(order.data());
        if (number != ++count || !ZRTGetNthDetail(id("DBRO"), number, rows, row).ok()
            || ZRTKey2RecID(orders, 4, key_bytes(numbered('C', number))) != number)
            count = -1000;
    }
    ZRTServerUnloadCompany(0, 0);
    return next == database::code::end_of_walk && count >= 0 ? count : -1;
}

TEST(Power, every_answered_save_survives_a_cut_at_any_moment)
{
    constexpr int saves = 4;
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
        ASSERT_GT(ZRTInternalLogin(0), 0);
        for (int i = 1; i <= saves; ++i) {
            ASSERT_EQ(save_order(numbered('C', i)), 0);
            power.mark();
        }
        ZRTServerUnloadCompany(0, 0);
    }
    install_file_system(nullptr);
    int cuts = 0;
    power.visit([&](const std::filesystem::path& left, int answered) {
        ++cuts;
        const int found = whole_orders(left / "Prova.norv");
        EXPECT_GE(found, answered) << "cut " << cuts;
        EXPECT_LE(found, std::min(answered + 1, saves)) << "cut " << cuts;
    });
    EXPECT_GT(cuts, 50);
}

TEST(Power, an_older_file_is_brought_up_to_date_whole_or_not_at_all)
{
    constexpr int saves = 3;
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    for (int i = 1; i <= saves; ++i)
        ASSERT_EQ(save_order(numbered('C', i)), 0);
    ZRTServerUnloadCompany(0, 0);
    database::execute(database::connect(path, SQLITE_OPEN_READWRITE).get(),
        "DROP TABLE area; UPDATE layout SET mark = 0; PRAGMA user_version = 1");
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
        ZRTServerUnloadCompany(0, 0);
    }
    install_file_system(nullptr);
    int cuts = 0;
    power.visit([&](const std::filesystem::path& left, int) {
        ++cuts;
        EXPECT_EQ(whole_orders(left / "Prova.norv"), saves) << "cut " << cuts;
    });
    EXPECT_GT(cuts, 10);
}

TEST(Power, a_disk_call_that_fails_loses_nothing_and_the_next_save_works)
{
    Scratch scratch;
    const std::string whole = scratch / "Intera.norv";
    create(whole);
    const std::string path = scratch / "Prova.norv";
    bool failed = true;
    int refused = 0;
    for (int call = 0; failed; ++call) {
        std::filesystem::copy_file(whole, path, std::filesystem::copy_options::overwrite_existing);
        int answered = 0;
        {
            FailingCall failing(call, call % 2 ? ENOSPC : EIO);
            const TestedDisk disk;
            Result opened = ZRTServerLoadCompanyEx(path, 0, 0, 0);
            if (!opened.ok()) {
                ++refused;
                opened = ZRTServerLoadCompanyEx(path, 0, 0, 0);
            }
            ASSERT_EQ(opened, 0) << "call " << call;
            ASSERT_GT(ZRTInternalLogin(0), 0);
            for (int tries = 0; answered < 3 && tries < 4; ++tries) {
                const Result saved = save_order(numbered('C', answered + 1));
                answered += saved.ok();
                refused += !saved.ok();
                EXPECT_TRUE(saved.ok() || saved == file_error::disk_full || saved == file_error::input_output)
                    << saved << " at call " << call;
            }
            for (int tries = 0; answered < 5 && tries < 2; ++tries)
                answered += save_two_together(answered) ? 2 : 0;
            ZRTServerUnloadCompany(0, 0);
            failed = failing.failed();
        }
        EXPECT_EQ(answered, 5) << "call " << call;
        EXPECT_EQ(whole_orders(path), 5) << "call " << call;
    }
    EXPECT_GT(refused, 10);
}
