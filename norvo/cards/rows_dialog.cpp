/*
 * Keeps a form and the table under it in step until they are stored or dropped. The callbacks
 * answer for a field through check() or through the rules of the table's current row. They use the
 * table only if it exists, since opened() creates it. OK goes through rows_pass() and then
 * store(), and either can keep the window open.
 */
#include "norvo/cards/rows_dialog.h"

#include "norvo/cards/first_question.h"
#include "norvo/cards/help.h"
#include "norvo/session/connection.h"
#include "norvo/session/session.h"

namespace norvo {

static constexpr Code form_object = id("FM01");
static constexpr Code table_object = id("FM02");
static constexpr Code buttons_object = id("buts");
static constexpr int ok = 1;
static constexpr int cancel = 2;

void RowsDialog::install()
{
    WMSetField(
        record, form_object, FMUserProc([this](FMDesc& asks, Code field, int phase, std::span<std::byte>) {
            show_help(asks, field, phase);
            const std::int32_t answer = phase > 0 ? ask_server([&] { return check(field); }) : 0;
            if (table)
                table->settle();
            return answer;
        }));
    WMSetField(
        record, table_object, FMUserProc([this](FMDesc& asks, Code field, int phase, std::span<std::byte>) {
            show_help(asks, field, phase);
            return phase > 0 && table ? ask_server([&] { return table->field_changed(field); }) : 0;
        }));
}

void RowsDialog::show_help(const FMDesc& asks, Code field, int phase)
{
    if (phase == form_phase::entered)
        WMSetText(record, id("HELP"), field_help(form_definition(asks), field));
}

void RowsDialog::opened()
{
    form = object_form(record, form_object).get();
    table_form = object_form(record, table_object);
    if (!form || !table_form)
        return;
    values = FMKt2Image(*form);
    definition = form_definition(*table_form);
    // The definition is filled first because Rows keeps a reference to it. The 0 sets no limit on
    // rows. The cast is made here since FormValues is a protected base, which optional could not
    // convert to.
    table.emplace(
        definition, static_cast<std::size_t>(definition.record_length), 0, static_cast<FormValues&>(*this));
    table->show_in(table_form);
    row_rules(table->rules);
    load();
    table->shown();
    FMPrepareDisplay(*form);
    // Comes after load(), so that what it filled in doesn't count as a change in may_close().
    FMClearModified(*form);
    WM_Focus(window, record, table_object);
}

void RowsDialog::go_to(const Row& row, FieldId field)
{
    table->go_to(row, field);
    WM_Focus(window, record, table_object, FMFieldNumber(*table_form, field));
}

bool RowsDialog::refuse(std::int32_t code, const Row& row, FieldId field)
{
    go_to(row, field);
    FMRefuse(*table_form, code);
    return false;
}

bool RowsDialog::rows_pass()
{
    table->settle();
    const auto passes = [](std::int32_t answer) { return warns(answer) && alert_at_field(answer) <= 0; };
    for (Row& row : *table)
        if (Code wrong = 0; const std::int32_t answer = table->rules.check(row, passes, wrong)) {
            // The alert in passes has already put a warning to the user, so only the caret moves;
            // a refusal has yet to be shown.
            warns(answer) ? go_to(row, wrong) : static_cast<void>(refuse(answer, row, wrong));
            return false;
        }
    return true;
}

bool RowsDialog::may_close()
{
    // The table is made only once both forms are found, so testing it first also guards the two
    // dereferences.
    const bool modified = table && (FMModified(*form) || FMModified(*table_form) || table->changed());
    return !modified || may_drop_changes();
}

void RowsDialog::pressed(Code object, int value, bool)
{
    if (object != buttons_object || value > cancel)
        return used(object, value);
    // Each step runs only if the one before it succeeds, so store() never sees rows that failed.
    if (value != ok && may_close())
        set_close_request(record, -1);
    else if (value == ok && WMGetWindow(window, record) <= 0 && rows_pass() && store())
        set_close_request(record, 1);
}

}
