// Somebody who saves, changes, copies, confirms and deletes at random, in all areas of the seed `counter`.
#pragma once

#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/orders/order_confirmation.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/from_order.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/lots.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBLO.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRM.h"
#include "tests/database/put_card.h"

#include <random>

namespace norvo {

// Does one random deed at a time to the books of a firm. `do_anything` draws a deed, which picks a
// recent card through `recent` or starts a new one, changes it and gives it to the program's own
// functions for saving, confirming or deleting; their answer is the deed's answer. Documents and
// movements are stored by `write_with_lots`, so that the card and the lots of its goods stand or
// fall together. Between deeds the clerk keeps its two generators and `today`; what it works on is
// read from the database again each time.
class Clerk {
public:
    // How the goods of each row are counted: as they come, or by the dozen, which is typed as so many pieces,
    // as so many boxes, or now the one and now the other.
    enum class Packing { loose, dozens, boxes, either };

    explicit Clerk(unsigned seed, Packing packing = Packing::loose)
        : dice(seed)
        , packing(packing)
    {
    }

    static constexpr const char* box = "SC";
    static constexpr int dozen = 12;

    static constexpr std::string_view with_lots = "ZUC";  // where the company keeps any
    static constexpr char own_entry = 'M';  // begins the document of the entries that no invoice has made

    // New cards, copied documents and entries, and documents about to be confirmed get this day;
    // notes of a later day aren't invoiced. Whoever uses the clerk may move it between deeds.
    DayNumber today = Kt2ToDate(2026, 3, 10);

    // A refusal is an answer like any other: the books must stay as they were.
    Result do_anything()
    {
        // A deed that stands here twice is drawn twice as often: 2 times in 17 for writing a
        // document or confirming one. Another entry changes the whole course of every seed.
        static constexpr Result (Clerk::*deeds[])() = {&Clerk::register_purchase, &Clerk::settle_item,
            &Clerk::change_entry, &Clerk::write_document, &Clerk::write_document, &Clerk::confirm,
            &Clerk::confirm, &Clerk::change_document, &Clerk::deliver_order, &Clerk::invoice_note,
            &Clerk::purge, &Clerk::write_movement, &Clerk::change_movement, &Clerk::write_order<Selling>,
            &Clerk::write_order<Buying>, &Clerk::change_order<Selling>, &Clerk::change_order<Buying>};
        return (this->*deeds[below(std::size(deeds))])();
    }

    // Of one customer; those of other terms wait for another invoice.
    Result invoice(const std::vector<Document>& notes)
    {
        // Taken before the notes are grouped, because the invoices are numbered from
        // `next_number`, and held until the invoice is issued or refused.
        TypeLock numbers;
        std::vector<DeferredInvoice> invoices;
        Result result = numbers.take("FT");
        if (result.ok())
            result = group_notes(
                notes, find_record(TBTD::by_code("FT")), numbers.next_number(), today, invoices);
        if (!result.ok())
            return result;
        // The grouping may leave no invoice at all, so the list is looked at before its first is
        // taken.
        return invoices.empty() ? Result(nothing_to_do) : issue_deferred_invoice(invoices[0], numbers);
    }

private:
    using Dec = rules::Dec;
    using Movement = WholeCard<DBMV::Stored, DBRM::Stored>;
    enum class Change { rewrite, copy, remove };
    // For a deed that finds no fitting card. `add_rows` returns it too, and it must count as not
    // ok there, or its callers would save a card that is half made.
    static constexpr std::int32_t nothing_to_do = -1;

