// Two desks enter the same money, or the evening's takings are entered once more next morning.
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/chart.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/cards/written_here.h"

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

static std::string question_about(std::int32_t entry, const std::string& what)
{
    return "La registrazione " + std::to_string(entry) + ", dello stesso giorno, ha già " + what
        + ". Vuoi registrare anche questa?";
}

// Tills that are kept apart have a reason each.
std::string JournalCard::question_about_same_takings() const
{
    const JournalEntry typed = entry();
    const rules::Dec total = taxable_of(typed) + vat_of(typed);
    for (const auto& other : scan(DBPN::by_date(typed.head[DBPN::date])))
        if (other[DBPN::type] == type() && other[DBPN::reason] == typed.head[DBPN::reason]
            && other[DBPN::taxable] + other[DBPN::vat] == total
            && !was_written_here(DBPN::code, other[DBPN::number]))
            return question_about(other[DBPN::number], "gli stessi corrispettivi");
    return {};
}

// Of an item that is paid beyond its rest the person has been asked already.
std::string JournalCard::question_about_same_money() const
{
    std::vector<Record<DBRN::Stored>> typed;
    for (const Row& row : rows())
        if (const ItemPayment* payment = payment_by(row);
            (!row.blank(DBRN::debit) || !row.blank(DBRN::credit)) && !(payment && payment->warning != 0))
            typed.push_back(stored_row(general_row_of(row)));
    for (const auto& other : scan(DBRN::by_date((*this)[DBPN::date])))
        for (const auto& row : typed)
            if (is_same_money(row, other) && !was_written_here(DBPN::code, other[DBRN::entry])
                && find_record(DBPN::by_number(other[DBRN::entry]))[DBPN::type] == DBPN::general)
                return question_about(other[DBRN::entry],
                    amount_in_list(row.blank(DBRN::debit) ? row[DBRN::credit] : row[DBRN::debit])
                        + " tra gli stessi conti");
    return {};
}

std::string JournalCard::question_about_money_typed_twice() const
{
    return !window || arch_scheda_is_new() != 1 || is_invoice() ? ""
        : is_general()                                          ? question_about_same_money()
                                                                : question_about_same_takings();
}

}
