// A document takes its goods from one place. What leaves from another gets a document of its own: a draft,
// which is written together with this one. Until then it can come back to the card.
#include "norvo/sales/document_logic.h"

#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "kt4/base/text.h"
#include "norvo/cards/open_card.h"
#include "norvo/sales/document_print.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/texts_of_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/bounds.h"
#include "rules/evasion.h"

#include <algorithm>
#include <ranges>

namespace norvo {

using rules::DocumentKind;

// Adds up fiscal_quantity by the article code of the typed rows, over the groups whose reason is
// among `reasons`. Rows of one article in several groups are joined: 3 pieces in one and 2 in
// another give 5. An empty list of reasons gives an empty map.
PiecesByArticle DocumentCard::goods_apart(std::initializer_list<Apart> reasons) const
{
    PiecesByArticle goods;
    for (const GoodsApart& others : apart)
        if (std::ranges::count(reasons, others.why) > 0)
            for (const TypedRow& typed : others.rows)
                goods[typed.row[DBRI::article]]
                    = goods[typed.row[DBRI::article]] + typed.row[DBRI::fiscal_quantity];
    return goods;
}

// `without` comes by value because it is used up as a budget while the rows are read. With 5
// pieces of an article in it, rows of 3 and 2 leave 2 and then 0, which is no other goods; one
// more piece makes it -1 and the answer is true. An article that `without` doesn't name starts at
// zero, so its first piece is already too much.
bool DocumentCard::leaves_other_goods(PiecesByArticle without)
{
    for (const Row& row : rows()) {
        const std::string name = name_of_goods(row);
        if (name.empty())
            continue;
        const rules::Dec typed = pieces_of_goods(row);
        rules::Dec& left = without[name];
        left = left - typed;
        // A row from an order counts as other goods whatever the budget says, and so does one that
        // brings goods back or has no pieces.
        if (row[DBRI::order] != 0 || typed.sign() <= 0 || left.sign() < 0)
            return true;
    }
    return false;
}

namespace {

// What another document has sent, with the lots it went in. `alike` is an upper limit for
// choose_rows, which may take fewer pieces. Where both sides name lots, the quantity in the shared
// lots decides and the cost isn't looked at. Where one side has none, an equal fiscal_value makes
// the whole typed row eligible, and another value none of it.
struct SentRow {
    Record<DBRI::Stored> row;
    Lots lots;

