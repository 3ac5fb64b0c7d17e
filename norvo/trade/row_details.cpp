/*
 * Opens a window on the fields that a row has beyond its columns, and changes the caller's row
 * only when the person confirms something different. The window holds its own copy of the row's
 * bytes, with a row view over them. Each pass of rules() stores the options in that copy, lets a
 * new agreement, surcharge or agent rework it, and fills the options from it again. edit_details()
 * compares the copy with the row at the end and copies it back. The two refusal functions answer 0
 * for what may stay, and the window's check() uses them as well.
 */
#include "norvo/trade/row_details.h"

#include "common/documents.h"
#include "norvo/prints/panel.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "panels/RIDT.h"
#include "rules/account_code.h"

namespace norvo {

namespace {

// Works on a copy of the row, so that every change shows what it brings.
class DetailsWindow final : public Panel<RIDT::Options> {
public:
    DetailsWindow(Trade& trade, TradeRow original, const rules::Totals& totals, Details use)
        : bytes(original.bytes.begin(), original.bytes.end())
        , trade(trade)
        , row(original.roles, bytes)
        , first_agreement(original[&OfRow::agreement])
        , use(use)
    {
        // Margin and cost of the whole document come from the totals handed in and are set once:
        // they don't follow what is changed in the window.
        options.whole_margin = margin_of(trade.head, totals.summary.cost, totals.summary.taxable());
        options.whole_cost = totals.summary.cost;
        const Article* const article = trade.article_of(row);
        const std::string other_code = article ? (*article)[DBMG::alternative_code] : "";
        const std::string currency = trade.head[&OfHead::currency];
        set_text(row[&OfRow::description] + (other_code.empty() ? "" : " · " + other_code)
            + (rules::is_foreign(currency)
                    ? " · " + MGetString(text_id::DFDV, {currency_in_words(currency), currency_in_words({})})
                    : ""));
        show_row();
    }

    Result run(const Options&) override
    {
        take_options();
        return 0;
    }

    // Must stay declared before `row`, which is built over it: members are initialised in the
    // order of their declaration.
    std::vector<std::byte> bytes;

private:
    // The order is that of the bits in printed_on: 1 order, 2 delivery note, 4 invoice, 8 picking
    // list. Another order would give stored rows another meaning.
    std::array<bool*, 4> prints()
    {
        return {&options.on_order, &options.on_delivery_note, &options.on_invoice, &options.on_picking_list};
    }

    template <class Each> void each_option(const Each& each)
    {
        each(options.surcharge, &OfRow::surcharge);
        each(options.account, &OfRow::account);
        each(options.agreement, &OfRow::agreement);
        each(options.reference, &OfRow::reference);
        each(options.agent, &OfRow::agent);
        each(options.fixed_commission, &OfRow::fixed_commission);
        each(options.variable_commission, &OfRow::variable_commission);
        each(options.purchase_price, &OfRow::purchase_price);
        each(options.cost, &OfRow::cost);
    }

    void show_row()
    {
        each_option([this](auto& option, auto role) { option = row[role]; });
        for (unsigned bit = 0; bool* printed : prints())
            *printed = row[&OfRow::printed_on] >> bit++ & 1;
        const rules::RowValues values = getLorScoNet(trade.head, row);
        options.gross = values.gross;
        options.discount = values.discount;
        options.net = values.net;
        options.row_cost = amount_of(pieces_of(row), options.cost);
        options.margin = margin_of(trade.head, options.row_cost, values.net);
    }

    void take_options()
    {
        each_option([this](const auto& option, auto role) { row.set(role, option); });
        std::uint32_t bits = row[&OfRow::printed_on];
        // Both branches move `bit` on, or the next option would get the wrong one. Bits beyond
        // these four stay as they were: typed_commission is kept in the same field.
        for (std::uint32_t bit = 1; const bool* printed : prints())
            bits = *printed ? bits | std::exchange(bit, 2 * bit) : bits & ~std::exchange(bit, 2 * bit);
        row.set(&OfRow::printed_on, bits);
    }

    void rules() override
    {
        each_option([this](const auto& option, auto role) { show(option, row.has(role)); });
        for (const OptionPlace cost : std::initializer_list<OptionPlace> {options.purchase_price,
                 options.cost, options.row_cost, options.margin, options.whole_cost, options.whole_margin})
            show(cost, shows_margins && row.has(&OfRow::cost));
        enable({options.on_delivery_note, options.on_invoice}, !trade.fields.buys);
        enable(options.cost,
            !trade.fields.guards_cost || (is_on(program_option::extra_command_key) && unlocked()));
        // Copied before take_options() overwrites the bytes, since the steps below need the old
        // values too.
        std::vector<std::byte> before = bytes;
        take_options();
        const std::pair<bool, std::uint32_t> typed[] = {{changed(options.account), row_term::account},
            {changed(options.agent), row_term::agent}, {changed(options.cost), row_term::cost}};
        for (const auto& [is_typed, term] : typed)
            if (is_typed)
                note_typed(row, term);
        if (changed(options.fixed_commission) || changed(options.variable_commission))
            row.set(&OfRow::printed_on, row[&OfRow::printed_on] | typed_commission);
        // A refused agreement stays in the option for check() to name, but none of its terms are
        // applied.
        const bool has_new_terms = changed(options.agreement) && agreement_refusal() == 0;
        if (has_new_terms)
            agreement_given(trade, row, TradeRow(row.roles, before)[&OfRow::agreement]);
        if (has_new_terms || changed(options.surcharge) || changed(options.agent))
            rework_row(trade, row, {row.roles, before});
        // The steps above may have changed the copy. Without take_options() before them, this
        // would wipe out what was just typed.
        show_row();
        // Comes last, because the calls above may enable single options again.
        if (use == Details::read)
            enable(options, false);
    }

    // The one that the row came with may stay, even if it has run out since.
    std::int32_t agreement_refusal() const
    {
        return options.agreement == first_agreement ? 0 : refusal_of_agreement(trade, row, options.agreement);
    }

    Refusal check() override
    {
        if (const std::int32_t refusal = refusal_of_account(options.account))
            return {refusal, options.account};
        return {agreement_refusal(), options.agreement};
    }

    Trade& trade;
    const TradeRow row;
    const std::string first_agreement;
    const Details use;
    const bool shows_margins = get_permission(id("VIMA"), right::any) != 0;
};

}

bool edit_details(Trade& trade, TradeRow row, const rules::Totals& totals, Details use)
{
    DetailsWindow window(trade, row, totals, use);
    if (!window.ask() || std::ranges::equal(window.bytes, row.bytes))
        return false;
    // The copy was made from this same row, so it has as many bytes as there is room for.
    std::ranges::copy(window.bytes, row.bytes.begin());
    return true;
}

std::int32_t refusal_of_account(const std::string& account)
{
    return account.empty() ? 0 : is_subconto(account);
}

std::int32_t refusal_of_agreement(Trade& trade, TradeRow row, const std::string& agreement)
{
    // A warning doesn't refuse the agreement; any other failure does.
    if (const Result answer = check_agreement(trade, agreement); !answer.ok() && !warns(answer))
        return answer;
    // Tried on a copy, so that asking never changes the caller's row. Where the trade has no check
    // of its own, the answer is 0.
    std::vector<std::byte> trial(row.bytes.begin(), row.bytes.end());
    const TradeRow tried(row.roles, trial);
    tried.set(&OfRow::agreement, agreement);
    return trade.fields.agreement ? trade.fields.agreement(trade, tried) : 0;
}

}
