// Whether an entry pays more than is left of an item, or enters the money of a bill that has moved the item
// already. A colleague may have paid the same meanwhile.
#include "common/journal.h"
#include "common/meanwhile.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/journal/general_rows.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "rules/bounds.h"
#include "rules/money.h"

#include <limits>
#include <map>
#include <optional>
#include <utility>

namespace norvo {

using rules::Dec;

namespace {

struct PaidItem {
    Dec left;                              // without the entry itself, as far as that is stored
    Dec total;                             // with which it began; 0: there is none yet
    bool has_marks = false;                // of bills whose money is in no other entry
    std::optional<Dec> agreed;             // what the stored entry leaves: the person has agreed to it
    Dec came_after;                        // of what the stored entry had opened again
    database::ItemBills::OpenItem before;  // the entry
};

}

// One that came back opens nothing as long as the transfer of its bills isn't there.
static Dec raised_by_bill(RecordView<DBRP::Stored> row, std::int32_t bill, RecordView<DBPA::Stored> item)
{
    const Dec raised = database::raised_by_row(row);
    return raised.sign() != 0 || row[DBRP::lowers]
        ? raised
        : in_account_currency(database::instalment_in_bill(find_record(DBEF::by_number(bill)), item));
}

// A bill that comes back opens its part of the item again, and closes it once it is marked as paid: both
// before anybody enters the bank's money. Carrying the bills over brings none, and opens the parts of those
// that came back while nothing was carried.
static PaidItem paid_item(RecordView<DBPA::Stored> item, std::int32_t entry, bool carries_bills)
{
    PaidItem paid {
        in_account_currency(item[DBPA::balance]), in_account_currency(item[DBPA::total]), false, {}, {}, {}};
    paid.before.head = Record<DBPA::Stored>(item);
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number]))) {
        const bool is_own = entry != 0 && row[DBRP::entry] == entry;
        const std::int32_t bill = database::marked_bill(row, item, fixed_codes());
        const bool is_of_bill
            = bill != 0 && (row[DBRP::entry] == 0 || (is_own && !database::is_named_by_mark(row)));
        if (is_of_bill && carries_bills)
            paid.left = paid.left + raised_by_bill(row, bill, item) - database::raised_by_row(row);
        else if (is_of_bill)
            paid.has_marks = true;
        else if (is_own)
            paid.left = paid.left - database::raised_by_row(row);
        if (is_own)
            paid.agreed = in_account_currency(item[DBPA::balance]);
        if (const Dec raised = database::raised_by_row(row);
            entry != 0 && row[DBRP::entry] > entry && raised.sign() == -paid.total.sign())
            paid.came_after = paid.came_after - raised;
        if (is_of_bill)
            paid.before.rows.emplace_back(row).set(DBRP::entry, 0).set(DBRP::bill, bill);
        else if (!is_own || row[DBRP::bill] != 0)
            paid.before.rows.emplace_back(row);
    }
    return paid;
}

// No other row has them then. Answers what the row moves beside them.
static Dec take_bills(PaidItem& item, const Dec& raised, const std::set<std::int32_t>& bills)
{
    const bool lowers = raised.sign() < 0;
    Dec left = raised.absolute();
    for (auto& row : item.before.rows)
        if (row[DBRP::entry] == 0 && row[DBRP::lowers] == lowers && bills.contains(row[DBRP::bill])) {
            const Dec marked = raised_by_bill(row, row[DBRP::bill], item.before.head).absolute();
            const Dec part = lesser(marked, left);
            row.set(DBRP::amount, rules::in_both(marked - part));
            left = left - part;
        }
    if (!lowers)
        std::erase_if(item.before.rows,
            [&](const auto& row) { return !row[DBRP::lowers] && bills.contains(row[DBRP::bill]); });
    return lowers ? -left : left;
}

// Whether other money of that amount could be meant.
static bool has_room_for(const PaidItem& item, const Dec& raised)
{
    const Dec then = item.left + raised;
    return then.sign() != -item.total.sign() && then.absolute().compare(item.total.absolute()) <= 0;
}

static bool takes_beyond_zero(const Dec& raised, const Dec& left, const Dec& total)
{
    const int before = left.sign() != 0 ? left.sign() : total.sign();
    return before != 0 && before == -(left + raised).sign();
}

