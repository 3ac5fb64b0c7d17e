/*
 * Paints the parts of a window, from texts and fields to lists, menus and progress bars, and
 * measures them for whoever lays them out. A paint function gets its place and look from the
 * caller, paints from the ground upwards, and often ends by telling the painter in words what now
 * stands there. Nothing is kept between calls, so measuring and painting agree only because they
 * share fonts and helpers: x_of, for one, places the selection and the caret and also finds the
 * clicked letter. For a field being edited, show_editor comes first, since scrolling and painting
 * read the text and caret that it sets.
 */
#include "kt4/forms/look.h"

#include "kt4/platform/text_box.h"

#include <algorithm>
#include <cmath>

namespace forms {

using platform::after_letter;
using platform::Align;
using platform::Colour;
using platform::Font;
using platform::Painter;
using platform::Shown;
using platform::text_lines;
using platform::TextMetrics;

namespace {

constexpr Font value_font {13, false};
constexpr Font strong_font {13, true};
constexpr Font label_font {12, false};
constexpr Font title_font {12, true};
constexpr Font heading_font {18, true};
constexpr Font long_heading_font {16, true};
constexpr Font chip_font {11, true};
constexpr Font digit_font {10, false};
constexpr Font ruler_font {9, false};

// Boxes are painted as two fills, the border colour and then the ground one pixel further in. The
// inner fill takes a radius smaller by one, so that the border stays equally thick round the
// corners.
constexpr int corner = 3;
constexpr int button_corner = 4;
constexpr int button_padding = 18;
constexpr int smallest_button = 78;
constexpr int cell_padding = 8;

// The line height is fixed for each role and not taken from the font: paint_text steps by it and
// text_height multiplies by it, so the two must go on using the same number.
struct RoleLook {
    Font font;
    Colour colour;
    int line;
};

// A picture has no text look of its own and gets that of a value. paint_text handles pictures
// before it asks here.
RoleLook look_of(TextRole role)
{
    switch (role) {
    case TextRole::value:
        return {value_font, colours.text, 20};
    case TextRole::label:
        return {label_font, colours.label, 18};
    case TextRole::heading:
        return {heading_font, colours.text, 26};
    case TextRole::title:
        return {title_font, colours.accent, 18};
    case TextRole::muted:
        return {label_font, colours.muted, 18};
    case TextRole::error:
        return {label_font, colours.error, 18};
    case TextRole::picture:
        break;
    }
    return {value_font, colours.text, 20};
}

// Centres the span from ascent to descent in the place, on a whole pixel. With a height of 20, an
// ascent of 12 and a descent of 4 the baseline lies 14 below the top, which leaves 2 free above
// and 2 below.
double baseline(const Rect& place, Font font)
{
    return std::round(
        place.top + (place.height() + TextMetrics::ascent(font) - TextMetrics::descent(font)) / 2);
}

// A digit that isn't part of the title stands small behind it.
constexpr int before_digit = 4;

// An access letter at the very end of the text means a digit that caption() left out. It is
// painted behind the text, so its gap and its width count here; "0" stands in for whichever digit
// it is.
double caption_width(const Caption& title, Font font)
{
    const double text = TextMetrics::width(title.text, font);
    const bool has_digit = title.access && title.access_at == title.text.size();
    return has_digit ? text + before_digit + TextMetrics::width("0", digit_font) : text;
}

// Needs the x and baseline at which the text itself was painted. x may be a fraction; the
// underline is rounded to whole pixels only after the widths have been added.
void underline_access(Painter& painter, const Caption& title, Font font, double x, double base, Colour colour)
{
    if (!title.access)
        return;
    const std::string_view text = title.text;
    // The left-out digit is painted here and then handed on as a caption of its own. Its access
    // letter lies within its text, so the second call draws the underline and goes no deeper.
    if (title.access_at == text.size()) {
        const Caption digit {std::string(1, static_cast<char>(title.access)), title.access};
        const double at = std::round(x + TextMetrics::width(text, font)) + before_digit;
        painter.text(at, base, digit.text, digit_font, colour);
        return underline_access(painter, digit, digit_font, at, base, colour);
    }
    // access_at counts bytes, and a letter may take several, so the end is asked for rather than
    // taken as one further. Both ends are measured from the start of the text, the way the text
    // was laid out.
    const std::size_t end = after_letter(text, title.access_at);
    const int from
        = static_cast<int>(std::lround(x + TextMetrics::width(text.substr(0, title.access_at), font)));
    const int to = static_cast<int>(std::lround(x + TextMetrics::width(text.substr(0, end), font)));
    const int y = static_cast<int>(base) + 2;
    painter.line({from, y}, {to, y}, colour);
}

// Centred, with its access letter underlined.
void paint_caption(Painter& painter, const Rect& place, const Caption& title, Font font, Colour colour)
{
    // The width is capped at that of the place, so a title that is too long starts at the left
    // edge instead of to the left of it.
    const double width = std::min<double>(caption_width(title, font), place.width());
    const double x = std::round(place.left + (place.width() - width) / 2);
    const double base = baseline(place, font);
    painter.text(x, base, title.text, font, colour, place.width());
    underline_access(painter, title, font, x, base, colour);
}

// The ring lies wholly outside the box, and its radius grows by its own thickness to stay parallel
// to the corner. Whoever repaints a focused part must therefore include that margin, as
// field_reach does.
void paint_ring(Painter& painter, const Rect& box, Colour colour, int round)
{
    painter.frame(box.inset(-measure::ring, -measure::ring), colour, measure::ring, round + measure::ring);
}

}

// ---- Texts

Caption caption(std::string_view title)
{
    // The first "&" before a letter marks the access letter and is dropped: "Sal&va" becomes
    // "Salva" with access V at 3. Only a to z are turned into capitals; other characters are kept
    // as they are.
    Caption result;
    for (std::size_t i = 0; i < title.size(); ++i) {
        // An "&" at the end, before a blank or before another "&" marks nothing and stays in the
        // text, as in "A & B". Once an access letter is found, later ones stay too.
        const bool letter_follows = i + 1 < title.size() && title[i + 1] != ' ' && title[i + 1] != '&';
        if (title[i] == '&' && letter_follows && !result.access) {
            const char letter = title[i + 1];
            result.access
                = static_cast<char32_t>(letter >= 'a' && letter <= 'z' ? letter - 'a' + 'A' : letter);
            result.access_at = result.text.size();
            // A digit that ends the title is skipped along with its "&". "Pagina &2" gives the
            // text "Pagina " and access_at 7, which equals the size of the text; the painting
            // recognises the separate digit by that.
            i += i + 2 == title.size() && letter >= '0' && letter <= '9';  // it is no part of the text
        } else {
            result.text += title[i];
            // A doubled "&" is written once and the second is jumped over, or it would be taken as
            // the mark for the letter after it: "R&&S" becomes "R&S" without an access letter.
            i += title.substr(i, 2) == "&&";
        }
    }
    return result;
}

// A name other than "question" and "info" shows the warning sign, and only "error" gives it the
// error colour.
static void paint_picture(Painter& painter, const Rect& place, std::string_view name)
{
    if (name == "question")
        painter.icon(platform::Icon::question, place, colours.accent);
    else if (name == "info")
        painter.icon(platform::Icon::info, place, colours.accent);
    else
        painter.icon(platform::Icon::warning, place, name == "error" ? colours.error : colours.warning);
}

// The smaller font is the last resort: nobody checks here whether the heading fits in it.
static Font heading_font_in(int room, std::string_view heading)
{
    return TextMetrics::width(heading, heading_font) <= room ? heading_font : long_heading_font;
}

// The text is a heading and up to two chips, separated by tabs. The widths are settled before
// anything is painted, because the chips decide how much room the heading gets.
static void paint_heading_with_chips(Painter& painter, Rect place, std::string_view text)
{
    constexpr int padding = 10;
    struct Chip {
        std::string_view text;
        Colour ground, ink;
        int width = 0;  // with the distance before it
    } chips[] = {{{}, colours.accent_soft, colours.accent}, {{}, colours.good_ground, colours.good}};
    const std::string_view heading = text.substr(0, text.find('\t'));
    for (Chip& chip : chips) {
        // Cuts up to the next tab, then the tab itself. "Ordine\tNuovo\t3" leaves "Nuovo\t3" and
        // then "3". When no tab is left both cuts stop at the end of the text, so a chip that
        // isn't given is empty and has no width.
        text = text.substr(std::min(text.size(), text.find('\t')));
        text = text.substr(std::min<std::size_t>(text.size(), 1));
        chip.text = text.substr(0, text.find('\t'));
        // Three paddings: one is the distance before the chip, the other two lie inside it, left
        // and right of its text. The ground is therefore painted one padding narrower than this
        // width.
        if (!chip.text.empty())
            chip.width = static_cast<int>(std::ceil(TextMetrics::width(chip.text, chip_font))) + 3 * padding;
    }
    // Only the first chip has its room set aside at this point. The heading is cut to what
    // remains, and its place then shrinks to its own width so that the chips follow closely.
    const int room = place.width() - chips[0].width;
    const double wanted = TextMetrics::width(heading, heading_font_in(room, heading));
    place.right = place.left + std::min(room, static_cast<int>(std::ceil(wanted)) + 1);
    // Say the place is 300 wide, the heading 150 and the first chip 80, so room is 220. A second
    // chip of 60 makes 210 and both stay. One of 90 makes 240, which fits only without the first,
    // so the first goes. One of 160 makes 310, too much even then, so the second goes itself.
    const int with_second = place.width() + chips[1].width;
    if (with_second > room)  // it comes and goes: the first one makes way for it, the name doesn't
        chips[with_second > room + chips[0].width ? 1 : 0].text = {};
    // The heading holds no tab any more, so paint_text paints it as plain text and doesn't come
    // back here.
    paint_text(painter, place, heading, TextRole::heading);
    int left = place.right + padding;
    for (const Chip& chip : chips) {
        if (chip.text.empty())
            continue;
        const Rect ground {place.top + 4, left, place.top + 23, left + chip.width - padding};
        painter.fill(ground, chip.ground, ground.height() / 2);
        painter.text(ground, chip.text, chip_font, chip.ink, Align::centre);
        painter.tell({.value = std::string(chip.text), .place = ground});
        left = ground.right + padding;
    }
}

void paint_text(Painter& painter, const Rect& place, std::string_view text, TextRole role, Align align)
{
    if (role == TextRole::heading && text.find('\t') != text.npos)
        return paint_heading_with_chips(painter, place, text);
    if (role == TextRole::picture)
        return paint_picture(painter, place, text);
    RoleLook look = look_of(role);
    if (role == TextRole::heading)
        look.font = heading_font_in(place.width(), text);
    Rect line = place;
    // Text wraps only where a second line has room: a label with lines of 18 wraps in a place 36
    // high, not in one of 35. Otherwise the width passed is 0, and only the text's own line breaks
    // count.
    const bool wraps = place.height() >= 2 * look.line;
    for (const std::string_view part : text_lines(text, look.font, wraps ? place.width() : 0)) {
        line.bottom = line.top + look.line;
        painter.text(line, part, look.font, look.colour, align);
        line.top = line.bottom;
    }
    const bool is_title = role == TextRole::heading || role == TextRole::title;
    // The place told ends below the last line painted, not at the bottom of a place that is
    // higher: two value lines in a place 60 high are told as 40. It never reaches below the place
    // itself.
    painter.tell({.kind = is_title ? Shown::Kind::title : Shown::Kind::text,
        .value = std::string(text),
        .place = {place.top, place.left, std::min(place.bottom, line.top), place.right}});
}

// Gives the widest line, rounded up so that no fraction of it is lost. A heading is measured in
// its large font, although painting may change to the smaller one.
int text_width(std::string_view text, TextRole role)
{
    const Font font = look_of(role).font;
    double width = 0;
    for (const std::string_view line : text_lines(text, font, 0))
        width = std::max(width, TextMetrics::width(line, font));
    return static_cast<int>(std::ceil(width));
}

// Breaks the text just as paint_text does when it wraps, so a place of this height holds it: three
// lines of a label need 54.
int text_height(std::string_view text, TextRole role, int width)
{
    const RoleLook look = look_of(role);
    return static_cast<int>(text_lines(text, look.font, width).size()) * look.line;
}

void paint_group_title(Painter& painter, const Rect& place, std::string_view title)
{
    const double width = painter.text(
        place.left, baseline(place, title_font), title, title_font, colours.accent, place.width());
    // The rule starts 9 behind the title, or right at the edge when there is no title. A title
    // that fills the place leaves no rule.
    const int from = place.left + static_cast<int>(std::ceil(width)) + (title.empty() ? 0 : 9);
    const int middle = (place.top + place.bottom) / 2;
    if (from < place.right)
        painter.line({from, middle}, {place.right, middle}, colours.line);
    painter.tell({.kind = Shown::Kind::title, .value = std::string(title), .place = place});
}

// ---- Grounds

void paint_window_ground(Painter& painter, const Rect& place)
{
    painter.fill(place, colours.window);
}

void paint_foot_ground(Painter& painter, const Rect& place)
{
    painter.fill(place, colours.foot);
    painter.line({place.left, place.top}, {place.right, place.top}, colours.line);
}

// ---- Fields

void paint_label(Painter& painter, int left, const Rect& field, std::string_view label, int room,
    LabelState state, bool required)
{
    const Colour colour = state == LabelState::refused ? colours.error : colours.label;
    // The label stands on the baseline of the field's value, not on one for its own smaller font,
    // so that both read as one line.
    const double base = baseline(field, value_font);
    const double width = painter.text(left, base, label, label_font, colour, room);
    if (!required)
        return;
    // A square of 4 with a radius of 2 is a dot. It follows the width that was really painted, so
    // it stays next to a label that was cut to its room.
    const int x = left + static_cast<int>(std::ceil(width)) + 3;
    const int y = static_cast<int>(base) - 9;
    painter.fill({y, x, y + 4, x + 4}, state == LabelState::refused ? colours.error : colours.accent, 2);
}

// Three rectangles lie inside one another: the place of the text, this box with a margin to the
// left and right of it, and field_reach with the ring as well. Callers hand over the innermost,
// and the others are derived from it.
Rect field_box(const Rect& text_place)
{
    return text_place.inset(-measure::field_margin, 0);
}

Rect field_reach(const Rect& text_place)
{
    return field_box(text_place).inset(-measure::ring, -measure::ring);
}

// The button lies inside the box at its right end, 19 wide, and so takes room from the text.
Rect field_button(const Rect& text_place)
{
    const Rect box = field_box(text_place);
    return {box.top, box.right - 19, box.bottom, box.right};
}

namespace {

// Where the text may stand, beside the field's button.
Rect text_room(const FieldLook& field)
{
    // In a field narrower than its button the room shrinks to no width at all, but never to a
    // negative one.
    Rect room = field.place;
    if (field.button != FieldButton::none)
        room.right = std::max(room.left, field_button(field.place).left);
    return room;
}

// Where the first letter stands, possibly left of the field when the text is scrolled. Painting,
// caret and mouse all go through here, so a change moves them together.
double text_start(const FieldLook& field)
{
    const Rect room = text_room(field);
    if (field.align == Align::left && field.scrolled == 0)
        return room.left;
    const double width = TextMetrics::width(field.text, value_font);
    // While editing, one pixel is kept for the caret behind the last letter. In a room of 100 a
    // text of 60 aligned right starts at 39, and its caret takes the last pixel. Text without
    // spare room starts at the left whatever its alignment, less what is scrolled.
    const double spare = room.width() - width - (field.edited ? 1 : 0);
    if (spare <= 0)
        return room.left - field.scrolled;
    if (field.align == Align::left)
        return room.left;
    return room.left + (field.align == Align::right ? spare : spare / 2);
}

// at is a byte offset into the text and must lie between letters.
double x_of(const FieldLook& field, std::size_t at)
{
    return text_start(field) + TextMetrics::width(std::string_view(field.text).substr(0, at), value_font);
}

void paint_field_text(Painter& painter, const FieldLook& field)
{
    const Rect room = text_room(field);
    const double base = baseline(field.place, value_font);
    // Only a right-aligned value at rest turns red for its minus. While it is edited it keeps the
    // plain colour, and a faint field stays muted in either case.
    const bool is_negative = field.align == Align::right && !field.edited && field.text.starts_with('-');
    const Colour colour = field.frame == FieldFrame::faint ? colours.muted
        : is_negative                                      ? colours.error
                                                           : colours.text;
    // At rest a text that is too long starts at the left edge and is cut by the painter. While
    // edited it is painted at full length and clipped instead, since any part of it may have been
    // scrolled into view.
    if (!field.edited) {
        const double width = TextMetrics::width(field.text, value_font);
        const bool fits = width <= room.width();
        painter.text(fits ? text_start(field) : room.left, base, field.text, value_font, colour,
            std::max(1, room.width()));
        return;
    }
    // The clip is 2 wider on each side so that a caret at the edge isn't lost, and 1 lower at top
    // and bottom so that the border isn't painted over.
    painter.push_clip(room.inset(-2, 1));
    // The selection goes under the text, so it must be painted first. Its edges are rounded
    // outwards to cover letters that begin or end within a pixel.
    if (field.selected_to > field.selected_from) {
        const int from = static_cast<int>(std::floor(x_of(field, field.selected_from)));
        const int to = static_cast<int>(std::ceil(x_of(field, field.selected_to)));
        painter.fill({room.top + 3, from, room.bottom - 3, to}, colours.selected_text);
    }
    painter.text(text_start(field), base, field.text, value_font, colour);
    if (field.focused && !field.locked)
        painter.fill(caret_place(field), colours.text);
    painter.pop_clip();
}

void paint_field_box(Painter& painter, const FieldLook& field)
{
    const Rect box = field_box(field.place);
    // A refusal outranks focus, and focus outranks a lock. A viewed field keeps the accent border
    // when focused, but gets no ring, and no grey ground when locked.
    Colour border = field.focused ? colours.accent : field.locked ? colours.locked_border : colours.border;
    if (field.refused)
        border = colours.error;
    if (field.focused && !field.viewed)
        paint_ring(painter, box, field.refused ? colours.error_ring : colours.focus_ring, corner);
    painter.fill(box, border, corner);
    painter.fill(box.inset(1, 1),
        field.refused                       ? colours.error_ground
            : field.locked && !field.viewed ? colours.locked_ground
                                            : colours.window,
        corner - 1);
}

}

void paint_field(Painter& painter, const FieldLook& field)
{
    const Rect box = field_box(field.place);
    if (field.frame == FieldFrame::box)
        paint_field_box(painter, field);
    // A total has a line above it instead of a box, and falls back to the small bold font when the
    // large one is too wide. Selection and caret aren't painted in this frame.
    if (field.frame == FieldFrame::total) {
        painter.line({box.left, box.top - 1}, {box.right, box.top - 1}, colours.border);
        const bool fits = TextMetrics::width(field.text, heading_font) <= field.place.width();
        painter.text(field.place.moved(0, 2), field.text, fits ? heading_font : strong_font, colours.text,
            field.align);
    } else {
        paint_field_text(painter, field);
    }
    if (field.button != FieldButton::none) {
        const Rect button = field_button(field.place);
        const bool chooses = field.button == FieldButton::choose;
        // The icon is centred in the button, which is 19 wide: a side of 13 leaves 3 on each side,
        // a side of 15 leaves 2.
        const int side = chooses ? 13 : 15;
        painter.icon(chooses ? platform::Icon::arrow_down : platform::Icon::search,
            button.inset((button.width() - side) / 2, (button.height() - side) / 2),
            field.locked ? colours.muted : colours.label);
    }
    painter.tell({.kind = Shown::Kind::field,
        .group = field.section,
        .label = field.label,
        .value = field.text,
        .place = box,
        .row = field.row,
        .focused = field.focused,
        .locked = field.locked,
        .refused = field.refused});
}

static constexpr int before_note = 9;

int note_room(int beside_field)
{
    return beside_field - 2 * before_note;  // as far from the next label as from its own field
}

void paint_note(Painter& painter, const FieldLook& field, std::string_view note, int room)
{
    constexpr int least_room = 40;
    const Rect box = field_box(field.place);
    const int left = box.right + before_note;
    const Rect place {box.top, left, box.bottom, left + note_room(room)};
    // With 9 taken off at both ends, a note needs at least 58 beside the field. With less it is
    // neither painted nor told.
    if (place.width() < least_room)
        return;
    painter.text(place.left, baseline(place, value_font), note, label_font, colours.muted, place.width());
    painter.tell({.group = field.section, .value = std::string(note), .place = place});
}

static constexpr int bubble_tip = 7;

// It covers other fields, so it looks like none of them and points at its own. Answers the place of its text.
static Rect paint_bubble(Painter& painter, const Rect& box, int width, const Rect& bounds)
{
    // Both numbers are what would be left beyond a bubble as high as the box, and may be negative.
    // The caller makes sure that one of them isn't, and from that it follows that the gap chosen
    // below is never negative.
    const int room_below = bounds.bottom - box.bottom - box.height();
    const int room_above = box.top - bounds.top - box.height();
    // Below is preferred. A box from 366 to 390 in bounds from 0 to 400 leaves -14 below and 342
    // above, so the bubble goes above with a gap of 7 and its top at 335.
    const bool below = room_below >= std::min(bubble_tip, room_above);
    const int gap = std::min(bubble_tip, below ? room_below : room_above);
    const int tip = box.left + std::min(box.width() / 2, 30);
    // The bubble starts 20 left of its tip and is pushed left if it would run over the right edge,
    // but never past the left one. The 24 are the 12 on each side of the text that the last line
    // takes off again.
    const int left = std::max(bounds.left, std::min(tip - 20, bounds.right - width - 24));
    const int top = below ? box.bottom + gap : box.top - gap - box.height();
    const Rect bubble {top, left, top + box.height(), std::min(bounds.right, left + width + 24)};
    // A rim of one pixel in the window's colour sets the bubble off from the fields that it
    // covers.
    painter.fill(bubble.inset(-1, -1), colours.window, bubble_tip + 1);
    painter.fill(bubble, colours.error, bubble_tip);
    // The pointer is built line by line from the box towards the bubble: 1 wide at the field, then
    // 3, then 5, up to 13 with a full gap of 7. Without a gap there is none.
    for (int step = 0; step < gap; ++step) {
        const int line = below ? box.bottom + step : box.top - step - 1;
        painter.fill({line, tip - step, line + 1, tip + step + 1}, colours.error);
    }
    return bubble.inset(12, 0);
}

void paint_refusal(
    Painter& painter, const FieldLook& field, std::string_view reason, int room, const Rect& bounds)
{
    // The reason stands beside the field if it fits in room, otherwise in a bubble over or under
    // it. Where neither side has a free line it stays beside the field and is cut.
    const Rect box = field_box(field.place);
    const int width = text_width(reason, TextRole::error) + 1;
    Rect place {box.top, box.right + 9, box.bottom, box.right + 9 + width};
    Colour ink = colours.error;
    const int away = box.height();
    const bool has_free_line = box.bottom + away <= bounds.bottom || box.top - away >= bounds.top;
    if (width + 9 > room && !has_free_line) {
        place.right = std::max(place.left + 1, box.right + room);  // cut with dots rather than out of sight
    } else if (width + 9 > room) {
        place = paint_bubble(painter, box, width, bounds);
        ink = colours.on_accent;
    }
    painter.text(place.left, baseline(place, value_font), reason, label_font, ink, place.width());
    painter.tell({.group = field.section,
        .label = field.label,
        .value = std::string(reason),
        .place = place,
        .refused = true});
}

// Answers the new scroll position and leaves the field as it is; the caller has to store it. One
// pixel is added to the text for a caret at its end.
double scroll_to_caret(const FieldLook& field)
{
    const Rect room = text_room(field);
    const double width = TextMetrics::width(field.text, value_font) + 1;
    if (width <= room.width())
        return 0;
    const double caret = TextMetrics::width(std::string_view(field.text).substr(0, field.caret), value_font);
    // Keeps the old position as far as it shows the caret and leaves no gap behind the text. In a
    // room of 100 with a width of 250 and the caret at 180, 0 becomes 81, while 200 becomes 150.
    // The upper limit is raised to least, because clamp needs its limits in order even in a room
    // of no width.
    const double least = std::max(0.0, caret + 1 - room.width());
    return std::clamp(std::min(field.scrolled, width - room.width()), least, std::max(least, caret));
}

void show_editor(FieldLook& field, const EDFField& editor)
{
    // The editor's positions are turned into offsets in the shown text by measuring how long the
    // text shown up to each of them is. They needn't be the same numbers, so don't copy the
    // editor's positions directly. The scroll position isn't touched.
    field.text = editor.shown(editor.text().size());
    field.edited = true;
    field.caret = editor.shown(editor.caret()).size();
    field.selected_from = editor.shown(editor.selected_from()).size();
    field.selected_to = editor.shown(editor.selected_to()).size();
}

// Answers a count of letters, whereas the caret and selection of the look are byte offsets. A
// click on the left half of a letter comes before it: for one from 10 to 18, x = 13 is before and
// 14 is after. Beyond the text it gives the number of letters.
std::size_t letter_at(const FieldLook& field, int x)
{
    std::size_t letter = 0;
    for (std::size_t at = 0; at < field.text.size(); ++letter) {
        const std::size_t next = after_letter(field.text, at);
        if (x < (x_of(field, at) + x_of(field, next)) / 2)
            break;
        at = next;
    }
    return letter;
}

// This is the single pixel that text_start and scroll_to_caret set aside; a wider caret would need
// more there too.
Rect caret_place(const FieldLook& field)
{
    const int x = static_cast<int>(std::lround(x_of(field, field.caret)));
    return {field.place.top + 3, x, field.place.bottom - 3, x + 1};
}

void paint_tick(Painter& painter, const TickLook& tick)
{
    const bool radio = tick.kind == ButtonKind::radio;
    const int top = (tick.place.top + tick.place.bottom - measure::check) / 2;
    const Rect box {top, tick.place.left, top + measure::check, tick.place.left + measure::check};
    const int round = radio ? measure::check / 2 : corner;
    const bool usable = tick.enabled && !tick.locked;
    if (tick.focused && !tick.viewed)
        paint_ring(painter, box, colours.focus_ring, round);
    const Colour ground = usable || tick.viewed ? colours.window : colours.locked_ground;
    const Colour border = usable ? colours.border : colours.locked_border;
    const Colour filled = usable ? colours.accent : colours.muted;
    // The whole box is filled first. When it isn't ticked the inside is filled again and leaves a
    // border of one pixel; when it is, the full colour stays as the ground for the sign.
    painter.fill(box, tick.on ? filled : tick.focused ? colours.accent : border, round);
    if (!tick.on)
        painter.fill(box.inset(1, 1), ground, std::max(1, round - 1));
    else if (radio)
        painter.fill(box.inset(5, 5), colours.on_accent, 3);
    else
        painter.icon(platform::Icon::check, box.inset(1, 1), colours.on_accent);

    const Caption title = caption(tick.title);
    if (!title.text.empty()) {
        const int x = box.right + 8;
        const double base = baseline(tick.place, value_font);
        const Colour colour = tick.enabled ? colours.text : colours.muted;
        painter.text(x, base, title.text, value_font, colour, std::max(1, tick.place.right - x));
        underline_access(painter, title, value_font, x, base, colour);
    }
    // A tick without a label of its own is told by its title, already freed of the access mark.
    painter.tell({.kind = radio ? Shown::Kind::radio : Shown::Kind::check,
        .group = tick.section,
        .label = tick.label.empty() ? title.text : tick.label,
        .place = tick.place,
        .access = title.access,
        .focused = tick.focused,
        .enabled = tick.enabled,
        .locked = tick.locked,
        .pressed = tick.on});
}

// ---- Buttons

void paint_button(
    Painter& painter, const Rect& place, std::string_view title, ButtonLook look, const ButtonState& state)
{
    const Caption text = caption(title);
    // A primary button that is disabled isn't filled: it looks like any other disabled one.
    const bool filled = look == ButtonLook::primary && state.enabled;
    if (state.focused)
        paint_ring(painter, place, colours.focus_ring, button_corner);
    if (filled) {
        painter.fill(place, state.pressed ? colours.accent_pressed : colours.accent, button_corner);
    } else {
        painter.fill(place, state.enabled ? colours.border : colours.locked_border, button_corner);
        const Colour ground = state.pressed ? colours.accent_soft : colours.window;
        painter.fill(place.inset(1, 1), state.enabled ? ground : colours.foot, button_corner - 1);
    }
    const Colour colour = !state.enabled ? colours.muted
        : filled                         ? colours.on_accent
        : look == ButtonLook::danger     ? colours.error
                                         : colours.text;
    paint_caption(painter, place.inset(4, 0), text, strong_font, colour);
    painter.tell({.kind = Shown::Kind::button,
        .label = text.text,
        .place = place,
        .access = text.access,
        .focused = state.focused,
        .enabled = state.enabled,
        .pressed = state.pressed,
        .is_default = state.is_default});
}

int button_width(std::string_view title)
{
    // Measured without the access mark, in the bold font that paint_button uses. A text of 50
    // gives 86; one of 30 would give 66 and gets the minimum of 78.
    const double text = TextMetrics::width(caption(title).text, strong_font);
    return std::max(smallest_button, static_cast<int>(std::ceil(text)) + 2 * button_padding);
}

std::vector<Tab> place_tabs(const Rect& bar, const std::vector<std::string>& titles)
{
    std::vector<Tab> tabs;
    int left = bar.left;
    for (const std::string& title : titles) {
        // Each title is measured in bold, though only the front one is painted so. The tabs
        // therefore stay where they are when another comes to the front. Widths of 40 put the
        // first at 0 to 44 and the next at 70.
        const int width = static_cast<int>(std::ceil(TextMetrics::width(caption(title).text, strong_font)));
        tabs.push_back({title, {bar.top, left, bar.bottom, left + width + 4}});
        left += width + 30;
    }
    return tabs;
}

void paint_tabs(Painter& painter, const Rect& bar, const std::vector<Tab>& tabs, std::size_t active)
{
    painter.fill(bar, colours.window);
    painter.line({bar.left, bar.bottom - 1}, {bar.right, bar.bottom - 1}, colours.line);
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        const Tab& tab = tabs[i];
        const Caption title = caption(tab.title);
        const bool front = i == active;
        const Font font = front ? strong_font : value_font;
        const Colour colour = front ? colours.accent : colours.label;
        const double base = baseline(tab.place, font);
        painter.text(tab.place.left + 2, base, title.text, font, colour);
        underline_access(painter, title, font, tab.place.left + 2, base, colour);
        // The mark goes over the line along the bottom of the bar, so that line has to be painted
        // before.
        if (front)
            painter.fill(
                {tab.place.bottom - 3, tab.place.left, tab.place.bottom, tab.place.right}, colours.accent, 1);
        painter.tell({.kind = Shown::Kind::tab,
            .label = title.text,
            .place = tab.place,
            .access = title.access,
            .pressed = front});
    }
}

