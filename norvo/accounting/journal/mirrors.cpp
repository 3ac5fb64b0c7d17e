/*
 * Derives the second entry that such a purchase needs from the purchase itself, and keeps the
 * stored one in step with it. The head decides the kind, due_mirror builds the entry as it ought
 * to be, and find_mirror looks for the one in the registers. update_mirror does this for the
 * purchase before and after a change, then writes, rewrites, deletes or leaves the mirror alone.
 * Reasons and customers come from the fixed codes, so these have to be there before a mirror is
 * built.
 */
#include "norvo/accounting/journal/mirrors.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/company_records.h"
#include "records/TBRV.h"

#include <array>

namespace norvo {

namespace {

// Where the fixed codes say how a purchase is integrated. The mark on its mirror says what they said then.
struct Kind {
    Bit<DBPN::Stored> mark;
    TypedField<TBXF::Stored, std::string> reason;
    TypedField<TBXF::Stored, std::string> customer;
};

}

static const Kind intra_eu {DBPN::intra_eu_reason, TBXF::intra_eu_reason, TBXF::intra_eu_customer};
static const Kind self_invoice {
    DBPN::self_invoice_reason, TBXF::self_invoice_reason, TBXF::self_invoice_customer};
static const Kind reverse_charge {
    DBPN::reverse_charge_reason, TBXF::reverse_charge_reason, TBXF::reverse_charge_customer};

// None of an entry without a mirror.
static const Kind* kind_of(database::EntryHead purchase)
{
    const int handling = purchase[DBPN::vat_handling];
    if (purchase[DBPN::sale])
        return nullptr;
    // The type settles it here, whatever the VAT handling says; for an ordinary invoice the
    // handling decides.
    if (purchase[DBPN::type] == DBPN::intra_eu)
        return &intra_eu;
    if (purchase[DBPN::type] != DBPN::invoice)
        return nullptr;
    if (handling == lcai::self_invoice)
        return &self_invoice;
    // Both handlings share one kind, so a purchase that goes from one to the other keeps its
    // mirror's reason and customer. do_pn_inversione tells them apart by their rows.
    return handling == lcai::reverse_charge || handling == lcai::reverse_charge_by_code ? &reverse_charge
                                                                                        : nullptr;
}

static void name_customer(JournalEntry& mirror, const std::string& customer)
{
    mirror.party = customer;
    for (VatRow& line : mirror.vat_rows)
        line.account = customer;
}

// It takes the next number of its own register, and is nobody's to collect.
static JournalEntry mirror_of(const JournalEntry& purchase, const Kind& kind)
{
    // Date, document and VAT rows come along with the copy. What belongs to the purchase alone has
    // to be reset below, and so would any new field of that sort.
    JournalEntry mirror = purchase;
    mirror.head.set(DBPN::number, 0)
        .set(any_card::has_notes, false)
        .set(DBPN::flags, 0)
        .set(DBPN::mirrored_entry, purchase.number())
        .set(DBPN::previous_year, purchase.head[DBPN::previous_year])
        .set(DBPN::reason, fixed_codes()[kind.reason])
        .set(DBPN::vat_register, "")
        .set(DBPN::protocol, 0)
        .set(DBPN::collection_reason, "");
    mirror.open_item.clear();
    // Rows of 100.00 with 22.00 VAT become -100.00 and -22.00 in the mirror of a credit note.
    if (purchase.head[DBPN::credit_note])
        for (VatRow& line : mirror.vat_rows)
            for (rules::Dec* amount : {&line.taxable, &line.vat, &line.taxable_in_currency})
                *amount = -*amount;
    name_customer(mirror, fixed_codes()[kind.customer]);
    return mirror;
}

static JournalEntry do_pn_inversione(const JournalEntry& purchase, const Kind& kind)
{
    JournalEntry mirror = mirror_of(purchase, kind);
    // Only rows whose own terms ask for reverse charge stay. If none is left, is_due says no,
    // though the purchase has a kind.
    if (purchase.head[DBPN::vat_handling] == lcai::reverse_charge_by_code)
        std::erase_if(mirror.vat_rows, [](const VatRow& line) { return !line.terms().reverse_charge; });
    return mirror;
}

static JournalEntry do_pn_inversione_contabile(const JournalEntry& purchase)
{
    return do_pn_inversione(purchase, reverse_charge);
}

static JournalEntry do_pn_autofattura(const JournalEntry& purchase)
{
    return do_pn_inversione(purchase, self_invoice);
}

static JournalEntry do_pnautocee(const JournalEntry& purchase)
{
    JournalEntry mirror = mirror_of(purchase, intra_eu);
    // Taken from the purchase, as the mirror's party is the fixed customer by now.
    mirror.head.set(DBPN::foreign_supplier, purchase.party);
    return mirror;
}

// Without a reason or rows where none is due.
static JournalEntry due_mirror(const JournalEntry& purchase)
{
    const Kind* const kind = kind_of(purchase.head);
    if (!kind)
        return {};
    // Kinds are told apart by address, here and in update_mirror: a copy of one would match none.
    return kind == &intra_eu    ? do_pnautocee(purchase)
        : kind == &self_invoice ? do_pn_autofattura(purchase)
                                : do_pn_inversione_contabile(purchase);
}

static bool is_due(const JournalEntry& mirror)
{
    return !mirror.head.blank(DBPN::reason) && !mirror.vat_rows.empty();
}

// Its reason and its customer are those that the fixed codes named when it was made.
static bool alike(const JournalEntry& one, const JournalEntry& other)
{
    const auto document = [](const JournalEntry& entry) {
        return std::tuple(entry.head[DBPN::date], entry.head[DBPN::document], entry.head[DBPN::document_date],
            entry.head[DBPN::foreign_supplier]);
    };
    // Rows are compared in their order, so the same rows in another order are a change. The
    // account is left out, being the customer.
    const auto row = [](const VatRow& line) {
        return std::tuple(line.taxable, line.vat_code, line.vat, line.taxable_in_currency, line.description);
    };
    return document(one) == document(other) && std::ranges::equal(one.vat_rows, other.vat_rows, {}, row, row);
}

// All else it has from its purchase: what isn't there is a fixed code's.
static Result write(JournalEntry& mirror)
{
    if (!is_due(mirror))
        return 0;
    const Result written
        = mirror.party.empty() ? Result(refusal::fixed_accounts_missing) : write_entry(mirror);
    // carry_into_mirror takes not_in_archive for a mirror that is gone, and lets the purchase
    // through. A mirror that couldn't be written mustn't answer the same.
    return written == refusal::not_in_archive ? Result(refusal::fixed_accounts_missing) : written;
}

bool has_fixed_reason(database::EntryHead entry, const Bit<DBPN::Stored>& mark,
    const TypedField<TBXF::Stored, std::string>& reason)
{
    return entry[DBPN::keeps_reason_kind] ? entry[mark] : entry[DBPN::reason] == fixed_codes()[reason];
}

// It names its purchase until somebody changes it by hand. One of an earlier version, or changed in what
// doesn't matter, is the entry that still is what the purchase made of it.
static std::int32_t find_mirror(const JournalEntry& expected, const JournalEntry& purchase)
{
    const Kind* const kind = kind_of(purchase.head);
    if (!kind || expected.vat_rows.empty())
        return 0;
    // Every register is searched, but only on the expected entry's date.
    for (const auto& book : scan(TBRV::by_code()))  // its reason may name another by now
        for (const auto& entry : scan(DBPN::by_register(book[TBRV::RVCD], expected.head[DBPN::date]))) {
            const std::int32_t named = entry[DBPN::mirrored_entry];
            // A purchase without a number has 0, as has an entry that names none: without the
            // first test these two would match.
            if (named != 0 && named == purchase.number())
                return entry.id;
            // For purchase 120, an entry that names 97 is passed over, and so is number 118 that
            // names none; 121 without a name goes on to the comparison.
            if (named != 0 || entry.id <= purchase.number()
                || !has_fixed_reason(entry, kind->mark, kind->reason))
                continue;
            JournalEntry stored;
            if (read_entry(entry.id, stored).ok() && alike(stored, expected))
                return entry.id;
        }
    return 0;
}

std::int32_t mirror_of_purchase(const JournalEntry& purchase)
{
    return find_mirror(due_mirror(purchase), purchase);
}

bool needs_mirror(const JournalEntry& entry)
{
    return is_due(due_mirror(entry));
}

bool is_integrated_already(const JournalEntry& integration)
{
    const std::string reason = integration.head[DBPN::reason];
    const auto makes_mirrors = [&](const Kind& kind) { return fixed_codes()[kind.reason] == reason; };
    // A fixed code that isn't filled in is blank as well, and would match an entry without a
    // reason.
    if (reason.empty()
        || std::ranges::none_of(std::array {intra_eu, self_invoice, reverse_charge}, makes_mirrors))
        return false;
    const auto document = [](database::EntryHead entry) {
        return std::tuple(entry[DBPN::reason], entry[DBPN::document], database::document_date_of(entry));
    };
    const std::string book = find_record(TBCC::by_code(reason))[TBCC::vat_register];
    // The whole register is read, of whatever date. The entry's own number is skipped, or a stored
    // one would be its own double.
    for (const auto& entry : scan(DBPN::by_register(book)))
        if (entry.id != integration.number() && document(entry) == document(integration.head)
            && entry[DBPN::taxable] == taxable_of(integration))
            return true;
    return false;
}

// What isn't the purchase's stays as it was posted.
static void keep_own_terms(JournalEntry& mirror, const Filed<DBPN::Stored>& stored, bool is_of_same_kind)
{
    // With the stored number, writing replaces that entry instead of adding another.
    mirror.head.set(DBPN::number, stored.id).set(any_card::has_notes, stored[any_card::has_notes]);
    if (is_of_same_kind) {
        JournalEntry posted;
        // If it can't be read, the customer that the fixed codes name today stays.
        if (read_entry(stored.id, posted).ok())
            name_customer(mirror, posted.party);
        mirror.head.set(DBPN::reason, stored[DBPN::reason])
            .set(DBPN::vat_register, stored[DBPN::vat_register]);
    }
    const std::string book = find_record(TBCC::by_code(mirror.head[DBPN::reason]))[TBCC::vat_register];
    const bool stays_in_book = is_of_same_kind || book == stored[DBPN::vat_register];
    // Otherwise the protocol stays 0, as mirror_of left it: the old number belongs to another
    // register or year.
    if (stays_in_book && anno_iva_rif(stored[DBPN::date]) == anno_iva_rif(mirror.head[DBPN::date]))
        mirror.head.set(DBPN::protocol, stored[DBPN::protocol]);
}

Result update_mirror(const JournalEntry& before, const JournalEntry& after)
{
    const Kind* const was = kind_of(before.head);
    const Kind* const is = kind_of(after.head);
    if (!was && !is)
        return 0;
    // due_mirror reads the fixed codes, so this comes before both calls of it.
    if (const Result read = ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes); !read.ok())
        return read;
    const JournalEntry stale = due_mirror(before);
    JournalEntry mirror = due_mirror(after);
    // A change that the mirror doesn't show ends here, without a look at whether the mirror still
    // exists.
    if (was == is && alike(stale, mirror))
        return 0;
    // Sought by the old state, as the stored mirror still has the old date and rows.
    const std::int32_t number = find_mirror(stale, before);
    // A new purchase has nothing stale, so its mirror is written for the first time. Where one was
    // due and isn't found, none is made in its place.
    if (number == 0)
        return is_due(stale) ? Result(refusal::not_in_archive) : write(mirror);
    const auto stored = record_by_id<DBPN::Stored>(number);
    if (!stored)
        return stored.result;
    // Before is_due is asked: the stored reason keeps a mirror of the same kind due even if the
    // fixed codes name none any more.
    keep_own_terms(mirror, stored, was == is);
    return is_due(mirror) ? write(mirror) : ZRTDeleteArc(DBPN::code, number);
}

// Somebody may have deleted the mirror, or made another entry of it.
Result carry_into_mirror(const JournalEntry& before, const JournalEntry& after, Result& updated)
{
    updated = update_mirror(before, after);
    // These two stop the purchase as well, as its mirror couldn't follow. `updated` still has the
    // exact answer.
    if (updated == refusal::register_printed || updated == refusal::vat_settled)
        return refusal::mirror_refused;
    return updated.ok() || updated == refusal::not_in_archive ? Result(0) : updated;
}

}
