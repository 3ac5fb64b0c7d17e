#include "norvo/accounting/bills.h"

#include "common/bills.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/lists.h"
#include "common/meanwhile.h"
#include "database/entry_facts.h"
#include "database/item_bills.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/bill_dues.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/accounting/unlikely_dates.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/rows.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "records/TBCC.h"
#include "rules/bounds.h"
#include "rules/due_dates.h"
#include "rules/money.h"

#include <set>
#include <utility>

namespace norvo {

using namespace DBEF::FM02;
using BillRecord = RecordView<DBEF::Stored>;

std::int32_t NextNumEff()
{
    return next_card_number(SYST::last_bill);
}

namespace {

// What a bill does to the open items of its documents.
struct ItemMove {
    std::string reason;
    Code words = 0;         // before the due date
    bool is_money = false;  // which lowers them under any reason
};

struct Outcome {
    std::string moved;       // the items
    std::string still_open;  // the documents
};

using database::ItemBills;
using OpenItem = ItemBills::OpenItem;

enum class Marking { sets, takes_back };

}

// Those of its documents, each once. One without an open item is passed over.
static Result each_item(BillRecord bill, const std::function<Result(const Filed<DBPA::Stored>&)>& work)
{
    std::set<std::string> known;
    for (const PartOfBill& part : instalments_in(bill)) {
        if (!known.insert(part.reference).second)
            continue;
        const auto found = find_record(database::item_key(bill[DBEF::party], part.reference));
        if (found.missing())
            continue;
        if (const Result done = found ? work(found) : found.result; !done.ok())
            return done;
    }
    return 0;
}

// Earlier versions didn't say whose it is. Any payment may have the same reason, and the bill's number as
// that of its document.
static bool is_older_collection(RecordView<DBRP::Stored> row, BillRecord bill)
{
    return row[DBRP::bill] == 0 && row[DBRP::reason] == fixed_codes()[TBXF::FXPA]
        && row[DBRP::description]
        == MGetString(text_id::EFIC, {date_text(bill[DBEF::due], date_form::separators)});
}

// The row that the mark as paid or unpaid has left on an item. That of a promissory note isn't one.
static bool is_of_mark(RecordView<DBRP::Stored> row, BillRecord bill, const Bit<DBEF::Stored>& mark)
{
    const bool lowers = mark.mask == DBEF::paid.mask;
    return row[DBRP::lowers] == lowers && row[DBRP::reason] != database::reason_of_notes
        && (row[DBRP::bill] != 0 || !lowers || is_older_collection(row, bill))
        && database::is_of_bill(row, bill[DBEF::number]);
}

static bool has_row_of_mark(const OpenItem& item, BillRecord bill, const Bit<DBEF::Stored>& mark)
{
    return std::ranges::any_of(item.rows, [&](const auto& row) { return is_of_mark(row, bill, mark); });
}

// What no money has come for, if that which could be for others is theirs.
static rules::Dec still_owed(BillRecord bill, const OpenItem& item)
{
    return not_negative(
        lesser(in_account_currency(item.head[DBPA::balance]), bills_of(item).left_of(bill[DBEF::number])));
}

// Notes where the bill lay. Answers whether the item owes it anyway.
static bool tell_place(const OpenItem& item, Record<DBRP::Stored>& mark)
{
    OpenItem before = item;
    const auto entered = database::entered_return(
        before, mark[DBRP::bill], in_account_currency(mark[DBRP::amount]), fixed_codes(),
        [&] { return bills_of(before); }, came_on);
    if (entered)
        before.rows.erase(before.rows.begin() + static_cast<std::ptrdiff_t>(*entered));
    bills_of(before).tell_place(mark[DBRP::bill], mark);
    return !entered && mark[DBRP::lay] == DBRP::still_open;
}

// The database works out what the mark has opened or closed.
static Result move_open_items(BillRecord bill, const ItemMove& move, Outcome& outcome)
{
    const bool lowers
        = move.is_money || find_record(TBCC::by_code(move.reason))[TBCC::open_items] == lcap::lowers;
    const std::int32_t number = bill[DBEF::number];
    return each_item(bill, [&](const Filed<DBPA::Stored>& found) -> Result {
        bool is_open = false;
        const auto move_item = [&](OpenItem& item) -> Result {
            Record<DBRP::Stored> mark;
            mark.set(DBRP::date, today())
                .set(DBRP::document, std::to_string(number))
                .set(DBRP::bill, number)
                .set(DBRP::reason, move.reason)
                .set(DBRP::amount, database::instalment_in_bill(bill, found))
                .set(DBRP::description,
                    MGetString(move.words, {date_text(bill[DBEF::due], date_form::separators)}))
                .set(DBRP::last_entry, next_card_number(SYST::last_entry) - 1)
                .set(DBRP::lowers, lowers);
            if (!lowers)
                is_open = tell_place(item, mark);
            item.rows.push_back(mark);
            return 0;
        };
        const Result moved = change_card<DBPA::Stored, DBRP::Stored>(found[DBPA::number], move_item);
        if (!moved.ok())
            return moved;
        if (is_open)
            add_to_list(outcome.still_open, found[DBPA::document]);
        else
            outcome.moved += std::to_string(moved) + " - " + bill[DBEF::party] + ", ";
        return 0;
    });
}

// Whether it was marked as paid first, and then came back. The other way round the second mark has closed
// what was still owed.
static bool came_back_after_payment(BillRecord bill)
{
    if (!bill[DBEF::paid] || !bill[DBEF::unpaid] || fixed_codes().blank(TBXF::FXPA))
        return false;
    bool was_closed = false;
    bool is_owed = false;
    ignore(each_item(bill,
               [&](const Filed<DBPA::Stored>& found) -> Result {
                   OpenItem item;
                   if (const Result read = read_card(found[DBPA::number], item); !read.ok())
                       return read;
                   was_closed |= has_row_of_mark(item, bill, DBEF::paid);
                   is_owed |= still_owed(bill, item).sign() != 0;
                   return 0;
               }),
        "an item that can't be read tells nothing");
    return is_owed && !was_closed;
}

// An entry that a person has given the bill's money needs its rows, and money that has come since a bill is
// back needs what that has opened. Money that the mark as paid alone has named doesn't need it.
static Result check_rows_of_mark(BillRecord bill, const Bit<DBEF::Stored>& mark)
{
    return each_item(bill, [&](const Filed<DBPA::Stored>& found) -> Result {
        OpenItem item;
        if (const Result read = read_card(found[DBPA::number], item); !read.ok())
            return read;
        for (const auto& row : item.rows) {
            if (!is_of_mark(row, bill, mark) || database::is_named_by_mark(row))
                continue;
            if (row[DBRP::bill] < 0)
                return refusal::outcome_in_closed_period;
            const bool was_paid_since = !row[DBRP::lowers]
                && still_owed(bill, item).compare(in_account_currency(row[DBRP::amount])) < 0;
            const bool stands_in_journal
                = row[DBRP::entry] != 0 || std::ranges::any_of(item.rows, [](const auto& other) {
                      return other[DBRP::entry] != 0 && other[DBRP::bill] == 0 && !carries_bills(other);
                  });
            if (row[DBRP::entry] != 0 || was_paid_since)
                return stands_in_journal ? refusal::outcome_entered : refusal::outcome_in_closed_period;
        }
        return 0;
    });
}

// It had told the bill's part of what the entry has raised from the rest.
static Result take_name_off(Filed<DBRP::Stored>& row)
{
    row.set(DBRP::bill, 0).set(DBRP::lay, 0).set(DBRP::marked_on, 0);
    for (const auto& rest : scan(DBRP::by_item(row[DBRP::item])))
        if (rest.id != row.id && rest[DBRP::entry] == row[DBRP::entry] && rest[DBRP::bill] == 0
            && rest[DBRP::lowers] == row[DBRP::lowers]) {
            row.add(DBRP::amount, rest[DBRP::amount]);
            if (const Result removed = remove_record(rest); !removed.ok())
                return removed;
        }
    return store_record(row);
}

static Result remove_rows_of_mark(BillRecord bill, const Bit<DBEF::Stored>& mark)
{
    const Result checked = check_rows_of_mark(bill, mark);
    return !checked.ok() ? checked : each_item(bill, [&](const Filed<DBPA::Stored>& found) {
        auto rows = scan(DBRP::by_item(found[DBPA::number]));
        for (auto& row : rows)
            if (is_of_mark(row, bill, mark) && database::is_named_by_mark(row))
                if (const Result stored = take_name_off(row); !stored.ok())
                    return stored;
        return !rows.result().ok()
            ? rows.result()
            : change_card<DBPA::Stored, DBRP::Stored>(found[DBPA::number], [&](OpenItem& item) {
                  std::erase_if(item.rows, [&](const auto& row) { return is_of_mark(row, bill, mark); });
                  return 0;
              });
    });
}

// Of a promissory note that has left its items since it was written, and still counts as money to come.
static bool has_left_items(BillRecord note)
{
    if (note[DBEF::kind] != DBEF::promissory_note || note[DBEF::paid] || note[DBEF::unpaid])
        return false;
    bool has_left = false;
    ignore(each_item(note,
               [&](const Filed<DBPA::Stored>& item) {
                   for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
                       has_left |= database::is_left_by_note(row, note[DBEF::number]);
                   return Result();
               }),
        "an item that can't be read tells nothing");
    return has_left;
}

namespace {

struct TotalBefore {
    rules::LireEuro amount;
    rules::LireEuro proposed;  // the instalment that came with the invoice's number
};

}

// It follows the total as long as both are equal.
static std::int32_t propose_instalment(Row& row)
{
    const rules::LireEuro before = std::exchange(row.extra<TotalBefore>().amount, row[EFTX]);
    if (row[EFIX] == rules::LireEuro() || row[EFIX] == before)
        row.set(EFIX, row[EFTX]);
    return 0;
}

// What the invoice asks for on the bill's day, or all that is left of it.
static rules::LireEuro owed_on(DayNumber due, ItemHead item)
{
    const rules::Dec left = in_account_currency(item[DBPA::balance]);
    for (const rules::Instalment& instalment : schedule_of(item))
        if (instalment.due == due && (left - in_account_currency(instalment.amount)).sign() == left.sign())
            return instalment.amount;
    return item[DBPA::balance];
}

static std::int32_t check_direct_debit(CardLogic& bill)
{
    const auto customer = find_record(DBCF::by_code(bill[DBEF::party]));
    const bool is_refused = customer && bill[DBEF::kind] == DBEF::direct_debit && !customer[DBCF::CFrd];
    return is_refused ? refusal::no_direct_debit : 0;
}

namespace {

class BillCard final : public CardLogic {
    static constexpr Code own_buttons = id("xbut");
    enum Button { paid = 1, unpaid, neither };