// ---- Lists

void paint_header_ground(Painter& painter, const Rect& place)
{
    painter.fill(place, colours.foot);
    painter.line({place.left, place.top}, {place.right, place.top}, colours.line);
    painter.line({place.left, place.bottom - 1}, {place.right, place.bottom - 1}, colours.border);
}

void paint_header_cell(
    Painter& painter, const Rect& place, std::string_view title, Align align, SortMark sort)
{
    // A column that can be sorted but isn't also gets an arrow, pointing up in the thumb's colour,
    // and counts as not pressed.
    const bool sorted = sort == SortMark::up || sort == SortMark::down;
    Rect room = place.inset(cell_padding, 0);
    if (sort != SortMark::none && align == Align::left)
        room.right -= 16;
    painter.text(room, title, title_font, sorted ? colours.accent : colours.label, align);
    if (sort != SortMark::none) {
        const int width
            = std::min(room.width(), static_cast<int>(std::ceil(TextMetrics::width(title, title_font))));
        // The arrow stands behind a left-aligned title and in front of a right-aligned one. With
        // the room ending at 200 and a title of 50, the title starts at 150 and the arrow takes
        // 135 to 147.
        const int left = align == Align::right ? room.right - width - 15 : room.left + width + 3;
        const int top = (place.top + place.bottom - 12) / 2;
        painter.icon(sort == SortMark::down ? platform::Icon::arrow_down : platform::Icon::arrow_up,
            {top, left, top + 12, left + 12}, sorted ? colours.accent : colours.thumb);
    }
    painter.tell(
        {.kind = Shown::Kind::title, .value = std::string(title), .place = place, .pressed = sorted});
}

