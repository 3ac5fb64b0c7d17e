/*
 * Carries a user's rights between the list in his record and two windows where a person ticks
 * them. all_rights gives the full set, read_operations lays the record's entries over it, and
 * write_operations turns the result back into a list. show_rights runs RightsDialog on a copy of
 * the rights, and that dialog opens FieldsDialog on a further copy of the field options, so
 * cancelling either window loses just its own changes. RightsDialog points into the list of
 * operations, which therefore mustn't grow or move while the window is open.
 */
#include "norvo/tables/user_rights.h"

#include "kt4/forms/definitions.h"
#include "kt4/forms/look.h"
#include "kt4/windows/object_calls.h"
#include "norvo/session/columns.h"
#include "rules/user_operations.h"

#include <algorithm>
#include <set>

namespace norvo {

// An Operation made from its code alone starts with right::any. The list of fields stays empty,
// which means that none is closed to change.
UserRights all_rights()
{
    UserRights rights;
    for (const Code action : actions_in_order())
        rights.operations.push_back({action});
    return rights;
}

// A command is permitted or not; earlier versions gave it the first right alone.
void read_operations(std::span<const std::byte> user, UserRights& rights)
{
    for (const auto& listed : rules::listed_operations(RecordView<TBPU::Stored>(user))) {
        // An entry whose code isn't in the rights is passed over, so write_operations won't list
        // it either. Start from all_rights to have the program's whole list to match against.
        const auto known = std::ranges::find(rights.operations, listed.code, &Operation::code);
        if (known == rights.operations.end())
            continue;
        // The sixteen bits are read as signed: 0xFFFF becomes -1, which has each right's bit set.
        // write_operations casts it back to 0xFFFF.
        known->rights = static_cast<std::int16_t>(listed.rights);
        // For a command the create bit decides alone and is widened to right::any, so later tests
        // may ask for whichever right they like.
        if (!getnamedarchinfo(listed.code))
            known->rights = known->rights & right::create ? right::any : 0;
    }
}

void write_operations(const UserRights& rights, std::span<std::byte> user)
{
    std::vector<rules::ListedOperation> listed;
    for (const Operation& operation : rights.operations)
        listed.push_back({operation.code, static_cast<std::uint16_t>(operation.rights)});
    rules::list_operations(RecordRef<TBPU::Stored>(user), listed);
}

// ---- The windows

namespace {

constexpr int rights_window = 1096;
constexpr int fields_window = 1095;
constexpr Code operations_object = id("ACTL");
constexpr Code ticks_object = id("RIGH");
constexpr Code fields_object = id("FIEL");
constexpr Code buttons_object = id("butt");
constexpr Code menus_object = id("MENU");

// ---- The fields of an archive

// Rights on the totals of accounts have names of their own: each stands for a field of every year.
constexpr std::pair<Code, const char*> totals[]
    = {{id("DARE"), "Tutti i totali Dare"}, {id("AVER"), "Tutti i totali Avere"},
        {id("DATA"), "Tutte le date dei totali"}, {id("SALD"), "Tutti i saldi"}};

// Lists an archive's fields with a tick for those the user may change. The options hold just the
// exceptions: a field without an entry is free. The caller's vector is changed at once, so whoever
// may need to cancel must pass a copy.
class FieldsDialog final : public ListDialog {
public:
    FieldsDialog(const archinfo& archive, std::vector<FieldOption>& options, Purpose purpose)
        : ListDialog(fields_object, purpose)
        , archive(archive)
        , options(options)
        , columns(fill_desclist_from_card(archive))
    {
        if (archive.code != id("DBCF") && archive.code != id("DBSK"))
            return;
        for (const auto& [name, title] : totals)
            columns.push_back({.title = title, .item = {.id = name}});
    }

private:
    ListSource source() override
    {
        return {.columns = {{"Campo", 44}, {.title = "Può modificarlo", .width = 15, .ticks = true}},
            .row =
                [this](int row) {
                    // No entry for the field means "sì". Rows count from 1, the columns from 0,
                    // hence the subtraction in name and option.
                    return ListRow {{name(row), option(row) == options.end() ? "sì" : "no"}};
                },
            .tick_clicked =
                [this](int row, int) {
                    if (can_change)
                        toggle(row);
                    redraw();
                }};
    }
    int rows() const override { return static_cast<int>(columns.size()); }
    std::string name(int row) const override { return columns[static_cast<std::size_t>(row) - 1].title; }
    // Removing the entry frees the field, adding one makes it read-only, so two clicks lead back
    // to the start.
    void toggle(int row) override
    {
        if (const auto known = option(row); known != options.end())
            options.erase(known);
        else
            options.push_back({archive.code, id("FM01"), columns[static_cast<std::size_t>(row) - 1].item.id,
                field_right::read_only});
    }
    std::vector<FieldOption>::iterator option(int row)
    {
        const Code field = columns[static_cast<std::size_t>(row) - 1].item.id;
        // The form isn't compared: an entry for the same archive and field counts whatever form it
        // names.
        return std::ranges::find_if(options,
            [&](const FieldOption& known) { return known.archive == archive.code && known.field == field; });
    }

