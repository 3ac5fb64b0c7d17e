/*
 * Checks the way of records into lines of text and back. A type lists the columns; IEMExpType
 * appends a record's fields to a string in that order, and IEMCopyType reads the next record of a
 * RecordText into an image. The fixture writes the text to a file and opens it, so reading takes
 * the same way as for a real file. Other tests feed it lines as spreadsheets and other programs
 * write them, with quotes, foreign dates, variants and missing ends. The last one loads damaged
 * types from a store.
 */
#include "kt4/files/record_text.h"

#include "kt4/base/memory.h"
#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Each line gives the id, the type, the length and the offset. The fields follow each other
// without gaps and end at 60, which record_length must match.
constexpr Kt2DataItem items[] = {
    {id("NAME"), item_type::text, 20, 0},
    {id("NUMB"), item_type::integer, 4, 20},
    {id("DATE"), item_type::date, 2, 24},
    {id("AMNT"), item_type::fixed, 8, 26},
    {id("TIME"), item_type::time, 4, 34},
    {id("KIND"), item_type::raw, 2, 38},
    {id("BITS"), item_type::raw, 20, 40},
};
constexpr std::size_t record_length = 60;

// Makes columns whose path has a single step, the id of the field.
IEMType type_of(std::initializer_list<Code> fields)
{
    IEMType type;
    for (const Code field : fields)
        type.columns.push_back({{static_cast<std::int32_t>(field)}});
    return type;
}

struct Stored {
    std::array<std::byte, record_length> bytes {};
    // Works on `bytes`, so the tests can set and compare the record there directly.
    Kt2Image image {items, bytes};

    Stored() { ZeroKt2Image(image); }
    // As a person would type it
    void set(Code field, std::string_view text)
    {
        Kt2DataItem item;
        ASSERT_GT(SearchKt2DataItem(image, field, &item), 0);
        ASSERT_GE(from_edit(text, item.type, display::typed_decimals, field_bytes(image, field)), 0);
    }
    std::string get(Code field)
    {
        Kt2DataItem item;
        SearchKt2DataItem(image, field, &item);
        return to_edit(field_bytes(image, field), item.type, 30 | 2 << display::decimals_shift);
    }
};

class RecordLines : public testing::Test {
protected:
    // Writes the file anew and opens it with the same object, so each call starts at the first
    // record.
    RecordText& read(std::string_view content)
    {
        EXPECT_GE(replace_file(path, std::as_bytes(std::span(content))), 0);
        EXPECT_GE(file.open(path), 0);
        return file;
    }

    Scratch scratch;
    std::string path = scratch / "records.txt";
    RecordText file;
};

}

TEST_F(RecordLines, every_value_comes_back_as_it_was)
{
    const IEMType type
        = type_of({id("NAME"), id("NUMB"), id("DATE"), id("AMNT"), id("TIME"), id("KIND"), id("BITS")});
    std::mt19937 random(7);
    const char* dates[] = {"", "28021925", "31122031", "01012032", "29022040", "15081950"};
    // The lowest number is written as a difference because 2147483648 doesn't fit an int.
    const std::int32_t numbers[] = {0, 42, -2147483647 - 1, 2147483647, -1};
    const char* amounts[] = {"0", "-0,05", "1234,5", "-1234567890123,45", "36028797018963967", "0,123456789"};
    std::string text;
    std::vector<Stored> all(60);
    for (std::size_t i = 0; i < all.size(); ++i) {
        Stored& one = all[i];
        one.set(id("NAME"), i % 3 == 0 ? "" : "Perch\x8E " + std::to_string(i));
        // Set as bytes at the offset of NUMB, without going through the typed form.
        store_little<std::int32_t>(&one.bytes[20], numbers[i % std::size(numbers)]);
        one.set(id("DATE"), dates[i % std::size(dates)]);
        // Changes only with every second record, so that dates and amounts, six of each, don't
        // come in the same pairs throughout.
        one.set(id("AMNT"), amounts[i / 2 % std::size(amounts)]);
        one.set(id("TIME"), i % 4 == 0 ? "" : "2359");
        // The two raw fields, from 38 to the end, may hold any bytes, tabs and line ends included,
        // and must still come back.
        for (std::size_t place = 38; place < record_length; ++place)
            one.bytes[place] = static_cast<std::byte>(random());
        // Every fifth record has both raw fields empty: 38 + 22 is 60.
        if (i % 5 == 0)
            std::fill_n(&one.bytes[38], 22, std::byte {});
        ASSERT_EQ(IEMExpType(type, one.image, text), 0);
    }
    read(text);
    for (Stored& one : all) {
        Stored back;
        ASSERT_EQ(IEMCopyType(type, file, back.image), 0) << file.record();
        // Compares the whole record, so a field that changes its neighbour shows too.
        EXPECT_EQ(back.bytes, one.bytes) << file.record();
    }
    EXPECT_EQ(IEMCopyType(type, file, all[0].image), file_error::end_of_file);
    EXPECT_FALSE(file.is_cut());
}

