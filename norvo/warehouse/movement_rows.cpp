/*
 * Keeps the rows of a movement card consistent while they are typed: a code brings in the article,
 * its units and a proposed value, and each later change runs through update_after_qta, which
 * derives the quantity and cost in pieces, the totals and the lots. The movement as last loaded is
 * kept in stored; stock and open orders are reckoned as the archive's figures without the stored
 * rows and with the shown ones. When the head changes, values that still equal the proposal by the
 * former terms follow it, while typed ones stay. load must have run before stock or orders are
 * asked for.
 */
#include "norvo/warehouse/movement_rows.h"

#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "database/network/watched.h"
#include "database/records.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/alternative_articles.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/kit_window.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/ordered_instead.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/rolls_of_order.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/table_values.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "norvo/warehouse/prints/article_layers.h"
#include "records/DBCF.h"
#include "records/DBMX.h"
#include "rules/article_prices.h"
#include "rules/evasion.h"
#include "rules/exact_price.h"
#include "rules/returned_goods.h"
#include "rules/row_values.h"
#include "rules/stock_layers.h"
#include "rules/stock_value.h"

#include <ranges>

namespace norvo {

using namespace DBRM;
using namespace DBMV::ROWS;
using namespace rules;

// ---- One row

static LireEuro get_scarico_def_val(const Article& article, DayNumber day)
{
    return discounted_price(sale_price(article, day), article[DBMG::discount]);
}

static bool has_sale_prices(MovementType type, int kind)
{
    using enum MovementType;
    // A movement without a type goes by the kind of card. With a type the kind no longer counts,
    // so a customer's return has sale prices even when it is a load.
    return type == none ? kind == DBMV::unload
                        : type == customer_return || type == sale || type == sale_to_invoice;
}

static LireEuro car_sca_default_val(
    const Article& article, const MovementRows::Terms& by, const Causal& causal, int kind)
{
    // Three sources, in this order: the sale price of the day less the article's discount; for a
    // purchase of own goods from a named party, the cost at that party on that date; for all else
    // the supplier's price, which is asked for without a date.
    if (has_sale_prices(causal.type, kind))
        return get_scarico_def_val(article, by.date);
    return causal.type == MovementType::purchase && !by.party.empty() && !causal.goods_of_others
        ? cost_of_purchase(article, by.party, by.date)
        : supplier_price(article, by.party);
}

static void show_article(Row& row, RecordView<DBMG::Stored> article)
{
    // The row's own unit and both its quantities are handed over, unlike in take_boxes_of_today,
    // which asks for the units of the article alone. update_after_qta relies on what is kept here.
    row.extra<Units>() = units_of(article, row[unit], {row[DBRM::quantity], row[fiscal_quantity]});
    row.set(MGDE, article[DBMG::description]);
    row.set(MVUF, article[DBMG::unit]);
    row.set(alternative_code, article[DBMG::alternative_code]);
}

// VAT is rounded on the whole row, unless the value with VAT was typed.
static LireEuro total_with_vat(const Row& row)
{
    // A value with VAT that differs from the calculated one is taken as typed and multiplied as it
    // stands. With 3 pieces at 0.33, VAT at 22% and totals in cents, the row gives 0.99 plus 0.22,
    // that is 1.21; if 0.41 was typed as the value with VAT, it gives 1.23.
    if (row[value_with_vat] != calc_p_con_iva_noarr(row[DBRM::unit_value], row[vat_rate]))
        return row[DBRM::quantity].at(row[value_with_vat]);
    const LireEuro total = row[DBRM::quantity].at(row[DBRM::unit_value]);
    return sum(total, vat_on(row[vat_rate], total));
}

static void ValToTot(Row& row)
{
    row.set(RMVT, row[DBRM::quantity].at(row[DBRM::unit_value]));
    row.set(MVTI, total_with_vat(row));
}

// Somebody has typed what the row's article costs: no correction of the head changes it.
namespace {
struct TypedValue {
    bool is_there = false;
};
}

static void take_value(Row& row)
{
    row.set(value_with_vat, calc_p_con_iva_noarr(row[DBRM::unit_value], row[vat_rate]));
}

static bool is_unit_of_article(Row& row)
{
    // This test also has an effect: when the row's unit is not among the units it keeps, they are
    // replaced by those of the article as it is now. take_value_of_unit and update_after_qta then
    // work with the new ones.
    Units& units = row.extra<Units>();
    if (!has_unit(units, row[unit]))  // the row's own may have another name by now
        units = units_of(find_record(DBMG::by_code(row[DBRM::article])));
    return has_unit(units, row[unit]);
}

static void take_value_of_unit(Row& row)
{
    GivenTerms& given = row.extra<GivenTerms>();
    const Units& units = row.extra<Units>();
    if (given.has_lost_unit(units))
        given.rename_unit(units.second);  // the first keeps its name while movements count in it
    // The price comes from the terms noted at the last update_after_qta, not from the figure now
    // in the row, so a renamed unit must have been put right in them before this.
    row.set(DBRM::unit_value, given.follow(row[unit], units).price);
    take_value(row);
    if (row[order] != 0 && !row.was_typed(DBRM::quantity.id))  // the order has said how many
        row.set(DBRM::quantity, given.holding(row[fiscal_quantity], units));
}

MovementRows::MovementRows(CardLogic& card)
    : card(card)
    , rows(card.rows())
    , of_lots(rows, {DBRM::article, MGDE, fiscal_quantity, RMSL}, [this]() -> LeavingShelf {
        return {earliest_expiry(this->card[DBMV::causal], this->card[DBMV::date]),
            refuses_expired_lots(this->card[DBMV::causal], this->card[DBMV::party]),
            get_magaref_from_code(this->card[DBMV::from_warehouse]),
            get_offset_from_code_deposito(this->card[DBMV::from_deposit])};
    })
{
}

std::string rounded_piece_in_words(const Row& row)
{
    const Dec cost = row[fiscal_value].euro;
    const Dec kept = cost.at(settings().euro_price_decimals);
    // Rounding is passed over in silence up to one hundredth of the cost. At two decimals 1.2345
    // becomes 1.23, and 100 times the difference is 0.45, less than the cost; 0.0149 becomes 0.01,
    // and 100 times the difference is 0.49, more than the cost, so it is told. A cost of zero
    // passes as kept.
    const bool is_kept
        = (kept - cost).absolute().times(100, most_price_decimals).compare(cost.absolute()) <= 0;
    if (is_kept || row[fiscal_quantity].sign() <= 0 || get_valuta_di_conto() != Currency::euro)
        return {};
    const std::string unit = row.extra<Units>().first;
    return "Un " + (unit.empty() ? "pezzo" : unit) + " costa " + figure_in_words(cost)
        + ", e nelle rimanenze diventa " + figure_in_words(kept)
        + ". Più decimali: Manutenzione > Impostazioni dell'azienda, Archivio, \"Dei prezzi in euro\"";
}

void MovementRows::tell_rounded_piece(const Row& row) const
{
    // Goes on for loads in a window alone. The words are handed over even when they are empty, as
    // after a cost has been corrected.
    if (CardWindow* const own
        = card.window && card.type() == DBMV::load ? open_card_window(*card.archive) : nullptr)
        own->tell_at_cell(row, DBRM::unit_value, rounded_piece_in_words(row));
}

void MovementRows::update_after_qta(Row& row)
{
    // Everything derived hangs on this step, so the unit, quantity, value and kept units must be
    // right before the call. Two boxes of 12 pieces at 24.00 become 24 pieces at 2.00. The terms,
    // the lots and the notice about rounding read these results, and so come after them.
    const FiscalValues fiscal
        = fiscal_values(row[unit], row[DBRM::quantity], row[DBRM::unit_value], row.extra<Units>());
    row.set(fiscal_quantity, fiscal.quantity);
    row.set(fiscal_value, fiscal.unit_value);
    row.extra<GivenTerms>().note(
        row[unit], {row[DBRM::unit_value]}, {row[DBRM::quantity], row[fiscal_quantity]});
    ValToTot(row);
    of_lots.quantity_changed(row);
    tell_rounded_piece(row);
}

// Without a quantity a total says nothing of the unit value.
void MovementRows::TotToVal(Row& row)
{
    if (!row.blank(DBRM::quantity))
        row.set(DBRM::unit_value, unit_price_that_gives(row[RMVT], row[DBRM::quantity].typed()));
}

std::string MovementRows::agent_for(RecordView<DBMG::Stored> article) const
{
    // Any choice other than the article's or the customer's agent gives an empty code. For the
    // customer's the article is not looked at, which is why metto_ag_in_rows can pass an empty
    // one.
    const std::int32_t source = company_status()[SYST::agent_choice];
    if (source == SYST::agent_of_article)
        return article[DBMG::agent];
    return source == SYST::agent_of_customer ? find_record(DBCF::by_code(card[DBMV::party]))[DBCF::CFAG] : "";
}

Record<DBRM::Stored> MovementRows::row_of(const Article& article) const
{
    // The record is made apart from the row, so that take_article can find out about a failed read
    // while the row still has its former contents.
    Dec rate;
    PercIva(article[DBMG::vat_code], rate);
    Record<DBRM::Stored> made;
    made.set(DBRM::article, article[DBMG::MGCD]).set(article_id, article.id).set(unit, article[DBMG::unit]);
    made.set(category, article[DBMG::category]).set(typology, article[DBMG::typology]);
    made.set(vat_code, article[DBMG::vat_code]).set(vat_rate, rate).set(agent, agent_for(article));
    made.set(DBRM::unit_value, default_value(article, terms()));
    return made;
}

void MovementRows::fill(Row& row, const Article& article, const Record<DBRM::Stored>& made)
{
    // The order counts: assign replaces the stored fields, show_article then sets the units, and
    // the lots are started before update_after_qta tells them the quantity. Forgetting the typed
    // value lets the new article's price follow the head again.
    row.assign(made);
    row.extra<TypedValue>() = {};
    show_article(row, article);
    take_value(row);
    of_lots.start(row, article[DBMG::has_lots]);
    update_after_qta(row);
}

void MovementRows::scrivo_rigamv(Row& row, const Article& article)
{
    fill(row, article, row_of(article));
}

void MovementRows::take_ordered(
    Row& row, const Article& article, RecordView<DBRM::Stored> of_order, const Units& units)
{
    // The row is first filled as if its code had been typed, then the order's terms are laid over
    // it. What was derived on the way used the article's units and price, so the units are
    // replaced and update_after_qta runs a second time. Goods that go back may lose the order's
    // value again in the last step.
    scrivo_rigamv(row, article);
    const auto copy = [&](const auto&... fields) { (row.set(fields, of_order[fields]), ...); };
    copy(order, order_row, order_number, unit, DBRM::quantity, DBRM::unit_value, vat_code, vat_rate,
        reference, agreement, agent);
    row.set(costs_as_ordered, true);
    row.extra<Units>() = units;
    take_value(row);
    update_after_qta(row);
    value_what_goes_back(row);
}

// ---- A code is typed

// With a bar code reader every code counts one piece.
bool MovementRows::add_to_earlier_row(Row& row, const Article& article)
{
    for (Row& earlier : rows) {
        // Only a row above with the article's own unit can take one more piece: adding 1 to a row
        // counted in boxes would add a whole box. Rows with a negative quantity are passed over,
        // as one more would reduce what goes back.
        if (earlier.number() >= row.number() || earlier[DBRM::article] != article[DBMG::MGCD]
            || earlier[unit] != article[DBMG::unit] || earlier[DBRM::quantity].sign() < 0)
            continue;
        if (card.window)
            platform::beep();
        earlier.set(DBRM::quantity, RowQuantity(earlier[DBRM::quantity].typed() + 1));
        update_after_qta(earlier);
        row.empty();
        rows.go_to(row, DBRM::article);
        return true;
    }
    return false;
}

std::int32_t MovementRows::kit2movrows(Row& row, const Article& kit)
{
    const std::optional<Dec> count = ask_kit_count(kit[DBMG::description]);
    // No count means that the question was declined. A row that had an article gets its former
    // code back and is otherwise untouched; a row that had none goes through the loop without
    // adding parts and is emptied below.
    if (!count && !row.blank(article_id)) {  // all else is still there
        row.set(DBRM::article, record_by_id<DBMG::Stored>(row[article_id])[DBMG::MGCD]);
        return 0;
    }
    const int first = row.number();
    int next = first;
    const database::AnswerWatch answers;
    for (const auto& part : scan(DBMX::by_head(kit.id))) {
        Article article;
        if (!count || !find_sold_article(part[DBMX::article], article).ok())
            continue;
        // Parts go in before the typed row, which moves down. For a kit of three parts typed in
        // row 5 they take rows 5, 6 and 7, and the typed row becomes 8.
        Row& made = rows.insert(next++);
        scrivo_rigamv(made, article);
        made.set(
            DBRM::quantity, RowQuantity(part[DBMX::quantity].times(*count, settings().quantity_decimals)));
        if (has_sale_prices(causal().type, card.type())) {  // those of a kit would raise the stock's value
            made.set(DBRM::unit_value, price_of_part(part, article, card[DBMV::date]));
            take_value(made);
        }
        value_what_goes_back(made);
        update_after_qta(made);
    }
    if (const std::int32_t unread = answers.result()) {
        // After a failed read the parts are taken out again one by one at the first place, until
        // the typed row is back at its old number. A kit is thus entered whole or not at all.
        while (row.number() > first)
            rows.remove(rows[first]);
        return unread;
    }
    row.empty();
    rows.go_to(row, DBRM::article);
    return 0;
}

// Of an order, before another article was typed over them.
struct MovementRows::ReplacedGoods {
    std::int32_t order = 0;  // as a row names it
    FormerGoods goods;
};

template <class Orders>
bool MovementRows::take_ordered_instead(Row& row, const Article& article, const ReplacedGoods& former)
{
    const auto from = find_record(Orders::by_internal_number(OrderReference::stored(former.order).order));
    // An order of another party than the card's is left alone, and the typed article is then
    // treated as an ordinary one.
    if (!from || is_of_another(from[Orders::party]))
        return false;
    const auto still_open = [&](const auto& ordered) {
        const auto named = movement_row_of(from, ordered);
        // What the archive has open does not yet reflect this card, so its unsaved part is taken
        // off. With 10 pieces open, 4 stored in this movement and 6 now shown, 2 are unsaved and 8
        // remain.
        return open_pieces<Orders>(ordered) - unsaved_of_order(named[order], named[order_row]);
    };
    const auto instead = find_ordered_instead<Orders>(from.id, article, former.goods, still_open);
    if (!instead)
        return false;
    auto made = movement_row_of(from, instead->row);
    made.set(DBRM::unit_value, instead->in_unit({made[DBRM::unit_value]}).price)
        .set(unit, instead->unit)
        .set(DBRM::quantity, instead->quantity);
    // Emptying and refilling the row would lose this mark, by which leaves_order later tells
    // whether the row may part from its order.
    const bool was_typed_first = row[typed_before_order];
    row.empty();
    take_ordered(row, article, made, instead->units);
    row.set(typed_before_order, was_typed_first);
    follow_orders();
    return true;
}

// A slip, too, leaves the row with its order: typed again, the former article is that one's.
bool MovementRows::take_ordered_instead(Row& row, const Article& article)
{
    ReplacedGoods former = row.extra<ReplacedGoods>();
    // An order the row still has goes before the remembered one, and its goods are noted before
    // the row is overwritten.
    if (row[order] != 0)
        former = {row[order], {row[unit], rules::pieces_of(row.record<DBRM::Stored>())}};
    if (former.order == 0)
        return false;
    const bool is_taken = OrderReference::stored(former.order).purchase
        ? take_ordered_instead<PurchaseOrders>(row, article, former)
        : take_ordered_instead<CustomerOrders>(row, article, former);
    // Kept whether or not something was taken. If not, take_article fills the row with a record
    // that names no order, and a further correction finds the order here.
    row.extra<ReplacedGoods>() = former;
    return is_taken;
}

std::int32_t MovementRows::take_article(Row& row)
{
    if (is_description(row[DBRM::article]))
        return refusal::no_description_rows;
    Article article;
    Result found = find_sold_article(row[DBRM::article], article);
    if (found.ok() && choose_alternative(article))
        found = find_sold_article(article[DBMG::MGCD], article);
    if (!found.ok())
        return found;
    // Another code may have led to the article already in the row. The row then takes the
    // article's main code and keeps its quantity, value and order, which a new fill would
    // overwrite.
    if (article.id == row[article_id])  // its own code again
        return row.set(DBRM::article, article[DBMG::MGCD]), 0;
    const bool counts_pieces = company_status()[SYST::uses_barcodes] && !unattended();
    if (counts_pieces && add_to_earlier_row(row, article))
        return 0;
    if (article[DBMG::kind] == DBMG::kit)
        return kit2movrows(row, article);
    if (take_ordered_instead(row, article))
        return 0;
    Record<DBRM::Stored> made;
    // All reads for the new record happen before the row is touched: if one fails, its code is
    // returned and the row still has its former figures.
    if (const std::int32_t unread = database::watched([&] { return made = row_of(article), 0; }))
        return unread;
    fill(row, article, made);
    if (counts_pieces) {
        row.set(DBRM::quantity, 1);
        // The value is settled while the fiscal quantity is still the former one, and
        // update_after_qta follows, as in add_rules.
        value_what_goes_back(row);
        update_after_qta(row);
        rows.go_to(rows[row.number() + 1], DBRM::article);
    }
    return 0;
}

void MovementRows::add_rules(RowRules& r)
{
    // Where a field has several handlers they are listed in the order in which their results are
    // needed. A quantity is first checked for goods that go back, which compares it with the
    // former fiscal quantity, and then update_after_qta replaces that. A typed total first becomes
    // a unit value, and value_has_changed then works on it.
    r.clears(DBRM::article).changed(DBRM::article, [this](Row& row) { return take_article(row); });
    r.test(unit, is_unit_of_article, refusal::unit_not_of_article);
    r.changed(unit, [](Row& row) { return take_value_of_unit(row), 0; });
    r.changed(DBRM::quantity, [this](Row& row) { return value_what_goes_back(row), 0; });
    r.changed(RMVT, [this](Row& row) { return TotToVal(row), 0; });
    for (const FieldId value : std::initializer_list<FieldId> {DBRM::unit_value, RMVT})
        r.changed(value, [this](Row& row) { return value_has_changed(row), 0; });
    for (const FieldId figure : std::initializer_list<FieldId> {unit, DBRM::quantity})
        r.changed(figure, [this](Row& row) { return update_after_qta(row), 0; });
    // For display, the article's texts, the totals and the noted terms are set. The fiscal
    // quantity and value stay as they were stored, even if the article's units have changed since.
    r.shown([](Row& row) {
        show_article(row, find_record(DBMG::by_code(row[DBRM::article])));
        ValToTot(row);
        row.extra<GivenTerms>().note(
            row[unit], {row[DBRM::unit_value]}, {row[DBRM::quantity], row[fiscal_quantity]});
    });
    r.links({order, order_row, order_number, order_mark, order_quantity});
    r.loses(DBRM::quantity, warning::quantity_without_article)
        .loses(DBRM::unit_value, warning::value_without_article);
    r.saving(DBRM::quantity, [this](Row& row) {
        if (names_article(row[DBRM::article]) && row.blank(DBRM::quantity))
            return warning::row_without_quantity;
        // The answer about lots is softened in two cases. If the stored movement corrects a count,
        // a row without enough lots gives a warning in place of the refusal. For an initial stock
        // each answer is dropped but that one, which becomes a warning if some lots were named.
        const std::int32_t uncovered = of_lots.check(row);
        if (uncovered == refusal::row_without_lots && stored.head[DBMV::corrects_count])
            return warning::lots_of_other_quantity;  // what a count lacks may have had none
        if (causal().type != MovementType::initial)
            return uncovered;
        const bool has_some = !row.extra<KeptLots>().lots.empty();  // an opening stock may go without
        return uncovered == refusal::row_without_lots && has_some ? warning::lots_of_other_quantity : 0;
    });
    r.total(DBMV::SUMS::MVTV, RMVT).total(DBMV::SUMS::MVT2, MVTI);
    r.total(DBMV::SUMS::MVTQ, typed(DBRM::quantity)).total(DBMV::SUMS::MVTF, fiscal_quantity);
    r.entered([this](Row&) { Mov_Upd_Status(); }).after_change([this] { Mov_Upd_Status(); });
}

// ---- All rows

Record<DBMV::Stored> MovementRows::head() const
{
    Record<DBMV::Stored> made;
    CopyKt2Image(card.values, LockCard(*card.archive, made));
    return made.set(DBMV::kind, card.type());
}

StockYear MovementRows::year() const
{
    // A stored movement stays in the year of its stored head, even while another date is being
    // typed.
    return card.card->is_new() ? year_in_view() : year_of(stored.head);
}

Causal MovementRows::causal() const
{
    return MVReadCau(card[DBMV::causal]);
}

MovementRows::Whole MovementRows::as_shown() const
{
    Whole shown;
    shown.head = head();
    for (const Row& row : rows)
        shown.rows.emplace_back(rows.stored(row));
    return shown;
}

Result MovementRows::load()
{
    deposit_kinds = update_tbde_stuff().kinds;
    orders.start();
    // The rows must already be on the card, as this copy of them is what later counts as saved.
    // The head is then replaced by the card's own bytes. stock_before and unsaved_of_order
    // subtract these rows, so a stale copy would count goods twice.
    stored = card.card->is_new() ? Whole() : as_shown();
    stored.head = Record<DBMV::Stored>(card.card->bytes());
    asked_goods = {};
    answers.forget();
    if (!card.card->is_new())
        asked_goods = goods();
    const Result read = of_lots.load(card.card->id(), stored.head[DBMV::date]);
    // Runs even when the lots could not be read, so that the columns and the last date fit the
    // card; the failure is returned afterwards.
    date_has_changed();
    return read;
}

void MovementRows::date_has_changed()
{
    // Kept while the date is blank, so that terms can still propose prices by the last known day.
    if (!card.blank(DBMV::date))
        last_date = card[DBMV::date];
    shelf_has_changed();
}

void MovementRows::shelf_has_changed()
{
    const LotUse use = lot_use_on_card(card.type());
    of_lots.use_for(use, card[DBMV::date]);
    card.hide({RMSL}, !keeps_lots(use));
}

void MovementRows::metto_ag_in_rows(std::string_view former_party)
{
    const bool follows_party = company_status()[SYST::agent_choice] == SYST::agent_of_customer;
    const std::string of_party = agent_for(Record<DBMG::Stored>());
    const std::string former = find_record(DBCF::by_code(former_party))[DBCF::CFAG];
    for (Row& row : rows)
        if (row.blank(agent) || (follows_party && row[order] == 0 && row[agent] == former))
            row.set(agent, of_party);
}

void MovementRows::set_value(Row& row, const LireEuro& in_its_unit)
{
    // Does not mark the value as typed, unlike value_has_changed, so a value set here can still
    // follow a later change of the head.
    row.set(DBRM::unit_value, in_its_unit);
    row.set(costs_as_ordered, false);
    take_value(row);
    update_after_qta(row);
}

static LireEuro price_in_unit(const Row& row, const LireEuro& of_piece)
{
    const Units& units = row.extra<Units>();
    // Takes a price for the article's first unit to the unit of the row: at 12 pieces a box, 2.00
    // a piece becomes 24.00 a box.
    return terms_in_unit({of_piece}, units.first, row[unit], units).price;
}

MovementRows::Terms MovementRows::terms() const
{
    return {card[DBMV::causal], card.blank(DBMV::date) ? last_date : card[DBMV::date], card[DBMV::party]};
}

bool MovementRows::goes_back(const Row& row, const Terms& by) const
{
    // The sign of what would be loaded decides, not that of the typed figure alone: the causal and
    // the kind of card have their say. A quantity of zero does not go back.
    return pieces_loaded(MVReadCau(by.causal), card.type(), row[DBRM::quantity].typed()).sign() < 0;
}

// By the rows above, too
std::optional<LireEuro> MovementRows::cost_of_newest_load(const Row& goes_back, const Terms& by) const
{
    const std::string article = goes_back[DBRM::article];
    StockLayers layers;
    // The loads in the archive are read without this card, whose rows above are then added as they
    // now stand. Leaving out the card's number would count its stored rows as well. A failed read
    // gives no cost, and cost_of turns to its other sources.
    if (!read_loads(article, year(), by.date, card.card->id(), layers).ok())
        return {};
    const Causal causal = MVReadCau(by.causal);
    for (int above = 1; above < goes_back.number(); ++above)
        if (rows[above][DBRM::article] == article)
            layers.load(pieces_loaded(causal, card.type(), rows[above][fiscal_quantity]),
                rows[above][fiscal_value], by.party);
    return newest_cost(layers, by.party);
}

LireEuro MovementRows::cost_of(const Row& goes_back, const Terms& by) const
{
    if (const auto of_load = cost_of_newest_load(goes_back, by))
        return price_in_unit(goes_back, *of_load);
    // Reached when no load gives a cost. The article's figures are then read in the warehouse the
    // card works on, the receiving one for a load. If they give zero too, the first other row of
    // the article with a cost lends its own, which is per piece like the rest.
    const std::string warehouse = card[card.type() == DBMV::load ? DBMV::to_warehouse : DBMV::from_warehouse];
    const auto article
        = find_record(DBMG::by_code(goes_back[DBRM::article]), get_magaref_from_code(warehouse));
    LireEuro cost = article ? cost_of_correction(article) : LireEuro();
    for (const Row& other : rows)  // its first goods may have come with the same delivery
        if (cost == LireEuro() && &other != &goes_back && other[DBRM::article] == goes_back[DBRM::article])
            cost = other[fiscal_value];
    return price_in_unit(goes_back, cost);
}

static bool is_same_price(const LireEuro& one, const LireEuro& other)  // another unit may have rounded it
{
    return rounded(one, Figure::unit_price) == rounded(other, Figure::unit_price);
}

// At another value, or none, what goes back would change the worth of the goods that stay.
void MovementRows::value_what_goes_back(Row& row)
{
    if (!goes_back(row, terms()))
        return;
    const auto is_only_proposed = [&] {
        const auto article = find_record(DBMG::by_code(row[DBRM::article]));
        // The fiscal quantity still belongs to the former quantity here. If 5 is changed to -5,
        // the row did not go back before, so a value equal to the usual proposal is replaced by
        // the cost. If -5 is changed to -6, the value in the row is left as it is.
        const bool went_back = pieces_loaded(causal(), card.type(), row[fiscal_quantity]).sign() < 0;
        return !went_back && row[order] == 0
            && is_same_price(row[DBRM::unit_value], price_in_unit(row, default_value(article, terms())));
    };
    if (row[DBRM::unit_value] != LireEuro() && !is_only_proposed())
        return;
    row.extra<TypedValue>() = {};
    set_value(row, cost_of(row, terms()));
}

// What goes back of the same delivery, in a row below, costs what its goods do.
void MovementRows::value_has_changed(Row& row)
{
    // Must be read before update_after_qta replaces it: it is how the rows of the same delivery
    // are recognised below.
    const LireEuro former = row[fiscal_value];
    row.extra<TypedValue>().is_there = !row.blank(DBRM::unit_value);
    row.set(costs_as_ordered, false);
    take_value(row);
    update_after_qta(row);
    if (card.type() != DBMV::load || row[fiscal_quantity].sign() <= 0
        || causal().type == MovementType::customer_return)
        return;
    for (int below = row.number() + 1; below <= rows.count(); ++below) {
        Row& other = rows[below];
        const Dec pieces = other[fiscal_quantity];
        // Amounts are compared, not unit costs, so that small differences from rounding in another
        // unit do not matter. After a load of 10 pieces at 2.00, a row of -3 at 2.00 follows when
        // 2.50 is typed above. A later load at the same former cost ends the search, since what
        // follows may be its own.
        if (other[DBRM::article] != row[DBRM::article]
            || amount_of(pieces, other[fiscal_value]) != amount_of(pieces, former))
            continue;
        if (pieces.sign() > 0)
            return;
        if (pieces.sign() == 0)
            continue;
        set_value(other, price_in_unit(other, row[fiscal_value]));
    }
}

void MovementRows::take_boxes_of_today()
{
    if (is_return(card[DBMV::causal]))
        return;
    for (Row& row : rows) {
        const auto article = find_record(DBMG::by_code(row[DBRM::article]));
        const RowUnit made {row[DBRM::quantity], row[fiscal_quantity]};
        if (!article || row[order] != 0 || made.quantity.sign() <= 0 || goes_back(row, terms())
            || !holds_other_pieces_today(article, row[unit], made))
            continue;
        const LireEuro price = default_value(article, terms());
        // Has to be asked before the units are replaced, as price_in_unit converts by those the
        // row keeps. If a box of 12 at 24.00 now holds 10 and a piece costs 2.00, a proposed price
        // becomes 20.00, while a typed 23.00 a box stays.
        const bool is_proposed = is_same_price(row[DBRM::unit_value], price_in_unit(row, price));
        row.extra<Units>() = units_of(article);
        row.extra<GivenTerms>() = {};
        set_value(row, is_proposed ? price_in_unit(row, price) : row[DBRM::unit_value]);
    }
}

void MovementRows::reprice(Price which)
{
    platform::beep();
    for (Row& row : rows) {
        const auto article = find_record(DBMG::by_code(row[DBRM::article]));
        const LireEuro price = which == Price::of_first_supplier
            ? article[DBMG::supplier[0]][DBMG::Supplier::price]
            : article[live_stock(StockYear::previous)][DBMG::Stock::last_cost];
        // Rows whose article has no such price keep the value they have.
        if (price == LireEuro())
            continue;
        set_value(row, price_in_unit(row, price));
    }
}

static bool leaves_unsold(MovementType type)
{
    using enum MovementType;
    return type == other_unload || type == consumption || type == correction;
}

// Goods that come in by no purchase, as from another warehouse, cost what they did, whatever their supplier
// asks by now. Those that are lost, used up or given away do where nobody has written what he asks.
LireEuro MovementRows::default_value(const Article& article, const Terms& by) const
{
    const Causal causal = MVReadCau(by.causal);
    const LireEuro price = car_sca_default_val(article, by, causal, card.type());
    const bool lacks_price = price == LireEuro() && leaves_unsold(causal.type);
    // The average is sought for goods that come in by other_load, or that leave unsold and have no
    // price. Goods of others keep the price found so far, even if it is zero.
    if ((causal.type != MovementType::other_load && !lacks_price) || causal.goods_of_others)
        return price;
    Stock everywhere;
    // The average is taken over the stock of all listed warehouses, each without this card's
    // stored rows, so that a movement does not influence its own value. If it comes to zero, the
    // first price stands.
    for (const std::string& warehouse : warehouse_codes())
        add_later(everywhere, stock_before(article[DBMG::MGCD], get_magaref_from_code(warehouse)));
    const LireEuro cost = average_cost(everywhere);
    return cost != LireEuro() ? cost : price;
}

LireEuro MovementRows::proposal(const Row& row, const Article& article, const Terms& by) const
{
    return goes_back(row, by) ? cost_of(row, by) : price_in_unit(row, default_value(article, by));
}

bool MovementRows::has_proposed_value(const Row& row) const
{
    if (row[costs_as_ordered])
        return true;
    Article article;
    return !row.extra<TypedValue>().is_there && find_sold_article(row[DBRM::article], article).ok()
        && is_same_price(row[DBRM::unit_value], proposal(row, article, terms()));
}

std::int32_t MovementRows::follow_proposal(const Terms& former)
{
    const database::AnswerWatch answers;
    struct Proposed {
        Row* row;
        Article article;
        LireEuro value;
    };
    std::vector<Proposed> proposed;  // found before any changes: the rows above may tell what the others cost
    for (Row& row : rows) {
        Article article;
        if (row[order] != 0 || row.extra<TypedValue>().is_there
            || !find_sold_article(row[DBRM::article], article).ok())
            continue;
        const LireEuro value = proposal(row, article, former);
        // A row follows the head if its value is still what the former terms propose. One that
        // differs was settled in some other way and is left out.
        if (is_same_price(row[DBRM::unit_value], value))
            proposed.push_back({&row, std::move(article), value});
    }
    for (const auto& [row, article, value] : proposed) {
        const LireEuro now = proposal(*row, article, terms());
        // Asked before each change, because a failed read could pass for a price of zero. A
        // failure in the first loop is seen here too, before a value has been set.
        if (const std::int32_t unread = answers.result())
            return unread;
        // If the new terms know no price, the old value stays. Goods that go back are the
        // exception and take even a zero cost.
        if (now != value && (now != LireEuro() || goes_back(*row, terms())))
            set_value(*row, now);
    }
    return answers.result();
}

bool MovementRows::is_of_another(std::string_view party_of_order) const
{
    // Compares kinds by their order, so it relies on load and unload being at the start of them.
    // With no party on the card an order counts as nobody else's.
    return card.type() <= DBMV::unload && !card.blank(DBMV::party) && card[DBMV::party] != party_of_order;
}

static std::string party_of_order(std::int32_t reference)
{
    const auto [number, is_purchase] = OrderReference::stored(reference);
    return is_purchase ? find_record(DBAQ::by_internal_number(number))[DBAQ::party]
                       : find_record(DBOR::by_internal_number(number))[DBOR::party];
}

bool MovementRows::leaves_order(const Row& row) const
{
    // A row that was typed before it was tied to an order can stand without it. One without that
    // mark stays tied, and check_party then asks about the other party.
    return row[order] != 0 && row[typed_before_order] && is_of_another(party_of_order(row[order]));
}

namespace {

// What a row's order says of the movement, and of the row.
struct Ordered {
    Record<DBMV::Stored> head;
    Record<DBRM::Stored> row;
};

}

template <class Orders> static Ordered as_ordered(const Row& row)
{
    const std::int32_t number = OrderReference::stored(row[order]).order;
    const auto head = find_record(Orders::by_internal_number(number));
    return {movement_head_of(head),
        movement_row_of(head, find_record(Orders::rows_by_head(number, row[order_row])))};
}

void MovementRows::leave_order(Row& row)
{
    // The order is read while the row still names it; the links are cleared further down.
    const auto& [head, ordered] = OrderReference::stored(row[order]).purchase
        ? as_ordered<PurchaseOrders>(row)
        : as_ordered<CustomerOrders>(row);
    // What came with the order is withdrawn if it is still the same. Costs or an agent that
    // somebody has changed since are kept.
    if (card[DBMV::transport_costs] == head[DBMV::transport_costs])
        card.clear(DBMV::transport_costs);
    if (row[agent] == ordered[agent])
        row.set(agent, agent_for(find_record(DBMG::by_code(row[DBRM::article]))));
    for (const FieldId link : std::initializer_list<FieldId> {
             order, order_row, order_number, order_mark, order_quantity, reference, agreement})
        row.clear(link);
    row.set(typed_before_order, false);
}

void MovementRows::leave_orders_of_others(const Terms& former)
{
    for (Row& row : rows) {
        if (leaves_order(row))
            leave_order(row);
        Article article;  // pieces beyond an order cost what its own do
        if (row[order] == 0 && row[costs_as_ordered] && find_sold_article(row[DBRM::article], article).ok()) {
            // Valued by the former terms, so that follow_proposal, given the same ones, recognises
            // the value as proposed and takes it on to the new party. set_value has dropped the
            // mark costs_as_ordered, and the next line restores it for a row left without a value.
            set_value(row, proposal(row, article, former));
            row.set(costs_as_ordered, row.blank(DBRM::unit_value));  // the next order may tell it
        }
    }
}

std::int32_t MovementRows::check_party() const
{
    for (const Row& row : rows) {
        const std::string party = row[order] == 0 || leaves_order(row) ? "" : party_of_order(row[order]);
        if (!party.empty() && is_of_another(party))  // a name is read before anything is asked
            return has_record(DBCF::by_code(card.text(DBMV::party))) ? warning::movement_of_another
                                                                     : refusal::not_in_archive;
    }
    return 0;
}

TakenOrders::Parts MovementRows::unsaved_of_orders() const
{
    TakenOrders::Parts parts;
    for (const Row& row : rows)
        if (row[order] != 0)
            parts[{row[order], row[order_row]}] = unsaved_of_order(row[order], row[order_row]);
    // Several rows may name the same order row. The sum already covers them all, so writing it
    // again under the same key changes nothing.
    return parts;
}

void MovementRows::follow_orders()
{
    orders.follow(unsaved_of_orders());
}

void MovementRows::ask_about_last_rolls()
{
    answers.start_try();
    norvo::ask_about_last_rolls<DBRM::Stored>(rows, stored.rows,
        {DBRM::article, fiscal_quantity, order, order_row, completes_order}, unsaved_of_orders(), answers);
}

AskedGoods MovementRows::goods() const
{
    return {card[DBMV::date], card[DBMV::party], buys_or_sells(card[DBMV::causal]),
        norvo::typed_goods(rows, DBRM::article, fiscal_quantity, order),
        typed_rows(rows, DBRM::article, order)};
}

std::set<std::string> MovementRows::articles_of_orders() const
{
    return norvo::articles_of_orders(stored.rows, DBRM::article, order);
}

std::int32_t MovementRows::check_orders()
{
    // The links are brought up to date first, because unsaved_of_orders counts by order and row
    // number. The stored movement is read again if it has rows of orders, so that both sides of
    // the difference use the same numbers. The questions about shortage and prices come last, and
    // an answer other than zero ends the check.
    orders.follow_moved_rows(rows, order, order_row);
    const auto is_of_order = [](const auto& row) { return row[order] != 0; };
    if (Whole now; std::ranges::any_of(stored.rows, is_of_order) && read_card(card.card->id(), now).ok())
        TakenOrders::follow_stored_rows(rows, stored.rows, std::move(now.rows), order, order_row);
    if (orders.are_short(unsaved_of_orders()))
        if (const std::int32_t answer = ask_before_save(card, warning::order_taken_meanwhile, DBRM::article))
            return answer;
    return ask_before_save(card, orders.question_about_prices(), DBRM::unit_value);
}

// ---- Stock

Stock MovementRows::stock_before(std::string_view code, Warehouse warehouse) const
{
    const auto article = find_record(DBMG::by_code(code), warehouse);
    // The stored rows are counted backwards: with 100 on hand and a stored unload of 10, the stock
    // before this movement is 110. A new card has no stored rows and changes nothing.
    const bool begins_year = causal().type == MovementType::initial;  // in place of what last year has left
    Stock stock = begins_year ? Stock(article[live_stock(year())].bytes()) : stock_on_hand(article, year());
    const Movement movement(stored.head, MVReadCau(stored.head[DBMV::causal]));
    for (const auto& row : stored.rows)
        if (row[DBRM::article] == code)
            local_DoAggMG(movement, row, stock, warehouse, Counting::undo);
    return stock;
}

Dec MovementRows::get_qt_bmvrows(std::string_view code) const
{
    Dec sum;
    // Summed in pieces, since rows of one article may be in different units.
    for (const Row& row : rows)
        if (row[DBRM::article] == code)
            sum = sum + row[fiscal_quantity];
    return sum;
}

template <class Orders>
static Dec pieces_taken(std::int32_t order, int number, RecordView<DBRM::Stored> by, std::int32_t kind)
{
    Record<typename Orders::Row> ordered;
    // The order's row is read when the sign may turn for this kind of card; otherwise an empty
    // record is enough and a read is spared.
    if (turns<Orders>(-1, kind))  // all others count as they were typed
        ordered = Record<typename Orders::Row>(find_record(Orders::rows_by_head(order, number)));
    return moved_by<Orders>(ordered, by, [kind](std::int32_t) { return kind; }).pieces;
}

Dec MovementRows::unsaved_of_order(std::int32_t reference, int number) const
{
    const auto [from, is_purchase] = OrderReference::stored(reference);
    const auto pieces_of = [&](RecordView<DBRM::Stored> row) {
        if (row[order] != reference || row[order_row] != number)
            return Dec();
        return TakenOrders::part_at(number,
            is_purchase ? pieces_taken<PurchaseOrders>(from, number, row, card.type())
                        : pieces_taken<CustomerOrders>(from, number, row, card.type()));
    };
    // Shown less stored: 6 pieces now and 4 as loaded give 2, and a row reduced from 4 to 1 gives
    // -3, which the order gets back.
    Dec sum;
    for (const Row& row : rows)
        sum = sum + pieces_of(row.record<DBRM::Stored>());
    for (const auto& row : stored.rows)
        sum = sum - pieces_of(row);
    return sum;
}

void MovementRows::Mov_Upd_Status()
{
    Row& current = rows.current();
    // Without an article there is no stock to look up, and the figures are left as they are.
    if (!current.filled())
        return;
    const Movement movement(head(), causal());
    const bool arrives = card.type() == DBMV::load || card.type() == DBMV::between_deposits;
    const Warehouse warehouse = arrives ? movement.to : movement.from;
    const std::string code = current[DBRM::article];
    // The stock as it would be once the card is saved: stored rows undone, shown rows applied.
    // With 100 on hand, 10 stored as unloaded and 15 now shown, it comes to 95. Each row of the
    // article counts, not just the current one.
    Stock stock = stock_before(code, warehouse);
    for (const Row& row : rows)
        if (row[DBRM::article] == code)
            local_DoAggMG(movement, row.record<DBRM::Stored>(), stock, warehouse);

    const StockByKind held
        = calcgiac(stock, movement.causal.goods_of_others ? deposits_of_others : own_deposits, deposit_kinds);
    current.set(MVGI, giacenza(stock));
    current.set(MVDI, held.available);
    current.set(MVIM, held.unavailable);
    current.set(MVPT, held.with_others);
}

std::string MovementRows::about(const Row& row) const
{
    std::string line = "Riga " + std::to_string(row.number()) + " · " + row[MGDE];
    // An order without a number of its own in the row is named by its internal one.
    if (const std::int32_t from = OrderReference::stored(row[order]).order)
        line += " · ordine " + std::to_string(row.blank(order_number) ? from : row[order_number]);
    if (const std::string lots = of_lots.summary(row); !lots.empty())
        line += " · " + lots;
    return line;
}

}
