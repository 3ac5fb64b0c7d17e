// Goods that a customer has paid, and fetches with delivery notes. His invoice may say that they are still
// here; then the note moves them. Another one has taken them out of the stock, and the note goes with them.
#include "norvo/sales/document_logic.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_print.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/returned_again.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_head.h"
#include "records/TBCM.h"
#include "rules/evasion.h"

#include <cstdlib>
#include <ranges>
#include <tuple>

namespace norvo {

using rules::DocumentKind;

// ---- Still here

static std::string name_of_invoices(const StoredHeads& invoices)
{
    // The list must hold at least one invoice, since its last one is read below.
    // find_goods_left_here returns before it gets here with none, and the other callers pass
    // exactly one. A lone invoice shows its reference, or only that it is a draft.
    if (invoices.size() == 1)
        return invoices[0][DBDF::confirmed] ? "Della fattura " + reference_of(invoices[0])
                                            : "Di una bozza di fattura";
    const auto year_of = [](DocumentHead invoice) { return calendar_date(invoice[DBDF::date]).year; };
    // The year of the last invoice in the list is taken as understood, and only invoices of
    // another year carry theirs in brackets. With one of 2023 followed by two of 2024, only the
    // first gets "(2023)".
    const int last_year = year_of(invoices.back());
    std::string numbers;
    for (const auto& invoice : invoices) {
        const int year = year_of(invoice);  // the numbers begin again
        add_to_list(numbers,
            (invoice[DBDF::confirmed] ? reference_of(invoice) : "in bozza")
                + (year == last_year ? "" : " (" + std::to_string(year) + ')'));
    }
    return "Delle fatture " + numbers;
}

// The goods come in by value, so this strikes out of a copy what isn't among the articles or has
// no positive count, and the caller's map keeps its entries. The overload without a set then words
// the rest.
static std::string counted_in_words(PiecesByArticle goods, const std::set<std::string>& articles)
{
    std::erase_if(
        goods, [&](const auto& some) { return !articles.contains(some.first) || some.second.sign() <= 0; });
    return counted_in_words(goods);
}

// It finds what the customer has paid and is still in the stock. An article counts as found as
// soon as one piece of it is left, even if more are sought; fetch() later compares the amounts.
// The result's left covers all that he has to fetch, not only the articles sought.
DocumentCard::InvoicedGoods DocumentCard::find_goods_left_here(const PiecesByArticle& sought) const
{
    GoodsToFetch paid = goods_to_fetch(head[DBDF::party], {stored.number()});
    const auto is_of_these = [&](const GoodsApart& goods) {
        return std::ranges::any_of(paid.invoices,
            [&](const auto& invoice) { return invoice[DBDF::internal_number] == goods.invoice; });
    };
    // Rows set apart on this card for one of these invoices are already promised to another
    // document. Without this step the same pieces would be offered twice: with 20 left and 15 set
    // apart, only 5 may still be found.
    for (const GoodsApart& goods : apart)
        if (is_of_these(goods))
            for (const TypedRow& one : goods.rows)
                take_away(paid.left, {{name_of_goods(one.row), pieces_of_goods(one.row)}});
    std::set<std::string> articles;
    for (const auto& [article, pieces] : sought)
        if (paid.left[article].sign() > 0)
            articles.insert(article);
    // From here on only the invoices of the articles found matter. The name lists all of them, but
    // a note can hold one number in its fetched_invoice, so the first of them stands for the rest.
    const StoredHeads invoices = paid.invoices_of(articles);
    if (invoices.empty())
        return {};
    // Braced initializers run in the order written, so the description is made from the goods and
    // the articles before both are moved away. These fields must keep their order.
    return {.invoice = invoices[0][DBDF::internal_number],
        .name = name_of_invoices(invoices) + ", da ritirare",
        .description = counted_in_words(paid.left, articles),
        .left = std::move(paid.left),
        .articles = std::move(articles),
        .are_here = true,
        .are_likely = true};
}

// ---- Out of the stock

// He comes for them within some weeks, or with the invoice.
static bool is_recent(DocumentHead document, DocumentHead now)
{
    // The distance counts both ways, since the note may be dated before its invoice or after it.
    // An invoice of 10 March suits a note of 31 March, 21 days later, but not one of 1 April.
    return std::abs(document[DBDF::date] - now[DBDF::date]) <= 21;
}

// Or months later, when his house is ready.
bool may_be_fetched_now(DocumentHead invoice, DocumentHead now)
{
    // The long term runs only backwards: an invoice dated 180 days before the document still
    // counts, while one dated after it has just the 21 days of is_recent.
    return is_recent(invoice, now)
        || (invoice[DBDF::date] < now[DBDF::date] && now[DBDF::date] - invoice[DBDF::date] <= 180);
}

// He had its goods on trial, and keeps them: none leave the shelf.
static bool is_with_customer(DocumentHead document)
{
    const std::string deposit = document[DBDF::from_deposit];
    return update_tbde_stuff().kind_of(deposit) == rules::DepositKind::with_others;
}

// What invoices_in_doubt gathers about one invoice whose goods left the stock with it, for
// find_sold_goods to weigh. left starts as all its goods and shrinks with each document that
// accounts for some. is_begun says that a note already names this invoice, which makes it the
// likeliest one for the next note.
struct DocumentCard::InvoiceInDoubt {
    Record<DBDF::Stored> invoice;
    PiecesByArticle left;  // to be fetched
    bool is_begun = false;
    std::set<std::string> sold_since = {};  // articles that he has bought more of
};

// Fetched, or brought back. What a return doesn't name may be any earlier invoice's.
static bool are_goods_of(DocumentHead invoice, DocumentHead gone)
{
    // A document that names the invoice it fetches from counts for that one alone. Next comes a
    // credit note that names its invoice, where takes_back decides. Whatever else came back counts
    // against each earlier invoice in doubt, so one return may lower several of them.
    const std::int32_t number = invoice[DBDF::internal_number];
    if (gone[DBDF::fetched_invoice] != 0)
        return gone[DBDF::fetched_invoice] == number;
    const bool names_its_invoice = kind_of(gone) == DocumentKind::credit_note
        && (!gone.blank(DBDF::open_item) || names_invoice(gone[DBDF::contact])
            || names_invoice(gone[DBDF::more_reference]));
    return names_its_invoice ? takes_back(gone, invoice) : number < gone[DBDF::internal_number];
}

// By the invoice's number; what came back was fetched, or never will be.
std::map<std::int32_t, DocumentCard::InvoiceInDoubt> DocumentCard::invoices_in_doubt(
    const StoredHeads& documents) const
{
    // The map is sorted by internal number, which two later steps rely on: its first key is the
    // oldest invoice in doubt, and find_sold_goods meets the newest one last.
    std::map<std::int32_t, InvoiceInDoubt> sales;
    StoredHeads gone, sold_since;
    for (const auto& other : documents)
        if (other[DBDF::fetched_invoice] != 0) {
            if (direction_of(other) != 0)
                continue;  // of goods that were still here
            // The subscript creates the entry where there is none yet. So an invoice that a note
            // has begun to fetch stays in doubt whatever its date, even beyond the 180 days.
            sales[other[DBDF::fetched_invoice]].is_begun = true;
            gone.push_back(other);
        } else if (may_be_fetched_now(other, head) && is_sales_invoice(kind_of(other))
            && direction_of(other) == DBMV::unload && !is_with_customer(other)) {
            // The bare subscript is meant: it only makes an entry for this invoice, and its record
            // and goods are filled in once all the documents have been sorted.
            sales[other[DBDF::internal_number]];
        } else if (direction_of(other) == DBMV::load) {
            gone.push_back(other);
        } else if (kind_of(other) == DocumentKind::delivery_note && buys_or_sells(other[DBDF::causal])) {
            sold_since.push_back(other);
        }
    // Documents numbered before the oldest invoice in doubt are dropped before their rows are
    // read. The test for an empty map must come first, since it has no first entry to compare
    // with.
    for (StoredHeads* const later : {&gone, &sold_since})
        std::erase_if(*later, [&](const auto& other) {
            return sales.empty() || other[DBDF::internal_number] < sales.begin()->first;
        });
    std::erase_if(sold_since, [](const auto& note) { return is_with_customer(note); });
    for (const auto& [number, sale] : sales) {
        database::will_find(DBDF::by_internal_number(number));
        database::will_scan(DBRI::by_head(number));
    }
    will_read_rows_of(gone);
    will_read_rows_of(sold_since);
    // An invoice that can't be found keeps its entry but starts with nothing left. find_sold_goods
    // passes over entries that have none of the articles sought.
    for (auto& [number, sale] : sales)
        if (const auto invoice = find_record(DBDF::by_internal_number(number))) {
            sale.invoice.assign(invoice);
            sale.left = goods_in(invoice);
        }
    for (const auto& other : gone)
        for (auto& [number, sale] : sales)
            if (are_goods_of(sale.invoice, other))
                take_away(sale.left, goods_in(other));
    // Only rows without an order count here as bought anew. If they reach what is left of an
    // article, it is no longer offered: with 10 left, a note of 10 erases it. A note of 4 leaves
    // the 10 and marks the article in sold_since, and find_sold_goods then offers it only for
    // exactly 10. Invoices already begun are spared.
    for (const auto& note : sold_since)  // whoever typed it has said that they are others
        for (const auto& [article, pieces] :
            pieces_by_article(scan(DBRI::by_head(note[DBDF::internal_number])), DBRI::article,
                DBRI::fiscal_quantity, [](const auto& row) { return row[DBRI::order] == 0; }))
            for (auto& [number, sale] : sales)
                if (!sale.is_begun && number < note[DBDF::internal_number]) {
                    sale.sold_since.insert(article);
                    if (pieces.compare(sale.left[article]) >= 0)
                        sale.left.erase(article);
                }
    for (const GoodsApart& goods : apart)
        for (const TypedRow& one : goods.rows)
            if (const auto sale = sales.find(goods.invoice); sale != sales.end())
                take_away(sale->second.left, {{name_of_goods(one.row), pieces_of_goods(one.row)}});
    return sales;
}

// Of all the invoices in doubt it picks the one that suits best. Where none has an article to
// offer it returns an empty result, which callers recognise by its empty articles.
DocumentCard::InvoicedGoods DocumentCard::find_sold_goods(
    const PiecesByArticle& sought, const StoredHeads& documents) const
{
    InvoicedGoods found;
    // Tuples compare from left to right: a begun invoice beats a recent one, and a recent one
    // beats one that merely has all the goods. So a begun invoice that lacks some pieces (true,
    // true, false) wins over an untouched one of the same week that has them all (false, true,
    // true).
    std::tuple<bool, bool, bool> best;
    for (auto& [number, sale] : invoices_in_doubt(documents)) {
        bool has_all = true;
        std::set<std::string> articles;
        for (const auto& [article, pieces] : sought) {
            const rules::Dec left = sale.left[article];
            has_all &= left.compare(pieces) >= 0;
            // He isn't asked again for each part, but for all of them.
            if (left.sign() > 0 && (!sale.sold_since.contains(article) || pieces == left))
                articles.insert(article);
        }
        const std::tuple suits(sale.is_begun, sale.is_begun || is_recent(sale.invoice, head), has_all);
        if (articles.empty() || suits < best)  // of two alike the last one
            continue;
        best = suits;
        const DayNumber day = sale.invoice[DBDF::date];
        // The map is a temporary of this loop and each entry is visited once, so the goods can be
        // moved out of it. The description uses the articles and must stay ahead of the line that
        // moves them.
        found = {.invoice = number,
            .name = name_of_invoices({sale.invoice}),
            .description = in_words(articles) + " (" + day_in_words(day) + ")",
            .left = std::move(sale.left),
            .articles = std::move(articles),
            // Who comes on another day has mostly come for more.
            .are_likely = sale.is_begun || day == head[DBDF::date]};
    }
    return found;
}

// ---- The note that brings them

// Yard and counter may both write down what he fetches.
std::string DocumentCard::place_of_same_fetch(const StoredHeads& documents) const
{
    // Only a card that is being written for the first time is compared, as a saved one would meet
    // itself among the documents. An empty text means that no twin was found.
    if (arch_scheda_is_new() != 1 || kind_of(head) != DocumentKind::delivery_note)
        return {};
    const PiecesByArticle goods = goods_on(rows());
    const bool comes_back = is_return(head[DBDF::causal]);
    // A twin must agree in everything: confirmed, same day, same way, the very same pieces and no
    // other lots. A note of 10 sacks beside one of 12 counts as a second fetch, and isn't
    // reported.
    for (const auto& other : documents)
        if (other[DBDF::fetched_invoice] != 0 && other[DBDF::confirmed]
            && other[DBDF::date] == head[DBDF::date] && is_return(other[DBDF::causal]) == comes_back
            && goods_in(other) == goods && !lots->has_others_than(movement_of_goods(other).id))
            return place_of(other);
    return {};
}

DocumentCard::InvoicedGoods DocumentCard::find_invoiced_goods(
    const PiecesByArticle& typed, const StoredHeads& documents) const
{
    // A final document isn't asked about again as long as its customer stays the same. With
    // another customer the goods may belong to other invoices, so the search is open again.
    const bool is_on_paper = is_final() && head[DBDF::party] == stored.head[DBDF::party];
    PiecesByArticle sought = typed;
    std::erase_if(
        sought, [](const auto& goods) { return goods.second.sign() <= 0 || !is_kept_in_stock(goods.first); });
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    if (!(is_note || is_sales_invoice(kind_of(head))) || is_on_paper || !delivers_orders(head)
        || sought.empty())
        return {};
    // Goods still in the stock come first. Invoices that took theirs out are tried only if nothing
    // was found here, and only for a delivery note, since an invoice can't accompany another one.
    InvoicedGoods found = find_goods_left_here(sought);
    if (leaves_goods_here(head))
        found.are_likely = false;  // he buys more of them, and fetches nothing now
    if (found.articles.empty() && is_note)
        found = find_sold_goods(sought, documents);
    return !found.articles.empty() && is_with_customer(head) ? InvoicedGoods() : found;
}

// Wet sacks come back, and others are his instead of them.
DocumentCard::InvoicedGoods DocumentCard::find_goods_to_exchange(const PiecesByArticle& typed) const
{
    if (kind_of(head) != DocumentKind::delivery_note || !is_return(head[DBDF::causal])
        || head[DBDF::to_invoice])
        return {};
    // An article may be exchanged only if he has fetched at least as many pieces as come back:
    // with 8 brought, a return of 10 isn't an exchange. The result leaves its left empty, and only
    // its articles tell what was found.
    GoodsToFetch paid = goods_to_fetch(head[DBDF::party], {stored.number()});
    std::set<std::string> articles;
    for (const auto& [article, pieces] : typed)
        if (pieces.sign() > 0 && paid.brought[article].compare(pieces) >= 0)
            articles.insert(article);
    if (articles.empty())
        return {};
    const auto& invoice = paid.invoices.back();
    return {.invoice = invoice[DBDF::internal_number],
        .name = name_of_invoices({invoice}) + ", da cambiare",
        .description = in_words(articles),
        .articles = std::move(articles),
        .are_here = true,
        .are_likely = true};
}

static bool leaves_goods_here(std::int32_t invoice)
{
    return leaves_goods_here(DocumentHead(find_record(DBDF::by_internal_number(invoice))));
}

// Then nobody pays for the note, and it moves nothing that has left the stock with its invoice.
std::int32_t DocumentCard::fetch_from(std::int32_t invoice)
{
    // The way back is stored before anything changes, with a copy of the whole head. It must stay
    // ahead of become_note(), or the copy would hold the head of the note.
    start_ways_back();
    ways_back.push_back(
        [this, before = Record<DBDF::Stored>(head.bytes()), was_typed = has_typed_to_invoice] {
            // On the way back type and causal are entered first, because both propose values for
            // other fields. Only then is the saved head laid over them; the other way round the
            // proposals would overwrite what the person had typed.
            const std::string type = before[DBDF::type];
            if (type != std::string(head[DBDF::type]))
                ignore(propose_type(type), "it was there before");
            set(DBDF::causal, std::string(before[DBDF::causal]));
            ignore(typed(DBDF::causal), "it was there before");
            head.assign(before);  // with what was typed in place of what they propose
            show_head();
            has_typed_to_invoice = was_typed;
            tell("");
        });
    become_note();
    head.set(DBDF::fetched_invoice, invoice);
    std::int32_t refused = 0;
    // Goods that have left with their invoice need another causal than a sale, so the old one is
    // emptied and entered again, with the invoice's number already in the head. to_invoice is
    // cleared last, so that it holds whatever the causal has set.
    if (!leaves_goods_here(invoice)) {
        set(DBDF::causal, "");
        refused = typed(DBDF::causal);
    }
    set(DBDF::to_invoice, false);
    return refused;
}

// It may exchange some: what comes back counts against what goes.
static bool has_more_than(PiecesByArticle left, const PiecesByArticle& goods)
{
    // An article missing from left reads as zero, so one piece of it is already too many. With 10
    // sacks left, goods of 10 sacks and one bucket give true. The subscript may add entries, which
    // is why left is a copy.
    return std::ranges::any_of(goods, [&](const auto& some) {
        return some.second.sign() > 0 && some.second.compare(left[some.first]) > 0;
    });
}

// The first causal, by code, of a sale whose goods are fetched later. If the table has none the
// text is empty, and tell_of_goods_left gives no advice, as it would have nothing to name.
static std::string causal_leaving_goods_here()
{
    for (const auto& causal : scan(TBCM::by_code()))
        if (rules::causal_of(causal).type == rules::MovementType::sale_to_fetch)
            return causal[TBCM::CMCD];
    return {};
}

// Who sells so would forget the rest some day.
static void tell_of_goods_left(const std::string& invoice, const std::string& left)
{
    if (const std::string causal = causal_leaving_goods_here(); !left.empty() && !causal.empty())
        GenericAlert(invoice + " resta da ritirare: " + left
                + ". Per le prossime, se il cliente ritira un po' alla volta, scrivi " + causal
                + " come causale della fattura: la merce resta in giacenza, e Norvo sa sempre quanta ne ha "
                  "ancora.",
            1, id("cont"));
}

// What was typed for bringing them would be charged by nobody. A proposed charge is for goods that are sold,
// and a copy of the invoice has those that are charged there.
void DocumentCard::tell_of_expenses_without_invoice(std::int32_t invoice) const
{
    const bool was_to_charge = is_sales_invoice(kind_of(head)) || head[DBDF::to_invoice];
    const bool is_its_copy = arch_scheda_is_new() == 2 && original.number() == invoice;
    rules::LireEuro typed;
    // On a copy of the same invoice an unchanged amount is already charged there and isn't
    // counted. A changed one counts whole, not by its difference: 5 copied and 8 typed adds 8.
    const auto add = [&](const auto& expense) {
        const rules::LireEuro amount = head[expense], copied = original.head[expense];
        if (!is_its_copy || in_account_currency(amount) != in_account_currency(copied))
            typed = sum(typed, amount);
    };
    add(DBDF::packing);
    add(DBDF::other_expenses);
    if (was_typed(trade.head, transport_term))
        add(DBDF::transport);
    if (const rules::Dec amount = in_account_currency(typed); was_to_charge && amount.sign() > 0)
        GenericAlert("La merce è già fatturata, e il suo DdT non si fattura: nemmeno le spese di "
                + amount.text() + ". Per addebitarle scrivi una fattura con una riga per loro.",
            1, id("cont"));
}

// What the last box holds beyond what he has paid is given to him, or invoiced.
PiecesByArticle DocumentCard::left_in_boxes(const PiecesByArticle& left) const
{
    // Paid for 95 pieces and given 100 in full boxes, he has 5 more. If they are left to him, the
    // 100 count as his; if not, left stays 95, and fetch() sees that the rows hold more and splits
    // them. Where the boxes add nothing, no question is asked.
    PiecesByArticle in_boxes = up_to_whole_boxes(left, goods_on(rows())), more = in_boxes;
    take_away(more, left);
    std::erase_if(more, [](const auto& some) { return some.second.sign() == 0; });
    return more.empty()
            || agreed("Le confezioni intere hanno un po' più di quanto ha pagato: " + counted_in_words(more)
                    + ". Vuoi lasciarglielo senza fatturarlo?",
                "&Lascia al cliente", "&Fattura a parte")
        ? in_boxes
        : left;
}

// Or they would count against what he buys next.
void DocumentCard::note_given_pieces()
{
    // For a document that doesn't fetch from such an invoice this map stays empty, and the loop
    // over the rows then sets their given pieces back to zero. So a note that has changed its
    // purpose keeps no old gift.
    PiecesByArticle given;
    const std::int32_t invoice = head[DBDF::fetched_invoice];
    if (invoice != 0 && !is_return(head[DBDF::causal]) && leaves_goods_here(invoice)) {
        PiecesByArticle goods = goods_on(rows());
        const PiecesByArticle left = goods_to_fetch(head[DBDF::party], {stored.number()}).left;
        given = up_to_whole_boxes(left, goods);
        take_away(given, left);
        // A note saved before for the same invoice and customer keeps the pieces it gave, for each
        // article whose quantity hasn't changed. Only a changed quantity is reckoned anew from
        // what is left today.
        if (stored.head[DBDF::fetched_invoice] == invoice && stored.head[DBDF::party] == head[DBDF::party]
            && !is_return(stored.head[DBDF::causal])) {
            PiecesByArticle given_before = pieces_by_article(stored.rows, DBRI::article, DBRI::given_pieces);
            for (const auto& [name, pieces] : goods_on(stored.rows))
                if (pieces == goods[name])
                    given[name] = given_before[name];  // he may have paid others since
        }
    }
    // The given pieces of an article are spread over its rows in order, each taking no more than
    // its own quantity. With 5 given and rows of 3 and 4, the first gets 3 and the second 2. more
    // refers into the map, so the remainder passes on to the next row.
    for (Row& row : rows()) {
        rules::Dec& more = given[row[DBRI::article]];
        const rules::Dec part = rules::part_of(row[DBRI::fiscal_quantity], more);
        if (part != row[DBRI::given_pieces])
            row.set(DBRI::given_pieces, part);
        more = more - part;
    }
}

// There are two outcomes. If no row comes from an order and all of them fit in what is left, the
// card itself becomes the note of that invoice. Otherwise the invoiced part is set apart for a
// document of its own, and the questions go on about the remaining rows.
std::int32_t DocumentCard::fetch(const InvoicedGoods& goods, const PiecesByArticle& typed)
{
    const PiecesByArticle left = goods.are_here ? left_in_boxes(goods.left) : goods.left;
    if (orders_of_goods().empty() && !has_more_than(left, goods_on(rows()))) {
        // This must precede fetch_from(), which turns the card into a note that isn't invoiced.
        // Afterwards nobody could tell whether its expenses were to be charged.
        tell_of_expenses_without_invoice(goods.invoice);
        tell(goods.are_here ? "È merce già fatturata: il DdT la scarica, e non si fattura."
                            : "Il DdT accompagna la fattura: non scarica niente, e non si fattura.");
        if (PiecesByArticle rest = left; !goods.are_here && !goods.are_likely) {
            take_away(rest, goods_on(rows()));
            tell_of_goods_left(goods.name, counted_in_words(rest, goods.articles));
        }
        return fetch_from(goods.invoice);
    }
    // The invoice's number goes along with the rows set apart. find_goods_left_here and
    // invoices_in_doubt look for it there, and take these pieces off what they offer next.
    add_apart(
        {Apart::fetched, take_out(only_typed(left, typed), {goods.invoice}), goods.invoice}, goods.name);
    return ask_about_others();
}

// Of the invoice that this note brings the goods of, beside its other notes.
PiecesByArticle DocumentCard::left_to_fetch(DocumentHead invoice) const
{
    // With another customer, or on a note to be invoiced, nothing is left for it, and
    // fetches_too_much() then finds any positive quantity too much.
    const std::int32_t number = invoice[DBDF::internal_number];
    if (invoice[DBDF::party] != head[DBDF::party] || head[DBDF::to_invoice])
        return {};
    if (leaves_goods_here(invoice))
        return up_to_whole_boxes(goods_to_fetch(head[DBDF::party], {stored.number()}).left, goods_on(rows()));
    // The invoice's goods less those of its other notes. This note's saved state is skipped, or
    // its own pieces would count against it: with 10 invoiced and this note saved with 10, nothing
    // would seem left.
    PiecesByArticle left = goods_in(invoice);
    for (const auto& other : scan(DBDF::by_party(head[DBDF::party])))
        if (other[DBDF::fetched_invoice] == number && other[DBDF::internal_number] != stored.number())
            take_away(left, goods_in(other));
    return left;
}

// A colleague may have handed them out while the person was asked.
bool DocumentCard::fetches_too_much() const
{
    const std::int32_t number = head[DBDF::fetched_invoice];
    if (number == 0 || is_return(head[DBDF::causal]))
        return false;
    const auto invoice = find_record(DBDF::by_internal_number(number));
    return invoice && has_more_than(left_to_fetch(invoice), goods_on(rows()));
}

// Whoever corrects the note of an invoice's goods may have more of them now, others, or another customer.
// What the invoice doesn't have is sold.
std::int32_t DocumentCard::check_fetched_goods()
{
    const std::int32_t number = head[DBDF::fetched_invoice];
    if (!window || unattended() || number == 0)
        return 0;
    take_from_forms();
    const auto invoice = find_record(DBDF::by_internal_number(number));
    // A missing invoice lets the document go on, while any other failure to read it stops with its
    // code.
    if (!invoice)
        return invoice.missing() ? 0 : invoice.result.code;  // it was deleted with those of its year
    const std::string causal = head[DBDF::causal];
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    if (is_note && is_return(causal) && is_return(stored.head[DBDF::causal]))
        return 0;
    // The person has marked the note for invoicing under the same customer. The link goes, and the
    // goods are remembered as already asked about, so that the same question doesn't follow at
    // once.
    if (leaves_goods_here(invoice) && head[DBDF::to_invoice]
        && head[DBDF::party] == stored.head[DBDF::party]) {
        head.set(DBDF::fetched_invoice, 0);  // and that they are others
        asked_goods = goods_of(head);
        return 0;
    }
    // The link holds only while the causal fits it: a purchase or sale for goods that are still
    // here, no movement of stock for those that left with the invoice. Any other causal, or
    // another kind of document, dissolves it.
    if (!is_note || !(leaves_goods_here(invoice) ? buys_or_sells(causal) : direction_of(head) == 0)) {
        head.set(DBDF::fetched_invoice, 0);  // the person has said so
        return 0;
    }
    // Each article is split into what the invoice still covers and the rest. With 8 left and 10 on
    // the rows, 8 stay and 2 go to others. If nothing is over, the note stays as it is.
    PiecesByArticle left = left_to_fetch(invoice), others;
    bool has_some = false, has_others = false;
    for (const auto& [name, pieces] : goods_on(rows())) {
        const rules::Dec part = rules::part_of(pieces, left[name]);
        others[name] = pieces - part;
        has_some |= part.sign() > 0;
        has_others |= others[name].sign() > 0;
    }
    if (!has_others)
        return 0;
    if (has_some) {
        // The excess is taken off the card and the rest is measured again, since some rows may not
        // have been movable. If too much remains, the person goes back to the card before anything
        // is set apart.
        std::vector<TypedRow> sold = take_out(others, {});
        if (fetches_too_much())
            return back_to_card("Togli la merce dell'ordine, e scrivila in un altro documento: questo porta "
                                "la merce di una fattura.");
        add_apart({Apart::not_invoiced, std::move(sold)}, "Oltre la fattura");
        return 0;
    }
    // Nothing on the note belongs to the invoice any more, so it becomes an ordinary one with the
    // causal of its type. asked_goods is emptied before the causal is entered, so that all its
    // goods can be asked about anew.
    head.set(DBDF::fetched_invoice, 0);
    set(DBDF::causal, find_record(TBTD::by_code(head[DBDF::type]))[TBTD::TDCM]);
    asked_goods = {};
    return typed(DBDF::causal);
}

// The invoice was given its causal late: its notes since then are still to be invoiced.
std::int32_t DocumentCard::ask_about_notes_since()
{
    if (!window || unattended() || stored.number() == 0 || !is_sales_invoice(kind_of(head))
        || !leaves_goods_here(head) || leaves_goods_here(stored.head))
        return 0;
    take_from_forms();
    // Notes already recognised as paid use up part of the invoice, and a further one is offered
    // only if it fits whole into the rest. With 20 invoiced and 15 accounted for, a note of 8
    // isn't offered.
    PiecesByArticle left = goods_on(rows());
    for (const std::int32_t note : paid_notes)
        take_away(left, goods_in(find_record(DBDF::by_internal_number(note))));
    std::vector<GoodsSource> sources;
    for (const auto& note : scan(DBDF::by_party(head[DBDF::party]))) {
        const std::int32_t number = note[DBDF::internal_number];
        if (number < stored.number() || kind_of(note) != DocumentKind::delivery_note
            || !note[DBDF::to_invoice] || note[DBDF::invoice_number] != 0
            || direction_of(note) != DBMV::unload || paid_notes.contains(number))
            continue;
        const PiecesByArticle goods = goods_in(note);
        if (!goods.empty() && !has_more_than(left, goods))
            sources.push_back({"Del DdT " + reference_of(note) + ", già ritirata",
                counted_in_words(goods) + " (" + day_in_words(note[DBDF::date]) + ")", [this, number] {
                    start_ways_back();
                    paid_notes.insert(number);
                    left_to.insert(number);
                    const std::int32_t refused = take_payments_of_notes({number});
                    // It asks again after each choice, with the rest reckoned anew. This comes to
                    // an end because the chosen note is now in paid_notes and is skipped, and the
                    // person can answer that there are no others.
                    return refused ? refused : ask_about_notes_since();
                }});
    }
    if (sources.empty())
        return 0;
    sources.push_back({"Non ha ritirato altro", "", [] { return 0; }});
    return choose(sources);
}

// Whoever says late that a note isn't invoiced may mean that its goods are paid.
std::int32_t DocumentCard::ask_about_note_not_invoiced()
{
    if (!window || unattended() || kind_of(head) != DocumentKind::delivery_note
        || !stored.head[DBDF::to_invoice] || head[DBDF::to_invoice] || head[DBDF::fetched_invoice] != 0
        || !buys_or_sells(head[DBDF::causal]) || head[DBDF::party] != stored.head[DBDF::party])
        return 0;
    take_from_forms();
    const PiecesByArticle goods = goods_on(rows());
    // The question comes only if the paid goods cover the whole note. If one article exceeds them,
    // the note stays as the person has marked it.
    const InvoicedGoods paid = find_goods_left_here(goods);
    if (paid.articles.empty() || has_more_than(paid.left, goods))
        return 0;
    const GoodsSource sources[] {{paid.name, paid.description, [&] { return fetch_from(paid.invoice); }},
        {"Altra merce", "", [] { return 0; }}};
    return choose(sources);
}

// Written again for another customer, it doesn't know what the first one has fetched.
std::string DocumentCard::question_about_notes_of_another()
{
    if (!window || unattended() || arch_scheda_is_new() != 2 || !leaves_goods_here(head)
        || !is_sales_invoice(kind_of(head)))
        return {};
    const auto invoice = invoice_written_again();
    const std::string former = invoice[DBDF::party];
    if (former == std::string(head[DBDF::party]) || !leaves_goods_here(invoice))
        return {};
    // A negative count means that he has fetched more than his invoices now grant him. With 30
    // invoiced, 12 fetched and all 30 credited, -12 is left, so 12 pieces are with him. While the
    // old invoice still covers them nothing is negative, and no question arises.
    PiecesByArticle fetched;  // and credited
    for (const auto& [name, pieces] : goods_to_fetch(former).left)
        if (pieces.sign() < 0)
            fetched[name] = -pieces;
    std::string notes;
    for (const auto& note : scan(DBDF::by_party(former)))
        if (note[DBDF::fetched_invoice] == invoice[DBDF::internal_number] && !is_return(note[DBDF::causal]))
            add_to_list(notes, reference_of(note));
    if (fetched.empty() || notes.empty())
        return {};
    return find_record(DBCF::by_code(former))[DBCF::CFDE] + " ha già ritirato " + counted_in_words(fetched)
        + " di questa merce. Perché non sia consegnata due volte, dopo aver salvato apri con Modifica ciò "
          "che ha ritirato (DdT "
        + notes + ") e scrivi il nuovo cliente. Vuoi continuare?";
}

// ---- Credited

// What he hasn't fetched yet isn't loaded. Where an invoice is written again nothing comes back either, and
// his notes count for the new one.
std::int32_t DocumentCard::ask_about_credited_sale()
{
    const bool is_copy = arch_scheda_is_new() == 2;
    if (!window || unattended() || is_settled() || !is_return(head[DBDF::causal])
        || (is_copy && !leaves_goods_here(original.head)))
        return 0;
    take_from_forms();
    GoodsToFetch paid = goods_to_fetch(head[DBDF::party], {stored.number()});
    std::set<std::string> articles;
    // Each of the three holds only if it is true of every article that counts, so one short
    // article turns it false. Of 20 sold with 5 still here and 15 brought, a credit of 10 is with
    // him but not here; a credit of 18 is neither.
    bool are_here = true, are_with_him = true, are_taken_in = true;
    for (const auto& [article, pieces] : asked_goods.leave(goods_of(head)))
        if (pieces.sign() > 0 && (paid.left[article].sign() > 0 || paid.brought[article].sign() > 0)) {
            articles.insert(article);
            are_here &= paid.left[article].compare(pieces) >= 0;
            are_with_him &= paid.brought[article].compare(pieces) >= 0;
            are_taken_in &= paid.taken_in[article].compare(pieces) >= 0;
        }
    if (articles.empty())
        return 0;
    // The credit note takes the causal of the last of these invoices in place of that of a return,
    // and so leaves the stock as it is.
    const auto leave_stock = [&] {
        set(DBDF::causal, paid.invoices.back()[DBDF::causal]);
        return typed(DBDF::causal);
    };
    const std::string here = counted_in_words(paid.left, articles);
    const std::string his = counted_in_words(paid.brought, articles);
    const auto come_in_part = [&] {
        return back_to_card(
            "Accredita qui solo ciò che torna dal cliente, e il resto in un'altra nota di credito"
            + (here.empty() ? "." : ": è ancora qui " + here + "."));
    };
    // The return is accepted if he has all the pieces, or if this isn't a copy and none of them
    // are here. Otherwise the person is sent back to credit only what really returns.
    const auto come_back = [&] { return are_with_him || (!is_copy && here.empty()) ? 0 : come_in_part(); };
    std::int32_t answer = 0;
    if (is_copy && his.empty()) {
        answer = leave_stock();
    } else {
        std::vector<GoodsSource> sources {{"Torna dal cliente", his, come_back}};
        // The likelier answer is put first. A return leads if he has all the goods, unless they
        // are also all here and already taken in; otherwise the answer that leaves the stock alone
        // leads.
        const bool come_now = are_with_him && !(are_here && are_taken_in);
        sources.insert(come_now ? sources.end() : sources.begin(),
            are_here ? GoodsSource {"Ancora qui, da ritirare", here, leave_stock}
                     : GoodsSource {"Non torna: la fattura si rifà", in_words(articles), leave_stock});
        if (are_with_him && !are_here && !here.empty())  // what is left over at the end
            sources.insert(sources.begin(), {"Torna solo in parte", "ancora qui " + here, come_in_part});
        answer = choose(sources);
    }
    // Only an accepted answer is remembered. After a refusal or a way back to the card the same
    // goods are asked about again.
    if (answer == 0)
        asked_goods = goods_of(head);
    return answer;
}

// A note has taken them in, and he may fetch others for them until they are credited with this causal.
std::string DocumentCard::causal_of_goods_taken_in() const
{
    // One row is enough, if its article has been taken in and is also still to be fetched. The
    // causal is that of the customer's last such invoice, and an empty text means that no row
    // qualifies.
    GoodsToFetch paid = goods_to_fetch(head[DBDF::party], {stored.number()});
    for (const Row& row : rows())
        if (const std::string name = name_of_goods(row);
            paid.left[name].sign() > 0 && paid.taken_in[name].sign() > 0)
            return paid.invoices.back()[DBDF::causal];
    return {};
}

}
