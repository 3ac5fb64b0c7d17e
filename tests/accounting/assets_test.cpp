/*
 * Follows asset cards from purchase to disposal: their numbers, their depreciation, what journal
 * entries make of them, and the register and list that are printed. Cards are stored directly with
 * bought, typed in a Sheet, or made from an entry: proposed gives lines, the test fills them in as
 * a person would, and pn2ce_write applies them. Proposing again for the same entry gives what it
 * made, ready to be revised. Results are mostly read back from the archive, and fixed numbers such
 * as 1260001 need a test to start without assets.
 */
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "norvo/accounting/assets/asset_prints.h"
#include "norvo/accounting/assets/entry_assets.h"
#include "norvo/cards/rows.h"
#include "norvo/session/company_records.h"
#include "norvo/session/configuration.h"
#include "norvo/session/program_options.h"
#include "records/TBCB.h"
#include "tests/accounting/ledger_fixture.h"
#include "tests/prints/printed.h"

using namespace norvo;

namespace {

// The helpers default to 2026, the year that the tests treat as the current one. A movement of
// another year has to say so, and whether it may still change then depends on its year being open.
class Assets : public Ledger {
protected:
    // Lines on this account are proposed as assets, while those on `purchases` are not.
    static constexpr const char* vehicles = "02.01.006";

    // Dated 31 December of its year. Without rates, a depreciation stands for one that was booked
    // by its amount. An amount of "0" with a rate is for rows of a sheet, where typed() then works
    // the amount out.
    static AssetMovement movement(
        int kind, std::string_view amount, rules::DepreciationRates rates = {}, int year = 2026)
    {
        AssetMovement made;
        made.set(DBRC::date, Kt2ToDate(year, 12, 31)).set(DBRC::kind, kind);
        made.set(DBRC::amount, rules::in_both(euro(amount))).set(DBRC::ordinary_rate, rates.ordinary);
        return made.set(DBRC::anticipated_rate, rates.anticipated)
            .set(DBRC::accelerated_rate, rates.accelerated);
    }
    // Of 10.000,00, with a fiscal rate of 20: a year must take 10.
    static std::int32_t bought(std::string_view name, std::vector<AssetMovement> movements = {},
        int year = 2026, int state = lces::in_use, std::string_view category = "AM")
    {
        Asset asset;
        asset.head.set(DBCE::description, name)
            .set(DBCE::bought_on, Kt2ToDate(year, 3, 3))
            .set(DBCE::state, state);
        asset.head.set(DBCE::cost, rules::in_both(10000)).set(DBCE::depreciable, rules::in_both(10000));
        asset.head.set(DBCE::fiscal_rate, 20).set(DBCE::category, category);
        asset.rows = std::move(movements);
        // Tests read figures from the head that nobody sets here, such as not_taken. They follow
        // from the rows, so the rows must be in place before this call, and the call comes before
        // the card is stored.
        update_one_cespite(asset);
        return add_card(asset).code;
    }
    static Asset read(std::int32_t number)
    {
        Asset asset;
        EXPECT_GE(read_card(number, asset), 0);
        return asset;
    }
    static AssetProposal proposed(const JournalEntry& entry, AssetWork work)
    {
        AssetProposal proposal;
        EXPECT_GE(propose_assets(entry, work, proposal), 0);
        return proposal;
    }
    // Adds a movement to an asset that exists already. The line's other fields keep their
    // defaults, so it doesn't point at an earlier movement of the entry.
    static AssetLine increase(std::int32_t asset, int amount)
    {
        return {.amount = rules::in_both(amount), .asset = asset, .kind = lcem::increase};
    }
};

}

TEST_F(Assets, are_numbered_within_the_year_of_their_purchase)
{
    // The number is the year less 1900, times 10000, plus a counter that starts at 1: 2026 gives
    // 126 * 10000 + 1, and 1999 gives 99 * 10000 + 1.
    EXPECT_EQ(bought("A"), 1260001);
    EXPECT_EQ(bought("B", {}, 1999), 990001);
    // Asking for the next number doesn't use it up: the asset bought next still gets 990002.
    EXPECT_EQ(NextCENum(Kt2ToDate(1999, 1, 1)), 990002);
    EXPECT_EQ(bought("C", {}, 1999), 990002);
    EXPECT_EQ(bought("D", {}, 2027), 1270001);
    // Without a date the current year counts, not the highest number so far, which is the one of
    // 2027.
    EXPECT_EQ(NextCENum(0), 1260002);
    EXPECT_EQ(bought("E"), 1260002);
}

