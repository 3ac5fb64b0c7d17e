// Stock movements and lots in the sheets of a person: the stock says what their cards say.
#include "tests/upkeep/by_hand.h"

#include "norvo/sales/deferred_invoicing.h"
#include "norvo/trade/lots.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBLO.h"
#include "records/DBMV.h"

#include <random>
#include <regex>

namespace norvo {

// An existing card ignores an edited fiscal value and the import says so, counting no card as
// imported. An edited unit value is taken in without a warning.
TEST_F(ByHand, a_value_that_the_stock_would_not_follow_comes_with_a_warning)
{
    take_out(DBMV::code);
    edit([](std::string& text) { put_cell(text, 2, "RMVA \\ Valore unitario", "15"); });
    EXPECT_NE(take_in(DBMV::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    edit([](std::string& text) { put_cell(text, 2, "Valore fiscale", "14"); });
    EXPECT_NE(take_in(DBMV::code).find("importate: 0, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("Campo: Valore fiscale"), std::string::npos);
    // The message log is removed so that the words looked for after the next import can only come
    // from that import.
    std::filesystem::remove(std::filesystem::path(log_here(".msg")));
    ASSERT_GE(ZRTDeleteArc(DBMV::code, 1), 0);  // a new card has what its file says
    EXPECT_NE(take_in(DBMV::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("Valore fiscale è"), std::string::npos);
}

// When the article of a row changes, unit and value cells left as they were exported count for as
// little as empty ones. Both imports must end with the same row, valued at the 100 of the first
// supplier on the new article's card.
TEST_F(ByHand, another_article_is_moved_at_its_own_value_where_the_sheet_has_none)
{
    const auto first_row = [] { return all(DBRM::by_head(1)).at(0); };
    const std::string before = first_row()[DBRM::article];
    // The movement may already hold either article, so the test picks whichever of the two is not
    // in its first row.
    const std::string other = before == "MAC" ? "TAZ" : "MAC";
    auto priced = find_record(DBMG::by_code(other));
    priced[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(100));
    ASSERT_GE(store_record(priced), 0);
    // Each call exports the movement afresh, puts another article in its row and reads the stored
    // row back. With empties the unit and the unit value are blanked too, otherwise they keep what
    // was exported for the article that was there before.
    const auto move = [&](const std::string& article, bool empties) {
        take_out(DBMV::code);
        edit([&](std::string& text) {
            put_cell(text, 2, "RMCA \\ Articolo", article);
            for (const char* const column : {"RMUM \\ U.m.", "RMVA \\ Valore unitario"})
                if (empties)
                    put_cell(text, 2, column, "");
        });
        expect_taken(DBMV::code, "importate: 1, Errori: 0");
        return first_row();
    };
    const auto left_standing = move(other, false);
    // The first article goes back in between. Without this step the last import would find the
    // other article already on the card, and would not test a change of article.
    move(before, false);
    const auto emptied = move(other, true);
    EXPECT_EQ(emptied[DBRM::unit_value].euro, 100);
    for (const Field& field :
        std::initializer_list<Field> {DBRM::article, DBRM::unit, DBRM::quantity, DBRM::unit_value})
        EXPECT_TRUE(field.is_same(emptied.bytes(), left_standing.bytes())) << code_text(field.id);
    // The same file once more has nothing left to change: the first import stored what the sheet
    // asks for, though its value cell is empty and the card now says 100.
    EXPECT_NE(take_in(DBMV::code).find("importate: 0, Errori: 0"), std::string::npos);
}

// A sixth of a box of 819,31 is worth 136,5517, and its cell says 136,55.
TEST_F(ByHand, a_value_keeps_its_further_decimals_while_its_cell_says_the_same)
{
    const Dec exact(1365517, 4);
    // The comma drops what set returns and hands back 0, as the other change_card callback in
    // these tests does.
    const auto price_row = [&](auto& card) { return card.rows[0].set(DBRM::unit_value, euro(exact)), 0; };
    ASSERT_GT((change_card<DBMV::Stored, DBRM::Stored>(1, price_row)), 0);
    // The quantity changes in both cases, so the card is imported each time. With 7 pieces the
    // cell still says 136,55 and the card keeps 136,5517; with 8 it says 137, which differs from
    // the stored value even when rounded, and so replaces it.
    for (const auto& [quantity, value, expected] :
        {std::tuple {"7", "136,55", exact}, {"8", "137", Dec(137)}}) {
        take_out(DBMV::code);
        edit([&](std::string& text) {
            put_cell(text, 2, "RMQT \\ Quantità", quantity);
            put_cell(text, 2, "RMVA \\ Valore unitario", value);
        });
        expect_taken(DBMV::code, "importate: 1, Errori: 0");
        EXPECT_EQ(all(DBRM::by_head(1)).at(0)[DBRM::unit_value].euro, expected);
    }
}

// A load of 5 March 2026 is moved to 10 December 2025 and then to 6 March 2026. Its previous_year
// mark has to follow the day in both directions, and the check of the stock has to give 0 after
// each move.
TEST_F(ByHand, movements_count_in_the_year_of_their_new_day)
{
    open_previous_year();
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    load.rows.emplace_back().set(DBRM::article, "TAZ").set(DBRM::unit, "CF");
    load.rows[0].set(DBRM::quantity, rules::RowQuantity(5)).set(DBRM::fiscal_quantity, 5);
    ASSERT_GT(add_card(load), 0);
    for (const auto& [day, is_earlier] : {std::pair("101225", true), std::pair("060326", false)}) {
        take_out(DBMV::code);
        edit([&](std::string& text) {
            // Leaves only the last card, the load just added. With the first card's \r at 100 and
            // the last one's at 400, the 300 characters from 101 to 400 go, and the \r at 100 then
            // stands before the last card. With a single card the length is 0 and nothing is
            // erased.
            text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
            put_cell(text, 1, "MVDT \\ Data", day);
        });
        expect_taken(DBMV::code, "importate: 1, Errori: 0");
        EXPECT_EQ(find_record(DBMV::by_number(load.number()))[DBMV::previous_year], is_earlier);
        EXPECT_EQ(verifica_giacenze({}), 0) << day;
    }
}

// What the card of a movement refuses, no sheet brings either.
TEST_F(ByHand, movements_are_refused_as_at_the_desk)
{
    take_out(DBMV::code);
    const std::string exported = contents_of(file);
    const struct {
        int line;
        const char* column;
        const char* value;
        // What the error log has to contain when this cell is the one at fault.
        const char* words;
    } cells[] = {{1, "MVCS \\ Causale", "RESF", "causale"}, {2, "RMCA \\ Articolo", "BAR", "kit"},
        {2, "RMCA \\ Articolo", "", "manca il suo codice"}, {1, "MVDT \\ Data", "", "data"},
        {1, "MVCS \\ Causale", "", "causale"}};
    const Dec before = on_hand("TAZ");
    for (const auto& cell : cells) {
        edit([&](std::string& text) {
            // Each case starts again from the sheet as it was exported, so that one bad cell at a
            // time is the reason for the refusal.
            text = exported;
            put_cell(text, cell.line, cell.column, cell.value);
        });
        const std::string said = take_in(DBMV::code);
        EXPECT_NE(said.find("importate: 0, Errori: 1"), said.npos) << cell.column << said;
        EXPECT_NE(contents_of(error_log()).find(cell.words), said.npos) << contents_of(error_log());
        // Two of the cases look for the same word, causale. If the log stayed, the last case could
        // find the word that the first one left there.
        std::filesystem::remove(std::filesystem::path(error_log()));
    }
    // Five refusals later the stock of the article is what it was: a refused card must not have
    // moved part of its goods.
    EXPECT_EQ(on_hand("TAZ"), before);
}

// The card of the movement stays and counts as imported, but its 10 and 2 pieces leave the stock
// again, which returns to the figure read before the load was added.
TEST_F(ByHand, movements_whose_rows_were_all_taken_out_move_nothing)
{
    const Dec before = on_hand("MAC");
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    for (const int pieces : {10, 2}) {
        load.rows.emplace_back().set(DBRM::article, "MAC").set(DBRM::unit, "PZ");
        load.rows.back()
            .set(DBRM::quantity, rules::RowQuantity(pieces))
            .set(DBRM::fiscal_quantity, Dec(pieces));
    }
    ASSERT_GT(add_card(load), 0);
    take_out(DBMV::code);
    // Cuts from the first row after the last head to the end of the text, so both rows go and the
    // head keeps its closing \r. This needs the load to be the last card of the export.
    edit([](std::string& text) { text.erase(text.find("\r2\t", text.rfind("\r1\t")) + 1); });
    expect_taken(DBMV::code, "importate: 1, Errori: 0");
    EXPECT_EQ(on_hand("MAC"), before);
}

TEST_F(ByHand, lots_follow_the_goods_of_a_load)
{
    change_settings([](auto status) { status.set(SYST::lots_on_loads, true).set(SYST::LGID, march(1)); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    // Stores a load with one row for each group of lots, the quantity of the row being taken from
    // its lots so that the two agree at the start. The card is added first, because the lots are
    // then attached to the stored movement, found by its number. Rows are numbered from 1.
    const auto load = [&](const std::vector<Lots>& lots) {
        WholeCard<DBMV::Stored, DBRM::Stored> movement;
        movement.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
        movement.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        std::vector<RowWithLots> rows;
        for (const Lots& of_row : lots) {
            const Dec pieces = quantity_of(of_row);
            movement.rows.emplace_back().set(DBRM::article, "MAC").set(DBRM::unit, "PZ");
            movement.rows.back()
                .set(DBRM::quantity, rules::RowQuantity(pieces))
                .set(DBRM::fiscal_quantity, pieces);
            rows.push_back({static_cast<int>(rows.size()) + 1, "MAC", of_row});
        }
        EXPECT_GT(add_card(movement), 0);
        EXPECT_GE(manage_mv2lotti(find_record(DBMV::by_number(movement.number())), rows), 0);
        return movement.number();
    };
    // Writes the lots of a movement as row, code and quantity, in the order of the rows, each
    // followed by a space. The first load below starts as "1 A1 20 2 B1 4 ", and a single
    // comparison then covers rows, codes and quantities.
    const auto lots_of = [](std::int32_t movement) {
        std::map<int, Lots> lots;
        EXPECT_GE(lotti2dds(movement, lots), 0);
        std::string words;
        for (const auto& [row, of_row] : lots)
            for (const LotEntry& lot : of_row)
                words += std::to_string(row) + ' ' + lot.code + ' ' + lot.quantity.at(0).text() + ' ';
        return words;
    };
    const auto only_last = [](std::string& text) {
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
    };
    const std::int32_t one = load({{{0, "A1", 20}}, {{0, "B1", 4}}});
    // A row with a single lot hands its new quantity on to that lot, whether or not the sheet
    // lists lots. In the second round the lot line still has the 7 of the export while the row
    // says 9, and the 9 of the row wins. Importing the same file again changes nothing.
    for (const bool with_lots : {false, true}) {
        ASSERT_GT(
            do_export({.archive = &archive(DBMV::code), .names = true, .all = true, .lots = with_lots}, file),
            0);
        edit([&](std::string& text) {
            only_last(text);
            put_cell(text, 2, "RMQT \\ Quantità", with_lots ? "9" : "7");
        });
        expect_taken(DBMV::code, "importate: 1, Errori: 0, Warning: 0");
        EXPECT_EQ(lots_of(one), with_lots ? "1 A1 9 2 B1 4 " : "1 A1 7 2 B1 4 ");
        expect_taken(DBMV::code, "importate: 0, Errori: 0, Warning: 0");
    }
    // The card of the lot has to agree as well, with the 9 that the row was given last and not the
    // 20 of the original load.
    EXPECT_EQ(find_record(DBLO::by_article("MAC", "A1"))[DBLO::on_hand], 9);
    take_out(DBMV::code);
    edit([&](std::string& text) {
        only_last(text);
        // The copy starts after its \r, so it relies on the one that closes the text to begin a
        // line of its own. With another day it comes in as a new movement, while the untouched
        // original is not counted: one card imported. The copy gets the lots of the original, and
        // the warning tells people so.
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "050326", "060326");
        text += copy;
    });
    expect_taken(DBMV::code, "importate: 1, Errori: 0, Warning: 1");
    EXPECT_NE(contents_of(log_here(".msg")).find("hanno preso il lotto"), std::string::npos);
    EXPECT_EQ(lots_of(all(DBMV::by_number()).back()[DBMV::number]), "1 A1 9 2 B1 4 ");
    edit([&](std::string& text) {  // the first row is taken out of the original
        // The copy goes first, so that the last row left in the text is the second row of the
        // original. What lies between the two rows is then erased. B1 was on row 2 and must now be
        // on row 1, as lots go with their goods and not with a row number.
        text.erase(text.rfind("\r1\t") + 1);
        text.erase(text.find("\r2\t") + 1, text.rfind("\r2\t") - text.find("\r2\t"));
    });
    expect_taken(DBMV::code, "importate: 1, Errori: 0, Warning: 0");
    EXPECT_EQ(lots_of(one), "1 B1 4 ");

    // With 3 pieces in each of two lots, a row that falls from 6 to 5 does not tell which lot lost
    // the piece. Both lots keep their 3 and a warning asks for attention, though the new quantity
    // is imported.
    const std::int32_t several = load({{{0, "C1", 3}, {0, "C2", 3}}});
    take_out(DBMV::code);
    edit([&](std::string& text) {
        only_last(text);
        put_cell(text, 2, "RMQT \\ Quantità", "5");
    });
    expect_taken(DBMV::code, "importate: 1, Errori: 0, Warning: 1");
    EXPECT_NE(contents_of(log_here(".msg")).find("I lotti non corrispondono"), std::string::npos);
    EXPECT_EQ(lots_of(several), "1 C1 3 1 C2 3 ");

    // Under serial numbers even a single lot does not follow its row: S1 stays at 1 when the row
    // goes from 1 to 3, where A1 above took the new quantity.
    change_settings([](auto status) { status.set(SYST::lots_in_documents, SYST::serial_numbers); });
    const std::int32_t machine = load({{{0, "S1", 1}}});
    take_out(DBMV::code);
    edit([&](std::string& text) {
        only_last(text);
        put_cell(text, 2, "RMQT \\ Quantità", "3");
    });
    expect_taken(DBMV::code, "importate: 1, Errori: 0, Warning: 1");
    EXPECT_EQ(lots_of(machine), "1 S1 1 ") << "the other two have numbers of their own";
}

// They are counted by the rows of its movement, which has no lines of text.
TEST_F(ByHand, lots_follow_the_goods_of_a_document)
{
    change_settings([](auto status) { status.set(SYST::lots_on_unloads, true).set(SYST::SLGD, march(1)); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    Document note = draft("DT", 10, bar, {{"ZUC", 1}, {"MAC", 2}});
    // With this line of text in front, the document has text, sugar and MAC as rows 1, 2 and 3,
    // while its movement has sugar and MAC as rows 1 and 2. That is why the lot below is given to
    // row 2.
    Record<DBRI::Stored> text;
    text.set(DBRI::article, "#").set(DBRI::description, "Come d'accordo").set(DBRI::article_id, -1);
    note.rows.insert(note.rows.begin(), text);
    note = saved(std::move(note));
    const auto movement = find_record(DBMV::by_document(note.number()));
    const RowWithLots row {2, "MAC", {{0, "S1", 2}}};
    ASSERT_GE(manage_mv2lotti(movement, {&row, 1}), 0);
    take_out(DBDF::code);
    edit([](std::string& sheet) {  // the sugar stays here, and a third machine leaves
        const std::size_t sugar = sheet.find("\tZUC\t");
        // The line is cut from after the \r before it up to and including its own \r, so the lines
        // around it stay whole.
        const std::size_t begin = sheet.rfind('\r', sugar) + 1;
        sheet.erase(begin, sheet.find('\r', sugar) + 1 - begin);
        // The pattern accepts the quantity with or without decimals, such as 2 or 2,00.
        replace_all(sheet, "\tPZ\t2(,0*)?\t", "\tPZ\t3\t");
    });
    expect_taken(DBDF::code, "importate: 1, Errori: 0, Warning: 0");
    std::map<int, Lots> lots;
    ASSERT_GE(lotti2dds(find_record(DBMV::by_document(note.number())).id, lots), 0);
    // Without the sugar MAC is row 1 of the movement, and its lot must have moved there with the
    // new quantity. The size is checked first because lots[1] would itself add an empty entry if
    // the row were missing.
    ASSERT_EQ(lots.size(), 1u);
    ASSERT_EQ(lots[1].size(), 1u);
    EXPECT_EQ(lots[1][0].quantity, 3);

    // The lot expires on 10 March and the note is moved from the 10th to the 11th. The lot it
    // carries can no longer leave on that day, so the whole document is refused.
    change_settings([](auto status) { status.set(SYST::checks_lot_expiry); });
    change(DBLO::by_article("MAC", "S1"), [](auto& lot) { lot.set(DBLO::expires, march(10)); });
    take_out(DBDF::code);
    edit([](std::string& sheet) { replace_all(sheet, "\t100326\t", "\t110326\t"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("scaduto"), std::string::npos) << contents_of(error_log());

    take_out(DBDF::code);
    edit([](std::string& sheet) {  // another day's note: nobody knows yet which machines leave
        std::string copy = sheet.substr(sheet.rfind("\r1\t") + 1);
        replace_all(copy, "\t100326\t", "\t110326\t");
        sheet += copy;
    });
    // The copy comes in although S1 has expired by its day, because no lot is assigned to it; the
    // warning names the row that still needs one. Here the row is 2, counted in the document with
    // its line of text, not in the movement.
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("Riga 2: MAC"), std::string::npos)
        << contents_of(log_here(".msg"));
}

// Quantities with decimals and days with a lost zero, with slashes or with the year first are all
// read as 2 pieces expiring on 1 March 2027. A quantity in words or a day that does not exist
// keeps the document out.
TEST_F(ByHand, lots_keep_their_day_and_quantity_as_people_write_them)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    const Document note = saved(draft("DT", 10, bar, {{"MAC", 2}}));
    const RowWithLots row {1, "MAC", {{0, "S1", 2, 0, Kt2ToDate(2027, 3, 1)}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    ASSERT_GT(do_export({.archive = &archive(DBDF::code), .all = true, .lots = true}, file), 0);
    // The document is deleted so that each case brings it in as a new card, and the number of
    // documents tells whether it was accepted.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    const std::string exported = contents_of(file);
    const struct {
        const char* quantity;
        const char* expires;
        bool is_known = true;
    } cases[] = {{"2", "1032027"}, {"2,00", "01/03/2027"}, {"2", "2027-03-01"}, {"due", "01032027", false},
        {"2", "31/02/2027", false}};
    for (const auto& c : cases) {
        // Each case has a lot code of its own, S10, S11 and so on, so that the expiry read back
        // cannot be one left by an earlier case.
        const std::string lot = "S" + std::to_string(10 + (&c - cases));
        edit([&](std::string& text) {
            text = std::regex_replace(exported, std::regex("99\tMAC\tS1\t2\t1\t\t01032027"),
                "99\tMAC\t" + lot + '\t' + c.quantity + "\t1\t\t" + c.expires);
        });
        const std::string said = take_in(DBDF::code);
        ASSERT_EQ(documents_here(), c.is_known) << c.quantity << c.expires << said;
        // A refused case has left no document, so there is no lot to look up and nothing to delete
        // before the next one.
        if (!c.is_known)
            continue;
        EXPECT_EQ(find_record(DBLO::by_article("MAC", lot))[DBLO::expires], Kt2ToDate(2027, 3, 1))
            << c.expires;
        ASSERT_GE(ZRTDeleteArc(DBDF::code, all(DBDF::by_internal_number())[0][DBDF::internal_number]), 0);
    }
}

// The movement of a delivery note is in the export of the movements too. When both files come back
// after the note was deleted, the 2 pieces must leave the stock once, not twice.
TEST_F(ByHand, goods_leave_once_with_documents_and_movements)
{
    const Dec before = on_hand("MAC");
    const Document note = confirmed(draft("DT", 10, bar, {{"MAC", 2}}));
    take_out(DBMV::code);
    const FileSpec movements = scratch / "movimenti.txt";
    // Both exports are written to the same file, so the first is moved aside before the second
    // would overwrite it.
    std::filesystem::rename(file, movements);
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    ASSERT_EQ(on_hand("MAC"), before);
    take_in(DBDF::code);
    take_in(DBMV::code, movements);
    EXPECT_EQ(on_hand("MAC"), before - 2);
}

// Purging removes the document and leaves what it moved. When its sheet comes back, an unchanged
// movement is tied to it again. One that was changed meanwhile stays on its own and the document
// is marked as moved elsewhere. In both cases the goods and the delivered quantity of the order
// count once.
TEST_F(ByHand, documents_that_were_purged_find_the_goods_that_they_have_moved)
{
    const auto delivered = [] { return all(DBRO::by_head(1)).at(0)[DBRO::evaded].typed(); };
    for (const bool is_changed : {false, true}) {
        SCOPED_TRACE(is_changed);
        const Dec sugar = on_hand("ZUC");
        const Dec cups = on_hand("TAZ");
        const Dec before = delivered();
        Document invoice = draft("FT", 11, bar, {{"ZUC", 4}, {"TAZ", 5}});
        invoice.rows[1].set(DBRI::order, 1).set(DBRI::order_row, 1);
        invoice = confirmed(invoice);
        take_out(DBDF::code);
        // The id is kept before the purge, to tell at the end whether the document found this very
        // movement or was given another.
        const std::int32_t movement = find_record(DBMV::by_document(invoice.number())).id;
        ASSERT_GE(purge_document(invoice.number()), 0);
        if (is_changed) {
            ASSERT_GE((change_card<DBMV::Stored, DBRM::Stored>(movement,
                          [](auto& goods) {
                              // The sugar goes from 4 to 3, so the movement no longer says what
                              // the document says. The stock must then keep the 3 of the movement.
                              goods.rows[0].set(DBRM::quantity, 3).set(DBRM::fiscal_quantity, 3);
                              return 0;
                          })),
                0);
        }
        const std::string taken = take_in(DBDF::code);
        EXPECT_NE(taken.find("importate: 1, Errori: 0, Warning: 0"), std::string::npos) << taken;
        EXPECT_EQ(on_hand("ZUC"), sugar - (is_changed ? 3 : 4));
        EXPECT_EQ(on_hand("TAZ"), cups - 5);
        EXPECT_EQ(delivered(), before + 5);
        const auto came = all(DBDF::by_internal_number()).back();
        EXPECT_EQ(came[DBDF::moved_elsewhere], is_changed);
        // An id of 0 means that no movement belongs to the document.
        EXPECT_EQ(find_record(DBMV::by_document(came[DBDF::internal_number])).id, is_changed ? 0 : movement);
        ASSERT_GE(ZRTDeleteArc(DBDF::code, came[DBDF::internal_number]), 0);
        // Deleting the document gives the 5 cups back when the movement is its own. When the goods
        // were moved elsewhere they stay out, as the movement does not go with the document.
        EXPECT_EQ(on_hand("TAZ"), cups - (is_changed ? 5 : 0));
    }
}

TEST_F(ByHand, documents_that_were_purged_keep_their_lots_and_come_back_to_final_days)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 2}, {"ZUC", 1}}));
    const std::int32_t movement = find_record(DBMV::by_document(invoice.number())).id;
    const RowWithLots row {1, "MAC", {{0, "S1", 1, 0, march(30)}, {0, "S2", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(invoice.number())), {&row, 1}), 0);
    // Read after the confirmation, so the 2 pieces are already out and the import must not take
    // them again.
    const Dec left = on_hand("MAC");
    take_out(DBDF::code);
    ASSERT_GE(purge_document(invoice.number()), 0);
    // The days up to 31 March become final after the purge, and the invoice is of the 11th. It can
    // still come back because its movement is there already and the stock does not have to move.
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(31)); });
    const std::string taken = take_in(DBDF::code);
    EXPECT_NE(taken.find("importate: 1, Errori: 0, Warning: 0"), std::string::npos) << taken;
    EXPECT_EQ(on_hand("MAC"), left);
    EXPECT_FALSE(all(DBDF::by_internal_number()).back()[DBDF::moved_elsewhere]);
    std::map<int, Lots> lots;
    // The lots are read by the id of the movement from before the purge, so this also shows that
    // the movement was kept and not made again.
    ASSERT_EQ(lotti2dds(movement, lots), 0);
    EXPECT_EQ(lots[1].size(), 2);
}

// Without marks a number and a day are not enough to take a card for the one in the sheet. The MAC
// load in the sheet is given the number of a ZUC load of the same day, and must be refused instead
// of overwriting it.
TEST_F(ByHand, movements_of_the_same_day_are_not_the_same_without_marks)
{
    const auto load = [](std::string_view article) {
        WholeCard<DBMV::Stored, DBRM::Stored> movement;
        movement.head.set(DBMV::date, march(1)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
        movement.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        movement.rows.emplace_back()
            .set(DBRM::article, article)
            .set(DBRM::quantity, rules::RowQuantity(5))
            .set(DBRM::fiscal_quantity, 5);
        const Result added = add_card(movement);
        EXPECT_GT(added, 0);
        return added.code;
    };
    const Dec before = on_hand("ZUC");
    load("MAC");
    take_out(DBMV::code);
    edit([this](std::string& text) { replace_all(text, mark_column, ""); });
    EXPECT_NE(take_in(DBMV::code).find("Errori: 0"), std::string::npos) << contents_of(error_log());
    const std::int32_t other = load("ZUC");
    edit([other](std::string& text) {
        // The 3 skips \r, 1 and the tab, which leads to the number in the head of the last card.
        // The text up to the next tab is replaced by the number of the other load.
        const std::size_t head = text.rfind("\r1\t") + 3;
        text.replace(head, text.find('\t', head) - head, std::to_string(other));
    });
    const std::string told = take_in(DBMV::code);
    EXPECT_NE(told.find("Errori: 1"), std::string::npos) << told;
    EXPECT_EQ(on_hand("ZUC"), before + 5);
}

// Whatever is wrong with a file, a card comes in whole or stands in the log.
TEST_F(ByHand, damaged_files_leave_the_stock_as_their_cards_say)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}, {"MAC", 2}}));
    confirmed(draft("DT", 11, hotel, {{"TAZ", 1}}));
    take_out(DBDF::code);
    const std::string by_hand = contents_of(file);
    const std::string sent = sent_by_other(documents);
    // The fixed seed gives the same damage at every run, so a failure can be repeated.
    std::mt19937 random(39);
    // Returns a damaged copy of a text, which must not be empty because places are drawn modulo
    // its size. Both callers pass the intact original, so damage does not pile up from round to
    // round.
    const auto damaged = [&](std::string text) {
        const auto place = [&] { return random() % text.size(); };
        switch (random() % 5) {
        case 0:
            return text.substr(0, place());
        case 1:  // a variant that no card has
            // If no \r follows the place drawn, find gives npos and adding 1 wraps to 0, so the
            // line goes in at the very start.
            return text.insert(text.find('\r', place()) + 1, std::to_string(random() % 200) + "\tx\r");
        case 2:
            return text.insert(place(), std::string(600, 'x'));
        case 3:
            std::ranges::generate(text, [&] { return static_cast<char>(random()); });
            return text;
        default:
            for (int n = 0; n < 20; ++n)
                text[place()] = static_cast<char>(random());
            return text;
        }
    };
    for (int round = 0; round < 40; ++round) {
        // The temporary stream is closed at the end of this statement, so the file is complete on
        // disk before it is read. The outcome of each import is left open, since a damaged file
        // may be taken or refused.
        std::ofstream(file, std::ios::binary) << damaged(by_hand);
        take_in(DBDF::code);
        receive(documents, damaged(sent));
    }
    EXPECT_EQ(verifica_giacenze({}), 0);
    // A head without rows would be a card that came in by halves.
    for (const auto& document : all(DBDF::by_internal_number()))
        EXPECT_FALSE(all(DBRI::by_head(document[DBDF::internal_number])).empty());
}

