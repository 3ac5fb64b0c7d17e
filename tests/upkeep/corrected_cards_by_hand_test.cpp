// A sheet changes only what somebody has changed in it: what was corrected here meanwhile stays.
#include "tests/upkeep/by_hand.h"

#include "norvo/accounting/journal_entry.h"
#include "norvo/cards/card_import.h"
#include "records/DBAC.h"
#include "records/DBAQ.h"
#include "records/DBCS.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRA.h"
#include "records/DBRL.h"
#include "records/DBRM.h"
#include "records/DBRN.h"
#include "records/DBRO.h"
#include "records/DBRP.h"
#include "records/DBRQ.h"

namespace norvo {
namespace {

// Exports cards to a sheet, changes them in the archive, in the sheet or on both sides, takes the
// sheet in again and checks which side wins. A typical test saves cards, calls take_out, changes
// the archive through correct or saved and the sheet through edit, then compares the reported
// counts with what is stored. The order matters: take_out comes before the changes that are to
// compete, because what left with the sheet is what both sides are measured against. The sheet in
// `file` and the error log are shared by the steps of a test, so each step builds on the one
// before.
class CorrectedByHand : public ByHand {
protected:
    // At the desk: this value of the card's head or of one of its rows.
    static void correct(Code archive, std::int32_t number, const GivenValue& value, int row = 0)
    {
        // The bytes are copied over the field in the card as it was read, and the card is written
        // back under its own number, so the other fields keep their bytes. Row 0 means the head,
        // and rows count from 1. A failing ASSERT leaves this function alone; the calling test
        // goes on.
        Card card(*getnamedarchinfo(archive));
        ASSERT_GE(DBXReadFiles(card, number), 0);
        const auto record = row == 0 ? card.bytes() : card.row(row);
        std::ranges::copy(value.value, record.begin() + value.field.offset);
        ASSERT_GE(RawDBXWriteFiles(card, false, number, Writing::commit), 0);
    }
    static std::int32_t last_of(Code archive)
    {
        std::int32_t last = 0;
        Card card(*getnamedarchinfo(archive));
        // The search goes on past numbers that can't be read, so with cards 1 and 3 the answer is
        // 3. An empty archive gives 0. Numbers from 30 on are not looked at, so a test that makes
        // that many cards needs a higher limit.
        for (std::int32_t number = 1; number < 30; ++number)
            if (DBXReadFiles(card, number).ok())
                last = number;
        return last;
    }
    static std::string text_of(Code archive, std::int32_t number, const Field& field, int row = 0)
    {
        // The card is read from the archive again, so a test compares what was stored and not the
        // copy it still holds.
        Card card(*getnamedarchinfo(archive));
        EXPECT_GE(DBXReadFiles(card, number), 0);
        return stored::text(field.in(row == 0 ? card.bytes() : card.row(row)));
    }
    static Dec quantity_of(std::int32_t document, int row)
    {
        Document stored;
        EXPECT_GE(read_card(document, stored), 0);
        // Callers count rows from 1, the vector from 0. A row that doesn't exist, and row 0 as
        // well, makes at() throw, which fails the test instead of reading outside the rows.
        return stored.rows.at(static_cast<std::size_t>(row) - 1)[DBRI::quantity].typed();
    }
    static std::string rows_of(std::int32_t document)
    {
        Document stored;
        EXPECT_GE(read_card(document, stored), 0);
        std::string text;
        // Rows come in their stored order, each followed by a blank, the last one too: an invoice
        // with ten TAZ and two ZUC gives "TAZ 10 ZUC 2 ". Expected strings need that blank at the
        // end.
        for (const auto& row : stored.rows)
            text += row[DBRI::article] + ' ' + row[DBRI::quantity].typed().at(0).text() + ' ';
        return text;
    }
    static void put_quantity(std::string& text, const std::string& article, const std::string& quantity)
    {
        // The first group keeps the article and the two cells after it, and the number behind them
        // is replaced. The group is written $01 because a digit follows: with quantity 20, "$0120"
        // is group 1 and then 20, while "$120" could be read as group 12. Lines of the same
        // article in other cards are changed as well.
        replace_all(text, "(\t" + article + "\t[^\t]*\t[^\t]*\t)[\\d,]+\t", "$01" + quantity + "\t");
    }
};

}

// The correction goes into a row and the sheet's change into a head cell, so the two never compete
// for one cell. The same is tried with five archives, since each has its own kinds of head and
// row.
TEST_F(CorrectedByHand, cards_keep_what_was_corrected_here_where_the_sheet_changes_others)
{
    for (const std::string_view customer : {bar, hotel}) {
        saved(draft("FT", 10, customer, {{"ZUC", 2}, {"TAZ", 1}}));
        confirmed_order<Selling>(customer, {{"TAZ", 3}});
        confirmed_order<Buying>("F00004", {{"TAZ", 3}});
        JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
        entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
        ASSERT_GT(write_entry(entry), 0);
    }
    // Movement 1 is read, made new and written once more as a card of its own, so that there is a
    // further movement to correct. Unlike in correct(), the write gets true and number 0, because
    // the card has no number yet.
    Card movement(*getnamedarchinfo(DBMV::code));
    ASSERT_GE(DBXReadFiles(movement, 1), 0);
    movement.make_new();
    ASSERT_GE(RawDBXWriteFiles(movement, true, 0, Writing::commit), 0);
    const struct {
        Code archive;
        const char* column;
        GivenValue correction;  // of a row
    } cases[] = {
        {DBDF::code, "Vostro ordine", value_of(DBRI::description, "Zucchero di canna")},
        {DBOR::code, "Vostro ordine", value_of(DBRO::description, "Tazzine blu")},
        {DBAQ::code, "AQDR \\ Destinatario", value_of(DBRA::description, "Tazzine blu")},
        {DBMV::code, "MVNB \\ DdT n.", value_of(DBRM::reference, "Arrivate rotte")},
        {DBPN::code, "MOTR \\ Tracciabilità", value_of(DBRN::description, "Giroconto di marzo")},
    };
    for (const auto& c : cases) {
        // The export has to come before the correction. The other way round the sheet would
        // already hold the corrected text, and nothing would have changed here meanwhile.
        take_out(c.archive);
        const std::int32_t corrected = last_of(c.archive);
        correct(c.archive, corrected, c.correction, 1);
        // Besides the one new cell, the whole sheet is rewritten with semicolons and other line
        // ends, which must not count as a change of any cell.
        edit([&](std::string& text) {
            put_cell(text, 1, c.column, "77");
            text = saved_again(text, ';', "\r\n");
        });
        // The same sheet is taken in twice. The second time its 77 is already stored, so nothing
        // is imported, but the correction made here is still reported and still stands.
        for (const char* outcome : {"importate: 1, Errori: 0", "importate: 0, Errori: 0"}) {
            const std::string said = take_in(c.archive);
            EXPECT_NE(said.find(outcome), said.npos) << c.column << said << contents_of(error_log());
            EXPECT_NE(said.find("Cambiate qui nel frattempo, e non nel file: 1."), said.npos) << said;
            EXPECT_EQ(text_of(c.archive, corrected, c.correction.field, 1), stored::text(c.correction.value));
        }
    }
}

// Somebody has added a row above, too, and the sheet comes again with one change more.
TEST_F(CorrectedByHand, cards_take_the_cells_alone_that_were_changed_in_the_sheet)
{
    Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}}));
    take_out(DBDF::code);
    Document corrected = draft("FT", 10, bar, {{"MAC", 1}, {"ZUC", 5}, {"TAZ", 1}});
    // The second draft is made for its rows alone. Put into the saved invoice, they move ZUC from
    // row 1 to row 2 and TAZ from row 2 to row 3, so the sheet's row numbers no longer fit the
    // stored ones.
    invoice.rows = corrected.rows;
    invoice = saved(invoice);
    const auto expect_invoice = [&](const std::string& reference, const Dec& cups) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find("Errori: 0"), said.npos) << said << contents_of(error_log());
        Document now;
        ASSERT_GE(read_card(invoice.number(), now), 0);
        // This must be an ASSERT, since the lines below index three rows.
        ASSERT_EQ(now.rows.size(), 3u) << said;
        EXPECT_EQ(now.rows[0][DBRI::article], "MAC");
        // The sheet still says 2 for ZUC, as it left. Because nobody changed that cell there, the
        // 5 entered here has to survive each import.
        EXPECT_EQ(now.rows[1][DBRI::quantity].typed(), 5) << said;
        EXPECT_EQ(now.rows[2][DBRI::quantity].typed(), cups) << said;
        EXPECT_EQ(now.head[DBDF::their_reference], reference);
    };
    edit([](std::string& text) { put_cell(text, 1, "Vostro ordine", "PO 77"); });
    expect_invoice("PO 77", 1);
    expect_invoice("PO 77", 1);
    // TAZ is the second row in the sheet and the third in the archive by now. The new 4 has to
    // reach it there, which matching by place would not do: it would hit ZUC.
    edit([](std::string& text) { replace_all(text, "(\tTAZ\t[^\t]*\t[^\t]*\t)1(,0*)?\t", "$014\t"); });
    expect_invoice("PO 77", 4);
}

