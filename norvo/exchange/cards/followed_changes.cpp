/*
 * Takes a card as a file has changed it and works out again what rests on the changes, with the
 * stored card as the measure. A field that equals the stored one counts as untouched and may be
 * overwritten; one that differs was typed and is kept. The outer follow_changes picks the fields
 * of the archive and calls the inner one, which settles the head and its party first, then each
 * row, and the totals last, because they add up the reworked rows. Results are written straight
 * into the bytes of the card that came, so each step copies what was typed before it lets others
 * write there.
 */
#include "norvo/exchange/cards/followed_changes.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "database/records.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/table_values.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/article_prices.h"

#include <algorithm>
#include <array>
#include <functional>

namespace norvo {

using rules::RowUnit;

// The copy has to be made before work_out, which writes over the same bytes. With a stored
// discount of 10 and 15 in the file, the 15 is put back whatever work_out made of it; had the file
// 10 as well, the new value stays.
static void follow(
    Code archive, ConstBytes own, std::span<std::byte> came, const std::function<void()>& work_out)
{
    const std::vector<std::byte> typed(came.begin(), came.end());
    work_out();
    for (const Field& field : database::find_archive(archive)->fields)
        if (!holds_the_same(field, field.in(own), field.in(ConstBytes(typed))))
            field.copy(typed, came);
}

// Rows are known by their places. A new one was copied from that which says most of the same; one that a
// person has typed has a blank one behind it.
class RowsBehind {
public:
    // The blank card gets one row, so that operator[] has something to give for a row with no
    // stored one behind it.
    RowsBehind(Code archive, Card& own)
        : of_rows(getnamedarchinfo(archive)->definition->rows)
        , own(own)
        , blank(*getnamedarchinfo(archive))
    {
        blank.add_row();
    }

    std::span<std::byte> operator[](ConstBytes came)
    {
        // A place counts only from 1 to the number of stored rows. With three rows, place 5 leads
        // to the search for the likest one, and 0 from that search means none. The span points
        // into the stored or the blank card and isn't a copy.
        int place = place_of(came);
        if (place < 1 || place > own.rows())
            place = likest_row(of_rows, own, came);
        return place == 0 ? blank.row(1) : own.row(place);
    }

private:
    const Code of_rows;
    Card& own;
    Card blank;
};

// The database writes them into each row from its head.
static void take_noted_in_row(ConstBytes behind, std::span<std::byte> row, Code archive)
{
    // Each entry pairs the archive of the card, not that of its rows, with a field of those rows.
    // A card of another archive matches none and its rows stay as they are.
    static constexpr struct {
        Code archive;
        Field field;
    } noted[] = {{DBOR::code, DBRO::party}, {DBOR::code, DBRO::date}, {DBOR::code, DBRO::order_number},
        {DBAQ::code, DBRA::party}, {DBAQ::code, DBRA::date}};
    for (const auto& one : noted)
        if (one.archive == archive)
            one.field.copy(behind, row);
}

namespace {
// A row's unit, the quantity in it and the pieces this makes. follow_row fills `held` from
// quantity and fiscal_quantity in that order.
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
    // Two boxes of 12 were stored as 24 pieces, and the article now says 10. Three boxes with 30
    // pieces in the file count as corrected, since 30 is what today's units give; three boxes with
    // 24 left there don't, and become 36.
    const bool is_corrected = row.held.pieces != before.held.pieces
        && fiscal_values(row.unit, row.held.quantity, {}, today).quantity == row.held.pieces;
    // Another unit has no stored pieces to go by, so it too is counted by today's units.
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
    // Trade counts rows from 0, the card from 1.
    stored::Place at(std::size_t index) override { return card.row(static_cast<int>(index) + 1); }
    void insert(std::size_t) override { card.add_row(); }  // nothing that follows has rows of its own

private:
    Card& card;
};
}

