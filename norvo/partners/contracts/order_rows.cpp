/*
 * Turns an article, a quantity and the terms of a contract into two rows, one for the supplier and
 * one for the customer. fill_one_row_or_and_aq finds the article's card and passes it to
 * rows_of_article, which asks look_up_dbac_prices for each side and falls back on the prices of
 * the card. Nothing is written to the database here: the caller gets the rows and the result of
 * the search.
 */
#include "norvo/partners/contracts/order_rows.h"

#include "database/records.h"
#include "norvo/partners/references.h"
#include "records/DBAC.h"
#include "records/DBRQ.h"
#include "rules/article_prices.h"

namespace norvo::contracts {

std::optional<AgreedPrices> look_up_dbac_prices(const std::string& agreement, const std::string& article)
{
    const auto agreed = find_record(DBAC::by_code(agreement));
    if (!agreed)
        return {};
    // The rows of an agreement are found by the number of its card, not by its code, so the card
    // has to be read first.
    const auto row = find_record(DBRQ::by_article(article, agreed[any_card::number]));
    if (!row)
        return {};
    return AgreedPrices {
        .purchase = rules::discounted_price(row[DBRQ::purchase_price], row[DBRQ::purchase_discount]),
        .sale = row[DBRQ::sale_price],
        .sale_discount = row[DBRQ::sale_discount]};
}

RowPair rows_of_article(RecordView<DBMG::Stored> article, const rules::Dec& quantity, const RowTerms& terms)
{
    const std::string code = article[DBMG::MGCD];
    // Also a price of 0 is agreed: the contract includes what has it.
    const auto agreed = [&](const std::string& agreement) {
        return agreement.empty() || !terms.agreed_prices ? std::nullopt
                                                         : look_up_dbac_prices(agreement, code);
    };
    // Kept apart from of_customer because the sold row must also say whether its price was agreed,
    // which a price of 0 couldn't show.
    const auto agreed_with_customer = agreed(terms.sale_agreement);
    const AgreedPrices of_supplier
        = agreed(terms.purchase_agreement).value_or(AgreedPrices {article[DBMG::purchase_offer], {}, {}});
    const AgreedPrices of_customer = agreed_with_customer.value_or(
        AgreedPrices {article[DBMG::next_price], article[DBMG::sale_offer], {}});
    // The sides are priced apart: with an agreement for the sale only, the supplier's price is the
    // card's purchase_offer, while sale price and cost are the agreement's.
    return {.bought = {.article = code,
                .quantity = quantity,
                .price = of_supplier.purchase,
                .agreement = terms.purchase_agreement,
                .reference = terms.reference},
        .sold = {.article = code,
            .quantity = quantity,
            .price = of_customer.sale,
            .has_agreed_price = agreed_with_customer.has_value(),
            .discount = terms.discount.empty() ? of_customer.sale_discount : terms.discount,
            .cost = of_customer.purchase,
            .purchase_price = article[DBMG::supplier[0]][DBMG::Supplier::price],
            .agreement = terms.sale_agreement,
            .agent = terms.agent,
            .reference = terms.reference}};
}

Result fill_one_row_or_and_aq(const std::string& article, const rules::Dec& quantity, const RowTerms& terms,
    RowPair& rows, PartnerJournal* journal)
{
    const auto card = find_record(DBMG::by_code(article));
    if (card) {
        // A deleted article still fills the rows and counts as found; only the journal tells of
        // it.
        rows = rows_of_article(card, quantity, terms);
        if (const std::string deleted = deletion_in_words(card); journal && !deleted.empty())
            journal->add(deleted);
    } else if (journal) {
        print_kpz_error_line(*journal, card.result, "non ho trovato il codice articolo - " + article);
    }
    return card.result;
}

}
