// Whether an entry pays more than is left of an item. A colleague may have paid the same meanwhile.
#include "common/meanwhile.h"
#include "database/records.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/journal_card.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "rules/account_code.h"
#include "rules/money.h"

#include <map>

namespace norvo {

using rules::Dec;

// What is left of the item without the entry itself, as far as that is stored.
static Dec left_of(const Filed<DBPA::Stored>& item, std::int32_t entry)
{
    Dec left = in_account_currency(item[DBPA::balance]);
    if (entry == 0)
        return left;
    for (const auto& row : scan(DBRP::by_entry(entry)))
        if (row[DBRP::item] == item[DBPA::number]) {
            const Dec moved = in_account_currency(row[DBRP::amount]);
            left = row[DBRP::lowers] ? left + moved : left - moved;
        }
    return left;
}

// Answers the first row that takes its item beyond zero; 0 when there is none.
int JournalCard::overpaying_row() const
{
    if (!is_general() || !moves_open_items(reason()))
        return 0;
    struct Item {
        Dec left;
        int owed = 0;  // the sign of what it began with; 0: there is none yet
    };
    std::map<std::pair<std::string, std::string>, Item> items;
    const auto overpays = [&](const std::string& party, const std::string& reference, const Dec& debited) {
        if (!database::is_party(party) || reference.empty())
            return false;
        const auto [place, is_new] = items.try_emplace({party, reference});
        Item& item = place->second;
        if (is_new) {
            const auto stored = find_record(database::item_key(party, reference));
            item = {left_of(stored, card->is_new() ? 0 : card->number()),
                in_account_currency(stored[DBPA::total]).sign()};
        }
        const bool is_customer = rules::account_kind(party) == rules::AccountKind::customer;
        const int before = item.left.sign() != 0 ? item.left.sign() : item.owed;
        item.left = is_customer ? item.left + debited : item.left - debited;
        return before != 0 && before == -item.left.sign();
    };
    for (const Row& row : rows())
        if (overpays(row[DBRN::debit_account], row[DBRN::open_item], row[DBRN::debit])
            || overpays(row[DBRN::credit_account], row[DBRN::open_item], -row[DBRN::credit]))
            return row.number();
    return 0;
}

std::int32_t JournalCard::check_payments()
{
    row_that_overpays = overpaying_row();
    return row_that_overpays ? refuse_at(DBRN::open_item, warning::item_overpaid, row_that_overpays) : 0;
}

Result JournalCard::still_right()
{
    return overpaying_row() == row_that_overpays ? 0 : refusal::taken_meanwhile;
}

}