    void rules(Rules& r) override
    {
        r.changed(DBEF::party, check_direct_debit).changed(DBEF::kind, check_direct_debit);
        r.changed(DBEF::party, [this](CardLogic&) { return take_banks_back(), 0; });
        r.lookup(
            DBEF::party, DBCF::code, {{DBCF::CFCB, DBEF::bank, true}, {DBCF::CFbz, DBEF::our_bank, true}});
        r.on({DBEF::party}, [this](CardLogic&) { proposed_by = (*this)[DBEF::party]; });
        r.links({DBEF::list_number, DBEF::list_date, DBEF::available_on, DBEF::registered_on});
        r.starts_with(DBEF::kind, DBEF::bank_receipt);
        r.changed(DBEF::party, [this](CardLogic&) {
            for (Row& row : rows_of(EFIX))
                propose_invoice(row);
            return 0;
        });
        r.changed(DBEF::due, [this](CardLogic&) { return follow_due_date(), 0; });
        rows_of(EFIX).rules.changed(invoice, [this](Row& row) { return propose_invoice(row), 0; });
        rows_of(EFIX).rules.changed(EFTX, propose_instalment).total(DBEF::amount, EFIX);
        rows_of(EFIX).rules.shown([](Row& row) { row.extra<TotalBefore>().amount = row[EFTX]; });
    }

