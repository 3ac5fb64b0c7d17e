// The rows of a document, what their goods do to stock and lots, and the totals under them.
#include "norvo/sales/document_logic.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/letters.h"
#include "common/meanwhile.h"
#include "common/orders.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "kt4/forms/form_notes.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/returned_again.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "rules/account_code.h"
#include "rules/goods_to_fetch.h"

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

// Kept with a row whose unit nobody has typed.
struct UnitOfInvoice {
    // Empty when no unit was proposed or when somebody has typed one since; suit_unit_to_return
    // then leaves the row's unit alone.
    std::string proposed;
};

// Hooks the document's own behaviour into the table of rows: change rules adjust or comment on a
// row while it is typed, saving rules give a code that refuses it or warns, and 0 lets it pass.
// The sign of a quantity is registered before the rules of TradeCard, the rest after them.
void DocumentCard::row_rules(RowRules& table)
{
    table.changed(DBRI::quantity, [this](Row& row) { return put_on_its_side(row), 0; });
    TradeCard::row_rules(table);
    // A unit that was typed ends the proposal, so a later change of the quantity no longer swaps
    // it.
    table.changed(DBRI::unit, [](Row& row) { return row.extra<UnitOfInvoice>() = {}, 0; });
    table.changed(DBRI::quantity, [this](Row& row) { return suit_unit_to_return(row), 0; });
    // Both fields decide how many pieces the row holds, so either one brings the box, the stock
    // and the price of the return up to date. The box goes first, because the other two read the
    // pieces and the price that it may correct.
    for (const FieldId counts : {FieldId(DBRI::quantity), FieldId(DBRI::unit)})
        table.changed(counts, [this](Row& row) {
            take_box_of_sale(row);
            tell_of_missing_goods(row);
            tell_of_returned_price(row);
            return 0;
        });
    // The lots get a function instead of values, so that it reads the causal, date, party,
    // warehouse and deposit as they stand in the head when it is called.
    lots.emplace(rows(),
        RowLots::Columns {DBRI::article, DBRI::description, DBRI::fiscal_quantity, DBDF::FM02::RISL},
        [this]() -> LeavingShelf {
            // Such a document takes nothing from a shelf itself, so there is no expiry, warehouse
            // or deposit to choose lots by.
            if (head[DBDF::moved_elsewhere])
                return {};
            return {earliest_expiry(head[DBDF::causal], head[DBDF::date]),
                refuses_expired_lots(head[DBDF::causal], head[DBDF::party]),
                get_magaref_from_code(head[DBDF::from_warehouse]),
                get_offset_from_code_deposito(head[DBDF::from_deposit])};
        });
    table.has_more([this](const Row& row) { return has_stock(row); });
    // A final document is not stopped here, even if goods of the row have yet to leave.
    table.saving(DBRI::article, [this](Row& row) {
        return !is_final() && is_still_to_leave(row) ? refusal::goods_still_to_leave : 0;
    });
    // Lots are checked on saving, not while typing. The flag lacks_lots gathers the answers of the
    // rows: one refusal sets it, and a later row that passes doesn't clear it.
    table.saving(DBRI::quantity, [this](Row& row) {
        const std::int32_t refused = head[DBDF::moved_elsewhere] ? 0 : lots->check(row);
        lacks_lots |= refused != 0;
        return refused;
    });
    table.links({DBRI::order, DBRI::order_row, DBRI::order_number});
    // A price counts as missing when it is zero in the account currency, whatever it was typed in.
    // Rows that name no article pass, and so does a delivery note, which may go out without
    // prices.
    table.saving(DBRI::price, [this](Row& row) {
        const bool lacks_price
            = is_article(trade_row(row)) && in_account_currency(row[DBRI::price]).sign() == 0;
        return lacks_price && kind_of(head) != DocumentKind::delivery_note ? warning::row_without_price : 0;
    });
}

// One that comes back holds what it held as it was sold.
void DocumentCard::take_box_of_sale(Row& row)
{
    // Works for a row in the article's second unit that comes back. If that unit held another
    // number of pieces when it was sold, the row gets the pieces of then: two boxes sold at 12
    // pieces count as 24, though a box holds 10 today and would make 20.
    const TradeRow typed = trade_row(row);
    const Article* const article = trade.article_of(typed);
    const std::string unit = row[DBRI::unit];
    if (!article || unit != (*article)[DBMG::second_unit] || !comes_back(trade.head, typed))
        return;
    // Without an earlier sale, or with one in another unit, there is nothing to learn about the
    // box, and the row keeps today's pieces.
    const auto sold = last_price_of(trade, typed);
    if (!sold || sold->unit != unit || !holds_other_pieces_today(*article, unit, sold->held))
        return;
    const rules::Dec pieces = sold->held.pieces_in(row[DBRI::quantity]);
    if (pieces == row[DBRI::fiscal_quantity])
        return;
    row.set(DBRI::fiscal_quantity, pieces);
    // A price that was typed stays, though the pieces beneath it have changed. The row is worked
    // out again after both steps, since it depends on both.
    if (!was_typed(typed, row_term::price))
        take_price_paid(trade, typed);
    scrivo_rigastato(trade, typed);
    show_row(row);
}

// ---- Exchanges

namespace {

// Kept with each row so that the next look at the exchanges can tell what has changed. Without the
// former state, a row whose return was deleted couldn't be told from one that never had any.
struct ExchangedRow {
    bool is_priced = false;               // as what comes back for it
    std::optional<Earning> earning = {};  // that this gives back to its agent
};

}

void DocumentCard::note_exchanges()
{
    // Records the present state without touching a price or an agent. follow_other_rows later
    // compares with it, so rows that already are exchanges don't count as new ones.
    const ExchangedGoods exchanged(trade);
    for (Row& row : rows()) {
        // Rows are numbered from 1, the exchanged goods are counted from 0.
        const auto index = static_cast<std::size_t>(row.number() - 1);
        row.extra<ExchangedRow>() = {exchanged.returned_for(index).has_value(), exchanged.earning_of(index)};
    }
}

// Today it costs something else.
bool DocumentCard::is_priced_as_exchange(const Row& row) const
{
    // True for a row that is marked as an exchange, whose terms nobody typed, and for which
    // today's proposal has another price or discount than the row. Where there is no proposal it
    // is false.
    const TradeRow typed = trade_row(row);
    if (is_final() || !row.extra<ExchangedRow>().is_priced || was_typed(typed, terms_of_price))
        return false;
    const auto today = proposal_of(trade, typed);
    return today
        && rules::UnitTerms {today->price, today->discount}
        != rules::UnitTerms {row[DBRI::price], row[DBRI::discount]};
}

