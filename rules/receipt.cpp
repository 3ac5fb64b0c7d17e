/*
 * Turns a till's rows, in their order, into the goods sold and taken back. crea_mtdata() collects
 * sales and returns, and passes corrections to correct(), which changes or removes what has been
 * collected so far. A subtotal's correction therefore doesn't reach sales that come after it.
 */
#include "rules/receipt.h"

#include <algorithm>

using enum rules::ReceiptRowKind;
using rules::LireEuro;
using rules::ReceiptGoods;
using rules::ReceiptRow;

static bool is_about_subtotal(rules::ReceiptRowKind kind)
{
    return kind == subtotal_discount || kind == subtotal_amount_off || kind == subtotal_surcharge;
}

// Over what was sold, also where goods came back: they are paid for as they were.
static void spread(const LireEuro& amount, ReceiptGoods& goods)
{
    LireEuro subtotal;
    for (const ReceiptRow& row : goods.sold)
        subtotal = sum(subtotal, row.value);
    const rules::Dec percentage = exact_incidence(amount.euro, subtotal.euro);
    LireEuro before;  // the parts of all rows come to the whole, to the cent
    // Each row gets the rounded share of the running total less that of the total before it: 1.00
    // off three rows of 10.00 gives 0.33, 0.34 and 0.33. The running total has to use the values
    // from before the change.
    for (ReceiptRow& row : goods.sold) {
        const LireEuro with_row = sum(before, row.value);
        row.value = sum(row.value, sum(percent(percentage, with_row), -percent(percentage, before)));
        before = with_row;
    }
}

// Of several sales of an article the one that has cost as much.
static auto voided_by(const ReceiptRow& row, std::vector<ReceiptRow>& sold)
{
    const auto exactly = std::ranges::find_if(sold, [&](const ReceiptRow& one) {
        return one.article == row.article && one.value.euro == row.value.euro;
    });
    // Without a sale of the same value it is the first one of the article, or end() if there is
    // none.
    return exactly != sold.end() ? exactly : std::ranges::find(sold, row.article, &ReceiptRow::article);
}

static void correct(const ReceiptRow& row, ReceiptGoods& goods)
{
    // Rows carry their amounts without regard to direction, so whatever isn't a surcharge is
    // turned negative here.
    const LireEuro amount = row.kind == surcharge || row.kind == subtotal_surcharge ? row.value : -row.value;
    if (row.kind == void_of_last) {
        // There is a last sale here and in back() below, because the caller lets these kinds
        // through just when the row before was a sale.
        goods.sold.pop_back();
    } else if (row.kind == void_of_article) {
        if (const auto voided = voided_by(row, goods.sold); voided != goods.sold.end())
            goods.sold.erase(voided);
    } else if (row.kind == discount || row.kind == amount_off || row.kind == surcharge) {
        if (ReceiptRow& last = goods.sold.back(); last.number == row.number - 1)
            last.value = sum(last.value, amount);
    } else if (is_about_subtotal(row.kind)) {
        spread(amount, goods);
    }
}

ReceiptGoods crea_mtdata(std::span<const ReceiptRow> rows)
{
    ReceiptGoods goods;
    rules::ReceiptRowKind before = none;
    for (const ReceiptRow& row : rows) {
        if (row.kind == sale)
            goods.sold.push_back(row);
        else if (row.kind == taken_back)
            goods.taken_back.push_back(row);
        else if (before == sale || is_about_subtotal(row.kind))
            correct(row, goods);
        else if (row.kind == void_of_last && !goods.taken_back.empty())
            goods.taken_back.pop_back();
        // Ignored rows count as well: of two discounts after one sale, the second finds a discount
        // before it and does nothing.
        before = row.kind;
    }
    return goods;
}
