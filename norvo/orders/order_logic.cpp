/*
 * Runs the card of an order, for customers and suppliers from one template, on top of what
 * TradeCard does for all trade. What was read is kept beside what is typed (stored_head,
 * stored_open, AsStored in the rows), so that numbers, stock and evaded goods can be compared with
 * it. Before a save the stored rows are scanned again, because deliveries may have evaded some of
 * them meanwhile, and those are put back. Confirming and printing save the card first, work on the
 * stored order through confirm_order, and then show the card afresh.
 */
#include "norvo/orders/order_logic.h"

#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/orders.h"
#include "common/stock.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/card_files.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/first_question.h"
#include "norvo/orders/order_confirmation.h"
#include "norvo/orders/order_print.h"
#include "norvo/orders/prints/order_movements.h"
#include "norvo/prints/viewer.h"
#include "norvo/sales/advance_of_order.h"
#include "norvo/sales/document.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/evaded_value.h"

namespace norvo {

using rules::Dec;

template <class Side>
OrderCard<Side>::OrderCard(const OrderForms& forms)
    : TradeCard(Side::fields, forms.trade, Side::Head::length)
    , head(head_bytes)
    , shown_in(forms)
{
}

// ---- A card comes

template <class Side> void OrderCard<Side>::to_form(bool copy)
{
    // stored_open adds up the awaited pieces by article, so two rows of one article with 5 and 3
    // count as 8. show_stock takes them off the article's figures, which include them already. A
    // copy has nothing stored yet, so its map stays empty.
    TradeCard::to_form(copy);
    new_number = 0;
    stored_head.assign(head);
    stored_open.clear();
    for (const Row& row : rows()) {
        if (!copy && is_article(trade_row(row)))
            stored_open[row[Side::article]] = stored_open[row[Side::article]] + awaited_pieces(row);
    }
}

template <class Side> void OrderCard<Side>::new_card(bool copy)
{
    TradeCard::new_card(copy);
    stored_open.clear();
    if (copy)
        start_copy();
    else
        head.assign(new_order<Side>(proposed_date()));
    // Whatever number came with the copy or the new head goes; the internal number identifies the
    // card until then.
    trade.head.set(&OfHead::number, 0);  // its confirmation gives it one
    head.set(Side::internal_number, next_card_number(Side::last_internal_number));
    show_head();
}

static constexpr Field review_fields[] = {DBOR::review_date, DBOR::review_passed, DBOR::corrective_actions,
    DBOR::second_review_date, DBOR::second_review_passed};

// A draft of today, without the days of delivery that have passed, and without what was paid, granted or
// found for the original.
template <class Side> void OrderCard<Side>::start_copy()
{
    trade.head.set(&OfHead::date, proposed_date());
    write_due_dates(trade.head, {});
    for (const OfHead::Amount& paid : trade.fields.payments)
        trade.head.set(paid, {});
    if constexpr (!Side::purchases) {
        if (is_on(program_option::reseller)) {
            head.set(DBOR::web_reference, "");  // it says with which document the original has left
        } else {                                // a reseller has other things in these fields
            for (const Field& field : review_fields)
                field.copy(Record<DBOR::Stored>(), head);
        }
        // The state has to be read here, before it is set to to_confirm further down for every
        // copy.
        if (head[DBOR::state] == lors::evaded)  // he orders again, and gives that a number of its own
            head.set(DBOR::their_reference, "");
        if (head[DBOR::installation_date] < today())
            head.set(DBOR::installation_date, 0);
        for (const auto& advance : DBOR::advance)
            std::ranges::fill(head[advance].bytes(), std::byte {});
        head.set(DBOR::credit_state, DBDF::within_credit);
    }
    head.set(Side::marks, 0u).set(Side::state, lors::to_confirm);
    // The head's day is settled before the rows, which take it over. A row whose day has passed
    // gets the head's day if that is still to come, else 0. Rows with a day of 0 count as passed
    // too, and so follow the head.
    if (head[Side::delivery_date] < today())
        head.set(Side::delivery_date, 0);
    for (Row& row : rows()) {
        if (row[Side::row_delivery_date] < today() && is_article(trade_row(row)))
            row.set(Side::row_delivery_date, head[Side::delivery_date]);
    }
}

template <class Side> void OrderCard<Side>::shown()
{
    main_fields_set_opt(head[Side::confirmed] ? refusal::confirmed_order : 0);
}

template <class Side> void OrderCard<Side>::main_fields_set_opt(std::int32_t reason)
{
    // With reason 0 the type and the suffix are open. The number opens only on a confirmed order;
    // on a draft it stays locked whatever the reason, since confirm_order is what gives it one.
    const OfHead& field = trade.fields.head;
    lock({field.type, field.suffix}, reason);
    lock({field.number}, head[Side::confirmed] ? reason : refusal::number_at_confirmation);
}

template <class Side> Heading OrderCard<Side>::heading()
{
    const OfHead& field = trade.fields.head;
    const std::string number = fill_numdoc_from_fields((*this)[field.number], (*this)[field.suffix]);
    return heading_of(head[Side::confirmed] ? MGetString(text_id::ORTI, {number}) : "Ordine",
        list_entry(id("lors"), head[Side::state]));
}

// ---- The head

template <class Side> void OrderCard<Side>::rules(Rules& table)
{
    const OfHead& field = trade.fields.head;
    table.changed(field.party, [this](CardLogic&) { return check_party(); });
    TradeCard::rules(table);
    table.on({}, [this](CardLogic&) { shown(); });
    on_change(table, {field.type}, [this] { return type_changed(); });
    on_change(table, {field.causal}, [this] { return causal_changed(); });
    on_change(table, {field.reason}, {}, DueDates::afresh);
    // No day at all passes, and so does the order's own date; only an earlier day is refused. The
    // rows have the same test in row_rules.
    table.test(
        Side::delivery_date,
        [this](CardLogic&) {
            return blank(Side::delivery_date)
                || (*this)[Side::delivery_date] >= (*this)[trade.fields.head.date];
        },
        refusal::delivery_before_order);
    on_change(table, {Side::delivery_date}, [this] { delivery_changed(); });
    // The stock columns depend on the type, the causal and the deposits, so a change of any of
    // these works them out again for the current row.
    on_change(table,
        {field.type, field.causal, field.from_warehouse, field.from_deposit, field.to_warehouse,
            field.to_deposit},
        [this] { show_stock(rows().current()); });
}

template <class Side> std::int32_t OrderCard<Side>::check_party() const
{
    // Party codes start with their kind, C or F: a code with F on a customer's order is refused
    // with customer_needed. An empty party passes here.
    const std::string party = (*this)[trade.fields.head.party];
    if (party.empty() || party.starts_with(Side::purchases ? 'F' : 'C'))
        return 0;
    return Side::purchases ? refusal::supplier_needed : refusal::customer_needed;
}

template <class Side> std::int32_t OrderCard<Side>::type_changed()
{
    if (kind_of(find_record(TBTD::by_code(trade.head[&OfHead::type]))) != Side::document)
        return refusal::not_an_order_type;
    take_type(trade.head);
    new_number = 0;
    // A draft has no number under any type. For a confirmed order new_number tells before_save and
    // writing that the order is moving to another type's numbers. Say number 12 of type A is moved
    // to B and the head then shows 40: new_number is 40. Moved back to A, the order gets its
    // stored 12 and suffix again, and new_number stays 0, so no number is used up.
    if (!head[Side::confirmed]) {
        trade.head.set(&OfHead::number, 0);
        return 0;
    }
    const TradeHead stored(trade.fields.head, stored_head.bytes());
    if (stored[&OfHead::type] != trade.head[&OfHead::type]) {
        new_number = trade.head[&OfHead::number];
    } else {
        trade.head.set(&OfHead::number, stored[&OfHead::number]);
        trade.head.set(&OfHead::suffix, stored[&OfHead::suffix]);
    }
    return 0;
}

template <class Side> std::int32_t OrderCard<Side>::causal_changed()
{
    const std::int32_t refusal = check_causal(trade.head[&OfHead::causal]);
    if (refusal == 0) {
        // take_causal is given the former causal too, taken from the head as it was before this
        // change.
        std::vector<std::byte> before = followed_head();
        take_causal(trade.head, TradeHead(trade.fields.head, before)[&OfHead::causal]);
    }
    return refusal;
}

// Rows with another day than the order had have their own, and so have those where one was typed; all have
// where purchases say when goods come.
template <class Side> void OrderCard<Side>::delivery_changed()
{
    if (!Side::purchases && is_on(program_option::dates_from_purchases))
        return;
    std::vector<std::byte> before = followed_head();
    const DayNumber former = RecordRef<typename Side::Head>(before)[Side::delivery_date];
    // With the order's day going from 10 to 15, a row with 10 that nobody typed goes along, and so
    // does one without a day. A row with 12 stays, and so does one where 10 was typed by hand.
    const auto has_own = [&](const Row& row) {
        return !row.blank(Side::row_delivery_date)
            && (row[Side::row_delivery_date] != former || row.was_typed(Side::row_delivery_date.id));
    };
    for (Row& row : rows()) {
        if (!is_article(trade_row(row)) || keeps_terms(row) || has_own(row))
            continue;
        row.set(Side::row_delivery_date, head[Side::delivery_date]);
        show_row(row);
    }
}

template <class Side> void OrderCard<Side>::show_totals()
{
    TradeCard::show_totals();
    // The evaded part keeps the value that follows from the row as it was stored, even if the row
    // has been edited since. This comes after the base has worked out the totals and before
    // progress_of reads the rows.
    for (Row& row : rows())
        if (const auto& stored = row.extra<AsStored>().record; !stored.blank(Side::evaded))
            rules::keep_evaded_value<Side>(line_of(row), stored);
    const OrderProgress progress = progress_of<Side>(trade, totals);
    set(shown_in.vat, totals.vat);
    set(shown_in.evaded_quantity, progress.evaded);
    set(shown_in.evaded_value, progress.evaded_value);
    set(shown_in.open_quantity, progress.open);
    set(shown_in.open_value, progress.open_value);
}

// ---- The rows

// A part is typed with the company's decimals: 0,33 of a box of three is one piece, 0,333333.
static rules::RowQuantity as_meant(const rules::RowQuantity& typed, const rules::RowUnit& row)
{
    // 0,33 of a box of three is 0,99 pieces, rounded to 1, and one piece gives 0,333333, which at
    // two decimals is the 0,33 that was typed: the exact part is taken. 0,40 also rounds to one
    // piece, but 0,33 isn't 0,40, so it stays as typed.
    const rules::RowQuantity whole = row.holding(row.pieces_in(typed).at(0));
    return whole.typed().at(rules::settings().quantity_decimals) == typed.typed() ? whole : typed;
}

namespace {
// Set by the rule for not_evadable and read by calls_off_too_much, so that only rows where
// something was called off on this card are questioned, not those stored that way earlier.
struct CalledOff {
    bool now = false;  // since the card was read
};
}

// A stored part of a unit is rounded.
template <class Side> static bool calls_off_too_much(const Row& row)
{
    if (!row.extra<CalledOff>().now)
        return false;
    const rules::Dec taken = row[Side::evaded].typed() + row[Side::not_evadable].typed();
    // Too much is called off when the rest has changed sign. Ordered 10, evaded 6, not evadable 5
    // leaves -1; a return of -10 with -6 and -5 leaves 1. Rounding first keeps a rest such as
    // -0,000001, from thirds of a box, from counting as one.
    const rules::Dec left = (row[Side::ordered].typed() - taken).at(rules::settings().quantity_decimals);
    return left.sign() != 0 && left.sign() != row[Side::ordered].sign();
}

template <class Side> void OrderCard<Side>::row_rules(RowRules& table)
{
    const OfRow& field = trade.fields.row;
    table.test(
        field.quantity, [this](Row& row) { return is_article(trade_row(row)) || row.blank(Side::ordered); },
        refusal::quantity_of_description);
    table.removing([this](Row& row) { return why_row_stays(row); });
    TradeCard::row_rules(table);
    table.test(
        Side::row_delivery_date,
        [this](Row& row) {
            return row.blank(Side::row_delivery_date)
                || row[Side::row_delivery_date] >= (*this)[trade.fields.head.date];
        },
        refusal::delivery_before_order);
    table.has_more([this](const Row& row) { return has_stock(row); });
    table.changed(Side::not_evadable, [this](Row& row) {
        // On a return the ordered quantity is negative, so a 2 typed against -5 is taken as -2.
        // The flag then follows whether anything is left in the field, and the row is locked anew
        // because a called-off quantity is one of the reasons in why_row_stays.
        const rules::RowQuantity typed = row[Side::not_evadable];
        const bool is_of_return = row[Side::ordered].sign() < 0 && typed.sign() > 0;
        row.set(Side::not_evadable,
            as_meant(is_of_return ? -typed : typed, {row[Side::ordered], row[Side::ordered_pieces]}));
        row.extra<CalledOff>().now = !row.blank(Side::not_evadable);
        show_row(row);
        lock_row(row);
        return 0;
    });
    // Keeps the evaded row as it came, before anything is typed into it; show_totals needs that
    // record for the evaded value. Rows with nothing evaded don't need one.
    table.shown([this](Row& row) {
        if (!row.blank(Side::evaded))
            row.extra<AsStored>().record.assign(row.record<typename Side::Row>());
        row.set(shown_in.row_open, open_in(row));
        lock_row(row);
    });
    table.editable({Side::row_delivery_date, Side::not_evadable},
        [this](const Row& row) { return is_article(trade_row(row)); });
    table.links({Side::evaded, Side::not_evadable, Side::carried_over});
    // A copied row has had nothing evaded, so the stored record and the evaded difference are
    // dropped. Of printed_on only the bits of printed_on::all and typed_commission survive.
    table.copied([this](Row& row) {
        row.extra<AsStored>() = {};
        line_of(row).set(Side::evaded_difference, {});
        trade_row(row).set(
            &OfRow::printed_on, trade_row(row)[&OfRow::printed_on] & (printed_on::all | typed_commission));
    });
    table.saving(Side::not_evadable,
        [](Row& row) { return calls_off_too_much<Side>(row) ? warning::more_than_is_left : 0; });
    table.saving(field.price, [this](Row& row) {
        const TradeRow typed = trade_row(row);
        return is_article(typed) && in_account_currency(typed[&OfRow::price]).sign() == 0
            ? warning::row_without_price
            : 0;
    });
}

template <class Side> std::int32_t OrderCard<Side>::why_row_stays(const Row& row) const
{
    // The reasons go from strong to weak. The program option lifts them all. A row with something
    // evaded or called off is row_evaded. Any other stored row of an order that is evaded
    // somewhere is row_of_evaded_order, while rows typed since then are free. Callers tell the two
    // apart, so they can't be merged.
    if (is_on(program_option::evaded_rows_stay_editable))
        return 0;
    if (!row.blank(Side::evaded) || !row.blank(Side::not_evadable))
        return refusal::row_evaded;
    return is_evaded_at_all() && row.stored_number() != 0 ? refusal::row_of_evaded_order : 0;
}

template <class Side> bool OrderCard<Side>::may_grow(const Row& row) const
{
    return why_row_stays(row) != refusal::row_evaded;
}

template <class Side> void OrderCard<Side>::lock_row(Row& row)
{
    const std::int32_t reason = why_row_stays(row);
    row.lock({Side::article}, reason);
    // The weaker reason locks the article alone: in a partly evaded order, a row that hasn't been
    // touched yet can still get another quantity or unit.
    row.lock({Side::ordered, trade.fields.row.unit}, reason == refusal::row_evaded ? reason : 0);
}

template <class Side> void OrderCard<Side>::article_taken(Row& row)
{
    if (is_article(trade_row(row)))
        row.set(Side::row_delivery_date, head[Side::delivery_date]);
}

template <class Side> void OrderCard<Side>::show_row(Row& row)
{
    row.set(shown_in.row_open, open_in(row));
    TradeCard::show_row(row);
}

// The article's figures hold the order as it is stored.
template <class Side> void OrderCard<Side>::show_stock(Row& row)
{
    TradeCard::show_stock(row);
    if (!trade.article_of(trade_row(row)))
        return;
    const TradeForms& column = shown_in.trade;
    const auto stored = stored_open.find(row[Side::article]);
    // A customer's order counts among the committed pieces, a purchase among those on order. With
    // 20 committed, 5 of them from this order as stored and 7 on the card now, the column shows 20
    // - 5 + 7 = 22.
    const Role<Dec> own = Side::purchases ? column.on_order : column.committed;
    Dec open = stored == stored_open.end() ? row[own] : row[own] - stored->second;
    const std::string_view article = row.record<typename Side::Row>().characters(Side::article);
    for (const Row& other : rows()) {
        if (other.record<typename Side::Row>().characters(Side::article) == article)
            open = open + awaited_pieces(other);
    }
    // Set before the next two columns, which read it. With 30 on hand and 22 committed, 8 are
    // available; with 4 on order, 12 are expected.
    row.set(own, open);
    row.set(shown_in.available, row[column.on_hand] - row[column.committed]);
    row.set(shown_in.expected, row[shown_in.available] + row[column.on_order]);
}

// ---- Saving

// An order outlives the year that it was taken in, so any date will do.
template <class Side> std::int32_t OrderCard<Side>::check()
{
    // The base's check is used only for an order without rows. For all others the steps below
    // replace it, and each of them can stop the save with its own code.
    if (rows().empty())
        return TradeCard::check();
    if (const std::int32_t gone = check_copied_party())
        return gone;
    renew_copy();
    offer_least_quantities();
    if (const std::int32_t gone = check_agreements())
        return gone;
    const std::int32_t refusal = check_causal(trade.head[&OfHead::causal]);
    return refusal != 0 ? refuse_at(trade.fields.head.causal, refusal) : 0;
}

// A delivery may have taken goods of a row while it was removed or changed here. One that was removed and
// typed anew with the same goods is that row.
template <class Side> Result OrderCard<Side>::find_taken_rows(std::vector<TakenRow>& taken)
{
    if (card->is_new() || is_on(program_option::evaded_rows_stay_editable))
        return 0;
    // Rows that were stored are found by their number, which is their place in the scan below,
    // counted from 1. Rows typed since have number 0 and go to `fresh`.
    std::map<int, Row*> kept;
    std::vector<Row*> fresh;
    for (Row& row : rows())
        row.stored_number() != 0 ? void(kept[row.stored_number()] = &row) : fresh.push_back(&row);
    std::map<std::string, Dec> open;
    auto stored = scan(Side::rows_by_head(card->number()));
    for (int place = 0; const auto& row : stored) {
        // For a row that was removed from the card this puts a null into the map, which is what
        // `!now` stands for below.
        Row* const now = kept[++place];
        open[row[Side::article]] = open[row[Side::article]] + rules::awaited_pieces<Side>(row);
        // With nothing evaded in the stored row, no goods can have been taken, so the user's
        // change or removal holds. Its awaited pieces have been counted by now.
        if (row.blank(Side::evaded))
            continue;
        const auto has_its_goods = [&](const Row* typed) {
            const auto stays = [&](const Field& field) { return field.is_same(rows().stored(*typed), row); };
            return stays(Side::article) && stays(trade.fields.row.unit)
                && (*typed)[Side::ordered].typed() == row[Side::ordered].typed();
        };
        // Fresh rows are looked at only when the stored row is gone from the card. Removed with 10
        // pieces ordered and typed again with the same article, unit and 10, it isn't taken; typed
        // again with 8, it is. A match is erased, so that one fresh row can't stand for two stored
        // ones.
        const auto again = now ? fresh.end() : std::ranges::find_if(fresh, has_its_goods);
        if (again != fresh.end())
            fresh.erase(again);
        else if (!now || !has_its_goods(now))
            taken.push_back({now, place, Record<typename Side::Row>(row.bytes())});
        else if ((*now)[Side::evaded].typed() != row[Side::evaded].typed()) {
            now->set(Side::evaded, row[Side::evaded]);  // a row that was typed into hasn't followed
            show_evaded(*now, row);
        }
    }
    // Only a complete scan may replace the sums; after a failed one they would lack some rows, and
    // show_stock would take too little off.
    if (stored.result().ok())
        stored_open = std::move(open);
    return stored.result();
}

template <class Side> void OrderCard<Side>::show_evaded(Row& row, RecordView<typename Side::Row> stored)
{
    row.extra<AsStored>().record.assign(stored);
    show_row(row);
    lock_row(row);
}

// What was ordered comes back. The terms that were typed for the same goods stay.
template <class Side> void OrderCard<Side>::bring_back(const TakenRow& taken)
{
    const auto& stored = taken.stored;
    // A removed row goes back in at its stored place. It has no terms of its own, so the whole
    // record is assigned to it below.
    Row& row = taken.typed ? *taken.typed : rows().insert(taken.place);
    const auto stays = [&](const Field& field) { return field.is_same(rows().stored(row), stored); };
    if (taken.typed && stays(Side::article) && stays(trade.fields.row.unit)) {
        // The values are copied before the quantities go back, because rework_row compares with
        // them to see what has to be worked out again. Price and other typed terms aren't
        // overwritten by the stored ones in this branch.
        std::vector<std::byte> before(row.values.data.begin(), row.values.data.end());
        row.set(Side::ordered, stored[Side::ordered]);
        row.set(Side::ordered_pieces, stored[Side::ordered_pieces]);
        row.set(Side::evaded, stored[Side::evaded]);
        row.set(Side::carried_over, stored[Side::carried_over]);
        rework_row(trade, trade_row(row), {trade.fields.row, before});
    } else {
        row.assign(stored.bytes());
    }
    show_evaded(row, stored);
}

template <class Side> std::int32_t OrderCard<Side>::check_taken_rows()
{
    std::vector<TakenRow> taken;
    Transaction exact;  // no copy from before the delivery
    const Result found = find_taken_rows(taken);
    if (const Result read = found.ok() ? exact.commit() : found; !read.ok())
        return read.code;
    if (taken.empty()) {
        // Tested only now, because find_taken_rows has just brought `evaded` up to date. Ordered
        // 10 and called off 4 was fine with 5 evaded; if a delivery has made that 8, the rest is
        // -2 and the warning comes.
        for (const Row& row : rows())
            if (calls_off_too_much<Side>(row))
                return refuse_at(Side::not_evadable, warning::more_than_is_left, row.number());
        return 0;
    }
    // The rows come in the order of their places, so those that were removed go back in from the
    // top down.
    for (const TakenRow& row : taken)
        bring_back(row);
    // A row that was removed has no number on the card, so its stored place is used, but no more
    // than the rows there are: place 5 on a card of 3 rows points to row 3.
    const TakenRow& first = taken.front();
    return refuse_at(Side::ordered, refusal::row_evaded,
        first.typed ? first.typed->number() : std::min(first.place, rows().count()));
}

template <class Side> static std::map<std::string, Dec> ordered_goods(auto&& rows)
{
    // Added up by article, so the order of the rows and their splitting don't matter: 3 and 2 of
    // an article equal one row of 5. Descriptions don't count.
    std::map<std::string, Dec> pieces;
    for (const auto& row : rows)
        if (const std::string article = row[Side::article]; rules::names_article(article))
            pieces[article] = pieces[article] + row[Side::ordered_pieces];
    return pieces;
}

// It was said by phone, say, and the mail says it again. A copy is meant to be one, and who has got his goods
// orders more.
template <class Side> std::string OrderCard<Side>::question_about_same_order() const
{
    const auto typed = ordered_goods<Side>(rows());
    // Without this test an order of descriptions alone would equal any other such order, as both
    // maps are empty.
    if (!window || arch_scheda_is_new() != 1 || typed.empty())
        return {};
    for (const auto& other : scan(Side::by_party(head[Side::party]))) {
        // The rows of the other order are scanned last, only for orders that have had nothing
        // evaded and pass is_repeated.
        if (other[Side::partly_evaded] || other[Side::fully_evaded] || !is_repeated(other)
            || ordered_goods<Side>(scan(Side::rows_by_head(other[Side::internal_number]))) != typed)
            continue;
        const std::int32_t number = other[Side::number];  // none before it is confirmed
        return std::string(Side::purchases ? "Per questo fornitore" : "Di questo cliente") + " c'è già "
            + (number == 0 ? "un ordine da confermare" : "l'ordine " + std::to_string(number))
            + ", dello stesso giorno e con la stessa merce. Vuoi registrare anche questo?";
    }
    return {};
}

template <class Side> std::int32_t OrderCard<Side>::checked()
{
    // Taken rows come first: bringing them back changes the goods that the question compares.
    if (const std::int32_t refusal = check_taken_rows(); !goes_on(refusal))
        return refusal;
    return ask_before_save(*this, question_about_same_order(), Side::party);
}

template <class Side> Result OrderCard<Side>::still_right()
{
    // The same search as in check_taken_rows, but nothing is brought back: a row that was taken
    // just refuses the save.
    std::vector<TakenRow> taken;
    const Result found = find_taken_rows(taken);
    if (!found.ok())
        return found;
    return taken.empty() ? TradeCard::still_right() : Result(refusal::row_evaded);
}

// ---- Buttons and keys

bool may_deliver()
{
    return get_permission(id("DBDF"), right::create) != 0 || get_permission(id("DBMV"), right::create) != 0;
}

template <class Side> static constexpr Code printing_right = Side::purchases ? id("PRAQ") : id("PROR");

template <class Side> std::uint32_t OrderCard<Side>::possible_buttons() const
{
    const bool has_rows = !rows().empty();
    const bool is_stored = !card->is_new();
    // Confirming asks for rows but not for a stored card, since confirm() saves first. Evading
    // needs a stored, confirmed order of a customer that isn't fully evaded.
    return button_bit(order_button::print, has_rows && get_permission(printing_right<Side>, right::any) != 0)
        | button_bit(order_button::situation, is_stored)
        | button_bit(order_button::confirm,
            has_rows && !head[Side::confirmed] && get_permission(Side::confirming, right::any) != 0)
        | button_bit(order_button::evade,
            !Side::purchases && is_stored && head[Side::confirmed] && !head[Side::fully_evaded]
                && may_deliver());
}

template <class Side> void OrderCard<Side>::idle()
{
    follow_articles();
    const bool is_open = !Side::purchases && !head[Side::fully_evaded] && may_deliver();
    show_next_step(order_button::all,
        !head[Side::confirmed] ? order_button::confirm
            : is_open          ? order_button::evade
                               : order_button::print);
    press(order_button::all, possible_buttons());
    press(row_tools, possible_row_tools());
}

template <class Side> void OrderCard<Side>::command(Code object, int button)
{
    if (object == row_tools)
        work_on_row(button);
    else if (button == order_button::confirm)
        confirm();
    else if (button == order_button::print)
        print_from_form();
    else if (button == order_button::situation)
        print_situazione({card->number(), Side::purchases}, trade.head);
}

template <class Side> bool OrderCard<Side>::key(const platform::Event& event)
{
    using platform::Key;
    const std::pair<Key, order_button::Button> keys[]
        = {{Key::f5, order_button::situation}, {Key::f6, order_button::evade},
            {Key::f9, head[Side::confirmed] ? order_button::print : order_button::confirm}};
    for (const auto& [key, button] : keys) {
        if (event.key != key)
            continue;
        // F9 takes the field that is being typed, which may be the first row's.
        if (key == Key::f9 || possible_buttons() & button_bit(button))
            return open_card_window(*archive)->used(order_button::all, button);
        // A stored draft gets the reason why it can't be evaded; every other key whose button is
        // off only beeps.
        if (button == order_button::evade && !card->is_new() && !head[Side::confirmed])
            formalert(refusal::order_not_confirmed);
        else
            platform::beep();
        return true;
    }
    if (!(event.modifiers & platform::modifier::command) || event.letter != U'*')
        return row_tool_key(event);
    main_fields_set_opt(0);
    return true;
}

static Result tell_not_confirmed(Result why)
{
    return tell_failure(why,
        why == database::code::key_not_found ? "L'ordine non è stato confermato."
                                             : MGetString(text_id::ORNC));
}

// A colleague may have taken the one that it showed. One that was typed stays.
template <class Side> void OrderCard<Side>::before_save()
{
    // 0 means that the order keeps its number, or is a draft. Otherwise the number is renewed
    // unless another was typed: if 41 was shown and a colleague has used it meanwhile, the last
    // issued is 41 and this order gets 42.
    if (new_number == 0)
        return;
    take_from_forms();
    if (const std::int32_t number = trade.head[&OfHead::number]; number != 0 && number != new_number)
        return;
    new_number = last_issued(trade.head[&OfHead::type]).number + 1;
    trade.head.set(&OfHead::number, new_number);
    show_head();
}

template <class Side> Result OrderCard<Side>::writing()
{
    // Where new_number is set, the type's count is told of the number in the head, which may be
    // one that was typed instead of the proposed one.
    const TradeHead& numbered = trade.head;
    return new_number != 0 ? count_on_behind({numbered[&OfHead::type], numbered[&OfHead::suffix],
               {numbered[&OfHead::number], numbered[&OfHead::date]}, zrt_udp.previous_year})
                           : Result();
}

template <class Side> static void ask_for_advances(std::int32_t order)
{
    if constexpr (!Side::purchases)
        ask_for_advances_of_order(order);
}

// Where the company confirms its orders at once. One that gets no number is a draft like any other.
template <class Side> void OrderCard<Side>::after_save(bool)
{
    // An order that is confirmed already must not be asked about its advances again each time it
    // is saved.
    if (company_status()[Side::confirms_at_once] == 0 || head[Side::confirmed])
        return;
    const Result result = confirm_order<Side>(card->number());
    if (tell_failure(result, MGetString(text_id::ORNC)).ok() && window)
        ask_for_advances<Side>(card->number());
}

// The draft stands above the question, so that it can be read first. Once it is confirmed the order itself
// takes its place, with its number, and can be printed from there.
template <class Side> void OrderCard<Side>::confirm()
{
    if (head[Side::confirmed])
        return platform::beep();
    // The save comes before confirm_order because that reads the stored order, not the card.
    // after_save may confirm it on the way; `agreed` is then never called and was_draft stays
    // false.
    if (!permitted_from_id(Side::confirming, right::any) || !save_to_leave())
        return;
    const bool may_print = get_permission(printing_right<Side>, right::any) != 0;
    bool was_draft = false;  // else the save has confirmed it, and asked about advances
    bool was_on_screen = false;
    const Result result = confirm_order<Side>(card->number(), [&](const OrderOf<Side>& draft) {
        was_draft = true;
        // Made before the draft is printed, so that close() can tell whether this printing opened
        // a viewer, and shuts the draft before the numbered order appears.
        const NewViewers viewers;
        if (may_print)
            print_order(draft, PrintTo::screen);
        const std::string name = stored::text(trade.fields.head.address.name.in(draft.head.bytes()));
        const Result answer = ask_to_confirm(MGetString(text_id::CNFO, {name}));
        was_on_screen = viewers.close();
        return answer;
    });
    if (!tell_not_confirmed(result).ok())
        return;
    if (was_draft)
        ask_for_advances<Side>(card->number());
    // confirm_order has written the number to the stored record, not to this card, which would go
    // on showing a draft.
    show_as_stored();
    if (was_on_screen)
        print_stored(PrintTo::screen);
}

// A draft has no number on its paper. Who confirms it then gets another one that has.
template <class Side> void OrderCard<Side>::print_from_form()
{
    if (Side::purchases && platform::held_modifiers() & platform::modifier::command
        && leaves_as_file(Side::Head::code, head.bytes()))
        return open_card_window(*archive)->send();
    if (!permitted_from_id(printing_right<Side>, right::any) || !save_to_leave())
        return;
    PrintTo place = PrintTo::where_asked;
    if (!head[Side::confirmed]) {
        const NewViewers viewers;
        bool was_draft = false;
        const Result result = confirm_order<Side>(card->number(), [&](const OrderOf<Side>& draft) {
            was_draft = true;
            // Cancelled leaves the order a draft, with its paper printed, and ends print_from_form
            // below. That is also the way of a user who may print but not confirm.
            if (!print_order(draft) || get_permission(Side::confirming, right::any) == 0)
                return Result(database::code::cancelled);
            return ask_to_confirm(MGetString(text_id::ORSD));
        });
        if (!tell_not_confirmed(result).ok())
            return;
        // If the draft was looked at on the screen, the confirmed order is shown there too,
        // without asking for a place again.
        place = viewers.close() ? PrintTo::screen : PrintTo::where_asked;
        if (was_draft)
            ask_for_advances<Side>(card->number());
        show_as_stored();
    }
    print_stored(place);
}

template <class Side> void OrderCard<Side>::print_stored(PrintTo place)
{
    OrderOf<Side> order;  // as it is stored, though a colleague may be changing it
    if (tell_failure(read_card(card->number(), order), MGetString(text_id::ORNS)).ok())
        print_order(order, place);
}

template <class Side> void OrderCard<Side>::show_as_stored()
{
    holder->show_again();
    table_changed(Side::Head::code);
}

// The members are defined in this file alone, so both sides are instantiated here for the code
// that uses the class.
template class OrderCard<Selling>;
template class OrderCard<Buying>;

}