// Whoever gets another one for a faulty piece pays nothing, though they have become dearer since.
bool DocumentCard::take_price_of_exchange(Row& row, const std::optional<TradeRow>& returned)
{
    // The new mark is stored before any early return, and the old one decides whether there is
    // work. A row that has just lost its return still gets past the next lines once, to go back to
    // today's price.
    const bool was_exchanged = std::exchange(row.extra<ExchangedRow>().is_priced, returned.has_value());
    const TradeRow typed = trade_row(row);
    const Article* const article = returned || was_exchanged ? trade.article_of(typed) : nullptr;
    // Terms that were typed, the rows of a kit and rows that keep their terms are left alone. The
    // mark has been updated all the same.
    if (!article || was_typed(typed, terms_of_price | row_term::of_kit) || keeps_terms(row))
        return false;
    const std::string own_vat_code = row[DBRI::vat_code];
    std::string vat_code = own_vat_code;
    // Starts from the row's own terms. If nothing comes back and there is no proposal, or one that
    // still waits for a rate, they stay as they are and the comparison below ends the method.
    rules::UnitTerms terms {row[DBRI::price], row[DBRI::discount]};
    if (returned) {
        // What comes back may stand in another unit than what goes out for it, so its price is
        // first converted to the unit of this row.
        terms = terms_in_unit({(*returned)[&OfRow::price], (*returned)[&OfRow::discount]},
            (*returned)[&OfRow::unit], row[DBRI::unit], units_of_row(typed, *article));
        vat_code = (*returned)[&OfRow::vat_code];
    } else if (const auto proposed = proposal_of(trade, typed); proposed && !proposed->awaits_rate) {
        terms = {proposed->price, proposed->discount};
        vat_code = proposed->vat_code;
    }
    // The VAT code can be typed apart from the price. It then survives, while the price still
    // follows the exchange.
    if (was_typed(typed, row_term::vat_code))
        vat_code = own_vat_code;
    // False means that nothing was written. The caller relies on that for its message and for
    // deciding whether the agent has to follow.
    if (terms == rules::UnitTerms {row[DBRI::price], row[DBRI::discount]} && vat_code == own_vat_code)
        return false;
    row.set(DBRI::price, terms.price);
    row.set(DBRI::discount, terms.discount);
    row.set(DBRI::vat_code, vat_code);
    // The rate belonged to the former VAT code and is emptied before the row is worked out again,
    // so that it doesn't stay beside the new code.
    typed.set(&OfRow::vat_rate, {});
    scrivo_rigastato(trade, typed);
    show_row(row);
    return true;
}

// Whether the row needs another agent or commission for it.
static bool follow_earning(Row& row, const std::optional<Earning>& earning)
{
    // Stores the new earning and compares it with the one noted before. Even an unchanged earning
    // asks for action when the row names another agent than the one who gives it back.
    const auto before = std::exchange(row.extra<ExchangedRow>().earning, earning);
    return before != earning || (earning && earning->agent != row[DBRI::agent]);
}

// Nor has anybody earned on it.
void DocumentCard::take_agent_of_exchange(Row& row, const std::optional<Earning>& earning)
{
    const TradeRow typed = trade_row(row);
    if (!trade.article_of(typed) || was_typed(typed, row_term::agent) || keeps_terms(row))
        return;
    // With an earning the row takes its agent and commission from the sale that is undone. Without
    // one it returns to the agent proposed today, and the commission is worked out by the
    // configured rules. If there is no proposal either, both stay.
    if (earning) {
        take_earning(typed, *earning);
    } else if (const auto proposed = proposal_of(trade, typed)) {  // it may come back itself by now
        typed.set(&OfRow::agent, proposed->agent);
        provvs_according_config(trade, typed);
    }
    show_row(row);
}

// Looks at the rows together after one has changed, since a row that comes back can change the
// price and agent of another. Final documents and those of suppliers are left out.
void DocumentCard::follow_other_rows()
{
    if (is_final() || rules::is_supplier(head[DBDF::party]))
        return;
    const ExchangedGoods exchanged(trade);
    bool has_changed = false;
    std::vector<int> exchanged_rows;
    for (Row& row : rows()) {
        const auto index = static_cast<std::size_t>(row.number() - 1);
        const auto returned = exchanged.returned_for(index);
        // The price is settled before the agent, and its result is kept: a new price makes the
        // agent follow even where the earning is the same.
        const bool has_other_price = take_price_of_exchange(row, returned);
        // A commission that was typed stays until the price or what comes back has another one.
        const auto earning = exchanged.earning_of(index);
        // follow_earning has to stand first. It also stores the earning, and behind a true
        // has_other_price it would be skipped, leaving an old one for the next comparison.
        if (follow_earning(row, earning) || has_other_price)
            take_agent_of_exchange(row, earning);
        // Counts rows that went back to today's price as well, while the list below holds just
        // those that took the price of a return. The difference decides which message is shown.
        has_changed |= has_other_price;
        if (has_other_price && returned)
            exchanged_rows.push_back(row.number());
    }
    // Names the rows that took a price. If rows only went back to their normal one, the empty text
    // removes what was said before; if nothing changed, the earlier message stays.
    if (!exchanged_rows.empty())
        tell(rows_in_words(exchanged_rows)
            + ": cambio, al prezzo di ciò che torna. Se è una vendita, scrivi il suo prezzo.");
    else if (has_changed)
        tell("");
}

// ---- Lots

// What comes back is credited as it was sold, and its lot or serial number may say when that was.
void DocumentCard::take_price_of_lots(Row& row)
{
    // The first lot chosen stands for the whole row, and 0 means none. As long as it is the lot
    // already noted, nothing is looked up again and the terms stay.
    const Lots& chosen = row.extra<KeptLots>().lots;
    const std::int32_t lot = chosen.empty() ? 0 : chosen.front().number;
    if (lot == row[DBRI::returned_lot])
        return;
    const TradeRow typed = trade_row(row);
    // The typed row is a view of the row's own bytes, so its former state must be copied before
    // the lot is written. Otherwise the comparison with the sale before would see the new lot on
    // both sides.
    std::vector<std::byte> before(typed.bytes.begin(), typed.bytes.end());
    row.set(DBRI::returned_lot, lot);
    // The lot is noted in a final document too, but its terms change only while it isn't final.
    if (!is_final() && comes_back(trade.head, typed))
        take_terms_of_other_sale(row, {typed.roles, before});
}

// A row has one price, that of its first lot.
bool DocumentCard::comes_back_of_several_prices(const Row& row)
{
    const Lots& chosen = row.extra<KeptLots>().lots;
    const TradeRow typed = trade_row(row);
    // One lot can't disagree with itself, and a typed price is meant for the whole row whatever
    // its lots were sold at.
    if (chosen.size() < 2 || is_final() || !comes_back(trade.head, typed)
        || was_typed(typed, row_term::price))
        return false;
    // The lots are tried out on a copy of the row, so the row itself keeps its lot while
    // last_price_of is asked about the others.
    std::vector<std::byte> bytes(typed.bytes.begin(), typed.bytes.end());
    const TradeRow of_lot(typed.roles, bytes);
    const auto paid = [&](const LotEntry& lot) {
        of_lot.set(&OfRow::returned_lot, lot.number);
        const auto sold = last_price_of(trade, of_lot);
        // A lot without a sale counts as zero. Beside one that was sold at 10.00 it makes the
        // prices differ; two lots without a sale are alike.
        return sold ? sold->net_price : LireEuro();
    };
    const LireEuro first = paid(chosen.front());
    return std::ranges::any_of(chosen, [&](const LotEntry& lot) { return paid(lot) != first; });
}

// Those of a deferred invoice belong to its delivery notes. They go on showing what has left with them.
void DocumentCard::ve_switch_colonna_SL()
{
    // The direction is read from the causal here and not through direction_of, which gives 0 for
    // every document whose goods moved elsewhere. One that has lots to write must still show their
    // column.
    const bool has_none = head[DBDF::moved_elsewhere] && !lots->has_something_to_write();
    const int direction = has_none ? 0 : tipo_mov_mag(MVReadCau(head[DBDF::causal]));
    // The use is set first, because in_use, which decides about the column, is asked afterwards.
    lots->use_for(lot_use_on_card(direction), head[DBDF::date]);
    hide({DBDF::FM02::RISL}, !lots->in_use());
}

