// Sheets of cards as people and their spreadsheets leave them, also where a branch exchanges them: columns
// that were left out, codes without zeros, damaged lines, logs that were corrected.
#include "tests/upkeep/by_hand.h"

#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "norvo/exchange/cards/card_text.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/exchange/cards/head_mark.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/registry.h"
#include "records/DBAG.h"
#include "records/TBCC.h"
#include "records/TBPU.h"
#include "records/TBRV.h"
#include "records/TBZO.h"
#include "rules/user_operations.h"

#include <cstdlib>
#include <fcntl.h>
#include <regex>
#include <unistd.h>

namespace norvo {

namespace {

// The person's, with his documents.
class Home {
public:
    // Both variables lead to the same folder, so it doesn't matter by which of them the documents
    // are looked for. The member before is initialised ahead of this body and so still holds the
    // old HOME.
    explicit Home(const std::string& folder)
    {
        ::setenv("HOME", folder.c_str(), 1);
        ::setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    }
    // Of two that are nested, the inner one is destroyed first and puts back the folder of the
    // outer one, which then puts back the first HOME.
    ~Home()
    {
        ::setenv("HOME", before.c_str(), 1);
        ::unsetenv("XDG_CONFIG_HOME");
    }
    Home(const Home&) = delete;
    Home& operator=(const Home&) = delete;

private:
    // A copy, since setenv may invalidate what getenv has returned. Where HOME isn't set, "/"
    // takes its place, as a string can't be made from a null pointer.
    const std::string before = std::getenv("HOME") ? std::getenv("HOME") : "/";
};

}

TEST_F(ByHand, texts_that_are_too_long_are_cut_with_a_warning_and_codes_refused)
{
    saved(draft("DT", 11, hotel, {{"MAC", 1}}));
    take_out(DBDF::code);
    // Kept so that the second case starts from the sheet as it was taken out. Otherwise the long
    // description would still be in it and would blur the second outcome.
    const std::string before = contents_of(file);
    edit([](std::string& text) { put_cell(text, 2, "RIDE \\ Descrizione", std::string(200, 'x')); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    std::ofstream(file, std::ios::binary) << before;
    // C000022 has one character too many. Cut like a text it would become C00002, which is another
    // code, so this has to be an error and not a warning.
    edit([](std::string& text) { put_cell(text, 1, "DFCC \\ Cliente", "C000022"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
}

// Logs of what another installation has changed.
TEST_F(ByHand, changes_whose_code_was_mistyped_touch_no_other_card)
{
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    // In a log a # line names the change and its archive, and the card follows on the next line.
    // 778 would hit zone 77 if it were cut. The last case is the one that really renames zone 77,
    // and it has to stay last because the loop expects Isole before each case.
    const struct {
        std::string line;
        const char* outcome;
    } cases[] = {
        {"#MOD\tTBZO\t0\r778\tLaghi\r", "importate: 0, Errori: 1"},
        {"#ADD\tTBZO\t0\r78\tZażółć\r", "importate: 0, Errori: 1"},
        {"#ADD\tTBZO\t0\r78\t" + std::string(50, 'x') + '\r', "importate: 1, Errori: 0, Warning: 1"},
        {"#MOD\tTBZO\t0\r77\tLaghi\r", "importate: 1, Errori: 0, Warning: 0"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole");
        edit([&](std::string& text) { text = c.line; });
        const std::string said = take_in(TBZO::code);
        EXPECT_NE(said.find(c.outcome), said.npos) << c.line << said;
    }
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Laghi");
}

TEST_F(ByHand, changes_bring_what_each_branch_has_for_itself_when_a_person_wants_it)
{
    // The log names TBCC and TBRV although take_in is asked for TBZO: the # line above a card
    // decides which archive it goes to.
    edit([](std::string& text) { text = "#ADD\tTBCC\t0\rOMAG\tOmaggi\r#MOD\tTBRV\t0\rV1\tVendite\r"; });
    const std::string said = take_in(TBZO::code);
    EXPECT_NE(said.find("importate: 2, Errori: 0"), said.npos) << said;
    EXPECT_EQ(find_record(TBCC::by_code("OMAG"))[TBCC::description], "Omaggi");
    EXPECT_EQ(find_record(TBRV::by_code("V1"))[TBRV::description], "Vendite");
}

TEST_F(ByHand, changes_of_users_settings_and_documents_are_refused_with_a_reason)
{
    edit([](std::string& text) {
        // Four # lines, each with its card, make four refusals. The string is split between # and
        // ADD, and the compiler joins the two parts again.
        text = "#MOD\tTBPU\t0\r*CAPO\tAltri\r#MOD\tTBXF\t0\rA\r#ADD\tTBMA\t0\r02\tMagazzino\r#"
               "ADD\tDBDF\t0\r1\tFT\r";
    });
    const std::string said = take_in(TBZO::code);
    EXPECT_NE(said.find("importate: 0, Errori: 4"), said.npos) << said;
    EXPECT_NE(said.find("scrivile a mano"), said.npos) << said;
}

TEST_F(ByHand, changes_of_a_company_that_is_not_here_bring_what_companies_share)
{
    // Of the three changes just the ADD of zone 77 comes in. The MOD of the same zone ends with
    // this mark and is refused, which the name Isole shows at the end: the ADD has arrived and the
    // MOD hasn't overwritten it.
    const std::string mark = HeadMark {std::string(16, '1'), 1, std::string(8, '0')}.text();
    edit([&](std::string& text) {
        text = "#ADD\tTBZO\t1\r77\tIsole\r#MOD\tTBRV\t1\rV1\tVendite\r#MOD\tTBZO\t1\r77\tLaghi\t" + mark
            + '\r';
    });
    const std::string said = take_in(TBZO::code);
    EXPECT_NE(said.find("importate: 1, Errori: 2"), said.npos) << said;
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole")
        << "the other branch's company has its own";
}

TEST_F(ByHand, changes_come_from_whatever_a_spreadsheet_makes_of_their_log)
{
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    for (const char separator : {'\t', ';', ','}) {
        // to_string turns the character into its number, 9 for the tab, 59 for the semicolon and
        // 44 for the comma. So each round has a name of its own, and the check can't pass on the
        // card that the round before has left.
        const std::string name = std::string("\"Laghi\" ") + std::to_string(separator);
        edit([&](std::string& text) {
            // As a spreadsheet writes a cell that holds quotes: they are doubled and the cell is
            // put in quotes, so that "Laghi" 9 becomes """Laghi"" 9". The empty cells at the ends
            // of the lines are its padding.
            text = "#MOD;TBZO;0;;\n77;\"" + std::regex_replace(name, std::regex("\""), "\"\"") + "\";;\n";
            // Comes after the text is put together, and is harmless to the name, which holds no
            // semicolon.
            std::ranges::replace(text, ';', separator);
        });
        const std::string said = take_in(TBZO::code);
        EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << said;
        EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], name);
    }
}

// The zone 07, its agent 0012 and a barcode were numbers to the spreadsheet, which has put the comment in
// quotes.
TEST_F(ByHand, changes_keep_the_card_that_they_mean_when_their_codes_have_lost_zeros)
{
    ASSERT_GE(store_record(Record<DBAG::Stored>().set(DBAG::AGCD, "0012").set(DBAG::AGDE, "Neri"), 0), 0);
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "07").set(TBZO::ZODE, "Isole"), 0), 0);
    const std::string comment = "\"// Questo codice non c'è, ma forse un altro; se è quello scrivilo\"";
    // 7 is taken for 07 when the name agrees, and the agent 12 is then stored as 0012. With the
    // name Laghi it may be another zone, so a person has to decide. 8,00123E+12 shows six digits
    // of a number with thirteen, so the rest can't be got back from it.
    const struct {
        const char* line;
        const char* outcome;
    } cases[] = {
        {"7;Isole;12", "importate: 1, Errori: 0, Warning: 0"},
        {"7;Laghi;12", "importate: 0, Errori: 1, Warning: 0"},
        {"78;8,00123E+12;", "importate: 0, Errori: 1, Warning: 0"},
    };
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            // The comment stands before the # line and again between it and its card, and has to
            // be skipped in both places. It holds a semicolon within its quotes, which must not be
            // read as the end of a cell.
            text = comment + ";;\n#MOD;TBZO;0\n" + comment + ";;\n" + c.line + '\n';
        });
        const std::string said = take_in(TBZO::code);
        EXPECT_NE(said.find(c.outcome), said.npos) << c.line << said << contents_of(error_log());
        const auto zone = find_record(TBZO::by_code("07"));
        EXPECT_EQ(zone[TBZO::ZODE] + zone[TBZO::ZOag], "Isole0012") << c.line;
        // Neither the refused codes nor the one that was understood may have made a card under its
        // shortened form.
        EXPECT_FALSE(has_record(TBZO::by_code("7")) || has_record(TBZO::by_code("78"))) << c.line;
    }
}

