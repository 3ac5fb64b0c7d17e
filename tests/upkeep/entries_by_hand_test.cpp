// Journal entries, their open items and fees: a person exports them, changes them in a spreadsheet and
// imports them.
#include "tests/upkeep/by_hand.h"

#include "common/fees.h"
#include "common/spreadsheets.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/prints/item_dues.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPE.h"
#include "records/DBPM.h"
#include "records/DBPN.h"
#include "records/DBRE.h"
#include "records/DBSK.h"
#include "records/TBCR.h"

#include <regex>

namespace norvo {

namespace {

// The tests compare the shares in the books, as one line of text, before and after a file is taken
// in.
class EntriesByHand : public ByHand {
protected:
    EntriesByHand()
        : ByHand("centred")
    {
    }

    // Centres and amounts follow in the order of the scan, each with two decimals and a blank
    // behind it, so an expected text ends in a blank, too.
    static std::string shares_of(std::int32_t entry)
    {
        std::string shares;
        for (const auto& share : scan(DBRB::by_entry(entry)))
            shares += share[DBRB::centre] + ' ' + share[DBRB::amount].at(2).text() + ' ';
        return shares;
    }
};

}

// First an unchanged file must leave the shares alone, then one row is taken out and the other
// doubled.
TEST_F(EntriesByHand, keep_their_shares_of_the_cost_centres_and_these_follow_the_amounts)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}, {"30.01.001", "14.01.001", {}, 100, 100, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    const std::string before = shares_of(entry.number());
    // The 70 goes to one centre whole. The 100 is split in three, and the last share takes the odd
    // cent: 33,33 + 33,33 + 33,34.
    ASSERT_EQ(before, "SEDE -70,00 BAR -33,33 HOTEL -33,33 SEDE -33,34 ");

    take_out(DBPN::code);
    EXPECT_NE(take_in(DBPN::code).find("uguali al file: 1"), std::string::npos);
    EXPECT_EQ(shares_of(entry.number()), before);
    // Taking in an equal file must not add a second centre movement to the first.
    EXPECT_EQ(all(DBMC::by_number()).size(), 1);

    // The first row is gone, the other one costs twice as much.
    edit([](std::string& text) {
        // A line starts behind a carriage return with the number of its kind. The cut ends before
        // the next return, so the following line keeps its own.
        const std::size_t first = text.find("\r2\t");
        text.erase(first, text.find('\r', first + 1) - first);
        // The same search now finds what was the second row, as the first is gone.
        const std::size_t row = text.find("\r2\t");
        const std::size_t end = text.find('\r', row + 1);
        // The lookahead leaves the tab for the next match. Were it consumed, the second of two
        // neighbouring cells with 100 would stay unchanged.
        text.replace(row, end - row,
            std::regex_replace(text.substr(row, end - row), std::regex("\t100(,0*)?(?=\t)"), "\t200"));
    });
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0"), std::string::npos)
        << contents_of(error_log());
    // The shares come to 200 again: 66,66 + 66,66 + 66,68. Nothing is left of the 70 whose row was
    // deleted.
    EXPECT_EQ(shares_of(entry.number()), "BAR -66,66 HOTEL -66,66 SEDE -66,68 ");
}

// The file is exported once and then edited three times, so each import meets a file older than
// the books.
TEST_F(EntriesByHand, are_corrected_in_their_file_after_a_first_import)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"30.01.001", "31.02.005", {}, 500, 500, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    ASSERT_EQ(shares_of(entry.number()), "BAR -166,65 HOTEL -166,65 SEDE -166,70 SEDE 500,00 ");
    take_out(DBPN::code);

    // The shares are read from the books after each import, whether it was taken or refused.
    const auto expect = [&](const char* outcome, const char* shares) {
        expect_taken(DBPN::code, outcome);
        EXPECT_EQ(shares_of(entry.number()), shares);
    };
    // Only the first of the two amounts is changed, yet the other side is to follow: the expected
    // shares have 550 on both, without a warning.
    edit([](std::string& text) { replace_all(text, "\t500(,0*)?\t500(,0*)?(?=\t)", "\t550\t500"); });
    // At 33,33 per cent 550 gives 183,315, rounded to 183,32. Two of these leave 183,36 for the
    // last share.
    expect("importate: 1, Errori: 0, Warning: 0", "BAR -183,32 HOTEL -183,32 SEDE -183,36 SEDE 550,00 ");
    // The file still says 550 and 500 from the edit before, though the books have 550 twice by
    // now.
    edit([](std::string& text) { replace_all(text, "\t550\t500(?=\t)", "\t600\t600"); });
    expect("importate: 1, Errori: 0", "BAR -199,98 HOTEL -199,98 SEDE -200,04 SEDE 600,00 ");

    // Who types one share is to type the others, too.
    edit([](std::string& text) { replace_all(text, "-166,70?(?=\t)", "-200"); });
    expect("importate: 0, Errori: 1", "BAR -199,98 HOTEL -199,98 SEDE -200,04 SEDE 600,00 ");
}

