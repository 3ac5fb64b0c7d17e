#include "norvo/exchange/cards/card_warnings.h"

#include "common/arrivals.h"
#include "common/upkeep.h"
#include "database/card_header.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/exchange/cards/contradictions.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/typed_entries.h"
#include "rules/document_numbers.h"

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

// The desk would ask about them.
static void warn_of_payee_and_asset(ReadCard& came, CardImport& cards)
{
    const bool comes_from_another_archive = !came.own && !came.mark.empty() && came.was_deleted == 0;
    if (comes_from_another_archive)
        return;
    const JournalEntry before = came.own ? entry_in(*came.own) : JournalEntry();
    const JournalEntry entry = entry_in(came.card);
    if (names_new_payee(before, entry) && !entry.head[DBPN::is_takings] && !has_paid_its_fees(entry))
        cards.warn(warning::fee_missing);
    if (entry.head[DBPN::names_asset] && !before.head[DBPN::names_asset])
        cards.warn(warning::asset_missing);
}

// The next document would follow a number that somebody has mistyped.
static bool leaves_gap(const IssuedNumber& document)
{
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
    if (came.archive.code == DBPN::code)
        warn_of_payee_and_asset(came, cards);
    if (came.is_draft_of_issued && !came.own)
        cards.warn(warning::copy_is_draft);
    if (leaves_gap(number_given(came.archive.code, came.card.bytes())))
        cards.warn(warning::number_leaves_gap);
}

}
