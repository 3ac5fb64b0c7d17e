/*
 * Turns a band's fields into what a destination gets, and those into marks on a page.
 * resolved_fields walks a module's fields in order: it runs scripts, makes values into text
 * through value_text, joins the pieces of a text and loads pictures into the session.
 * PageDrawing::draw then puts resolved bands on a page, carrying the character spacing from one
 * band to the next, and finished aligns the prices once the page is whole. The picture store and
 * the draw procedure are shared by all prints, so they are set before the bands that need them.
 */
#include "kt4/printing/fields.h"

#include "kt4/base/convert.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"
#include "kt4/files/small_database.h"
#include "kt4/forms/layout.h"
#include "kt4/platform/program_fonts.h"
#include "kt4/printing/variables.h"

#include <algorithm>
#include <map>
#include <utility>

namespace printing {

using platform::Page;
using platform::PageLine;
using platform::PageText;

// Not owned: whoever sets it keeps the store alive until another takes its place. While it is
// null, no picture is loaded.
static const SDB* picture_store = nullptr;
static DrawProcedure draw_procedure = nullptr;

// ---- Values as texts

// An amount in two currencies names the precision classes of both, the lira's and the euro's.
static Kt2DisplayItem for_currency(Kt2DisplayItem shown)
{
    constexpr Kt2DisplayItem of_lire = display::first_class >> 2 | display::first_class >> 5;
    constexpr Kt2DisplayItem of_euro = display::first_class >> 3 | display::first_class >> 4;
    // One bit of each group is enough to count as both. With 'E' at 2 the lira's bits go and the
    // euro's stay, otherwise the other way round; an amount in one currency passes unchanged.
    if (!(shown & of_lire) || !(shown & of_euro))
        return shown;
    return shown & ~(Kt2GetDollarVar('E') == 2 ? of_lire : of_euro);
}

// No text has all these bits: its conversion's number, which stands there, is far smaller.
static bool is_unit_price(Kt2DisplayItem shown)
{
    // The last two bits name a class of each currency, so the test needs the field's own `shown`:
    // for_currency would have taken one of them away.
    constexpr Kt2DisplayItem unit_price
        = display::fit_decimals | display::round | display::first_class >> 3 | display::first_class >> 5;
    return (shown & unit_price) == unit_price;
}

static std::size_t decimals_in(std::string_view figure)
{
    const std::size_t comma = figure.find(decimal_separator());
    return comma == figure.npos ? 0 : figure.size() - comma - 1;
}

// A company that sells screws has four decimals, and yet a drill costs 129,90. Blanks take the room of the
// zeros, so that a character printer keeps its columns.
static std::string without_idle_zeros(std::string price)
{
    constexpr std::size_t usual_decimals = 2;
    const std::size_t width = price.size();
    // Blanks at the end go first, or decimals_in would count them and back() would not be a zero.
    // With a comma as separator "129,9000" becomes "129,90  " and "0,1250" becomes "0,125 ". A
    // price of nothing but blanks is emptied, skips the loop and gets its width back.
    price.erase(price.find_last_not_of(' ') + 1);
    while (decimals_in(price) > usual_decimals && price.back() == '0')
        price.pop_back();
    price.resize(width, ' ');
    return price;
}

template <class Number>
static std::string moment_text(Number moment, std::uint16_t type, Kt2DisplayItem shown)
{
    const auto bytes = std::as_bytes(std::span(&moment, 1));
    if (Kt2DisplayItemLen(shown) != 0)
        return to_display(bytes, type, shown);
    return std::string(trim(to_display(bytes, type, shown | display::width_mask)));
}

std::optional<std::string> value_text(const PrintSession& session, const Kt2Image& image,
    std::span<const std::int32_t> path, Kt2DisplayItem shown)
{
    if (path.front() == field_kind::page_number)
        return to_display(std::as_bytes(std::span(&session.page_number, 1)), item_type::integer, shown);
    if (path.front() == field_kind::date)
        return moment_text(session.printed_at.day, item_type::date, shown);
    if (path.front() == field_kind::time)
        return moment_text(session.printed_at.time, item_type::time, shown);
    const DataPointer item = Kt2ImageElemToDataPointerEx(image, path);
    if (item.value.empty())
        return {};
    if (item.type != item_type::fixed)
        return to_display(item.value, item.type, shown);
    const std::string figure = to_display(item.value, item.type, for_currency(shown));
    return is_unit_price(shown) ? without_idle_zeros(figure) : figure;
}

static std::string PM_field_to_string(const PrintSession& session, Module& module, const BandField& field)
{
    // The kind is the first step and data holds the others, four bytes each: 8 bytes make a path
    // of 3. Steps beyond 15 are dropped, and so are odd bytes at the end.
    std::array<std::int32_t, 16> path {field.kind};
    const std::size_t steps = std::min(field.data.size() / sizeof(std::int32_t), path.size() - 1);
    std::memcpy(&path[1], field.data.data(), steps * sizeof(std::int32_t));
    const auto text = value_text(
        session, module.image(), std::span(path).first(1 + steps), field.shown & ~display::alignment_mask);
    return text ? std::string(trim(*text)) : std::string();
}

static void set_text(BandField& field, std::string_view text)
{
    field.kind = field_kind::text;
    // The length goes into the width bits, so a text longer than their mask is cut, or it would
    // spill into the other bits.
    field.data = text.substr(0, display::width_mask);
    field.shown = (field.shown & ~display::width_mask) | static_cast<Kt2DisplayItem>(field.data.size());
}

// Words around values that are all empty say nothing: "Tel. " without a number. Nor do those of one part
// among others with points between them, nor the last ones before an empty value: "Doc. 5 del ".
static BandField joined(const PrintSession& session, Module& module, std::span<const BandField> pieces)
{
    static const std::string point = from_utf8(" · ");
    std::string text;
    std::string part;
    bool has_values = false;
    std::size_t last_value = 0;  // that says something ends there in the part; 0 = none does
    std::size_t last_empty = 0;
    // Closes the part gathered so far, adds it to the text if it says something, and clears the
    // state for the next. "Tel. ", an empty value, " · Fax " and 55 give "Fax 55": the first part
    // has a value, but last_value is still 0.
    const auto end_part = [&] {
        // For "Doc. ", 5, " del " and an empty value, last_value is 6 and last_empty is 11, the
        // part's length, so the part is cut at the first blank from 6 on: "Doc. 5". What touches
        // the value, as in "5%", stays. An empty value with words after it cuts nothing.
        if (last_value > 0 && last_empty == part.size())
            part.erase(std::min(part.find(' ', last_value), part.size()));
        // Words that are the single piece of their text keep their outer blanks, and the loop
        // below doesn't split them at points.
        const std::string_view words = pieces.size() > 1 ? trim(part) : part;
        // A part in brackets follows after a blank, others after a point. Words without a value
        // among them are kept.
        if (!words.empty() && (last_value > 0 || !has_values))
            text.append(text.empty() ? "" : words.starts_with('(') ? " " : point).append(words);
        part.clear();
        has_values = false;
        last_value = last_empty = 0;
    };
    for (const BandField& piece : pieces) {
        std::string words = piece.is_value() ? PM_field_to_string(session, module, piece) : piece.data;
        if (!piece.is_value() && pieces.size() > 1) {
            for (std::size_t end; (end = words.find(point)) != words.npos;
                 words.erase(0, end + point.size())) {
                part.append(words, 0, end);
                end_part();
            }
        }
        part += part.ends_with(' ') && words.starts_with(' ') ? words.substr(1) : words;
        if (piece.is_value()) {
            has_values = true;
            (words.empty() ? last_empty : last_value) = part.size();
        }
    }
    end_part();
    // Place, font, flags and alignment are those of the first piece; the others give their words
    // alone.
    BandField field = pieces.front();
    set_text(field, text);
    return field;
}

static void PMGetPict(Pictures& pictures, std::int32_t picture)
{
    // Loaded once for a session. A picture that isn't found leaves no entry, and add_picture then
    // passes over it.
    if (!picture_store || pictures.contains(picture))
        return;
    const SDB* found_in = nullptr;
    if (const std::int32_t file = SDBGetReferenceEx(*picture_store, id("pict"), picture, &found_in);
        file >= 1)
        pictures.emplace(picture, SDBGetHFile(*found_in, file));
}

static void run_script(PrintSession& session, Module& module, const BandField& field)
{
    if (field.data.size() < 2)
        return;
    // The script stands behind a block whose length is in the first two bytes, high byte first: a
    // length of 3 puts the script at byte 5.
    const std::size_t start = 2 + load_big<std::uint16_t>(field.data.data());
    if (start < field.data.size())
        run_print_script(session, module, std::string_view(field.data).substr(start));
}

static constexpr Code spacing_variable = id("__CS");

std::vector<BandField> resolved_fields(PrintSession& session, Module& module)
{
    std::vector<BandField> resolved;
    resolved.reserve(module.fields.size());
    const auto is_text
        = [](const BandField& field) { return field.is_value() || field.kind == field_kind::text; };
    // Scripts run in their place among the fields, so what one changes can show in the fields
    // after it, not in texts already made. They must not add or remove fields, for the loop holds
    // an iterator into them.
    for (auto field = module.fields.begin(); field != module.fields.end(); ++field) {
        if (field->kind == field_kind::computed) {
            const int before = character_spacing();
            run_script(session, module, *field);
            // A script leaves a field behind when it has changed the spacing. A destination may
            // draw much later, so the change travels with the band as two numbers, the variable
            // and its value, which PageDrawing::draw reads.
            if (character_spacing() == before)
                continue;
            resolved.push_back({.kind = field_kind::setting});
            resolved.back().add_number(static_cast<std::int32_t>(spacing_variable));
            resolved.back().add_number(character_spacing());
        } else if (is_text(*field)) {
            // Takes in the pieces that follow for as long as they are marked goes_on; a picture,
            // line or script between them ends the text. field then moves to the last piece, from
            // which the loop steps on.
            const auto end = std::find_if(field + 1, module.fields.end(),
                [&](const BandField& next) { return !is_text(next) || !(next.flags & field_flag::goes_on); });
            resolved.push_back(joined(session, module, {field, end}));
            field = end - 1;
        } else {
            if (field->kind == field_kind::picture && !field->numbers().empty())
                PMGetPict(session.pictures, field->numbers().front());
            resolved.push_back(*field);
        }
    }
    return resolved;
}

void run_scripts(PrintSession& session, Module& module)
{
    for (const BandField& field : module.fields)
        if (field.kind == field_kind::computed)
            run_script(session, module, field);
}

// ---- Marks

static constexpr double hairline = 0.25;

static int size_of(const BandFont& font)
{
    return font.size == 0 ? font_slot_size(font.slot) : font.size;
}

// What a field's font leaves open is as the band has it.
static platform::PageFont page_font(const PlacedBand& band, const BandField& field)
{
    constexpr int plain_size = 12;
    // Slot, size and face fall back separately, from the field's own font to the band's and then
    // to a plain value. In the program's own font, size 9 with 5 tenths gives 9.5; in a slot's
    // font, tenths and grey count for nothing.
    const BandFont& font = field.flags & field_flag::own_font ? field.font : band.font;
    const int slot = font.slot == BandFont::own ? band.font.slot : font.slot;
    const bool own = slot == BandFont::own;
    const int size = size_of(font) > 0 ? size_of(font)
        : size_of(band.font) > 0       ? size_of(band.font)
                                       : plain_size;
    const int face = font.face == FontDescription::as_it_is ? band.font.face : font.face;
    return {own ? 0 : WPU_MacFontNumber(slot), size + (own ? font.tenths / 10.0 : 0),
        static_cast<unsigned>(face == FontDescription::as_it_is ? 0 : face)
            | (band.flags & module_flag::bold ? platform::font_style::bold : 0),
        own ? font.grey : 0};
}

static PageText text_mark(const PlacedBand& band, const BandField& field, Rect box, int spacing)
{
    constexpr PageText::Side sides[]
        = {PageText::Side::left, PageText::Side::right, PageText::Side::centre, PageText::Side::left};
    box.right -= field.flags & field_flag::narrower ? 1 : 0;
    return {box, field.data, page_font(band, field), sides[(field.shown & display::alignment_mask) >> 8],
        (field.flags & field_flag::squeezes) != 0, (field.flags & field_flag::wraps) != 0,
        field.flags & field_flag::spread ? spacing : 0};
}

static PageLine pen_of(const BandFont& pen)
{
    // The slot of a pen holds pen_flag bits. The hairline flag wins over the width; size 1 with 5
    // tenths gives 1.5, and a width of 0 becomes 1.
    const double width = pen.size + pen.tenths / 10.0;
    return {.width = pen.slot & pen_flag::hairline ? hairline
            : width > 0                            ? width
                                                   : 1,
        .grey = pen.grey,
        .dashed = (pen.slot & pen_flag::dashed) != 0};
}

static void add_line(Page& page, PageLine pen, Point from, Point to)
{
    pen.from = {static_cast<double>(from.x), static_cast<double>(from.y)};
    pen.to = {static_cast<double>(to.x), static_cast<double>(to.y)};
    page.lines.push_back(pen);
}

static void add_borders(Page& page, const PageLine& pen, int sides, const Rect& box)
{
    // Right and bottom lie just outside the box: one from 10 to 110 has its right border at 109.
    const int right = box.right - 1;
    const int bottom = box.bottom - 1;
    if (sides & field_flag::top_border)
        add_line(page, pen, {box.left, box.top}, {right, box.top});
    if (sides & field_flag::right_border)
        add_line(page, pen, {right, box.top}, {right, bottom});
    if (sides & field_flag::bottom_border)
        add_line(page, pen, {box.left, bottom}, {right, bottom});
    if (sides & field_flag::left_border)
        add_line(page, pen, {box.left, box.top}, {box.left, bottom});
}

static void add_picture(
    Page& page, const PlacedBand& band, const BandField& field, const Rect& box, const Pictures& pictures)
{
    const std::int32_t picture = field.numbers().empty() ? 0 : field.numbers().front();
    // The same bit means squeezes in a text, so it is read this way for pictures alone. The mode
    // below is bits 5 and 6: flags of 0x40 give mode 2.
    if (field.flags & field_flag::drawn_by_program) {
        if (draw_procedure)
            draw_procedure(page, band.image, picture, box);
    } else if (const auto found = pictures.find(picture); found != pictures.end()) {
        page.pictures.push_back(
            {box, found->second, static_cast<unsigned>(field.flags >> field_flag::picture_mode_shift & 3)});
    }
}

void PageDrawing::draw(const PlacedBand& band, const Pictures& pictures)
{
    constexpr int all_sides = 0x0F;
    for (const BandField& field : band.fields) {
        const Rect box = AdjustRect(field.place, band.place);
        // With borders_only the switch gets 0, which is no case here, so each field skips its
        // marks and still gets its borders below.
        switch (band.borders_only ? 0 : field.kind) {
        case field_kind::setting:
            if (const auto words = field.numbers();
                words.size() >= 2 && std::cmp_equal(words[0], spacing_variable))
                spacing = words[1];
            break;
        case field_kind::cancellation:
            add_line(page, {.width = hairline}, {box.left, box.top}, {box.right, box.top});
            add_line(page, {.width = hairline}, {box.right, box.top}, {box.left, box.bottom});
            break;
        case field_kind::frame:
            add_borders(page, pen_of(field.font), all_sides, box);
            break;
        case field_kind::line:
            add_line(page, pen_of(field.font), {box.left, box.top}, {box.right, box.bottom});
            break;
        case field_kind::picture:
            add_picture(page, band, field, box, pictures);
            break;
        case field_kind::text:
            if (field.data.empty())
                break;
            // The index of the text about to be added. Unlike a pointer, it stays right when texts
            // grows.
            if (is_unit_price(field.shown))
                prices.push_back(page.texts.size());
            page.texts.push_back(text_mark(band, field, box, spacing));
            break;
        }
        add_borders(
            page, {.width = field.flags & field_flag::hairline_borders ? hairline : 1}, field.flags, box);
    }
}

// The commas of a column stand one below the other, though some of its prices have more decimals.
Page PageDrawing::finished()
{
    std::map<int, std::size_t> most_decimals;  // by the column's right edge
    for (const std::size_t price : prices) {
        std::size_t& most = most_decimals[page.texts[price].box.right];
        most = std::max(most, decimals_in(page.texts[price].text));
    }
    // Needs the maxima of the whole page, hence a second pass. With "129,90" and "0,125" in one
    // column the most is 3, so digits_after is 1 for the first and 0 for the second.
    for (const std::size_t price : prices) {
        PageText& text = page.texts[price];
        text.digits_after = static_cast<int>(most_decimals[text.box.right] - decimals_in(text.text));
    }
    // The page is moved out, so a drawing is finished once and then replaced.
    return std::move(page);
}

std::vector<std::string> lines_of(const Page& page)
{
    constexpr int same_line = 4;  // points between the baselines of texts in different sizes
    const auto baseline = [](const PageText* text) { return text->box.top + text->font.size; };
    std::vector<const PageText*> texts;
    for (const PageText& text : page.texts)
        texts.push_back(&text);
    std::ranges::stable_sort(texts, {}, baseline);
    std::vector<std::string> lines;
    for (auto first = texts.begin(); first != texts.end();) {
        // Compares with the first text of the line, not the one before: baselines of 100, 103 and
        // 105 give a line of two and a new one, though 105 is near 103.
        const auto end = std::find_if(first, texts.end(),
            [&, top = baseline(*first)](const PageText* text) { return baseline(text) > top + same_line; });
        std::ranges::stable_sort(first, end, {}, [](const PageText* text) { return text->box.left; });
        std::string& line = lines.emplace_back();
        for (; first != end; ++first)
            add_to_list(line, to_utf8((*first)->text), "  ");
    }
    return lines;
}

bool line_has(const std::string& line, std::span<const std::string> texts)
{
    // Blanks at both ends let the first and last texts match as whole ones, while "Tot" isn't
    // found in "Totale".
    const std::string all = "  " + line + "  ";
    std::size_t from = 0;
    for (const std::string& text : texts) {
        if (from = all.find("  " + text + "  ", from); from == all.npos)
            return false;
        // Stops before the two blanks behind the text, since they also stand before the next one.
        // In "  A  B  ", A is found at 0 and B is sought from 3.
        from += 2 + text.size();
    }
    return true;
}

}

const SDB* PMSetSDB(const SDB* pictures)
{
    return std::exchange(printing::picture_store, pictures);
}

printing::DrawProcedure PMSetDrawProc(printing::DrawProcedure procedure)
{
    return std::exchange(printing::draw_procedure, procedure);
}
