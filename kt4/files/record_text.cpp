/*
 * Writes records as lines of text and reads such lines back into the fields of a record, both by
 * the columns of a type. A type starts with plain tab-separated rules or is loaded from a stored
 * resource, and may have further lists of columns, the variants. For writing, each column's field
 * is looked up in the record and added to a line. For reading, RecordText gathers a line, turns it
 * into the program's characters and cuts it into fields. A line stays begun between calls, so its
 * variant can be read first and its other fields afterwards.
 */
#include "kt4/files/record_text.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/files/delimited.h"
#include "kt4/files/record_values.h"

#include <algorithm>
#include <optional>
#include <utility>

using namespace record_values;

namespace {

constexpr std::int32_t first_code = 1 << 24;  // in a path, what is smaller counts repetitions

// ---- The stored form of a type: a head with the classes of the characters, then an area with its lists. A
// list is a column after the other, up to one without steps.

constexpr std::size_t variant_count = 20;
// The places kept at 24 and 28 count from the area behind the head, not from the start of the
// resource.
constexpr std::size_t variant_table = 24;
constexpr std::size_t main_list = 28;
constexpr std::size_t classes_place = 32;
constexpr std::size_t head_length = 288;
constexpr std::size_t first_variant = 42;  // in its table, whose entries have 8 bytes
constexpr std::size_t column_length = 42;
constexpr std::size_t conversion_place = 40;
constexpr std::uint32_t most_steps = 9;

// Subtracts instead of adding, so a huge place from a damaged file can't wrap around. With 100
// bytes, place 98 and length 4, the 2 bytes left are too few.
bool holds(std::span<const std::byte> area, std::size_t place, std::size_t length)
{
    return place <= area.size() && length <= area.size() - place;
}

// A column has 42 bytes: the number of steps in the first 4, up to 9 steps of 4 bytes each, and
// the conversion at 40. Columns read before an error stay in the list; IEMLoadType throws them
// away.
Result read_list(std::span<const std::byte> area, std::size_t place, std::vector<IEMColumn>& columns)
{
    for (;; place += column_length) {
        // Checks just the count at first, because the closing one may stand at the very end of the
        // area with no whole column behind it.
        if (!holds(area, place, sizeof(std::int32_t)))
            return bad_argument;
        const auto steps = load_little<std::uint32_t>(&area[place]);
        if (steps == 0)
            return 0;
        if (steps > most_steps || !holds(area, place, column_length))
            return bad_argument;
        IEMColumn column;
        for (std::uint32_t step = 1; step <= steps; ++step)
            column.path.push_back(load_little<std::int32_t>(&area[place + 4 * step]));
        column.conversion = load_little<std::uint16_t>(&area[place + conversion_place]);
        columns.push_back(std::move(column));
    }
}

Result read_type(std::span<const std::byte> stored, IEMType& type)
{
    if (stored.size() < head_length)
        return outside_range;
    const auto area = stored.subspan(head_length);
    std::ranges::transform(stored.subspan(classes_place, type.classes.size()), type.classes.begin(),
        [](std::byte bits) { return std::to_integer<std::uint8_t>(bits); });
    if (const Result read = read_list(area, load_little<std::uint32_t>(&stored[main_list]), type.columns);
        !read.ok())
        return read;
    const auto variants = load_little<std::uint32_t>(&stored[variant_count]);
    const std::size_t table = load_little<std::uint32_t>(&stored[variant_table]) + first_variant;
    // The count is held against the area's size before it is multiplied, then the whole table is
    // checked once, so the loop can read its entries without further checks.
    if (variants > area.size() / 8 || (variants > 0 && !holds(area, table, 8 * std::size_t {variants})))
        return bad_argument;
    for (std::size_t variant = 0; variant < variants; ++variant) {
        // The place of the list is in the second half of an entry. With a table starting at 42,
        // that of the second variant is read at 42 + 8 + 4 = 54.
        const auto list = load_little<std::uint32_t>(&area[table + 8 * variant + 4]);
        if (const Result read = read_list(area, list, type.variants.emplace_back()); !read.ok())
            return read;
    }
    return 0;
}

// Variants count from 1, so number 1 is the first list in the vector, and -1 means the main list.
// For 0 or a number past the last it gives null, which the callers answer with bad_argument.
const std::vector<IEMColumn>* columns_of(const IEMType& type, std::int32_t variant)
{
    if (variant == -1)
        return &type.columns;
    return variant >= 1 && variant <= std::ssize(type.variants) ? &type.variants[variant - 1] : nullptr;
}

// Finds fields that mostly follow each other as the columns do.
class FieldFinder {
public:
    explicit FieldFinder(const Kt2Image& image)
        : record(image)
    {
    }

