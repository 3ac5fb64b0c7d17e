// What a customer keeps of the goods that he had on trial. The trial has sold nothing: what was agreed and
// paid for it beforehand, be it by an order, counts when he buys them.
#include "norvo/sales/document_logic.h"

#include "common/documents.h"
#include "database/records.h"
#include "norvo/cards/first_question.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"

namespace norvo {

// That they were sent of. The trial has evaded it: what is sold names the order, but no row of it.
struct OrderOfTrial {
    std::string article;
    std::int32_t order = 0, number = 0;
};

void DocumentCard::remember_order_of_trial(const Row& row, RecordView<DBRI::Stored> tried)
{
    if (has_ordered_goods(tried))
        row.extra<OrderOfTrial>() = {tried[DBRI::article], tried[DBRI::order], tried[DBRI::order_number]};
}

void DocumentCard::name_orders_of_trial(Trial trial)
{
    bool has_some = false;
    for (Row& row : rows()) {
        const OrderOfTrial& tried = row.extra<OrderOfTrial>();
        if (tried.order == 0 || tried.article != row[DBRI::article])
            continue;
        has_some = true;
        row.set(DBRI::order, trial == Trial::sold ? tried.order : 0);
        row.set(DBRI::order_number, trial == Trial::sold ? tried.number : 0);
    }
    if (has_some && trial == Trial::sold)
        follow_prepayments();
}

// What their note had proposed is proposed anew.
void DocumentCard::take_terms_of_trial(const std::map<std::string, Lent>& lent)
{
    Record<DBDF::Stored> agreed_note(head.bytes());
    bool has_note = false, was_ordered = false;
    for (Row& row : rows()) {
        const auto goods = lent.find(row[DBRI::article]);
        if (goods == lent.end() || goods->second.document == 0 || !has_stock(row) || row[DBRI::order] != 0)
            continue;
        const auto note = find_record(DBDF::by_internal_number(goods->second.document));
        if (!has_note && note && note[DBDF::currency] == head[DBDF::currency]) {
            agreed_note.assign(note);
            has_note = true;
        }
        for (auto& tried : scan(DBRI::by_head(goods->second.document))) {
            if (tried[DBRI::article] != row[DBRI::article])
                continue;
            remember_order_of_trial(row, tried);
            was_ordered |= has_ordered_goods(tried);
            const TradeRow typed = trade_row(row), agreed(document_fields.row, tried.bytes());
            if (note[DBDF::currency] == head[DBDF::currency] && tried[DBRI::unit] == row[DBRI::unit]
                && tried[DBRI::price] != rules::LireEuro()  // else nothing was agreed for the sale
                && (has_ordered_goods(tried) || was_typed(agreed, row_term::price | row_term::discount))
                && !was_typed(typed, row_term::price | row_term::discount)) {
                row.set(DBRI::price, tried[DBRI::price]);
                row.set(DBRI::discount, tried[DBRI::discount]);
                note_typed(typed, row_term::price | row_term::discount);
            }
            break;
        }
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    if (!was_ordered)  // of an order's transport the person is asked when it comes again
        agreed_note.set(DBDF::transport, head[DBDF::transport]);
    const auto take = [&] {
        if (has_note)
            take_agreed_terms(DocumentHead(agreed_note), head);
        name_orders_of_trial(Trial::sold);
    };
    change_head(take, DueDates::afresh);
}

// Whoever corrects the note of a trial, or has it invoiced, may not know that a colleague has sold or taken
// back the goods since.
std::int32_t DocumentCard::ask_about_former_trial()
{
    if (!window || card->is_new())
        return 0;
    PiecesByArticle stay;
    if (is_transfer(head[DBDF::causal]) && head[DBDF::party] == stored.head[DBDF::party]
        && head[DBDF::to_deposit] == stored.head[DBDF::to_deposit])
        stay = pieces_by_article(rows(), DBRI::article, DBRI::fiscal_quantity);
    std::string question;
    if (const Result read = question_about_former_trial(find_record(DBMV::by_document(card->number())), stay,
            "Per fatturare ciò che tiene, lascia il DdT com'è e duplicalo in una fattura.", question);
        !read.ok())
        return read.code;
    return ask_before_save(question);
}

}