TEST_F(ByHand, changes_are_no_list_of_what_is_to_be_deleted)
{
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    edit([](std::string& text) { text = "#MOD\tTBZO\t0\r77\tLaghi\r"; });
    // Read as a list of cards to delete, this log would cost zone 77. A negative result is
    // expected, and the card keeps even its old name, so the MOD isn't carried out either.
    EXPECT_LT(do_import({.archive = &archive(DBCF::code), .does = TextImport::Does::remove}, file), 0);
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole");
}

TEST_F(ByHand, logs_of_the_exchange_name_whom_they_mean_whatever_has_saved_them)
{
    const Document note = saved(draft("DT", 10, bar, {{"ZUC", 1}}));
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    // Notes that the other branch uses the code of bar for the card that is C00003 here. The
    // exported file still says bar, so finding C00003 in the document proves that the code was
    // translated.
    std::string known_there = std::string(bar);
    ASSERT_GE(note_code_there(
                  DBCF::code, find_record(DBCF::by_code("C00003")).id, std::as_bytes(std::span(known_there))),
        0);
    const std::string exported = contents_of(file);
    // The first line has to be recognised with each of the three line ends, with empty cells that
    // a spreadsheet has added behind it, and with a byte order mark ahead of it.
    const struct {
        const char* comment;
        char separator;
        const char* line_end;
    } cases[] = {{"//CODES", '\t', "\r"}, {"//CODES", '\t', "\n"}, {"//CODES\t\t\t", '\t', "\r\n"},
        {"\xEF\xBB\xBF//CODES;;;", ';', "\r\n"}, {"//CODES,,", ',', "\n"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = std::string(c.comment) + c.line_end + saved_again(exported, c.separator, c.line_end);
        });
        const std::string said = take_in(DBDF::code);
        ASSERT_EQ(documents_here(), 1) << c.comment << said << contents_of(error_log());
        const auto came = all(DBDF::by_internal_number())[0];
        EXPECT_EQ(came[DBDF::party], "C00003") << c.comment;
        // The next round has to bring the document again and expects to find exactly one.
        ASSERT_GE(ZRTDeleteArc(DBDF::code, came[DBDF::internal_number]), 0);
    }
}