    // The customer's last one of that number, of this year or the one before. An instalment that was typed,
    // or stored with the bill, stays: the bank may have it.
    void propose_invoice(Row& row)
    {
        auto& before = row.extra<TotalBefore>();
        if (row[EFIX] != rules::LireEuro() && row[EFIX] != before.proposed)
            return;
        for (const int months : {0, -12}) {
            const std::string item = database::item_reference(addmonths(today(), months), row[invoice]);
            const auto found = find_record(database::item_key((*this)[DBEF::party], item));
            if (!found || row.blank(invoice))
                continue;
            row.set(invoice_date, found[DBPA::document_date]);
            row.set(EFTX, found[DBPA::total]);
            row.set(EFIX, owed_on((*this)[DBEF::due], found));
            before = {row[EFTX], row[EFIX]};
            return;
        }
        if (before.proposed == rules::LireEuro())
            return;
        row.clear(invoice_date);
        row.clear(EFTX);
        row.clear(EFIX);
        before = {};
    }

    // Whoever types the day last, or corrects it, means the instalment of that day. Another day puts off what
    // stands there.
    void follow_due_date()
    {
        for (Row& row : rows_of(EFIX)) {
            auto& before = row.extra<TotalBefore>();
            const std::string item = database::item_reference(row[invoice_date], row[invoice]);
            const auto found = find_record(database::item_key((*this)[DBEF::party], item));
            if (!found || row[EFIX] == rules::LireEuro() || row[EFIX] != before.proposed)
                continue;
            const rules::LireEuro owed = owed_on((*this)[DBEF::due], found);
            if (owed == found[DBPA::balance])
                continue;
            row.set(EFIX, owed);
            before.proposed = row[EFIX];
        }
    }

