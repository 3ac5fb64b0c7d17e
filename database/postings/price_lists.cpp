/*
 * Works out listed prices again when a price they are made of has changed. `tell_typed_price` runs
 * before a listed price is stored and settles whether it is typed or by rule; `follow_price_lists`
 * runs after a write and picks the lists concerned, all those with a rule for an article, or those
 * made of one list for a listed price. `in_each_company` repeats this for the companies that see
 * the record, and `follow` writes the new prices. Prices written by a posting don't start another
 * round.
 */
#include "database/postings/price_lists.h"

#include "database/calls.h"
#include "database/postings/books.h"
#include "database/references.h"
#include "records/DBLP.h"
#include "rules/price_lists.h"
#include "rules/stock_value.h"

#include <functional>
#include <limits>
#include <map>
#include <set>
#include <utility>
#include <vector>

namespace database {

namespace {

using Lists = std::map<std::int32_t, Record<DBLI::Stored>>;

Lists all_lists(CompanyFile& file, const OwnedArchive& owned)
{
    Lists lists;
    constexpr std::int32_t last = std::numeric_limits<std::int16_t>::max();
    OpenScan scan
        = scan_of(owned, DBLI::by_number.number, DBLI::by_number(0).value, DBLI::by_number(last).value);
    while (const auto place = step(file, scan)) {
        const Record<DBLI::Stored> list(scan.ahead.record(*place));
        lists.emplace(list[DBLI::LINR], list);
    }
    return lists;
}

// `all` is there because making one list's price may need any other list; `numbers` are the lists
// whose prices are to be made again.
struct ListsToFollow {
    Lists all;
    std::vector<std::int32_t> numbers = {};
};

// An unknown number gives a blank list instead of failing, as a rule may name a list that isn't
// there.
Record<DBLI::Stored> list_in(const Lists& lists, std::int32_t number)
{
    const auto found = lists.find(number);
    return found == lists.end() ? Record<DBLI::Stored>() : found->second;
}

// What stands in the lists for one article. A new one has its price of each rule that is for all goods.
class Prices {
public:
    Prices(Books& books, const Lists& lists, std::int32_t article, bool is_new)
        : books(books)
        , lists(lists)
        , article(article)
        , is_new(is_new)
    {
    }