// Here both sides change the same cell, to PO 1 in the archive and PO 2 in the sheet. Neither can
// be preferred, so the card is refused as a whole, the log names the field, and the archive keeps
// PO 1.
TEST_F(CorrectedByHand, cards_whose_cell_was_changed_on_both_sides_are_refused)
{
    const Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    correct(DBDF::code, invoice.number(), value_of(DBDF::their_reference, "PO 1"));
    edit([](std::string& text) { put_cell(text, 1, "Vostro ordine", "PO 2"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("è cambiata anche qui"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("// Campo: Vostro ordine"), std::string::npos);
    EXPECT_EQ(text_of(DBDF::code, invoice.number(), DBDF::their_reference), "PO 1");
}

TEST_F(CorrectedByHand, cards_to_delete_are_asked_about_where_they_were_changed_since)
{
    saved(draft("FT", 10, hotel, {{"TAZ", 1}}));
    const Document changed_there = saved(draft("FT", 10, hotel, {{"TAZ", 2}}));
    const Document changed_here = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    // This changes both invoices that have TAZ, hence two imported. Their stored state now comes
    // from the sheet itself, so the removal further down must not take them for cards changed
    // here.
    edit([](std::string& text) { put_quantity(text, "TAZ", "4"); });
    expect_taken(DBDF::code, "importate: 2, Errori: 0");
    EXPECT_EQ(quantity_of(changed_there.number(), 1), 4);
    correct(DBDF::code, changed_here.number(), value_of(DBDF::their_reference, "PO 1"));
    std::string question;
    const auto left_after_removal = [&](bool wants_changed) {
        Unattended asked;
        // The callback keeps the wording of the question for the check below and then answers it:
        // the comma expression assigns first and returns wants_changed.
        asked.decides = [&](std::string_view words) { return question = words, wants_changed; };
        EXPECT_GE(
            do_import({.archive = archive_to_exchange(DBDF::code), .does = TextImport::Does::remove}, file),
            0);
        return documents_here();
    };
    // With the answer no, the two invoices that the sheet itself has changed are deleted, and the
    // one corrected here stays. With yes, in the second call, that one goes too.
    EXPECT_EQ(left_after_removal(false), 1u) << contents_of(error_log());
    EXPECT_EQ(text_of(DBDF::code, changed_here.number(), DBDF::their_reference), "PO 1");
    EXPECT_NE(question.find("Bar Aurora"), question.npos) << question;
    EXPECT_EQ(left_after_removal(true), 0u) << contents_of(error_log());
}

// A sheet keeps its old changes when it is sent again. Measured against the export alone, its 20
// would differ from the 10 that left and would be brought a second time, undoing the correction
// made here in between.
TEST_F(CorrectedByHand, a_sheet_does_not_do_again_what_was_taken_back_here)
{
    const Document ten = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    const Document other = saved(draft("FT", 10, hotel, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) { put_quantity(text, "TAZ", "20"); });
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    EXPECT_EQ(quantity_of(ten.number(), 1), 20);

    Document corrected;
    // The card is read again because the import has written it since `ten` was saved. Its rows
    // alone are set back, to the quantity of 10.
    ASSERT_GE(read_card(ten.number(), corrected), 0);
    corrected.rows = ten.rows;
    saved(corrected);
    // The sheet now has the old 20 for TAZ and a new 3 for ZUC. One import is expected, for ZUC;
    // the invoice with TAZ is neither written nor refused, and it stays at 10.
    edit([](std::string& text) { put_quantity(text, "ZUC", "3"); });
    expect_taken(DBDF::code, "importate: 1, Errori: 0, Warning: 0");
    EXPECT_EQ(quantity_of(ten.number(), 1), 10);
    EXPECT_EQ(quantity_of(other.number(), 1), 3);
}

// Going back to 10 makes the sheet equal to its export again, yet it has to count as a change,
// because 20 was taken in before. So a sheet is measured against what it last brought as well as
// against how it left. Each import is repeated to show that an unchanged sheet brings nothing.
TEST_F(CorrectedByHand, a_change_can_be_taken_back_in_its_sheet)
{
    const Document invoice = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    take_out(DBDF::code);
    for (const char* const quantity : {"20", "10", "20"}) {
        edit([&](std::string& text) { put_quantity(text, "TAZ", quantity); });
        expect_taken(DBDF::code, "importate: 1, Errori: 0, Warning: 0");
        EXPECT_EQ(quantity_of(invoice.number(), 1), Dec::typed(quantity));
        expect_taken(DBDF::code, "importate: 0, Errori: 0, Warning: 0");
    }
}

TEST_F(CorrectedByHand, colleagues_with_copies_of_one_sheet_keep_what_each_has_changed)
{
    const Document first = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    const Document second = saved(draft("FT", 10, hotel, {{"ZUC", 2}}));
    take_out(DBDF::code);
    std::filesystem::create_directory(scratch / "Bruno");
    const FileSpec of_bruno = scratch / "Bruno/schede.txt";
    // The copy is made before the first sheet is edited, so it has ZUC 3 and still the exported
    // TAZ 10, while the first sheet has TAZ 20 and still ZUC 2.
    std::string copy = contents_of(file);
    put_quantity(copy, "ZUC", "3");
    std::ofstream(of_bruno, std::ios::binary) << copy;
    edit([](std::string& text) { put_quantity(text, "TAZ", "20"); });
    // In the second round each sheet comes after the other one has been taken in. The old 10 in
    // the copy must not undo the 20, nor the old 2 in the first sheet the 3.
    for (int times = 0; times < 2; ++times) {
        take_in(DBDF::code);
        take_in(DBDF::code, of_bruno);
        EXPECT_EQ(quantity_of(first.number(), 1), 20);
        EXPECT_EQ(quantity_of(second.number(), 1), 3);
    }
}

TEST_F(CorrectedByHand, colleagues_with_copies_of_one_sheet_never_write_over_each_other)
{
    const auto add = [](const char* article, const char* quantity) {
        // The inner lambdas capture by value because they are called after add or put has
        // returned. The appended line has no card number and belongs to the card above it, which
        // is why there is a single invoice in each case.
        return [=](std::string& text) {
            text += typed_line(text, 2, {{"RICA", article}, {"RIQT", quantity}});
        };
    };
    const auto put = [](const char* quantity) {
        return [=](std::string& text) { put_quantity(text, "TAZ", quantity); };
    };
    const struct {
        std::function<void(std::string&)> anna, bruno;
        const char* outcome;  // of Bruno's sheet
        // The first sheet is taken in before the second. Different values for one cell, or two
        // quantities for an added ZUC, make the second one an error; equal values leave nothing to
        // do; changes to different rows are joined. In the third case MAC, which came second, ends
        // up above ZUC.
        const char* rows;
    } cases[] = {
        {put("20"), put("12"), "importate: 0, Errori: 1", "TAZ 20 "},
        {put("20"), put("20"), "importate: 0, Errori: 0", "TAZ 20 "},
        {add("ZUC", "2"), add("MAC", "3"), "importate: 1, Errori: 0", "TAZ 10 MAC 3 ZUC 2 "},
        {add("ZUC", "2"), add("ZUC", "3"), "importate: 0, Errori: 1", "TAZ 10 ZUC 2 "},
        {add("ZUC", "2"), put("12"), "importate: 1, Errori: 0", "TAZ 12 ZUC 2 "},
    };
    const FileSpec of_bruno = scratch / "Bruno.txt";
    for (const auto& c : cases) {
        const Document invoice = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
        take_out(DBDF::code);
        std::string copy = contents_of(file);
        c.bruno(copy);
        std::ofstream(of_bruno, std::ios::binary) << copy;
        edit(c.anna);
        expect_taken(DBDF::code, "importate: 1, Errori: 0");
        expect_taken(DBDF::code, c.outcome, of_bruno);
        EXPECT_EQ(rows_of(invoice.number()), c.rows);
        // Without this, the next export would hold the invoices of earlier cases too, and
        // put_quantity would change the TAZ of all of them.
        EXPECT_GE(ZRTDeleteArc(DBDF::code, invoice.number()), 0);
    }
}

// Somebody has made a list of them, too, before the sheet comes.
TEST_F(CorrectedByHand, a_later_export_changes_nothing_of_what_a_sheet_brings)
{
    const Document first = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    const Document second = saved(draft("FT", 10, hotel, {{"ZUC", 2}}));
    const auto correct_first = [&](int quantity) {
        Document corrected;
        ASSERT_GE(read_card(first.number(), corrected), 0);
        corrected.rows = draft("FT", 10, bar, {{"TAZ", quantity}}).rows;
        saved(corrected);
    };
    const auto make_list = [&] {
        // The list goes to a file of its own and not through take_out, which would write over the
        // sheet that is still being worked on.
        const FileSpec list = scratch / "elenco.txt";
        ASSERT_GT(do_export({.archive = archive_to_exchange(DBDF::code), .all = true}, list), 0);
    };
    take_out(DBDF::code);
    const std::string sheet = contents_of(file);
    edit([](std::string& text) { put_quantity(text, "TAZ", "20"); });
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    correct_first(10);
    make_list();
    // The sheet still has TAZ 20, which it has brought already, while the archive and the newer
    // list say 10. If the list became the measure for this sheet, 20 would look like a new change
    // and come back.
    edit([](std::string& text) { put_quantity(text, "ZUC", "3"); });
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    EXPECT_EQ(rows_of(first.number()), "TAZ 10 ");
    EXPECT_EQ(rows_of(second.number()), "ZUC 3 ");

    correct_first(15);
    make_list();
    const FileSpec without_mark = scratch / "senza contrassegno.txt";
    // The text is that of the first export, with TAZ 10, and its marks are removed, so it can't
    // tell which export it came from. Against the latest list, which has 15, the 10 would look
    // like a change. What is checked is that the 15 stays; the fate of the 4 is left open.
    std::string text = without_marks(sheet);
    put_quantity(text, "ZUC", "4");
    std::ofstream(without_mark, std::ios::binary) << text;
    take_in(DBDF::code, without_mark);
    EXPECT_EQ(rows_of(first.number()), "TAZ 15 ");
}

// The sheet drops its ZUC line, but the row in that place has become MAC here. Deleting by place
// would remove an article that the sheet has never shown, so the card is refused and both rows
// stay.
TEST_F(CorrectedByHand, a_row_that_is_about_another_article_by_now_is_not_taken_out)
{
    Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}}));
    take_out(DBDF::code);
    invoice.rows = draft("FT", 10, bar, {{"MAC", 2}, {"TAZ", 1}}).rows;
    saved(invoice);
    // Lines are separated by \r. The pattern takes the separator in front of the ZUC row and stops
    // before the next one, so the lines around it stay whole.
    edit([](std::string& text) { replace_all(text, "\r2\t[^\r]*\tZUC\t[^\r]*", ""); });
    expect_taken(DBDF::code, "importate: 0, Errori: 1");
    EXPECT_EQ(rows_of(invoice.number()), "MAC 2 TAZ 1 ");
}

