#include "database/saved_rows.h"

#include "database/client.h"
#include "database/company_file.h"
#include "database/record_volume.h"
#include "kt4/volumes/open_file.h"

#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <optional>
#include <utility>

namespace database {

static constexpr std::size_t page_size = 8192;  // as CompanyFile makes them
static constexpr std::size_t file_header = 100;
static constexpr std::int64_t first_record = std::int64_t {1}
    << 48;  // smaller numbers are other tables' rows

namespace {

enum PageKind : std::int64_t { inner_index = 2, inner_table = 5, leaf_of_index = 10, leaf_of_table = 13 };

// Numbers and bytes one after the other, the most significant byte first. A damaged page can say anything:
// what would lie beyond its end is missing, and the rest isn't good.
class Reader {
public:
    explicit Reader(ConstBytes bytes)
        : rest(bytes)
    {
    }
    ConstBytes take(std::uint64_t length)
    {
        is_good = is_good && length <= rest.size();
        if (!is_good)
            return {};
        const ConstBytes taken = rest.first(length);
        rest = rest.subspan(length);
        return taken;
    }
    std::uint64_t number(std::size_t length)
    {
        std::uint64_t value = 0;
        for (const std::byte byte : take(length))
            value = value << 8 | std::to_integer<std::uint64_t>(byte);
        return value;
    }
    std::int64_t signed_number(std::size_t length)
    {
        const std::size_t unused = 8 * (sizeof(std::int64_t) - length);
        return length == 0 ? 0 : static_cast<std::int64_t>(number(length) << unused) >> unused;
    }
    // Seven bits in each byte, and eight in the ninth.
    std::uint64_t packed_number()
    {
        std::uint64_t value = 0;
        for (int i = 0; i < 8; ++i) {
            const std::uint64_t byte = number(1);
            value = value << 7 | (byte & 0x7F);
            if (byte < 0x80)
                return value;
        }
        return value << 8 | number(1);
    }
    ConstBytes rest;
    bool is_good = true;
};

// Its columns, and a letter for each: n for none, i for a number, b for bytes. Those behind the last value
// are left out, as in rows that are older than their column.
struct Row {
    explicit Row(ConstBytes content);

    std::string shape;
    std::vector<std::pair<std::int64_t, ConstBytes>> columns;
};

Row::Row(ConstBytes content)
{
    Reader whole(content);
    const std::size_t head = std::min<std::uint64_t>(whole.packed_number(), content.size());
    Reader types(content.first(head));
    Reader values(content.subspan(head));
    types.packed_number();
    while (!types.rest.empty() && types.is_good && values.is_good) {
        constexpr std::array<std::size_t, 10> lengths {0, 1, 2, 3, 4, 6, 8, 8, 0, 0};
        const std::uint64_t type = types.packed_number();
        if (type >= 12) {  // even ones are bytes, odd ones texts
            columns.emplace_back(0, values.take((type - 12) / 2));
            shape += 'b';
        } else if (type == 0 || type >= lengths.size()) {
            columns.emplace_back();
            shape += 'n';
        } else {
            columns.emplace_back(type == 9 ? 1 : values.signed_number(lengths[type]), ConstBytes());
            shape += 'i';
        }
    }
    if (!types.is_good || !values.is_good || !values.rest.empty())
        shape.clear();
    shape.erase(shape.find_last_not_of('n') + 1);
    columns.resize(std::max<std::size_t>(columns.size(), 5));
}

class Saved {
public:
    Saved(const std::string& damaged, const std::string& path);
    Result save(const CopyProgress& progress);

private:
    using Page = std::array<std::byte, page_size>;
    bool read(std::int64_t number, Page& page);
    void take_page(std::int64_t number, const Page& page);
    std::vector<std::byte> whole_row(Reader cell, std::uint64_t length, std::uint64_t kind);
    void take_row(std::int64_t number, const Row& row);
    void take_index_row(const Row& row);
    void name_lost_records();
    void leave_doubtful();

    const std::string& damaged;
    std::unique_ptr<OpenFile> file;
    std::int64_t pages = 0;
    Connection connection;
    Statement add_record {connection.get(), "REPLACE INTO record (place, data, sum) VALUES (?, ?, ?)"};
    Statement add_area {
        connection.get(), "REPLACE INTO area (place, owner, begin, data, sum) VALUES (?, ?, ?, ?, ?)"};
    Statement add_entry {connection.get(), "REPLACE INTO entry (part, key, id) VALUES (?, ?, ?)"};
    Statement add_tally {connection.get(), "REPLACE INTO tally (part, count, last) VALUES (?, ?, ?)"};
    Statement add_password {connection.get(), "REPLACE INTO password (user, hash) VALUES (?, ?)"};
    Statement add_setting {connection.get(), "REPLACE INTO setting (name, value) VALUES (?, ?)"};
    Statement add_leaving {
        connection.get(), "REPLACE INTO leaving (place, part, card, text) VALUES (?, ?, ?, ?)"};
    Statement add_arrived {connection.get(), "REPLACE INTO arrived (part, card, mark) VALUES (?, ?, ?)"};
    // Known to be lost, unless the row itself is found.
    Statement add_lost_record {
        connection.get(), "INSERT OR IGNORE INTO record (place, data, sum) VALUES (?, x'', -1)"};
    Statement add_lost_area {connection.get(),
        "INSERT OR IGNORE INTO area (place, owner, begin, data, sum) VALUES (?, ?, ?, x'', -1)"};