    // From 0 to `limit` - 1. A limit of 0 would divide by zero, so lists must be known to have
    // something in them.
    std::size_t below(std::size_t limit) { return dice() % limit; }
    std::string one_of(std::initializer_list<const char*> all) { return all.begin()[below(all.size())]; }
    // The three values of `Change` must stay 0, 1 and 2 for this cast.
    Change any_change() { return static_cast<Change>(below(3)); }
    enum class Unit { piece, box_of_pieces };
    Unit any_unit()
    {
        // The coin is drawn for `either` alone, and apart from the dice, so the choice of a unit
        // takes no number from the dice under any packing.
        const bool boxes = packing == Packing::boxes || (packing == Packing::either && coin() % 2 != 0);
        return boxes ? Unit::box_of_pieces : Unit::piece;
    }
    static Unit unit_of(const std::string& row) { return row == box ? Unit::box_of_pieces : Unit::piece; }
    // A draw of 4 is 4 boxes, or 4 pieces when goods are loose; under the other packings a row in
    // pieces gets 4 * 12 = 48.
    rules::RowQuantity quantity(Unit unit)
    {
        const bool is_packed = packing != Packing::loose && unit == Unit::piece;
        const Dec count = static_cast<int>((1 + below(9)) * (is_packed ? dozen : 1));
        return rules::RowQuantity(count.widened(2));
    }
    // From 0,10 to 299,99. Draws of 57 and 33 make "57,43"; the 10 that is added keeps the
    // decimals at two digits.
    Dec amount() { return Dec::typed(std::to_string(below(300)) + ',' + std::to_string(10 + below(90))); }
    std::string article() { return one_of({"MAC", "TAZ", "ZUC"}); }
    std::string customer() { return one_of({"C00001", "C00002", "C00003"}); }
    std::string supplier() { return one_of({"F00004", "F00005"}); }
    std::string own_document() { return own_entry + std::to_string(below(100000)); }

    // One of the last that the key leads to, or 0.
    template <class Of> std::int32_t recent(const KeyValue<Of>& key)
    {
        std::vector<std::int32_t> ids;
        for (const auto& record : scan(key))
            ids.push_back(record.id);
        // Among the last eight, or all if there are fewer: of 20 ids a draw of 3 takes ids[16].
        // The empty list is answered first, as nothing can be drawn from it.
        return ids.empty() ? 0 : ids[ids.size() - 1 - below(std::min<std::size_t>(ids.size(), 8))];
    }

    // ---- The ledger

    VatRow purchase_row()
    {
        const std::string code = one_of({"22", "10", "22D4"});
        const Dec taxable = amount();
        // The rate is read from the first two characters of the code, so "22D4" is reckoned at 22
        // like "22".
        return {"30.01.001", taxable, code,
            rules::vat_on(Dec::typed(code.substr(0, 2)), taxable, rules::Currency::euro)};
    }

    Result register_purchase()
    {
        JournalEntry entry = new_entry(DBPN::invoice, one_of({"FA", "FA", "NCA"}), today);
        entry.head.set(DBPN::document, own_document());
        entry.party = supplier();
        entry.vat_rows = {purchase_row(), purchase_row()};
        return write_entry(entry);
    }

    Result settle_item()
    {
        const auto item = record_by_id<DBPA::Stored>(recent(DBPA::by_number()));
        if (!item)
            return item.result;
        const std::string party = item[DBPA::party], bank = "14.01.001";
        const bool comes_in = party[0] == 'C';
        // Drawn without regard to what is still open, so an item may be paid in part or beyond its
        // amount.
        const Dec paid = amount();
        JournalEntry entry = new_entry(DBPN::general, comes_in ? "INC" : "PAG", today);
        entry.head.set(DBPN::document, own_document());
        // Money from a customer has the bank first and the party second, money to a supplier the
        // reverse. The third text, year and document joined, names the item that is settled.
        entry.rows = {{comes_in ? bank : party, comes_in ? party : bank,
            item[DBPA::year] + item[DBPA::document], paid, paid}};
        return write_entry(entry);
    }

    // An invoice that is deleted leaves a gap in its register, so only payments are.
    Result change_entry()
    {
        JournalEntry entry;
        if (const Result read = read_entry(recent(DBPN::by_number()), entry); !read.ok())
            return read;
        if (!entry.head[DBPN::document].starts_with(own_entry))
            return nothing_to_do;
        if (entry.head[DBPN::type] != DBPN::general) {
            entry.vat_rows = {purchase_row()};
            // They were reckoned from the rows that have just been replaced.
            entry.instalments.clear();
            return write_entry(entry);
        }
        const Change change = any_change();
        if (change == Change::remove)
            return ZRTDeleteArc(DBPN::code, entry.number());
        // A new head in place of the old makes `write_entry` store a second entry with the same
        // rows. The reason is read from the old head before that is overwritten.
        if (change == Change::copy)
            entry.head = new_entry(DBPN::general, entry.head[DBPN::reason], today)
                             .head.set(DBPN::document, own_document());
        // One amount for both sides, or the entry would no longer balance.
        entry.rows[0].debit = entry.rows[0].credit = amount();
        return write_entry(entry);
    }