void paint_header_divider(Painter& painter, const Rect& header, int x)
{
    painter.line({x, header.top + 8}, {x, header.bottom - 8}, colours.line);
}

void paint_row_ground(Painter& painter, const Rect& place, RowState state)
{
    switch (state) {
    case RowState::plain:
        painter.fill(place, colours.window);
        return;
    case RowState::zebra:
        painter.fill(place, colours.zebra);
        return;
    case RowState::selected_behind:
        painter.fill(place, colours.locked_ground);
        return;
    case RowState::selected:
        painter.fill(place, colours.accent_soft);
        // The strip of 3 fits into the padding of 8 that paint_cell leaves before the text.
        painter.fill({place.top, place.left, place.bottom, place.left + 3}, colours.accent);
    }
}

void paint_cell(
    Painter& painter, const Rect& place, std::string_view text, Align align, CellTone tone, RowState row)
{
    // Only muted text changes its ink on a selected row; the other tones keep theirs.
    const bool selected = row == RowState::selected || row == RowState::selected_behind;
    const Colour muted = selected ? colours.label : colours.muted;
    const Colour ink = tone == CellTone::muted ? muted
        : tone == CellTone::alarming           ? colours.error
        : tone == CellTone::good               ? colours.good
                                               : colours.text;
    painter.text(
        place.inset(cell_padding, 0), text, tone == CellTone::strong ? strong_font : value_font, ink, align);
}