TEST_F(Assets, that_would_lose_more_than_their_value_are_asked_about)
{
    for (const auto& [percentage, answer] : {std::pair(49, 0), std::pair(51, warning::asset_below_zero)}) {
        // The percentage of 10.000,00 as an amount: 49 gives 4900, and two years of it 9800, which
        // the asset can bear. 51 gives 5100, and two years of it 10200, more than its value.
        const std::string amount = std::to_string(100 * percentage);
        OpenCard card(archive(DBCE::code));
        ASSERT_GE(card.show(bought("Tornio",
                      {movement(lcem::depreciation, amount, {percentage}),
                          movement(lcem::depreciation, amount, {percentage}, 2027)})),
            0);
        ASSERT_GE(card.edit(), 0);
        EXPECT_EQ(card.check(), answer) << percentage;
    }
}

TEST_F(Assets, the_card_depreciates_the_deductible_part)
{
    // The category makes 80% of the cost depreciable, so 12000 becomes 9600. The stored category
    // must be changed before the sheet takes it up.
    auto category = find_record(TBCB::by_code("AM"));
    ASSERT_GE(store_record(category.set(TBCB::CBde, 80), category.id), 0);
    Sheet sheet(archive(DBCE::code));
    sheet.card.start_new();
    CardLogic& card = sheet.fields();
    sheet.type(DBCE::description, "Furgone");
    sheet.type(DBCE::category, "AM");
    card.set(DBCE::cost, rules::in_both(12000));
    // set puts the value in without what follows from typing it, so the card is told of the
    // change. Only then is the depreciable part worked out from the cost.
    sheet.card.field_changed(DBCE::cost.id);
    for (const int rate : {10, 20}) {
        Row& row = card.rows().add();
        row.assign(movement(lcem::depreciation, "0", {rate}).bytes());
        // Works out the amount from the rate: 10% of 9600 is 960, and 20% is 1920.
        row.typed(DBRC::ordinary_rate);
    }
    ASSERT_EQ(sheet.card.check(), 0);
    // What remains is 9600 - 960 - 1920 = 6720; the 2400 that aren't deductible stay out of it.
    EXPECT_EQ(shown(card[DBCE::FM03::CERE].euro), "6720.00");
    const Asset stored = read(sheet.card.save().code);
    EXPECT_EQ(shown(stored.head[DBCE::updated].euro), "9600.00");
    EXPECT_EQ(shown(stored.rows.at(0)[DBRC::amount].euro), "960.00");
    EXPECT_EQ(shown(stored.head[DBCE::depreciated].euro), "2880.00");
    EXPECT_EQ(stored.head[DBCE::first_year], 2026);
}

TEST_F(Assets, a_year_is_depreciated_by_what_the_asset_was_worth_then)
{
    Sheet sheet(archive(DBCE::code));
    sheet.edit(
        bought("Furgone", {movement(lcem::depreciation, "2000", {20}), movement(lcem::purchase, "1000")}));
    // Rows of a sheet count from 1, those of a stored card from 0. This is the depreciation, which
    // stands before the purchase of 1000, so its 10% is of 10000 alone.
    Row& corrected = sheet.fields().rows()[1];
    corrected.set(DBRC::ordinary_rate, 10);
    corrected.typed(DBRC::ordinary_rate);
    EXPECT_EQ(shown(corrected[DBRC::amount].euro), "1000.00");
    // Added after the purchase, this one is reckoned on 10000 + 1000, which makes 1100.
    Row& next = sheet.fields().rows().add();
    next.assign(movement(lcem::depreciation, "0", {10}).bytes());
    next.typed(DBRC::ordinary_rate);
    EXPECT_EQ(shown(next[DBRC::amount].euro), "1100.00");
}

TEST_F(Assets, a_new_category_depreciates_the_whole_value_until_another_part_is_typed)
{
    Sheet sheet(archive(TBCB::code));
    sheet.card.start_new();
    sheet.type(TBCB::CBCD, "XX");
    sheet.type(TBCB::CBDE, "Macchine speciali");
    // Nothing is typed for the deductible part. That the new category counts as a whole one shows
    // only at the end, where an asset of 12000 is depreciable for all its 12000.
    ASSERT_EQ(sheet.card.check(), 0);
    ASSERT_TRUE(sheet.card.save().ok());
    const JournalEntry entry = written(invoice("FA", supplier, "7", {line(vehicles, "12000", "22")}));
    AssetProposal proposal = proposed(entry, AssetWork::cards);
    proposal.lines.at(0).category = "XX";
    EXPECT_TRUE(pn2ce_write(entry, AssetWork::cards, proposal.lines).failures.empty());
    EXPECT_EQ(shown(read(1260001).head[DBCE::depreciable].euro), "12000.00");
}