// Nothing had closed what comes back then, and it is too much for the bank's costs: these are less than a
// bill, and than a tenth of it all.
static bool returns_beyond_total(const PaidItem& item)
{
    const Dec beyond = item.left - item.total;
    return item.total.sign() > 0 && beyond.sign() > 0
        && (beyond.compare(item.left.over(10, 2)) > 0
            || bills_of(item.before).smallest().compare(beyond) <= 0);
}

// With the bank's costs, maybe.
static bool has_other_documents_of_bill(const Dec& charged, RecordView<DBPA::Stored> item)
{
    for (const auto& bill : scan(DBEF::by_party(item[DBPA::party]))) {
        const Dec own = in_account_currency(database::instalment_in_bill(bill, item));
        const Dec whole = in_account_currency(bill[DBEF::amount]);
        const Dec costs = charged - whole;
        if (own.sign() > 0 && own.compare(whole) < 0 && costs.sign() >= 0
            && costs.compare(charged.over(10, 2)) <= 0)
            return true;
    }
    return false;
}

// What a payee's item is left with isn't all his: the withholding goes to the tax office.
static Dec left_to_payee(const Dec& left, const std::string& party, const Row& row, std::int32_t entry)
{
    Record<DBPA::Stored> item = find_record(database::item_key(party, row[DBRN::open_item]));
    item.set(DBPA::balance, rules::in_both(left));
    const std::string debited = row[DBRN::debit_account];
    return paid_to(debited == party ? std::string(row[DBRN::credit_account]) : debited, left,
        payable_to_payee(item, withheld_from_item(item), entry));
}

// The rows that take their item beyond zero, and those that are the money of bills.
std::vector<JournalCard::ItemPayment> JournalCard::item_payments() const
{
    if (!is_general())
        return {};
    const bool moves_items = moves_open_items(reason());
    const bool carries_bills = database::is_transfer_of_bills(text(DBPN::reason), fixed_codes());
    const bool returns_bills = database::is_return_of_bills(text(DBPN::reason), fixed_codes());
    std::map<std::pair<std::string, std::string>, PaidItem> items;
    std::vector<ItemPayment> payments;
    const auto add = [&](const Row& row, const std::string& party, const Dec& raised) {
        const std::string reference = row[DBRN::open_item];
        if (!database::is_party(party) || reference.empty() || raised.sign() == 0
            || !(moves_items || !withholding_account(row).empty()))
            return;
        const auto [place, is_new] = items.try_emplace({party, reference});
        PaidItem& item = place->second;
        if (is_new)
            item = paid_item(
                find_record(database::item_key(party, reference)), stored_number(), carries_bills);
        ItemPayment payment {row.number(), 0, {}, false};
        const bool could_be_other = has_room_for(item, raised);
        const auto& chosen = row.extra<MoneyOfBill>();
        Dec rest = raised;
        if (item.has_marks && !chosen.is_other) {
            item.before.head.set(DBPA::balance, rules::in_both(item.left));
            const auto bills = bills_of(item.before);
            const auto meant
                = raised.sign() > 0 ? bills.returned_with(raised, 0) : bills.paid_with(-raised, chosen.bill);
            payment.bills.assign(meant.begin(), meant.end());
            const std::int32_t less_note = raised.sign() > 0 ? bills.returned_less_note(raised) : 0;
            rest = take_bills(item, raised, less_note != 0 ? std::set {less_note} : meant);
        }
        payment.is_doubtful
            = !payment.bills.empty() && could_be_other && payment.bills.front() != chosen.bill;
        const Dec left = std::exchange(item.left, item.left + rest);
        const Dec before = rest.sign() == item.total.sign() ? left + item.came_after : left;
        if (rest.sign() != 0 && takes_beyond_zero(rest, before, item.total) && item.left != item.agreed
            && takes_beyond_zero(rest, left_to_payee(before, party, row, stored_number()), item.total))
            payment.warning = warning::item_overpaid;
        const bool grows_credit_note = item.total.sign() < 0 && item.left.compare(item.total) < 0;
        if (rest.sign() < 0 && grows_credit_note && item.left != item.agreed)
            payment.warning = warning::item_overpaid;
        if (rest.sign() > 0 && returns_bills && item.left != item.agreed && returns_beyond_total(item))
            payment.warning = has_other_documents_of_bill(raised, item.before.head)
                ? warning::bill_of_several_documents
                : warning::returned_beyond_item;
        if (payment.warning != 0 || !payment.bills.empty())
            payments.push_back(payment);
    };
    for (const Row& row : rows()) {
        add(row, row[DBRN::debit_account],
            database::raised_by(row[DBRN::debit_account], row[DBRN::debit], {}));
        add(row, row[DBRN::credit_account],
            database::raised_by(row[DBRN::credit_account], {}, row[DBRN::credit]));
    }
    return payments;
}

