/*
 * Governs the card of one operation in the yearly VAT communication. The kind in ILTQ and the mark
 * ILNL decide which fields can be typed, while a new party or date fills the fields that follow
 * from it. TOOP is worked out from ILIM and ILIV whenever either changes. What the amounts were
 * when the card was shown is remembered, and at the save this tells whether the reported amounts
 * are written too.
 */
#include "norvo/accounting/vat_cards/vat_operations.h"

#include "common/vat-cards.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "norvo/accounting/accounts.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "records/DBCF.h"
#include "records/DBIL.h"

namespace norvo {

using namespace DBIL;
using DBIL::FM01::TOOP;

std::int32_t NextNumIVARIL()
{
    return next_card_number(SYST::last_vat_operation);
}

namespace {

// For the kinds in their order: E it can be typed, - it can't, a blank leaves it as it was.
struct Use {
    std::vector<FieldId> fields;
    // One character for each kind: the first is for kind 1, the ninth for kind 9.
    std::string_view by_kind;
};

void iltq_updstate(CardLogic& operation)
{
    // clang-format off
    static const Use uses[] = {
        {{ILDR, ILNE, ILAF},       "EE-------"},
        {{ILRC},                   "-E-------"},
        {{ILCF},                   "E-E-E----"},
        {{ILPI},                   "EEEE--E -"},
        {{ILIV},                   "EEEE-EEEE"},
        {{ILNL},                   "E---EE---"},
        {{ILAP, ILVR, ILGI, ILPS}, "-----E-E "},
        {{ILDE},                   "-----EEE-"},
        {{ILCO, ILNM, ILDN, ILLN, ILPR, ILST, ILLO, ILSS, ILIN, ILSN},
                                   "-----EEEE"},
    };
    // clang-format on
    const int kind = operation[ILTQ];
    // Kinds count from 1 and characters from 0, so kind 3 reads place 2. A kind out of range, such
    // as 0, reads the first place instead of going past the string.
    const auto place
        = static_cast<std::size_t>(kind >= lilk::issued_invoice && kind <= lilk::tourism ? kind - 1 : 0);
    for (const Use& use : uses)
        if (use.by_kind[place] != ' ')
            operation.allow(use.fields, use.by_kind[place] == 'E');
}

void ilve_updstate(CardLogic& operation)
{
    operation.allow({ILVE}, operation[ILNL]);
}

void take_from_party(CardLogic& operation)
{
    const auto party = find_record(DBCF::by_code(operation[ILCC]));
    // An unknown code changes nothing: what was typed by hand stays.
    if (!party)
        return;
    operation.set(ILCF, party[DBCF::CFcf]);
    operation.set(ILPI, party[DBCF::CFPI]);
    operation.set(ILPV, party[DBCF::CFPV]);
    // A party without CFNS gives its tax numbers alone, and the details already on the card stay.
    if (party.blank(DBCF::CFNS))
        return;
    // Both sets are emptied before one is filled. Otherwise a change from a person to a firm would
    // leave the person's name and birth data beside the firm's.
    for (const FieldId field :
        std::initializer_list<FieldId> {ILCO, ILNM, ILDN, ILLN, ILPR, ILST, ILDE, ILIN, ILLO, ILSS})
        operation.clear(field);
    if (party[DBCF::CFPV]) {
        operation.set(ILCO, party[DBCF::CFCM]);
        operation.set(ILNM, party[DBCF::CFNM]);
        operation.set(ILDN, party[DBCF::CFDN]);
        operation.set(ILLN, party[DBCF::CFCU]);
        operation.set(ILPR, party[DBCF::CFPN]);
        operation.set(ILST, party[DBCF::CFNS]);
    } else {
        operation.set(ILDE, party[DBCF::CFDE]);
        operation.set(ILIN, party[DBCF::CFin]);
        operation.set(ILLO, party[DBCF::CFlo]);
        operation.set(ILSS, party[DBCF::CFNS]);
    }
}

void take_year(CardLogic& operation)
{
    if (!operation.blank(ILDT))
        operation.set(ILAN, calendar_date(operation[ILDT]).year);
}

class VatOperation final : public CardLogic {
    void rules(Rules& r) override
    {
        figures_follow = true;
        r.starts_with(ILTQ, lilk::issued_invoice)
            .starts_with(ILVE, 1)
            .starts_with(ILAP, 1)
            .starts_with(ILGI, 2);
        for (const auto& mark : {ILPV, ILDR, ILNE, ILAF, ILRC, ILNL, ILVR, ILPS})
            r.starts_with(mark, no);
        // The 0 after the comma is the rule's answer: the change is accepted.
        r.changed(ILCC, [](CardLogic& operation) { return take_from_party(operation), 0; });
        r.changed(ILDT, [](CardLogic& operation) { return take_year(operation), 0; });
        r.on({ILTQ}, iltq_updstate).on({ILTQ, ILNL}, ilve_updstate);
        r.on({ILIM, ILIV},
            [](CardLogic& operation) { operation.set(TOOP, operation[ILIM] + operation[ILIV]); });
    }

    void new_card(bool copy) override
    {
        set(ILNU, NextNumIVARIL());
        set(ILPN, 0);
        // A copy takes a new number but keeps the date and year of its source.
        if (copy)
            return;
        set(ILDT, today());
        take_year(*this);
    }
    void filled_from_template() override { take_year(*this); }

    std::pair<::rules::Dec, ::rules::Dec> amounts() const { return {(*this)[ILIM], (*this)[ILIV]}; }
    void to_form(bool) override { amounts_read = amounts(); }

    // The record has its amounts twice: those that a person types go to both places.
    void to_card() override
    {
        // A stored card whose amounts are as they were read keeps its reported ones, even where
        // these differ. With 100 and 22 read, a save at 120 and 22 reports 120 and 22; a save at
        // 100 and 22 writes neither.
        if (!card->is_new() && amounts() == amounts_read)
            return;
        RecordRef<DBIL::Stored>(card->bytes())
            .set(reported_taxable, (*this)[ILIM])
            .set(reported_vat, (*this)[ILIV]);
    }

    Heading heading() override
    {
        return {
            MGetString(text_id::ILOP) + " " + std::to_string((*this)[ILNU]), account_state(text(ILCC)).name};
    }

    std::pair<::rules::Dec, ::rules::Dec> amounts_read;
};

}

std::unique_ptr<CardLogic> new_vat_operation()
{
    return std::make_unique<VatOperation>();
}

}