    // ---- Lots

    // Goods come into any lots, and leave from the fullest or from any: those may be too small.
    Lots lots_for(const Dec& moved)
    {
        // Starts at L1 with nothing in it, which is the answer when no lot has goods. Of equally
        // full lots the first stays.
        LotEntry fullest {.code = "L1"};
        for (const auto& lot : scan(DBLO::by_article(with_lots)))
            if (lot[DBLO::on_hand].compare(fullest.quantity) > 0)
                fullest = {.code = lot[DBLO::lot], .quantity = lot[DBLO::on_hand]};
        // A single piece can't be divided. Otherwise one time in three 9 pieces become 8 in L1 or
        // L2 and 1 in L3 or L4; the two pairs share no code, so no lot is named twice.
        if (moved == 1 || below(3) != 0)
            return {{.code = fullest.code, .quantity = moved}};
        return {{.code = one_of({"L1", "L2"}), .quantity = moved - 1},
            {.code = one_of({"L3", "L4"}), .quantity = 1}};
    }

    Result give_lots(const Found<DBMV::Stored>& movement)
    {
        // Not every card moves goods: a movement that is missing is no failure, one that can't be
        // read is.
        if (!movement)
            return movement.missing() ? Result() : movement.result;
        if (lots_in_use(LotUse::load, movement[DBMV::date]) == LotUse::none)
            return 0;
        std::vector<RowWithLots> rows;
        // Rows of articles without lots are listed too, with none, so that the numbers go on
        // matching the movement's rows. Lots are counted in pieces, whatever unit the row has.
        auto moved = scan(DBRM::by_head(movement.id));
        for (int number = 1; const auto& row : moved)
            rows.push_back({number++, row[DBRM::article],
                row[DBRM::article] == with_lots ? lots_for(rules::pieces_of(row)) : Lots()});
        // Asked after the loop: a scan that broke off would have given too few rows.
        return moved.result().ok() ? manage_mv2lotti(movement, rows) : moved.result();
    }

    // As their cards do; `key` leads from the card's number to its movement.
    template <class Card, class Key> Result write_with_lots(Card& card, const Key& key)
    {
        // Committed when the card and its lots are both accepted. The movement is looked up after
        // the card is stored, since a new card has its number only then.
        Transaction transaction;
        Result result = put_card(card);
        if (result.ok())
            result = give_lots(find_record(key(card.number())));
        return result.ok() ? transaction.commit() : result;
    }

    // ---- Documents

    Result add_rows(Trade& trade)
    {
        for (std::size_t rows = 1 + below(3); rows > 0; --rows) {
            const Article* const sold = trade.article(article());
            if (!sold)
                return nothing_to_do;
            const TradeRow row = trade.insert_row(trade.row_count());
            // Fills the row from the article, so unit, price and quantity are set after it, and
            // `scrivo_rigastato` comes last, when they are final.
            scrivo_riga(trade, row, *sold);
            const Unit unit = any_unit();
            if (unit == Unit::box_of_pieces) {
                // The article brings the price of a piece. The unit is set to boxes before the
                // terms are converted, because the conversion is given the row.
                const rules::UnitTerms of_piece {row[&OfRow::price], row[&OfRow::discount]};
                row.set(&OfRow::unit, box);
                row.set(&OfRow::price, terms_of_pieces(trade, row, of_piece).price);
            }
            row.set(&OfRow::quantity, quantity(unit));
            scrivo_rigastato(trade, row);
        }
        return 0;
    }

    Result save(Document& document)
    {
        const Result added = total_document(document);
        return added.ok() ? write_with_lots(document, DBMV::by_document) : added;
    }

