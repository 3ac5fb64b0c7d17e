/*
 * Fits the general list of records to articles by handing it functions for the stock column, the
 * full name, the tone of a row, the price of today and the code that is searched. They work on the
 * bytes of one record and keep nothing between calls.
 */
#include "norvo/warehouse/article_list.h"

#include "kt4/base/text.h"
#include "norvo/cards/list_logic.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/sale_prices.h"
#include "rules/article_code.h"
#include "rules/long_name.h"
#include "rules/stock.h"

namespace norvo {

using namespace DBMG;

static std::string on_hand(ConstBytes record)
{
    constexpr Kt2DisplayItem width = 20;
    const RecordView<Stored> article(record);
    // An empty cell means that no stock is kept; an article that has run out shows its zero.
    if (!rules::is_normal_article(article) || !article[kept_in_stock])
        return {};
    std::array<std::byte, committed.length> quantity;
    giacenza(rules::stock_on_hand(article)).store(quantity);
    const Kt2DisplayItem shown = width | display::separators | display::no_last_zeros | display::show_zero;
    return std::string(trim(to_display(quantity, item_type::fixed, shown)));
}

std::string end_of_name(RecordView<Stored> article)
{
    const std::string_view name = article.characters(description),
                           more = article.characters(long_description);
    // A long description that begins with the first word of the name is taken as a second full
    // name, not as its end: "Barolo" and "Barolo DOCG 2016" give nothing here. An empty name gives
    // nothing either, since any text starts with an empty word.
    const bool repeats_name = more.starts_with(name.substr(0, name.find(' ')));  // as in catalogues
    return repeats_name || !rules::goes_on(name, description.length, more) ? "" : article[long_description];
}

std::string whole_name(RecordView<Stored> article)
{
    const std::string end = end_of_name(article);
    return article[description] + (end.empty() ? "" : ' ' + end);
}

static RowTone tone_of(ConstBytes record)
{
    const RecordView<Stored> article(record);
    // Obsolete goes before the trend, so such an article is grey whatever its price did.
    if (article[obsolete])
        return RowTone::greyed;
    const std::int32_t trend = article[price_trend];
    return trend > 0 ? RowTone::alarming : trend < 0 ? RowTone::good : RowTone::plain;
}

static std::string searched_code(int key, std::string typed)
{
    // Codes are stored as EAN-13 under this option, so a typed number must take that form to be
    // found. The length is checked before the text goes into the fixed array. What isn't a number
    // is searched as it was typed.
    if (key != by_code.number || !company_status()[SYST::article_code_is_ean13] || typed.size() > MGCD.length)
        return typed;
    std::array<char, MGCD.length> code;
    stored::put_text(std::as_writable_bytes(std::span(code)), typed);
    return normalcode_if_is_number(code) < 0 ? typed : stored::text(std::as_bytes(std::span(code)));
}

void articles_list(ListLogic& list)
{
    list.columns = {{"Giacenza", 12, on_hand, true}};
    list.shown = [](ConstBytes article, Code field) {
        return field == description.id ? whole_name(RecordView<Stored>(article)) : "";
    };
    list.tone = tone_of;
    // This changes the bytes of the row that it is given, so that they hold the price of today.
    list.as_of_today
        = [](std::span<std::byte> article) { take_next_price(RecordRef<Stored>(article), today()); };
    list.first_key
        = [] { return is_on(program_option::reseller) ? by_alternative_code.number : by_code.number; };
    list.searched = searched_code;
    list.none_called = "Nessun articolo";
}

}
