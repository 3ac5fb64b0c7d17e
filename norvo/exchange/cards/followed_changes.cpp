#include "norvo/exchange/cards/followed_changes.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "database/records.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

#include <algorithm>
#include <functional>

namespace norvo {

using rules::RowUnit;

static void follow(
    Code archive, ConstBytes own, std::span<std::byte> came, const std::function<void()>& work_out)
{
    const std::vector<std::byte> typed(came.begin(), came.end());
    work_out();
    for (const Field& field : database::find_archive(archive)->fields)
        if (!holds_the_same(field, field.in(own), field.in(ConstBytes(typed))))
            field.copy(typed, came);
}

// The row here that it had when it left. For a new one that which it was copied from, as `what_it_holds`
// tells. Or 0.
static int row_behind(Card& own, ConstBytes came, const std::vector<Field>& what_it_holds)
{
    const int place = RecordView<database::RowHeader>(came)[database::row_header::place];
    if (place > 0 && place <= own.rows())
        return place;
    for (int number = 1; number <= own.rows(); ++number)
        if (std::ranges::all_of(what_it_holds, [&](const Field& field) {
                return holds_the_same(field, field.in(ConstBytes(own.row(number))), field.in(came));
            }))
            return number;
    return 0;
}

namespace {
struct Counted {
    std::string unit;
    RowUnit held;
};
}

// A box that held twelve still does, whatever the article says by now; but who has corrected the pieces in
// the file to what it says is right.
static rules::Units units_behind(RecordView<DBMG::Stored> article, const Counted& row, const Counted& before)
{
    const rules::Units today = units_of(article);
    const bool is_corrected = row.held.pieces != before.held.pieces
        && fiscal_values(row.unit, row.held.quantity, {}, today).quantity == row.held.pieces;
    return is_corrected || row.unit != before.unit ? today : units_of(article, before.unit, before.held);
}

// ---- Documents, quotes and orders

namespace {
class RowsOfCard : public TradeRows {
public:
    explicit RowsOfCard(Card& card)
        : card(card)
    {
    }
    std::size_t size() const override { return static_cast<std::size_t>(card.rows()); }
    stored::Place at(std::size_t index) override { return card.row(static_cast<int>(index) + 1); }
    void insert(std::size_t) override { card.add_row(); }  // nothing that follows has rows of its own

private:
    Card& card;
};
}

static void follow_party(Trade& trade, const std::string& before, bool is_final)
{
    if (!is_final)
        return ignore(take_party(trade, before), "his discount stays out where it is an amount");
    take_corrected_identity(trade.head);
    if (trade.head[&OfHead::destination] == before) {
        trade.head.set(&OfHead::destination, trade.head[&OfHead::party]);
        take_destination(trade);
    }
}

// In a file that came in already the customer is the new one, and what the former one's card says still
// stands there.
static std::string former_party(TradeHead came, TradeHead own)
{
    const std::string party = came[&OfHead::party];
    if (party != own[&OfHead::party])
        return own[&OfHead::party];
    std::string number = came[&OfHead::vat_number];
    if (const std::string whole = vat_number_with_zeros(number); !whole.empty())
        number = whole;
    if (number.empty() || number == own[&OfHead::vat_number]
        || number == find_record(DBCF::by_code(party))[DBCF::CFPI])
        return party;
    for (const auto& other : scan(DBCF::by_vat_number(number)))
        if (std::string code = other[DBCF::CFCD]; code.substr(0, 1) == party.substr(0, 1))
            return code;
    return party;
}

// What the file has as the former customer gives it is the new one's.
static void follow_party(Code archive, Trade& trade, Trade& before, const std::string& former, bool is_final)
{
    std::vector<std::byte> unchanged(before.head.bytes.begin(), before.head.bytes.end());
    const std::string stored = before.head[&OfHead::party];
    if (former != stored) {
        before.head.set(&OfHead::party, former);
        before.read_again();
        follow_party(before, stored, is_final);
        std::ranges::swap_ranges(unchanged, before.head.bytes);
        before.read_again();
    }
    follow(archive, unchanged, trade.head.bytes, [&] { follow_party(trade, former, is_final); });
}

static bool is_worth_the_same(TradeRow one, TradeRow other)
{
    return one[&OfRow::quantity].typed() == other[&OfRow::quantity].typed()
        && one[&OfRow::unit] == other[&OfRow::unit] && one[&OfRow::price] == other[&OfRow::price]
        && one[&OfRow::discount] == other[&OfRow::discount]
        && one[&OfRow::surcharge] == other[&OfRow::surcharge]
        && one[&OfRow::vat_code] == other[&OfRow::vat_code]
        && one[&OfRow::fiscal_quantity] == other[&OfRow::fiscal_quantity]
        && one[&OfRow::fiscal_value] == other[&OfRow::fiscal_value];
}

static void follow_row(Trade& trade, TradeRow row, TradeRow before)
{
    const Article* const article = trade.article_of(row);
    if (!article || row[&OfRow::article] != before[&OfRow::article])
        return;
    if (row[&OfRow::vat_code] != before[&OfRow::vat_code]
        && row[&OfRow::vat_rate] == before[&OfRow::vat_rate])
        row.set(&OfRow::vat_rate, {});
    const std::string unit = row[&OfRow::unit];
    const rules::Units units
        = units_behind(*article, {unit, {row[&OfRow::quantity], row[&OfRow::fiscal_quantity]}},
            {before[&OfRow::unit], {before[&OfRow::quantity], before[&OfRow::fiscal_quantity]}});
    row.set(&OfRow::fiscal_quantity, fiscal_values(unit, row[&OfRow::quantity], {}, units).quantity);
    const std::vector<std::byte> typed(row.bytes.begin(), row.bytes.end());
    rework_row(trade, row, before);
    for (const Field& commission : {Field(row.roles.fixed_commission), Field(row.roles.variable_commission)})
        if (commission.length > 0
            && !holds_the_same(
                commission, commission.in(ConstBytes(before.bytes)), commission.in(ConstBytes(typed))))
            commission.copy(typed, row.bytes);
}

static void follow_totals(Code archive, Trade& trade, TradeHead before)
{
    const bool has_same_terms = trade.head[&OfHead::payment] == before[&OfHead::payment]
        && trade.head[&OfHead::date] == before[&OfHead::date];
    const DueDates due = has_same_terms ? DueDates::typed_stay : DueDates::afresh;
    rules::Totals totals;
    const Result done
        = archive == DBDF::code ? total_document(trade, totals, due) : Upd_Castle_and_Tot(trade, totals, due);
    ignore(done, "a card whose totals can't be worked out is told as one that contradicts its rows");
}

static void follow_changes(Code archive, const TradeFields& fields, Card& own, Card& came)
{
    RowsOfCard rows_before(own);
    RowsOfCard rows(came);
    Trade before(fields, own.bytes(), rows_before);
    Trade trade(fields, came.bytes(), rows);
    trade.keeps_rates = archive == DBDF::code && keeps_rates(DocumentHead(came.bytes()));
    const bool is_final = norvo::is_final(archive, came.bytes());
    if (const std::string former = former_party(trade.head, before.head);
        trade.head[&OfHead::party] != former)
        follow_party(archive, trade, before, former, is_final);
    const bool has_same_discount = trade.head[&OfHead::discount] == before.head[&OfHead::discount];
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        const int place
            = row_behind(own, row.bytes, {row.roles.article, row.roles.unit, row.roles.fiscal_quantity});
        if (place == 0)
            continue;
        const TradeRow stored = before.row(static_cast<std::size_t>(place) - 1);
        if (!has_same_discount || !is_worth_the_same(row, stored))
            follow_row(trade, row, stored);
    }
    if (!is_final || archive != DBDF::code)  // on whose totals its entry rests
        follow_totals(archive, trade, before.head);
}