TEST_F(Assets, a_corrected_category_proposes_its_own_part_and_its_years_follow)
{
    // AM proposes the whole cost and AV 20% of it: 12000 * 20% = 2400. A part that was typed,
    // 9000, isn't replaced when the category changes.
    for (const auto& [typed, expected] : {std::pair("", "2400.00"), std::pair("9000", "9000.00")}) {
        Sheet sheet(archive(DBCE::code));
        sheet.card.start_new();
        sheet.type(DBCE::category, "AM");
        sheet.fields().set(DBCE::cost, rules::in_both(12000));
        sheet.card.field_changed(DBCE::cost.id);
        EXPECT_EQ(shown(sheet.fields()[DBCE::depreciable].euro), "12000.00");
        if (*typed) {
            sheet.fields().set(DBCE::depreciable, rules::in_both(euro(typed)));
            sheet.card.field_changed(DBCE::depreciable.id);
        }
        Row& first = sheet.fields().rows().add();
        first.assign(movement(lcem::depreciation, "0", {10}).bytes());
        first.typed(DBRC::ordinary_rate);
        // typed() isn't called for this row, and 500 isn't 10% of the depreciable value, which
        // would be 1200 or 900. So it counts as an amount of the user's own and must outlast the
        // change of category.
        sheet.fields().rows().add().assign(movement(lcem::depreciation, "500", {10}).bytes());
        sheet.type(DBCE::category, "AV");
        EXPECT_EQ(shown(sheet.fields()[DBCE::depreciable].euro), expected);
        // The first row follows its rate: 240 when the value has become 2400, or 900 when 9000 was
        // typed.
        EXPECT_EQ(first[DBRC::amount], rules::percent(10, sheet.fields()[DBCE::depreciable]));
        EXPECT_EQ(shown(sheet.fields().rows()[2][DBRC::amount].euro), "500.00") << "it was typed";
    }
}

TEST_F(Assets, a_corrected_card_leaves_the_depreciation_of_closed_years)
{
    // Gives a correction that puts 9000 into the field. The field is captured by reference, which
    // holds because the ones passed here are constants of the records and outlive the call.
    const auto worth = [](const auto& field) {
        return [&field](Sheet& sheet) {
            sheet.fields().set(field, rules::in_both(9000));
            sheet.card.field_changed(field.id);
        };
    };
    // Only the row of 2026 may follow, at 20%: category AV leaves 2000 of the 10000 depreciable,
    // so 400; a value or a cost of 9000 gives 1800.
    const std::pair<std::function<void(Sheet&)>, const char*> cases[]
        = {{[](Sheet& sheet) { sheet.type(DBCE::category, "AV"); }, "400.00"},
            {worth(DBCE::depreciable), "1800.00"}, {worth(DBCE::cost), "1800.00"}};
    for (const auto& [correct, open_year] : cases) {
        Sheet sheet(archive(DBCE::code));
        ASSERT_GE(sheet.card.show(bought("Furgone",
                      {movement(lcem::depreciation, "1000", {10}, 2024),
                          movement(lcem::depreciation, "2000", {20}, 2025),
                          movement(lcem::depreciation, "2000", {20}, 2026)},
                      2024)),
            0);
        ASSERT_GE(sheet.card.edit(), 0);
        correct(sheet);
        const Asset stored = read(sheet.card.save().code);
        ASSERT_EQ(stored.rows.size(), 3u);
        EXPECT_EQ(shown(stored.rows[0][DBRC::amount].euro), "1000.00") << open_year;
        // This too was 20% of the old value, so it would become 400 or 1800 if 2025 were still
        // open.
        EXPECT_EQ(shown(stored.rows[1][DBRC::amount].euro), "2000.00") << open_year;
        EXPECT_EQ(shown(stored.rows[2][DBRC::amount].euro), open_year);
    }
}

TEST_F(Assets, last_year_follows_until_it_is_closed)
{
    for (const bool is_open : {true, false}) {
        // The status is written before the card is opened and corrected, since it decides whether
        // the row of 2025 follows: open, it becomes 20% of 9000 = 1800; closed, it stays at 2000.
        ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::previous_year_open, is_open)), 0);
        Sheet sheet(archive(DBCE::code));
        ASSERT_GE(
            sheet.card.show(bought("Furgone", {movement(lcem::depreciation, "2000", {20}, 2025)}, 2025)), 0);
        ASSERT_GE(sheet.card.edit(), 0);
        sheet.fields().set(DBCE::depreciable, rules::in_both(9000));
        sheet.card.field_changed(DBCE::depreciable.id);
        EXPECT_EQ(shown(sheet.fields().rows()[1][DBRC::amount].euro), is_open ? "1800.00" : "2000.00");
    }
}

