// A sale at the till is invoiced afterwards. Its goods have left already, so the invoice moves none.
#pragma once

#include "database/records.h"
#include "norvo/cards/card_record.h"
#include "norvo/sales/document.h"
#include "records/DBMG.h"
#include "records/DBSN.h"
#include "rules/receipt.h"

namespace norvo {

struct ReceiptName {
    DayNumber date = 0;
    int number = 0;  // or the till's next of that day
    int till = 0;
};

// The article that the till knows by this code; of an associated one its master, who has stock and price.
Found<DBMG::Stored> article_of_till(std::string_view code);
Result read_receipt(RecordView<DBSN::Stored> receipt, rules::ReceiptGoods& goods);
rules::ReceiptGoods goods_on(Card& receipt);  // which needn't be stored

struct ArticleSold {
    Filed<DBMG::Stored> article;
    rules::Dec quantity;
    rules::LireEuro value;  // with its VAT
};

// Without those that aren't on file. A kit gives what it is made of, each part with its share of what was
// paid.
Result articles_on(
    std::span<const rules::ReceiptRow> rows, DayNumber day, std::vector<ArticleSold>& articles);
// Without VAT, and with as many decimals as it takes to give back what was paid. An invoice reckons its VAT
// on all goods of a rate together: the cents follow what was paid for those before.
rules::LireEuro price_on_receipt(
    const ArticleSold& sold, const rules::Dec& vat_rate, const rules::LireEuro& paid_before = {});

bool names_receipt(RecordView<DBRI::Stored> row);
// The stored invoice that has its goods already, as "12 del 31/03/2026 a Hotel Bellavista"; empty: none.
std::string invoice_of_receipt(const ReceiptName& name);
// Adds a row that names the receipt and one for each article sold, at its price without VAT. A refusal
// changes nothing.
Result fattura_da_scontrino(Trade& document, const ReceiptName& name);

}
