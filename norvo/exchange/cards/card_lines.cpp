#include "norvo/exchange/cards/card_lines.h"

#include "common/transfers.h"
#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/column_names.h"
#include "norvo/session/columns.h"
#include "norvo/session/registry.h"
#include "records/DBDF.h"
#include "records/DBFD.h"
#include "records/DBLO.h"
#include "records/DBMC.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRB.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/DBRT.h"
#include "records/DBSN.h"

#include <algorithm>
#include <charconv>
#include <fstream>

namespace norvo {

static const archinfo& receipts()
{
    static const database::Archive& stored = *database::find_archive(DBSN::code);
    static const database::Archive& rows = *database::find_archive(stored.rows);
    static const ArchiveDef definition {.code = stored.code,
        .name = stored.name,
        .rows = stored.rows,
        .fields = stored.fields,
        .row_fields = rows.fields};
    static const archinfo archive {.definition = &definition,
        .code = stored.code,
        .record_length = stored.length,
        .row_length = rows.length,
        .layout = layout_of(stored.fields),
        .row_layout = layout_of(rows.fields)};
    return archive;
}

const archinfo* archive_to_exchange(Code archive)
{
    return archive == DBSN::code ? &receipts() : getnamedarchinfo(archive);
}

// ---- Columns

static void leave_out_local(std::vector<IEMColumn>& columns, Code archive)
{
    const auto local = database::find_archive(archive)->local;
    std::erase_if(columns, [&](const IEMColumn& column) {
        return std::ranges::count(local, static_cast<Code>(column.path.back()), &Field::id) > 0;
    });
}

IEMType columns_of_cards(Code archive, Columns columns)
{
    constexpr Code last_letters = 0xFFFF;
    const Code stored = (id("IM  ") & ~last_letters) | (archive & last_letters);
    IEMType type;
    if (const Result loaded = IEMLoadType(type, veltosrb, static_cast<std::int32_t>(stored)); !loaded.ok())
        Kt2Err(loaded, id("IEMO"), {}, 0);
    if (columns == Columns::all)
        return type;
    leave_out_local(type.columns, archive);
    const Code rows = database::find_archive(archive)->rows;
    for (std::size_t i = 0; i < type.variants.size(); ++i)
        leave_out_local(type.variants[i], i % 2 == 0 ? archive : rows);
    return type;
}

IEMType columns_of_shares()
{
    IEMType type = columns_of_cards(DBMC::code);
    type.columns = type.variants.at(1);
    return type;
}

template <class Of> static bool names_one(ConstBytes record, const TypedField<Of, std::int32_t>& maker)
{
    return RecordView<Of>(record)[maker] != 0;
}

bool is_made_by_another(Code archive, ConstBytes record)
{
    switch (archive) {
    case DBMV::code:
        return RecordView<DBMV::Stored>(record)[DBMV::automatic];
    case DBPN::code:
        return RecordView<DBPN::Stored>(record)[DBPN::automatic];
    case DBPA::code:
        return names_one(record, DBPA::entry);
    case DBRP::code:
        return names_one(record, DBRP::entry);
    case DBFD::code:
        return names_one(record, DBFD::entry);
    case DBRD::code:
        return names_one(record, DBRD::entry);
    case DBMC::code:
        return names_one(record, DBMC::entry);
    case DBRT::code:
        return names_one(record, DBRT::movement);
    default:
        return false;
    }
}

// ---- Lines

// Entries are of several types; all other cards are written as the first.
static int type_of(const archinfo& archive, Card& card)
{
    return archive.code == DBPN::code ? std::max(1, RecordView<DBPN::Stored>(card.bytes())[DBPN::type]) : 1;
}

static std::string day_text(DayNumber day)
{
    return date_text(day, date_form::full_year);
}

static Result add_lot(ConstBytes of_movement, int number, std::string& text)
{
    const RecordView<DBRT::Stored> row(of_movement);
    const auto lot = record_by_id<DBLO::Stored>(row[DBRT::lot]);
    if (lot)
        text += std::to_string(lot_line) + '\t' + from_utf8(lot[DBLO::article]) + '\t'
            + from_utf8(lot[DBLO::lot]) + '\t' + row[DBRT::quantity].text() + '\t' + std::to_string(number)
            + '\t' + day_text(lot[DBLO::produced]) + '\t' + day_text(lot[DBLO::expires]) + '\r';
    return lot.failed() ? lot.result : Result(0);
}

// Those of a document lie with the movement that it has made.
static Result add_lots(Code archive, std::int32_t card, std::string& text)
{
    if (card == 0 || (archive != DBMV::code && archive != DBDF::code))
        return 0;
    const auto movement
        = archive == DBMV::code ? find_record(DBMV::by_number(card)) : find_record(DBMV::by_document(card));
    if (!movement)
        return movement.failed() ? movement.result : Result(0);
    auto rows = scan(DBRT::by_movement(movement[DBMV::number]));
    for (const auto& row : rows)
        if (const Result added = add_lot(row.bytes(), row[DBRT::movement_row], text); !added.ok())
            return added;
    return rows.result();
}

static Result add_shares(std::int32_t entry, bool for_spreadsheets, std::string& text)
{
    if (entry == 0)
        return 0;
    static const IEMType columns = columns_of_shares();
    IEMType type = columns;
    if (for_spreadsheets)
        type.use_spreadsheets();
    const archinfo& movements = *getnamedarchinfo(DBMC::code);
    auto shares = scan(DBRB::by_entry(entry));
    for (auto& share : shares) {
        text += std::to_string(share_line) + '\t';
        if (const Result added = IEMExpType(type, {movements.row_layout, share.bytes()}, text); !added.ok())
            return added;
    }
    return shares.result();
}

// A movement of lots names them by numbers, which mean nothing in another archive.
static Result name_lots(Card& movement, std::string& text)
{
    for (int row = 1; row <= movement.rows(); ++row)
        if (const Result added = add_lot(movement.row(row), row, text); !added.ok())
            return added;
    return 0;
}

Result std_md_export(
    const archinfo& archive, Card& card, const IEMType& type, std::string& text, const CardLines& lines)
{
    const int row_variant = 2 * type_of(archive, card);
    // Without the line's end.
    const auto add = [&](int variant, Code of, const Kt2Image& image, int row) {
        Result added = IEMExpTypeVariant(type, image, variant, text);
        if (!added.ok())
            return added;
        text.pop_back();
        if (const auto names = lines.awaited.find(row); names != lines.awaited.end())
            text += names->second;
        return lines.names_cards ? add_named_cards(of, image.data, text) : added;
    };
    const auto add_head = [&] { return add(row_variant - 1, archive.code, card.image(), 0); };
    bool has_head = false;
    if (!lines.master_on_every_row) {
        if (const Result added = add_head(); !added.ok())
            return added;
        text += (lines.mark.empty() ? "" : '\t' + lines.mark) + '\r';
        has_head = true;
    }
    for (int number = 1; number <= card.rows(); ++number) {
        const bool comes_with_entry
            = archive.code == DBPA::code && is_made_by_another(DBRP::code, card.row(number));
        if (comes_with_entry && !lines.all_rows)
            continue;
        if (lines.master_on_every_row) {
            if (const Result added = add_head(); !added.ok())
                return added;
            text += '\t';
            has_head = true;
        }
        if (const Result added
            = add(row_variant, archive.definition->rows, {archive.row_layout, card.row(number)}, number);
            !added.ok())
            return added;
        text += '\r';
    }
    if (!has_head) {  // a card without rows is one too
        if (const Result added = add_head(); !added.ok())
            return added;
        text += '\r';
    }
    if (archive.code == DBML::code && !lines.master_on_every_row)
        return name_lots(card, text);
    if (lines.lots)
        if (const Result added = lines.movement != 0 ? add_lots(DBMV::code, lines.movement, text)
                                                     : add_lots(archive.code, card.number(), text);
            !added.ok())
            return added;
    return lines.shares && archive.code == DBPN::code ? add_shares(card.number(), type.for_spreadsheets, text)
                                                      : Result(0);
}

// ---- The mark of a head

static constexpr std::size_t card_digits = 16;
static constexpr std::size_t company_digits = 4;
static constexpr std::size_t columns_digits = 8;
static constexpr std::size_t lines_digits = 8;

// In the field before it.
static constexpr std::string_view comes_home = "<";

std::string HeadMark::text() const
{
    return (returns ? std::string(comes_home) + '\t' : "") + card + formatted("%04X", company) + columns
        + lines;
}

static bool is_mark(std::string_view field)
{
    constexpr std::size_t digits = card_digits + company_digits + columns_digits;
    return (field.size() == digits || field.size() == digits + lines_digits)
        && std::ranges::all_of(field, [](char c) { return std::isxdigit(static_cast<unsigned char>(c)); });
}

HeadMark HeadMark::in(std::string_view line)
{
    std::string_view field;
    do {
        const std::size_t before = line.rfind('\t');
        field = line.substr(before + 1);
        line = line.substr(0, before == line.npos ? 0 : before);
    } while (!line.empty() && !is_mark(field));
    if (!is_mark(field))
        return {};
    HeadMark mark {std::string(field.substr(0, card_digits)), 0,
        std::string(field.substr(card_digits + company_digits, columns_digits))};
    mark.lines = field.substr(card_digits + company_digits + columns_digits);
    const std::string_view company = field.substr(card_digits, company_digits);
    std::from_chars(company.data(), company.data() + company.size(), mark.company, 16);
    mark.returns = line.substr(line.rfind('\t') + 1) == comes_home;
    return mark;
}

// A column of amounts may be shown as € 1.234,50.
static std::string without_money_format(std::string cell)
{
    constexpr std::string_view euro = "€";
    const bool has_sign = cell.find(euro) != cell.npos;
    if (!has_sign && (cell.find('.') == cell.npos || cell.find(',') == cell.npos))
        return cell;
    std::string figure = cell;
    for (const std::string_view mark : {euro, std::string_view("\u00A0"), std::string_view(" ")})
        for (std::size_t at = 0; has_sign && (at = figure.find(mark)) != figure.npos;)
            figure.erase(at, mark.size());
    if (figure.find_first_not_of("-0123456789.,") != figure.npos)
        return cell;
    std::erase(figure, '.');
    return figure;
}

// Zeros come and go around numbers, and empty cells at the end of a line.
static std::string_view without_zeros(std::string_view cell)
{
    const bool is_number = cell.find_first_not_of("-0123456789,") == cell.npos;
    if (!is_number)
        return cell;
    if (cell.find(',') != cell.npos)
        cell = cell.substr(0, cell.find_last_not_of('0') + 1);
    if (cell.ends_with(','))
        cell.remove_suffix(1);
    return cell.substr(std::min(cell.find_first_not_of('0'), cell.size()));
}

std::vector<LineCells> cells_of_lines(std::string_view text)
{
    std::vector<LineCells> lines;
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\r'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        LineCells& cells = lines.emplace_back();
        while (!line.empty()) {
            const std::string cell = without_money_format(next_field(line));
            const std::string_view value = without_zeros(trim(cell));
            cells.emplace_back(is_mark(value) ? std::string_view() : value);
        }
    }
    return lines;
}

