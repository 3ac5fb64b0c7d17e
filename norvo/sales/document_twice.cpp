// Two desks write down one sale.
#include "norvo/sales/document_logic.h"

#include "norvo/cards/known_here.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/trade/returned_again.h"

namespace norvo {

using rules::DocumentKind;

static std::string name_of(DocumentHead document)
{
    const bool is_note = kind_of(document) == DocumentKind::delivery_note;
    if (!document[DBDF::confirmed])
        return is_note ? "un DdT da confermare" : "una fattura da confermare";
    return (is_note ? "il DdT " : "la fattura ") + reference_of(document);
}

// Heads are compared first, and rows are read only for the documents that are left. The typed
// goods merely decide whether to search at all; what is compared is everything on the rows.
std::optional<Record<DBDF::Stored>> DocumentCard::find_same_sale(
    const PiecesByArticle& typed, const StoredHeads& documents) const
{
    const DocumentKind kind = kind_of(head);
    // One stocked article with pieces above zero is enough; a document with only returns or
    // descriptions is not compared.
    const bool has_typed_goods = std::ranges::any_of(
        typed, [](const auto& goods) { return goods.second.sign() > 0 && is_kept_in_stock(goods.first); });
    // A copy has 2 here, so it is never held against the others.
    if ((!is_sales_invoice(kind) && kind != DocumentKind::delivery_note) || !has_typed_goods
        || arch_scheda_is_new() != 1 || direction_of(head) != DBMV::unload)
        return {};
    const auto agrees = [this](DocumentHead other, const auto&... fields) {
        return ((other[fields] == head[fields]) && ...);
    };
    // The caller's list is const and stays whole; the narrowing is done on a copy.
    StoredHeads of_others = documents;
    std::erase_if(of_others, [&](const auto& other) {
        return kind_of(other) != kind || is_known_here(DBDF::code, other[DBDF::internal_number])
            || !agrees(other, DBDF::date, DBDF::causal, DBDF::destination, DBDF::from_deposit);
    });
    will_read_rows_of(of_others);
    const PiecesByArticle goods = goods_on(rows());
    // Articles and pieces must agree entirely: 3 pieces of an article against 2, or one article
    // more, is another sale. Differing lots also set two documents apart.
    const auto same = std::ranges::find_if(of_others, [&](const auto& other) {
        return goods_in(other) == goods && !lots->has_others_than(movement_of_goods(other).id);
    });
    return same == of_others.end() ? std::nullopt : std::optional(*same);
}

std::string DocumentCard::question_about_same_sale(
    const PiecesByArticle& typed, const StoredHeads& documents) const
{
    const auto same = find_same_sale(typed, documents);
    return same ? "Di questo cliente c'è già " + name_of(*same)
            + ", dello stesso giorno e con la stessa merce. Vuoi registrare anche questo documento?"
                : "";
}

// Searches again by the same rules. An unconfirmed match gives an empty place, though the question
// is still asked about it.
std::string DocumentCard::place_of_same_sale(const PiecesByArticle& typed, const StoredHeads& documents) const
{
    const auto same = find_same_sale(typed, documents);
    return same && (*same)[DBDF::confirmed] ? place_of(*same) : "";
}

}