TEST_F(RecordLines, spreadsheets_part_and_quote_fields_in_their_own_way)
{
    for (const char separator : {'\t', ';'}) {
        IEMType type = type_of({id("NAME"), id("NUMB"), id("NAME")});
        type.use_spreadsheets(separator);
        Stored one;
        one.set(id("NAME"), "\"Bar\" 1;2");
        one.set(id("NUMB"), "42");
        std::string text;
        ASSERT_EQ(IEMExpType(type, one.image, text), 0);
        // Quotes within the text are doubled and the field is put in quotes, with either
        // separator. The number stays bare and isn't filled up with spaces.
        const std::string name = "\"\"\"Bar\"\" 1;2\"";
        EXPECT_EQ(text, name + separator + "42" + separator + name + '\r');
        read(text);
        Stored back;
        ASSERT_EQ(IEMCopyType(type, file, back.image), 0);
        EXPECT_EQ(back.bytes, one.bytes);
    }
}

TEST_F(RecordLines, lines_look_as_other_installations_write_them)
{
    // NONE is no field of the record. It is written as an empty column, so those behind it keep
    // their places.
    IEMType type = type_of({id("NAME"), id("NONE"), id("NUMB")});
    type.variants = {type.columns, type_of({id("NUMB"), id("DATE")}).columns};
    Stored one;
    one.set(id("NAME"), "Rossi\tBianchi\r");
    one.set(id("NUMB"), "42");
    one.set(id("DATE"), "010326");
    std::string text;
    EXPECT_EQ(IEMExpType(type, one.image, text), 0);
    // Variants count from 1, and the number comes first in the line. `marked` adds an X behind it.
    EXPECT_EQ(IEMExpTypeVariant(type, one.image, 2, text, LineEnd::cr, marked), 0);
    EXPECT_EQ(IEMExpTypeVariant(type, one.image, 2, text, LineEnd::tab), 0);
    // A tab or line end within a text becomes a space, since it would part the field or the
    // record. Texts are filled up to 20 characters and numbers to 10.
    EXPECT_EQ(text, "Rossi Bianchi       \t\t42        \r2\tX\t42        \t010326\r2\t42        \t010326\t");
    for (const int variant : {0, 3, -2})
        EXPECT_EQ(IEMExpTypeVariant(type, one.image, variant, text), bad_argument);

    // A path of three steps, which is written as ROWS[2].PRIC.
    type.columns = {{{static_cast<std::int32_t>(id("ROWS")), 2, static_cast<std::int32_t>(id("PRIC"))}},
        {{static_cast<std::int32_t>(id("NAME"))}}};
    text.clear();
    // Only the column with one step gets a description. For an empty one the backslash is left out
    // too.
    const auto describe = [](const IEMColumn& column) { return column.path.size() == 1 ? "Nome" : ""; };
    EXPECT_EQ(IEMExpFieldNames(type, text, describe), 0);
    // The first column of a variant holds its number, hence the TYPE in front of the names.
    EXPECT_EQ(IEMExpFieldNamesVariant(type, 2, text), 0);
    EXPECT_EQ(text, "ROWS[2].PRIC\tNAME \\ Nome\rTYPE\tNUMB\tDATE\r");
}