    struct Child {
        std::int64_t page;
        std::int64_t row;  // one that lay there, or could
    };
    std::vector<Child> children;
    std::vector<bool> is_of_table;  // each page
    bool has_records = false;
};

}

static Connection empty_archive(const std::string& path)
{
    CompanyFile::create(path);
    {
        const CompanyFile with_all_tables(path);
    }
    Connection connection = connect(path, SQLITE_OPEN_READWRITE);
    execute(connection.get(), "PRAGMA synchronous = OFF; BEGIN");
    return connection;
}

Saved::Saved(const std::string& damaged, const std::string& path)
    : damaged(damaged)
    , connection(empty_archive(path))
{
    if (const Result opened = open_disk_file(file, damaged, FileAccess::read); !opened.ok())
        Kt2ExcLeave(opened, 0);
    pages = file->length() / std::ssize(Page());
    is_of_table.resize(static_cast<std::size_t>(pages) + 1);
}

bool Saved::read(std::int64_t number, Page& page)
{
    return number > 0 && number <= pages
        && file->read_at(page, (number - 1) * std::ssize(page)) == std::ssize(page);
}

// Of a long row only the beginning lies in its page; behind it stands the number of the next one. Nothing
// when a part is missing.
std::vector<std::byte> Saved::whole_row(Reader cell, std::uint64_t length, std::uint64_t kind)
{
    constexpr std::uint64_t least = (page_size - 12) * 32 / 255 - 23;
    constexpr std::uint64_t most_in_index = (page_size - 12) * 64 / 255 - 23;
    const std::uint64_t most = kind == leaf_of_table ? page_size - 35 : most_in_index;
    std::uint64_t here = length;
    if (length > most)
        here = least + (length - least) % (page_size - 4);
    if (here > most)
        here = least;
    const ConstBytes beginning = cell.take(here);
    std::vector<std::byte> row(beginning.begin(), beginning.end());
    auto next = static_cast<std::int64_t>(length > here ? cell.number(4) : 0);
    Page page;
    while (cell.is_good && row.size() < length && read(next, page)) {
        Reader more(page);
        next = static_cast<std::int64_t>(more.number(4));
        const ConstBytes piece = more.take(std::min<std::uint64_t>(length - row.size(), more.rest.size()));
        row.insert(row.end(), piece.begin(), piece.end());
    }
    if (row.size() < length)
        row.clear();
    return row;
}

void Saved::take_page(std::int64_t number, const Page& page)
{
    Reader head(ConstBytes(page).subspan(number == 1 ? file_header : 0));
    const std::uint64_t kind = head.number(1);
    const bool is_inner = kind == inner_index || kind == inner_table;
    if (!is_inner && kind != leaf_of_index && kind != leaf_of_table)
        return;
    is_of_table[static_cast<std::size_t>(number)] = kind == inner_table || kind == leaf_of_table;
    head.take(2);
    const std::uint64_t cells = head.number(2);
    head.take(3);
    const auto last_child = static_cast<std::int64_t>(is_inner ? head.number(4) : 0);
    std::int64_t last_row = 0;
    for (std::uint64_t i = 0; i < cells && head.is_good; ++i) {
        Reader cell(ConstBytes(page).subspan(std::min<std::size_t>(head.number(2), page_size)));
        const auto child = static_cast<std::int64_t>(is_inner ? cell.number(4) : 0);
        if (kind == inner_table) {
            last_row = static_cast<std::int64_t>(cell.packed_number());
            children.push_back({child, last_row});
            continue;
        }
        const std::uint64_t length = cell.packed_number();
        const auto row = static_cast<std::int64_t>(kind == leaf_of_table ? cell.packed_number() : 0);
        const std::vector<std::byte> content = whole_row(cell, length, kind);
        if (kind == leaf_of_table)
            take_row(row, Row(content));
        else
            take_index_row(Row(content));
    }
    if (kind == inner_table)
        children.push_back({last_child, last_row + 1});
}

// A table is known by what its rows look like.
void Saved::take_row(std::int64_t number, const Row& row)
{
    const auto& column = row.columns;
    if (number >= first_record && (row.shape == "nb" || row.shape == "nbi")) {
        add_record(number, column[1].second, column[2].first);
        has_records = true;
    } else if (row.shape == "nb") {
        add_password(number, column[1].second);
    } else if (row.shape == "iiib" || row.shape == "iiibi") {
        add_area(column[0].first, column[1].first, column[2].first, column[3].second, column[4].first);
    } else if (row.shape == "nii") {
        add_tally(number, column[1].first, column[2].first);
    } else if (row.shape == "niib") {
        add_leaving(number, column[1].first, column[2].first, column[3].second);
    }
}

void Saved::take_index_row(const Row& row)
{
    const auto& column = row.columns;
    const bool is_of_key = (column[0].first & UINT8_MAX) != by_id;
    if (row.shape == "ibi" && is_of_key)
        add_entry(column[0].first, column[1].second, column[2].first);
    else if (row.shape == "ibi")
        add_arrived(column[0].first, column[2].first, column[1].second);
    else if (row.shape == "iib")
        add_arrived(column[0].first, column[1].first, column[2].second);
    else if (row.shape == "iiii")
        add_lost_area(column[0].first, column[1].first, column[2].first);
    else if (row.shape == "bi")
        add_setting(column[0].second, column[1].first);
}

// Keys name the records of a page that is gone. Of an archive without any, all numbers between its
// neighbours' rows may have lain there.
void Saved::name_lost_records()
{
    constexpr std::int64_t most = 1 << 20;  // a damaged number can say anything
    Statement neighbours(connection.get(),
        "SELECT (SELECT max(place) FROM record WHERE place <= ?1), (SELECT min(place) FROM record WHERE "
        "place > ?1)");
    Statement tallies(connection.get(), "SELECT part, last FROM tally");
    std::vector<std::pair<std::int64_t, std::int64_t>> numbered;  // the first place and the last one given
    for (Run tally = tallies.run(); tally.next();) {
        const std::int64_t part = tally.number(0);
        const auto archive = std::ranges::find(archives(), part >> archive_shift, &Archive::number);
        if (archive != archives().end() && archive->keys.empty()) {
            const std::int64_t first
                = first_place(*archive, static_cast<std::int32_t>(part >> 8 & UINT16_MAX));
            numbered.emplace_back(first, first + std::min(tally.number(1), most));
        }
    }
    for (const auto& [page, row] : children) {
        if (row < first_record || (page <= pages && is_of_table[static_cast<std::size_t>(page)]))
            continue;
        std::int64_t before = 0;
        std::int64_t after = 0;
        if (Run found = neighbours.run(row); found.next()) {
            before = found.number(0);
            after = found.number(1) != 0 ? found.number(1) : INT64_MAX;
        }
        for (const auto& [first, last] : numbered)
            for (std::int64_t place = std::max(first, before) + 1; place <= last && place < after; ++place)
                add_lost_record(place);
    }
}

// Nothing when the archive can't be read at all: this table may be whole, or gone.
static std::optional<bool> is_damaged(const std::string& archive, const std::string& table)
{
    try {
        const Connection connection = connect(archive, SQLITE_OPEN_READWRITE);
        Statement read(connection.get(), ("SELECT * FROM " + table).c_str());
        for (Run row = read.run(); row.next();) { }
        return false;
    } catch (const LeaveException& failure) {
        return failure.code == code::archive_damaged ? std::optional(true) : std::nullopt;
    }
}

static bool has_rows(const Connection& archive, const std::string& table)
{
    Statement read(archive.get(), ("SELECT 1 FROM " + table).c_str());
    return read.run().next();
}

// Nothing tells which of these are lost. Passwords and settings come all or none; of cards that wait the
// others leave, and one of no archive stands for those that don't.
void Saved::leave_doubtful()
{
    for (const char* const table : {"password", "setting"})
        if (is_damaged(damaged, table).value_or(!has_rows(connection, table)))
            execute(connection.get(), (std::string("DROP TABLE ") + table).c_str());
    if (is_damaged(damaged, "leaving").value_or(false))
        execute(connection.get(), "INSERT INTO leaving (part, card, text) VALUES (0, 0, x'')");
}

Result Saved::save(const CopyProgress& progress)
{
    Page page;
    for (std::int64_t number = 1; number <= pages; ++number) {
        constexpr std::int64_t seldom = 100;
        if (number % seldom == 0 && progress && progress(number, pages))
            return code::cancelled;
        if (read(number, page))
            take_page(number, page);
    }
    if (!has_records)
        return code::not_an_archive;
    name_lost_records();
    leave_doubtful();
    execute(connection.get(), "COMMIT");
    return 0;
}

Result save_rows(const std::string& damaged, const std::string& path, const CopyProgress& progress)
{
    return Saved(damaged, path).save(progress);
}

}
