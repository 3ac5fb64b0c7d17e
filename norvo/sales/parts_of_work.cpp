/*
 * Recognises work ordered at a lump sum, and writes a share of it as a row of quantity 1, with the
 * share as fiscal quantity and the amount as price. A row that an order proposes is turned into
 * such a part only if an earlier part was charged so; otherwise it stays as it is.
 */
#include "norvo/sales/parts_of_work.h"

#include "norvo/sales/goods_by_name.h"
#include "records/DBRM.h"
#include "rules/article_prices.h"
#include "rules/discount.h"
#include "rules/part_of_work.h"

namespace norvo {

using rules::Dec;
using rules::LireEuro;

bool is_lump_sum(RecordView<DBRO::Stored> ordered)
{
    const rules::RowUnit unit = rules::unit_of<rules::CustomerOrders>(ordered);
    return unit.quantity.typed() == Dec(1) && unit.all_pieces() == Dec(1)
        && rules::names_article(ordered[DBRO::article])
        && in_account_currency(ordered[DBRO::price]).sign() > 0 && !is_kept_in_stock(ordered[DBRO::article]);
}

bool is_part_of_work(RecordView<DBRI::Stored> row)
{
    // The unit alone isn't enough: with 1 typed and a fiscal quantity of 1 the row is the whole,
    // not a part.
    return row[DBRI::unit] == rules::part_of_work
        && row[DBRI::quantity].typed() != row[DBRI::fiscal_quantity];
}

LireEuro price_of_rest(RecordView<DBRO::Stored> ordered, const Dec& open, const LireEuro& whole)
{
    const LireEuro rest = amount_of(open, whole);
    const LireEuro corrected = ordered[DBRO::evaded_difference];
    const LireEuro net = ordered[DBRO::net_price];
    if (corrected == LireEuro() || in_account_currency(net).sign() == 0)
        return rest;
    // The correction is in net terms, and is scaled up to those of `whole`. With a whole of 1000,
    // a net price of 800, a correction of 40 and 0.4 open, it is 400 - 1.25 x 40 = 350.
    return sum(rest, -amount_of(share_of_work(whole, net), corrected));
}

Dec share_of_work(const LireEuro& amount, const LireEuro& whole)
{
    // 250 of 1000 is 0.25. The whole must not be zero, as it is the divisor.
    return in_account_currency(amount).over(
        in_account_currency(whole).widened(share_decimals), share_decimals);
}

void make_part_of_work(RecordRef<DBRI::Stored> row, const Dec& share, const LireEuro& amount)
{
    row.set(DBRI::unit, rules::part_of_work)
        .set(DBRI::quantity, rules::RowQuantity(1))
        .set(DBRI::fiscal_quantity, share)
        .set(DBRI::price, amount);
}

bool takes_an_amount(const std::string& discount)
{
    rules::Discount off;
    return rules::read_discount(discount, off).ok() && off.kind == rules::DiscountKind::amount;
}

// Of parts whose movements are consolidated nobody knows it any more: an amount suits them all.
static bool has_part_with_amount(RecordView<DBRO::Stored> ordered)
{
    bool is_on_file = false;
    for (const auto& moved : scan(DBRM::by_order(ordered[DBRO::head], ordered[DBRO::row]))) {
        if (moved[DBRM::unit] == rules::part_of_work)
            return true;
        is_on_file = true;
    }
    return !is_on_file;
}

bool is_charged_by_amounts(RecordView<DBRO::Stored> ordered)
{
    // The lump sum is asked first, which spares other rows the scan of their movements.
    return is_lump_sum(ordered) && has_part_with_amount(ordered);
}

void follow_charged_parts(RecordRef<DBRI::Stored> row, RecordView<DBRO::Stored> ordered)
{
    const Dec open = rules::pieces_of(row);
    // Only what is left of work that has begun: strictly between 0 and 1.
    if (ordered[DBRO::evaded].sign() <= 0 || open.sign() <= 0 || open.compare(1) >= 0
        || !is_charged_by_amounts(ordered))
        return;
    // An amount has to come off the whole before it is shared out. For 1000 less 100 with 0.4
    // open, the part is 360; taken off the part it would be 300. Other discounts stay on the row.
    if (const std::string discount = row[DBRI::discount]; takes_an_amount(discount)) {
        row.set(DBRI::price, rules::discounted_price(row[DBRI::price], discount));
        row.set(DBRI::discount, "");
    }
    make_part_of_work(row, open, price_of_rest(ordered, open, row[DBRI::price]));
}

}
