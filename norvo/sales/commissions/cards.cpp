/*
 * Sets up the rules of two cards: the agent's, which draws on other records and totals the two
 * earned figures, and that of a single commission on a sale. On the commission card an accepted
 * change of article, quantity, price, discount or percentage leads to new amounts, and a separate
 * step refreshes the sums on show. The day up to which commissions are settled limits which dates
 * are taken, and is read again in the final check because it can move while the card is open.
 */
#include "norvo/sales/commissions/cards.h"

#include "common/commissions.h"
#include "common/documents.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/commissions/commission.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/sale_prices.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/TBCP.h"
#include "rules/exact_price.h"
#include "rules/row_quantity.h"

namespace norvo {

using rules::LireEuro;

void agent_rules(CardLogic&, Rules& r)
{
    using namespace DBAG;
    // In each pair the source field comes first, then the field of the agent's record that it goes
    // with.
    r.lookup(supplier, DBCF::code,
        {{DBCF::CFDE, AGDE}, {DBCF::CFDX, AGDX}, {DBCF::CFin, AGIN}, {DBCF::CFlo, AGLO}, {DBCF::CFcp, AGCA},
            {DBCF::CFpr, AGPR}, {DBCF::CFPI, AGPI}, {DBCF::CFcf, AGCF}});
    r.lookup(commission_category, TBCP::code, {{TBCP::PVba, commission}});
    r.links({sales, fixed_earned, variable_earned});
    r.on({fixed_earned, variable_earned},
        [](CardLogic& card) { card.set(FM01::AGPT, rules::sum(card[fixed_earned], card[variable_earned])); });
}

namespace {

using namespace DBPR;
using namespace DBPR::FM01;

class CommissionCard final : public CardLogic {
    void rules(Rules& r) override
    {
        figures_follow = true;
        r.changed(date, [this](CardLogic&) { return take_date(); });
        r.changed(article, [this](CardLogic&) { return take_article(); });
        r.changed(quantity, [this](CardLogic&) { return count_pieces(), 0; });
        r.discount(discount).discount(document_discount);
        const std::vector<FieldId> figures
            = {article, quantity, price, discount, document_discount, fixed_percentage, variable_percentage};
        // recalc_provvigioni returns nothing, so the comma supplies the 0 that stands for an
        // accepted change.
        for (const FieldId field : figures)
            r.changed(field, [this](CardLogic&) { return recalc_provvigioni(), 0; });
        r.on(figures, [this](CardLogic&) { show_sums(); });
        // An amount changed by itself refreshes the total only: the percentages are not worked
        // back from it, and the next change to one of the figures above overwrites it.
        r.on({fixed_amount, variable_amount}, [this](CardLogic&) { show_sums(); });
        r.on({article}, [this](CardLogic&) {
            set(PRMA, find_record(DBMG::by_code((*this)[article]))[DBMG::commission]);
        });
    }

    void new_card(bool) override { set(DBPR::number, NextPRRegNum()); }
    void to_form(bool) override
    {
        // Taken from the row as it is shown, before any typing, so that later quantities are
        // converted by the original relation of quantity to pieces.
        unit = {rules::RowQuantity((*this)[quantity]), (*this)[pieces]};
        settled_then = commissions_settled_to();
    }

    // The agent has been paid what the card said before these changes.
    std::int32_t check() override
    {
        const DayNumber settled = commissions_settled_to(), day = (*this)[date];
        const auto before = record_by_id<DBPR::Stored>(card->id());
        // A blank date is 0 and would otherwise count as settled.
        const auto is_settled = [&](DayNumber that) { return that != 0 && that <= settled; };
        // With settlement up to day 100, a card moved from day 90 to 120 stops here; one moved
        // from 120 to 95 passes and is refused by the next test.
        if (before[date] != day && is_settled(before[date]))
            return refuse_at(date, refusal::commission_paid);
        if (before[date] != day)
            return is_settled(day) ? refuse_at(date, refusal::commissions_settled) : 0;
        // Results are compared, not percentages: a new percentage that leaves both amounts alone
        // raises no warning.
        const bool pays_other = before[agent] != (*this)[agent]
            || commission_base(before) != commission_base(*this)
            || before[fixed_amount] != (*this)[fixed_amount]
            || before[variable_amount] != (*this)[variable_amount];
        // Warns only if settlement reached this day after the card was shown. For day 95, a limit
        // gone from 90 to 100 warns; one already at 100 does not.
        return pays_other && is_settled(day) && day > settled_then ? warning::commission_settled_meanwhile
                                                                   : 0;
    }

