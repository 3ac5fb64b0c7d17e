/*
 * Works out an article's price in a list that is made of another price, both for now and for the
 * day its next price comes. in_list() takes the stored price unless the row follows the rule;
 * by_rule() then fetches the origin, which may send it back into in_list() for another list, and
 * hands it to PriceVariation. Where the rule gives nothing, the stored price stands.
 */
#include "rules/price_lists.h"

#include "rules/exchange_rates.h"
#include "rules/price_variation.h"
#include "rules/stock.h"
#include "rules/stock_value.h"

#include <algorithm>

namespace rules {

static bool is_blank(const LireEuro& price)
{
    return in_account_currency(price).sign() == 0;
}

bool ListedPrice::has(const LireEuro& price) const
{
    const Dec own = in_account_currency(price);
    return own == in_account_currency(now) || own == in_account_currency(next);
}

LireEuro ListedPrice::on(DayNumber day, RecordView<DBMG::Stored> article) const
{
    return next_price_has_come(article, day) ? next : now;
}

static LireEuro rates_of(RecordView<DBLI::Stored> list)
{
    return is_foreign(list[DBLI::currency]) ? LireEuro {list[DBLI::lire_rate], list[DBLI::exchange_rate]}
                                            : LireEuro();
}

static bool lacks_rate(RecordView<DBLI::Stored> list)
{
    // Looks at the rate's half in the account currency; a list in that currency needs no rate.
    return is_foreign(list[DBLI::currency]) && is_blank(rates_of(list));
}

bool has_next_price(RecordView<DBMG::Stored> article)
{
    // Both the price and its day must be there; one without the other counts as no next price.
    return !article.blank(DBMG::next_price) && !article.blank(DBMG::next_price_from);
}

bool next_price_has_come(RecordView<DBMG::Stored> article, DayNumber day)
{
    return has_next_price(article) && article[DBMG::next_price_from] <= day;
}

static ListedPrice own_price(RecordView<DBMG::Stored> article, ListMadeOf made_of)
{
    const LireEuro now = made_of == ListMadeOf::catalogue ? article[DBMG::catalogue_price]
        : made_of == ListMadeOf::purchase                 ? supplier_price(article)
                                                          : article[DBMG::sale_price];
    // Just the sale price has a successor; for the other origins now and next are the same.
    return {now, made_of == ListMadeOf::sale && has_next_price(article) ? article[DBMG::next_price] : now};
}

std::optional<ListedPrice> ListedArticle::by_rule(std::int32_t number, Lists waiting) const
{
    const Record<DBLI::Stored> made = list(number);
    const auto made_of = static_cast<ListMadeOf>(made[DBLI::LITR]);
    PriceVariation variation {.step = {Dec(made[DBLI::lire_step]), made[DBLI::euro_step]},
        .rounding = made[DBLI::rounding] == DBLI::down ? Rounding::cut : Rounding::up,
        .units = {article[DBMG::unit], article[DBMG::second_unit], article[DBMG::conversion]}};
    // A list that doesn't exist comes back blank and ends here too, as made of nothing.
    // read_markup() also fills variation.change, which the calculation below needs.
    if (made_of == ListMadeOf::nothing || !is_normal_article(article) || lacks_rate(made)
        || !read_markup(made[DBLI::LISC], variation.change).ok())
        return {};
    // The vector is this call's own copy, passed down to stop circles. If list 1 is made of 2 and
    // 2 of 1, asking for 1 reaches 2 with {1, 2} waiting; 2 then finds 1 among them, gives
    // nothing, and its stored price is used.
    waiting.push_back(number);
    ListedPrice origin;
    std::string from;
    if (made_of == ListMadeOf::another_list) {
        const Record<DBLI::Stored> other = list(made[DBLI::LILR]);
        if (std::ranges::count(waiting, made[DBLI::LILR]) > 0 || other.blank(DBLI::LINR) || lacks_rate(other))
            return {};
        from = other[DBLI::currency];
        origin = in_list(made[DBLI::LILR], waiting);
        // Between lists of different currencies the other list's rate is taken out here, and this
        // list's own is applied in the variation, after the markup. With the same currency neither
        // is touched.
        if (from != made[DBLI::currency])
            for (LireEuro* const price : {&origin.now, &origin.next})
                *price = exchanged(*price, rates_of(other), {}, Figure::unit_price);
    } else {
        origin = own_price(article, made_of);
    }
    if (is_foreign(made[DBLI::currency]) && from != made[DBLI::currency])
        variation.rate = {made[DBLI::lire_rate], made[DBLI::exchange_rate]};
    return ListedPrice {variation.calcola_prezzo(origin.now), variation.calcola_prezzo(origin.next)};
}

ListedPrice ListedArticle::in_list(std::int32_t number, const Lists& waiting) const
{
    const Record<DBLP::Stored> listed = price(number);
    const auto made = listed[DBLP::by_rule] ? by_rule(number, waiting) : std::nullopt;
    return made.value_or(ListedPrice {listed[DBLP::price], listed[DBLP::price]});
}

bool ListedArticle::is_typed(std::int32_t number) const
{
    const Record<DBLP::Stored> listed = price(number);
    return !listed[DBLP::by_rule] && !listed.blank(DBLP::price);
}

std::vector<std::int32_t> lists_made_of(
    const std::map<std::int32_t, Record<DBLI::Stored>>& lists, std::int32_t first)
{
    std::vector<std::int32_t> made {first};
    // The vector grows while it is walked, hence the index: push_back() may invalidate iterators.
    // With 2 made of 1 and 3 made of 2, starting at 1 gives 1, 2, 3; the count keeps a circle from
    // going on for ever.
    for (std::size_t i = 0; i < made.size(); ++i)
        for (const auto& [number, list] : lists)
            if (static_cast<ListMadeOf>(list[DBLI::LITR]) == ListMadeOf::another_list
                && list[DBLI::LILR] == made[i] && std::ranges::count(made, number) == 0)
                made.push_back(number);
    return made;
}

}