std::string sum_of_cells(const std::vector<LineCells>& lines)
{
    MarkSum sum;
    for (const LineCells& line : lines)
        for (const std::string& cell : line)
            sum.add(std::as_bytes(std::span(cell)));
    return sum.digits(lines_digits);
}

std::string sum_of_lines(std::string_view text)
{
    return sum_of_cells(cells_of_lines(text));
}

// ---- Columns of other versions

std::string sum_of_columns(const IEMType& type)
{
    MarkSum sum;
    const auto add = [&](const std::vector<IEMColumn>& columns) {
        for (const IEMColumn& column : columns)
            for (const std::int32_t step : column.path)
                sum.add(static_cast<std::uint64_t>(step));
    };
    add(type.columns);
    std::ranges::for_each(type.variants, add);
    return sum.digits(columns_digits);
}

static std::string path_text(const IEMColumn& column)
{
    std::string text;
    for (const std::int32_t step : column.path)
        text += (text.empty() ? "" : ".") + formatted("%X", step);
    return text;
}

static const std::vector<IEMColumn>* columns_of(const IEMType& type, int variant)
{
    if (variant < 0)
        return &type.columns;
    return variant >= 1 && variant <= std::ssize(type.variants)
        ? &type.variants[static_cast<std::size_t>(variant) - 1]
        : nullptr;
}

