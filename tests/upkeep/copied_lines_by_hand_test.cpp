// A person copies lines of a sheet, or sorts it: each card finds its own.
#include "tests/upkeep/by_hand.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "records/DBAC.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBRQ.h"
#include "records/TBVA.h"
#include "rules/due_dates.h"

namespace norvo {

TEST_F(ByHand, lines_that_were_copied_are_a_new_card)
{
    confirmed(draft("DT", 10, bar, {{"ZUC", 1}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // Lines end with \r, and a head begins with 1 and a tab. Searching for "\r1\t" and adding
        // 1 therefore gives the start of the first head, and the copy can be appended as whole
        // lines.
        std::string copy = text.substr(text.find("\r1\t") + 1);
        text += copy;  // twice the same
        replace_all(copy, "\\bC00001\\b", "C00003");
        text += copy;
    });
    // Of the three cards in the sheet, the original and its exact double are the stored document;
    // only the one for C00003 is new, which makes two.
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(documents_here(), 2);
}

// They would be stock of the year before, too, and never reach another branch, or be changed by goods that
// come in late.
TEST_F(ByHand, lines_that_were_copied_from_the_stock_carried_over_or_from_a_count_are_a_load)
{
    // The first load gets all three marks, so that the copy has something to lose.
    auto carried = find_record(DBMV::by_number(1));
    carried.set(DBMV::carries_over).set(DBMV::corrects_count).set(DBMV::were_counted);
    ASSERT_GE(store_record(carried), 0);
    take_out(DBMV::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.find("\r1\t") + 1);
        // The copy is moved from 2 to 3 March. Without a difference it would be the same lines
        // twice, and no new card.
        replace_all(copy, "\t020326\t", "\t030326\t");
        text += copy;
    });
    expect_taken(DBMV::code, "importate: 1, Errori: 0");
    EXPECT_TRUE(find_record(DBMV::by_number(1))[DBMV::carries_over]);
    // All marks at once have to be 0 in the copy, while the original above keeps its own.
    EXPECT_EQ(all(DBMV::by_number()).back()[DBMV::marks], 0u);
}

TEST_F(ByHand, copies_are_a_card_each_though_they_say_the_same)
{
    confirmed(draft("DT", 10, bar, {{"ZUC", 1}}));
    // Exports, appends two equal copies of the first card with `pattern` replaced, and takes the
    // sheet twice. The first time both come in; the second time they are known, and `documents`
    // stays the same.
    const auto expect_copies = [&](const char* pattern, const char* by, std::size_t documents) {
        take_out(DBDF::code);
        edit([&](std::string& text) {
            const std::size_t first = text.find("\r1\t") + 1;
            // With a single card there is no further head: find gives npos, the length becomes
            // huge, and substr cuts at the end of the text. Otherwise the copy ends with the \r
            // before the next head.
            std::string copy = text.substr(first, text.find("\r1\t", first) - first + 1);
            replace_all(copy, pattern, by);
            text += copy + copy;
        });
        for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 0"}) {
            expect_taken(DBDF::code, outcome);
            EXPECT_EQ(documents_here(), documents);
        }
    };
    // Emptying the internal number makes two new cards of one, so there are 3. The next call
    // leaves the number and changes the customer, and two more make 5.
    expect_copies("1\\t1\\tDT", "1\t\tDT", 3);
    expect_copies("\\bC00001\\b", "C00003", 5);

    for (const auto& document : all(DBDF::by_internal_number()))
        ASSERT_GE(ZRTDeleteArc(DBDF::code, document[DBDF::internal_number]), 0);
    // The sheet is still that of the second call, with three exported cards and two copies. All
    // five were deleted here: three are imported again, and two are only reported as deleted.
    const std::string said = take_in(DBDF::code);  // those that left come back
    EXPECT_NE(said.find("importate: 3, Errori: 0"), std::string::npos) << said;
    EXPECT_NE(said.find("Eliminate qui nel frattempo: 2."), std::string::npos) << said;
}