    const archinfo& archive;
    std::vector<FieldOption>& options;
    std::vector<IndexColumn> columns;
};

// ---- The menus that operations stand in

// A right that no menu line asks for belongs to the line whose windows have its button.
constexpr std::pair<Code, Code> lines_of_buttons[] = {{id("COFA"), id("DBDF")}, {id("CODD"), id("DBDF")},
    {id("VIMA"), id("DBDF")}, {id("PROF"), id("DBOF")}, {id("COOR"), id("DBOR")}, {id("PROR"), id("DBOR")},
    {id("COAQ"), id("DBAQ")}, {id("PRAQ"), id("DBAQ")}, {id("LISC"), id("DBCF")}, {id("CLPD"), id("PDPD")}};

// Goes from an operation to the code by which a menu shows it. PROF, for example, first becomes
// DBOF; if that names an archive, the menu of its definition is the answer, otherwise DBOF itself.
// A code that isn't in the table starts as its own line.
Code menu_line(Code operation)
{
    const auto button = std::ranges::find(lines_of_buttons, operation, &std::pair<Code, Code>::first);
    const Code line = button == std::end(lines_of_buttons) ? operation : button->second;
    const archinfo* archive = getnamedarchinfo(line);
    return archive ? archive->definition->menu : line;
}

forms::StoredMenu stored_menu(std::int32_t number)
{
    forms::StoredMenu menu;
    ignore(forms::load(id("MENU"), number, forms::read_menu, menu), "one that can't be read has no lines");
    return menu;
}

// With those of the menus below it
std::set<Code> lines_of(std::int32_t menu)
{
    std::set<Code> lines;
    for (const forms::StoredMenu::Item& item : stored_menu(menu).items) {
        if (item.submenu)
            lines.merge(lines_of(item.submenu));
        else if (item.code)
            lines.insert(item.code);
    }
    return lines;
}

// ---- The operations

class RightsDialog final : public ListDialog {
public:
    RightsDialog(UserRights& rights, Purpose purpose)
        : ListDialog(operations_object, purpose)
        , rights(rights)
    {
        show_menu(0);
    }

private:
    ListSource source() override;
    void fill() override;
    int rows() const override { return static_cast<int>(shown.size()); }
    std::string name(int row) const override { return action_name(at(row).code); }
    void toggle(int row) override { at(row).rights = at(row).rights == 0 ? right::any : 0; }
    void row_shown() override;
    void used(Code object, int button) override;
    void show_fields();
    void show_menu(std::int32_t menu);

    // Rows count from 1, and 0 means that none is selected. Callers must rule out 0 first.
    Operation& at(int row) const { return *shown[static_cast<std::size_t>(row) - 1]; }

