#include "norvo/upkeep/list_memory.h"

#include "common/arrivals.h"
#include "database/archive.h"
#include "database/keys.h"
#include "database/marks.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_import.h"
#include "norvo/session/columns.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBLP.h"

#include <algorithm>

namespace norvo {

static std::vector<Field> fields_of_list(const archinfo& archive)
{
    const auto stored = archive.definition->fields;
    const auto local = database::find_archive(archive.code)->local;
    std::vector<Field> fields;
    for (const IndexColumn& column : all_text_fields(archive)) {
        const auto field = std::ranges::find(stored, static_cast<Code>(steps_of(column).back()), &Field::id);
        if (field != stored.end() && std::ranges::count(local, field->id, &Field::id) == 0)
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

// Behind the mark of a file from which lines have come.
static constexpr char came = '+';

// A spreadsheet saves the same list under another one. Such files have the first half of their marks in
// common.
static FileSpec without_ending(const FileSpec& file)
{
    const std::size_t point = file.rfind('.');
    return point == file.npos || file.find('/', point) != file.npos ? file : file.substr(0, point);
}

Field field_of_code(const archinfo& archive)
{
    return archive.code == DBLP::code
        ? *std::ranges::find(archive.definition->fields, DBLP::article.id, &Field::id)
        : key_field(archive);
}

ListMemory::ListMemory(const archinfo& archive, const FileSpec& file)
    : archive(archive)
    , file(mark_of_sheet(without_ending(file)) + mark_of_sheet(file))
    , fields(fields_of_list(archive))
    , listed(static_cast<std::size_t>(archive.record_length))
    , blank(listed.size())
    , leaving(archive.code, sum_of_fields(fields), this->file)
    , code(field_of_code(archive))
{
    for (const Field& field : fields)
        listed[field.offset] = true;
    ZeroKt2Image({archive.layout, blank});
}

// ---- What is kept of a line

std::string ListMemory::key_of(ConstBytes record) const
{
    std::string key = archive.code == DBLP::code
        ? code_of_price(record)
        : database::native_key(database::key_of(*database::find_archive(archive.code), 1), record);
    if (key_field(archive).type == item_type::text)
        key = to_capitals(key);
    MarkSum sum;
    sum.add(std::as_bytes(std::span(key)));
    return sum.digits(16);
}

// Whether the card was deleted, then each field that isn't blank.
std::string ListMemory::text_of(const Line& line) const
{
    std::string text(1, line.was_deleted ? '1' : '0');
    for (const Field& field : fields) {
        const bool is_blank = field.is_same(line.record, blank);
        text += is_blank ? '0' : '1';
        if (const ConstBytes value = field.in(ConstBytes(line.record)); !is_blank)
            text.append(reinterpret_cast<const char*>(value.data()), value.size());
    }
    return text;
}

std::vector<std::byte> ListMemory::record_of(std::string_view text) const
{
    std::vector<std::byte> record = blank;
    const auto take = [&](std::size_t length) {
        const std::string_view taken = text.substr(0, length);
        text.remove_prefix(taken.size());
        return taken;
    };
    take(1);
    for (const Field& field : fields)
        if (take(1) == "1")
            std::ranges::copy(
                std::as_bytes(std::span(take(field.length))), field.in(std::span(record)).begin());
    return record;
}

bool ListMemory::read(const KnownList& list, std::string_view key, Line& line) const
{
    const auto known = list.lines.find(key);
    const std::string_view text = known == list.lines.end() ? std::string_view() : known->second.text;
    line = {text.empty() ? 0 : known->second.card, text.starts_with('1'), record_of(text)};
    return !text.empty();
}

void ListMemory::add(std::int32_t number, ConstBytes record)
{
    const database::Archive& known = *database::find_archive(archive.code);
    const Line line {number, has_card_header(known) && is_marked(record, database::Mark::greyed),
        {record.begin(), record.end()}};
    leaving.add(number, key_of(record), text_of(line));
}

Result ListMemory::keep()
{
    return leaving.keep();
}

// ---- Which one has come back

// Most lines were the same in all of them.
std::size_t ListMemory::differences(
    const KnownList& list, std::span<Compared> lines, std::span<const Field> told) const
{
    std::size_t different = 0;
    for (Compared& line : lines) {
        const auto known = list.lines.find(line.key);
        const std::string_view text = known == list.lines.end() ? std::string_view() : known->second.text;
        if (const std::size_t with = std::hash<std::string_view>()(text); with != line.with) {
            const std::vector<std::byte> says = record_of(line.text), left = record_of(text);
            line.with = with;
            line.different = static_cast<std::size_t>(std::ranges::count_if(told, [&](const Field& field) {
                return !holds_the_same(field, field.in(ConstBytes(says)), field.in(ConstBytes(left)));
            }));
        }
        different += line.different;
    }
    return different;
}

std::vector<Field> ListMemory::told_by(const ListFile& list) const
{
    std::vector<Field> told;
    for (int column = 1; column <= std::ssize(list.fields); ++column)
        if (const Field* const field = list.field_of(column); field && is_listed(*field))
            told.push_back(*field);
    return told;
}

std::vector<ListMemory::Compared> ListMemory::lines_of(const ListFile& list) const
{
    std::vector<Compared> lines;
    list.each_record([&](ConstBytes line) {
        lines.push_back({key_of(line), text_of({.record = {line.begin(), line.end()}})});
    });
    return lines;
}

// What they were when they left tells how the sheet writes them.
void ListMemory::learn_numbers(ListFile& list) const
{
    if (!list.has_unclear_numbers())
        return;
    const auto differences_with = [&](const DecimalSigns& signs) {
        list.type.decimals = signs;
        std::vector<Compared> lines = lines_of(list);
        return differences(begun, lines, told_by(list));
    };
    const DecimalSigns with_comma {.comma = true}, with_point {.point = true};
    const std::size_t comma = differences_with(with_comma);
    const std::size_t point = differences_with(with_point);
    list.type.decimals = comma < point ? with_comma : point < comma ? with_point : DecimalSigns();
}

bool ListMemory::finds(ListFile& list)
{
    if (archive.code != DBLP::code && database::key_of(*database::find_archive(archive.code), 1).repeats)
        return false;
    const std::vector<Field> told = told_by(list);
    // Prices have so few columns that whoever types some gives them all.
    const bool is_typed = archive.code == DBLP::code && list.has_titles;
    const bool is_exported = list.has_ids || (!is_typed && told.size() == fields.size());
    std::vector<Compared> lines;
    std::size_t least = 0;
    bool has_own = false;
    KnownLists lists(archive.code, sum_of_fields(fields));
    for (KnownList known; (!list.goes_on || list.goes_on(0)) && lists.next(known);) {
        const bool is_same = known.file.starts_with(file);
        const bool is_own = known.file.starts_with(file.substr(0, file.size() / 2));
        if ((!is_own && !is_exported) || (!is_same && known.file.ends_with(came)))
            continue;
        if (!begun.lines.empty() && lines.empty()) {
            lines = lines_of(list);
            least = differences(begun, lines, told);
        }
        const std::size_t different = lines.empty() ? 0 : differences(known, lines, told);
        // Who has changed some cells there may have put them back.
        const bool is_nearer = different < least && (different > 0 || !has_own);
        if (begun.lines.empty() || is_nearer || (is_own && !has_own && different == least)) {
            begun = std::move(known);
            least = different;
        }
        has_own |= is_own;
        if (is_same)
            break;
    }
    if (begun.lines.empty())
        return false;
    learn_numbers(list);
    learn_codes(list);
    return true;
}

// ---- Codes that a spreadsheet has taken for numbers or days

bool ListMemory::is_as_it_left(ConstBytes line, std::span<const Field> given, ConstBytes left) const
{
    std::vector<std::byte> says(line.begin(), line.end());
    keep_zeros(given, left, says);
    keep_rewritten(given, left, says);
    return std::ranges::all_of(given, [&](const Field& field) {
        return !is_listed(field) || holds_the_same(field, field.in(ConstBytes(says)), field.in(left));
    });
}

void ListMemory::learn_codes(const ListFile& list)
{
    if (code.type != item_type::text)
        return;
    for (const auto& [key, line] : begun.lines) {
        std::vector<std::byte> left = record_of(line.text);
        const std::string text = stored::text(code.in(ConstBytes(left)));
        if (const std::string alike = as_rewritten(text); !alike.empty())
            written_alike[alike].push_back({text, std::move(left)});
    }
    std::erase_if(written_alike, [](const auto& one) {
        return std::ranges::all_of(one.second, [&](const Coded& coded) { return coded.code == one.first; });
    });
    if (written_alike.empty())
        return;
    const std::vector<Field> told = told_by(list);
    list.each_record([&](ConstBytes line) {
        const std::string text = to_capitals(stored::text(code.in(line)));
        const auto alike = written_alike.find(as_rewritten(text));
        if (alike == written_alike.end())
            return;
        for (Coded& one : alike->second) {
            one.stands |= one.code == text && text != alike->first;
            one.is_taken |= is_as_it_left(line, told, one.left);
        }
    });
}

// The card that left with the same cells. Where somebody has changed one, that with the same name which no
// other line means.
KnownCard ListMemory::find_rewritten(ConstBytes line, std::span<const Field> given) const
{
    const std::string text = to_capitals(stored::text(code.in(line)));
    const auto alike = written_alike.find(as_rewritten(text));
    if (alike == written_alike.end())
        return {};
    const bool has_prices = archive.code == DBLP::code;
    const auto has_its = [&](const Field& field, const Coded& one) {
        return holds_the_same(field, field.in(line), field.in(ConstBytes(one.left)));
    };
    if (std::ranges::any_of(alike->second, [&](const Coded& one) { return one.stands && one.code == text; }))
        return {};
    std::vector<const Coded*> may_be;
    for (const Coded& one : alike->second) {
        if (one.stands || (one.code != text && !is_rewritten(text, one.code))
            || (has_prices && !has_its(DBLP::price_list, one)))
            continue;
        if (is_as_it_left(line, given, one.left))
            return {one.code, "", true};
        if (!one.is_taken)
            may_be.push_back(&one);
    }
    if (may_be.empty() || (may_be.size() == 1 && may_be.front()->code == text))
        return {};
    const Field* const name = has_prices ? nullptr : name_field(archive);
    const auto called_so
        = std::ranges::partition(may_be, [&](const Coded* one) { return !name || has_its(*name, *one); });
    const Coded& first = *may_be.front();
    return {first.code, name ? stored::text(name->in(ConstBytes(first.left))) : "",
        called_so.begin() - may_be.begin() == 1};
}

std::vector<std::byte> ListMemory::as_it_left(ConstBytes line) const
{
    Line left;
    return read(begun, key_of(line), left) ? left.record : std::vector<std::byte>();
}

// ---- Its lines

static constexpr std::int32_t stays_deleted = -1;  // in place of the card's number

static bool is_there(Code archive, std::int32_t card, std::size_t length)
{
    std::vector<std::byte> record(length);
    return card > 0 && ZRTGetRecordFromRecID(archive, card, record).ok();
}

Result ListMemory::join(std::span<std::byte> line, std::span<const Field> given, ConstBytes card, Code& at)
{
    constexpr std::int32_t passed_over = 1;
    at_hand = {.key = key_of(line)};
    Line& left = at_hand.left;
    const bool has_left = read(begun, at_hand.key, left);
    keep_zeros(given, left.record, line);
    keep_rewritten(given, left.record, line);
    at_hand.says = left;
    std::vector<Field> touched;
    for (const Field& field : given)
        if (is_listed(field)
            && !holds_the_same(field, field.in(ConstBytes(line)), field.in(ConstBytes(left.record)))) {
            touched.push_back(field);
            field.copy(line, at_hand.says.record);
        }
    at_hand.is_new = !has_left || !touched.empty();
    if (!has_left)
        return 0;
    const bool is_marked_here = !card.empty() && has_card_header(*database::find_archive(archive.code))
        && is_marked(card, database::Mark::greyed);
    if (touched.empty() && is_marked_here && left.was_deleted)
        return passed_over;
    if (card.empty() && is_there(archive.code, left.card, blank.size())) {  // it has another code by now
        at = key_field(archive).id;
        changed_here += touched.empty();
        return touched.empty() ? passed_over : refusal::changed_here_too;
    }
    if (!brings_back && (card.empty() || (is_marked_here && !left.was_deleted))) {
        at_hand.is_deleted = left.card != stays_deleted || !touched.empty();
        ++deleted_here;
        taken.insert_or_assign(at_hand.key, Kept {stays_deleted, text_of(left)});
        return passed_over;
    }
    if (card.empty())
        return 0;
    bool differs = false;
    for (const Field& field : given) {
        if (!is_listed(field) || holds_the_same(field, field.in(ConstBytes(line)), field.in(card)))
            continue;
        if (!is_among(touched, field)) {
            differs = true;
            field.copy(card, line);
        } else if (!holds_the_same(field, field.in(ConstBytes(left.record)), field.in(card))) {
            at = field.id;
            return refusal::changed_here_too;
        }
    }
    changed_here += differs && touched.empty();
    return 0;
}

void ListMemory::note_taken(std::int32_t card, bool has_told)
{
    if (!at_hand.is_new)
        return;
    Line& says = at_hand.says;
    says.was_deleted = false;
    if (card != 0)
        says.card = card;
    std::vector<std::byte> now(blank.size());
    if (has_told && ZRTGetRecordFromRecID(archive.code, says.card, now).ok())
        for (const Field& field : fields)
            if (field.is_same(now, at_hand.left.record))
                field.copy(now, says.record);
    taken.insert_or_assign(at_hand.key, Kept {says.card, text_of(says)});
}

void ListMemory::leave_deleted_unasked()
{
    std::erase_if(taken, [](const auto& one) { return one.second.card == stays_deleted; });
}

Result ListMemory::keep_taken()
{
    if (taken.empty())
        return 0;
    LeavingSheet sheet(archive.code, sum_of_fields(fields), file + came);
    for (const auto& [key, line] : begun.lines)
        if (!taken.contains(std::string(key)))
            sheet.add(line.card, std::string(key), line.text);
    for (const auto& [key, line] : taken)
        sheet.add(line.card, key, line.text);
    const bool has_come_before = begun.file == file + came;
    return has_come_before ? sheet.keep(begun.places) : sheet.keep();
}

}
