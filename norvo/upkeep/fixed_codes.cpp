/*
 * Checks, offers and stores the codes that a company has fixed for its accounts, customers,
 * suppliers and reasons. check_fixed_code() sorts a field by its kind and passes it to the check
 * for accounts, transport charges, accounting reasons or stock reasons; each answers a refusal or
 * 0. The lists for lookup use the same reason checks, so they offer only what the window would
 * accept, and till_rules() applies the stock ones to a till's own reasons. FixedCodesWindow reads
 * and writes the codes together with one field of the company's status.
 */
#include "norvo/upkeep/fixed_codes.h"

#include "common/bills.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/fixed-codes.h"
#include "common/lists.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/card.h"
#include "norvo/session/company_records.h"
#include "norvo/tables/system_prints.h"
#include "norvo/upkeep/record_window.h"
#include "records/DBPA.h"
#include "records/TBCC.h"
#include "records/TBCM.h"
#include "records/TBMF.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo {

using namespace TBXF;
using CodeField = TypedField<Stored, std::string>;

// Compares by the field's id, since the window hands over just that.
static bool is_among(Code field, const auto& fields)
{
    return std::ranges::find(fields, field, &Field::id) != std::end(fields);
}

// ---- Accounts

static constexpr CodeField summaries[] = {FXC1, FXC2, FXC3, FXC4, FXC5, FXF1, FXF2, FXF3, FXF4, FXF5};
// These must be subaccounts too, but may repeat one another, unlike the summaries.
static constexpr CodeField other_accounts[] = {FXAA, FXAP, FXCO, FXIA, FXIC, FXID, FXIE, FXIQ, FXIS, FXIV,
    FXPE, FXPP, FXSP, FXSY, FXUT, FXVC, FXRD, FXIN, FXRB, FXST, FXSB, FXSI, FXSV, FXTR};

static constexpr CodeField customers_of_mirrors[] = {FXFC, reverse_charge_customer, self_invoice_customer};

static std::int32_t check_account(const FormValues& page, Code field)
{
    const std::string account = page.text(field);
    if (is_subconto(account) < 0)
        return refusal::not_a_subaccount;
    // The field itself is left out, or each account would repeat its own.
    const auto repeats = [&](const CodeField& other) { return other.id != field && page[other] == account; };
    // Only summaries have to differ: the same account in FXC1 and FXC2 is refused, while one in
    // FXAA may also stand in FXAP.
    return is_among(field, summaries) && std::ranges::any_of(summaries, repeats) ? refusal::account_repeated
                                                                                 : 0;
}

// ---- Reasons

static std::int32_t check_reason(Code field, RecordView<TBCC::Stored> reason)
{
    // A value the reason must have, and the refusal given if it has another.
    struct Demand {
        int value;
        std::int32_t refusal;  // 0: any value will do
    };
    static constexpr Demand general {lcat::general, refusal::general_reason_needed};
    static constexpr Demand without_items {lcap::none, refusal::reason_without_items_needed};
    // For each field the kind its reason must be and what it must do with open items. An empty
    // pair of braces gives refusal 0, so no demand is made.
    static constexpr struct {
        CodeField field;
        Demand kind;
        Demand items;
    } demands[] = {
        {FXCE, {lcat::sales_invoice, refusal::sales_reason_needed}, without_items},
        {FXCA, general, without_items},
        {FXCP, general, without_items},
        {COCA, {lcat::takings, refusal::takings_reason_needed}, {}},
        {FXGC, general, {}},
        {FXPA, general, {}},
        {SECC, general, {lcap::raises, refusal::receipt_reason_needed}},
    };
    // One that moves none is for firms without open items.
    const int items = reason[TBCC::open_items];
    // This field accepts more than one value for open items, which the table can't express, so it
    // is tested ahead of it.
    if (field == FXPA.id && (items == lcap::opens || items == lcap::raises))
        return refusal::collection_reason_needed;
    const auto* demand = std::ranges::find(demands, field, [](const auto& one) { return one.field.id; });
    if (demand == std::end(demands))
        return 0;
    // Open items are tested before the kind. A reason for FXCA that is of the general kind but
    // opens items is refused as one that needs to be without items.
    if (demand->items.refusal && reason[TBCC::open_items] != demand->items.value)
        return demand->items.refusal;
    return reason[TBCC::kind] != demand->kind.value ? demand->kind.refusal : 0;
}

