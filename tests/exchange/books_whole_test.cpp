// The exported books of a company that has something in every archive.
#include "norvo/exchange/books/tables.h"
#include "records/DBFD.h"
#include "records/DBMC.h"
#include "records/DBPA.h"
#include "records/DBPM.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/DBRT.h"
#include "records/TBDP.h"
#include "records/TBMF.h"
#include "records/TBXE.h"
#include "tests/exchange/books_fixture.h"

namespace norvo {
using books::Export;

// Every text is full of Z, every figure 1: whatever refers to a card finds the one that was filled so.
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
    return record;
}

// Some go out by one figure or another: a card for each.
static std::vector<std::vector<std::byte>> filled_records(const database::Archive& archive)
{
    static const struct {
        Code archive;
        Field field;
        int value;
    } variants[] = {{DBFD::code, DBFD::entry, 0}, {DBFD::code, DBFD::entry, 1}, {DBMC::code, DBMC::entry, 0},
        {DBPA::code, DBPA::entry, 0}, {DBPA::code, DBPA::entry, 1}, {DBPM::code, DBPM::type, 1},
        {DBPM::code, DBPM::type, 2}, {DBRD::code, DBRD::entry, 0}, {DBRP::code, DBRP::entry, 0},
        {DBRT::code, DBRT::movement, 0}, {TBDP::code, TBDP::DPti, 2}, {TBXE::code, TBXE::XEli, 4}};
    std::vector<std::vector<std::byte>> records;
    for (const auto& variant : variants)
        if (variant.archive == archive.code)
            stored::put_number(
                variant.field.in(std::span(records.emplace_back(filled_record(archive)))), variant.value);
    if (records.empty())
        records.push_back(filled_record(archive));
    return records;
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
            for (const auto& record : filled_records(archive)) {
                const Result head = ZRTPutRecordFromRecID(archive.code, 0, record);
                ASSERT_GT(head, 0) << archive.name;
                if (archive.rows == 0)
                    continue;
                std::vector<std::byte> row = filled_records(*database::find_archive(archive.rows)).front();
                stored::put_number(std::span(row).first(4), head);
                ASSERT_GT(ZRTPutRecordFromRecID(archive.rows, 0, row), 0) << archive.name;
            }
        }
        ASSERT_GT(store_record(Record<TBMF::Stored>().set(TBMF::MFCD, "0001"), 0), 0);  // of receipts
    }
};

TEST_F(WholeBooks, show_a_company_that_has_a_card_in_every_archive)
{
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(receiver.dangling(), "");
    EXPECT_EQ(receiver.missing(), "");
}

TEST_F(WholeBooks, are_whole_files_when_stopped_in_any_table)
{
    const std::string folder = scratch / "stopped";
    books::Gathered gathered;
    for (const books::Dump stopped : books::tables) {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directory(folder);
        desk.stop_after = 1;
        Job job(id("DJS1"), {}, 0);
        Export run(job, folder, Export::Lots::ours);
        if (stopped != books::tables.front())
            run.gathered = gathered;
        stopped(run);
        run.dump_tables_map();
        const BooksReceiver receiver(folder);
        gathered = std::move(run.gathered);
    }
}

}
