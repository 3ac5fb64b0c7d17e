/*
 * Edits a text of several lines in a window. An EDFField holds the text and the caret; the broken
 * lines and the scroll position are worked out from it and go stale with each change, until
 * show_caret computes them again. Keys, paste and undo therefore end in answer, which marks the
 * window as modified and calls show_caret, while set_text calls it directly. Inside, the text is
 * in the program's characters; it becomes UTF-8 for measuring, painting and callers.
 */
#include "kt4/windows/text_area.h"

#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/forms/look.h"
#include "kt4/forms/scroll.h"
#include "kt4/windows/record.h"

#include <algorithm>

namespace windows {

namespace {

using platform::Event;
using platform::Key;
namespace measure = forms::measure;

class TextArea final : public Object {
public:
    TextArea(WMRecord& record, const forms::WindowObject& definition, const forms::TextData& data)
        : Object(record, definition)
        , title(data.text)
        , most(static_cast<std::size_t>(data.user_length))
    {
        // Gives the editor its length, which needs most to be set already.
        set_text({});
    }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;
    bool takes_text_at(Point at) const override { return inside().holds(at); }
    // Asks for five lines, whatever the width.
    int height_in(int) const override { return 5 * forms::measure::line; }

    std::string text() const { return to_utf8(editor.text()); }
    // A longer one than can be typed stays whole.
    void set_text(std::string_view utf8)
    {
        const std::string stored = from_utf8(utf8);
        // Only grows: with room for 100, a stored text of 150 raises it to 150, and it stays there
        // when a shorter text follows.
        most = std::max(most, stored.size());
        editor = EDFField({.length = static_cast<int>(most)}, stored, EDFField::Caret::at_end);
        // Belongs to the former text; undo must not bring it into this one.
        taken_back.clear();
        show_caret();
    }
    // Stops only what the person does; set_text still works.
    void lock() { locked = true; }

private:
    // Letters of the text, without the blank or line end at which it broke.
    struct Line {
        // Offsets into the editor's text; end lies just past the last letter.
        std::size_t begin = 0;
        std::size_t end = 0;
    };

    Rect inside() const
    {
        // The strip left free on the right is where break_lines puts the scroll bar.
        return {place.top + 4, place.left + 8, place.bottom - 4, place.right - measure::scroll_bar};
    }
    std::string utf8(std::size_t begin, std::size_t end) const
    {
        return to_utf8(editor.text().substr(begin, end - begin));
    }
    bool fits(std::size_t begin, std::size_t end) const
    {
        return forms::text_width(utf8(begin, end), forms::TextRole::value) < inside().width();
    }
    Line line_from(std::size_t begin) const;
    void break_lines();
    int caret_line() const;
    forms::FieldLook look_of(int line) const;
    std::size_t letter_at(int line, int x) const;
    void show_caret();
    bool refuses_change();
    void put(std::string_view characters);
    bool move(const Event& event);
    WMResult answer(const EDFAnswer& done);
    bool take_back();
    WMResult undo();
    WMResult key(const Event& event);
    WMResult click(const Event& event);

