// The bills of an open item: which ones lie in the portfolio, which came back, and what each of them owes.
//
// Neither a transfer of bills nor money says whose it is; their amounts do. Where those leave it open, a bill
// that comes back had been carried over, and money is for one that came back before it is for others. The
// costs that the bank has charged with it are a debt of their own, behind those bills.
#pragma once

#include "database/filed.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "records/TBXF.h"
#include "rules/made_up_of.h"
#include "rules/money.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <vector>

namespace database {

// Promissory notes leave their item when they are written, under this reason.
inline constexpr const char* reason_of_notes = "VP";

class ItemBills {
public:
    using OpenItem = WholeCard<DBPA::Stored, DBRP::Stored>;
    using Row = Record<DBRP::Stored>;

    // Those of the item's party; `carries` tells whether a row has carried bills to the portfolio. The item
    // must stay as it is meanwhile.
    ItemBills(const OpenItem& item, std::span<const Filed<DBEF::Stored>> bills,
        RecordView<TBXF::Stored> fixed, const std::function<bool(const Row&)>& carries);

    // Notes in its mark where the bill lay that comes back now.
    void tell_place(std::int32_t bill, Row& mark) const;
    // What has come for it in rows that don't say so. Where it could be for any of those that came back, the
    // turn decides.
    enum class Turn { first, last };
    rules::Dec money_for(std::int32_t bill, Turn turn) const;
    rules::Dec left_of(std::int32_t bill) const;  // less what rows that name it have paid
    // What the bank has charged with bills and nobody has paid, if the money is for this one before others.
    rules::Dec costs_left(std::int32_t bill) const;
    // The bills marked as paid whose money this is, maybe with that of costs or of others. No other entry has
    // it. A part of a bill's is meant only where the item owes nothing else.
    std::set<std::int32_t> paid_with(const rules::Dec& money, std::int32_t paying) const;
    rules::Dec smallest() const;  // bill, or instalment without one
    // What the bills still owe that don't lie in the portfolio; none if there are no bills.
    std::optional<rules::Dec> still_here() const;
    // Those marked as unpaid, or the one that is about to be, that the bank has charged there, maybe with its
    // costs. No other entry has told of them.
    std::set<std::int32_t> returned_with(const rules::Dec& charged, std::int32_t returning) const;
    // Whether what had closed the bill is gone, so that it is as if it had come back before.
    bool is_open_after_all(const Row& mark) const;
    // What the mark as unpaid has to have opened of the item: nothing where that owes the bill anyway. None
    // if the row is no such mark. A row may have the date of the invoice that it pays: `came_on` tells its
    // entry's own.
    std::optional<rules::Dec> opened_by(
        const Row& mark, const std::function<DayNumber(const Row&)>& came_on) const;

private:
    struct Part {  // a bill, or an instalment without one
        std::int32_t bill = 0;
        DayNumber due = 0;
        rules::Dec amount;
        const Row* mark = nullptr;  // as unpaid
        rules::Dec paid;            // by rows that name it
        rules::Dec awaited;         // of that, by its mark alone
        bool is_settled = false;    // by money, and never marked
        rules::Dec carried;         // to the portfolio
        bool is_cost = false;       // that the bank has charged with bills
    };
    using Shares = std::map<const Part*, rules::Dec>;
    using Rows = std::vector<const Row*>;
    struct Credit {
        const Row* row;
        rules::Dec left;  // of what it has taken off the item
    };

    std::int32_t bill_of(const Row& row, RecordView<TBXF::Stored> fixed) const;
    Part& part_of(std::int32_t bill, const Row& row);
    const Part* find(std::int32_t bill) const;
    void set_returns_apart(RecordView<TBXF::Stored> fixed);
    void add_instalments_without_bill(RecordView<DBPA::Stored> head);
    int lay_of(const Row& mark) const;
    bool is_of_money(const Part& marked) const;
    std::vector<Credit> money_left_by_bank() const;
    Shares carried_with(std::int32_t returning) const;
    Shares money_with(const Part* wanted, Turn turn) const;
    template <class Rank, class Amount>
    Shares shares(const rules::Dec& sum, const Rank& rank, int unlikely, const Amount& amount_of,
        decltype(rules::made_up_of)& rule = rules::made_up_of, std::span<const Part> beside = {}) const;
    std::int32_t entry_that_has(
        const Part& wanted, const std::vector<Credit>& credits, const Shares& shares) const;

    const OpenItem& item;
    std::vector<Part> parts;  // as they fall due
    Rows transfers;
    Rows money;                 // and other rows that name no bill
    std::vector<Part> charges;  // by the bank's entries alone: unmarked bills that came back, and costs
};

// Whether a row has come since the bill was marked as unpaid: when it was entered tells, not its own date.
bool has_come_since(const ItemBills::Row& money, const ItemBills::Row& mark);
// Gives the bill that is named there as much of an item's row.
void name_bill(ItemBills::OpenItem& item, std::size_t place, const ItemBills::Row& named);

}
