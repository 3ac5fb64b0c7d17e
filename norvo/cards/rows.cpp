/*
 * Holds the rows of a card's table while it is open, runs their rules and keeps totals and forms
 * in step. The rows stand in all, numbered from 1, with one empty row more at the end that count()
 * leaves out. A typed change goes through run_rules, which marks the row as touched and calls
 * settle; that recounts touched rows, tells the followers and restores the empty last row. Removed
 * rows are kept until start_over, so pointers to them stay valid. A card is filled by start_over,
 * load for each record, then shown.
 */
#include "norvo/cards/rows.h"

#include "common/cards.h"
#include "norvo/cards/codes.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <utility>

namespace norvo {

namespace {

// Counts for as long as it lives, also when a rule leaves by a fault.
class Running {
public:
    // The reference is bound to the caller's counter after it has been raised. While it is above
    // 0, settle does nothing, so what rules write into rows doesn't start another round.
    explicit Running(int& count)
        : count(++count)
    {
    }
    ~Running() { --count; }
    // A copy would lower the counter twice.
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;

private:
    int& count;
};

}

// ---- A row

Row::Row(Rows& table)
    : table(table)
    , bytes(table.blank)
{
    // values looks into this row's own bytes. They are therefore overwritten in place, as in
    // assign and empty, and keep their length.
    values = {table.definition.items, bytes};
}

// One required field with a value is enough.
bool Row::filled() const
{
    const forms::Form& form = table.definition;
    for (std::size_t i = 0; i < form.fields.size(); ++i) {
        const Kt2DataItem& item = form.items[i];
        if (form.fields[i].required
            && !stored::is_blank(std::span(bytes).subspan(item.offset, item.length), item.type))
            return true;
    }
    return false;
}

// Names the first required field of a row that has typed values but wouldn't count without it; 0
// if nothing would be lost.
Code Row::lost_without() const
{
    const auto& fields = table.definition.fields;
    const auto has_value = [&](Code field) { return !blank(field); };
    if (filled() || std::ranges::none_of(typed_here, has_value))
        return 0;
    Code missing = 0;
    // Runs backwards so that the first required field is the one that remains, and through all of
    // them, because a typed one anywhere changes the answer to 0.
    for (std::size_t i = fields.size(); i-- > 0;)
        if (fields[i].required) {
            missing = table.definition.items[i].id;
            if (was_typed(missing))
                return 0;  // who emptied it has taken the row away
        }
    return missing;
}

// Only the stored part is copied; the table's own columns behind it keep their values until a rule
// fills them.
void Row::assign(std::span<const std::byte> record)
{
    std::copy_n(record.begin(), std::min(record.size(), table.stored_length), bytes.begin());
    show(0);
}

// The row keeps its place and its counted bytes: recount needs those to take the old values off
// the totals.
void Row::empty()
{
    std::ranges::copy(table.blank, bytes.begin());
    extras.clear();
    field_locks.clear();
    typed_here.clear();
    lock_reason = stored_place = 0;
    show(0);
}

std::int32_t Row::typed(FieldId field)
{
    return table.run_rules(*this, field);
}

void Row::lock(std::int32_t reason)
{
    lock_reason = reason;
    show(0);
}

// A reason of 0 lifts the lock, since lock_of and take_out pass over it. With Holds::row the lock
// also keeps the row from being taken out.
void Row::lock(const std::vector<FieldId>& fields, std::int32_t reason, Holds held)
{
    for (const FieldId field : fields)
        field_locks[field] = {reason, held};
    show(0);
}

// The field makes no difference: the whole row is marked as touched.
void Row::show(FieldId)
{
    table.touch(*this);
}

// ---- A form that shows more of the current row

class Rows::CurrentRow final : public forms::RowSource {
public:
    // Shows the current row as a table of one. It asks for rows.now at each call, so it follows
    // the current row without being told.
    explicit CurrentRow(Rows& rows)
        : rows(rows)
    {
    }

private:
    // 1 or 0: with a row that doesn't count, or has no more to show, the form has no rows.
    int count() const override { return counts(1); }
    bool can_grow() const override { return false; }
    std::span<std::byte> record(int) override { return rows.record(rows.now); }
    bool counts(int) const override { return rows.counts(rows.now) && rows.rules.shows_more(rows.current()); }
    int current_number() const override { return 1; }
    void enter(int) override { }
    bool takes_caret(int, Code field) const override
    {
        return counts(1) && rows.takes_caret(rows.now, field);
    }
    std::int32_t lock_of(int, Code field) const override { return rows.lock_of(rows.now, field); }
    std::int32_t insert_before(int) override { return refusal::rows_are_fixed; }
    std::int32_t take_out(int) override { return refusal::rows_are_fixed; }