// The callers pass only FXZP, FXZT, FXVE and FXRE, so what remains after the first three tests is
// FXRE.
static std::int32_t check_stock_reason(Code field, RecordView<TBCM::Stored> reason)
{
    const int type = reason[TBCM::CMTP];
    // Both opening reasons have the same type and differ only in whose goods they open.
    const auto opens = [&](int goods) { return type == lcmt::opening && reason[TBCM::CMme] == goods; };
    if (field == FXZP.id)
        return opens(lcmm::own) ? 0 : refusal::own_opening_reason_needed;
    if (field == FXZT.id)
        return opens(lcmm::of_others) ? 0 : refusal::third_opening_reason_needed;
    // The type is tested first, then the places: a sale must name the deposit and warehouse that
    // goods leave, a return below those they come to.
    if (field == FXVE.id)
        return type != lcmt::sale                ? refusal::counter_reason_needed
            : reason.blank(TBCM::from_deposit)   ? refusal::source_deposit_missing
            : reason.blank(TBCM::from_warehouse) ? refusal::source_warehouse_missing
                                                 : 0;
    return type != lcmt::customer_return   ? refusal::return_reason_needed
        : reason.blank(TBCM::to_deposit)   ? refusal::target_deposit_missing
        : reason.blank(TBCM::to_warehouse) ? refusal::target_warehouse_missing
                                           : 0;
}

void till_rules(CardLogic&, Rules& r)
{
    // Checks the till's own reason as if it stood in the usual field, whose id picks the demands.
    // The inner function keeps copies of both, as it runs only later, when the field changes.
    const auto stands_for = [&r](const TypedField<TBMF::Stored, std::string>& own, Code usual) {
        r.changed(own, [own, usual](CardLogic& card) -> std::int32_t {
            const auto reason = find_record(TBCM::by_code(card[own]));
            // A code without a record isn't refused here, since there is nothing to check.
            return reason ? check_stock_reason(usual, reason) : 0;
        });
    };
    stands_for(TBMF::MFcv, FXVE.id);
    stands_for(TBMF::MFcr, FXRE.id);
    r.links({TBMF::MFpl, TBMF::MFsc, TBMF::MFsd});  // another till has issued nothing yet
}

// ---- All fields

static std::int32_t check_transport(const FormValues& page, Code field)
{
    // Percentage and charge belong together by index. Either may be filled, but not both,
    // whichever of them was entered last.
    for (std::size_t i = 0; i < SPP.size(); ++i)
        if ((field == SPP[i].id || field == SPT[i].id) && page[SPP[i]].sign()
            && page[SPT[i]] != rules::LireEuro())
            return refusal::percentage_or_charge;
    return 0;
}