TEST_F(RecordLines, files_of_spreadsheets_and_editors_are_read)
{
    const IEMType type = type_of({id("NAME"), id("NUMB"), id("DATE"), id("AMNT")});
    const struct {
        const char* line;
        const char* name;
        const char* number;
        const char* date;
        const char* amount;
        // The place of the first field that can't be read, counted from 1, or 0. In the line with
        // 12,5, 31022026 and x three fields fail, and the answer is 2.
        int refused;
    } cases[] = {
        {"Verdi\t-7\t1/3/26\t1.234,50\tpi\xF9\r\n", "Verdi", "-7", "010326", "1234,50", 0},
        {"A\t1\t\tEUR 1.234,50\r", "A", "1", "", "1234,50", 0},
        {"A\t1\t\t(1.234,50 euro)\r", "A", "1", "", "-1234,50", 0},
        {"\r\n// nota\t5\r\nVerdi\r", "Verdi", "8", "280220", "9", 0},  // what is missing stays
        {"\t\t\t\r", "", "", "", "", 0},                                // what is empty goes
        {"A\t1\t10326\t2.5\n", "A", "1", "010326", "2,5", 0},           // LF alone
        {"\xEF\xBB\xBFPerch\xC3\xA9\t1\n", "Perch\x8E", "1", "280220", "9", 0},
        {"Caff\xE8 \xE0\t1\r\n", "Caff\x8F \x88", "1", "280220", "9", 0},            // Windows' characters
        {"Caff\xE8 5\xC2\xA3\t1\r\n", "Caff\x8F 5\xE5\xA3", "1", "280220", "9", 0},  // once misread
        {"A\t1\t\t1.234\r", "A", "1", "", "1,234", 0},                               // a till's weight
        {"A\t1\t2026-03-01\r", "A", "1", "010326", "9", 0},
        {"A\t1\t2026-03-01T00:00:00\r", "A", "1", "010326", "9", 0},
        {"A\t1\tdomenica 1 marzo 2026\r", "A", "1", "010326", "9", 0},
        {"A\t1\t1/3/2026 0:00\r", "A", "1", "010326", "9", 0},
        {"A\t1\t1-set-26\r", "A", "1", "010926", "9", 0},
        {"A\t1\t1/3/2026 10:30\r", "A", "1", "280220", "9", 3},
        {"A\t12,5\t31022026\tx\r", "A", "8", "280220", "9", 2},  // values without meaning
        {"A\t99999999999\t\t\r", "A", "8", "", "", 2},
    };
    for (const auto& c : cases) {
        Stored one;
        // Values that no line brings by itself, so a field that was left alone can be told from
        // one that was emptied.
        one.set(id("NUMB"), "8");
        one.set(id("DATE"), "28022020");
        one.set(id("AMNT"), "9");
        read(c.line);
        EXPECT_EQ(IEMCopyType(type, file, one.image), c.refused) << c.line;
        EXPECT_EQ(one.get(id("NAME")), c.name) << c.line;
        EXPECT_EQ(one.get(id("NUMB")), c.number) << c.line;
        EXPECT_EQ(one.get(id("DATE")), c.date) << c.line;
        EXPECT_EQ(one.get(id("AMNT")), c.amount) << c.line;
        // Each text holds one record. Empty lines, notes and surplus fields must not come out as
        // another.
        EXPECT_EQ(IEMCopyType(type, file, one.image), file_error::end_of_file) << c.line;
    }
}

