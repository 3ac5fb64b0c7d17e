/*
 * Collects the rules for the rows of a table and runs them when a row changes, is shown, entered,
 * copied, removed or saved. The methods that declare rules store closures and return the object,
 * so calls can be chained. What runs at a Moment goes into one list with a bit for each moment;
 * checks for saving, conditions, doubts and losses have lists of their own, which are asked
 * separately. Totals are running sums: a row is counted with sign 1, taken off with -1, and the
 * card's field is written each time. start_counting has to come before the rows of another card
 * are counted.
 */
#include "norvo/cards/row_rules.h"

#include "common/errors.h"
#include "norvo/cards/rows.h"
#include "norvo/cards/rule_run.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo {

RowRules::RowRules(FormValues& card, std::size_t stored_length)
    : card(card)
    , stored_length(stored_length)
{
}

// An Action has no answer, so it is wrapped in a Check that gives 0 and can't refuse.
RowRules& RowRules::add(unsigned moments, std::vector<FieldId> fields, Action action)
{
    all.push_back({moments, std::move(fields), [action = std::move(action)](Row& row) {
                       action(row);
                       return 0;
                   }});
    return *this;
}

// ---- Changes

RowRules& RowRules::changed(FieldId field, Check then)
{
    all.push_back({bit(Moment::changed), {field}, std::move(then)});
    return *this;
}

RowRules& RowRules::test(FieldId field, std::function<bool(Row&)> good, std::int32_t refusal)
{
    return changed(field, [good = std::move(good), refusal](Row& row) { return good(row) ? 0 : refusal; });
}

// Makes two rules. A change fills all taken columns; showing a stored row fills only those beyond
// the stored length, so that what was saved in the row isn't overwritten by what the other archive
// says now.
RowRules& RowRules::lookup(FieldId field, Code archive, std::vector<Taken> taken)
{
    changed(field, [=](Row& row) { return take_from_record(row, field, archive, taken); });
    return shown([=, stored = stored_length](Row& row) {
        std::vector<Taken> own = taken;
        // With a stored length of 40, a column at 36 is left out and one at 44 is filled.
        std::erase_if(own,
            [&](const Taken& part) { return row.value(part.to).data() < row.values.data.data() + stored; });
        if (!own.empty())
            take_from_record(row, field, archive, own);  // a code that has gone keeps its row
    });
}

RowRules& RowRules::discount(FieldId field)
{
    return changed(field, [field](Row& row) { return check_discount(row, field); });
}

// Rules written before this one still run on the blank field; last_rule keeps those behind it from
// filling the emptied row again.
RowRules& RowRules::clears(FieldId field)
{
    return changed(field, [field](Row& row) {
        if (!row.blank(field))
            return 0;
        row.empty();
        return last_rule;
    });
}

// One rule with two bits, so it runs at either moment.
RowRules& RowRules::on(std::vector<FieldId> fields, Action then)
{
    return add(bit(Moment::shown) | bit(Moment::changed), std::move(fields), std::move(then));
}

// ---- Moments of a row

RowRules& RowRules::shown(Action then)
{
    return add(bit(Moment::shown), {}, std::move(then));
}

RowRules& RowRules::entered(Action then)
{
    return add(bit(Moment::entered), {}, std::move(then));
}

RowRules& RowRules::removing(Check check)
{
    all.push_back({bit(Moment::removing), {}, std::move(check)});
    return *this;
}

RowRules& RowRules::brought_back(Action then)
{
    return add(bit(Moment::brought_back), {}, std::move(then));
}

// Kept apart from the other rules: check runs these, run doesn't.
RowRules& RowRules::saving(FieldId wrong, Check check)
{
    checks.emplace_back(wrong, std::move(check));
    return *this;
}

RowRules& RowRules::copied(Action then)
{
    return add(bit(Moment::copied), {}, std::move(then));
}

RowRules& RowRules::links(std::vector<FieldId> fields)
{
    return copied([fields = std::move(fields)](Row& row) {
        for (const FieldId field : fields)
            row.clear(field);
    });
}