    // So many pieces of a typed row may be these: they are of the same lots, or cost the same.
    rules::Dec alike(const Row& typed) const
    {
        const Lots typed_lots = named_lots(typed);
        if (!lots.empty() && !typed_lots.empty())
            return quantity_in_both(typed_lots, lots);
        return typed[DBRI::fiscal_value] == row[DBRI::fiscal_value] ? pieces_of_goods(typed) : rules::Dec();
    }
};

// So many pieces of each row leave.
using Leaving = std::map<const Row*, rules::Dec>;

}

// One that can't be read leaves it open which of the typed ones they are.
static std::vector<SentRow> rows_sent_by(const std::set<std::int32_t>& documents)
{
    std::vector<SentRow> sent;
    for (const std::int32_t number : documents) {
        Document document;
        std::map<std::size_t, Lots> lots;
        // A document left out here costs only precision: choose_rows goes on with the pieces that
        // are still to be found and picks them by price, then from the bottom of the card.
        if (number == 0 || !read_card(number, document).ok() || !lots_of(document, lots).ok())
            continue;
        // Indexing the map gives empty lots to a row that has none, and `alike` then goes by the
        // cost.
        for (std::size_t i = 0; i < document.rows.size(); ++i)
            sent.push_back({document.rows[i], std::move(lots[i])});
    }
    return sent;
}

// Of several rows those that are like a sent one, and then those with a price of their own: it is for work on
// these goods, or for used ones. What an order has brought stays.
static Leaving choose_rows(const Rows& rows, PiecesByArticle pieces, const std::vector<SentRow>& sent,
    const std::function<bool(const Row&)>& may_leave)
{
    // The keys are addresses of rows. take_out looks them up again after it has inserted and
    // removed others, so a row must stay where it is in memory as long as this map is in use.
    Leaving leaving;
    const auto choose = [&](const std::string& name, rules::Dec most, const auto& suited) {
        // From the last row to the first, so that of equal rows the lower ones leave first.
        for (int number = rows.count(); number > 0 && !name.empty(); --number) {
            const Row& row = rows[number];
            if (name_of_goods(row) != name || row[DBRI::order] != 0 || !may_leave(row))
                continue;
            // Both are references into the maps, so a row can be chosen in parts by several calls,
            // and `pieces` sinks for the calls that follow. `part` is held to what is still
            // unchosen of the row, what `suited` allows, what this call may take, and what the
            // article still lacks.
            rules::Dec &chosen = leaving[&row], &left = pieces[name];
            const rules::Dec part = rules::part_of(
                pieces_of_goods(row) - chosen, rules::lesser(suited(row), rules::lesser(most, left)));
            chosen = chosen + part;
            left = left - part;
            most = most - part;
        }
    };
    for (const SentRow& one : sent)
        choose(
            name_of_goods(one.row), pieces_of_goods(one.row), [&](const Row& row) { return one.alike(row); });
    // First the rows with a typed price, then any. When 5 pieces are wanted, and the card has 4
    // with a typed price and 3 without, the first round takes the 4 and the second 1 of the 3. The
    // loop runs over a copy, because `choose` writes to `pieces`.
    for (const std::uint32_t typed : {row_term::price, 0u})
        for (const auto& [name, left] : PiecesByArticle(pieces))
            choose(name, left, [&](const Row& row) {
                // With `typed` at zero the comparison holds for whatever terms the row has, which
                // makes the second round the general one.
                return (row[DBRI::typed_terms] & typed) == typed ? pieces_of_goods(row) : rules::Dec();
            });
    return leaving;
}

// It is about the goods above it.
static bool is_text_of_goods(const Row& row)
{
    // take_out removes such a row along with the goods above it. One with a price, an order
    // number, the before_order mark or the title of an order means something by itself, and stays.
    return line_of(row[DBRI::article], row.blank(DBRI::description)) == GoodsLine::text
        && row.blank(DBRI::price) && row[DBRI::order] == 0
        && !(row[DBRI::typed_terms] & row_term::before_order)
        && !std::string(row[DBRI::description]).starts_with(order_title);
}

// So many pieces of the row as one of their own.
Row& DocumentCard::part_off(Row& row, const rules::Dec& pieces, const Lots& lots_first)
{
    // Row and lots are copied as they were before the split. The way back restores these copies
    // instead of adding two halves together again, so no rounding and no divided lot is left
    // behind.
    const Record<DBRI::Stored> as_typed(rows().stored(row));
    const KeptLots all_lots = row.extra<KeptLots>();
    Row* part = &row;
    if (pieces != pieces_of_goods(row)) {
        open_box(row, pieces);
        // Read after open_box, so both halves are worked out from the quantities that it leaves.
        // It is a copy, because the row's own fields are overwritten below: of 24 pieces with 6 to
        // part off, the new row gets 6 and the old one 24 - 6 = 18.
        const rules::RowUnit whole {row[DBRI::quantity], row[DBRI::fiscal_quantity]};
        part = &rows().insert(row.number() + 1);
        part->assign(rows().stored(row));
        part->set(DBRI::quantity, whole.holding(pieces));
        part->set(DBRI::fiscal_quantity, pieces);
        row.set(DBRI::quantity, whole.holding(whole.pieces - pieces));
        row.set(DBRI::fiscal_quantity, whole.pieces - pieces);
        // Comes after both rows have their final quantities, as the lots are shared out between
        // the two.
        lots->divide(row, *part, lots_first);
    }
    const auto is_as_left = [](const Row& one, const rules::Dec& left) {
        return one.number() != 0 && pieces_of_goods(one) == left;
    };
    // `row` is held by reference and `part` by pointer, the rest by value. Where the whole row
    // went, the two are the same row, and only its content and lots are restored.
    ways_back.push_back([=, this, &row, stays = pieces_of_goods(row), goes = pieces_of_goods(*part)] {
        if (!is_as_left(row, stays) || !is_as_left(*part, goes))
            return;  // an order has one of them since, and the other stays beside it
        if (part != &row)
            rows().remove(*part);
        row.extra<KeptLots>() = all_lots;
        row.assign(as_typed.bytes());
        show_row(row);
    });
    return *part;
}

// With the card the question comes back.
void DocumentCard::start_ways_back()
{
    // This step is put in first, and put_back_goods runs the steps backwards, so it runs last,
    // when the rows are back. Whatever adds a way back must therefore come after this call.
    if (ways_back.empty())
        ways_back.push_back([this, asked = asked_goods] {
            asked_goods = asked;
            apart.clear();
            left_to.clear();
            paid_notes.clear();
        });
}

// As many pieces of each as are given; `documents` have sent them, or they are known by their lots.
std::vector<DocumentCard::TypedRow> DocumentCard::take_out(const PiecesByArticle& pieces,
    const std::set<std::int32_t>& documents, const std::map<std::string, Lots>& known, Returned returned)
{
    // Two kinds of evidence become one list of sent rows: documents that can be read, and lots
    // known by themselves. choose_rows then says how many pieces each row gives, and the rows are
    // removed from the bottom up, so that the numbers of those above still hold. An empty result
    // means that nothing suited.
    start_ways_back();
    std::vector<TypedRow> taken;
    const auto take = [&](Row& row) {
        // The number is read before the removal. put_back gets the same row object, so a removed
        // row must live on until the ways back are run or dropped.
        const int number = row.number();
        taken.push_back({Record<DBRI::Stored>(rows().stored(row)), row.extra<KeptLots>(), number});
        ways_back.push_back([this, &row, number] { rows().put_back(row, number); });
        rows().remove(row);
    };
    std::vector<SentRow> sent = rows_sent_by(documents);
    // Here `lots` is the binding and hides the card's own member. `pieces` must have each article
    // of `known`, or `at` throws; set_apart fills both in one loop.
    for (const auto& [article, lots] : known) {
        SentRow& row = sent.emplace_back(Record<DBRI::Stored>(), lots);
        row.row.set(DBRI::article, article).set(DBRI::fiscal_quantity, pieces.at(article));
    }
    Leaving leaving = choose_rows(rows(), pieces, sent,
        [&](const Row& row) { return returned == Returned::leave_too || row[DBRI::quantity].sign() >= 0; });
    for (int number = rows().count(); number > 0; --number) {
        Row& row = rows()[number];
        const rules::Dec part = leaving[&row];
        if (part.sign() == 0)
            continue;
        // Only the part goes. The texts under the row stay with the pieces that remain.
        if (part != pieces_of_goods(row)) {
            Lots lots_sent;
            for (const SentRow& one : sent)
                if (one.row[DBRI::article] == row[DBRI::article])
                    std::ranges::copy(one.lots, std::back_inserter(lots_sent));
            take(part_off(row, part, lots_sent));
            continue;
        }
        // A whole row takes its texts along. With goods in row 3 and texts in 4 and 5, `last`
        // becomes 5, and 5, 4 and 3 are taken in that order.
        int last = number;
        while (last < rows().count() && is_text_of_goods(rows()[last + 1]))
            ++last;
        for (; last >= number; --last)
            take(rows()[last]);
    }
    // They were gathered from the bottom; the other document gets them in the order in which they
    // were typed.
    std::ranges::reverse(taken);
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    return taken;
}

void DocumentCard::put_back_goods()
{
    if (ways_back.empty())
        return;
    // The list is emptied before the first step runs, so a second call finds nothing to do.
    // Backwards, because each step has the row numbers of the moment at which it was noted.
    for (const auto& go : std::views::reverse(std::exchange(ways_back, {})))
        go();
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    rows().settle();
}

// The refusal may be about a row that isn't where it was.
void DocumentCard::not_saved()
{
    if (!std::exchange(lacks_lots, false))
        answers.forget();  // he may have said something else than he meant
    const bool is_about_row = !ways_back.empty() && wrong_row != 0 && &rows_of(wrong_field) == &rows();
    // The row is remembered by address while its number changes: goods that come back above it
    // push it down, and the message must still point to it.
    const Row* const wrong = is_about_row ? &rows()[wrong_row] : nullptr;
    put_back_goods();
    if (wrong)
        wrong_row = wrong->number();
}

void DocumentCard::add_apart(GoodsApart goods, const std::string& reason)
{
    PiecesByArticle leave, stay;
    std::string work;
    for (const TypedRow& typed : goods.rows)
        if (const std::string article = typed.row[DBRI::article]; rules::names_article(article))
            leave[article] = leave[article] + typed.row[DBRI::fiscal_quantity];
        else if (!typed.row.blank(DBRI::price))
            add_to_list(work, typed.row[DBRI::description]);
    // Counts what remains of the articles that leave, and of no others. With 5 pieces typed and 3
    // set apart, the message tells of 3 that go and 2 that stay.
    for (const Row& row : rows())
        if (const std::string article = row[DBRI::article]; leave.contains(article))
            stay[article] = stay[article] + row[DBRI::fiscal_quantity];
    answers.tell(reason + ": " + (leave.empty() ? work : counted_in_words(leave))
        + ". Norvo ne fa un documento a parte, da confermare."
        + (stay.empty() ? "" : " Qui resta: " + counted_in_words(stay) + "."));
    apart.push_back(std::move(goods));
}

// The others are asked about again.
std::int32_t DocumentCard::set_apart(const GoodsElsewhere& goods, Apart why)
{
    PiecesByArticle pieces;
    std::set<std::int32_t> documents;
    std::map<std::string, Lots> known;
    for (const std::string& article : goods.articles) {
        const Lent& lent = goods.lent.at(article);
        pieces[article] = lent.pieces;
        documents.insert(lent.document);
        if (!lent.lots.empty())
            known[article] = lent.lots;
    }
    // Runs before anything is taken out. When open_loma returns true the function starts over from
    // the top, so the rows before this one are checked again too; otherwise the refusal points to
    // the quantity of this row.
    for (Row& row : rows())  // nobody can be asked for them later
        if (const std::int32_t refused = lots->covers(row) ? lots->check(row) : refusal::row_without_lots;
            refused != 0 && row[DBRI::order] == 0 && pieces.contains(row[DBRI::article]))
            return lots->open_loma(row) ? set_apart(goods, why)
                                        : refuse_at(DBRI::quantity, refused, row.number());
    std::vector<TypedRow> taken = take_out(pieces, documents, known, Returned::stay);
    if (taken.empty())
        return back_to_card("Togli la merce dell'ordine che esce dal deposito " + goods.place.to
            + ", e scrivila in un altro documento: qui c'è anche altra merce.");
    // Must come before add_apart, which takes `taken` over, since it blanks the prices on those
    // very rows.
    if (why == Apart::repaired)
        charge_work_on(taken);
    add_apart({why, std::move(taken)}, "Da un altro deposito");
    return ask_about_others();
}

// What was typed as the price of a customer's own machine stays here, with the texts about the work. What was
// proposed is that of a new one.
void DocumentCard::charge_work_on(std::span<TypedRow> repaired)
{
    // Holds from one article to the next, so the texts that follow a charged machine are copied to
    // this card with it, and those after an uncharged one aren't.
    bool is_charged = false;
    for (TypedRow& goods : repaired) {
        if (rules::names_article(goods.row[DBRI::article]))
            is_charged = was_typed(TradeRow(document_fields.row, goods.row.bytes()), row_term::price)
                && !goods.row.blank(DBRI::price);
        if (is_charged) {
            // The number is that of the moment of removal, and the card may be shorter now; it is
            // then put at the end.
            Row& work = rows().insert(std::min(goods.number, rows().count() + 1));
            work.assign(goods.row.bytes());
            work.set(DBRI::article, description_code);
            show_row(work);
            ways_back.push_back([this, &work] { rows().remove(work); });
        }
        goods.row.set(DBRI::price, {}).set(DBRI::discount, {});
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
}

// There is nothing to invoice.
void DocumentCard::become_note()
{
    if (kind_of(head) == DocumentKind::delivery_note)
        return;
    set(DBDF::type, first_type(DocumentKind::delivery_note, DocumentKind::delivery_note));
    ignore(typed(DBDF::type), "a note can have any goods");
}

// Fills a new card as somebody would by hand, from the head of the document beside it and the rows
// taken from there. Then the goods are tied again to their source, be it an invoice, a loan or an
// order. A source that no longer has them all gives `cancelled`, which write_apart turns into
// taken_meanwhile.
std::int32_t DocumentCard::begin_apart(DocumentHead beside, const GoodsApart& goods)
{
    const bool was_repaired = goods.why == Apart::repaired;
    // Goes through the fields in the order given. One that is equal already isn't typed again, and
    // after a refusal the rest are skipped.
    const auto type_as_beside = [&](const auto&... fields) {
        std::int32_t refused = 0;
        ((refused = refused != 0 || head[fields] == beside[fields]
                 ? refused
                 : (set(fields, beside[fields]), typed(fields))),
            ...);
        return refused;
    };
    if (const std::int32_t refused
        = type_as_beside(DBDF::type, DBDF::date, DBDF::party, DBDF::currency, DBDF::exchange_rate))
        return refused;
    // After the type was taken over from the document beside, which would otherwise undo it.
    if (was_repaired)
        become_note();
    if (was_repaired ? is_transfer(beside[DBDF::causal])  // they go on to their maker
                     : goods.why != Apart::not_invoiced)  // whose neighbour sells nothing
        if (const std::int32_t refused = type_as_beside(DBDF::causal, DBDF::to_invoice))
            return refused;  // a gift stays one
    Record<DBDF::Stored> agreed(beside.bytes());
    agreed.set(DBDF::transport, {});  // they come together
    change_head([&] { take_agreed_terms(DocumentHead(agreed), head); }, DueDates::afresh);
    // Marks that the terms were typed go along, except those that came with orders and that of the
    // transport, which was blanked above.
    head.set(DBDF::typed_terms,
        head[DBDF::typed_terms] | (beside[DBDF::typed_terms] & ~(by_orders::all | transport_term)));
    for (const TypedRow& typed : goods.rows) {
        Row& row = rows().add();
        row.assign(typed.row.bytes());
        row.extra<KeptLots>() = typed.lots;
        if (auto& assigned_for = row.extra<KeptLots>().assigned_for)
            assigned_for = rules::Dec();  // anew: the document beside has taken its own since
        show_row(row);
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    if (goods.why == Apart::not_invoiced)
        return 0;
    if (goods.why == Apart::fetched) {
        const std::int32_t refused = fetch_from(goods.invoice);
        take_from_forms();
        return refused == 0 && fetches_too_much() ? database::code::cancelled : refused;
    }
    const PiecesByArticle pieces = goods_of(head).pieces;
    GoodsElsewhere found;
    if (const Result read
        = find_goods_elsewhere(was_repaired ? Lending::by_party : Lending::on_trial, pieces, found);
        !read.ok())
        return read.code;
    if (found.articles.empty() || !found.are_all)
        return database::code::cancelled;
    if (was_repaired)
        return give_back(found);
    const Awaiting orders = goods.why == Apart::ordered_and_tried ? find_orders_of(pieces)[0] : Awaiting();
    return orders.empty() ? sell(found) : deliver(found, orders);
}

Result DocumentCard::write_apart(const GoodsApart& goods)
{
    // As long as this lives nobody is asked anything, and the callback below agrees to whatever it
    // is handed.
    const Unattended nobody;
    OpenCard open(*archive);
    open.start_new();
    if (const std::int32_t refused = static_cast<DocumentCard&>(*open.logic).begin_apart(head, goods))
        return refused;
    const Result written = open.check_and_save([](std::int32_t) { return true; });
    if (written.ok())
        written_apart.push_back(open.logic->card->number());
    return written;
}

// With this one, or neither is written: no goods are on none.
Result DocumentCard::write_apart()
{
    written_apart.clear();
    // Stops at the first that fails. writing() passes the failure on, and the save of this card
    // fails with it.
    for (const GoodsApart& goods : apart)
        if (const Result written = write_apart(goods); !written.ok())
            return written == database::code::cancelled ? Result(refusal::taken_meanwhile) : written;
    return 0;
}

}
