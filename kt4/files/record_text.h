// Records as lines of text: exports write them, a spreadsheet changes them, imports read them back.
//
// A type says which fields of a record are the columns. They are parted by TAB; a record ends with CR. Where
// the records of an archive have several shapes, as a card and its rows, each line begins with the number of
// its variant, from 1.
//
//     IEMType type;
//     IEMLoadType(type, dictionary, id);
//     IEMExpType(type, {layout, record}, text);                      // adds a line to the text
//
//     RecordText file;
//     if (const Result opened = file.open(path); !opened.ok()) ...
//     while ((result = IEMCopyType(type, file, {layout, record})) >= 0) ...
//     if (file.is_cut()) ...                                         // a last line without end wasn't read
#pragma once

#include "kt4/base/record.h"
#include "kt4/files/file.h"
#include "kt4/files/store.h"

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct IEMColumn {
    std::vector<std::int32_t> path;  // to the field, as SearchKt2DataItemEx takes it
    // The program's own conversion, for an amount in two currencies: the upper half of the field's display
    // word. 0 = none, its bytes are one number.
    std::uint16_t conversion = 0;
    bool may_be_month = false;  // a date, as its last day
};

namespace character_class {
inline constexpr std::uint8_t ends_field = 1;
inline constexpr std::uint8_t ends_record = 2;
inline constexpr std::uint8_t ignored = 4;
}

// What parts decimals in a file's numbers, as those show it that can be read in one way alone.
struct DecimalSigns {
    bool comma = false;
    bool point = false;
    void learn(std::string_view number);
};
// Without zeros at their end. What may be thousands has none.
int decimals_in(std::string_view number, DecimalSigns file);
bool is_unclear_number(std::string_view text);  // 1.234: more than a thousand, or little more than one
// Without marks between its thousands. None where the file doesn't tell what such a number is.
std::optional<std::string> plain_number(std::string_view text, DecimalSigns file);

struct IEMType {
    IEMType();  // without columns; TAB ends a field, CR or VT a record

    std::array<std::uint8_t, 256> classes {};  // of each character that is read
    // Fields are written and read as spreadsheets do: without filling, in quotes where they need them. Some
    // part them by ';'.
    void use_spreadsheets(char separator = '\t');
    bool for_spreadsheets = false;
    char separator = '\t';
    // Tells what a spreadsheet's 1.234 is where the field doesn't; else it is refused.
    DecimalSigns decimals;
    std::vector<IEMColumn> columns;  // of records without variant
    std::vector<std::vector<IEMColumn>> variants;
};

// From a store, by the type's id there. A damaged one answers an error and gives a type without columns.
Result IEMLoadType(IEMType& type, const SRResFile& file, std::int32_t id);
Result IEMOpenType(IEMType& type, const std::string& path, std::int32_t id);
Result IEMUnloadType(IEMType& type);

// ---- Writing. Each call adds to the text, which is in the program's characters: to_utf8 makes a file for
// other programs of it. Every value reads back as it was; a line end or TAB within a text becomes a blank.

enum class LineEnd { cr, tab };             // TAB: another line follows in the same one
inline constexpr std::int32_t marked = -1;  // "X" stands before the first field

Result IEMExpType(const IEMType& type, const Kt2Image& record, std::string& text, std::int32_t mark = 0);
// bad_argument for a variant that the type lacks; -1 is the record without variant.
Result IEMExpTypeVariant(const IEMType& type, const Kt2Image& record, std::int32_t variant, std::string& text,
    LineEnd end = LineEnd::cr, std::int32_t mark = 0);

// The line of names: "CFCD \ Codice" where the procedure knows a description, "CFCD" where it answers none.
using ColumnDescription = std::function<std::string(const IEMColumn& column)>;
Result IEMExpFieldNames(const IEMType& type, std::string& text, const ColumnDescription& describe = {});
Result IEMExpFieldNamesVariant(const IEMType& type, std::int32_t variant, std::string& text,
    LineEnd end = LineEnd::cr, const ColumnDescription& describe = {});