// The copy's totals are wrong, and its log says so.
TEST_F(ByHand, lines_that_were_copied_are_corrected_by_their_log_and_known_when_they_come_again)
{
    const Document original = confirmed(draft("DT", 10, bar, {{"ZUC", 1}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.find("\r1\t") + 1);
        replace_all(copy, "\\bC00001\\b", "C00003");
        // Cells that hold 26, with or without zeros after the comma, become 27. The lookahead
        // leaves the next tab in place, so two such cells side by side are both changed.
        replace_all(copy, "\\t26(,0*)?(?=\\t)", "\t27");
        text += copy;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    ASSERT_EQ(documents_here(), 2);
    // The copied line still has the name of the first customer. The name must come from the card
    // of C00003 instead.
    EXPECT_EQ(
        all(DBDF::by_internal_number()).back()[DBDF::name], find_record(DBCF::by_code("C00003"))[DBCF::CFDE]);
    expect_taken(DBDF::code, "importate: 0, Errori: 0");
    ASSERT_EQ(documents_here(), 2);

    // The log is a sheet that can be taken in itself. Correcting the description there has to
    // change the copy that was made, and neither add a third document nor touch the original.
    const FileSpec log = log_here(".msg");
    std::string text = contents_of(log);
    replace_all(text, "\\tZucchero\\t", "\tZucchero a velo\t");
    std::ofstream(log, std::ios::binary) << text;
    EXPECT_NE(take_in(DBDF::code, log).find("importate: 1, Errori: 0"), std::string::npos) << text;
    ASSERT_EQ(documents_here(), 2);
    EXPECT_EQ(find_record(DBDF::by_internal_number(original.number()))[DBDF::party], bar);
    const auto copy = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(copy[DBDF::party], "C00003");
    EXPECT_EQ(copy[DBDF::name], find_record(DBCF::by_code("C00003"))[DBCF::CFDE]);
    EXPECT_EQ(all(DBRI::by_head(copy[DBDF::internal_number]))[0][DBRI::description], "Zucchero a velo");
}

// The corrected line came before; the copy says what the card had said when it left.
TEST_F(ByHand, a_card_keeps_its_correction_when_its_line_is_copied_for_the_former_customer)
{
    const Document original = saved(draft("DT", 10, town, {{"ZUC", 1}}));
    take_out(DBDF::code);
    // The first import corrects the customer from C00003 to C00001. `file` keeps this corrected
    // line, and the second edit starts from it.
    edit([](std::string& text) { replace_all(text, "\\bC00003\\b", "C00001"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        // The copy goes back to C00003, which is what the card said at export. Judged by that
        // alone it would pass for the untouched original, and the correction would be lost.
        replace_all(copy, "\\bC00001\\b", "C00003");
        text += copy;
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), std::string::npos) << said;
    const auto documents = all(DBDF::by_internal_number());
    ASSERT_EQ(documents.size(), 2u);
    for (const auto& document : documents) {
        // The original keeps the corrected customer, and the card with another number has the
        // former one. Each name must fit its own customer.
        const std::string_view customer = document[DBDF::internal_number] == original.number() ? bar : town;
        EXPECT_EQ(document[DBDF::party], customer);
        EXPECT_EQ(document[DBDF::name], find_record(DBCF::by_code(customer))[DBCF::CFDE]);
    }
}

TEST_F(ByHand, copies_that_were_refused_first_are_as_good_once_their_log_is_corrected)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "\\bC00001\\b", "C00003");
        text += copy;
        // `copy` already has C00003 at this point, so the third card differs from the second only
        // in its article. ZUX is refused, which gives one import and one error.
        replace_all(copy, "\\tZUC\\t", "\tZUX\t");  // mistyped
        text += copy;
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 1"), std::string::npos) << said;
    // The refused lines are taken from the error log, corrected and imported as a sheet of their
    // own. The result has to be a third document.
    std::string text = contents_of(error_log());
    replace_all(text, "\\tZUX\\t", "\tZUC\t");
    std::ofstream(file, std::ios::binary) << text;
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos) << text;
    const auto documents = all(DBDF::by_internal_number());
    ASSERT_EQ(documents.size(), 3u);
    // The copy that came in at once and the one that came by way of the log are compared field by
    // field. The fields up to `rows` in the card header are left out, since two cards differ there
    // by their nature, as in their internal number.
    for (const Field& field : database::find_archive(DBDF::code)->fields)
        EXPECT_TRUE(field.offset <= database::card_header::rows.offset
            || holds_the_same(field, field.in(documents[1].bytes()), field.in(documents[2].bytes())))
            << code_text(field.id);
}