// Brings the row into the state of its new article: lots start afresh, the noted lot is dropped,
// and a unit that the customer has paid in may be proposed. The unit comes last, as it shows the
// row again.
void DocumentCard::article_taken(Row& row)
{
    const Article* const article = trade.article_of(trade_row(row));
    lots->start(row, article && (*article)[DBMG::has_lots]);
    // A lot of the former article must not lead to a sale of this one. Zero is also what
    // take_price_of_lots expects of a row without lots.
    row.set(DBRI::returned_lot, 0);
    // Says early what ask_about_own_goods may ask on saving: a priced article that has stock
    // doesn't fit a causal that gives back the goods of others.
    if (row[DBRI::price] != rules::LireEuro() && has_stock(row)
        && gives_back_goods_of_others(head[DBDF::causal]))
        tell("Qui esce solo merce di terzi: se è del cliente togli il prezzo, se è tua va in un altro "
             "documento.");
    take_unit_of_invoice(row);
}

// Rows are typed one after the other: his documents are read again once somebody has written one.
const GoodsToFetch& DocumentCard::paid_goods()
{
    // The result is kept for one customer and one state of the archive. When either differs, the
    // goods are read again, leaving out this document itself, whose own rows would otherwise count
    // as already fetched.
    const std::pair now {std::string(head[DBDF::party]), archive->rereads};
    // Stores the new key and compares the old one in one step, so the next call with the same key
    // goes straight to the kept goods.
    if (std::exchange(paid_read_for, now) != now)
        paid = goods_to_fetch(now.first, {stored.number()});
    return paid;
}

// What a customer has paid in boxes he fetches in boxes. A bar code reader has counted a piece.
void DocumentCard::take_unit_of_invoice(Row& row)
{
    const Article* const article = trade.article_of(trade_row(row));
    // Proposes nothing where a choice was already made: a row from an order has its unit, and a
    // quantity that is filled in was counted in the present one. It needs a delivery note with a
    // customer and an article with a second unit.
    if (!window || unattended() || !article || article->blank(DBMG::second_unit) || row[DBRI::order] != 0
        || !row.blank(DBRI::quantity) || kind_of(head) != DocumentKind::delivery_note
        || head.blank(DBDF::party))
        return;
    const std::string code = row[DBRI::article];
    std::string unit = row[DBRI::unit];
    // Takes the last of the invoices found for the article. If that one has several rows of it,
    // the unit of the last row wins, since each match overwrites the one before.
    if (const auto invoices = paid_goods().invoices_of({code}); !invoices.empty())
        for (const auto& sold : scan(DBRI::by_head(invoices.back()[DBDF::internal_number])))
            if (sold[DBRI::article] == code)
                unit = sold[DBRI::unit];
    // The article may have lost that unit since the invoice; the row then keeps its own.
    if (unit == std::string(row[DBRI::unit]) || !has_unit(units_of(*article), unit))
        return;
    show_row(row);  // its terms are those of a piece
    row.set(DBRI::unit, unit);
    ignore(row.typed(DBRI::unit), "the article has it");
    // Stored after typed(), since the change rule of the unit empties the proposal.
    row.extra<UnitOfInvoice>() = {unit};
}

// Two that come back are sacks, though he fetches pallets. A box that nobody opens comes back as it is.
void DocumentCard::suit_unit_to_return(Row& row)
{
    // A copy, not a reference: reporting the new unit as typed empties the kept proposal, and it
    // is put back at the end from here.
    const std::string proposed = row.extra<UnitOfInvoice>().proposed;
    const Article* const article = trade.article_of(trade_row(row));
    if (!article || proposed.empty())
        return;
    const rules::Units units = units_of(*article);
    const bool opens = units.factor == units.factor.at(0);
    // Follows the sign of the quantity both ways. With a pallet proposed, -2 turns the row to the
    // first unit if the article can be opened, and a quantity corrected to 2 brings the pallet
    // back.
    const std::string unit = row[DBRI::quantity].sign() < 0 && opens ? units.first : proposed;
    if (unit == std::string(row[DBRI::unit]))
        return;
    row.set(DBRI::unit, unit);
    ignore(row.typed(DBRI::unit), "the article has it");
    row.extra<UnitOfInvoice>() = {proposed};
}

// The methods that change the terms of a row end here, so its lots and locks are brought in line
// with its new quantity and article each time.
void DocumentCard::show_row(Row& row)
{
    TradeCard::show_row(row);
    lots->quantity_changed(row);
    lock_goods(row);
}

// Explains the lock where the amounts are settled. A final delivery note that isn't settled has
// its head opened again, as its totals still follow its orders.
void DocumentCard::locked()
{
    TradeCard::locked();
    if (is_settled())
        tell(refusal_in_words(refusal::amounts_confirmed));
    else if (is_final() && kind_of(head) == DocumentKind::delivery_note)
        change_head({});  // its orders get back what was paid for goods that go first
}

// Both answers are codes, with 0 for allowed. A document whose amounts are fixed locks its goods
// as well; one whose goods can't be changed locks the goods but leaves price, discount and VAT
// code open. Rows without an article have no goods to protect.
void DocumentCard::lock_goods(Row& row)
{
    const std::int32_t confirmed = may_change_amounts();
    const std::int32_t moved = is_article(trade_row(row)) ? may_take_goods() : 0;
    row.lock({DBRI::price, DBRI::discount, DBRI::vat_code}, confirmed);
    row.lock({DBRI::article, DBRI::quantity, DBRI::unit}, confirmed != 0 ? confirmed : moved);
}

// The invoice has taken lots from the shelf, and others were fetched: these have left it.
static void exchange_lots(std::vector<RowWithLots>& sold, std::map<std::string, Lots> fetched_by_article)
{
    // Works out what has really left for each row of the invoice. If it took 5 of lot A and 3 of
    // lot B were fetched, 3 are swapped: B 3 and A 2 have left. The total of a row stays the same.
    // The map is a copy, because its quantities are used up on the way.
    std::vector<Lots> gone(sold.size());
    const auto exchange = [&](const auto& may_be) {
        for (std::size_t i = 0; i < sold.size(); ++i)
            for (LotEntry& lot : fetched_by_article[sold[i].article])
                for (LotEntry& other : sold[i].lots)
                    if (may_be(lot, other)) {
                        // Both sides are reduced by the part that was swapped, so a fetched piece
                        // is given to one row only, even when the invoice has the article in
                        // several.
                        const rules::Dec part = rules::part_of(other.quantity, lot.quantity);
                        other.quantity = other.quantity - part;
                        lot.quantity = lot.quantity - part;
                        add_lot(gone[i], lot, part);
                    }
    };
    // Equal lots are paired first, so that what the invoice named correctly stays. Only what is
    // left then replaces any other lot; in the opposite order a correct lot could be swapped away.
    exchange([](const LotEntry& lot, const LotEntry& other) { return lot.code == other.code; });
    exchange([](const LotEntry&, const LotEntry&) { return true; });
    for (std::size_t i = 0; i < sold.size(); ++i) {
        // What no fetched lot has replaced left as the invoice said. Entries of zero, which
        // pairing used-up lots can leave behind, are removed before the lots are handed back.
        for (const LotEntry& other : sold[i].lots)
            add_lot(gone[i], other, other.quantity);
        std::erase_if(gone[i], [](const LotEntry& lot) { return lot.quantity.sign() == 0; });
        sold[i].lots = std::move(gone[i]);
    }
}

