/*
 * Gives a list its rows, texts and order from one of two sources: the places of an archive's key,
 * read in blocks of cache_rows, or a selection of record numbers, read one by one. record() picks
 * the source, and cells(), record_id() and the sorting go through it. Sorting by a column uses a
 * key of the database where one fits; otherwise sort_rows() reads the rows and turns them into a
 * selection. Both sources share one cache and one set of damaged rows, so changes of order go
 * through forget_rows().
 */
#include "norvo/cards/list_view.h"

#include "common/network.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "database/marks.h"
#include "database/network/traffic.h"
#include "kt4/base/convert.h"
#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/session/connection.h"
#include "norvo/session/waiting.h"
#include "rules/money.h"

#include <algorithm>
#include <map>
#include <ranges>

namespace norvo {

// A screenful and a bit: scrolling by pages asks the database once a page.
static constexpr int cache_rows = 40;

// Below 0 when the archive can't be asked; the person is told.
static Result count_records(const archinfo& archive, int key)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, archive.code, request::count_key, 0);
    header.option = key;
    ZRTRequest* request = ZRTInitNewReq(header);
    Result status = request ? ZRTProcessReq(request) : Result(database::code::request_too_large);
    std::int32_t count = 0;
    if (status.ok()) {
        const auto reply = ZRTGetRAWDataPtr(request);
        // The count is the four bytes from offset 8, hence at least 12 bytes; a shorter reply
        // counts as a failure.
        if (reply.size() >= 12)
            count = load_little<std::int32_t>(reply.data() + 8);
        else
            status = bad_argument;
    }
    if (request)
        ZRTDestroyReq(request);
    if (status.ok())
        return count;
    Kt2Err(status, id("FINF"), archive.definition->name, 0);
    return status;
}

ListView::ListView(const archinfo& archive, int key, Code logic)
    : archive(archive)
    , logic(list_logic(logic ? logic : archive.code))
    , sort_key(key)
{
    // Comes last, as it counts by sort_key and calls into logic.
    refresh();
}

// Who has chosen an order of his own keeps it, unless the archive is too large to be sorted at every change.
void ListView::refresh()
{
    constexpr int soon_sorted = 20'000;  // records
    forget_rows();
    logic.reads_anew();
    const Result counted = count_records(archive, sort_key);
    // When counting fails the former total stays, and failure keeps the negative code for
    // why_empty(). A count of 0 or more leaves failure at 0.
    total = counted.ok() ? counted.code : total;
    failure = std::min(counted.code, 0);
    show_whole_key();
    // The archive's counter is taken over even when nothing is sorted again, or outdated() would
    // go on saying yes. Rows in key order need no sorting: forget_rows() already has them read
    // anew.
    if (std::exchange(rereads, archive.rereads) == archive.rereads || !has_all)
        return;
    // Both are copied first because sort_by() clears column_order and turned. It also goes back to
    // the key, so that the new sorting starts from the archive's present rows and not from the old
    // selection.
    const std::size_t column = column_order.value_or(0);
    const bool was_turned = turned;
    sort_by(sort_key);
    if (total <= soon_sorted)
        sort_by_column(column);
    if (was_turned && has_all)
        turn();
}

bool ListView::outdated() const
{
    return rereads != archive.rereads;
}

std::string ListView::why_empty() const
{
    return failure == 0                  ? "Nessuna scheda"
        : is_loss_of_connection(failure) ? MGetString(text_id::LSNO)
                                         : failure_in_words(failure);
}

void ListView::forget_rows()
{
    // Only the count goes to 0. first_cached stays, and record_in_key() uses it to read the same
    // block again.
    cached = 0;
    last_shown = {};
}

void ListView::sort_by(int key)
{
    sort_key = key;
    show_whole_key();
    column_order.reset();
    turned = false;
    // A selection that held all the rows is given up for the key. One that holds the finds of a
    // search stays selected, and its rows keep their order here.
    if (std::exchange(has_all, false))
        selected = false;
    forget_rows();
}

