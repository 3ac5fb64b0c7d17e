/*
 * Moves a user's rights between memory and two parallel arrays in the user's record, and lets a
 * person see or change them in modal lists. ListDialog handles the window and asks its two
 * subclasses for rows, names and what a choice does. Each window works on a copy that is taken
 * over only after OK; the fields window copies from the copy of the operations window, so
 * cancelling the latter drops both. read_operations() fills in a list that must already hold the
 * operations, such as the one from all_rights().
 */
#include "norvo/cards/user_rights.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/windows/window.h"
#include "norvo/session/columns.h"
#include "records/TBPU.h"

#include <algorithm>

namespace norvo {

// Both arrays in the record must have room for this many: 1024 bytes of codes and 512 of rights.
static constexpr std::size_t most_operations = 256;

UserRights all_rights()
{
    UserRights rights;
    for (const Code action : actions_in_order())
        rights.operations.push_back({action});
    return rights;
}

void read_operations(std::span<const std::byte> user, UserRights& rights)
{
    const auto codes = TBPU::PUac.in(user);
    const auto words = TBPU::PUri.in(user);
    for (std::size_t i = 0; i < most_operations; ++i) {
        const auto code = load_little<Code>(&codes[4 * i]);
        // A code of 0 ends the list before its full length.
        if (code == 0)
            break;
        const auto known = std::ranges::find(rights.operations, code, &Operation::code);
        // Entries are matched by code, not by place. A code that isn't in the list is passed over,
        // and an operation that the record lacks keeps the rights it had.
        if (known != rights.operations.end())
            known->rights = load_little<std::int16_t>(&words[2 * i]);
    }
}

void write_operations(const UserRights& rights, std::span<std::byte> user)
{
    const auto codes = TBPU::PUac.in(user);
    const auto words = TBPU::PUri.in(user);
    const std::size_t count = std::min(rights.operations.size(), most_operations);
    for (std::size_t i = 0; i < count; ++i) {
        store_little<Code>(&codes[4 * i], rights.operations[i].code);
        store_little<std::int16_t>(&words[2 * i], static_cast<std::int16_t>(rights.operations[i].rights));
    }
    // The end mark hides what a longer list left behind: after 3 operations, bytes 12 to 15 become
    // 0. A full list has no room for it and needs none, as reading stops at the same count.
    if (count < most_operations)
        store_little<Code>(&codes[4 * count], 0);
}

// ---- The windows

namespace {

constexpr int rights_window = 1096;
constexpr int fields_window = 1095;
constexpr Code operations_object = id("ACTL");
constexpr Code ticks_object = id("RIGH");
constexpr Code fields_object = id("FIEL");
constexpr Code buttons_object = id("butt");

// A list whose rows are changed in place; OK keeps the changes.
class ListDialog {
public:
    virtual ~ListDialog() = default;
    bool run(int descriptor, const std::string& title);

protected:
    ListDialog(Code list, RightsWindow purpose)
        : list(list)
        , can_change(purpose == RightsWindow::to_change)
    {
    }

    // Rows count from 1 in these methods, as in the list object.
    virtual ListSource source() = 0;
    virtual int rows() const = 0;
    virtual std::string name(int row) const = 0;
    virtual void toggle(int row) = 0;
    virtual void row_shown() { }
    virtual void used(Code /* object */, int /* button */) { }

    // opened() selects row 1 before row_shown() first asks for this.
    int row() const { return LBWhich(*object_list(record, list)); }
    void redraw()
    {
        WMSendMsg(window, record, list, WMMessage::redraw);
        row_shown();
    }

