// Which goods are typed: a delivery note or an invoice may have taken them already, an order awaits them, the
// customer has them on trial, or they are his own, here to be repaired.
#include "norvo/sales/document_logic.h"

#include "common/meanwhile.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/advance_of_order.h"
#include "norvo/sales/batch_print.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_rows.h"
#include "rules/bounds.h"
#include "rules/evasion.h"

#include <ranges>

namespace norvo {

using rules::DocumentKind;

// An order counts goods as delivered only by a document that takes them out itself. Goods that
// moved elsewhere or came from a receipt were counted before, a pro forma moves nothing, and a
// credit note goes the other way. goods_of, find_prepared_note and find_orders_of all rest on
// this, so a kind of document added here changes all three.
bool delivers_orders(DocumentHead head)
{
    const DocumentKind kind = kind_of(head);
    return !head[DBDF::moved_elsewhere] && !head[DBDF::from_receipt] && kind != DocumentKind::pro_forma
        && kind != DocumentKind::credit_note && buys_or_sells(head[DBDF::causal]);
}

// Takes a picture of what the card holds now. The one of the last answer is kept in asked_goods,
// and ask_about_others sets a new one against it, so that a second save need not ask again about
// goods already explained.
AskedGoods DocumentCard::goods_of(DocumentHead of) const
{
    return {of[DBDF::date], of[DBDF::party], delivers_orders(of),
        typed_goods(rows(), DBRI::article, DBRI::fiscal_quantity, DBRI::order),
        typed_rows(rows(), DBRI::article, DBRI::order)};
}

// ---- Of a delivery note

PiecesByArticle only_typed(PiecesByArticle goods, const PiecesByArticle& typed)
{
    // Goods that are not typed stay in the map with zero pieces rather than being erased: with A
    // and B on a note and only A typed, the result still has B, at 0. Names that are no article
    // pass through untouched.
    for (auto& [name, pieces] : goods)
        if (rules::names_article(name))
            pieces = typed.contains(name) ? rules::part_of(typed.at(name), pieces) : rules::Dec();
    return goods;
}

// Returned goods have a negative quantity and don't count, so a document with nothing but returns
// asks about no note.
static bool is_any_typed(const PiecesByArticle& typed)
{
    return std::ranges::any_of(typed, [](const auto& goods) { return goods.second.sign() > 0; });
}

// Typed means more than zero pieces: an article that is in the map with 0 or less is treated like
// one that is absent.
static bool is_typed(const PiecesByArticle& typed, const std::string& article)
{
    const auto goods = typed.find(article);
    return goods != typed.end() && goods->second.sign() > 0;
}

bool DocumentCard::may_repeat_original() const
{
    // A copy is asked about its original until the goods of this party have been answered for.
    // Then asked_goods carries the same party and this turns false, so the original is not offered
    // again at the next save. Another party makes it true once more.
    return arch_scheda_is_new() == 2 && asked_goods.party != std::string(head[DBDF::party]);
}

// An invoice that was credited whole is written again: its order has counted these goods since the first one.
std::string DocumentCard::credited_sale_of(const PiecesByArticle& typed) const
{
    // An empty answer means that there is no such invoice, and ask_about_others then offers none.
    if (!is_copy_for(head[DBDF::party]))
        return {};
    const auto invoice = invoice_written_again();
    const bool is_whole = credit_all_of(invoice, credit_notes_for(invoice, 0));
    // Indexing an article that the invoice lacks gives zero, so one typed beyond it fails the
    // comparison. With 5 pieces sold, 3 or 5 typed may be the same sale again, and 6 may not.
    PiecesByArticle sold = goods_in(invoice);
    const bool has_these = std::ranges::all_of(
        typed, [&](const auto& goods) { return goods.second.compare(sold[goods.first]) <= 0; });
    return is_whole && has_these ? reference_of(invoice) : "";
}

// Those that may have what is typed here, in their order: what came before any open note is settled.
StoredHeads DocumentCard::documents_in_doubt(const PiecesByArticle& typed) const
{
    StoredHeads documents;
    // A copy goes on even without positive pieces, because its original is in doubt as a whole and
    // not by what is typed.
    if (kind_of(head) == DocumentKind::pro_forma || !(is_any_typed(typed) || may_repeat_original()))
        return documents;
    // Once one document is kept, each later one is kept too: with note 1 closed, note 2 open and
    // invoice 3 after it, the list is 2 and 3. notes_to_invoice and find_prepared_note need those
    // later invoices to see what was charged since the note.
    for (const auto& other : scan(DBDF::by_party(head[DBDF::party]))) {
        const bool is_open = kind_of(other) == DocumentKind::delivery_note
            && get_stato_docfisc(other) != DocumentState::closed;
        // These count even before the first open note, since they tell what has already been
        // fetched or given back.
        const bool tells_what_is_fetched
            = other[DBDF::fetched_invoice] != 0 || kind_of(other) == DocumentKind::credit_note;
        if ((is_open || tells_what_is_fetched || may_be_fetched_now(other, head) || !documents.empty())
            && other[DBDF::internal_number] != stored.number())
            documents.emplace_back(other);
    }
    return documents;
}

// Announces the scans before the loops that make them. It gives back no rows: each caller scans
// the same keys again afterwards, and its result does not depend on this call.
void will_read_rows_of(const StoredHeads& documents)
{
    for (const auto& head : documents)
        database::will_scan(DBRI::by_head(head[DBDF::internal_number]));
}

// What was given away, or was the customer's own, has no price.
static std::set<std::string> articles_charged_by(DocumentHead note)
{
    std::set<std::string> articles;
    // Returned pieces don't count, and an article on several rows stands here once: the question
    // is whether it was charged, not how often.
    for (const auto& row : scan(DBRI::by_head(note[DBDF::internal_number])))
        if (rules::names_article(row[DBRI::article]) && row[DBRI::fiscal_quantity].sign() > 0
            && !row.blank(DBRI::net_price))
            articles.insert(row[DBRI::article]);
    return articles;
}

// Notes that still wait for their invoice, each with the articles that raise the question. After
// the constructor and after leave_out_goods_of no note is without articles, so an empty list means
// that there is nothing to ask. Only goods() speaks of these articles: numbers(), delivered() and
// share_orders() take the notes whole.
struct DocumentCard::NotesToInvoice {
    struct Note {
        Record<DBDF::Stored> head;
        // At first all that the note charges, then narrowed to what is wanted here.
        std::set<std::string> articles;
    };
    std::vector<Note> notes;

