/*
 * Turns what was noticed while a card was read, and what the archives here hold beside it, into
 * warnings that CardImport collects. warn_of() is the general pass and calls the checks on cells,
 * typed entries, payee and asset itself. The checks on counted goods, a second opening and a
 * repeated order aren't part of it, so a caller has to ask for them separately. columns_to_add()
 * stands apart: it warns of nothing and returns a text for the caller to use.
 */
#include "norvo/exchange/cards/card_warnings.h"

#include "common/arrivals.h"
#include "common/upkeep.h"
#include "kt4/base/text.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/exchange/cards/contradictions.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/typed_entries.h"
#include "norvo/session/company_records.h"
#include "norvo/warehouse/late_goods.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPN.h"
#include "records/DBRA.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRN.h"
#include "records/DBRO.h"
#include "records/DBRY.h"
#include "records/TBXF.h"
#include "rules/document_numbers.h"

#include <algorithm>
#include <span>

namespace norvo {

void warn_of_cells(const ReadCard& came, CardImport& cards)
{
    for (const auto& [warning, words] : came.told_of_cells)
        cards.warn(warning, words);
}

void warn_of_entry(const ReadCard& came, CardImport& cards)
{
    for (const TypedEntry::Said& said : came.of_card)
        cards.warn(said.code, said.field);
}

void warn_of_counted_goods(const ReadCard& came, CardImport& cards)
{
    // Goods are counted by movement, so the card is first brought to one: a DBMV card is its own,
    // a DBDF card is looked up by its number. From other archives it stays 0, and nothing is
    // asked.
    const std::int32_t number = came.card.number();
    const std::int32_t movement = came.archive.code == DBMV::code ? number
        : came.archive.code == DBDF::code                         ? find_record(DBMV::by_document(number)).id
                                                                  : 0;
    const std::string articles = movement == 0 ? "" : counted_before_it_came(movement);
    if (!articles.empty())
        cards.warn(warning::counted_before_it_came, std::string(trim(articles)));
}

void warn_of_payee_and_asset(ReadCard& came, CardImport& cards)
{
    // Only chooses the wording: the same finding is "stays there" for a card with a mark that is
    // neither here nor was deleted here, and "missing" for the others.
    const bool comes_from_another_archive = !came.own && !came.mark.empty() && came.was_deleted == 0;
    // Without a card of ours this is an empty entry, so whatever the new one names counts as new.
    // With one, an asset that it named already isn't told again.
    const JournalEntry before = came.own ? entry_in(*came.own) : JournalEntry();
    const JournalEntry entry = entry_in(came.card);
    if (names_new_payee(before, entry) && !entry.head[DBPN::is_takings] && !has_paid_its_fees(entry))
        cards.warn(comes_from_another_archive ? warning::fee_stays_there : warning::fee_missing);
    if (entry.head[DBPN::names_asset] && !before.head[DBPN::names_asset])
        cards.warn(comes_from_another_archive ? warning::asset_stays_there : warning::asset_missing);
}

// The next document would follow a number that somebody has mistyped.
static bool leaves_gap(const IssuedNumber& document)
{
    // No counter, no gap. Otherwise only a jump upwards counts: with 41 as the last number, 42 and
    // anything below pass, and 43 warns. The last number is that of the document's own year.
    const std::int32_t counter = counter_behind(document);
    return counter != 0
        && document.issued.number
        > rules::last_number(record_by_id<TBTD::Stored>(counter), document.previous_year) + 1;
}

void warn_of(ReadCard& came, CardImport& cards)
{
    came.warn(cards);
    warn_of_cells(came, cards);
    if (came.has_no_end)
        cards.warn(warning::last_line_without_end);
    for (const std::int32_t warning : contradictions_in(came.archive.code, came.card))
        cards.warn(warning);
    warn_of_entry(came, cards);
    // The check reads the card as an entry, so cards of other archives mustn't reach it.
    if (came.archive.code == DBPN::code)
        warn_of_payee_and_asset(came, cards);
    if (came.is_draft_of_issued && !came.own)
        cards.warn(warning::copy_is_draft);
    if (leaves_gap(number_given(came.archive.code, came.card.bytes())))
        cards.warn(warning::number_leaves_gap);
}

// Has to run before the card is stored, or the scan could meet the card itself. It ends at the
// first opening of the same year, so there is one warning at most.
void warn_of_second_opening(database::EntryHead came, CardImport& cards)
{
    if (came[DBPN::reason] != fixed_codes()[TBXF::opening_reason])
        return;
    for (const auto& entry : scan(DBPN::by_number()))
        if (entry[DBPN::opens_year] && entry[DBPN::previous_year] == came[DBPN::previous_year])
            return cards.warn(warning::accounts_open_already, "Registrazione: " + std::to_string(entry.id));
}

// Compares row by row in order, so the same goods in another sequence are another order. Two
// orders without rows are alike.
static bool has_goods_of(std::int32_t order, Card& came)
{
    int place = 0;
    for (const auto& row : scan(DBRO::by_head(order))) {
        // Stops before a row is read that the card hasn't got: with three rows here and two in the
        // card, the third ends it.
        if (++place > came.rows())
            return false;
        const RecordView<DBRO::Stored> other(came.row(place));
        if (row[DBRO::article] != other[DBRO::article]
            || row[DBRO::quantity].typed() != other[DBRO::quantity].typed())
            return false;
    }
    // Catches the opposite case: two rows here and three in the card leave place at 2.
    return place == came.rows();
}

void warn_of_order_before(Card& came, CardImport& cards)
{
    const RecordView<DBOR::Stored> order(came.bytes());
    // The date narrows the scan, and the rows, which need a scan of their own, are compared last.
    // Two empty references are equal too, so then party and goods decide.
    for (const auto& known : scan(DBOR::by_date(order[DBOR::date])))
        if (known[DBOR::party] == order[DBOR::party]
            && known[DBOR::their_reference] == order[DBOR::their_reference]
            && has_goods_of(known[DBOR::internal_number], came))
            return cards.warn(warning::order_came_before,
                "Numero interno: " + std::to_string(known[DBOR::internal_number]));
}

// These lists mix fields of the head and of the rows. columns_to_add() tells them apart by id, so
// a row field whose id the head's definition also had would be looked for in the head.
static constexpr Field of_documents[] = {DBDF::party, DBRI::article, DBRI::quantity};
static constexpr Field of_customer_orders[] = {DBOR::party, DBRO::article, DBRO::quantity};
static constexpr Field of_purchase_orders[] = {DBAQ::party, DBRA::article, DBRA::quantity};
static constexpr Field of_quotes[] = {DBOF::party, DBRY::article, DBRY::quantity};
static constexpr Field of_movements[] = {DBMV::causal, DBRM::article, DBRM::quantity};
static constexpr Field of_entries[] = {DBPN::reason, DBRN::debit_account, DBRN::credit_account, DBRN::debit};
static constexpr Field of_invoices[] = {
    DBPN::reason, DBPN::document, DBRN::debit_account, DBRN::credit_account, DBRN::taxable, DBRN::vat_code};
static constexpr Field of_takings[] = {DBPN::reason, DBRN::credit_account, DBRN::taxable, DBRN::vat_code};

static std::span<const Field> typed_into_entry(int type)
{
    if (type == DBPN::general)
        return of_entries;
    if (type == DBPN::invoice || type == DBPN::intra_eu)
        return of_invoices;
    // Every type not named above ends here, a new one too.
    return of_takings;
}

// What nothing proposes.
static std::span<const Field> typed_into(Code archive, ConstBytes head)
{
    switch (archive) {
    case DBDF::code:
        return of_documents;
    case DBOR::code:
        return of_customer_orders;
    case DBAQ::code:
        return of_purchase_orders;
    case DBOF::code:
        return of_quotes;
    case DBMV::code:
        return of_movements;
    case DBPN::code:
        return typed_into_entry(RecordView<DBPN::Stored>(head)[DBPN::type]);
    default:
        return {};
    }
}

std::string columns_to_add(ReadCard& came)
{
    // Only a card that is new, without a mark and not a copy is asked for columns; for others the
    // text is empty.
    if (came.own || !came.mark.empty() || came.copied_from != 0)
        return {};
    std::string names;
    for (const Field& field : typed_into(came.archive.code, came.card.bytes())) {
        const bool is_of_head = std::ranges::count(came.archive.definition->fields, field.id, &Field::id) > 0;
        // A head column is missing if the head's list has it. For row columns the first row speaks
        // for all, and a card without rows lacks every one of them; that test also keeps front()
        // from an empty list.
        const bool is_missing = is_of_head
            ? std::ranges::count(came.left_out.of_head, field.id, &Field::id) > 0
            : came.left_out.of_rows.empty()
                || std::ranges::count(came.left_out.of_rows.front(), field.id, &Field::id) > 0;
        if (is_missing)
            add_to_list(names, name_of_column(came.archive.code, is_of_head ? 1 : 2, field.id));
    }
    return names.empty() ? "" : "Colonne che il file non ha, e che una scheda nuova vuole: " + names;
}

}
