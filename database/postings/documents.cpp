/*
 * Carries a change of a sales document or a bill into what depends on it: the stock movement, the
 * pieces still to be fetched, what orders are owed, the customer's exposure and the counter of
 * numbers. The posting functions get the card as it was and as it will be; no former card means a
 * new one, and no later card a deletion. Sums are corrected by taking off what the former card had
 * added and adding what the new one brings, so a changed customer or article needs no case of its
 * own. The movement is instead built anew from the document over its stored head, and the counter
 * moves only when a day is corrected or its last number is deleted. State is kept in the books
 * alone, so the order of reads and writes within a function matters.
 */
#include "database/postings/documents.h"

#include "common/bills.h"
#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "database/postings/ledger.h"
#include "database/postings/lots.h"
#include "database/postings/movements.h"
#include "database/postings/orders.h"
#include "database/postings/stock.h"
#include "records/DBCF.h"
#include "records/SYST.h"
#include "records/TBTD.h"
#include "rules/account_code.h"
#include "rules/document_kind.h"
#include "rules/document_numbers.h"
#include "rules/evasion.h"
#include "rules/exposure.h"
#include "rules/goods_to_fetch.h"
#include "rules/issued_documents.h"
#include "rules/journal_parts.h"
#include "rules/notes_of_invoice.h"
#include "rules/returned_goods.h"
#include "rules/stock.h"

#include <algorithm>

