/*
 * Keeps which columns each list shows, in one binary record of fixed length. restore_indexconf
 * reads it from the settings, checks it, brings the version before up to date and holds it in
 * theindexconf. stored_columns decodes one archive's part of it into IndexColumns, with titles and
 * widths from the descriptions. The way back has two steps: store_columns packs the columns of the
 * registry into theindexconf, and save_indexconf then writes that, so changes made since the last
 * store_columns aren't saved.
 */
#include "norvo/session/columns.h"

#include "database/archive.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/preferences.h"

#include <algorithm>
#include <map>

namespace norvo {

// The record: a version, 96 archives of 8 bytes (code, first column, how many; code 0 ends them), then 512
// columns of 40: how long its path is, seven steps, an option, the width.
static constexpr std::size_t archives_at = 4;
static constexpr std::size_t archive_length = 8;
static constexpr std::size_t most_archives = 96;
// 4 + 96 * 8 = 772. The whole record has 772 + 512 * 40 = 21252 bytes, and a stored one of any
// other length is refused.
static constexpr std::size_t columns_at = archives_at + most_archives * archive_length;
static constexpr std::size_t column_length = 40;
// Behind nine numbers of 4 bytes: the path's length, seven steps and the option.
static constexpr std::size_t width_at = 36;
static constexpr std::size_t most_columns = 512;
static constexpr std::size_t record_length = columns_at + most_columns * column_length;

static constexpr Code record_type = id("SHIX");
static constexpr std::int32_t present_version = 0x10019;
static constexpr std::int32_t version_before = 0x10018;  // knew no list of VAT operations

using IndexConf = std::vector<std::byte>;
// Either empty or a sound record of the present version, which lets columns_in cut pieces from it
// without testing the bounds again.
static IndexConf theindexconf;

namespace {

struct ColumnRange {
    Code archive;
    // Both count columns, not bytes.
    std::size_t first;
    std::size_t count;
    std::size_t end() const { return first + count; }
};

}

static ColumnRange range_at(std::span<const std::byte> conf, std::size_t entry)
{
    const std::byte* const at = &conf[archives_at + entry * archive_length];
    return {load_little<Code>(at), load_little<std::uint16_t>(at + 4), load_little<std::uint16_t>(at + 6)};
}

static void set_range(IndexConf& conf, std::size_t entry, const ColumnRange& range)
{
    std::byte* const at = &conf[archives_at + entry * archive_length];
    store_little<Code>(at, range.archive);
    store_little<std::uint16_t>(at + 4, static_cast<std::uint16_t>(range.first));
    store_little<std::uint16_t>(at + 6, static_cast<std::uint16_t>(range.count));
}

static std::vector<ColumnRange> ranges_in(std::span<const std::byte> conf)
{
    std::vector<ColumnRange> ranges;
    // A record of the wrong length yields no ranges at all, so range_at never reads beyond its
    // end.
    for (std::size_t entry = 0; entry < most_archives && conf.size() == record_length; ++entry) {
        if (range_at(conf, entry).archive == 0)
            break;
        ranges.push_back(range_at(conf, entry));
    }
    return ranges;
}

static std::span<const std::byte> columns_in(std::span<const std::byte> conf, Code archive)
{
    const auto ranges = ranges_in(conf);
    const auto found = std::ranges::find(ranges, archive, &ColumnRange::archive);
    // A range that begins at column 10 with 3 columns is the 120 bytes from 772 + 400 = 1172 on.
    // An archive without a range gets an empty span.
    return found == ranges.end()
        ? conf.first(0)
        : conf.subspan(columns_at + found->first * column_length, found->count * column_length);
}

std::size_t free_columns()
{
    std::size_t used = 0;
    for (const auto& archive : zrt_udp.registry)
        used += archive->columns.size();
    // The lesser of the two, because an unsigned difference below 0 would come out huge.
    return most_columns - std::min<std::size_t>(used, most_columns);
}

static void write_column(std::byte* at, const IndexColumn& column)
{
    for (const std::int32_t step : column.path) {
        store_little<std::int32_t>(at, step);
        at += sizeof step;
    }
    store_little<std::int32_t>(at, column.width);
}

// Who may not open the cards of an archive sees of them what its list always shows.
static bool may_choose_columns(Code archive)
{
    return get_permission(archive, right::open) != 0;
}

// Archives that this program doesn't know keep their columns, and so do those that the user may not open.
void store_columns()
{
    // All bytes begin as 0, so the first entry that isn't filled has the code 0 and ends the list.
    IndexConf packed(record_length);
    store_little<std::int32_t>(packed.data(), present_version);
    std::size_t entry = 0;
    std::size_t next = 0;
    const auto begin_archive = [&](Code archive, std::size_t count) {
        // An archive is taken whole or not at all. Its range starts at the present `next`, so its
        // columns must be written by `place` before another archive begins.
        const bool has_room = entry < most_archives && next + count <= most_columns;
        if (has_room)
            set_range(packed, entry++, {archive, next, count});
        return has_room;
    };
    const auto place = [&] { return &packed[columns_at + next++ * column_length]; };
    for (const auto& archive : zrt_udp.registry) {
        // begin_archive stands last because it uses up an entry; the tests before it must have
        // passed.
        if (may_choose_columns(archive->code) && !archive->columns.empty()
            && begin_archive(archive->code, archive->columns.size()))
            for (const IndexColumn& column : archive->columns)
                write_column(place(), column);
    }
    for (const ColumnRange& other : ranges_in(theindexconf)) {
        // These had their turn above. If such an archive has no columns now, its old ones must not
        // come back from the old record.
        const bool is_stored_above = getnamedarchinfo(other.archive) && may_choose_columns(other.archive);
        if (other.count == 0 || is_stored_above || !begin_archive(other.archive, other.count))
            continue;
        for (auto rest = columns_in(theindexconf, other.archive); !rest.empty();
             rest = rest.subspan(column_length))
            std::ranges::copy(rest.first(column_length), place());
    }
    // Only now, since the loop above still reads the old record.
    theindexconf = std::move(packed);
}

// ---- Keeping the record

static bool is_sound(std::span<const std::byte> conf)
{
    // The length is tested on its own: ranges_in finds nothing in a record of the wrong length,
    // and a test over no ranges would pass.
    return conf.size() == record_length && std::ranges::all_of(ranges_in(conf), [](const ColumnRange& range) {
        return range.end() <= most_columns;
    });
}

// The list of VAT operations begins with five columns, behind all others.
static Result update_theindexconf_tox77(IndexConf& conf)
{
    constexpr std::size_t last_known = 62;
    constexpr Code fields[] = {id("ILNR"), id("ILDT"), id("ILCC"), id("ILPI"), id("ILFC")};
    std::size_t first_free = 0;
    // Ranges needn't lie in order, so the furthest end counts. If that is 300, the new columns
    // take 300 to 304; beyond 507 there is no room for five.
    for (const ColumnRange& range : ranges_in(conf))
        first_free = std::max(first_free, range.end());
    // The new entry goes right behind the last one of the version before. If another archive
    // stands there, the record isn't laid out as expected and is given up.
    if (range_at(conf, last_known).archive != id("DBDI") || first_free + std::size(fields) > most_columns)
        return -1;
    set_range(conf, last_known + 1, {id("DBIL"), first_free, std::size(fields)});
    std::byte* column = &conf[columns_at + first_free * column_length];
    for (const Code field : fields) {
        // A path of one step, the field itself. The width of 0 makes read_columns take the one
        // from the description.
        store_little<std::int32_t>(column, 1);
        store_little<Code>(column + 4, field);
        store_little<std::int32_t>(column + width_at, 0);
        column += column_length;
    }
    store_little<std::int32_t>(conf.data(), present_version);
    return 0;
}

Result init_indexconf()
{
    return restore_indexconf(veltosrb);
}

Result save_indexconf(SRResFile& settings)
{
    return theindexconf.empty() ? Result(0)
                                : SR_write_res_in_generic_prefs(settings, record_type, 1, theindexconf);
}

Result restore_indexconf(const SRResFile& settings)
{
    // Emptied first, so that after any failure below the lists fall back to the program's own
    // columns.
    theindexconf.clear();
    std::span<const std::byte> stored;
    if (const Result found = SRLoadResource(settings, record_type, 1, stored); found < 0)
        return found;
    // A copy of its own, because the update writes into it.
    IndexConf conf(stored.begin(), stored.end());
    if (!is_sound(conf))
        return bad_argument;
    const auto version = load_little<std::int32_t>(conf.data());
    // The update is only tried on the version before. Any older or newer one is refused.
    if (version != present_version && (version != version_before || update_theindexconf_tox77(conf) < 0))
        return bad_argument;
    theindexconf = std::move(conf);
    return 0;
}

// ---- Columns of one archive

std::size_t getNumSenzaOpzioni(Code archive)
{
    switch (archive) {
    case id("DBAC"):
    case id("DBCA"):
    case id("DBDR"):
        return 2;
    case id("DBLO"):
        return 3;
    case id("DBPA"):
        return 4;
    default:
        return 1;
    }
}

Code archive_of_codes(const archinfo& archive, const IndexColumn& column)
{
    const auto references = database::find_archive(archive.code)->references;
    // The field is recognised by its offset in the card. 0 means that it refers to no other
    // archive.
    const auto found = std::ranges::find(references, column.item.offset, &database::Reference::offset);
    return found == references.end() ? 0 : found->archive;
}

static constexpr std::int32_t names_option = 0x400;

bool shows_names(const IndexColumn& column)
{
    // The option is the last number of the path, behind the seven steps, so steps_of never returns
    // it as a step.
    return column.path.back() & names_option;
}

void show_names(IndexColumn& column, bool wanted)
{
    // Sets the whole option, so any other bit in it is cleared.
    column.path.back() = wanted ? names_option : 0;
}

bool shows_amount(const IndexColumn& column)
{
    constexpr std::uint16_t both_currencies = 16;
    return column.item.type == item_type::raw && column.item.length == both_currencies;
}

Result CdDescPrepare(ATTable& descriptions)
{
    return ATLoad(descriptions, veltosrb, id("cstr"), static_cast<std::int32_t>(id("DESC")));
}

Result CdDescSearch(const ATTable& descriptions, Code field, IndexColumn& column)
{
    static constexpr std::size_t title_at = 8;
    const std::string_view found = ATGet(descriptions, static_cast<std::int32_t>(field));
    // The width takes the first 4 bytes, the way to show it begins at 4, the title at 8. Anything
    // shorter counts as not found and leaves the column as it was.
    if (found.size() < title_at)
        return not_found;
    column.width = load_little<std::int32_t>(found.data());
    column.shown = load_little<Kt2DisplayItem>(found.data() + 4);
    column.title = to_utf8(found.substr(title_at));
    return 0;
}

std::span<const std::int32_t> steps_of(const IndexColumn& column)
{
    constexpr std::int32_t most = 7;
    // The stored length is forced into 0 to 7, so that a wrong one can't reach into the option or
    // beyond the path.
    return std::span(column.path).subspan(1, static_cast<std::size_t>(std::clamp(column.path[0], 0, most)));
}

// The field is the last step that isn't the number of a repetition.
Result CdDescSearchExtField(
    const ATTable& descriptions, std::span<const std::int32_t> path, IndexColumn& column)
{
    constexpr std::int32_t lowest_code = 0x1000000;
    // A path of a field and then 3 loses the 3, as it is below the lowest code, and the field is
    // looked up. A path of such numbers alone finds nothing.
    while (!path.empty() && path.back() < lowest_code)
        path = path.first(path.size() - 1);
    return path.empty() ? Result(not_found)
                        : CdDescSearch(descriptions, static_cast<Code>(path.back()), column);
}

static std::vector<IndexColumn> read_columns(
    const archinfo& archive, std::span<const std::byte> stored, const ATTable& descriptions)
{
    static constexpr int widest = 255;
    const Kt2Image card = LockCard(archive, {});
    std::vector<IndexColumn> columns;
    for (; !stored.empty(); stored = stored.subspan(column_length)) {
        IndexColumn column;
        std::memcpy(column.path.data(), stored.data(), sizeof column.path);
        // A path that leads to no field of the card drops its column without a word.
        if (SearchKt2DataItemEx(card, steps_of(column), &column.item) < 0)
            continue;
        // Set before the search, so that a field without a description still has a title and the
        // length of its data as width.
        column.title = "?";
        column.width = column.item.length;
        column.shown = column.item.length;
        ignore(CdDescSearchExtField(descriptions, steps_of(column), column),
            "such a column is shown all the same");
        // The person's width wins only from 1 to 255. With 0 or 300 the one from the description,
        // or the data's length, remains.
        if (const int width = load_little<std::int32_t>(&stored[width_at]); width > 0 && width <= widest)
            column.width = width;
        columns.push_back(std::move(column));
    }
    return columns;
}

// A list that the person's record doesn't know, or knows nothing sound of, has the program's own columns.
std::vector<IndexColumn> stored_columns(const archinfo& archive, const ATTable& descriptions)
{
    // A person who may not open the cards goes straight to the program's columns, and so does one
    // whose choice yields no column that can be read.
    if (may_choose_columns(archive.code))
        if (auto chosen = read_columns(archive, columns_in(theindexconf, archive.code), descriptions);
            !chosen.empty())
            return chosen;
    std::span<const std::byte> own;
    if (SRLoadResource(veltosrb, record_type, 1, own) < 0)
        return {};
    return read_columns(archive, columns_in(own, archive.code), descriptions);
}

std::vector<IndexColumn> fill_desclist_from_card(const archinfo& archive)
{
    ATTable descriptions;
    if (!CdDescPrepare(descriptions).ok())
        return {};
    std::vector<IndexColumn> columns;
    for (const Kt2DataItem& item : archive.layout) {
        // The path has one step, the field's own code, in the same form as the stored ones.
        IndexColumn column {.item = item, .path = {1, static_cast<std::int32_t>(item.id)}};
        if (CdDescSearch(descriptions, item.id, column).ok() && !column.title.empty())
            columns.push_back(std::move(column));
    }
    ATUnload(descriptions);
    return columns;
}

std::vector<IndexColumn> fields_to_choose(const archinfo& archive)
{
    std::vector<IndexColumn> fields = fill_desclist_from_card(archive);
    std::map<std::string, int> called;
    // The count goes by the title before anything is added to it: three fields called "Data"
    // become "Data", "Data 2" and "Data 3".
    for (IndexColumn& field : fields)
        if (const int number = ++called[field.title]; number > 1)
            field.title += ' ' + std::to_string(number);
    return fields;
}

}