TEST_F(ByHand, cards_keep_what_their_file_has_no_column_for)
{
    confirmed(draft("DT", 10, bar, {{"MAC", 1}, {"TAZ", 5}, {"ZUC", 3}}));
    take_out(DBDF::code);
    std::string expected = contents_of(file);
    const std::string mark = "Contrassegno: lascialo com'è";
    // The first three sets find the document by its mark, the last by its internal number, date
    // and customer. With the mark and RIDE alone nothing in a row says which it is, and the
    // description is what changes. That works while the three rows are complete; the next test
    // takes one out and is asked for Riga.
    const std::set<std::string> cases[] = {{mark, "Riga", "RICA", "RIDE"}, {mark, "RICA", "RIDE"},
        {mark, "RIDE"}, {"Numero interno", "DFDT", "DFCC", "RICA", "RIDE"}};
    for (const auto& columns : cases) {
        // The difference of the addresses is the index of the case, 0 to 3. Each round thus brings
        // a description that isn't stored yet, and counts as one card imported instead of one that
        // is equal.
        const std::string name = "Macinino " + std::to_string(&columns - cases);
        // The pattern also matches the name from the round before, so expected keeps up with what
        // the archive should hold.
        replace_all(expected, "Macin[^\t]*", name);
        edit([&](std::string& text) { text = only_columns(expected, columns); });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << said;
        take_out(DBDF::code);
        // The sheet had a few columns, but the whole export is compared, so a value that was lost
        // because its column was missing shows here. Marks are left out of the comparison.
        EXPECT_EQ(without_marks(contents_of(file)), without_marks(expected));
    }

    // Another article has its own price, and no quantity yet; a row that is gone leaves the others as they
    // were.
    edit([&](std::string& text) {
        text = only_columns(text, {mark, "RICA", "RIDE"});
        // Removes the line of MAC: both positions are found before anything is erased, and the cut
        // ends where the line of TAZ begins.
        text.erase(text.find("2\tMAC"), text.find("2\tTAZ") - text.find("2\tMAC"));
        // The row of ZUC now names another article, which leaves two rows: TAZ untouched, and MAC
        // in the place of ZUC.
        replace_all(text, "2\tZUC", "2\tMAC");
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    const auto rows = all(DBRI::by_head(1));
    ASSERT_EQ(rows.size(), 2);
    // TAZ, now the first row, keeps its price and its quantity of 5 although the sheet has a
    // column for neither.
    EXPECT_EQ(rows[0][DBRI::price].euro, "22,50"_d);
    EXPECT_EQ(rows[0][DBRI::quantity].typed(), Dec(5));
    // The price of MAC, which has replaced the one of ZUC when the article changed.
    EXPECT_EQ(rows[1][DBRI::price].euro, 190);
}

TEST_F(ByHand, cards_whose_columns_tell_too_little_say_which_is_missing)
{
    confirmed(draft("DT", 10, bar, {{"MAC", 1}, {"TAZ", 5}, {"ZUC", 3}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    const std::string mark = "Contrassegno: lascialo com'è";
    // The internal number without date and customer isn't enough to be sure of the document, so
    // its mark is asked for. In the second case the document is found, but with a row gone its
    // descriptions can't tell which rows are left.
    const struct {
        std::set<std::string> columns;
        const char* missing;
    } cases[] = {{{"Numero interno", "Riga", "RICA", "RIDE"}, "Contrassegno: lascialo com'è"},
        {{mark, "RIDE"}, "Riga"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = only_columns(exported, c.columns);
            // Erases the first row with the line end behind it: from just after the first "\r2\t"
            // has begun to just after the second has. The "\r" of the head stays, so the lines
            // around the gap remain whole.
            text.erase(
                text.find("\r2\t") + 1, text.find("\r2\t", text.find("\r2\t") + 1) - text.find("\r2\t"));
        });
        EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
        const std::string log = contents_of(error_log());
        // The "\r" straight after the name makes sure that no second column is listed.
        EXPECT_NE(log.find(std::string("// Manca la colonna: ") + c.missing + '\r'), log.npos) << log;
        take_out(DBDF::code);
        // A refused card changes nothing: the new export is the same to the byte, marks included.
        EXPECT_EQ(contents_of(file), exported);
    }
}

// Their lines are short, and what they say takes long.
TEST_F(ByHand, cards_that_were_typed_are_most_of_the_work)
{
    constexpr int cards = 5;
    for (int card = 0; card < cards; ++card)
        saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // typed_line looks up the columns in this copy, which stays as it was exported while text
        // grows.
        const std::string names = text;
        for (int card = 1; card <= cards; ++card)
            text += typed_line(names, 1, {{"DFTX", "FT"}, {"DFDT", "120326"}, {"DFCC", "C00003"}})
                + typed_line(names, 2, {{"RICA", "TAZ"}, {"RIQT", std::to_string(card)}});
    });
    // The import is driven step by step here, in the pass that checks, so that its position can be
    // read between the cards.
    const auto text = import_from_file(archive(DBDF::code), {.file = file, .pass = Writing::check});
    std::int64_t before_typed = 0;
    while (text->take_next().ok())
        if (text->outcome().imported == 0)
            before_typed = text->position();
    EXPECT_EQ(text->outcome().imported, cards);
    EXPECT_GT(before_typed, 0);
    // The exported lines are the longer ones, so by bytes they would take the larger part. Under a
    // third shows that position and length weigh the work that a line makes and not its size.
    EXPECT_LT(before_typed, text->length() / 3);
    EXPECT_EQ(text->position(), text->length());
}

TEST_F(ByHand, new_cards_want_the_columns_that_nobody_types)
{
    const Document note = confirmed(draft("DT", 10, bar, {{"MAC", 1}}));
    take_out(DBDF::code);
    // Without the document the card is new, and what its columns don't say can't be completed from
    // a card that is here.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    edit([](std::string& text) {
        // Under another heading the column isn't recognised, which amounts to its being absent
        // while the number of cells in the lines stays right.
        replace_all(text, "\tDocumento\t", "\tNota\t");
        replace_all(text, "\tDato interno\t", "\tAltra nota\t");
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_NE(
        contents_of(error_log()).find("// Mancano le colonne: Dato interno, Documento\r"), std::string::npos)
        << contents_of(error_log());
}

TEST_F(ByHand, cards_that_were_purged_come_back_for_whoever_may_change_none)
{
    switch_on(0);
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"ZUC", 4}}));
    // What is left once the invoice has taken its 4. If the card moved the stock again when it
    // comes back, there would be 4 fewer.
    const Dec left = on_hand("ZUC");
    take_out(DBDF::code);
    ASSERT_GE(purge_document(invoice.number()), 0);
    const auto person = zrt_udp.user;
    // Opening and creating, without the right to change: a purged card that returns has to count
    // as a new one.
    const rules::ListedOperation adds[] = {{DBDF::code, right::open | right::create}};
    rules::list_operations(RecordRef<TBPU::Stored>(zrt_udp.user), adds);
    refresh_registry();
    const std::string taken = take_in(DBDF::code);
    // The person's rights are put back from the copy before anything is checked, so the checks
    // read with the usual rights. The registry is refreshed after each change of the user.
    zrt_udp.user = person;
    refresh_registry();
    EXPECT_NE(taken.find("importate: 1, Errori: 0"), std::string::npos) << taken;
    EXPECT_EQ(on_hand("ZUC"), left);
    EXPECT_TRUE(all(DBDF::by_internal_number()).back()[DBDF::moved_elsewhere]);
}