void paint_cell_tick(Painter& painter, const Rect& place, bool on)
{
    const int top = (place.top + place.bottom - measure::check) / 2;
    const int left = place.left + cell_padding;
    const Rect box {top, left, top + measure::check, left + measure::check};
    painter.fill(box, on ? colours.accent : colours.border, corner);
    if (on)
        painter.icon(platform::Icon::check, box.inset(2, 2), colours.on_accent);
    else
        painter.fill(box.inset(1, 1), colours.window, corner - 1);
}

void paint_typed_letters(Painter& painter, const Rect& rows, std::string_view letters)
{
    // The 46 are 31 for the icon before the letters and 15 behind them. The right end is fixed, so
    // the label grows to the left as letters are added.
    const int width = static_cast<int>(TextMetrics::width(letters, strong_font)) + 46;
    const int right = rows.right - 2 * measure::scroll_bar;
    const int bottom = rows.bottom - measure::scroll_bar;
    const Rect place {bottom - measure::button, right - width, bottom, right};
    painter.fill(place, colours.text, measure::button / 2);
    painter.icon(platform::Icon::search, {place.top + 7, place.left + 11, place.top + 21, place.left + 25},
        colours.on_accent);
    painter.text({place.top, place.left + 31, place.bottom, place.right}, letters, strong_font,
        colours.on_accent, Align::left);
    painter.tell({.label = "Cerchi", .value = std::string(letters), .place = place});
}

