/*
 * Lays out and draws UTF-8 text with the font and ink of the current port. Boxed text is first cut
 * into lines, then placed by the font's measures and drawn line by line at a baseline. Flowing
 * text is walked several times for each line, to find its end, its height and then to draw it; its
 * commands change the port's font on each walk, so the font is set back in between. Clip and font
 * are put back after drawing, except that a squeezed font stays until WPU_EndBestShrink().
 */
#include "kt4/platform/text_box.h"

#include "kt4/base/locale.h"
#include "kt4/base/text.h"
#include "kt4/platform/shapes.h"

#include <algorithm>
#include <cmath>
#include <utility>

using platform::draw;
using platform::Painter;
using platform::port;
using platform::TextMetrics;

// ---- Lines

namespace platform {

// Bytes of the form 10xxxxxx continue a letter and are passed over: in "éa", with two bytes for
// the first letter, 0 leads to 2 and 2 to 3. At the end of the text the answer is its size.
std::size_t after_letter(std::string_view text, std::size_t at)
{
    ++at;
    while (at < text.size() && (text[at] & 0xC0) == 0x80)
        ++at;
    return std::min(at, text.size());
}

static std::size_t letters_that_fit(std::string_view text, const Font& font, double width)
{
    std::size_t end = after_letter(text, 0);  // at least one, or the text would never end
    while (end < text.size() && TextMetrics::width(text.substr(0, after_letter(text, end)), font) <= width)
        end = after_letter(text, end);
    return end;
}

// Gives at least one line, even for an empty text, and a line end at the very end adds an empty
// one. The lines are views into `text`, which has to outlive them.
std::vector<std::string_view> text_lines(std::string_view text, const Font& font, double width)
{
    std::vector<std::string_view> lines;
    while (true) {
        const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
        std::size_t take = end;
        std::size_t skip = 1;  // the line end, or the blank
        if (width > 0 && TextMetrics::width(text.substr(0, end), font) > width) {
            take = 0;
            // The last blank that still fits wins. If "one two" fits and "one two three" doesn't,
            // `take` is 7, the blank is skipped and the next line begins with "three".
            for (std::size_t blank = text.find(' '); blank < end; blank = text.find(' ', blank + 1)) {
                if (TextMetrics::width(text.substr(0, blank), font) > width)
                    break;
                // No break before a ">", which would otherwise begin the next line.
                if (!text.substr(blank).starts_with(" >"))  // as in Archivi > Banche
                    take = blank;
            }
            if (!take) {
                take = letters_that_fit(text.substr(0, end), font, width);
                const std::size_t folder = text.substr(0, take).rfind('/');  // of a path
                // The slash stays at the end of its line. With `take` 20, a slash at 12 cuts after
                // 13 bytes, while one at 6 would leave the line too short and is ignored.
                if (take < end && folder != text.npos && folder >= take / 2)
                    take = folder + 1;
                // A cut inside a word drops no byte. If the single letter that was taken reaches
                // the line end, that line end is still to be skipped.
                skip = take < end ? 0 : 1;
            }
        }
        lines.push_back(text.substr(0, take));
        if (take == text.size())
            return lines;
        text.remove_prefix(take + skip);
    }
}

}

// ---- At the pen

Size WPU_TextSize(std::string_view text)
{
    // Rounded up, so that the text fits in whole points. The height is that of one line, even if
    // the text has line ends.
    return {static_cast<int>(std::ceil(TextMetrics::width(text, port().font))),
        static_cast<int>(std::ceil(WPU_GetFontInfo().line_height()))};
}

static void draw_text(double x, double baseline, std::string_view text)
{
    draw([&](Painter& painter, Point shift) {
        painter.text(x + shift.x, baseline + shift.y, text, port().font, port().ink);
    });
}

int WPU_PutText(std::string_view text, unsigned flags)
{
    const double width = TextMetrics::width(text, port().font);
    const FontInfo font = WPU_GetFontInfo();
    // With both flags set neither comparison holds, and the text begins at the pen.
    const unsigned side = flags & (put_flag::right | put_flag::centre);
    const Point pen = port().pen.at;
    const double x = pen.x - (side == put_flag::right ? width : side == put_flag::centre ? width / 2 : 0);
    // With ascent 9, descent 2 and leading 1, a pen at y 100 gives a baseline of 109 for top and
    // 97 for bottom.
    const double baseline = pen.y + (flags & put_flag::top ? font.ascent : 0)
        - (flags & put_flag::bottom ? font.descent + font.leading : 0);
    draw_text(x, baseline, text);
    return static_cast<int>(std::ceil(width));
}