    // A path of one step first tries the item at `next`, which spares a search while record and
    // columns have the same order. Longer paths are searched for each time. A field that isn't
    // there gives an empty pointer.
    DataPointer find(const IEMColumn& column)
    {
        if (column.path.size() == 1 && next < record.items.size()
            && record.items[next].id == static_cast<Code>(column.path[0]))
            return Kt2DataItemToDataPointer(record.items[next++], record.data);
        Kt2DataItem item;
        const std::int32_t place = SearchKt2DataItemEx(record, column.path, &item);
        if (place < 0)
            return {};
        if (column.path.size() == 1)
            next = static_cast<std::size_t>(place);
        return Kt2DataItemToDataPointer(item, record.data);
    }

private:
    // Held by reference: the record must outlive the finder, and its items must not change while
    // it is in use.
    const Kt2Image& record;
    std::size_t next = 0;
};

// ---- Lines

class LineWriter {
public:
    LineWriter(std::string& text, const IEMType& type)
        : out(text)
        , type(type)
    {
    }

    void add(std::string_view field, std::size_t width = 0)
    {
        // The separator goes before every field except the first, so none is left over at the end
        // of the line.
        if (!std::exchange(is_first, false))
            out += type.separator;
        if (type.for_spreadsheets) {
            out += as_field(trim(field), type.separator);
            return;
        }
        out += field;
        // The minimum keeps the unsigned difference from wrapping: a field of 5 in a width of 8
        // gets 3 blanks, one of 10 gets none and isn't shortened.
        out.append(width - std::min(width, field.size()), ' ');
    }
    // Any end but cr leaves a tab, so the caller can go on in the same line.
    void end(LineEnd end) { out += end == LineEnd::cr ? '\r' : '\t'; }

private:
    std::string& out;
    const IEMType& type;
    bool is_first = true;
};

// Numbers from 0 up to first_code are repetitions and go in brackets right behind what precedes
// them: 2 adds "[2]". Negative steps count as codes.
std::string path_text(const IEMColumn& column)
{
    std::string text;
    for (const std::int32_t step : column.path)
        if (step >= 0 && step < first_code)
            text += '[' + std::to_string(step) + ']';
        else
            add_to_list(text, code_text(static_cast<Code>(step)), ".");
    return text;
}

}

// ---- Types

IEMType::IEMType()
{
    // The line feed isn't set here, because its meaning depends on the file; read_line decides it
    // each time.
    classes['\t'] = character_class::ends_field;
    classes['\r'] = classes['\v'] = character_class::ends_record;
}

void IEMType::use_spreadsheets(char by)
{
    // The old separator is cleared before the new one is set. The other way round, choosing the
    // same character again would leave a type without a separator.
    classes[static_cast<unsigned char>(separator)] = 0;
    classes[static_cast<unsigned char>(by)] = character_class::ends_field;
    separator = by;
    for_spreadsheets = true;
}

// Empties the type before loading and again after a failure, as read_type fills it piece by piece
// and may stop halfway.
Result IEMLoadType(IEMType& type, const SRResFile& file, std::int32_t id)
{
    type = {};
    std::span<const std::byte> stored;
    Result loaded = SRLoadResource(file, ::id("iems"), id, stored);
    if (loaded.ok())
        loaded = read_type(stored, type);
    if (!loaded.ok())
        type = {};
    return loaded;
}