    const Code list;
    const bool can_change;
    // Both are null until proc() receives its first message, so they can't be used before run().
    Window* window = nullptr;
    WMRecord* record = nullptr;

private:
    static std::int32_t proc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
    void opened();
    void find(const std::string& letters);
    void pressed(Code object, int value, bool chosen);
};

bool ListDialog::run(int descriptor, const std::string& title)
{
    const forms::WindowData data {
        .place = {0, 0, 0, 0}, .flags = 0, .descriptor = descriptor, .procedure = -1, .title = title};
    // The address of this dialog travels with the window and comes back in proc() through
    // record_owner(). The result is 1 only after the close request that pressed() makes for button
    // 1.
    return run_modal(open_modal(data, proc, reinterpret_cast<std::intptr_t>(this))) == 1;
}

void ListDialog::opened()
{
    WMSendMsg(window, record, list, WMMessage::set, 0, rows());
    WMSendMsg(window, record, list, WMMessage::select, 0, 1);
    if (!can_change) {
        constexpr std::uint32_t cancel = 2;
        constexpr std::uint32_t fields = 16;
        // Bit n - 1 stands for button n, so 2 and 16 leave buttons 2 and 5. OK and the two that
        // set every row are off when the list is only read.
        WMSendMsg(window, record, buttons_object, WMMessage::hilite, 0, cancel | fields);
    }
    row_shown();
    WM_Focus(window, record, list);
}

void ListDialog::find(const std::string& letters)
{
    for (int row = 1; row <= rows(); ++row) {
        // Only as many characters as were typed are compared, without regard to case: "mo" stops
        // at the first name that begins with "Mo". Both are converted first, so that the length is
        // counted in one encoding. Without a match the selection stays.
        const std::string start = from_utf8(name(row)).substr(0, from_utf8(letters).size());
        if (stricmp(start, from_utf8(letters)) != 0)
            continue;
        WMSendMsg(window, record, list, WMMessage::select, 0, row);
        row_shown();
        return;
    }
}

void ListDialog::pressed(Code object, int value, bool chosen)
{
    if (object == list) {
        // A row that is merely selected arrives here too, but only a chosen one is toggled.
        if (chosen && can_change) {
            toggle(value);
            redraw();
        }
        row_shown();
    } else if (object == buttons_object && value <= 2) {
        // Buttons 1 and 2 end the window, with 1 to keep the changes and -1 to drop them. Higher
        // ones belong to the subclass.
        set_close_request(record, value == 1 ? 1 : -1);
    } else {
        used(object, value);
    }
}

std::int32_t ListDialog::proc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    // A static function has no dialog of its own, so it is fetched from the record, and the window
    // and record are noted before any method needs them.
    ListDialog& dialog = *reinterpret_cast<ListDialog*>(record_owner(record));
    dialog.window = window;
    dialog.record = record;
    if (message == WMMessage::open_layout) {
        ListSource source = dialog.source();
        source.letters_typed = [&dialog](const std::string& letters) { dialog.find(letters); };
        WMSetField(record, dialog.list, source);
    } else if (message == WMMessage::set && object == 0) {
        // By now the list has the source it was given at open_layout, so its rows can be set.
        dialog.opened();
    } else if (message == WMMessage::action) {
        dialog.pressed(object, static_cast<int>(data), parameter != 0);
    }
    return 0;
}

// ---- The fields of an archive

class FieldsDialog final : public ListDialog {
public:
    // The options are changed in place and may hold entries of other archives, which this window
    // leaves alone.
    FieldsDialog(const archinfo& archive, std::vector<FieldOption>& options, RightsWindow purpose)
        : ListDialog(fields_object, purpose)
        , archive(archive)
        , options(options)
        , columns(possible_columns(archive))
    {
    }

private:
    ListSource source() override
    {
        return {
            .columns = {{"Campo", 44}, {"L'utente può", 20}}, .row = [this](int row) {
                // Only restrictions are stored: a field without an entry can be modified.
                return ListRow {{name(row), option(row) == options.end() ? "modificarlo" : "solo leggerlo"}};
            }};
    }
    int rows() const override { return static_cast<int>(columns.size()); }
    std::string name(int row) const override { return columns[static_cast<std::size_t>(row) - 1].title; }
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
        // The form in an entry isn't compared. The iterator is good only until the options change.
        return std::ranges::find_if(options,
            [&](const FieldOption& known) { return known.archive == archive.code && known.field == field; });
    }

    const archinfo& archive;
    std::vector<FieldOption>& options;
    // Fixed while the window is open, so row n stays columns[n - 1].
    const std::vector<IndexColumn> columns;
};

// ---- The operations