// Of the article 00123, its lot 0457 and its serial number 010326.
TEST_F(ByHand, cards_find_their_lots_though_a_spreadsheet_has_taken_their_zeros)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "00123").set(DBMG::description, "Filtro").set(DBMG::has_lots, true);
    ASSERT_GE(store_record(article, 0), 0);
    const Document note = saved(draft("DT", 10, bar, {{"00123", 3}}));
    const RowWithLots row {1, "00123", {{0, "0457", 2}, {0, "010326", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    ASSERT_GT(
        do_export({.archive = &archive(DBDF::code), .names = true, .all = true, .lots = true}, file), 0);
    // Takes the leading zeros from whole-number cells, as from 00123 to 123. The lookahead leaves
    // the closing tab in place to open the next match, so neighbouring cells such as 00123 and
    // 0457 both lose theirs.
    edit([](std::string& text) { replace_all(text, "\t0+([1-9]\\d*)(?=\t)", "\t$1"); });
    ASSERT_NE(contents_of(file).find("99\t123\t457\t2"), std::string::npos) << contents_of(file);
    // After every outcome there must still be two lots with their full codes and the quantities 2
    // and 1. A third would mean that 457 or 10326 had been taken for a new lot.
    const auto expect_lots = [&](const char* outcome) {
        expect_taken(DBDF::code, outcome);
        EXPECT_EQ(all(DBLO::by_number()).size(), 2) << outcome;
        EXPECT_EQ(find_record(DBLO::by_article("00123", "0457"))[DBLO::unloaded], 2) << outcome;
        EXPECT_EQ(find_record(DBLO::by_article("00123", "010326"))[DBLO::unloaded], 1) << outcome;
    };
    // The edits below pile up on the same file: lost zeros and 2,00 for 2 are no change, a new
    // description is one, and after the deletion the card comes in anew. Article 124 matches no
    // card even with zeros, so the last import is refused and the lots stay as they were.
    expect_lots("uguali al file: 1");
    edit([](std::string& text) { replace_all(text, "99\t123\t457\t2\t", "99\t123\t457\t2,00\t"); });
    expect_lots("uguali al file: 1");
    edit([](std::string& text) { replace_all(text, "Filtro", "Filtro nuovo"); });
    expect_lots("importate: 1, Errori: 0");
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    expect_lots("importate: 1, Errori: 0");
    edit([](std::string& text) { replace_all(text, "99\t123\t457", "99\t124\t457"); });
    expect_lots("importate: 0, Errori: 1");
    EXPECT_NE(contents_of(error_log()).find("Manca: Articoli 124"), std::string::npos);
}

}