void paint_table_row(Painter& painter, const Rect& place, int number, bool current)
{
    // Only the current row gets a ground; any other keeps what was painted beneath it. A number of
    // 0 leaves the number column blank.
    if (current)
        painter.fill(place, colours.accent_soft);
    painter.fill({place.bottom - 1, place.left, place.bottom, place.right}, colours.locked_ground);
    const int padding = number > 9999 ? 3 : cell_padding;  // five digits fill the column
    const Rect room {place.top, place.left, place.bottom, place.left + measure::row_number - padding};
    if (number)
        painter.text(room, std::to_string(number), label_font, colours.muted, Align::right);
}

void paint_table_cell(Painter& painter, const Rect& place, bool computed)
{
    // The ground ends one pixel early to spare the line that paint_table_row drew along the
    // bottom, so the row comes before its cells.
    if (computed)
        painter.fill({place.top, place.left, place.bottom - 1, place.right}, colours.zebra);
    painter.fill({place.top, place.left, place.bottom, place.left + 1}, colours.locked_ground);
}

void paint_scroll_bar(Painter& painter, const Rect& thumb)
{
    // The direction is read from the shape of the thumb. It is inset by 3 across and by 2 at its
    // ends, and an empty one paints nothing.
    const bool lies = thumb.width() > thumb.height();
    if (!thumb.empty())
        painter.fill(lies ? thumb.inset(2, 3) : thumb.inset(3, 2), colours.thumb, 3);
}