    // What the card of another customer had proposed goes with him: he has no account at that bank.
    void take_banks_back()
    {
        const auto former = find_record(DBCF::by_code(proposed_by));
        for (const auto& [proposed, bank] :
            {std::pair(DBCF::CFCB, DBEF::bank), std::pair(DBCF::CFbz, DBEF::our_bank)})
            if (former && (*this)[bank] == former[proposed])
                set(bank, "");
    }

    void new_card(bool copy) override
    {
        set(DBEF::number, NextNumEff());
        state = {};
        is_unpaid_after_all = false;
        if (copy)
            return;
        copy_of = 0;
        rows_of(EFIX).clear();
    }

    void to_form(bool copy) override
    {
        copy_of = copy ? state[DBEF::number] : 0;
        state = copy ? Record<DBEF::Stored>() : Record<DBEF::Stored>(card->bytes());
        is_unpaid_after_all = came_back_after_payment(state);
        show_documents();
    }

    void to_card() override
    {
        using namespace DBEF::Document;
        RecordRef<DBEF::Stored> bill(card->bytes());
        bill.set(DBEF::state, state[DBEF::state]);
        if (card->is_new() && copy_of != 0)
            bill.set(DBEF::copy_of, copy_of).set(DBEF::last_entry, next_card_number(SYST::last_entry) - 1);
        for (const auto& place : DBEF::document)
            bill[place].clear();
        for (std::size_t place = 0; const Row& row : rows_of(EFIX)) {
            bill[DBEF::document.at(place++)]
                .set(reference, row[invoice])
                .set(date, row[invoice_date])
                .set(total, row[EFTX])
                .set(instalment, row[EFIX]);
        }
    }

    // The bank has it as it was before these changes.
    std::int32_t check() override
    {
        if (card->is_new() || was_sent(state))
            return 0;
        const auto stored = find_record(DBEF::by_number((*this)[DBEF::number]));
        const auto differs = [&](const auto& field) {  // by whoever has it open, not by his colleague
            return (*this)[field] != stored[field] && (*this)[field] != state[field];
        };
        const bool is_other = differs(DBEF::due) || differs(DBEF::amount) || differs(DBEF::party)
            || differs(DBEF::bank) || differs(DBEF::our_bank) || differs(DBEF::kind);
        return stored && was_sent(stored) && is_other ? warning::bill_sent_meanwhile : 0;
    }

    std::int32_t checked() override
    {
        const UnlikelyDate date = window ? unlikely_date(BillRecord(card->bytes()), state) : UnlikelyDate();
        if (const std::int32_t answer
            = date.warning ? ask_before_save(*this, date.warning, date.field, date.row) : 0)
            return answer;
        for (const Row& row : rows_of(EFIX))
            if (const std::int32_t answer = window && asks_beyond_invoice(row)
                    ? ask_before_save(*this, warning::instalment_beyond_invoice, EFIX, row.number())
                    : 0)
                return answer;
        return 0;
    }

    // A bill that is tried again may have the bank's costs in it. A stored one was asked about.
    bool asks_beyond_invoice(const Row& row) const
    {
        const BillRecord before = state;
        const bool was_asked = std::ranges::any_of(DBEF::document,
            [&](const auto& place) { return before[place][DBEF::Document::instalment] == row[EFIX]; });
        const rules::Dec total = in_account_currency(row[EFTX]);
        const rules::Dec beyond = in_account_currency(row[EFIX]) - total;
        return !was_asked && total.sign() > 0 && beyond.compare(total.over(10, 2)) > 0;
    }