TEST_F(CorrectedByHand, prices_agreed_here_stay_beside_those_of_the_sheet)
{
    const auto put = [](WholeCard<DBAC::Stored, DBRQ::Stored>& agreement, const char* article, int price) {
        agreement.rows.emplace_back().set(DBRQ::article, article).set(DBRQ::sale_price, euro(price));
    };
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "BAR");
    put(agreement, "TAZ", 20);
    put(agreement, "ZUC", 5);
    ASSERT_GE(add_card(agreement), 0);
    take_out(DBAC::code);
    const std::int32_t number = find_record(DBAC::by_code("BAR")).id;
    const auto agree = [&](WholeCard<DBAC::Stored, DBRQ::Stored>& card) {
        // Cutting to one row drops ZUC at 5, and then ZUC comes back at 6 with MAC at 90 below it.
        // In the archive, then, one price is changed and one added after the export.
        card.rows.resize(1);
        put(card, "ZUC", 6);
        put(card, "MAC", 90);
        return Result(0);
    };
    // The extra parentheses are needed: the comma between the template arguments would otherwise
    // split the macro's arguments.
    ASSERT_GE((change_card<DBAC::Stored, DBRQ::Stored>(number, agree)), 0);

    edit([](std::string& text) { replace_all(text, "(\tTAZ\t.*)\t20,0*\t", "$1\t22\t"); });
    for (const char* outcome : {"importate: 1, Errori: 0", "importate: 0, Errori: 0"}) {
        expect_taken(DBAC::code, outcome);
        std::string prices;
        ASSERT_GE(read_card(number, agreement), 0);
        for (const auto& row : agreement.rows)
            prices += row[DBRQ::article] + ' ' + row[DBRQ::sale_price].euro.at(0).text() + ' ';
        // TAZ takes its 22 from the sheet. ZUC keeps 6 although the sheet says 5, and MAC stays
        // although the sheet has no line for it.
        EXPECT_EQ(prices, "TAZ 22 ZUC 6 MAC 90 ");
    }
    const std::string sheet = contents_of(file);  // nobody there has seen the 6 and the 90
    const std::function<void(std::string&)> changes[] = {
        [](std::string& text) { replace_all(text, "(\tZUC\t.*)\t5,0*\t", "$1\t7\t"); },
        [](std::string& text) {
            text += typed_line(text, 2, {{"RQCA", "MAC"}, {"Prezzo di vendita", "95"}});
        },
    };
    for (const auto& change : changes) {
        // Each attempt starts from the sheet as last taken in, so the second one doesn't carry the
        // refused ZUC price along. Both 7 against 6 and 95 against 90 compete with prices given
        // here, hence one error each time.
        edit([&](std::string& text) { change(text = sheet); });
        expect_taken(DBAC::code, "importate: 0, Errori: 1");
    }
}