// What the accountant adds once last year's journal is printed has a day of this one.
TEST_F(EntriesByHand, stay_in_last_years_books_where_these_have_them)
{
    open_previous_year();
    open_company();
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    // The entry is dated in March of this year, so only this mark tells that it belongs to last
    // year's books.
    entry.head.set(DBPN::previous_year);
    entry.rows = {{"14.01.001", "20.01.001", {}, 500, 500, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    edit([](std::string& text) { replace_all(text, "\t500(,0*)?\t500(,0*)?(?=\t)", "\t550\t550"); });
    expect_taken(DBPN::code, "importate: 1, Errori: 0");
    EXPECT_TRUE(find_record(DBPN::by_number(entry.number()))[DBPN::previous_year]);
    // The total is 550 and not 1050: the 500 of the first version must be taken out again when the
    // corrected entry is written.
    EXPECT_EQ(find_record(DBSK::by_code("20.01.001"))[DBSK::totals[2]][DBSK::Totals::credit], 550);

    // Also with another day of this year. Once last year is closed its books stay as they are.
    edit([](std::string& text) { replace_all(text, "\t150326\t", "\t140326\t"); });
    expect_taken(DBPN::code, "importate: 1, Errori: 0");
    EXPECT_TRUE(find_record(DBPN::by_number(entry.number()))[DBPN::previous_year]);
    // From here on the same kind of correction must be refused, where it was taken twice before.
    change_settings([](auto status) { status.set(SYST::previous_year_open, false); });
    edit([](std::string& text) { replace_all(text, "\t550\t550", "\t600\t600"); });
    expect_taken(DBPN::code, "importate: 0, Errori: 1");
}

// Account and centre are changed in the same edit, so the typed centre has to hold for the new
// account.
TEST_F(EntriesByHand, take_the_shares_that_were_typed_for_another_account)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    ASSERT_EQ(shares_of(entry.number()), "SEDE -70,00 ");
    take_out(DBPN::code);
    edit([](std::string& text) {
        // The dots are escaped since the text to be found is a regular expression; the replacement
        // needs none of that.
        replace_all(text, "31\\.02\\.005", "31.02.006");
        replace_all(text, "\tSEDE\t", "\tHOTEL\t");
    });
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(shares_of(entry.number()), "HOTEL -70,00 ");

    // A check tells what the import would.
    edit([](std::string& text) { replace_all(text, "\tHOTEL\t", "\tNIDO\t"); });
    // Both passes must name the unknown centre. The pattern leaves out the word before the first
    // count, so that it fits either answer.
    for (const Writing pass : {Writing::check, Writing::commit}) {
        const std::string said = take_in(DBPN::code, {}, pass);
        EXPECT_NE(said.find(": 0, Errori: 1"), said.npos) << said;
        EXPECT_NE(contents_of(error_log()).find("NIDO"), std::string::npos);
        // Without this the second pass could find the message that the first one left behind.
        std::filesystem::remove(error_log());
    }
    EXPECT_EQ(shares_of(entry.number()), "HOTEL -70,00 ");
}

TEST_F(EntriesByHand, find_their_centres_though_a_spreadsheet_has_taken_their_zeros)
{
    // The code has a leading zero which the edit below drops, as a spreadsheet would. The share
    // must still be booked on "01".
    ASSERT_GE(store_record(Record<TBCR::Stored>().set(TBCR::CRCD, "01").set(TBCR::CRDE, "Officina"), 0), 0);
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    take_out(DBPN::code);
    edit([](std::string& text) { replace_all(text, "\tSEDE\t", "\t1\t"); });
    expect_taken(DBPN::code, "importate: 1, Errori: 0");
    EXPECT_EQ(shares_of(entry.number()), "01 -70,00 ");
}

// An invoice with a reason for its collection makes a payment entry of its own, and both must
// return from the file after both were deleted.
TEST_F(EntriesByHand, that_another_one_has_made_come_with_it)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78").set(DBPN::collection_reason, "PAG");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    EXPECT_NE(take_in(DBPN::code).find("importate: 0, Errori: 0"), std::string::npos);
    // Deleting the invoice takes its payment along, as the empty journal below shows.
    ASSERT_GE(ZRTDeleteArc(DBPN::code, entry.number()), 0);
    ASSERT_EQ(all(DBPN::by_number()).size(), 0);
    // One entry is counted though two are in the journal afterwards: the payment comes with its
    // invoice.
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(all(DBPN::by_number()).size(), 2);  // the invoice and its payment
}