// A customer abroad pays no VAT, and another agent has his part.
static void follow_proposals(Trade& trade, ConstBytes former_head)
{
    std::vector<KitPart> parts(trade.row_count());
    // The kits are recognised once, under the former head, and serve both lists, so that held[i]
    // and now[i] speak of the same row.
    recognise_kits(trade, former_head, parts);
    const Proposals held = proposals_of(trade, former_head, parts);
    const Proposals now = proposals_of(trade, trade.head.bytes, parts);
    // Only a row with a proposal on both sides is corrected from the one to the other; without
    // either there is nothing to compare.
    for (std::size_t i = 0; i < held.size(); ++i)
        if (held[i] && now[i])
            follow_party(trade.row(i), {*held[i], *now[i], Correction::Reach::all});
}

// What is in the books keeps its terms and totals.
static bool is_settled(Code archive, ConstBytes head)
{
    // Both are needed: a final document that isn't invoiced still takes new terms and totals, as
    // do orders and quotes.
    return archive == DBDF::code && is_final(archive, head) && is_invoiced(DocumentHead(head));
}

// `before` is the code of the party whose terms the head still has. A card that isn't settled
// takes all that the new one brings, a settled one just the identity and perhaps the destination.
static void follow_party(Trade& trade, const std::string& before, bool is_settled)
{
    if (!is_settled) {
        ignore(take_party(trade, before), "his discount stays out where it is an amount");
        // A quote is known by the address of its table of fields, so a Trade made with a copy of
        // that table would get no recipient.
        return &trade.fields == &quote_fields ? take_recipient(trade) : void();
    }
    take_corrected_identity(trade.head);
    // Goods that went to the former party itself now go to the new one; a destination of its own
    // stays.
    if (trade.head[&OfHead::destination] == before) {
        trade.head.set(&OfHead::destination, trade.head[&OfHead::party]);
        take_destination(trade);
    }
}

static bool is_same_head(Code archive, ConstBytes own, ConstBytes came)
{
    return std::ranges::all_of(database::find_archive(archive)->fields, [&](const Field& field) {
        // Fields up to the header's `rows` are passed over; follow_changes compares the number of
        // rows by itself.
        return field.offset <= database::card_header::rows.offset || is_same(field, own, came);
    });
}

// `head` is as somebody has written it: with another party, too, it keeps what differs from `before`.
static void note_typed_terms(TradeHead head, ConstBytes before)
{
    for (const auto& [field, term] : typeable_terms(head.roles))
        if (!is_same(field, head.bytes, before))
            note_typed(head, term);
}

// In a file that came in already the customer is the new one, and what the former one's card says still
// stands there.
static std::string former_party(TradeHead came, TradeHead own)
{
    const std::string party = came[&OfHead::party];
    // The code itself was changed, so the stored card still names the former one.
    if (party != own[&OfHead::party])
        return own[&OfHead::party];
    // The code is the stored one already, yet other details may still be those of somebody else. A
    // number or name that neither the stored head nor the customer's card has is looked up to find
    // whose it is.
    const auto card = find_record(DBCF::by_code(party));
    std::string former;
    const auto look = [&](const auto& others) {
        for (const auto& other : scan(others))
            if (std::string code = other[DBCF::CFCD];
                former.empty() && code.substr(0, 1) == party.substr(0, 1))
                former = std::move(code);
    };
    std::string number = came[&OfHead::vat_number];
    // A sheet may have dropped leading zeros, and the short number would find nobody. An empty
    // result leaves the number as it was written.
    if (const std::string whole = vat_number_with_zeros(number); !whole.empty())
        number = whole;
    if (!number.empty() && number != own[&OfHead::vat_number] && number != card[DBCF::CFPI])
        look(DBCF::by_vat_number(number));
    const std::string name = came[came.roles.address.name];
    // The name is tried just where the number has found nobody.
    if (former.empty() && !name.empty() && name != own[own.roles.address.name] && name != card[DBCF::CFDE])
        look(DBCF::by_name(name));
    // The party itself stands for none found; the caller then sees no change of party.
    return former.empty() ? party : former;
}