// Rows are read while they are painted: the person hears of it afterwards, once for each archive.
void ListView::note_damage(int row)
{
    static std::set<std::pair<std::string, Code>> told;
    // The number is a row of the selection or a place in the key, the same that in_key() gives. It
    // is noted before the early return, as each damaged row has to be marked even when the person
    // was told already.
    damaged.insert(row);
    if (!told.emplace(zrt_udp.company_file, archive.code).second)
        return;
    // Runs later, so it carries its own copy of the name.
    when_idle([name = std::string(archive.definition->name)] {
        ignore(tell_failure(database::code::archive_damaged, MGetString(id("DAMA"), {name})), "it is told");
    });
}

std::span<const std::byte> ListView::selected_record(int row)
{
    const database::NamesDamage in_its_row;
    // The cache is cut down to this one record, so no block of the key may count as cached any
    // more. damaged, too, then speaks of this row alone.
    cached = 0;
    damaged.clear();
    cache.resize(static_cast<std::size_t>(archive.record_length));
    const std::int32_t record = selection[static_cast<std::size_t>(row) - 1].id;
    const Result read = ZRTGetArchFromRecID(archive.code, record, cache);
    if (read == database::code::archive_damaged || record == 0)
        note_damage(row);
    if (!read.ok())
        return {};
    if (logic.as_of_today)
        logic.as_of_today(cache);
    return cache;
}

// One damaged record fails its whole block: the others are then read one by one.
void ListView::read_from(int first)
{
    const database::NamesDamage in_their_rows;
    const auto length = static_cast<std::size_t>(archive.record_length);
    first_cached = first;
    damaged.clear();
    cache.resize(length * cache_rows);
    KeyEntry last {};
    // A negative result means that the block failed; otherwise it is the number of records now in
    // the cache.
    cached = ZRTGetCache(archive.code, sort_key, first, last, cache, archive.record_length, cache_rows);
    if (cached >= 0)
        return;
    // The member itself counts, so wherever the loop ends it tells how many slots are in use. A
    // damaged record keeps its slot, or those behind it would be found at the wrong place.
    for (cached = 0; cached < cache_rows && first + cached <= total; ++cached) {
        const auto slot = std::span(cache).subspan(static_cast<std::size_t>(cached) * length, length);
        const Result read = ZRTGetData(archive.code, sort_key, data_nth, first + cached, last, slot);
        if (read == database::code::archive_damaged)
            note_damage(first + cached);
        else if (!read.ok())
            return;
    }
}

int ListView::in_key(int row) const
{
    // With 100 places before those in sight and 50 in sight, row 1 is place 101, or place 150 when
    // turned: 100 + 50 + 1 - 1.
    return selected ? row : in_sight.before + (turned ? in_sight.rows + 1 - row : row);
}

int ListView::row_at(int place) const
{
    // The reverse of in_key() for rows of the key: with 100 before and 50 in sight, place 150 is
    // row 50, or row 1 when turned. Places out of sight give 0.
    const int row = place - in_sight.before;
    return row < 1 || row > in_sight.rows ? 0 : turned ? in_sight.rows + 1 - row : row;
}

std::span<const std::byte> ListView::record(int row)
{
    // Rows count from 1. What is returned lies in the shared cache and holds only until another
    // row is read; who needs it longer copies it, as sort_rows() does with its values.
    if (row < 1 || row > rows())
        return {};
    return selected ? selected_record(row) : record_in_key(in_key(row));
}

std::span<std::byte> ListView::in_cache(int place)
{
    const auto length = static_cast<std::size_t>(archive.record_length);
    // With records of 200 bytes and a block from place 41, place 45 begins at byte 800. The place
    // must be within the cached block.
    return std::span(cache).subspan(static_cast<std::size_t>(place - first_cached) * length, length);
}

std::span<const std::byte> ListView::record_in_key(int place)
{
    if (place < first_cached || place >= first_cached + cached) {
        // After a save the same rows are read again: they have come with it.
        const bool is_again = cached == 0 && place >= first_cached && place < first_cached + cache_rows;
        // Turned rows go down the key as the person goes down the list, so the block then ends at
        // the wanted place: place 100 reads 61 to 100. Otherwise it begins there. Near the start
        // it is held at 1, so place 20 reads from 1.
        const bool upwards = turned || (cached > 0 && place == first_cached - 1);  // those above come along
        read_from(is_again && first_cached > 0 ? first_cached
                : upwards                      ? std::max(1, place - cache_rows + 1)
                                               : place);
        // Done once, as the block comes in, since it changes the cached bytes themselves; later
        // calls for these places get them as changed.
        for (int each = first_cached; logic.as_of_today && each < first_cached + cached; ++each)
            logic.as_of_today(in_cache(each));
    }
    // The read may have brought less than was asked for, or a slot whose record is damaged and has
    // no usable bytes.
    if (place >= first_cached + cached || damaged.contains(place))
        return {};
    return in_cache(place);
}

