// The prices on the card of a normal article: whichever is typed, those after it follow.
#pragma once

#include "records/DBMG.h"
#include "rules/article_prices.h"

#include <optional>
#include <string_view>

namespace norvo {

class CardLogic;
class Rules;

class ArticlePricing {
public:
    explicit ArticlePricing(CardLogic& card)
        : card(card)
    {
    }

    void add_rules(Rules& r);
    std::int32_t reprice(rules::PricesFrom first);  // 0, or why the mark-up gives no price

private:
    std::int32_t reprice(
        rules::PricesFrom first, const rules::LireEuro& follows);  // the sale price that does
    std::int32_t take_sale_price();
    std::int32_t take_price_with_vat(const rules::LireEuro& typed);
    std::int32_t take_vat_code();
    std::int32_t take_catalogue_price();
    std::int32_t take_markup();
    void leave_originals_offers();

    CardLogic& card;
    rules::LireEuro by_rule;         // what the other prices have made of the sale price
    bool is_typed = false;           // that price, since the card is open
    rules::LireEuro typed_with_vat;  // 0 where it was typed without VAT
    rules::LireEuro made_with_vat;   // of that one
    // What a copy costs until it has a price of its own.
    std::optional<rules::LireEuro> of_original;
};

// Once the next price has come, the card shows it as its price. The archive keeps the one before, too, for
// documents of earlier days.
class PriceOfToday {
public:
    void show(CardLogic& card);  // not to who may not change prices, nor in a card that isn't stored
    void take(RecordRef<DBMG::Stored> article);               // the same for who writes it without its card
    void keep_former(RecordRef<DBMG::Stored> article) const;  // unless another price was typed

private:
    std::optional<Record<DBMG::Stored>> former;  // the article as it is stored, while the card shows another
};

// Of a stored article: that price is made anew, and those after it. A sale price that didn't follow from the
// others `before` stays, and a mark-up that gives no price leaves all.
Result calc_all_prices_file(
    RecordRef<DBMG::Stored> article, RecordView<DBMG::Stored> before, rules::PricesFrom first);
void SetMgp_ivainc_file(RecordRef<DBMG::Stored> article);  // the price with VAT alone

// What the other prices of the article make of its sale price; 0 where they make none.
rules::LireEuro sale_price_by_rule(RecordView<DBMG::Stored> article);

// The catalogue price that is meant by one that was typed: some companies type them with VAT.
rules::LireEuro typed_catalogue_price(const rules::LireEuro& typed, std::string_view vat_code);

}