// Also where more is paid by now than was owed.
TEST_F(EntriesByHand, pay_the_item_that_a_copied_line_names)
{
    // The purchase owes 122, 100 and its VAT, and the payment below is of 500. The item is thus
    // overpaid before the line is copied.
    JournalEntry purchase = new_entry(DBPN::invoice, "FA", march(10));
    purchase.head.set(DBPN::document, "A6").set(DBPN::document_date, march(10)).set(DBPN::terms, "BB30");
    purchase.party = "F00005";
    purchase.vat_rows = {{.account = "30.01.001", .taxable = 100, .vat_code = "22"}};
    ASSERT_GT(write_entry(purchase), 0);
    JournalEntry payment = new_entry(DBPN::general, "PAG", march(15));
    // The item is named by the year and the document: "26" and "A6".
    payment.rows = {{"F00005", "14.01.001", "26A6", 500, 500, {}}};
    ASSERT_GT(write_entry(payment), 0);
    take_out(DBPN::code);
    edit([](std::string& text) {
        // The last row of the file belongs to the payment, which was written last. Its copy goes
        // in right behind it, so both rows are of one entry.
        const std::size_t row = text.rfind("\r2\t"), end = text.find('\r', row + 1);
        text.insert(
            end, std::regex_replace(text.substr(row, end - row), std::regex("\t500(,0*)?(?=\t)"), "\t200"));
    });
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0"), std::string::npos)
        << contents_of(error_log());
    // The entry is read anew from the books, in place of the one that was written above.
    ASSERT_TRUE(read_entry(payment.number(), payment).ok());
    ASSERT_EQ(payment.rows.size(), 2u);
    for (const GeneralRow& row : payment.rows)
        EXPECT_EQ(row.open_item, "26A6") << row.debit.text();
}

TEST_F(EntriesByHand, that_no_longer_balance_come_with_a_warning)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    EXPECT_NE(take_in(DBPN::code).find("importate: 0, Errori: 0, Warning: 0"), std::string::npos);
    // Both sides are typed here, 71 against 69, so neither can follow the other. The entry is
    // taken all the same and the difference is told.
    edit([](std::string& text) {
        put_cell(text, 2, "RNID \\ Dare", "71");
        put_cell(text, 2, "RNIA \\ Avere", "69");
    });
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("non quadra"), std::string::npos);
}

TEST_F(EntriesByHand, whose_total_somebody_has_changed_keep_it_and_do_not_count_as_equal)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // The total says 90 while the row still has 100. The row decides, so nothing is imported, but
    // the person is to hear that the typed total did not count.
    edit([](std::string& text) { put_cell(text, 3, "MOTM \\ Imponibile", "90"); });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << said;
    // Reporting the entry as equal would hide that the file says something else.
    EXPECT_EQ(said.find("uguali al file"), said.npos) << said;
}

// At the desk the save asks about it.
TEST_F(EntriesByHand, of_a_payee_that_were_copied_say_that_her_fee_is_missing)
{
    auto payee = find_record(DBCF::by_code("F00004"));
    payee.set(DBCF::CFPE, true).set(DBCF::CFPX, "P1");
    ASSERT_GE(store_record(payee), 0);
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78").set(DBPN::payee_in_credit);
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    edit([](std::string& text) {
        // The copy starts behind the carriage return and runs to the end of the file. It can be
        // appended as it is because the file itself ends in one.
        std::string copy = text.substr(text.find("\r3\t") + 1);
        // With another document number the copy is a second invoice; the first one stays equal and
        // is not counted.
        replace_all(copy, "\t78\t", "\t79\t");
        text += copy;
    });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 1"), said.npos)
        << said << contents_of(error_log());
    EXPECT_NE(contents_of(log_here(".msg")).find("percipiente"), std::string::npos);
}