TEST_F(Assets, an_entry_makes_cards_and_revises_them)
{
    const JournalEntry entry = written(invoice("FA", supplier, "7",
        {line(vehicles, "1000", "22"), line(purchases, "5", "22"), line(vehicles, "300", "22"),
            line(vehicles, "1", "22")}));
    AssetProposal proposal = proposed(entry, AssetWork::cards);
    // Three of the four lines, since the 5 on `purchases` is no asset.
    ASSERT_EQ(proposal.lines.size(), 3u);
    proposal.lines[0].category = "??";
    // One unknown category is enough to stop the whole write: the entry isn't marked as having
    // made assets either. The failure is that line's alone, though the other two have no category
    // filled in yet.
    EXPECT_EQ(pn2ce_write(entry, AssetWork::cards, proposal.lines).failures.size(), 1u);
    EXPECT_FALSE(find_record(DBPN::by_number(entry.number()))[DBPN::made_assets]) << "nothing was written";

    // The third line stays as it was proposed, and no card comes of it: the revision below has two
    // lines.
    proposal.lines[0].category = "AV";
    proposal.lines[1].category = "AM";
    EXPECT_TRUE(pn2ce_write(entry, AssetWork::cards, proposal.lines).failures.empty());
    EXPECT_TRUE(find_record(DBPN::by_number(entry.number()))[DBPN::made_assets]);
    const auto car = read(1260001).head;
    // Category AV leaves 20% of the 1000 depreciable, hence 200; the 7 is the number of the
    // invoice.
    EXPECT_EQ(shown(car[DBCE::updated].euro) + " " + car[DBCE::document], "200.00 7");
    EXPECT_EQ(car[DBCE::protocol], 1);

    proposal = proposed(entry, AssetWork::cards);
    ASSERT_TRUE(proposal.is_revision && proposal.lines.size() == 2);
    // The total is still that of the entry, 1000 + 300 + 1, with the line that made no card.
    EXPECT_EQ(shown(proposal.total.euro), "1301.00");
    proposal.lines[0].action = lcea::remove;
    proposal.lines[1].amount = rules::in_both(400);
    EXPECT_TRUE(pn2ce_write(entry, AssetWork::cards, proposal.lines).failures.empty());
    EXPECT_FALSE(has_record(DBCE::by_number(1260001)));
    EXPECT_EQ(shown(read(1260002).head[DBCE::updated].euro), "400.00");
}

TEST_F(Assets, one_that_was_depreciated_is_not_removed_by_the_entry_that_made_it)
{
    const JournalEntry entry = written(invoice("FA", supplier, "7", {line(vehicles, "200", "22")}));
    auto lines = proposed(entry, AssetWork::cards).lines;
    lines.at(0).category = "AM";
    pn2ce_write(entry, AssetWork::cards, lines);
    // Proposed again, the lines name the card that was made, which the first proposal couldn't
    // know.
    lines = proposed(entry, AssetWork::cards).lines;
    const std::int32_t van = lines.at(0).asset;
    // The comma between the template arguments would split the macro's argument, hence the second
    // pair of parentheses. The movement added here is an increase: it needn't be a depreciation
    // for the removal to be refused.
    ASSERT_TRUE((change_card<DBCE::Stored, DBRC::Stored>(van, [](Asset& asset) {
        asset.rows.push_back(movement(lcem::increase, "10"));
        return 0;
    }).ok()));
    lines[0].action = lcea::remove;
    EXPECT_EQ(pn2ce_write(entry, AssetWork::cards, lines).failures.at(0).why, refusal::asset_has_moved);
    EXPECT_EQ(read(van).rows.size(), 1u);
}

TEST_F(Assets, each_type_of_entry_proposes_its_own_amounts)
{
    const std::pair<int, const char*> cases[]
        = {{DBPN::invoice, "100.00"}, {DBPN::intra_eu, "100.00"}, {DBPN::takings, "122.00"}};
    JournalEntry entry
        = invoice("FA", supplier, "7", {line(vehicles, "100", "22"), line(purchases, "5", "22")});
    // The entry is never written, so it is given a number by hand.
    entry.head.set(DBPN::number, 99);
    // Takings are proposed with their VAT, 100 + 22, and the others without it. The 5 on
    // `purchases` is in none of the totals.
    for (const auto& [type, total] : cases) {
        entry.head.set(DBPN::type, type);
        EXPECT_EQ(shown(proposed(entry, AssetWork::cards).total.euro), total);
    }
    entry.head.set(DBPN::type, DBPN::apportioned_takings);
    EXPECT_TRUE(proposed(entry, AssetWork::cards).lines.empty());
}

