/*
 * Puts the forms of a card type together over one shared record. The constructor takes each form's
 * definition from the window or loads it, gather_values then lays the value forms end to end in
 * `record`, and make_rows gives the table forms their Rows. The rows come last because they are
 * built with the FormValues that were filled just before. The destructor unbinds the forms from
 * the record again.
 */
#include "norvo/cards/card_forms.h"

#include "kt4/forms/form_meaning.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/list_logic.h"

#include <algorithm>

namespace norvo {

// The definition stays without them: by it the checks go on taking any text, and the rules look at numbers.
static void look_up_by_lists(FMDesc& form, forms::Form& definition)
{
    for (std::size_t i = 0; i < definition.fields.size(); ++i) {
        // One index serves both lists: the first items belong to the shown fields, in the same
        // order. Items behind them have a value but no place in the form, and part_with() relies
        // on this too.
        const Code field = definition.items[i].id;
        const Code list = list_of_field(field);
        const Code archive = list ? list_logic(list).archive : 0;
        if (list && list_logic(list).takes_free_text) {
            FMSetFreeCode(form, field, archive);
            definition.fields[i].lookup = 0;
        } else if (definition.items[i].type == item_type::integer && archive_of_numbers(field)) {
            FMSetNumberedCode(form, field, archive);
        } else if (list && !definition.fields[i].lookup) {
            FMSetLookedUp(form, field);
        }
    }
}

CardForms::CardForms(const archinfo& archive, const CardType& type, FormValues& card, WMRecord* window)
{
    for (const CardForm& place : type.forms) {
        Part& part
            = all.emplace_back(place, forms::Form {}, window ? object_form(window, place.object) : nullptr);
        if (part.form) {
            part.definition = form_definition(*part.form);
            look_up_by_lists(*part.form, part.definition);
        } else if (const Result loaded
                   = forms::load(id("FORM"), place.number, forms::read_form, part.definition);
                   !loaded.ok()) {
            Kt2ExcLeave(loaded.code, place.number);
        }
    }
    gather_values(type);
    card.values = {items, record};
    card.form = all.front().form.get();
    make_rows(static_cast<std::size_t>(archive.row_length), card);
}

CardForms::~CardForms()
{
    // The forms hold spans of `record`, which is destroyed right after this body, so they have to
    // let go of it here.
    each_form([](FMDesc& form) {
        FMSetLocks(form, nullptr);
        FMUseRecord(form, {});
    });
}

void CardForms::gather_values(const CardType& type)
{
    std::vector<std::pair<FMDesc*, std::size_t>> starts;
    std::size_t length = 0;
    for (const Part& part : all) {
        if (part.place.role != FormRole::values)
            continue;
        for (Kt2DataItem item : part.definition.items) {
            // Offsets count from the start of each form's own record. With value forms of 40 and
            // 24 bytes, a field at 6 in the second one moves to 46, and the unshown fields begin
            // at 64.
            item.offset = static_cast<std::uint16_t>(item.offset + length);
            items.push_back(item);
        }
        starts.emplace_back(part.form.get(), length);
        length += static_cast<std::size_t>(part.definition.record_length);
    }
    for (const Field& field : type.unshown) {
        items.push_back({field.id, field.type, field.length, static_cast<std::uint16_t>(length)});
        length += field.length;
    }
    // Resized once, when the whole length is known. The forms get their spans only after this,
    // since a later resize could move the bytes away from under them.
    record.resize(length);
    ZeroKt2Image({items, record});
    for (const auto& [form, start] : starts)
        if (form)
            FMUseRecord(*form,
                std::span(record).subspan(
                    start, static_cast<std::size_t>(form_definition(*form).record_length)));
}

void CardForms::make_rows(std::size_t row_length, FormValues& card)
{
    FormHandle rows_form;
    // In the type's list the form of the rows has to stand before that of the current row, which
    // shows the same Rows and finds them in `stored_rows`.
    for (Part& part : all) {
        const FormRole role = part.place.role;
        if (role == FormRole::current_row) {
            part.rows = stored_rows;
            stored_rows->show_in(rows_form, part.form);
        } else if (role != FormRole::values) {
            const auto whole = static_cast<std::size_t>(part.definition.record_length);
            part.rows = &all_rows.emplace_back(
                part.definition, role == FormRole::rows ? row_length : whole, part.place.most, card);
            part.rows->show_in(part.form);
        }
        if (role == FormRole::rows) {
            stored_rows = part.rows;
            rows_form = part.form;
        }
    }
}

const CardForms::Part* CardForms::part_with(Code field) const
{
    const Part* has_it = nullptr;
    for (const Part& part : all) {
        const auto& own = part.definition.items;
        const auto found = std::ranges::find(own, field, &Kt2DataItem::id);
        // With 5 fields and 7 items, an item at index 6 is held but not shown. Such a part is only
        // remembered, and the search goes on for one that shows the field.
        if (found - own.begin() < std::ssize(part.definition.fields))
            return &part;
        if (found != own.end() && !has_it)
            has_it = &part;
    }
    return has_it;
}

const CardForms::Part* CardForms::part_in(Code object) const
{
    const auto found
        = std::ranges::find_if(all, [=](const Part& part) { return part.place.object == object; });
    return found == all.end() ? nullptr : &*found;
}

}
