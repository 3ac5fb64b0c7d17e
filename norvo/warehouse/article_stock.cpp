/*
 * Fills the stock part of an article's card from its record and takes counted quantities back into
 * it. show_stock derives one Stock from the record, and the static helpers spread it over the
 * card: counters, averages, valuations, totals by kind of deposit and a row for each deposit. Each
 * row keeps the quantity it was shown with, and the rule from stock_rules adds what was typed.
 * keep_counted compares both with the record to decide which deposits to write, so it relies on
 * the rows that show_stock has built.
 */
#include "norvo/warehouse/article_stock.h"

#include "common/cards.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/cards/rows.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/stock_tables.h"
#include "rules/article_prices.h"
#include "rules/stock_count.h"

#include <optional>

namespace norvo {

using namespace DBMG;
using namespace rules;
namespace Counter = DBMG::Stock;

static void show_counters(CardLogic& card, StockView stock)
{
    using namespace SUMS;
    const auto show = [&](const auto& field, const auto& counter) { card.set(field, stock[counter]); };
    show(MGIQ, Counter::initial);
    show(MGIV, Counter::initial_value);
    show(purchased, Counter::purchased);
    show(purchased_value, Counter::purchased_value);
    show(MGCQ, Counter::loaded);
    show(loaded_value, Counter::loaded_value);
    show(MGVQ, Counter::sold);
    show(MGVV, Counter::sold_value);
    show(MGSQ, Counter::unloaded);
    show(unloaded_value, Counter::unloaded_value);
    show(transferred_in, Counter::transferred_in);
    show(transferred_out, Counter::transferred_out);
    show(last_cost, Counter::last_cost);
    show(last_purchase, Counter::last_purchase);
    show(previous_cost, Counter::previous_cost);
    show(previous_purchase, Counter::previous_purchase);
    show(last_unload, Counter::last_unload);
}

// Works from the two averages that are already on the card, so update_val_medi sets them before it
// calls this. Both amounts are taken in the shown currency; where no markup can be worked out, 0
// is shown.
void show_average_markup(CardLogic& card)
{
    const auto shown = shown_currency() == Currency::euro ? &LireEuro::euro : &LireEuro::lire;
    card.set(SUMS::MGRC, ricaricomedio(card[SUMS::MGPM].*shown, card[SUMS::MGCM].*shown).value_or(Dec()));
}

static void update_val_medi(CardLogic& card, StockView stock)
{
    card.set(SUMS::MGCM, PrezzoMedio(stock, {.initial = true}));
    card.set(SUMS::MGPM, val_medio(stock[Counter::sold], stock[Counter::sold_value]));
    show_average_markup(card);
}

static void show_valuations(CardLogic& card, RecordView<Stored> article)
{
    // The year in view serves as the index into the record's turnover and fifo entries, so both
    // come from the same year.
    const auto year = static_cast<std::size_t>(year_in_view());
    card.set(SUMS::MGRO, article[turnover[year]][Turnover::index]);
    card.set(SUMS::MGDR, article[turnover[year]][Turnover::date]);
    const auto valued = article[fifo[year]];
    card.set(SUMS::fifo_date, valued[Fifo::date]);
    card.set(SUMS::fifo_quantity, valued[Fifo::quantity]);
    card.set(SUMS::fifo_value, valued[Fifo::value]);
    card.set(SUMS::fifo_unit_value, val_medio(valued[Fifo::quantity], valued[Fifo::value]));
}

static void UpdateGiaTipo(CardLogic& card, StockView stock, const DepositKinds& kinds)
{
    const StockByKind own = calcgiac(stock, own_deposits, kinds);
    card.set(HELD::MGPD, own.available);
    card.set(HELD::own_unavailable, own.unavailable);
    card.set(HELD::own_with_others, own.with_others);
    // With 10 available, 4 committed and 6 on order, MGGL shows 6 and MGGF 12. MGGF is built from
    // the MGGL on the card, so it has to be set second.
    card.set(FM01::MGGL, own.available - card[committed]);
    card.set(FM01::MGGF, card[FM01::MGGL] + card[on_order]);
    const StockByKind others = calcgiac(stock, deposits_of_others, kinds);
    card.set(HELD::MGTD, others.available);
    card.set(HELD::others_unavailable, others.unavailable);
    card.set(HELD::MGGT, others.total);
}

// What a person has typed is a count, be it 0 or the quantity of the last one.
using TypedCount = std::optional<Dec>;
// A type of its own, because a row's extras are told apart by their type.
struct ShownCount {
    Dec quantity;
};

// Where a deposit's count stands depends on the option. show_deposits and keep_counted both ask
// here, so that a count is read from the same place it is written to.
static auto stock_with_counted(RecordView<Stored> article, int deposit)
{
    return is_on(program_option::reorders_by_deposit) ? stock_with_minimum(article, deposit)
                                                      : live_stock(year_in_view());
}

static void show_deposits(
    CardLogic& card, RecordView<Stored> article, StockView stock, const DepositTitles& titles)
{
    Rows& deposits = card.rows_of(DEPO::deposit);
    for (int place = 0; place < deposit_count; ++place) {
        Row& row = deposits.add();
        row.set(DEPO::deposit, depocode_from_index(place));
        row.set(DEPO::deposit_name, titles.names[place]);
        row.set(DEPO::held, stock[Counter::in_deposit[place]]);
        if (article[kept_in_stock])
            row.set(DEPO::counted, article[stock_with_counted(article, place)][Counter::counted[place]]);
        // Taken from the cell after it was filled. For a service the cell stays unset, and
        // keep_counted then finds it as shown and leaves the count in the record alone.
        row.extra<ShownCount>() = {row[DEPO::counted]};
    }
    deposits.lock(refusal::rows_are_fixed);
    // A count can be typed only for an article that has a record, since keep_counted returns at
    // once for a new one.
    card.allow({DEPO::counted}, !card.card->is_new());
}

void show_stock(CardLogic& card)
{
    if (card.card->is_new() && !card.window)
        return;  // of thousands that are imported nobody sees it
    // A new card works from an empty record, so the helpers below need no case of their own for
    // it.
    const auto article = card.card->is_new() ? Record<Stored>() : Record<Stored>(card.card->bytes());
    const rules::Stock stock = stock_on_hand(article);
    const DepositTitles titles = update_tbde_stuff();
    card.set(FM01::MGGI, giacenza(stock));
    const bool is_service = !card.card->is_new() && !article[kept_in_stock];
    card.hide({FM01::MGGI, FM01::MGGL, FM01::MGGF}, is_service);
    // A service hides these two only when both are zero: what is still committed or on order stays
    // visible.
    card.hide(
        {committed, on_order}, is_service && article[committed].sign() == 0 && article[on_order].sign() == 0);
    show_counters(card, stock);
    update_val_medi(card, stock);
    show_valuations(card, article);
    // The counters above show a service's figures from its record, but its deposits and their
    // kinds are shown from an empty Stock.
    const rules::Stock held = article[kept_in_stock] ? stock : rules::Stock();
    UpdateGiaTipo(card, held, titles.kinds);
    show_deposits(card, article, held, titles);
}

// A service shows none, but keeps those of the time when it was goods.
void keep_counted(CardLogic& card)
{
    if (card.card->is_new())
        return;
    RecordRef<Stored> article(card.card->bytes());
    for (const Row& row : card.rows_of(DEPO::deposit)) {
        // Rows count from 1 and deposits from 0. The rows were added in the order of the deposits
        // and then locked, so the number is enough to find the place.
        const int place = row.number() - 1;
        StockRef stock = article[stock_with_counted(article, place)];
        // What was typed counts only while the cell still holds it.
        const bool is_typed = row.extra<TypedCount>() == row[DEPO::counted];
        // An untouched row is skipped when it holds what was shown or what the record has already.
        // Typing the shown quantity again isn't skipped: 12 typed over 12 is a new count, and
        // note_count gives it its day.
        const bool is_as_shown = row[DEPO::counted] == row.extra<ShownCount>().quantity
            || row[DEPO::counted] == stock[Counter::counted.at(place)];
        if (!is_typed && is_as_shown)
            continue;
        // With reorders by deposit only the quantity is set, without a day. Otherwise a blank cell
        // that nobody typed drops the count, while a typed 0 is noted as a count of 0.
        if (is_on(program_option::reorders_by_deposit))
            stock.set(Counter::counted[place], row[DEPO::counted]);
        else if (!is_typed && row.blank(DEPO::counted))
            forget_counts(article, {place, place + 1});
        else
            note_count(article, {{place, place + 1}, last_day_to_count(), row[DEPO::counted]});
    }
}

void stock_rules(CardLogic& card, Rules& r)
{
    card.rows_of(DEPO::deposit).rules.changed(DEPO::counted, [](Row& row) {
        row.extra<TypedCount>() = row[DEPO::counted];
        return 0;
    });
    // Uses the MGRO that show_valuations has put on the card.
    r.on({MGFI}, [](CardLogic& card) {
        card.set(SUMS::MGXP, calcola_indice_di_permanenza(card[SUMS::MGRO], card[MGFI]));
    });
}

bool used_in_dbmv_before_date(std::string_view article, DayNumber date)
{
    for (const StockYear year : {StockYear::current, StockYear::previous}) {
        for (const auto& row :
            scan_between(DBRM::by_article(article, year, date), DBRM::by_article(article, year))) {
            const auto movement = find_record(DBMV::by_number(row[DBRM::head]));
            if (MVReadCau(movement[DBMV::causal]).type != rules::MovementType::initial)
                return true;
        }
    }
    return false;
}

}