TEST_F(CorrectedByHand, discounts_given_here_stay_beside_those_of_the_sheet)
{
    using Discounts = WholeCard<DBCS::Stored, DBRL::Stored>;
    Discounts discounts;
    discounts.head.set(DBCS::CScf, bar).set(DBCS::kind, DBCS::of_partner);
    discounts.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
    discounts.rows.emplace_back().set(DBRL::RLar, "ZUC").set(DBRL::RLsc, "20");
    ASSERT_GE(add_card(discounts), 0);
    take_out(DBCS::code);
    const std::int32_t number = find_record(DBCS::by_partner(bar)).id;
    // The second row is corrected here, from 20 to 25, and the sheet changes the first, from 10 to
    // 12. The sheet still says 20 for ZUC, which must not come back.
    const auto give = [](Discounts& card) { return card.rows[1].set(DBRL::RLsc, "25"), Result(0); };
    ASSERT_GE((change_card<DBCS::Stored, DBRL::Stored>(number, give)), 0);
    edit([](std::string& text) { replace_all(text, "\tTAZ\t10\t", "\tTAZ\t12\t"); });
    expect_taken(DBCS::code, "importate: 1, Errori: 0");
    EXPECT_EQ(text_of(DBCS::code, number, DBRL::RLsc, 1), "12");
    EXPECT_EQ(text_of(DBCS::code, number, DBRL::RLsc, 2), "25");
}

