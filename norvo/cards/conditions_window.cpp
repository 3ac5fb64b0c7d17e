/*
 * Runs a dialog in which a person picks an archive and one of its fields and writes that field's
 * condition. It works on its own copy of the Conditions, which replaces the caller's only when the
 * dialog ends with OK. Choosing an archive fills the list of fields, choosing a row puts that
 * field's text into the form, and the form's handler passes the text to Conditions::set. The
 * member field ties list and form together: it says whose text the form holds, and is null while
 * no row is chosen.
 */
#include "norvo/cards/conditions_window.h"

#include "kt4/base/text.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_stamps.h"
#include "norvo/cards/dialog.h"
#include "norvo/session/columns.h"
#include "panels/COND.h"

#include <algorithm>

namespace norvo {

static constexpr Code archive_object = id("QUAR");
static constexpr Code form_object = id("FM01");
static constexpr Code signs_object = id("SYMB");
static constexpr Code list_object = id("FIEL");
static constexpr Code text_field = id("COND");
static const std::string title = "Altre condizioni";

namespace {

class ConditionsDialog final : public Dialog, private FormValues {
public:
    explicit ConditionsDialog(Conditions given)
        : conditions(std::move(given))
    {
        // Codes without a known archive are left out here, so places in the popup count along
        // archives and not along the codes offered.
        for (const Code code : conditions.archives())
            if (const archinfo* known = getnamedarchinfo(code))
                archives.push_back(known);
    }

    bool has_archives() const { return !archives.empty(); }
    Conditions conditions;

private:
    enum Button { ok = 1, cancel, clear };

    void install() override;
    void opened() override;
    void pressed(Code object, int value, bool chosen) override;
    void pressed(Button button);
    void show_archive(std::size_t place);
    void show_field(int row);
    void find_field(const std::string& letters);
    void add_sign(int number);
    std::int32_t take_text();
    ListRow row_of(int row) const;

