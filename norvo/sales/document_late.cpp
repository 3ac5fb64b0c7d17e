// A document that is dated before its goods were counted.
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_logic.h"
#include "norvo/trade/stock_tables.h"

namespace norvo {

// As far as it says what goes where.
static LateGoods::Movement movement_of(const Document& document)
{
    // A document whose goods are moved elsewhere gives back this empty movement, with neither head
    // nor rows.
    LateGoods::Movement movement;
    const DocumentHead head = document.head;
    if (head[DBDF::moved_elsewhere])
        return movement;
    movement.head.set(DBMV::date, head[DBDF::date]).set(DBMV::causal, head[DBDF::causal]);
    movement.head.set(DBMV::kind, tipo_mov_mag(MVReadCau(head[DBDF::causal])));
    movement.head.set(DBMV::from_warehouse, head[DBDF::from_warehouse])
        .set(DBMV::to_warehouse, head[DBDF::to_warehouse])
        .set(DBMV::from_deposit, head[DBDF::from_deposit])
        .set(DBMV::to_deposit, head[DBDF::to_deposit]);
    // Rows that name no article, such as plain descriptions, move nothing and are left out.
    for (const auto& row : document.rows)
        if (rules::names_article(row[DBRI::article]))
            movement.rows.emplace_back()
                .set(DBRM::article, row[DBRI::article])
                .set(DBRM::fiscal_quantity, row[DBRI::fiscal_quantity]);
    return movement;
}

std::int32_t DocumentCard::ask_about_late_goods()
{
    // Without a window there is nobody to ask, and a document of today or later can't be late.
    if (!window || head[DBDF::date] >= today())
        return 0;
    LateGoods::Movement before;
    // For a new card, or a stored one without a movement, `before` stays empty: all its goods
    // count as new.
    if (const std::int32_t movement = card->is_new() ? 0 : movement_of_goods(stored.head).id; movement != 0)
        if (const Result read = read_card(movement, before); !read.ok())
            return read.code;
    // The movement is looked up when the function is called, by the number that the card has then.
    late_goods.ask(*this, before, movement_of(typed_document()),
        [this] { return find_record(DBMV::by_document(card->number())).id; });
    return 0;
}

}
