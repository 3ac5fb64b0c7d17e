/*
 * Fills a payee's record from the supplier he is tied to. One table pairs the fields of the two
 * archives, and both ways in use it: on the card, a change of the supplier's code runs
 * show_supplier, while create_perci_from_cf builds a whole record from a supplier's card. The
 * first only changes the card; the second also makes the key, refuses one that exists and writes
 * the record.
 */
#include "norvo/accounting/payees.h"

#include "norvo/accounting/nations.h"
#include "norvo/cards/keys.h"
#include "norvo/session/field_text.h"
#include "records/DBCF.h"
#include "records/DBPE.h"
#include "records/TBQC.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo {

static constexpr int ordinary_certificate = 1;
static constexpr int certificate_for_pensions = 3;

static constexpr std::int32_t not_a_supplier = -2145;
static constexpr std::int32_t payee_exists = -2146;
static constexpr std::int32_t not_a_payee_code = -2199;

namespace {

// What a payee has in common with his supplier.
struct Shared {
    Field payee;
    Field supplier;
};

// copy moves raw bytes, so both fields of a pair have to store their value in the same form; only
// the length of a text may differ. A pair added here counts on the card and for new payees alike.
constexpr Shared shared[] = {{DBPE::PECO, DBCF::CFDE}, {DBPE::PENO, DBCF::CFDX}, {DBPE::PEIN, DBCF::CFin},
    {DBPE::PELO, DBCF::CFlo}, {DBPE::PECP, DBCF::CFcp}, {DBPE::PEPR, DBCF::CFpr}, {DBPE::PECI, DBCF::CFCI},
    {DBPE::PEPI, DBCF::CFPI}, {DBPE::PEPF, DBCF::CFPF}, {DBPE::PECF, DBCF::CFcf}, {DBPE::PETE, DBCF::CFte},
    {DBPE::PEFX, DBCF::CFfx}, {DBPE::PECB, DBCF::CFCB}, {DBPE::PECC, DBCF::CFCC}};

}

// The longer fields of a supplier are cut.
static void copy(std::span<const std::byte> from, std::span<std::byte> to)
{
    std::ranges::copy(from.first(std::min(from.size(), to.size())), to.begin());
}

static void show_supplier(CardLogic& card)
{
    using namespace DBPE;
    const bool none = card.blank(PECX);
    const auto supplier = none ? std::vector<std::byte>() : record_with_key(id("DBCF"), card.value(PECX));
    // A code without a record leaves the fields as they are; only a blank code empties them.
    if (supplier.empty() && !none)
        return;
    for (const Shared& field : shared) {
        if (!none)
            copy(field.supplier.in(std::span(supplier)), card.value(field.payee));
        else if (field.payee.type == item_type::text)
            card.set_text(field.payee, "");
        else
            card.set_number(field.payee, 0);
        card.show(field.payee);
    }
}

void payee_rules(CardLogic&, Rules& r)
{
    using namespace DBPE;
    r.starts_with(PEPF, yes).starts_with(PECI, italian_iso_code);
    r.starts_with(PENR, no).starts_with(PETC, ordinary_certificate);
    r.test(
        PECD, [](CardLogic& card) { return card.blank(PECD) || card.text(PECD).starts_with('P'); },
        not_a_payee_code);
    r.test(
        PECX,
        [](CardLogic& card) {
            return card.blank(PECX) || rules::account_kind(card.text(PECX)) == rules::AccountKind::supplier;
        },
        not_a_supplier);
    r.changed(PECX, [](CardLogic& card) { return show_supplier(card), 0; });
    r.changed(PECR, [](CardLogic& card) {
        const auto reason = record_with_key(id("TBQC"), card.value(PECR));
        // Another reason leaves PETC as it stands.
        if (!reason.empty() && load_little<std::int16_t>(TBQC::QCGI.in(std::span(reason)).data()) == yes)
            card.set_number(PETC, certificate_for_pensions);
        return 0;
    });
    // PECX is listed too because a new supplier brings his own PEPF; the rule on PECI below has
    // the same need.
    r.on({PEPF, PECX}, [](CardLogic& card) {
        card.allow({PEDN, PELN, PESE, PEPN}, card.number(PEPF) == yes);
    });
    r.enable({PECS, PEST, PEIF}, PENR, yes);
    r.on({PECI, PECX}, [](CardLogic& card) { check_vat_number_of(card, PEPI, card.number(PECI)); });
}

Result create_perci_from_cf(CardLogic& supplier)
{
    const archinfo* payees = getnamedarchinfo(id("DBPE"));
    if (!payees)
        return -1;
    Card payee(*payees);
    const auto place = [&payee](const Field& field) { return field.in(payee.bytes()); };
    for (const Shared& field : shared)
        copy(supplier.value(field.supplier), place(field.payee));
    const std::string code = supplier.text(DBCF::CFCD);
    // F00123 gives P00123, and PECX keeps the whole code. The code can't be empty: substr(1) would
    // throw.
    store_text(place(DBPE::PECD), "P" + code.substr(1));
    store_text(place(DBPE::PECX), code);
    store_little<std::int16_t>(place(DBPE::PENR).data(), no);
    store_little<std::int16_t>(place(DBPE::PETC).data(), ordinary_certificate);
    if (ZRTKeyExists(payees->code, 1, place(DBPE::PECD)))
        return payee_exists;
    // A trial run comes first: the commit follows only when pgmcode_is_ok accepts its result,
    // which is returned otherwise.
    const Result checked = RawDBXWriteFiles(payee, true, 0, Writing::check);
    return pgmcode_is_ok(checked).ok() ? RawDBXWriteFiles(payee, true, 0, Writing::commit) : checked;
}

}
