/*
 * Turns a typed or scanned code into an article record, trying one key after another and stopping
 * at the first hit. find tries a key with the code as it stands and then as EAN-13, is_code_af
 * goes through the keys, and follow_masters climbs from an associated article to its master.
 */
#include "norvo/trade/article_lookup.h"

#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "database/shared_keys.h"
#include "kt4/base/text.h"
#include "norvo/session/company_records.h"
#include "records/DBMG.h"
#include "rules/article_code.h"

#include <algorithm>
#include <array>

namespace {

struct ArticleKey {
    int number;
    Bit<SYST::Stored> as_ean13;  // the company's option
};

constexpr ArticleKey own_code {1, SYST::article_code_is_ean13};
// Tried in this order, after the article's own code, so an own code wins over the same text used
// elsewhere as an alternative.
constexpr ArticleKey alternative_codes[] = {{5, SYST::other_code_is_ean13}, {6, SYST::barcode_is_ean13}};

}

// A code that is found as EAN-13 stays in that form.
static bool find(const ArticleKey& key, std::span<char, 16> code, RecordBytes article)
{
    // The article's bytes are written only on a hit, so a failed attempt leaves the caller's
    // record alone.
    const auto known = [&](std::span<const char, 16> wanted) {
        const auto found = norvo::find_in_use<DBMG::Stored>({key.number, {wanted.begin(), wanted.end()}});
        if (found)
            std::ranges::copy(found.bytes(), article.begin());
        return found.result.ok();
    };
    if (known(code))
        return true;
    if (!norvo::company_status()[key.as_ean13])
        return false;
    // Normalized in a copy: if that fails or finds nothing, the next key must still get the code
    // as it was typed.
    std::array<char, 16> ean13;
    std::ranges::copy(code, ean13.begin());
    if (normalcode_if_is_number(ean13) < 0 || !known(ean13))
        return false;
    std::ranges::copy(ean13, code.begin());
    return true;
}

int is_code_af(std::span<char, 16> code, RecordBytes article)
{
    if (trim(std::string_view(code.data(), code.size())).empty())
        return 0;
    if (find(own_code, code, article))
        return -1;
    for (const ArticleKey& key : alternative_codes)
        if (find(key, code, article)) {
            // This replaces the EAN-13 form that find may have left in `code`.
            stored::put_text(std::as_writable_bytes(code), RecordView<DBMG::Stored>(article)[DBMG::MGCD]);
            return -1;
        }
    return 0;
}

static Result follow_masters(Filed<DBMG::Stored>& article)
{
    // Ends a chain that leads back to itself. Ten masters in a row are accepted; if the tenth is
    // still associated, the search is refused. By then `article` has moved along the chain, so
    // master_or_itself works on a copy.
    constexpr int most_steps = 10;
    for (int step = 0; article[DBMG::kind] == DBMG::associated; ++step) {
        const auto master = find_record(DBMG::by_code(article[DBMG::leader]));
        if (!master || step == most_steps)
            return refusal::no_main_article;
        article = master;
    }
    return 0;
}

Result find_sold_article(std::string_view typed, Filed<DBMG::Stored>& article)
{
    std::array<char, DBMG::MGCD.length> code;
    stored::put_text(std::as_writable_bytes(std::span(code)), typed);
    if (is_code_af(code, article) == 0)
        return refusal::not_in_archive;
    // The lookup fills only the record's bytes, so the id has to be taken from the number stored
    // in them.
    article.id = article[any_card::number];
    return follow_masters(article);
}

Found<DBMG::Stored> master_or_itself(const Found<DBMG::Stored>& known)
{
    Filed<DBMG::Stored> master = known;
    if (known[DBMG::kind] == DBMG::associated && follow_masters(master).ok())
        return {master, 0};
    return known;
}