    Heading heading() override
    {
        const std::string name = find_record(DBAG::by_code((*this)[agent]))[DBAG::name];
        const DayNumber day = (*this)[date];
        const bool is_settled = !card->is_new() && day != 0 && day <= commissions_settled_to();
        return {joined_words({"Provvigione " + std::to_string((*this)[DBPR::number]), name}),
            joined_words({blank(document) ? "" : "Documento " + (*this)[document], day_in_words(day)}),
            is_settled ? "Liquidata" : ""};
    }

    std::int32_t take_date()
    {
        // Must precede the comparison, since a blank date would fall within the settled days. The
        // year keeps its value.
        if (blank(date))
            return 0;
        // The last settled day is itself closed, hence "or equal".
        if ((*this)[date] <= commissions_settled_to())
            return refusal::commissions_settled;
        set(year, calendar_date((*this)[date]).year);
        return 0;
    }

    std::int32_t take_article()
    {
        const auto goods = find_record(DBMG::by_code((*this)[article]));  // a blank one for a blank code
        // A blank code is accepted and goes on to clear the row, with quantity 0; only an unknown
        // code is refused.
        if (!goods && !blank(article))
            return refusal::not_in_archive;
        const std::int32_t list = find_record(DBCF::by_code((*this)[customer]))[DBCF::CFli];
        // Both refusals come before the first set, so a refused article leaves the other fields as
        // they were.
        if (lacks_rate(find_record(DBLP::by_list(list, goods[any_card::number]))[DBLP::currency]))
            return refusal::currency_without_rate;
        set(description, goods[DBMG::description]);
        set(price, price_in_force(goods, list, (*this)[date]));
        set(quantity, goods ? 1 : 0);
        // The unit belongs to the previous article and must go before the pieces are counted, or
        // they would follow its conversion.
        unit = {};
        count_pieces();
        set(discount, goods[DBMG::discount]);
        set(category, goods[DBMG::category]);
        set(typology, goods[DBMG::typology]);
        return 0;
    }

    void count_pieces()
    {
        // A row shown without pieces gets none, whatever quantity is typed later.
        const bool is_converted = unit.pieces.sign() != 0;
        set(pieces, is_converted ? unit.pieces_in(rules::RowQuantity((*this)[quantity])) : rules::Dec());
    }

    void recalc_provvigioni()
    {
        // One base serves all three results: on 200, with 3% fixed and 1.5% variable, the amounts
        // are 6 and 3. The net price is derived from that base and the quantity, not from the
        // price field.
        const LireEuro base = commission_base(*this);
        set(net_price, rules::unit_price_that_gives(base, (*this)[quantity]));
        set(fixed_amount, rules::percent((*this)[fixed_percentage], base));
        set(variable_amount, rules::percent((*this)[variable_percentage], base));
    }

    // The amounts of a card that is only shown stay as they were stored.
    void show_sums()
    {
        const LireEuro base = commission_base(*this);
        set(PRTN, base);
        set(PRUN, rules::unit_price_of(base, (*this)[quantity]));
        set(PRTO, rules::sum((*this)[fixed_amount], (*this)[variable_amount]));
    }

    rules::RowUnit unit;         // of the row that was sold
    DayNumber settled_then = 0;  // when the card was shown
};

}

std::unique_ptr<CardLogic> new_commission_card()
{
    return std::make_unique<CommissionCard>();
}

}