TEST_F(ByHand, cards_that_were_deleted_here_stay_so_unless_somebody_wants_them_back)
{
    for (const int exchanged : {0x7F, 0}) {
        SCOPED_TRACE(exchanged);
        switch_on(static_cast<std::uint32_t>(exchanged));
        const Document note = saved(draft("DT", 10, bar, {{"ZUC", 1}}));
        take_out(DBDF::code);
        ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
        for (const bool wanted : {false, true}) {  // nobody is asked twice
            // The no of the first round holds for this sheet: in the second the answer would be
            // yes, and still nothing is imported.
            wants_deleted = wanted;
            const std::string said = take_in(DBDF::code);
            EXPECT_NE(said.find("importate: 0, Errori: 0"), said.npos) << said;
            EXPECT_NE(said.find("Eliminate qui nel frattempo: 1."), said.npos) << said;
            EXPECT_EQ(documents_here(), 0);
        }
        // A changed description makes it a different card from the one that was declined.
        // wants_deleted is still true from the loop, so this time it is brought back.
        edit([](std::string& text) { replace_all(text, "Zucchero", "Zucchero a velo"); });
        EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
        ASSERT_EQ(documents_here(), 1);
        ASSERT_GE(ZRTDeleteArc(DBDF::code, all(DBDF::by_internal_number())[0][DBDF::internal_number]), 0);
    }
}

