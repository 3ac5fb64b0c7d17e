// The rows of a movement's card: articles become rows, and rows work out their values and the stock they
// leave.
#pragma once

#include "database/filed.h"
#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/row_lots.h"
#include "norvo/trade/taken_orders.h"
#include "rules/row_values.h"
#include "rules/stock.h"

#include <optional>

namespace norvo {

class CardLogic;

// What the stock's average cost makes of a piece whose cost the company's price decimals change by more than
// a hundredth, and where more of them are chosen. Empty: they keep it.
std::string rounded_piece_in_words(const Row& row);

class MovementRows {
public:
    using Article = Filed<DBMG::Stored>;
    using Whole = WholeCard<DBMV::Stored, DBRM::Stored>;

    explicit MovementRows(CardLogic& card);
    void add_rules(RowRules& r);
    Result load();  // when a card is shown or begun

    RowLots& lots() { return of_lots; }
    Whole as_shown() const;

    // All that a row takes from its article: no quantity, the price that the causal asks for, and no order.
    void scrivo_rigamv(Row& row, const Article& article);
    // The same with what a row `of_order` says, in the units that it was ordered in.
    void take_ordered(
        Row& row, const Article& article, RecordView<DBRM::Stored> of_order, const rules::Units& units);
    void update_after_qta(Row& row);  // and after a change of its unit or its value
    void set_value(Row& row, const rules::LireEuro& in_its_unit);

    // Proposes the cost of goods that go back to their supplier, where nobody has typed another value.
    void value_what_goes_back(Row& row);

    // Of a new card, a copy too: new goods come in boxes that hold what the article's card says by now. What
    // comes back, or was ordered, is in those of then.
    void take_boxes_of_today();

    void date_has_changed();
    void shelf_has_changed();  // or whom it is for
    // The party's agent, into the rows that have none, or have that of the former party by no order.
    void metto_ag_in_rows(std::string_view former_party);
    enum class Price { of_first_supplier, last_of_previous_year };
    void reprice(Price price);  // rows whose article has none stay
    // What the head says that values are proposed by. Others propose other values: rows that have the former
    // proposal get them. 0, or why one couldn't be read: it can follow later.
    struct Terms {
        std::string causal;
        DayNumber date = 0;
        std::string party;
        bool operator==(const Terms&) const = default;
    };
    Terms terms() const;
    std::int32_t follow_proposal(const Terms& former);
    bool has_proposed_value(const Row& row) const;

    // The article's stock as it would be without this card.
    rules::Stock stock_before(std::string_view article, rules::Warehouse warehouse) const;
    rules::Dec get_qt_bmvrows(std::string_view article) const;  // on the card, in its first unit
    // The pieces that the card takes of an order's row beyond what it took when it was stored.
    rules::Dec unsaved_of_order(std::int32_t reference, int order_row) const;
    void Mov_Upd_Status();  // the current row's figures: its article's stock after this card

    // Goods that were typed, and then found to be what the party had ordered, leave that order with him: the
    // next one's are asked about. `former`: as values were proposed for him.
    void leave_orders_of_others(const Terms& former);

    bool is_of_another(std::string_view party_of_order) const;  // a transfer takes anybody's goods
    std::int32_t check_party() const;                           // warns of goods that another one's order has
    void follow_orders();                                       // after some of their rows came in
    AskedGoods goods() const;
    std::set<std::string> articles_of_orders() const;  // as the card was stored
    PiecesByArticle unasked_goods() const { return asked_goods.leave(goods()); }
    void note_asked_goods() { asked_goods = goods(); }
    PiecesByArticle goods_for_orders() const { return asked_goods.leave_to_orders(goods()); }
    void note_ordered_goods(const AskedGoods& before, const PiecesByArticle& awaited)
    {
        asked_goods.add_ordered(before, goods(), awaited);
    }
    void ask_about_last_rolls();
    std::int32_t check_orders();  // warns when others have taken the same meanwhile
    Result orders_are_as_seen() const { return orders.are_as_seen(); }
    std::string about(const Row& row) const;
    Record<DBMV::Stored> head() const;

private:
    bool leaves_order(const Row& row) const;
    void leave_order(Row& row);
    rules::StockYear year() const;
    rules::Causal causal() const;
    Record<DBRM::Stored> row_of(const Article& article) const;
    void fill(Row& row, const Article& article, const Record<DBRM::Stored>& made);
    bool goes_back(const Row& row, const Terms& by) const;  // to its supplier
    std::optional<rules::LireEuro> cost_of_newest_load(const Row& goes_back, const Terms& by) const;
    rules::LireEuro cost_of(const Row& goes_back, const Terms& by) const;  // in its unit; 0: nothing says it
    rules::LireEuro default_value(const Article& article, const Terms& by) const;
    rules::LireEuro proposal(const Row& row, const Article& article, const Terms& by) const;
    void value_has_changed(Row& row);
    void tell_rounded_piece(const Row& row) const;
    std::string agent_for(RecordView<DBMG::Stored> article) const;
    std::int32_t take_article(Row& row);
    struct ReplacedGoods;
    bool take_ordered_instead(Row& row, const Article& article);
    template <class Orders>
    bool take_ordered_instead(Row& row, const Article& article, const ReplacedGoods& former);
    TakenOrders::Parts unsaved_of_orders() const;
    bool add_to_earlier_row(Row& row, const Article& article);
    std::int32_t kit2movrows(Row& row, const Article& kit);  // its parts take the row's place
    void TotToVal(Row& row);                                 // the unit value, from a typed total

    CardLogic& card;
    Rows& rows;
    RowLots of_lots;
    Whole stored;  // without rows for a new card
    TakenOrders orders;
    AskedGoods asked_goods;
    GivenAnswers answers;
    rules::DepositKinds deposit_kinds {};
    DayNumber last_date = 0;  // values are proposed by it while the field is empty
};

}
