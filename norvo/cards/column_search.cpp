/*
 * Searches an archive for a typed text by key, by the names of the cards that its codes stand for,
 * or by plain text in a column. `find_by_key()` starts with the key and turns to names if that
 * finds nothing. The column searches go through `find_in()`, which either collects the codes of
 * cards with a matching name and then the records holding them, or builds a condition as a person
 * would write it. Across several columns the first with a hit wins, and its title is returned with
 * the records.
 */
#include "norvo/cards/column_search.h"

#include "database/records.h"
#include "norvo/cards/conditions.h"
#include "norvo/cards/field_checks.h"
#include "norvo/session/columns.h"
#include "norvo/session/field_text.h"

#include <algorithm>
#include <set>

namespace norvo {

using Records = std::vector<RecordSpec>;

// Both sides are folded before they are compared. "Alfa" finds "Alfa Beta" from the start but not
// exactly, and "Beta" finds it only anywhere. An empty text matches any card unless the search is
// exact.
bool is_called(std::string_view card, const SoughtName& name)
{
    const std::string own = folded(from_utf8(card));
    const std::string wanted = folded(from_utf8(name.typed));
    return name.search == KeySearch::exact     ? own == wanted
        : name.search == KeySearch::from_start ? own.starts_with(wanted)
                                               : own.find(wanted) != own.npos;
}

Records records_with_codes(Code archive, const Field& field, const std::vector<std::string>& codes)
{
    // Without codes there is nothing to find, and the archive isn't opened.
    const archinfo* const read = codes.empty() ? nullptr : getnamedarchinfo(archive);
    if (!read)
        return {};
    if (const int key = key_of_field(*read, field.offset))
        return find_by_codes(*read, key, codes);
    Records found;
    const std::set<std::string, std::less<>> wanted(codes.begin(), codes.end());
    std::vector<std::byte> record(static_cast<std::size_t>(read->record_length));
    database::Walk all(archive, 1);
    // The whole text of the field must equal one of the codes; a part of it doesn't count.
    while (const std::int32_t id = all.next(record))
        if (wanted.contains(field_text(field.in(ConstBytes(record)))))
            found.push_back({.id = id});
    return found;
}

// As a person would write it among further conditions. A text that has their signs can't be said there.
static std::string as_condition(const SoughtName& name)
{
    const std::string text(trim(name.typed));
    if (text.empty() || text.find_first_of("|~\\") != text.npos)
        return {};
    // "Alfa" becomes "=Alfa" for an exact search and "&Alfa" for one from the start.
    if (name.search != KeySearch::anywhere)
        return (name.search == KeySearch::exact ? '=' : '&') + text;
    // Without a sign in front the text is sought anywhere. One that begins with a sign would be
    // read as another kind of condition, so it gives none.
    return text.find_first_of("<[>]=&!") == 0 ? std::string() : text;
}

Records records_with_text(Code archive, const Field& field, const SoughtName& text)
{
    const std::string condition = as_condition(text);
    Conditions conditions({archive});
    // A text longer than its field can't stand there, so the database isn't asked. Fields that
    // keep the end of a number are exempt, as a longer number can still match by its end.
    const bool fits = !item_type::is_text(field.type) || from_utf8(text.typed).size() <= field.length
        || keeps_end_of_number(field.id);
    if (condition.empty() || !fits || !conditions.set(archive, field, condition).ok())
        return {};
    return find_records(archive, conditions.search_desc());
}

static Records find_in(const archinfo& archive, const IndexColumn& column, const SoughtName& name)
{
    const Kt2DataItem& item = column.item;
    const Field field {item.id, item.offset, item.length, item.type};
    if (!item_type::is_text(item.type) || key_of_field(archive, item.offset) != 0)  // a key has been asked
        return {};
    // A column that shows names is searched by what the user sees: first the cards with that name,
    // then the records with their codes. If the other archive isn't known, the column's own text
    // is searched.
    const archinfo* const named
        = shows_names(column) ? getnamedarchinfo(archive_of_codes(archive, column)) : nullptr;
    return named ? records_with_codes(archive.code, field, codes_called(*named, name))
                 : records_with_text(archive.code, field, name);
}

FoundInColumn find_in_chosen_columns(const archinfo& archive, const SoughtName& name)
{
    for (const IndexColumn& column : archive.columns)
        if (Records found = find_in(archive, column, name); !found.empty())
            return {std::move(found), column.title};
    return {};
}

Records find_by_own_names(const archinfo& archive, const SoughtName& name)
{
    constexpr int room_for_names = 30;  // letters
    // Only the first text column of 30 letters or more is tried. If a key leads to it, `find_in()`
    // returns nothing.
    const auto own = std::ranges::find_if(archive.columns, [](const IndexColumn& column) {
        return item_type::is_text(column.item.type) && column.item.length >= room_for_names;
    });
    return own == archive.columns.end() ? Records() : find_in(archive, *own, name);
}

static void add_others(Records& found, const Records& more)
{
    // Records 3 and 5 with 5 and 9 added give 3, 5, 9: the earlier hits keep their order and come
    // first.
    std::set<std::int32_t> known;
    for (const RecordSpec& record : found)
        known.insert(record.id);
    std::ranges::copy_if(more, std::back_inserter(found),
        [&](const RecordSpec& record) { return !known.contains(record.id); });
}

Records find_by_key(
    const archinfo& archive, const ListLogic& list, const KeyName& key, const SoughtName& sought)
{
    const std::string typed(sought.typed);
    const std::string text = list.searched ? list.searched(key.number, typed) : typed;
    const SoughtName name {
        text, key.only_from_start ? KeySearch::from_start : sought.search, sought.most_cards};
    // `searches` is a set of bits, one for each kind of search that the key allows. For any other
    // kind the key is asked for an exact match, while the search by names below still uses the
    // kind that was wanted.
    const bool allowed = key.searches & static_cast<unsigned>(name.search);
    Records found = find_records(archive, key.number, text, allowed ? name.search : KeySearch::exact);
    if (!found.empty())
        return found;
    found = find_by_names(archive, key.number, name);
    // The documents' own names add to hits by name; where there are none, they aren't asked here.
    if (!found.empty())
        add_others(found, find_by_own_names(archive, name));
    return found;
}

FoundInColumn find_in_added_columns(const ListLogic& list, const SoughtName& name)
{
    // A column that brings no search of its own is passed over.
    for (const ComputedColumn& column : list.columns)
        if (Records found = column.find ? column.find(name) : Records(); !found.empty())
            return {std::move(found), column.title};
    return {};
}

}
