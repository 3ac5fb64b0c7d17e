/*
 * Checks how lots and serial numbers are tied to stock movements, corrected on cards, verified,
 * printed and exported. The fixture moves the company file and the data folder into a scratch
 * directory, and exported files are looked for there afterwards. Apart from the test of the lot
 * card alone, a test first stores a document, then lets manage_mv2lotti attach lots to the
 * movement of that document, and last looks at the outcome through cards, prints, the verification
 * or an export. The order matters, because the movement is looked up by the document's number.
 */
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "norvo/sales/lots/lot_files.h"
#include "norvo/sales/lots/lot_prints.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/session/firm_settings.h"
#include "norvo/trade/lots.h"
#include "records/DBOR.h"
#include "records/DBRM.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

#include <cstdlib>
#include <fstream>

using namespace norvo;

namespace {

class SoldLots : public Sales {
protected:
    SoldLots()
    {
        // setenv copies the string, so the temporary may go at the end of the statement.
        setenv("XDG_DATA_HOME", std::string(scratch / "home").c_str(), 1);
        zrt_udp.company_file = scratch / "Prova.SOLV";
    }
    // The environment belongs to the whole process, so the variable must not outlive the directory
    // it points to.
    ~SoldLots() override { unsetenv("XDG_DATA_HOME"); }

    // A confirmed delivery note of two MAC, with their serial numbers. Answers its movement of lots.
    static LotMovement deliver(int day, std::string_view customer, const std::string& series)
    {
        // The series is written into the traceability too, so that an exported line can be matched
        // to its own note: series A gives "CIG A" beside the serials A1 and A2.
        Document note = draft("DT", day, customer, {{"MAC", 2}});
        note.head.set(DBDF::traceability, "CIG " + series);
        note = confirmed(note);
        const auto movement = find_record(DBMV::by_document(note.number()));
        // Lot number 0 means that only the code is known, and the lot gets its card from this
        // call. The two serials of one piece each make up the row's quantity of 2.
        const RowWithLots row {1, "MAC", {{0, series + "1", 1}, {0, series + "2", 1}}};
        EXPECT_GE(manage_mv2lotti(movement, {&row, 1}), 0);
        LotMovement lots;
        EXPECT_GE(read_card(get_mlnumint_from_mvnumint(movement.id), lots), 0);
        return lots;
    }

    // The lines of the one file whose name begins so.
    std::vector<std::string> lines_of(std::string_view name) const
    {
        // The name is tested in the loop's condition, so other files are opened but not read.
        // Lines are split at the line feed only and keep their carriage return, which some tests
        // look for. A file that was not written gives an empty vector, and several that match are
        // joined.
        std::vector<std::string> lines;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(std::string(scratch / ""))) {
            std::ifstream file(entry.path());
            for (std::string line;
                 entry.path().filename().string().starts_with(name) && std::getline(file, line);)
                lines.push_back(line);
        }
        return lines;
    }

    Printed printed;
};

}

TEST_F(SoldLots, the_save_goes_to_the_row_whose_lot_a_colleague_has_taken)
{
    // Without the stock check among these settings the refusal further down would not come. The
    // lots count from 1 March, before the day of both notes.
    change_settings([](auto status) {
        status.set(SYST::lots_on_unloads).set(SYST::SLGD, march(1)).set(SYST::checks_lot_stock);
    });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    Record<DBLO::Stored> lot;
    lot.set(DBLO::article, "MAC").set(DBLO::lot, "L").set(DBLO::loaded, 5);
    const std::int32_t number = add_card(lot);
    ASSERT_GT(number, 0);
    // Rows are numbered from 1 in the order of the pieces. An empty list attaches no row, which
    // gives back whatever the note had taken before.
    const auto take = [number](const Document& note, const std::vector<Dec>& pieces) {
        std::vector<RowWithLots> rows;
        for (const Dec& of_row : pieces)
            rows.push_back({static_cast<int>(rows.size()) + 1, "MAC", {{number, "L", of_row}}});
        return manage_mv2lotti(find_record(DBMV::by_document(note.number())), rows);
    };
    const Document note = saved(draft("DT", 12, bar, {{"MAC", 1}, {"MAC", 4}}));
    // The two rows take 1 + 4 = 5, the whole lot. The check below still answers 0, because what
    // the note itself has taken is not counted against it.
    ASSERT_GE(take(note, {1, 4}), 0);
    RowSheet sheet(DBDF::code);
    sheet.edit(note.number());
    sheet.fields().changed = true;
    EXPECT_EQ(sheet.card.check(), 0);
    // The colleague's turn: this note gives its 5 pieces back, and another note takes 3 of them,
    // so 2 are left for a card that was opened before.
    ASSERT_GE(take(note, {}), 0);
    ASSERT_GE(take(saved(draft("DT", 12, hotel, {{"MAC", 3}})), {3}), 0);
    EXPECT_EQ(sheet.card.check(), refusal::lot_too_small);
    // The rows want 5 together against the 2 that remain. Row 1 is the one named, although its
    // single piece would fit, so the lot is judged by the sum of its rows.
    EXPECT_EQ(sheet.fields().wrong_row, 1);
    EXPECT_TRUE(sheet.fields().about(sheet.fields().rows()[1]).ends_with("del lotto L restano 2"));
}