// ---- In a box

// The last line of a paragraph keeps its blanks as they are.
static bool ends_paragraph(std::string_view text, std::string_view line)
{
    // The line's place is found from its address, so it has to be a view into this very text and
    // not a copy.
    const auto end = static_cast<std::size_t>(line.data() - text.data()) + line.size();
    return end >= text.size() || text[end] == '\r' || text[end] == '\n';
}

static void draw_spread(double left, double width, double baseline, std::string_view line)
{
    const auto blanks = std::ranges::count(line, ' ');
    const double spare = width - TextMetrics::width(line, port().font);
    // A line of 88 in a box of 100 with 3 blanks gets 4 more at each. A line without blanks, or
    // one wider than the box, isn't stretched.
    const double each = blanks ? std::max(0.0, spare / static_cast<double>(blanks)) : 0;
    double x = left;
    while (!line.empty()) {
        // A word takes its blank along; without a further blank the rest of the line is taken.
        const std::size_t word = std::min(line.find(' '), line.size() - 1) + 1;
        draw_text(x, baseline, line.substr(0, word));
        x += TextMetrics::width(line.substr(0, word), port().font) + each;
        line.remove_prefix(word);
    }
}

static void draw_line(
    std::string_view text, std::string_view line, const Rect& box, double baseline, Justify justify)
{
    // Blanks at the end would push centred and right text to the left, so they don't count in the
    // width. Right text ends one point before the box's edge: 40 wide in a box from 10 to 110, it
    // begins at 69.
    const std::string_view seen = trim_end(line);
    const double spare = box.width() - TextMetrics::width(seen, port().font);
    if (justify == Justify::full && !ends_paragraph(text, line))
        draw_spread(box.left, box.width(), baseline, seen);
    else if (justify == Justify::right)
        draw_text(box.left + spare - 1, baseline, seen);
    else
        draw_text(box.left + (justify == Justify::centre ? spare / 2 : 0), baseline, line);
}

static TextBoxLines measure(std::size_t lines, const Rect& box, int line_height)
{
    const FontInfo font = WPU_GetFontInfo();
    const double height = line_height > 0 ? line_height : font.line_height();
    // A line height that is given sets the first baseline too: from top 10 with height 12 and
    // leading 1 it is 23, and the last of three lines is at 47. `lines` must not be 0, as `lines -
    // 1` would wrap.
    const double first = box.top + (line_height > 0 ? line_height + font.leading : font.ascent);
    return {static_cast<int>(lines), first + height * static_cast<double>(lines - 1), height};
}

TextBoxLines WPU_NeoTextBox(
    std::string_view text, const Rect& box, Justify justify, int line_height, Wrap wrap)
{
    // Lines below the box are clipped yet still counted, so from the answer the caller can tell
    // whether the text had room.
    const Region before = port().clip;
    port().clip = before.common(box);
    const auto lines
        = wrap == Wrap::none ? std::vector {text} : platform::text_lines(text, port().font, box.width());
    const TextBoxLines all = measure(lines.size(), box, line_height);
    double baseline = all.last_baseline - all.height * (all.count - 1);
    for (const std::string_view line : lines) {
        draw_line(text, line, box, baseline, justify);
        baseline += all.height;
    }
    port().clip = before;
    if (!text.empty())
        platform::tell({.value = std::string(text), .place = box});
    return all;
}

static std::string masked(std::string_view text)
{
    std::string mask;
    // Goes by letters and not by bytes, so the mask is as long as the text looks.
    for (std::size_t at = 0; at < text.size(); at = platform::after_letter(text, at))
        mask += secret_mask();
    return to_utf8(mask);
}

void WPU_TextBox(std::string_view text, const Rect& box, unsigned flags)
{
    const unsigned side = flags & (text_box_flag::right | text_box_flag::centre);
    const Justify justify = side == text_box_flag::right ? Justify::right
        : side == text_box_flag::centre                  ? Justify::centre
                                                         : Justify::left;
    const bool single = (flags & text_box_flag::single_line) && !(flags & text_box_flag::wraps);
    if (!(flags & text_box_flag::keep_ground))
        platform::erase_rect(box);
    // The mask replaces the text before the call, so tell() gets the mask as well.
    WPU_NeoTextBox(flags & text_box_flag::secret ? masked(text) : std::string(text), box, justify, 0,
        single ? Wrap::none : Wrap::lines);
}