// Once a part was fetched nobody can say which of the invoice's lots are still here.
Result DocumentCard::name_fetched_lots() const
{
    // Rewrites the lots in the movement of the invoice, not in one of this note. If another
    // document of the party names the same invoice, the lots stay as they are and the result is a
    // success.
    const std::int32_t invoice = head[DBDF::fetched_invoice];
    for (const auto& other : scan(DBDF::by_party(head[DBDF::party])))
        if (other[DBDF::fetched_invoice] == invoice
            && other[DBDF::internal_number] != head[DBDF::internal_number])
            return 0;
    const auto movement = find_record(DBMV::by_document(invoice));
    std::map<int, Lots> taken;
    // An invoice without a movement has no lots to correct, which is no error. Any other failure
    // to read is passed on, before anything is written.
    if (const Result read = movement ? lotti2dds(movement.id, taken) : movement.result; !read.ok())
        return movement.missing() ? Result() : read;
    std::vector<RowWithLots> sold;
    for (const auto& row : scan(DBRM::by_head(movement.id))) {
        // Rows are counted from 1 in the order of the scan, and the lots were read under the same
        // numbers. A row without lots must be counted too, or the lots after it would go to the
        // wrong article.
        const int number = static_cast<int>(sold.size()) + 1;
        sold.push_back({number, row[DBRM::article], taken[number]});
    }
    // Gathered by article over the whole note, since its rows needn't match those of the invoice
    // one by one.
    std::map<std::string, Lots> fetched;
    for (const Row& row : rows())
        for (const LotEntry& lot : row.extra<KeptLots>().lots)
            add_lot(fetched[row[DBRI::article]], lot, lot.quantity);
    exchange_lots(sold, std::move(fetched));
    return manage_mv2lotti(movement, sold);
}

// Writes the lots to where the goods have moved: into the invoice's movement if the note names an
// invoice and moves nothing itself, otherwise into the document's own. A document without a
// movement has nowhere to write them and succeeds; other read errors are returned.
Result DocumentCard::manage_df2lotti()
{
    if (head[DBDF::fetched_invoice] != 0 && direction_of(head) == 0 && lots->has_something_to_write())
        return name_fetched_lots();
    if (head[DBDF::moved_elsewhere] || !lots->has_something_to_write())
        return 0;
    const auto movement = find_record(DBMV::by_document(card->number()));
    return movement ? lots->write(movement) : movement.missing() ? Result() : movement.result;
}

// ---- Stock

int direction_of(DocumentHead head)
{
    // Zero stands for a document that moves nothing here; load and unload come from its causal.
    return head[DBDF::moved_elsewhere] ? 0 : tipo_mov_mag(MVReadCau(head[DBDF::causal]));
}

namespace {

// What rows of a document do to the stock of one article.
struct Effect {
    // Built from the whole document, it sums up the rows of one article and skips the others. The
    // direction is a member before sign_to_fetch and must stay so, because members are set in that
    // order and the second reads the first.
    Effect(DocumentHead head, std::string_view article, const auto& rows)
        : article(article)
        , direction(direction_of(head))
        // Goods that a note doesn't move have left with the invoice that it names.
        , sign_to_fetch(rules::sign_to_fetch(
              head, MVReadCau(head[DBDF::causal]), direction == 0 ? "" : head.characters(DBDF::party)))
    {
        for (const auto& row : rows)
            count(row);
    }
    void count(const Row& row) { count(row.record<DBRI::Stored>()); }
    void count(RecordView<DBRI::Stored> row)
    {
        if (row.characters(DBRI::article) != article)
            return;
        // The sign tells whether the document adds to the goods that wait to be fetched or takes
        // from them.
        if (sign_to_fetch != 0)
            to_fetch = sign_to_fetch < 0 ? to_fetch - rules::pieces_to_fetch(row)
                                         : to_fetch + rules::pieces_to_fetch(row);
        // Counts what goes out as positive. An unload with rows of 10 and -2 gives 8, a load of 5
        // gives -5, so the figure can be taken from the stock in both cases.
        if (direction != 0)
            leaving = direction == DBMV::load ? leaving - row[DBRI::fiscal_quantity]
                                              : leaving + row[DBRI::fiscal_quantity];
        // An order is served by goods that leave, or by an invoice whose goods are still to be
        // fetched. A load or a row without an order releases nothing.
        if (row[DBRI::order] == 0 || (direction != DBMV::unload && sign_to_fetch <= 0))
            return;
        // Several rows may serve the same row of an order, so their pieces are added up.
        rules::Dec& of_row = delivered[{row[DBRI::order], row[DBRI::order_row]}];
        of_row = of_row + row[DBRI::fiscal_quantity];
    }

    // A view, not a copy: the text that it was made from has to outlive this object.
    const std::string_view article;
    const int direction;
    const int sign_to_fetch;
    rules::Dec leaving;
    rules::Dec to_fetch;                                 // committed as what is ordered
    std::map<TakenOrders::Place, rules::Dec> delivered;  // of what is committed to orders
};

// What an order's row no longer commits once so many pieces more have left; what it awaits is never below
// zero.
rules::Dec released(const TakenOrders::Place& place, std::string_view article, const rules::Dec& pieces)
{
    // Raises the delivered quantity in the copy of the order's row that was read, and compares
    // what it awaits before and after. Nothing is saved. With 10 ordered and 6 delivered, 7 more
    // pieces release 4, not 7. Fewer pieces than before give a negative result, which commits them
    // again.
    auto ordered = find_record(DBRO::by_head(place.first, place.second));
    if (ordered.characters(DBRO::article) != article || ordered[DBRO::quantity].sign() < 0)
        return {};
    const rules::Dec before = rules::awaited_pieces<rules::CustomerOrders>(ordered);
    // An order counts in its own unit, so the pieces are converted to it first.
    const rules::Dec more = rules::unit_of<rules::CustomerOrders>(ordered).holding(pieces).typed();
    ordered.set(DBRO::evaded, rules::RowQuantity(ordered[DBRO::evaded].typed() + more));
    return before - rules::awaited_pieces<rules::CustomerOrders>(ordered);
}

rules::Dec leaving_beyond(DocumentHead stored, const Effect& before, DocumentHead head, const Effect& now)
{
    // In the same place the stock already lacks what the stored document took, so only the
    // difference counts: 12 instead of 10 takes 2 more. In another warehouse or deposit nothing of
    // it has left yet, and all 12 count.
    const std::string deposit = head[DBDF::from_deposit];  // a blank one means all of them
    const bool is_elsewhere = head[DBDF::from_warehouse] != stored[DBDF::from_warehouse]
        || (!deposit.empty() && deposit != stored[DBDF::from_deposit]);
    return is_elsewhere ? now.leaving : now.leaving - before.leaving;
}

}

