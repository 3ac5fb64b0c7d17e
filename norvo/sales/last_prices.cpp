/*
 * Finds the price at which a customer last had an article, and carries that sale's terms into rows
 * by which goods come back. LastPrices reads his documents from the last one back, as far as a
 * question needs, and keeps them while customer, date and document stay the same. A sale named by
 * a credited invoice or a lot is asked first, then his own documents, then those others have paid.
 * take_price_paid and commission_paid build on last_price_of. ReturnsOfSale follows a corrected
 * sale: find must run while the old one is stored, carry_agents once the new one is.
 */
#include "norvo/sales/last_prices.h"

#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/exchanged_goods.h"
#include "norvo/sales/parts_of_work.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/warehouse/prints/article_layers.h"
#include "records/DBCF.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRT.h"
#include "rules/account_code.h"
#include "rules/evasion.h"
#include "rules/exact_price.h"
#include "rules/row_values.h"

#include <algorithm>
#include <bit>
#include <functional>
#include <ranges>

namespace norvo {

using rules::LireEuro;

static bool is_on_receipt(DocumentHead head)
{
    return kind_of(head) == rules::DocumentKind::fiscal_receipt
        || kind_of(head) == rules::DocumentKind::invoice_with_receipt;
}

static bool may_sell(DocumentHead head)
{
    return kind_of(head) == rules::DocumentKind::delivery_note
        || kind_of(head) == rules::DocumentKind::invoice || is_on_receipt(head);
}

// A gift says nothing of what he pays, nor does a note by which goods came back or were only lent.
static bool sells(DocumentHead head)
{
    const std::string causal = head[DBDF::causal];
    return !is_gift(causal)
        && (is_sales_invoice(kind_of(head)) || (!is_return(causal) && !is_transfer(causal)));
}

bool LastPrices::may_have_sold(DocumentHead head) const
{
    // With besides 0 no number is too high; otherwise just documents with a lower number count,
    // which leaves out the asking one itself. The date must be before the given one, so a sale of
    // the same day is left out unless the caller adds a day.
    const auto& [customer, before, besides] = known;
    return may_sell(head) && (besides == 0 || head[DBDF::internal_number] < besides)
        && (before == 0 || head[DBDF::date] < before);
}

std::vector<std::int32_t> LastPrices::documents() const
{
    const std::string& customer = std::get<0>(known);
    const bool is_anybody = customer == fixed_codes()[TBXF::FXCR];  // the till's last price is another one's
    std::vector<std::int32_t> found;
    for (const auto& head : scan(DBDF::by_party(customer)))
        if (may_have_sold(head) && !(is_anybody && is_on_receipt(head)))
            found.push_back(head[DBDF::internal_number]);
    return found;
}

// Who may bring its goods back, whoever has paid for them.
static std::set<std::string> reached_by(DocumentHead sale)
{
    return {sale[DBDF::party], sale[DBDF::destination]};
}

LastPrices::Sales& LastPrices::sales_by(std::int32_t document)
{
    // Number 0 stands for the customer's documents as a whole. A named document is read just when
    // he is its party or its destination; otherwise its list stays empty, has finds nothing there,
    // and the search goes on in his own documents.
    const auto [found, is_new] = sales.try_emplace(document, Sales {.are_named = document != 0});
    if (is_new && document == 0)
        found->second.unread = documents();
    else if (is_new
        && reached_by(find_record(DBDF::by_internal_number(document))).contains(std::get<0>(known)))
        found->second.unread = {document};
    return found->second;
}

// The last documents that have it tell whether he pays for it: a customer may have thousands.
bool LastPrices::Sales::is_told(const Had& pieces, std::size_t further) const
{
    // pieces.unread is how many documents were unread while the newest with the article was being
    // read, that one included. If it was 100, the article is told once 99 remain, after that whole
    // document; with 60 further, once 39 remain, sixty documents later. Without a value it
    // compares as less, so an article not met yet isn't told.
    return are_named || pieces.unread > unread.size() + further;
}

// Samples are his: what he brings back of an article that he buys by now, he has paid for.
bool LastPrices::Sales::are_lent(const Had& pieces) const
{
    // Where 3 came free and 2 paid, the free ones are more, yet they count as lent only if the
    // sale is named or some came back free; with nothing paid they do at once. Goods charged by
    // the lump sum of some work count as lent whatever the numbers are.
    return pieces.are_of_work
        || (pieces.free.compare(pieces.paid) > 0
            && (pieces.paid.sign() == 0 || pieces.comes_back || are_named));
}

// Mostly one of the last has the article: a client fetches one of them, then two at once, then four.
void LastPrices::Sales::read_next()
{
    // Asks ahead at the 1st, 2nd, 4th and 8th reading and so on: the batch of 4 serves readings 4
    // to 7, and the next begins where it ends. The heads are asked for in one loop and used in
    // another, so that the first answer isn't waited for before the others are requested.
    if (std::has_single_bit(++documents_read)) {
        const auto next = unread | std::views::reverse | std::views::take(documents_read);
        for (const std::int32_t number : next) {
            database::will_find(DBDF::by_internal_number(number));
            database::will_scan(DBRI::by_head(number));
        }
        for (const std::int32_t number : next)
            will_find_rates_charged(find_record(DBDF::by_internal_number(number)));
    }
    // Taken off the list after it is read, since read uses the length of the list, this document
    // included, as the mark for is_told.
    read(unread.back());
    unread.pop_back();
}

static LastPrice price_in(DocumentHead head, RecordView<DBRI::Stored> row)
{
    LastPrice last {row[DBRI::price], row[DBRI::net_price], row[DBRI::discount], row[DBRI::unit],
        {row[DBRI::quantity], row[DBRI::fiscal_quantity]}, head[DBDF::currency],
        whole_discount_for(row[DBRI::typed_terms], head[DBDF::discount]),
        head[DBDF::confirmed] ? head[DBDF::number] : 0, head[DBDF::date],
        (row[DBRI::typed_terms] & row_term::of_kit) != 0, row[DBRI::vat_code], {}, row[DBRI::fiscal_value],
        row.blank(DBRI::agent) ? head[DBDF::agent] : row[DBRI::agent],
        {row[DBRI::fixed_commission], row[DBRI::variable_commission]}, head[DBDF::internal_number],
        row[DBRI::surcharge]};
    if (is_part_of_work(row)) {  // of what he has paid: all of the work would cost more
        last.held = {1, 1};
        last.net_of_piece = last.net_price;
    }
    if (head[DBDF::work_invoice] != 0) {  // its lump sum has charged them
        last.price = last.net_price = last.net_of_piece = {};
        last.discount.clear();
    }
    return last;
}

void LastPrices::Sales::read(std::int32_t document)
{
    const auto head = find_record(DBDF::by_internal_number(document));
    const bool has_sold = sells(head);
    if (!has_sold && !is_return(head[DBDF::causal]))
        return;
    const LireEuro rates = rates_charged(head);
    std::map<std::string, Sale> sold;
    int place = 0;
    for (const auto& row : scan(DBRI::by_head(head[DBDF::internal_number]))) {
        // Counts the rows with an article from 1, to match the place that a movement gives. Other
        // rows don't move it on.
        place += rules::names_article(row[DBRI::article]);
        // Goods that come back have a positive quantity on a return and a negative one on a sale.
        // If they cost nothing, that is remembered for are_lent. Neither kind of row goes on to be
        // counted as sold.
        if (const int sign = row[DBRI::quantity].sign(); !has_sold || sign <= 0) {
            if (sign == (has_sold ? -1 : 1) && row[DBRI::net_price] == LireEuro())
                had[row[DBRI::article]].comes_back = true;
            continue;
        }
        LastPrice last = price_in(head, row);
        last.rates = rates;
        const bool is_paid = last.net_price != LireEuro();
        if (is_paid && head[DBDF::fetched_invoice] != 0)
            continue;  // he pays that invoice, whatever its delivery note says
        const bool has_own_price = is_paid || !last.in_kit;
        if (are_named && has_own_price)
            rows.try_emplace({row[DBRI::article], place}, last);
        if (is_paid)
            sold[row[DBRI::article]].push_back(last);
        Had& pieces = had[row[DBRI::article]];
        // Freezes the tally once the newest document with the article is through, so that an old
        // gift isn't mixed with what he pays by now. Paid rows of older documents are in sold
        // already and still count as prices. For a named sale the tally takes in its rows to the
        // end.
        if (is_told(pieces) && !are_named)
            continue;
        if (!pieces.unread)
            pieces.are_of_work = head[DBDF::work_invoice] != 0;
        pieces.unread = pieces.unread.value_or(unread.size());
        if (is_paid)
            pieces.paid = pieces.paid + row[DBRI::fiscal_quantity];
        else if (has_own_price) {
            pieces.free = pieces.free + row[DBRI::fiscal_quantity];
            pieces.last_free = pieces.last_free.value_or(last);
        }
    }
    for (auto& [article, sale] : sold)
        prices[article].push_back(std::move(sale));
}

// Of sixty for the season and two since, ten that come back are of the sixty. Where no sale of that year had
// as many, the last one tells.
const LastPrices::Sale& LastPrices::Sales::with_as_many(
    const std::string& article, const rules::Dec& returned)
{
    // The article must have a price already, or at() throws. all is the list that read_next adds
    // to, so its size is asked anew in each round; the newest sale comes first in it. With 2 and
    // then 60 sold, 70 that come back fit neither, and once the documents or the year run out the
    // sale of 2 is taken.
    constexpr std::size_t documents = 60;
    constexpr int days = 366;
    const auto has_them = [&](const Sale& sale) {
        rules::Dec pieces;
        for (const LastPrice& sold : sale)
            pieces = pieces + sold.held.all_pieces();
        return pieces.compare(returned) >= 0;
    };
    const std::vector<Sale>& all = prices.at(article);
    for (std::size_t i = 0;; ++i) {
        while (i == all.size() && !unread.empty() && !is_told(had[article], documents))
            read_next();
        if (i == all.size() || all[i].front().date < all.front().front().date - days)
            return all.front();
        if (has_them(all[i]))
            return all[i];
    }
}

bool LastPrices::Sales::has(const std::string& article)
{
    // Reads the whole list, which for a named sale is one document at most. find counts on that,
    // since there is_told is true from the start and its own loop may read nothing.
    while (!unread.empty())
        read_next();
    return had[article].unread.has_value();
}

std::optional<LastPrice> LastPrices::Sales::find(
    const std::string& article, const BroughtBack& returned, int place)
{
    const Had& pieces = had[article];
    // Goods that may be free need the newest document with the article, paid or not; otherwise the
    // reading goes on until one with a price turns up. pieces is a reference, so it sees what each
    // reading adds.
    while (!unread.empty() && !(returned.may_be_free ? is_told(pieces) : prices.contains(article)))
        read_next();
    // Just a named sale fills rows, and place 0 fits no article there, so without a place the
    // choice is made below.
    if (const auto row = rows.find({article, place}); row != rows.end())
        return row->second;
    if (returned.may_be_free && are_lent(pieces))
        return pieces.last_free;
    if (!prices.contains(article))
        return {};
    const Sale& sale = with_as_many(article, returned.pieces);
    const auto distance = [&](const LastPrice& sold) {
        const LireEuro paid = exchanged(sold.net_of_piece, sold.rates, {}, rules::Figure::unit_price);
        return returned.price == LireEuro()
            ? rules::Dec()
            : (in_account_currency(paid) - in_account_currency(returned.price)).absolute();
    };
    // Eight at one price and two at another are invoiced together: five that come back are of the eight.
    const auto had_of_them = [&](const LastPrice& one) {
        rules::Dec at_its_price;
        for (const LastPrice& sold : sale)
            if (sold.net_of_piece == one.net_of_piece)
                at_its_price = at_its_price + sold.held.all_pieces();
        return rules::part_of(at_its_price, returned.pieces);
    };
    // What came in a kit is for what comes back in one; alone it costs what it did alone, unless another
    // price was typed.
    const auto is_nearer = [&](const LastPrice& one, const LastPrice& other) {
        // The kit decides first if the returned goods are in one, or if the prices are equally
        // near; then come the nearer price, the pieces had at that price, and the same VAT code.
        // For goods outside a kit that come back at 9, a part sold in a kit at 9 beats one sold
        // alone at 12. Without a price on the returned row the distances are equal, so price
        // decides nothing.
        const int nearer = distance(one).compare(distance(other));
        const bool kit_decides = one.in_kit != other.in_kit && (returned.in_kit || nearer == 0);
        if (kit_decides)
            return one.in_kit == returned.in_kit;
        const int more = had_of_them(one).compare(had_of_them(other));
        return nearer != 0 ? nearer < 0
            : more != 0    ? more > 0
                           : one.vat_code == returned.vat_code && other.vat_code != returned.vat_code;
    };
    // Of equal ones min_element keeps the first, so on the reversed list the last row of the
    // document wins.
    return *std::ranges::min_element(sale | std::views::reverse, is_nearer);
}

// The invoice of a month's notes has cut their movements off from them.
static Record<DBDF::Stored> document_of(RecordView<DBMV::Stored> movement)
{
    const std::int32_t document = movement[DBMV::sales_document];
    if (document != 0)
        return find_record(DBDF::by_internal_number(document));
    return note_of(movement[DBMV::note_number], movement[DBMV::note_date], movement[DBMV::party]);
}

static void will_find_document_of(RecordView<DBMV::Stored> movement)
{
    if (const std::int32_t document = movement[DBMV::sales_document]; document != 0)
        database::will_find(DBDF::by_internal_number(document));
    else
        database::will_scan(documents_numbered(movement[DBMV::note_number], movement[DBMV::note_date]));
}

// Of several the last one that had as many of it.
LastPrices::SaleOfLot LastPrices::sale_of(std::int32_t lot, const rules::Dec& returned)
{
    const auto [found, is_new] = lots.try_emplace(lot);
    std::vector<SaleOfLot>& sold = found->second;
    if (is_new)
        sold = find_sales_of(lot);
    const auto is_later = [&](const SaleOfLot& one, const SaleOfLot& other) {
        // When 5 come back, a sale of 8 in March beats one of 2 in April, since having enough
        // ranks before the date. Of one day the higher number wins.
        const auto rank = [&](const SaleOfLot& sale) {
            return std::tuple(sale.pieces.compare(returned) >= 0, sale.date, sale.document);
        };
        return rank(one) < rank(other);
    };
    if (sold.empty())
        return {};
    SaleOfLot last = *std::ranges::max_element(sold, is_later);
    // If the lot left on two rows of that document, the place of one would shut out the other.
    // Place 0 lets find choose between them by price and pieces.
    if (std::ranges::count(sold, last.document, &SaleOfLot::document) > 1)
        last.place = 0;
    return last;
}

std::vector<LastPrices::SaleOfLot> LastPrices::find_sales_of(std::int32_t lot) const
{
    std::vector<MovedRow> moved;
    for (const auto& row : scan(DBRT::by_lot(lot)))
        moved.push_back({row[DBRT::movement], row[DBRT::movement_row], row[DBRT::quantity]});
    return sales_among(std::move(moved));
}

// A group pays for its members, which are firms, and the goods go to them.
std::vector<std::int32_t> LastPrices::documents_that_brought(const std::string& article) const
{
    if (find_record(DBCF::by_code(std::get<0>(known)))[DBCF::CFPV])
        return {};
    std::vector<MovedRow> moved;
    for (const auto& row : scan(DBRM::by_article(article)))
        moved.push_back({row[DBRM::head], row[DBRM::row], row[DBRM::fiscal_quantity]});
    constexpr std::size_t last_ones = 2000;  // of what everybody buys: nobody waits for more
    // Sorted first, so that the cut drops the lowest movement numbers.
    std::ranges::sort(moved, std::ranges::greater(), &MovedRow::movement);
    moved.resize(std::min(moved.size(), last_ones));
    std::set<std::int32_t> found;
    for (const SaleOfLot& sale : sales_among(std::move(moved)))
        found.insert(sale.document);
    // The set drops a document found through several movements and puts the numbers in ascending
    // order; read_next takes from the end, so the highest is read first.
    return {found.begin(), found.end()};
}

std::vector<LastPrices::SaleOfLot> LastPrices::sales_among(std::vector<MovedRow> moved) const
{
    const std::string& customer = std::get<0>(known);
    std::erase_if(moved, [](const MovedRow& row) { return row.pieces.sign() <= 0 || row.movement == 0; });
    // The records are asked for in rounds: the movements of the rows that remain, then the
    // documents of those that went to this customer, and after that the documents are used.
    // Merging the loops would mean waiting for one answer at a time.
    for (const MovedRow& row : moved)
        database::will_find(DBMV::by_number(row.movement));
    std::vector<std::pair<MovedRow, Found<DBMV::Stored>>> left;
    for (const MovedRow& row : moved)
        if (auto movement = find_record(DBMV::by_number(row.movement)); movement[DBMV::kind] != DBMV::load
            && (movement[DBMV::party] == customer || movement[DBMV::destination] == customer))
            left.emplace_back(row, std::move(movement));
    for (const auto& [row, movement] : left)
        will_find_document_of(movement);
    std::vector<SaleOfLot> found;
    for (const auto& [row, movement] : left) {
        Record<DBDF::Stored> sale = document_of(movement);
        int place = row.place;
        if (sale[DBDF::fetched_invoice] != 0) {  // he has paid that
            sale = find_record(DBDF::by_internal_number(sale[DBDF::fetched_invoice]));
            // The place was a row of the delivery note and means nothing on the invoice, so price
            // and pieces have to choose there.
            place = 0;
        }
        if (sale[DBDF::internal_number] != 0 && may_have_sold(sale) && sells(sale))
            found.push_back({sale[DBDF::date], sale[DBDF::internal_number], place, row.pieces});
    }
    return found;
}

std::optional<LastPrice> LastPrices::get_last_perlona_price(const std::string& article,
    const std::string& customer, DayNumber before, std::int32_t besides, const BroughtBack& returned)
{
    if (article.empty() || customer.empty())
        return {};
    // What is kept was chosen by customer, date and number through may_have_sold, so a change of
    // one of them has to empty the three stores together.
    if (std::tuple wanted(customer, before, besides); wanted != known) {
        known = std::move(wanted);
        sales.clear();
        paid_by_others.clear();
        lots.clear();
    }
    SaleOfLot named {.document = returned.credited};
    if (named.document == 0 && returned.lot != 0)
        named = sale_of(returned.lot, returned.pieces);
    // If the named sale has the article, its answer stands, even an empty one. Without the article
    // the search falls back on his documents.
    if (named.document != 0)
        if (Sales& sale = sales_by(named.document); sale.has(article))
            return sale.find(article, returned, named.place);
    const auto last = sales_by(0).find(article, returned, 0);
    if (last || !returned.may_be_free)
        return last;
    // An empty list is kept too, so that the movements of the article aren't searched again for
    // the next row.
    const auto [by_others, is_new] = paid_by_others.try_emplace(article);
    if (is_new)
        by_others->second.unread = documents_that_brought(article);
    return by_others->second.find(article, returned, 0);
}

static void suit_to_row(LastPrice& last, Trade& document, TradeRow row)
{
    const TradeHead head = document.head;
    const Article* const article = document.article_of(row);
    const auto in_row = [&](const rules::UnitTerms& terms) {
        if (!article)
            return terms;
        // Goes by way of the piece: 24 for a box of 12 is 2 for the piece, and 12 in a row by
        // boxes of 6. The first step takes what the unit held in the sale, the second what it
        // holds in this row.
        const std::string piece = (*article)[DBMG::unit];
        return terms_in_unit(terms_in_unit(terms, last.unit, piece, units_of(*article, last.unit, last.held)),
            piece, row[&OfRow::unit], units_of_row(row, *article));
    };
    const bool has_same_currency = last.currency == head[&OfHead::currency];
    // The rates of the sale are used if they are known, so that a price in foreign money is turned
    // as it was then. Where they are empty, as in a row that take_terms_of_note hands over,
    // exchange_rates gives them.
    const LireEuro from = last.rates == LireEuro() ? exchange_rates(last.currency) : last.rates,
                   to = exchange_of(head).rates;
    const auto convert = [&](const LireEuro& price) {
        return has_same_currency ? price : exchanged(price, from, to, rules::Figure::unit_price);
    };
    const rules::UnitTerms sold = in_row({last.price, last.discount});
    last.net_price = convert(in_row({last.net_price}).price);
    last.price = convert(sold.price);
    last.discount = has_same_currency ? sold.discount : discount_at_rates(sold.discount, from, to);
}

LastPrices& last_prices_for(Trade& document)
{
    if (!document.last_prices)
        document.last_prices = std::make_shared<LastPrices>();
    return *document.last_prices;
}

// What was sold in the morning may come back in the afternoon.
std::optional<LastPrice> last_price_of(Trade& document, TradeRow row)
{
    const TradeHead head = document.head;
    DayNumber before = head[&OfHead::date];
    BroughtBack returned {.price = {}, .in_kit = was_typed(row, row_term::of_kit)};
    if (comes_back(head, row)) {
        ++before;
        returned.credited = document.credited ? document.credited() : 0;
        returned.lot = row[&OfRow::returned_lot];
        returned.pieces = pieces_of(row).absolute();
        const bool is_said = returned.credited != 0 || was_typed(row, row_term::price)
            || RecordView<DBRI::Stored>(row.bytes)[DBRI::order] != 0;
        // The row's price serves as a hint if it was typed, or if a credited invoice or an order
        // stands behind it. One that was merely proposed would draw the search towards itself;
        // left empty, it has no say.
        if (is_said)
            returned.price = exchanged(
                row[&OfRow::fiscal_value], exchange_of(head).rates, {}, rules::Figure::unit_price);
        returned.vat_code = row[&OfRow::vat_code];
        returned.may_be_free = true;
    }
    auto last = last_prices_for(document).get_last_perlona_price(row[&OfRow::article], head[&OfHead::party],
        before, DocumentHead(head.bytes)[DBDF::internal_number], returned);
    if (last)
        suit_to_row(*last, document, row);
    return last;
}

// ---- What comes back

int sign_of_returns(TradeHead document)
{
    if (rules::is_supplier(document[&OfHead::party]))  // nothing was sold to him
        return 0;
    return takes_goods_back(document) ? 1 : -1;
}

bool comes_back(TradeHead document, TradeRow row)
{
    // On a document that takes goods back returns is 1, so a quantity of 2 comes back and one of
    // -2 leaves; on a sale it is the other way round. A row without a quantity follows its
    // document. With a supplier returns is 0, and both cases give false.
    const int returns = sign_of_returns(document), side = row[&OfRow::quantity].sign();
    return side == 0 ? returns > 0 : side == returns;
}

static LireEuro net_price_of(const LireEuro& price, const std::string& discount, TradeHead head, TradeRow row)
{
    return rules::row_values({1, price, discount, row[&OfRow::surcharge]}, whole_discount_for(head, row))
        .net_unit;
}

// So that this document's own discount leaves what he paid, to the cent for a hundred pieces.
static LireEuro price_that_leaves(const LireEuro& net, TradeHead head, TradeRow row)
{
    // Sees what a large price keeps after this document's discount and the row's surcharge, and
    // divides by that share. For a net 9 with 10 percent off, 1000000 leaves 900000; 900 for a
    // hundred pieces times 1,11111111 gives 1000, so the price is 10. Where nothing is left, as
    // with 100 percent off, there is nothing to divide by and the net price stays.
    constexpr int pieces = 100, whole = 1'000'000;
    const LireEuro left = net_price_of({whole, whole}, {}, head, row);
    const auto worth = [&](rules::Dec LireEuro::*half) {
        const rules::Dec all = (net.*half).times(pieces, 4);
        return (left.*half).sign() == 0 ? all : all.times(rules::Dec(whole).over(left.*half, 8), 4);
    };
    return rules::unit_price_that_gives(
        rules::rounded({worth(&LireEuro::lire), worth(&LireEuro::euro)}), pieces);
}

// Whoever types a discount on the credit note means less than he paid, as for damaged goods. One that the
// customer has got since takes nothing off.
static bool gives_back_less(TradeHead head, TradeRow row, const LastPrice& sold)
{
    // Sold at 10 without discount and with 20 percent typed here, the row comes to 8, less than he
    // paid, so the price stays 10 and the discount works. Sold at 10 with 30 percent off and 10
    // typed here, it comes to 9, more than his 7, and take_price looks for a price that leaves 7.
    return takes_goods_back(head) && was_typed(head, discount_term)
        && in_account_currency(net_price_of(sold.price, sold.discount, head, row))
               .compare(in_account_currency(sold.net_price))
        < 0;
}

// Where the whole documents have other discounts, or the rows other surcharges, it costs the same after them.
static void take_price(TradeHead head, TradeRow row, const LastPrice& sold, bool takes_other_discount)
{
    const bool is_as_sold = takes_other_discount
        || (whole_discount_for(head, row) == sold.whole_discount && row[&OfRow::surcharge] == sold.surcharge);
    row.set(&OfRow::price, is_as_sold ? sold.price : price_that_leaves(sold.net_price, head, row));
    row.set(&OfRow::discount, is_as_sold ? sold.discount : "");
}

// At another price what goes back to a supplier would change the worth of the goods that stay.
static void take_cost_of_load(Trade& document, TradeRow row)
{
    const TradeHead head = document.head;
    const rules::Causal causal = MVReadCau(head[&OfHead::causal]);
    if (causal.type != rules::MovementType::supplier_return || causal.goods_of_others)
        return;
    const auto own = find_record(DBMV::by_document(DocumentHead(head.bytes)[DBDF::internal_number]));
    rules::StockLayers loads;
    if (!read_loads(row[&OfRow::article], rules::year_in_view(), head[&OfHead::date], own.id, loads).ok())
        return;
    if (const auto cost = newest_cost(loads, head[&OfHead::party])) {
        row.set(&OfRow::price, terms_of_cards(document, row, {*cost}).price);
        row.set(&OfRow::cost, *cost);
    }
}

bool take_price_paid(Trade& document, TradeRow row)
{
    take_cost_of_load(document, row);
    const auto sold = comes_back(document.head, row) ? last_price_of(document, row) : std::nullopt;
    if (!sold)
        return false;
    row.set(&OfRow::vat_code, sold->vat_code);
    row.set(&OfRow::vat_rate, {});
    const TradeHead head = document.head;
    if (!was_typed(head, agent_term))
        row.set(&OfRow::agent, sold->agent);
    const std::string agreement = row[&OfRow::agreement];
    // That of a sale is for what leaves by it.
    const bool was_agreed
        = !agreement.empty() && (takes_goods_back(head) || agreement != head[&OfHead::agreement]);
    // A part of a kit without a price keeps none, and a price from an agreement stays. The answer
    // is true all the same: it tells that the sale was found, not that its price was taken.
    if (was_typed(row, row_term::of_kit) ? row[&OfRow::price] == LireEuro() : was_agreed)
        return true;
    take_price(head, row, *sold, gives_back_less(head, row, *sold));
    return true;
}

bool take_terms_of_note(Trade& document, TradeRow row, DocumentHead note, RecordView<DBRI::Stored> agreed)
{
    LastPrice sold = price_in(note, agreed);
    suit_to_row(sold, document, row);
    const TradeHead head = document.head;
    bool has_changed = false;
    if (!was_typed(row, row_term::price | row_term::discount)) {
        const rules::UnitTerms proposed {row[&OfRow::price], row[&OfRow::discount]};
        take_price(head, row, sold, was_typed(head, discount_term));
        has_changed = in_account_currency(row[&OfRow::price]) != in_account_currency(proposed.price)
            || row[&OfRow::discount] != proposed.discount;
        // Marked as typed, so that another call leaves it alone. Terms that were equal already get
        // no mark.
        if (has_changed)
            note_typed(row, row_term::price | row_term::discount);
    }
    if ((agreed[DBRI::typed_terms] & row_term::vat_code) && !was_typed(row, row_term::vat_code)
        && row[&OfRow::vat_code] != sold.vat_code) {
        row.set(&OfRow::vat_code, sold.vat_code);
        row.set(&OfRow::vat_rate, {});
        note_typed(row, row_term::vat_code);
        has_changed = true;
    }
    // An empty agent in the row means the one of the document, so the two are compared by who
    // really earns.
    const std::string own = row[&OfRow::agent], agent = own.empty() ? head[&OfHead::agent] : own;
    if (!was_typed(head, agent_term) && !was_typed(row, row_term::agent) && agent != sold.agent) {
        row.set(&OfRow::agent, sold.agent);
        has_changed = true;
    }
    if (has_changed) {
        row.set(&OfRow::fixed_commission, sold.commission.fixed);
        row.set(&OfRow::variable_commission, sold.commission.variable);
    }
    return has_changed;
}

std::optional<rules::Commission> commission_paid(Trade& document, TradeRow row)
{
    const auto sold = comes_back(document.head, row) ? last_price_of(document, row) : std::nullopt;
    // No value means that no sale was found, or that the row now has another agent than the one
    // who earned on it.
    if (!sold || sold->agent != row[&OfRow::agent])
        return {};
    return sold->agent.empty() ? rules::Commission() : sold->commission;  // an article has one all the same
}

// ---- A sale is corrected, or deleted

using Earner = std::tuple<std::string, std::string, std::string, std::string>;  // of an article

static std::vector<Earner> earners_of(const Document& document)
{
    // find compares these lists as they stand, so exchanging two different rows counts as a change
    // too. The document's agent is written in where a row has none, so another agent on the head
    // shows up as well.
    std::vector<Earner> earners;
    if (!may_sell(document.head) || !sells(document.head))
        return earners;
    for (const auto& row : document.rows)
        if (rules::names_article(row[DBRI::article]) && row[DBRI::quantity].sign() > 0)
            earners.emplace_back(row[DBRI::article],
                row.blank(DBRI::agent) ? document.head[DBDF::agent] : row[DBRI::agent],
                row[DBRI::fixed_commission].text(), row[DBRI::variable_commission].text());
    return earners;
}

namespace {

// It knows what it takes back.
class LaterDocument final : public DocumentTrade {
public:
    explicit LaterDocument(Document& document)
        : DocumentTrade(document)
    {
        // Keeps a reference to the document, which has to outlive this object. last_price_of calls
        // it to learn which sale the returned rows belong to.
        credited = [&document] { return credited_invoice(document.head).number(); };
    }
};

}

// As if the row were typed now.
static void take_earner(Trade& document, TradeRow row)
{
    const auto sold = comes_back(document.head, row) ? last_price_of(document, row) : std::nullopt;
    const Article* const article = document.article_of(row);
    // The sale's agent gives way to one typed on the head; then the article proposes one. The
    // commissions are emptied after the agent is set and before provvs_according_config runs, so
    // that it starts from the new agent and not from old figures.
    if (sold && !was_typed(document.head, agent_term))
        row.set(&OfRow::agent, sold->agent);
    else if (article)
        row.set(&OfRow::agent, proposed_agent(document, *article));
    row.set(&OfRow::fixed_commission, {});
    row.set(&OfRow::variable_commission, {});
    provvs_according_config(document, row);
}

// Neither its agent nor his commission was typed there.
static bool has_proposed_earner(Trade& document, TradeRow row)
{
    // take_earner writes into the row it gets, so it works on a copy of the bytes and the real row
    // stays as it is.
    std::vector<std::byte> bytes(row.bytes.begin(), row.bytes.end());
    const TradeRow proposed(row.roles, bytes);
    take_earner(document, proposed);
    const auto is_proposed = [&](auto role) { return row[role] == proposed[role]; };
    const bool earns_nothing = row[&OfRow::agent].empty();  // whatever commission the row has
    return is_proposed(&OfRow::agent)
        && (earns_nothing
            || (is_proposed(&OfRow::fixed_commission) && is_proposed(&OfRow::variable_commission)));
}

Result ReturnsOfSale::find_later(
    std::int32_t sale, const std::string& customer, const std::set<std::string>& articles)
{
    std::vector<std::int32_t> documents;
    // Just documents with a higher number can have their price from this sale, as may_have_sold
    // asks for a lower one than their own.
    auto heads = scan(DBDF::by_party(customer));
    for (const auto& head : heads)
        if (head.id > sale)
            documents.push_back(head.id);
    database::will_read_cards(DBDF::code, documents);
    for (const std::int32_t number : documents) {
        Document later;
        if (const Result read = read_card(number, later); !read.ok())
            return read;
        LaterDocument trade(later);
        for (std::size_t i = 0; i < trade.row_count(); ++i)
            if (const TradeRow row = trade.row(i); articles.contains(row[&OfRow::article])
                && comes_back(trade.head, row) && !was_typed(row, row_term::agent)
                && has_proposed_earner(trade, row))
                returned[number].push_back(i);
    }
    return heads.result();
}

Result ReturnsOfSale::find(const Document& sale, const Document& corrected)
{
    // What counts as proposed is reckoned from the sale as it is stored at this moment. If the
    // corrected one were stored already, an agent taken from the old one would look as if somebody
    // had typed him, and the row would be left out.
    returned.clear();
    const std::vector<Earner> before = earners_of(sale), now = earners_of(corrected);
    std::set<std::string> customers = reached_by(sale.head), others = reached_by(corrected.head);
    std::set<std::string> articles;
    for (const auto* earners : {&before, &now})
        for (const Earner& earner : *earners)
            articles.insert(std::get<0>(earner));
    const bool is_same
        = customers == others && sale.head[DBDF::date] == corrected.head[DBDF::date] && before == now;
    if (sale.number() == 0 || is_same || articles.empty())
        return 0;
    if (corrected.number() != 0)  // a deleted one has no other customers
        customers.merge(others);
    for (const std::string& customer : customers)
        if (const Result read = find_later(sale.number(), customer, articles); !read.ok())
            return read;
    return 0;
}

// Rows that leave, and give back what the returned ones lose. Nobody has typed who earns on them.
static std::vector<std::size_t> rows_in_exchange(Trade& document)
{
    const ExchangedGoods exchanged(document);
    std::vector<std::size_t> rows;
    for (std::size_t i = 0; i < document.row_count(); ++i) {
        const TradeRow row = document.row(i);
        if (!exchanged.returned_for(i) || was_typed(row, row_term::agent))
            continue;
        // The row follows if it still has the earning that the returned goods give it, or what
        // would be proposed where they give none. One that differs was set otherwise and stays.
        const auto earning = exchanged.earning_of(i);
        if (earning ? *earning == earning_in(row) : has_proposed_earner(document, row))
            rows.push_back(i);
    }
    return rows;
}

Result ReturnsOfSale::carry_agents() const
{
    for (const auto& [number, rows] : returned) {
        const auto follow = [&](Document& later) {
            LaterDocument trade(later);
            // Must be collected before the returned rows change, because it compares with what
            // they earn at present. The second ExchangedGoods is made after that change, to reckon
            // with their new agents.
            const std::vector<std::size_t> leaving = rows_in_exchange(trade);
            for (const std::size_t i : rows)
                take_earner(trade, trade.row(i));
            const ExchangedGoods exchanged(trade);
            for (const std::size_t i : leaving)
                if (const auto earning = exchanged.earning_of(i))
                    take_earning(trade.row(i), *earning);
                else
                    take_earner(trade, trade.row(i));
            return 0;
        };
        // Tries it on a copy first, and has the document written just when a row has changed.
        // change_card is then given follow to run again, so the row numbers from find must still
        // fit: no row may be added or removed in between.
        Document later;
        Result carried = read_card(number, later);
        const auto before = later.rows;
        if (carried.ok() && follow(later) == 0 && later.rows != before)
            carried = change_card<DBDF::Stored, DBRI::Stored>(number, follow);
        if (!carried.ok())
            return carried;
    }
    return 0;
}

}