    // Their services count where they have nothing else: many have the same transport.
    NotesToInvoice(const StoredHeads& heads, const std::function<bool(const std::string&)>& is_wanted)
    {
        // A note enters if at least one charged article is wanted, a service included. The
        // services are sorted out only afterwards, when it is known what else the note has.
        will_read_rows_of(heads);
        for (const auto& head : heads)
            if (std::set<std::string> charged = articles_charged_by(head);
                std::ranges::any_of(charged, is_wanted))
                notes.push_back({head, std::move(charged)});
        // A pass of its own, so that all the articles are announced before the first is looked up
        // below.
        for (const Note& note : notes)
            for (const std::string& article : note.articles)
                database::will_find(DBMG::by_code(article));
        for (Note& note : notes) {
            // To be found before anything is erased, as it asks about the whole note. Take one
            // that charges a pump and transport, with only transport typed here: the pump is not
            // wanted, transport doesn't count beside goods, and the note drops out. A note with
            // transport alone keeps it.
            const bool has_goods = std::ranges::any_of(note.articles, is_kept_in_stock);
            std::erase_if(note.articles, [&](const std::string& article) {
                return !is_wanted(article) || (has_goods && !is_kept_in_stock(article));
            });
        }
        leave_out_empty();
    }

    // Restores the rule that each note left has something to ask about. Whatever erases articles
    // has to end with this.
    void leave_out_empty()
    {
        std::erase_if(notes, [](const Note& note) { return note.articles.empty(); });
    }

    // Whoever typed that invoice has said that they are others.
    void leave_out_goods_of(DocumentHead invoice)
    {
        // Only notes older than the invoice are touched, and only by rows without an order. If
        // notes 40 and 50 both have article A and invoice 45 charges it, A leaves note 40 and
        // stays in 50, which nobody could have been asked about at 45.
        for (const auto& row : scan(DBRI::by_head(invoice[DBDF::internal_number])))
            for (Note& note : notes)
                if (row[DBRI::order] == 0
                    && note.head[DBDF::internal_number] < invoice[DBDF::internal_number])
                    note.articles.erase(row[DBRI::article]);
        leave_out_empty();
    }

    // The orders come by value, because those still awaiting are added to the ones already on the
    // card. An awaited article on a note is enough, even if its row names no order: when in doubt
    // they share one, and pays() then refuses.
    bool share_orders(std::set<std::int32_t> orders, const Awaiting& awaiting) const
    {
        const std::set<std::string> awaited = articles_of(awaiting);
        for (const auto& order : awaiting)
            orders.insert(order.head[DBOR::internal_number]);
        for (const Note& note : notes)
            for (const auto& row : scan(DBRI::by_head(note.head[DBDF::internal_number])))
                if (awaited.contains(row[DBRI::article])
                    || (has_ordered_goods(row) && orders.contains(row[DBRI::order])))
                    return true;
        return false;
    }

    // A new set at each call, so that callers may merge it away into their own.
    std::set<std::int32_t> numbers() const  // internal ones: the others begin again every year
    {
        std::set<std::int32_t> all;
        for (const Note& note : notes)
            all.insert(note.head[DBDF::internal_number]);
        return all;
    }

    std::string name() const
    {
        std::string numbers;
        for (const Note& note : notes)
            add_to_list(numbers, reference_of(note.head));
        return "DdT " + numbers;
    }

    std::string goods() const
    {
        std::set<std::string> articles;
        for (const Note& note : notes)
            articles.insert(note.articles.begin(), note.articles.end());
        return in_words(articles);
    }