// What the file has as the former customer gives it is the new one's.
static void follow_party(
    Code archive, Trade& trade, Trade& before, const std::string& former, bool is_settled)
{
    std::vector<std::byte> unchanged(before.head.bytes.begin(), before.head.bytes.end());
    const std::string stored = before.head[&OfHead::party];
    // The stored card already has the new party here. The former one is put into its head for a
    // moment, to see what that head would say with him.
    if (former != stored) {
        before.head.set(&OfHead::party, former);
        before.read_again();
        follow_party(before, stored, is_settled);
        // After the swap `unchanged` is the head as the former customer gives it, and the stored
        // card has its own bytes again. It is read again because they were changed beneath it.
        std::ranges::swap_ranges(unchanged, before.head.bytes);
        before.read_again();
        // This goes before the comparisons below, which take every difference from `unchanged` for
        // something typed.
        keep_zeros(database::find_archive(archive)->fields, unchanged, trade.head.bytes,
            [](const Field&) { return false; });
    }
    // The terms are noted while the head is still as written; follow lets the new party write over
    // it.
    note_typed_terms(trade.head, unchanged);
    follow(archive, unchanged, trade.head.bytes, [&] { follow_party(trade, former, is_settled); });
    // follow has put typed fields back into the bytes without the Trade's knowledge, and the
    // proposals below are worked out from its head.
    trade.read_again();
    if (!is_settled)
        follow_proposals(trade, unchanged);
}

// They come from the article's card, and no form has them.
static std::array<Field, 6> fields_of_article(const OfRow& roles)
{
    return {
        roles.article_id, roles.category, roles.typology, roles.sale_price, roles.purchase_price, roles.cost};
}

// And these are worked out, with more decimals than a sheet shows.
static std::array<Field, 6> worked_out(const OfRow& roles)
{
    return {roles.vat_rate, roles.net_price, roles.price_with_vat, roles.net_total, roles.fiscal_quantity,
        roles.fiscal_value};
}

static void copy_fields(std::span<const Field> fields, ConstBytes from, std::span<std::byte> to)
{
    // A field of length 0 is one that this archive doesn't have.
    for (const Field& field : fields)
        if (field.length > 0)
            field.copy(from, to);
}

// The text of another article has stayed behind.
static bool is_of_another(const std::string& description, const Article& article)
{
    // Free text that is no article's description counts as typed and stays. Just a text that is
    // word for word the description of some other article is taken for a leftover.
    return description != article[DBMG::description] && !description.empty()
        && has_record(DBMG::by_description(description));
}

static void take_other_article(Trade& trade, TradeRow row, TradeRow before, const Article& article)
{
    // The new article is written into a copy of the row, from which only some fields are taken
    // over, so that it can't wipe out what was typed.
    std::vector<std::byte> bytes(row.bytes.begin(), row.bytes.end());
    const TradeRow made(row.roles, bytes);
    scrivo_riga(trade, made, article);
    const OfRow& roles = row.roles;
    copy_fields(fields_of_article(roles), bytes, row.bytes);
    // If the stored price is 10 and the file still has 10, an article at 14 makes it 14; if the
    // file has 12, the 12 stays.
    for (const Field& field :
        std::initializer_list<Field> {roles.description, roles.unit, roles.price, roles.discount,
            roles.surcharge, roles.vat_code, roles.account, roles.agent, roles.agreement, roles.printed_on})
        if (field.length > 0 && is_same(field, row.bytes, before.bytes))  // nobody has typed it
            field.copy(bytes, row.bytes);
    if (before[&OfRow::article].empty())
        row.set(&OfRow::typed_terms, typed_terms_are_known);
    // A unit that the new article doesn't have can't be turned into its pieces, so the article's
    // own takes its place.
    if (!has_unit(units_of(article), row[&OfRow::unit]))
        row.set(&OfRow::unit, article[DBMG::unit]);
}

// What somebody has written there stays when the head is corrected at the desk.
static void note_typed_terms(TradeRow row, ConstBytes written, ConstBytes before)
{
    const OfRow& roles = row.roles;
    const std::pair<Field, std::uint32_t> terms[] = {{roles.price, row_term::price},
        {roles.discount, row_term::discount}, {roles.vat_code, row_term::vat_code},
        {roles.account, row_term::account}, {roles.agent, row_term::agent}};
    // `written` is the row as it came. By now the row itself has been reworked, and a price that
    // the article brought would pass for typed.
    for (const auto& [field, term] : terms)
        if (!is_same(field, written, before))
            note_typed(row, term);
}

