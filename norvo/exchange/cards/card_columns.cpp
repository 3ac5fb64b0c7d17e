/*
 * Works out which field stands at which place in a line of cards, also where another version of
 * the program or a person has set the order. Columns come from the stored type, less the fields
 * local to an archive, and a sum over their paths is the key of a version. names_of_columns writes
 * sum and paths into a comment, names_in_file gathers such comments again, and TypesInFile builds
 * a type from them for each sum. Lines of names must reach take_names in the order of the file;
 * from then on they outweigh the sums when with() is asked.
 */
#include "norvo/exchange/cards/card_columns.h"

#include "common/transfers.h"
#include "database/archive.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/column_names.h"
#include "norvo/session/columns.h"
#include "records/DBMC.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>

namespace norvo {

// Only the last step of a path is compared, as it is the field itself; a path must therefore have
// at least one step here.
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
    // The upper 16 bits stay those of "IM  " and the lower 16 come from the archive, so archives
    // that differ in their upper bits alone share one stored type.
    const Code stored = (id("IM  ") & ~last_letters) | (archive & last_letters);
    IEMType type;
    if (const Result loaded = IEMLoadType(type, veltosrb, static_cast<std::int32_t>(stored)); !loaded.ok())
        Kt2Err(loaded, id("IEMO"), {}, 0);
    if (columns == Columns::all)
        return type;
    leave_out_local(type.columns, archive);
    const Code rows = database::find_archive(archive)->rows;
    // Variants go in pairs, the head first: index 0 is variant 1 and loses the local fields of the
    // archive, index 1 is variant 2 and loses those of its rows.
    for (std::size_t i = 0; i < type.variants.size(); ++i)
        leave_out_local(type.variants[i], i % 2 == 0 ? archive : rows);
    return type;
}

IEMType columns_of_shares()
{
    IEMType type = columns_of_cards(DBMC::code);
    // Variant 2, the row, becomes the plain columns, already without local fields; at() throws if
    // the stored type has no second variant.
    type.columns = type.variants.at(1);
    return type;
}

// ---- Columns of other versions

std::string sum_of_columns(const IEMType& type)
{
    // Only the steps of the paths go in, first those of the plain columns, then those of the
    // variants. A new title for a field thus leaves the sum as it is.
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
    // Steps are written in hexadecimal with dots between them: 26 and 255 become "1A.FF".
    // read_columns compares these texts, so a change here makes the columns in existing files
    // unknown.
    for (const std::int32_t step : column.path)
        add_to_list(text, formatted("%X", step), ".");
    return text;
}

const std::vector<IEMColumn>* columns_of(const IEMType& type, int variant)
{
    // Variants count from 1. Of four, 1 to 4 have columns, while 0 and 5 give null; 0 is also what
    // atoi makes of a text without a number.
    if (variant < 0)
        return &type.columns;
    return variant >= 1 && variant <= std::ssize(type.variants)
        ? &type.variants[static_cast<std::size_t>(variant) - 1]
        : nullptr;
}

static constexpr std::string_view columns_follow = "//COLUMNS ";

std::string names_of_columns(Code archive, const IEMType& type, int variant)
{
    // The constructor of TypesInFile cuts this line by position: the sum must follow the code and
    // one blank, and the number must stand before the first tab.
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
        // A column left out still needs its empty entry, because the place in the list is the
        // place in the line. Of three names with the second local, the third must stay third.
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
    // "//CODES;;;" becomes "//CODES". A line of separators alone gives an empty text, since npos +
    // 1 is 0. Paths have just hexadecimal digits and dots, so no name is split by the replacement.
    std::string comment(line.substr(0, line.find_last_not_of(separators) + 1));
    std::ranges::replace_if(
        comment, [&](char c) { return separators.find(c) != separators.npos; }, '\t');
    return comment;
}

