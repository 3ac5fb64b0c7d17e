/*
 * Answers questions about a journal entry as a whole from its head and, for the party and what he
 * owes, from row 0. keep_reason_kind writes flags into the head that mirrors_purchase reads later,
 * and take_vat_along may clear the VAT date there. item_reference builds the text that item_key
 * splits again, so both must agree on its form.
 */
#include "database/entry_facts.h"

#include "common/lists.h"
#include "rules/account_code.h"

namespace database {

bool defers_vat(int handling)
{
    return handling == lcai::deferred || handling == lcai::cash_basis;
}

bool collects_vat(int handling)
{
    return handling == lcai::deferred_collection || handling == lcai::cash_basis_collection;
}

int collection_handling(int deferring)
{
    // Expects a handling that defers_vat accepts, since everything but cash_basis comes out as
    // deferred_collection.
    return deferring == lcai::cash_basis ? lcai::cash_basis_collection : lcai::deferred_collection;
}

void keep_reason_kind(RecordRef<DBPN::Stored> head, RecordView<TBXF::Stored> fixed_codes)
{
    const std::string reason = head[DBPN::reason];
    head.set(DBPN::keeps_reason_kind)
        .set(DBPN::reverse_charge_reason, reason == fixed_codes[TBXF::reverse_charge_reason])
        .set(DBPN::self_invoice_reason, reason == fixed_codes[TBXF::self_invoice_reason])
        .set(DBPN::intra_eu_reason, reason == fixed_codes[TBXF::intra_eu_reason]);
}

bool mirrors_purchase(EntryHead head, const std::string& party, RecordView<TBXF::Stored> fixed_codes)
{
    // A mirrored entry's number decides alone. Otherwise the kept flag and the customer must match
    // within the same pair.
    return head[DBPN::mirrored_entry] != 0
        || (head[DBPN::intra_eu_reason] && party == fixed_codes[TBXF::intra_eu_customer])
        || (head[DBPN::reverse_charge_reason] && party == fixed_codes[TBXF::reverse_charge_customer])
        || (head[DBPN::self_invoice_reason] && party == fixed_codes[TBXF::self_invoice_customer]);
}

bool is_party(std::string_view account)
{
    const rules::AccountKind kind = rules::account_kind(account);
    return kind == rules::AccountKind::customer || kind == rules::AccountKind::supplier;
}

bool has_party_in_every_line(EntryHead head)
{
    return head[DBPN::split_payment] || (head[DBPN::is_intra_eu] && !head[DBPN::sale]);
}

bool has_row_of_party(EntryHead head)
{
    return head[DBPN::type] != DBPN::general && head[DBPN::type] != DBPN::apportioned_takings
        && !has_party_in_every_line(head);
}

std::string party_of(const StoredEntry& entry)
{
    if (entry.rows.empty() || entry.head[DBPN::type] == DBPN::general)
        return {};
    const std::string party
        = entry.rows[0][entry.head[DBPN::sale] ? DBRN::debit_account : DBRN::credit_account];
    return party == other_rows ? std::string() : party;
}

rules::Dec owed_by(const StoredEntry& entry)
{
    // With the party in every line, row 0 would give only the first line's share, so the head's
    // taxable amount answers instead.
    if (entry.rows.empty() || has_party_in_every_line(entry.head))
        return entry.head[DBPN::taxable];
    return entry.rows[0][entry.head[DBPN::sale] ? DBRN::debit : DBRN::credit];
}

DayNumber document_date_of(EntryHead head)
{
    return head[head[DBPN::document_date] != 0 ? DBPN::document_date : DBPN::date];
}

DayNumber vat_date_of(EntryHead head)
{
    return head[head[DBPN::vat_date] != 0 ? DBPN::vat_date : DBPN::date];
}

bool take_vat_along(RecordRef<DBPN::Stored> head)
{
    const DayNumber month_before = head[DBPN::vat_date];
    // The day after a VAT date of 31 January is 1 February: an entry of 10 February keeps that
    // date, one moved to 5 March loses it.
    if (month_before == 0 || EndOfMonth(month_before + 1) == EndOfMonth(head[DBPN::date]))
        return false;
    head.set(DBPN::vat_date, 0);
    return true;
}

std::string item_reference(DayNumber document_date, std::string_view document)
{
    // Adding 100 keeps the leading zero: 2005 gives 105, then "05", and document 17 becomes
    // "0517".
    return std::to_string(100 + calendar_date(document_date).year % 100).substr(1).append(document);
}

KeyValue<DBPA::Stored> item_key(std::string_view party, std::string_view reference)
{
    // substr throws when it starts behind the end, so the length is capped; a short reference
    // leaves the number empty.
    const std::size_t year = std::min<std::size_t>(DBPA::year.length, reference.size());
    return DBPA::by_document(party, reference.substr(0, year), reference.substr(year));
}

}