// Compares what a row's amounts rest on. The pieces are among them, because a person may correct
// these alone.
static bool counts_alike(TradeRow one, TradeRow other)
{
    const OfRow& roles = one.roles;
    const std::initializer_list<Field> counted {roles.article, roles.description, roles.quantity, roles.unit,
        roles.price, roles.discount, roles.surcharge, roles.vat_code, roles.agent, roles.fiscal_quantity};
    return std::ranges::all_of(
        counted, [&](const Field& field) { return is_same(field, one.bytes, other.bytes); });
}

static void follow_row(Trade& trade, TradeRow row, TradeRow before)
{
    // A row without an article, such as one of text, stays as the file has it.
    const Article* const article = trade.article_of(row);
    if (!article)
        return;
    // Kept for the commissions and typed terms at the end, since the steps between write over the
    // row.
    const std::vector<std::byte> typed(row.bytes.begin(), row.bytes.end());
    const bool has_other_article = row[&OfRow::article] != before[&OfRow::article];
    if (has_other_article)
        take_other_article(trade, row, before, *article);
    if ((has_other_article || row[&OfRow::description] != before[&OfRow::description])
        && is_of_another(row[&OfRow::description], *article))
        row.set(&OfRow::description, (*article)[DBMG::description]);
    // A new VAT code beside the old rate means that nobody has touched the rate, so it is emptied
    // to be found anew. A rate that was changed along with the code stays.
    if (has_other_article
        || (row[&OfRow::vat_code] != before[&OfRow::vat_code]
            && row[&OfRow::vat_rate] == before[&OfRow::vat_rate]))
        row.set(&OfRow::vat_rate, {});
    const std::string unit = row[&OfRow::unit];
    const rules::Units units = has_other_article
        ? units_of(*article)
        : units_behind(*article, {unit, {row[&OfRow::quantity], row[&OfRow::fiscal_quantity]}},
            {before[&OfRow::unit], {before[&OfRow::quantity], before[&OfRow::fiscal_quantity]}});
    // The pieces are set before the row is reworked, so that its amounts start from the new
    // quantity.
    row.set(&OfRow::fiscal_quantity, fiscal_values(unit, row[&OfRow::quantity], {}, units).quantity);
    rework_row(trade, row, before);
    // rework_row may have written other commissions; those that differ from the stored row were
    // typed and come back.
    for (const Field& commission : {Field(row.roles.fixed_commission), Field(row.roles.variable_commission)})
        if (!is_same(commission, before.bytes, typed))
            commission.copy(typed, row.bytes);
    note_typed_terms(row, typed, before.bytes);
}

static void follow_totals(Code archive, Trade& trade, TradeHead before)
{
    // Due dates follow from the payment and the date. If either has changed, typed ones no longer
    // fit and are made afresh, as they are on a document that doesn't allow typed ones.
    const bool has_same_terms = trade.head[&OfHead::payment] == before[&OfHead::payment]
        && trade.head[&OfHead::date] == before[&OfHead::date];
    const bool may_be_typed = archive != DBDF::code || allows_typed_due_dates(trade.head);
    const DueDates due = has_same_terms && may_be_typed ? DueDates::typed_stay : DueDates::afresh;
    rules::Totals totals;
    const Result done
        = archive == DBDF::code ? total_document(trade, totals, due) : Upd_Castle_and_Tot(trade, totals, due);
    ignore(done, "a card whose totals can't be worked out is told as one that contradicts its rows");
}