TEST_F(Assets, what_goes_back_to_its_supplier_is_proposed_as_a_decrease)
{
    const JournalEntry note = written(invoice("NCA", supplier, "8", {line(vehicles, "1000", "22")}));
    // A credit note from a supplier gives the same kind of line as an invoice, but the amount
    // stays above 0: the kind alone says that it is taken off.
    const AssetProposal proposal = proposed(note, AssetWork::movements);
    ASSERT_EQ(proposal.lines.size(), 1u);
    EXPECT_EQ(proposal.lines[0].kind, lcem::decrease);
    EXPECT_EQ(shown(proposal.lines[0].amount.euro), "1000.00");
}

TEST_F(Assets, one_that_is_sold_whole_is_out_of_use_until_its_entry_is_taken_back)
{
    const std::int32_t van = bought("Furgone");
    JournalEntry sale = written(invoice("FV", customer, "8", {line(vehicles, "11000", "22")}));
    std::vector<AssetLine> lines = proposed(sale, AssetWork::movements).lines;
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0].kind, lcem::sale);
    // The entry can't tell which asset was sold, so the line is given it, as a person would choose
    // it.
    lines[0].asset = van;
    EXPECT_TRUE(may_take_all(lines[0]));
    // The answer is the number of the asset that would go below zero, or 0 for none. 11000 are
    // more than the 10000 of the asset, which is in order only when the sale takes all of it.
    EXPECT_EQ(asset_taken_below_zero(sale, lines), van) << "a part of it, for more than all of it is worth";
    lines[0].takes_all = true;
    EXPECT_EQ(asset_taken_below_zero(sale, lines), 0);
    EXPECT_TRUE(pn2ce_write(sale, AssetWork::movements, lines).failures.empty());
    EXPECT_EQ(read(van).head[DBCE::state], lces::sold);
    EXPECT_EQ(read(van).head[DBCE::disposed_on], sale.head[DBPN::date]);

    // Making the movements has changed the stored entry, so it is read again before it is
    // corrected. Writing it with a new date moves the date of disposal along, without the lines
    // being confirmed again.
    ASSERT_TRUE(read_entry(sale.number(), sale).ok());
    sale.head.set(DBPN::date, march(20)).set(DBPN::document_date, march(20));
    written(sale);
    EXPECT_EQ(read(van).head[DBCE::disposed_on], march(20));
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, sale.number()).ok());
    // Deleting the entry takes its sale back: the state returns and the date is cleared.
    EXPECT_EQ(read(van).head[DBCE::state], lces::in_use);
    EXPECT_TRUE(read(van).head.blank(DBCE::disposed_on));
}

TEST_F(Assets, a_revision_hits_the_movements_that_it_means)
{
    // This movement belongs to no entry. It stands before those of the entry, so that a revision
    // which mistook places would hit it.
    const std::int32_t van = bought("Furgone", {movement(lcem::increase, "1")});
    const JournalEntry entry = written(transfer("GIRO", vehicles, "02.01.005", "", "60"));
    EXPECT_EQ(proposed(entry, AssetWork::movements).lines.at(0).account, "02.01.005");
    pn2ce_write(entry, AssetWork::movements, {increase(van, 10), increase(van, 20), increase(van, 30)});

    auto lines = proposed(entry, AssetWork::movements).lines;
    ASSERT_EQ(lines.size(), 3u);
    // Two removals and a change in one go: taking the first away shifts those behind it, and yet
    // the third must be the one to change. What is left is 10000 + 1 + 35 = 10036.
    lines[0].action = lines[1].action = lcea::remove;
    lines[2].amount = rules::in_both(35);
    EXPECT_TRUE(pn2ce_write(entry, AssetWork::movements, lines).failures.empty());
    EXPECT_EQ(shown(read(van).head[DBCE::updated].euro), "10036.00");

    // This line still says remove. With a place that was set by hand it is refused, instead of
    // taking another movement away.
    lines[0].position = 2;
    EXPECT_EQ(pn2ce_write(entry, AssetWork::movements, {lines[0]}).failures.at(0).why, outside_range)
        << "not its own";
}