static constexpr std::string_view columns_follow = "//COLUMNS ";

std::string names_of_columns(Code archive, const IEMType& type, int variant)
{
    std::string line
        = formatted("%s%s %s %d", columns_follow, code_text(archive), sum_of_columns(type), variant);
    if (const auto* const columns = columns_of(type, variant))
        for (const IEMColumn& column : *columns)
            line += '\t' + path_text(column);
    return line + '\r';
}

// Columns that stay in their own archive by now are passed over: they have no path. False: one isn't known.
static bool read_columns(std::string_view names, const std::vector<IEMColumn>& own,
    const std::vector<IEMColumn>& all, std::vector<IEMColumn>& columns)
{
    columns.clear();
    while (!names.empty()) {
        const std::string name = next_field(names, '\t');
        const auto is_named = [&](const IEMColumn& one) { return path_text(one) == name; };
        if (const auto known = std::ranges::find_if(own, is_named); known != own.end())
            columns.push_back(*known);
        else if (std::ranges::any_of(all, is_named))
            columns.emplace_back();
        else
            return false;
    }
    return true;
}

// Editors end it otherwise, and spreadsheets give each line as many columns, parted by a sign of their own.
static std::string comment_as_written(std::string_view line)
{
    constexpr std::string_view separators = "\t;,";
    std::string comment(line.substr(0, line.find_last_not_of(separators) + 1));
    std::ranges::replace_if(
        comment, [&](char c) { return separators.find(c) != separators.npos; }, '\t');
    return comment;
}