// The head comes before the rows, as a new party may change their terms, and the rows before the
// totals.
static void follow_changes(Code archive, const TradeFields& fields, Card& own, Card& came)
{
    RowsOfCard rows_before(own);
    RowsOfCard rows(came);
    Trade before(fields, own.bytes(), rows_before);
    Trade trade(fields, came.bytes(), rows);
    trade.keeps_rates = archive == DBDF::code && keeps_rates(DocumentHead(came.bytes()));
    const bool is_settled = norvo::is_settled(archive, came.bytes());
    // What was typed at an earlier time is known from the stored card; this file's own typed terms
    // are noted on top of it below.
    trade.head.set(&OfHead::typed_terms, before.head[&OfHead::typed_terms]);
    if (const std::string former = former_party(trade.head, before.head);
        trade.head[&OfHead::party] != former)
        follow_party(archive, trade, before, former, is_settled);
    else
        note_typed_terms(trade.head, own.bytes());
    // Compared only after the party has followed: a discount that the new customer brought must
    // rework every row, even one that nobody has touched.
    const bool has_same_discount = trade.head[&OfHead::discount] == before.head[&OfHead::discount];
    bool has_changed = own.rows() != came.rows() || !is_same_head(archive, own.bytes(), came.bytes());
    RowsBehind rows_behind(archive, own);
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        const TradeRow stored(row.roles, rows_behind[row.bytes]);
        take_noted_in_row(stored.bytes, row.bytes, archive);
        const bool has_other_article = row[&OfRow::article] != stored[&OfRow::article];
        // Terms typed for the former article don't bind the new one, so the row begins with none
        // but counts as known.
        row.set(&OfRow::typed_terms,
            has_other_article ? typed_terms_are_known : std::uint32_t {stored[&OfRow::typed_terms]});
        if (!has_other_article)
            copy_fields(fields_of_article(row.roles), stored.bytes, row.bytes);
        // A sheet shows 3,33 where 3,3333 is stored. For a row that counts alike the stored
        // figures are put back, so rounding in the file changes nothing.
        if (has_same_discount && counts_alike(row, stored)) {
            copy_fields(worked_out(row.roles), stored.bytes, row.bytes);
        } else {
            follow_row(trade, row, stored);
            has_changed = true;
        }
    }
    // With nothing changed the totals aren't touched, and so the same file may come twice.
    if (has_changed && !is_settled)
        follow_totals(archive, trade, before.head);
}

// The database notes it anew as it writes the card, whatever the file says.
template <class Of> static void keep_noted(const Bit<Of>& noted, Card& own, Card& came)
{
    RecordRef<Of>(came.bytes()).set(noted, RecordView<Of>(own.bytes())[noted]);
}

// It brings the document's kind, and with that its number, reasons and warehouses.
static void follow_type(DocumentHead own, RecordRef<DBDF::Stored> head)
{
    if (head[DBDF::type] == own[DBDF::type])
        return;
    // The type is tried on a copy, so that the fields it brings can be taken over one by one.
    Record<DBDF::Stored> made(head.bytes());
    take_document_type(made);
    head.set(DBDF::kind, made[DBDF::kind]);
    // A final document takes just the kind; its number, reasons and warehouses stay.
    if (is_final(DBDF::code, head.bytes()))
        return;
    head.set(DBDF::number, made[DBDF::number]);
    // These were typed if they differ from the stored document, and then they stay. The number
    // above follows the type in any case.
    for (const Field& field :
        std::initializer_list<Field> {DBDF::suffix, DBDF::reason, DBDF::causal, DBDF::transport_reason,
            DBDF::from_warehouse, DBDF::to_warehouse, DBDF::from_deposit, DBDF::to_deposit})
        if (is_same(field, own.bytes(), head.bytes()))
            field.copy(made.bytes(), head.bytes());
}

void follow_changes(Code archive, Card& own, Card& came)
{
    switch (archive) {
    case DBDF::code:
        keep_noted(DBDF::undeclared, own, came);
        keep_noted(DBDF::party_as_on_card, own, came);
        // The type goes first, because the call below reads this head to see whether the document
        // is settled.
        follow_type(DocumentHead(own.bytes()), RecordRef<DBDF::Stored>(came.bytes()));
        return follow_changes(archive, document_fields, own, came);
    case DBOR::code:
        keep_noted(DBOR::party_as_on_card, own, came);
        return follow_changes(archive, customer_order_fields, own, came);
    case DBAQ::code:
        keep_noted(DBAQ::party_as_on_card, own, came);
        return follow_changes(archive, purchase_order_fields, own, came);
    case DBOF::code:
        keep_noted(DBOF::party_as_on_card, own, came);
        follow_changes(archive, quote_fields, own, came);
        // Runs after the rows and totals have followed, over all rows, whether changed or not.
        for (int row = 1; row <= came.rows(); ++row)
            of_getLorScoNet(RecordRef<DBRY::Stored>(came.row(row)));
        return;
    default:
        return;
    }
}

}
