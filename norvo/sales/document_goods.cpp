// Which goods are sold: a delivery note may have taken them already, an order awaits them, or the customer
// has them on trial.
#include "norvo/sales/document_logic.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/stock_tables.h"

namespace norvo {

using rules::DocumentKind;

static bool delivers_orders(DocumentHead head)
{
    const DocumentKind kind = kind_of(head);
    return !head[DBDF::moved_elsewhere] && kind != DocumentKind::pro_forma
        && kind != DocumentKind::credit_note && kind != DocumentKind::fiscal_receipt
        && buys_or_sells(head[DBDF::causal]);
}

AskedGoods DocumentCard::goods_of(DocumentHead of) const
{
    return {of[DBDF::party], delivers_orders(of),
        typed_goods(rows(), DBRI::article, DBRI::fiscal_quantity, DBRI::order)};
}

// ---- Of a delivery note

static PiecesByArticle goods_of_note(const Document& note)
{
    PiecesByArticle goods;
    for (const auto& row : note.rows)
        if (rules::names_article(row[DBRI::article]))
            goods[row[DBRI::article]] = goods[row[DBRI::article]] + row[DBRI::fiscal_quantity];
    return goods;
}

static bool has_all_of(const PiecesByArticle& typed, const PiecesByArticle& note)
{
    return !note.empty() && std::ranges::all_of(note, [&](const auto& goods) {
        const auto same = typed.find(goods.first);
        return same != typed.end() && goods.second.sign() > 0 && goods.second.compare(same->second) <= 0;
    });
}

// The note that is copied, or one with goods that are typed here. It would be invoiced once more at the
// month's end, and its goods may have left twice.
std::optional<Document> DocumentCard::note_to_invoice(const PiecesByArticle& typed) const
{
    const DocumentKind kind = kind_of(head);
    if (kind == DocumentKind::delivery_note || kind == DocumentKind::pro_forma)
        return {};
    const bool sells = kind == DocumentKind::invoice || direction_of(head) == DBMV::unload;
    const bool may_be_copied
        = arch_scheda_is_new() == 2 && asked_goods.party != std::string(head[DBDF::party]);
    if (!may_be_copied
        && std::ranges::none_of(typed, [](const auto& goods) { return goods.second.sign() > 0; }))
        return {};
    for (const auto& open : scan(DBDF::by_party(head[DBDF::party]))) {
        if (get_stato_docfisc(open) != DocumentState::to_invoice)
            continue;
        const bool is_copied = may_be_copied && open[DBDF::internal_number] == copied_number;
        Document note;
        if ((is_copied || (sells && direction_of(open) == DBMV::unload)) && read_card(open.id, note).ok()
            && (is_copied || has_all_of(typed, goods_of_note(note))))
            return note;
    }
    return {};
}

static GoodsSource source_of(const Document& note)
{
    const std::string name = "DdT " + reference_of(note.head);
    std::string goods;
    for (const auto& [article, pieces] : goods_of_note(note))
        add_to_list(goods, article);
    const auto take = [name] {
        return back_to_card("Il " + name
            + " è ancora da fatturare: per farlo usa "
              "Vendite > Elaborazioni > Fatturazione differita e stampa in serie.");
    };
    return {"Del " + name + ", da fatturare", goods + " (" + day_in_words(note.head[DBDF::date]) + ")", take};
}

// ---- On trial

// He has pieces of what is typed, and they have left the shelf already. A document sells them from one place.
struct DocumentCard::GoodsOnTrial {
    std::map<std::string, Lent> lent;
    std::string articles;  // none: empty
    Lent place;
    bool are_all = true;  // of this document's goods
};

// Without any, nobody waits for the customer's movements.
bool DocumentCard::has_goods_elsewhere()
{
    for (const Row& row : rows())
        if (const Article* const article = has_stock(row) ? trade.article_of(trade_row(row)) : nullptr;
            article && stock_in(*article, head[DBDF::from_deposit]) != stock_in(*article, {}))
            return true;
    return false;
}

Result DocumentCard::find_goods_on_trial(const PiecesByArticle& typed, GoodsOnTrial& found)
{
    const std::string deposit = head[DBDF::from_deposit];
    if (typed.empty() || !has_goods_elsewhere() || direction_of(head) != DBMV::unload
        || update_tbde_stuff().kind_of(deposit) == rules::DepositKind::with_others)
        return 0;
    if (const Result read = read_lent_goods(head[DBDF::party], Lending::on_trial, found.lent); !read.ok())
        return read;
    std::map<std::string, rules::Dec> sold;
    for (const Row& row : rows())
        if (has_stock(row) && row[DBRI::quantity].sign() > 0)
            sold[row[DBRI::article]] = sold[row[DBRI::article]] + row[DBRI::fiscal_quantity];
    for (const auto& [article, pieces] : sold) {
        const Lent& goods = found.lent[article];
        if (goods.pieces.sign() > 0 && typed.contains(article)
            && (found.articles.empty() || goods.to == found.place.to)) {
            add_to_list(found.articles, article);
            found.place = goods;
        }
    }
    found.are_all = std::ranges::all_of(sold, [&](const auto& goods) {
        const Lent& his = found.lent[goods.first];
        return his.to == found.place.to && his.warehouse == found.place.warehouse
            && his.pieces.compare(goods.second) >= 0;
    });
    return 0;
}

std::int32_t DocumentCard::leave_from(const std::string& warehouse, const std::string& deposit)
{
    set(DBDF::from_warehouse, warehouse);
    set(DBDF::from_deposit, deposit);
    return typed(DBDF::from_deposit);
}

std::int32_t DocumentCard::sell(const GoodsOnTrial& trial)
{
    if (!trial.are_all)
        return back_to_card("Scrivi " + trial.articles + " in un altro documento, che esce dal deposito "
            + trial.place.to + ": qui c'è anche altra merce.");
    const std::int32_t refused = leave_from(trial.place.warehouse, trial.place.to);
    if (refused == 0)
        take_terms_of_trial(trial.lent);
    return refused;
}

// He has ordered what he had. The orders may give only what is where they leave from.
std::int32_t DocumentCard::deliver(const GoodsOnTrial& trial, Awaiting orders)
{
    for (auto& order : orders)
        order.head.set(DBOR::from_warehouse, trial.place.warehouse).set(DBOR::from_deposit, trial.place.to);
    const std::string warehouse = head[DBDF::from_warehouse], shelf = head[DBDF::from_deposit];
    std::int32_t refused = leave_from(trial.place.warehouse, trial.place.to);
    if (refused == 0)
        refused = deliver_awaited(orders);
    if (refused == 0)
        return sell(trial);
    ignore(leave_from(warehouse, shelf), "it was there before");
    return refused;
}

// ---- The question

// Before anything is checked that follows from the answer.
std::int32_t DocumentCard::ask_which_goods()
{
    if (!window || unattended() || is_final() || takes_back() || head.blank(DBDF::party))
        return 0;
    take_from_forms();
    const PiecesByArticle typed = asked_goods.leave(goods_of(head));
    const auto note = note_to_invoice(typed);
    Awaiting orders;
    if (delivers_orders(head))
        orders = find_awaiting_orders<rules::CustomerOrders>(
            head[DBDF::party], head[DBDF::date], typed, [this](const auto& row) { return still_open(row); });
    GoodsOnTrial trial;
    if (const Result read = find_goods_on_trial(typed, trial); !read.ok())
        return read.code;
    const bool has_some_on_trial = !trial.articles.empty();

    const auto deliver_these = [&] {
        const std::int32_t refused = deliver_awaited(orders);
        if (refused != 0)
            return refused;
        asked_goods.add(goods_of(head), articles_of(orders));
        return ask_which_goods();  // the others may be on trial
    };
    std::vector<GoodsSource> sources;
    if (note)
        sources.push_back(source_of(*note));
    if (!orders.empty())
        sources.push_back({"Ordinata", in_words(orders), deliver_these});
    if (has_some_on_trial)
        sources.push_back({"In prova da lui", trial.articles + ", nel deposito " + trial.place.to,
            [&] { return sell(trial); }});
    if (has_some_on_trial && trial.are_all && !orders.empty())
        sources.push_back(
            {"Ordinata, e già in prova da lui", in_words(orders), [&] { return deliver(trial, orders); }});
    if (sources.empty())
        return 0;
    const bool leaves = direction_of(head) == DBMV::unload;
    sources.push_back({leaves ? "Altra merce, dal magazzino" : "Altra merce", "", [] { return 0; }});
    const std::int32_t answer = choose_goods(sources);
    if (answer == 0)
        asked_goods = goods_of(head);
    return answer;
}

}
