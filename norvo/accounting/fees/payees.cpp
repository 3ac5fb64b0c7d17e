/*
 * Handles the payees' cards and their tie to the suppliers. One table pairs the fields of both; it
 * serves the form, when a supplier is typed in, and the creation of a payee straight from a
 * supplier's card. Data goes only from supplier to payee, as raw bytes. The card's rules also
 * choose the type of certificate by the reason and keep the VAT number and its country together.
 */
#include "norvo/accounting/fees/payees.h"

#include "common/errors-accounting.h"
#include "database/records.h"
#include "norvo/trade/nations.h"
#include "records/DBCF.h"
#include "records/DBPE.h"
#include "records/TBQC.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo {

static constexpr int ordinary_certificate = 1;
// The certificates print reads the same number from PETC to choose its layout.
static constexpr int certificate_for_pensions = 3;

namespace {

// What a payee has in common with his supplier.
struct Shared {
    Field payee;
    Field supplier;
};

// In each pair the payee's field comes first. The bytes are copied unconverted, so both fields
// must store their value in the same way.
constexpr Shared shared[] = {{DBPE::PECO, DBCF::CFDE}, {DBPE::PENO, DBCF::CFDX}, {DBPE::PEIN, DBCF::CFin},
    {DBPE::PELO, DBCF::CFlo}, {DBPE::PECP, DBCF::CFcp}, {DBPE::PEPR, DBCF::CFpr}, {DBPE::PECI, DBCF::CFCI},
    {DBPE::PEPI, DBCF::CFPI}, {DBPE::PEPF, DBCF::CFPF}, {DBPE::PECF, DBCF::CFcf}, {DBPE::PETE, DBCF::CFte},
    {DBPE::PEFX, DBCF::CFfx}, {DBPE::PECB, DBCF::CFCB}, {DBPE::PECC, DBCF::CFCC}};

// The two members carry the state between changes of the reason. The type to go back to is set to
// the ordinary one for each card, so that it doesn't pass from one payee to the next.
class PayeeCard final : public CardLogic {
    void rules(Rules& r) override;
    void new_card(bool) override { usual_certificate = ordinary_certificate; }
    void to_form(bool) override { usual_certificate = ordinary_certificate; }
    Heading heading() override;

    bool has_pension = false;                      // by his reason
    int usual_certificate = ordinary_certificate;  // without such a reason
};

}

// The longer fields of a supplier are cut.
static void copy(std::span<const std::byte> from, std::span<std::byte> to)
{
    // Where the supplier's field is the shorter one, the rest of the payee's field keeps its
    // bytes.
    std::ranges::copy(from.first(std::min(from.size(), to.size())), to.begin());
}

// A code that isn't found leaves the fields as they are, while a blank code empties them.
static void show_supplier(CardLogic& card)
{
    using namespace DBPE;
    const auto supplier = find_record(DBCF::by_code(card[PECX]));  // a blank one for a blank code
    if (!supplier && !card.blank(PECX))
        return;
    for (const Shared& field : shared) {
        copy(field.supplier.in(supplier.bytes()), card.value(field.payee));
        card.show(field.payee);
    }
}

void PayeeCard::rules(Rules& r)
{
    using namespace DBPE;
    CardLogic::rules(r);
    r.starts_with(PEPF, yes).starts_with(PECI, italian_iso_code);
    r.starts_with(PENR, no).starts_with(PETC, ordinary_certificate);
    // The codes that create_perci_from_cf makes keep to this rule too.
    r.test(
        PECD, [](CardLogic& card) { return card.blank(PECD) || card[PECD].starts_with('P'); },
        refusal::not_a_payee_code);
    r.test(
        PECX,
        [](CardLogic& card) {
            return card.blank(PECX) || ::rules::account_kind(card[PECX]) == ::rules::AccountKind::supplier;
        },
        refusal::payee_needs_supplier);
    r.changed(PECX, [](CardLogic& card) { return show_supplier(card), 0; });
    const auto manages_pension
        = [](CardLogic& card) -> bool { return find_record(TBQC::by_code(card[PECR]))[TBQC::QCGI]; };
    // With type 2 on the card, a reason with a pension stores the 2 and sets 3; a later reason
    // without one brings the 2 back. This counts on has_pension still telling of the former
    // reason. A 3 chosen by hand under a reason without pension stays.
    r.changed(PECR, [this, manages_pension](CardLogic& card) {
        const int certificate = card[PETC];
        if (manages_pension(card)) {
            // Going from one pension reason to another finds a 3 here, which must not replace the
            // remembered type.
            if (certificate != certificate_for_pensions)
                usual_certificate = certificate;
            card.set(PETC, certificate_for_pensions);
        } else if (has_pension && certificate == certificate_for_pensions) {
            card.set(PETC, usual_certificate);
        }
        return 0;
    });
    r.on({PECR}, [this, manages_pension](CardLogic& card) { has_pension = manages_pension(card); });
    // The supplier is watched too, because show_supplier can change the flag without anyone typing
    // it.
    r.on({PEPF, PECX}, [](CardLogic& card) { card.allow({PEDN, PELN, PESE, PEPN}, card[PEPF]); });
    r.enable({PECS, PEST, PEIF}, PENR, yes);
    r.on({PECI, PECX}, [](CardLogic& card) { check_vat_number_of(card, PEPI, card[PECI]); });
    r.changed(PEPI, [](CardLogic& card) {
        const std::int32_t nation = nation_typed_in(card, PEPI, card[PECI]);
        return nation == 0 ? 0 : (card.set(PECI, iso_place(nation)), card.typed(PECI));
    });
    // Listed after the rule above, which must read the country from the VAT number before it is
    // taken off.
    for (const FieldId typed : std::initializer_list<FieldId> {PECI, PEPI})
        r.changed(typed, [](CardLogic& card) { return take_country_off(card, PEPI, card[PECI]), 0; });
}

Heading PayeeCard::heading()
{
    using namespace DBPE;
    if (blank(PECO))
        return {text(PECD)};
    return {text(PECO) + (blank(PENO) ? "" : " " + text(PENO)), text(PECD)};
}

std::unique_ptr<CardLogic> new_payee_card()
{
    return std::make_unique<PayeeCard>();
}

// Reads the payees in order of code, so the lowest code wins if several name the supplier.
std::string payee_naming(std::string_view supplier)
{
    for (const auto& payee : scan(DBPE::by_code()))
        if (payee[DBPE::PECX] == supplier)
            return payee[DBPE::PECD];
    return {};
}

Result create_perci_from_cf(CardLogic& supplier)
{
    const archinfo* payees = getnamedarchinfo(DBPE::code);
    if (!payees)
        return -1;
    Card payee(*payees);
    RecordRef<DBPE::Stored> record(payee.bytes());
    for (const Shared& field : shared)
        copy(supplier.value(field.supplier), field.payee.in(record.bytes()));
    const std::string code = supplier[DBCF::CFCD];
    // Only the first letter changes: a supplier X00012 gives the payee P00012. The code must not
    // be empty, since substr would throw.
    record.set(DBPE::PECD, "P" + code.substr(1)).set(DBPE::PECX, code);
    record.set(DBPE::PENR, false).set(DBPE::PETC, ordinary_certificate);
    if (has_record(DBPE::by_code(record[DBPE::PECD])))
        return refusal::payee_exists;
    // The write is first tried as a check. If that refuses, nothing is stored and its answer is
    // returned.
    const Result checked = RawDBXWriteFiles(payee, true, 0, Writing::check);
    return pgmcode_is_ok(checked).ok() ? RawDBXWriteFiles(payee, true, 0, Writing::commit) : checked;
}

}