// 0123 as 123, which is another article, and an amount as a percentage. Who wants that one types its name,
// too.
TEST_F(CorrectedByHand, rows_that_a_spreadsheet_has_only_rewritten_are_as_they_left)
{
    // Both codes have to exist. Otherwise 123 could be turned down as unknown, and the test would
    // not show that the importer tells a lost zero from another article.
    for (const auto& [code, name] : {std::pair("0123", "Cucchiai"), std::pair("123", "Forchette")}) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, name).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    }
    const Document invoice = saved(draft("FT", 9, bar, {{"0123", 10}, {"TAZ", 5}}));
    Document stored;
    ASSERT_GE(read_card(invoice.number(), stored), 0);
    correct(DBDF::code, invoice.number(), value_of(DBRI::discount, "=2"), 2);
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    // The name decides what 123 means. With the old name, or one that belongs to neither article,
    // the row keeps 0123; with Forchette, the name of article 123, the row changes over to it. The
    // quantity differs in each case so that there is something to import.
    const struct {
        bool is_corrected_here;
        const char *name, *quantity, *article;
    } cases[] = {{false, "Cucchiai", "6", "0123"}, {false, "Cucchiai da the", "7", "0123"},
        {true, "Cucchiai da dolce", "8", "0123"}, {true, "Forchette", "9", "123"}};
    for (const auto& c : cases) {
        // Changing the date makes the stored card differ from the export, so the last two cases
        // run through cards that were changed on both sides.
        if (c.is_corrected_here)
            correct(DBDF::code, invoice.number(), value_of(DBDF::date, march(12)));
        edit([&](std::string& text) {
            text = exported;
            replace_all(text, "\tCucchiai\t", std::string("\t") + c.name + '\t');
            replace_all(text, "\t0123\t", "\t123\t");
            replace_all(text, "\t=2\t", "\t2\t");
            put_quantity(text, "TAZ", c.quantity);
        });
        // Two cells look rewritten, the code and the discount that went from =2 to 2. In the last
        // case the code counts as a wanted change, which leaves the discount alone to be reported.
        expect_taken(DBDF::code, c.article[0] == '0' ? "come 123 per 0123: 2." : "come 123 per 0123: 1.");
        EXPECT_EQ(rows_of(invoice.number()), std::string(c.article) + " 10 TAZ " + c.quantity + ' ');
        EXPECT_EQ(text_of(DBDF::code, invoice.number(), DBRI::description, 1), c.name);
        EXPECT_EQ(text_of(DBDF::code, invoice.number(), DBRI::discount, 2), "=2");
        ASSERT_GE(read_card(invoice.number(), stored), 0);
        // The code and the id of the article are stored separately, so a row that takes 123 must
        // also point to that article's record.
        EXPECT_EQ(stored.rows[0][DBRI::article_id], find_record(DBMG::by_code(c.article)).id);
    }
}

