// The list of entries says whom or what each is about, and for how much; lookups offer the reasons that suit
// one.
#include "common/journal.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/typed_amount.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/chart.h"
#include "norvo/accounting/customers.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/column_search.h"
#include "norvo/cards/lookup.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/company_records.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "records/TBCC.h"
#include "rules/settings.h"

#include <set>

namespace norvo {

// Of an entry whose date lies in another year than the one that it counts in.
static std::string year_apart(database::EntryHead head)
{
    const rules::Settings& company = rules::settings();
    const rules::FiscalYear& year = head[DBPN::previous_year] ? company.previous_year : company.this_year;
    const DayNumber date = head[DBPN::date];
    if (year.end == 0 || (year.start <= date && date <= year.end))
        return {};
    return MGetString(text_id::PNAE, {std::to_string(calendar_date(year.end).year)}) + " · ";
}

// The only one in its rows: of a sum for several invoices the first row has just the bank.
static std::string only_party_in(std::int32_t entry)
{
    std::string party;
    for (const auto& row : scan(DBRN::by_entry(entry)))
        for (const auto& side : {DBRN::debit_account, DBRN::credit_account})
            if (const std::string account = row[side]; database::is_party(account) && account != party) {
                if (!party.empty())
                    return {};
                party = account;
            }
    return party;
}

static std::string subject_of(ConstBytes record)
{
    const database::EntryHead head(record);
    if (const std::string reason = head[DBPN::reason];
        !reason.empty() && reason == fixed_codes()[TBXF::opening_reason])
        return find_record(TBCC::by_code(reason))[TBCC::description];
    const auto first = find_record(DBRN::by_entry(head[DBPN::number]));
    for (const auto& side : {DBRN::debit_account, DBRN::credit_account})
        if (database::is_party(first[side]))
            return year_apart(head) + account_state(first[side]).name;
    const std::string party = only_party_in(head[DBPN::number]);
    return year_apart(head) + (party.empty() ? first[DBRN::description] : account_state(party).name);
}

// The total of a document, or all that a general entry debits.
static std::string amount_of(ConstBytes record)
{
    const database::EntryHead head(record);
    if (head[DBPN::type] != DBPN::general)
        return amount_in_list(head[DBPN::taxable] + head[DBPN::vat]);
    rules::Dec debited;
    for (const auto& row : scan(DBRN::by_entry(head[DBPN::number])))
        if (!row[DBRN::no_vat_line] && is_account(row[DBRN::debit_account]))
            debited = debited + row[DBRN::debit];
    return amount_in_list(debited);
}

// Descriptions and amounts have no key: all entries are read only when the text may stand anywhere, and not
// at each letter that somebody types in the list.
static bool may_read_all(const SoughtName& name)
{
    return name.search == KeySearch::anywhere && name.most_cards == SoughtName().most_cards;
}

// By the rows that name a customer or supplier.
static std::vector<RecordSpec> entries_about(const SoughtName& name)
{
    std::set<std::int32_t> entries;
    for (const std::string& party : codes_called(*getnamedarchinfo(DBCF::code), name))
        for (const auto& row : scan(DBRN::by_account(party)))
            entries.insert(row[DBRN::entry]);
    if (entries.empty() && may_read_all(name))
        for (const RecordSpec& found : records_with_text(DBRN::code, DBRN::description, name))
            entries.insert(record_by_id<DBRN::Stored>(found.id)[DBRN::entry]);
    std::vector<RecordSpec> found;
    for (const std::int32_t entry : entries)
        found.push_back({.id = entry});
    return found;
}

// The number of a document, which is looked for after this, is meant rather than an amount.
static std::vector<RecordSpec> entries_of(const SoughtName& amount)
{
    if (!may_read_all(amount) || amount.typed.find_first_not_of("0123456789.,-") != amount.typed.npos
        || !records_with_text(DBPN::code, DBPN::document, amount).empty())
        return {};
    const std::string wanted
        = amount_in_list(rules::Dec::typed(typed_amount(amount.typed, item_type::fixed, 0)));
    return offer_of(
        scan(DBPN::by_number()), [&](const auto& entry) { return amount_of(entry.bytes()) == wanted; });
}

void journal_list(ListLogic& list)
{
    list.columns = {{MGetString(text_id::PNCP), 28, subject_of, false, entries_about},
        {MGetString(text_id::PNIM), 13, amount_of, true, entries_of}};
    list.begins_at_last = true;
}

void entry_reasons_lookup(ListLogic& list)
{
    offer_suitable(list, TBCC::code, DBPN::code, [](CardLogic& card, const std::string& reason) {
        return static_cast<JournalCard&>(card).check_reason(reason);
    });
}

void entry_parties_lookup(ListLogic& list)
{
    list.archive = DBCF::code;
    list.in_its_place = [](Code) -> FieldLists {
        const CardWindow* const asking = open_card_window(*getnamedarchinfo(DBPN::code));
        Reason reason;
        const bool is_known = asking && ReadCausCont(asking->card.logic->text(DBPN::reason), &reason) != 0;
        return is_known ? FieldLists {{lists_of_parties(is_purchase(reason) ? "F" : "C").first}}
                        : FieldLists();
    };
}

// An account with a like name would take the money, and the invoice stay open.
static FieldLists parties_beside_accounts(Code column)
{
    if (column != DBRN::debit_account.id && column != DBRN::credit_account.id)
        return {};
    const CardWindow* const asking = open_card_window(*getnamedarchinfo(DBPN::code));
    const std::string party
        = asking ? static_cast<const JournalCard&>(*asking->card.logic).awaited_party(column) : "";
    if (party.empty())
        return {};
    const Code accounts = DBRN::debit_account.id;
    const auto [likelier, unlikely] = lists_of_parties(party);
    return {.lists = {likelier, accounts, unlikely}, .has_likelier = true};
}

void entry_accounts_lookup(ListLogic& list)
{
    accounts_list(list);
    list.archive = DBSK::code;
    list.in_its_place = parties_beside_accounts;
    list.suits = [](ConstBytes account) {
        return cpartck(RecordView<DBSK::Stored>(account)[DBSK::code_of_account]) == 0;
    };
}

void collection_reasons_lookup(ListLogic& list)
{
    offer_suitable(list, TBCC::code, DBPN::code, [](CardLogic& card, const std::string& reason) {
        return static_cast<JournalCard&>(card).check_collection_reason(reason);
    });
}

}
