/*
 * Turns chained calls into a list of rules and runs those that fit a moment, in the order they
 * were added. Each builder wraps its condition in an action that answers 0 or a code, and ends in
 * add(): checks of a changed field get there through changed(), the switching of fields through
 * on(). The functions that take FormValues instead of a card can serve rows as well.
 */
#include "norvo/cards/rules.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "kt4/base/check.h"
#include "norvo/cards/card.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/rule_run.h"
#include "rules/discount.h"

#include <algorithm>

namespace norvo {

Rules& Rules::add(
    unsigned moments, std::vector<FieldId> fields, std::function<std::int32_t(CardLogic&)> action)
{
    all.push_back({moments, std::move(fields), std::move(action)});
    return *this;
}

Rules& Rules::test(FieldId field, std::function<bool(CardLogic&)> good, std::int32_t refusal)
{
    return changed(
        field, [good = std::move(good), refusal](CardLogic& card) { return good(card) ? 0 : refusal; });
}

// The card's own stored record holds its code too, so that one is let through: if record 7 has the
// code, card 7 may keep it and card 9 is refused. A blank code is never looked up.
Rules& Rules::unique(FieldId field, std::int32_t refusal, int key)
{
    return changed(field, [field, refusal, key](CardLogic& card) -> std::int32_t {
        if (card.blank(field))
            return 0;
        const std::int32_t holder = ZRTKey2RecID(card.archive->code, key, card.value(field));
        return holder > 0 && holder != card.card->id() ? refusal : 0;
    });
}

Rules& Rules::required(FieldId field, std::int32_t refusal)
{
    return saving([field, refusal](CardLogic& card) {
        if (!card.arch_scheda_is_new() || !card.blank(field))
            return 0;
        // A rule of the whole card isn't tied to a field, so it has to say where the refusal
        // belongs.
        card.wrong_field = field;
        return refusal;
    });
}

Rules& Rules::starts_with(FieldId field, int value)
{
    return add(bit(Moment::starting), {}, [field, value](CardLogic& card) {
        card.set_number(field, value);
        return 0;
    });
}

Rules& Rules::starts_with(FieldId field, rules::Dec value)
{
    return add(bit(Moment::starting), {}, [field, value](CardLogic& card) {
        value.store(card.value(field));
        // The value was written straight into the field's bytes, so the field must be shown
        // afterwards.
        card.show(field);
        return 0;
    });
}

Rules& Rules::starts_with(FieldId field, std::string_view value)
{
    // Kept as a string of its own, since the rule may outlive the text that the view points to.
    return add(bit(Moment::starting), {}, [field, value = std::string(value)](CardLogic& card) {
        card.set_text(field, value);
        return 0;
    });
}

Rules& Rules::links(std::vector<FieldId> fields)
{
    return add(bit(Moment::copied), {}, [fields = std::move(fields)](CardLogic& card) {
        for (const FieldId field : fields)
            card.clear(field);
        return 0;
    });
}

Rules& Rules::saving(std::function<std::int32_t(CardLogic&)> check)
{
    return add(bit(Moment::saving), {}, std::move(check));
}

Rules& Rules::changed(FieldId field, std::function<std::int32_t(CardLogic&)> then)
{
    return add(bit(Moment::changed), {field}, std::move(then));
}

Rules& Rules::enable(std::vector<FieldId> fields, FieldId by, int value)
{
    return on({by}, [fields = std::move(fields), by, value](CardLogic& card) {
        card.allow(fields, card.number(by) == value);
    });
}

Rules& Rules::protect(std::vector<FieldId> fields, FieldId by, int value)
{
    return on({by}, [fields = std::move(fields), by, value](CardLogic& card) {
        card.allow(fields, card.number(by) != value);
    });
}

// A target once filled stops following: NORD goes into a blank one, and a later SUD in the source
// leaves NORD there.
Rules& Rules::copy_if_blank(FieldId to, FieldId from)
{
    return changed(from, [to, from](CardLogic& card) {
        if (card.blank(to))
            card.set_text(to, card.text(from));
        return 0;
    });
}

std::int32_t unknown_code(Code archive)
{
    const archinfo* const known = getnamedarchinfo(archive);
    return known && known->is_table() ? refusal::not_in_table : refusal::not_in_archive;
}

std::int32_t take_from_record(FormValues& values, FieldId code, Code archive, const std::vector<Taken>& taken)
{
    // Fields taken for an earlier code stay as they are.
    if (values.blank(code))
        return 0;
    const auto record = record_with_key(archive, values.value(code));
    if (record.empty())
        return unknown_code(archive);
    for (const Taken& part : taken) {
        if (part.if_blank && !values.blank(part.to))
            continue;
        const auto from = part.from.in(std::span(record));
        const auto to = values.value(part.to);
        // Cleared first because only the shorter length is copied: 10 bytes into a field of 30
        // would leave the last 20 of the old value. A longer source is cut to the field.
        values.clear(part.to);
        std::copy_n(from.begin(), std::min(from.size(), to.size()), to.begin());
        values.show(part.to);
    }
    return 0;
}

std::int32_t check_code(const forms::Form& form, const FormValues& values, Code field)
{
    return check_code(form, field, values.value(field)).code;
}

Rules& Rules::lookup(FieldId field, Code archive, std::vector<Taken> taken)
{
    return changed(field, [field, archive, taken = std::move(taken)](CardLogic& card) {
        return take_from_record(card, field, archive, taken);
    });
}

// Showing a card ignores the list of fields, so the action runs once then; after a change it runs
// only if that field is listed. It can't refuse.
Rules& Rules::on(std::vector<FieldId> fields, std::function<void(CardLogic&)> then)
{
    return add(bit(Moment::shown) | bit(Moment::changed), std::move(fields),
        [then = std::move(then)](CardLogic& card) {
            then(card);
            return 0;
        });
}

// ---- Discounts

// As in fields of numbers: 10.5 is 10,5, and =1.250 takes off 1250.
static std::string plain_discount(const std::string& typed)
{
    std::string plain = typed;
    // A point in an amount parts thousands, so it is dropped; made a comma, =1.250 would take off
    // one and a quarter.
    if (typed.starts_with('='))
        return "=" + plain_amount(without_points(typed.substr(1)));
    if (!typed.starts_with('/'))  // the code of a table's entry
        std::ranges::replace(plain, '.', ',');
    return plain;
}

enum class Expression { discount, markup, commission };

static std::int32_t check_expression(FormValues& card, FieldId field, Expression kind)
{
    // Written back before it is read, so the field keeps the form with commas even if the
    // expression is then refused.
    if (const std::string typed = card.text(field); typed.find('.') != typed.npos)
        card.set_text(field, plain_discount(typed));
    rules::Discount discount;
    const auto read = kind == Expression::markup ? rules::read_markup : rules::read_discount;
    if (const Result result = read(card.text(field), discount); !result.ok())
        return result;
    if (discount.kind == rules::DiscountKind::amount && kind == Expression::commission)
        return refusal::discount_not_percentage;
    if (discount.kind == rules::DiscountKind::from_table)
        card.set_text(field, discount.expression);
    return 0;
}

std::int32_t check_discount(FormValues& values, FieldId field)
{
    return check_expression(values, field, Expression::discount);
}

Rules& Rules::discount(FieldId field)
{
    return changed(
        field, [field](CardLogic& card) { return check_expression(card, field, Expression::discount); });
}

Rules& Rules::markup(FieldId field)
{
    return changed(
        field, [field](CardLogic& card) { return check_expression(card, field, Expression::markup); });
}

Rules& Rules::commission(FieldId field)
{
    return changed(
        field, [field](CardLogic& card) { return check_expression(card, field, Expression::commission); });
}

// A last_rule answer ends the run without being passed on: the caller gets 0, or the first warning
// before it. A refusal after a warning replaces it.
std::int32_t Rules::run(CardLogic& card, Moment moment, Code field) const
{
    return run_rules(all, card, moment, field);
}

}