std::vector<std::string> names_in_file(const FileSpec& file)
{
    constexpr std::string_view utf8_follows = "\xEF\xBB\xBF";
    std::vector<std::string> names;
    std::ifstream text(file, std::ios::binary);
    for (std::string part; std::getline(text, part, '\r');)
        for (std::string_view rest = part; !rest.empty();) {
            std::string_view line = rest.substr(0, rest.find('\n'));
            rest.remove_prefix(std::min(rest.size(), line.size() + 1));
            line.remove_prefix(line.starts_with(utf8_follows) ? utf8_follows.size() : 0);
            if (!line.starts_with("//"))
                continue;
            const std::string comment = comment_as_written(line);
            if ((comment.starts_with(columns_follow) || comment == codes_are_theirs)
                && std::ranges::count(names, comment) == 0)
                names.push_back(comment);
        }
    return names;
}

TypesInFile::TypesInFile(Code archive, std::span<const std::string> names_in_file, Columns wanted)
{
    IEMType own = columns_of_cards(archive);
    all = columns_of_cards(archive, Columns::all);
    read = wanted == Columns::all ? all : own;
    if (wanted == Columns::all)
        read.use_spreadsheets();
    own_sum = sum_of_columns(own);
    const std::string begin = std::string(columns_follow) + code_text(archive) + ' ';
    std::set<std::string> sums;
    for (const std::string& line : names_in_file) {
        theirs |= line == codes_are_theirs;
        if (line != codes_are_theirs && !line.starts_with(begin))
            continue;
        names += (names.empty() ? "" : "\r") + line;
        if (line == codes_are_theirs)
            continue;
        const std::string sum = line.substr(begin.size(), columns_digits);
        const std::size_t after_sum = begin.size() + sum.size();
        const int variant = std::atoi(line.c_str() + std::min(after_sum, line.size()));
        const auto* const own_columns = columns_of(read, variant);
        sums.insert(sum);
        if (sum == own_sum || !own_columns)
            continue;
        IEMType& type = types.try_emplace(sum, read).first->second;
        auto& columns = variant < 0 ? type.columns : type.variants[static_cast<std::size_t>(variant) - 1];
        const std::size_t first = line.find('\t');
        if (!read_columns(first == line.npos ? "" : std::string_view(line).substr(first + 1), *own_columns,
                *columns_of(all, variant), columns))
            unknown.insert(sum);
    }
    if (sums.size() == 1)
        sum_of_file = *sums.begin();
    if (wanted == Columns::all)
        types.try_emplace(sum_of_columns(all), all);
    types[own_sum] = std::move(own);
    if (wanted == Columns::all)
        for (auto& [sum, type] : types)
            type.use_spreadsheets();
}

// ---- Columns that a person has seen

