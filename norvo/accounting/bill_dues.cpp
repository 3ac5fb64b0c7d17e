/*
 * Keeps the bills and the open items that they collect in step when one side changes.
 * carry_into_bills compares the old and new instalments of an item and changes, adds or deletes
 * bills only where it is clear which bill belongs to which instalment. carry_into_items goes the
 * other way and moves an instalment to the new day of its bill. Both gather in left what they
 * couldn't carry over, for tell_what_stays to show, and return at the first write that fails.
 */
#include "norvo/accounting/bill_dues.h"

#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/session/session.h"
#include "records/DBRP.h"
#include "rules/issued_documents.h"
#include "rules/money.h"

#include <algorithm>

namespace norvo {

using rules::in_account_currency;
using rules::Instalment;
using rules::LireEuro;
using BillView = RecordView<DBEF::Stored>;

// Amounts count only as they are in the account currency; a difference elsewhere in the LireEuro
// doesn't make another instalment.
static bool is_same(const Instalment& one, const Instalment& other)
{
    return one.due == other.due && in_account_currency(one.amount) == in_account_currency(other.amount);
}

static std::int16_t kind_of_payment(ItemHead item)
{
    return static_cast<std::int16_t>(find_record(TBPG::by_code(item[DBPA::terms]))[TBPG::CPtp]);
}

// Strikes instalments off in pairs, one against one, so two equal ones need two partners. With 100
// on days 30 and 60 before, and on days 30 and 90 after, day 60 stays in the first list and day 90
// in the second.
static void take_out_common(std::vector<Instalment>& before, std::vector<Instalment>& after)
{
    std::erase_if(before, [&](const Instalment& was) {
        const auto kept = std::ranges::find_if(after, [&](const auto& now) { return is_same(was, now); });
        const bool is_kept = kept != after.end();
        if (is_kept)
            after.erase(kept);
        return is_kept;
    });
}

static void collect(
    RecordRef<DBEF::Stored> bill, const Instalment& instalment, const LireEuro& added_to_invoice)
{
    bill.set(DBEF::due, instalment.due).set(DBEF::amount, instalment.amount);
    // The instalment is replaced but the total only moves by the difference: an invoice that went
    // from 1000 to 1200 passes 200. The bill or its model must therefore still have the old total.
    bill[DBEF::document.front()]
        .set(DBEF::Document::instalment, instalment.amount)
        .add(DBEF::Document::total, added_to_invoice);
}

static Result add_bill_like(BillView other, const Instalment& instalment, const LireEuro& added_to_invoice)
{
    Record<DBEF::Stored> bill;
    const auto take = [&](const auto&... field) { (bill.set(field, other[field]), ...); };
    take(DBEF::party, DBEF::bank, DBEF::our_bank, DBEF::kind, DBEF::traceability);
    bill[DBEF::document.front()].assign(other[DBEF::document.front()]);
    collect(bill, instalment, added_to_invoice);
    return add_card(bill);
}

static Result carry_over(
    const Filed<DBEF::Stored>& bill, const Instalment& instalment, const LireEuro& added_to_invoice)
{
    return change_card<DBEF::Stored>(
        bill[DBEF::number], [&](auto& own) { return collect(own, instalment, added_to_invoice), 0; });
}

// It names the invoice to the customer's bank, and tells whose the bills are.
static Result carry_date_into_bills(ItemHead before, ItemHead after)
{
    using namespace DBEF::Document;
    const DayNumber was = before[DBPA::document_date];
    const DayNumber now = after[DBPA::document_date];
    const std::string number = before[DBPA::document];
    if (was == now)
        return 0;
    const auto follow = [&](Record<DBEF::Stored>& bill) {
        // A bill can stand for several documents, so each place is compared by day and number, and
        // the others keep their dates.
        for (const auto& place : DBEF::document)
            if (bill[place][date] == was && bill[place][reference] == number)
                bill[place].set(date, now);
        return 0;
    };
    PartyBills of_party;
    for (const auto& bill : of_party.of(before))
        if (const Result changed = change_card<DBEF::Stored>(bill[DBEF::number], follow); !changed.ok())
            return changed;
    return 0;
}

Result carry_into_bills(ItemHead before, ItemHead after, std::string& left)
{
    PartyBills of_party;
    const auto is_as_before = [&](const auto&... field) { return (... && (before[field] == after[field])); };
    if (!is_as_before(DBPA::party, DBPA::year, DBPA::document)) {  // they ask somebody else, or name another
        // Looked up by the item as it was, since that is what the bills still name. They are only
        // listed, not changed.
        for (const auto& bill : of_party.of(before))
            if (!bill[DBEF::paid])
                add_to_list(left, std::to_string(bill[DBEF::number]));
        return 0;
    }
    // The date goes first: further down the bills are looked up by the item as it is now.
    if (const Result dated = carry_date_into_bills(before, after); !dated.ok())
        return dated;
    std::vector<Instalment> was = schedule_of(before);
    std::vector<Instalment> now = schedule_of(after);
    const LireEuro added = sum(after[DBPA::total], -before[DBPA::total]);
    const auto sign_of_total = [](ItemHead item) { return in_account_currency(item[DBPA::total]).sign(); };
    // With another kind of payment, or a total whose sign has changed, no instalment is struck off
    // as common and no bill can follow. Those on the old days end up in the list.
    const bool is_paid_alike
        = kind_of_payment(before) == kind_of_payment(after) && sign_of_total(before) == sign_of_total(after);
    if (is_paid_alike)
        take_out_common(was, now);
    // Each old instalment still stands, so no bill has to change.
    if (was.empty())
        return 0;
    std::vector<Filed<DBEF::Stored>> bills;
    // Chosen by day alone, so that a bill whose amount somebody has corrected is found too and can
    // be listed.
    for (const auto& bill : of_party.of(after))
        if (!bill[DBEF::paid] && std::ranges::count(was, bill[DBEF::due], &Instalment::due) != 0)
            bills.push_back(bill);
    // The bill must still be exactly what its old instalment asked for; one that was worked on is
    // left to the user.
    const auto follows = [&](const auto& bill, const Instalment& own) {
        return is_paid_alike && rules::is_untouched(bill)
            && is_same({bill[DBEF::due], bill[DBEF::amount]}, own);
    };
    // A slip in the invoice has been undone, or somebody has corrected the bill first.
    const auto is_right = [&](const auto& bill) {
        return is_paid_alike && std::ranges::any_of(now, [&](const Instalment& own) {
            return is_same({bill[DBEF::due], bill[DBEF::amount]}, own);
        });
    };
    // With the total unchanged and as many bills as old and new instalments, the bills are paired
    // by position, and each may follow or stay on its own.
    const bool is_one_each = added == LireEuro() && bills.size() == was.size() && was.size() == now.size();
    // Here the numbers may differ, so the whole set has to fit: nothing paid on the item, and a
    // bill for every old instalment in the same order. equal() is false when the sizes differ.
    const bool can_all_follow  // else one for all would ask for what has been paid
        = after[DBPA::balance] == after[DBPA::total] && std::ranges::equal(bills, was, follows);
    for (std::size_t n = 0; n < bills.size(); ++n) {
        const bool can_follow = can_all_follow || (is_one_each && follows(bills[n], was[n]));
        // A bill beyond the new instalments is deleted: with three before and two now, the third
        // goes. This can happen only when all follow, as one each means equal numbers.
        const Result done = !can_follow ? Result()
            : n < now.size()            ? carry_over(bills[n], now[n], added)
                                        : ZRTDeleteArc(DBEF::code, bills[n].id);
        if (!done.ok())
            return done;
        if (!can_follow && !is_right(bills[n]))
            add_to_list(left, std::to_string(bills[n][DBEF::number]));
    }
    // The instalments that are left over get new bills. The model is the copy read before the
    // changes above, so its total is still the old one and the difference is added just once.
    for (std::size_t n = bills.size(); n < now.size() && can_all_follow && !bills.empty(); ++n)
        if (const Result made = add_bill_like(bills.front(), now[n], added); !made.ok())
            return made;
    return 0;
}

static Result put_off(const Filed<DBPA::Stored>& item, const std::vector<Instalment>& schedule)
{
    return change_card<DBPA::Stored, DBRP::Stored>(item[DBPA::number], [&](auto& stored) {
        preset_instalments(stored.head, schedule);
        return 0;
    });
}

Result carry_into_items(BillView before, BillView after, std::string& left)
{
    using namespace DBEF::Document;
    const DayNumber day = before[DBEF::due];
    if (day == after[DBEF::due] || before[DBEF::party] != after[DBEF::party])
        return 0;
    PartyBills of_party;
    for (const auto& place : DBEF::document) {
        const auto document = after[place];
        const auto item = find_record(database::item_key(
            after[DBEF::party], database::item_reference(document[date], document[reference])));
        if (document.blank(reference) || !item)
            continue;
        std::vector<Instalment> schedule = schedule_of(item);
        // What the bill asked for before the change: its old day and its share in this document.
        const Instalment own {day, database::instalment_in_bill(before, item)};
        const auto is_own = [&](const Instalment& one) { return is_same(one, own); };
        const auto instalments = std::ranges::count_if(schedule, is_own);
        // The bill must be stored with its new day by now, or it would count among the others.
        const auto other_bills = std::ranges::count_if(of_party.of(item), [&](const auto& bill) {
            return is_own({bill[DBEF::due], database::instalment_in_bill(bill, item)});
        });
        // Two instalments of 100 on one day and one other bill for them leave one for this bill,
        // and it moves. With one instalment and one other bill, that bill has it and the schedule
        // stays.
        if (instalments > other_bills) {  // else it renews one of another day
            std::ranges::find_if(schedule, is_own)->due = after[DBEF::due];
            // Instalments stay in order of day, and those of the same day keep the order they had.
            std::ranges::stable_sort(schedule, {}, &Instalment::due);
            if (const Result stored = put_off(item, schedule); !stored.ok())
                return stored;
        } else if (instalments == 0 && std::ranges::count(schedule, day, &Instalment::due) != 0) {
            // Something is due that day but for another amount, so it isn't certain to be this
            // bill's, and the document is listed instead.
            add_to_list(left, document[reference]);
        }
    }
    return 0;
}

void tell_what_stays(Code text, const std::string& left)
{
    if (!left.empty())
        GenericAlert(MGetString(text, {left}), 1, id("cont"));
}

}