// Day 090326 and 09/03/2026 are the same, so the sheet hasn't touched the date. If it were
// compared as text, it would compete with the 12 March entered here and hold up the new quantity.
TEST_F(CorrectedByHand, a_day_that_a_spreadsheet_shows_otherwise_is_no_change)
{
    const Document invoice = saved(draft("FT", 9, bar, {{"TAZ", 10}}));
    take_out(DBDF::code);
    correct(DBDF::code, invoice.number(), value_of(DBDF::date, march(12)));
    edit([](std::string& text) {
        replace_all(text, "\t090326\t", "\t09/03/2026\t");
        put_quantity(text, "TAZ", "20");
    });
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    EXPECT_EQ(quantity_of(invoice.number(), 1), 20);
    EXPECT_EQ(find_record(DBDF::by_internal_number(invoice.number()))[DBDF::date], march(12));
}

// Copied lines with the same customer, and prices that were typed as at the desk.
TEST_F(CorrectedByHand, a_partner_has_one_class_and_a_new_price_its_quantity)
{
    WholeCard<DBCS::Stored, DBRL::Stored> discounts;
    discounts.head.set(DBCS::CScf, bar).set(DBCS::kind, DBCS::of_partner);
    discounts.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
    ASSERT_GE(add_card(discounts), 0);
    take_out(DBCS::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.find("\r1\t") + 1);
        // Emptying the number after the line's leading 1 turns the copied lines into a new card.
        // It still names the same partner, who already has discounts, so it is refused.
        replace_all(copy, "^1\t1\t", "1\t\t");
        text += copy;
    });
    expect_taken(DBCS::code, "importate: 0, Errori: 1");
    EXPECT_NE(contents_of(error_log()).find("Ha già una classe di sconto"), std::string::npos);

    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "BAR");
    agreement.rows.emplace_back().set(DBRQ::article, "TAZ").set(DBRQ::sale_price, euro(20));
    ASSERT_GE(add_card(agreement), 0);
    take_out(DBAC::code);
    edit([](std::string& text) {
        // The typed line gives an article and a price but no quantity; the check below expects 1
        // to be filled in.
        text += typed_line(text, 2, {{"RQCA", "MAC"}, {"Prezzo di vendita", "95"}});
    });
    expect_taken(DBAC::code, "importate: 1, Errori: 0");
    ASSERT_GE(read_card(find_record(DBAC::by_code("BAR")).id, agreement), 0);
    EXPECT_EQ(agreement.rows.back()[DBRQ::quantity], 1);
}

TEST_F(CorrectedByHand, a_card_that_was_typed_into_a_sheet_is_made_once)
{
    saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    take_out(DBDF::code);
    const std::string sheet = contents_of(file);
    const auto type_invoice = [&](const char* day, const char* quantity) {
        edit([&](std::string& text) {
            // The text is built from the untouched export each time, so the typed invoice replaces
            // the one typed before instead of following it.
            text = sheet + typed_line(sheet, 1, {{"DFTX", "FT"}, {"DFDT", day}, {"DFCC", "C00002"}})
                + typed_line(sheet, 2, {{"RICA", "ZUC"}, {"RIQT", quantity}});
        });
    };
    type_invoice("300326", "4");
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    // The same day and customer with 5 instead of 4 look like the invoice already made from this
    // sheet, so this is an error and no second invoice. Taken in from the error log, the same
    // lines do make one.
    type_invoice("300326", "5");
    expect_taken(DBDF::code, "importate: 0, Errori: 1");
    EXPECT_NE(contents_of(error_log()).find("// Scheda: "), std::string::npos) << contents_of(error_log());
    EXPECT_EQ(documents_here(), 2);
    expect_taken(DBDF::code, "importate: 1, Errori: 0", error_log());  // it is another one
    EXPECT_GE(ZRTDeleteArc(DBDF::code, last_of(DBDF::code)), 0);

    // The second deletion removes the invoice first made from the sheet, leaving the saved one.
    // The sheet with 4 then comes again and must not bring back what was deleted here; with
    // another day it is a new invoice.
    EXPECT_GE(ZRTDeleteArc(DBDF::code, last_of(DBDF::code)), 0);
    type_invoice("300326", "4");
    expect_taken(DBDF::code, "importate: 0, Errori: 0");
    EXPECT_EQ(documents_here(), 1);
    type_invoice("310326", "4");  // another one
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    EXPECT_EQ(documents_here(), 2);

    take_out(DBDF::code);  // over the same file, where it stands from now on
    edit([&](std::string& text) {
        text += typed_line(text, 1, {{"DFTX", "FT"}, {"DFDT", "310326"}, {"DFCC", "C00002"}})
            + typed_line(text, 2, {{"RICA", "ZUC"}, {"RIQT", "5"}});
    });
    // After the new export the earlier invoice stands in the file with its number. Lines typed
    // below it are therefore a further invoice, although the same day and customer with 5 were
    // refused before.
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    EXPECT_EQ(documents_here(), 3);
}

