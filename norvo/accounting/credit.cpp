#include "norvo/accounting/credit.h"

#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/session/company_records.h"
#include "records/DBPA.h"

#include <algorithm>
#include <tuple>

namespace norvo {

using rules::Dec;
using BillView = RecordView<DBEF::Stored>;

static const Dec& lesser(const Dec& one, const Dec& other)
{
    return one.compare(other) < 0 ? one : other;
}

static Dec not_negative(const Dec& amount)
{
    return amount.sign() < 0 ? Dec() : amount;
}

// One that came back asks for nothing any more: its item does.
static bool asks_for_money(BillView bill)
{
    return !bill[DBEF::paid] && !bill[DBEF::unpaid];
}

template <class Take> static void each_instalment(BillView bill, const Take& take)
{
    using namespace DBEF::Document;
    for (const auto& place : DBEF::document)
        if (const auto document = bill[place]; !document.blank(reference))
            take(database::item_reference(document[date], document[reference]),
                rules::in_account_currency(document[instalment]));
}

// What bills have taken off an item, less what came back with them.
static Dec moved_to_portfolio(std::int32_t item)
{
    const auto fixed = fixed_codes();
    Dec moved;
    for (const auto& row : scan(DBRP::by_item(item))) {
        const std::string reason = row[DBRP::reason];
        const Dec amount = rules::in_account_currency(row[DBRP::amount]);
        if (database::is_transfer_of_bills(reason, fixed))
            moved = row[DBRP::lowers] ? moved + amount : moved - amount;
        else if (!row[DBRP::lowers] && !reason.empty() && reason == fixed[TBXF::SECC])
            moved = moved - amount;
    }
    return moved;
}

PartysBills::PartysBills(const std::string& party)
{
    std::map<std::string, Dec> collected;
    for (const auto& bill : scan(DBEF::by_party(party))) {
        bills.push_back(bill);
        each_instalment(bill, [&](const std::string& reference, const Dec& instalment) {
            if (!bill[DBEF::paid])
                items[reference].waiting = items[reference].waiting + instalment;
            else if (!bill[DBEF::unpaid])
                collected[reference] = collected[reference] + instalment;
        });
    }
    for (auto& [reference, billed] : items)
        if (const auto item = find_record(database::item_key(party, reference))) {
            billed.is_open_item = true;
            billed.balance = rules::in_account_currency(item[DBPA::balance]);
            billed.in_portfolio = lesser(
                not_negative(moved_to_portfolio(item[DBPA::number]) - collected[reference]), billed.waiting);
        }
}

Dec PartysBills::also_in_items() const
{
    Dec both;
    for (const auto& [reference, item] : items)
        if (item.is_open_item)
            both = both + item.waiting - item.in_portfolio;
    return both;
}

Dec PartysBills::still_due(BillView bill) const
{
    const auto comes_after = [&](BillView other) {
        const auto place = [](BillView of) { return std::tuple(of[DBEF::due], of[DBEF::number]); };
        return place(other) > place(bill);
    };
    Dec due = rules::in_account_currency(bill[DBEF::amount]);
    each_instalment(bill, [&](const std::string& reference, const Dec& instalment) {
        const auto item = items.find(reference);
        if (item == items.end() || !item->second.is_open_item)
            return;
        Dec left = item->second.balance + item->second.in_portfolio;
        for (const BillView other : bills)
            if (asks_for_money(other) && comes_after(other))
                each_instalment(other, [&](const std::string& same, const Dec& later) {
                    if (same == reference)
                        left = left - later;
                });
        due = due - not_negative(instalment - not_negative(left));
    });
    return due;
}

rules::LireEuro remaining_credit(RecordView<DBCF::Stored> customer)
{
    rules::LireEuro left = customer[DBCF::CFFI];
    for (const auto& used : {DBCF::open_items, DBCF::CFf2, DBCF::CFf3})
        left = rules::sum(left, -customer[used]);
    if (!customer.blank(DBCF::CFf2) && !customer.blank(DBCF::open_items))
        left = rules::sum(left, rules::in_both(PartysBills(customer[DBCF::CFCD]).also_in_items()));
    return left;
}

}