// The type gets copies of the stored values, so it doesn't need the store afterwards. If the store
// can't be opened, the type stays as it was.
Result IEMOpenType(IEMType& type, const std::string& path, std::int32_t id)
{
    SRResFile file;
    const Result opened = SROpenResFile(file, path, store_flag::read);
    return opened.ok() ? IEMLoadType(type, file, id) : opened;
}

Result IEMUnloadType(IEMType& type)
{
    type = {};
    return 0;
}

// ---- Writing

Result IEMExpType(const IEMType& type, const Kt2Image& record, std::string& text, std::int32_t mark)
{
    return IEMExpTypeVariant(type, record, -1, text, LineEnd::cr, mark);
}

Result IEMExpTypeVariant(const IEMType& type, const Kt2Image& record, std::int32_t variant, std::string& text,
    LineEnd end, std::int32_t mark)
{
    const auto* const columns = columns_of(type, variant);
    if (!columns)
        return bad_argument;
    LineWriter line(text, type);
    // This is the number that IEMGetVariant takes from the front of a line.
    if (variant != -1)
        line.add(std::to_string(variant));
    if (mark == marked)
        line.add("X");
    FieldFinder fields(record);
    for (const IEMColumn& column : *columns) {
        const DataPointer field = fields.find(column);
        // A field missing from the record still gets its cell, else the later ones would move
        // under the wrong names.
        line.add(field.value.empty() ? std::string() : text_of(field, column), width_of(field));
    }
    line.end(end);
    return 0;
}

Result IEMExpFieldNames(const IEMType& type, std::string& text, const ColumnDescription& describe)
{
    return IEMExpFieldNamesVariant(type, -1, text, LineEnd::cr, describe);
}

Result IEMExpFieldNamesVariant(const IEMType& type, std::int32_t variant, std::string& text, LineEnd end,
    const ColumnDescription& describe)
{
    const auto* const columns = columns_of(type, variant);
    if (!columns)
        return bad_argument;
    LineWriter line(text, type);
    if (variant != -1)
        line.add("TYPE");
    for (const IEMColumn& column : *columns) {
        const std::string description = describe ? describe(column) : std::string();
        line.add(path_text(column) + (description.empty() ? "" : " \\ " + description));
    }
    line.end(end);
    return 0;
}

// ---- Reading

static constexpr std::size_t longest_record = 1 << 20;

// `start` moves on by the length of the old block, so that start + taken is the place in the file.
// Zero bytes are turned into end_of_file, since 0 by itself would count as success; a failed read
// leaves the block empty.
Result RecordText::fill()
{
    start += static_cast<std::int64_t>(block.size());
    taken = 0;
    block.resize(64 * 1024);
    const std::int32_t got = FARead(file, std::as_writable_bytes(std::span(block)));
    block.resize(std::max(got, 0));
    return got == 0 ? Result(file_error::end_of_file) : Result(got);
}

Result RecordText::go_to(std::int64_t place)
{
    // The block must be empty before fill runs, which would otherwise add its old length to the
    // new place.
    block.clear();
    taken = 0;
    start = place;
    const Result placed = FASetPos(file, From::start, place);
    return placed.ok() ? fill() : placed;
}