// Its own lines come later in the file.
TEST_F(CorrectedByHand, a_card_that_was_typed_above_a_similar_one_is_no_correction_of_it)
{
    saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    take_out(DBDF::code);
    std::string sheet = contents_of(file);
    const std::size_t below_others = sheet.size();
    for (const char* quantity : {"4", "5"}) {
        // Inserting at the same position each time puts the invoice with 5 above the one with 4.
        // The latter is still in the sheet, so the new lines can't be its corrected form. Both get
        // made, three invoices in all with the saved one.
        sheet.insert(below_others,
            typed_line(sheet, 1, {{"DFTX", "FT"}, {"DFDT", "300326"}, {"DFCC", "C00002"}})
                + typed_line(sheet, 2, {{"RICA", "ZUC"}, {"RIQT", quantity}}));
        edit([&](std::string& text) { text = sheet; });
        expect_taken(DBDF::code, "importate: 1, Errori: 0");
    }
    EXPECT_EQ(documents_here(), 3);
}

// The log repeats the refused card with the 20 that the sheet has already brought. Once the wrong
// agent is emptied, it has to go through without an error and leave the 20 as it is.
TEST_F(CorrectedByHand, a_log_is_corrected_also_where_its_sheet_had_come_before)
{
    const Document invoice = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    take_out(DBDF::code);
    edit([](std::string& text) { put_quantity(text, "TAZ", "20"); });
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    edit([](std::string& text) { put_cell(text, 1, "DFAG \\ Agente", "XX"); });
    expect_taken(DBDF::code, "importate: 0, Errori: 1");
    std::string log = contents_of(error_log());
    replace_all(log, "\tXX\t", "\t\t");
    const FileSpec corrected = scratch / "corretto.err";
    std::ofstream(corrected, std::ios::binary) << log;
    expect_taken(DBDF::code, "Errori: 0", corrected);
    EXPECT_EQ(quantity_of(invoice.number(), 1), 20);
}

// ZUC and TAZ both have quantity 2 on purpose. After the rows change here, TAZ stands in the first
// place with the same 2, so comparing that cell alone would find it untouched and give it the 5
// meant for ZUC.
TEST_F(CorrectedByHand, a_quantity_goes_to_no_other_article)
{
    Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 2}}));
    take_out(DBDF::code);
    invoice.rows = draft("FT", 10, bar, {{"TAZ", 2}, {"MAC", 1}}).rows;
    saved(invoice);
    edit([](std::string& text) { put_quantity(text, "ZUC", "5"); });
    expect_taken(DBDF::code, "importate: 0, Errori: 1");
    EXPECT_EQ(quantity_of(invoice.number(), 1), 2);
}

// The sheet keeps a few head columns, once with the mark and once without. Its order reference is
// still the one that left, so the newer value here must stay while the note is taken in. The note
// differs between the rounds, so that the second has a change to bring too.
TEST_F(CorrectedByHand, sheets_with_few_columns_change_cards_that_were_changed_here)
{
    const Document invoice = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    for (const bool has_mark : {true, false}) {
        take_out(DBDF::code);
        correct(DBDF::code, invoice.number(), value_of(DBDF::their_reference, has_mark ? "PO 1" : "PO 2"));
        edit([&](std::string& text) {
            put_cell(text, 1, "Annotazioni", has_mark ? "prima" : "poi");
            std::set<std::string> columns {
                "Numero interno", "DFCC", "DFDT", "DFNR", "Annotazioni", "Vostro ordine"};
            if (has_mark)
                columns.insert("Contrassegno: lascialo com'è");
            text = only_columns(text, columns);
        });
        expect_taken(DBDF::code, "importate: 1, Errori: 0");
        EXPECT_EQ(text_of(DBDF::code, invoice.number(), DBDF::their_reference), has_mark ? "PO 1" : "PO 2");
    }
}

// An entry has written the first one. The sheet has all of them, and no longer says which place each had.
TEST_F(CorrectedByHand, rows_beside_those_of_others_are_changed_in_a_sheet_without_their_places)
{
    WholeCard<DBPA::Stored, DBRP::Stored> item;
    item.head.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, "88");
    item.head.set(DBPA::document_date, march(1)).set(DBPA::taxable, euro(100));
    // The last two rows are alike in what is set here, so their contents can't tell them apart.
    // The first differs in its entry number alone.
    for (const int entry : {7, 0, 0})
        item.rows.emplace_back()
            .set(DBRP::date, march(5))
            .set(DBRP::entry, entry)
            .set(DBRP::amount, euro(10));
    ASSERT_GT(add_card(item), 0);
    take_out(DBPA::code);
    correct(DBPA::code, item.number(), value_of(DBPA::traceability, "Z1"));
    edit([](std::string& text) {
        // Renaming the heading takes the row numbers away from the importer. The last date in the
        // file is that of the third row, and the change must land there and not on the second. The
        // + 1 skips the tab that was searched for along with the date.
        replace_all(text, "\tRiga\t", "\tNota\t");
        text.replace(text.rfind("\t050326\t") + 1, 6, "060326");
    });
    expect_taken(DBPA::code, "importate: 1, Errori: 0");
    ASSERT_GE(read_card(item.number(), item), 0);
    ASSERT_EQ(item.rows.size(), 3u);
    EXPECT_EQ(item.rows[1][DBRP::date], march(5));
    EXPECT_EQ(item.rows[2][DBRP::date], march(6));
    EXPECT_EQ(item.head[DBPA::traceability], "Z1");
}