std::int32_t check_fixed_code(const FormValues& page, Code field)
{
    if (is_among(field, SPP) || is_among(field, SPT))
        return check_transport(page, field);
    // No code has to be given; only those that are there are checked.
    if (page.blank(field))
        return 0;
    // Only the summaries are also compared with one another in check_account().
    if (is_among(field, summaries) || is_among(field, other_accounts) || is_among(field, COM))
        return check_account(page, field);
    const std::string code = page.text(field);
    if (field == FXCR.id || is_among(field, customers_of_mirrors)) {
        if (!code.starts_with('C'))
            return refusal::customer_needed;
        // Better nobody real: purchases would stand among what the firm has sold him.
        auto items = scan(DBPA::by_document(code));
        // A scan whose begin is its end has found nothing. FXCR is exempt: its customer may have
        // open items.
        const bool has_items = field != FXCR.id && !(items.begin() == items.end());
        return has_items ? refusal::customer_has_items : 0;
    }
    if (field == FXDO.id)
        return code.starts_with('F') ? 0 : refusal::supplier_needed;
    if (is_among(field, std::array {FXZP, FXZT, FXVE, FXRE})) {
        const auto reason = find_record(TBCM::by_code(code));
        return reason ? check_stock_reason(field, reason) : 0;
    }
    // What is left is taken for an accounting reason. Fields without a row in check_reason()'s
    // table pass with any reason, apart from its test for FXPA.
    const auto reason = find_record(TBCC::by_code(code));
    return reason ? check_reason(field, reason) : 0;
}

// ---- What F4 offers

template <Code field> static constexpr Code alone[] = {field};

// Field and check are template arguments, so the functions inside need no captures. A reason is
// listed when the check has no refusal for it.
template <class Reason, Code field, auto check>
static constexpr ListMaker reasons_for {field,
    [](ListLogic& list) {
        list.archive = Reason::code;
        list.suits = [](ConstBytes reason) { return check(field, RecordView<Reason>(reason)) == 0; };
    },
    alone<field>};
template <Code field> static constexpr ListMaker reasons = reasons_for<TBCC::Stored, field, check_reason>;
template <Code field>
static constexpr ListMaker stock_reasons = reasons_for<TBCM::Stored, field, check_stock_reason>;

// A field that gets a demand in one of the two reason checks needs its entry here too, or its
// lookup won't be narrowed to match.
static constexpr ListMaker lists[] = {reasons<FXCE.id>, reasons<FXCA.id>, reasons<FXCP.id>, reasons<COCA.id>,
    reasons<FXGC.id>, reasons<FXPA.id>, reasons<SECC.id>, stock_reasons<FXZP.id>, stock_reasons<FXZT.id>,
    stock_reasons<FXVE.id>, stock_reasons<FXRE.id>};

// The view stays valid, as the array behind it is static.
std::span<const ListMaker> fixed_code_lookups()
{
    return lists;
}

// ---- The window

namespace {

// One field of its first page is kept in the company's status.
class FixedCodesWindow final : public RecordWindow {
    Result read(std::span<std::byte>& stored) override
    {
        // The window works directly on the session's copy of the codes, the one write() stores.
        // The status is fetched as well because page_shown() takes a field from it.
        stored = zrt_udp.fixed_codes;
        const Result status = ZRTUpdate_Local_Systatus(zrt_udp.status);
        return status.ok() ? ZRTUpdate_Local_CoFix(stored) : status;
    }

    Result write() override
    {
        // Codes and status are two records, saved both or not at all. The status is written only
        // if its field was changed.
        Transaction transaction;
        // Record ids are one above the company's number: company 0 has record 1.
        Result written = ZRTPutRecordFromRecID(TBXF::code, zrt_udp.company + 1, zrt_udp.fixed_codes);
        if (written.ok() && was_changed(FM01::XXST)) {
            company_status().set(SYST::extraordinary_income_group, (*this)[FM01::XXST]);
            written = ZRTWrite_Systatus(zrt_udp.status);
        }
        return written.ok() ? transaction.commit() : written;
    }

    void print() override { printcodicifissi(page); }

    void page_shown() override
    {
        // Only the page that has this field takes it from the status; it isn't among the fixed
        // codes that the window loads.
        if (has(FM01::XXST))
            set(FM01::XXST, company_status()[SYST::extraordinary_income_group]);
    }

    std::int32_t check(Code field) override { return check_fixed_code(*this, field); }
};

}

void open_cof()
{
    RecordWindow::open(
        TBXF::code, []() -> std::unique_ptr<RecordWindow> { return std::make_unique<FixedCodesWindow>(); });
}

}