TEST_F(ByHand, cards_that_were_deleted_here_are_asked_about_however_many_sheets_have_left_since)
{
    // This order stays, so that the later exports have a card to write; ASSERT_GT would fail on an
    // empty one.
    confirmed_order<Selling>(bar, {{"TAZ", 3}});
    const std::int32_t order = confirmed_order<Selling>(hotel, {{"TAZ", 3}}).number();
    take_out(DBOR::code);
    ASSERT_GE(ZRTDeleteArc(DBOR::code, order), 0);
    const archinfo* const orders = archive_to_exchange(DBOR::code);
    // These exports leave after the deletion, so the deleted order is in none of them. The import
    // still has to recognise it from the first sheet.
    for (int later = 0; later < 21; ++later)
        ASSERT_GT(do_export({.archive = orders, .all = true}, scratch / std::to_string(later).c_str()), 0);
    wants_deleted = false;
    const std::string said = take_in(DBOR::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0"), said.npos) << said;
    EXPECT_NE(said.find("Eliminate qui nel frattempo: 1."), said.npos) << said;
}

TEST_F(ByHand, cards_still_leave_for_the_other_branch_and_come_there_once)
{
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    take_out(DBDF::code);
    // Cut before the first row, so that the mark is read from the head alone.
    const std::string by_hand
        = HeadMark::in(contents_of(file).substr(0, contents_of(file).find("\r2\t"))).card;
    take_in(DBDF::code);
    export_saved_cards();
    const Lines sent = lines_of(documents);
    ASSERT_EQ(sent.size(), 2);
    // The same identity by hand and by the exchange, so that a branch that gets the invoice both
    // ways can tell that it is one.
    EXPECT_EQ(HeadMark::in(sent[0]).card, by_hand);
    EXPECT_EQ(kinds(documents), "1 2 ");

    // Deleted and taken in again before it has left, it is a new one that nobody else has.
    const Document second = confirmed(draft("FT", 12, hotel, {{"ZUC", 1}}));
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, second.number()), 0);
    take_in(DBDF::code);
    EXPECT_EQ(documents_here(), 2);
    export_saved_cards();
    // One head and one row again: the invoice leaves once, and no line tells of the deletion in
    // between.
    EXPECT_EQ(kinds(documents), "1 2 ");
}

