// A document takes its goods from one place. What leaves from another gets a document of its own: a draft,
// which is written once this one is saved.
#include "norvo/sales/document_logic.h"

#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "kt4/base/text.h"
#include "norvo/cards/open_card.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

using rules::DocumentKind;

PiecesByArticle DocumentCard::goods_apart() const
{
    PiecesByArticle goods;
    for (const GoodsApart& others : apart)
        for (const TypedRow& typed : others.rows)
            goods[typed.row[DBRI::article]]
                = goods[typed.row[DBRI::article]] + typed.row[DBRI::fiscal_quantity];
    return goods;
}

bool DocumentCard::leaves_other_goods(PiecesByArticle without)
{
    for (const Row& row : rows()) {
        const std::string name = name_of_goods(row);
        if (name.empty())
            continue;
        const rules::Dec typed = pieces_of_goods(row);
        rules::Dec& left = without[name];
        left = left - typed;
        if (row[DBRI::order] != 0 || typed.sign() <= 0 || left.sign() < 0)
            return true;
    }
    return false;
}

// As many pieces of each as are given, but none that an order has brought.
std::vector<DocumentCard::TypedRow> DocumentCard::take_out(PiecesByArticle pieces)
{
    std::vector<TypedRow> taken;
    const auto take = [&](Row& row) {
        taken.push_back({Record<DBRI::Stored>(rows().stored(row)), row.extra<KeptLots>(), row.number()});
        rows().remove(row);
    };
    for (int number = rows().count(); number > 0; --number) {
        Row& row = rows()[number];
        const std::string name = name_of_goods(row);
        const rules::Dec typed = pieces_of_goods(row);
        if (name.empty() || row[DBRI::order] != 0 || typed.sign() <= 0)
            continue;
        rules::Dec& left = pieces[name];
        const rules::Dec part = rules::part_of(typed, left);
        left = left - part;
        if (!is_article(trade_row(row))) {
            if (part == typed)
                rows().remove(row);
        } else if (part == typed) {
            for (auto texts = count_article_texts(
                     trade, static_cast<std::size_t>(number), *trade.article_of(trade_row(row)));
                 texts > 0; --texts)
                rows().remove(rows()[number + 1]);
            take(row);
        } else if (part.sign() > 0) {
            Row& other = rows().insert(number + 1);
            other.assign(rows().stored(row));
            const rules::RowUnit unit {row[DBRI::quantity], typed};
            give_pieces(other, unit.holding(part), part);
            give_pieces(row, unit.holding(typed - part), typed - part);
            lots->divide(row, other);
            take(other);
        }
    }
    std::ranges::reverse(taken);
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    return taken;
}

static std::string goods_in_words(const auto& rows)
{
    std::string articles;
    for (const auto& typed : rows)
        add_to_list(articles, typed.row[DBRI::article]);
    return articles;
}

// The others are asked about again.
std::int32_t DocumentCard::set_apart(const GoodsElsewhere& goods, Apart why)
{
    PiecesByArticle pieces;
    for (const std::string& article : goods.articles)
        pieces[article] = goods.lent.at(article).pieces;
    std::vector<TypedRow> taken = take_out(std::move(pieces));
    if (taken.empty())
        return back_to_card("Togli la merce dell'ordine che esce dal deposito " + goods.place.to
            + ", e scrivila in un altro documento: qui c'è anche altra merce.");
    if (why == Apart::repaired)
        charge_work_on(taken);
    GenericAlert("Da un altro deposito: " + goods_in_words(taken)
            + ". Norvo ne fa un documento a parte, da confermare.",
        1, id("cont"));
    apart.push_back({why, std::move(taken)});
    return ask_about_others();
}

// What was typed as the price of a customer's own machine stays here. What was proposed is that of a new one.
void DocumentCard::charge_work_on(std::span<TypedRow> repaired)
{
    for (TypedRow& goods : repaired) {
        if (was_typed(TradeRow(document_fields.row, goods.row.bytes()), row_term::price)
            && !goods.row.blank(DBRI::price)) {
            Row& work = rows().insert(std::min(goods.number, rows().count() + 1));
            work.assign(goods.row.bytes());
            work.set(DBRI::article, description_code);
            show_row(work);
        }
        goods.row.set(DBRI::price, {}).set(DBRI::discount, {});
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
}

// There is nothing to invoice.
void DocumentCard::become_note()
{
    if (kind_of(head) == DocumentKind::delivery_note)
        return;
    set(DBDF::type, first_type(DocumentKind::delivery_note, DocumentKind::delivery_note));
    ignore(typed(DBDF::type), "a note can have any goods");
}

std::int32_t DocumentCard::begin_apart(DocumentHead beside, const GoodsApart& goods)
{
    const bool was_repaired = goods.why == Apart::repaired;
    const auto type_as_beside = [&](const auto&... fields) {
        std::int32_t refused = 0;
        ((refused = refused != 0 || head[fields] == beside[fields]
                 ? refused
                 : (set(fields, beside[fields]), typed(fields))),
            ...);
        return refused;
    };
    if (const std::int32_t refused
        = type_as_beside(DBDF::type, DBDF::date, DBDF::party, DBDF::currency, DBDF::exchange_rate))
        return refused;
    if (was_repaired)
        become_note();
    else if (const std::int32_t refused = type_as_beside(DBDF::causal, DBDF::to_invoice))
        return refused;  // a gift stays one
    Record<DBDF::Stored> agreed(beside.bytes());
    agreed.set(DBDF::transport, {});  // they come together
    change_head([&] { take_agreed_terms(DocumentHead(agreed), head); }, DueDates::afresh);
    head.set(DBDF::typed_terms,
        head[DBDF::typed_terms] | (beside[DBDF::typed_terms] & ~(by_orders::all | transport_term)));
    for (const TypedRow& typed : goods.rows) {
        Row& row = rows().add();
        row.assign(typed.row.bytes());
        row.extra<KeptLots>() = typed.lots;
        show_row(row);
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    const PiecesByArticle pieces = goods_of(head).pieces;
    GoodsElsewhere found;
    if (const Result read
        = find_goods_elsewhere(was_repaired ? Lending::by_party : Lending::on_trial, pieces, found);
        !read.ok())
        return read.code;
    if (found.articles.empty() || !found.are_all)
        return database::code::cancelled;
    if (was_repaired)
        return give_back(found);
    const Awaiting orders = goods.why == Apart::ordered_and_tried ? find_orders_of(pieces) : Awaiting();
    return orders.empty() ? sell(found) : deliver(found, orders);
}

Result DocumentCard::write_apart(const GoodsApart& goods) const
{
    const Unattended nobody;
    OpenCard open(*archive);
    open.start_new();
    if (const std::int32_t refused = static_cast<DocumentCard&>(*open.logic).begin_apart(head, goods))
        return refused;
    if (const std::int32_t refused = open.check([](std::int32_t) { return true; }))
        return refused;
    return open.save();
}

void DocumentCard::write_apart()
{
    for (const GoodsApart& goods : std::exchange(apart, {})) {
        const Result written = write_apart(goods);
        if (written.ok())
            continue;
        const std::string reason = written == database::code::cancelled
            ? "nel frattempo un altro utente ha spostato la merce."
            : refusal_in_words(written.code);
        GenericAlert("Il documento a parte con " + goods_in_words(goods.rows)
                + " non c'è, e va scritto a mano: " + reason,
            1, id("fmbt"));
    }
}

}