// The article's figures hold the document as it is stored.
void DocumentCard::show_stock(Row& row)
{
    using namespace DBDF::FM02;
    // Corrects the article's figures by the difference between the document on the card and the
    // stored one, which they already contain. The order of the steps matters, as each figure is
    // made from those set before it.
    TradeCard::show_stock(row);
    if (!trade.article_of(trade_row(row)))
        return;
    // A load into another warehouse than the one it comes from shows the stock of where the goods
    // arrive. This must precede the figures below, which start from it.
    const auto enters = get_magaref_from_code(head[DBDF::to_warehouse]);
    if (direction_of(head) == DBMV::load && enters != get_magaref_from_code(head[DBDF::from_warehouse]))
        row.set(on_hand, stock_in(find_record(DBMG::by_code(row[DBRI::article]), enters), {}));
    const std::string_view article = row.record<DBRI::Stored>().characters(DBRI::article);
    const Effect now(head, article, rows()), before(stored.head, article, stored.rows);
    row.set(DFD8, row[on_hand] - leaving_beyond(stored.head, before, head, now));
    // Holds the difference for each row of an order: 8 now and 5 stored leave 3. A place that was
    // removed from the document starts at zero and becomes negative, so its pieces are committed
    // again.
    auto more = now.delivered;  // than the stored document has
    for (const auto& [place, pieces] : before.delivered)
        more[place] = more[place] - pieces;
    // Places without a difference are skipped, which spares reading their orders.
    for (const auto& [place, pieces] : more)
        if (pieces.sign() != 0)
            row.set(DFD0, row[DFD0] - released(place, article, pieces));
    row.set(DFD0, row[DFD0] + now.to_fetch - before.to_fetch);
    // With 20 on hand and 5 more leaving, DFD8 is 15. If DFD0 is 4, DFD9 is 11, and with 10 on
    // order DFX2 is 21.
    row.set(DFD9, row[DFD8] - row[DFD0]);
    row.set(DFX2, row[DFD9] + row[on_order]);
}

// Of an article whose loads nobody types each sale would say so.
static bool was_loaded(const rules::Stock& stock)
{
    using namespace DBMG::Stock;
    // One positive figure is enough to show that somebody keeps the stock of this article.
    return std::ranges::any_of(std::array {initial, purchased, loaded, transferred_in},
        [&](const auto& came) { return stock[came].sign() > 0; });
}

// At the quantity, where it can be read and stops nobody.
void DocumentCard::tell_of_missing_goods(Row& row)
{
    // Stays silent without a window, in unattended work and for rows without stock. It only
    // informs; check_stock decides on saving.
    CardWindow* const own = window && !unattended() ? open_card_window(*archive) : nullptr;
    const Article* const article = own && has_stock(row) ? trade.article_of(trade_row(row)) : nullptr;
    if (!article || !was_loaded(rules::stock_on_hand(*article)))
        return;
    const auto record = row.record<DBRI::Stored>();
    // Counts this row alone, while the figures on the card include the whole document.
    const Effect of_row(head, record.characters(DBRI::article), std::array {record});
    // Must run first: the figure read next is set by it.
    show_stock(row);
    const rules::Dec left = row[DBDF::FM02::DFD8];
    if (of_row.leaving.sign() <= 0 || left.sign() >= 0)
        return;
    // Gives back this row's own pieces to say what was there for it. With 5 on hand and 8 typed,
    // the rest is -3 and the message says 5. If other rows have used up the stock, nothing is left
    // above zero and the second text is shown.
    const rules::Dec there = left + of_row.leaving;
    own->tell_at_cell(row, DBRI::quantity,
        there.sign() > 0 ? "In giacenza: " + figure_in_words(there) + ' ' + (*article)[DBMG::unit]
                         : "In giacenza non ce n'è più.");
}

// Whoever types on from paper reads it later, of all such rows.
void DocumentCard::tell_of_returned_price(const Row& row)
{
    CardWindow* const own = window && !unattended() ? open_card_window(*archive) : nullptr;
    if (!own)
        return;
    const std::string doubt = doubt_about_return(row);
    std::vector<int> alike;
    // Gathers every row with the very same doubt, this one included, so that one message covers
    // them.
    if (!doubt.empty())
        for (const Row& other : rows())
            if (doubt_about_return(other) == doubt)
                alike.push_back(other.number());
    constexpr std::size_t most_named = 9;  // of more the reason would be cut off
    const std::string which
        = alike.size() > most_named ? std::to_string(alike.size()) + " righe" : rows_in_words(alike);
    // An empty text removes an earlier message once the doubt is gone.
    own->tell_at_cell(row, DBRI::price, doubt.empty() ? "" : which + " · " + doubt);
}

// They leave another place now, or come back.
void DocumentCard::forget_missing_goods()
{
    if (CardWindow* const own = window ? open_card_window(*archive) : nullptr)
        for (const Row& row : rows())
            own->tell_at_cell(row, DBRI::quantity, "");
}

// Remembers the stock that was seen when orders brought in their goods, from the given row on.
// check_stock compares with it on saving. Companies that don't keep deliveries within the stock
// note nothing, and the check then has nothing to do.
void DocumentCard::note_stock(int first)
{
    if (!company_status()[SYST::delivers_within_stock])
        return;
    for (int number = first; number <= rows().count(); ++number) {
        const Row& row = rows()[number];
        const Article* const article = trade.article_of(trade_row(row));
        if (const std::string deposit = head[DBDF::from_deposit]; article && (*article)[DBMG::kept_in_stock]
            && row[DBRI::order] != 0
            && !is_excluded_from_vat(row[DBRI::vat_code]))  // a deposit goes with its crates
            stock_when_taken.try_emplace(
                row[DBRI::article], StockInDeposit {deposit, stock_in(*article, deposit)});
    }
}

rules::Dec DocumentCard::more_leaving(std::string_view article) const
{
    // Positive when the document takes more than its stored version did, or takes it from another
    // place; negative when it takes less.
    const Effect now(head, article, rows()), before(stored.head, article, stored.rows);
    return leaving_beyond(stored.head, before, head, now);
}

// Since an order gave goods others have moved some, or they are to leave from a deposit that has fewer.
std::int32_t DocumentCard::check_stock()
{
    // Refuses when two things hold together: the stock is below what was noted, and the document
    // takes more than is left. With 10 noted and 6 left, 8 is refused and 5 passes.
    if (stock_when_taken.empty() || direction_of(head) != DBMV::unload)
        return 0;
    const Transaction exact;  // no copy from before the others' save
    const std::string deposit = head[DBDF::from_deposit];
    for (const auto& [code, before] : stock_when_taken) {
        const Article* const article = trade.article_afresh(code);
        const rules::Dec left = article ? stock_in(*article, deposit) : rules::Dec();
        if (left.compare(before.pieces) < 0 && more_leaving(code).compare(left) > 0)
            return before.deposit == deposit ? refuse_at(DBDF::FM01::BOND, warning::order_taken_meanwhile)
                                             : refuse_at(DBDF::from_deposit, warning::deposit_lacks_goods);
    }
    return 0;
}

