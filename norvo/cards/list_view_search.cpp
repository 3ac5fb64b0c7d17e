// Which row of a list the typed letters mean.
#include "database/archive.h"
#include "kt4/base/text.h"
#include "norvo/cards/column_search.h"
#include "norvo/cards/conditions.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/list_view.h"
#include "norvo/cards/name_search.h"
#include "norvo/session/columns.h"
#include "records/DBCF.h"

#include <algorithm>
#include <ranges>

namespace norvo {

static constexpr std::size_t most_names = 100;

int ListView::first_row_among(std::vector<RecordSpec> found)
{
    if (selected) {
        std::ranges::sort(found, {}, &RecordSpec::id);
        const auto first = std::ranges::find_if(
            selection,
            [&](std::int32_t id) { return std::ranges::binary_search(found, id, {}, &RecordSpec::id); },
            &RecordSpec::id);
        return first == selection.end() ? 0 : static_cast<int>(first - selection.begin()) + 1;
    }
    if (!found.empty() && in_sight.rows != total)  // a server is asked for the codes once, not for each card
        keep_common(found, find_records(archive, sort_key, logic.codes_begin, KeySearch::from_start));
    for (const RecordSpec& record : found)
        if (const int row = row_of(record.id))
            return row;
    return 0;
}

int ListView::row_by(int key, std::string_view typed)
{
    if (selected || (key != sort_key && in_sight.rows != total))
        return first_row_among(find_records(archive, key, typed, KeySearch::from_start));
    const std::string value = key_value(archive, key, typed);
    RecordSpec found;
    if (value.empty() || !ZRTKeyLocateRecSpec(archive.code, key, key_bytes(value), &found))
        return 0;
    return key == sort_key ? row_at(found.row) : row_of(found.id);
}

bool ListView::begins_so(int row, int key, std::string_view typed)
{
    return folded(key_of(archive, key, record(row))).starts_with(folded(key_value(archive, key, typed)));
}

// A list by code finds a name too, and the other way round.
int ListView::row_that_begins(std::string_view typed)
{
    // A whole code means its card, though names begin so too.
    const int named = sort_key == name_key && is_text_key(archive, code_key) ? row_by(code_key, typed) : 0;
    if (named && folded(trim_end(key_of(archive, code_key, record(named)))) == folded(typed))
        return named;
    const int nearest = row_by(sort_key, typed);
    if (nearest && begins_so(nearest, sort_key, typed))
        return nearest;
    for (const int key : {code_key, name_key}) {
        const bool is_other = key != sort_key && is_text_key(archive, key);
        if (const int row = is_other ? row_by(key, typed) : 0; row && begins_so(row, key, typed))
            return row;
    }
    const int his = row_called({.typed = typed, .most_cards = most_names});
    return his || is_text_key(archive, sort_key) ? his : nearest;
}

// In the order of a date or a figure that has no key: the first card with it. The words of a
// choice have numbers that nobody sees.
int ListView::row_of_value(std::string_view typed)
{
    if (!column_order || *column_order >= archive.columns.size() || trim(typed).empty())
        return 0;
    const IndexColumn& column = archive.columns[*column_order];
    const Kt2DataItem& item = column.item;
    if (item_type::is_text(item.type) || (item.type == item_type::raw && !shows_amount(column)))
        return 0;
    const Field field {item.id, item.offset, item.length, item.type};
    // Turned, what isn't at most so comes first: an hour may have seconds, and damaged rows stand there.
    Conditions bound, same;
    if (!bound.set(archive.code, field, (turned ? '[' : '<') + std::string(typed)).ok()
        || !same.set(archive.code, field, '=' + std::string(typed)).ok())
        return 0;
    const auto row = std::ranges::partition_point(std::views::iota(1, rows() + 1),
        [&](int each) { return bound.pass(archive.code, record(each)) != turned; });
    return same.pass(archive.code, record(*row)) ? *row : 0;
}

int ListView::row_from(std::string_view typed)
{
    if (const int row = row_of_value(typed))
        return row;
    if (const int row = row_that_begins(typed))
        return row;
    const bool is_number = !is_text_key(archive, sort_key) && !key_value(archive, sort_key, typed).empty();
    if (is_number) {  // among few cards it may be another one that they show: an open item's invoice
        const int row = shows_selection() ? row_that_shows({typed, KeySearch::from_start, most_names}) : 0;
        for (int whole = row; whole != 0 && whole <= rows(); ++whole)  // 77 goes before 771
            if (shows(whole, {typed, KeySearch::exact, most_names}))
                return whole;
        return row;
    }
    if (const int row = row_by_shown_keys({.typed = typed, .most_cards = most_names}))
        return row;
    if (typed.size() < least_within_names)
        return 0;
    const SoughtName within {typed, KeySearch::anywhere, most_names};
    int row = is_text_key(archive, name_key)
        ? first_row_among(find_records(archive, name_key, typed, within.search))
        : 0;
    if (!row)
        row = row_called(within);
    if (!row)
        row = row_by_shown_keys(within);
    return row ? row : row_that_shows(within);
}

bool ListView::shows(int row, const SoughtName& name)
{
    return std::ranges::any_of(
        cells(row).cells, [&](const std::string& cell) { return is_called(cell, name); });
}

// Of what is looked for letter by letter the archive is read once: while the row that was found goes on to
// show it, it is the first one still, and what no row has shown won't come with more letters.
int ListView::row_that_shows(const SoughtName& within)
{
    const bool goes_on = !last_shown.typed.empty() && within.typed.starts_with(last_shown.typed);
    if (!goes_on || (last_shown.row != 0 && !shows(last_shown.row, within)))
        last_shown.row = first_row_among(find_in_chosen_columns(archive, within).records);
    last_shown.typed = within.typed;
    return last_shown.row;
}

// By the keys of the chosen columns, as Trova does: an agent's name finds the newest of his commissions.
int ListView::row_by_shown_keys(const SoughtName& sought)
{
    const auto is_shown = [this](const KeyName& key) {
        return std::ranges::any_of(archive.columns,
            [&](const IndexColumn& column) { return key_of_column(archive, column) == key.number; });
    };
    for (const KeyName& key : key_names(archive)) {
        if (!is_shown(key) || !may_mean(archive, key, sought.typed))
            continue;
        const auto found = find_by_key(archive, logic, key, sought);
        const bool is_of_other_cards = archive_of_key(archive, key.number) != 0;
        if (const int row = is_of_other_cards ? last_row_among(found) : first_row_among(found))
            return row;
    }
    return 0;
}

// By names that the list shows, though the archive has no key for them.
int ListView::row_called(const SoughtName& name)
{
    const int his = row_of_party(name);
    return his ? his : last_row_among(find_in_added_columns(logic, name).records);
}

// A document shows its customer's name, but has only his code as a key. Found is the last one of the first
// who is called so and has any, or whose code begins so.
int ListView::row_of_party(const SoughtName& party)
{
    constexpr int most_keys = 12;
    int key = 1;
    while (key <= most_keys && archive_of_key(archive, key) != DBCF::code)
        ++key;
    const archinfo* const parties = key <= most_keys ? getnamedarchinfo(DBCF::code) : nullptr;
    if (!parties || parties == &archive)
        return 0;
    std::vector<std::byte> card(static_cast<std::size_t>(parties->record_length));
    for (const RecordSpec& called :
        find_records(*parties, name_key, party.typed, party.search) | std::views::take(party.most_cards))
        if (ZRTGetArchFromRecID(parties->code, called.id, card).ok())
            if (const int row = last_row_of(key, trim_end(key_of(*parties, code_key, card))))
                return row;
    return last_row_of(key, code_in_key(key, party.typed));
}

int ListView::last_row_of(int key, std::string_view party)
{
    return party.empty() ? 0
                         : last_row_among(find_records(archive, key, to_utf8(party), KeySearch::from_start));
}

int ListView::last_row_among(const std::vector<RecordSpec>& found)
{
    for (const RecordSpec& record : found | std::views::reverse)
        if (const int row = row_of(record.id))
            return row;
    return 0;
}

// Of the first record whose key begins so
std::string ListView::code_in_key(int key, std::string_view typed) const
{
    const std::string value = key_value(archive, key, typed);
    RecordSpec first;
    std::vector<std::byte> found(static_cast<std::size_t>(archive.record_length));
    if (value.empty() || !ZRTKeyLocateRecSpec(archive.code, key, key_bytes(value), &first)
        || !ZRTGetArchFromRecID(archive.code, first.id, found).ok())
        return {};
    const std::string code = key_of(archive, key, found).substr(0, DBCF::CFCD.length);
    return code.starts_with(value) ? std::string(trim_end(code)) : std::string();
}

}