    Result write_document()
    {
        Document document = new_document(one_of({"FT", "FT", "DT", "DT", "NC"}), today);
        DocumentTrade trade(document);
        document.head.set(DBDF::party, customer()).set(DBDF::to_invoice, true);
        Result result = take_party(trade);
        if (result.ok())
            result = add_rows(trade);
        return result.ok() ? save(document) : result;
    }

    Result deliver_order()
    {
        const auto order = record_by_id<DBOR::Stored>(recent(DBOR::by_internal_number()));
        if (!order || !order[DBOR::confirmed])
            return nothing_to_do;
        Document note = new_document("DT", today);
        DocumentTrade trade(note);
        dbor2fmdf(order, note.head);
        // The part is counted in the unit of the order's first row, the one it is taken from. Half
        // of the deliveries name no part.
        const Unit unit = unit_of(find_record(DBRO::by_head(order.id, 1))[DBRO::unit]);
        RowToDeliver part[] = {{.row = 1, .at_most = quantity(unit)}};
        const Result taken
            = dbro2fmdf(trade, order, {}, below(2) ? std::span(part) : std::span<RowToDeliver>());
        return taken.ok() ? save(note) : taken;
    }

    Result confirm()
    {
        Document document;
        if (const Result read = read_card(recent(DBDF::by_internal_number()), document); !read.ok())
            return read;
        if (document.head[DBDF::confirmed] || document.head[DBDF::previous_year] != zrt_udp.previous_year)
            return nothing_to_do;
        // Stored with its new date before it is confirmed, as the confirmation gets just the
        // number. The function answers yes to whatever it is asked about the document.
        document.head.set(DBDF::date, today);
        const Result saved = save(document);
        return saved.ok() ? confirm_document(document.number(), {{}, [](const Document&) { return true; }})
                          : saved;
    }

    Result change_document()
    {
        Document document;
        if (const Result read = read_card(recent(DBDF::by_internal_number()), document); !read.ok())
            return read;
        const Change change = any_change();
        if (change == Change::remove)
            return ZRTDeleteArc(DBDF::code, document.number());
        if (change == Change::copy) {
            make_draft(document.head);
            // Number 0 makes the save store another document. Without their order the copied rows
            // don't count as a second delivery of it.
            document.head.set(DBDF::internal_number, 0).set(DBDF::date, today);
            for (auto& row : document.rows)
                row.set(DBRI::order, 0).set(DBRI::order_row, 0);
        } else if (get_stato_docfisc(document.head) == DocumentState::closed) {
            return nothing_to_do;
        }
        // One row goes if another stays, and `add_rows` then brings one to three, so the document
        // isn't left empty.
        if (document.rows.size() > 1)
            document.rows.erase(document.rows.begin() + static_cast<int>(below(document.rows.size())));
        DocumentTrade trade(document);
        const Result added = add_rows(trade);
        return added.ok() ? save(document) : added;
    }

    Result invoice_note()
    {
        std::vector<Document> notes;
        for (const auto& head : scan(DBDF::by_party(customer())))
            if (get_stato_docfisc(head) == DocumentState::to_invoice && head[DBDF::date] <= today)
                if (const Result read = read_card(head.id, notes.emplace_back()); !read.ok())
                    return read;
        return invoice(notes);
    }

    // Its goods and what it has posted stay.
    Result purge()
    {
        const auto head = record_by_id<DBDF::Stored>(recent(DBDF::by_internal_number()));
        if (!head || get_stato_docfisc(head) != DocumentState::closed)
            return nothing_to_do;
        return purge_document(head.id);
    }

    // ---- Movements

    Record<DBRM::Stored> movement_row(std::string_view code)
    {
        // Both pairs come to the same worth: 4 boxes at 2,50 a piece have quantity 4 and unit
        // value 30, and fiscal quantity 48 and fiscal value 2,50, which is 120 either way.
        const Unit unit = any_unit();
        const int pieces = unit == Unit::box_of_pieces ? dozen : 1;
        const rules::RowQuantity moved = quantity(unit);
        const Dec value = amount();
        Record<DBRM::Stored> row;
        row.set(DBRM::article, code).set(DBRM::quantity, moved);
        row.set(DBRM::fiscal_quantity, moved.typed().times(pieces, 2));
        row.set(DBRM::unit_value, rules::in_both(value.times(pieces, 2), rules::Currency::euro));
        return row.set(DBRM::fiscal_value, rules::in_both(value, rules::Currency::euro));
    }