// The lining that a tailor adds to the customer's own cloth would stay on the shelf: his note moves the
// cloth.
std::int32_t DocumentCard::ask_about_own_goods()
{
    // Looks for own, priced goods in a document that moves just the goods of others. It asks once
    // for the whole document and names each article once.
    if (!window || is_final() || head[DBDF::moved_elsewhere]
        || !gives_back_goods_of_others(head[DBDF::causal]))
        return 0;
    std::string own;
    std::set<std::string> named;
    int first = 0;
    for (const Row& row : rows()) {
        const std::string code = row[DBRI::article];
        const rules::Dec more = has_stock(row) && !row.blank(DBRI::price) ? more_leaving(code) : rules::Dec();
        if (more.sign() <= 0)
            continue;
        const Article& article = *trade.article_of(trade_row(row));
        // Where more is given than the deposit has, the goods can't be the own ones on the shelf,
        // so such rows aren't asked about.
        if (stock_in(article, {}).sign() <= 0  // no goods, but the repair itself
            || more.compare(stock_in(article, head[DBDF::from_deposit])) <= 0)
            continue;
        if (named.insert(code).second)
            add_to_list(own, code);
        // The question points to the first row concerned.
        first = first == 0 ? row.number() : first;
    }
    return own.empty()
        ? 0
        : ask_before_save(*this,
            "Con la causale " + head[DBDF::causal]
                + " esce solo merce di terzi, e questa tua resta in giacenza: " + own
                + ". Per scaricarla scrivila in un altro documento, con la causale di vendita. "
                  "Vuoi continuare ugualmente?",
            DBRI::article, first);
}

// What the customer keeps leaves from where he has it on trial, and he may have less.
std::int32_t DocumentCard::ask_about_more_than_lent()
{
    // Matters only when the document takes from a deposit of goods held by others and the customer
    // has goods on trial in that same one.
    const std::string deposit = head[DBDF::from_deposit];
    if (is_final() || !has_goods_elsewhere(Lending::on_trial)
        || update_tbde_stuff().kind_of(deposit) != rules::DepositKind::with_others)
        return 0;
    std::map<std::string, Lent> lent;
    if (const Result read = read_lent_goods(head[DBDF::party], Lending::on_trial, lent); !read.ok())
        return read.code;
    if (std::ranges::none_of(lent, [&](const auto& goods) { return goods.second.to == deposit; }))
        return 0;
    std::string lacking;
    int last = 0;
    // Compares what leaves in addition with what was lent. An article that was never lent has zero
    // pieces in the map, so any quantity of it is too much. The last such row is the one named.
    for (const Row& row : rows())
        if (const rules::Dec more = has_stock(row) ? more_leaving(row[DBRI::article]) : rules::Dec();
            more.sign() > 0 && more.compare(lent[row[DBRI::article]].pieces) > 0) {
            lacking = row[DBRI::article];
            last = row.number();
        }
    return lacking.empty()
        ? 0
        : ask_before_save(*this,
            "Il documento vende la merce che " + find_record(DBCF::by_code(head[DBDF::party]))[DBCF::CFDE]
                + " ha in prova, nel deposito " + deposit + ", e lì " + lacking
                + " non basta: scrivi il resto in un altro documento. Vuoi continuare ugualmente?",
            DBRI::quantity, last);
}

// Asks in turn about lots that were sent to others, about returns that are known already, and then
// about goods on trial or the price credited. An answer other than 0 ends the saving.
std::int32_t DocumentCard::ask_about_returns()
{
    const bool sells = direction_of(head) == DBMV::unload;  // what comes back with it stands below zero
    if (!window || (!sells && direction_of(head) != DBMV::load))
        return 0;
    if (takes_goods_back(trade.head) && !is_final())
        if (const std::int32_t answer = ask_before_save(
                *this, lots->question_about_others_than_sent_to(head[DBDF::party]), DBRI::quantity))
            return answer;
    ReturnedGoods goods {
        takes_back(), stored.number(), head[DBDF::party], head[DBDF::causal], head[DBDF::date]};
    // In a sale just the rows below zero come back, and their sign is turned, so that the returned
    // goods are always counted upwards as in a load.
    for (const Row& row : rows())
        if (has_stock(row) && (!sells || row[DBRI::quantity].sign() < 0))  // others may leave for them
            goods.add(row[DBRI::article], sells ? -row[DBRI::fiscal_quantity] : row[DBRI::fiscal_quantity]);
    if (takes_back())
        goods.causal_of_paid = causal_of_goods_taken_in();
    // A new document has no movement yet, and an empty record stands for it.
    const auto before
        = card->is_new() ? Record<DBMV::Stored>() : find_record(DBMV::by_document(card->number()));
    std::string question;
    if (const Result read = question_about_returned_goods(goods, before, question); !read.ok())
        return read.code;
    if (question.empty())
        return sells ? ask_about_more_than_lent() : ask_about_credited_price();
    // Set before asking, so that ask_about_returned_again doesn't ask about the same goods once
    // more.
    are_other_returns = true;
    return ask_before_save(*this, question, DBDF::causal);
}

// By the office and by the driver, or twice from one slip.
std::int32_t DocumentCard::ask_about_returned_again()
{
    if (!window || unattended() || rules::is_supplier(head[DBDF::party])
        || kind_of(head) == DocumentKind::pro_forma)
        return 0;
    ReturnPaper now(head), before(stored.head);
    // An answer given for the former customer says nothing about the new one, so it is forgotten
    // in every row.
    if (stored.number() != 0 && stored.head[DBDF::party] != head[DBDF::party])
        for (Row& row : rows())  // another customer was meant
            forget_typed(trade_row(row), row_term::on_no_other_paper);
    for (const Row& row : rows())
        if (row[DBRI::order] == 0)  // what was ordered to come back is told apart by its order
            now.add(row.record<DBRI::Stored>());
    for (const auto& row : stored.rows)
        before.add(row);
    // When the customer and the effect of the document are the same, articles with unchanged
    // pieces are left out, and saving again for another reason brings no question. An article new
    // to the document has no former pieces and stays in.
    if (stored.head[DBDF::party] == head[DBDF::party] && before.is_stocked == now.is_stocked
        && before.is_credited == now.is_credited)
        std::erase_if(
            now.goods, [&](const auto& its) { return its.second.pieces == before.goods[its.first].pieces; });
    if (!now.brings_back_some())
        return 0;
    ReturnPapers papers;
    if (const Result read = papers.read(head[DBDF::party], head[DBDF::date], head[DBDF::date]); !read.ok())
        return read.code;
    const auto again = papers.find(now);
    // The question is skipped if one about returns was already put, but the articles found are
    // still marked as asked.
    if (!are_other_returns)
        if (const std::int32_t answer = ask_before_save(question_about(again, head[DBDF::party])))
            return answer;
    for (const auto& answered : again)
        now.goods[answered.article].were_asked = true;
    // The mark is kept in the rows themselves, and rows of an article that another paper was asked
    // about take it over.
    for (Row& row : rows())  // the answer is remembered as long as such goods come back
        if (const std::string article = row[DBRI::article]; now.brings_back(row.record<DBRI::Stored>())
            && (now.goods[article].were_asked || papers.were_asked(article)))
            note_typed(trade_row(row), row_term::on_no_other_paper);
    return 0;
}

// By its amount, too: the net price of two pieces may differ from that of three by a thousandth.
static bool costs_less(TradeHead head, TradeRow row, const LastPrice& sold)
{
    // Compares the row with the same row at the terms of the sale. Both the net price and the
    // amount must be lower, so a difference that comes from rounding alone doesn't count.
    const auto amount = [](const rules::RowPrice& price, const std::string& whole_discount) {
        const LireEuro net = row_amounts(price).net;
        return in_account_currency(sum(net, -rules::discount_of(net, whole_discount)));
    };
    const rules::RowPrice now = price_of(row);
    rules::RowPrice as_sold = now;
    as_sold.price = sold.price;
    as_sold.discount = sold.discount;
    return in_account_currency(row[&OfRow::net_price]).compare(in_account_currency(sold.net_price)) < 0
        && amount(now, whole_discount_for(head, row)).compare(amount(as_sold, sold.whole_discount)) < 0;
}