    // Reads a list's price once and keeps it, so that later questions get what `write` has put
    // there meanwhile. Without a stored price the answer is a blank one with id 0. The reference
    // stays good while other lists are added, as a map doesn't move its entries.
    Filed<DBLP::Stored>& in(std::int32_t list)
    {
        const auto [place, is_unknown] = known.try_emplace(list);
        if (is_unknown) {
            place->second.set(DBLP::price_list, list).set(DBLP::article, article);
            place->second.set(DBLP::by_rule, is_new && !list_in(lists, list)[DBLI::for_some_goods]);
            if (const auto listed = books.find(DBLP::by_list(list, article)))
                place->second = *listed;
        }
        return place->second;
    }
    // The price counts as made by rule from here on, even if it was typed before. The id given to
    // an added record is kept, so a second write changes that record and doesn't add another.
    void write(std::int32_t list, const rules::LireEuro& price, std::string_view currency)
    {
        Filed<DBLP::Stored>& listed = in(list);
        listed.set(DBLP::price, price).set(DBLP::currency, currency).set(DBLP::by_rule, true);
        if (listed.id == 0)
            listed.id = books.add(listed);
        else
            books.write(listed);
    }

private:
    Books& books;
    const Lists& lists;
    const std::int32_t article;
    const bool is_new;
    std::map<std::int32_t, Filed<DBLP::Stored>> known;
};

}

// `written`: the list where somebody has just written a price. Where it is what the rule gives today, it
// follows.
static void follow(Books& books, const ListsToFollow& lists, RecordView<DBMG::Stored> article, bool is_new,
    std::int32_t written = 0)
{
    Prices prices(books, lists.all, article[any_card::number], is_new);
    const rules::ListedArticle listed {article,
        [&](std::int32_t number) { return list_in(lists.all, number); },
        [&](std::int32_t number) { return prices.in(number); }};
    for (const std::int32_t number : lists.numbers) {
        // A copy, because `prices.write` changes the kept record. A typed price is left alone, and
        // so is a missing one of an article that isn't new, for neither is marked as by rule.
        const Record<DBLP::Stored> stands = prices.in(number);
        if (!stands[DBLP::by_rule] && number != written)
            continue;
        const auto made = listed.by_rule(number);
        // A typed price gets this far only in the list just written. If the rule gives 12.00 today
        // and 12.00 was typed, the price goes back to the rule; a typed 11.50 stays. Both are
        // compared in the account currency, since lists may have different ones.
        if (made
            && (stands[DBLP::by_rule]
                || in_account_currency(made->on(today(), article))
                    == in_account_currency(stands[DBLP::price])))
            prices.write(number, made->now, lists.all.at(number)[DBLI::currency]);
    }
}

static rules::ListMadeOf made_of(RecordView<DBLI::Stored> list)
{
    return static_cast<rules::ListMadeOf>(list[DBLI::LITR]);
}

// A change to anything else on the article's card leaves the lists alone, which spares going
// through every company.
static bool has_other_prices(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now)
{
    const auto differs = [&](const auto& price) { return before[price] != now[price]; };
    return differs(DBMG::catalogue_price) || differs(DBMG::sale_price) || differs(DBMG::next_price)
        || rules::supplier_price(before) != rules::supplier_price(now);
}

// Companies that share the record that was written may have lists, or articles, of their own.
static void in_each_company(const Call& call, const std::function<void(ListsToFollow&)>& choose,
    const std::function<void(Books&, const ListsToFollow&)>& post)
{
    // Keyed by where both the lists and the articles are kept. Two companies that share both are
    // served once, or the same prices would be written twice; one that shares the lists but has
    // its own articles gets its own turn.
    std::set<std::pair<std::int32_t, std::int32_t>> seen;
    for (const std::int32_t company : companies_that_see(call.engine, call.owned)) {
        const OwnedArchive owned = call.engine.of_company(company, *find_archive(DBLI::code));
        const OwnedArchive articles = call.engine.of_company(company, *find_archive(DBMG::code));
        if (!seen.emplace(owned.home, articles.home).second || call.file.count(owned) == 0)
            continue;
        ListsToFollow lists {all_lists(call.file, owned)};
        choose(lists);
        if (!lists.numbers.empty())
            Books::of_company(call, company, [&](Books& books) { post(books, lists); });
    }
}

// For a new article, `is_new` lets prices be added where none is stored; for a changed one, only
// prices already marked as by rule are made again.
static void follow_article(const Call& call, const Record<DBMG::Stored>& article, bool is_new)
{
    const auto choose = [](ListsToFollow& lists) {
        for (const auto& [number, list] : lists.all)
            if (made_of(list) != rules::ListMadeOf::nothing)
                lists.numbers.push_back(number);
    };
    in_each_company(call, choose,
        [&](Books& books, const ListsToFollow& lists) { follow(books, lists, article, is_new); });
}

static void follow_price(const Call& call, const Record<DBLP::Stored>& price)
{
    const std::int32_t number = price[DBLP::price_list];
    const auto choose = [&](ListsToFollow& lists) {
        // The written list itself may be among the numbers. If one number is left and the written
        // list has no rule, there is nothing to make. If it has one, it stays, as the typed price
        // may equal what the rule gives.
        lists.numbers = rules::lists_made_of(lists.all, number);
        if (lists.numbers.size() == 1 && made_of(list_in(lists.all, number)) == rules::ListMadeOf::nothing)
            lists.numbers.clear();
    };
    in_each_company(call, choose, [&](Books& books, const ListsToFollow& lists) {
        // A company that shares the list may not have the article, and then nothing is written
        // there.
        if (const auto article = books.read<DBMG::Stored>(price[DBLP::article]))
            follow(books, lists, *article, false, number);
    });
}

void tell_typed_price(ConstBytes before, std::span<std::byte> now)
{
    RecordRef<DBLP::Stored> listed(now);
    // A price that didn't change keeps its mark, so storing the record again doesn't turn a ruled
    // price into a typed one. A new record is judged by its price alone: blank means by rule.
    if (before.empty() || RecordView<DBLP::Stored>(before)[DBLP::price] != listed[DBLP::price])
        listed.set(DBLP::by_rule, listed.blank(DBLP::price));
}

void follow_price_lists(const Call& call, ConstBytes before, ConstBytes now)
{
    switch (call.owned.archive->code) {
    case DBMG::code:
        // A new article has no earlier prices to compare, so it goes ahead at once; the test for
        // empty must come first, as there would be no record to view.
        if (before.empty()
            || has_other_prices(RecordView<DBMG::Stored>(before), RecordView<DBMG::Stored>(now)))
            follow_article(call, Record<DBMG::Stored>(now), before.empty());
        break;
    case DBLP::code:
        if (!call.by_posting)  // it has seen to those made of this one
            follow_price(call, Record<DBLP::Stored>(now));
        break;
    default:
        break;
    }
}

}
