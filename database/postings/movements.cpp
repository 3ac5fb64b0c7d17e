/*
 * Posts a movement of stock that is new (no `before`), corrected (both states) or deleted (no
 * `after`). The head is completed from its causal first and its year and date are then copied into
 * the rows, because the postings for stock, orders, carried stock and returned goods are handed
 * the finished card. The tests made here run ahead of those postings, and counted goods come last.
 */
#include "database/postings/movements.h"

#include "common/errors-warehouse.h"
#include "database/postings/carried_stock.h"
#include "database/postings/counted_goods.h"
#include "database/postings/lots.h"
#include "database/postings/orders.h"
#include "database/postings/returned_goods.h"
#include "database/postings/stock.h"
#include "records/SYST.h"
#include "records/TBMA.h"
#include "rules/article_prices.h"

namespace database {

using Head = Record<DBMV::Stored>;

// The rate is taken as given and not looked up from the article's VAT code, so the caller must
// pass the one that belongs to it. Row and fiscal quantity start out equal, as do unit and fiscal
// value.
Record<DBRM::Stored> movement_row(const Filed<DBMG::Stored>& article, const rules::Dec& quantity,
    const rules::LireEuro& cost, const rules::Dec& vat_rate)
{
    Record<DBRM::Stored> row;
    row.set(DBRM::article, article[DBMG::MGCD]).set(DBRM::article_id, article.id);
    row.set(DBRM::category, article[DBMG::category]).set(DBRM::typology, article[DBMG::typology]);
    row.set(DBRM::unit, article[DBMG::unit]);
    row.set(DBRM::quantity, rules::RowQuantity(quantity)).set(DBRM::fiscal_quantity, quantity);
    row.set(DBRM::unit_value, cost).set(DBRM::fiscal_value, cost);
    row.set(DBRM::vat_code, article[DBMG::vat_code]).set(DBRM::vat_rate, vat_rate);
    return row.set(DBRM::value_with_vat, calc_p_con_iva_noarr(cost, vat_rate));
}

namespace {

// Where goods come from, or go to.
struct Side {
    // These are the fields to look in, not their contents, so one check serves both ends of a
    // movement.
    TypedField<DBMV::Stored, std::string> warehouse;
    TypedField<DBMV::Stored, std::string> deposit;
    std::int32_t without_warehouse;
    std::int32_t without_deposit;
};

constexpr Side source {DBMV::from_warehouse, DBMV::from_deposit, refusal::source_warehouse_missing,
    refusal::source_deposit_missing};
constexpr Side target {
    DBMV::to_warehouse, DBMV::to_deposit, refusal::target_warehouse_missing, refusal::target_deposit_missing};

}

static void check_side(Books& books, const Head& head, const Side& side)
{
    // Blank is tested before unknown, so that a field left empty gets its own refusal.
    if (head.blank(side.warehouse))
        Books::refuse(side.without_warehouse);
    if (!books.find(TBMA::by_code(head[side.warehouse])))
        Books::refuse(refusal::no_such_warehouse);
    if (head.blank(side.deposit))
        Books::refuse(side.without_deposit);
    if (get_offset_from_code_deposito(head.characters(side.deposit)) == rules::no_deposit)
        Books::refuse(refusal::no_such_deposit);
}

static void complete_head(Books& books, Head& head)
{
    const rules::Causal causal = read_causal(books, head[DBMV::causal]);
    const int kind = tipo_mov_mag(causal);
    // Kind 0 in the head means that none was chosen yet; one that is there must agree with the
    // causal's.
    if (kind == 0 || (head[DBMV::kind] != 0 && head[DBMV::kind] != kind))
        Books::refuse(refusal::unsuitable_stock_reason);
    head.set(DBMV::kind, kind).set(DBMV::goods_of_others, causal.goods_of_others);
    // Both ends get the same warehouse here. A blank target takes the source's; if both are filled
    // in and differ, the target's wins.
    if (kind == DBMV::between_deposits) {
        if (head.blank(target.warehouse))
            head.set(target.warehouse, head[source.warehouse]);
        head.set(source.warehouse, head[target.warehouse]);
    }
    // A load is tested at its target alone, an unload at its source alone, and a move between
    // deposits at both.
    if (kind != DBMV::load)
        check_side(books, head, source);
    if (kind != DBMV::unload)
        check_side(books, head, target);
}

// What last year has left is there from the first day, whenever it was carried over.
static DayNumber day_of_goods(const Head& head)
{
    const auto& settings = rules::settings();
    const auto& year = head[DBMV::previous_year] ? settings.previous_year : settings.this_year;
    return head[DBMV::carries_over] ? year.start : head[DBMV::date];
}

// Rows repeat the head's year, so that their own keys find them.
static void complete_rows(StockMovement& movement)
{
    Head& head = movement.head;
    // Cleared first, so that a correction that takes away the last row with an order also takes
    // away the flag.
    head.set(DBMV::evades_orders, false);
    for (auto& row : movement.rows) {
        row.set(DBRM::date, day_of_goods(head)).set(DBRM::year, rules::year_of(head));
        row.set(DBRM::previous_year, head[DBMV::previous_year]);
        row.set(DBRM::goods_of_others, head[DBMV::goods_of_others]);
        if (row[DBRM::order] != 0)
            head.set(DBMV::evades_orders);
    }
}

static void check_deletion(Books& books, const Head& head)
{
    // When another card's posting deletes the movement, neither test below applies; check_final
    // has its own for that case.
    if (books.posts_for_another_card())
        return;
    if (!head.blank(DBMV::date) && head[DBMV::date] <= books.status()[SYST::movements_final_to])
        Books::refuse(refusal::final_movement);
    if (head[DBMV::automatic])
        Books::refuse(refusal::automatic_movement);
}

// All that a movement does to the stock, in words that can be compared.
static std::vector<std::string> goods_of(const StockMovement& movement)
{
    // Costs aren't in here, so a correction of prices alone leaves the goods the same. The order
    // of the rows does count.
    const Head& head = movement.head;
    std::vector<std::string> goods {std::to_string(head[DBMV::date]) + '/' + head[DBMV::causal] + '/'
        + head[DBMV::from_warehouse] + head[DBMV::from_deposit] + head[DBMV::to_warehouse]
        + head[DBMV::to_deposit]};
    for (const auto& row : movement.rows)
        goods.push_back(row[DBRM::article] + '/' + row[DBRM::fiscal_quantity].at(4).text());
    return goods;
}

static bool moves_other_goods(const StockMovement& before, const StockMovement& after)
{
    return before.head[DBMV::were_counted] != after.head[DBMV::were_counted]
        || goods_of(before) != goods_of(after);
}

// Stock cards that were printed for good say what there was on each day. Other movements are tested by their
// own card or job, that of a document by nobody else.
static void check_final(Books& books, const StockMovement* before, const StockMovement* after)
{
    // Zero switches the test off, both for a movement posted as its own card and where nothing is
    // final yet.
    const DayNumber final_to = books.posts_for_another_card() ? books.status()[SYST::movements_final_to] : 0;
    const auto is_final = [final_to](const StockMovement* movement) {
        return movement && final_to != 0 && movement->head[DBMV::date] <= final_to
            && !movement->head[DBMV::carries_over];
    };
    // With day 100 final, a new movement on day 100 is refused and one on day 101 passes. Moving
    // one from day 90 to 110 is refused too, as its old state was final.
    if ((is_final(before) || is_final(after)) && (!before || !after || goods_of(*before) != goods_of(*after)))
        Books::refuse(refusal::movements_final);
}

void post_movement(Books& books, const StockMovement* before, StockMovement* after)
{
    if (after) {
        complete_head(books, after->head);
        complete_rows(*after);
        books.note_last_date(after->head[DBMV::previous_year] ? SYST::last_movement_of_previous_year
                                                              : SYST::last_movement_date,
            after->head[DBMV::date]);
        // The lots repeat the head's date, party and documents, so they must follow a corrected
        // head.
        if (before)
            rename_lots_of_movement(books, after->head);
    } else {
        // The test must come before the lots are deleted.
        check_deletion(books, before->head);
        delete_lots_of_movement(books, before->number());
    }
    check_final(books, before, after);
    post_stock(books, before, after);
    post_evasion(books, before, after);
    post_carried_stock(books, before, after);
    post_returned_goods(books, before, after);
    // A new movement can't upset an earlier count through this call; a correction does so if its
    // goods or its counted flag differ.
    if (before && (!after || moves_other_goods(*before, *after)))
        post_counted_goods(books, *before, after);
}

}
