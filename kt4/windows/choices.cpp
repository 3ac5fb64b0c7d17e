// Pop-up buttons and combo boxes: one of a few texts is chosen, from a list that opens over the window, or
// typed where the box allows it.
#include "kt4/forms/combo.h"
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/windows/record.h"

#include <algorithm>

namespace windows {

namespace {

using platform::Event;
using platform::EventKind;
using platform::Key;

// Serves both kinds of box. An edit_length above 0 is what makes one take typed text; make_popup()
// leaves it at 0. A stored_bytes other than 1 is read and written as 32 bits.
struct ChoiceData {
    forms::LayoutRect place;
    std::string title;
    std::vector<PUItem> items;
    int value = 1;  // from 1
    int edit_length = 0;
    int user_data = forms::no_user_data;
    int stored_bytes = 1;
    forms::Action action = forms::Action::none;
};

// combo.choice is what shows now, `known` what the program was last told. The two may differ while
// `tells` isn't 0, that is, while letters may still change the choice. follow() brings them
// together and runs the action, whereas set_value() brings them together in silence.
class Choice final : public Object {
public:
    Choice(WMRecord& record, const forms::WindowObject& definition, const ChoiceData& data)
        : Object(record, definition)
        , data(data)
        , combo([this](const Rect& changed) {
            // A rectangle that isn't empty asks for a repaint and nothing else. An empty one
            // stores the choice and takes it as known, so a later follow() finds nothing to tell:
            // neither the action nor the mark in record.modified comes from here.
            if (!changed.empty())
                return repaint(this->record, changed);
            store_choice();
            known = this->combo.choice;
            redraw();
        })
    {
        combo.editable = data.edit_length > 0;
        combo.editor = EDFField({.length = data.edit_length}, "", EDFField::Caret::selects_all);
        // The value is a number into the items, so they go in before it.
        CMBSet(combo, data.items);
        CMBSet(combo, data.value);
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;
    CMBState* open_list() override { return combo.is_open() ? &combo : nullptr; }
    bool takes_text_at(Point at) const override
    {
        // The button's part belongs to the list: click() asks this same question to choose between
        // setting the caret and opening the list.
        return combo.editable && inside().holds(at) && !is_on_button(at);
    }
    void set_items(const std::vector<std::string>& items)
    {
        if (std::ranges::equal(items, combo.items, {}, {}, &PUItem::text))
            return;  // the person may be choosing one
        CMBSet(combo, items);
        redraw();
    }
    CMBState* choices() { return &combo; }

private:
    // The stored layout, fitted to the object's present place. What it leaves free at the left is
    // the room that paint() gives to the label.
    Rect inside() const { return AdjustRect(data.place, place); }
    Rect text_place() const { return inside().inset(forms::measure::field_margin, 0); }
    bool is_on_button(Point at) const { return forms::field_button(text_place()).holds(at); }
    int stored(int missing) const;
    void store_choice();
    void set_value(int value);
    WMResult follow();
    void end_letters() override
    {
        // A choice still waiting for its pause is told now; with `tells` at 0 there is nothing to
        // tell.
        if (tells)
            follow();
    }
    void wait_for_more();
    WMResult show_list();
    bool may_mend_refusal() const;
    WMResult click(const Event& event);
    WMResult key(const Event& event);
    void say_refused(const std::string& letters);
    void show_typing(const EDFAnswer& answer);
    WMResult type(const Event& event);
    forms::FieldLook look() const;

    const ChoiceData data;
    CMBState combo;
    int known = 0;                 // the choice that the program has heard of
    std::uint32_t tells = 0;       // ticks, when it hears of one that letters may still change; 0 = it has
    double scrolled = 0;           // the typed text, to the left
    std::string refused_letters;   // that can't be stored
    std::uint32_t flash_ends = 0;  // ticks, of a refused key; 0 = none
};

int Choice::stored(int missing) const
{
    // Must read the same width that store_choice() writes. With one byte, `missing` is cut to its
    // low eight bits too, so numbers up to 255 come through unchanged.
    return data.stored_bytes == 1
        ? read_value<std::uint8_t>(record, data.user_data, static_cast<std::uint8_t>(missing))
        : read_value<std::int32_t>(record, data.user_data, missing);
}

void Choice::store_choice()
{
    if (data.stored_bytes == 1)
        write_value(record, data.user_data, static_cast<std::uint8_t>(combo.choice));
    else
        write_value<std::int32_t>(record, data.user_data, combo.choice);
}

// For a choice that isn't news from the person: `known` follows at once and a waiting pause is
// dropped, so the action doesn't run. Whoever needs the action goes through follow(), which calls
// this first.
void Choice::set_value(int value)
{
    CMBSet(combo, value);
    known = value;
    tells = 0;
    scrolled = 0;
    store_choice();
    redraw();
}

// The program hears of what the person has chosen.
WMResult Choice::follow()
{
    tells = 0;
    // Letters can lead away and back: from a known 3 to 5 and again to 3 within the pause. The
    // program then hears nothing, as for it nothing has changed.
    if (combo.choice == known) {
        redraw();  // its text may have taken the place of a typed one
        return used;
    }
    // Stores before act(), so whatever the action starts finds the new choice in the user data and
    // in `known`.
    set_value(combo.choice);
    if (!has(forms::object_flag::not_modifying))
        record.modified |= 4;
    act(data.action, 0, combo.choice, 0);
    return used;
}

// Further letters may choose another: what follows a choice would take them.
void Choice::wait_for_more()
{
    constexpr std::uint32_t pause = 60;  // ticks
    // Each further letter starts the pause again: one at tick 100 sets 160, another at 130 sets
    // 190, and the idle message tells the program at 190. The data are stored right away; only the
    // action and the mark in record.modified wait.
    tells = platform::ticks() + pause;
    store_choice();
    redraw();
}

WMResult Choice::show_list()
{
    combo.open(inside(), whole_content(record));
    return used;
}

// In words, which may pass the object's place.
void Choice::say_refused(const std::string& letters)
{
    // The new letters are in place before the comparison decides on the repaint, so the same
    // refusal twice doesn't draw the whole content again. All of it is drawn because the words may
    // also have to vanish outside this object.
    if (std::exchange(refused_letters, letters) != letters)
        repaint(record, whole_content(record));
}

void Choice::show_typing(const EDFAnswer& answer)
{
    constexpr std::uint32_t flash = 15;  // ticks
    say_refused(answer.letters);
    // Any answer but `taken` marks the field for 15 ticks, and a key that is taken ends the mark
    // early. Otherwise the idle message takes it away.
    flash_ends = answer.kind == EDFAnswer::taken ? 0 : platform::ticks() + flash;
    if (combo.editor.modified() && !has(forms::object_flag::not_modifying))
        record.modified |= 4;
    // look() starts from the scroll kept here and moves it as the caret needs. Keeping the result
    // lets the next look go on from there rather than from an older position.
    scrolled = look().scrolled;
    redraw();
}

// A refused field holds the caret, but another way to go on may be what it needs. Where leaving it has asked
// something, that comes first.
bool Choice::may_mend_refusal() const
{
    return has(forms::object_flag::not_modifying) && !combo.editable
        && platform::front_window() == record.window.get();
}

WMResult Choice::click(const Event& event)
{
    // An open list gets the event before all else, even one outside this object's place. If it
    // closes without another choice, follow() sees that and just redraws.
    if (combo.is_open())
        return CMBClick(combo, event) == CMBAnswer::unused ? unused : follow();
    const bool presses = event.kind == EventKind::mouse_down;
    // A press counts inside the box alone. Other mouse events go on for an editable box wherever
    // they happen, as a selection may be dragged past its edge.
    if (presses ? !inside().holds(event.at) : !combo.editable)
        return unused;
    // If the keyboard's place can't be had, say because a refused field holds it, the click ends
    // here. It still counts as used, so no other object gets it.
    if (presses && has(forms::object_flag::takes_keys) && !has_focus() && !WM_Focus(nullptr, &record, id)
        && !may_mend_refusal())
        return used;
    if (presses && !takes_text_at(event.at))
        return show_list();
    if (combo.editor.click(event, letter_at(look(), event.at.x)))
        show_typing({});
    return used;
}

static WMResult after(const Event& event, WMResult otherwise)
{
    return event.key == Key::tab     ? to_next_object
        : event.key == Key::back_tab ? to_previous_object
                                     : otherwise;
}

// Into the box; the arrow opens the list.
WMResult Choice::type(const Event& event)
{
    if (event.key == Key::down)
        return show_list();
    const EDFAnswer answer = combo.editor.key(event);
    if (answer.kind == EDFAnswer::not_a_key)
        return after(event, unused);
    show_typing(answer);
    return used;
}

WMResult Choice::key(const Event& event)
{
    // An open list takes keys without the focus; a closed box needs it.
    if (!has_focus() && !combo.is_open())
        return unused;
    if (combo.editable && !combo.is_open())
        return type(event);
    const bool steps = !combo.is_open() && (event.key == Key::down || event.key == Key::up);
    // A character event without text counts as a command too, and so doesn't seek an item.
    const bool is_command = event.modifiers & platform::modifier::command || event.text.empty();
    const bool seeks
        = !combo.is_open() && (event.key == Key::backspace || (event.key == Key::character && !is_command));
    // Any key but a further letter or backspace ends the waiting, so the pending choice is told
    // before that key has its effect. With Tab, for instance, the action runs before the focus
    // moves on.
    if (tells && !seeks) {
        follow();
        if (!has_focus())  // what was chosen has taken it elsewhere
            return used;
    }
    // Stands below the telling of a pending choice, so that a command meant for others already
    // finds it told.
    if (event.key == Key::character && event.modifiers & platform::modifier::command)
        return unused;
    const CMBAnswer answer = CMBKey(combo, event);
    // CMBKey() comes first because a space may belong to the letters being typed. One that it has
    // no use for opens the list, as do F4 and an arrow with the option key.
    if (answer == CMBAnswer::unused
        && (event.text == " " || event.key == Key::f4
            || (steps && event.modifiers & platform::modifier::option)))
        return show_list();
    if (steps)
        combo.step(event.key == Key::down ? 1 : -1);
    // Letters wait for more of their kind, while an arrow or a choice in the open list is told at
    // once.
    const bool taken = steps || answer != CMBAnswer::unused;
    if (taken && seeks)
        wait_for_more();
    else if (taken)
        follow();
    // Tab moves on even where the list has taken it.
    return after(event, taken ? used : unused);
}

WMResult Choice::receive(const Message& message)
{
    const int value = static_cast<int>(message.data);
    switch (message.kind) {
    case WMMessage::open: {
        // A stored 0 stands for no choice, so the value of the definition takes its place: a
        // stored 2 wins over a defined 1, a stored 0 gives 1.
        const int kept = stored(0);  // fresh data say nothing yet
        set_value(kept ? kept : data.value);
        return unused;
    }
    case WMMessage::click:
        return click(message.event());
    case WMMessage::wheel:
        return combo.turn_wheel(message.event()) ? used : unused;
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(message.event());
    case WMMessage::idle:
        CMBIdle(combo);
        // Once the focus is gone no further letters can come, so the rest of the pause isn't
        // waited for.
        if (tells && (platform::ticks() >= tells || !has_focus()))
            follow();
        if (flash_ends && platform::ticks() >= flash_ends) {
            flash_ends = 0;
            redraw();
        }
        return unused;
    case WMMessage::accept:
        if (combo.editable)  // the text to come back to
            combo.editor
                = EDFField({.length = data.edit_length}, combo.editor.text(), EDFField::Caret::selects_all);
        return takes_focus;
    case WMMessage::undo:
    case WMMessage::cut:
    case WMMessage::copy:
    case WMMessage::paste:
    case WMMessage::clear: {
        // With its list open, or without text to edit, the box leaves these commands to others.
        if (!combo.editable || combo.is_open())
            return unused;
        const EDFAnswer answer = combo.editor.edit(static_cast<int>(message.kind));
        if (answer.kind == EDFAnswer::not_a_key)
            return unused;
        show_typing(answer);
        return used;
    }
    case WMMessage::end_accept:
        say_refused({});
        [[fallthrough]];
    case WMMessage::activate:
    case WMMessage::resize:
    case WMMessage::hide:
    case WMMessage::enable:
    case WMMessage::close:
        combo.close();
        return unused;
    case WMMessage::hilite:
        // Bit 0 stands for item 1: data of 5, binary 101, hilites items 1 and 3 and clears the
        // rest up to 32. Items after that stay as they are.
        for (int item = 1; item <= 32; ++item)
            PUHilite(combo, item, message.data >> (item - 1) & 1);
        return unused;
    // Repeating the known value is ignored while letters or the open list are choosing: with 3
    // known and 5 pending, a 3 changes nothing, but a 4 replaces the 5. With the flag, the stored
    // data are read instead and the value merely stands in for missing ones.
    case WMMessage::set:
    case WMMessage::select:
        // Else letters go on choosing another.
        if ((!tells && !combo.is_open()) || value != known || message.flagged)
            set_value(message.flagged ? stored(value) : value);
        return unused;
    default:
        return unused;
    }
}

forms::FieldLook Choice::look() const
{
    forms::FieldLook field;
    field.place = text_place();
    field.text = CMBGet(combo);
    field.button = forms::FieldButton::choose;
    field.focused = shows_focus();
    field.locked = !enabled();
    field.refused = flash_ends || !refused_letters.empty();
    field.label = data.title;
    if (combo.editable && field.focused) {
        show_editor(field, combo.editor);
        // The kept scroll goes in first, as the position that scroll_to_caret() finds in the field
        // it is given.
        field.scrolled = scrolled;
        field.scrolled = scroll_to_caret(field);
    }
    return field;
}

void Choice::paint(platform::Painter& painter)
{
    const forms::FieldLook field = look();
    const int room = inside().left - place.left;
    if (room > 0)
        forms::paint_label(
            painter, place.left, field.place, data.title, room, forms::LabelState::plain, false);
    forms::paint_field(painter, field);
    if (field.edited)
        record.window->set_caret(inside());
    if (!refused_letters.empty())
        forms::paint_refusal(painter, field, refused_letters + " non ammesso", place.right - inside().right,
            whole_content(record));
}

}

// The items of submenus come after all others, which so keep their numbers.
static Result load_items(std::int32_t number, int father, int level, std::vector<PUItem>& items)
{
    constexpr int deepest = 4;
    // The outermost menu is level 1, so four levels load. This also ends the walk through a menu
    // that names itself as its submenu.
    if (level > deepest)
        return outside_range;
    forms::StoredMenu menu;
    if (const Result loaded = forms::load(::id("MENU"), number, forms::read_menu, menu); loaded < 0)
        return loaded;
    // `father` counts from 1, and 0 means none. An item without text of its own takes the title of
    // the menu it opens.
    if (father && items[static_cast<std::size_t>(father) - 1].text.empty())
        items[static_cast<std::size_t>(father) - 1].text = menu.title;
    // All items of this menu are added before any submenu is loaded. With three items of which the
    // second opens a menu of two, these get 1 to 3, and those 4 and 5 with father 2.
    const int before = static_cast<int>(items.size());
    for (const auto& item : menu.items)
        items.push_back({.text = item.title,
            .father = father,
            .submenu = item.submenu != 0,
            .enabled = item.submenu || !item.title.empty()});
    int at = before;
    for (const auto& item : menu.items) {
        ++at;
        if (!item.submenu)
            continue;
        if (const Result loaded = load_items(item.submenu, at, level + 1, items); loaded < 0)
            return loaded;
    }
    return 0;
}

std::unique_ptr<Object> make_popup(
    WMRecord& record, const forms::WindowObject& definition, const forms::PopupData& data)
{
    ChoiceData choice {data.place, data.title, {}, data.value, 0, data.user_data, 1, data.action};
    if (data.menu) {
        // A menu that fails to load is reported, but the object is made all the same, with the
        // items read until then.
        if (const Result loaded = load_items(data.menu, 0, 1, choice.items); loaded < 0)
            Kt2Err(loaded, definition.id, "menu " + std::to_string(data.menu), 0);
    }
    return std::make_unique<Choice>(record, definition, choice);
}

std::unique_ptr<Object> make_combo(
    WMRecord& record, const forms::WindowObject& definition, const forms::ComboData& data)
{
    // Starts with value 0, nothing chosen, and stores 32 bits where a pop-up button stores one
    // byte. It has no action.
    ChoiceData choice {
        data.place, data.title, {}, 0, data.edit_length, data.user_data, 4, forms::Action::none};
    if (data.list)
        for (const std::string& text : forms::common_list(data.list))
            choice.items.push_back({.text = text});
    return std::make_unique<Choice>(record, definition, choice);
}

}

void WMSetPopup(WMRecord* record, Code object, const std::vector<std::string>& items)
{
    if (auto* choice = windows::find_object<windows::Choice>(record, object))
        choice->set_items(items);
}

// The answer points into the object itself, so it must not be kept longer than the object lives.
CMBState* object_choices(WMRecord* record, Code object)
{
    auto* choice = windows::find_object<windows::Choice>(record, object);
    return choice ? choice->choices() : nullptr;
}
