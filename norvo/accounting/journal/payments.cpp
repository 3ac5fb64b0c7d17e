// Whether an entry pays more than is left of an item, or does once more what a bill has done to it. A
// colleague may have paid the same meanwhile.
#include "common/meanwhile.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/journal_card.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "rules/money.h"

#include <cstdlib>
#include <map>
#include <optional>

namespace norvo {

using rules::Dec;

namespace {

struct PaidItem {
    Dec left;                   // without the entry itself, as far as that is stored
    int owed = 0;               // the sign of what it began with; 0: there is none yet
    std::vector<Dec> by_bills;  // what they have raised it by; less than 0 where they closed it
    std::optional<Dec> agreed;  // what the stored entry leaves: the person has agreed to it
};

}

// A bill that comes back opens its part of the item again, and closes it once it is marked as paid: both
// before anybody enters the bank's money.
static bool is_of_returned_bill(RecordView<DBRP::Stored> row, std::string_view party)
{
    const std::string number = row[DBRP::document];
    if (row[DBRP::entry] != 0 || number.empty() || !std::ranges::all_of(number, is_digit))
        return false;
    const auto bill = find_record(DBEF::by_number(std::atoi(number.c_str())));
    return bill[DBEF::unpaid] && bill[DBEF::party] == party && (bill[DBEF::paid] || !row[DBRP::lowers]);
}

static PaidItem paid_item(const Filed<DBPA::Stored>& item, std::int32_t entry)
{
    PaidItem paid {
        in_account_currency(item[DBPA::balance]), in_account_currency(item[DBPA::total]).sign(), {}, {}};
    bool is_new = true;
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number]))) {
        const Dec amount = in_account_currency(row[DBRP::amount]);
        if (is_of_returned_bill(row, item[DBPA::party]))
            paid.by_bills.push_back(row[DBRP::lowers] ? -amount : amount);
        if (entry != 0 && row[DBRP::entry] == entry) {
            paid.left = row[DBRP::lowers] ? paid.left + amount : paid.left - amount;
            is_new = false;
        }
    }
    if (!is_new) {
        paid.by_bills.clear();
        paid.agreed = in_account_currency(item[DBPA::balance]);
    }
    return paid;
}

// By one bill, or by all of them at once.
static bool was_moved_by_bills(const PaidItem& item, const Dec& raised)
{
    Dec all;
    for (const Dec& one : item.by_bills) {
        if (one == raised)
            return true;
        if (one.sign() == raised.sign())
            all = all + one;
    }
    return all == raised;
}

// The rows that take their item beyond zero, or move it once more as bills have done.
std::vector<JournalCard::DoubtfulPayment> JournalCard::doubtful_payments() const
{
    if (!is_general() || !moves_open_items(reason()))
        return {};
    std::map<std::pair<std::string, std::string>, PaidItem> items;
    const auto doubt
        = [&](const std::string& party, const std::string& reference, const Dec& raised) -> std::int32_t {
        if (!database::is_party(party) || reference.empty() || raised.sign() == 0)
            return 0;
        const auto [place, is_new] = items.try_emplace({party, reference});
        PaidItem& item = place->second;
        if (is_new)
            item = paid_item(
                find_record(database::item_key(party, reference)), card->is_new() ? 0 : card->number());
        const int before = item.left.sign() != 0 ? item.left.sign() : item.owed;
        item.left = item.left + raised;
        if (was_moved_by_bills(item, raised))
            return raised.sign() > 0 ? warning::reopened_by_bill : warning::paid_by_bill;
        const bool is_beyond = before != 0 && before == -item.left.sign();
        return is_beyond && item.left != item.agreed ? warning::item_overpaid : 0;
    };
    std::vector<DoubtfulPayment> doubtful;
    for (const Row& row : rows())
        for (const auto& [account, debit, credit] :
            {std::tuple(row[DBRN::debit_account], row[DBRN::debit], Dec()),
                std::tuple(row[DBRN::credit_account], Dec(), row[DBRN::credit])})
            if (const std::int32_t warning
                = doubt(account, row[DBRN::open_item], database::raised_by(account, debit, credit)))
                doubtful.push_back({row.number(), warning});
    return doubtful;
}

std::int32_t JournalCard::doubt_about(const Row& row) const
{
    const auto found = std::ranges::find(agreed_payments, row.number(), &DoubtfulPayment::row);
    return found == agreed_payments.end() ? 0 : found->warning;
}

Result JournalCard::still_right()
{
    return doubtful_payments() == agreed_payments ? 0 : refusal::taken_meanwhile;
}

}
