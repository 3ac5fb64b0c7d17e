#include "norvo/cards/lookup.h"

#include "norvo/cards/card.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/list_view.h"
#include "norvo/cards/search_panel.h"
#include "norvo/session/field_text.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace norvo {

static constexpr int table_member = 184;
static constexpr int table_window = 1005;
static constexpr int archive_member = 185;
static constexpr int archive_window = 1006;
static constexpr Code rows_object = id("LIST");
static constexpr Code buttons_object = id("buts");
static constexpr Code sort_object = id("SORT");

// ---- From the field to the window

namespace {

struct Wanted {
    std::vector<const archinfo*> archives;  // shown one after the other
    std::size_t shown = 0;
    FMDesc* form = nullptr;  // its window waits behind the lookup; none: the card of what is chosen opens
};

Wanted wanted;

}

namespace {

struct ActiveField {
    Code id = 0;
    std::vector<const archinfo*> archives;  // that know its codes, as far as they are open
};

}

static ActiveField active_field(const FMDesc& form)
{
    const auto& fields = form_definition(form).fields;
    const int active = FMActiveField(form);
    if (active < 1 || fields.empty())
        return {};
    const std::size_t place = static_cast<std::size_t>(active - 1) % fields.size();
    ActiveField found {form_definition(form).items[place].id};
    for (const Code code : GetExtraDBDataList(found.id, fields[place].lookup))
        if (const archinfo* archive = getnamedarchinfo(code))
            found.archives.push_back(archive);
    return found;
}

static void look_up(std::vector<const archinfo*> archives, FMDesc* form)
{
    wanted = {std::move(archives), 0, form};
    if (wanted.archives[0]->is_table())
        open_dialog(table_member, table_window);
    else
        open_dialog(archive_member, archive_window);
}

void find_in_table(const archinfo& table)
{
    look_up({&table}, nullptr);
}

// The first archive that knows the code opens its card.
static bool open_card_of(FMDesc& form, const ActiveField& field)
{
    const std::string code = field_text(field_bytes(FMKt2Image(form), field.id));
    if (code.empty())
        return false;
    when_idle([archives = field.archives, code] {
        const bool opened = std::ranges::any_of(
            archives, [&](const archinfo* archive) { return open_form_from_key(archive->code, 1, code); });
        if (!opened)
            platform::beep();
    });
    return true;
}

bool form_command(FMDesc& form, const platform::Event& event)
{
    const bool with_command = event.modifiers & platform::modifier::command;
    const bool shifted = event.modifiers & platform::modifier::shift;
    const bool looks_up
        = (event.key == platform::Key::f4 && !shifted) || (with_command && event.letter == U'D');
    const bool opens = event.key == platform::Key::f4 && shifted;
    if (!looks_up && !opens)
        return false;
    const ActiveField field = active_field(form);
    if (field.archives.empty())
        platform::beep();
    else if (looks_up)
        look_up(field.archives, &form);
    else if (!open_card_of(form, field))
        platform::beep();
    return true;
}

// ---- The window

namespace {

class LookupWindow {
public:
    // The buttons of the two windows, from 1
    enum Button {
        choose_row = 1,
        close = 2,
        search_table = 3,
        create_table = 4,
        create_card = 3,
        search = 4,
        next_archive = 5
    };

    LookupWindow(const archinfo& archive, Window* window, WMRecord* record);

    void opened();
    void idle();
    void find();
    void choose();
    void create();
    bool used(Code object, int number, bool twice);

private:
    void show();
    void set_source();
    void start_at_first();

