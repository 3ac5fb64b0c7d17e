/*
 * Tells whether a text in a person's file differs because a spreadsheet rewrote it or because he
 * did. The first question about a text column makes learn read the whole file and count its cells.
 * It then pairs the texts that the memory has of these cards with the cells, first those that
 * stand there unchanged, then those that were rewritten. changed_by answers from these pairs,
 * which stay for later questions.
 */
#include "norvo/exchange/cards/rewritten_sheet.h"

#include "database/archive.h"
#include "kt4/files/delimited.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

// Keeps references to the file, the reader, the exported columns and the memory, so these have to
// live as long as it does.
RewrittenSheet::RewrittenSheet(const archinfo& archive, const FileSpec& file, const CardReader& reader,
    const IEMType& exported, SheetMemory& memory)
    : file(file)
    , reader(reader)
    , exported(exported)
    , memory(memory)
    , number(key_field(archive))
{
    for (const Code of : {archive.code, archive.definition->rows})
        for (const Field& field : database::find_archive(of)->fields)
            if (field.type == item_type::text)
                texts.insert(field.id);
}

// The columns of a head or a row; none: it is another line.
static std::span<const IEMColumn> columns_of(const IEMType* type, int kind)
{
    const auto* const columns = type ? columns_of(*type, kind) : nullptr;
    return columns ? std::span(*columns) : std::span<const IEMColumn>();
}

// Read when a card first has such a cell. Rows may have been moved: what counts is whether each text that had
// left still stands in its column.
void RewrittenSheet::learn()
{
    // Set before anything is read, so that a file that can't be opened is tried once and not again
    // at the next cell.
    columns.emplace();
    // By how a spreadsheet writes them; so often each.
    std::map<std::pair<Code, std::string>, std::map<std::string, int, std::less<>>> cells;
    std::set<std::string> sums;
    std::set<std::int32_t> cards;  // that have none
    RecordText all;
    const Result open = all.open(file);
    all.is_whole = reader.file.is_whole;
    IEMField cell;
    for (int kind = 0; open.ok() && (kind = IEMGetVariant(reader.types.own(), all)) >= 0; all.finish()) {
        // The memory is asked in two ways: by the sum in a line's mark or, where a head has none,
        // by the number in its cell.
        const std::string sum = HeadMark::in(all.record()).lines;
        if (!sum.empty())
            sums.insert(sum);
        for (const IEMColumn& column : columns_of(reader.types.with({}), kind)) {
            if (!all.next_field(cell))
                break;
            const Code id = column.path.empty() ? 0 : static_cast<Code>(column.path.back());
            // Cells for which as_rewritten gives nothing are passed over. The others are grouped
            // by that form without its year, and counted below it by their exact words.
            if (std::string written = texts.contains(id) ? as_rewritten(cell.text) : ""; !written.empty())
                ++cells[{id, without_year(written)}][std::string(cell.text)];
            if (sum.empty() && kind % 2 == 1 && id == number.id)
                cards.insert(std::atoi(std::string(cell.text).c_str()));
        }
    }
    std::vector<std::pair<Code, std::string>> gone;
    const auto takes = [&](Code id, const std::string& left, const auto& find) {
        // A cell answers for one text: if it was counted twice it serves two, is erased then, and
        // a third text finds nothing.
        auto& others = cells[{id, without_year(as_rewritten(left))}];
        const auto found = find(others);
        if (found == others.end())
            return false;
        columns->note(id, found->first, left);
        if (--found->second == 0)
            others.erase(found);
        return true;
    };
    for (std::string_view lines : memory.left_with(std::move(sums), std::move(cards)))
        while (!lines.empty()) {
            std::string_view line = lines.substr(0, lines.find('\r'));
            // The last line may have no line end; size + 1 would then go past what is left.
            lines.remove_prefix(std::min(line.size() + 1, lines.size()));
            for (const IEMColumn& column : columns_of(&exported, std::atoi(next_field(line).c_str()))) {
                const std::string left = next_field(line);
                const Code id = static_cast<Code>(column.path.back());
                // Texts that still stand unchanged take their cells in this pass. If rewritten
                // ones were matched at once, they could take a cell that a later text needs.
                if (texts.contains(id) && !as_rewritten(left).empty()
                    && !takes(id, left, [&](auto& others) { return others.find(left); }))
                    gone.emplace_back(id, left);
            }
        }
    // Now any cell of the same group will do that could have come from the text. One that finds
    // none here either isn't noted.
    for (const auto& [id, left] : gone)
        takes(id, left, [&](auto& others) {
            return std::ranges::find_if(
                others, [&](const auto& one) { return is_rewritten(one.first, left); });
        });
}

ChangedBy RewrittenSheet::changed_by(Code column, std::string_view left)
{
    if (!texts.contains(column))
        return ChangedBy::spreadsheet;
    // Figures and days have returned by now, so a file is not read for their sake.
    if (!columns)
        learn();
    return columns->changed_by(column, left);
}

}