TEST_F(SoldLots, what_came_back_stands_beside_its_credit_note)
{
    // The same row serves both documents. The invoice makes lot L, and the credit note must find
    // it again, since both are expected on the card of a single lot.
    const RowWithLots row {1, "MAC", {{0, "L", 1}}};
    for (const char* type : {"FT", "NC"}) {
        const Document document = confirmed(draft(type, 17, hotel, {{"MAC", 1}}));
        ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(document.number())), {&row, 1}), 0);
    }
    loscheda_from_form(all(DBLO::by_number()).front()[DBLO::number]);
    EXPECT_TRUE(printed.has_line({"Fattura 1 del 17/03/2026", "1,00"})) << printed.text();
    // The quantity that came back is printed without a minus, beside the credit note's own number.
    EXPECT_TRUE(printed.has_line({"N.C. 1/NC del 17/03/2026", "1,00"})) << printed.text();
}

TEST_F(SoldLots, a_lot_that_has_expired_by_the_corrected_date_stays)
{
    change_settings([](auto status) {
        status.set(SYST::lots_on_unloads).set(SYST::SLGD, march(1)).set(SYST::checks_lot_expiry);
    });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    const Document note = saved(draft("DT", 12, bar, {{"MAC", 1}}));
    // The second date is the expiry, as the message about 14/03/2026 shows.
    const RowWithLots row {1, "MAC", {{0, "L", 1, march(1), march(14)}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    RowSheet sheet(DBDF::code);
    sheet.edit(note.number());
    // A lot is still good on the day it expires: 14 passes and 15 is refused. Going back to 13
    // shows that a refusal leaves nothing behind once the date is put right.
    for (const auto& [day, expected] : {std::pair(14, 0), {15, int(refusal::lot_expired)}, {13, 0}}) {
        EXPECT_EQ(sheet.choose(DBDF::date, march(day)), 0);
        EXPECT_EQ(sheet.card.check(), expected) << day;
        EXPECT_EQ(sheet.fields().about(sheet.fields().rows()[1]).ends_with("lotto L è scaduto il 14/03/2026"),
            expected != 0);
    }

    // The check is switched off just long enough to store the note with the date of 15 March,
    // which it would refuse. Once it is on again, the stored date must not block a later
    // correction of the same note.
    change_settings([](auto status) { status.set(SYST::checks_lot_expiry, false); });
    sheet.choose(DBDF::date, march(15));
    sheet.save();
    change_settings([](auto status) { status.set(SYST::checks_lot_expiry); });
    sheet.edit(note.number());
    sheet.fields().changed = true;
    EXPECT_EQ(sheet.card.check(), 0) << "it had left before that was refused";
}

// The card reports one missing thing at a time, in the order article, lot, expiry, production
// date. Each step fills in what was asked for and meets the next demand.
TEST_F(SoldLots, the_card_asks_for_what_the_company_wants_in_order)
{
    change_settings([](auto status) { status.set(SYST::lot_options, 7); });
    RowSheet sheet(DBLO::code);
    EXPECT_EQ(sheet.card.check(), refusal::code_missing);
    EXPECT_EQ(sheet.type(DBLO::article, "NO"), refusal::not_in_archive);
    EXPECT_EQ(sheet.type(DBLO::article, "MAC"), 0);
    EXPECT_EQ(sheet.card.check(), refusal::lot_missing);
    sheet.type(DBLO::lot, "L");
    EXPECT_EQ(sheet.card.check(), refusal::expiry_missing);
    sheet.choose(DBLO::expires, march(5));
    EXPECT_EQ(sheet.card.check(), refusal::production_date_missing);
    sheet.choose(DBLO::produced, march(5));
    const std::int32_t lot = sheet.save();
    sheet.edit(lot);
    EXPECT_EQ(sheet.card.check(), 0);
    // The copy still has article MAC with lot L, and that pair is taken. The same lot code under
    // TAZ is accepted, so a code has to be unique within its article and not over the archive.
    sheet.card.start_copy();
    EXPECT_EQ(sheet.card.check(), refusal::code_taken);
    EXPECT_EQ(sheet.type(DBLO::article, "TAZ"), 0);
    EXPECT_EQ(sheet.card.check(), 0);
}

TEST_F(SoldLots, their_cards_undo_nothing_that_movements_have_made)
{
    const LotMovement lots = deliver(10, bar, "S");
    RowSheet lot(DBLO::code), movement(DBML::code);
    lot.edit(lots.rows[0][DBRT::lot]);
    movement.edit(lots.number());
    // The row is changed to 3 pieces by hand, and both cards are saved, to see that the link from
    // the goods movement to its movement of lots survives.
    EXPECT_EQ(movement.enter(movement.fields().rows()[1], DBRT::quantity, Dec(3)), 0);
    movement.save();
    lot.save();
    EXPECT_EQ(get_mlnumint_from_mvnumint(lots.rows[0][DBRT::movement]), lots.number());

    ASSERT_GE(movement.card.show(lots.number()), 0);
    movement.card.start_copy();
    // A copied movement of lots starts with 0 here, so it doesn't claim the goods movement that
    // belongs to the one it was copied from.
    EXPECT_EQ(find_record(DBRT::by_head(movement.save()))[DBRT::movement], 0);
    ASSERT_GE(lot.card.show(lots.rows[0][DBRT::lot]), 0);
    lot.card.start_copy();
    // From here on S1 exists twice, for MAC and for TAZ, which the warning below depends on.
    EXPECT_EQ(lot.type(DBLO::article, "TAZ"), 0);
    lot.save();
    // The answer is the number of discrepancies, so neither the changed quantity nor the copies
    // have upset the totals.
    EXPECT_EQ(verifica_lotti({}), 0);

    movement.card.start_new();
    Row& row = movement.fields().rows().add();
    // A code must match in full: "S" is only the beginning of S1 and S2, and finds nothing. "S1"
    // finds two lots, so it warns, and still fills in the article MAC.
    EXPECT_EQ(movement.enter(row, DBML::FM02::LODE, "S"), refusal::not_in_archive);
    EXPECT_EQ(movement.enter(row, DBML::FM02::LODE, "S1"), warning::lots_share_code);
    EXPECT_EQ(row[DBML::FM02::article], "MAC");
}

TEST_F(SoldLots, the_verification_corrects_only_when_asked)
{
    deliver(10, bar, "S");
    change(DBLO::by_lot("S2"), [](auto& lot) { lot.set(DBLO::loaded, 4); });
    // Without corrects the fault is only counted. The second call finds the same 1 again and mends
    // it, and the third finds 0.
    EXPECT_EQ(verifica_lotti({}), 1);
    EXPECT_EQ(verifica_lotti({.corrects = true}), 1);
    EXPECT_EQ(verifica_lotti({}), 0);
    // One piece went out and none was ever loaded, so the right figure is -1 and the 4 written
    // above must not count.
    EXPECT_EQ(find_record(DBLO::by_lot("S2"))[DBLO::on_hand], -1);
}

TEST_F(SoldLots, the_file_takes_the_document_of_that_customer_and_day)
{
    deliver(10, bar, "A");
    // TDu1 goes back to 0 between the two deliveries, so the customer and the day have to tell the
    // notes apart.
    change(TBTD::by_code("01"), [](auto& type) { type.set(TBTD::TDu1, 0); });
    deliver(11, hotel, "B");
    // A tab or a carriage return inside a field would add a column or break the line. The count of
    // 20 tabs below shows that neither gets through.
    change(DBCF::by_code(hotel), [](auto& party) { party.set(DBCF::CFte, "051\t1\r2"); });
    LotListPanel panel;
    panel.options.writes_file = true;
    EXPECT_EQ(panel.run(panel.options), 0);

    const auto lines = lines_of("lotti_");
    ASSERT_EQ(lines.size(), 5u);
    for (const std::string& line : lines)
        EXPECT_EQ(std::ranges::count(line, '\t'), 20) << line;
    EXPECT_NE(lines[1].find("CIG A"), std::string::npos);
    EXPECT_NE(lines[3].find("CIG B"), std::string::npos);
}

TEST_F(SoldLots, a_movement_is_exported_plainly_or_for_the_contract)
{
    LotMovement lots = deliver(10, bar, "S");
    // These numbers are set in memory only, and the export takes them from the card that it is
    // given.
    lots.head.set(DBML::note_number, "12/A").set(DBML::invoice_number, "7");
    esporta_lotti_from_formml(lots);
    // Four columns of 10 characters, each with its tab, make 44, and "S1 " brings them to 47.
    EXPECT_EQ(
        lines_of("1_lotti.txt").at(0).substr(0, 47), "10/03/26  \t12/A      \t          \t          \tS1 ");

    esporta_kpz_lotti_from_formml(lots);
    // No file is written for the contract while the settings name no producer.
    EXPECT_TRUE(lines_of("KPZ").empty());
    // The temporary stream closes at the end of the statement, so the text is on disk before the
    // next export reads it.
    std::ofstream(firm_settings_file()) << "kpz.produttore = Acme\n";
    esporta_kpz_lotti_from_formml(lots);
    // The note's number is part of the file name, where a slash cannot stand, so 12/A becomes
    // 12-A.
    const auto lines = lines_of("KPZ1_12-A_lotti.txt");
    // There is no heading here: the lines are S1 and S2. A date that is missing keeps its slashes
    // and its width of 10.
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[0].find("\t  /  /    \tAcme\t"), std::string::npos);
    EXPECT_TRUE(lines[0].ends_with("\tAcquisto\r"));
}

TEST_F(SoldLots, the_contract_says_where_the_order_wanted_them)
{
    const LotMovement lots = deliver(10, bar, "S");
    change(DBOR::by_internal_number(1), [](auto& order) {
        order.set(DBOR::their_reference, "ORD 77").set(DBOR::causal, "9030");
        order.set(DBOR::destination_town, "Parma").set(DBOR::destination_address, "Via Po 3");
    });
    // The order is reached through the row of the goods movement. Its reference, its place of
    // delivery and its causal then decide three columns, the last of which read "Acquisto" when
    // there was no order.
    change(DBRM::by_head(lots.rows[0][DBRT::movement], 1), [](auto& row) { row.set(DBRM::order, 1); });
    std::ofstream(firm_settings_file()) << "kpz.produttore = Acme\n";
    esporta_kpz_lotti_from_formml(lots);
    const std::string line = lines_of("KPZ1_1_lotti.txt").at(0);
    EXPECT_NE(line.find("\tORD 77 "), std::string::npos) << line;
    EXPECT_NE(line.find("\tParma Via Po 3 "), std::string::npos) << line;
    EXPECT_TRUE(line.ends_with("\tPresa visione\r")) << line;
}

TEST_F(SoldLots, serials_are_extracted_for_one_customer_and_period)
{
    deliver(10, bar, "A");
    deliver(11, hotel, "B");
    // Outside the period, as B is outside the customer. A1 and A2 remain, which with the heading
    // make 3 lines.
    deliver(20, bar, "C");
    SerialExtractionPanel panel;
    panel.options.customer = bar;
    panel.options.article = "MAC";
    panel.options.period = {march(1), march(15)};
    EXPECT_EQ(panel.run(panel.options), 0);
    const auto lines = lines_of("estrazione_matricole.txt");
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_NE(lines[2].find("\tA2 "), std::string::npos);
    EXPECT_TRUE(lines[2].ends_with("\t\r"));
}