TEST_F(Assets, what_is_corrected_in_the_window_of_an_entry_takes_later_depreciation_along)
{
    const JournalEntry purchase = written(invoice("FA", supplier, "7", {line(vehicles, "10000", "22")}));
    auto lines = proposed(purchase, AssetWork::cards).lines;
    lines.at(0).category = "AM";
    pn2ce_write(purchase, AssetWork::cards, lines);
    const std::int32_t van = proposed(purchase, AssetWork::cards).lines.at(0).asset;
    const JournalEntry rack = written(transfer("GIRO", vehicles, bank, "", "1000"));
    pn2ce_write(rack, AssetWork::movements, {increase(van, 1000)});
    ASSERT_TRUE((change_card<DBCE::Stored, DBRC::Stored>(van, [](Asset& asset) {
        // 20% of 10000 + 1000 is 2200, so this one follows its rate. The next has the same rate,
        // but 500 isn't what the rate gives, so it is left alone.
        asset.rows.push_back(movement(lcem::depreciation, "2200", {20}));
        asset.rows.push_back(movement(lcem::depreciation, "500", {20}));
        return 0;
    }).ok()));
    // The cases build on one another. The card is worth 9000 + 1000, then 9000 + 500, then 9000
    // alone, and 20% of these makes 2000, 1900 and 1800.
    const struct {
        const JournalEntry& entry;
        AssetWork work;
        int action;
        int amount;
        const char* depreciation;
    } cases[] = {{purchase, AssetWork::cards, lcea::change, 9000, "2000.00"},
        {rack, AssetWork::movements, lcea::change, 500, "1900.00"},
        {rack, AssetWork::movements, lcea::remove, 500, "1800.00"}};
    for (const auto& c : cases) {
        auto made = proposed(c.entry, c.work).lines;
        made.at(0).action = c.action;
        made[0].amount = rules::in_both(c.amount);
        EXPECT_TRUE(pn2ce_write(c.entry, c.work, made).failures.empty());
        const Asset now = read(van);
        // Counted from the end, since the last case removes the increase that stands before the
        // two depreciations.
        EXPECT_EQ(shown(now.rows.end()[-2][DBRC::amount].euro), c.depreciation);
        EXPECT_EQ(shown(now.rows.back()[DBRC::amount].euro), "500.00") << "it was typed";
    }
}

TEST_F(Assets, a_corrected_entry_leaves_the_depreciation_of_closed_years)
{
    JournalEntry purchase = written(invoice("FA", supplier, "7", {line(vehicles, "10000", "22")}));
    auto lines = proposed(purchase, AssetWork::cards).lines;
    lines.at(0).category = "AM";
    pn2ce_write(purchase, AssetWork::cards, lines);
    const std::int32_t van = proposed(purchase, AssetWork::cards).lines.at(0).asset;
    ASSERT_TRUE((change_card<DBCE::Stored, DBRC::Stored>(van, [](Asset& asset) {
        // 10% and 20% of 10000. Both would follow their rates, but 2025 is closed, so only the
        // second may.
        asset.rows.push_back(movement(lcem::depreciation, "1000", {10}, 2025));
        asset.rows.push_back(movement(lcem::depreciation, "2000", {20}));
        return 0;
    }).ok()));
    const auto years = [van] {
        const Asset now = read(van);
        return shown(now.rows.at(0)[DBRC::amount].euro) + " " + shown(now.rows.at(1)[DBRC::amount].euro);
    };

    ASSERT_TRUE(read_entry(purchase.number(), purchase).ok());
    // Correcting the entry is enough for its card to follow, with no lines confirmed: 20% of 9000
    // is 1800. Below, the same is done through the lines, with 8000 and so 1600.
    purchase.vat_rows = {line(vehicles, "9000", "22")};
    written(purchase);
    EXPECT_EQ(years(), "1000.00 1800.00");
    lines = proposed(purchase, AssetWork::cards).lines;
    lines.at(0).amount = rules::in_both(8000);
    EXPECT_TRUE(pn2ce_write(purchase, AssetWork::cards, lines).failures.empty());
    EXPECT_EQ(years(), "1000.00 1600.00") << "in its window";
}

