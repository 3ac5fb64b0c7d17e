/*
 * Shows, takes and stores the price of one article in one price list at a time. Prices that are
 * typed, or copied from the original of a copy, wait in a map by list number until the card is
 * saved, so changing the list loses none of them. load() must have run on the original before a
 * copy is begun, because it remembers which article that was. write() then brings the map into the
 * archive.
 */
#include "norvo/warehouse/article_list_price.h"

#include "common/quotes.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/card.h"
#include "norvo/prints/job.h"
#include "norvo/prints/panel.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "panels/LSAT.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/TBVA.h"

namespace norvo {

using namespace DBMG::SELL;

namespace {

class ListChoice final : public Panel<LSAT::Options> {
public:
    explicit ListChoice(std::int32_t shown)
    {
        // The lists are read here and not in start(), so that is_empty() can answer before the
        // panel opens. Both vectors have the same order, and place counts from 1: with lists 2, 5
        // and 9 and 5 shown, it is 2. A list that isn't found leaves the first one chosen.
        for (const auto& list : scan(DBLI::by_number())) {
            numbers.push_back(list[DBLI::LINR]);
            names.push_back(std::to_string(numbers.back()) + " · " + list[DBLI::description]);
            if (numbers.back() == shown)
                place = static_cast<int>(numbers.size());
        }
    }
    bool is_empty() const { return numbers.empty(); }
    std::int32_t chosen() const { return numbers.at(options.list - 1); }

private:
    void start() override
    {
        offer(options.list, names);
        options.list = place;
    }

    std::vector<std::int32_t> numbers;
    std::vector<std::string> names;
    int place = 1;
};

}

void ArticleListPrice::add_rules(Rules& r)
{
    r.changed(MGPX, [this](CardLogic&) {
        // The whole entry is replaced, which also takes away the mark of the original, so
        // left_behind() no longer names this list.
        typed[card[MGLN]] = {currency, card[MGPX]};
        return 0;
    });
}

void ArticleListPrice::upd_listinos_in_fmg(std::int32_t number)
{
    const auto list = find_record(DBLI::by_number(number));
    const auto given = typed.find(number);
    card.set(MGLN, list[DBLI::LINR]);
    card.set(MGLD, list[DBLI::description]);
    // The rule for a typed price reads this currency and the list number on the card, so both have
    // to belong to the price that is shown. A price that waits in the map keeps the currency it
    // was typed in.
    currency = given == typed.end() ? list[DBLI::currency] : given->second.currency;
    card.set(MGVL, currency.empty() ? "" : find_record(TBVA::by_code(currency))[TBVA::symbol]);
    rules::LireEuro price;
    // First what waits in the map, then what the archive gives for today. Without a list the price
    // stays empty and its field is closed.
    if (given != typed.end())
        price = given->second.price;
    else if (list)
        price = listed_price(find_record(DBLP::by_list(number, card.card->id())),
            RecordView<DBMG::Stored>(card.card->bytes()), today());
    card.set(MGPX, price);
    card.allow({MGPX}, list.result.ok());
}

// A price that was typed for the copied card goes before. Those that follow from others do so by themselves.
void ArticleListPrice::take_prices_of(std::int32_t number)
{
    const auto article = record_by_id<DBMG::Stored>(number);
    // Kept so that left_behind() can tell whether the copy costs something else.
    of_original = sale_price(article, today());
    const rules::ListedArticle listed = listed_article(article);
    for (const auto& list : scan(DBLI::by_number()))
        if (const std::int32_t own = list[DBLI::LINR]; listed.is_typed(own))
            typed.try_emplace(own, list[DBLI::currency], listed.price(own)[DBLP::price], true);
}

std::string ArticleListPrice::left_behind() const
{
    std::string numbers;
    // If the original costs 10.00 and the copy 12.00, the lists whose prices were copied are
    // named. At 10.00 none is, nor is a list whose price was typed anew.
    for (const auto& [number, price] : typed)
        if (price.is_of_original && card[DBMG::sale_price] != of_original)
            add_to_list(numbers, std::to_string(number));
    return numbers.empty() ? "" : MGetString(text_id::VLde, {numbers});
}

void ArticleListPrice::load()
{
    // A copy keeps the map and the number of the article shown before it; another card starts with
    // an empty map and becomes the next possible original.
    if (card.copied) {
        take_prices_of(shown);
    } else {
        typed.clear();
        shown = card.card->id();
    }
    upd_listinos_in_fmg(company_status()[SYST::till_price_list]);
}

void ArticleListPrice::open_lisat()
{
    ListChoice choice(card[MGLN]);
    if (choice.is_empty())
        return say_outcome("Non c'è ancora nessun listino.");
    if (!choice.ask())
        return;
    upd_listinos_in_fmg(choice.chosen());
    card.holder->go_to(MGPX);
    // The status is read before the choice is set in it, or the reading would put the old list
    // back. If it fails, nothing is written, but the choice is set here all the same.
    Result kept = ZRTUpdate_Local_Systatus(zrt_udp.status);
    company_status().set(SYST::till_price_list, choice.chosen());
    if (kept.ok())
        kept = ZRTWrite_Systatus(zrt_udp.status);
    ignore(tell_failure(kept, "Le prossime schede non mostreranno questo listino."), "it has been told");
}

// An article that was made after the list has no price in it yet. The list may have another currency by now,
// or be gone with its prices.
Result ArticleListPrice::write(std::int32_t number, const Typed& given)
{
    const auto list = find_record(DBLI::by_number(number));
    // A list that is gone is no failure, and its price is dropped; an error in reading stops the
    // save.
    if (!list)
        return list.missing() ? Result(0) : list.result;
    auto price = find_record(DBLP::by_list(number, card.card->id()));
    if (price.failed())
        return price.result;
    // A new price needs its two keys, list and article, before it is stored. The card must have
    // its id by then.
    if (price.missing())
        price.set(DBLP::price_list, number).set(DBLP::article, card.card->id());
    const std::string now = list[DBLI::currency];
    // The price is stored in the currency that the list has now, and exchanged first if it was
    // typed in another.
    price.set(DBLP::currency, now);
    take_typed_price(price,
        now == given.currency ? given.price
                              : exchanged(given.price, exchange_rates(given.currency), exchange_rates(now),
                                  rules::Figure::unit_price));
    return store_record(price, price ? price.id : 0);
}

Result ArticleListPrice::write()
{
    // The first failure ends the loop, and the lists behind it aren't written.
    for (const auto& [number, given] : typed)
        if (const Result written = write(number, given); !written.ok())
            return written;
    return 0;
}

}
