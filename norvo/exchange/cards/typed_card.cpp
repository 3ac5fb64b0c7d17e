#include "norvo/exchange/cards/typed_card.h"

#include "common/arrivals.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "database/archive.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBDF.h"
#include "records/DBMG.h"
#include "records/DBOF.h"
#include "records/DBOR.h"

#include <algorithm>

namespace norvo {

namespace {

constexpr Field within(Field group, Field member)
{
    member.offset = static_cast<std::uint16_t>(member.offset + group.offset);
    return member;
}

// Invoices that are deducted, and open items that are collected along: the forms have them by other ids.
constexpr struct {
    Code archive;
    Field stored;
    Field typed;
} payments[] = {{DBDF::code, within(DBDF::advance[0], DBDF::Advance::document), DBDF::COST::DFN1},
    {DBDF::code, within(DBDF::advance[0], DBDF::Advance::taxable), DBDF::COST::DFM1},
    {DBDF::code, within(DBDF::advance[0], DBDF::Advance::vat_code), DBDF::COST::first_code},
    {DBDF::code, within(DBDF::advance[0], DBDF::Advance::vat), DBDF::COST::DFX1},
    {DBDF::code, within(DBDF::advance[1], DBDF::Advance::document), DBDF::COST::DFN2},
    {DBDF::code, within(DBDF::advance[1], DBDF::Advance::taxable), DBDF::COST::DFM2},
    {DBDF::code, within(DBDF::advance[1], DBDF::Advance::vat_code), DBDF::COST::second_code},
    {DBDF::code, within(DBDF::advance[1], DBDF::Advance::vat), DBDF::COST::DFX2},
    {DBDF::code, within(DBDF::extra[0], DBDF::Extra::open_item), DBDF::MORE::AD03},
    {DBDF::code, within(DBDF::extra[0], DBDF::Extra::amount), DBDF::MORE::first_extra},
    {DBDF::code, within(DBDF::extra[1], DBDF::Extra::open_item), DBDF::MORE::AD04},
    {DBDF::code, within(DBDF::extra[1], DBDF::Extra::amount), DBDF::MORE::second_extra},
    {DBOR::code, within(DBOR::advance[0], DBDF::Advance::document), DBOR::COST::ORN1},
    {DBOR::code, within(DBOR::advance[0], DBDF::Advance::taxable), DBOR::COST::ORM1},
    {DBOR::code, within(DBOR::advance[0], DBDF::Advance::vat_code), DBOR::COST::first_code},
    {DBOR::code, within(DBOR::advance[0], DBDF::Advance::vat), DBOR::COST::ORX1},
    {DBOR::code, within(DBOR::advance[1], DBDF::Advance::document), DBOR::COST::ORN2},
    {DBOR::code, within(DBOR::advance[1], DBDF::Advance::taxable), DBOR::COST::ORM2},
    {DBOR::code, within(DBOR::advance[1], DBDF::Advance::vat_code), DBOR::COST::second_code},
    {DBOR::code, within(DBOR::advance[1], DBDF::Advance::vat), DBOR::COST::ORX2}};

// The same question may come for each row.
void note(std::vector<std::string>& asked, std::string_view question)
{
    if (!question.empty() && std::ranges::count(asked, question) == 0)
        asked.emplace_back(question);
}

class TradeTyping {
public:
    // `open` shows the former card. What of it a copy leaves out is known by then.
    TradeTyping(OpenCard& open, Card& former, Card& came)
        : roles(*trade_fields_of(open.archive.code))
        , open(open)
        , rows(*open.forms().rows())
        , former(former)
        , came(came)
    {
        for (int number = 1; number <= former.rows(); ++number)
            as_shown.push_back(&rows[number]);
    }

    // What the rows propose of the head, as weight and parcels, gives way to what the sheet says.
    TypedCard type_new()
    {
        for (const CardForms::Part& part : open.forms().parts())
            if (!part.rows)
                type_head(fields_of_form(part.definition, open.archive.code));
        for (const CardForms::Part& part : open.forms().parts())
            if (part.rows == &rows && columns.empty() && answer.refused == 0)
                type_rows(fields_of_form(part.definition, open.archive.definition->rows));
        return type();
    }

