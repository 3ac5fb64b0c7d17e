// The card of an invoice with deferred VAT. What the journal has made is changed through the journal.
#include "common/errors-accounting.h"
#include "common/journal.h"
#include "common/ledger.h"
#include "common/vat-cards.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/vat_cards/deferred_vat.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/lookup.h"
#include "norvo/cards/rows.h"
#include "norvo/prints/selection.h"
#include "norvo/session/program_options.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/TBRV.h"
#include "rules/money.h"

namespace norvo {

using DBFD::FM03::collected;

std::int32_t NextFDRegNum()
{
    return next_card_number(SYST::last_deferred_vat);
}

namespace {

// Filled when a row is shown. warn_if_settled and `writing` compare with it to see what was
// changed since.
struct AsRead {
    Record<DBRD::Stored> row;
};

// Gives 0 for a row typed by hand, which may be changed freely.
std::int32_t refusal_if_posted(Row& row)
{
    return row[DBRD::entry] ? refusal::receipt_posted : 0;
}

// Keeps three figures in step: the rows' VAT adds up to `collected`, and the outstanding VAT is
// the card's VAT less that sum. The reason decides the register, which to_card fills in, and must
// suit the kind of deferral. Whatever bears an entry's number is guarded, both the card and its
// single rows.
class DeferredVatCard final : public CardLogic {
    void rules(Rules& r) override;
    void row_rules(RowRules& r) override;
    void new_card(bool) override { set(DBFD::number, NextFDRegNum()); }
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    Result writing() override;
    std::int32_t may_delete(std::int32_t document) override;
    Heading heading() override;
    std::int32_t warn_if_settled(const Row& row) const;

