/*
 * Sets the rules for VAT rates, VAT registers, accounting reasons, cost centres and withholding
 * reasons. Each rules function fills a Rules object with start values, tests and functions bound
 * to fields or to saving; those functions receive the card and compare it with the company record
 * or with other archives. A check answers 0 when it has nothing to say, otherwise the number of a
 * refusal or a warning. Checks that weigh two fields against each other are bound to saving.
 */
#include "norvo/tables/table_rules.h"

#include "common/corrections.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/session/company_records.h"
#include "records/DBMG.h"
#include "records/DBSK.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBCR.h"
#include "records/TBQC.h"
#include "records/TBRV.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo {

// Labels and price lists have the price with VAT that stands on the article's card.
static std::int32_t find_prices_with_vat(CardLogic& card)
{
    if (card.card->is_new())
        return 0;
    const std::string code = card[TBAI::AICD];
    // One article with this rate and a price is enough for the warning, so the scan stops at the
    // first.
    for (const auto& article : scan(DBMG::by_code()))
        if (article[DBMG::vat_code] == code && !article.blank(DBMG::price_with_vat))
            return warning::prices_with_vat_stay;
    return 0;
}

// Where the buyer owes the VAT, the rate says how much.
static std::int32_t check_operation(CardLogic& card)
{
    const int operation = card[TBAI::AIel];
    // Reverse charge lifts the ban: an exempt operation at 22 is refused without it and accepted
    // with it. A rate of 0 passes in both cases.
    const bool is_free = !card[TBAI::reverse_charge]
        && (operation == lrei::exempt || operation == lrei::not_taxable || operation == lrei::excluded);
    return is_free && card[TBAI::rate].sign() != 0 ? card.refuse_at(TBAI::rate, refusal::rate_of_exempt) : 0;
}

void vat_rate_rules(CardLogic&, Rules& r)
{
    r.starts_with(TBAI::AIel, lrei::taxable).starts_with(TBAI::reverse_charge, no);
    // Both ends belong to the range, so 0 and 100 pass. The lambda copies the field, because the
    // loop variable is gone by the time the test runs.
    for (const auto& share : {TBAI::rate, TBAI::undeductible})
        r.test(
            share,
            [share](CardLogic& card) { return card[share].sign() >= 0 && card[share].compare(100) <= 0; },
            refusal::outside_0_to_100);
    r.changed(TBAI::rate, find_prices_with_vat).saving(check_operation);
}

static bool is_activity_of_company(CardLogic& card)
{
    const auto is_the_one
        = [&](const auto& activity) { return company_record()[activity] == card[TBRV::RVCA]; };
    // A blank activity passes; any other must equal one of the codes in the company record.
    return card.blank(TBRV::RVCA) || std::ranges::any_of(TBUT::UTC, is_the_one);
}

void vat_register_rules(CardLogic&, Rules& r)
{
    // The activity can be entered only where the company record has UTAI set, the same switch that
    // opens the company's further activity codes.
    r.on({}, [](CardLogic& card) { card.allow({TBRV::RVCA}, company_record()[TBUT::UTAI]); });
    r.test(TBRV::RVCA, is_activity_of_company, refusal::not_in_table);
    r.required(TBRV::kind, refusal::value_needed);  // its VAT is deducted or owed
    // A copy is a register of its own, which begins with its first entry.
    r.links({TBRV::last_protocol, TBRV::last_date, TBRV::last_protocol_next_year, TBRV::last_date_next_year,
        TBRV::last_printed, TBRV::printed_to, TBRV::last_page});
}

// `side` is an entry of the list 'lskm'.
static std::int32_t check_proposed_account(const std::string& code, int side)
{
    using rules::AccountKind;
    const AccountKind kind = rules::account_kind(code);
    // These two kinds are refused before the account's record is looked up.
    if (kind == AccountKind::master || kind == AccountKind::account)
        return refusal::subaccount_needed;
    const int movement = find_record(DBSK::by_code(code))[DBSK::movement];
    // An account that moves in debit only brings a warning when proposed for credit, so the user
    // may still keep it.
    return movement <= lskm::free || movement == side ? 0 : warning::account_against_column;
}

static bool is_as_stored(CardLogic& card, const auto& field)
{
    // A new card has no stored record to compare with, so it never counts as unchanged.
    return !card.card->is_new() && record_by_id<TBCC::Stored>(card.card->id())[field] == card[field];
}

// The settlement goes by the register: the VAT of a sale among purchases would be deducted.
static std::int32_t check_register(CardLogic& card)
{
    const int kind = card[TBCC::kind];
    const auto book = find_record(TBRV::by_code(card[TBCC::vat_register]));
    // A reason whose kind and register are both as stored can still be saved, even if the two
    // disagree. Changing either one brings the check back.
    const bool stays = is_as_stored(card, TBCC::kind) && is_as_stored(card, TBCC::vat_register);
    if (kind <= lcat::general || !book || stays)
        return 0;
    // Every kind above general that is no purchase counts as a sale here, takings included. A sale
    // with a purchase register gives false == true and is refused; a purchase invoice with the
    // same register gives true == true and passes.
    const bool buys = kind == lcat::purchase_invoice || kind == lcat::purchase_credit_note;
    return buys == (book[TBRV::kind] == lrvt::purchases)
        ? 0
        : card.refuse_at(TBCC::vat_register, refusal::register_against_reason);
}

void accounting_reason_rules(CardLogic&, Rules& r)
{
    using namespace TBCC;
    r.starts_with(TBCC::open_items, lcap::none)
        .starts_with(TBCC::kind, lcat::general)
        .starts_with(TBCC::vat_handling, lcai::none);
    r.starts_with(CAin, no);
    r.changed(TBCC::kind, [](CardLogic& card) {
        const int kind = card[TBCC::kind];
        card.set(TBCC::vat_handling, kind > lcat::general ? lcai::ordinary : lcai::none);
        const bool is_invoice = kind > lcat::general && kind < lcat::takings;  // or a credit note
        // Values above lcap::opens stay as they were chosen; only the lower ones follow the kind.
        if (card[TBCC::open_items] <= lcap::opens)
            card.set(TBCC::open_items, is_invoice ? lcap::opens : lcap::none);
        return 0;
    });
    // Its entries say which invoice is paid, else no VAT falls due.
    r.changed(TBCC::vat_handling, [](CardLogic& card) {
        const int handling = card[TBCC::vat_handling];
        // Only a missing choice is filled in; a reason that already opens or lowers items keeps
        // its setting.
        if (database::collects_vat(handling) && card[TBCC::open_items] == lcap::none)
            card.set(TBCC::open_items, lcap::lowers);
        return 0;
    });
    // The accounts in CAD are checked against the debit side, those in CAA against the credit
    // side.
    for (const auto& debit : CAD)
        r.changed(
            debit, [debit](CardLogic& card) { return check_proposed_account(card[debit], lskm::debit); });
    for (const auto& credit : CAA)
        r.changed(
            credit, [credit](CardLogic& card) { return check_proposed_account(card[credit], lskm::credit); });
    r.saving(check_register);
}

void cost_centre_rules(CardLogic&, Rules& r)
{
    r.starts_with(TBCR::CRti, 1);
}

void withholding_reason_rules(CardLogic&, Rules& r)
{
    using namespace TBQC;
    // QCGI starts with no, so QCPI and QCPP are closed on a new card until it becomes yes.
    r.starts_with(QCGI, no).starts_with(QCim, rules::Dec(100)).starts_with(QCii, rules::Dec(95));
    r.enable({QCPI, QCPP}, QCGI, yes);
}

}
