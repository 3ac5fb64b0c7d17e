/*
 * Works out what a further credit note may still take back of an invoice: the pieces row by row,
 * the lots by article, and the first row of a note that goes beyond them. The invoices are copied
 * into a map by internal number, and the credit notes found for them lower the fiscal quantities
 * of these copies, not of the stored rows. Both pieces_to_credit and credited_beyond rest on this
 * reduction, which leave_pieces_to_credit does, while lots_to_credit sets off lot numbers by
 * itself. Where a note names no invoice, credited_beyond compares it with the last sale of each
 * article instead.
 */
#include "norvo/sales/credited_goods.h"

#include "common/documents.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/sales/last_prices.h"
#include "norvo/session/session.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "records/DBMG.h"
#include "rules/evasion.h"

#include <algorithm>
#include <map>

namespace norvo {

using rules::Dec;

namespace {

using Sold = Record<DBRI::Stored>;

using Documents = std::map<std::int32_t, Document>;

// A row of a credit note that is being matched with sold rows. The pointers in sold lead into the
// rows of the invoices map, so no row may be added to or removed from those invoices while a list
// of these is in use.
struct Credited {
    Sold row;                 // with the pieces that no row of an invoice has been found for yet
    bool has_goods;           // it lowers no price
    bool is_of_one;           // invoice
    std::vector<Sold*> sold;  // rows with its article
};

}

// One credit note may name several invoices, and further ones may name these.
static Documents find_credit_notes(Documents& invoices, std::int32_t except)
{
    // The invoices are taken to be of one party, that of the first. The map must not be empty
    // here.
    const std::string party = invoices.begin()->second.head[DBDF::party];
    Documents notes;
    // Goes through the party's documents again until a pass finds nothing new. If note A names
    // invoices 1 and 2, note B names only 2, and the scan meets them in the order B, 2, A, then
    // the search for invoice 1 finds A in the first pass, 2 in the second and B in the third; the
    // fourth ends it.
    for (std::size_t known = 0; known != invoices.size() + notes.size();) {
        known = invoices.size() + notes.size();
        for (const auto& head : scan(DBDF::by_party(party))) {
            const std::int32_t number = head[DBDF::internal_number];
            const bool is_note = kind_of(head) == rules::DocumentKind::credit_note;
            // A note is tied to invoices and an invoice to notes: the head goes into like if
            // something in others belongs to it.
            Documents &like = is_note ? notes : invoices, &others = is_note ? invoices : notes;
            if (number == except || like.contains(number) || !(is_note || can_be_credited(head)))
                continue;
            const auto belongs_to = [&](const auto& other) {
                const DocumentHead named = other.second.head;
                return is_note ? takes_back(head, named) : takes_back(named, head);
            };
            // The whole document is read only when a tie has been found. One that can't be read is
            // left out without a message, and the next pass tries it again.
            if (Document found; std::ranges::any_of(others, belongs_to) && read_card(number, found).ok())
                like.emplace(number, std::move(found));
        }
    }
    return notes;
}

// Otherwise it lowers their price.
static bool brings_goods(DocumentHead note)
{
    // Judged by the head alone, so the answer holds for all rows of the note. Any of the three
    // signs is enough.
    return note[DBDF::moved_elsewhere] || is_return(note[DBDF::causal]) || leaves_goods_here(note);
}

// Of the invoices that a note names, the one that it was copied from comes first.
static std::vector<Credited> credited_rows(Documents& invoices, const Documents& notes)
{
    std::vector<Credited> credited;
    for (const auto& [_, note] : notes) {
        std::vector<Document*> named;
        for (auto& [_, invoice] : invoices)
            if (takes_back(note.head, invoice.head)) {
                // The contact field of a note is compared with the words for the invoice's
                // reference and date. The invoice that matches goes to the front, and as take_off
                // tries sold rows in this order, its rows are used up first.
                const std::string name
                    = invoice_in_words(reference_of(invoice.head), invoice.head[DBDF::date]);
                named.insert(note.head[DBDF::contact] == name ? named.begin() : named.end(), &invoice);
            }
        std::map<std::string, std::vector<Sold*>> sold;
        for (Document* const invoice : named)
            for (Sold& row : invoice->rows)
                sold[row[DBRI::article]].push_back(&row);
        const bool has_goods = brings_goods(note.head);
        // Rows without pieces have nothing to take off. An article that none of the named invoices
        // has gets an empty list, so its row simply stays unmatched.
        for (const auto& row : note.rows)
            if (const std::string article = row[DBRI::article]; row[DBRI::fiscal_quantity].sign() != 0)
                credited.push_back(
                    {row, has_goods && rules::names_article(article), named.size() == 1, sold[article]});
    }
    return credited;
}

// Sets credited pieces off against sold ones in three rounds, from the closest match to the
// loosest: same price and description, same price, any row of the article. So where an article was
// sold at 5.00 in one row and at 4.00 in a later one, a credit at 4.00 comes off the later row.
// The first two rounds don't ask for goods: crediting the whole price of a piece takes it back
// even if nothing came home.
static void take_off(std::span<Credited> credited)
{
    const auto take = [&](const auto& suits) {
        for (Credited& one : credited)
            for (Sold* const sold : one.sold)
                if (suits(one, *sold)) {
                    // The same part comes off both sides. What this sold row can't cover stays in
                    // the note's row for the next sold row or the next round, and nothing is
                    // counted twice.
                    const Dec left = (*sold)[DBRI::fiscal_quantity], back = one.row[DBRI::fiscal_quantity],
                              part = rules::part_of(left, back);
                    sold->set(DBRI::fiscal_quantity, left - part);
                    one.row.set(DBRI::fiscal_quantity, back - part);
                }
    };
    const auto costs_the_same = [](const Credited& one, const Sold& sold) {
        return in_account_currency(sold[DBRI::fiscal_value])
            == in_account_currency(one.row[DBRI::fiscal_value]);
    };
    take([&](const Credited& one, const Sold& sold) {
        return costs_the_same(one, sold) && sold[DBRI::description] == one.row[DBRI::description];
    });
    take(costs_the_same);
    // A row that only lowers a price must not get this far, or it would take off pieces that the
    // customer has kept.
    take([](const Credited& one, const Sold&) { return one.has_goods; });
}

// The invoices' rows keep the pieces that no credit note has taken back, but for one. Answers these notes.
static Documents leave_pieces_to_credit(Documents& invoices, std::int32_t except)
{
    Documents notes = find_credit_notes(invoices, except);
    std::vector<Credited> credited = credited_rows(invoices, notes);
    // What can only be of one invoice comes off it before the rest.
    const auto of_several = std::ranges::stable_partition(credited, &Credited::is_of_one);
    // Rows that can only be of one invoice go first. If note A names invoice 1 and note B names 1
    // and 2, then B could use up the pieces of 1 that A needs, while B itself can go on to 2. The
    // partition is stable, so each group keeps the order of its notes.
    take_off({credited.begin(), of_several.begin()});
    take_off(of_several);
    return notes;
}

// Answers one quantity for each row of the invoice, in the order of its rows, descriptions
// included. Other invoices may enter the map through notes that name several, but they only take
// their share of those notes and aren't answered. The 0 stands for no exception.
std::vector<Dec> pieces_to_credit(const Document& invoice)
{
    Documents invoices {{invoice.number(), invoice}};
    leave_pieces_to_credit(invoices, 0);
    std::vector<Dec> left;
    for (const auto& row : invoices[invoice.number()].rows)
        left.push_back(row[DBRI::fiscal_quantity]);
    return left;
}

// The heads of those that its goods left with: its notes, or itself. A note that only went with the
// goods of an invoice has that one.
static std::vector<Record<DBDF::Stored>> deliveries_of(const Document& invoice)
{
    std::vector<Record<DBDF::Stored>> heads;
    const DocumentHead head = invoice.head;
    if (head[DBDF::fetched_invoice] != 0 && head.blank(DBDF::causal))
        heads.push_back(find_record(DBDF::by_internal_number(head[DBDF::fetched_invoice])));
    if (is_invoice_of_notes(invoice.head)) {
        // Each note is extracted from the map when a row names it, so one that is named in two
        // rows is listed once.
        auto notes = notes_named_in(invoice);
        for (const auto& row : invoice.rows)  // in its order: by its line, note 10 comes before note 9
            if (const auto note = notes.extract(row[DBRI::description]))
                heads.push_back(note.mapped());
    }
    // The list is never empty: without any note the invoice stands for itself. The all_of in
    // is_of_repair needs this, as it would be true of an empty list.
    return heads.empty() ? std::vector {invoice.head} : heads;
}

static bool gives_back_repaired(DocumentHead delivery)
{
    return gives_back_goods_of_others(delivery[DBDF::causal]);
}

// The lots come by index of row; those of several rows with one article are joined into one list.
static std::map<std::string, Lots> lots_by_article(const Document& document)
{
    std::map<std::size_t, Lots> of_rows;
    ignore(lots_of(document, of_rows), "then none are proposed");
    std::map<std::string, Lots> lots;
    for (const auto& [row, moved] : of_rows) {
        Lots& all = lots[document.rows[row][DBRI::article]];
        all.insert(all.end(), moved.begin(), moved.end());
    }
    return lots;
}

// Gathers the lots of all deliveries first and then takes off what credit notes brought back. An
// entry that has been returned is lowered but stays in its list, so callers have to look at the
// quantity and not only at the lot number.
std::map<std::string, Lots> lots_to_credit(const Document& invoice)
{
    std::map<std::string, Lots> left;
    for (const auto& head : deliveries_of(invoice)) {
        const std::int32_t number = head[DBDF::internal_number];
        // The copy serves as it is when the delivery is the invoice itself; for a note, read_card
        // replaces it.
        Document delivery = invoice;
        // Goods that came back, or repaired ones that went home to their owner, were not sold with
        // this delivery, so their lots can't be credited. A note that can't be read is passed over
        // as well.
        if (is_return(head[DBDF::causal]) || gives_back_repaired(head)
            || (number != invoice.number() && !read_card(number, delivery).ok()))
            continue;
        for (const auto& [article, lots] : lots_by_article(delivery))
            left[article].insert(left[article].end(), lots.begin(), lots.end());
    }
    for (const Document& note : credit_notes_for(invoice.head, 0))
        for (const auto& [article, lots] : lots_by_article(note))
            for (LotEntry returned : lots)
                for (LotEntry& sold : left[article])
                    if (sold.number == returned.number) {
                        // The entry of the credit note is a copy that runs down, while the sold
                        // one is changed in place. A return that is larger than one sold entry
                        // thus goes on to the next one with the same number.
                        const Dec part = rules::part_of(sold.quantity, returned.quantity);
                        sold.quantity = sold.quantity - part;
                        returned.quantity = returned.quantity - part;
                    }
    return left;
}

// The flag from_receipt settles it without a look at the deliveries. Otherwise one delivery is
// enough that has a causal and doesn't give back repaired goods.
bool has_sold_goods(const Document& document)
{
    return document.head[DBDF::from_receipt]
        || std::ranges::any_of(deliveries_of(document), [](DocumentHead delivery) {
               return !delivery.blank(DBDF::causal) && !gives_back_repaired(delivery);
           });
}

// For a credit note the question is put to the invoice that it takes back. One delivery of other
// goods is enough for a no.
bool is_of_repair(const Document& document)
{
    const bool takes_back = kind_of(document.head) == rules::DocumentKind::credit_note;
    return std::ranges::all_of(
        deliveries_of(takes_back ? credited_invoice(document.head) : document), gives_back_repaired);
}

namespace {

// What all rows of one article come to, with the pieces that were charged apart from those that
// were free.
struct Pieces {
    Dec paid, free;
    Dec price;       // of the dearest one
    Dec lowered_by;  // a credit note that left them with their customer