    const archinfo& archive;
    Window* window;
    WMRecord* record;
    ListView view;
    SearchPanel panel;
    int row = 0;
};

std::unique_ptr<LookupWindow> lookup;

// Tables are read by description, but VAT settlements and declarations have none.
static int first_key(const archinfo& archive)
{
    const bool has_description
        = archive.is_table() && archive.code != id("TBLQ") && archive.code != id("TBDP");
    return has_description ? 2 : 1;
}

// Tables are shown whole; archives show what was found in them.
LookupWindow::LookupWindow(const archinfo& archive, Window* window, WMRecord* record)
    : archive(archive)
    , window(window)
    , record(record)
    , view(archive, first_key(archive))
    , panel(archive, window, record)
{
    window->set_title((wanted.form ? "Scegli da " : "Trova - ") + std::string(archive.definition->name));
    if (!archive.is_table())
        view.select({});
    panel.install();
    set_source();
}

void LookupWindow::set_source()
{
    ListSource source;
    source.columns = list_columns(view);
    source.row = [this](int n) { return view.cells(n); };
    source.letters_typed = [this](const std::string& letters) {
        if (const int found = view.row_from(letters))
            row = found;
        else
            platform::beep();
        show();
    };
    source.empty = archive.is_table() ? "Nessuna voce" : "Scrivi che cosa cercare";
    WMSetField(record, rows_object, source);
}

void LookupWindow::show()
{
    WMSendMsg(window, record, rows_object, WMMessage::set, 0, view.rows());
    WMSendMsg(window, record, rows_object, WMMessage::select, 0, row);
}

void LookupWindow::opened()
{
    offer_keys(record, sort_object, panel.names());
    show_key(window, record, sort_object, panel.names(), view.key());
    panel.opened();
    start_at_first();
}

// Where there are rows, Return takes one and letters search.
void LookupWindow::start_at_first()
{
    row = view.rows() > 0 ? 1 : 0;
    show();
    if (row)
        WM_Focus(window, record, rows_object);
}

void LookupWindow::idle()
{
    if (panel.text_left())
        find();
    constexpr std::uint32_t choose = 1, others = 14, next = 16;
    const std::uint32_t usable = wanted.archives.size() > 1 ? others | next : others;
    WMSendMsg(window, record, buttons_object, WMMessage::hilite, 0, row > 0 ? choose | usable : usable);
}

void LookupWindow::find()
{
    if (panel.typed().empty() && archive.is_table())
        view.select_all();
    else if (archive.is_table())
        view.select(find_records(archive, view.key(), panel.typed(), KeySearch::from_start));
    else
        view.select(panel.find());
    start_at_first();
    if (!row && archive.is_table())
        platform::beep();  // the panel has done so for the others
}

void LookupWindow::choose()
{
    const auto chosen = view.record(row);
    if (chosen.empty())
        return;
    if (wanted.form) {
        const std::string code = key_of(archive, 1, chosen);
        if (const Result taken = FMStringToField(*wanted.form, trim_end(code)); !taken.ok())
            platform::beep();
    } else {
        const RecordSpec found {view.record_id(row), row};
        when_idle(
            [&archive = archive, key = view.key(), found] { open_form_from_recspec(archive, key, found); });
    }
    set_close_request(record, 1);
}

void LookupWindow::create()
{
    set_close_request(record, 1);
    if (!permitted_on_member(archive.definition->card_member, right::create))
        return;
    when_idle([&archive = archive] {
        if (!open_and_stack_arch(archive))
            return;
        open_form(archive);
        MBExec(archive.definition->card_member, MBMessage::show_new);
    });
}

bool LookupWindow::used(Code object, int number, bool twice)
{
    const bool table = archive.is_table();
    if (object == rows_object) {
        row = number;
        if (twice)
            choose();
    } else if (object == sort_object) {
        view.sort_by(panel.names()[static_cast<std::size_t>(number) - 1].number);
        set_source();
        show();
    } else if (object != buttons_object) {
        return panel.used(object, number);
    } else if (number == choose_row) {
        choose();
    } else if (number == close) {
        set_close_request(record, -1);
    } else if (number == (table ? search_table : search)) {
        find();
    } else if (number == (table ? create_table : create_card)) {
        create();
    }
    return true;
}

}

static void show_wanted(Window* window, WMRecord* record)
{
    lookup = std::make_unique<LookupWindow>(*wanted.archives[wanted.shown], window, record);
}

std::int32_t HtabWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    if (message == WMMessage::open_layout && !wanted.archives.empty()) {
        show_wanted(window, record);
        return 0;
    }
    if (!lookup)
        return 0;
    switch (message) {
    case WMMessage::set:
        if (object == 0)
            lookup->opened();
        return 0;
    case WMMessage::idle:
        lookup->idle();
        return 0;
    case WMMessage::closed:
        lookup.reset();
        wanted = {};
        return 0;
    case WMMessage::action:
        if (object == buttons_object && data == LookupWindow::next_archive) {
            wanted.shown = (wanted.shown + 1) % wanted.archives.size();
            show_wanted(window, record);
            lookup->opened();
            return 1;
        }
        return lookup->used(object, static_cast<int>(data), parameter != 0);
    default:
        return 0;
    }
}

std::int32_t HdbxWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    return HtabWProc(window, record, object, message, parameter, data);
}

}