namespace {

// What is left in the sheet or the archive to tell copies by. The suite below runs six of the
// eight combinations: a deleted original is tried only without its lines in the sheet.
struct CopiedLines {
    bool have_original;  // above them
    bool have_numbers;   // internal ones, of their own
    bool is_deleted;     // their original, here; else they come from another copy of the archive
};

// Runs one way of copying for each CopiedLines. take_copies does the export, the edit, both
// imports and the counting; the test itself only looks at the two cards that it returns.
class LinesForOthers : public ByHand, public testing::WithParamInterface<CopiedLines> {
protected:
    // Of the archive's last card. Answers the two that it becomes.
    template <class Key> auto take_copies(Code archive, const Key& by_number)
    {
        const CopiedLines& lines = GetParam();
        take_out(archive);
        edit([&](std::string& text) {
            const std::size_t head = text.rfind("\r1\t") + 1;
            const std::string original = text.substr(head);
            // The last card is cut off and put back only if the case wants it. The copies are made
            // from the string saved above, so they are the same either way.
            text.resize(head);
            text += lines.have_original ? original : "";
            for (const char* customer : {"C00002", "C00003"}) {
                std::string copy = original;
                replace_all(copy, "\\bC00001\\b", customer);
                // The last digit of the customer's code makes the number: C00002 gets 92 and
                // C00003 gets 93. Without numbers the cell is left empty.
                const std::string number = lines.have_numbers ? std::string("9") + customer[5] : "";
                // The group is written $01 and not $1, because a 1 follows it and $11 would mean
                // group 11. The rows below get the same number as their head, so that they stay
                // together.
                replace_all(copy, "(^|\r)1\t[0-9]+\t", "$011\t" + number + "\t");
                replace_all(copy, "(^|\r)2\t[0-9]+\t", "$012\t" + number + "\t");
                text += copy;
            }
            // The last cell of a line has 36 hexadecimal digits. Replacing the first four by 7777
            // makes the line come from another copy of the archive, while the other 32 stay as
            // they were.
            if (!lines.is_deleted)
                replace_all(text, "\t[0-9A-F]{4}([0-9A-F]{32})(?=\r)", "\t7777$01");
        });
        auto cards = all(by_number);
        if (lines.is_deleted) {
            // Deletes the last card by the number of cards, which works only as long as the
            // internal numbers run from 1 without gaps.
            EXPECT_GE(ZRTDeleteArc(archive, static_cast<std::int32_t>(cards.size())), 0);
        }
        // `cards` was read before the deletion. With the original gone, two copies add one to that
        // count: one card becomes none and then two. Otherwise they add two.
        const std::size_t expected = cards.size() + (lines.is_deleted ? 1 : 2);
        const std::string said = take_in(archive);
        cards = all(by_number);
        EXPECT_EQ(cards.size(), expected) << said << contents_of(error_log());
        EXPECT_NE(take_in(archive).find("importate: 0"), std::string::npos) << "they have come";
        // The copies were appended for C00002 and then for C00003, so the last two cards are
        // theirs in this order.
        return std::vector(cards.end() - 2, cards.end());
    }
};

}

TEST_P(LinesForOthers, are_headed_and_paid_as_their_customers_cards_say)
{
    const std::int32_t order = confirmed_order<Selling>(bar, {{"ZUC", 3}}).number();
    change(DBOR::by_internal_number(order), [](auto& head) { head.set(DBOR::number, 2); });
    confirmed(draft("FT", 10, bar, {{"ZUC", 3}}));
    const auto orders = take_copies(DBOR::code, DBOR::by_internal_number());
    const auto documents = take_copies(DBDF::code, DBDF::by_internal_number());
    // Both customers are checked in the order of take_copies. Names, payment and VAT number must
    // be their own and the copies must be drafts, though the original was confirmed for C00001;
    // the total stays at 85,80.
    for (const std::size_t i : {0, 1}) {
        const auto customer = find_record(DBCF::by_code(i == 0 ? "C00002" : "C00003"));
        EXPECT_FALSE(orders[i][DBOR::confirmed]);
        EXPECT_FALSE(documents[i][DBDF::confirmed]);
        EXPECT_EQ(orders[i][DBOR::name], customer[DBCF::CFDE]);
        EXPECT_EQ(orders[i][DBOR::destination_name], customer[DBCF::CFDE]);
        EXPECT_EQ(orders[i][DBOR::payment], customer[DBCF::CFpg]);
        EXPECT_EQ(documents[i][DBDF::name], customer[DBCF::CFDE]);
        EXPECT_EQ(documents[i][DBDF::vat_number], customer[DBCF::CFPI]);
        EXPECT_EQ(documents[i][DBDF::total].euro, "85,80"_d);
    }
}

// The order of the values is that of the fields: original in the sheet, numbers of their own,
// original deleted here.
INSTANTIATE_TEST_SUITE_P(, LinesForOthers,
    testing::Values(CopiedLines {true, true, false}, CopiedLines {true, false, false},
        CopiedLines {false, true, false}, CopiedLines {false, false, false}, CopiedLines {false, true, true},
        CopiedLines {false, false, true}));