// ---- Reading

struct IEMField {
    std::string_view text;   // its first 512 characters
    std::size_t length = 0;  // of all
    bool ends_record = false;
};

// A text file of records, read one after the other. UTF-8 and Windows' characters are taken as well as the
// program's own, and LF as the end of a record where the first line ends so. Blank lines and comments, which
// begin with "//", are passed over. A line break within a spreadsheet's quotes is a blank, and its cells come
// without the blanks around them.
class RecordText {
public:
    Result open(const FileSpec& spec);

    // Goes on to the next record; file_error::end_of_file behind the last. One of more than a megabyte is no
    // record: outside_range. One that the line before it announces may begin with "//" as well.
    enum class Slashes { begin_comment, begin_record };
    Result next(const IEMType& type, Slashes slashes = Slashes::begin_comment);
    bool next_field(IEMField& field);  // false behind the last one
    // The current record is read once more, from its first field.
    void again();
    void finish() { begun = false; }  // what is left of it doesn't matter

    std::string_view record() const { return line; }  // the current one, without its end
    // Its characters that the program doesn't have, in UTF-8; they were left out.
    const std::string& refused_characters() const { return refused; }
    bool is_respelt() const { return respelt; }  // a spreadsheet's ½ has become 1/2, and so on
    std::string whole_record() const;            // in UTF-8, with those characters
    int number() const { return lines; }         // of its line in the file, from 1
    bool is_begun() const { return begun; }
    bool is_cut() const { return cut; }  // the file ended in the middle of a record, which wasn't read
    // Editors leave out the end of the last line. Whoever can tell that it is whole reads it too; to be said
    // after open().
    std::function<bool(std::string_view line)> is_whole;
    bool has_no_end() const { return endless; }  // the current record was such a line
    std::int64_t position() const { return start + static_cast<std::int64_t>(taken); }
    std::int64_t length() const { return size; }

private:
    Result fill();
    Result read_line(const IEMType& type);
    Result join_quoted_lines(const IEMType& type);
    void take_spreadsheet_line();
    Result go_to(std::int64_t place);

    FAFileHandle file;
    std::string block;
    std::size_t taken = 0;   // of the block
    std::int64_t start = 0;  // of the block in the file
    std::int64_t size = 0;
    bool ends_with_lf = false;
    bool in_windows_characters = false;
    bool in_own_characters = false;  // else those of a spreadsheet are Windows'
    bool respelt = false;
    std::string line;
    std::string refused;
    std::string with_refused;  // the line as it stands in the file, where it has any
    std::array<std::uint8_t, 256> classes {};
    char quoted_until = 0;                       // the separator of a spreadsheet; 0: no field has quotes
    std::string unquoted;                        // the field that was read last
    std::size_t next_place = std::string::npos;  // of a field in the line; npos behind the last one
    int lines = 0;
    bool begun = false;
    bool cut = false;
    bool endless = false;
};

// Told of each field with its number from 1 before it is stored; another answer than 0 says that the
// procedure has dealt with it. Also told -1 before the first field, and 0 when the record is read; both
// without column.
using FieldReader
    = std::function<std::int32_t(std::int32_t number, const IEMColumn* column, const IEMField* field)>;

// Reads the next record, or what is left of one whose variant has been read. Fields that the line lacks keep
// their values, an empty field becomes empty. Answers 0, or the number of the first field whose text has no
// meaning there and whose value so stayed; below 0 nothing was read.
Result IEMCopyType(
    const IEMType& type, RecordText& file, const Kt2Image& record, const FieldReader& reader = {});
Result IEMCopyTypeVariant(const IEMType& type, RecordText& file, const Kt2Image& record, std::int32_t variant,
    const FieldReader& reader = {});
// The number that the next record begins with; 0 when it begins with none.
std::int32_t IEMGetVariant(const IEMType& type, RecordText& file);
Result IEMSkipRecord(const IEMType& type, RecordText& file);