static ColumnNames names_of(const std::vector<IEMColumn>& columns)
{
    ATTable descriptions;
    const bool has_titles = CdDescPrepare(descriptions).ok();
    std::vector<ColumnNames::Column> named;
    for (const IEMColumn& column : columns) {
        const auto id = static_cast<Code>(column.path.back());
        IndexColumn field;
        if (has_titles)
            ignore(CdDescSearch(descriptions, id, field), "it has its code alone");
        named.push_back({id, field.title.empty() ? "Dato interno" : field.title});
    }
    ATUnload(descriptions);
    return ColumnNames(std::move(named));
}

std::string name_of_column(Code archive, int variant, Code field)
{
    const IEMType type = columns_of_cards(archive, Columns::all);
    const std::vector<IEMColumn>& columns = *columns_of(type, variant);
    const auto column = std::ranges::find(
        columns, static_cast<std::int32_t>(field), [](const IEMColumn& one) { return one.path.back(); });
    return column == columns.end()
        ? std::string()
        : names_of(columns).in_file(static_cast<std::size_t>(column - columns.begin()));
}

std::string names_for_people(const IEMType& type, int variant, LineEnd end)
{
    const std::vector<IEMColumn>& columns = *columns_of(type, variant);
    const ColumnNames names = names_of(columns);
    std::string line = "TYPE";
    for (std::size_t place = 0; place < columns.size(); ++place)
        line += '\t' + from_utf8(names.in_file(place));
    if (variant % 2 == 1 && end == LineEnd::cr)
        line += '\t' + from_utf8(MGetString(text_id::XQMK));
    return line + (end == LineEnd::cr ? '\r' : '\t');
}

bool TypesInFile::take_names(std::string_view line, const std::string& as_it_came)
{
    if (next_field(line) != "TYPE")
        return false;
    names += (names.empty() ? "" : "\r") + as_it_came;
    const int variant = ++named_variants;
    const auto* const known = columns_of(all, variant);
    if (!known)
        return true;
    std::vector<std::string> titles;
    while (!line.empty())
        titles.push_back(to_utf8(next_field(line)));
    const ColumnNames names = names_of(*known);
    const auto found = names.find_all(titles);
    std::vector<IEMColumn> columns(titles.size());
    for (std::size_t i = 0; i < titles.size(); ++i) {
        const IEMColumn* const column = found[i] ? &(*known)[*found[i]] : nullptr;
        if (column && std::ranges::count(*columns_of(read, variant), column->path, &IEMColumn::path) > 0)
            columns[i] = *column;
        else if (!column && !trim(titles[i]).empty() && titles[i] != MGetString(text_id::XQMK))
            unknown_names.push_back(names.unknown(titles[i]));
    }
    if (!named)
        named = read;
    // Who has left out the names for the other types of cards means these there, too.
    for (auto at = static_cast<std::size_t>(variant) - 1; at < named->variants.size(); at += 2)
        named->variants[at] = columns;
    return true;
}

std::vector<std::string> unknown_columns(Code archive, const FileSpec& file)
{
    TypesInFile types(archive, {}, Columns::all);
    RecordText lines;
    Result read = lines.open(file);
    while (read.ok() && (read = lines.next(types.own())).ok())
        if (types.has_row_beside_head(lines.record()) || !types.take_names(lines.record(), {}))
            break;
    return types.strangers();
}

bool TypesInFile::has_row_beside_head(std::string_view line) const
{
    const std::string first = next_field(line);
    if (first != "TYPE") {
        const IEMType* const known = with({});
        const auto* const head = known ? columns_of(*known, std::atoi(first.c_str())) : nullptr;
        for (std::size_t i = 0; head && i < head->size(); ++i)
            next_field(line);
        return head && !named && next_field(line) == std::to_string(std::atoi(first.c_str()) + 1);
    }
    while (!line.empty())
        if (next_field(line) == "TYPE")
            return true;
    return false;
}

std::string TypesInFile::heading_of_log() const
{
    return theirs ? names + "\r// " + MGetString(text_id::XQTC) : names;
}

const std::string& TypesInFile::sum_of(const std::string& sum) const
{
    return !sum.empty() ? sum : sum_of_file.empty() ? own_sum : sum_of_file;
}

const IEMType* TypesInFile::with(const std::string& sum) const
{
    if (named)
        return &*named;
    const std::string& known = sum_of(sum);
    const auto type = types.find(known);
    return type == types.end() || unknown.contains(known) ? nullptr : &type->second;
}

}
