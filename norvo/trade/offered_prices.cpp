/*
 * Looks up what the customer of a card was last quoted for a row's article, and words it in
 * Italian when the row differs from it. A change of party or day makes in_words read the quotes
 * again, sort them by date and keep, for each article, the rows of its latest quote by their
 * pieces. Other calls only search those kept offers, choose the one that suits the row's quantity
 * and compare its terms with the row's.
 */
#include "norvo/trade/offered_prices.h"

#include "common/quotes.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/letter.h"
#include "rules/evasion.h"
#include "rules/vat.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace norvo {

static constexpr int half_a_year = 183;

// What is accepted in time is often delivered after the quote's last day.
static bool holds_on(RecordView<DBOF::Stored> quote, DayNumber day)
{
    // A quote of day 1000 that is valid until 1030 holds until 1030, but until 1183 once it is
    // accepted. Without a last day it holds until 1183, accepted or not.
    const int made = quote[DBOF::date], until = quote[DBOF::valid_until], usual = made + half_a_year;
    const bool is_accepted = quote[DBOF::state] == lofs::accepted;
    const int last = until == 0 ? usual : is_accepted ? std::max(until, usual) : until;
    return quote[DBOF::state] != lofs::refused && made <= day && day <= last;
}

std::string OfferedPrices::in_words(TradeHead head, TradeRow row)
{
    const std::string party = head[&OfHead::party];
    const DayNumber day = head[&OfHead::date];
    if (party.empty())
        return {};
    // Only party and day decide whether the quotes are read again, so a call for each row of the
    // same card costs one lookup.
    if (const std::pair wanted(party, day); known != wanted) {
        known = wanted;
        offers.clear();
        std::vector<Record<DBOF::Stored>> quotes;
        const std::string name = head[head.roles.address.name], vat_number = head[&OfHead::vat_number];
        database::will_scan(DBOF::by_name(name));
        for (const auto& quote : scan(DBOF::by_party(party)))
            if (holds_on(quote, day))
                quotes.push_back(quote);
        // He may have been no customer yet. Another firm of his name has its own VAT number.
        const auto may_be_his = [&](RecordView<DBOF::Stored> quote) {
            // A number is compared from its end: IT01234567890 in the quote matches 01234567890 in
            // the head. An empty number in the head matches as well, since every text ends with an
            // empty one.
            return quote.blank(DBOF::party) && !quote.blank(DBOF::name)
                && (quote.blank(DBOF::vat_number)
                    || std::string(quote[DBOF::vat_number]).ends_with(vat_number));
        };
        for (const auto& quote : scan(DBOF::by_name(name)))
            if (may_be_his(quote) && holds_on(quote, day))
                quotes.push_back(quote);
        // The oldest come first, because the loop below lets each later quote displace what an
        // earlier one offered.
        std::ranges::stable_sort(
            quotes, {}, [](const auto& quote) -> DayNumber { return quote[DBOF::date]; });
        for (const auto& quote : quotes)
            database::will_scan(DBRY::by_head(quote[DBOF::internal_number]));
        for (const auto& quote : quotes)
            for (const auto& offered : scan(DBRY::by_head(quote[DBOF::internal_number])))
                if (const std::string article = offered[DBRY::article]; rules::names_article(article)) {
                    // Rows of an earlier quote go as soon as a later one names the article, so
                    // prices of two quotes never stand side by side. Two rows of one quote with
                    // equal pieces leave the last of them.
                    auto& rows = offers[article];
                    if (!rows.empty()
                        && rows.begin()->second.quote[DBOF::internal_number] != quote[DBOF::internal_number])
                        rows.clear();
                    const rules::RowUnit unit {offered[DBRY::quantity], offered[DBRY::fiscal_quantity]};
                    rows.insert_or_assign(unit.all_pieces(), Offer {quote, offered});
                }
    }
    const auto offer = offers.find(row[&OfRow::article]);
    if (offer == offers.end())
        return {};
    // 100 pieces may have one price and 500 another: that of the most that are reached, or else of the least.
    const auto& rows = offer->second;
    // With offers for 100 and 500 pieces, a row of 300 finds 500 beyond it and steps back to 100.
    // A row of 50 finds 100 at the beginning and stays there, as nothing precedes it.
    const auto beyond = rows.upper_bound(pieces_of(row));
    const auto& [quote, offered] = (beyond == rows.begin() ? beyond : std::prev(beyond))->second;
    const std::string discount = offered[DBRY::discount], unit = offered[DBRY::unit];
    const std::string whole_discount = quote[DBOF::discount];
    const bool has_its_price
        = in_account_currency(offered[DBRY::price]) == in_account_currency(row[&OfRow::price])
        && discount == std::string(row[&OfRow::discount]) && unit == std::string(row[&OfRow::unit])
        && (whole_discount.empty() || whole_discount == head[&OfHead::discount]);
    // As the person types it into the row. A kit that comes in its parts has no VAT there, only in its quote.
    const rules::Dec vat_rate
        = row[&OfRow::vat_code].empty() ? offered[DBRY::vat_rate] : row[&OfRow::vat_rate];
    const bool has_vat = is_on(program_option::row_prices_with_vat) && vat_rate.sign() > 0;
    rules::LireEuro price = offered[DBRY::price];
    if (has_vat)
        price = rules::vat_of_price(price, vat_rate, rules::PriceVat::with_price);
    // Prices of different currencies aren't compared: the answer is empty then, too.
    return has_its_price || quote[DBOF::currency] != head[&OfHead::currency]
        ? ""
        : "offerto a " + in_account_currency(rounded(price, rules::Figure::unit_price)).text()
            + (unit == std::string(row[&OfRow::unit]) ? "" : " " + unit) + (has_vat ? " con IVA" : "")
            + (discount.empty() ? "" : ", sconto " + discount_in_words(discount))
            + (whole_discount.empty() ? "" : ", sconto sul totale " + discount_in_words(whole_discount))
            + ", preventivo " + std::to_string(quote[DBOF::number]) + " del "
            + day_in_words(quote[DBOF::date]);
}

}
