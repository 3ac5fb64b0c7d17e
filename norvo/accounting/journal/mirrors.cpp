#include "norvo/accounting/journal/mirrors.h"

#include "common/errors-accounting.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/company_records.h"

namespace norvo {

// It takes the next number of its own register, and is nobody's to collect.
static JournalEntry mirror_of(
    const JournalEntry& purchase, std::string_view reason, const std::string& customer)
{
    JournalEntry mirror = purchase;
    mirror.head.set(DBPN::number, 0)
        .set(any_card::has_notes, false)
        .set(DBPN::flags, 0)
        .set(DBPN::previous_year, purchase.head[DBPN::previous_year])
        .set(DBPN::reason, reason)
        .set(DBPN::vat_register, "")
        .set(DBPN::protocol, 0)
        .set(DBPN::collection_reason, "");
    mirror.party = customer;
    mirror.open_item.clear();
    for (VatRow& line : mirror.vat_rows) {
        line.account = customer;
        if (purchase.head[DBPN::credit_note])
            for (rules::Dec* amount : {&line.taxable, &line.vat, &line.taxable_in_currency})
                *amount = -*amount;
    }
    return mirror;
}

static Result write(JournalEntry& mirror)
{
    if (mirror.head.blank(DBPN::reason) || mirror.vat_rows.empty())
        return 0;
    return mirror.party.empty() ? Result(refusal::fixed_accounts_missing) : write_entry(mirror);
}

static Result do_pn_inversione(
    const JournalEntry& purchase, std::string_view reason, const std::string& customer)
{
    JournalEntry mirror = mirror_of(purchase, reason, customer);
    if (purchase.head[DBPN::vat_handling] == lcai::reverse_charge_by_code)
        std::erase_if(mirror.vat_rows, [](const VatRow& line) { return !is_reverse_charged(line.vat_code); });
    return write(mirror);
}

static Result do_pn_inversione_contabile(const JournalEntry& purchase)
{
    const auto fixed = fixed_codes();
    return do_pn_inversione(
        purchase, fixed[TBXF::reverse_charge_reason], fixed[TBXF::reverse_charge_customer]);
}

static Result do_pn_autofattura(const JournalEntry& purchase)
{
    const auto fixed = fixed_codes();
    return do_pn_inversione(purchase, fixed[TBXF::self_invoice_reason], fixed[TBXF::self_invoice_customer]);
}

static Result do_pnautocee(const JournalEntry& purchase)
{
    const auto fixed = fixed_codes();
    JournalEntry mirror = mirror_of(purchase, fixed[TBXF::intra_eu_reason], fixed[TBXF::intra_eu_customer]);
    mirror.head.set(DBPN::foreign_supplier, purchase.party);
    return write(mirror);
}

bool is_mirrored(database::EntryHead head)
{
    const int handling = head[DBPN::vat_handling];
    const bool owes_vat = handling == lcai::reverse_charge || handling == lcai::reverse_charge_by_code
        || handling == lcai::self_invoice;
    return !head[DBPN::sale]
        && (head[DBPN::type] == DBPN::intra_eu || (head[DBPN::type] == DBPN::invoice && owes_vat));
}

Result write_mirror(const JournalEntry& purchase)
{
    if (!is_mirrored(purchase.head))
        return 0;
    if (const Result read = ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes); !read.ok())
        return read;
    if (purchase.head[DBPN::type] == DBPN::intra_eu)
        return do_pnautocee(purchase);
    return purchase.head[DBPN::vat_handling] == lcai::self_invoice ? do_pn_autofattura(purchase)
                                                                   : do_pn_inversione_contabile(purchase);
}

}
