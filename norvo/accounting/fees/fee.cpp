/*
 * Keeps the figures of a fee in step while it is edited in a form. A changed field is looked up in
 * the table of reactions, its reaction recalculates what depends on it, and the totals follow
 * last. The reactions call one another directly: a reason leads to the split of the gross, the
 * taxable part to withholding, INPS and INAIL. Values that a user types into a calculated field
 * stay until something they depend on changes.
 */
#include "norvo/accounting/fees/fee.h"

#include "common/fees.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/accounting/fees/withholding.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/common_lists.h"
#include "records/DBPE.h"
#include "records/TBQC.h"

#include <algorithm>

namespace norvo {

using namespace DBPM;
using FEEC::PMCN, FEEC::PMIS, FEEC::QCPI, FEEC::QCPP;
using rules::sum;

std::int32_t NextPMNumInt()
{
    return next_card_number(SYST::last_fee);
}

bool is_remittance(RecordView<Stored> movement)
{
    return movement[type] == lpmt::remittance;
}

std::int32_t year_of(DayNumber day)
{
    return day ? calendar_date(day).year : 0;
}

std::string month_in_words(int number, int of_year)
{
    // Without a month only the year is given, with no space before it.
    const std::string name = number == lmes::none ? "" : list_entry(id("lmes"), number);
    return (name.empty() ? "" : name + " ") + std::to_string(of_year);
}

std::string payee_name(std::string_view code)
{
    const auto card = find_record(DBPE::by_code(code));
    // The second part is joined with a space only if the card has one, so a single name gets no
    // trailing blank.
    return card[DBPE::PECO] + (card.blank(DBPE::PENO) ? "" : " " + card[DBPE::PENO]);
}

static void calc_pm_totali(FormValues& fee)
{
    // It only adds up what the fields hold, so it has to run after the reaction that sets them.
    // With a total of 1000 and 200 withheld, to_pay becomes 800.
    fee.set(PMIS, sum(fee[inps_of_payee], fee[inps_of_firm]));
    fee.set(PMCN, sum(fee[inail_of_payee], fee[inail_of_firm]));
    fee.set(FEET::PMTO, total_of(fee));
    fee.set(to_pay, sum(total_of(fee), -rules::withheld_from(fee)));
}

// ---- Contributions

const std::vector<FieldId>& inps_fields()
{
    static const std::vector<FieldId> fields = {QCPI, QCPP, inps_taxable, inps_of_payee, inps_of_firm};
    return fields;
}

const std::vector<FieldId>& inail_fields()
{
    static const std::vector<FieldId> fields
        = {inail_base_rate, inail_taxable, inail_rate, inail_share, inail_of_payee, inail_of_firm};
    return fields;
}

static void take_inps_rates(FormValues& fee)
{
    // Without the contribution both rates are zero, and the amounts calculated from them follow. A
    // rate typed by hand lasts until the reason or the switch changes.
    const auto kind = find_record(TBQC::by_code(fee[reason]));
    fee.set(QCPI, fee[has_inps] ? kind[TBQC::QCii] : rules::Dec());
    fee.set(QCPP, fee[has_inps] ? kind[TBQC::QCPI] : rules::Dec());
}

static void split_form_contrINPS(FormValues& fee)
{
    const Contribution due = split_contrINPS(fee[reason], fee[QCPP], fee[inps_taxable]);
    fee.set(inps_of_payee, due.share);
    fee.set(inps_of_firm, due.remainder);
}

static void calc_impoINPS(FormValues& fee)
{
    fee.set(inps_taxable, rules::percent(fee[QCPI], fee[taxable]));
    split_form_contrINPS(fee);
}

static void inps_switched(FormValues& fee)
{
    // The rates go first, because the taxable amount is calculated from QCPI.
    take_inps_rates(fee);
    calc_impoINPS(fee);
}

static void split_form_contrINAIL(FormValues& fee)
{
    const Contribution due = split_contrINAIL(fee[inail_rate], fee[inail_share], fee[inail_taxable]);
    fee.set(inail_of_payee, due.share);
    fee.set(inail_of_firm, due.remainder);
}

static void calc_impoINAIL(FormValues& fee)
{
    fee.set(inail_taxable, rules::percent(fee[inail_base_rate], fee[taxable]));
    split_form_contrINAIL(fee);
}

static void inail_switched(FormValues& fee)
{
    // Switched off, the fields are emptied before the calculation, which would otherwise work with
    // the old rates.
    if (!fee[has_inail])
        for (const FieldId field : inail_fields())
            fee.clear(field);
    calc_impoINAIL(fee);
}

// ---- The fee itself

static void calc_pm_form_ritenuta(FormValues& fee)
{
    fee.set(withholding, calc_pm_ritenuta(fee[rate_code], fee[taxable]));
}

static void taxable_changed(FormValues& fee)
{
    // The gross and the part not taxable are left alone, so a taxable amount typed by hand can
    // disagree with the gross; parts_make_fee finds that out.
    calc_pm_form_ritenuta(fee);
    calc_impoINPS(fee);
    calc_impoINAIL(fee);
}

static void gross_changed(FormValues& fee)
{
    const FeeParts parts = calc_genpm_non_impo(fee[reason], fee[gross]);
    fee.set(taxable, parts.taxable);
    fee.set(not_taxable, parts.not_taxable);
    taxable_changed(fee);
}

static void show_reason(FormValues& fee)
{
    // Not every form with these figures has this field.
    if (fee.has(FEEH::PMCP))
        fee.set(FEEH::PMCP, find_record(TBQC::by_code(fee[reason]))[TBQC::QCsf]);
    take_inps_rates(fee);
}

// The reason says which part is taxable, so the fee is split anew.
static void reason_changed(FormValues& fee)
{
    // If the reason isn't found, rate_code and tribute keep their values; a caller that wants them
    // gone must clear them first, as FeeCard::take_reason_back does.
    const auto kind = find_record(TBQC::by_code(fee[reason]));
    if (kind)
        fee.set(rate_code, kind[TBQC::QCal]);
    if (kind && fee.has(tribute))
        fee.set(tribute, kind[TBQC::QCtr]);
    // The switch comes before show_reason, which takes the INPS rates by it, and the rates come
    // before gross_changed, which calculates with them.
    fee.set(has_inps, kind[TBQC::QCGI]);
    show_reason(fee);
    gross_changed(fee);
}

static void payee_changed(FormValues& fee)
{
    const auto card = find_record(DBPE::by_code(fee[payee]));
    // The card's reason is only a proposal: one that the fee already has is kept.
    if (!fee.blank(reason) || card.blank(DBPE::PECR))
        return;
    fee.set(reason, card[DBPE::PECR]);
    reason_changed(fee);
}

namespace {

// One function serves all fields of its group.
struct Reaction {
    std::vector<FieldId> fields;
    void (*follow)(FormValues&);  // and then the totals
};

}

static const std::vector<Reaction>& reactions()
{
    // The last group calculates nothing of its own, but must stay listed: its fields count in the
    // totals, and fields_that_move_a_fee is drawn from this table.
    static const std::vector<Reaction> all = {
        {{payee}, payee_changed},
        {{reason}, reason_changed},
        {{gross}, gross_changed},
        {{taxable}, taxable_changed},
        {{rate_code}, calc_pm_form_ritenuta},
        {{has_inps}, inps_switched},
        {{QCPI}, calc_impoINPS},
        {{QCPP, inps_taxable}, split_form_contrINPS},
        {{has_inail}, inail_switched},
        {{inail_base_rate, inail_rate}, calc_impoINAIL},
        {{inail_taxable, inail_share}, split_form_contrINAIL},
        {{document_date}, [](FormValues& fee) { fee.set(reference_year, year_of(fee[document_date])); }},
        {{paid_on}, [](FormValues& fee) { fee.set(year, year_of(fee[paid_on])); }},
        {{not_taxable, withholding, expenses, enasarco, inps_of_payee, inps_of_firm, inail_of_payee,
             inail_of_firm},
            [](FormValues&) {}},
    };
    return all;
}

const std::vector<FieldId>& fields_that_move_a_fee()
{
    // Collected from the reactions at first use, so a field added there is also watched by the
    // card.
    static const std::vector<FieldId> fields = [] {
        std::vector<FieldId> all;
        for (const Reaction& reaction : reactions())
            all.insert(all.end(), reaction.fields.begin(), reaction.fields.end());
        return all;
    }();
    return fields;
}

void fee_field_changed(FormValues& fee, Code field)
{
    // The totals are renewed even if no reaction names the field.
    for (const Reaction& reaction : reactions())
        if (std::ranges::find(reaction.fields, field, &FieldId::code) != reaction.fields.end())
            reaction.follow(fee);
    calc_pm_totali(fee);
}

bool parts_make_fee(const FormValues& fee)
{
    // With a gross of 1000, parts of 800 and 200 agree, while 800 and 150 don't. Both sides are
    // brought to the account currency first, so smaller fractions don't count as a difference.
    return rules::in_account_currency(sum(fee[taxable], fee[not_taxable]))
        == rules::in_account_currency(fee[gross]);
}

bool lacks_reason(const FormValues& fee)
{
    // A rate or a withholding amount is enough without a reason, and a fee of zero needs none. A
    // negative gross does need one.
    return fee.blank(reason) && fee.blank(rate_code)
        && rules::in_account_currency(fee[withholding]).sign() == 0
        && rules::in_account_currency(fee[gross]).sign() != 0;
}

void show_fee(FormValues& fee)
{
    // Only the rates and sums are filled in. The stored amounts aren't calculated again, so
    // figures corrected by hand survive opening the fee.
    show_reason(fee);
    calc_pm_totali(fee);
}

}
