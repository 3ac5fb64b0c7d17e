/*
 * Makes again what confirming a document had made beside it, once the document is stored here
 * anew. make_again_what_it_had reads it, puts its name in order, may warn about its number, and
 * then goes on to the entry and the bills. A posting that fails doesn't stop it but leaves a
 * warning and a flag on the document.
 */
#include "norvo/exchange/cards/returned_document.h"

#include "common/arrivals.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/sales/document_bills.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/shipped_orders.h"
#include "norvo/session/company_records.h"
#include "records/DBEF.h"
#include "records/DBPN.h"
#include "rules/issued_documents.h"

#include <algorithm>

namespace norvo {

// ---- Its entry

static bool keeps_entries()
{
    constexpr std::int32_t handed_over = 2;
    // With posting on, a setting of 1 gives true, while 2 and 3 contain the bit of handed_over and
    // give false.
    return company_status()[SYST::posts_to_accounts]
        && (company_status()[SYST::posting_to_accounts] & handed_over) == 0;
}

// Another program may have got the first one, and would have it twice.
static Result post_again(const Document& document)
{
    // This isn't ok, so bring_into_the_books adds its warning and sets not_in_accounts.
    if (is_exchanged(DBPN::code))
        return database::code::cancelled;
    Transaction transaction;
    Result posted = check_posting(document);
    if (posted.ok())
        posted = create_pn_from_df(document);
    return posted.ok() ? transaction.commit() : posted;
}

static Result bring_into_the_books(const Document& document, std::vector<std::int32_t>& warnings)
{
    const bool comes_back = is_exchanged(DBPN::code) && !is_for_other_program(DBPN::code);
    // post_again has to stay last because it writes: it runs only where the entry doesn't come
    // back by itself, the company keeps entries and the document isn't kept out of the accounts.
    if (comes_back || !keeps_entries() || document.head[DBDF::not_in_accounts] || post_again(document).ok())
        return 0;
    warnings.push_back(warning::returned_without_entry);
    return change_card<DBDF::Stored>(
        document.number(), [](auto& head) { return head.set(DBDF::not_in_accounts), 0; });
}

// ---- Its bills, which somebody may have typed again

static bool has_bills(DocumentHead head)
{
    for (const auto& bill : scan(DBEF::by_party(head[DBDF::party])))
        if (rules::collects(bill, head))
            return true;
    return false;
}

static Result make_bills(const Document& document)
{
    // One bill that belongs to the document is enough for none to be made, or the party would have
    // them twice.
    if (!makes_bills(kind_of(document.head)) || has_bills(document.head))
        return 0;
    TypeLock others;
    return create_eff_from_df(document, others);
}

// ---- Its number, which this side may have given again meanwhile

static bool has_its_number(DocumentHead head, DocumentHead other)
{
    const auto same = [&](const auto&... field) { return ((head[field] == other[field]) && ...); };
    // The scan by number finds the document itself as well, and the internal number keeps it from
    // matching. That the numbers are equal comes from that scan.
    return other[DBDF::confirmed] && head[DBDF::internal_number] != other[DBDF::internal_number]
        && same(DBDF::type, DBDF::suffix, DBDF::previous_year);
}

static bool is_number_given_again(DocumentHead head)
{
    for (const auto& other : scan(DBDF::by_number(head[DBDF::number])))
        if (has_its_number(head, other))
            return true;
    return false;
}

Result make_again_what_it_had(std::int32_t number, std::vector<std::int32_t>& warnings)
{
    Document document;
    if (const Result read = read_card(number, document); !read.ok())
        return read;
    const DocumentHead head = document.head;
    if (!head[DBDF::confirmed])
        return 0;
    if (const Result named = name_document_in_order(document); !named.ok())
        return named;
    const bool is_note = kind_of(head) == rules::DocumentKind::delivery_note;
    // Where the list already has this warning, none about the number is added.
    const bool is_told = std::ranges::count(warnings, warning::notes_invoiced_before) > 0;
    if (!is_told && (is_note || is_posted_to_the_ledger(kind_of(head))) && is_number_given_again(head))
        warnings.push_back(is_note ? warning::note_number_given_again : warning::number_given_again);
    if (!is_posted_to_the_ledger(kind_of(head)))
        return 0;
    // An entry that was only warned about still gives its bills: the result is then that of
    // setting the flag.
    const Result posted = bring_into_the_books(document, warnings);
    return posted.ok() ? make_bills(document) : posted;
}

}