std::vector<std::string> names_in_file(const FileSpec& file)
{
    std::vector<std::string> names;
    std::ifstream text(file, std::ios::binary);
    // Parts end at CR and are split again at LF, which covers either sign and both together; after
    // CR LF the next part merely begins with an empty line. A file that can't be opened gives an
    // empty list.
    for (std::string part; std::getline(text, part, '\r');)
        for (std::string_view rest = part; !rest.empty();) {
            std::string_view line = rest.substr(0, rest.find('\n'));
            // This has to come before the UTF-8 mark is cut off, as it needs the length that the
            // line has in `rest`. The minimum is for a last line without LF.
            rest.remove_prefix(std::min(rest.size(), line.size() + 1));
            line.remove_prefix(length_of_utf8_mark(line));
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
        // Comments about another archive count neither for the heading nor for the sums.
        if (line != codes_are_theirs && !line.starts_with(begin))
            continue;
        add_to_list(names, line, "\r");
        if (line == codes_are_theirs)
            continue;
        const std::string sum = line.substr(begin.size(), columns_digits);
        const std::size_t after_sum = begin.size() + sum.size();
        const int variant = std::atoi(line.c_str() + std::min(after_sum, line.size()));
        const auto* const own_columns = columns_of(read, variant);
        sums.insert(sum);
        // The sum is noted before this, so that lines of our own version also count when it is
        // decided whether the file has a single one.
        if (sum == own_sum || !own_columns)
            continue;
        // A version starts as a copy of what is read here, and each comment replaces one list in
        // it. Variants that the file doesn't name keep our columns.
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
    // own() relies on this entry. It comes after the loop, which still needs `read` and `own_sum`,
    // and `own` is empty-handed from here on.
    types[own_sum] = std::move(own);
    if (wanted == Columns::all)
        for (auto& [sum, type] : types)
            type.use_spreadsheets();
}

// ---- Columns that a person has seen

static ColumnNames names_of(const std::vector<IEMColumn>& columns)
{
    // Gives one name for each column in the same order, so that a place among the names is also a
    // place in `columns`. Lists with empty entries must not come here, as the last step is read.
    ATTable descriptions;
    const bool has_titles = CdDescPrepare(descriptions).ok();
    std::vector<ColumnNames::Column> named;
    for (const IEMColumn& column : columns) {
        const auto id = static_cast<Code>(column.path.back());
        IndexColumn field;
        if (has_titles)
            ignore(CdDescSearch(descriptions, id, field), "it has its code alone");
        named.push_back({id, field.title.empty() ? std::string(without_title) : field.title});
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
    // A head that ends its line gets one more title, which is no field; take_names knows it and
    // doesn't report it. With a tab at the end instead, the names of the row can follow in the
    // same line.
    if (variant % 2 == 1 && end == LineEnd::cr)
        line += '\t' + from_utf8(MGetString(text_id::XQMK));
    return line + (end == LineEnd::cr ? '\r' : '\t');
}

bool TypesInFile::take_names(std::string_view line, const std::string& as_it_came)
{
    if (next_field(line) != "TYPE")
        return false;
    add_to_list(names, as_it_came, "\r");
    // The number of the variant is just the count of these lines, so each must be handed over
    // once. One beyond the known variants is accepted and has no effect.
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
        // A field that exists but isn't among those read keeps its empty entry and is passed over
        // silently. Only a title that no field has is reported, unless it is blank.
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
    // The row beside the head must be asked for first, since take_names would take the second
    // "TYPE" and all behind it for titles of the head.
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
        // With three columns in the head, "1", three fields and then "2" mean that the row stands
        // in the same line.
        return head && !named && next_field(line) == std::to_string(std::atoi(first.c_str()) + 1);
    }
    while (!line.empty())
        if (next_field(line) == "TYPE")
            return true;
    return false;
}

std::string TypesInFile::heading_of_log() const
{
    // The blank after the slashes keeps names_in_file from gathering this line when the log is
    // read again.
    return theirs ? names + "\r// " + MGetString(text_id::XQTC) : names;
}

const std::string& TypesInFile::sum_of(const std::string& sum) const
{
    // The answer may refer to the argument itself, which then has to live as long as it is used.
    return !sum.empty() ? sum : sum_of_file.empty() ? own_sum : sum_of_file;
}

const IEMType* TypesInFile::with(const std::string& sum) const
{
    // The pointer leads into this object, and a later take_names changes the named type in place.
    if (named)
        return &*named;
    const std::string& known = sum_of(sum);
    const auto type = types.find(known);
    return type == types.end() || unknown.contains(known) ? nullptr : &type->second;
}

}