TEST_F(ByHand, an_invoice_stays_one_where_its_customers_name_has_other_capitals_by_now)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 3}}));
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, 1), 0);
    // Changed after the export, so the sheet says "Bar Aurora" and the card "BAR AURORA". A
    // difference in capitals alone must not make the invoice a copy for somebody else, which would
    // come in as a draft.
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFDE, "BAR AURORA"); });
    edit([](std::string& text) {
        // The invoice no longer exists here and its mark points to another copy of the archive, so
        // it has to be judged by what its lines say.
        replace_all(text, "\t[0-9A-F]{4}([0-9A-F]{32})(?=\r)", "\t7777$01");
        replace_all(text, "\tZucchero\t", "\tZucchero fine\t");
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    const auto invoice = all(DBDF::by_internal_number()).back();
    EXPECT_TRUE(invoice[DBDF::confirmed]);
    // An issued invoice keeps the name it was issued with, and not the one that the card has by
    // now.
    EXPECT_EQ(invoice[DBDF::name], "Bar Aurora");
}

TEST_F(ByHand, copies_are_of_today_where_others_were_issued_after_their_original)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 2}}));
    confirmed(draft("FT", 12, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        const std::size_t first = text.find("\r1\t") + 1;
        // Cuts out the first invoice only, that of 10 March. The one of 12 March is what stands in
        // the way of the copies' dates.
        std::string copy = text.substr(first, text.find("\r1\t", first) - first + 1);
        replace_all(copy, "\\bC00001\\b", "C00003");
        text += copy;
        replace_all(copy, "\\bC00003\\b", "C00002");
        // Only this copy has a day that somebody has typed. The 11th is before the 12th, so it is
        // refused; the other still has its original's 10th and is moved to today with a warning.
        replace_all(copy, "100326", "110326");  // somebody wants this day
        text += copy;
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 1, Warning: 1"), std::string::npos) << said;
    EXPECT_NE(contents_of(error_log()).find("data più recente"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("data di oggi"), std::string::npos);
    Sheet desk_copy(archive(DBDF::code));
    EXPECT_GE(desk_copy.card.show(all(DBDF::by_internal_number())[0][DBDF::internal_number]), 0);
    // The same copy is made at the desk, so that the import can be held against it: both must
    // propose the same day.
    desk_copy.card.start_copy();
    const auto copy = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(copy[DBDF::party], "C00003");
    EXPECT_EQ(copy[DBDF::date], desk_copy.number(DBDF::date));
}

TEST_F(ByHand, rows_find_their_card_though_somebody_has_sorted_the_sheet)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}}));
    saved(draft("FT", 10, "C00002", {{"TAZ", 4}}));
    saved(draft("FT", 10, "C00003", {{"ZUC", 5}, {"MAC", 1}}));
    // The two orders have the same 5 TAZ and differ in ZUC, so equal rows belong to different
    // cards and can't be told by their article and quantity alone.
    for (const auto& [customer, pieces] : {std::pair("C00001", 3), std::pair("C00002", 6)})
        confirmed_order<Selling>(customer, {{"ZUC", pieces}, {"TAZ", 5}});
    // Two loads with the same day, causal and articles, told apart by 10 and 20 pieces.
    for (const int pieces : {10, 20}) {
        WholeCard<DBMV::Stored, DBRM::Stored> load;
        load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
        load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        for (const char* article : {"TAZ", "ZUC"}) {
            load.rows.emplace_back().set(DBRM::article, article).set(DBRM::unit, "PZ");
            load.rows.back()
                .set(DBRM::quantity, rules::RowQuantity(pieces))
                .set(DBRM::fiscal_quantity, Dec(pieces));
        }
        ASSERT_GT(add_card(load), 0);
    }
    for (const Code archive : {DBDF::code, DBOR::code, DBMV::code}) {
        SCOPED_TRACE(code_text(archive));
        expect_unchanged_once_sorted(archive);
    }
    take_out(DBDF::code);
    edit([&](std::string& text) {
        // MAC occurs last in the third invoice, and its row becomes TAZ before the sheet is
        // sorted. Only that card may count as changed, and its second row has to keep its place.
        text.replace(text.rfind("\tMAC\t") + 1, 3, "TAZ");
        text = sorted(text);
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    const std::int32_t last = all(DBDF::by_internal_number()).back()[DBDF::internal_number];
    ASSERT_EQ(all(DBRI::by_head(last)).size(), 2u);
    EXPECT_EQ(all(DBRI::by_head(last))[1][DBRI::article], "TAZ");
}

TEST_F(ByHand, rows_below_another_card_belong_to_it_only_if_they_were_copied)
{
    const std::int32_t first = saved(draft("FT", 10, bar, {{"ZUC", 2}})).number();
    const std::int32_t second = saved(draft("FT", 10, "C00002", {{"TAZ", 4}, {"MAC", 1}})).number();
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    // Three places divide the export: `head` is where the second invoice begins, `row` its TAZ
    // line and `last_row` its MAC line. The cases are put together from these pieces.
    const std::size_t head = exported.rfind("\r1\t") + 1;
    const std::size_t row = exported.find("\r2\t", head) + 1;
    const std::size_t last_row = exported.find("\r2\t", row) + 1;
    // The cases share one archive, so the order counts. Moving MAC below the first invoice changes
    // no card and gives a warning. Copying it there gives that invoice ZUC and MAC, thus 2 rows.
    // Without the second head both its rows fall to the first one, which then has ZUC, TAZ and
    // MAC, thus 3.
    const struct {
        const char* change;
        std::string text;
        const char* outcome;
        std::size_t rows_of_first;
        std::size_t rows_of_second;
    } cases[] = {
        {"moved",
            exported.substr(0, head) + exported.substr(last_row) + exported.substr(head, last_row - head),
            "importate: 0, Errori: 0, Warning: 1", 1, 2},
        {"copied", exported.substr(0, head) + exported.substr(last_row) + exported.substr(head),
            "importate: 1, Errori: 0, Warning: 0", 2, 2},
        {"left without their head", exported.substr(0, head) + exported.substr(row),
            "importate: 1, Errori: 0, Warning: 1", 3, 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.change);
        // Replaces the whole sheet, so each case starts from the same export although the archive
        // has changed since.
        edit([&](std::string& text) { text = c.text; });
        expect_taken(DBDF::code, c.outcome);
        EXPECT_EQ(all(DBRI::by_head(first)).size(), c.rows_of_first);
        EXPECT_EQ(all(DBRI::by_head(second)).size(), c.rows_of_second);
    }
}

// Two cards may claim the rows, and the new one comes with none.
TEST_F(ByHand, rows_of_a_sorted_sheet_with_copies_wait_for_a_person)
{
    const std::int32_t original = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}})).number();
    take_out(DBDF::code);
    edit([&](std::string& text) {
        const std::size_t head = text.rfind("\r1\t") + 1;
        const std::size_t rows = text.find("\r2\t", head) + 1;
        std::string copy = text.substr(head, rows - head);
        // The number begins at position 2, behind "1" and a tab, and ends before the next tab.
        // Emptied, it makes this head that of a new card.
        copy.replace(2, copy.find('\t', 2) - 2, "");
        const std::string lines = text.substr(rows);
        // The new head goes between the original and its rows, and the rows are repeated at the
        // end. The sheet now reads head, new head, ZUC, TAZ, ZUC, TAZ, and either head could own
        // them.
        text.insert(rows, copy);
        text += lines;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 2"), std::string::npos);
    // Both cards are refused with the advice to bring the sheet back into its former order, and
    // the original keeps its two rows.
    EXPECT_NE(contents_of(error_log()).find("nell'ordine che aveva"), std::string::npos);
    EXPECT_EQ(all(DBRI::by_head(original)).size(), 2u);
}

TEST_F(ByHand, rows_above_the_first_head_find_their_card)
{
    const std::int32_t first = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}})).number();
    take_out(DBDF::code);
    edit([](std::string& text) {
        const std::size_t head = text.find("\r1\t") + 1;
        const std::size_t row = text.rfind("\r2\t") + 1;
        // The last row moves above the first head, which leaves TAZ, head, ZUC. No card stands
        // above TAZ, so it can only be found by what the line itself says.
        text = text.substr(0, head) + text.substr(row) + text.substr(head, row - head);
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0, Warning: 0"), std::string::npos);
    EXPECT_EQ(all(DBRI::by_head(first)).size(), 2u);
}

// A spreadsheet inserts copied cells above those that they come from.
TEST_F(ByHand, lines_keep_their_card_below_their_copies)
{
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        const std::size_t place = text.rfind("\r1\t") + 1;
        const std::string lines = text.substr(place);
        for (const char* customer : {"C00003", "C00002"}) {
            std::string copy = lines;
            replace_all(copy, "\\bC00001\\b", customer);
            // Inserting at the same place puts the later copy on top: C00002, C00003 and then the
            // original. The first lines with this number are therefore not those of the card.
            text.insert(place, copy);
        }
    });
    for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 0"}) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), std::string::npos) << said;
        EXPECT_EQ(documents_here(), 3);
        // The number of documents would be right even if a copy had taken the original's place, so
        // the customer of the original is checked as well.
        EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar);
    }
}