    void refused_by_database(std::int32_t why) override
    {
        if (why == refusal::returned_bill_stays && (*this)[DBEF::party] != state[DBEF::party])
            refuse_at(DBEF::party, why);
        else if (why == refusal::returned_bill_stays)
            refuse_at(invoice, why, 1);
    }

    // A mark goes from the items of the bill as it was, before other documents take their place.
    Result still_right() override
    {
        as_was = card->is_new() ? Record<DBEF::Stored>() : stored();
        return taken_back ? taken_back(as_was) : Result();
    }
    Result writing() override
    {
        const BillRecord bill(card->bytes());
        items_left.clear();
        const Result moved = pending ? pending(bill) : Result();
        return moved.ok() ? carry_into_items(as_was, bill, items_left) : moved;
    }

    std::int32_t may_delete(std::int32_t bill) override
    {
        const auto note = record_by_id<DBEF::Stored>(bill);
        return note && has_left_items(note) ? warning::note_opens_items : 0;
    }

    void after_save(bool was_new) override
    {
        const Record<DBEF::Stored> bill(card->bytes());
        if (was_new && is_on(program_option::reseller) && bill[DBEF::kind] == DBEF::promissory_note
            && agreed(MGetString(text_id::EFVP), "&Movimenta", "&Lascia così"))
            ignore(tell_failure(move_open_items(bill, {database::reason_of_notes, text_id::EFPG}, outcome),
                       MGetString(text_id::EFNP)),
                "it has been told");
        if (window)
            tell_what_stays(text_id::EFVR, items_left);
    }

    Heading heading() override
    {
        const std::pair<Bit<DBEF::Stored>, Code> marks[] = {{DBEF::definitive, text_id::EFSD},
            {DBEF::in_list, text_id::EFSL}, {DBEF::paid, text_id::EFSP}, {DBEF::unpaid, text_id::EFSI}};
        const bool was_paid_after_all = state[DBEF::paid] && state[DBEF::unpaid] && !is_unpaid_after_all;
        std::string chip;
        for (const auto& [mark, words] : marks)
            if (state[mark] && !(was_paid_after_all && words == text_id::EFSP))
                add_to_list(chip,
                    MGetString(was_paid_after_all && words == text_id::EFSI ? text_id::EFSR : words), " · ");
        return {list_entry(id("left"), (*this)[DBEF::kind]) + " " + std::to_string((*this)[DBEF::number]),
            find_record(DBCF::by_code((*this)[DBEF::party]))[DBCF::CFDE], chip};
    }

    std::string about(Code question)
    {
        const Heading named = heading();
        return MGetString(question, {named.name, named.line});
    }

    void idle() override
    {
        const bool may_write = !card->is_new() && get_permission(DBEF::code, right::modify) != 0;
        const auto unless
            = [&](bool done, Button button) { return done || !may_write ? 0u : 1u << (button - 1); };
        press(own_buttons,
            unless(state[DBEF::paid], paid) | unless(state[DBEF::unpaid], unpaid)
                | unless(!state[DBEF::paid] && !state[DBEF::unpaid], neither));
    }

    void command(Code object, int button) override
    {
        if (object == own_buttons && button == paid)
            declare_paid();
        else if (object == own_buttons && button == unpaid)
            declare_unpaid();
        else if (object == own_buttons && button == neither)
            take_mark_back();
    }

    void show_documents()
    {
        using namespace DBEF::Document;
        const BillRecord bill(card->bytes());
        Rows& table = rows_of(EFIX);
        table.clear();
        for (const auto& place : DBEF::document) {
            if (bill[place].blank(reference) && bill[place].blank(instalment))
                continue;
            Row& row = table.add();
            row.set(invoice, bill[place][reference]);
            row.set(invoice_date, bill[place][date]);
            row.set(EFTX, bill[place][total]);
            row.set(EFIX, bill[place][instalment]);
        }
    }

    // What was typed since is only in the forms, or was refused.
    Record<DBEF::Stored> stored() { return find_record(DBEF::by_number((*this)[DBEF::number])); }