    // All that the notes delivered, also what is not typed here: pays() must see whether the
    // document covers them whole, and leave_to cuts this down with only_typed. Two notes with 2
    // and 3 pieces of an article give 5.
    PiecesByArticle delivered() const
    {
        PiecesByArticle pieces;
        for (const Note& note : notes)
            add_goods(pieces, goods_in(note.head));
        return pieces;
    }
};

// The note that is copied, or those with goods that are typed here. They would be invoiced once more at the
// month's end, and may have left twice.
DocumentCard::NotesToInvoice DocumentCard::notes_to_invoice(
    const PiecesByArticle& typed, const StoredHeads& documents) const
{
    const bool sells = is_sales_invoice(kind_of(head)) || direction_of(head) == DBMV::unload;
    const auto is_wanted = [&](const std::string& article) { return is_typed(typed, article); };
    StoredHeads notes, invoices;
    // A delivery note charges nothing, so it can't charge another note's goods a second time. Even
    // the copy of a note ends here.
    if (kind_of(head) == DocumentKind::delivery_note)
        return {notes, is_wanted};
    for (const auto& other : documents) {
        // A note in left_to has had its answer in this round. Without that test the question would
        // come back each time ask_about_others starts over.
        const bool waits = get_stato_docfisc(other) == DocumentState::to_invoice
            && !left_to.contains(other[DBDF::internal_number]);
        // The original stands alone and with all its articles, whatever is typed, since the copy
        // as a whole is in question.
        if (waits && other[DBDF::internal_number] == original.number() && may_repeat_original())
            return {{other}, [](const std::string&) { return true; }};
        // Invoices are gathered only after the first waiting note: an earlier one can't speak
        // about it. One whose goods moved elsewhere proves nothing about other goods, and is
        // passed over.
        if (waits && sells && direction_of(other) == DBMV::unload)
            notes.push_back(other);
        else if (!notes.empty() && is_sales_invoice(kind_of(other)) && !other[DBDF::moved_elsewhere])
            invoices.push_back(other);
    }
    NotesToInvoice open(notes, is_wanted);
    if (open.notes.empty())
        return open;
    will_read_rows_of(invoices);
    // Runs after the notes were narrowed to the typed articles, so an invoice can only take
    // questions away and not add one.
    for (const auto& invoice : invoices)
        open.leave_out_goods_of(invoice);
    return open;
}

// He has fetched them already, and pays them together with what he still leaves here. Where an order has its
// part in both, the note keeps its own invoice: that order counts the pieces of both, and its deposit.
bool DocumentCard::pays(const NotesToInvoice& delivered, const Awaiting& orders)
{
    const std::vector<std::int32_t> here = orders_of_goods();
    PiecesByArticle sold = goods_on(rows());
    // The document must cover every article of the notes in full. If they delivered 10 and 10 or
    // more stand here, they can be paid; with 8 here, or none, leave_to deals with them instead.
    return leaves_goods_here(head) && !delivered.share_orders({here.begin(), here.end()}, orders)
        && std::ranges::all_of(delivered.delivered(),
            [&](const auto& goods) { return goods.second.compare(sold[goods.first]) <= 0; });
}

Result DocumentCard::take_over_paid_notes()
{
    // The list is emptied before the loop, so a second call marks nothing. This document's number
    // is written into the notes, so it must have one by now.
    for (const std::int32_t number : std::exchange(paid_notes, {})) {
        const Result taken = change_card<DBDF::Stored>(number, [&](auto& note) {
            // Between the question and the save another desk may have invoiced the note. The test
            // is made on the record being changed, not on what was read for the question, and a
            // note that no longer waits refuses the save.
            if (!note[DBDF::to_invoice] || note[DBDF::invoice_number] != 0)
                return refusal::taken_meanwhile;
            // Both fields go together: the number ties the note to this document, and the flag
            // keeps it from being invoiced once more.
            note.set(DBDF::fetched_invoice, card->number()).set(DBDF::to_invoice, false);
            return 0;
        });
        if (!taken.ok())
            return taken;
    }
    return 0;
}

// They are on paper, or nearly: what else was typed goes on without them.
std::int32_t DocumentCard::go_on_without(
    const PiecesByArticle& goods, std::set<std::int32_t> notes, const std::string& where_they_are)
{
    // The way back must begin before the first change, or there is nothing to return to. The
    // orders are freed while the rows still hold the goods, and only then are the goods taken out.
    start_ways_back();
    free_from_orders(goods);
    take_out(goods, notes);
    // merge moves the numbers out of the parameter, so take_out has to read them first. From here
    // on notes_to_invoice and find_prepared_note skip these notes, which lets the next round ask
    // about the rest only.
    left_to.merge(notes);
    answers.tell(where_they_are);
    return ask_about_others();
}

// What their goods cost was agreed when they left. Of several rows, theirs are first those that cost the
// same, and then those with a price of their own.
std::int32_t DocumentCard::take_terms_of_paid_notes()
{
    if (paid_notes.empty() || is_final())
        return 0;
    bool has_changed = false;
    // How many pieces of each row already have a note's terms. It keeps two notes from claiming
    // the same pieces.
    std::map<const Row*, rules::Dec> charged;
    const auto charge = [&](Row& row, const rules::Dec& part, DocumentHead note, const auto& sent) {
        // The terms are first tried on a copy of the row. If they would change nothing, the pieces
        // are only counted as charged and the row stays in one piece; otherwise it would be split
        // for no reason.
        Record<DBRI::Stored> as_agreed(rows().stored(row));
        if (!take_terms_of_note(trade, {document_fields.row, as_agreed.bytes()}, note, sent)) {
            charged[&row] = charged[&row] + part;
            return;
        }
        // Only the pieces that the note sent get its terms. The others keep the price they have,
        // and remain for the next note or as new goods.
        Row& agreed = part_off(row, part, {});
        charged[&agreed] = part;
        take_terms_of_note(trade, trade_row(agreed), note, sent);
        has_changed = true;
    };
    // A row of a note that has terms to hand on, with the pieces that have not found their place
    // here yet.
    struct Sent {
        Record<DBDF::Stored> note;
        Record<DBRI::Stored> row;
        rules::Dec left;
    };
    std::vector<Sent> all_sent;
    for (const std::int32_t number : paid_notes) {
        const Record<DBDF::Stored> note(find_record(DBDF::by_internal_number(number)));
        // A blank price counts if somebody typed it so: then free of charge was what was agreed.
        // Blank and untyped, it has nothing to hand on.
        for (const auto& row : scan(DBRI::by_head(number)))
            if (rules::names_article(row[DBRI::article])
                && (!row.blank(DBRI::price) || row[DBRI::typed_terms] & row_term::price))
                all_sent.push_back({note, row, row[DBRI::fiscal_quantity]});
    }
    const auto charge_where = [&](const auto& suits) {
        // Rows are taken by number and counted anew at each step, because charge may split one and
        // so lengthen the list.
        for (Sent& sent : all_sent)
            for (int number = 1; number <= rows().count(); ++number) {
                Row& row = rows()[number];
                // No more than the row has free and no more than the note has left. Nothing in
                // common gives zero, and the row is passed over. Rows of an order are left as they
                // are.
                const rules::Dec part = rules::part_of(pieces_of_goods(row) - charged[&row], sent.left);
                if (row[DBRI::article] != sent.row[DBRI::article] || row[DBRI::order] != 0 || part.sign() <= 0
                    || !suits(row, sent.row))
                    continue;
                sent.left = sent.left - part;
                charge(row, part, sent.note, sent.row);
            }
    };
    // The three passes share what is left, so their order decides. Say a note sent 6, and there is
    // a row of 4 at the same value and one of 5 with a typed price: the first pass places 4, the
    // second the other 2, and the third finds nothing to do.
    charge_where(
        [](const Row& row, const auto& sent) { return row[DBRI::fiscal_value] == sent[DBRI::fiscal_value]; });
    charge_where([](const Row& row, const auto&) { return (row[DBRI::typed_terms] & row_term::price) != 0; });
    charge_where([](const Row&, const auto&) { return true; });
    // Totals and screen are renewed only when a row has really changed.
    if (!has_changed)
        return 0;
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    return change_head({});
}

std::int32_t DocumentCard::pay(const NotesToInvoice& delivered)
{
    // The notes go into two sets for two purposes: paid_notes takes their goods out of the next
    // question and later lets take_terms_of_paid_notes and take_over_paid_notes find them, while
    // left_to keeps the notes from being offered again.
    start_ways_back();
    paid_notes.merge(delivered.numbers());
    left_to.merge(delivered.numbers());
    const std::int32_t refused = take_payments_of_notes(delivered.numbers());
    return refused ? refused : ask_about_others();
}

std::int32_t DocumentCard::leave_to(const NotesToInvoice& delivered, const PiecesByArticle& typed)
{
    // Of the notes' goods only what is typed here can be taken out; the notes may have delivered
    // more, or other things.
    const PiecesByArticle goods = only_typed(delivered.delivered(), typed);
    const std::string name = delivered.name();
    const bool is_one = delivered.notes.size() == 1;
    const bool is_receipt = kind_of(head) == DocumentKind::fiscal_receipt;  // he pays for all of it now
    // Only a document with something else on it can go on. If all of it is on the notes, there
    // would be nothing left to save, and the advice below follows.
    if (!is_receipt && leaves_other_goods(goods))
        return go_on_without(goods, delivered.numbers(),
            "Ciò che è " + std::string(is_one ? "nel " : "nei ") + name
                + " avrà la sua fattura dalla Fatturazione differita: qui resta il resto.");
    const char* const what_to_do = is_receipt
        ? ". Per dare invece questa ricevuta togli prima la sua merce di là, o elimina il DdT che non ha "
          "altro."
        : ": lo fa la Fatturazione differita, e questa fattura non serve.";
    const std::string advice
        = (is_one ? "Il " + name + " è" : "I " + name + " sono") + " ancora da fatturare" + what_to_do;
    // Who may not invoice notes in a batch gets the advice alone, without a button that would be
    // refused.
    if (!permitted_from_id(BatchPrintPanel::Options::code, right::create))
        return back_to_card(advice);
    if (agreed(advice, "&Fattura il DdT", "&Torna qui")) {
        put_back_goods();  // what other answers have taken off is on no document yet
        take_out(goods, delivered.numbers());
        ways_back.clear();  // nobody saves these by a slip
        rows().settle();
        invoice_notes(head[DBDF::party], delivered.numbers());
    }
    // Cancelled also after the notes were invoiced: the save must stop either way, since this
    // document would charge them again.
    return database::code::cancelled;
}

// A colleague has prepared what an order awaited, which counts as delivered since, or what is invoiced here.
DocumentCard::PreparedNote DocumentCard::find_prepared_note(
    const PiecesByArticle& typed, const StoredHeads& documents) const
{
    const bool sells = is_sales_invoice(kind_of(head)) || kind_of(head) == DocumentKind::delivery_note;
    if (!sells || !delivers_orders(head) || is_final())
        return {};
    StoredHeads drafts;
    std::int32_t last_invoice = 0;  // whoever typed it was asked about the notes before it
    // Ends as the last sales invoice in the order of the list. Invoices and drafts are told apart
    // in one pass, so the drafts are compared with it only in the loop after this one.
    for (const auto& other : documents)
        if (is_sales_invoice(kind_of(other)))
            last_invoice = other[DBDF::internal_number];
        else if (!other[DBDF::confirmed] && kind_of(other) == DocumentKind::delivery_note
            && direction_of(other) == DBMV::unload && !left_to.contains(other[DBDF::internal_number]))
            drafts.push_back(other);
    will_read_rows_of(drafts);
    for (const auto& other : drafts) {
        // For goods without an order the draft must be newer than the last invoice. If that is 50,
        // draft 48 counts only for what was ordered, and draft 53 also for stocked goods with a
        // price.
        const bool is_charged_here = is_sales_invoice(kind_of(head)) && other[DBDF::to_invoice]
            && other[DBDF::internal_number] > last_invoice;
        std::set<std::string> articles;
        for (const auto& row : scan(DBRI::by_head(other[DBDF::internal_number])))
            if (is_typed(typed, row[DBRI::article])
                && (has_ordered_goods(row)
                    || (is_charged_here && !row.blank(DBRI::net_price)
                        && is_kept_in_stock(row[DBRI::article]))))
                articles.insert(row[DBRI::article]);
        // The first draft that fits is enough. After go_on_without it is in left_to, and the next
        // round finds the following one.
        if (!articles.empty())
            return {other, std::move(articles)};
    }
    return {};
}

std::int32_t DocumentCard::leave_to(const PreparedNote& prepared, const PiecesByArticle& typed)
{
    const PiecesByArticle goods = only_typed(goods_in(prepared.head), typed);
    const std::string where = "nel DdT da confermare del " + day_in_words(prepared.head[DBDF::date]);
    // If nothing else is typed, the card stays as it is and the user is sent to the draft.
    // Otherwise only the rest goes on here.
    if (!leaves_other_goods(goods))
        return back_to_card("È già tutto " + where
            + ": aprilo dall'elenco dei documenti e confermalo con F9. Questo non serve.");
    return go_on_without(goods, {prepared.head[DBDF::internal_number]},
        "Qui resta il resto. Ciò che è " + where + " si conferma là, con F9.");
}

// ---- On trial, or here to be repaired

// Without any, nobody waits for the customer's movements.
bool DocumentCard::has_goods_elsewhere(Lending lending)
{
    // Looks only at the stock figures of the articles on the card, and at nobody's name. True
    // means that it is worth reading whose goods they are, which find_goods_elsewhere then does.
    for (const Row& row : rows())
        if (const Article* const article = has_stock(row) ? trade.article_of(trade_row(row)) : nullptr;
            article
            && (lending == Lending::by_party
                    ? rules::stock_on_hand(*article)[DBMG::Stock::goods_of_others].sign() > 0
                    : stock_in(*article, head[DBDF::from_deposit]) != stock_in(*article, {})))
            return true;
    return false;
}

// What nobody has named the lots of may be all of them.
static rules::Dec pieces_of_lots(const Rows& rows, const std::string& article, const Lots& lots)
{
    rules::Dec pieces;
    // Pieces whose lot is named count only as far as the lots match; unnamed ones count in full. A
    // row of 10 names 3 of lot one and 4 of lot two, and he has 5 of lot one: 3 + 10 - 7 = 6 may
    // be his.
    for (const Row& row : rows)
        if (const Lots named = named_lots(row); row[DBRI::article] == article)
            pieces = pieces + quantity_in_both(named, lots) + pieces_of_goods(row) - quantity_of(named);
    return pieces;
}

// As a customer's machine goes on to its maker.
bool DocumentCard::sends_for_work() const
{
    return !head[DBDF::moved_elsewhere] && is_transfer(head[DBDF::causal])
        && update_tbde_stuff().kind_of(head[DBDF::to_deposit]) == rules::DepositKind::unavailable;
}

// Whoever has left them here.
std::map<std::string, Lent> DocumentCard::goods_of_others()
{
    std::map<std::string, Lent> here;
    // Each causal that gives back names a deposit where others' goods lie, and the rows are looked
    // up there. insert doesn't overwrite, so an article held in two such deposits keeps the first
    // one found.
    for (const auto& causal : scan(TBCM::by_code()))
        if (const std::string deposit = causal[TBCM::from_deposit];
            !deposit.empty() && gives_back_goods_of_others(causal[TBCM::CMCD]))
            for (const Row& row : rows())
                if (const rules::Dec held
                    = has_stock(row) ? stock_in(*trade.article_of(trade_row(row)), deposit) : rules::Dec();
                    held.sign() > 0)
                    here.insert({row[DBRI::article],
                        {.pieces = held, .to = deposit, .warehouse = head[DBDF::from_warehouse]}});
    return here;
}

Result DocumentCard::find_goods_elsewhere(
    Lending lending, const PiecesByArticle& typed, GoodsElsewhere& found)
{
    const std::string deposit = head[DBDF::from_deposit];
    const bool goes_on = lending == Lending::by_party && sends_for_work();
    // Success with nothing found is the answer wherever the question makes no sense: nothing
    // typed, no goods leaving, or goods that already leave from another's deposit or are given
    // back. The stock figures are tried before the customer's movements are read.
    if (typed.empty() || !has_goods_elsewhere(lending) || (direction_of(head) != DBMV::unload && !goes_on)
        || gives_back_goods_of_others(head[DBDF::causal])
        || is_transfer(stored.head[DBDF::causal])  // its own trial is sold now
        || update_tbde_stuff().kind_of(deposit) == rules::DepositKind::with_others)
        return 0;
    if (goes_on)
        found.lent = goods_of_others();
    else if (const Result read = read_lent_goods(head[DBDF::party], lending, found.lent); !read.ok())
        return read;
    const PiecesByArticle sold = pieces_by_article(rows(), DBRI::article, DBRI::fiscal_quantity,
        [this](const Row& row) { return has_stock(row) && row[DBRI::quantity].sign() > 0; });
    // What earlier answers have set apart on this card is taken off, or the same pieces would be
    // offered twice. Two on trial and two set apart leave 0. An article he doesn't have goes below
    // zero, which the later tests treat as none.
    const PiecesByArticle gone = lending == Lending::by_party
        ? goods_apart({Apart::repaired})
        : goods_apart({Apart::sold_after_trial, Apart::ordered_and_tried});
    for (const auto& [article, pieces] : gone)
        found.lent[article].pieces = found.lent[article].pieces - pieces;
    // Only where lots account for all his pieces can they rule any out. Then no more are his than
    // the rows could mean, given the lots they name.
    for (auto& [article, goods] : found.lent)
        if (!goods.lots.empty() && quantity_of(goods.lots).compare(goods.pieces) >= 0)
            goods.pieces = rules::lesser(goods.pieces, pieces_of_lots(rows(), article, goods.lots));
    PiecesByArticle back = pieces_by_article(rows(), DBRI::article, DBRI::fiscal_quantity,
        [this](const Row& row) { return has_stock(row) && row[DBRI::quantity].sign() < 0; });
    const bool stays_on_shelf = lending == Lending::by_party && !back.empty();  // what comes back is ours
    // Without pieces an order has brought them. His own goes home while ours comes back.
    const auto is_asked = [&](const std::string& article) {
        // back is negative, so subtracting it adds the returned pieces again. One going out and
        // one coming back make 0 typed, and 0 - (-1) = 1: his own machine is still asked about.
        // For a trial it is enough that the article is in question.
        return typed.contains(article)
            && (lending == Lending::on_trial || (typed.at(article) - back[article]).sign() > 0);
    };
    // The first article that fits sets the deposit, and the others join only if they lie there
    // too, as one answer can name only one place.
    for (const auto& [article, pieces] : sold) {
        const Lent& goods = found.lent[article];
        if (goods.pieces.sign() > 0 && is_asked(article)
            && (found.articles.empty() || goods.to == found.place.to)) {
            found.articles.insert(article);
            found.place = goods;
        }
    }
    PiecesByArticle now = goods_of(head).pieces;
    // True only if the whole document can leave from that one place: each article sold is in
    // question with all its pieces, lies there and is there in sufficient number. With A and B
    // typed and only A lent it is false, and then sell, give_back and deliver set the goods apart
    // instead of moving the document.
    found.are_all = !stays_on_shelf && std::ranges::all_of(sold, [&](const auto& goods) {
        const Lent& his = found.lent[goods.first];
        const auto asked = typed.find(goods.first);  // the others have left the shelf
        return asked != typed.end() && asked->second == now[goods.first] && his.to == found.place.to
            && his.warehouse == found.place.warehouse && his.pieces.compare(goods.second) >= 0;
    });
    return 0;
}

// Both fields are set before the deposit is treated as typed, so that what follows from it sees
// the new warehouse as well. 0 means that the place was accepted.
std::int32_t DocumentCard::leave_from(const std::string& warehouse, const std::string& deposit)
{
    set(DBDF::from_warehouse, warehouse);
    set(DBDF::from_deposit, deposit);
    return typed(DBDF::from_deposit);
}

std::int32_t DocumentCard::sell(const GoodsElsewhere& trial)
{
    if (!trial.are_all)
        return set_apart(trial, Apart::sold_after_trial);
    // The deposit of the document changes first. If it is refused, neither terms nor lots are
    // touched.
    const std::int32_t refused = leave_from(trial.place.warehouse, trial.place.to);
    if (refused == 0) {
        take_terms_of_trial(trial.lent);
        lots->propose(lots_of_all(trial.lent, goods_on(rows())));
    }
    return refused;
}

static std::string causal_giving_back(const std::string& deposit)
{
    // The first one in the order of the codes. An empty result means that none gives back from
    // this deposit, and ask_about_others then doesn't offer the repair.
    for (const auto& causal : scan(TBCM::by_code()))
        if (const std::string code = causal[TBCM::CMCD];
            causal[TBCM::from_deposit] == deposit && gives_back_goods_of_others(code))
            return code;
    return {};
}

// An invoice can't: it charges the work, and the goods go with a note.
std::int32_t DocumentCard::give_back(const GoodsElsewhere& repaired)
{
    if (!repaired.are_all)
        return set_apart(repaired, Apart::repaired);
    bool is_free = true;
    for (Row& row : rows()) {
        // A price that somebody typed stays, for it charges the work. Any other came with the
        // article and would charge the customer for what is his.
        if (repaired.articles.contains(row[DBRI::article]) && !was_typed(trade_row(row), row_term::price)) {
            row.set(DBRI::price, {});  // a new one's
            row.set(DBRI::discount, {});
        }
        is_free &= row.blank(DBRI::price);
    }
    // Only when no row at all has a price left can the document become a note, as nothing remains
    // to be invoiced.
    if (is_free)
        become_note();
    const std::string causal = causal_giving_back(repaired.place.to);
    // Checked after become_note, because what the document has become decides which causal it may
    // have. If this one doesn't suit, the goods are set apart and the document goes on.
    if (check_causal(causal) != 0)
        return set_apart(repaired, Apart::repaired);
    // Kept as a copy because typing the causal may put its own reason there. Only goods that go on
    // to their maker need the old one back.
    const std::string reason = sends_for_work() ? head[DBDF::transport_reason] : "";
    set(DBDF::causal, causal);
    const std::int32_t refused = typed(DBDF::causal);
    if (!reason.empty())
        set(DBDF::transport_reason, reason);  // his note says what the maker is to do
    // The place comes after the causal, so that it stands whatever deposit typing the causal has
    // put there.
    return refused != 0 ? refused : leave_from(repaired.place.warehouse, repaired.place.to);
}

// He has ordered what he had. The orders may give only what is where they leave from.
std::int32_t DocumentCard::deliver(const GoodsElsewhere& trial, Awaiting orders)
{
    if (!trial.are_all)
        return set_apart(trial, Apart::ordered_and_tried);
    // The orders are this method's own copies, so changing where they leave from touches neither
    // the stored orders nor the other choices on offer.
    for (auto& order : orders)
        order.head.set(DBOR::from_warehouse, trial.place.warehouse).set(DBOR::from_deposit, trial.place.to);
    // Copied as text before leave_from overwrites the fields, as the refusal below needs them.
    const std::string warehouse = head[DBDF::from_warehouse], shelf = head[DBDF::from_deposit];
    std::int32_t refused = leave_from(trial.place.warehouse, trial.place.to);
    if (refused == 0)
        refused = deliver_awaited(orders);
    // The rows now hold what the orders gave, and sell adds the terms and lots of the trial to
    // them.
    if (refused == 0)
        return sell(trial);
    ignore(leave_from(warehouse, shelf), "it was there before");
    return refused;
}

// ---- The question

// Who gets the goods has ordered them, whoever pays, as a group does for its members.
std::vector<DocumentCard::Awaiting> DocumentCard::find_orders_of(const PiecesByArticle& typed)
{
    // An empty choice and not an empty list: ask_about_others reads the first one without looking
    // whether there is any.
    if (!delivers_orders(head) || may_take_orders() != 0)
        return {Awaiting()};
    const auto orders_by = [&](const std::string& customer) {
        PiecesByArticle promised = goods_apart({Apart::ordered_and_tried});
        const auto left_of = [&](const auto& row) {
            // Pieces set apart as tried and ordered are already promised to an order, so they no
            // longer count as open. The promise is used up from row to row: with 4 promised and
            // rows open for 3 and 5, the first has 0 left and the second 4.
            const rules::Dec open = still_open(row);
            rules::Dec& apart = promised[row[DBRO::article]];
            const rules::Dec part = rules::part_of(open, apart);
            apart = apart - part;
            return open - part;
        };
        return find_awaiting_orders<rules::CustomerOrders>(customer, head[DBDF::date], typed,
            articles_of_orders(taken_before(), DBRI::article, DBRI::order), left_of);
    };
    const std::string payer = head[DBDF::party], receiver = head[DBDF::destination];
    std::vector<Awaiting> orders = orders_by(payer);
    // Each of the sites that he pays for may have ordered the same.
    const std::string site = head[DBDF::destination_name], own_name = head[DBDF::name];
    const auto is_for_this_site = [&](const auto& order) {
        return order.head[DBOR::destination] == receiver && order.head[DBOR::destination_name] == site;
    };
    const auto distance = [&](const Awaiting& choice) {  // more may leave than this one has ordered
        // 0 if all orders are for this site, 1 if the first is, 2 otherwise. An empty choice gives
        // 0 at the first test, so its missing first order is not read.
        return std::ranges::all_of(choice, is_for_this_site) ? 0 : is_for_this_site(choice[0]) ? 1 : 2;
    };
    // The sort is stable: choices equally near keep the order in which they were found.
    if (receiver != payer || site != own_name)
        std::ranges::stable_sort(orders, {}, distance);
    if (receiver.empty() || receiver == payer)
        return orders;
    // The receiver's own orders go first and the payer's follow. If the receiver has none, the
    // payer's stand alone, even if they are empty, so there is still a first choice.
    std::vector<Awaiting> of_receiver = orders_by(receiver);
    if (of_receiver[0].empty())
        return orders;
    if (!orders[0].empty())
        std::ranges::move(orders, std::back_inserter(of_receiver));
    return of_receiver;
}

std::int32_t DocumentCard::choose(std::span<const GoodsSource> sources)
{
    // Party and pieces go along as one text that stands for exactly these goods: another customer,
    // or 4 pieces instead of 3, makes another text.
    std::string goods = head[DBDF::party];
    for (const auto& [article, pieces] : goods_of(head).pieces)
        goods += '\n' + article + '\t' + pieces.text();
    return answers.choose(sources, goods);
}

// Before anything is checked that follows from the answer.
std::int32_t DocumentCard::ask_which_goods()
{
    // The steps run one after another, and the first that doesn't give 0 stops the save. Fetched
    // goods are checked first, then the notes are asked about, then all other sources. What the
    // answers have collected is worked in last. The type is remembered before an answer such as
    // give_back can make another document of it.
    type_as_typed = head[DBDF::type];
    answers.start_try();
    std::int32_t answer = check_fetched_goods();
    if (answer == 0)
        answer = ask_about_notes_since();
    if (answer == 0)
        answer = ask_about_note_not_invoiced();
    if (answer == 0)
        answer = takes_back() ? ask_about_credited_sale() : ask_about_others();
    // When goods were left to notes, the rows have changed since the last picture, so a new one is
    // taken. left_to is emptied only if all went well: it belongs to one round of questions.
    if (answer == 0 && !std::exchange(left_to, {}).empty())
        asked_goods = goods_of(head);
    // After the questions, since pay() fills the list in one of them, and before the pieces are
    // noted, as rows may be split here.
    if (answer == 0)
        answer = take_terms_of_paid_notes();
    if (answer == 0)
        note_given_pieces();
    return answer;
}

std::int32_t DocumentCard::ask_about_others()
{
    // Finds every source that the goods could have and lets the user choose. Answers that explain
    // only a part, such as go_on_without, pay or an order, start it over with what remains, so
    // each of them must first record what it has settled, or the same question would return.
    const bool has_said = head[DBDF::fetched_invoice] != 0;
    // Where nobody can answer, or the answer is already on the document, 0 lets the save go on.
    if (!window || unattended() || is_settled() || takes_back() || head.blank(DBDF::party) || has_said)
        return 0;
    take_from_forms();
    PiecesByArticle typed = asked_goods.leave(goods_of(head));
    // Goods of notes that are paid here left with those notes. Of 10 typed and 6 on such a note, 4
    // are still to be explained.
    for (const std::int32_t note : paid_notes)
        take_away(typed, goods_in(find_record(DBDF::by_internal_number(note))));
    // For the notes an invoice also counts what it took beyond its orders, since a note may have
    // delivered that. Invoices and trials are searched with typed alone.
    PiecesByArticle charged = typed;
    if (is_sales_invoice(kind_of(head)))
        add_goods(charged, taken_beyond_orders());
    const StoredHeads documents = documents_in_doubt(charged);
    const NotesToInvoice delivered = notes_to_invoice(charged, documents);
    const InvoicedGoods invoiced = find_invoiced_goods(typed, documents);
    const InvoicedGoods exchanged = find_goods_to_exchange(typed);
    const PreparedNote prepared = find_prepared_note(charged, documents);
    PiecesByArticle for_orders = asked_goods.leave_to_orders(goods_of(head));
    // An advance delivers nothing of its order, which takes it off as a whole, unless that has a row for it.
    if (const Document document = typed_document(); is_advance(document))
        std::erase_if(for_orders, [&](const auto& goods) {
            return std::ranges::none_of(document.rows,
                [&](const auto& row) { return row[DBRI::article] == goods.first && speaks_of_advance(row); });
        });
    const std::vector<Awaiting> all_orders = find_orders_of(for_orders);
    const Awaiting& orders = all_orders[0];
    GoodsElsewhere trial, repaired;
    // Both are read before the first result is looked at, and the first refusal in this order is
    // given back.
    for (const Result read : {find_goods_elsewhere(Lending::on_trial, typed, trial),
             find_goods_elsewhere(Lending::by_party, typed, repaired)})
        if (!read.ok())
            return read.code;

    std::string same_goods = place_of_same_fetch(documents);
    const auto deliver_these = [&](const Awaiting& chosen) {
        // Another desk may have written three bags: as three kilos they were others.
        if (same_goods.empty() && !place_of_same_sale(asked_goods.leave(goods_of(head)), documents).empty())
            return ask_about_others();
        // The picture before the delivery and the one after it show what the order has added.
        // These pieces count as answered, so the next round doesn't ask where they come from.
        const AskedGoods before = goods_of(head);
        const std::int32_t refused = deliver_awaited(chosen);
        if (refused != 0)
            return refused;
        asked_goods.add_ordered(before, goods_of(head), open_in(chosen));
        return ask_about_others();
    };
    const std::set<std::string> ordered = articles_of(orders);
    const bool has_ordered_what_he_tries = std::ranges::any_of(
        ordered, [&](const std::string& article) { return trial.articles.contains(article); });

    // Only one of them is true, and the likely one comes first.
    std::vector<GoodsSource> sources;
    // Offered only if a causal can give them back, because give_back has nothing else to set.
    if (!repaired.articles.empty() && !causal_giving_back(repaired.place.to).empty())
        sources.push_back({sends_for_work() ? "Di un cliente, qui in riparazione" : "Sua, qui in riparazione",
            in_words(repaired.articles) + ", nel deposito " + repaired.place.to,
            [&] { return give_back(repaired); }});
    const std::string buyer = original.head[DBDF::party];  // at the counter it may have been anybody
    // The invoice of a receipt must have exactly its goods. One piece more or less and it is no
    // longer that sale, so the other sources have to explain it.
    const bool copies_receipt = may_repeat_original() && makes_bills(kind_of(head))
        && kind_of(original.head) == DocumentKind::fiscal_receipt
        && (buyer == std::string(head[DBDF::party]) || buyer == fixed_codes()[TBXF::FXCR])
        && goods_in(original.head) == goods_on(rows());
    if (copies_receipt)
        sources.push_back(
            {"Della ricevuta " + reference_of(original.head), "già uscita dal magazzino", [this] {
                 start_ways_back();
                 const auto mark = [this](bool is_its_invoice) {
                     head.set(DBDF::moved_elsewhere, is_its_invoice)
                         .set(DBDF::from_receipt, is_its_invoice)
                         .set(DBDF::repeats_receipt, is_its_invoice);
                 };
                 // The undo is stored before the flags are set, and holds its own copy of mark
                 // because it outlives this call. Set, the flags make delivers_orders false, so
                 // that no order counts the receipt's goods twice.
                 ways_back.push_back([mark] { mark(false); });
                 mark(true);
                 return take_payments_of_notes({original.number()});
             }});
    if (!prepared.articles.empty())
        sources.push_back({"Di un DdT da confermare",
            in_words(prepared.articles) + " (" + day_in_words(prepared.head[DBDF::date]) + ")",
            [&] { return leave_to(prepared, charged); }});
    // Decided once, so that the words on the choice and what it does can't differ.
    const bool are_paid = pays(delivered, orders);
    const auto leave_these = [&] { return are_paid ? pay(delivered) : leave_to(delivered, charged); };
    if (delivered.notes.size() == 1)
        sources.push_back({"Del " + delivered.name() + (are_paid ? ", già ritirata" : ", da fatturare"),
            delivered.goods() + " (" + day_in_words(delivered.notes[0].head[DBDF::date]) + ")", leave_these});
    else if (!delivered.notes.empty())
        sources.push_back({"Di DdT da fatturare", delivered.name() + ": " + delivered.goods(), leave_these});
    const bool is_for_later = has_ordered_what_he_tries && is_much_later(orders[0].due, head[DBDF::date]);
    // A position and not an iterator, as the sources added next may move the list. If the order is
    // due much later, a plain trial is likelier and is inserted here, ahead of the trial that was
    // ordered and of the orders.
    const auto place_of_trial = static_cast<std::ptrdiff_t>(sources.size());
    if (has_ordered_what_he_tries)
        sources.push_back(
            {"In prova da lui, e ordinata", in_words(orders), [&] { return deliver(trial, orders); }});
    // Asked only if an order awaits the goods: otherwise there is none that could count them
    // twice. The answer changes nothing on the card.
    if (const std::string invoice = ordered.empty() ? "" : credited_sale_of(for_orders); !invoice.empty())
        sources.push_back(
            {"Della fattura " + invoice + ", accreditata", "l'ordine resta com'è", [] { return 0; }});
    std::ranges::move(sources_of_orders(for_orders, all_orders, deliver_these), std::back_inserter(sources));
    if (!trial.articles.empty())
        sources.insert(is_for_later ? sources.begin() + place_of_trial : sources.end(),
            GoodsSource {has_ordered_what_he_tries ? "In prova da lui, non ordinata" : "In prova da lui",
                in_words(trial.articles) + ", nel deposito " + trial.place.to, [&] { return sell(trial); }});
    // An invoice goes to the top only when it is both found here and likely; otherwise the sources
    // found so far come before it.
    if (!invoiced.articles.empty())
        sources.insert(invoiced.are_here && invoiced.are_likely ? sources.begin() : sources.end(),
            GoodsSource {invoiced.are_here ? invoiced.name : invoiced.name + ", da ritirare",
                invoiced.description, [&] { return fetch(invoiced, typed); }});
    if (!exchanged.articles.empty())
        sources.push_back(
            {exchanged.name, exchanged.description, [&] { return fetch_from(exchanged.invoice); }});
    // Nothing explains the goods. If the orders can still take the rest, the round begins again;
    // if not, one last look is taken for the same delivery.
    if (sources.empty() && same_goods.empty())
        return give_rest_to_orders() ? ask_about_others() : ask_about_same_delivery(typed, documents);
    if (same_goods.empty())  // of an order in several deliveries the next one may await them, too
        same_goods = place_of_same_sale(typed, documents);
    if (!same_goods.empty())
        sources.insert(sources.begin(),
            {"Già " + same_goods, "dello stesso giorno, le stesse quantità", [same_goods] {
                 return back_to_card("Questa merce è già " + same_goods + ": questo documento non serve.");
             }});
    const bool leaves = direction_of(head) == DBMV::unload || sends_for_work();
    // With this the user can say that none of the others is true. It returns 0 without changing
    // the rows.
    sources.push_back({leaves ? "Altra merce, dal magazzino" : "Altra merce", "", [] { return 0; }});
    if (!invoiced.articles.empty() && !invoiced.are_likely)
        std::swap(sources.back(), sources.end()[-2]);
    // The answers refer to variables of this call, so the list is good only until it returns and
    // must not be kept.
    const std::int32_t answer = choose(sources);
    if (answer == 0) {
        // Taken after the answer has done its work, so that it includes the changed rows. The
        // batch mark goes because a person has now decided, and waits_for_answer no longer holds
        // the draft back.
        asked_goods = goods_of(head);
        head.set(DBDF::by_batch, false);
    }
    return answer;
}

// A draft that a batch has written is confirmed as it stands: only a save asks.
bool DocumentCard::waits_for_answer()
{
    // Looks only for goods on trial, and only among those not yet answered for. If they can't be
    // read it is false, so a failed reading doesn't hold the draft back.
    GoodsElsewhere trial;
    return head[DBDF::by_batch] && !is_final()
        && find_goods_elsewhere(Lending::on_trial, asked_goods.leave(goods_of(head)), trial).ok()
        && !trial.articles.empty();
}

}