TEST_F(EntriesByHand, are_owed_with_the_instalments_of_their_new_amount)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78").set(DBPN::terms, "BB30");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 1000, "22", 220, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    edit([](std::string& text) {
        // Only the lines from the first row on are changed. The instalment keeps its old 1220 in
        // the file, and the import has to bring it to 1342.
        const std::size_t rows = text.find("\r4\t");  // the instalment stands before them
        std::string changed = text.substr(rows);
        replace_all(changed, "\t1000(,0*)?(?=\t)", "\t1100");
        replace_all(changed, "\t220(,0*)?(?=\t)", "\t242");
        replace_all(changed, "\t1220(,0*)?(?=\t)", "\t1342");
        text = text.substr(0, rows) + changed;
    });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos)
        << said << contents_of(log_here(".msg"));
    const auto item = find_record(DBPA::by_document("F00004", "26", "78"));
    // The new amount is 1100 + 242. The balance and the single instalment must agree on it.
    EXPECT_EQ(item[DBPA::balance].euro, 1342);
    ASSERT_EQ(schedule_of(item).size(), 1u);
    EXPECT_EQ(schedule_of(item)[0].amount.euro, 1342);
}

// The desk works the VAT out anew as well.
TEST_F(EntriesByHand, whose_rate_alone_was_changed_owe_its_vat)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "79").set(DBPN::terms, "BB30");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 800, "22", 176, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // The VAT cell keeps its 176, the amount for 22 per cent. As nobody touched it, it must not be
    // taken for a typed one.
    edit([](std::string& text) { replace_all(text, "\t22\t", "\t10\t"); });
    // The second import meets the same stale 176 and must still see that nothing has changed.
    for (const char* outcome : {"importate: 1, Errori: 0, Warning: 0", "importate: 0, Errori: 0"}) {
        const std::string said = take_in(DBPN::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(log_here(".msg"));
        const auto item = find_record(DBPA::by_document("F00004", "26", "79"));
        // At 10 per cent 800 gives 80 of VAT, 880 in all.
        EXPECT_EQ(item[DBPA::balance].euro, 880);
        EXPECT_EQ(schedule_of(item).at(0).amount.euro, 880);
        JournalEntry came;
        ASSERT_EQ(read_entry(entry.number(), came), 0);
        EXPECT_EQ(came.vat_rows.at(0).vat, 80);
        EXPECT_EQ(came.vat_rows[0].terms().rate, 10);
    }
}

// Its VAT follows the rate where nobody has typed it.
TEST_F(EntriesByHand, owe_the_vat_of_a_row_that_was_typed_below_the_others)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "79").set(DBPN::terms, "BB30");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 1000, "22", 220, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    const std::string exported = contents_of(file);
    // The last line of the export is a VAT row, and the number it starts with is the kind for the
    // typed line. The search begins before the closing carriage return, or it would find only that
    // one.
    const int kind_of_rows
        = std::atoi(exported.substr(exported.rfind('\r', exported.size() - 2) + 1).c_str());
    edit([&](std::string& text) {
        // No VAT is given for the new row, so the import has to work out 10 per cent of 300.
        text += typed_line(text, kind_of_rows, {{"RNDA", "31.02.005"}, {"RNIM", "300"}, {"RNCI", "10"}});
    });
    expect_taken(DBPN::code, "importate: 1, Errori: 0");
    // The old row brings 1000 + 220, the typed one 300 + 30.
    EXPECT_EQ(find_record(DBPA::by_document("F00004", "26", "79"))[DBPA::balance].euro, 1550);
}

TEST_F(EntriesByHand, are_of_the_type_that_their_line_tells)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // With the entry gone, the books can no longer tell its type.
    ASSERT_GE(ZRTDeleteArc(DBPN::code, entry.number()), 0);
    // Without its known heading the column of the type is not recognised, and the entry must still
    // come back as an invoice.
    edit([](std::string& text) { replace_all(text, "\tTipo\t", "\tNon so\t"); });
    expect_taken(DBPN::code, "importate: 1, Errori: 0");
    EXPECT_EQ(all(DBPN::by_number()).back()[DBPN::type], DBPN::invoice);
}

