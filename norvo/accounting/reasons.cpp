/*
 * Answers what an entry's reason permits and whether a date can be registered. The first functions
 * judge a reason record by its kind, its handling of open items and its handling of VAT. The later
 * ones look up the reason's VAT register and the company status to compare dates with what is
 * already printed, settled or registered. Checks return 0 when they pass and a refusal otherwise,
 * and where several apply the first refusal wins.
 */
#include "norvo/accounting/reasons.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/table_values.h"
#include "norvo/trade/year_question.h"
#include "records/TBRV.h"

namespace norvo {

bool is_purchase(const Reason& reason)
{
    return reason[TBCC::kind] == lcat::purchase_invoice || reason[TBCC::kind] == lcat::purchase_credit_note;
}

bool is_credit_note(const Reason& reason)
{
    return reason[TBCC::kind] == lcat::purchase_credit_note || reason[TBCC::kind] == lcat::sales_credit_note;
}

bool suits_entry(const Reason& reason, int type)
{
    const int kind = reason[TBCC::kind];
    if (type == DBPN::general)
        return kind == lcat::general;
    if (type == DBPN::takings || type == DBPN::apportioned_takings)
        return kind == lcat::takings;
    // Invoices and intra-EU entries take the same kinds: those above general, without takings. An
    // entry type not named in this function suits no reason.
    return (type == DBPN::invoice || type == DBPN::intra_eu) && kind > lcat::general && kind != lcat::takings;
}

bool moves_open_items(const Reason& reason)
{
    return reason[TBCC::open_items] == lcap::raises || reason[TBCC::open_items] == lcap::lowers;
}

// A purchase under reverse charge or self-invoice leaves the VAT out of what the supplier is paid;
// a sale under the same handling doesn't. Split payment leaves it out for both.
bool owes_vat(const Reason& reason)
{
    const int handling = reason[TBCC::vat_handling];
    const bool integrates = handling == lcai::reverse_charge || handling == lcai::self_invoice;
    return handling != lcai::split_payment && !(is_purchase(reason) && integrates);
}

static Result chkpatype(const Reason& from, const Reason& to)
{
    const auto opens = [](const Reason& reason) { return reason[TBCC::open_items] == lcap::opens; };
    // Raising and lowering count as alike, so a change between those two passes. Going from either
    // to opening, or to no open items, is refused.
    const bool alike = opens(from) == opens(to) && moves_open_items(from) == moves_open_items(to);
    return alike ? 0 : refusal::other_item_handling;
}

// The VAT of an invoice follows any reason. But an entry that collects some may name the invoice in its head,
// which under another reason it couldn't.
static Result check_iva_differita_type(const Reason& from, const Reason& to)
{
    const int handling = from[TBCC::vat_handling];
    return database::collects_vat(handling) && to[TBCC::vat_handling] != handling
        ? refusal::other_deferred_vat
        : 0;
}

Result check_change_of_reason(const Reason& from, const Reason& to)
{
    const Result items = chkpatype(from, to);
    return items.ok() ? check_iva_differita_type(from, to) : items;
}

static auto register_of(std::string_view reason)
{
    return find_record(TBRV::by_code(find_record(TBCC::by_code(reason))[TBCC::vat_register]));
}

Result check_vat_is_open(DayNumber date, std::string_view reason)
{
    // The last printed day is itself closed: with a register printed to 31 March, 31 March is
    // refused and 1 April goes on to the test against the settlement.
    if (date <= register_of(reason)[TBRV::printed_to])
        return refusal::register_printed;
    return date <= company_status()[SYST::settled_to] ? refusal::vat_settled : 0;
}

DayNumber last_registration(VatYear year, std::string_view reason)
{
    const auto vat_register = register_of(reason);
    // Every year but the next one is answered with the current year's date.
    return vat_register[year == VatYear::next ? TBRV::last_date_next_year : TBRV::last_date];
}

}

int ReadCausCont(std::string_view code, norvo::Reason* reason)
{
    const auto found = find_record(TBCC::by_code(code));
    // Callers that want just the kind pass no record.
    if (found && reason)
        *reason = found;
    return found[TBCC::kind];
}

Result ChkCausCont_x_IvaDiff(std::string_view code, int kind)
{
    const auto reason = find_record(TBCC::by_code(code));
    const int handling = reason[TBCC::vat_handling];
    // A kind other than cash basis is judged as deferred VAT. In both cases the invoice's handling
    // and that of its collection suit.
    const bool suits = kind == lfdk::cash_basis
        ? handling == lcai::cash_basis || handling == lcai::cash_basis_collection
        : handling == lcai::deferred || handling == lcai::deferred_collection;
    return suits && reason[TBCC::kind] != lcat::general ? 0 : refusal::unsuitable_reason;
}

norvo::VatYear anno_iva_rif(DayNumber date)
{
    using enum norvo::VatYear;
    // With 2023 as the VAT year, a day in 2024 belongs to the next one, and a day in 2022 or 2025
    // to neither.
    const int later = calendar_date(date).year - norvo::company_status()[SYST::vat_year];
    return later == 0 ? current : later == 1 ? next : other;
}

Result CheckData_CC(DayNumber date, std::string_view reason)
{
    // The day of the last registration is still accepted.
    return date < norvo::last_registration(anno_iva_rif(date), reason) ? refusal::register_goes_further : 0;
}

Result CheckDataRegPN(DayNumber date, norvo::DateCheck check)
{
    if (date == 0)
        return refusal::value_needed;
    if (cdtsys(date) > 0)
        return norvo::refuse_later_day();
    // The status is refreshed first, so that the day below isn't compared with an older reading of
    // it.
    if (const Result read = ZRTUpdate_Local_Systatus(norvo::zrt_udp.status); !read.ok())
        return read;
    if (date <= norvo::company_status()[SYST::journal_printed_to])
        return refusal::before_final_journal;
    DayNumber start = 0;
    DayNumber end = 0;
    get_inizio_fine_esercizio(start, end, norvo::zrt_udp.previous_year);
    if (date < start)
        return norvo::refuse_earlier_day(date);
    // Without an end of the fiscal year there is nothing more to compare, and the VAT year isn't
    // looked at either.
    if (check == norvo::DateCheck::start_of_year || end == 0)
        return 0;
    if (date > end)
        return refusal::after_year_end;
    return anno_iva_rif(date) == norvo::VatYear::other ? refusal::year_not_open : 0;
}