// However people write: a capital behind small letters, or an accent that follows an apostrophe.
TEST_F(RecordLines, texts_of_another_installation_come_as_they_left)
{
    const IEMType type = type_of({id("NAME")});
    const char* const names[] = {"perch\xE9 99", "citt\x88 77", "c\xD5\x8F"};
    std::string text;
    for (const char* name : names) {
        Stored one;
        one.set(id("NAME"), name);
        ASSERT_EQ(IEMExpType(type, one.image, text), 0);
    }
    // In the table above, \xE8 from a file with CR LF is changed to \x8F. What IEMExpType wrote
    // itself must keep its bytes, even where they look like those of another system.
    read(text);
    for (const char* name : names) {
        Stored back;
        ASSERT_EQ(IEMCopyType(type, file, back.image), 0);
        EXPECT_EQ(back.get(id("NAME")), name);
    }
}

TEST_F(RecordLines, times_are_read_as_spreadsheets_leave_them)
{
    const IEMType type = type_of({id("TIME")});
    const std::pair<const char*, const char*> cases[] = {
        {"93000", "0930"},
        {"9:30", "0930"},
        {"9.30.00", "0930"},
        {"09:30:00", "0930"},
        {"930", "0930"},
        {"1430", "1430"},
        {"3000", "0030"},  // 003000
        {"0:30", "0030"},
        {"0", "0000"},
        {"", ""},
        {"9:75", "2359"},  // no times
        {"250000", "2359"},
        {"9h30", "2359"},
    };
    for (const auto& [typed, time] : cases) {
        Stored one;
        // Stays when the typed time is refused. No readable case means 23:59, so the two can't be
        // confused.
        one.set(id("TIME"), "2359");
        read(std::string(typed) + "\t\r");
        // The time is the first column, so a refusal answers 1, which the comparison gives as
        // true.
        EXPECT_EQ(IEMCopyType(type, file, one.image), time == std::string_view("2359")) << typed;
        EXPECT_EQ(one.get(id("TIME")), time) << typed;
    }
}

TEST_F(RecordLines, a_cell_may_have_line_breaks)
{
    IEMType type = type_of({id("NAME"), id("NUMB")});
    type.use_spreadsheets();
    // A line break within quotes becomes one space, also when it is CR LF, and two breaks become
    // two. A quote that isn't closed at the end of its cell belongs to the text, and the line ends
    // where it breaks.
    const struct {
        const char* text;
        std::vector<std::string> names;
        bool is_cut = false;
    } cases[] = {
        {"\"Via Roma 1\nint. 2\"\t5\nB\t5\n", {"Via Roma 1 int. 2", "B"}},
        {"\"Via Roma 1\nint. 2\"\t5\r\nB\t5\r\n", {"Via Roma 1 int. 2", "B"}},
        {"A\t5\n\"Via Roma 1\r\nint. 2\"\t5\nB\t5\n", {"A", "Via Roma 1 int. 2", "B"}},  // of a web shop
        {"\"A \"\"x\"\"\n\ny\"\t5\nB\t5\n", {"A \"x\"  y", "B"}},
        {"\"Bar\t5\nB\t5\n\"C\"\t5\n", {"\"Bar", "B", "C"}},  // quotes of the text itself
        {"\"Bar\" X\t5\nB\t5\n", {"\"Bar\" X", "B"}},
        {"\"Bar\t5\nB\"\t5\n", {"\"Bar", "B\""}},
        {"A\t5\n\"B\nC\"\t5", {"A"}, true},
    };
    for (const auto& c : cases) {
        read(c.text);
        std::vector<std::string> names;
        // Stops at the first answer that isn't 0, be it the end of the file or a refused field.
        for (Stored one; IEMCopyType(type, file, one.image) == 0; names.push_back(one.get(id("NAME"))))
            EXPECT_TRUE(names.size() < 5) << c.text;
        EXPECT_EQ(names, c.names) << c.text;
        EXPECT_EQ(file.is_cut(), c.is_cut) << c.text;
    }
}