    RecordRef<DBFD::Stored> stored() const { return RecordRef<DBFD::Stored>(card->bytes()); }
    // Tests the reason against the card's kind first. The other kind is tried only to choose the
    // message: whether the reason belongs to the other deferral or to none.
    std::int32_t check_reason() const
    {
        const int kind = (*this)[DBFD::kind];
        const auto check = [&](int kind) { return ChkCausCont_x_IvaDiff(text(DBFD::reason), kind); };
        const int other = kind == lfdk::cash_basis ? lfdk::deferred : lfdk::cash_basis;
        if (check(kind).ok())
            return 0;
        return check(other).ok() ? refusal::reason_of_other_deferral : refusal::reason_without_deferral;
    }
    // With VAT of 200 and 50 collected, 150 is outstanding. Runs when the VAT is changed and after
    // changes in the rows, so the figure isn't left behind by either.
    void ivadiff_calc_saldo()
    {
        set(DBFD::outstanding, ::rules::sum((*this)[DBFD::vat], -(*this)[collected]));
    }
};

}

void DeferredVatCard::rules(Rules& r)
{
    r.starts_with(DBFD::kind, lfdk::deferred);
    r.changed(DBFD::reason, [this](CardLogic&) { return check_reason(); });
    r.changed(DBFD::document_date, [](CardLogic& document) {
        const DayNumber date = document[DBFD::document_date];
        // The year follows the date and is emptied with it; the 0 after the comma means that
        // nothing is refused.
        return document.set(DBFD::year, date ? database::item_reference(date, {}) : ""), 0;
    });
    r.on({DBFD::vat}, [this](CardLogic&) { ivadiff_calc_saldo(); });
}

void deferred_reasons_lookup(ListLogic& list)
{
    // The same test as in check_reason, so the list and the check agree on what suits the kind.
    offer_suitable(list, TBCC::code, DBFD::code, [](CardLogic& card, const std::string& reason) {
        return ChkCausCont_x_IvaDiff(reason, card[DBFD::kind]).code;
    });
}

// What has fallen due before Norvo kept the VAT may well be typed later.
std::int32_t DeferredVatCard::warn_if_settled(const Row& row) const
{
    const auto& before = row.extra<AsRead>().row;
    // On a stored card only a changed date or amount counts, so an old row left as it was doesn't
    // warn again.
    const bool is_new
        = card->is_new() || row[DBRD::date] != before[DBRD::date] || row[DBRD::vat] != before[DBRD::vat];
    // The last settled day itself still warns. Posted rows are left out.
    return is_new && !row[DBRD::entry] && row[DBRD::date] <= fresh_status()[SYST::settled_to]
        ? warning::vat_settled_before
        : 0;
}

void DeferredVatCard::row_rules(RowRules& r)
{
    r.lookup(DBRD::reason, TBCC::code, {{TBCC::description, DBFD::FM02::reason_name}});
    r.shown([](Row& row) {
        // The copy has to be taken here, before anything is typed into the row.
        row.extra<AsRead>().row.assign(row.record<DBRD::Stored>());
        // The option lifts this lock only: a posted row still can't be removed or have its date
        // emptied, as the two rules below don't ask for it.
        row.lock(is_on(program_option::evaded_rows_stay_editable) ? 0 : refusal_if_posted(row));
    });
    r.removing(refusal_if_posted);
    r.changed(DBRD::date, [](Row& row) { return row.blank(DBRD::date) ? refusal_if_posted(row) : 0; });
    r.saving(DBRD::date, [this](Row& row) { return warn_if_settled(row); });
    r.links({DBRD::entry}).total(collected, DBRD::vat).after_change([this] { ivadiff_calc_saldo(); });
}

void DeferredVatCard::to_form(bool copy)
{
    // A copy belongs to no entry. Its links go before the lock is decided, or the copy would be
    // locked like its model; with the protocol left in, entry_of_deferred_vat could also lead to
    // the model's invoice.
    if (copy)
        stored().set(DBFD::entry, 0).set(DBFD::protocol, 0);
    arch_lock(stored()[DBFD::entry] ? refusal::linked_to_entry : 0);
}

void DeferredVatCard::to_card()
{
    Reason reason;
    // With a reason that can't be read, the register and its kind stay as they were.
    if (!ReadCausCont(text(DBFD::reason), &reason))
        return;
    stored().set(DBFD::vat_register, reason[TBCC::vat_register]);
    // `outlive` later goes by this kind to tell purchases, whose VAT may be deductible in part
    // only.
    if (const auto vat_register = find_record(TBRV::by_code(reason[TBCC::vat_register])))
        stored().set(DBFD::register_kind, vat_register[TBRV::kind]);
}

// The kind may have changed since the reason was typed.
std::int32_t DeferredVatCard::check()
{
    // A locked card answers with the reason for its lock before anything else is tested.
    return lock_reason ? lock_reason : refuse_at(DBFD::reason, check_reason());
}

// The write of a card leaves the journal's rows as they are: those that were corrected are stored one by one.
Result DeferredVatCard::writing()
{
    bool corrected = false;
    for (const Row& row : rows()) {
        // Passes over rows typed by hand, which the card's own write takes care of, and posted
        // rows that are still as they were read.
        if (row.blank(DBRD::entry) || Record<DBRD::Stored>(rows().stored(row)) == row.extra<AsRead>().row)
            continue;
        for (auto& posted : scan(DBRD::by_document(card->number()))) {
            if (posted[DBRD::entry] != row[DBRD::entry])
                continue;
            // The assignment overwrites the whole record, so the stored row number is kept aside
            // and put back.
            const std::int32_t place = posted[DBRD::row];
            posted.assign(row.record<DBRD::Stored>());
            if (const Result written = store_record(posted.set(DBRD::row, place), posted.id); !written.ok())
                return written;
            corrected = true;
        }
    }
    return corrected  // then its outstanding VAT is worked out again
        ? change_card<DBFD::Stored>(card->number(), [](auto&) { return 0; })
        : Result();
}

// Its entries would be left without it.
std::int32_t DeferredVatCard::may_delete(std::int32_t document)
{
    // Reads the stored card by its id, not the fields of the form. The card's own link is tested
    // before those of its rows.
    if (record_by_id<DBFD::Stored>(document)[DBFD::entry])
        return refusal::linked_to_entry;
    for (const auto& row : scan(DBRD::by_document(document)))
        if (row[DBRD::entry])
            return refusal::receipt_posted;
    return 0;
}

Heading DeferredVatCard::heading()
{
    if (blank(DBFD::party))
        return {};
    return {account_state(text(DBFD::party)).name,
        joined_words({text(DBFD::party), text(DBFD::year), text(DBFD::document)}, "-"),
        lock_reason ? MGetString(text_id::PNDA) : ""};
}

std::unique_ptr<CardLogic> new_deferred_vat()
{
    return std::make_unique<DeferredVatCard>();
}

}