    TypedCard type()
    {
        for (const CardForms::Part& part : open.forms().parts()) {
            if (!part.rows)
                type_head(fields_of_form(part.definition, open.archive.code));
            else if (part.rows == &rows && columns.empty())
                type_rows(fields_of_form(part.definition, open.archive.definition->rows));
        }
        type_payments();
        if (open.archive.code == DBDF::code)
            type_instalments(DBDF::DUES::due_date, DBDF::DUES::due_amount);
        else if (open.archive.code == DBOR::code)
            type_instalments(DBOR::DUES::due_date, DBOR::DUES::due_amount);
        if (answer.refused == 0 && !has_changes && std::ranges::equal(typed, as_shown)) {
            came = former;  // what nobody can type isn't told apart
            return answer;
        }
        if (answer.refused == 0)
            check();
        if (answer.refused == 0)
            take_as_saved(open, typed, came);
        return answer;
    }

    // False: it is refused, or something was before it.
    template <class Into> bool type(Into& into, FieldId shown, ConstBytes value)
    {
        has_changes = true;
        const std::span<std::byte> place = into.value(shown);
        std::copy_n(value.begin(), std::min(value.size(), place.size()), place.begin());
        judge(into.typed(shown), shown.code);
        return answer.refused == 0;
    }
    bool type(const Field& field) { return type(*open.logic, field, field.in(came.bytes())); }

    // Where others were issued after its original it is of today, as at the desk, unless the sheet has
    // another day.
    void type_day_of_copy()
    {
        const Field& day = roles.head.date;
        const std::span<std::byte> shown = open.logic->value(day.id);
        const std::vector<std::byte> today(shown.begin(), shown.end());
        const bool can_be_today = !zrt_udp.previous_year && is_same(day, former.bytes(), came.bytes());
        if (!type(day) && can_be_today && answer.refused == refusal::later_documents_exist) {
            answer = {.is_of_today = true};
            type(*open.logic, day, today);
        }
    }

private:
    void judge(std::int32_t told, Code field)
    {
        if (warns(told))
            note(answer.asked, failure_in_words(told));
        else if (told != 0 && answer.refused == 0)
            answer = {told, field};
    }

    void type_head(const std::vector<Field>& fields)
    {
        for (const Field& field : fields) {
            if (is_same(field, former.bytes(), came.bytes()) || stands_there(field))
                continue;
            if (field.id == roles.head.party.id)
                leave_emptied_to_party();
            if (!type(field))
                return;
        }
    }

    // Typed into a new card before its rows, or proposed there.
    bool stands_there(const Field& field) const
    {
        const ConstBytes shown = open.logic->value(field);
        return std::ranges::count(left_to_party, field.id) != 0
            ? !stored::is_blank(shown, field.type)
            : former.number() == 0 && holds_the_same(field, shown, field.in(ConstBytes(came.bytes())));
    }

    // The cells behind him that are empty in the sheet are so here before he brings his own.
    void leave_emptied_to_party()
    {
        bool is_behind = false;
        for (const CardForms::Part& part : open.forms().parts())
            for (const Field& field :
                part.rows ? std::vector<Field>() : fields_of_form(part.definition, open.archive.code)) {
                if (is_behind && was_emptied(field, former.bytes(), came.bytes())) {
                    std::ranges::copy(field.in(came.bytes()), open.logic->value(field).begin());
                    left_to_party.push_back(field.id);
                }
                is_behind |= field.id == roles.head.party.id;
            }
    }

    // A quote may be for somebody who has no card yet.
    void check()
    {
        open.settle();
        const std::int32_t told = open.logic->check();
        judge(told, open.logic->wrong_field);  // which the check has set
        if (open.archive.code != DBOF::code && open.logic->blank(roles.head.party.id))
            judge(refusal::value_needed, roles.head.party.id);
    }

    void type_payments()
    {
        const auto holds_something
            = [](const Field& field, Card& card) { return !stored::is_blank(field, card.bytes()); };
        for (const auto& [archive, stored, typed] : payments)
            if (archive == open.archive.code && !is_same(stored, former.bytes(), came.bytes())
                && (holds_something(stored, former) || holds_something(stored, came))
                && !type(*open.logic, typed, stored.in(came.bytes())))
                return;
    }

