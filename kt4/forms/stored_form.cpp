// The stored form of a form: see definitions.cpp.
#include "kt4/forms/definitions.h"
#include "kt4/forms/stored_image.h"

#include <algorithm>

namespace forms {

namespace {

// The stored head takes this many bytes; the data items are laid out right behind it.
constexpr std::size_t form_head = 176;
constexpr std::size_t field_record = 44;
// Taken out of the form's flags once they have passed through the image.
constexpr std::uint16_t rows_expanded = 0x80;
constexpr std::uint16_t no_groups = 0xFFFF;
constexpr int titled_frame = 8;

// Items are stepped by sizeof(Kt2DataItem), so a change of that struct also moves everything
// stored behind the first item.
void lay_out(Image& image, std::size_t at, Kt2DataItem& item)
{
    image.value<std::uint32_t>(at, item.id);
    image.value<std::uint16_t>(at + 4, item.type);
    image.value<std::uint16_t>(at + 6, item.length);
    image.value<std::uint16_t>(at + 8, item.offset);
    image.value<std::uint16_t>(at + 10, item.repeat);
}

// The rooms "help value" and "pop-up", which forms don't use, hold the archive and the list of a field.
void lay_out(Image& image, std::size_t at, FormField& field)
{
    // Stored one higher: column 0 is kept as 1. It passes through a local because value works in
    // both directions; on writing, the field gets back what it had.
    int label_column = field.label_column + 1;
    image.value<std::int16_t>(at, label_column);
    field.label_column = label_column - 1;
    // Line and width are stored twice, and only the plain copies at 6 and 18 are read into the
    // field. The rooms at 8 and 10 belong to lay_out_label, the one at 12 to write_display_places.
    image.derived<std::int16_t>(at + 2, field.line + 1);
    image.value<std::int16_t>(at + 4, field.column);
    image.value<std::int16_t>(at + 6, field.line);
    image.value<std::int16_t>(at + 14, field.edit_length);
    image.derived<std::int16_t>(at + 16, field.width);
    image.value<std::int16_t>(at + 18, field.width);
    image.flag(at + 20, 1, field.required);
    image.value<std::uint16_t>(at + 22, field.flags);
    image.value<std::uint16_t>(at + 24, field.check);
    image.derived<std::int32_t>(at + 26, -1);
    image.value<std::uint32_t>(at + 32, field.lookup);
    image.value<std::uint32_t>(at + 36, field.list);
    image.derived<std::int16_t>(at + 40, -1);
    image.derived<std::int16_t>(at + 42, -2);
}

void lay_out_label(Image& image, std::size_t at, std::size_t area, std::string& label)
{
    // The length is that of the encoded text, which may differ from label.size(). On reading it
    // starts at 0 and is filled in by the next line, before the characters are asked for.
    std::size_t length = image.reads() ? 0 : Image::encoded(label).size();
    image.value<std::uint16_t>(at + 8, length);
    const std::size_t place = image.room<std::uint16_t>(at + 10, area, length);
    image.characters(place, length, label);
}

// Answers the length of the group's item.
std::size_t lay_out(Image& image, std::size_t at, FormGroup& group)
{
    Rect cells {group.line + 1, group.column + 1, group.line + 2, group.column + 1 + group.columns};
    image.rect(at + 4, cells);
    group.line = cells.top - 1;
    group.column = cells.left - 1;
    group.columns = cells.width();
    image.flag(at + 2, 1, group.tab);
    image.derived<std::int16_t>(at + 12, titled_frame);
    image.derived<std::int16_t>(at + 18, -1);
    std::size_t length = image.reads() ? 0 : Image::encoded(group.title).size();
    image.value<std::int16_t>(at + 34, length);
    image.characters(at + 36, length, group.title);
    // The first two bytes of the item, its length, are left to write_groups and read_groups.
    return 36 + length;
}

void write_groups(Image& image, std::size_t area, std::vector<FormGroup>& groups)
{
    // Set first, so that a form without groups says so; otherwise the place of the room replaces
    // it.
    image.derived<std::uint16_t>(20, no_groups);
    if (groups.empty())
        return;
    // Two bytes more than the items need, for the zero length at which read_groups stops. Titles
    // of 4 and 6 bytes give 2 + 40 + 42 = 84. The loop below doesn't write that zero, so the room
    // must come zeroed.
    std::size_t length = 2;
    for (const FormGroup& group : groups)
        length += 36 + Image::encoded(group.title).size();
    std::size_t at = image.room<std::uint16_t>(20, area, length);
    for (FormGroup& group : groups) {
        const std::size_t used = lay_out(image, at, group);
        image.derived<std::uint16_t>(at, static_cast<std::int64_t>(used));
        at += used;
    }
}

void read_groups(Image& image, std::size_t area, std::vector<FormGroup>& groups)
{
    std::uint16_t first = no_groups;
    image.value<std::uint16_t>(20, first);
    if (first == no_groups)
        return;
    std::uint16_t length = 0;
    // Steps by the stored length, not by what was used, so an item may be longer than what is read
    // of it but not shorter. A length of 0 ends the list, so each further turn moves on.
    for (std::size_t at = area + first; !image.damaged(); at += length) {
        image.value<std::uint16_t>(at, length);
        if (length == 0)
            return;
        image.require(lay_out(image, at, groups.emplace_back()) <= length);
    }
}

int lines_of_row(const std::vector<FormField>& fields)
{
    int lines = 1;
    for (const FormField& field : fields)
        lines = std::max(lines, field.line + 1);
    return lines;
}

// The table of fields covers all visible rows; only the first one is read back.
void write_further_rows(Image& image, std::size_t table, const Form& form)
{
    const std::size_t count = form.fields.size();
    for (int row = 1; row < form.visible_rows; ++row)
        for (std::size_t i = 0; i < count; ++i) {
            FormField field = form.fields[i];
            field.line += row * lines_of_row(form.fields);
            lay_out(image, table + field_record * (count * static_cast<std::size_t>(row) + i), field);
        }
}

// Where each field's text stands among the texts on display.
void write_display_places(Image& image, std::size_t table, const Form& form)
{
    std::int64_t place = 0;
    const std::size_t count = form.fields.size();
    // Only the display words of items with a field count, and these come first. Widths of 10 and
    // 20 in two rows give the places 0, 10, 30 and 40, a total of 60, and 30 for one row.
    for (std::size_t i = 0; i < count * static_cast<std::size_t>(form.visible_rows); ++i) {
        image.derived<std::uint16_t>(table + field_record * i + 12, place);
        place += form.display[i % count] & display::width_mask;
    }
    image.derived<std::uint16_t>(18, place);
    image.derived<std::int16_t>(38, place / form.visible_rows);
}

bool fits_record(const Form& form)
{
    // Where the last row begins: 5 rows with a step of 20 give 80. An item at offset 4, of length
    // 2 and repeated 3 times, then needs a record of 90. A repeat of 0 counts as one.
    const int last_row = (form.rows - 1) * form.row_step;
    return form.row_step >= 0 && std::ranges::all_of(form.items, [&](const Kt2DataItem& item) {
        return last_row + item.offset + item.length * std::max<int>(item.repeat, 1) <= form.record_length;
    });
}

void lay_out(Image& image, Form& form)
{
    std::size_t count = form.items.size();
    // On reading the lists are still empty, so only a form to be written is checked. Every field
    // needs an item and every item a display word, as they are matched by index.
    image.require(image.reads() || (form.fields.size() <= count && form.display.size() == count));
    image.value<std::int16_t>(28, count);
    image.value<std::int16_t>(30, form.rows);
    image.value<std::int16_t>(34, form.visible_rows);
    image.require(form.visible_rows >= 1 && form.rows >= form.visible_rows);
    image.value<std::int16_t>(36, form.row_step);
    image.value<std::uint16_t>(16, form.record_length);
    image.value<std::uint16_t>(74, form.flags);
    // Must come before the sums below, which divide by the visible rows.
    if (image.damaged())
        return;
    form.flags &= static_cast<std::uint16_t>(~rows_expanded);

    const std::size_t visible = static_cast<std::size_t>(form.visible_rows);
    const std::size_t shown = count * visible;
    std::size_t fields = form.fields.size() * visible;
    // The stored number covers all visible rows: 2 fields in 2 rows are stored as 4, and must
    // divide evenly when read.
    image.value<std::int16_t>(78, fields);
    image.require(fields <= shown && fields % visible == 0);
    // Four parts, each following the one before: items once, display words and field records for
    // every visible row, then the area from which labels and groups are placed.
    const std::size_t items = image.offset<std::uint16_t>(2, form_head);
    const std::size_t words = image.offset<std::uint16_t>(4, items + sizeof(Kt2DataItem) * count);
    const std::size_t table = image.offset<std::uint16_t>(6, words + sizeof(Kt2DisplayItem) * shown);
    const std::size_t area = image.offset<std::uint16_t>(0, table + field_record * fields);
    image.derived<std::uint16_t>(10, static_cast<std::int64_t>(sizeof(Kt2DataItem) * count));
    image.derived<std::int16_t>(42, static_cast<std::int64_t>(shown));
    image.derived<std::int16_t>(76, static_cast<std::int64_t>(count) * form.rows);
    // The tables need their bytes before they are filled; labels and groups take their room behind
    // them later.
    if (!image.reads())
        image.grow(area);
    // The table's start is checked first, so that the subtraction can't wrap. Nothing is resized
    // to a stored count before this has passed.
    image.require(table <= image.size() && field_record * fields <= image.size() - table);
    if (image.damaged())
        return;

    form.items.resize(count);
    form.display.resize(count);
    form.fields.resize(fields / visible);
    for (std::size_t i = 0; i < count; ++i) {
        lay_out(image, items + sizeof(Kt2DataItem) * i, form.items[i]);
        image.value<std::uint32_t>(words + sizeof(Kt2DisplayItem) * i, form.display[i]);
    }
    for (std::size_t i = 0; i < form.fields.size(); ++i) {
        lay_out(image, table + field_record * i, form.fields[i]);
        lay_out_label(image, table + field_record * i, area, form.fields[i].label);
    }
    // Only now are the items known on reading.
    image.require(fits_record(form));
    // The rest is for writing: it repeats the first row, the only one a Form keeps, for the other
    // visible rows.
    if (image.reads())
        return read_groups(image, area, form.groups);
    for (std::size_t i = count; i < shown; ++i)
        image.value<std::uint32_t>(words + sizeof(Kt2DisplayItem) * i, form.display[i % count]);
    write_further_rows(image, table, form);
    write_display_places(image, table, form);
    write_groups(image, area, form.groups);
}

}

// Reading and writing go through the same lay_out, so a place changed there changes for both.
Result read_form(std::span<const std::byte> stored, Form& out)
{
    return read_record<Form>(stored, out, lay_out);
}

std::vector<std::byte> stored(const Form& form)
{
    return write_record<Form>(form, form_head, lay_out);
}

}