TEST_F(EntriesByHand, find_their_rows_though_somebody_has_sorted_the_sheet)
{
    change_settings([](auto status) { status.set(SYST::uses_cost_centres, false); });
    // Two entries and two invoices on the same accounts, with amounts close to each other, leave a
    // sorted sheet plenty of chances to mix up their rows.
    for (const int amount : {70, 90}) {
        JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
        entry.rows = {{"31.02.005", "14.01.001", {}, amount, amount, {}},
            {"14.01.001", "31.02.005", {}, amount + 1, amount + 1, {}}};
        ASSERT_GT(write_entry(entry), 0);
        JournalEntry bought = new_entry(DBPN::invoice, "FA", march(15));
        bought.head.set(DBPN::document, std::to_string(amount)).set(DBPN::terms, "BB30");
        bought.party = "F00004";
        // The second argument sets the decimals: 70 * 22 = 1540 stands for 154,0, which is 22 per
        // cent of 700.
        bought.vat_rows = {{"31.02.005", amount * 10, "22", Dec(amount * 22, 1), {}, {}}};
        ASSERT_GT(write_entry(bought), 0);
    }
    expect_unchanged_once_sorted(DBPN::code);
}

TEST_F(EntriesByHand, that_were_typed_into_a_file_come_once)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    edit([this](std::string& text) {
        std::string copy = text.substr(text.find("\r1\t") + 1);
        // With another day the copy is an entry of its own, and without its marks it looks like
        // lines that a person has typed.
        replace_all(copy, "150326", "300426");
        replace_all(copy, mark_column, "");
        text += copy;
    });
    // The file is not exported in between, so on the second pass the typed lines have to be
    // recognised by what they say.
    for (const char* outcome : {"importate: 1, Errori: 0", "importate: 0, Errori: 0"}) {
        EXPECT_NE(take_in(DBPN::code).find(outcome), std::string::npos) << contents_of(error_log());
        EXPECT_EQ(all(DBPN::by_number()).size(), 2) << outcome;
    }
}

// The same fee is edited twice, first while it is in no remittance and then when it is in one.
TEST_F(ByHand, fees_that_were_remitted_stay)
{
    Record<DBPE::Stored> payee;
    payee.set(DBPE::PECD, "P00010").set(DBPE::PECO, "Bianchi").set(DBPE::PECR, "PROF");
    ASSERT_GT(store_record(payee, 0), 0);
    WholeCard<DBPM::Stored, DBRE::Stored> fee;
    fee.head.set(DBPM::type, lpmt::fee).set(DBPM::payee, "P00010").set(DBPM::gross, euro(1000));
    ASSERT_GT(add_card(fee), 0);
    for (const auto& [remittance, outcome] :
        {std::pair(0, "importate: 1, Errori: 0"), std::pair(9, "importate: 0, Errori: 1")}) {
        change(DBPM::by_number(fee.number()), [&](auto& head) { head.set(DBPM::remittance, remittance); });
        take_out(DBPM::code);
        edit([&](std::string& text) {
            // This writes 500 and then 509. The second must differ from the books, or the fee
            // would count as equal and never be refused.
            put_cell(text, 1, "PMCO \\ Compenso", std::to_string(500 + remittance));
        });
        expect_taken(DBPM::code, outcome);
        // Still 500 after the second pass, as the refused 509 leaves no trace.
        EXPECT_EQ(find_record(DBPM::by_number(fee.number()))[DBPM::gross].euro, 500);
    }
    EXPECT_NE(contents_of(error_log()).find("già in un versamento"), std::string::npos);
}

// Those of the program that the firm has had, a line each.
TEST_F(ByHand, open_items_come_without_rows_and_only_once)
{
    // The file is written from scratch, with semicolons, two ways to write a day and a point for
    // the thousands.
    edit([](std::string& text) {
        text = "Cliente/fornitore;Causale;Documento n.;Data documento;Pagamento;Imponibile;IVA\n"
               "C00001;FV;88;15/11/2025;BB30;100,00;22,00\nC00002;FV;A/91;2025-12-10;;1.000,00;220,00\n";
    });
    for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 0"})
        expect_taken(DBPA::code, outcome);
    const auto item = find_record(DBPA::by_document("C00001", "25", "88"));
    // The amount owed is the sum of both columns, 100 + 22, and its one instalment carries all of
    // it.
    EXPECT_EQ(item[DBPA::balance].euro, 122);
    EXPECT_EQ(item[DBPA::instalments[0]][DBPA::Instalment::amount].euro, 122);
    edit([](std::string& text) { text = "Giorno;Merce;Pezzi\n15/11/2025;TAZ;2\n"; });
    // Stock movements have no such short form: lines without an entry above them are refused as a
    // whole.
    EXPECT_EQ(do_import({.archive = &archive(DBMV::code)}, file), refusal::movement_rows_needed);
}

}