TEST_F(RecordLines, tell_that_the_last_one_has_no_end)
{
    IEMType type = type_of({id("NAME"), id("NUMB")});
    type.use_spreadsheets();
    // Each text holds two records, however its quotes and breaks fall, and the second lacks its
    // line end.
    for (const char* const text : {"A\t5\nB\t5", "A\t5\nB\t\"5", "A\t\"5\nB\" C\t5", "A\t5\n\"B\nC\"\t5"}) {
        // Set after the opening. It decides whether a last line without an end counts as a record,
        // and here it accepts any.
        read(text).is_whole = [](std::string_view) { return true; };
        EXPECT_EQ(IEMSkipRecord(type, file), 0);
        EXPECT_FALSE(file.has_no_end()) << text;
        EXPECT_EQ(IEMSkipRecord(type, file), 0);
        EXPECT_TRUE(file.has_no_end()) << text;
    }
}

TEST_F(RecordLines, may_end_as_old_programs_end_a_text)
{
    const IEMType type = type_of({id("NAME")});
    for (const char* const text : {"Roma\r\n\x1A", "Roma\x1A"}) {
        // Gets the line without the closing \x1A, so that "Roma" is equal. In the first text the
        // record has a line end already, and the \x1A alone must not count as another.
        read(text).is_whole = [](std::string_view line) { return line == "Roma"; };
        Stored one;
        EXPECT_EQ(IEMCopyType(type, file, one.image), 0);
        EXPECT_EQ(one.get(id("NAME")), "Roma");
        EXPECT_EQ(IEMCopyType(type, file, one.image), file_error::end_of_file);
        EXPECT_FALSE(file.is_cut());
    }
}

TEST_F(RecordLines, variants_lead_through_a_file_of_cards_and_rows)
{
    IEMType type;
    type.variants = {type_of({id("NAME")}).columns, type_of({id("NUMB"), id("NAME")}).columns};
    // Lines with // at their start and empty lines are passed over, but //x as a field is a value.
    read("1\tTesta\r// riga\r\r2\t5\t//x\r2\r7\tz\r\tnone\r" + std::string(2, '2') + "\r1\tsenza fine");
    Stored one;
    // Takes the number at the start of the next record. The call after it reads or skips the rest
    // of that same record.
    EXPECT_EQ(IEMGetVariant(type, file), 1);
    EXPECT_EQ(IEMCopyTypeVariant(type, file, one.image, 1), 0);
    EXPECT_EQ(one.get(id("NAME")), "Testa");
    EXPECT_EQ(IEMGetVariant(type, file), 2);
    std::string steps;
    // Called with -1 before the fields, with the place of each field, and with 0 at the end. By
    // answering true for field 1 it takes that field over, so NUMB stays empty below.
    const auto note = [&](std::int32_t number, const IEMColumn*, const IEMField* field) {
        steps += std::to_string(number) + (field ? std::string(field->text) : "") + ' ';
        return number == 1;
    };
    EXPECT_EQ(IEMCopyTypeVariant(type, file, one.image, 2, note), 0);
    EXPECT_EQ(steps, "-1 15 2//x 0 ");
    EXPECT_EQ(one.get(id("NUMB")), "");
    EXPECT_EQ(one.get(id("NAME")), "//x");
    // Goes back to the start of the record just read, so it can be read once more without the
    // callback.
    file.again();
    EXPECT_EQ(IEMGetVariant(type, file), 2);
    EXPECT_EQ(IEMCopyTypeVariant(type, file, one.image, 2), 0);
    EXPECT_EQ(one.get(id("NUMB")), "5");
    EXPECT_EQ(IEMGetVariant(type, file), 2);  // a row without fields
    EXPECT_EQ(IEMCopyTypeVariant(type, file, one.image, 2), 0);
    EXPECT_EQ(IEMGetVariant(type, file), 7);
    // There are only two variants. The refused record is still the current one and has to be
    // skipped.
    EXPECT_EQ(IEMCopyTypeVariant(type, file, one.image, 7), bad_argument);
    EXPECT_EQ(IEMSkipRecord(type, file), 0);
    // The line starts with a tab, so it has no number.
    EXPECT_EQ(IEMGetVariant(type, file), 0);
    EXPECT_EQ(IEMSkipRecord(type, file), 0);
    EXPECT_EQ(IEMGetVariant(type, file), 22);
    EXPECT_EQ(IEMSkipRecord(type, file), 0);
    // The last line has no end and no is_whole accepts it. It isn't given out as a record, but its
    // text can still be asked for.
    EXPECT_EQ(IEMGetVariant(type, file), file_error::end_of_file);
    EXPECT_TRUE(file.is_cut());
    EXPECT_EQ(file.record(), "1\tsenza fine");
}

