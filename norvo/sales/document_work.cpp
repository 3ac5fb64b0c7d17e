// What a document leaves open of its orders: work that it charges in part, or rolls that were shorter.
#include "norvo/sales/document_logic.h"

#include "database/records.h"
#include "norvo/sales/parts_of_work.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/rolls_of_order.h"
#include "norvo/trade/trade_rows.h"
#include "rules/article_prices.h"
#include "rules/bounds.h"
#include "rules/evasion.h"

#include <tuple>

namespace norvo {

using rules::Dec;
using rules::LireEuro;

// Matches by content and not by place, so a row that only moved raises no question, and neither
// does a change of its discount alone.
static bool was_saved_so(const Document& stored, const Row& row)
{
    const auto charged = [](const auto& one) {
        return std::tuple(one[DBRI::order], one[DBRI::order_row], one[DBRI::price],
            one[DBRI::quantity].typed(), one[DBRI::fiscal_quantity]);
    };
    return std::ranges::any_of(
        stored.rows, [&](const auto& before) { return charged(before) == charged(row); });
}

static bool is_all(
    RecordView<DBRI::Stored> work, const LireEuro& rest, const LireEuro& amount, GivenAnswers& answers)
{
    const std::string question = std::string(work[DBRI::description]) + ": restano da fatturare "
        + figure_in_words(in_account_currency(rest)) + ", e qui sono "
        + figure_in_words(in_account_currency(amount))
        + ". È tutto, o una parte? Se è una parte, il resto rimane nell'ordine.";
    return answers.agrees(
        work[DBRI::order], question, [&] { return agreed(question, "È &tutto", "È una &parte"); });
}

// Whoever types another amount in place of the agreed one charges a part of the work, or has agreed on less.
std::int32_t DocumentCard::ask_about_parts_of_work()
{
    if (!window || unattended() || is_settled() || !delivers_orders(head))
        return 0;
    take_from_forms();
    for (Row& row : rows())
        if (has_ordered_goods(row) && !was_saved_so(stored, row))
            charge_part(row);
    return 0;
}

void DocumentCard::charge_part(Row& row)
{
    const auto ordered = ordered_row(row);
    if (!ordered || ordered[DBRO::article] != row[DBRI::article] || !is_lump_sum(ordered))
        return;
    const auto charged = row.record<DBRI::Stored>();
    // The row's own pieces are added back, so that open is what the row could take at most. With
    // 0.4 charged earlier, a row of 0.6 leaves nothing open, and 0 + 0.6 makes it the rest.
    const Dec open = still_open(ordered) + rules::pieces_of(charged);
    const bool is_rest = rules::pieces_of(charged) == open;
    if (!is_rest && !is_part_of_work(charged))
        return;  // half of it, say
    const auto order = find_record(DBOR::by_internal_number(row[DBRI::order]));
    auto [whole, discount] = terms_in_document(ordered, order, trade.head);
    LireEuro amount = row[DBRI::quantity].at(row[DBRI::price]);
    const LireEuro agreed = rules::discounted_price(whole, discount);
    // The amount is still without its discount here, while the agreed price has its own taken off.
    // A row at the full price with a larger discount therefore ends here and isn't taken for a
    // part.
    if (is_rest && !exceeds(price_of_rest(ordered, open, agreed), amount))
        return;  // another discount, at most
    // Both sides must be compared alike: net with net here, or else both before a discount that
    // applies to either. Of 1000 less 10%, 450 typed without discount is 450 of 900, a share of
    // 0.5; with the 10% kept it is 450 of 1000, or 0.45.
    const bool is_net = row.blank(DBRI::discount) || takes_an_amount(discount);
    if (is_net) {
        whole = agreed;
        amount = rules::discounted_price(amount, std::string(row[DBRI::discount]));
    }
    const LireEuro rest = price_of_rest(ordered, open, whole);
    const bool is_less = in_account_currency(amount).sign() > 0 && exceeds(rest, amount);
    // Only a row that takes the whole rest for less money needs the question. One that is a part
    // already goes on, to have its share worked out anew from the amount.
    if (is_rest && (!is_less || is_all(charged, rest, amount, answers)))
        return;
    start_ways_back();
    // The closure holds the row by reference and its earlier content as a record of its own, so it
    // may run only while that row is still in its place.
    ways_back.push_back([this, &row, before = Record<DBRI::Stored>(rows().stored(row))] {
        row.assign(before.bytes());
        show_row(row);
    });
    // A lesser amount must leave at least the smallest share open, or rounding could close the
    // order. At four decimals, 999.99 of 1000 would round to 1, and is held at 0.9999.
    const Dec most = open - Dec(1, share_decimals);
    RecordRef<DBRI::Stored> part(trade_row(row).bytes);
    make_part_of_work(part, is_less ? lesser(share_of_work(amount, whole), most) : open, amount);
    // The amount is net by now, and a discount left on the row would be taken off twice.
    if (is_net)
        part.set(DBRI::discount, "");
    scrivo_rigastato(trade, trade_row(row));
    show_row(row);
}

std::int32_t DocumentCard::ask_about_last_rolls()
{
    // The qualified name is needed, since the plain one would find this member and not the free
    // function.
    if (window && !unattended() && !is_settled() && delivers_orders(head) && !leaves_goods_here(head))
        norvo::ask_about_last_rolls<DBRI::Stored>(rows(), taken_before(),
            {DBRI::article, DBRI::fiscal_quantity, DBRI::order, DBRI::order_row, DBRI::completes_order},
            unsaved_of_orders(), answers);
    return 0;
}

}
