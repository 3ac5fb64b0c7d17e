// How CardImport types values into a card, as a person would.
#include "norvo/cards/card_import.h"

#include "common/errors.h"
#include "common/upkeep.h"
#include "kt4/base/check.h"
#include "kt4/base/text.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/field_checks.h"
#include "norvo/cards/shown_fields.h"
#include "norvo/session/field_text.h"

#include <algorithm>
#include <ranges>

namespace norvo {

// What the field itself would say to the text, before any rule: its shape, or that its list is shorter.
static std::int32_t refusal_of_field(const OpenCard& card, const GivenValue& given)
{
    const Shown shown = shown_in(card.forms().part_with(given.field.id), given.field.id);
    if (!shown.field)
        return 0;
    if (shown.field->list) {
        const auto chosen = stored::As<std::int32_t>::read(given.value);
        return chosen < 0 || chosen > std::ssize(common_list(shown.field->list)) ? refusal::invalid_value : 0;
    }
    return std::min<std::int32_t>(0,
        CKFieldSyntax(
            shown.field->check >> 8, typed_text(shown, given.value), static_cast<int>(shown.display >> 16)));
}

// As the card shows it, for whoever has another one in his file.
std::string CardImport::value_in_words(Code id, ConstBytes record) const
{
    const auto field = std::ranges::find(archive.definition->fields, id, &Field::id);
    const Shown shown = wanted ? shown_in(wanted->forms().part_with(id), id) : Shown {};
    const bool is_typed = shown.field && !shown.field->list && field != archive.definition->fields.end();
    return is_typed ? "Qui c'è: " + to_utf8(typed_text(shown, field->in(record))) : "";
}

std::int32_t CardImport::named_entry(Code field, std::string_view text) const
{
    static constexpr Code yes_or_no = id("lsno");
    if (trim(text).empty() || is_digit(trim(text).front()))
        return 0;
    const Shown shown = wanted ? shown_in(wanted->forms().part_with(field), field) : Shown {};
    if (!shown.field || !shown.field->list)
        return 0;
    const std::string name = folded(trim(text));
    const auto is_one_of = [&](std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words, [&](std::string_view word) { return name == folded(word); });
    };
    if (shown.field->list == yes_or_no && is_one_of({"s", "x", "vero", "true"}))
        return stored::As<bool>::yes;
    if (shown.field->list == yes_or_no && is_one_of({"n", "falso", "false"}))
        return stored::As<bool>::no;
    std::int32_t place = 0;
    for (const std::string& entry : common_list(shown.field->list)) {
        if (entry.empty())
            return 0;
        ++place;
        if (folded(from_utf8(entry)) == name)
            return place;
    }
    return 0;
}

static int check_of(const std::optional<OpenCard>& card, Code field)
{
    const Shown shown = card ? shown_in(card->forms().part_with(field), field) : Shown {};
    return shown.field ? shown.field->check >> 8 : 0;
}

bool CardImport::holds_vat_number(Code field) const
{
    const int check = check_of(wanted, field);
    return check == vat_number_check || check == tax_code_check;
}

bool CardImport::holds_document_number(Code field) const
{
    return check_of(wanted, field) == document_number_check;
}

std::int32_t CardImport::type_one(OpenCard& into, const GivenValue& given)
{
    if (std::ranges::count(archive.field_options, given.field.id, &FieldOption::field) > 0)
        return refusal::not_permitted;
    const auto place = into.logic->value(given.field);
    has_typed = true;
    const std::vector<std::byte> before(place.begin(), place.end());
    const bool is_foreign = is_foreign_number && is_foreign_number(*into.logic, given.field.id);
    std::int32_t answer = is_foreign ? 0 : refusal_of_field(into, given);
    std::ranges::copy(given.value, place.begin());
    if (answer == 0 || warns(answer))
        if (const std::int32_t said = into.field_changed(given.field.id))
            answer = said;
    if (answer && !warns(answer))
        std::ranges::copy(before, place.begin());
    else if (answer)
        warn(answer, given.field.id);
    return warns(answer) ? 0 : answer;
}

// What one value depends on may stand behind it: who is refused has a second turn. Where a field can't be
// blank it keeps what the program proposes.
std::int32_t CardImport::type(OpenCard& into, std::span<const GivenValue> given)
{
    if (into.logic->lock_reason)
        return into.logic->lock_reason;
    std::vector<GivenValue> values(given.begin(), given.end());
    std::ranges::stable_partition(  // the country tells how they are checked
        values, [this](const GivenValue& one) { return !holds_vat_number(one.field.id); });
    const auto is_to_type = [&](const GivenValue& one) {
        const auto place = into.logic->value(one.field);
        return place.size() == one.value.size() && !holds_the_same(one.field, place, one.value);
    };
    std::vector<Code> left;
    for (const bool is_last : {false, true})
        for (GivenValue& one : values | std::views::filter(is_to_type)) {
            if (is_only_read(into, one.field.id) || !into.logic->allowed(one.field))
                continue;
            const std::int32_t answer = type_one(into, one);
            if (answer && is_last && !stored::is_blank(one.value, one.field.type))
                return into.logic->refuse_at(one.field, answer);
            if (answer && is_last)
                left.push_back(one.field.id);
            if (!answer) {  // its own rule may have completed or rounded it
                const auto place = into.logic->value(one.field);
                one.value.assign(place.begin(), place.end());
            }
        }
    // What the rules have made of one value while another was typed, or what can't be typed beside the
    // others. Where nobody can type, a stored card stays as it is; a new one takes what no rule has worked
    // out.
    for (const GivenValue& one : values | std::views::filter(is_to_type)) {
        const bool stays = into.state() != CardState::adding
            ? !into.logic->allowed(one.field) || is_only_read(into, one.field.id)
            : is_only_read(into, one.field.id) && !into.logic->blank(one.field);
        if (stays || std::ranges::count(left, one.field.id) > 0)
            continue;
        std::ranges::copy(one.value, into.logic->value(one.field).begin());
        has_typed = true;
    }
    return 0;
}

// What the card works out by itself has its own value by now.
void CardImport::tell_of_kept_values()
{
    for (const GivenValue& one : only_read)
        if (!holds_the_same(one.field, card->logic->value(one.field), one.value))
            warn(warning::field_is_locked, one.field.id);
}

}