// Reads the whole file once to learn its line ends and its characters, then goes back to the
// beginning. An empty file opens without an error.
Result RecordText::open(const FileSpec& spec)
{
    *this = {};
    if (const Result opened = FAOpen(file, spec, file_mode::read); !opened.ok())
        return opened;
    size = FAGetEof(file);
    ends_with_lf = true;
    bool has_lf = false;
    char first_end = 0;  // of a line: within quotes a cell may have breaks of another kind
    bool is_quoted = false;
    Result read = fill();
    AccentCount accents;
    for (; read.ok(); read = fill()) {
        for (std::size_t i = 0; first_end == 0 && i < block.size(); ++i) {
            // Each quote turns the state over, so breaks inside quotes are passed by. In "a LF b"
            // followed by CR LF, the first end found is the CR, and the file's line feeds don't
            // count as line ends.
            is_quoted = is_quoted != (block[i] == '"');
            if (!is_quoted && (block[i] == '\r' || block[i] == '\n'))
                first_end = block[i];
        }
        ends_with_lf &= block.find('\r') == block.npos;
        has_lf |= block.find('\n') != block.npos;
        accents.add(block);
    }
    // A file whose first line ends with LF keeps that rule even if a CR turns up later, perhaps
    // inside a cell.
    ends_with_lf |= first_end == '\n';
    const bool ends_with_cr = !ends_with_lf && !has_lf;  // as the program writes, and nobody on Windows
    in_windows_characters = accents.is_from_windows() && !ends_with_cr;
    in_own_characters = accents.has_more_of_program() || (ends_with_cr && !accents.has_more_of_windows());
    if (read != file_error::end_of_file)
        return read;
    read = go_to(0);
    // Skips the UTF-8 mark, which would otherwise become part of the first field.
    taken = length_of_utf8_mark(block);
    return read == file_error::end_of_file ? Result(0) : Result(std::min(read.code, 0));
}

// Up to the end of a record, as it stands. The file's last characters without one are none.
Result RecordText::read_line(const IEMType& type)
{
    // A copy, because the class of the line feed is set for this file; next_field cuts the line by
    // the same copy.
    classes = type.classes;
    quoted_until = type.for_spreadsheets ? type.separator : '\0';
    classes['\n'] = ends_with_lf ? character_class::ends_record : character_class::ignored;
    line.clear();
    std::size_t length = 0;
    for (;; ++taken) {
        if (taken == block.size())
            if (const Result more = fill(); !more.ok()) {
                line.resize(line.find_last_not_of('\x1A') + 1);  // with which old programs end a text
                // A rest without a line end counts as cut off, unless it is empty or a comment. If
                // is_whole accepts it, it is answered as a last record, marked by `endless`.
                cut = more == file_error::end_of_file && !line.empty() && !line.starts_with("//");
                endless = cut && length <= longest_record && is_whole && is_whole(line);
                cut = cut && !endless;
                lines += endless;
                return endless ? Result(0) : more;
            }
        if (length == 0 && block[taken] == '\n' && taken > 0 && block[taken - 1] == '\r')
            continue;  // the CR has ended the line before
        const std::uint8_t kind = classes[static_cast<unsigned char>(block[taken])];
        if (kind & character_class::ends_record)
            break;
        // Where line feeds are ignored, one inside a spreadsheet's line becomes a blank, so the
        // words on both sides of it don't run together.
        const bool breaks_cell = quoted_until && length > 0 && block[taken] == '\n';
        if (kind & character_class::ignored && !breaks_cell)
            continue;
        // Goes on counting past the limit without storing, so the overlong record is read to its
        // end and the next call starts at the following one.
        if (++length <= longest_record)
            line += breaks_cell ? ' ' : block[taken];
    }
    ++taken;
    ++lines;
    return length > longest_record ? Result(outside_range) : Result(0);
}

// Reads on while a quoted cell is still open at the end of the line. The place and the line count
// are noted first, because the lines read on trial may turn out not to belong to it.
Result RecordText::join_quoted_lines(const IEMType& type)
{
    while (!endless) {
        // Moved out first, as each read_line puts its text into the same `line`. After a failed
        // read the function below gives null and doesn't read again.
        std::string whole = std::move(line);
        const std::int64_t second = position();
        const int number = lines;
        Result read;
        const bool has_more = join_cell(
            whole, quoted_until, [&] { return read.ok() ? (read = read_line(type), &line) : nullptr; });
        line = std::move(whole);
        if (has_more && read.ok())
            continue;
        if (has_more || position() == second)
            return has_more ? read : Result(0);
        // join_cell has read on but found nothing to join, so the reading goes back to the second
        // line. The marks of a file's end are taken back too, since those lines will be read
        // again.
        lines = number;
        cut = endless = false;
        const Result back = go_to(second);
        return back == file_error::end_of_file ? Result(0) : Result(std::min(back.code, 0));
    }
    return 0;
}