    UserRights& rights;
    std::vector<Operation*> shown;
    std::vector<std::int32_t> menus {0};  // as the pop-up offers them; the first stands for all
};

// Menu 0 stands for all operations. The order stays that of rights.operations, not that of the
// menu.
void RightsDialog::show_menu(std::int32_t menu)
{
    const std::set<Code> lines = menu == 0 ? std::set<Code>() : lines_of(menu);
    shown.clear();
    for (Operation& operation : rights.operations)
        if (menu == 0 || lines.contains(menu_line(operation.code)))
            shown.push_back(&operation);
}

void RightsDialog::fill()
{
    constexpr std::int32_t bar = 1;
    std::vector<std::string> names {"Tutti"};
    for (const forms::StoredMenu::Item& menu : stored_menu(bar).items) {
        // show_menu is used here as a trial: a menu that leaves no rows isn't offered. Names and
        // numbers are added together, so that line n of the pop-up is menus[n - 1].
        show_menu(menu.submenu);
        if (shown.empty())
            continue;
        menus.push_back(menu.submenu);
        names.push_back(forms::caption(menu.title).text);
    }
    // The trials left the last menu's rows in shown; this brings back the whole list to agree with
    // the pop-up's first line.
    show_menu(0);
    WMSetPopup(record, menus_object, names);
    WMSetValue(record, menus_object, 1);
}

// A command is permitted or not; the cards of an archive are permitted in four ways.
ListSource RightsDialog::source()
{
    const auto cells = [this](int row) {
        const Operation& operation = at(row);
        const bool is_archive = getnamedarchinfo(operation.code);
        ListRow shown {{name(row)}};
        for (const int one : {right::create, right::open, right::modify, right::remove}) {
            // A command has its one answer in the column for opening; its other three cells stay
            // empty.
            const bool applies = is_archive || one == right::open;
            shown.cells.push_back(!applies ? "" : operation.rights & one ? "sì" : "no");
        }
        return shown;
    };
    ListSource source {.columns = {{"Operazione", 36}}, .row = cells};
    for (const char* title : {"Creare", "Aprire", "Modificare", "Eliminare"})
        source.columns.push_back({.title = title, .width = 7, .ticks = true});
    // Column 0 is the name, so column 2 stands for 1 << 1 = 2. A click goes through used, so that
    // a tick in the list and a button below it act alike.
    source.tick_clicked = [this](int row, int column) {
        if (can_change && (getnamedarchinfo(at(row).code) || 1 << (column - 1) == right::open))
            used(ticks_object, column);
    };
    return source;
}

void RightsDialog::row_shown()
{
    const Operation* const current = row() ? &at(row()) : nullptr;
    const bool is_archive = current && getnamedarchinfo(current->code);
    WMSetValue(record, ticks_object, current ? current->rights & right::any : 0);
    // Without the right to change, or without a selected row, no tick can be pressed. A command
    // offers just the one for opening.
    const int can_be_ticked = !can_change || !current ? 0 : is_archive ? right::any : right::open;
    WMEnableButtons(record, ticks_object, can_be_ticked);
    // 16 is 1 << 4, the bit of the fifth button, which used knows as fields.
    constexpr std::intptr_t fields = 16;
    WMEnableSome(record, buttons_object, fields, is_archive);
}

void RightsDialog::used(Code object, int button)
{
    constexpr int all = 3, none = 4, fields = 5;
    if (object == menus_object) {
        show_menu(menus[static_cast<std::size_t>(button) - 1]);
        show_rows();
    } else if (object == ticks_object) {
        // For an archive the button's bit is flipped: rights of 15 and button 3 give 15 ^ 4 = 11,
        // and once more 15. A command goes from anything to 0, and from 0 to right::any.
        Operation& operation = at(row());
        operation.rights = getnamedarchinfo(operation.code) ? operation.rights ^ (1 << (button - 1))
            : operation.rights                              ? 0
                                                            : right::any;
    } else if (button == all || button == none) {
        // Works on the rows shown, so with a menu chosen the operations of other menus keep their
        // rights.
        for (Operation* operation : shown)
            operation->rights = button == all ? right::any : 0;
    } else if (button == fields) {
        show_fields();
    }
    redraw();
}

void RightsDialog::show_fields()
{
    const archinfo* archive = getnamedarchinfo(at(row()).code);
    if (!archive)
        return;
    // The dialog changes this copy; it replaces the user's options only after the window is
    // confirmed.
    std::vector<FieldOption> options = rights.fields;
    const auto purpose = can_change ? Purpose::change : Purpose::read;
    if (FieldsDialog(*archive, options, purpose)
            .run(fields_window, "Campi - " + std::string(archive->definition->name)))
        rights.fields = std::move(options);
}

}

bool show_rights(UserRights& rights, Purpose purpose)
{
    // The dialog holds pointers into this copy, so the copy is moved out after the dialog is gone.
    UserRights changed = rights;
    if (!RightsDialog(changed, purpose).run(rights_window, "Permessi"))
        return false;
    rights = std::move(changed);
    return true;
}

}