// Its own lines are as they left; a spreadsheet has saved them.
TEST_F(ByHand, lines_keep_a_card_that_has_changed_since_they_left)
{
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        const std::size_t place = text.rfind("\r1\t") + 1;
        std::string copy = text.substr(place);
        replace_all(copy, "\\bC00001\\b", "C00003");
        text.insert(place, copy);
        // Imitates a spreadsheet: ",00" at the end of a cell is dropped, and the sheet is saved
        // with semicolons and other line ends. The original's lines have to count as unchanged all
        // the same.
        replace_all(text, ",00(?=\t)", "");
        text = saved_again(text, ';', "\n");
    });
    // The card changes after the export, so its lines in the sheet no longer agree with it, though
    // nobody has edited them. They must still be told from the copy above them.
    change(DBDF::by_internal_number(original.number()),
        [](auto& document) { document.set(DBDF::their_reference, "4711"); });
    expect_taken(DBDF::code, "Errori: 0");
    EXPECT_EQ(documents_here(), 2);
    EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar);
}

// Both say something else than the card, and either could be its copy.
TEST_F(ByHand, lines_of_one_card_that_have_all_changed_wait_in_their_log_for_a_person)
{
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "\\bC00001\\b", "C00003");
        // Done after the copy was cut out, so only the original's lines get ZUX. Now the one has
        // another article and the other another customer, and neither is as it was exported.
        replace_all(text, "\\tZUC\\t", "\tZUX\t");  // mistyped
        text += copy;
    });
    // Expects the original with its customer and `copies` further documents, all for C00003. It is
    // called after each import, so that no step can change the original or add a copy unnoticed.
    const auto expect_original_and = [&](std::size_t copies, const std::string& said) {
        EXPECT_EQ(documents_here(), 1 + copies) << said;
        EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar) << said;
        for (const auto& document : all(DBDF::by_internal_number()))
            EXPECT_EQ(
                document[DBDF::party], document[DBDF::internal_number] == original.number() ? bar : "C00003")
                << said;
    };
    std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 0, Errori: 2"), std::string::npos) << said;
    expect_original_and(0, said);

    // Once the copy has no number it is one, whatever the other says.
    const FileSpec log = error_log();
    std::string text = contents_of(log);
    EXPECT_NE(text.find("svuota il numero interno"), std::string::npos) << text;
    // Adding 3 skips the \r, the 1 and the tab and gives the start of the number. The last head in
    // the log is that of the copy.
    const std::size_t number = text.rfind("\r1\t") + 3;
    text.erase(number, text.find('\t', number) - number);
    // Removed before the next import, so that what is read from the log later on comes from that
    // import.
    std::filesystem::remove(std::filesystem::path(log));
    std::ofstream(file, std::ios::binary) << text;
    said = take_in(DBDF::code);
    // The copy comes in, and the original is still refused for its ZUX. Taking the same sheet
    // again must find the copy known and give the same error.
    EXPECT_NE(said.find("importate: 1, Errori: 1"), std::string::npos) << said << contents_of(error_log());
    expect_original_and(1, said);
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 0, Errori: 1"), std::string::npos) << said;
    expect_original_and(1, said);

    text = contents_of(error_log());
    // With its article corrected, the original's line is what the card says, so no document is
    // added.
    replace_all(text, "\\tZUX\\t", "\tZUC\t");
    std::ofstream(file, std::ios::binary) << text;
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("Errori: 0"), std::string::npos) << said;
    expect_original_and(1, said);
}