// ---- Movements

static void follow_movement(Card& own, Card& came)
{
    for (int number = 1; number <= came.rows(); ++number) {
        RecordRef<DBRM::Stored> row(came.row(number));
        const int place = row_behind(own, row.bytes(), {DBRM::article, DBRM::unit, DBRM::fiscal_quantity});
        if (place == 0)
            continue;
        const RecordView<DBRM::Stored> before(own.row(place));
        const auto article = find_record(DBMG::by_code(row[DBRM::article]));
        const bool counts_alike = row[DBRM::quantity].typed() == before[DBRM::quantity].typed()
            && row[DBRM::unit] == before[DBRM::unit] && row[DBRM::unit_value] == before[DBRM::unit_value]
            && row[DBRM::fiscal_quantity] == before[DBRM::fiscal_quantity]
            && row[DBRM::fiscal_value] == before[DBRM::fiscal_value];
        if (!article || row[DBRM::article] != before[DBRM::article] || counts_alike)
            continue;
        const std::string unit = row[DBRM::unit];
        const auto fiscal = fiscal_values(unit, row[DBRM::quantity], row[DBRM::unit_value],
            units_behind(article, {unit, {row[DBRM::quantity], row[DBRM::fiscal_quantity]}},
                {before[DBRM::unit], {before[DBRM::quantity], before[DBRM::fiscal_quantity]}}));
        row.set(DBRM::fiscal_quantity, fiscal.quantity).set(DBRM::fiscal_value, fiscal.unit_value);
    }
}