    const std::string title;
    // In the program's characters, which is why put compares it with the text before any
    // conversion.
    std::size_t most;
    bool locked = false;
    EDFField editor;
    // What take_back removed, until undo puts it in again.
    std::string taken_back;
    std::string refused_letters;  // that can't be stored
    std::vector<Line> lines;
    forms::Scroll scroll;
};

// ---- Lines

TextArea::Line TextArea::line_from(std::size_t begin) const
{
    // Goes on word by word while the line still fits. If "uno due" fits but "uno due tre" doesn't,
    // end goes from 3 to 7 and stays there, and the line is 0 to 7.
    const std::string& text = editor.text();
    // Without a further line end, find answers npos and the min makes it the end of the text.
    const std::size_t last = std::min(text.find('\n', begin), text.size());
    std::size_t end = begin;
    while (end < last) {
        const std::size_t word = std::min(text.find(' ', end + 1), last);
        if (!fits(begin, word))
            break;
        end = word;
    }
    // The second case is an empty line, where nothing was there to be fitted.
    if (end > begin || end == last)
        return {begin, end};
    // Takes one letter even if that doesn't fit, so that break_lines always gets on.
    for (++end; end < last && fits(begin, end + 1);)  // one word that is longer than the line
        ++end;
    return {begin, end};
}

// There is always at least one line, even for an empty text, and caret_line and look_of count on
// that. A text that ends in a line end gets an empty last line, on which the caret can stand.
void TextArea::break_lines()
{
    const std::string& text = editor.text();
    lines.clear();
    for (std::size_t begin = 0;;) {
        const Line line = lines.emplace_back(line_from(begin));
        if (line.end == text.size())
            break;
        // Skips the one blank or line end at the break. Inside a word that was too long there is
        // none, and the next line begins right at the end of this one.
        begin = line.end + (text[line.end] == ' ' || text[line.end] == '\n');
    }
    const Rect room = inside();
    scroll.set({room.top, room.right, room.bottom, place.right},
        std::max(1, room.height() / measure::figure_row), static_cast<int>(lines.size()));
}

int TextArea::caret_line() const
{
    // The last line that begins at or before the caret: with lines from 0 and 8, caret 7 is on the
    // first and 8 on the second. The first line begins at 0, so the answer is never -1.
    return static_cast<int>(std::ranges::upper_bound(lines, editor.caret(), {}, &Line::begin) - lines.begin())
        - 1;
}

// Describes one line as if it were a field of its own, so that the drawing and measuring of fields
// serve here too. The number must be one of lines; a line that is scrolled away gets a place
// outside the area.
forms::FieldLook TextArea::look_of(int number) const
{
    const Line line = lines[static_cast<std::size_t>(number)];
    // Counted in UTF-8 bytes, as look.text is. Offsets on other lines are clamped to this one's
    // ends, so a selection over three lines covers the middle one whole.
    const auto bytes_to
        = [&](std::size_t at) { return utf8(line.begin, std::clamp(at, line.begin, line.end)).size(); };
    forms::FieldLook look;
    look.place = inside();
    look.place.top += (number - scroll.first()) * measure::figure_row;
    look.place.bottom = look.place.top + measure::figure_row;
    look.frame = forms::FieldFrame::none;
    look.text = utf8(line.begin, line.end);
    look.edited = true;
    look.focused = shows_focus() && number == caret_line();
    look.caret = bytes_to(editor.caret());
    look.selected_from = bytes_to(editor.selected_from());
    look.selected_to = bytes_to(editor.selected_to());
    return look;
}

std::size_t TextArea::letter_at(int line, int x) const
{
    // Above the first or below the last line, the nearest one counts.
    line = std::clamp(line, 0, static_cast<int>(lines.size()) - 1);
    return lines[static_cast<std::size_t>(line)].begin + forms::letter_at(look_of(line), x);
}

void TextArea::show_caret()
{
    // Without a place there is no width to break at. The messages open and resize come here again
    // once there is one.
    if (place.empty())
        return;
    break_lines();
    scroll.show(caret_line());
    redraw();
}

void TextArea::paint(platform::Painter& painter)
{
    // The frame goes first with no text of its own, the visible lines over it, and the refusal
    // last, at the caret's line.
    forms::FieldLook box;
    box.place = place.inset(measure::field_margin, 0);
    box.label = title;
    box.focused = shows_focus();
    box.locked = locked;
    forms::paint_field(painter, box);
    for (int line = scroll.first(); line < std::min<int>(scroll.first() + scroll.shown(), std::ssize(lines));
         ++line)
        forms::paint_field(painter, look_of(line));
    forms::paint_scroll_bar(painter, scroll.thumb());
    if (!refused_letters.empty())
        forms::paint_refusal(painter, look_of(caret_line()), refused_letters + " non ammesso", 0, inside());
}

// ---- Keys and clicks

// A text that is only read can be gone through and copied.
bool TextArea::refuses_change()
{
    if (locked)
        platform::beep();
    return locked;
}

// What a field wouldn't take: line ends.
void TextArea::put(std::string_view characters)
{
    // Works on a copy, so a text that would get too long leaves everything as it was. A selection
    // is replaced by the characters and makes room for them.
    std::string text = editor.text();
    const std::size_t from = editor.selected_from();
    text.replace(from, editor.selected_to() - from, characters);
    if (text.size() > most)
        return platform::beep();
    editor.set(text, EDFField::Caret::at_end);
    // The field may hold fewer characters than it was given; the difference is typed as blanks at
    // the end. If two are missing, two are typed.
    for (std::size_t blanks = text.size() - editor.text().size(); blanks > 0; --blanks)  // more may follow
        editor.key({.kind = platform::EventKind::key, .key = Key::character, .text = " "});
    // The caret goes just behind what was put in, not to the end of the text.
    editor.select(from + characters.size(), from + characters.size());
    // By this answer sees that the window's record has to be marked.
    editor.set_modified(true);
}

bool TextArea::move(const Event& event)
{
    const int line = caret_line();
    // Measured anew for each key, so the caret keeps to the column where it stands, not to the one
    // where a row of moves began.
    const int x = forms::caret_place(look_of(line)).left;
    const int page = event.key == Key::page_up || event.key == Key::page_down ? scroll.shown() : 1;
    std::size_t to = 0;
    if (event.key == Key::up || event.key == Key::page_up)
        to = letter_at(line - page, x);
    else if (event.key == Key::down || event.key == Key::page_down)
        to = letter_at(line + page, x);
    else if ((event.key == Key::home || event.key == Key::end)
        && !(event.modifiers & platform::modifier::command))
        to = event.key == Key::home ? lines[static_cast<std::size_t>(line)].begin
                                    : lines[static_cast<std::size_t>(line)].end;
    else
        return false;
    // Shift keeps the anchor and so stretches the selection; without it both ends fall together.
    editor.select(event.modifiers & platform::modifier::shift ? editor.anchor() : to, to);
    return true;
}

// The common end of whatever the person does. A key the editor doesn't know goes back unused;
// other refusals beep. The refused letters are replaced each time, so a notice about them goes
// with the next thing done.
WMResult TextArea::answer(const EDFAnswer& done)
{
    if (done.kind == EDFAnswer::not_a_key)
        return unused;
    if (done.kind != EDFAnswer::taken)
        platform::beep();
    refused_letters = done.letters;
    if (editor.modified())
        record.modified |= 1;
    show_caret();
    return used;
}

// All that was typed goes at once, and who types on adds to what stood there. False: there was nothing.
bool TextArea::take_back()
{
    // Read before the undo, which replaces it, but kept only if the undo did something.
    const std::string typed = editor.text();
    if (editor.edit(field_edit::undo).kind != EDFAnswer::taken)
        return false;
    editor.select(editor.text().size(), editor.text().size());
    taken_back = typed;
    return true;
}

// The next time it comes back.
WMResult TextArea::undo()
{
    if (!take_back()) {
        if (taken_back.empty())
            return unused;
        // The whole text is replaced, as taken_back was a whole text. The exchange empties it, so
        // it comes back once.
        editor.select_all();
        put(std::exchange(taken_back, {}));
    }
    return answer({});
}

WMResult TextArea::key(const Event& event)
{
    if (!has_focus())
        return unused;
    if (event.key == Key::backspace && event.modifiers & platform::modifier::shift) {
        Event letter = event;  // the whole text is too much for who still holds it from a capital
        letter.modifiers &= ~platform::modifier::shift;
        // Only shift was removed, so this goes one level deep; command, if held, still counts.
        return key(letter);
    }
    const bool types = event.key == Key::character && !(event.modifiers & platform::modifier::command);
    const bool writes = types || event.key == Key::enter || event.key == Key::keypad_enter
        || event.key == Key::backspace || event.key == Key::remove;
    // A locked area uses the key up with a beep. Moving and selecting go on below.
    if (writes && refuses_change())
        return used;
    if (event.key == Key::backspace && event.modifiers & platform::modifier::command)
        return answer({take_back() ? EDFAnswer::taken : EDFAnswer::nothing_to_delete});
    if ((event.key == Key::enter || event.key == Key::keypad_enter) && !event.modifiers)
        put("\n");
    else if (!move(event))
        return answer(editor.key(event));
    return answer({});
}

WMResult TextArea::click(const Event& event)
{
    const bool presses = event.kind == platform::EventKind::mouse_down;
    if (presses && !has_focus() && !WM_Focus(nullptr, &record, 0))
        return used;
    const int line = scroll.first() + (event.at.y - inside().top) / measure::figure_row;
    // The scroll bar is asked first; only a click it doesn't want reaches the text.
    if (!scroll.click(event) && !editor.click(event, letter_at(line, event.at.x)))
        return unused;
    redraw();
    return presses ? takes_focus : used;
}

WMResult TextArea::receive(const Message& message)
{
    switch (message.kind) {
    case WMMessage::open:
    case WMMessage::resize:
        show_caret();
        return unused;
    case WMMessage::accept:
        return takes_focus;
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(message.event());
    case WMMessage::click:
        return click(message.event());
    case WMMessage::wheel:
        if (scroll.move_by(-message.event().value))
            redraw();
        // Used even at the end of the text, where nothing moves.
        return used;
    case WMMessage::paste: {
        if (refuses_change())
            return used;
        EDFAnswer done;
        // Letters that the program's characters lack are collected in done, and answer has them
        // shown at the caret.
        std::string pasted = from_utf8(with_known_signs(platform::clipboard_text()), &done.letters);
        // Of a line end made of two signs only the '\n' stays, and put takes that one.
        std::erase(pasted, '\r');
        std::ranges::replace(pasted, '\t', ' ');
        put(pasted);
        return answer(done);
    }
    case WMMessage::undo:
        return refuses_change() ? used : undo();
    case WMMessage::cut:
    case WMMessage::clear:
        if (refuses_change())
            return used;
        [[fallthrough]];
    case WMMessage::copy:
        // The message's number is passed on as the editor's command, so for cut, clear and copy
        // the two sets of numbers must agree.
        return answer(editor.edit(static_cast<int>(message.kind)));
    default:
        return unused;
    }
}

}

std::unique_ptr<Object> make_text_area(
    WMRecord& record, const forms::WindowObject& definition, const forms::TextData& data)
{
    return std::make_unique<TextArea>(record, definition, data);
}

}

// An object that doesn't exist or is of another class is passed over here and when locking;
// reading one gives an empty text.
void WMSetAreaText(WMRecord* record, Code object, std::string_view text)
{
    if (auto* area = windows::find_object<windows::TextArea>(record, object))
        area->set_text(text);
}

std::string WMGetAreaText(WMRecord* record, Code object)
{
    const auto* area = windows::find_object<windows::TextArea>(record, object);
    return area ? area->text() : std::string();
}

void WMLockArea(WMRecord* record, Code object)
{
    if (auto* area = windows::find_object<windows::TextArea>(record, object))
        area->lock();
}
