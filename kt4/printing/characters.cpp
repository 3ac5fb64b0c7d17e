/*
 * Prints pages as lines and columns of characters on paper that can only move forward. bound()
 * must come first, as it sets the size of the page; then each band looks up its module and runs
 * the module's stream, a row of plain bytes mixed with escaped steps. Text goes through write(),
 * which keeps count of the position, and leaves by put(), while commands leave by command(); a
 * derived class supplies these. The first failure is kept, stops further output and is what the
 * page methods return. The text file at the end collects bytes into lines and writes them as
 * UTF-8.
 */
#include "kt4/printing/characters.h"

#include "kt4/base/convert.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "kt4/printing/fields.h"
#include "kt4/printing/stream_code.h"
#include "kt4/printing/variables.h"

#include <algorithm>

namespace printing {

int pitch_command(const PageLayout& layout, int columns)
{
    using namespace printer_command;
    constexpr int wide_paper = 132;
    // Paper of 132 columns or more ignores the layout's flags and gets the plain pitch. When both
    // flags are set, the narrowest pitch wins.
    const std::int32_t flags = columns >= wide_paper ? 0 : layout.flags;
    return flags & layout_flag::narrowest_pitch ? narrowest_pitch
        : flags & layout_flag::narrow_pitch     ? narrow_pitch
                                                : plain_pitch;
}

Result CharacterDestination::open(PrintSession& session)
{
    session.in_characters = true;
    session.paper = {};
    return 0;
}

Result CharacterDestination::bound(PrintSession& session)
{
    lines = session.layout->lines_per_page > 0 ? session.layout->lines_per_page : session.lines_per_page;
    columns = session.characters_per_line;
    // From here on the page is measured in lines and columns, and so are the places of the bands.
    session.page = {0, 0, lines, columns};
    return 0;
}

Result CharacterDestination::begin_page(PrintSession& session)
{
    // The printer is set up once for this destination, not once for each page.
    if (std::exchange(initialised, true))
        return failure;
    send_command(printer_command::initialise);
    send_command(pitch_command(*session.layout, columns));
    return failure;
}

Result CharacterDestination::band(PrintSession& session, const PlacedBand& band)
{
    Module* module = pm_find_id(*session.layout, band.id);
    if (!module) {
        // A module that can't be found leaves a visible mark over the band's lines instead of an
        // unnoticed gap.
        cancel_to(band.place.bottom);
        return failure;
    }
    const bool bold = band.flags & module_flag::bold;
    go_to(band.place.top, 1);
    if (bold)
        send_command(printer_command::bold_on);
    if (!band.borders_only)
        run_stream(session, *module);
    if (bold)
        send_command(printer_command::bold_off);
    // Moves on to the bottom even if the stream wrote less or nothing, so the next band starts
    // from a known line.
    go_to(band.place.bottom, 1);
    return failure;
}

Result CharacterDestination::end_page(PrintSession&)
{
    if (!feeds_forms) {
        // Feeds the remaining lines until the count wraps to 1. After an exactly full page the
        // position is 1, 1 already, and no empty page follows.
        go_to(1, 1);
        return failure;
    }
    send('\f');
    line = column = 1;
    return failure;
}

// ---- The carriage

void CharacterDestination::send(char byte)
{
    // Output stops after a failure but the callers go on counting lines and columns, so their
    // loops still come to an end.
    if (failure.ok())
        failure = put(byte);
}

void CharacterDestination::send_command(int number)
{
    if (failure.ok())
        failure = command(number);
}

void CharacterDestination::end_line()
{
    // Blanks still waiting are dropped here, so no line ends in them.
    blanks = 0;
    send('\r');
    if (!feeds_lines)
        send('\n');
    column = 1;
    // Runs from 1 to lines and then back to 1: with 60 lines, 59 gives 60 and 60 gives 1. lines
    // must not be 0 here, which is why bound() has to come first.
    line = line % lines + 1;
}

void CharacterDestination::write(char character)
{
    if (character == '\r')
        return end_line();
    if (character == ' ') {
        // Blanks are counted, and sent when something visible follows. The column moves at once,
        // so column - blanks is where the sent text ends; place_text() relies on that.
        ++blanks;
    } else {
        for (; blanks > 0; --blanks)
            send(' ');
        send(character);
    }
    if (character == '\n')
        line = line % lines + 1;
    else if (static_cast<unsigned char>(character) >= ' ')
        ++column;
}

// Paper moves one way: a line above this one lies on the next page. 0 = where it is.
void CharacterDestination::go_to(int to_line, int to_column)
{
    to_line = std::clamp(to_line ? to_line : line, 1, lines);
    to_column = to_column ? to_column : column;
    const bool same_line = to_line == line;
    if (to_column < column)
        end_line();
    while (line != to_line && !same_line)
        end_line();
    while (column < to_column)
        write(' ');
}

void CharacterDestination::cancel_to(int last)
{
    if (column != 1)
        end_line();
    // Stops at the page's last line at the latest. The line count wraps, so a larger limit would
    // never be reached. With 80 columns the first line gets 80 stars and each later one a single
    // star in column 53.
    for (bool first = true; line < std::min(last, lines); first = false) {
        while (column < (first ? columns : 2 * columns / 3))
            write(first ? '*' : ' ');
        write('*');
        end_line();
    }
}

// ---- Streams

// What lies behind the stream's end is 0.
template <class Number> static Number take(std::string_view& rest)
{
    // Numbers lie in the stream with the highest byte first. If too few bytes are left, the result
    // is 0 and those bytes are used up as well.
    const Number number = rest.size() < sizeof(Number) ? 0 : load_big<Number>(rest.data());
    rest.remove_prefix(std::min(rest.size(), sizeof(Number)));
    return number;
}

static char as_printed(char character)
{
    constexpr char no_break_space = static_cast<char>(160);
    // Compared as char on both sides; against the plain number 160 a signed char would never
    // match.
    return character == no_break_space ? ' ' : character;
}

static std::string sample_text(
    const Kt2Image& image, std::span<const std::int32_t> path, Kt2DisplayItem shown)
{
    // The path must have at least one element; take_value() returns before this for an empty one.
    if (path.front() == field_kind::page_number)
        return PuppetString("a5", item_type::integer, shown);
    if (path.front() == field_kind::date)
        return PuppetString("a906041970", item_type::date, shown);
    if (path.front() == field_kind::time)
        return PuppetString("a906041970123456", item_type::time, shown);
    const DataPointer item = Kt2ImageElemToDataPointerEx(image, path);
    return item.value.empty() ? "" : PuppetString("a9010155125501", item.type, shown);
}

static std::string take_value(const PrintSession& session, Module& module, char step, std::string_view& rest)
{
    const Kt2DisplayItem shown = swap_bytes(take<Kt2DisplayItem>(rest));
    // A plain value has one name of 16 bits; a value by path has a count in one byte and then
    // names of 32 bits. All are read before anything is decided, so that the stream stands behind
    // the value in every case.
    std::vector<std::int32_t> path(step == stream_code::value ? 1 : take<std::uint8_t>(rest));
    for (std::int32_t& name : path)
        name = step == stream_code::value ? take<std::int16_t>(rest) : take<std::int32_t>(rest);
    if (path.empty())
        return {};
    return session.sample ? sample_text(module.image(), path, shown)
                          : value_text(session, module.image(), path, shown).value_or("");
}

namespace {

enum class Values { in_their_room, closed_up };

}

// In their room, values make every phrase equally long, whatever they are.
static std::string phrase_text(
    const PrintSession& session, Module& module, std::string_view phrase, Values values)
{
    std::string text;
    bool has_values = false;
    bool says_something = false;
    while (!phrase.empty()) {
        const char byte = take<char>(phrase);
        if (byte != stream_code::escape) {
            text += as_printed(byte);
            continue;
        }
        const char step = take<char>(phrase);
        const std::string value = take_value(session, module, step, phrase);
        has_values = true;
        says_something |= !trim(value).empty();
        text += values == Values::closed_up ? trim(value) : value;
    }
    // When all the values are blank, the fixed words go too: a label of 5 characters before an
    // empty value of 8 becomes 13 blanks, and what follows keeps its column. A phrase without
    // values stays as it is.
    return says_something || !has_values ? text : std::string(text.size(), ' ');
}

void CharacterDestination::run_stream(PrintSession& session, Module& module)
{
    std::string_view rest = module.stream;
    // A zero byte ends the stream, and so does its real end, where take() gives 0.
    while (const char byte = take<char>(rest)) {
        if (byte == stream_code::escape)
            run_step(session, module, rest);
        else
            write(as_printed(byte));
    }
}

void CharacterDestination::run_step(PrintSession& session, Module& module, std::string_view& rest)
{
    const auto byte = [&] { return take<std::uint8_t>(rest); };
    switch (const char step = take<char>(rest)) {
    case stream_code::escape_itself:
        return write(stream_code::escape);
    case stream_code::repeat: {
        // Read into a variable first, since the count comes before the character in the stream.
        const int count = byte();
        for (const char character : std::string(static_cast<std::size_t>(count), take<char>(rest)))
            write(character);
        return;
    }
    case stream_code::go_to:
    case stream_code::move: {
        const bool from_here = step == stream_code::move;
        // Has its own statement because the order in which a call's arguments are worked out isn't
        // fixed, and the line comes before the column in the stream.
        const int down = from_here ? line + take<std::int8_t>(rest) : byte();
        return go_to(down, from_here ? column + take<std::int8_t>(rest) : byte());
    }
    case stream_code::command:
        return send_command(byte());
    case stream_code::value:
    case stream_code::value_by_path:
        return write_text(take_value(session, module, step, rest));
    case stream_code::phrase: {
        const std::size_t length = std::min<std::size_t>(take<std::uint16_t>(rest), rest.size());
        write_text(phrase_text(session, module, rest.substr(0, length), Values::in_their_room));
        return rest.remove_prefix(length);
    }
    case stream_code::placed: {
        // Counted from 0 in the stream, from 1 on paper.
        const int from = 1 + take<std::uint16_t>(rest);
        const int room = take<std::uint16_t>(rest);
        const bool at_right = byte() != 0;
        const std::size_t length = std::min<std::size_t>(take<std::uint16_t>(rest), rest.size());
        place_text(trim(phrase_text(session, module, rest.substr(0, length), Values::closed_up)), from, room,
            at_right);
        return rest.remove_prefix(length);
    }
    case stream_code::script: {
        const std::size_t first = take<std::uint16_t>(rest);
        const std::size_t length = std::min(first + take<std::uint16_t>(rest), rest.size());
        run_print_script(session, module, rest.substr(0, length));
        return rest.remove_prefix(length);
    }
    default:
        return;
    }
}

// What people have typed never steers the printer.
void CharacterDestination::write_text(std::string_view text)
{
    // Each control character becomes one blank, so the text keeps its length and the columns
    // behind it hold.
    for (const char character : text)
        write(static_cast<unsigned char>(character) < ' ' ? ' ' : character);
}

// Where it stands on paper, unless the text before it reaches so far.
void CharacterDestination::place_text(std::string_view text, int from, int room, bool at_right)
{
    // The first column after what was really sent. Blanks that still wait can be taken back, so a
    // placed text may start left of the current column.
    const int written = column - blanks;
    const int start = at_right ? from + room - static_cast<int>(text.size()) : from;
    // Leaves at least one blank after earlier text. With 10 characters sent, a room of 10 from
    // column 21 and 4 characters at the right, the text starts at 27 after 16 blanks and ends in
    // column 30.
    column = std::max(start, written > 1 ? written + 1 : 1);
    blanks = column - written;
    write_text(text);
    while (column < from + room)
        write(' ');
}

// ---- A text file

namespace {

class TextFile final : public CharacterDestination {
public:
    explicit TextFile(std::string path)
        : path(std::move(path))
    {
        // end_line() then sends a carriage return alone, which put() takes as the sign to write
        // the line out.
        feeds_lines = true;
    }

    Result open(PrintSession& session) override
    {
        const Result created = file.create(path);
        return created.ok() ? CharacterDestination::open(session) : created;
    }
    Result finish(PrintSession&) override
    {
        const Result written = write_text();
        // The new file takes its place after the last unfinished line has been written; if that
        // fails, it doesn't.
        return written.ok() ? file.take_place() : written;
    }

private:
    Result put(char byte) override
    {
        text += byte;
        return byte == '\r' ? write_text() : Result();
    }
    Result write_text()
    {
        // The line is emptied in the same step, so it isn't written twice. The converted text
        // needs a name because the span below points into it.
        const std::string line = to_utf8(std::exchange(text, {}));
        return file.append(std::as_bytes(std::span(line)));
    }

    const std::string path;
    NewFile file;
    std::string text;  // of the line that is being written
};

}

std::unique_ptr<Destination> text_destination(std::string path)
{
    return std::make_unique<TextFile>(std::move(path));
}

}
