#include "norvo/accounting/journal/mirrors.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/company_records.h"
#include "records/TBRV.h"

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

static JournalEntry do_pn_inversione(
    const JournalEntry& purchase, std::string_view reason, const std::string& customer)
{
    JournalEntry mirror = mirror_of(purchase, reason, customer);
    if (purchase.head[DBPN::vat_handling] == lcai::reverse_charge_by_code)
        std::erase_if(mirror.vat_rows, [](const VatRow& line) { return !line.terms().reverse_charge; });
    return mirror;
}

static JournalEntry do_pn_inversione_contabile(const JournalEntry& purchase)
{
    const auto fixed = fixed_codes();
    return do_pn_inversione(
        purchase, fixed[TBXF::reverse_charge_reason], fixed[TBXF::reverse_charge_customer]);
}

static JournalEntry do_pn_autofattura(const JournalEntry& purchase)
{
    const auto fixed = fixed_codes();
    return do_pn_inversione(purchase, fixed[TBXF::self_invoice_reason], fixed[TBXF::self_invoice_customer]);
}

static JournalEntry do_pnautocee(const JournalEntry& purchase)
{
    const auto fixed = fixed_codes();
    JournalEntry mirror = mirror_of(purchase, fixed[TBXF::intra_eu_reason], fixed[TBXF::intra_eu_customer]);
    mirror.head.set(DBPN::foreign_supplier, purchase.party);
    return mirror;
}

static bool is_mirrored(database::EntryHead head)
{
    const int handling = head[DBPN::vat_handling];
    const bool owes_vat = handling == lcai::reverse_charge || handling == lcai::reverse_charge_by_code
        || handling == lcai::self_invoice;
    return !head[DBPN::sale]
        && (head[DBPN::type] == DBPN::intra_eu || (head[DBPN::type] == DBPN::invoice && owes_vat));
}

// Without a reason or rows where none is due.
static JournalEntry due_mirror(const JournalEntry& purchase)
{
    if (!is_mirrored(purchase.head))
        return {};
    if (purchase.head[DBPN::type] == DBPN::intra_eu)
        return do_pnautocee(purchase);
    return purchase.head[DBPN::vat_handling] == lcai::self_invoice ? do_pn_autofattura(purchase)
                                                                   : do_pn_inversione_contabile(purchase);
}

static bool is_due(const JournalEntry& mirror)
{
    return !mirror.head.blank(DBPN::reason) && !mirror.vat_rows.empty();
}

static bool alike(const JournalEntry& one, const JournalEntry& other)
{
    const auto document = [](const JournalEntry& entry) {
        return std::tuple(entry.head[DBPN::date], entry.head[DBPN::reason], entry.head[DBPN::document],
            entry.head[DBPN::document_date], entry.head[DBPN::foreign_supplier]);
    };
    const auto row = [](const VatRow& line) {
        return std::tuple(
            line.account, line.taxable, line.vat_code, line.vat, line.taxable_in_currency, line.description);
    };
    return document(one) == document(other) && one.party == other.party
        && std::ranges::equal(one.vat_rows, other.vat_rows, {}, row, row);
}

static Result write(JournalEntry& mirror)
{
    if (!is_due(mirror))
        return 0;
    return mirror.party.empty() ? Result(refusal::fixed_accounts_missing) : write_entry(mirror);
}

// Nothing links the two: the mirror is the entry that still is what the purchase made of it.
static std::int32_t find_mirror(const JournalEntry& expected, std::int32_t purchase)
{
    for (const auto& book : scan(TBRV::by_code()))  // its reason may name another by now
        for (const auto& entry : scan(DBPN::by_register(book[TBRV::RVCD], expected.head[DBPN::date]))) {
            JournalEntry stored;
            if (entry.id > purchase && entry[DBPN::reason] == expected.head[DBPN::reason]
                && read_entry(entry.id, stored).ok() && alike(stored, expected))
                return entry.id;
        }
    return 0;
}

std::int32_t mirror_of_purchase(const JournalEntry& purchase)
{
    const JournalEntry mirror = due_mirror(purchase);
    return is_due(mirror) ? find_mirror(mirror, purchase.number()) : 0;
}

Result update_mirror(const JournalEntry& before, const JournalEntry& after)
{
    if (!is_mirrored(before.head) && !is_mirrored(after.head))
        return 0;
    if (const Result read = ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes); !read.ok())
        return read;
    const JournalEntry stale = due_mirror(before);
    JournalEntry mirror = due_mirror(after);
    if (!is_due(stale))
        return write(mirror);
    if (alike(stale, mirror))
        return 0;
    const std::int32_t number = find_mirror(stale, before.number());
    if (number == 0)
        return refusal::not_in_archive;
    if (!is_due(mirror))
        return ZRTDeleteArc(DBPN::code, number);
    const auto stored = record_by_id<DBPN::Stored>(number);
    mirror.head.set(DBPN::number, number).set(any_card::has_notes, stored[any_card::has_notes]);
    if (anno_iva_rif(stored[DBPN::date]) == anno_iva_rif(mirror.head[DBPN::date]))
        mirror.head.set(DBPN::protocol, stored[DBPN::protocol]);
    return write(mirror);
}

}
