// What only an order to a supplier has: where the goods go, who is invoiced, and copies of what is missing.
#include "common/errors-sales.h"
#include "common/orders.h"
#include "database/records.h"
#include "kt4/windows/object_calls.h"
#include "norvo/orders/order_cards.h"
#include "norvo/orders/order_logic.h"
#include "norvo/orders/prints/supplier_stock_print.h"
#include "norvo/session/alerts.h"
#include "norvo/trade/supplier_service.h"
#include "norvo/trade/texts_of_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"

namespace norvo {

namespace {

// Tells the shared card logic which field of this form plays each part, so that OrderCard can fill
// amounts, stock and totals without knowing the purchase form.
constexpr OrderForms own_fields {.trade = {.row_amount = DBAQ::FM02::amount,
                                     .on_hand = DBAQ::FM02::on_hand,
                                     .committed = DBAQ::FM02::committed,
                                     .on_order = DBAQ::FM02::on_order,
                                     .goods = DBAQ::FM04::goods,
                                     .expenses = DBAQ::FM04::expenses,
                                     .summary_code = DBAQ::FM03::summary_code,
                                     .summary_taxable = DBAQ::FM03::summary_taxable,
                                     .summary_vat = DBAQ::FM03::summary_vat},
    .row_open = DBAQ::FM02::RAQV,
    .available = DBAQ::FM02::available,
    .expected = DBAQ::FM02::expected,
    .vat = DBAQ::FM04::vat,
    .evaded_quantity = DBAQ::EVAS::evaded_quantity,
    .open_quantity = DBAQ::EVAS::open_quantity,
    .evaded_value = DBAQ::EVAS::evaded_value,
    .open_value = DBAQ::EVAS::open_value};

// Filled by position: name, further name, address, town, postcode, province. Both addresses must
// keep the sequence of OfHead::Address.
constexpr OfHead::Address goods_address {DBAQ::destination_name, DBAQ::destination_more_name,
    DBAQ::destination_address, DBAQ::destination_town, DBAQ::destination_postcode,
    DBAQ::destination_province};
constexpr OfHead::Address invoice_address {DBAQ::invoiced_name, DBAQ::invoiced_more_name,
    DBAQ::invoiced_address, DBAQ::invoiced_town, DBAQ::invoiced_postcode, DBAQ::invoiced_province};

constexpr Code asking_supplier = id("QTOL");

// What a row of a copy lacked in the original.
struct Missing {
    rules::RowQuantity quantity;
};

// The card of an order to a supplier, on top of what OrderCard does for any order. A copy limited
// to missing goods passes through three places: row_rules notes what each row lacked, new_card
// asks the user, and keep_missing cuts the rows down.
class PurchaseOrderCard final : public OrderCard<Buying> {
public:
    PurchaseOrderCard()
        : OrderCard(own_fields)
    {
    }

    void rules(Rules& table) override
    {
        OrderCard::rules(table);
        table.lookup(DBAQ::destination, DBCF::code).lookup(DBAQ::invoiced, DBCF::code);
        on_change(table, {DBAQ::party}, [this] { take_expenses(); });
        // A new code fetches that party's address into the order's own fields; destination and
        // invoiced party each have their set.
        on_change(
            table, {DBAQ::destination}, [this] { take_address(head[DBAQ::destination], goods_address); });
        on_change(table, {DBAQ::invoiced}, [this] { take_address(head[DBAQ::invoiced], invoice_address); });
    }

    void row_rules(RowRules& table) override
    {
        // Noted while the row is being copied, because keep_missing needs the open quantity of the
        // original.
        table.copied([](Row& row) { row.extra<Missing>() = {open_in(row)}; });
        OrderCard::row_rules(table);
    }

    void new_card(bool copy) override
    {
        // Asked before OrderCard::new_card runs, while the head still shows whether the original
        // was partly evaded. The question comes up just for a copy, with a window open, of such an
        // order.
        const bool only_missing = copy && window && head[DBAQ::partly_evaded]
            && agreed(MGetString(text_id::ORRE), "Solo ciò che &manca", "&Tutto");
        OrderCard::new_card(copy);
        show_supplier_service();
        // Has to follow OrderCard::new_card, as it works on the rows of the copy.
        if (only_missing)
            keep_missing();
    }

    void to_form(bool copy) override
    {
        OrderCard::to_form(copy);
        show_supplier_service();
    }

