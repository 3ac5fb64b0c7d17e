/*
 * Holds what all cards have in common: the default key rule and heading, the way to rows and
 * fields, and what can be typed. The logic keeps its own account of refused fields and lock
 * reasons, and passes them on to whatever forms are there. So the rules can run on a card without
 * a window, where calls that only concern display do nothing.
 */
#include "norvo/cards/card.h"

#include "common/errors.h"
#include "kt4/forms/form_notes.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_forms.h"
#include "norvo/cards/codes.h"

#include <algorithm>

namespace norvo {

// ---- What an archive does unless it says otherwise

void CardLogic::rules(Rules& table)
{
    const Field key = key_field(*archive);
    // A numbered key needs neither rule, nor does an archive without this field.
    if (!has(key.id) || is_numbered(key))
        return;
    table.required(key.id, refusal::code_missing);
    table.unique(
        key.id, archive->is_table() ? database::code::table_key_present : database::code::key_present);
}

Heading CardLogic::heading()
{
    const auto text_of = [this](int key, const std::string& before_number) {
        // A missing or blank key gives an empty text, as does one that is neither text nor
        // integer.
        const Field field = key_field(*archive, key);
        if (!has(field) || blank(field))
            return std::string();
        return field.type == item_type::text   ? text(field)
            : field.type == item_type::integer ? before_number + std::to_string(number(field))
                                               : "";
    };
    // A number alone doesn't say what of.
    const std::string of_archive = std::string(archive->definition->name) + " · N. ";
    const std::string name = text_of(2, of_archive);
    // With a second key, that is the name and the first key goes on the line under it, as "N. 7"
    // for a number. Without one the first key becomes the name, and a number then gets the
    // archive's name before it.
    return name.empty() ? Heading {text_of(1, of_archive)} : Heading {name, text_of(1, "N. ")};
}

// ---- Fields and rows

Rows& CardLogic::rows() const
{
    // A call for rows on a card without them ends here and never reaches the return below.
    if (!sheet->rows())
        Kt2ExcLeave(not_found, 0);
    return *sheet->rows();
}

Rows& CardLogic::rows_of(FieldId column) const
{
    const CardForms::Part* part = sheet->part_with(column);
    if (!part || !part->rows)
        Kt2ExcLeave(not_found, static_cast<std::int32_t>(column.code));
    return *part->rows;
}

std::int32_t CardLogic::typed(FieldId field)
{
    const auto run_rules = [&] { return table.run(*this, Rules::Moment::changed, field); };
    const CardForms::Part* part = sheet->part_with(field);
    // A field on one of the card's parts is judged with that part's definition, which gets the
    // rules to run; any other field has the rules alone.
    return part ? judge_change(part->definition, *this, field, run_rules) : run_rules();
}

// Whoever types into the field has the last word: his text is taken when he leaves it, before any command.
void CardLogic::show(FieldId field)
{
    const CardForms::Part* part = form ? sheet->part_with(field) : nullptr;
    // Columns are left out here: only a field outside the tables is refreshed.
    if (part && part->form && !part->rows && !FMIsTypedIn(*part->form, field))
        ignore(FMFieldUpdate(*part->form, field), "the form has it");
}

void CardLogic::set_option(FieldId field, std::uint16_t option, bool on)
{
    if (const CardForms::Part* part = sheet->part_with(field); part && part->form)
        ignore(FMSetOpt(*part->form, field, option, on), "what isn't shown takes no options");
}

void CardLogic::allow(const std::vector<FieldId>& fields, bool editable)
{
    for (const FieldId field : fields) {
        if (editable)
            refused.erase(field);
        else
            refused.insert(field);
        // An option that the archive has on the field wins: allowing it here doesn't open it on
        // the form.
        const bool only_read
            = std::ranges::count(archive->field_options, field.code, &FieldOption::field) > 0;
        set_option(field, forms::field_flag::not_editable, !editable || only_read);
    }
}

void CardLogic::hide(const std::vector<FieldId>& fields, bool hidden)
{
    for (const FieldId field : fields)
        set_option(field, forms::field_flag::hidden, hidden);
}

std::int32_t CardLogic::refuse_at(FieldId field, std::int32_t answer, int row)
{
    // The answer is handed back unchanged, so that a check can name the field and return in one
    // statement.
    wrong_field = field;
    wrong_row = row;
    return answer;
}

void check_for_opt_of_misnamed_field(CardLogic& card, Code name, FieldId field)
{
    // The field has no option under its own code, so a later allow() would open it again.
    if (std::ranges::count(card.archive->field_options, name, &FieldOption::field) > 0)
        card.allow({field}, false);
}

void CardLogic::arch_lock(std::int32_t reason)
{
    lock_reason = reason;
    sheet->each_form([=](FMDesc& shown) {
        const std::int32_t lock = FMLocked(shown);
        // A form that is only viewed, or that the person has no right to change, keeps that
        // reason. Otherwise a 0 given here would open it.
        if (lock != only_viewed && lock != refusal::not_permitted)
            FMLock(shown, reason);
    });
}

void CardLogic::lock(const std::vector<FieldId>& fields, std::int32_t reason)
{
    for (const FieldId field : fields) {
        field_locks[field] = reason;
        // The field is shown anew so that its form follows the reason just stored.
        show(field);
    }
}

void CardLogic::press(Code object, std::uint32_t buttons)
{
    if (record)
        WMEnableButtons(record, object, buttons);
}

}