TEST_F(ByHand, refused_cards_come_in_by_their_corrected_log)
{
    for (const bool names : {true, false}) {
        saved(draft("FT", 10, bar, {{"ZUC", 1}}));
        take_out(DBDF::code, names);
        // The word boundaries keep the pattern from touching a longer code or number that contains
        // C00001.
        edit([](std::string& text) { replace_all(text, "\\bC00001\\b", "C99999"); });
        EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
        const FileSpec log = error_log();
        std::string text = contents_of(log);
        replace_all(text, "C99999", "C00003");
        std::ofstream(log, std::ios::binary) << text;
        // The log of the errors is itself a sheet that can be taken in, whether the file had a
        // line with the names or not.
        EXPECT_NE(take_in(DBDF::code, log).find("importate: 1, Errori: 0"), std::string::npos) << text;
        // The document wasn't deleted after the export, so the corrected card has to change that
        // one and not add a second.
        ASSERT_EQ(documents_here(), 1);
        const auto document = all(DBDF::by_internal_number())[0];
        EXPECT_EQ(document[DBDF::party], "C00003");
        EXPECT_EQ(all(DBRI::by_head(document[DBDF::internal_number])).size(), 1);
        // Otherwise error_log could find the log of this round when the next one looks for its
        // own.
        std::filesystem::remove(log);
        ASSERT_GE(ZRTDeleteArc(DBDF::code, document[DBDF::internal_number]), 0);
    }
}

// A restore has the branch's file read again: it is refused once more, and gives a second log.
TEST_F(ByHand, lines_that_a_branch_has_typed_come_once_though_both_their_logs_are_corrected)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    export_saved_cards();
    std::string typed;
    for (std::string line : lines_of(documents)) {
        if (line.starts_with('1'))  // without its mark, and whatever is blank before that
            line.erase(line.find_last_not_of('\t', line.rfind('\t')) + 1);
        typed += line + '\r';
    }
    replace_all(typed, std::string(bar), "C99999");
    receive(documents, typed);
    for (int round = 0; round < 2; ++round) {
        if (round > 0) {
            const std::filesystem::path old = incoming() + "Old";
            // Old holds the one file that has been read. Put back under a name that ends in
            // .reading, it is taken up again by import.
            std::filesystem::rename(
                std::filesystem::directory_iterator(old)->path(), incoming() + documents + ".reading");
            import();
        }
        std::string refused = log(".err");
        ASSERT_NE(refused.find("C99999"), refused.npos) << round;
        for (const auto& entry : std::filesystem::directory_iterator(incoming()))
            if (entry.path().extension() == ".err")
                std::filesystem::remove(entry.path());
        replace_all(refused, "C99999", "C00003");
        std::ofstream(scratch / ("corretto" + std::to_string(round)).c_str(), std::ios::binary) << refused;
    }
    // Both logs carry the same lines without marks. The first brings the document; the second has
    // to recognise it and import nothing, so there are two documents after either, the original
    // and the corrected one.
    for (const auto& [corrected, outcome] : {std::pair("corretto0", "importate: 1, Errori: 0"),
             std::pair("corretto1", "importate: 0, Errori: 0")}) {
        EXPECT_NE(take_in(DBDF::code, scratch / corrected).find(outcome), std::string::npos)
            << contents_of(error_log());
        EXPECT_EQ(documents_here(), 2) << corrected;
    }
    const auto came = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(came[DBDF::party], "C00003");
    EXPECT_EQ(came[DBDF::number], all(DBDF::by_internal_number()).front()[DBDF::number]);
}