    // Where the terms tell them nobody types them.
    void type_instalments(const auto& day, const auto& amount)
    {
        const auto due = due_dates_of(TradeHead(roles.head, came.bytes()));
        Rows& table = open.logic->rows_of(day);
        const forms::RowSource& as_typed = table;
        if (due.empty() || same_due_dates(TradeHead(roles.head, former.bytes()), due)
            || as_typed.lock_of(1, day.id) != 0)
            return;
        has_changes = true;
        table.clear();
        for (const rules::Instalment& one : due) {
            Row& row = table.add();
            row.set(day, one.due);
            row.set(amount, one.amount);
        }
        ignore(table[1].typed(amount), "a save compares them with the total");
    }

    // ---- Rows

    // None, where somebody has added it.
    Row* row_behind(ConstBytes line) const
    {
        const int place = place_of(line);
        return place > 0 && place <= former.rows() ? as_shown[static_cast<std::size_t>(place) - 1] : nullptr;
    }

    // Somebody has emptied its cells. A copy has no lines about what the original has delivered.
    bool is_none(ConstBytes line) const
    {
        const Row* const behind = row_behind(line);
        return behind ? behind->number() == 0 : std::ranges::all_of(columns, [&](const Field& column) {
            return stored::is_blank(column, line);
        });
    }

    void type_rows(const std::vector<Field>& fields)
    {
        columns = fields;
        std::vector<Row*> taken;
        std::vector<int> lines;
        for (int number = 1; number <= came.rows(); ++number)
            if (const ConstBytes line = came.row(number); !is_none(line)) {
                Row* const row = row_behind(line);
                taken.push_back(std::ranges::count(taken, row) == 0 ? row : nullptr);  // else it was copied
                lines.push_back(number);
            }
        for (Row* const row : as_shown)
            if (std::ranges::count(taken, row) == 0)
                rows.remove(*row);
        for (std::size_t i = 0; i < lines.size() && answer.refused == 0; ++i) {
            Row& row = taken[i] ? *taken[i] : rows.insert(static_cast<int>(i) + 1);
            type_row(row, taken[i] == nullptr, came.row(lines[i]));
            typed.push_back(&row);
        }
    }

    // A new one was copied from another one's place, or from that which says most of the same.
    void type_row(Row& row, bool is_new, ConstBytes line)
    {
        const int place
            = row_behind(line) ? place_of(line) : likest_row(open.archive.definition->rows, former, line);
        if (is_new && place != 0) {
            row.assign(former.row(place));
            rows.rules.run(row, RowRules::Moment::shown);
            rows.rules.run(row, RowRules::Moment::copied);
        }
        if (place == 0)
            type_new(row, line);
        else
            type_changed(row, former.row(place), line);
        if (answer.refused == 0 && !row.filled())
            answer = {refusal::value_needed, roles.row.article.id};
    }

    // An empty cell leaves what the article proposes; but a price that is stated has only the discount beside
    // it.
    void type_new(Row& row, ConstBytes line)
    {
        const bool has_price = !stored::is_blank(roles.row.price, line);
        for (const Field& column : columns)
            if ((!stored::is_blank(column, line) || (has_price && column.id == roles.row.discount.id))
                && !holds_the_same(column, row.value(column.id), column.in(line))
                && !type_cell(row, column, line))
                return;
        take_details(row, std::vector<std::byte>(line.size()), line);
    }

    // Another article has brought its own terms and no quantity.
    void type_changed(Row& row, ConstBytes before, ConstBytes line)
    {
        std::vector<std::byte> left(before.begin(), before.end());
        const bool has_other_article = !is_same(roles.row.article, before, line);
        if (has_other_article && !type_article(row, left, line))
            return;
        for (const Field& column : columns) {
            const bool is_quantity = column.type == item_type::fixed;
            if ((!is_same(column, left, line) || (has_other_article && is_quantity))
                && !type_cell(row, column, line))
                return;
        }
        take_details(row, left, line);
    }