    Rows& rows;
};

// ---- The rows

Rows::Rows(const forms::Form& definition, std::size_t stored_length, int most, FormValues& card)
    : rules(card, stored_length)
    , definition(definition)
    , stored_length(stored_length)
    , most(most)
    , blank(static_cast<std::size_t>(definition.record_length))
{
    // Must come before start_over, whose first row is a copy of blank. Later a row is empty if its
    // bytes equal these.
    ZeroKt2Image({definition.items, blank});
    start_over();
}

// The forms hold pointers to this object and to current_row, so they are released first.
Rows::~Rows()
{
    show_in(nullptr);
}

void Rows::show_in(FormHandle table, FormHandle of_current_row)
{
    // The old forms let go before current_row is replaced, as one of them still points to it.
    for (const FormHandle& old : {table_form, row_form})
        if (old)
            FMUseRows(*old, nullptr);
    table_form = std::move(table);
    row_form = std::move(of_current_row);
    current_row = std::make_unique<CurrentRow>(*this);
    if (table_form)
        FMUseRows(*table_form, this);
    if (row_form)
        FMUseRows(*row_form, current_row.get());
}

Rows::Walk::Walk(const Rows& rows, int number)
    : rows(&rows)
    , number(number)
{
    // Rows that aren't filled are skipped; if none is left, the walk stands on count() + 1.
    while (this->number <= rows.count() && !rows[this->number].filled())
        ++this->number;
}

void Rows::renumber(int from)
{
    // Goes one beyond count(), so that the empty last row has its number too.
    for (int number = from; number <= count() + 1; ++number)
        (*this)[number].place = number;
}

void Rows::redraw()
{
    for (const FormHandle& form : {table_form, row_form})
        if (form)
            FMRedraw(*form);
}

Row& Rows::place(std::unique_ptr<Row> placed, int number)
{
    // The highest number, count() + 1, puts the row just before the empty last one.
    number = std::clamp(number, 1, count() + 1);
    Row& row = **all.insert(all.begin() + number - 1, std::move(placed));
    renumber(number);
    // The same row stays current: with now at 3, a row placed at 2 makes it 4.
    now += now >= number;
    touch(row);
    return row;
}

Row& Rows::insert(int number)
{
    return place(std::make_unique<Row>(*this), number);
}

// Takes only a row that this table has removed; any other is left alone.
void Rows::put_back(Row& row, int number)
{
    const auto kept = std::ranges::find(removed, &row, &std::unique_ptr<Row>::get);
    if (kept == removed.end())
        return;
    place(std::move(*kept), number);
    removed.erase(kept);
}

void Rows::remove(Row& row)
{
    // A row that has gone has place 0, and the empty last row is beyond count(): neither can be
    // removed.
    const int number = row.place;
    if (number < 1 || number > count())
        return;
    // A row that was never counted leaves the card as it was.
    differs |= !row.counted.empty();
    unsettled = true;
    uncount(row);
    // Place 0 marks the row as gone. The object moves to removed, because touched and taken_out
    // may still point to it.
    row.place = 0;
    removed.push_back(std::move(all[static_cast<std::size_t>(number) - 1]));
    all.erase(all.begin() + number - 1);
    renumber(number);
    const bool was_current = now == number;
    // A row removed before the current one moves that up, from 4 to 3. If the current row itself
    // goes, now stays and means the one that follows.
    now -= now > number;
    was_current ? touch(current()) : redraw();
    for (const FormHandle& form : {table_form, row_form})
        if (form && was_current)  // what was being typed went with its row
            ignore(FMFieldUpdate(*form, static_cast<Code>(FMActiveField(*form))), "the form has it");
}

void Rows::clear()
{
    while (count() > 0)
        remove((*this)[count()]);
}

void Rows::close_gaps()
{
    // From the end, so that a removal renumbers only rows already looked at.
    for (int number = count(); number >= 1; --number)
        if (!(*this)[number].filled())
            remove((*this)[number]);
}

void Rows::go_to(const Row& row, FieldId field)
{
    if (table_form)
        FMGoToCell(*table_form, row.place, field);
    else if (row.place)
        enter(row.place);
}

// ---- Totals: only the rows that were touched are counted again

void Rows::touch(Row& row)
{
    // The flag keeps a row from standing in the list twice.
    if (!std::exchange(row.touched, true))
        touched.push_back(&row);
    if (row.place != now)
        return redraw();
    for (const FormHandle& form : {table_form, row_form})
        if (form)
            ignore(FMFieldUpdate(*form, 0), "all fields are always there");
}

void Rows::uncount(Row& row)
{
    if (row.counted.empty())
        return;
    // Takes off the bytes that were added, not the present ones, which may have changed since.
    rules.count(FormValues({definition.items, row.counted}), -1);
    row.counted.clear();
}

// Brings the totals up to date with one row and tells whether the stored card would differ. A row
// that has gone or isn't filled is only taken off.
bool Rows::recount(Row& row)
{
    const bool filled = row.place && row.filled();
    if (filled ? row.counted == row.bytes : row.counted.empty())
        return false;
    // A change in the table's own columns alone is counted again but is no change of the card.
    const bool same_record = filled && !row.counted.empty()
        && std::ranges::equal(stored(row), std::span(row.counted).first(stored_length));
    uncount(row);
    if (filled) {
        row.counted = row.bytes;
        rules.count(row, 1);
    }
    return !same_record;
}

// The current row is written by the form too, which tells nobody.
bool Rows::recount_touched()
{
    bool changed = recount(current());
    // The list is emptied before the loop, so a row touched meanwhile goes into a new one.
    for (Row* row : std::exchange(touched, {})) {
        row->touched = false;
        changed |= recount(*row);
    }
    return changed;
}

void Rows::keep_one_empty()
{
    const int before = count();
    // Something was written into the empty last row: it becomes an ordinary row and a new one
    // follows.
    if (all.back()->bytes != blank)
        all.push_back(std::make_unique<Row>(*this));
    // Of several blank rows at the end one remains. The bytes are compared, so a row with any
    // value stays, even if it isn't filled.
    while (count() > 0 && (*this)[count()].bytes == blank) {
        all.back()->place = 0;
        removed.push_back(std::move(all.back()));
        all.pop_back();
    }
    renumber(count() + 1);
    now = std::min(now, count() + 1);
    if (count() != before)
        redraw();
}

void Rows::settle()
{
    // Reached from within a rule; whoever runs the rules settles afterwards.
    if (busy)
        return;
    const bool changed = recount_touched();
    differs |= changed;
    // unsettled stands for changes that recounting may not show, such as a removed row that was
    // never counted.
    if (std::exchange(unsettled, false) || changed) {
        // The followers may write into rows. Those are counted again below, but the followers
        // don't run a second time.
        const Running running(busy);
        rules.changed_rows();
        recount_touched();
    }
    keep_one_empty();
}

// ---- A card's life

void Rows::start_over()
{
    // The lists of pointers go before the rows they point to.
    touched.clear();
    taken_out.clear();
    removed.clear();
    all.clear();
    all.push_back(std::make_unique<Row>(*this));
    renumber(1);
    now = 1;
    fixed = 0;
    rules.start_counting();
}

void Rows::load(std::span<const std::byte> record)
{
    Row& row = add();
    row.assign(record);
    // The place among the stored rows, by which take_in finds the row again even after it has
    // moved here.
    row.stored_place = row.place;
}

static bool same_row(std::span<const std::byte> one, std::span<const std::byte> other)
{
    constexpr std::size_t header = 6;  // the card's number and the row's place
    return std::ranges::equal(one.subspan(header), other.subspan(header));
}

static bool comes_later(std::span<const std::byte> row, Rows::Records rows)
{
    return std::ranges::any_of(rows, [&](const auto& later) { return same_row(row, later); });
}

namespace {

struct RowPair {
    int read = 0;    // the row's place when it was read; 0: it has come since
    int stored = 0;  // and now; 0: it has gone
};

}

// Equal rows are one row. Between them others have changed, come or gone.
static std::vector<RowPair> pair_rows(Rows::Records read, Rows::Records stored)
{
    // With A B C read and A C stored now, C is found later among the rows read, so B has gone: the
    // pairs are 1-1, 2-0, 3-2. If neither row turns up later in the other list, the two are taken
    // for one row that was changed.
    std::vector<RowPair> pairs;
    for (std::size_t i = 0, j = 0; i < read.size() || j < stored.size();) {
        const bool differ = i == read.size() || j == stored.size() || !same_row(read[i], stored[j]);
        const bool goes
            = differ && (j == stored.size() || (i < read.size() && comes_later(stored[j], read.subspan(i))));
        const bool comes = differ && !goes && (i == read.size() || comes_later(read[i], stored.subspan(j)));
        // The indexes move before the pair is made, so the places in it count from 1. A row can't
        // both come and go, so each round moves at least one of them.
        i += !comes;
        j += !goes;
        pairs.push_back({comes ? 0 : static_cast<int>(i), goes ? 0 : static_cast<int>(j)});
    }
    return pairs;
}

// Brings what others have stored into the rows shown here. A row changed here keeps its values;
// the others take over the stored ones, go, or come in behind their neighbour.
void Rows::take_in(Records read, Records stored)
{
    const Running running(busy);
    forget_taken_out();  // another row may have their place in the stored card by now
    std::map<int, Row*> shown;
    // Rows added here all share the key 0, which is never looked up.
    for (const auto& row : all)
        shown[row->stored_place] = row.get();
    const auto record = [](Records rows, int place) { return rows[static_cast<std::size_t>(place) - 1]; };
    for (int behind = 0; const auto& [before, now] : pair_rows(read, stored)) {
        Row* const row = before ? shown[before] : &insert(behind + 1);
        if (!row)
            continue;  // it was removed here
        const bool is_typed = before && !same_row(this->stored(*row), record(read, before));
        // Gone from the stored card and unchanged here. If it was changed here it stays, and its
        // stored place becomes 0 like that of a new row.
        if (!now && !is_typed) {
            remove(*row);
            continue;
        }
        if (!is_typed && (!before || !same_row(record(read, before), record(stored, now)))) {
            auto extras
                = std::move(row->extras);  // others change what is stored, never what is kept beside it
            // empty() would clear the extras, so they are set aside first.
            row->empty();
            row->extras = std::move(extras);
            row->assign(record(stored, now));
            rules.run(*row, RowRules::Moment::shown);
        }
        row->stored_place = now;
        behind = row->place;
    }
}

void Rows::copied()
{
    close_gaps();
    fixed = 0;
    for (Row& row : *this) {
        // A new card has no stored rows and none of the old locks. Both are reset before the rule
        // runs, so that it can set locks of its own.
        row.lock_reason = row.stored_place = 0;
        row.field_locks.clear();
        rules.run(row, RowRules::Moment::copied);
    }
}

// Order counts: the rules may fill columns that the totals add up, and what they write is taken as
// unchanged only at the end.
void Rows::shown()
{
    const Running running(busy);
    for (Row& row : *this)
        rules.run(row, RowRules::Moment::shown);
    recount_touched();
    rules.show_totals();
    keep_one_empty();
    enter(1);
    if (table_form)
        FMVScroll(*table_form, to_first_row);
    touch(current());
    take_as_unchanged();
}

// The card's rules have written into rows that nobody touched, too.
void Rows::take_as_unchanged()
{
    recount_touched();
    // Goes through every row, not only the touched ones, so that counted equals the present bytes
    // and later comparisons start from here.
    for (const auto& row : all) {
        recount(*row);
        row->typed_here.clear();
    }
    taken_out.clear();
    differs = unsettled = false;
}

// ---- What a person does

// The rules see the empty row as a row like any other: they may add more behind it.
std::int32_t Rows::run_rules(Row& row, Code field)
{
    // A new change by the person ends the chance to bring rows back; changes made by rules don't.
    if (!busy)
        taken_out.clear();
    // The vector may grow here, but row stays valid, because only pointers to the rows move.
    if (&row == all.back().get()) {
        all.push_back(std::make_unique<Row>(*this));
        renumber(count() + 1);
    }
    std::int32_t answer = 0;
    {
        const Running running(busy);
        answer = judge_change(
            definition, row, field, [&] { return rules.run(row, RowRules::Moment::changed, field); });
    }
    // Marked even after a refusal, because rules that ran before it may have written into the row.
    if (!std::exchange(row.touched, true))
        touched.push_back(&row);
    // A refusal ends here, with the field not noted as typed and nothing settled; a warning goes
    // on and is answered at the end.
    if (answer && !warns(answer))
        return answer;
    row.typed_here.insert(field);
    if (row.bytes == blank)
        row.typed_here.clear();  // it begins anew
    unsettled = true;
    settle();
    return answer;
}

void Rows::enter(int row)
{
    // The form may have written into the row that is being left, so it is marked for recounting.
    if (!busy && !std::exchange(current().touched, true))
        touched.push_back(&current());
    now = std::clamp(row, 1, count() + 1);
    const Running running(busy);
    rules.run(current(), RowRules::Moment::entered);
    redraw();
}

bool Rows::takes_caret(int row, Code field) const
{
    return rules.is_editable((*this)[row], field);
}

bool Rows::lacks(int row, Code field) const
{
    // The empty last row lacks nothing.
    return row <= count() && rules.lacks((*this)[row], field);
}

// A lock on the field comes first, then that of the row. The empty last row has fixed instead, so
// that no row can be begun in a table whose rows are fixed.
std::int32_t Rows::lock_of(int number, Code field) const
{
    const Row& row = (*this)[number];
    const auto found = row.field_locks.find(field);
    if (found != row.field_locks.end() && found->second.reason)
        return found->second.reason;
    return number > count() ? fixed : row.lock_reason;
}

std::int32_t Rows::insert_before(int row)
{
    if (!can_grow())
        return fixed ? fixed : refusal::no_more_rows;
    // Before the empty last row nothing needs inserting: it is the new row already.
    if (row <= count())
        insert(row);
    return 0;
}

std::int32_t Rows::take_out(int number)
{
    if (number > count())
        return 0;
    Row& row = (*this)[number];
    if (const std::int32_t reason = fixed ? fixed : row.lock_reason)
        return reason;
    for (const auto& [field, lock] : row.field_locks)
        if (lock.reason && lock.held == Row::Holds::row)
            return lock.reason;
    // The rule may remove further rows. All filled rows are noted with their places, and those
    // still in the table are struck out afterwards: if taking out row 2 also removes 3, then 2 and
    // 3 come back together.
    std::vector<TakenOut> before;
    for (Row& filled : *this)
        before.push_back({&filled, filled.place});
    // Only a filled row is asked about; an unfilled one goes without a question.
    if (const std::int32_t reason = row.filled() ? rules.run(row, RowRules::Moment::removing) : 0)
        return reason;
    remove(row);
    std::erase_if(before, [](const TakenOut& other) { return other.row->place != 0; });
    if (!before.empty())
        taken_out.push_back(std::move(before));
    settle();
    enter(now);
    return 0;
}

int Rows::bring_back()
{
    if (taken_out.empty() || !can_grow())
        return 0;
    const std::vector<TakenOut> rows = std::move(taken_out.back());
    taken_out.pop_back();
    // In the order of their old places, so each number is right by the time it is used: first 2,
    // then 3.
    for (const TakenOut& one : rows)
        put_back(*one.row, one.number);
    {
        // The rules run only when all the rows are back, so one may look at another.
        const Running running(busy);
        for (const TakenOut& one : rows)
            rules.run(*one.row, RowRules::Moment::brought_back);
    }
    unsettled = true;
    settle();
    // The place of the first row that came back; 0 above means that none did.
    return rows.front().row->place;
}

// 3 gives "Riga 3", and 3, 5, 8 give "Righe 3, 5 e 8".
std::string rows_in_words(const std::vector<int>& numbers)
{
    std::string words = numbers.size() == 1 ? "Riga " : "Righe ";
    for (std::size_t i = 0; i < numbers.size(); ++i)
        words += (i == 0 ? "" : i + 1 < numbers.size() ? ", " : " e ") + std::to_string(numbers[i]);
    return words;
}

}
