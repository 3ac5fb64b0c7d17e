/*
 * Works out values for trade rows and heads: titles of deposits, units, articles, lots and
 * countries. The column templates of the header pass fields of a record to these functions and
 * write what they return. Units come from what the run has gathered out of the articles before;
 * countries are looked up once and kept in the run; destinations are left there for a later table.
 */
#include "norvo/exchange/books/trade_columns.h"

#include "kt4/base/text.h"
#include "norvo/exchange/books/country_numbers.h"
#include "norvo/session/session.h"
#include "norvo/trade/lots.h"
#include "records/DBCF.h"
#include "records/DBML.h"
#include "records/TBMA.h"
#include "rules/evasion.h"
#include "rules/nations.h"

#include <algorithm>

namespace norvo::books {

std::string deposit_title(std::string_view warehouse, std::string_view deposit, std::string_view otherwise)
{
    if (warehouse.empty() || deposit.empty())
        return std::string(otherwise);
    std::string title(warehouse);
    // Without the blanks, "1" with "11" and "11" with "1" would both become "111".
    title.resize(TBMA::MACD.length, ' ');
    return title += deposit;
}

std::string unit_in_row(Export& run, std::string_view article, std::string_view unit)
{
    if (rules::is_description(article))
        return "PZ";
    // Articles are gathered under the owner of their file, which may not be the company at work.
    const auto& articles = run.gathered.article_units[run.owner_of(DBMG::code)];
    const auto found = articles.find(std::string(article));
    const ArticleUnits* const known = found == articles.end() ? nullptr : found->second;
    if (unit.empty())
        return known ? known->first : "PZ";
    std::string own = to_capitals(unit);
    // With KG and CF on the article, "cf" becomes CF and "LT" becomes KG. An unknown article, or
    // one that allows any unit, keeps LT.
    return !known || known->any_in_rows || own == known->first || own == known->second ? own : known->first;
}

std::string_view article_in_row(std::string_view article)
{
    return rules::is_description(article) ? "#" : article;
}

LotsOfMovement::LotsOfMovement(Export& run, std::int32_t movement)
    : movement(movement)
{
    if (movement != 0 && numinfile_from_status(DBML::code) > 0)
        lots = run.all(DBRT::by_movement(movement));
    // Erasing keeps the order, which the binary search in `of_row` relies on.
    std::erase_if(lots, [](const auto& lot) { return stays_on_hand(lot); });
}

std::span<const Filed<DBRT::Stored>> LotsOfMovement::of_row(int place) const
{
    const auto row_of
        = [](const auto& lot) { return std::pair(lot[DBRT::movement], lot[DBRT::movement_row]); };
    // The result points into `lots`, so it lasts only as long as this object. A row without lots
    // gives an empty span.
    const auto found = std::ranges::equal_range(lots, std::pair(movement, place), {}, row_of);
    return {found.begin(), found.end()};
}

std::int32_t nation_of(Export& run, std::string_view party)
{
    const auto [known, is_new]
        = run.gathered.nations.try_emplace(key_of(std::to_string(run.owner_of(DBCF::code)), party));
    // The card is read for the first row of a party only; later ones find the number under the
    // same key.
    if (is_new)
        known->second = convert_nazione(
            rules::place_in_earlier_list(run.find(DBCF::by_code(to_utf8(party)))[DBCF::CFNA]));
    return known->second;
}

void gather_destination(Export& run, std::string_view party, std::string_view destination)
{
    const int owner = run.owner_of(DBCF::code);
    // A destination equal to the party is no other customer. The key holds both codes and the
    // owner, so one pair under two owners stays two addresses.
    if (!destination.empty() && destination != party)
        run.gathered.addresses.add_new(key_of(party, destination, std::to_string(owner)),
            {std::string(party), std::string(destination), Address::Kind::another_customer, owner});
}

}