namespace database {

using Head = RecordView<DBDF::Stored>;
using rules::DocumentKind;
using rules::kind_of;
using rules::LireEuro;

// ---- Goods

static bool is_invoiced_note(Head head)
{
    return kind_of(head) == DocumentKind::delivery_note && head[DBDF::invoice_number] != 0;
}

// The number of a draft is only proposed: another document may bear it in the end.
static void fill_movement_head(Record<DBMV::Stored>& movement, Head head, const rules::Causal& causal)
{
    // A delivery note fills the note's number and day, any other kind the invoice's. A draft
    // leaves its number empty.
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    const std::string reference
        = head[DBDF::confirmed] ? fill_numdoc_from_fields(head[DBDF::number], head[DBDF::suffix]) : "";
    const DayNumber date = head[DBDF::date];
    movement.set(DBMV::date, date)
        .set(DBMV::accounting_date, date)
        .set(DBMV::causal, head[DBDF::causal])
        .set(DBMV::kind, tipo_mov_mag(causal))
        .set(DBMV::note_number, is_note ? reference : "")
        .set(DBMV::note_date, is_note ? date : 0)
        .set(DBMV::from_warehouse, head[DBDF::from_warehouse])
        .set(DBMV::to_warehouse, head[DBDF::to_warehouse])
        .set(DBMV::from_deposit, head[DBDF::from_deposit])
        .set(DBMV::to_deposit, head[DBDF::to_deposit])
        .set(DBMV::party, head[DBDF::party])
        .set(DBMV::zone, head[DBDF::zone])
        .set(DBMV::agent, head[DBDF::agent])
        .set(DBMV::sales_document, head[DBDF::internal_number])
        .set(DBMV::automatic)
        .set(DBMV::previous_year, head[DBDF::previous_year])
        .set(DBMV::agreement, head[DBDF::agreement])
        .set(DBMV::transport_costs, in_account_currency(in_the_books(head, head[DBDF::transport])))
        .set(DBMV::destination, head[DBDF::destination])
        .set(DBMV::intra_eu, head[DBDF::intra_eu])
        .set(DBMV::transport_mode, head[DBDF::transport_mode])
        .set(DBMV::payment, head[DBDF::payment])
        .set(DBMV::delivery_terms, head[DBDF::delivery_terms]);
    // An invoiced note skips these two fields, so that what the stored head says of the invoice
    // survives when the note is written again.
    if (!is_invoiced_note(head))  // whose invoice has written itself there
        movement.set(DBMV::invoice_number, is_note ? "" : reference)
            .set(DBMV::invoice_date, is_note ? 0 : date);
}

// A credit note evades only what was ordered to come back.
static bool evades_order(Books& books, Head head, RecordView<DBRI::Stored> row)
{
    // Any other kind evades whatever order its row names. A credit note's row without an order
    // ends here, too, with false.
    if (row[DBRI::order] == 0 || kind_of(head) != DocumentKind::credit_note)
        return row[DBRI::order] != 0;
    // A credit row has to be positive, and its order row must still exist, before the sign of the
    // ordered quantity is looked at. If either fails, the goods come back without touching the
    // order.
    const auto ordered = row[DBRI::quantity].sign() > 0
        ? books.find(DBRO::by_head(row[DBRI::order], row[DBRI::order_row]))
        : std::nullopt;
    return ordered && rules::turns((*ordered)[DBRO::quantity].sign(), kind_of(head));
}

// Makes the movement's row from the document's. Values are converted at the document's own rates,
// and the order is named only if the row evades it: otherwise the order would be taken as
// delivered by goods that have nothing to do with it.
static Record<DBRM::Stored> movement_row(Books& books, Head head, RecordView<DBRI::Stored> row)
{
    const bool evades = evades_order(books, head, row);
    const LireEuro rates = rules::document_rates(head);
    const rules::Dec quantity = row[DBRI::quantity].typed();
    Record<DBRM::Stored> made;
    made.set(DBRM::article, row[DBRI::article])
        .set(DBRM::article_id, row[DBRI::article_id])
        .set(DBRM::unit, row[DBRI::unit])
        .set(DBRM::quantity, row[DBRI::quantity])
        .set(DBRM::unit_value, price_at_rates(row[DBRI::net_price], rates, quantity))
        .set(DBRM::category, row[DBRI::category])
        .set(DBRM::typology, row[DBRI::typology])
        .set(DBRM::order, evades ? row[DBRI::order] : 0)
        .set(DBRM::order_row, evades ? row[DBRI::order_row] : 0)
        .set(DBRM::completes_order, evades && row[DBRI::completes_order])
        .set(DBRM::agent, row[DBRI::agent])
        .set(DBRM::fixed_commission, row[DBRI::fixed_commission])
        .set(DBRM::variable_commission, row[DBRI::variable_commission])
        .set(DBRM::value_with_vat, price_at_rates(row[DBRI::price_with_vat], rates, quantity))
        .set(DBRM::vat_code, row[DBRI::vat_code])
        .set(DBRM::vat_rate, row[DBRI::vat_rate])
        .set(DBRM::fiscal_quantity, row[DBRI::fiscal_quantity])
        .set(DBRM::fiscal_value, price_at_rates(row[DBRI::fiscal_value], rates, row[DBRI::fiscal_quantity]))
        .set(DBRM::order_number, row[DBRI::order_number])
        .set(DBRM::order_mark, row[DBRI::order_mark])
        .set(DBRM::order_quantity, row[DBRI::order_quantity])
        .set(DBRM::reference, row[DBRI::reference])
        .set(DBRM::agreement, row[DBRI::agreement]);
    return made;
}

// Rows that name no article, such as plain text, are left out. A row's place in the movement may
// therefore differ from its place in the document.
static std::vector<Record<DBRM::Stored>> movement_rows(Books& books, const SalesDocument& document)
{
    std::vector<Record<DBRM::Stored>> rows;
    for (const auto& row : document.rows)
        if (rules::names_article(row.characters(DBRI::article)))
            rows.push_back(movement_row(books, document.head, row));
    return rows;
}

// An invoice whose goods are still here owes them in place of their orders.
static bool owes_ordered_goods(Books& books, Head head)
{
    return is_sales_invoice(kind_of(head))
        && rules::leaves_goods_here(head, read_causal(books, head[DBDF::causal]));
}

// Without a movement their orders would stay open, and be delivered again.
static bool needs_movement(Books& books, const SalesDocument& document)
{
    // Pro formas and invoices that still owe their goods may name orders without moving anything.
    // For the rest, one row that evades an order is enough.
    return kind_of(document.head) != DocumentKind::pro_forma && !owes_ordered_goods(books, document.head)
        && std::ranges::any_of(
            document.rows, [&](const auto& row) { return evades_order(books, document.head, row); });
}

static std::optional<StockMovement> movement_of(Books& books, Head document)
{
    const auto owned = books.find(DBMV::by_document(document[DBDF::internal_number]));
    return owned ? books.read_card<StockMovement>(owned->id) : std::nullopt;
}

// Of two rows with the same goods each has its own cost, wherever it stands now.
static std::vector<rules::RowTraits> goods_and_prices(const std::vector<Record<DBRM::Stored>>& rows)
{
    // Article, unit and price to six decimals make up the name by which a row is known again, and
    // its pieces go with it. Rows that differ only in price are thus told apart.
    std::vector<rules::RowTraits> all;
    for (const auto& row : rows)
        all.push_back({row[DBRM::article] + '/' + row[DBRM::unit] + '/'
                + in_account_currency(row[DBRM::unit_value]).at(6).text(),
            rules::pieces_of(row), {}});
    return all;
}

// What has gone back to a supplier costs what his invoice has said since: see returned_goods.h. Its note
// keeps the price that it was printed with.
static void keep_costs_of_loads(Books& books, const SalesDocument& before, StockMovement& movement)
{
    const std::string party = movement.head[DBMV::party];
    // Costs are kept only for a supplier who is still the same one. With another party the former
    // costs would be those of somebody else's goods.
    if (!rules::is_supplier(party) || party != before.head[DBDF::party])
        return;
    // Must be read before the new movement is written, as it fetches the costs that are stored
    // now.
    const auto stored = movement_of(books, before.head);
    const auto printed = movement_rows(books, before);
    // The stored rows are matched to the printed ones by place alone. If their numbers differ, the
    // places prove nothing, and the prices of the document stand.
    if (!stored || stored->rows.size() != printed.size())
        return;
    const auto places = rules::follow_rows(goods_and_prices(printed), goods_and_prices(movement.rows));
    // For each former row, places holds where it stands now, or a negative number if it has gone.
    // If two rows have changed places, places is 1, 0, and the cost stored in row 0 goes to row 1.
    for (std::size_t i = 0; i < places.size(); ++i)
        if (places[i] >= 0)
            for (const auto& value : {DBRM::unit_value, DBRM::fiscal_value, DBRM::value_with_vat})
                movement.rows[static_cast<std::size_t>(places[i])].set(value, stored->rows[i][value]);
}

// The goods left with the note, and by its movement now. Where the invoice's is gone, a count since then has
// found them gone, too.
static void take_over_goods(
    Books& books, Head note, std::optional<LotMovement>& lots_of_invoice, bool is_gone)
{
    // The note's movement is looked up after the note has been written with its causal. There may
    // be none, and then there is nothing to hand over.
    auto movement = movement_of(books, note);
    if (movement && lots_of_invoice)
        hand_lots_over(books, *lots_of_invoice, *movement);
    if (movement && is_gone) {
        movement->head.set(DBMV::were_counted);
        books.write_card(*movement);
    }
}

// At the price of their order, less what was paid for it: a note that doesn't name it can't sell them.
static bool brings_ordered_goods(const SalesDocument& note, const SalesDocument& invoice)
{
    // One row is enough: the note names no order for an article that the invoice sold from an
    // order. A row of the note that names its order doesn't count.
    return std::ranges::any_of(note.rows, [&](const auto& row) {
        return row[DBRI::order] == 0 && rules::names_article(row.characters(DBRI::article))
            && std::ranges::any_of(invoice.rows, [&](const auto& sold) {
                   return sold[DBRI::order] > 0
                       && sold.characters(DBRI::article) == row.characters(DBRI::article);
               });
    });
}

std::vector<std::int32_t> notes_naming(
    Books& books, Head invoice, const TypedField<DBDF::Stored, std::int32_t>& field)
{
    // The numbers are collected before anything is written, so a caller can clear the very field
    // that is matched here while it goes through them.
    std::vector<std::int32_t> notes;
    const auto party = DBDF::by_party(invoice[DBDF::party]);
    books.each(party, party, [&](const Filed<DBDF::Stored>& head) {
        if (head[field] == invoice[DBDF::internal_number])
            notes.push_back(head.id);
        return true;
    });
    return notes;
}

// The customer has goods of an invoice that isn't his, or isn't there any more: his notes are to be invoiced,
// and take out of the stock what the invoice had.
static void sell_goods_fetched_of(Books& books, const SalesDocument& sale, bool is_gone)
{
    const Head invoice = sale.head;
    const auto notes = notes_naming(books, invoice, DBDF::fetched_invoice);
    // The invoice's movement and lots are read while they are still in the books, before
    // post_document_goods deletes or rewrites the movement.
    const auto sold = notes.empty() ? std::nullopt : movement_of(books, invoice);
    auto lots = sold ? lots_of_movement(books, sold->number()) : std::nullopt;
    if (lots && is_gone)  // before the notes take theirs: the shelf may have no others
        books.delete_card(*lots);
    for (const std::int32_t number : notes)
        if (auto note = books.read_card<SalesDocument>(number)) {
            // Refused in the middle of the notes if need be. An invoice whose goods were moved
            // elsewhere is exempt.
            if (!invoice[DBDF::moved_elsewhere] && brings_ordered_goods(*note, sale))
                books.refuse(refusal::ordered_goods_fetched);
            const auto type = books.find(TBTD::by_code(note->head[DBDF::type]));
            // A note with a causal has its own movement already. One without gets the causal of
            // its document type, and only such a note takes over the invoice's lots.
            const bool has_moved = !note->head.blank(DBDF::causal);
            note->head.set(DBDF::fetched_invoice, 0).set(DBDF::to_invoice, true);
            if (!has_moved)
                note->head.set(DBDF::causal, type ? (*type)[TBTD::TDCM] : "");
            // Writing the note comes first: take_over_goods needs the movement that belongs to it.
            books.write_card(*note);
            if (!has_moved)
                take_over_goods(books, note->head, lots, is_gone);
        }
}

// Brings the document's stock movement into line with it. Notes that fetched goods of the invoice
// are dealt with first, while its movement still stands; then the movement is released, deleted or
// written.
void post_document_goods(Books& books, const SalesDocument* before, SalesDocument* after)
{
    const bool was_invoice = before && is_sales_invoice(kind_of(before->head));
    const bool is_gone = !after || !is_sales_invoice(kind_of(after->head));
    // The invoice lets go of its notes when it is deleted, becomes another kind of document or
    // passes to another customer.
    if (was_invoice && (is_gone || after->head[DBDF::party] != before->head[DBDF::party]))
        sell_goods_fetched_of(books, *before, is_gone);
    if (after && after->head[DBDF::moved_elsewhere])
        return;
    auto owned = before ? books.find(DBMV::by_document(before->number())) : std::nullopt;
    if (!after && owned && is_invoiced_note(before->head)) {  // its goods are in the invoice
        // The movement outlives its note: without the document's number and the automatic mark it
        // stands by itself, and the goods aren't put back into the stock.
        owned->set(DBMV::sales_document, 0).set(DBMV::automatic, false);
        return books.write(*owned);
    }
    // A deletion gets an empty causal, which is meant to give kind 0 below and so lead to the
    // branch that deletes the movement. Everything after that branch needs a document.
    const rules::Causal causal = after ? read_causal(books, after->head[DBDF::causal]) : rules::Causal();
    StockMovement movement;
    // Starting from the stored head replaces the movement in place and keeps the fields that
    // fill_movement_head leaves alone.
    if (owned)
        movement.head = *owned;
    if (tipo_mov_mag(causal) == 0) {
        if (after && needs_movement(books, *after))
            books.refuse(refusal::unsuitable_stock_reason);
        if (owned)
            books.delete_card(movement);
        return;
    }
    // The year has to be chosen before the movement is written, since a document of the previous
    // year moves that year's stock.
    books.work_in(after->head[DBDF::previous_year] ? Books::Year::previous : Books::Year::current);
    fill_movement_head(movement.head, after->head, causal);
    movement.rows = movement_rows(books, *after);
    if (owned)
        keep_costs_of_loads(books, *before, movement);
    books.write_card(movement);
}

// ---- To be fetched

using PiecesByArticle = std::map<std::string, rules::Dec>;

static int sign_to_fetch(Books& books, Head document, std::string_view buyer = {})
{
    return rules::sign_to_fetch(document, read_causal(books, document[DBDF::causal]), buyer);
}

// Empty for an invoice whose goods have left with it.
static std::string buyer_in(Books& books, std::int32_t invoice)
{
    // The party is given only if the invoice still has goods to hand out. Number 0, a missing
    // invoice and one without such goods all give an empty name.
    const auto named = invoice == 0 ? std::nullopt : books.read<DBDF::Stored>(invoice);
    return named && sign_to_fetch(books, *named) > 0 ? (*named)[DBDF::party] : "";
}

static void add_rows(PiecesByArticle& goods, const auto& rows, int sign)
{
    // Rows of the same article add up under one key, which starts at zero: 5 and 3 pieces with a
    // negative sign leave -8.
    for (const auto& row : rows)
        if (const std::string article = row[DBRI::article]; rules::names_article(article)) {
            const rules::Dec pieces = rules::pieces_to_fetch(row);
            goods[article] = sign < 0 ? goods[article] - pieces : goods[article] + pieces;
        }
}

// Notes that name an invoice count with it.
static void count_to_fetch(Books& books, const SalesDocument& document, int sign, PiecesByArticle& goods)
{
    const Head head = document.head;
    const std::int32_t named = head[DBDF::fetched_invoice];
    // The sign depends on who bought the goods: a note that names an invoice is judged by that
    // invoice's customer.
    const int own = sign_to_fetch(books, head, buyer_in(books, named));
    if (own == 0)
        return;
    add_rows(goods, document.rows, own * sign);
    // Only a stored document that hands out goods goes on to its notes. A note has counted itself
    // by now, and number 0 can't be named by any note yet.
    if (own < 0 || named != 0 || document.number() == 0)
        return;
    // If an invoice adds 10 pieces and a note naming it has fetched 4, the two together count 6.
    // Taken off with sign -1 they give -6, so the notes leave no remainder when the invoice goes.
    for (const std::int32_t number : notes_naming(books, head, DBDF::fetched_invoice))
        if (const auto note = books.read<DBDF::Stored>(number))
            add_rows(goods, books.all(DBRI::by_head(number)),
                sign_to_fetch(books, *note, head.characters(DBDF::party)) * sign);
}

static void post_owed_orders(Books& books, const SalesDocument* before, const SalesDocument* after)
{
    // Collects, for each order, how many pieces per row and article the invoice now has more or
    // less than before. A row that goes from 5 to 8 pieces gives 3, and one moved to another order
    // gives a minus there and a plus here.
    std::map<std::int32_t, InvoicedRows> orders;
    for (const SalesDocument* const document : {before, after})
        if (document && owes_ordered_goods(books, document->head))
            for (const auto& row : document->rows)
                if (row[DBRI::order] > 0 && rules::names_article(row.characters(DBRI::article))) {
                    rules::Dec& change = orders[row[DBRI::order]][{row[DBRI::order_row], row[DBRI::article]}];
                    const rules::Dec pieces = rules::pieces_of(row);
                    change = document == before ? change - pieces : change + pieces;
                }
    for (auto& [order, rows] : orders) {
        // Changes of zero are dropped, so an order isn't posted for an invoice that was saved with
        // the same rows.
        std::erase_if(rows, [](const auto& row) { return row.second.sign() == 0; });
        if (!rows.empty())
            post_invoiced_rows(books, order, rows);
    }
}

void post_goods_to_fetch(Books& books, const SalesDocument* before, SalesDocument* after)
{
    post_owed_orders(books, before, after);
    // Both versions go into one sum before the articles are touched: 10 pieces before and 12 now
    // change the committed stock by 2.
    PiecesByArticle changes;
    if (before)
        count_to_fetch(books, *before, -1, changes);
    if (after)
        count_to_fetch(books, *after, 1, changes);
    add_to_articles(books, DBMG::committed, changes);
}

// ---- Credit

static void add_exposure(Books& books, const std::string& party,
    const TypedField<DBCF::Stored, LireEuro>& field, const LireEuro& amount)
{
    // An amount of nothing saves the search. A party without a customer's card is passed over
    // silently.
    if (auto customer = amount == LireEuro() ? std::nullopt : books.find(DBCF::by_code(party))) {
        customer->add(field, amount);
        books.write(*customer);
    }
}

static bool has_delivery_notes(Books& books, Head invoice)
{
    if (!rules::is_invoice_of_notes(invoice))
        return false;
    // Goes through all documents of the invoice's customer and lets the rule pick the notes that
    // belong to it; the callback keeps returning true so that none is left out.
    rules::NotesOfInvoice notes(invoice);
    const auto party = DBDF::by_party(invoice[DBDF::party]);
    books.each(party, party, [&](const Filed<DBDF::Stored>& head) { return notes.look_at(head), true; });
    return !notes.numbers().empty();
}

// What came back with the note comes off its invoice.
static LireEuro still_to_invoice(Books& books, const SalesDocument& document)
{
    const LireEuro amount = rules::still_to_invoice(document.head);
    // The sign turns only for a causal of return: a note over 100 adds 100 to the exposure, a
    // returning one takes 100 off.
    const bool comes_back
        = amount != LireEuro() && read_causal(books, document.head[DBDF::causal]).is_return();
    return comes_back ? -amount : amount;
}

void post_document_credit(Books& books, const SalesDocument* before, SalesDocument* after)
{
    // Checked before any exposure is changed. The invoice's notes would otherwise be left naming
    // an invoice that is gone.
    if (!after && has_delivery_notes(books, before->head))
        books.refuse(refusal::invoice_has_delivery_notes);
    // Each amount goes to the party of its own version, so a corrected customer moves the exposure
    // from the former one to the new one.
    if (before)
        add_exposure(books, before->head[DBDF::party], DBCF::CFf3, -still_to_invoice(books, *before));
    if (after)
        add_exposure(books, after->head[DBDF::party], DBCF::CFf3, still_to_invoice(books, *after));
}

// ---- Numbers

static std::optional<Filed<TBTD::Stored>> counter_of(Books& books, Head head, bool of_previous_year)
{
    // A type that borrows its numbers is replaced by the one that get_indirect_tdcd names for the
    // kind. Two types may thus share a counter, and documents have to be compared by counter, not
    // by type.
    auto type = books.find(TBTD::by_code(head[DBDF::type]));
    const bool has_none = type && rules::last_number(*type, of_previous_year) == rules::borrows_numbers;
    return has_none ? books.find(TBTD::by_code(get_indirect_tdcd(kind_of(head)))) : type;
}

namespace {

// A number given out and its day. Day 0 means that no day is known.
struct Issued {
    std::int32_t number = 0;
    DayNumber date = 0;
};

}

static constexpr int a_year = 366;  // numbers come again every year

// Those before it may be gone already. A type without documents begins where somebody has set it.
static Issued last_stored_before(Books& books, Head gone, const Filed<TBTD::Stored>& counter)
{
    const bool of_previous_year = gone[DBDF::previous_year];
    const bool of_both_years = rules::counts_years_together(counter);
    std::optional<Filed<DBDF::Stored>> last;
    // Goes down number by number and stops at the first that has a fitting document. If 15 goes
    // and 14 and 13 are missing, 12 is the answer.
    for (std::int32_t number = gone[DBDF::number] - 1; number > 0 && !last; --number)
        for (const auto& other : books.all(DBDF::by_number(number))) {
            const bool comes_before
                = other[DBDF::previous_year] == of_previous_year && other[DBDF::date] <= gone[DBDF::date];
            // Drafts don't count. A document 366 days older or more belongs to an earlier round of
            // the same numbers, and among several with one number the latest day wins.
            if (!other[DBDF::confirmed] || !(comes_before || of_both_years)
                || gone[DBDF::date] - other[DBDF::date] >= a_year
                || (last && other[DBDF::date] <= (*last)[DBDF::date]))
                continue;
            if (const auto own = counter_of(books, other, of_previous_year); own && own->id == counter.id)
                last = other;
        }
    // With nothing found the counter steps back by one, without a day: deleting 8 gives 7, and
    // deleting 1 gives 0.
    if (!last)
        return {gone[DBDF::number] - 1};
    // Where both years share a counter, the document found may be of the other year. Its number
    // holds, but its day says nothing about this year's last one.
    const bool has_date = (*last)[DBDF::previous_year] == of_previous_year;
    return {(*last)[DBDF::number], has_date ? (*last)[DBDF::date] : DayNumber()};
}

// The next document comes behind the corrected day, and behind that of the last one.
static void follow_corrected_date(Books& books, Head before, Head now)
{
    const bool of_previous_year = before[DBDF::previous_year];
    const auto last_date = rules::last_date(of_previous_year);
    auto counter = counter_of(books, before, of_previous_year);
    // Only the document whose day the counter remembers can change it. A correction of any other
    // leaves the counter alone.
    if (!counter || (*counter)[last_date] != before[DBDF::date])
        return;
    Record<DBDF::Stored> next(before.bytes());
    // If the counter has gone past this document, the search has to start below the next free
    // number, so that later documents of the same day are seen, too.
    if (const std::int32_t last = rules::last_number(*counter, of_previous_year);
        last != before[DBDF::number])
        next.set(DBDF::number, last + 1);
    const DayNumber other = last_stored_before(books, next, *counter).date;
    // If the counter stood at day 100 and the document moves to day 97 while another is of day 99,
    // the counter goes to 99.
    counter->set(last_date, std::max<DayNumber>(now[DBDF::date], other));
    books.write(*counter);
}

// Follows a corrected day, and gives the number back when the last document of its counter is
// deleted. Drafts, invoiced notes and what the ledger has keep the counter as it is.
void post_document_number(Books& books, const SalesDocument* before, SalesDocument* after)
{
    if (before && after && before->head[DBDF::confirmed]
        && before->head[DBDF::date] != after->head[DBDF::date])
        follow_corrected_date(books, before->head, after->head);
    if (after || !before->head[DBDF::confirmed] || is_invoiced_note(before->head)
        || rules::is_in_the_ledger(before->head, books.status()))
        return;
    const Head gone = before->head;
    const bool of_previous_year = gone[DBDF::previous_year];
    auto counter = counter_of(books, gone, of_previous_year);
    // Only the highest number can be given back. If 14 is deleted while the counter stands at 15,
    // the gap stays.
    if (!counter || rules::last_number(*counter, of_previous_year) != gone[DBDF::number])
        return;
    // A note that somebody else has numbered may have borne the number of ours.
    for (const auto& other : books.all(DBDF::by_number(gone[DBDF::number]))) {
        // If another confirmed document of the same counter and calendar year bears this number,
        // it is still in use and the counter must not go back.
        const auto own = counter_of(books, other, of_previous_year);
        if (other.id != before->number() && other[DBDF::confirmed] && own && own->id == counter->id
            && calendar_date(other[DBDF::date]).year == calendar_date(gone[DBDF::date]).year)
            return;
    }
    Issued last = last_stored_before(books, gone, *counter);
    const Issued purged {(*counter)[TBTD::purged], (*counter)[TBTD::purged_date]};
    // A gap right below the deleted number means that others were deleted or purged before it, and
    // how far the counter may fall has to be decided. With no gap, the document found is the
    // answer.
    if (last.number < gone[DBDF::number] - 1) {
        // The ledger still has the entries of deleted invoices. The last purge may be of the new year, and
        // says nothing of the old one's.
        const bool is_unknown = of_previous_year && purged.date > gone[DBDF::date];
        // Steps back by one only, so that no number is given out again that the ledger may still
        // have.
        if (is_unknown || (is_posted_to_the_ledger(kind_of(gone)) && books.status()[SYST::posts_to_accounts]))
            last.number = gone[DBDF::number] - 1;
        else if (last.number < purged.number && purged.number < gone[DBDF::number] && last.date <= purged.date
            && purged.date <= gone[DBDF::date])
            last = purged;
    }
    // Number and day are set together, since a later correction of a day compares the counter's
    // day with the document's.
    rules::set_last_number(*counter, of_previous_year, last.number);
    counter->set(rules::last_date(of_previous_year), last.date);
    books.write(*counter);
}

// Of a bill that says what each of its documents collects: a second invoice may have joined it while somebody
// had it open.
static void add_up_instalments(Record<DBEF::Stored>& bill)
{
    // Instalments of 300 and 200 make the amount 500. If they come to nothing, the amount stays as
    // it was typed.
    rules::LireEuro sum;
    for (const auto& place : DBEF::document)
        sum = rules::sum(sum, bill[place][DBEF::Document::instalment]);
    if (sum != rules::LireEuro())
        bill.set(DBEF::amount, sum);
}

// By the documents that it collects.
static std::map<std::string, rules::LireEuro> instalments_of(const Record<DBEF::Stored>& bill)
{
    using namespace DBEF::Document;
    // Keyed by reference, so the order of the places on the bill doesn't matter, and two places
    // with the same document add up. Places without a reference are left out.
    std::map<std::string, rules::LireEuro> instalments;
    for (const auto& place : DBEF::document)
        if (const auto document = bill[place]; !document.blank(reference)) {
            auto& sum = instalments[item_reference(document[date], document[reference])];
            sum = rules::sum(sum, document[instalment]);
        }
    return instalments;
}

// Its mark has opened the items of the documents that it has.
static bool leaves_returned_items(const Record<DBEF::Stored>& before, const Record<DBEF::Stored>& after)
{
    // Both versions must bear the mark: a bill that is being marked, or whose mark is taken off,
    // may change. Moving a document to another place on the bill isn't a change either.
    return before[DBEF::unpaid] && after[DBEF::unpaid]
        && (before[DBEF::party] != after[DBEF::party] || instalments_of(before) != instalments_of(after));
}

// Of the latest of its documents: a bill is issued with its invoice.
static DayNumber issued_on(const Record<DBEF::Stored>& bill)
{
    // Day 0 comes out if no place has a date.
    DayNumber latest = 0;
    for (const auto& place : DBEF::document)
        latest = std::max(latest, bill[place][DBEF::Document::date]);
    return latest;
}

// Posts a bill that is new, changed or deleted. The amount is added up first, because the exposure
// further down is reckoned from it.
void post_bill(Books& books, const Record<DBEF::Stored>* before, Record<DBEF::Stored>* after)
{
    if (after)
        add_up_instalments(*after);
    // Refused before any item or exposure is touched.
    if (before && after && leaves_returned_items(*before, *after))
        books.refuse(refusal::returned_bill_stays);
    if (before)
        post_items_of_note(books, *before, after);
    // The former amount comes off its own party before the new one is added, so a bill saved
    // unchanged leaves the exposure as it was.
    if (before)
        add_exposure(books, (*before)[DBEF::party], DBCF::CFf2, -rules::still_to_pay(*before));
    if (after) {
        add_exposure(books, (*after)[DBEF::party], DBCF::CFf2, rules::still_to_pay(*after));
        books.note_last_date(SYST::last_bill_date, issued_on(*after));
    }
}

}
