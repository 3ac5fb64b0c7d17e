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
    std::map<std::pair<std::string, std::string>, Dec> left;
    const auto overpays = [&](const std::string& party, const std::string& reference, const Dec& debited) {
        if (!database::is_party(party) || reference.empty())
            return false;
        const auto [place, is_new] = left.try_emplace({party, reference});
        if (is_new)
            place->second = left_of(
                find_record(database::item_key(party, reference)), card->is_new() ? 0 : card->number());
        const bool is_customer = rules::account_kind(party) == rules::AccountKind::customer;
        const Dec before = place->second;
        place->second = is_customer ? before + debited : before - debited;
        return before.sign() != 0 && before.sign() == -place->second.sign();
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