TEST_F(ByHand, copies_with_the_code_of_their_original_are_refused)
{
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "BAR").set(DBAC::ACDE, "Primavera");
    agreement.rows.emplace_back().set(DBRQ::article, "ZUC");
    ASSERT_GT(add_card(agreement), 0);
    take_out(DBAC::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        // The first copy changes only its description and still has the code BAR, so it is
        // refused. The second is made from it, and with BAR2 it is a card of its own with
        // "Estate".
        replace_all(copy, "Primavera", "Estate");
        text += copy;
        replace_all(copy, "\tBAR\t", "\tBAR2\t");
        text += copy;
    });
    expect_taken(DBAC::code, "Errori: 1");
    EXPECT_EQ(find_record(DBAC::by_code("BAR"))[DBAC::ACDE], "Primavera");
    EXPECT_EQ(find_record(DBAC::by_code("BAR2"))[DBAC::ACDE], "Estate");
}

// At the desk a copy is a draft, too.
TEST_F(ByHand, copies_of_what_was_issued_get_a_number_of_their_own)
{
    const Document original = confirmed(draft("FT", 10, bar, {{"ZUC", 2}}));
    confirmed_order<Selling>(bar, {{"ZUC", 3}});
    // Used for an invoice and for an order: the last card is appended once more for C00003, with
    // the number and the internal number of its original.
    const auto copy_for_another = [](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "\\bC00001\\b", "C00003");
        text += copy;
    };
    take_out(DBDF::code);
    edit(copy_for_another);
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("avrà il suo"), std::string::npos);
    Document copy;
    ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], copy), 0);
    EXPECT_FALSE(copy.head[DBDF::confirmed]);
    // The log and then the sheet are taken in again while the copy is a draft. Neither may add a
    // document or confirm it, though the lines in the sheet come from an issued invoice.
    for (const auto& [log, what] : {std::pair {log_here(".msg"), "its log"}, {file, "the same sheet"}}) {
        take_in(DBDF::code, log);
        EXPECT_EQ(documents_here(), 2) << what;
        EXPECT_FALSE(record_by_id<DBDF::Stored>(copy.number())[DBDF::confirmed]) << what;
    }
    ASSERT_EQ(confirm(copy), newly_confirmed);
    // The copy has been issued since, and the old sheet must not take that back. Its number is the
    // one after the original's.
    take_in(DBDF::code);
    const auto issued = record_by_id<DBDF::Stored>(copy.number());
    EXPECT_EQ(issued[DBDF::number], original.head[DBDF::number] + 1);
    EXPECT_TRUE(issued[DBDF::confirmed]);

    take_out(DBOR::code);
    edit(copy_for_another);
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    const auto order = all(DBOR::by_internal_number()).back();
    EXPECT_EQ(order[DBOR::party], "C00003");
    // An order has the number 0 until it is confirmed, and the confirmation below shows that the
    // copy can get one.
    EXPECT_EQ(order[DBOR::number], 0);
    EXPECT_EQ(confirm_order<Selling>(order[DBOR::internal_number]), 0);
}