bool ListView::is_damaged(int row)
{
    // record() has to come first: it is the read that fills damaged.
    return record(row).empty() && damaged.contains(in_key(row));
}

std::int32_t ListView::record_id(int row)
{
    // A selection knows its numbers without reading, so damaged rows have theirs too. From the key
    // the number comes out of the record, and a row that can't be read gives 0.
    if (selected)
        return row >= 1 && row <= rows() ? selection[static_cast<std::size_t>(row) - 1].id : 0;
    const auto found = record(row);
    return found.empty() ? 0 : database::card_number(found);
}

int ListView::row_of(std::int32_t wanted)
{
    if (selected) {
        const auto found = std::ranges::find(selection, wanted, &RecordSpec::id);
        return found == selection.end() ? 0 : static_cast<int>(found - selection.begin()) + 1;
    }
    std::vector<std::byte> stored(static_cast<std::size_t>(archive.record_length));
    if (wanted < 1 || !ZRTGetArchFromRecID(archive.code, wanted, stored).ok())
        return 0;
    // The database finds a key value, not a record number: the record is read for its value, the
    // first place with that value is looked up, and the loop goes on from there.
    const std::string value = key_of(archive, sort_key, stored);
    RecordSpec first;
    if (!ZRTKey2RecSpec(archive.code, sort_key, key_bytes(value), &first))
        return 0;
    // Several records may have the same key.
    for (int place = first.row; place <= total; ++place) {
        const int row = row_at(place);
        if (row == 0 || record_id(row) == wanted)
            return row;
        // A damaged record shows no key to compare, so it doesn't end the run: if places 7 to 9
        // share a value and 8 is damaged, the record at 9 is still found.
        if (!is_damaged(row) && key_of(archive, sort_key, record(row)) != value)
            break;
    }
    return 0;
}

int ListView::row_of_code(const RecordSpec& found)
{
    // found.row is a place in key 1, the codes, so it serves only while the list stands in that
    // key. In any other order the record is looked for by its number.
    return selected || sort_key != 1 ? row_of(found.id) : row_at(found.row);
}

std::string column_text(ConstBytes record, const IndexColumn& column)
{
    const Kt2DataItem& item = column.item;
    // A record too short for the field, such as an empty one, gives no text: a field of 4 bytes at
    // offset 10 needs 14.
    if (static_cast<std::size_t>(item.offset) + item.length > record.size())
        return {};
    const std::string text = to_display(
        record.subspan(item.offset, item.length), item.type, shown_whole(item.type, column.shown));
    return to_utf8(trim(text));
}

static bool is_open(const ListLogic& logic, ConstBytes record, const IndexColumn& column)
{
    return logic.is_open && logic.is_open(record, column.item.id);
}

std::string record_name(const archinfo& archive, ConstBytes record)
{
    const ListLogic& logic = list_logic(archive.code);
    const auto widest = std::ranges::max_element(archive.columns, {}, &IndexColumn::width);
    // Takes the columns up to the widest, but at least two: widths of 6, 8, 30 and 10 give the
    // first three. Of equally wide ones the first counts.
    const auto named = std::max<std::ptrdiff_t>(2, widest - archive.columns.begin() + 1);
    std::string name;
    for (const IndexColumn& column : archive.columns | std::views::take(named)) {
        const std::string text = is_open(logic, record, column) ? "" : column_text(record, column);
        name += (name.empty() || text.empty() ? "" : " ") + text;
    }
    const auto& added = logic.columns;  // whom a number and a date are about
    // A right-aligned column is left out here, and so is an empty text.
    if (const std::string whose = added.empty() || added[0].right ? "" : added[0].text(record);
        !whose.empty())
        name += " · " + whose;
    return name;
}

// A code that nobody knows stays as it is.
static std::string cell_text(const archinfo& archive, ConstBytes record, const IndexColumn& column)
{
    std::string name;
    if (shows_names(column))
        ignore(dbdecode(std::vector {archive_of_codes(archive, column)},
                   record.subspan(column.item.offset, column.item.length), name),
            "it has no name then");
    return name.empty() ? column_text(record, column) : name;
}