// ---- Entries

static JournalEntry entry_in(Card& card)
{
    return from_stored(database::StoredEntry(database::CardImage {
        {card.bytes().begin(), card.bytes().end()}, {card.all_rows().begin(), card.all_rows().end()}}));
}

static bool has_same_instalments(const JournalEntry& one, const JournalEntry& other)
{
    return std::ranges::equal(one.instalments, other.instalments, [](const auto& a, const auto& b) {
        return a.due == b.due && in_account_currency(a.amount) == in_account_currency(b.amount);
    });
}

static bool add_up(const JournalEntry& entry)
{
    rules::Dec sum;
    for (const rules::Instalment& instalment : entry.instalments)
        sum = sum + in_account_currency(instalment.amount);
    return sum == taxable_of(entry) + vat_owed(entry);
}

// Those that no longer add up can't be meant: no form would take them. A sales document may ask for less than
// its entry says, and its instalments stay.
static void follow_instalments(Card& own, Card& came)
{
    const JournalEntry before = entry_in(own);
    const JournalEntry entry = entry_in(came);
    const auto terms = [](const JournalEntry& of) {
        return std::pair(std::string(of.head[DBPN::terms]), database::document_date_of(of.head));
    };
    const bool are_left = has_same_instalments(before, entry) && terms(before) != terms(entry);
    if (entry.head[DBPN::type] == DBPN::general || entry.instalments.empty() || !add_up(before)
        || (add_up(entry) && !are_left))
        return;
    auto instalments = instalments_by_terms(entry);
    instalments.resize(DBPN::instalments.size());
    RecordRef<DBPN::Stored> head(came.bytes());
    for (std::size_t i = 0; i < instalments.size(); ++i)
        head[DBPN::instalments[i]]
            .set(DBPN::Instalment::due, instalments[i].due)
            .set(DBPN::Instalment::amount, instalments[i].amount);
}

// The database notes it anew as it writes the card, whatever the file says.
template <class Of> static void keep_noted(const Bit<Of>& noted, Card& own, Card& came)
{
    RecordRef<Of>(came.bytes()).set(noted, RecordView<Of>(own.bytes())[noted]);
}

void follow_changes(Code archive, Card& own, Card& came)
{
    switch (archive) {
    case DBPN::code:
        return follow_instalments(own, came);
    case DBMV::code:
        return follow_movement(own, came);
    case DBDF::code:
        keep_noted(DBDF::party_as_on_card, own, came);
        return follow_changes(archive, document_fields, own, came);
    case DBOR::code:
        keep_noted(DBOR::party_as_on_card, own, came);
        return follow_changes(archive, customer_order_fields, own, came);
    case DBAQ::code:
        keep_noted(DBAQ::party_as_on_card, own, came);
        return follow_changes(archive, purchase_order_fields, own, came);
    default:
        return;
    }
}

}