TEST_F(ByHand, cards_keep_what_the_person_may_only_read)
{
    saved(draft("FT", 10, bar, {{"ZUC", 1}}));
    // In force before the export, so that file and import are both made under the same
    // restriction.
    zrt_udp.field_options = {{DBDF::code, id("FM01"), DBDF::party.id, field_right::read_only}};
    refresh_registry();
    take_out(DBDF::code);
    // A column that may only be read does no harm as long as its value is the stored one. A
    // different value refuses the card, and the log names the field.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    edit([](std::string& text) { put_cell(text, 1, "DFCC \\ Cliente", "C00002"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_EQ(all(DBDF::by_internal_number())[0][DBDF::party], bar);
    EXPECT_NE(contents_of(error_log()).find("Campo: Cliente"), std::string::npos);
    zrt_udp.field_options.clear();
    refresh_registry();
}

TEST_F(ByHand, nothing_behind_a_damaged_line_is_missed_without_a_word)
{
    const struct {
        Code archive;
        const char* text;
        const char* said;
    } cases[] = {
        {id("TBZO"), "#ADD\tTBZO\t0\r77\tIsole\r#AD\tTBZO\t0\r78\tLaghi\r", "La riga 3 del file schede.txt"},
        {id("TBZO"), "#ADD\tTBZO\t0\r", "La riga 2 del file"},
        {DBDF::code, "1\t0\tFT", "La riga 1 del file"},
    };
    for (const auto& c : cases) {
        std::ofstream(file, std::ios::binary) << c.text;
        const std::string said = take_in(c.archive);
        EXPECT_NE(said.find(c.said), said.npos) << said;
    }
}

TEST_F(ByHand, cards_are_known_by_their_numbers_without_marks)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    confirmed(draft("FT", 11, hotel, {{"MAC", 1}}));
    const Dec left = on_hand("MAC");
    take_out(DBDF::code);
    edit([this](std::string& text) { replace_all(text, mark_column, ""); });
    // Without marks the internal numbers find the documents. Both are equal to their cards, so
    // nothing is imported, and the stock isn't moved a second time.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    EXPECT_EQ(documents_here(), 2);
    EXPECT_EQ(on_hand("MAC"), left);

    // In another archive these numbers are other documents.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, 2), 0);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, 1), 0);
    confirmed(draft("DT", 20, town, {{"TAZ", 1}}));
    edit([](std::string& text) {
        // Three characters on from the "\r" of the first head is the cell with its internal
        // number. It is set to 3, the note for town that was just made. That card is refused
        // because it is another document, while the second finds its number free and comes in.
        const std::size_t head = text.find("\r1\t") + 3;
        text.replace(head, text.find('\t', head) - head, "3");
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 1"), std::string::npos);
    EXPECT_EQ(find_record(DBDF::by_internal_number(3))[DBDF::party], town);
}

TEST_F(ByHand, cards_with_columns_of_a_newer_version_are_refused)
{
    // FFFF isn't a column that is known here. The whole card is refused, and the log gives the
    // version as the reason.
    std::ofstream(file, std::ios::binary) << "//COLUMNS DBDF 0A0B0C0D 1\tFFFF\r1\t1\tFT\r";
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("versione"), std::string::npos) << contents_of(error_log());
}

// Such as a share that one may only read. What was refused stands in the person's documents.
TEST_F(ByHand, cells_that_were_refused_are_told_each_time_that_their_sheet_comes)
{
    Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    // Confirmed after the export, so the sheet comes from a time when the quantity could still be
    // changed. The import then takes the order reference and refuses the quantity.
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    edit([](std::string& text) {
        put_cell(text, 2, "RIQT \\ Quantità", "20");
        put_cell(text, 1, "Vostro ordine", "PO 77");
    });
    // In the second round the reference is already stored, so nothing is imported. The refused
    // quantity still differs, and the card must be reported again and not pass as equal.
    for (const char* outcome :
        {"importate: 1, Errori: 0, Warning: 1", "importate: 0, Errori: 0, Warning: 1"}) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(log_here(".msg"));
        EXPECT_EQ(said.find("Già uguali"), said.npos) << said;
    }
    EXPECT_EQ(all(DBRI::by_head(invoice.number()))[0][DBRI::quantity].typed(), 2);
}

