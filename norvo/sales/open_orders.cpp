/*
 * Lists the confirmed orders that are not fully evaded and returns the one that is picked. The
 * scan copies them into a vector once, and the dialog only looks at that vector. A failed scan, an
 * empty list and a dialog that isn't accepted all give no order, the first two after a message.
 */
#include "norvo/sales/open_orders.h"

#include "common/documents.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/list_dialog.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "panels/OPOR.h"
#include "rules/document_kind.h"

namespace norvo {

namespace {

using Order = Record<DBOR::Stored>;

class OrdersDialog final : public ListDialog {
public:
    explicit OrdersDialog(std::span<const Order> orders)
        : ListDialog(id("LIST"), Purpose::change)
        , orders(orders)
    {
    }

    const Order& chosen() const { return order(current); }

private:
    // Rows count from 1 and the span from 0, so row 1 is orders[0]. Row 0 would wrap round to a
    // huge index.
    const Order& order(int row) const { return orders[static_cast<std::size_t>(row) - 1]; }

    ListRow line(const Order& shown) const
    {
        return {{fill_numdoc_from_fields(shown[DBOR::number], shown[DBOR::suffix]),
            day_in_words(shown[DBOR::date]), shown[DBOR::name], shown[DBOR::their_reference],
            list_entry(id("lors"), shown[DBOR::state])}};
    }
    ListSource source() override
    {
        return {.columns
            = {{"Numero", 8, true}, {"Data", 11}, {"Cliente", 22}, {"Vostro ordine", 13}, {"Stato", 13}},
            .row = [this](int row) { return line(order(row)); }};
    }
    int rows() const override { return static_cast<int>(orders.size()); }
    std::string name(int row) const override { return order(row)[DBOR::name]; }
    // Keeps chosen() within the list even when row() is below 1.
    void row_shown() override { current = std::max(row(), 1); }
    void toggle(int) override { set_close_request(record, 1); }

    // Not owned: the vector must outlive the dialog.
    const std::span<const Order> orders;
    int current = 1;
};

}

std::optional<Order> choose_open_order(std::string_view customer)
{
    std::vector<Order> open;
    auto orders = scan(customer.empty() ? DBOR::by_date() : DBOR::by_party(customer));
    for (const Order& order : orders) {
        if (order[DBOR::confirmed] && !order[DBOR::fully_evaded])
            open.push_back(order);
    }
    // Asked after the loop, since a scan that broke off would otherwise pass for a short list.
    if (!tell_failure(orders.result(), MGetString(text_id::DFNE)).ok())
        return {};
    if (open.empty()) {
        GenericAlert(MGetString(text_id::ORNO), 0, id("fmbt"));
        return {};
    }
    OrdersDialog dialog(open);
    // The optional holds a copy, because chosen() refers into a vector that ends with this
    // function.
    return dialog.run(OPOR::window, MGetString(text_id::OPOR)) ? std::optional(dialog.chosen())
                                                               : std::nullopt;
}

}
