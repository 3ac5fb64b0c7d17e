// The bills of an open item: which ones lie in the portfolio, which came back, and what each of them owes.
//
// The ledger and the marks of the bills tell of the same events, in any order: a bill came back, the bank has
// charged costs with it, money came. So what the marks move is worked out from all of them together, each
// time that one changes: it is only what the ledger doesn't tell.
//
// Neither a transfer of bills nor money says whose it is; their amounts do. Where those leave it open, a bill
// that comes back had been carried over, and money is for one that is marked as paid, then for others that
// came back, for their costs, and for the rest of the item: who may still owe is asked for it.
//
// A bill that came back may be written anew, to be carried once more. With the new one all bills come to more
// than the item: the first one is owed no longer. Which one that is, a copy says.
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
    // What the bill still owes, if the money that could be for any of those that came back is for the others.
    rules::Dec left_of(std::int32_t bill) const;
    // The day of the bank's entry that alone tells that the bill came back, 0 if there is none. It may be for
    // another one of the same amount.
    DayNumber returned_unmarked_on(std::int32_t bill) const;
    rules::Dec costs_left() const;  // that the bank has charged with bills, and nobody has paid
    // The bills marked as paid whose money this is, maybe with that of costs or of others. No other entry has
    // it. A part of a bill's is meant only where the item owes nothing else.
    std::set<std::int32_t> paid_with(const rules::Dec& money, std::int32_t paying) const;
    rules::Dec smallest() const;  // bill, or instalment without one
    // What the bills still owe that don't lie in the portfolio, or one of them; none if there are no bills.
    std::optional<rules::Dec> still_here(std::int32_t bill = 0) const;
    // Those marked as unpaid, or the one that is about to be, that the bank has charged there, maybe with its
    // costs. No other entry has told of them.
    std::set<std::int32_t> returned_with(const rules::Dec& charged, std::int32_t returning) const;
    // The bill that a credit note was set off in, where the bank has charged what the note had left of it in
    // one row for this item, maybe with its costs. 0: none.
    std::int32_t returned_less_note(const rules::Dec& charged) const;
    // Whether another one was written in its place that the bank may have had, as it never had this one.
    bool was_renewed_before_bank(std::int32_t bill) const;
    // Whether it is a copy that didn't exist yet when this entry was made.
    bool was_written_after(std::int32_t bill, std::int32_t entry) const;
    // Which of the entries that may have told of the bill's return has done so, by the places of their rows.
    std::size_t own_return(std::int32_t bill, const rules::Dec& instalment, std::span<const std::size_t> told,
        const std::function<DayNumber(const Row&)>& came_on) const;
    // Whether what had closed the bill is gone, so that it is as if it had come back before.
    bool is_open_after_all(const Row& mark) const;
    // What the mark as unpaid has to have opened of the item: nothing where that owes the bill anyway. None
    // if the row is no such mark. A row may have the date of the invoice that it pays: `came_on` tells its
    // entry's own.
    std::optional<rules::Dec> opened_by(
        const Row& mark, const std::function<DayNumber(const Row&)>& came_on) const;
    // What each mark as paid has to have closed, by their bills: all that no money has come for. Those of
    // earlier versions don't say what was there before them, and keep what they have closed.
    std::map<std::int32_t, rules::Dec> closed_by_marks() const;

private:
    struct Part {  // a bill, an instalment without one, or what the bank has charged
        std::int32_t bill = 0;
        DayNumber due = 0;
        rules::Dec amount;
        std::int32_t copy_of = 0;
        std::int32_t last_entry = 0;   // when it was copied
        bool is_still_here = false;    // a copy that has taken another's place
        const Row* mark = nullptr;     // as unpaid
        const Row* told = nullptr;     // by the bank's entry alone, to have come back
        const Row* closing = nullptr;  // the mark as paid of one that came back
        rules::Dec awaited;            // that this mark alone has closed
        bool is_charge = false;        // of the bank's, for no bill
        bool is_cost = false;          // which came with one
        bool is_settled = false;       // by money, and never came back
        rules::Dec carried;            // to the portfolio
        rules::Dec less_note;          // what the bank asks for, if a credit note was set off in it
        rules::Dec told_less_note;     // and has charged for this item, though that owes all of it

        bool is_back() const { return mark || told || closing; }
        // No other entry can tell of its return.
        bool is_told() const { return bill == 0 || (mark && (*mark)[DBRP::entry] != 0); }
    };
    using Shares = std::map<const Part*, rules::Dec>;
    using Rows = std::vector<const Row*>;
    struct Credit {
        const Row* row;
        rules::Dec left;  // of what it has taken off the item
    };

    struct Money {  // that could be for the same of them
        const Row* last = nullptr;
        std::size_t marks = 0;  // as paid, which it came after
        rules::Dec sum;
    };

    std::int32_t bill_of(const Row& row, RecordView<TBXF::Stored> fixed) const;
    rules::Dec set_off_in(std::int32_t bill, const Row* mark) const;
    rules::Dec still_to_set_off(std::int32_t bill, const Row& closing) const;
    Part& part_of(std::int32_t bill, const Row& row);
    const Part* find(std::int32_t bill) const;
    void add_instalments_without_bill(RecordView<DBPA::Stored> head);
    void set_returns_apart(RecordView<TBXF::Stored> fixed);
    rules::Dec closed_before(const Part& part, const std::function<DayNumber(const Row&)>& came_on) const;
    int lay_of(const Row& mark) const;
    rules::Dec beyond_item() const;
    bool has_copy(const Part& part) const;
    bool has_stayed_here(const Part& copy) const;
    bool comes_back_last(const Part& own) const;
    bool is_of_money(const Part& marked) const;
    std::vector<Credit> money_left_by_bank() const;
    Shares carried_with(std::int32_t returning) const;
    std::vector<const Part*> marked_as_paid() const;
    std::size_t marks_before(const Row& row, std::span<const Part* const> closed) const;
    rules::Dec taken_back() const;
    std::vector<Money> money_in_order(std::span<const Part* const> marked) const;
    rules::Dec carried_again() const;
    Shares renewed(const Part* last) const;
    Shares money_with(const Part* last) const;
    template <class Rank, class Amount>
    Shares shares(const rules::Dec& sum, const Rank& rank, int unlikely, const Amount& amount_of,
        decltype(rules::made_up_of)& rule = rules::made_up_of, std::span<const Part> beside = {}) const;
    std::int32_t entry_that_has(
        const Part& wanted, const std::vector<Credit>& credits, const Shares& shares) const;

    const OpenItem& item;
    std::vector<Part> parts;                     // as they fall due
    std::map<std::int32_t, rules::Dec> set_off;  // of a credit note, by the bills that ask for less with it
    Rows transfers;
    Rows money;         // and other rows that name no bill
    Rows notes_opened;  // by the bank's entries: credit notes that were set off in bills
    Rows named;         // money that was entered for a bill which is marked as paid
    std::vector<Part> charges;
};

// The place of the row by which the bank's entry has told of the bill's return, without saying whose it is.
std::optional<std::size_t> entered_return(const ItemBills::OpenItem& item, std::int32_t bill,
    const rules::Dec& instalment, RecordView<TBXF::Stored> fixed, const std::function<ItemBills()>& bills,
    const std::function<DayNumber(const ItemBills::Row&)>& came_on);  // as opened_by
// Gives the bill that is named there as much of an item's row.
void name_bill(ItemBills::OpenItem& item, std::size_t place, const ItemBills::Row& named);

}