TEST_F(ByHand, copies_and_drafts_in_another_currency_have_its_rate_of_the_day)
{
    // Changes the rate in the table of currencies only. Documents keep the rate that was written
    // into them.
    const auto dollars_at = [](const Dec& rate) {
        auto dollar = find_record(TBVA::by_code("US"));
        dollar.set(TBVA::VAEI, rate);
        ASSERT_GE(store_record(dollar), 0);
    };
    dollars_at(Dec(105, 2));
    Document invoice = draft("FT", 10, bar, {{"ZUC", 2}});
    invoice.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, Dec(105, 2));
    ASSERT_GE(total_document(invoice), 0);
    confirmed(std::move(invoice));
    take_out(DBDF::code);
    // The rate rises from 1.05 to 1.20 between export and import. The issued invoice has to stay
    // at 1.05, while its copy is a new draft and takes 1.20.
    dollars_at(Dec(120, 2));
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "\\bC00001\\b", "C00003");
        text += copy;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    const auto documents = all(DBDF::by_internal_number());
    ASSERT_EQ(documents.size(), 2u);
    EXPECT_EQ(documents[0][DBDF::exchange_rate], Dec(105, 2));
    EXPECT_EQ(documents[1][DBDF::exchange_rate], Dec(120, 2));

    const Document draft_in_euro = saved(draft("FT", 11, hotel, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // Removes all cards from the first head up to the last, so only the draft in euro is left
        // to be edited.
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
        put_cell(text, 1, "DFVA \\ Valuta", "US");
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    // The sheet changes only the currency. The rate has to follow from the table, and the log asks
    // whether prices should be recalculated.
    EXPECT_EQ(record_by_id<DBDF::Stored>(draft_in_euro.number())[DBDF::exchange_rate], Dec(120, 2));
    EXPECT_NE(contents_of(log_here(".msg")).find("Vuoi ricalcolare prezzi"), std::string::npos);
}

// For a new card the program asks to empty its internal number; somebody has emptied the mark, too.
TEST_F(ByHand, copies_of_what_was_issued_are_drafts_though_nothing_tells_their_original)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([this](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        // Empties the internal number, and further down the mark. Only what the lines say is left
        // to show that the invoice was issued.
        copy.erase(2, copy.find('\t', 2) - 2);
        replace_all(copy, "\\bC00001\\b", "C00003");
        replace_all(copy, mark_column, "");
        text += copy;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    // Without number and mark the copy must still be recognised when the same sheet comes again,
    // or each import would add another.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    const auto copy = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(copy[DBDF::name], find_record(DBCF::by_code("C00003"))[DBCF::CFDE]);
    EXPECT_FALSE(copy[DBDF::confirmed]);
    EXPECT_EQ(documents_here(), 2);
}

// Whoever empties both numbers wants a new one, and without its day one of today: there is nothing to tell
// him.
TEST_F(ByHand, copies_without_their_number_come_without_a_warning)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    confirmed(draft("FT", 10, hotel, {{"ZUC", 2}}));
    // Two originals, with and without marks, make four rounds. Each adds one document to the two
    // stored above, so the count runs from 3 to 6.
    for (std::size_t documents = 3; const char* original : {"C00001", "C00002"})
        for (const bool has_mark : {true, false}) {
            take_out(DBDF::code);
            edit([&](std::string& text) {
                // Finds the customer's code first and then the head before it, which gives the
                // card of that customer. Copies have C00003, so later exports still lead to the
                // original.
                const std::size_t first = text.rfind("\r1\t", text.find(original)) + 1;
                std::string copy = text.substr(first, text.find("\r1\t", first) - first + 1);
                // Empties the internal number and the second number behind FT, and keeps the cell
                // between them as $1.
                replace_all(copy, "^1\t\\d+\tFT\t(\\d*)\t\\d+\t", "1\t\tFT\t$1\t\t");
                replace_all(copy, original, "C00003");
                // The date is emptied only in the rounds with a mark, so these get the proposed
                // day, and the others keep 10 March.
                if (has_mark)
                    replace_all(copy, "\t100326\tC00003", "\t\tC00003");
                text += has_mark ? copy : without_marks(copy);
            });
            const std::string said = take_in(DBDF::code);
            EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos)
                << original << has_mark << said << contents_of(log_here(".msg")) << contents_of(error_log());
            EXPECT_EQ(documents_here(), documents++);
            const auto copy = all(DBDF::by_internal_number()).back();
            EXPECT_FALSE(copy[DBDF::confirmed]);
            EXPECT_EQ(copy[DBDF::date], has_mark ? rules::proposed_day() : march(10));
        }
}