// What isn't UTF-8 a spreadsheet has written in Windows' characters.
void RecordText::take_spreadsheet_line()
{
    // Text that is valid UTF-8 is taken as it is. For the rest, the count made by open decides
    // between the program's own characters and those of Windows.
    std::string text = is_in_utf8(line) ? std::move(line)
        : in_own_characters             ? to_utf8(line)
                                        : windows_to_utf8(line);
    const std::string known = with_known_signs(text);
    respelt = known != text;
    line = from_utf8(known, &refused);
    // Keeps the text as it was before the conversion when some characters were refused, because
    // `line` no longer has them; whole_record gives it back.
    with_refused = refused.empty() ? std::string() : std::move(text);
}

// Spreadsheets put a comment in quotes when their separator stands in it, and give it as many cells as the
// other lines have. A text of a card that begins so has others beside it.
static bool is_comment(std::string_view line)
{
    if (!line.starts_with("\"// "))
        return line.starts_with("//");
    // With a semicolon as separator, "// a; b" in quotes followed by ;;; is a comment, but with
    // ;12 behind it, it is a record.
    const std::size_t end = behind_quotes(line);
    return end != line.npos && line.find_first_not_of("\t;, ", end) == line.npos;
}

Result RecordText::next(const IEMType& type, Slashes slashes)
{
    // Cleared before reading, so that after a failure no old line passes for a begun one.
    begun = false;
    endless = false;
    refused.clear();
    do
        if (const Result read = read_line(type); !read.ok())
            return read;
    while (line.empty() || (slashes == Slashes::begin_comment && is_comment(line)));
    // Joining comes before the conversion, because the lines added to the record are still in the
    // file's characters.
    if (quoted_until)
        if (const Result joined = join_quoted_lines(type); !joined.ok())
            return joined;
    respelt = false;
    if (quoted_until) {
        take_spreadsheet_line();
    } else {
        std::string own = from_file_text(line, &refused);
        if (in_windows_characters && own == line)  // else it was UTF-8
            WinAsciiStringToMac(own);
        with_refused = refused.empty() ? std::string() : std::move(line);
        line = std::move(own);
    }
    again();
    return 0;
}

std::string RecordText::whole_record() const
{
    return refused.empty() ? to_utf8(line) : with_refused;
}

// Goes back to the first field of the same line without reading from the file, so a record can be
// gone through once more.
void RecordText::again()
{
    next_place = 0;
    begun = true;
}

// Without the blanks around it, and the ="007" that keeps a code's zeros.
static std::string_view cell(std::string_view text)
{
    constexpr std::string_view blanks = " \xCA";
    // For text of blanks alone this is its size, which leaves an empty view whatever the count in
    // the next line comes to.
    const std::size_t first = std::min(text.find_first_not_of(blanks), text.size());
    text = text.substr(first, text.find_last_not_of(blanks) + 1 - first);
    const bool is_formula = text.size() > 3 && text.starts_with("=\"") && text.ends_with('"');
    // Drops =" in front and the quote behind: of the 6 characters in ="007" it keeps 3 from place
    // 2.
    return is_formula ? text.substr(2, text.size() - 3) : text;
}