    // A row is free if its net price is nothing at all. The quantity is passed separately because
    // it may be what is left of the row, or negative to take pieces off again.
    void add(RecordView<DBRI::Stored> row, const Dec& more)
    {
        Dec& part = row[DBRI::net_price] == rules::LireEuro() ? free : paid;
        part = part + more;
    }
    Dec all() const { return paid + free; }
};

using PiecesOfArticles = std::map<std::string, Pieces>;

}

// By the piece, unlike the net price, which may be for a box.
static Dec price_of_piece(RecordView<DBRI::Stored> row)
{
    return in_account_currency(row[DBRI::fiscal_value]);
}

static void take_higher_price(Dec& price, RecordView<DBRI::Stored> row)
{
    if (price_of_piece(row).compare(price) > 0)
        price = price_of_piece(row);
}

// Sums up by article what the credited invoices have left. The note that is being checked is
// passed as the exception: if it is stored already, it would otherwise be set off against the
// invoices and then seem to take back too much.
static PiecesOfArticles pieces_left(std::span<const Document> credited, std::int32_t except)
{
    Documents invoices;
    for (const Document& invoice : credited)
        invoices.emplace(invoice.number(), invoice);
    // This may add further invoices to the map, so the sums below go through the given invoices
    // and not through the map.
    const Documents notes = leave_pieces_to_credit(invoices, except);
    PiecesOfArticles pieces;
    for (const Document& invoice : credited)
        for (const auto& row : invoices[invoice.number()].rows)
            if (const std::string article = row[DBRI::article]; rules::names_article(article)) {
                // The quantity is what remains after the notes, while the price counts even for a
                // row that has no pieces left.
                pieces[article].add(row, row[DBRI::fiscal_quantity]);
                take_higher_price(pieces[article].price, row);
            }
    const auto is_about_them = [&](DocumentHead note) {
        return std::ranges::any_of(
            credited, [&](const Document& invoice) { return takes_back(note, invoice.head); });
    };
    // Only notes that lower a price and name one of the given invoices count here. The highest
    // value is kept, not the sum: notes that lower a piece by 1.00 and by 2.00 give 2.00.
    for (const auto& [_, note] : notes)
        if (!brings_goods(note.head) && is_about_them(note.head))
            for (const auto& row : note.rows)
                if (const auto left = pieces.find(row[DBRI::article]); left != pieces.end())
                    take_higher_price(left->second.lowered_by, row);
    return pieces;
}

// By other credit notes, which needn't name it.
static void take_off_credited_since(
    std::int32_t sale, const Document& note, const std::string& article, Pieces& left)
{
    // A document counts as later than the sale if its internal number is higher, whatever its
    // date. The note that is being checked is left out, as its own pieces are what the rest is
    // compared with.
    for (const auto& head : scan(DBDF::by_party(note.head[DBDF::party]))) {
        const std::int32_t number = head[DBDF::internal_number];
        if (number <= sale || number == note.number() || kind_of(head) != rules::DocumentKind::credit_note)
            continue;
        for (const auto& row : scan(DBRI::by_head(number)))
            if (row[DBRI::article] == article)
                left.add(row, -rules::pieces_of(row));
    }
}

// A credit note that names no invoice has the prices of the last sale.
static PiecesOfArticles pieces_of_last_sales(const Document& note)
{
    PiecesOfArticles pieces;
    LastPrices sales;
    for (const auto& row : note.rows) {
        const std::string article = row[DBRI::article];
        // Once a sale has been found for an article, further rows with it are passed over, or the
        // same sale would be added again.
        const auto last = rules::names_article(article) && !pieces.contains(article)
            ? sales.get_last_perlona_price(
                article, note.head[DBDF::party], note.head[DBDF::date] + 1, note.number())
            : std::nullopt;
        if (!last)
            continue;
        // The sale may have the article in several rows, such as a charged one and a free one, and
        // all of them count.
        for (const auto& sold : scan(DBRI::by_head(last->sale)))
            if (sold[DBRI::article] == article)
                pieces[article].add(sold, sold[DBRI::fiscal_quantity]);
        // The scan is spared where nothing was free: credited_beyond asks about a note without
        // invoices only if it pays for free pieces.
        if (Pieces& left = pieces[article]; left.free.sign() > 0)
            take_off_credited_since(last->sale, note, article, left);
    }
    return pieces;
}

// "10 KG", or "10 KG a pagamento e 1 KG in omaggio" where that makes the difference.
static std::string in_words(const std::string& article, const Pieces& pieces, bool tells_free_ones)
{
    const std::string unit = find_record(DBMG::by_code(article))[DBMG::unit];
    const auto counted = [&](const Dec& some) { return joined_words({figure_in_words(some), unit}, " "); };
    if (!tells_free_ones)
        return counted(pieces.all());
    // The charged part is told even if it is nothing, the free one only if there is some.
    return counted(pieces.paid) + " a pagamento"
        + (pieces.free.sign() > 0 ? " e " + counted(pieces.free) + " in omaggio" : "");
}

// Goods that none of its invoices has may be another one's. Where one crate in ten was free, it is so when
// all come back.
CreditedBeyond credited_beyond(const Document& note)
{
    const std::vector<Document> invoices = credited_invoices(note.head);
    const PiecesOfArticles to_credit
        = invoices.empty() ? pieces_of_last_sales(note) : pieces_left(invoices, note.number());
    CreditedBeyond at_former_price;
    PiecesOfArticles taken;  // by all rows: an exchange has some of both ways
    // Summed up before any row is judged, so that the first row of an article shows the whole: two
    // rows of 6 pieces against 10 left are 12, too many at the first row already.
    for (const auto& row : note.rows)
        taken[row[DBRI::article]].add(row, rules::pieces_of(row));
    for (std::size_t i = 0; i < note.rows.size(); ++i) {
        const std::string code = note.rows[i][DBRI::article];
        const auto sold = to_credit.find(code);
        if (sold == to_credit.end())
            continue;
        const Pieces &left = sold->second, &back = taken[code];
        const bool has_too_many = back.all().compare(left.all()) > 0;
        // Of 9 charged pieces and 1 free one, a note that pays for 10 takes back no more than 10
        // in all, but charges 10 against 9. One that pays for 5 raises no question.
        const bool pays_free_ones = left.free.sign() > 0 && back.paid.compare(left.paid) > 0;
        // Of more than the last sale had, some are of an earlier one.
        if (invoices.empty() ? has_too_many || !pays_free_ones : !has_too_many && !pays_free_ones) {
            const Dec piece = price_of_piece(note.rows[i]), lowered = left.price - left.lowered_by;
            // The pieces of this row raise no question, so its price is looked at. If a piece was
            // sold at 10.00 and a note lowered that by 2.00, a return at 10.00 is above the 8.00
            // that it still costs, and one at 8.00 is not. Only the first such row is kept.
            if (at_former_price.row != 0 || left.lowered_by.sign() == 0 || lowered.at(2).sign() <= 0
                || piece.at(2).compare(lowered.at(2)) <= 0 || !brings_goods(note.head))
                continue;
            const Dec price = in_account_currency(note.rows[i][DBRI::net_price]).at(2);  // of a box, say
            // Carries the excess of a piece over to the unit of the net price. For a box at 60.00
            // with pieces at 10.00 that were lowered to 8.00, it is 60.00 times 2.00 over 10.00,
            // that is 12.00, and the question offers 48.00 instead of 60.00. The piece can't be
            // zero here, as it is above a positive price.
            const Dec difference = price.times(piece - lowered, 6).over(piece, 2);
            // Only noted, while the loop goes on: a later row with too many pieces is more
            // important and is answered in its place.
            at_former_price = {static_cast<int>(i) + 1,
                MGetString(text_id::DFLP,
                    {note.rows[i][DBRI::description], (price - difference).text(), price.text()})};
            continue;
        }
        const char* const sale = invoices.empty() ? "dell'ultima vendita"
            : invoices.size() == 1                ? "della fattura"
                                                  : "delle fatture";
        return {static_cast<int>(i) + 1,
            MGetString(text_id::DFCM,
                {note.rows[i][DBRI::description], sale, in_words(code, left, pays_free_ones),
                    in_words(code, back, pays_free_ones)})};
    }
    return at_former_price;
}

}