// ---- Squeezed

static double letter_count(std::string_view text)
{
    return static_cast<double>(std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

// Tries closer letters, then a smaller font, and measures after each whether the text really fits;
// if not, the font goes back. The saved font is what WPU_EndBestShrink() needs, so a second start
// with the same `shrink` before the end would lose the first one.
Shrunk WPU_StartBestShrink(BestShrink& shrink, std::string_view text, const Rect& box)
{
    Font& font = port().font;
    shrink = {font, Shrunk::no};
    const double width = TextMetrics::width(text, font);
    const double room = box.width();
    if (text.empty() || room <= 0 || width <= room)
        return shrink.how;
    constexpr double steps = 16;  // of a point
    // Rounded up to a sixteenth, with one point to spare: width 103 in room 100 with 10 letters
    // gives 4 / 10 = 0.4, so 7 / 16 = 0.4375. Beyond about a quarter of an "A" the letters would
    // stand too close.
    const double closer = std::ceil((width - room + 1) / letter_count(text) * steps) / steps;
    if (std::round(closer) <= TextMetrics::width("A", font) / 4) {
        font.letter_space -= closer;
        if (TextMetrics::width(text, font) <= room)
            return shrink.how = Shrunk::closer;
        font = shrink.before;
    }
    // Whole sizes, rounded down: size 12 with width 130 in room 100 gives 9.
    const double smaller = std::floor(font.size * room / width);
    if (smaller > 1) {
        font.size = smaller;
        if (TextMetrics::width(text, font) <= room)
            return shrink.how = Shrunk::smaller;
        font = shrink.before;
    }
    return shrink.how;
}

void WPU_EndBestShrink(BestShrink& shrink)
{
    // Where nothing was squeezed the font is left alone, with changes made since the start. A
    // second call does nothing.
    if (std::exchange(shrink.how, Shrunk::no) != Shrunk::no)
        port().font = shrink.before;
}

// ---- Flowing

static bool read_number(std::string_view digits, int& number)
{
    // Exactly three digits count; in "h0123" the 3 is text again, and "h12" is no command.
    if (digits.size() < 3 || !std::ranges::all_of(digits.substr(0, 3), is_digit))
        return false;
    number = NAsciiToLong(digits.substr(0, 3));
    return true;
}

// The answer leaves out the '|' itself, so 4 is the letter and three digits. `b`, `i` and `u`
// switch, so reading them twice undoes them; `n` clears the style and keeps slot and size. `o` and
// `s` are swallowed without effect.
std::size_t myproc(std::string_view command)
{
    using namespace platform::font_style;
    Font& font = port().font;
    int number = 0;
    switch (command.empty() ? '\0' : command.front()) {
    case 'b':
        font.style ^= bold;
        return 1;
    case 'i':
        font.style ^= italic;
        return 1;
    case 'u':
        font.style ^= underline;
        return 1;
    case 'n':
        font.style = 0;
        return 1;
    case 'f':
        if (!read_number(command.substr(1), number))
            return 0;
        WPU_NewFontIndirect({.slot = number});
        return 4;
    case 'h':
        if (!read_number(command.substr(1), number))
            return 0;
        WPU_NewFontIndirect({.size = number});
        return 4;
    case 'o':
    case 's':
        return 1;
    default:
        return 0;
    }
}

namespace {

// A text with commands, letter by letter; the commands set the current font.
class StyledText {
public:
    StyledText(std::string_view text, TextCommand command)
        : text(text)
        , command(command)
    {
    }

    // Past the commands that stand there.
    std::size_t skip_commands(std::size_t at) const
    {
        // Running a command changes the port's font, though this method is const. Several commands
        // in a row are taken together; a '|' that the command refuses stays as a letter.
        while (at < text.size() && text[at] == '|') {
            const std::size_t used = command(text.substr(at + 1));
            if (!used)
                break;
            at = std::min(at + 1 + used, text.size());
        }
        return at;
    }

    bool at_line_end(std::size_t at) const
    {
        return at >= text.size() || text[at] == '\r' || text[at] == '\n';
    }

    std::string_view letter(std::size_t at) const
    {
        return text.substr(at, platform::after_letter(text, at) - at);
    }

    // Calls the work with each letter of a part, its font set.
    template <class Work> void each_letter(std::size_t from, std::size_t to, Work work) const
    {
        // Commands after the last letter are run too, so afterwards the font is the one in force
        // at `to`.
        for (std::size_t at = skip_commands(from); at < to;
             at = skip_commands(platform::after_letter(text, at)))
            work(letter(at));
    }

    const std::string_view text;

private:
    const TextCommand command;
};

struct StyledLine {
    std::size_t end = 0;   // of what is drawn
    std::size_t next = 0;  // where the next line begins
};

}

// Measures letter by letter in the font of each and leaves the font changed; the caller sets it
// back. With letters 10 wide and room 50, "uno due" reaches 50 at the "d" and is cut at the blank:
// end 3, next 4. `next` lies beyond `start` whenever text is left, so the caller's loop ends.
static StyledLine find_line(const StyledText& styled, std::size_t start, double room)
{
    double width = 0;
    // 0 stands for no blank yet.
    std::size_t last_blank = 0;
    std::size_t at = styled.skip_commands(start);
    const std::size_t first = at;
    while (!styled.at_line_end(at)) {
        width += TextMetrics::width(styled.letter(at), port().font);
        if (width >= room) {
            if (last_blank)
                return {last_blank, last_blank + 1};
            // A word that is too wide goes on in the next line; a letter that is too wide is left out.
            return at > first ? StyledLine {at, at} : StyledLine {at, at + styled.letter(at).size()};
        }
        if (styled.text[at] == ' ')
            last_blank = at;
        at = styled.skip_commands(platform::after_letter(styled.text, at));
    }
    return {at, std::min(at + 1, styled.text.size())};
}

static void draw_styled(const StyledText& styled, std::size_t from, std::size_t to, double x, double baseline)
{
    std::string run;
    Font font = port().font;
    const auto draw_run = [&] {
        // By now the port has the font of the next letter, while draw_text() reads the port. So
        // the run's own font is put in for the drawing, and the new one follows.
        const Font next = std::exchange(port().font, font);
        if (!run.empty())
            draw_text(x, baseline, run);
        x += TextMetrics::width(run, font);
        run.clear();
        port().font = font = next;
    };
    styled.each_letter(from, to, [&](std::string_view letter) {
        if (font != port().font)
            draw_run();
        run += letter;
    });
    draw_run();
}

// Draws whole lines until one has no room. With ascent 9 and 3 below it, baselines are 9, 21 and
// 33 from a top of 0; a bottom of 30 takes two lines, as 33 + 3 is too low. A box too low for one
// line gives back `start`, so a caller that loops must offer more room.
std::int32_t TextDraw(std::string_view text, std::size_t start, const Rect& box, TextCommand command)
{
    constexpr int right_margin = 15;
    // Shared by all calls, so a text has to be flowed to its end before another begins. A `start`
    // of 0 takes the current font instead.
    static Font last_line;  // a text that goes on in another box keeps its style
    const Font before = port().font;
    if (start)
        port().font = last_line;
    const StyledText styled(text, command);
    double baseline = box.top;
    double below = 0;  // of the line before
    std::int32_t rest = -1;
    while (start < text.size()) {
        // The font at the line's start is kept for the resets below, and for the next box if this
        // line doesn't fit, where its commands run again.
        const Font font = last_line = port().font;
        const StyledLine line = find_line(styled, start, box.width() - right_margin);
        port().font = font;
        styled.skip_commands(start);  // an empty line is as high as the font they leave
        double ascent = WPU_GetFontInfo().ascent;
        double descent = WPU_GetFontInfo().descent + WPU_GetFontInfo().leading;
        port().font = font;
        // The largest font in the line sets its height, above and below the baseline.
        styled.each_letter(start, line.end, [&](std::string_view) {
            const FontInfo info = WPU_GetFontInfo();
            ascent = std::max(ascent, info.ascent);
            descent = std::max(descent, info.descent + info.leading);
        });
        port().font = font;
        baseline += ascent + below;
        if (baseline + descent > box.bottom) {
            rest = static_cast<std::int32_t>(start);
            break;
        }
        // Leaves the font that is in force at the line's end, with which the next round begins.
        draw_styled(styled, start, line.end, box.left, baseline);
        below = descent;
        start = line.next;
    }
    port().font = before;
    return rest;
}