    void idle() override
    {
        OrderCard::idle();
        // Checked at each idle turn, because rows come and go while the user types.
        press(asking_supplier, rows().empty() ? 0 : 1);
    }

    // A customer's order is evaded by this key; what a supplier sends is loaded elsewhere.
    bool key(const platform::Event& event) override
    {
        // Drafts and fully evaded orders have nothing to receive, so for them the key goes on to
        // OrderCard.
        if (event.key != platform::Key::f6 || !head[DBAQ::confirmed] || head[DBAQ::fully_evaded])
            return OrderCard::key(event);
        // Gives the number in the form by which the order is recalled, and returns true so that
        // the key counts as handled.
        tell("Quando la merce arriva: Magazzino > Movimenti di magazzino, «Da ordine n.» "
            + std::to_string(recall_number(head)));
        return true;
    }

    // Many firms learn what goods cost from the supplier's invoice.
    bool is_usual(std::int32_t warning) const override { return warning == warning::row_without_price; }

    void command(Code object, int button) override
    {
        // Takes the card as it stands on screen, stored or not. The temporary order lives until
        // the call returns, which the print needs, since it keeps pointers to its rows.
        if (object == asking_supplier)
            stampa_disp_quarvel(as_typed());
        else
            OrderCard::command(object, button);
    }

private:
    bool is_repeated(RecordView<DBAQ::Stored> other) const override
    {
        // Another order counts as a repetition when it agrees on all of these fields.
        return agrees_with(other, DBAQ::date, DBAQ::total, DBAQ::exchange_rate, DBAQ::destination,
            DBAQ::to_deposit, DBAQ::delivery_date);
    }
    void show_supplier_service()
    {
        // Without an open record there is no button to show or hide.
        if (record)
            WMShowIf(record, asking_supplier, has_supplier_service());
    }

    // Copies head and rows into an order of its own, so that whoever uses it doesn't touch the
    // card.
    OrderOf<Buying> as_typed() const
    {
        OrderOf<Buying> order;
        order.head.assign(head);
        for (const Row& row : rows())
            order.rows.emplace_back().assign(row.record<DBRA::Stored>());
        return order;
    }

    void take_expenses()
    {
        head.set(DBAQ::charges_expenses, trade.party()[DBCF::CFsp]);
        // A transport term that the user typed survives a change of supplier; otherwise the new
        // supplier's term comes in, expressed in the order's currency. Whether expenses are
        // charged is replaced in either case.
        if (!was_typed(trade.head, transport_term))
            head.set(DBAQ::transport, in_currency(trade.party()[DBCF::CFtr], {}, trade.head));
    }

    void take_address(const std::string& code, const OfHead::Address& to)
    {
        // The namespace is needed: inside the class the plain name finds this method, which hides
        // the free function.
        norvo::take_address(trade.head, to, find_record(DBCF::by_code(code)), PartyAddress::own);
    }

    // Cuts a fresh copy down to what the original still lacked: with 10 ordered and 4 evaded, the
    // row keeps 6. Rows left without goods are then emptied and the gaps closed.
    void keep_missing()
    {
        copies_same_goods = true;
        std::vector<GoodsLine> lines;
        std::vector<bool> goes;
        for (Row& row : rows()) {
            // Built before the quantities change, as it holds the row's content: for 2 boxes with
            // 24 pieces and 1 box missing, it gives 12 pieces.
            const rules::RowUnit unit {row[DBRA::quantity], row[DBRA::fiscal_quantity]};
            const rules::RowQuantity missing = row.extra<Missing>().quantity;
            row.set(DBRA::quantity, missing);
            row.set(DBRA::fiscal_quantity, unit.pieces_in(missing));
            scrivo_rigastato(trade, trade_row(row));
            // One entry for each row in both lists, including rows with nothing missing, so that
            // positions keep matching.
            lines.push_back(norvo::line_of(row[DBRA::article], row.blank(DBRA::description)));
            goes.push_back(!row.blank(DBRA::quantity));
        }
        // Which lines stay is decided on the complete list, so the rows are emptied in a second
        // pass.
        const auto takers = takers_of(lines, goes);
        for (std::size_t line = 0; Row & row : rows()) {
            if (!takers[line++])
                row.empty();
        }
        // Closing gaps inside the loop would shift the rows against their places in takers.
        rows().close_gaps();
    }
};

}

std::unique_ptr<CardLogic> new_purchase_order_card()
{
    return std::make_unique<PurchaseOrderCard>();
}

}
