/*
 * Puts conditions on the cards of several tables: stock reasons, warehouses, discounts,
 * commissions and document types. The plain rule functions register theirs on a Rules object;
 * DocumentType does the same in an override and adds work of its own when a card is checked,
 * deleted or moved between record and form. Handlers for changes and saving answer 0 to let the
 * person go on, or else the code of a refusal or warning. They read the card as it stands and keep
 * nothing between calls.
 */
#include "norvo/tables/table_rules.h"

#include "common/corrections.h"
#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "norvo/session/session.h"
#include "records/DBMV.h"
#include "records/TBCC.h"
#include "records/TBCM.h"
#include "records/TBCP.h"
#include "records/TBDE.h"
#include "records/TBMA.h"
#include "records/TBSC.h"
#include "records/TBTD.h"
#include "rules/document_kind.h"
#include "rules/document_numbers.h"
#include "rules/stock.h"

namespace norvo {

// Made afresh from the card at each call, since both fields may have changed since the last one.
static rules::Causal typed_causal(CardLogic& card)
{
    return {static_cast<rules::MovementType>(card[TBCM::CMTP]), card[TBCM::CMme] == lcmm::of_others};
}

// chkdep answers 0 for a deposit that suits. The first in order of code wins; if none suits, the
// empty answer makes propose_places leave the field blank.
static std::string first_deposit_for(const rules::Causal& causal)
{
    for (const auto& deposit : scan(TBDE::by_code()))
        if (chkdep(deposit[TBDE::DECD], causal) == 0)
            return deposit[TBDE::DECD];
    return {};
}

// Without them each paper with this reason is refused until somebody types its places. Those typed here stay
// while they suit.
static std::int32_t propose_places(CardLogic& card)
{
    // A reason that is already stored keeps its places, even when its type is changed later.
    if (!card.window || !card.arch_scheda_is_new())
        return 0;
    const rules::Causal causal = typed_causal(card);
    const int kind = tipo_mov_mag(causal);
    // A kind of 0 moves nothing, so both pairs of places are emptied. Whatever is neither 0 nor
    // load counts as leaving.
    const bool arrives = kind == DBMV::load, leaves = kind != 0 && !arrives;
    const auto propose = [&](const auto& warehouse, const auto& deposit, bool has_place) {
        // Without a place the field is emptied, whatever was typed. With one, a warehouse already
        // typed stays.
        if (!has_place || card.blank(warehouse))
            card.set(warehouse, has_place ? warehouse_code(zrt_udp.warehouse) : std::string());
        // Unlike the warehouse, a typed deposit is also replaced when chkdep finds it unsuitable
        // for the new type.
        if (!has_place || card.blank(deposit) || chkdep(card[deposit], causal) != 0)
            card.set(deposit, has_place ? first_deposit_for(causal) : std::string());
    };
    propose(TBCM::from_warehouse, TBCM::from_deposit, leaves);
    propose(TBCM::to_warehouse, TBCM::to_deposit, arrives);
    return 0;
}

static std::int32_t check_deposits(CardLogic& card)
{
    if (!card.window)
        return 0;
    const rules::Causal causal = typed_causal(card);
    // A blank deposit passes: it's no error to leave the place open.
    const auto suits
        = [&](const auto& deposit) { return card.blank(deposit) || chkdep(card[deposit], causal) == 0; };
    // The deposit that goods leave is judged just for goods of others; the one they reach is
    // judged for any reason.
    if (causal.goods_of_others && !suits(TBCM::from_deposit))
        return card.refuse_at(TBCM::from_deposit, refusal::unsuitable_deposit);
    return suits(TBCM::to_deposit) ? 0 : card.refuse_at(TBCM::to_deposit, refusal::unsuitable_deposit);
}

void stock_reason_rules(CardLogic&, Rules& r)
{
    r.changed(TBCM::CMTP, [](CardLogic& card) {
        const int type = card[TBCM::CMTP];
        // The range relies on the order of the lcmt values: a type inserted between its two ends
        // gets CMBF too. sale_to_fetch is named apart because the range doesn't cover it.
        card.set(TBCM::CMBF,
            (type >= lcmt::sale_to_invoice && type <= lcmt::other_unload) || type == lcmt::sale_to_fetch);
        return 0;
    });
    // typed_causal reads both fields, so a change of either may make the proposed places wrong.
    r.changed(TBCM::CMTP, propose_places).changed(TBCM::CMme, propose_places);
    r.saving(check_deposits);
}

// A warehouse brings its own stock figures: it is made with the company, not as a line of a table.
void warehouse_rules(CardLogic&, Rules& r)
{
    r.starts_with(TBMA::MAFI, yes).saving([](CardLogic&) { return refusal::warehouses_not_here; });
}

// A digit would read as a percentage where the code is used.
void discount_rules(CardLogic&, Rules& r)
{
    using namespace TBSC;
    // The blank test comes first, so that an empty code passes before its first character is
    // looked at. Only that character counts: "A1" is accepted, "1A" is not.
    r.test(
        SCCD, [](CardLogic& card) { return card.blank(SCCD) || !is_digit(card[SCCD][0]); },
        refusal::discount_code_with_digit);
    r.discount(SCSC);
}

void commission_rules(CardLogic&, Rules& r)
{
    for (const FieldId field : TBCP::PVS)
        r.commission(field);
    r.markup(TBCP::PVr1).markup(TBCP::PVr2);
}

namespace {

class DocumentType : public CardLogic {
    void rules(Rules& r) override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    std::int32_t may_delete(std::int32_t type) override;
};

}

// Runs when the reason is changed. A blank one is allowed; one that is typed must exist and be of
// the kind of a sales invoice or a sales credit note.
static std::int32_t check_sales_reason(CardLogic& card)
{
    if (card.blank(TBTD::TDCC))
        return 0;
    const auto reason = find_record(TBCC::by_code(card[TBTD::TDCC]));
    if (!reason)
        return refusal::not_in_table;
    const int kind = reason[TBCC::kind];
    return kind == lcat::sales_invoice || kind == lcat::sales_credit_note ? 0 : refusal::not_a_sales_reason;
}

// Two invoices of one year with the same number and suffix can't be told apart.
static std::int32_t repeats_numbers(CardLogic& card)
{
    // Generic because it is asked about the card in hand and about records from the scan. A type
    // that borrows its numbers is left out, since it shares them on purpose.
    const auto counts_invoices = [](const auto& type) {
        return is_posted_to_the_ledger(static_cast<rules::DocumentKind>(type[TBTD::TDTI]))
            && type[TBTD::TDu1] != rules::borrows_numbers;
    };
    if (!counts_invoices(card))
        return 0;
    for (const auto& other : scan(TBTD::by_code()))
        if (other[TBTD::TDCD] != card[TBTD::TDCD] && other[TBTD::TDsu] == card[TBTD::TDsu]
            && counts_invoices(other))
            return warning::numbers_given_twice;
    return 0;
}

// What its documents sell would stay in stock, and nobody would notice before the shelves are counted.
static std::int32_t leaves_goods(CardLogic& card)
{
    using enum rules::DocumentKind;
    const auto kind = static_cast<rules::DocumentKind>(card[TBTD::TDTI]);
    // Types outside these four never raise the warning, and a type already stored isn't asked
    // again.
    const bool sells
        = kind == delivery_note || kind == invoice || kind == fiscal_receipt || kind == invoice_with_receipt;
    return sells && card.arch_scheda_is_new() && card.blank(TBTD::TDCM)
        ? card.refuse_at(TBTD::TDCM, warning::type_leaves_goods)
        : 0;
}

void DocumentType::rules(Rules& r)
{
    using namespace TBTD;
    CardLogic::rules(r);
    r.starts_with(TDTI, 1).starts_with(TDNC, 1).links({TDd1, TDd2});
    r.test(
        TDNC, [](CardLogic& card) { return card[TDNC] >= 1 && card[TDNC] <= 99; }, refusal::outside_1_to_99);
    r.changed(TDCC, check_sales_reason);
    // One bar is taken off: "/A" becomes "A", and "//A" becomes "/A".
    r.changed(TDsu, [](CardLogic& card) {  // the number's own bar stands before it
        if (const std::string suffix = card[TDsu]; suffix.starts_with('/'))
            card.set(TDsu, suffix.substr(1));
        return 0;
    });
    r.saving(repeats_numbers);
}

std::int32_t DocumentType::check()
{
    return leaves_goods(*this);
}

// The types that take its numbers would begin anew with 1.
std::int32_t DocumentType::may_delete(std::int32_t type)
{
    using namespace TBTD;
    // The argument is a record's id, but borrowing types name their lender by code, so the code is
    // fetched first.
    const std::string lender = record_by_id<TBTD::Stored>(type)[TDCD];
    for (const auto& other : scan(by_code())) {
        // Either of the two counters may be borrowed, and one is enough to hold the lender back.
        const bool borrows = other[TDu1] == rules::borrows_numbers || other[TDu2] == rules::borrows_numbers;
        if (borrows && !other[any_card::deleted] && other[TDCD] != lender
            && get_indirect_tdcd(rules::kind_of(other)) == lender)
            return refusal::counts_for_others;
    }
    return 0;
}

// The layout's four characters are a number in the record. A copy counts its own documents, unless both have
// the numbers of another type.
void DocumentType::to_form(bool copy)
{
    // Each counter is judged by itself. If a copied type has 57 in TDu1 and borrows_numbers in
    // TDu2, the 57 is cleared and TDu2 stays.
    for (const auto& last : {TBTD::TDu1, TBTD::TDu2})
        if (copy && (*this)[last] != rules::borrows_numbers)
            clear(last);
    const Code layout = stored::word(RecordView<TBTD::Stored>(card->bytes())[TBTD::TDla]);
    set(TBTD::FM01::TDST, layout ? code_text(layout) : std::string());
}

// The counterpart of to_form: a blank layout is stored as 0, which to_form shows as blank again.
// Otherwise the first character goes into the highest byte, so "ABCD" becomes 0x41424344.
void DocumentType::to_card()
{
    const Code layout = blank(TBTD::FM01::TDST) ? 0 : load_big<Code>(value(TBTD::FM01::TDST).data());
    stored::put_word(TBTD::TDla.in(card->bytes()), layout);
}

std::unique_ptr<CardLogic> new_document_type()
{
    return std::make_unique<DocumentType>();
}

}
