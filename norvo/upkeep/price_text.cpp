/*
 * Lets prices of price lists be shown, stored and removed as rows that name the article by its
 * code instead of its number. Such a row is a price record with the code appended, so the record's
 * own fields can be read from it directly. Storing and removing both go through find_price, which
 * turns the code back into an article and looks for its price in that list. Before anything is
 * written or removed, the caller's function sees the stored row and can stop it.
 */
#include "norvo/upkeep/price_text.h"
#include "norvo/exchange/plain_text.h"

#include "common/upkeep.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/session/registry.h"
#include "norvo/trade/listed_prices.h"
#include "records/DBLI.h"
#include "records/DBMG.h"
#include "rules/exchange_rates.h"

#include <algorithm>

namespace norvo {

// The code starts right after the record's last byte, under the id of the article's own field.
static constexpr TypedField<DBLP::Stored, std::string> article_code {
    {DBLP::article.id, DBLP::Stored::length, DBMG::MGCD.length, item_type::text}};
static constexpr Field shown[] = {DBLP::price_list, article_code, DBLP::price, DBLP::currency};
static constexpr std::size_t text_length = DBLP::Stored::length + DBMG::MGCD.length;

const archinfo& list_prices()
{
    // Both are static because the archive points to the definition and is handed out by reference.
    static const ArchiveDef definition {.code = DBLP::code, .name = "Prezzi dei listini", .fields = shown};
    static const archinfo archive {.definition = &definition,
        .code = DBLP::code,
        .record_length = text_length,
        .layout = layout_of(shown)};
    return archive;
}

std::vector<std::byte> price_as_text(RecordView<DBLP::Stored> price)
{
    std::vector<std::byte> text(price.bytes().begin(), price.bytes().end());
    text.resize(text_length);
    const auto article = record_by_id<DBMG::Stored>(price[DBLP::article]);
    stored::put_text(article_code.in(std::span(text)), article[DBMG::MGCD]);
    // The row shows the price as listed today, which may differ from the one in the record.
    RecordRef<DBLP::Stored>(text).set(DBLP::price, listed_price(price, article, today()));
    return text;
}

std::string code_of_price(ConstBytes text)
{
    return std::to_string(RecordView<DBLP::Stored>(text)[DBLP::price_list]) + ' '
        + utf8_to_capitals(stored::text(article_code.in(text)));
}

Found<DBMG::Stored> article_of_price(ConstBytes text)
{
    return find_record(DBMG::by_code(utf8_to_capitals(stored::text(article_code.in(text)))));
}

static Result find_price(ConstBytes text, Found<DBLP::Stored>& price, std::int32_t& article)
{
    const auto found = article_of_price(text);
    // A blank code is refused even if an article were found for it.
    if (stored::text(article_code.in(text)).empty() || found.missing())
        return refusal::no_such_article;
    if (!found)
        return found.result;
    article = found.id;
    price = find_record(DBLP::by_list(RecordView<DBLP::Stored>(text)[DBLP::price_list], article));
    // Today's listed price replaces the stored one in memory, so that later comparisons are made
    // with what price_as_text shows.
    price.set(DBLP::price, listed_price(price, found, today()));
    // A price that isn't there yet is no failure: the answer is 0 and the caller has to test
    // `price`.
    return price.failed() ? price.result : Result(0);
}

static std::vector<std::byte> over(std::vector<std::byte> text, RecordView<DBLP::Stored> price)
{
    // Only the front is overwritten, and the code behind it stays. The text must be at least as
    // long as the record.
    std::ranges::copy(price.bytes(), text.begin());
    return text;
}

// A list may say nothing of its currency, or that it is the company's own.
static bool is_same_currency(const std::string& typed, std::string_view of_list)
{
    const std::string code = to_capitals(typed);
    return code == of_list || (!rules::is_foreign(code) && !rules::is_foreign(of_list));
}

Result store_price(std::vector<std::byte> text, const JoinPrice& join, ImportOutcome& done)
{
    const RecordView<DBLP::Stored> given(text);
    if (given[DBLP::price_list] == 0)
        return refusal::price_list_missing;
    const auto list = find_record(DBLI::by_number(given[DBLP::price_list]));
    if (!list)
        return list.missing() ? Result(refusal::no_such_price_list) : list.result;
    Found<DBLP::Stored> price;
    std::int32_t article = 0;
    if (const Result found = find_price(text, price, article); !found.ok())
        return found;
    const bool is_new = !price;
    // For a new price `join` gets an empty second row. Anything but 0 from it ends here with
    // nothing stored: a negative code is passed on, a positive one becomes 0.
    if (const Result joined = join(text, is_new ? std::vector<std::byte>() : over(text, price));
        joined != 0) {
        done = ImportOutcome::unchanged;
        return std::min(joined.code, 0);
    }
    if (!given.blank(DBLP::currency) && !is_same_currency(given[DBLP::currency], list[DBLI::currency]))
        return refusal::price_in_another_currency;
    const bool is_same = !is_new && price[DBLP::price].euro.compare(given[DBLP::price].euro) == 0;
    // Set before the price is stored, so it holds only if the result is good.
    done = is_new ? ImportOutcome::imported : is_same ? ImportOutcome::unchanged : ImportOutcome::changed;
    if (is_same)
        return 0;
    // The list decides the currency, whatever the row says; the typed one was only checked against
    // it.
    price.set(DBLP::price_list, given[DBLP::price_list]).set(DBLP::article, article);
    price.set(DBLP::currency, list[DBLI::currency]);
    take_typed_price(price, given[DBLP::price]);
    return store_record(price, is_new ? 0 : price.id);
}

Result remove_price(ConstBytes text, const std::function<Result(ConstBytes price)>& may_remove)
{
    Found<DBLP::Stored> price;
    std::int32_t article = 0;
    if (const Result found = find_price(text, price, article); !found.ok())
        return found;
    if (!price)
        return price.result;
    // Any answer but 0 keeps the price and is returned as it is, positive ones too, unlike in
    // store_price.
    const Result may = may_remove(over({text.begin(), text.end()}, price));
    return may == 0 ? remove_record(price) : may;
}

}