    Result write_movement()
    {
        Movement movement;
        const std::string causal = one_of({"ACQ", "ACQ", "OMAG", "RESF"});
        movement.head.set(DBMV::causal, causal).set(DBMV::date, today);
        movement.head.set(DBMV::previous_year, zrt_udp.previous_year);
        for (const auto& place :
            {DBMV::from_warehouse, DBMV::to_warehouse, DBMV::from_deposit, DBMV::to_deposit})
            movement.head.set(place, "01");
        movement.rows = {movement_row(article()), movement_row(article())};
        OrderOf<Buying> order;
        // Half of the movements are "ACQ", and those look for a confirmed purchase order; the
        // first row then receives its article. The quantity is drawn anew, so it may be less or
        // more than was ordered.
        if (causal == "ACQ" && read_card(recent(DBAQ::by_internal_number()), order).ok()
            && order.head[Buying::confirmed]) {
            const rules::OrderReference received {.order = order.number(), .purchase = true};
            movement.rows[0] = movement_row(order.rows[0][Buying::article]);
            movement.rows[0].set(DBRM::order, received.to_store()).set(DBRM::order_row, 1);
        }
        return write_with_lots(movement, DBMV::by_number);
    }

    Result change_movement()
    {
        Movement movement;
        if (const Result read = read_card(recent(DBMV::by_number()), movement); !read.ok())
            return read;
        if (movement.head[DBMV::automatic])
            return nothing_to_do;
        const Change change = any_change();
        if (change == Change::remove)
            return ZRTDeleteArc(DBMV::code, movement.number());
        if (change == Change::copy)
            movement.head.set(DBMV::MVNR, 0);
        // The last row, so that a reference to an order in the first of two rows stays.
        movement.rows.back() = movement_row(article());
        return write_with_lots(movement, DBMV::by_number);
    }

    // ---- Orders

    void come_back(Trade& trade, TradeRow row)
    {
        row.set(&OfRow::quantity, -row[&OfRow::quantity]);
        row.set(&OfRow::fiscal_quantity, {});
        scrivo_rigastato(trade, row);
    }

    template <class Side> Result write_order()
    {
        OrderOf<Side> order;
        order.head = new_order<Side>(today);
        OrderTrade<Side> trade(order);
        trade.head.set(&OfHead::party, std::is_same_v<Side, Selling> ? customer() : supplier());
        Result result = take_party(trade);
        if (result.ok())
            result = add_rows(trade);
        // With one row left as it is, the order doesn't consist of returns alone.
        if (result.ok() && trade.row_count() > 1 && below(3) == 0)
            come_back(trade, trade.row(trade.row_count() - 1));
        if (result.ok())
            result = put_card(order);
        return result.ok() && below(4) != 0 ? confirm_order<Side>(order.number()) : result;
    }

    template <class Side> Result change_order()
    {
        OrderOf<Side> order;
        if (const Result read = read_card(recent(KeyValue<typename Side::Head> {1}), order); !read.ok())
            return read;
        if (below(3) == 0)
            return ZRTDeleteArc(Side::Head::code, order.number());
        OrderTrade<Side> trade(order);
        const Dec more = quantity(unit_of(trade.row(0)[&OfRow::unit])).typed();
        // What is added is in the row's own unit. The pieces are blanked because they belong to
        // the smaller quantity.
        order.rows[0].add(typed(Side::ordered), more).set(Side::ordered_pieces, {});
        const Result added = add_rows(trade);
        aggiorna_sip_dopo_dfsc(trade);
        return added.ok() ? put_card(order) : added;
    }

    std::mt19937 dice;
    // Has no seed from outside, so its sequence is the same for each clerk.
    std::mt19937 coin;
    const Packing packing;
};

}