// The field's text is a view of at most 512 characters, given along with the full length. It
// points into the line or into `unquoted`, so it must be used before the next field or record is
// read.
bool RecordText::next_field(IEMField& field)
{
    static constexpr std::size_t kept = 512;
    if (next_place == line.npos)
        return false;
    std::string_view rest = std::string_view(line).substr(next_place);
    if (quoted_until && rest.starts_with('"')) {
        const std::size_t before = rest.size();
        unquoted = ::next_field(rest, quoted_until);
        const std::string_view text = cell(unquoted);
        // A separator at the very end means that one more, empty field follows: "a"; has two
        // fields, "a" alone has one.
        field = {text.substr(0, kept), text.size(), rest.empty() && line.back() != quoted_until};
        next_place = field.ends_record ? line.npos : next_place + before - rest.size();
        return true;
    }
    const auto end = std::ranges::find_if(
        rest, [&](char c) { return classes[static_cast<unsigned char>(c)] & character_class::ends_field; });
    const auto length = static_cast<std::size_t>(end - rest.begin());
    const std::string_view text = quoted_until ? cell(rest.substr(0, length)) : rest.substr(0, length);
    field = {text.substr(0, kept), text.size(), length == rest.size()};
    // One more than the length steps over the separator: in ab;c the first field has length 2 and
    // the next begins at 3. npos marks the line as used up.
    next_place = field.ends_record ? line.npos : next_place + length + 1;
    return true;
}

// Answers 0 or the number of the first column whose text was refused; the later columns are still
// read. If 3 and 5 are refused, the answer is 3. The reader is told -1 before the first field and
// 0 at the end.
static Result read_fields(const std::vector<IEMColumn>& columns, RecordText& file, const Kt2Image& record,
    const FieldReader& reader, const IEMType& type)
{
    const auto tell = [&](std::int32_t number, const IEMColumn* column, const IEMField* field) {
        return reader ? reader(number, column, field) : 0;
    };
    FieldFinder fields(record);
    std::int32_t number = 0;
    std::int32_t refused = 0;
    IEMField field;
    for (const IEMColumn& column : columns) {
        // A line with fewer cells than columns is no error: the fields left over keep their
        // values.
        if (!file.next_field(field))
            break;
        if (++number == 1)
            tell(-1, nullptr, nullptr);
        // Any answer but 0 means that the reader has dealt with the field itself, and nothing is
        // stored for it.
        if (tell(number, &column, &field) != 0)
            continue;
        const DataPointer value = fields.find(column);
        // Writes right into the record's data through the pointer, although the image is passed as
        // const. Columns that the record doesn't have are passed over.
        if (!value.value.empty() && !read_value(field.text, value, column, type).ok() && refused == 0)
            refused = number;
    }
    tell(0, nullptr, nullptr);
    return refused;
}

Result IEMCopyType(const IEMType& type, RecordText& file, const Kt2Image& record, const FieldReader& reader)
{
    return IEMCopyTypeVariant(type, file, record, -1, reader);
}

// Reads a new line just when none is begun. After IEMGetVariant the same line therefore goes on
// with the field behind the number.
static Result begin(const IEMType& type, RecordText& file)
{
    return file.is_begun() ? Result(0) : file.next(type);
}

Result IEMCopyTypeVariant(const IEMType& type, RecordText& file, const Kt2Image& record, std::int32_t variant,
    const FieldReader& reader)
{
    const auto* const columns = columns_of(type, variant);
    if (!columns)
        return bad_argument;
    if (const Result begun = begin(type, file); !begun.ok())
        return begun;
    const Result read = read_fields(*columns, file, record, reader, type);
    file.finish();
    return read;
}

// Takes the first field even when it isn't a number; again() leads back to it. Answers 0 for text
// that is no number and for negative ones, and the code of the failure when no line can be read.
std::int32_t IEMGetVariant(const IEMType& type, RecordText& file)
{
    if (const Result begun = begin(type, file); !begun.ok())
        return begun;
    IEMField field;
    std::int32_t variant = 0;
    if (!file.next_field(field) || !is_number(trim(field.text), 0))
        return 0;
    const Result read = convert_text(
        trim(field.text), {std::as_writable_bytes(std::span(&variant, 1)), 0}, item_type::integer);
    return read.ok() ? std::max(variant, 0) : 0;
}

Result IEMSkipRecord(const IEMType& type, RecordText& file)
{
    // A line already begun, perhaps by IEMGetVariant, is the one that is skipped; otherwise the
    // next one is read for it.
    if (const Result begun = begin(type, file); !begun.ok())
        return begun;
    file.finish();
    return 0;
}