void paint_bar(Painter& painter, const Rect& place, const Rect& thumb, const Rect& back, const Rect& on,
    const BarLook& look)
{
    using platform::Icon;
    const bool lies = place.width() > place.height();
    if (look.focused)
        paint_ring(painter, place, colours.focus_ring, corner);
    painter.fill(place, look.focused ? colours.accent : colours.locked_border, corner);
    painter.fill(place.inset(1, 1), colours.foot, corner - 1);
    // A disabled bar keeps its arrows in a fainter colour but shows no thumb.
    const Colour ink = look.enabled ? colours.label : colours.border;
    painter.icon(lies ? Icon::arrow_left : Icon::arrow_up, back.inset(2, 2), ink);
    painter.icon(lies ? Icon::arrow_right : Icon::arrow_down, on.inset(2, 2), ink);
    if (look.enabled)
        paint_scroll_bar(painter, thumb);
    painter.tell({.kind = Shown::Kind::field,
        .label = look.label,
        .value = look.value,
        .place = place,
        .focused = look.focused,
        .enabled = look.enabled});
}

void paint_ruler(Painter& painter, const Rect& place, int origin)
{
    constexpr int unit = 10;
    const bool lies = place.width() > place.height();
    painter.push_clip(place);
    painter.fill(place, colours.foot);
    const int from = lies ? place.left : place.top;
    const int to = lies ? place.right : place.bottom;
    // Starts ten ticks before the visible part, since a number whose tick is already out of sight
    // may still reach into it, and never before the origin. The clip cuts off what sticks out.
    for (int tick = std::max(0, (from - origin) / unit - unit); origin + tick * unit < to; ++tick) {
        const int at = origin + tick * unit;
        const int length = tick % 10 == 0 ? measure::ruler : tick % 5 == 0 ? 10 : 6;
        painter.line({lies ? at : place.right - length, lies ? place.bottom - length : at},
            {lies ? at : place.right, lies ? place.bottom : at}, colours.border);
        // Numbers count from 1 while ticks count from 0: with an origin of 40, the tick at 40 says
        // 1 and the one at 140 says 11.
        if (tick % 10 == 0)
            painter.text(Rect {0, 0, 12, 30}.moved(lies ? at + 3 : place.left + 1, lies ? place.top : at + 1),
                std::to_string(tick + 1), ruler_font, colours.label, Align::left);
    }
    painter.pop_clip();
}