// It has the price of the sale, but not the discount that its whole document had.
static bool lacks_whole_discount(TradeHead head, TradeRow row, const LastPrice& sold)
{
    // Price and discount of the row are those of the sale, yet more is credited: 100.00 for goods
    // that had cost 90.00 after a discount of 10 per cent on the document.
    return whole_discount_for(head, row) != sold.whole_discount && row[&OfRow::price] == sold.price
        && row[&OfRow::discount] == sold.discount
        && in_account_currency(row[&OfRow::net_price]).compare(in_account_currency(sold.net_price)) > 0;
}

// Where a small part of the price is credited, it was too high, and the goods are still with the customer.
// Else they come back: damaged, or of an earlier sale.
static bool corrects_price(const rules::Dec& credited, const LastPrice& sold)
{
    constexpr int small_part = 3;
    // The comparison is strict, so a credit that just reaches the bound still counts as goods that
    // come back.
    return credited.times(small_part, 4).compare(in_account_currency(sold.net_price)) < 0;
}

// Less is credited than the goods were sold for: Return says what is likely.
std::int32_t DocumentCard::ask_about_credited_price()
{
    // Sorts the rows into those credited too high for want of the document's discount, those
    // credited below the sale, and plain returns. The first two lead to questions, each with its
    // first row as the example.
    if (!takes_back() || is_final())
        return 0;
    const bool has_new_discount = card->is_new() || head[DBDF::discount] != stored.head[DBDF::discount];
    std::string raised, lowered;
    int first_lowered = 0;
    bool has_returned_goods = false, is_correction = false;
    for (const Row& row : rows()) {
        if (!has_stock(row))
            continue;
        const rules::Dec price = in_account_currency(row[DBRI::net_price]);
        const bool is_typed = row.was_typed(DBRI::price.id) || row.was_typed(DBRI::discount.id);
        // The sale is looked up just where somebody has set a price or discount, or the document's
        // discount is new. Other rows keep what was proposed and count as plain returns.
        const auto sold = price.sign() > 0 && (is_typed || has_new_discount)
            ? last_price_of(trade, trade_row(row))
            : std::nullopt;
        if (!sold) {
            has_returned_goods = true;
            continue;
        }
        const std::string difference = row[DBRI::article] + ": accrediti " + price.text() + " al posto di "
            + in_account_currency(sold->net_price).text();
        if (raised.empty() && lacks_whole_discount(trade.head, trade_row(row), *sold))
            raised = difference + ", perché la vendita aveva lo sconto " + sold->whole_discount
                + " sul documento. Vuoi continuare ugualmente?";
        const bool has_typed_discount
            = was_typed(trade.head, discount_term) && head[DBDF::discount] != sold->whole_discount;
        // A lower price that nobody typed, or one from an order, is no reason to ask; the row
        // counts as goods that come back.
        if ((!is_typed && !has_typed_discount) || row[DBRI::order] != 0
            || !costs_less(trade.head, trade_row(row), *sold)) {
            has_returned_goods = true;
            continue;
        }
        // One row with a small credit is enough for the question to be put as a correction of the
        // price.
        is_correction |= corrects_price(price, *sold);
        if (lowered.empty()) {
            lowered = difference;
            first_lowered = row.number();
        }
    }
    const auto agrees = [&](const std::string& question, const char* doing, const char* leaving) {
        return answers.agrees(0, question, [&] {
            return is_correction ? agreed(question, doing, leaving) : confirmed(question, doing, {}, leaving);
        });
    };
    // The missing discount is dealt with first, since adding it changes the prices that the second
    // question is about. A refusal leads to the discount in the head.
    if (!raised.empty() && !answers.agrees(0, raised, [&] { return ask_before_save(raised) == 0; }))
        return refuse_at(DBDF::discount, database::code::cancelled);
    if (lowered.empty())
        return 0;
    // The causal holds for the whole document, so rows whose goods come back and rows whose goods
    // stay can't share it. The choice here is to save as it is or to go back and split.
    if (has_returned_goods) {
        lowered += ". Se questa merce non torna, scrivila in un'altra nota di credito senza causale.";
        lowered += " Vuoi continuare ugualmente?";
        return agrees(lowered, "Salva &così", "Annu&lla")
            ? 0
            : refuse_at(DBRI::price, database::code::cancelled, first_lowered);
    }
    // If just the price is meant, the causal is emptied and reported as typed, so that its rules
    // run and the document no longer takes in goods.
    if (agrees(lowered + ". Torna anche la merce?", "&Torna la merce", "&Solo il prezzo"))
        return 0;
    set(DBDF::causal, "");
    return typed(DBDF::causal);
}

// Before its rows are refused for want of them: what stays with the customer needs none.
std::int32_t DocumentCard::ask_whether_lots_come_back()
{
    if (!window || unattended() || !takes_back() || is_final())
        return 0;
    // The forms may hold entries that the head lacks, and the next line already reads it.
    take_from_forms();
    if (head[DBDF::moved_elsewhere] || direction_of(head) != DBMV::load)
        return 0;
    // The first row without enough lots leads to the question about the credited price, which
    // covers the whole document.
    for (const Row& row : rows())
        if (!lots->covers(row))
            return ask_about_credited_price();
    return 0;
}

// ---- Totals

static bool asks_for_the_same(DocumentHead one, DocumentHead other)
{
    // The fields on which the due dates depend. While they are equal, add_up puts the stored dates
    // back over the present ones, so a field that moves a date or an amount has to stand in this
    // list.
    const std::initializer_list<Field> causes {DBDF::total, DBDF::party, DBDF::date, DBDF::payment,
        DBDF::reason, DBDF::open_item, DBDF::down_payment, DBDF::cash_on_delivery, DBDF::extras_at_due_dates,
        DBDF::extra[0], DBDF::extra[1]};
    return std::ranges::all_of(
        causes, [&](const Field& cause) { return cause.is_same(one.bytes(), other.bytes()); });
}

std::size_t DocumentCard::due_dates_paid_at_once() const
{
    return begins_with_paid_at_once(head, totals.owed) ? 1 : 0;
}

// Totals come first, then each follower reads them and may change the document. Where it does,
// everything is totalled again, so the next one sees settled figures. After a failure no follower
// runs.
Result DocumentCard::add_up(DueDates due)
{
    if (is_settled() && asks_for_the_same(stored.head, head)) {  // the customer was typed again, say
        write_due_dates(trade.head, due_dates_of({document_fields.head, stored.head.bytes()}));
        due = DueDates::typed_stay;
    }
    if (tells_goods_to_leave)
        tell_goods_to_leave();
    leave_expenses_of_part();
    // A final delivery note still follows its orders and payments until it is settled; other final
    // documents keep what they have.
    const bool may_follow = !is_final() || (kind_of(head) == DocumentKind::delivery_note && !is_settled());
    // Taken before anything follows, because the last steps compare with the state at the start.
    const auto due_before = due_dates_of(trade.head);
    const LireEuro total_before = head[DBDF::total];
    if (!is_final())
        follow_rate_of_sale();
    // Corrected orders and followed payments have the due dates made afresh; the other followers
    // keep the way that was asked for.
    if (may_follow && take_corrected_orders())
        due = DueDates::afresh;
    if (may_follow)
        leave_payments_to_orders();
    Result added = total_document(trade, totals, due);
    if (added.ok() && may_follow && take_code_of_goods())
        added = total_document(trade, totals, due);
    if (added.ok() && may_follow
        && advances.follow(head, totals.summary, [this] { return typed_document(); }))
        added = total_document(trade, totals, due);
    if (added.ok() && may_follow && follow_payments())
        added = total_document(trade, totals, DueDates::afresh);
    if (added.ok() && may_follow && !same_due_dates(trade.head, due_before))
        take_dates_of_order();
    if (added.ok() && may_follow)
        follow_charged_work(total_before);
    // The credit is brought up to date even when the totals failed.
    update_dfsf(head, stored.head, credit);
    return added;
}