TEST_F(Assets, what_a_colleague_has_done_while_the_window_was_open_counts)
{
    const auto bought_van = [](const char* document) {
        return written(invoice("FA", supplier, document, {line(vehicles, "300", "22")})).number();
    };
    const auto seen = [](std::int32_t number) {
        JournalEntry entry;
        EXPECT_TRUE(read_entry(number, entry).ok());
        return proposed(entry, AssetWork::cards);
    };
    // write_as_proposed is given the proposal that the person saw as well as the answers, and
    // gives nothing when that proposal no longer holds.
    const auto confirm = [](std::int32_t entry, const AssetProposal& proposal) {
        auto lines = proposal.lines;
        lines.at(0).category = "AM";
        return write_as_proposed(entry, AssetWork::cards, proposal, lines).has_value();
    };
    const std::int32_t answered = bought_van("7");
    const AssetProposal proposal = seen(answered);
    EXPECT_TRUE(confirm(answered, proposal));
    // The old proposal would make the asset a second time. Seen afresh, the same entry gives a
    // revision, which can be confirmed.
    EXPECT_FALSE(confirm(answered, proposal)) << "its asset is there already";
    EXPECT_TRUE(confirm(answered, seen(answered)));

    // The entry goes while its proposal is still open: confirming must neither succeed nor leave a
    // card that names the deleted entry.
    const std::int32_t deleted = bought_van("8");
    const AssetProposal of_deleted = seen(deleted);
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, deleted).ok());
    EXPECT_FALSE(confirm(deleted, of_deleted));
    EXPECT_FALSE(has_record(DBCE::by_entry(deleted)));
}

TEST_F(Assets, a_card_that_is_being_changed_keeps_what_the_journal_does_meanwhile)
{
    const std::int32_t van = bought("Furgone");
    const JournalEntry entry = written(transfer("GIRO", vehicles, bank, "", "10"));
    pn2ce_write(entry, AssetWork::movements, {increase(van, 10)});
    Sheet sheet(archive(DBCE::code));
    // The card is open for changes from here on, with the increase of 10 in it, while the entry
    // removes that one and adds 70.
    sheet.edit(van);
    auto lines = proposed(entry, AssetWork::movements).lines;
    lines[0].action = lcea::remove;
    lines.push_back(increase(van, 70));
    ASSERT_TRUE(pn2ce_write(entry, AssetWork::movements, lines).failures.empty());
    ASSERT_EQ(sheet.card.check(), 0);
    ASSERT_GT(sheet.card.save(), 0);
    // 10000 + 70: saving the card has neither brought the 10 back nor lost the 70.
    EXPECT_EQ(shown(read(van).head[DBCE::updated].euro), "10070.00");

    ASSERT_GE(sheet.card.show(van), 0);
    sheet.card.start_copy();
    // The movements of a copy no longer name the entry, so that a revision of it can't reach into
    // the copy.
    EXPECT_EQ(read(sheet.card.save().code).rows.at(0)[DBRC::entry], 0);
}

TEST_F(Assets, a_depreciation_booked_by_its_amount_has_taken_its_part)
{
    // The year must take 10% of 10000, which is 1000. What falls short of it is not taken: 700
    // leaves 300, and 0 leaves all 1000. Beyond it, as with 1500, nothing is left rather than an
    // amount below 0.
    const struct {
        const char* amount;
        const char* not_taken;
    } cases[] = {{"1000", "0.00"}, {"1500", "0.00"}, {"700", "300.00"}, {"0", "1000.00"}};
    for (const auto& c : cases) {
        const Asset asset = read(bought("Muletto", {movement(lcem::depreciation, c.amount)}));
        EXPECT_EQ(shown(asset.head[DBCE::not_taken].euro), c.not_taken) << c.amount;
    }
}

TEST_F(Assets, the_last_year_of_depreciation_loses_no_more_than_there_is_left)
{
    // After 9750 only 250 are left, so this is what the year must take and not the usual 1000.
    // Taking 200 leaves 50, not 800.
    for (const auto& [amount, not_taken] : {std::pair("250", "0.00"), std::pair("200", "50.00")}) {
        const Asset asset = read(bought("Pressa",
            {movement(lcem::plain_depreciation, "9750", {}, 2025), movement(lcem::depreciation, amount)}));
        EXPECT_EQ(shown(asset.head[DBCE::not_taken].euro), not_taken) << amount;
    }
}

TEST_F(Assets, the_register_splits_a_depreciation_and_shows_what_was_not_taken)
{
    bought("Furgone",
        {movement(lcem::depreciation, "100", {10, 10, 10}), movement(lcem::fund_used, "1000"),
            movement(lcem::depreciation, "450", {5})});
    bought("Vecchio", {movement(lcem::sale, "10000", {}, 2025)}, 2020, lces::sold);
    {
        // The block ends this Printed before the next one starts to gather pages.
        Printed printed;
        ASSERT_GE(list_beamm({}), 0);
        EXPECT_TRUE(printed.has_line({"Anticipato", "10,00", "33,33", "10.000,00", "66,66"}))
            << printed.text();
        EXPECT_TRUE(printed.has_line({"Accelerato", "33,34", "100,00", "9.900,00"}));
        EXPECT_TRUE(printed.has_line({"Utilizzo del fondo", "1.000,00", "9.000,00", "100,00", "9.900,00"}));
        EXPECT_TRUE(printed.has_line({"5,00", "450,00", "9.000,00", "550,00", "9.000,00", "5,00", "450,00"}));
        EXPECT_EQ(printed.pages.size(), 1u);
    }
    Printed printed;
    // The asset sold in 2025 is left out by default and adds a page of its own when it is asked
    // for.
    BEAM::Options wanted;
    wanted.long_gone = true;
    ASSERT_GE(list_beamm(wanted), 0);
    EXPECT_EQ(printed.pages.size(), 2u);
}