// The words stand in the widest column.
static ListRow row_that_says(const archinfo& archive, std::string words, RowTone tone)
{
    ListRow row {std::vector<std::string>(archive.columns.size()), tone};
    const auto widest = std::ranges::max_element(archive.columns, {}, &IndexColumn::width);
    if (widest != archive.columns.end())
        row.cells[static_cast<std::size_t>(widest - archive.columns.begin())] = std::move(words);
    return row;
}

ListRow ListView::cells(int row)
{
    const auto found = record(row);
    if (found.empty())
        return is_damaged(row) ? row_that_says(archive, MGetString(id("DAMR")), RowTone::alarming)
                               : ListRow {};
    ListRow shown;
    const std::string currency = logic.currency ? logic.currency(found) : std::string();
    for (const IndexColumn& column : archive.columns) {
        std::string& text = shown.cells.emplace_back(
            is_open(logic, found, column) ? "" : cell_text(archive, found, column));
        // The order counts: logic.shown may fill a cell that is_open() has left empty, and the
        // currency goes behind whichever text stands there in the end. Empty cells get no
        // currency.
        if (std::string other = logic.shown ? logic.shown(found, column.item.id) : ""; !other.empty())
            text = std::move(other);
        if (!text.empty() && !currency.empty() && shows_amount(column))
            text += ' ' + currency;
    }
    // These come behind the archive's own columns, in the same order as in list_columns().
    // sort_by_column() relies on that numbering.
    for (const ComputedColumn& column : logic.columns)
        shown.cells.push_back(column.text(found));
    // The mark goes before any tone that the logic would give.
    if (is_marked(found, database::Mark::greyed))
        shown.tone = RowTone::greyed;
    else if (logic.tone)
        shown.tone = logic.tone(found);
    return shown;
}

void ListView::select(std::vector<RecordSpec> found, std::string how)
{
    selection = std::move(found);
    selected_by = std::move(how);
    column_order.reset();
    selected = true;
    // has_all is false because these rows are taken as a part of the archive: sort_by() then keeps
    // them instead of going back to the key.
    has_all = turned = false;
    forget_rows();
}

void ListView::select_all()
{
    if (has_all)
        return;
    // A turned key stays turned. The turning of a selection goes with it, since there the records
    // themselves were reversed.
    const bool was_turned = turned && !selected;
    select({});
    selected = false;
    turned = was_turned;
}

void ListView::show_codes(std::string_view beginning)
{
    constexpr int codes = 1;
    const auto place_of = [this](std::string_view code) {
        RecordSpec first;
        const std::string value = key_value(archive, codes, code);
        return ZRTKeyLocateRecSpec(archive.code, codes, key_bytes(value), &first) ? first.row : total + 1;
    };
    select_all();
    sort_by(codes);
    std::string next(beginning);
    // Raising the last character gives the first beginning that no longer fits, "D" after "C"; the
    // beginning must therefore not be empty. If C starts at place 41 and D at 91, 40 places lie
    // before and 50 are in sight. Where nothing follows, total + 1 stands for the end.
    ++next.back();
    const int first = place_of(beginning);
    in_sight = {first - 1, place_of(next) - first};
}

void ListView::remove(std::int32_t record_id)
{
    // Works on a selection only; total and the rows of a key aren't touched.
    std::erase_if(selection, [=](const RecordSpec& spec) { return spec.id == record_id; });
}

// An amount in both currencies goes by the one that is shown.
static int compare_amounts(std::string_view a, std::string_view b)
{
    // The field holds two amounts of equal length, the euro one second: in 16 bytes it begins at
    // byte 8.
    const std::size_t half = a.size() / 2;
    const std::size_t shown = shown_currency() == rules::Currency::euro ? half : 0;
    return CmpFixed(static_cast<int>(half), &a[shown], &b[shown]);
}

static int compare(std::string_view a, std::string_view b, const IndexColumn& column)
{
    const int length = static_cast<int>(a.size());
    // Asked before the type, since an amount has to be compared by one half and not over its whole
    // length.
    if (shows_amount(column))
        return compare_amounts(a, b);
    switch (column.item.type) {
    case item_type::integer:
    case item_type::raw:
    case item_type::time:
        return CmpBin(length, a.data(), b.data());
    case item_type::date:
        // Both are 16-bit and unsigned, so their difference always fits an int.
        return load_little<std::uint16_t>(a.data()) - load_little<std::uint16_t>(b.data());
    case item_type::fixed:
        return CmpFixed(length, a.data(), b.data());
    default:
        return a.compare(b);
    }
}