void paint_aim(Painter& painter, const Rect& place, Point at)
{
    // A negative coordinate means no line in that direction.
    if (at.y >= 0)
        painter.line({place.left, at.y}, {place.right, at.y}, colours.accent);
    if (at.x >= 0)
        painter.line({at.x, place.top}, {at.x, place.bottom}, colours.accent);
}

void paint_menu_ground(Painter& painter, const Rect& place)
{
    // This frame reaches one pixel past the sides of the place and two below it, so what is
    // repainted when the menu goes must be larger than the place.
    painter.frame(place.inset(-1, -1).moved(0, 1), 0x241B2631, 2, corner + 1);
    painter.fill(place, colours.border, corner);
    painter.fill(place.inset(1, 1), colours.window, corner - 1);
}

void paint_menu_sign(Painter& painter, const Rect& line, MenuSign sign)
{
    using platform::Icon;
    constexpr int side = 12;
    const int top = (line.top + line.bottom - side) / 2;
    const int left = line.left + cell_padding;
    const Rect place {top, left, top + side, left + side};
    const bool checks = sign == MenuSign::check;
    painter.icon(checks                ? Icon::check
            : sign == MenuSign::folded ? Icon::arrow_right
                                       : Icon::arrow_down,
        place, checks ? colours.accent : colours.label);
}

// ---- Progress

void paint_progress(Painter& painter, const Rect& place, int value, int maximum)
{
    // A maximum of 0 or less counts as no progress, and values outside the range are held at its
    // ends. The conversion comes before the division, which would otherwise drop the fraction.
    const double part = maximum > 0 ? std::clamp(static_cast<double>(value) / maximum, 0.0, 1.0) : 0;
    const int height = std::min(8, place.height());
    const int top = (place.top + place.bottom - height) / 2;
    const Rect bar {top, place.left, top + height, place.right};
    painter.fill(bar, colours.locked_border, height / 2);
    const int done = static_cast<int>(std::lround(part * bar.width()));
    // Any visible progress is at least as wide as the bar is high, so that its round ends keep
    // their shape: 1 of 200 on a bar of 400 would be 2 wide and is painted 8 wide.
    if (done > 0)
        painter.fill(
            {bar.top, bar.left, bar.bottom, bar.left + std::max(done, height)}, colours.accent, height / 2);
    // The percentage is cut, not rounded: 199 of 200 is told as 99 %, and 100 % only appears when
    // the maximum is reached.
    painter.tell({.value = std::to_string(static_cast<int>(part * 100)) + " %", .place = place});
}

}