// The worth of those that no other entry has carried yet, and without bills all that is open. A renewed bill
// may have the bank's costs in it, which the item doesn't owe.
Dec JournalCard::bills_to_carry(RecordView<DBPA::Stored> item) const
{
    const std::int32_t own = stored_number();
    database::ItemBills::OpenItem before;
    const bool is_read = read_card(item[DBPA::number], before).ok();
    std::erase_if(before.rows, [&](const auto& row) { return own != 0 && row[DBRP::entry] == own; });
    const auto here = is_read ? bills_of(before).still_here() : std::nullopt;
    const Dec bills
        = here && here->sign() > 0 ? *here : in_account_currency(without_entry(item, own)[DBPA::balance]);
    const Dec left = paid_item(item, own, true).left;
    return left.sign() > 0 ? lesser(bills, left) : bills;
}

// Goods may come back after they were paid for, but not more than were charged.
static bool credits_too_much(const PaidItem& item, const Dec& raised)
{
    Dec charged = item.total + raised;
    for (const auto& row : item.before.rows)
        if (row[DBRP::lowers] && is_credit_note(find_record(TBCC::by_code(row[DBRP::reason]))))
            charged = charged + database::raised_by_row(row);
    return charged.sign() == -item.total.sign();
}

// Of the item that its head names.
std::vector<JournalCard::ItemPayment> JournalCard::credit_beyond_item() const
{
    database::StoredEntry note;
    if (!is_invoice() || blank(journal::MOAP) || !moves_open_items(reason())
        || !to_stored(entry(), note).ok())
        return {};
    const PaidItem item = paid_item(
        find_record(database::item_key(text(journal::MOCF), text(journal::MOAP))), stored_number(), false);
    const Dec raised = database::owed_by(note);
    if (!credits_too_much(item, raised) || item.left + raised == item.agreed)
        return {};
    return {{0, warning::item_overpaid, {}, false}};
}

// What a payee has got of an item beyond his part. The rest has still to go to the tax office.
static Dec beyond_payees_part(database::MoneyOfPayees& payees, const database::PayeesItem& key)
{
    const auto& money = payees.of(key);
    if (money.withheld.left.sign() <= 0)
        return {};
    const auto item = find_record(database::item_key(key.party, key.reference));
    Dec beyond = money.withheld.left - in_account_currency(item[DBPA::total]);
    for (const rules::PaymentMade& payment : money.payments)
        beyond = beyond + payment.amount;
    return rules::not_negative(beyond);
}

// One for each item, at the last row with his money. What a stored entry has was agreed to.
std::vector<JournalCard::ItemPayment> JournalCard::payments_beyond_payees_part() const
{
    std::map<database::PayeesItem, int> last_rows;
    for (const Row& row : rows())
        if (const std::string party = row[DBRN::debit_account]; names_item(row) && database::is_party(party)
            && row[DBRN::debit].sign() > 0 && !is_tax_offices_own(row[DBRN::credit_account]))
            last_rows[{party, row[DBRN::open_item]}] = row.number();
    database::StoredEntry typed;
    if (last_rows.empty() || !to_stored(entry(), typed).ok())
        return {};
    if (typed.number() == 0)
        typed.head.set(DBPN::number, std::numeric_limits<std::int32_t>::max());
    auto before = money_of_payees({});
    auto then = money_of_payees(typed);
    std::vector<ItemPayment> payments;
    for (const auto& [item, row] : last_rows)
        if (const Dec beyond = beyond_payees_part(then, item);
            beyond.sign() > 0 && beyond != beyond_payees_part(before, item))
            payments.push_back({row, warning::withholding_paid_out, {}, false});
    return payments;
}