class RightsDialog final : public ListDialog {
public:
    RightsDialog(UserRights& rights, RightsWindow purpose)
        : ListDialog(operations_object, purpose)
        , rights(rights)
    {
    }

private:
    ListSource source() override;
    int rows() const override { return static_cast<int>(rights.operations.size()); }
    std::string name(int row) const override { return action_name(at(row).code); }
    // A row with only some of its rights loses them first; choosing it again gives all.
    void toggle(int row) override { at(row).rights = at(row).rights == 0 ? right::any : 0; }
    void row_shown() override;
    void used(Code object, int button) override;
    void show_fields();

    Operation& at(int row) const { return rights.operations[static_cast<std::size_t>(row) - 1]; }

    UserRights& rights;
};

// A command is permitted or not; the cards of an archive are permitted in four ways.
ListSource RightsDialog::source()
{
    const auto cells = [this](int row) {
        const Operation& operation = at(row);
        const bool is_archive = getnamedarchinfo(operation.code);
        ListRow shown {{name(row)}};
        for (const int one : {right::create, right::open, right::modify, right::remove}) {
            // A command has just the right to open, so its other three cells stay blank rather
            // than saying "no".
            const bool applies = is_archive || one == right::open;
            shown.cells.push_back(!applies ? "" : operation.rights & one ? "sì" : "no");
        }
        return shown;
    };
    return {
        .columns = {{"Operazione", 36}, {"Creare", 8}, {"Aprire", 8}, {"Modificare", 10}, {"Eliminare", 10}},
        .row = cells};
}

void RightsDialog::row_shown()
{
    const Operation& operation = at(row());
    const bool is_archive = getnamedarchinfo(operation.code);
    WMSendMsg(window, record, ticks_object, WMMessage::set, 0, operation.rights & right::any);
    // Nothing can be ticked when only reading, and a command offers just the one tick that its row
    // shows.
    const int can_be_ticked = !can_change ? 0 : is_archive ? right::any : right::open;
    WMSendMsg(window, record, ticks_object, WMMessage::hilite, 0, can_be_ticked);
    constexpr std::intptr_t fields = 16;
    // The fields button follows the selected row, and works for reading too, since looking at the
    // fields changes nothing.
    WMSendMsg(window, record, buttons_object,
        is_archive ? WMMessage::buttons_enable : WMMessage::buttons_disable, 0, fields);
}

void RightsDialog::used(Code object, int button)
{
    constexpr int all = 3, none = 4, fields = 5;
    if (object == ticks_object) {
        Operation& operation = at(row());
        // For an archive, tick n flips bit n - 1 and leaves the others: rights of 5 become 4 with
        // the first tick. A command switches between none and all, as in toggle().
        operation.rights = getnamedarchinfo(operation.code) ? operation.rights ^ (1 << (button - 1))
            : operation.rights                              ? 0
                                                            : right::any;
    } else if (button == all || button == none) {
        // These two act on the whole list, not just the selected row.
        for (Operation& operation : rights.operations)
            operation.rights = button == all ? right::any : 0;
    } else if (button == fields) {
        show_fields();
    }
    // The list and the ticks both show rights, so they are drawn anew after any of these.
    redraw();
}

void RightsDialog::show_fields()
{
    // A command has no archive, hence no fields to show.
    const archinfo* archive = getnamedarchinfo(at(row()).code);
    if (!archive)
        return;
    // A separate copy, so cancelling the fields window keeps the options as they were before it
    // opened.
    std::vector<FieldOption> options = rights.fields;
    const auto purpose = can_change ? RightsWindow::to_change : RightsWindow::to_read;
    if (FieldsDialog(*archive, options, purpose)
            .run(fields_window, "Campi - " + std::string(archive->definition->name)))
        rights.fields = std::move(options);
}

}

bool show_rights(UserRights& rights, RightsWindow purpose)
{
    // The caller's rights stay untouched unless the window ends with OK, and the answer tells
    // which it was.
    UserRights changed = rights;
    if (!RightsDialog(changed, purpose).run(rights_window, "Permessi"))
        return false;
    rights = std::move(changed);
    return true;
}

}
