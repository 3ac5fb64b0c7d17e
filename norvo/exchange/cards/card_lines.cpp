#include "norvo/exchange/cards/card_lines.h"

#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/session/columns.h"
#include "norvo/session/registry.h"
#include "records/DBDF.h"
#include "records/DBLO.h"
#include "records/DBMC.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRB.h"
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

// ---- Lines

// Entries are of several types; all other cards are written as the first.
static int type_of(const archinfo& archive, Card& card)
{
    return archive.code == DBPN::code ? std::max(1, RecordView<DBPN::Stored>(card.bytes())[DBPN::type]) : 1;
}

static bool was_written_by_entry(const archinfo& archive, ConstBytes row)
{
    return archive.code == DBPA::code && RecordView<DBRP::Stored>(row)[DBRP::entry] != 0;
}

static std::string day_text(DayNumber day)
{
    return date_text(day, date_form::full_year);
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
    for (const auto& row : rows) {
        const auto lot = record_by_id<DBLO::Stored>(row[DBRT::lot]);
        if (lot.failed())
            return lot.result;
        if (lot)
            text += std::to_string(lot_line) + '\t' + from_utf8(lot[DBLO::article]) + '\t'
                + from_utf8(lot[DBLO::lot]) + '\t' + row[DBRT::quantity].text() + '\t'
                + std::to_string(row[DBRT::movement_row]) + '\t' + day_text(lot[DBLO::produced]) + '\t'
                + day_text(lot[DBLO::expires]) + '\r';
    }
    return rows.result();
}

static Result add_shares(std::int32_t entry, std::string& text)
{
    if (entry == 0)
        return 0;
    static const IEMType type = columns_of_shares();
    const archinfo& movements = *getnamedarchinfo(DBMC::code);
    auto shares = scan(DBRB::by_entry(entry));
    for (auto& share : shares) {
        text += std::to_string(share_line) + '\t';
        if (const Result added = IEMExpType(type, {movements.row_layout, share.bytes()}, text); !added.ok())
            return added;
    }
    return shares.result();
}

Result std_md_export(
    const archinfo& archive, Card& card, const IEMType& type, std::string& text, const CardLines& lines)
{
    const int row_variant = 2 * type_of(archive, card);
    // Without the line's end.
    const auto add = [&](int variant, Code of, const Kt2Image& image) {
        Result added = IEMExpTypeVariant(type, image, variant, text);
        if (!added.ok())
            return added;
        text.pop_back();
        return lines.names_cards ? add_named_cards(of, image.data, text) : added;
    };
    const auto add_head = [&] { return add(row_variant - 1, archive.code, card.image()); };
    bool has_head = false;
    if (!lines.master_on_every_row) {
        if (const Result added = add_head(); !added.ok())
            return added;
        text += (lines.mark.empty() ? "" : '\t' + lines.mark) + '\r';
        has_head = true;
    }
    for (int number = 1; number <= card.rows(); ++number) {
        if (!lines.all_rows && was_written_by_entry(archive, card.row(number)))
            continue;
        if (lines.master_on_every_row) {
            if (const Result added = add_head(); !added.ok())
                return added;
            text += '\t';
            has_head = true;
        }
        if (const Result added
            = add(row_variant, archive.definition->rows, {archive.row_layout, card.row(number)});
            !added.ok())
            return added;
        text += '\r';
    }
    if (!has_head) {  // a card without rows is one too
        if (const Result added = add_head(); !added.ok())
            return added;
        text += '\r';
    }
    if (lines.lots)
        if (const Result added = add_lots(archive.code, card.number(), text); !added.ok())
            return added;
    return lines.shares && archive.code == DBPN::code ? add_shares(card.number(), text) : Result(0);
}

// ---- The mark of a head

static constexpr std::size_t card_digits = 16;
static constexpr std::size_t company_digits = 4;
static constexpr std::size_t columns_digits = 8;

std::string HeadMark::text() const
{
    return card + formatted("%04X", company) + columns;
}