// Of the other card nobody knows any more how it left.
TEST_F(CorrectedByHand, an_old_sheet_changes_what_is_still_as_it_left)
{
    const Document changed = saved(draft("FT", 10, bar, {{"TAZ", 10}}));
    const Document corrected = saved(draft("FT", 10, hotel, {{"ZUC", 2}}));
    take_out(DBDF::code);
    const std::string old = contents_of(file);
    correct(DBDF::code, corrected.number(), value_of(DBDF::their_reference, "PO 1"));
    // These exports come after the correction, so they hold PO 1. After twenty of them the test
    // counts on the first export no longer being known.
    for (int later = 0; later < 20; ++later)
        take_out(DBDF::code);
    edit([&](std::string& text) {
        text = old;
        put_quantity(text, "TAZ", "20");
        put_quantity(text, "ZUC", "3");
    });
    // The first invoice is still as the old sheet shows it, apart from the new quantity, and takes
    // the 20. The second has been changed here, and without its export nobody can say which side
    // changed what, so it is refused.
    expect_taken(DBDF::code, "importate: 1, Errori: 1");
    EXPECT_EQ(quantity_of(changed.number(), 1), 20);
    EXPECT_EQ(quantity_of(corrected.number(), 1), 2);

    Document taken_back;
    ASSERT_GE(read_card(changed.number(), taken_back), 0);
    // Going back to 10 here makes the invoice look as it did when the sheet left. The sheet's 20
    // has been brought once already and must not come again, so the one error is still that of the
    // other invoice.
    taken_back.rows = changed.rows;
    saved(taken_back);
    expect_taken(DBDF::code, "importate: 0, Errori: 1");
    EXPECT_EQ(quantity_of(changed.number(), 1), 10);
}

// The accountant has corrected it in his copy of the archive: what has left from there isn't known here.
TEST_F(CorrectedByHand, entries_that_were_corrected_in_another_copy_of_the_archive_are_named)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.head.set(DBPN::document, "0045");
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    correct(DBPN::code, entry.number(), value_of(DBRN::description, "Rateo"), 1);
    take_out(DBPN::code);
    const std::string of_accountant = contents_of(file);
    // This correction follows the export, and the twenty exports after it hold the new text. The
    // old sheet then differs from the archive with nothing to show which side is newer, so it is
    // refused and not written over the entry.
    correct(DBPN::code, entry.number(), value_of(DBRN::description, "Affitto"), 1);
    for (int later = 0; later < 20; ++later)
        take_out(DBPN::code);
    edit([&](std::string& text) { text = of_accountant; });
    expect_taken(DBPN::code, "importate: 0, Errori: 1");
    EXPECT_EQ(text_of(DBPN::code, entry.number(), DBRN::description, 1), "Affitto");

    // One that says the same has only been marked here since, whatever a spreadsheet makes of its number.
    correct(DBPN::code, entry.number(), value_of(DBRN::description, "Rateo"), 1);
    // The mark changes the stored entry but nothing that the sheet has to say about it. Together
    // with 0045 shown as 45 this has to count as no difference: no import and no error.
    ASSERT_TRUE(mark_entry(entry.number(), {{DBPN::items_unlinked, true}}).ok());
    edit([](std::string& text) { replace_all(text, "\t0045\t", "\t45\t"); });
    expect_taken(DBPN::code, "importate: 0, Errori: 0");
}

TEST_F(CorrectedByHand, lines_that_were_copied_come_once_whatever_their_file_is_called)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    const FileSpec by_mail = scratch / "da Anna.csv";
    const auto copy = [&](const FileSpec& sheet) {
        take_out(DBDF::code);
        edit([](std::string& text) {
            const std::size_t first = text.find("\r1\t") + 1;
            // The + 1 takes in the separator before the next card, so the copied lines end like
            // the others. In the first round there is no next card; find gives npos, the length
            // becomes huge and substr stops at the end of the text.
            std::string lines = text.substr(first, text.find("\r1\t", first) - first + 1);
            replace_all(lines, "^1\t1\t", "1\t\t");
            text += lines;
        });
        // copy_file fails where the target exists, so each call needs a new name.
        std::filesystem::copy_file(file, sheet);
        expect_taken(DBDF::code, "importate: 1, Errori: 0", sheet);
    };
    copy(scratch / "marzo.txt");
    // `file` still holds the text with the copied lines, so this is the sheet just taken in, under
    // another name and with other separators. The copy has no number to be recognised by, and must
    // be found by what it says.
    std::ofstream(by_mail, std::ios::binary) << saved_again(contents_of(file), ';', "\r\n");
    const std::string said = take_in(DBDF::code, by_mail);
    EXPECT_NE(said.find("importate: 0, Errori: 1"), said.npos) << said;
    EXPECT_NE(contents_of(error_log()).find("C'è già: "), said.npos) << contents_of(error_log());
    EXPECT_EQ(documents_here(), 2);
    copy(scratch / "aprile.txt");  // once more, of a sheet that has the first copy
    EXPECT_EQ(documents_here(), 3);
}

}
