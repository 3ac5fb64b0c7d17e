// What the two order cards share: type and number, the rows' evasion, the buttons.
#pragma once

#include "norvo/orders/order.h"
#include "norvo/trade/trade_card.h"

#include <map>

namespace norvo {

// The fields that only an order's forms have.
struct OrderForms {
    TradeForms trade;
    // Columns of the rows
    Role<rules::RowQuantity> row_open;
    Role<rules::Dec> available, expected;
    Role<rules::LireEuro> vat;
    Role<rules::Dec> evaded_quantity, open_quantity;
    Role<rules::LireEuro> evaded_value, open_value;
};

namespace order_button {
inline constexpr Code all = id("xbut");
enum Button { print = 1, confirm, situation, evade };  // only a customer's order has the last
}

enum class PrintTo;

template <class Side> class OrderCard : public TradeCard {
public:
    void rules(Rules& table) override;
    void row_rules(RowRules& table) override;
    void new_card(bool copy) override;
    void to_form(bool copy) override;
    std::int32_t check() override;
    std::int32_t checked() override;
    void before_save() override;
    Result still_right() override;
    Result writing() override;
    void after_save(bool was_new) override;
    Heading heading() override;
    void command(Code object, int button) override;
    bool key(const platform::Event& event) override;
    void idle() override;

protected:
    explicit OrderCard(const OrderForms& forms);

    void show_totals() override;
    void show_stock(Row& row) override;
    void show_row(Row& row) override;
    void article_taken(Row& row) override;
    // What has left keeps its value by itself: see keep_evaded_value.
    bool keeps_terms(const Row& row) const override
    {
        return !row.blank(Side::evaded) && open_in(row).sign() == 0;
    }
    bool is_confirmed() const override { return head[Side::confirmed]; }
    bool may_grow(const Row& row) const override;
    virtual std::int32_t check_causal(std::string_view) const { return 0; }
    virtual bool is_repeated(RecordView<typename Side::Head> other) const = 0;  // but for its goods
    bool agrees_with(RecordView<typename Side::Head> other, const auto&... fields) const
    {
        return ((other[fields] == head[fields]) && ...);
    }

    static rules::RowQuantity open_in(const Row& row)
    {
        return rules::open_in_row<Side>(row.record<typename Side::Row>());
    }
    static rules::Dec awaited_pieces(const Row& row)
    {
        return rules::awaited_pieces<Side>(row.record<typename Side::Row>());
    }
    bool is_evaded_at_all() const { return head[Side::partly_evaded] || head[Side::fully_evaded]; }

    RecordRef<typename Side::Head> head;  // that of `trade`
    Record<typename Side::Head> stored_head;

private:
    // A row of which something has left.
    struct AsStored {
        Record<typename Side::Row> record;
    };

    // A stored row that was evaded meanwhile, and isn't here as it was ordered.
    struct TakenRow {
        Row* typed;  // none: it was removed
        int place;
        Record<typename Side::Row> stored;
    };

    RecordRef<typename Side::Row> line_of(const Row& row) const
    {
        return RecordRef<typename Side::Row>(trade_row(row).bytes);
    }
    void start_copy();
    void shown();
    void main_fields_set_opt(std::int32_t reason);  // locks type and number with it; 0 frees them
    std::int32_t check_party() const;
    std::int32_t type_changed();
    std::int32_t causal_changed();
    void delivery_changed();
    std::int32_t why_row_stays(const Row& row) const;
    void lock_row(Row& row);
    Result find_taken_rows(std::vector<TakenRow>& taken);
    std::int32_t check_taken_rows();
    std::string question_about_same_order() const;
    void bring_back(const TakenRow& taken);
    void show_evaded(Row& row, RecordView<typename Side::Row> stored);  // by a delivery meanwhile

    std::uint32_t possible_buttons() const;
    void confirm();
    void print_from_form();
    void print_stored(PrintTo place);
    void show_as_stored();

    const OrderForms shown_in;
    std::int32_t new_number = 0;                    // proposed by another type, since it was confirmed
    std::map<std::string, rules::Dec> stored_open;  // by article, as the articles' cards count this order
};

}
