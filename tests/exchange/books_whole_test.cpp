// The exported books of a company that has something in every archive.
#include "database/company_file.h"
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
#include "tests/norvo/filled_record.h"

namespace norvo {
using books::Export;

// Some go out by one figure or another: a card for each.
static std::vector<std::vector<std::byte>> filled_records(const database::Archive& archive)
{
    // A row here makes one card of its archive with that value in that field, so an archive named
    // twice, such as DBFD with entry 0 and 1, gets two cards that differ in it. An archive without
    // a row falls through to the single plain card below.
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
    // Keeps the answer from being empty, which the call of front() for the row of a head relies
    // on.
    if (records.empty())
        records.push_back(filled_record(archive));
    return records;
}

// The constructor leaves the filling to a function of its own because the ASSERT macros return
// from the function they stand in, which a constructor does not allow. An ASSERT that fails there
// ends the filling, while the constructor goes on.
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
            // Details are passed over because they are stored below, along with the head that
            // names them in its rows.
            if (database::is_detail(archive) || archive.keys.empty()
                || std::ranges::count(single, archive.code))
                continue;
            for (const auto& record : filled_records(archive)) {
                const Result head = ZRTPutRecordFromRecID(archive.code, 0, record);
                ASSERT_GT(head, 0) << archive.name;
                if (archive.rows == 0)
                    continue;
                // The row carries in its first four bytes the id that its head has just been
                // given, so the head has to be stored first. One row for a head is enough, hence
                // front() even where the archive of the rows has several variants.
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

// Puts another value into each field than any other one of the record has, and answers what the receiver
// reads.
static std::string put_own_value(const Field& field, std::span<std::byte> record, bool is_whole_number)
{
    // The value is worked out from the offset of the field, which is what sets the fields of one
    // record apart. An empty answer means that the field was left as it is, and the caller then
    // expects nothing of it.
    constexpr std::size_t pair = 16;
    const auto place = field.in(record);
    const std::string number = std::to_string(field.offset);
    if (item_type::is_text(field.type)) {
        constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
        // The two letters are the offset counted in base 52: offset 60 gives 60 / 52 = 1 and 60 %
        // 52 = 8, so "BI". This holds for offsets below 2704. A field of one character keeps the
        // second letter, here "I".
        std::string text {letters[field.offset / letters.size()], letters[field.offset % letters.size()]};
        text = field.length < text.size() ? text.substr(1) : text;
        stored::put_text(place, text);
        return text;
    }
    if (field.type == item_type::fixed) {
        rules::Dec(field.offset).store(place);
    } else if (field.length == pair) {
        // The first half gets 1 and the second half the offset. The test therefore files the
        // expected value under the second half, eight bytes further on.
        stored::As<rules::LireEuro>::write(place, {1, field.offset});
    } else if (field.type == item_type::date) {
        // Offset 40 gives 10 February 2026, which is answered as "2026-02-10".
        const DayNumber day = Kt2ToDate(2026, 1, 1) + field.offset;
        stored::As<holds::Date>::write(place, day);
        const auto date = calendar_date(day);
        return formatted("%d-%02d-%02d", date.year, date.month, date.day);
    } else if (is_whole_number) {
        stored::put_number(place, field.offset);
    } else {
        return {};
    }
    return number;
}

TEST_F(WholeBooks, have_each_value_under_the_name_of_its_own_field)
{
    // The file is written directly below, so the company is closed first, and loaded and logged
    // into again once the changes are committed.
    ignore(ZRTLogout(), "closing");
    ZRTServerUnloadCompany(0, 0);
    const std::string path = scratch / "Prova.SOLV";
    std::map<std::string, std::map<int, std::string>> values;
    std::map<std::string, std::set<int>> whole_numbers = BooksReceiver::whole_numbers();
    for (const Field& decimals : {SYST::quantity_decimals, SYST::euro_decimals, SYST::euro_price_decimals})
        whole_numbers["SYST"].erase(decimals.offset);  // amounts are worked out with them
    // What goes out for these fields of SYST is expected to be what CMMN holds. They are therefore
    // counted among the whole numbers of CMMN so that they get a value, and that value is copied
    // to SYST before the comparison.
    const std::pair<Field, Field> kept_for_all[]
        = {{SYST::last_customer, CMMN::last_customer}, {SYST::last_article, CMMN::last_article},
            {SYST::last_payee, CMMN::last_payee}, {SYST::account_dots, CMMN::account_dots}};
    for (const auto& [own, shared] : kept_for_all)
        whole_numbers["CMMN"].insert(shared.offset);
    {
        database::CompanyFile file(path);
        file.begin();
        for (const database::Archive& archive : database::archives())
            for (const std::int32_t home : {0, 1}) {
                const database::OwnedArchive owned {&archive, home};
                // Some archives have two cards, of which one or the other goes out.
                const std::int32_t last = file.last_id(owned);
                // Goes down from the last id over two cards at most: a last id of 5 gives 5 and 4,
                // a last id of 1 gives 1 alone.
                for (std::int32_t id = last; id > std::max(0, last - 2); --id) {
                    const auto record = file.record(owned, id);
                    auto changed = record.value_or(std::vector<std::byte>());
                    std::map<int, std::string> own;
                    // A record that is not there brings no fields, so own stays empty and *record
                    // below is not reached.
                    for (const Field& field : record ? archive.fields : std::span<const Field>())
                        if (const std::string value = put_own_value(field, changed,
                                whole_numbers[code_text(archive.code)].contains(field.offset));
                            !value.empty())
                            own[field.offset + (field.length == 16 ? 8 : 0)] = value;
                    // The new values depend on the field alone, so two cards of an archive would
                    // get the same ones. A card whose new keys are not free stays as it was. For
                    // the same reason it makes no difference which card is the last to set the
                    // expected values.
                    if (!own.empty() && file.keys_are_free(owned, id, changed)) {
                        file.rewrite(owned, id, *record, changed);
                        values[code_text(archive.code)] = own;
                    }
                }
            }
        file.commit();
    }
    for (const auto& [own, shared] : kept_for_all)
        values["SYST"][own.offset] = values["CMMN"][shared.offset];
    ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    open_company();
    ASSERT_EQ(dump(), 0) << desk.said.back();
    int right = 0;
    EXPECT_EQ(BooksReceiver(folder()).swapped(values, right), "");
    // Books with nothing to compare would have nothing swapped either, so the count needs a floor
    // too.
    EXPECT_GT(right, 1'050);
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
        // Tables run here one at a time, so what one run gathered is handed to the next, in the
        // order of books::tables. The first starts with nothing.
        if (stopped != books::tables.front())
            run.gathered = gathered;
        stopped(run);
        run.dump_tables_map();
        const BooksReceiver receiver(folder);
        gathered = std::move(run.gathered);
    }
}

}