// Of a column that the program works out: the figure with its points and commas, or the words.
static int compare_shown(std::string_view a, std::string_view b, bool figures)
{
    if (!figures)
        return a.compare(b);
    const auto figure = [](std::string_view text) {
        // Cut at the first space, which drops a sign behind the figure, then freed of its points:
        // "1.234,50 EUR" is compared as 1234,50.
        std::string plain(text.substr(0, text.find(' ')));
        std::erase(plain, '.');
        return rules::Dec::typed(plain);
    };
    return figure(a).compare(figure(b));
}

static std::string value_to_sort(ConstBytes read, const IndexColumn& column)
{
    const Kt2DataItem& item = column.item;
    const ConstBytes bytes = read.subspan(item.offset, item.length);
    // A copy, because the cache is overwritten while the other rows are read. Text is folded here
    // once for each row, not at every comparison.
    const std::string value(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    return item.type == item_type::text ? folded(value) : value;
}

// Names have another order than the codes that they stand for.
static int key_in_order_of(const archinfo& archive, const IndexColumn& column)
{
    // 0 means that no key gives the order in which the column is shown, so the rows have to be
    // read and sorted.
    return shows_names(column) ? 0 : key_of_column(archive, column);
}

void ListView::sort_by_column(std::size_t column)
{
    // Numbers from the archive's column count on are computed columns: with 5 stored ones, column
    // 6 is logic.columns[1].
    const bool is_computed = column >= archive.columns.size();
    if (const int key
        = is_computed || shows_selection() ? 0 : key_in_order_of(archive, archive.columns[column]))
        return sort_by(key);
    // Back to the key first: its rows come in blocks, while those of a selection are read one by
    // one. Rows that compare equal then keep the order of the key.
    if (has_all)
        sort_by(sort_key);
    if (is_computed) {
        const ComputedColumn& computed = logic.columns[column - archive.columns.size()];
        sort_rows(
            [&](ConstBytes read) {
                return computed.right ? computed.text(read) : folded(from_utf8(computed.text(read)));
            },
            [&](std::string_view a, std::string_view b) { return compare_shown(a, b, computed.right); });
    } else if (shows_names(archive.columns[column])) {
        std::map<std::string, std::string> names;  // each code is asked about once
        sort_rows(
            [&](ConstBytes read) {
                const auto [name, is_new] = names.try_emplace(value_to_sort(read, archive.columns[column]));
                if (is_new)
                    name->second = folded(from_utf8(cell_text(archive, read, archive.columns[column])));
                return name->second;
            },
            [](std::string_view a, std::string_view b) { return a.compare(b); });
    } else {
        sort_rows_by(archive.columns[column]);
    }
    // Set last, because sort_by() above clears it. When a key does the sorting it stays empty, and
    // list_columns() marks the column by its key.
    column_order = column;
}

void ListView::sort_rows_by(const IndexColumn& field)
{
    sort_rows([&](ConstBytes read) { return value_to_sort(read, field); },
        [&](std::string_view a, std::string_view b) { return compare(a, b, field); });
}

void ListView::sort_rows(const std::function<std::string(ConstBytes)>& value,
    const std::function<int(std::string_view, std::string_view)>& compare)
{
    struct Row {
        RecordSpec spec;
        std::string value;
    };
    std::vector<Row> sorted;
    std::vector<RecordSpec> unreadable;  // they stay in sight, behind the others
    Open_Please_Wait(MGetString(id("FTOS")), rows());
    for (int row = 1; row <= rows(); ++row) {
        if (row % cache_rows == 0)
            Adjust_Please_Wait(row);
        // The value is taken at once, before the next row reuses the cache.
        if (const auto read = record(row); !read.empty())
            sorted.push_back({{.id = database::card_number(read), .row = row}, value(read)});
        else if (is_damaged(row))
            unreadable.push_back({.id = record_id(row), .row = row});
    }
    Close_Please_Wait();
    // Stable, so that equal rows keep the order they had.
    std::ranges::stable_sort(
        sorted, [&](const Row& a, const Row& b) { return compare(a.value, b.value) < 0; });
    // Replaced only now: while a selection was shown, the loop above was still reading its rows
    // from it.
    selection.clear();
    for (const Row& row : sorted)
        selection.push_back(row.spec);
    selection.insert(selection.end(), unreadable.begin(), unreadable.end());
    // Rows that came from the key now all stand in the selection, while those of a search remain a
    // part. This asks what was shown until now, so it must come before selected is set.
    has_all |= !selected;
    selected = true;
    turned = false;
    forget_rows();
}

// The column that sorts may have another place, or none.
void ListView::follow_columns(const std::vector<IndexColumn>& former)
{
    forget_rows();  // letters that no row showed may be in the new ones
    if (!column_order)
        return;
    const auto& columns = archive.columns;
    if (*column_order >= former.size()) {  // one that the program works out
        // Computed columns move with the number of stored ones: with 5 before and 7 now, column 6
        // becomes 8.
        column_order = *column_order - former.size() + columns.size();
        return;
    }
    const auto now = std::ranges::find(
        columns, former[*column_order].item.id, [](const IndexColumn& column) { return column.item.id; });
    // The sorting column is gone, so the order falls back to that of the key.
    if (now == columns.end())
        return sort_shown_by(sort_key);
    const auto place = static_cast<std::size_t>(now - columns.begin());
    // Changing between codes and names changes the order too, so the rows are sorted again.
    // Otherwise they stay as they are and only the column's number is new.
    if (shows_names(*now) != shows_names(former[*column_order]))
        return sort_by_column(place);
    column_order = place;
}

void ListView::turn()
{
    turned = !turned;
    // A selection is reversed itself, as its rows are taken straight from it. Rows of a key stay
    // put, and in_key() counts them from the other end.
    if (selected)
        std::ranges::reverse(selection);
    forget_rows();
}

void ListView::sort_shown_by(int key)
{
    const auto is_of_key = [&](const IndexColumn& each) { return key_of_column(archive, each) == key; };
    // Asked before sort_by(), which may change what is shown.
    const bool sorts_selection = shows_selection();
    sort_by(key);
    if (!sorts_selection)
        return;
    // sort_by() doesn't reorder a selection, so its rows are sorted by the field that belongs to
    // the key: a shown column if there is one, else a field of the card that the list doesn't
    // show.
    const auto column = std::ranges::find_if(archive.columns, is_of_key);
    if (column != archive.columns.end())
        return sort_by_column(static_cast<std::size_t>(column - archive.columns.begin()));
    const std::vector<IndexColumn> fields = fill_desclist_from_card(archive);
    if (const auto hidden = std::ranges::find_if(fields, is_of_key); hidden != fields.end())
        sort_rows_by(*hidden);
}

int key_of_column(const archinfo& archive, const IndexColumn& column)
{
    return key_of_field(archive, column.item.offset);
}

std::vector<ListColumn> list_columns(const ListView& view)
{
    constexpr int capitals_of_date = 8;  // as wide as its figures and their separators
    std::vector<ListColumn> columns;
    for (const IndexColumn& column : view.archive.columns) {
        const int key = key_in_order_of(view.archive, column);
        const bool is_number = column.shown & display::right;
        // columns.size() is the number of the column about to be added. Without a sorted column
        // the key decides, and 0 must not match, as it means no key.
        const bool sorted
            = view.sorted_column() ? view.sorted_column() == columns.size() : key != 0 && key == view.key();
        const bool is_date = column.item.type == item_type::date;
        const int width = is_date ? std::min(column.width, capitals_of_date) : column.width;
        columns.push_back({column.title, width, is_number, sorted});
    }
    const auto& stored = view.archive.columns;
    for (const ComputedColumn& column : view.logic.columns) {
        // A name that matches no stored column gives -1: the column then stands behind none of
        // them.
        const auto code
            = std::ranges::find(stored, column.names, [](const auto& each) { return each.item.id; });
        columns.push_back({.title = column.title,
            .width = column.width,
            .right = column.right,
            .sorted = view.sorted_column() == columns.size(),
            .behind = code == stored.end() ? -1 : static_cast<int>(code - stored.begin())});
    }
    for (ListColumn& column : columns)
        column.sortable = true;
    return columns;
}

}