// Whoever copies the money of one invoice's bills may mean another one's. What a stored row has was agreed
// to.
std::vector<JournalCard::ItemPayment> JournalCard::payments_to_agree_to() const
{
    if (!is_general())
        return credit_beyond_item();
    auto payments = item_payments();
    for (const ItemPayment& payment : payments_beyond_payees_part()) {
        const auto has_question = [&](const ItemPayment& other) {
            const Row& row = rows()[other.row];
            const Row& own = rows()[payment.row];
            return other.warning != 0 && row[DBRN::open_item] == own[DBRN::open_item]
                && row[DBRN::debit_account] == own[DBRN::debit_account];
        };
        if (std::ranges::none_of(payments, has_question))
            payments.push_back(payment);
    }
    std::map<std::string, std::vector<const Row*>> of_bills;  // by their account
    for (const Row& row : rows())
        if (const std::string account = row[DBRN::credit_account]; names_item(row)
            && database::is_account_of_bills(account, fixed_codes())
            && collects_bills(row[DBRN::debit_account], account))
            of_bills[account].push_back(&row);
    for (const auto& [account, money] : of_bills) {
        std::set<std::string> references;
        for (const Row* row : money)
            references.insert((*row)[DBRN::open_item]);
        auto left = bills_left_on(account, references, stored_number());
        for (const Row* row : money) {
            const std::string reference = (*row)[DBRN::open_item];
            const auto bills = left.find(reference);
            if (bills == left.end())
                continue;
            bills->second = bills->second - (*row)[DBRN::credit];
            const bool is_as_stored = std::ranges::any_of(as_read.rows, [&](const GeneralRow& read) {
                return read.credit_account == account && read.open_item == reference
                    && read.credit == (*row)[DBRN::credit];
            });
            if (bills->second.sign() < 0 && !is_as_stored)
                payments.push_back({row->number(), warning::bills_already_paid, {}, false});
        }
    }
    return payments;
}

Dec JournalCard::moved_by_other_rows(
    const Row& row, const std::string& party, RecordView<DBPA::Stored> item) const
{
    const std::string reference = reference_of(item);
    std::optional<std::vector<ItemPayment>> payments;  // only where another row names the item
    const auto is_of_bills = [&](const Row& other) {
        if (!payments)
            payments = item_payments();
        const auto found = std::ranges::find(*payments, other.number(), &ItemPayment::row);
        return found != payments->end() && !found->bills.empty();
    };
    Dec moved;
    for (const Row& other : rows()) {
        if (other.number() == row.number() || other[DBRN::open_item] != reference || is_of_bills(other))
            continue;
        if (other[DBRN::debit_account] == party)
            moved = moved + database::raised_by(party, other[DBRN::debit], {});
        if (other[DBRN::credit_account] == party)
            moved = moved + database::raised_by(party, {}, other[DBRN::credit]);
    }
    return moved;
}

const JournalCard::ItemPayment* JournalCard::payment_by(const Row& row) const
{
    const auto found = std::ranges::find(agreed_payments, row.number(), &ItemPayment::row);
    return found == agreed_payments.end() ? nullptr : &*found;
}

// Where the item is still open for as much, only the person knows whose money it is.
void JournalCard::ask_for_bills()
{
    for (const ItemPayment& payment : agreed_payments) {
        const Row& row = rows()[payment.row];
        auto& money = row.extra<MoneyOfBill>();
        money.bill = payment.bills.empty() ? 0 : payment.bills.front();
        if (payment.is_doubtful && window)
            money.is_other
                = agreed(MGetString(text_id::PNEF, {std::to_string(money.bill), row[DBRN::open_item]}),
                    "È &altro denaro", "È il suo &denaro");
        if (money.is_other)
            money.bill = 0;
    }
    if (std::ranges::any_of(agreed_payments, [](const auto& payment) { return !payment.bills.empty(); }))
        agreed_payments = payments_to_agree_to();
}

Result JournalCard::still_right()
{
    item_before = card->is_new() ? Record<DBPA::Stored>() : find_record(DBPA::by_entry(card->number()));
    return payments_to_agree_to() == agreed_payments ? 0 : refusal::taken_meanwhile;
}

}