HeadMark HeadMark::in(std::string_view line)
{
    line = line.substr(0, line.find_last_not_of('\t') + 1);  // spreadsheets fill short lines
    const std::string_view last = line.substr(line.rfind('\t') + 1);
    const bool is_mark = last.size() == card_digits + company_digits + columns_digits
        && std::ranges::all_of(last, [](char c) { return std::isxdigit(static_cast<unsigned char>(c)); });
    if (!is_mark)
        return {};
    HeadMark mark {
        std::string(last.substr(0, card_digits)), 0, std::string(last.substr(card_digits + company_digits))};
    const std::string_view company = last.substr(card_digits, company_digits);
    std::from_chars(company.data(), company.data() + company.size(), mark.company, 16);
    return mark;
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

std::vector<std::string> names_in_file(const FileSpec& file)
{
    std::vector<std::string> names;
    std::ifstream text(file, std::ios::binary);
    for (std::string line; std::getline(text, line, '\r');) {
        line.erase(0, line.find_first_not_of('\n'));
        if ((line.starts_with(columns_follow) || line == codes_are_theirs)
            && std::ranges::count(names, line) == 0)
            names.push_back(line);
    }
    return names;
}

TypesInFile::TypesInFile(Code archive, std::span<const std::string> names_in_file)
{
    IEMType own = columns_of_cards(archive);
    all = columns_of_cards(archive, Columns::all);
    own_sum = sum_of_columns(own);
    const std::string begin = std::string(columns_follow) + code_text(archive) + ' ';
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
        const auto* const own_columns = columns_of(own, variant);
        if (sum == own_sum || !own_columns)
            continue;
        IEMType& type = types.try_emplace(sum, own).first->second;
        auto& columns = variant < 0 ? type.columns : type.variants[static_cast<std::size_t>(variant) - 1];
        const std::size_t first = line.find('\t');
        if (!read_columns(first == line.npos ? "" : std::string_view(line).substr(first + 1), *own_columns,
                *columns_of(all, variant), columns))
            unknown.insert(sum);
    }
    types[own_sum] = std::move(own);
}

std::string names_for_people(const IEMType& type, int variant, LineEnd end)
{
    ATTable descriptions;
    const bool has_titles = CdDescPrepare(descriptions).ok();
    std::string line;
    ignore(IEMExpFieldNamesVariant(type, variant, line, end,
               [&](const IEMColumn& column) {
                   IndexColumn field;
                   if (has_titles)
                       ignore(CdDescSearch(descriptions, static_cast<Code>(column.path.back()), field),
                           "it has its code alone");
                   return from_utf8(field.title);
               }),
        "the type has this variant");
    ATUnload(descriptions);
    return line;
}

static std::string_view code_in_name(std::string_view name)
{
    return trim(name.substr(0, name.find(" \\ ")));
}

bool TypesInFile::take_names(std::string_view line)
{
    if (next_field(line) != "TYPE")
        return false;
    const int variant = ++named_variants;
    const auto* const known = columns_of(all, variant);
    if (!known)
        return true;
    std::string ours;
    ignore(IEMExpFieldNamesVariant(all, variant, ours), "the type has this variant");
    std::map<std::string, const IEMColumn*, std::less<>> by_code;
    std::string_view rest = ours;
    next_field(rest);
    for (const IEMColumn& column : *known)
        by_code.emplace(trim(next_field(rest)), &column);
    if (!named)
        named = own();
    auto& columns = named->variants[static_cast<std::size_t>(variant) - 1];
    columns.clear();
    const auto& stays = *columns_of(own(), variant);
    while (!line.empty()) {
        const std::string name = next_field(line);
        const auto found = by_code.find(code_in_name(name));
        const bool is_read = found != by_code.end() && std::ranges::any_of(stays, [&](const IEMColumn& one) {
            return one.path == found->second->path;
        });
        columns.push_back(is_read ? *found->second : IEMColumn());
    }
    return true;
}

const IEMType* TypesInFile::with(const std::string& sum) const
{
    if (named)
        return &*named;
    const auto type = types.find(sum.empty() ? own_sum : sum);
    return type == types.end() || unknown.contains(sum) ? nullptr : &type->second;
}

}