TEST_F(ByHand, cards_come_from_where_nobody_may_write)
{
    const Document changed = saved(draft("DT", 10, bar, {{"ZUC", 1}}));
    saved(draft("DT", 10, hotel, {{"TAZ", 1}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        put_cell(text, 1, "Vostro ordine", "4711");
        replace_all(text, "\\tTAZ\\t", "\tTAX\t");
        text = saved_again(text, ';', "\n");
    });
    const Home home(scratch.folder);
    // Through this path the sheet can be read, but no log can be created beside it. The descriptor
    // has to stay open to the end, as the path leads nowhere once it is closed.
    const int opened = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
    const FileSpec only_read = "/proc/self/fd/" + std::to_string(opened);
    std::string said = take_in(DBDF::code, only_read);
    EXPECT_NE(said.find("importate: 1, Errori: 1"), std::string::npos) << said;
    // With no place beside the sheet the log goes to the person's documents, and the message has
    // to say where.
    EXPECT_NE(said.find(error_log()), std::string::npos) << said;
    EXPECT_NE(contents_of(error_log()).find("Manca: Articoli TAX"), std::string::npos);
    EXPECT_EQ(record_by_id<DBDF::Stored>(changed.number())[DBDF::their_reference], "4711");

    // No file can be created in /proc, so now the second place fails too, and the message must
    // admit that there is no log. The card with 4711 is already stored, hence 0 imported beside
    // the same error.
    const Home nowhere("/proc");
    said = take_in(DBDF::code, only_read);
    EXPECT_NE(said.find("importate: 0, Errori: 1"), std::string::npos) << said;
    EXPECT_NE(said.find("da nessuna parte"), std::string::npos) << said;
    ::close(opened);
}

TEST_F(ByHand, cards_come_from_whatever_a_spreadsheet_makes_of_their_file)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}, {"MAC", 2}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    for (const char separator : {';', ','}) {
        edit([&](std::string& text) {
            // The comment holds both a comma and a semicolon within its quotes, so it would fall
            // apart under either separator if the quotes were ignored.
            text = "\"// Una riga del registro, con virgola; e altro\"\n"
                + saved_again(exported, separator, "\n");
        });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find("importate: 0, Errori: 0"), said.npos) << said << contents_of(error_log());
        EXPECT_NE(said.find("uguali al file: 1"), said.npos) << said;
    }
}

TEST_F(ByHand, cards_find_their_articles_though_a_spreadsheet_has_taken_their_zeros)
{
    Record<DBMG::Stored> article;
    ASSERT_GE(store_record(article.set(DBMG::MGCD, "00123").set(DBMG::description, "Filtro"), 0), 0);
    const Document note = saved(draft("DT", 10, bar, {{"00123", 2}}));
    take_out(DBDF::code);
    // First the document is still here, and 123 has to count as equal to the 00123 in its row.
    edit([](std::string& text) { replace_all(text, "\t00123\t", "\t123\t"); });
    std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("uguali al file: 1"), said.npos) << said << contents_of(error_log());
    // Now there is no row to compare with, so 00123 has to be found among the articles themselves,
    // and is stored with its zeros.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    EXPECT_EQ(all(DBRI::by_head(all(DBDF::by_internal_number())[0][DBDF::internal_number]))[0][DBRI::article],
        "00123");
}

TEST_F(ByHand, files_for_spreadsheets_are_refused)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}, {"TAZ", 1}}));
    for (const bool names : {true, false}) {
        ASSERT_GT(
            do_export({.archive = &archive(DBDF::code), .names = names, .heads_beside_rows = true}, file), 0);
        // Refused with a code of its own, with names or without, so that the person can be told
        // why. The document that is here stays as it is.
        EXPECT_EQ(do_import({.archive = &archive(DBDF::code)}, file), refusal::only_for_spreadsheets);
        EXPECT_EQ(documents_here(), 1);
    }
}

}