    // What it brings into cells that were emptied beside it stays: `left` is as if they had been empty.
    // Beside a new price an empty discount is none.
    bool type_article(Row& row, std::vector<std::byte>& left, ConstBytes line)
    {
        const Field &price = roles.row.price, &discount = roles.row.discount;
        const bool has_price = !stored::is_blank(price, line) && !is_same(price, left, line);
        std::vector<Field> emptied = columns;
        emptied.insert(emptied.end(), details.begin(), details.end());
        std::erase_if(emptied, [&](const Field& field) {
            return !was_emptied(field, left, line) || (has_price && field.id == discount.id);
        });
        for (const Field& field : emptied)
            field.copy(line, row.values.data);
        if (!type_cell(row, roles.row.article, line))
            return false;
        roles.row.article.copy(line, left);
        for (const Field& field : emptied)
            if (!stored::is_blank(field, row.values.data))
                field.copy(line, left);
        return true;
    }

    // They have a window of their own. Commissions that are typed come behind those of the agent.
    void take_details(Row& row, ConstBytes before, ConstBytes line)
    {
        for (const Field& detail : details)
            if (answer.refused == 0 && !is_same(detail, before, line)) {
                detail.copy(line, row.values.data);
                has_changes = true;
                judge(row.typed(detail), detail.id);
            }
    }

    // The sheet shows the other rows, too: an article's lines of text are among them.
    bool type_cell(Row& row, const Field& column, ConstBytes line)
    {
        const bool is_kit = column.id == roles.row.article.id && !roles.keeps_codes
            && find_record(DBMG::by_code(stored::text(column.in(line))))[DBMG::kind] == DBMG::kit;
        if (is_kit)
            answer = {refusal::kit_in_sheet, column.id};
        const int before = rows.count();
        if (answer.refused != 0 || !type(row, column, column.in(line)))
            return false;
        while (rows.count() > before && row.number() < rows.count())
            rows.remove(rows[row.number() + 1]);
        return true;
    }

    const TradeFields& roles;
    OpenCard& open;
    Rows& rows;
    Card& former;
    Card& came;
    std::vector<Code> left_to_party;
    std::vector<Field> columns;
    const std::vector<Field> details {roles.row.agreement, roles.row.account, roles.row.agent,
        roles.row.surcharge, roles.row.purchase_price, roles.row.cost, roles.row.reference,
        roles.row.fixed_commission, roles.row.variable_commission, roles.row.printed_on};
    std::vector<Row*> as_shown;  // by their places in `former`
    std::vector<Row*> typed;
    bool has_changes = false;
    TypedCard answer;
};
}

// ---- The card

static TypedCard type_trade(SheetCard as, OpenCard& open, Card& former, Card& came)
{
    const TradeFields& fields = *trade_fields_of(open.archive.code);
    if (!fields.head.party.is_same(former.bytes(), came.bytes()))  // what is left of his is no other number
        keep_zeros(database::find_archive(open.archive.code)->fields, former.bytes(), came.bytes());
    TradeTyping trade(open, former, came);
    if (as == SheetCard::copied) {
        open.start_copy();
        if (stored::is_blank(fields.head.number, came.bytes()))  // it gets its own
            fields.head.number.copy(former.bytes(), came.bytes());
        trade.type_day_of_copy();
        if (open.archive.code == DBOF::code && !is_same(DBOF::revision, former.bytes(), came.bytes()))
            trade.type(DBOF::number);  // it revises the one that its customer has
    }
    return as == SheetCard::typed ? trade.type_new() : trade.type();
}

TypedCard type_card(SheetCard as, const archinfo& archive, Card& former, Card& came)
{
    std::vector<std::string> asked;
    Unattended nobody;
    nobody.decides = [&asked](std::string_view question) {
        note(asked, question);
        return false;
    };
    const Transaction undone;  // a price that is typed may go into its customer's class, too
    OpenCard open(archive);
    if (as == SheetCard::typed)
        open.start_new();
    else if (const Result shown = open.show(former.number()); !shown.ok())
        return {shown.code};
    Card typed = came;
    TypedCard answer = type_trade(as, open, former, typed);
    for (const std::string& question : asked)
        note(answer.asked, question);
    if (answer.refused == 0)
        came = typed;
    return answer;
}

}