    std::vector<const archinfo*> archives;
    const archinfo* archive = nullptr;
    std::vector<IndexColumn> fields;
    // Points into fields, so it is stale as soon as fields is filled anew, until show_field sets
    // it again.
    const IndexColumn* field = nullptr;  // whose text the form shows
};

}

ListRow ConditionsDialog::row_of(int row) const
{
    // Rows count from 1, and a row must lie within fields, as nothing is checked here.
    const IndexColumn& shown = fields[static_cast<std::size_t>(row) - 1];
    return {{shown.title, conditions.text(archive->code, shown.item.id)}};
}

void ConditionsDialog::install()
{
    WMSetField(record, list_object,
        ListSource {.columns = {{"Campo", 30}, {"Condizione", 36}},
            .row = [this](int row) { return row_of(row); },
            .letters_typed = [this](const std::string& letters) { find_field(letters); }});
    // The code that take_text returns goes back to the form, so a refused condition is reported
    // there.
    WMSetField(record, form_object,
        [this](FMDesc&, Code, int phase, std::span<std::byte>) { return phase > 0 ? take_text() : 0; });
}

void ConditionsDialog::opened()
{
    form = object_form(record, form_object).get();
    values = FMKt2Image(*form);
    ignore(FMSetOpt(*form, text_field, forms::field_flag::always_call, true), "it is in the form");
    std::vector<std::string> names;
    for (const archinfo* offered : archives)
        names.emplace_back(offered->definition->name);
    // The names stand in the order of archives, so that the popup's number less 1 is the place
    // show_archive needs.
    WMSetPopup(record, archive_object, names);
    WMSetValue(record, archive_object, 1);
    WMEnable(record, archive_object, names.size() > 1);
    show_archive(0);
    WM_Focus(window, record, list_object);
}

void ConditionsDialog::show_archive(std::size_t place)
{
    archive = archives[place];
    // archive and fields must both be new before the list is touched, since row_of reads them.
    // show_field(1) comes last and replaces the pointer into the old fields.
    fields = fields_to_choose(*archive);
    std::ranges::copy(columns_of_stamps(), std::back_inserter(fields));
    WMSetValue(record, list_object, std::ssize(fields));
    WMSelectRow(record, list_object, 1);
    show_field(1);
}

void ConditionsDialog::show_field(int row)
{
    // Row 0, which find_field passes when nothing fits, leaves no field and an empty form. The
    // title is put back only for a real field, so the message of find_field stays until one is
    // found.
    field = row >= 1 && row <= std::ssize(fields) ? &fields[static_cast<std::size_t>(row) - 1] : nullptr;
    set_text(text_field, field ? conditions.text(archive->code, field->item.id) : "");
    FMSetNote(*form, text_field, field ? field->title : "");
    if (field)
        window->set_title(title);
}

void ConditionsDialog::find_field(const std::string& letters)
{
    const std::string wanted = folded(from_utf8(letters));
    const auto name = [](const IndexColumn& column) { return folded(from_utf8(column.title)); };
    // A title that matches whole wins over one that only begins so: Data finds the field Data even
    // if Data documento stands before it.
    auto found = std::ranges::find(fields, wanted, name);
    if (found == fields.end())
        found = std::ranges::find_if(
            fields, [&](const std::string& own) { return own.starts_with(wanted); }, name);
    const bool is_known = found != fields.end();
    if (!is_known)
        platform::beep();  // and what is typed next is asked of no other field
    const int row = is_known ? static_cast<int>(found - fields.begin()) + 1 : 0;
    WMSelectRow(record, list_object, row);
    show_field(row);
    if (!is_known)
        window->set_title(title + " · nessun campo comincia con “" + letters + "”");
}

std::int32_t ConditionsDialog::take_text()
{
    if (!field)
        return 0;
    const Kt2DataItem& item = field->item;
    const Result taken = conditions.set(
        archive->code, {item.id, item.offset, item.length, item.type}, text(text_field), field->shown);
    // After a refusal the list goes on showing the last text that was accepted.
    WMRedraw(record, list_object);
    return taken.code;
}

void ConditionsDialog::add_sign(int number)
{
    static constexpr std::string_view signs = "<[>]=!&\\";
    // The form is left and entered again before its text is read; if either step is refused, no
    // sign is added. Numbers count from 1, so 1 adds < and 8 the backslash.
    if (!WM_Focus(window, record, 0) || !WM_Focus(window, record, form_object))
        return;
    const std::string written = from_utf8(text(text_field)) + signs[static_cast<std::size_t>(number) - 1];
    // A sign that would make the text longer than the field is dropped.
    if (written.size() <= value(text_field).size() && FMStringToField(*form, written).ok())
        FMKey(*form, {.kind = platform::EventKind::key, .key = platform::Key::end});
}

void ConditionsDialog::pressed(Button button)
{
    if (button == cancel) {
        set_close_request(record, -1);
    } else if (button == clear) {
        // This empties the fields of all archives, not just the one shown, but only in the
        // dialog's copy, so Cancel still brings everything back. The form must be emptied too, or
        // its old text could be taken again.
        conditions.clear();
        set_text(text_field, "");
        WMRedraw(record, list_object);
    } else if (!field) {
        platform::beep();
        WM_Focus(window, record, list_object);
    } else if (WMGetWindow(window, record) <= 0) {
        set_close_request(record, 1);
    }
}

void ConditionsDialog::pressed(Code object, int number, bool chosen)
{
    if (object == archive_object) {
        show_archive(static_cast<std::size_t>(number) - 1);
    } else if (object == signs_object) {
        add_sign(number);
    } else if (object != list_object) {
        pressed(static_cast<Button>(number));
    } else {
        show_field(number);
        if (chosen)
            WM_Focus(window, record, form_object);
    }
}

void new_open_otag(Conditions& conditions)
{
    // The check must come before run, because opened shows archives[0] without asking whether
    // there is one.
    ConditionsDialog dialog(conditions);
    if (!dialog.has_archives())
        platform::beep();
    else if (dialog.run(COND::window, title))
        conditions = std::move(dialog.conditions);
}

}
