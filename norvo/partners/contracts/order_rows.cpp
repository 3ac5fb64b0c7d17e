#include "norvo/partners/contracts/order_rows.h"

#include "database/records.h"
#include "norvo/partners/references.h"
#include "records/DBAC.h"
#include "records/DBRQ.h"

namespace norvo::contracts {

std::optional<AgreedPrices> look_up_dbac_prices(const std::string& agreement, const std::string& article)
{
    const auto agreed = find_record(DBAC::by_code(agreement));
    if (!agreed)
        return {};
    const auto row = find_record(DBRQ::by_article(article, agreed[any_card::number]));
    return row ? std::optional(AgreedPrices {row[DBRQ::purchase_price], row[DBRQ::sale_price]})
               : std::nullopt;
}

// An agreement that leaves a price blank says nothing about it.
static rules::LireEuro price_or(const rules::LireEuro& agreed, const rules::LireEuro& otherwise)
{
    return agreed == rules::LireEuro() ? otherwise : agreed;
}

RowPair rows_of_article(RecordView<DBMG::Stored> article, const rules::Dec& quantity, const RowTerms& terms)
{
    const std::string code = article[DBMG::MGCD];
    const auto agreed = [&](const std::string& agreement) {
        return agreement.empty() || !terms.agreed_prices
            ? AgreedPrices()
            : look_up_dbac_prices(agreement, code).value_or(AgreedPrices());
    };
    const AgreedPrices of_supplier = agreed(terms.purchase_agreement);
    const AgreedPrices of_customer
        = terms.sale_agreement == terms.purchase_agreement ? of_supplier : agreed(terms.sale_agreement);
    return {.bought = {.article = code,
                .quantity = quantity,
                .price = price_or(of_supplier.purchase, article[DBMG::purchase_offer]),
                .agreement = terms.purchase_agreement,
                .reference = terms.reference},
        .sold = {.article = code,
            .quantity = quantity,
            .price = price_or(of_customer.sale, article[DBMG::sale_offer]),
            .discount = terms.discount,
            .cost = price_or(of_customer.purchase, article[DBMG::next_price]),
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
        rows = rows_of_article(card, quantity, terms);
        if (const std::string deleted = deletion_in_words(card); journal && !deleted.empty())
            journal->add(deleted);
    } else if (journal) {
        print_kpz_error_line(*journal, card.result, "non ho trovato il codice articolo - " + article);
    }
    return card.result;
}

}
