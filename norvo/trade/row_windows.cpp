/*
 * Asks in small windows for a row's description, its surface or a receipt's key, and converts a
 * description between lines and one running text. Both description windows work on a copy and hand
 * it back only when they were confirmed. The one for free text shows what as_text makes of the
 * lines, and change_text breaks the typed text again and finds for each line where it is printed.
 * So break_into_lines and as_text have to agree on line_length and on how a break is read.
 */
#include "norvo/trade/row_windows.h"

#include "common/cards.h"
#include "kt4/base/text.h"
#include "kt4/forms/form_rows.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/text_area.h"
#include "norvo/cards/dialog.h"
#include "norvo/prints/panel.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"
#include "panels/DESC.h"
#include "panels/DESL.h"
#include "panels/FASC.h"
#include "panels/SAMU.h"
#include "rules/settings.h"

namespace norvo {

static constexpr std::size_t most_lines = 15;
// Measured on what from_utf8 gives, not on the UTF-8 text, so both directions convert before they
// count.
static constexpr std::size_t line_length = 40;
// The index is the number of the bit in printed_on: PRFT, at index 2, goes with 0x4, the invoice.
// The buttons from first_place_button on follow the same order, so none of the three can be
// reordered alone.
static constexpr Code place_fields[] = {id("PROR"), id("PRDT"), id("PRFT"), id("PRLI")};  // bit by bit

// ---- Line by line

namespace {

class LinesWindow final : public FormDialog {
public:
    LinesWindow(const Description& before, std::uint32_t offered)
        : lines(before)
        , before(before)
        , offered(offered)
    {
    }

    Description lines;

private:
    static constexpr int first_place_button = 3;

    FormValues row(std::size_t line) const
    {
        Kt2Image image;
        // The form counts its rows from one, the description from zero.
        ignore(FMKt2SingleRowImage(*form, static_cast<int>(line) + 1, image), "the form has so many rows");
        return FormValues(image);
    }

    // Whoever types at once adds a line, and replaces none.
    void load() override
    {
        constexpr std::size_t fields_of_line = 1 + std::size(place_fields);
        // Must come before the resize, which hides how many lines there were. Each row has five
        // fields, so with 3 lines the caret starts in field 16, the first of the fourth row. A
        // full description keeps the default field.
        if (lines.size() < most_lines)
            first_field = static_cast<int>(lines.size() * fields_of_line) + 1;
        lines.resize(most_lines);
        for (std::size_t place = 0; place < std::size(place_fields); ++place) {
            const std::uint32_t bit = 1u << place;
            ignore(FMSetOpt(*form, place_fields[place], forms::field_flag::not_editable, !(offered & bit)),
                "it is there");
            for (std::size_t line = 0; line < most_lines; ++line)
                row(line).set_number(place_fields[place], lines[line].printed & offered & bit ? yes : no);
        }
        for (std::size_t line = 0; line < most_lines; ++line)
            row(line).set_text(id("TEXT"), lines[line].text);
        // The 3 keeps the first two buttons enabled, and the places follow from the third on:
        // order and picking list, 0x9, give 0x27, buttons 1, 2, 3 and 6.
        WMEnableButtons(record, id("buts"), offered << (first_place_button - 1) | 3);
    }

    // Turns one place round on all the lines, each by itself: a line that had it loses it, and the
    // others get it. The caret is noted before the focus leaves the field, so that it can go back
    // there.
    void used(Code, int button) override
    {
        const int caret = FMActiveField(*form);
        if (!WM_Focus(window, record, 0))  // what is being typed counts
            return;
        const Code field = place_fields[button - first_place_button];
        for (std::size_t line = 0; line < most_lines; ++line)
            row(line).set_number(field, row(line).number(field) == yes ? no : yes);
        FMRedraw(*form);
        WM_Focus(window, record, id("FM01"), caret);
    }

    bool store() override
    {
        for (std::size_t line = 0; line < most_lines; ++line) {
            lines[line] = {row(line).text(id("TEXT")), 0};
            for (std::size_t place = 0; place < std::size(place_fields); ++place)
                lines[line].printed |= row(line).number(place_fields[place]) == yes ? 1u << place : 0;
        }
        // Whoever empties the last line drops it; one that was empty is a space that stays.
        const auto is_space
            = [&](std::size_t line) { return line < before.size() && before[line].text.empty(); };
        // Goes from the end and stops at the first line that has text or was blank before at the
        // same position. Blank lines between others are never reached.
        while (!lines.empty() && lines.back().text.empty() && !is_space(lines.size() - 1))
            lines.pop_back();
        return true;
    }