TEST_F(RecordLines, long_fields_and_endless_records_have_a_limit)
{
    const IEMType type = type_of({id("NAME")});
    // Three records: one with a field of 600 characters, one of 3 MB, and a short one that must be
    // reached in spite of them.
    read(std::string(600, 'x') + "\tb\r" + std::string(3 << 20, 'y') + "\rc\r");
    ASSERT_EQ(file.next(type), 0);
    IEMField field;
    ASSERT_TRUE(file.next_field(field));
    // The text is cut at 512, while `length` tells how long the field really was.
    EXPECT_EQ(field.text.size(), 512u);
    EXPECT_EQ(field.length, 600u);
    Stored one;
    // Leaves the rest of the first record, here the field b, unread.
    file.finish();
    // The whole long record is passed over, so the next call finds c.
    EXPECT_EQ(IEMCopyType(type, file, one.image), outside_range);
    EXPECT_EQ(IEMCopyType(type, file, one.image), 0);
    EXPECT_EQ(one.get(id("NAME")), "c");
    // The refused record counts too.
    EXPECT_EQ(file.number(), 3);
    EXPECT_EQ(file.position(), file.length());
}

TEST_F(RecordLines, a_damaged_type_is_refused)
{
    // A sound type with one column. Each case below changes a single number in it, and place 0
    // stands for no change.
    std::vector<std::byte> sound(288 + 3 * 42 + 8);
    store_little<std::int32_t>(&sound[20], 1);
    store_little<std::int32_t>(&sound[24], 2 * 42);
    store_little<std::int32_t>(&sound[288], 1);
    store_little<Code>(&sound[288 + 4], id("NAME"));
    const struct {
        std::size_t place;
        std::int32_t value;
        std::int32_t answer;
    } cases[] = {
        {0, 0, 0},
        {20, 2, bad_argument},
        {20, -1, bad_argument},
        {24, 85, bad_argument},
        {28, -4, bad_argument},
        {28, 1000, bad_argument},
        {288, 10, bad_argument},
        {288 + 42, 1, bad_argument},
        {288 + 3 * 42 + 4, 134, bad_argument},
    };
    for (const auto& c : cases) {
        std::vector<std::byte> stored = sound;
        if (c.place > 0)
            store_little<std::int32_t>(&stored[c.place], c.value);
        // Leaves only 18 of the 42 bytes that start at the changed place.
        if (c.place == 288 + 42)
            stored.resize(288 + 60);
        SRResFile store;
        ASSERT_GE(create_store(store, path, 0, 0, store_flag::replace), 0);
        ASSERT_GE(SRAddResource(store, id("iems"), 5, stored), 0);
        // One byte less than the 288 that stand before the first column.
        ASSERT_GE(SRAddResource(store, id("iems"), 6, std::span(stored).first(287)), 0);
        ASSERT_GE(SRCloseResFile(store), 0);
        IEMType type;
        EXPECT_EQ(IEMOpenType(type, path, 5), c.answer) << c.place;
        // The comparison is 1 for the sound type and 0 for the others: a refused type must come
        // back without columns.
        EXPECT_EQ(type.columns.size(), c.answer == 0);
        EXPECT_EQ(IEMOpenType(type, path, 6), outside_range);
        EXPECT_EQ(IEMOpenType(type, path, 7), not_found);
    }
}
