/*
 * Finds the one stored article whose code equals the line's once blanks are dropped. The first
 * question builds an index of the codes, and later ones reuse it.
 */
#include "norvo/upkeep/spaced_codes.h"

#include "database/records.h"
#include "kt4/base/text.h"

namespace norvo {

static std::string without_blanks(std::string code)
{
    std::erase(code, ' ');
    return code;
}

KnownCard SpacedCodes::find(RecordView<DBMG::Stored> line, std::int32_t last)
{
    const std::string code = to_capitals(line[DBMG::MGCD]);
    if (code.empty() || has_card_with_code(DBMG::code, code))
        return {};
    if (!codes) {
        codes.emplace();
        // What the first `last` shuts out stays out, so one object serves one `last`.
        for (const auto& article : scan(DBMG::by_code()))
            if (!article[any_card::deleted] && article.id <= last)
                codes->emplace(without_blanks(article[DBMG::MGCD]), article[DBMG::MGCD]);
    }
    const auto [first, end] = codes->equal_range(without_blanks(code));
    // Were "AB 12" and "A B12" both stored, "AB12" would mean neither.
    if (std::distance(first, end) != 1)
        return {};
    const auto article = find_record(DBMG::by_code(first->second));
    const bool is_called_so = line.blank(DBMG::description)
        || folded(line.characters(DBMG::description)) == folded(article.characters(DBMG::description));
    return {first->second, article[DBMG::description], is_called_so};
}

}