// What comes back is credited at the rate that it was sold at, or a part of its debt would stay with the
// customer. A rate that was typed stays.
void DocumentCard::follow_rate_of_sale()
{
    const std::string currency = head[DBDF::currency];
    const LireEuro today = exchange_rates(currency), now = exchange_of(trade.head).rates;
    // A rate that is neither today's nor the one set here before was typed, so it stays.
    if (!rules::is_foreign(currency) || now == LireEuro() || (now != today && now != rate_of_sale))
        return;
    // The first article row with a known sale gives the rate. In a document that takes nothing
    // back none is found, and today's rate applies.
    std::optional<LastPrice> sold;
    for (const Row& row : rows())
        if (takes_back() && !sold && is_article(trade_row(row)))
            sold = last_price_of(trade, trade_row(row));
    const bool has_rate = sold && sold->currency == currency && sold->rates != LireEuro();
    // Remembered so that the next call recognises the rate as its own. When the returned row is
    // deleted, the document can go back to today's rate.
    rate_of_sale = has_rate ? sold->rates : today;
    if (rate_of_sale == now || rate_of_sale == LireEuro())
        return;
    head.set(DBDF::lire_rate, rate_of_sale.lire).set(DBDF::exchange_rate, rate_of_sale.euro);
    take_head_as_it_is();  // its prices are in that currency already
}

// For an advance without any; orders give theirs to what they bring.
bool DocumentCard::take_code_of_goods()
{
    // The code comes from the VAT summary, so the document must have been totalled before. True
    // tells add_up to total again; an advance that has a code already isn't touched.
    if (takes_back() || !orders_of_goods().empty())
        return false;
    bool has_changed = false;
    for (const RecordRef<DBDF::Advance::Stored> advance : deducting().places)
        if (advance.blank(DBDF::Advance::vat_code))
            has_changed |= AdvancesOfGoods().follow({&advance, 1}, totals.summary);
    return has_changed;
}

// Of another invoice, an advance may have been deducted in part before.
std::int32_t DocumentCard::advance_proposed(
    RecordRef<DBDF::Advance::Stored> advance, RecordView<DBDF::Advance::Stored> before)
{
    // A document that takes goods back deducts no advance, so it proposes 0.
    return takes_back() ? 0 : take_rest(deducting(), advance, before);
}

void DocumentCard::advance_code_typed(RecordRef<DBDF::Advance::Stored> advance)
{
    if (!takes_back())
        follow_code(deducting(), advance);
}

Deducting DocumentCard::deducting() const
{
    // Put together anew on each call, since it carries the summary of the last totals. Its places
    // refer to the two advances in the head, so what is written through them lands in the
    // document.
    return {head[DBDF::party], money_of(head), totals.summary,
        {head[DBDF::advance[0]], head[DBDF::advance[1]]}, stored.number()};
}

void DocumentCard::df_upd_totacconti()
{
    const auto with_vat = [this](std::size_t i) {
        const auto advance = head[DBDF::advance[i]];
        return sum(advance[DBDF::Advance::taxable], advance[DBDF::Advance::vat]);
    };
    set(DBDF::COST::DFT1, with_vat(0));
    set(DBDF::COST::DFT2, with_vat(1));
}

// The line that leads from what the rows are worth to the totals.
void DocumentCard::show_advances_in_summary()
{
    using namespace DBDF::FM03;
    // What the totals hold beyond the lines of the VAT summary is the advances. With lines of
    // 1000.00 and a taxable total of 800.00, the row shows -200.00, and the VAT is treated alike.
    LireEuro taxable = totals.taxable;
    LireEuro vat = totals.vat;
    for (const rules::VatLine& line : totals.summary.lines) {
        taxable = sum(taxable, -line.taxable);
        vat = sum(vat, -line.vat);
    }
    // Without a difference there is no row to add.
    if (taxable == LireEuro() && vat == LireEuro())
        return;
    Row& row = rows_of(RIAI).add();
    row.set(RIAI, "Acc.");
    row.set(RINI, taxable);
    row.set(RIIV, vat);
}

void DocumentCard::show_other_items()
{
    // Without a record on the card or its bank form there is no place for the note.
    const FormHandle payment = record ? object_form(record, id("BANK")) : nullptr;
    if (!payment)
        return;
    // A copy, so that the total can be replaced by what is owed without changing the document.
    Record<DBDF::Stored> owed(head.bytes());
    const LireEuro others = items_at_due_dates(owed.set(DBDF::total, totals.owed));
    const Field& whole = DBDF::BANK::RIIS;
    std::vector<std::byte> amount(whole.length);
    // Written in the stored form of the field, so that the form turns it into text as it does the
    // field's own value.
    stored::As<LireEuro>::write(amount, others);
    FMSetNote(*payment, whole.id,
        others == LireEuro() ? "" : MGetString(text_id::LTdi) + ' ' + FMTextOf(*payment, whole.id, amount));
}

// Runs after add_up, whose totals it shows. The base class fills the forms first, and the rows and
// fields of the document are set on top.
void DocumentCard::show_totals()
{
    TradeCard::show_totals();
    // Names the first due date when it is paid at once: one text without a down payment, one where
    // the first instalment is just the down payment, and one where it holds other money too. The
    // condition also ensures that there is a first row.
    if (begins_with_paid_at_once(head, totals.owed))
        rows_of(DBDF::DUES::due_date)[1].set(DBDF::DUES::due_kind,
            MGetString(head.blank(DBDF::down_payment) ? text_id::DFCA
                    : head[DBDF::instalment[0]][DBDF::Instalment::amount] == head[DBDF::down_payment]
                    ? text_id::DFCP
                    : text_id::DFCC));
    show_advances_in_summary();
    df_upd_totacconti();
    set(DBDF::COST::DFTS, expenses_of(trade.head).total());
    Record<DBDF::Stored> owed(head.bytes());  // the customer pays no VAT that he splits
    const rules::Collection collection = collection_of(owed.set(DBDF::total, totals.owed));
    set(DBDF::BANK::RIIS, collection.at_due_dates);
    set(DBDF::BANK::RIDP, collection.at_once);
    show_other_items();
    std::string categories;
    // The categories are joined into one line, and the field is hidden when there are none.
    for (const auto& [category, quantity] : quantities_by_category(trade))
        add_to_list(categories, category + " " + quantity.text(), " · ");
    set(DBDF::SHIP::categories, categories);
    hide({DBDF::SHIP::categories}, categories.empty());
}

}