// Conditions for the same field add up: is_editable wants all of them to hold, and a field without
// one is editable.
RowRules& RowRules::editable(std::vector<FieldId> fields, std::function<bool(const Row&)> when)
{
    for (const FieldId field : fields)
        conditions.emplace_back(field, when);
    return *this;
}

RowRules& RowRules::doubted(FieldId field, std::function<bool(Row&)> when)
{
    doubts.emplace_back(field, std::move(when));
    return *this;
}

RowRules& RowRules::begun(FieldId field, std::function<bool(const Row&)> when)
{
    beginnings.emplace_back(field, std::move(when));
    return *this;
}

RowRules& RowRules::loses(FieldId value, std::int32_t warning)
{
    losses.emplace_back(value, warning);
    return *this;
}

RowRules& RowRules::has_more(std::function<bool(const Row&)> when)
{
    more = std::move(when);
    return *this;
}

std::int32_t RowRules::run(Row& row, Moment moment, Code field) const
{
    return run_rules(all, row, moment, field);
}

std::int32_t RowRules::check(Row& row, const std::function<bool(std::int32_t)>& passes, Code& wrong) const
{
    // The field is named before passes is asked. If every answer passes, the result is 0 but wrong
    // still names the last field that had one.
    for (const auto& [field, check] : checks)
        if (const std::int32_t answer = check(row)) {
            wrong = field;
            if (!passes(answer))
                return answer;
        }
    return 0;
}

// The first declared value that the row has decides, so the order of the loses calls is their
// rank.
std::int32_t RowRules::loss_of(const Row& gap) const
{
    const auto told = std::ranges::find_if(losses, [&](const auto& loss) { return !gap.blank(loss.first); });
    return told == losses.end() ? warning::row_is_lost : told->second;
}

bool RowRules::is_editable(const Row& row, Code field) const
{
    return std::ranges::all_of(
        conditions, [&](const auto& condition) { return condition.first != field || condition.second(row); });
}

bool RowRules::lacks(Row& row, Code field) const
{
    // The check runs only if its own field is blank, and a warning counts here as much as a
    // refusal.
    return std::ranges::any_of(checks, [&](const auto& check) {
        return check.first.code == field && row.blank(check.first) && check.second(row) != 0;
    }) || std::ranges::any_of(doubts, [&](const auto& doubt) {
        return doubt.first.code == field && doubt.second(row);
    });
}

Code RowRules::typed_first(const Row& row) const
{
    const auto found
        = std::ranges::find_if(beginnings, [&](const auto& beginning) { return beginning.second(row); });
    return found == beginnings.end() ? 0 : found->first.code;
}

// ---- Totals

RowRules& RowRules::after_change(std::function<void()> then)
{
    followers.push_back(std::move(then));
    return *this;
}

// Sets the sums to zero but writes nothing into the card; count or show_totals does that.
void RowRules::start_counting()
{
    for (Sum& sum : sums)
        sum.value = {};
}

// If a cell goes from 7 to 9, the caller counts the old row with -1 and the new one with 1, and a
// sum of 12 becomes 14 without a look at the other rows.
void RowRules::count(const FormValues& row, int sign)
{
    for (Sum& sum : sums) {
        const std::span<const std::byte> cell = row.value(sum.column);
        // A single figure goes into euro with an empty lire part, so one addition serves both
        // kinds.
        rules::LireEuro more = sum.of_pairs ? rules::LireEuro(cell) : rules::LireEuro({}, rules::Dec(cell));
        more = sign < 0 ? -more : more;
        sum.value = {sum.value.lire + more.lire, sum.value.euro + more.euro};
        show(sum);
    }
}

void RowRules::show(const Sum& sum) const
{
    if (sum.of_pairs)
        stored::As<rules::LireEuro>::write(card.value(sum.field), sum.value);
    else
        sum.value.euro.store(card.value(sum.field));
    card.show(sum.field);
}

// Without a filled row nothing calls count, and zero totals reach the card only from here.
void RowRules::show_totals() const
{
    for (const Sum& sum : sums)
        show(sum);
}

void RowRules::changed_rows() const
{
    for (const auto& follow : followers)
        follow();
}

}