    // Bill and open items change together, or a second try would post twice. So it would where a colleague
    // has marked the bill since it was shown.
    bool save(Marking how, const Bit<DBEF::Stored>& mark, std::function<Result(BillRecord)> move_items)
    {
        const Record<DBEF::Stored> seen = state;
        if (!holder->edit())
            return false;
        if (state[DBEF::paid] != seen[DBEF::paid] || state[DBEF::unpaid] != seen[DBEF::unpaid]) {
            holder->show_again();
            GenericAlert(MGetString(text_id::DLch), 0, id("cont"));
            return false;
        }
        const bool is_set = how == Marking::sets;
        outcome = {};
        (is_set ? pending : taken_back) = std::move(move_items);
        state.set(mark, is_set);
        changed = true;
        const bool saved = holder->save_and_stay();
        state.set(mark, saved == is_set);
        is_unpaid_after_all = came_back_after_payment(stored());
        pending = {};
        taken_back = {};
        return saved;
    }
    std::function<Result(BillRecord)> moving_items(ItemMove move)
    {
        return [this, move](BillRecord bill) { return move_open_items(bill, move, outcome); };
    }

    // "12/A del 31/03/26, 13 senza data": those for which the customer has no item that could open again.
    std::string documents_without_item()
    {
        std::string named;
        for (const Row& row : rows_of(EFIX)) {
            const std::string item = database::item_reference(row[invoice_date], row[invoice]);
            if (!row.blank(invoice) && has_record(database::item_key((*this)[DBEF::party], item)))
                continue;
            const std::string number = row.blank(invoice) ? MGetString(text_id::EFSN) : row[invoice];
            const std::string date = date_text(row[invoice_date], date_form::separators);
            add_to_list(named,
                row.blank(invoice_date) ? MGetString(text_id::EFFX, {number})
                                        : MGetString(text_id::EFFD, {number, date}));
        }
        return named;
    }

    // One that had come back unpaid closes again what that has opened.
    void declare_paid()
    {
        ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the last copy serves");
        const bool closes_items = state[DBEF::unpaid] && !fixed_codes().blank(TBXF::FXPA);
        if (!agreed(about(closes_items ? text_id::PAIN : text_id::PAEF), "&Segna pagato"))
            return;
        save(Marking::sets, DBEF::paid,
            closes_items ? moving_items({fixed_codes()[TBXF::FXPA], text_id::EFIC, true}) : nullptr);
    }

    void declare_unpaid()
    {
        ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the last copy serves");
        if (fixed_codes().blank(TBXF::SECC))
            return static_cast<void>(formalert(refusal::unpaid_reason_missing));
        const std::string left_closed = documents_without_item();
        const std::string but = left_closed.empty() ? "" : ' ' + MGetString(text_id::INEN, {left_closed});
        if (!agreed(about(text_id::INEF) + but, "&Segna insoluto"))
            return;
        const bool saved
            = save(Marking::sets, DBEF::unpaid, moving_items({fixed_codes()[TBXF::SECC], text_id::EFIN}));
        if (saved && is_on(program_option::reseller) && !outcome.moved.empty())
            GenericAlert(MGetString(text_id::EFAP, {outcome.moved}), 0, id("cont"));
        if (saved && !outcome.still_open.empty())
            GenericAlert(MGetString(text_id::EFGA, {outcome.still_open}), 0, id("cont"));
    }

    // The last one
    void take_mark_back()
    {
        is_unpaid_after_all = came_back_after_payment(stored());
        const bool was_paid = state[DBEF::paid] && !is_unpaid_after_all;
        const auto& mark = was_paid ? DBEF::paid : DBEF::unpaid;
        if (const Result checked = check_rows_of_mark(stored(), mark); !checked.ok())
            return static_cast<void>(formalert(checked));
        if (agreed(about(was_paid ? text_id::EFTP : text_id::EFTI), "&Togli il segno"))
            save(Marking::takes_back, mark, [&](BillRecord bill) { return remove_rows_of_mark(bill, mark); });
    }

    Record<DBEF::Stored> state;                    // for its marks
    std::int32_t copy_of = 0;                      // of a new one
    std::string proposed_by;                       // the customer whose banks it has taken
    bool is_unpaid_after_all = false;              // it came back after it was marked as paid
    std::function<Result(BillRecord)> pending;     // what the save does to the open items
    std::function<Result(BillRecord)> taken_back;  // and what it undoes there first
    Record<DBEF::Stored> as_was;                   // before this save
    std::string items_left;                        // that keep its former day
    Outcome outcome;
};

}

std::unique_ptr<CardLogic> new_bill_card()
{
    return std::make_unique<BillCard>();
}

}
