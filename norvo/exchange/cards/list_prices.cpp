/*
 * Tells the other installation which list prices have changed here, and takes over those that it
 * tells. For leaving, gather() or add_all_of() collects the prices with the moments of their
 * changes, write() makes text of them, and forget() then clears what was waiting. For arriving,
 * take_list_price() reads such a line and compares its moment with the one noted here. Both
 * directions use the same mark, kept under the number that number_of_price() makes of list and
 * article, and it outlives the price itself.
 */
#include "norvo/exchange/cards/list_prices.h"

#include "common/errors.h"
#include "common/upkeep.h"
#include "database/exchanged_cards.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/trade/listed_prices.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "rules/article_prices.h"

#include <algorithm>
#include <cstdlib>

namespace norvo {

using rules::Dec;

static std::uint64_t moment_in(const FieldChanges& changes)
{
    const auto changed = changes.moments.find(DBLP::price.offset);
    return changed == changes.moments.end() ? 0 : changed->second;
}

// 0: it hasn't changed since the exchange was switched on.
static Result read_moment(std::int32_t number, std::uint64_t& moment)
{
    // The moment is filled in even when reading fails, so callers have to look at the result
    // before they use it.
    std::string known;
    const Result read = mark_of_card(DBLP::code, number, &known);
    moment = moment_in(FieldChanges(known));
    return read;
}

// ---- Leaving

Result LeavingPrices::gather()
{
    // Several changes of one price may be waiting. They share one entry in `changed`, and so one
    // line, but each place is kept, because forget() has to clear them all.
    WaitingCard waiting;
    Result found;
    while ((found = next_leaving_card(DBLP::code, waiting)).ok()) {
        places.push_back(waiting.place);
        const RecordView<DBLP::Stored> price(std::as_bytes(std::span(waiting.text)));
        if (const Result read
            = read_moment(waiting.card, changed[{price[DBLP::price_list], price[DBLP::article]}]);
            !read.ok())
            return read;
    }
    // Finding nothing more is how the loop normally ends; any other failure is passed on.
    return found == database::code::nothing_found ? Result(0) : found;
}

// Those that are gone, too.
Result LeavingPrices::add_all_of(std::int32_t list)
{
    Record<DBLP::Stored> price;
    price.set(DBLP::price_list, list);
    // Goes through the articles and not through the prices: one that was removed has no record any
    // more, only the moment in its mark.
    auto articles = scan(DBMG::by_code());
    for (const auto& article : articles) {
        std::uint64_t moment = 0;
        if (const Result read
            = read_moment(number_of_price(price.set(DBLP::article, article.id).bytes()), moment);
            !read.ok())
            return read;
        const auto stored = find_record(DBLP::by_list(list, article.id));
        if (stored.failed())
            return stored.result;
        // A price without a moment is told only if it isn't zero. What gather() has entered before
        // stays as it is.
        if (moment != 0 || stored[DBLP::price].euro.sign() != 0)
            changed.try_emplace({list, article.id}, moment);
    }
    return articles.result();
}

// One that is gone has no text. With a list or an article that was deleted it goes there, too.
Result LeavingPrices::write(int company, std::string& text) const
{
    const auto cell = [](const std::string& value) { return as_field(from_utf8(value)) + '\t'; };
    Found<DBLI::Stored> list;
    for (const auto& [of, moment] : changed) {
        const auto& [number, article_id] = of;
        // The map is sorted by list first, so a list is read once for all of its articles.
        if (list[DBLI::LINR] != number)
            list = find_record(DBLI::by_number(number));
        const auto article = record_by_id<DBMG::Stored>(article_id);
        const auto price = find_record(DBLP::by_list(number, article_id));
        if (list.failed() || article.failed() || price.failed())
            return list.failed() ? list.result : article.failed() ? article.result : price.result;
        if (!list || !article)
            continue;
        // Without a moment the line carries no change, and the other side reads 0.
        FieldChanges changes;
        if (moment != 0)
            changes.moments[DBLP::price.offset] = moment;
        // The first line ends after the company. take_list_price() reads the fields of the second
        // in just this order, so neither can be changed alone.
        text += formatted(
            "%s\t%s\t%d\r%d\t", std::string(card_change::changed), code_text(DBLP::code), company, number);
        text += cell(list[DBLI::description]) + cell(article[DBMG::MGCD])
            + (price ? price[DBLP::price].euro.text() : "") + '\t' + cell(list[DBLI::currency])
            + changes.text() + '\r';
    }
    return 0;
}

Result LeavingPrices::forget() const
{
    // To be called only when the text has been handed on, as these changes aren't gathered again.
    // It stops at the first failure and leaves the places behind it untouched.
    for (const std::int32_t place : places)
        if (const Result forgotten = forget_leaving_card(DBLP::code, place); !forgotten.ok())
            return forgotten;
    return 0;
}

// ---- Arriving

// Both sides may have given one number to two lists. One that was renamed here is still the same.
static bool is_same_list(const Found<DBLI::Stored>& list, const std::string& name)
{
    // A different name passes only if the mark of the list has a moment for its description, that
    // is, if the name was changed here.
    std::string known;
    return list[DBLI::description] == name
        || (mark_of_card(DBLI::code, list.id, &known) > 0
            && FieldChanges(known).moments.contains(DBLI::description.offset));
}

static Result find_article(const std::string& code, CodesOf articles, Found<DBMG::Stored>& article)
{
    Record<DBMG::Stored> named;
    named.set(DBMG::MGCD, code);
    // Turns the other side's code into ours within `named`, which the search below then uses. Our
    // own codes are looked up as they are.
    const Result own = articles == CodesOf::other_side ? read_own_code(DBMG::code, named.bytes()) : Result(0);
    if (!own.ok())
        return own == refusal::code_taken ? Result(refusal::no_such_article) : own;
    article = find_record(DBMG::by_code(named[DBMG::MGCD]));
    return article.missing() ? Result(refusal::no_such_article) : article.result;
}

// What the list's rule had given there, before the article's next price came, follows the rule here, too.
static rules::LireEuro price_of_today(
    std::int32_t list, RecordView<DBMG::Stored> article, const rules::LireEuro& came)
{
    // The comparison is made in the account currency. If the rule's present price equals the one
    // that came, the rule's price of today is stored instead.
    const auto made = listed_article(article).by_rule(list);
    return made && in_account_currency(made->now) == in_account_currency(came) ? made->on(today(), article)
                                                                               : came;
}

Result take_list_price(std::string_view line, CodesOf articles, ImportOutcome& done)
{
    // Stays so for each refusal, and also where the price here is the later one.
    done = ImportOutcome::unchanged;
    // Every next_field() takes its field off the line, so the order of these calls is that of the
    // fields.
    const std::int32_t number = std::atoi(next_field(line).c_str());
    const std::string name = to_utf8(next_field(line));
    const std::string code = to_utf8(next_field(line));
    const std::string text = next_field(line);
    const std::string currency = to_utf8(next_field(line));
    const FieldChanges changes(next_field(line));
    const auto list = find_record(DBLI::by_number(number));
    if (!list)
        return list.missing() ? Result(refusal::no_such_price_list) : list.result;
    if (!is_same_list(list, name))
        return refusal::code_taken;
    if (list[DBLI::currency] != currency)
        return refusal::price_in_another_currency;
    Found<DBMG::Stored> article;
    if (const Result found = find_article(code, articles, article); !found.ok())
        return found;
    auto price = find_record(DBLP::by_list(number, article.id));
    if (price.failed())
        return price.result;

    // Set even if no price is stored yet: the number of its mark is made from these fields, and a
    // new record needs them.
    price.set(DBLP::price_list, number).set(DBLP::article, article.id).set(DBLP::currency, currency);
    const std::int32_t mark = number_of_price(price.bytes());
    const std::uint64_t there = moment_in(changes);
    std::uint64_t here = 0;
    if (const Result read = read_moment(mark, here); !read.ok())
        return read;
    if (::moment_in(list.bytes(), database::card_header::created) > here)
        here = 0;  // it was that of an earlier list, or came with this one
    const bool has_none = price[DBLP::by_rule] || price.blank(DBLP::price);
    const rules::LireEuro came = rules::price_from_euro(Dec::typed(text));
    const Dec own = price[DBLP::price].euro;
    // At equal moments both sides must decide alike, or they would swap prices for ever. With 10
    // here and 12 there the 12 is taken; the other side has the 12, gets the 10 and keeps its own.
    // If neither has a moment, the price is taken only where there is none here, or one made by
    // the rule.
    const bool is_equal_but_larger
        = there == here && (has_none || (there != 0 && own.compare(came.euro) < 0));
    if (there < here || (there == here && !is_equal_but_larger))
        return 0;
    Result stored;
    // An empty text means that the price is gone there.
    if (text.empty() && price) {
        done = ImportOutcome::deleted;
        stored = remove_record(price);
    } else if (own.compare(came.euro) != 0) {
        done = price ? ImportOutcome::changed : ImportOutcome::imported;
        stored = store_record(price.set(DBLP::price, price_of_today(number, article, came)), price.id);
    }
    // The moment is noted even if the amounts were equal and nothing was stored. It is the
    // sender's and not the present one, so that both sides end with the same, and a line that
    // comes twice changes nothing.
    return stored.ok() ? note_marked_card(DBLP::code, mark, changes.text()) : stored;
}

}
