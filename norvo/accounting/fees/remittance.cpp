/*
 * Ties fees to the remittance of their tax by writing its number, slip and date into each fee, and
 * frees them by blanking the same fields. A row passes one common check before its fee is marked,
 * and a fingerprint of card and fees can stop a confirmation when they changed after the print.
 * The rows are also summed by tribute for the voucher. Functions that go through several fees stop
 * at the first failure and return it.
 */
#include "norvo/accounting/fees/remittance.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "database/records.h"

#include <algorithm>

namespace norvo {

using rules::LireEuro;
using rules::sum;

// Gives one total for each tribute, in the order in which they first appear; rows without a
// tribute don't count.
std::vector<TributeTotal> ricalcola(std::span<const RemittanceRow> rows)
{
    const auto add = [](const LireEuro& so_far, const LireEuro& more) {
        // Lire are rounded to the thousand after every row, not once at the end: 1,400 twice gives
        // 1,000 and then 2,000, though the plain sum is 2,800.
        return rules::to_step(sum(so_far, more), {1000, 0}, Rounding::half_up);
    };
    std::vector<TributeTotal> tributes;
    for (const RemittanceRow& row : rows) {
        if (row.blank(DBRE::tribute))
            continue;
        const auto known = std::ranges::find(tributes, row[DBRE::tribute], &TributeTotal::code);
        TributeTotal& tribute = known != tributes.end() ? *known : tributes.emplace_back();
        tribute.code = row[DBRE::tribute];
        tribute.amount = add(tribute.amount, row[DBRE::amount]);
        tribute.interest = add(tribute.interest, row[DBRE::interest]);
        // Rounded on its own from the row's amounts, so it can differ from the two printed beside
        // it: 600 and 600 lire become 1,000 each, their total of 1,200 also 1,000.
        tribute.total = add(tribute.total, sum(row[DBRE::amount], row[DBRE::interest]));
    }
    return tributes;
}

LireEuro total_of(std::span<const TributeTotal> tributes)
{
    LireEuro total;
    for (const TributeTotal& tribute : tributes)
        total = sum(total, tribute.total);
    return total;
}

static bool is_remitted_elsewhere(RecordView<DBPM::Stored> fee, std::int32_t remittance)
{
    return fee[DBPM::remittance] != 0 && fee[DBPM::remittance] != remittance;
}

// The order matters: the month can only be compared once the fee is known to exist and to have a
// payment date. A fee already tied to this same remittance is accepted.
std::int32_t check_fee_for_remittance(std::int32_t number, int month, std::int32_t remittance)
{
    const auto fee = find_record(DBPM::by_number(number));
    if (!fee)
        return refusal::not_in_archive;
    if (is_remittance(fee))
        return refusal::not_a_fee;
    if (fee.blank(DBPM::paid_on))
        return refusal::fee_unpaid;
    if (calendar_date(fee[DBPM::paid_on]).month != month)
        return refusal::fee_of_other_month;
    return is_remitted_elsewhere(fee, remittance) ? refusal::fee_already_remitted : 0;
}

Result check_row_for_remittance(RecordView<DBRE::Stored> row, int month, std::int32_t remittance)
{
    if (row.blank(DBRE::fee))
        return 0;
    const auto fee = find_record(DBPM::by_number(row[DBRE::fee]));
    // A failed read returns its own code; a fee that simply isn't there is refused by the check
    // further down.
    if (fee.failed())
        return fee.result;
    if (fee && fee[DBPM::remittance] == remittance)
        return 0;  // it can't have changed since
    if (const std::int32_t why = check_fee_for_remittance(row[DBRE::fee], month, remittance))
        return why;
    // From here on the fee exists. A fee without a tribute and a row without a payee have nothing
    // to contradict, so they pass.
    const bool is_as_withheld
        = rules::in_account_currency(row[DBRE::amount]) == rules::in_account_currency(fee[DBPM::withholding]);
    const bool has_its_tribute = fee.blank(DBPM::tribute) || row[DBRE::tribute] == fee[DBPM::tribute];
    const bool has_its_payee = row.blank(DBRE::payee) || row[DBRE::payee] == fee[DBPM::payee];
    return is_as_withheld && has_its_tribute && has_its_payee ? 0 : refusal::withholding_changed;
}

// A tribute alone is enough, even with a tax of zero.
bool is_withheld_from(RecordView<DBPM::Stored> fee)
{
    return !fee.blank(DBPM::tribute) || rules::in_account_currency(fee[DBPM::withholding]).sign() != 0;
}

// Adds to the list without emptying it first.
Result fees_to_remit(int year, int month, std::vector<Fee>& fees)
{
    // Starting at day 1 passes over the unpaid fees, whose date is 0.
    auto paid = scan_from(DBPM::by_payment(DayNumber {1}));
    for (const auto& fee : paid) {
        const CalendarDate day = calendar_date(fee[DBPM::paid_on]);
        if (day.year == year && day.month == month && !is_remittance(fee) && fee.blank(DBPM::remittance)
            && is_withheld_from(fee))
            fees.push_back(fee);
    }
    // A read error ends the loop just like the end of the file, so only this tells whether the
    // list is complete.
    return paid.result();
}

// A blank remittance frees it.
static Result mark_fee(Filed<DBPM::Stored> fee, RecordView<DBPM::Stored> remittance)
{
    fee.set(DBPM::remittance, remittance[DBPM::number]).set(DBPM::slip, remittance[DBPM::slip]);
    fee.set(DBPM::remitted_on, remittance[DBPM::remitted_on]);
    return store_record(fee);
}

static Result confirm(Remittance& card)
{
    for (const RemittanceRow& row : card.rows) {
        if (row.blank(DBRE::fee))
            continue;
        if (const Result may = check_row_for_remittance(row, card.head[DBPM::month], card.number()); may != 0)
            return may;
        // Read afresh, because the check keeps its record to itself.
        const auto fee = find_record(DBPM::by_number(row[DBRE::fee]));
        if (const Result marked = mark_fee(fee, card.head); !marked.ok())
            return marked;
    }
    // Set last, so that only a card whose rows all passed gets it.
    card.head.set(DBPM::confirmed);
    return 0;
}

// The stored fees are included because they can change while the card stays the same.
Result read_content(const Remittance& remittance, Fingerprint& content)
{
    content = Fingerprint(remittance);
    for (const RemittanceRow& row : remittance.rows) {
        const auto fee = find_record(DBPM::by_number(row[DBRE::fee]));
        if (fee.failed())
            return fee.result;
        content.add(fee);
    }
    return 0;
}

// Without a fingerprint nothing is compared and the card goes straight to confirm. The comparison
// runs on the card that change_card hands over, right before the fees are marked.
Result confirm_remittance(std::int32_t number, const std::optional<Fingerprint>& printed)
{
    return change_card<DBPM::Stored, DBRE::Stored>(number, [&](Remittance& card) {
        Fingerprint now;
        if (const Result read = printed ? read_content(card, now) : Result(); !read.ok())
            return read;
        return printed && now != *printed ? Result(refusal::printed_data_changed) : confirm(card);
    });
}

Result release_fees(const Remittance& before, std::span<const RemittanceRow> rows)
{
    for (const RemittanceRow& old : before.rows) {
        const std::int32_t number = old[DBRE::fee];
        // A fee that still stands on one of the new rows keeps its mark, even if the row has
        // moved.
        if (std::ranges::any_of(rows, [&](const RemittanceRow& row) { return row[DBRE::fee] == number; }))
            continue;
        // Only a fee that still carries this remittance's number is freed, so one tied to another
        // is left alone.
        if (const auto fee = find_record(DBPM::by_number(number));
            fee && fee[DBPM::remittance] == before.number())
            if (const Result freed = mark_fee(fee, Fee()); !freed.ok())
                return freed;
    }
    return 0;
}

// Carries a changed slip or date into fees already tied to this remittance. Fees on rows not yet
// confirmed are passed over, as marking them is the work of confirm.
Result correct_fees(RecordView<DBPM::Stored> remittance, std::span<const RemittanceRow> rows)
{
    for (const RemittanceRow& row : rows) {
        if (row.blank(DBRE::fee))
            continue;
        const auto fee = find_record(DBPM::by_number(row[DBRE::fee]));
        if (fee.failed())
            return fee.result;
        const bool has_both = fee[DBPM::slip] == remittance[DBPM::slip]
            && fee[DBPM::remitted_on] == remittance[DBPM::remitted_on];
        if (!fee || fee[DBPM::remittance] != remittance[DBPM::number] || has_both)
            continue;
        if (const Result marked = mark_fee(fee, remittance); !marked.ok())
            return marked;
    }
    return 0;
}

}
