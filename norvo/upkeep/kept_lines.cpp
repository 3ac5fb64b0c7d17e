/*
 * Packs the records of a list into keyed texts and unpacks them again, so that a list can later be
 * compared with what it once held. The constructor settles which fields take part, a sum over
 * their layout, and a blank record to measure against. text_of and record_of mirror each other and
 * must walk the same fields in the same order. LeavingList feeds records in through key_of and
 * text_of; read finds one again by its key, and keep writes an earlier list anew with the lines
 * taken over.
 */
#include "norvo/upkeep/kept_lines.h"

#include "database/archive.h"
#include "database/keys.h"
#include "database/marks.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/session/columns.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBLP.h"

#include <algorithm>
#include <cstring>

namespace norvo {

Field field_of_code(const archinfo& archive)
{
    // The result of the search is used at once, so the definition of DBLP must contain the article
    // field.
    return archive.code == DBLP::code
        ? *std::ranges::find(archive.definition->fields, DBLP::article.id, &Field::id)
        : key_field(archive);
}

static std::vector<Field> fields_of_list(const archinfo& archive)
{
    const auto stored = archive.definition->fields;
    std::vector<Field> fields;
    // The last step of a column names its field. Where that is no field stored in this archive the
    // column is dropped, so there may be fewer fields than columns.
    for (const IndexColumn& column : all_text_fields(archive)) {
        const auto field = std::ranges::find(stored, static_cast<Code>(steps_of(column).back()), &Field::id);
        if (field != stored.end())
            fields.push_back(*field);
    }
    return fields;
}

static std::string sum_of_fields(std::span<const Field> fields)
{
    MarkSum sum;
    for (const Field& field : fields)
        for (const int part : {field.offset, field.length, field.type})
            sum.add(static_cast<std::uint64_t>(part));
    return sum.digits(8);
}

// columns is computed from fields, and blank takes its size from kinds, so the order of these
// members in the class matters. The archive is held by reference and must outlive the object.
KeptLines::KeptLines(const archinfo& archive)
    : archive(archive)
    , code(field_of_code(archive))
    , fields(fields_of_list(archive))
    , columns(sum_of_fields(fields))
    , kinds(static_cast<std::size_t>(archive.record_length))
    , blank(kinds.size())
{
    const auto local = database::find_archive(archive.code)->local;
    // Only the first byte of a field carries its kind; all other places stay Kind::none, by which
    // has() knows a field that isn't in the list.
    for (const Field& field : fields)
        kinds[field.offset]
            = std::ranges::count(local, field.id, &Field::id) > 0 ? Kind::figure : Kind::changes;
    ZeroKt2Image({archive.layout, blank});
}

// Lines are told apart by the first key, so it mustn't repeat. DBLP passes whatever its keys are,
// since key_of takes its code from code_of_price.
bool KeptLines::tell_cards_apart(const archinfo& archive)
{
    const auto keys = database::find_archive(archive.code)->keys;
    return archive.code == DBLP::code || (!keys.empty() && !keys[0].repeats);
}

std::string KeptLines::key_of(ConstBytes record) const
{
    std::string key = archive.code == DBLP::code
        ? code_of_price(record)
        : database::native_key(database::key_of(*database::find_archive(archive.code), 1), record);
    // Capitals come before the sum, so ab1 and AB1 give one key.
    if (key_field(archive).type == item_type::text)
        key = to_capitals(key);
    MarkSum sum;
    sum.add(std::as_bytes(std::span(key)));
    return sum.digits(16);
}

static constexpr char deleted_line = 'D';
static constexpr char usual_line = ' ';

// Each field that isn't blank, behind what there is to say of the line.
std::string KeptLines::text_of(const Line& line) const
{
    std::string text(1, line.was_deleted ? deleted_line : usual_line);
    // With fields of 4, 2 and 3 bytes, the second one blank, a usual line becomes " 1ABCD01XYZ":
    // the mark, then a 1 with its bytes or a lone 0 for each field.
    for (const Field& field : fields) {
        const char* const value = reinterpret_cast<const char*>(line.record.data()) + field.offset;
        const bool is_blank = std::memcmp(value, blank.data() + field.offset, field.length) == 0;
        text += is_blank ? '0' : '1';
        if (!is_blank)
            text.append(value, field.length);
    }
    return text;
}

std::vector<std::byte> KeptLines::record_of(std::string_view text) const
{
    std::vector<std::byte> record = blank;
    std::size_t at = 1;
    for (const Field& field : fields) {
        // The flag is stepped over even when it is 0. Once the text has ended, the remaining
        // fields stay blank, so an empty text gives a blank record.
        if (at >= text.size() || text[at++] != '1')
            continue;
        // copy takes no more than is left and answers how much it took, so a text cut short isn't
        // read past its end.
        at += text.copy(reinterpret_cast<char*>(record.data()) + field.offset, field.length, at);
    }
    return record;
}

bool KeptLines::read(const KnownList& list, std::string_view key, Line& line) const
{
    const auto known = list.lines.find(key);
    const std::string_view text = known == list.lines.end() ? std::string_view() : known->second.text;
    // For an unknown key the line is still filled: card 0, not deleted, a blank record.
    line = {text.empty() ? 0 : known->second.card, text.starts_with(deleted_line), record_of(text)};
    return !text.empty();
}

std::vector<Field> KeptLines::told_by(const ListFile& list) const
{
    std::vector<Field> told;
    for (int column = 1; column <= std::ssize(list.fields); ++column)
        if (const Field* const field = list.field_of(column); field && can_change(*field))
            told.push_back(*field);
    return told;
}

KnownList KeptLines::of_others() const
{
    KnownList list;
    KnownLists(archive.code, columns, [](std::string_view file) {
        return file == of_other_programs;
    }).next(list);
    return list;
}

Result KeptLines::keep(
    const std::string& name, const KnownList& before, const std::map<std::string, Taken>& taken) const
{
    if (taken.empty())
        return 0;
    LeavingSheet sheet(archive.code, columns, name);
    // A list with few of an archive's cards costs no more where that has many.
    std::vector<bool> stays;  // as it is
    // A part may be passed on packed only if it comes from the list of this very name and is
    // larger than full_part. Lines of smaller parts are added one by one again.
    for (const std::string& part : before.texts)
        stays.push_back(before.file == name && part.size() > LeavingSheet::full_part);
    // A part with a line that is replaced must be opened, or the old line would be kept beside the
    // new one.
    for (const auto& [key, line] : taken)
        if (const auto known = before.lines.find(key); known != before.lines.end())
            stays[known->second.part] = false;
    for (std::size_t part = 0; part < stays.size(); ++part)
        if (stays[part])
            sheet.add_packed(before.packed[part]);
    // Parts that stay have their lines in the sheet already; adding those here would double them.
    for (const auto& [key, line] : before.lines)
        if (!stays[line.part] && !taken.contains(std::string(key)))
            sheet.add(line.card, std::string(key), line.text);
    for (const auto& [key, line] : taken)
        sheet.add(line.card, key, line.text);
    return sheet.keep_returned(before.file == name ? before.places : std::vector<std::int32_t>());
}

// ---- A list that leaves

std::string mark_of_list(const FileSpec& file)
{
    // A point starts an ending only if no slash follows it: /a.b/list has none, /a.b/list.csv has
    // one. Without an ending both halves of the mark are equal.
    const std::size_t point = file.rfind('.');
    const bool has_ending = point != file.npos && file.find('/', point) == file.npos;
    return mark_of_sheet(has_ending ? file.substr(0, point) : file) + mark_of_sheet(file);
}

LeavingList::LeavingList(const archinfo& archive, const FileSpec& file)
    : kept(archive)
    , sheet(archive.code, kept.columns, mark_of_list(file))
{
}

void LeavingList::add(std::int32_t number, ConstBytes record)
{
    const database::Archive& known = *database::find_archive(kept.archive.code);
    sheet.add(number, kept.key_of(record),
        kept.text_of({.card = number,
            .was_deleted = is_deleted(known, record),
            .record = {record.begin(), record.end()}}));
}

}