    const Description& before;
    const std::uint32_t offered;
};

}

std::optional<Description> ask_description_lines(const Description& lines, std::uint32_t offered)
{
    LinesWindow window(lines, offered);
    return window.run(DESC::window, MGetString(id("RADE"))) ? std::optional(window.lines) : std::nullopt;
}

// ---- As one text

Description break_into_lines(std::string_view text, std::uint32_t printed)
{
    const std::string stored = from_utf8(text);
    Description lines;
    for (std::string_view rest = stored; !rest.empty();) {
        std::size_t length = std::min({rest.find('\n'), rest.size(), line_length});
        const bool in_word = length < rest.size() && rest[length] != '\n';
        // Looks one letter beyond the line, so that a word ending exactly at the 40th stays whole.
        // Without a blank the word is cut at 40; a blank at the very start doesn't count, as it
        // would only give an empty line.
        if (const std::size_t blank = rest.substr(0, length + 1).rfind(' ');
            in_word && blank != rest.npos && blank > 0)
            length = blank;
        lines.push_back({to_utf8(trim_end(rest.substr(0, length))), printed});
        rest.remove_prefix(length);
        // Takes away just the one blank or newline at which the line ended. Further newlines give
        // blank lines, and further blanks begin the next line.
        rest.remove_prefix(rest.starts_with(' ') || rest.starts_with('\n'));
    }
    while (!lines.empty() && lines.back().text.empty())
        lines.pop_back();
    return lines;
}

// Whether the text went on from one line to the next because the next word had no room there.
static bool goes_on(std::string_view line, std::string_view next)
{
    const std::size_t word = next.find_first_not_of(' ');
    return !line.empty() && word != next.npos
        && line.size() + 1 + std::min(next.find(' ', word), next.size()) > line_length;
}

// A word longer than a line goes on without a gap. Broken anew it has the same lines.
std::string as_text(const Description& lines)
{
    std::string text;
    std::string before;
    for (const DescriptionLine& one : lines) {
        const std::string line = from_utf8(one.text);
        const bool is_cut = before.size() == line_length && before.find(' ') == before.npos;
        if (&one != lines.data())
            text += !goes_on(before, line) ? "\n" : is_cut ? "" : " ";
        text += line;
        before = line;
    }
    return to_utf8(text);
}

// Unchanged text returns the lines untouched, each with its own places. Otherwise a line is
// recognised by its text, and of several equal ones the first counts. With A on orders and B on
// invoices, typing X between them prints X on orders too, and B still on invoices.
Description change_text(const Description& before, std::string_view text)
{
    if (text == as_text(before))
        return before;
    std::uint32_t printed = before.empty() ? printed_on::all : before.front().printed;
    Description spaces;  // at its end, which stay
    // break_into_lines drops blank lines at the end, so they are set aside first, one for each
    // newline that the text still ends with. If A with two blank lines after it becomes B with one
    // newline, one blank line stays.
    for (auto last = before.rbegin(); last != before.rend() && last->text.empty() && text.ends_with('\n');
         ++last) {
        spaces.push_back(*last);
        text.remove_suffix(1);
    }
    Description lines = break_into_lines(text, printed);
    for (DescriptionLine& line : lines) {
        const auto same = std::ranges::find(before, line.text, &DescriptionLine::text);
        line.printed = printed = same != before.end() ? same->printed : printed;
    }
    // They were gathered from the last to the first, hence the reverse order here.
    lines.insert(lines.end(), spaces.rbegin(), spaces.rend());
    return lines;
}

namespace {

class TextWindow final : public Dialog {
public:
    TextWindow(const Description& before, std::uint32_t offered)
        : before(before)
        , offered(offered)
        , printed_before(offered & (before.empty() ? printed_on::all : before[0].printed))
    {
    }

    Description lines;

private:
    static constexpr Code text_object = id("DATA");
    static constexpr Code places_object = id("FLAG");

    void opened() override
    {
        WMSetAreaText(record, text_object, as_text(before));
        WMSetValue(record, places_object, printed);
        WMEnableButtons(record, places_object, offered);
        WM_Focus(window, record, text_object);
    }

    bool may_close() override { return !WMGetModified(record) || may_drop_changes(); }

    void pressed(Code object, int button, bool) override
    {
        if (object == places_object)
            printed ^= 1u << (button - 1);
        else if (button == 1 ? store() : may_close())
            set_close_request(record, button == 1 ? 1 : -1);
    }

    bool store()
    {
        lines = change_text(before, WMGetAreaText(record, text_object));
        // The window has one set of places for the whole text. Only if it differs from the set at
        // opening does every line take it; a place switched on and off again leaves each line its
        // own.
        for (DescriptionLine& line : lines)
            if (printed != printed_before)
                line.printed = printed;
        // The text may break into more lines than a description holds. The window then stays open
        // with what was typed.
        if (lines.size() > most_lines)
            formalert(refusal::description_too_long);
        return lines.size() <= most_lines;
    }

    const Description& before;
    const std::uint32_t offered;
    const std::uint32_t printed_before;
    // Initialised from printed_before, so it has to be declared after it.
    std::uint32_t printed = printed_before;
};

}

std::optional<Description> ask_free_description(const Description& lines, std::uint32_t offered)
{
    TextWindow window(lines, offered);
    return window.run(DESL::window, MGetString(id("RADL"))) ? std::optional(window.lines) : std::nullopt;
}

// ---- Figures

namespace {

class SurfaceWindow final : public Panel<SAMU::Options> {
    void rules() override
    {
        // Only a new base or height works the area out again, so an area typed afterwards stays
        // until one of them changes. A base of 2 and a height of 1,5 give 3.
        if (changed(options.base) || changed(options.height))
            options.area = options.base.times(options.height, ::rules::settings().quantity_decimals);
    }
};

class ReceiptWindow final : public Panel<FASC::Options> {
    void start() override { options.day = today(); }
};

}

// Without anybody to ask, the answer is the same as for a cancelled window, and none is opened.
std::optional<Surface> ask_surface()
{
    SurfaceWindow window;
    if (unattended() || !window.ask())
        return std::nullopt;
    return Surface {window.options.base, window.options.height, window.options.area};
}

std::optional<ReceiptKey> ask_receipt()
{
    ReceiptWindow window;
    if (!window.ask())
        return std::nullopt;
    return ReceiptKey {window.options.number, window.options.day, window.options.till};
}

}
