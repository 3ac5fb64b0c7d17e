// Two desks enter the same money, or the evening's takings are entered once more next morning.
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/chart.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/known_here.h"

namespace norvo {

using StoredRow = RecordView<DBRN::Stored>;

// One desk may have the bank beside the customer, and the other one in a row of its own.
static bool is_same_money(StoredRow one, StoredRow other)
{
    const bool is_of_party
        = database::is_party(one[DBRN::debit_account]) || database::is_party(one[DBRN::credit_account]);
    const auto agrees = [&](const auto& account, const auto& amount) {
        const std::string own = one[account];
        const std::string others = other[account];
        return own == database::other_rows || others == database::other_rows
            ? is_of_party && !database::is_party(own) && !database::is_party(others)
            : own == others && one[amount] == other[amount];
    };
    return agrees(DBRN::debit_account, DBRN::debit) && agrees(DBRN::credit_account, DBRN::credit)
        && (one.blank(DBRN::open_item) || other.blank(DBRN::open_item)
            || one[DBRN::open_item] == other[DBRN::open_item]);
}

// Tills that are kept apart have a reason each.
JournalCard::SameMoney JournalCard::same_takings() const
{
    const JournalEntry typed = entry();
    const rules::Dec total = taxable_of(typed) + vat_of(typed);
    SameMoney same {.words = "gli stessi corrispettivi"};
    for (const auto& other : scan(DBPN::by_date(typed.head[DBPN::date])))
        if (other[DBPN::type] == type() && other[DBPN::reason] == typed.head[DBPN::reason]
            && other[DBPN::taxable] + other[DBPN::vat] == total
            && !is_known_here(DBPN::code, other[DBPN::number]))
            same.entries.push_back(other[DBPN::number]);
    return same;
}

// Of an item that is paid beyond its rest the person has been asked already.
JournalCard::SameMoney JournalCard::same_money() const
{
    std::vector<Record<DBRN::Stored>> typed;
    for (const Row& row : rows())
        if (const ItemPayment* payment = payment_by(row);
            (!row.blank(DBRN::debit) || !row.blank(DBRN::credit)) && !(payment && payment->warning != 0))
            typed.push_back(stored_row(general_row_of(row)));
    SameMoney same;
    for (const auto& other : scan(DBRN::by_date((*this)[DBPN::date])))
        for (const auto& row : typed)
            if (is_same_money(row, other) && !is_known_here(DBPN::code, other[DBRN::entry])
                && find_record(DBPN::by_number(other[DBRN::entry]))[DBPN::type] == DBPN::general) {
                if (same.entries.empty())
                    same.words = amount_in_list(row.blank(DBRN::debit) ? row[DBRN::credit] : row[DBRN::debit])
                        + " tra gli stessi conti";
                same.entries.push_back(other[DBRN::entry]);
            }
    return same;
}

// The bank takes its fee for each transfer: who has said once that they are several isn't asked at each.
std::int32_t JournalCard::ask_about_same_money() const
{
    if (!window || arch_scheda_is_new() != 1 || is_invoice())
        return 0;
    const SameMoney same = is_general() ? same_money() : same_takings();
    if (same.entries.empty())
        return 0;
    const std::int32_t answer
        = norvo::ask_before_save("La registrazione " + std::to_string(same.entries.front())
            + ", dello stesso giorno, ha già " + same.words + ". Vuoi registrare anche questa?");
    if (answer == 0)
        for (const std::int32_t entry : same.entries)
            note_known_here(DBPN::code, entry);
    return answer;
}

}