TEST_F(ByHand, copies_of_drafts_are_their_own_customers_though_nothing_tells_their_original)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}}));
    saved(draft("FT", 10, hotel, {{"MAC", 2}}));
    take_out(DBDF::code);
    edit([this](std::string& text) {
        const std::size_t first = text.find("\r1\t") + 1;
        std::string copy = text.substr(first, text.find("\r1\t", first) - first + 1);
        copy.erase(2, copy.find('\t', 2) - 2);
        replace_all(copy, "\\bC00001\\b", "C00003");
        replace_all(copy, mark_column, "");
        // The first card's copy goes above all others for C00003 and, changed once more, to the
        // end for C00002. Neither place may decide whose name it gets.
        text.insert(first, copy);  // above them, and below
        replace_all(copy, "\\bC00003\\b", "C00002");
        text += copy;
    });
    for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 0"}) {
        expect_taken(DBDF::code, outcome);
        ASSERT_EQ(documents_here(), 4);
    }
    // The originals are checked along with the copies: none of the four may have the name, VAT
    // number or payment of another customer.
    for (const auto& document : all(DBDF::by_internal_number())) {
        const auto customer = find_record(DBCF::by_code(document[DBDF::party]));
        EXPECT_EQ(document[DBDF::name], customer[DBCF::CFDE]);
        EXPECT_EQ(document[DBDF::vat_number], customer[DBCF::CFPI]);
        EXPECT_EQ(document[DBDF::payment], customer[DBCF::CFpg]);
    }
}

TEST_F(ByHand, copies_of_orders_have_their_customers_name_where_somebody_has_emptied_it)
{
    confirmed_order<Selling>(hotel, {{"ZUC", 3}});
    take_out(DBOR::code);
    edit([](std::string& text) {
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
        // Saved before any cell is changed, since it is put back above the copy as the untouched
        // original.
        const std::string original = text.substr(text.find("\r1\t") + 1);
        put_cell(text, 1, "ORCF \\ Cliente", "C00003");
        // Number, internal number, name and destination are all emptied, so only the new
        // customer's code can supply them.
        for (const char* const column :
            {"Numero interno", "ORNP \\ Numero", "ORDY \\ Ragione sociale", "ORKD \\ Destinazione"})
            put_cell(text, 1, column, "");
        text.insert(text.find("\r1\t") + 1, original);
    });
    change(DBOR::by_internal_number(2), [](auto& order) { order.set(DBOR::number, 2); });
    const std::size_t before = all(DBOR::by_internal_number()).size();
    for (const char* outcome : {"importate: 1, Errori: 0", "importate: 0, Errori: 0"}) {
        expect_taken(DBOR::code, outcome);
        // The second import has to recognise the copy although its line in the sheet still has the
        // empty cells.
        ASSERT_EQ(all(DBOR::by_internal_number()).size(), before + 1);
    }
    const auto copy = all(DBOR::by_internal_number()).back();
    EXPECT_EQ(copy[DBOR::party], "C00003");
    EXPECT_EQ(copy[DBOR::name], find_record(DBCF::by_code("C00003"))[DBCF::CFDE]);
    // The destination follows the customer of the copy and not that of the original.
    EXPECT_EQ(copy[DBOR::destination], "C00003");
}

}
