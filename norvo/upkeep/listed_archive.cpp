/*
 * Tells from the titles in a file's first line which archive it lists, by counting how many of
 * them each archive knows. The titles are first parted by tabs, as both counting helpers expect.
 * The chosen archive keeps the file if it knows enough of them; otherwise the importable ones
 * compete.
 */
#include "norvo/upkeep/listed_archive.h"

#include "kt4/base/text.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/session/columns.h"
#include "norvo/upkeep/opening_stock_text.h"
#include "norvo/upkeep/text_fields.h"
#include "records/DBMV.h"
#include "records/DBPA.h"

#include <algorithm>
#include <iterator>

namespace norvo {

bool comes_with_rows_alone(const archinfo& archive)
{
    return has_lines_of_rows(archive) && archive.code != DBMV::code && archive.code != DBPA::code;
}

// How many of them are fields of its cards, with their rows or a line each.
static std::ptrdiff_t known_titles(const archinfo& archive, std::string_view titles)
{
    // No tab stands before TYPE itself, so the tabs count just the titles after it.
    if (titles.starts_with("TYPE\t")) {
        TypesInFile cards(archive.code, {}, Columns::all);
        return has_lines_of_rows(archive) && cards.take_names(from_utf8(titles), {})
            ? std::ranges::count(titles, '\t') - std::ssize(cards.strangers())
            : 0;
    }
    if (comes_with_rows_alone(archive))
        return 0;
    const auto fields = named_fields(archive.code == DBMV::code ? opening_stock() : archive, titles);
    return fields
        ? std::ranges::count_if(*fields, [](const IndexColumn& field) { return !steps_of(field).empty(); })
        : 0;
}

// A plain list of its cards, which have rows: most titles are fields of these or of their heads.
static bool lists_cards_with_rows(const archinfo& archive, const std::string& titles)
{
    if (!has_lines_of_rows(archive) || titles.starts_with("TYPE\t"))
        return false;
    const std::string line = from_utf8("TYPE\t" + titles);
    TypesInFile cards(archive.code, {}, Columns::all);
    // The strangers of both calls add up: the first takes the line for titles of heads, the second
    // for those of rows, hence the subtraction.
    cards.take_names(line, {});
    const auto not_in_heads = std::ssize(cards.strangers());
    cards.take_names(line, {});
    const auto not_in_rows = std::ssize(cards.strangers()) - not_in_heads;
    // The better reading must know more than half: of 5 titles 2 strangers pass (4 < 5), 3 don't.
    return 2 * std::min(not_in_heads, not_in_rows) < std::ranges::count(titles, '\t') + 1;
}

const archinfo* listed_archive(const archinfo& chosen, std::string_view titles)
{
    std::string line(titles);
    if (line.find('\t') == line.npos)
        std::ranges::replace(line, line.find(';') == line.npos ? ',' : ';', '\t');
    const std::ptrdiff_t half = (std::ranges::count(line, '\t') + 1) / 2;
    const std::ptrdiff_t known = known_titles(chosen, line);
    if (known > half || lists_cards_with_rows(chosen, line))
        return nullptr;
    const archinfo* listed = nullptr;
    constexpr std::ptrdiff_t common = 2;  // so many titles fit several archives
    // To be exceeded, not just reached: with 7 titles, 2 of them known to the chosen one, it is
    // max(3, 4, 2) = 4, so 5 must fit.
    std::ptrdiff_t most = std::max({half, 2 * known, common});
    std::vector<const archinfo*> archives = archives_as_text(TextWay::in);
    std::ranges::copy(archives_with_rows(TextWay::in), std::back_inserter(archives));
    for (const archinfo* const archive : archives)
        if (const std::ptrdiff_t fit = known_titles(*archive, line); fit >= most) {
            // After a tie a later archive that fits still better can win.
            listed = fit > most ? archive : nullptr;  // of two that fit alike nobody can tell
            most = fit;
        }
    return listed;
}

}