TEST_F(Assets, the_register_of_last_year_has_what_was_sold_then_alone)
{
    bought("Muletto", {movement(lcem::sale, "5000", {}, 2025)}, 2020, lces::sold);
    bought("Vecchio", {movement(lcem::sale, "5000", {}, 2023)}, 2020, lces::sold);
    // A copy of the settings is changed and put in their place, so that last year starts in 2025
    // and the sale of 2023 lies before it.
    rules::Settings settings = rules::settings();
    settings.previous_year.start = Kt2ToDate(2025, 1, 1);
    xx_do_local_set(settings);
    for (const bool is_open : {true, false}) {
        ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::previous_year_open, is_open)), 0);
        Printed printed;
        AssetRegisterPanel panel;
        // The flag must be written before this call, which sets the options up. The sale of 2025
        // is printed only while that year is open, the one of 2023 in neither case.
        panel.prepare();
        EXPECT_GE(panel.run(panel.options), 0);
        EXPECT_EQ(printed.text().find("Muletto") != std::string::npos, is_open);
        EXPECT_EQ(printed.text().find("Vecchio"), std::string::npos);
    }
}

TEST_F(Assets, the_register_goes_on_from_a_page_that_was_agreed_to)
{
    bought("Furgone");
    bought("Camion");
    configure(configuration::accounting_prints, program_option::numbers_statutory_pages.mask);
    const auto last_page_after = [](bool agrees) {
        Printed printed;
        // Answers whatever is asked about the print. Refused, the pages don't count and the last
        // page stays at 0.
        printed.desk.agrees = [=](std::string_view) { return agrees; };
        EXPECT_GE(list_beamm({}), 0);
        return company_status()[SYST::last_asset_page];
    };
    EXPECT_EQ(last_page_after(false), 0);
    {
        Printed printed;
        const PrintRedirection stopping([] {
            // The comma stops the print and still gives an empty Result, so the page itself
            // doesn't fail: it is the stopping that must keep the last page at 0.
            return printing::page_destination([](platform::Page&&) { return stop_print(), Result(); });
        });
        EXPECT_GE(list_beamm({}), 0);
        EXPECT_EQ(company_status()[SYST::last_asset_page], 0) << "it was stopped";
    }
    // Each of the two assets takes a page, so the numbers go on from 2 to 4.
    EXPECT_EQ(last_page_after(true), 2);
    EXPECT_EQ(last_page_after(true), 4);
    // Takes the option back, so that it doesn't outlast this test.
    configure(configuration::accounting_prints, 0);
}

TEST_F(Assets, the_list_adds_up_by_category_and_labels_share_a_sheet)
{
    bought("Furgone", {movement(lcem::fund_used, "1000"), movement(lcem::plain_depreciation, "3000")});
    bought("Scaffali", {}, 2026, 0, "MA");
    bought("Camion");
    bought("Venduto", {}, 2026, lces::sold);
    LICE::Options wanted;
    wanted.order = LICE::Order::category;
    wanted.states[LICE::States::sold] = false;
    {
        Printed printed;
        list_cespiti(wanted);
        // The van and the lorry make 20000. Only the plain depreciation of 3000 counts as
        // depreciated, not the 1000 of the fund that were used; with the shelves the total is
        // 30000, of which 27000 are left.
        EXPECT_TRUE(printed.has_line({"Categoria AM Automezzi", "20.000,00", "3.000,00", "17.000,00"}))
            << printed.text();
        EXPECT_TRUE(printed.has_line({"Totale", "30.000,00", "27.000,00"}));
    }
    // With the three assets that aren't sold, 21 chairs make 24 labels, which must all fit one
    // sheet. The options are kept from the list above, so the sold one gets no label.
    for (int more = 0; more < 21; ++more)
        bought("Sedia");
    Printed printed;
    wanted.kind = LICE::Kind::labels;
    list_cespiti(wanted);
    EXPECT_EQ(printed.pages.size(), 1u);
    EXPECT_EQ(printed.count({"Sedia", "Sedia"}), 8) << printed.text();
}
