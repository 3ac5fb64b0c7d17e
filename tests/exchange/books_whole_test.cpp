// The exported books as a whole: a company that has something in every archive, and several companies.
#include "norvo/exchange/books/tables.h"
#include "records/DBCF.h"
#include "records/DBMC.h"
#include "records/DBRT.h"
#include "tests/exchange/books_fixture.h"
#include "tests/exchange/full_disk.h"

namespace norvo {
using books::Export;

// Every text is full of Z, every figure 1: whatever refers to a card finds the one that was filled so. What
// would go out with the card that made it is made by none.
static std::vector<std::byte> filled_record(const database::Archive& archive)
{
    constexpr std::size_t pair = 16;
    std::vector<std::byte> record(archive.length);
    for (const Field& field : archive.fields) {
        const auto place = field.in(std::span(record));
        if (field.type == item_type::text || field.type == item_type::characters)
            stored::put_text(place, std::string(field.length, 'Z'));
        else if (field.type == item_type::fixed)
            rules::Dec(1).store(place);
        else if (field.length == pair)
            stored::As<rules::LireEuro>::write(place, {1, 1});
        else if (field.length <= 4)
            stored::put_number(place, 1);
    }
    for (const auto& [owner, maker] :
        {std::pair {DBMC::code, Field(DBMC::entry)}, {DBRT::code, DBRT::movement}})
        if (archive.code == owner)
            stored::put_number(maker.in(std::span(record)), 0);
    return record;
}

class WholeBooks : public Books {
protected:
    WholeBooks()
        : Books("counter")
    {
        EXPECT_GE(ZRTWrite_Systatus(company_status().set(SYST::previous_year_open)), 0);
        fill_every_archive();
    }

private:
    // But for those of which a company has just one.
    static void fill_every_archive()
    {
        static constexpr Code single[] = {id("CMMN"), id("SYST"), id("TBPU"), id("TBUT"), id("TBXF")};
        for (const database::Archive& archive : database::archives()) {
            if (database::is_detail(archive) || archive.keys.empty()
                || std::ranges::count(single, archive.code))
                continue;
            const Result head = ZRTPutRecordFromRecID(archive.code, 0, filled_record(archive));
            ASSERT_GT(head, 0) << archive.name;
            if (archive.rows == 0)
                continue;
            std::vector<std::byte> row = filled_record(*database::find_archive(archive.rows));
            stored::put_number(std::span(row).first(4), head);
            ASSERT_GT(ZRTPutRecordFromRecID(archive.rows, 0, row), 0) << archive.name;
        }
    }
};

static void have_customers(int count)
{
    ASSERT_GE(read_status(), 0);
    for (int i = numinfile_from_status(DBCF::code); i < count; ++i)
        ASSERT_GT(
            store_record(Record<DBCF::Stored>().set(DBCF::CFCD, "C" + std::to_string(10'000 + i)), 0), 0);
}

TEST_F(WholeBooks, have_the_customers_that_two_companies_share_and_those_of_a_third)
{
    add_company("DEMO2", "Beta S.p.A.");
    add_company("DEMO3", "Gamma S.n.c.");
    ASSERT_GE(ZRTClientSetCurrentAzienda(3), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::own_customers)), 0);
    have_customers(513);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    have_customers(512);
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(files_of(receiver, "QX_ClientiFornitori").size(), 3u);
    EXPECT_EQ(
        receiver.ask("SELECT code_Azienda, count(*), max(\"@numrec\") FROM QX_ClientiFornitori GROUP BY 1"),
        "null|512|512\nDEMO3|513|512");
}

TEST_F(WholeBooks, show_a_company_that_has_a_card_in_every_archive)
{
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(receiver.dangling(), "");
}

TEST_F(WholeBooks, are_whole_files_when_stopped_in_any_table)
{
    for (const books::Dump stopped : books::tables) {
        const std::string folder = scratch / "stopped";
        std::filesystem::remove_all(folder);
        std::filesystem::create_directory(folder);
        desk.stop_after = -1;
        Job job(id("DJS1"), {}, 0);
        Export run(job, folder, Export::Lots::ours);
        for (const books::Dump dump : books::tables) {
            if (dump == stopped)
                desk.stop_after = 1;
            dump(run);
        }
        run.dump_tables_map();
        const BooksReceiver receiver(folder);
        EXPECT_EQ(receiver.ask("SELECT count(*) FROM QX_StatoArchivi, QX_CodiciFissi1"), "1");
    }
}

TEST_F(WholeBooks, have_no_index_after_a_full_disk_and_leave_the_person_where_he_was)
{
    add_company("DEMO2", "Beta S.p.A.");
    ASSERT_GE(dump(), 0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(2), 0);
    zrt_udp.company = 1;
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    const std::int32_t warehouse = zrt_udp.warehouse;
    const std::size_t files = BooksReceiver(folder()).files.size();
    for (std::size_t written = 0; written <= files; ++written) {
        {
            const FullDisk disk(static_cast<int>(written));
            EXPECT_EQ(dump(), file_error::disk_full);
        }
        const std::string failed = written == files ? "tables.map" : ".json";
        EXPECT_NE(desk.said.back().find(failed), std::string::npos) << desk.said.back();
        EXPECT_FALSE(std::filesystem::exists(folder() + "/tables.map"));
        EXPECT_EQ(zrt_udp.company, 1);
        EXPECT_EQ(zrt_udp.warehouse, warehouse);
        EXPECT_EQ(company_record()[TBUT::UTDE], "Beta S.p.A.");
    }
}

}
