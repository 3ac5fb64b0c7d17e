/*
 * Finds goods that a customer gives back on one paper although another paper has them back
 * already, which would credit or stock them twice. `ReturnPapers::read` comes first: it gathers
 * the customer's documents, and the loads written without one, as `ReturnPaper`s with their goods
 * summed by article. `find` then compares a paper's returns with those of the others, and weighs
 * what was sold or went out in between. `question_about` puts the matches into one question for
 * the user. Answers point into the list that `read` has filled, so they hold only while that list
 * stays as it is.
 */
#include "norvo/trade/returned_again.h"

#include "database/network/servers.h"
#include "norvo/prints/selection.h"
#include "norvo/session/first_lines.h"
#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_fields.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "rules/document_kind.h"
#include "rules/notes_of_invoice.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <ranges>
#include <tuple>
#include <utility>

namespace norvo {

using rules::Dec;
using rules::DocumentKind;
using rules::kind_of;

static constexpr int days_in_question = 31;      // between two papers for the same goods
static constexpr int days_with_deliveries = 92;  // a discount, typed with a minus, was never delivered
static constexpr int days_of_older_sales = 366;  // what was left of the season comes back in parts

// Worded to follow "è" in the question. An unconfirmed document is called "da confermare" in place
// of its number.
std::string place_of(RecordView<DBDF::Stored> document)
{
    const DocumentKind kind = kind_of(document);
    return joined_words({kind == DocumentKind::credit_note            ? "nella nota di credito"
                                : kind == DocumentKind::delivery_note ? "nel DdT"
                                                                      : "nella fattura",
                            document[DBDF::confirmed]
                                ? fill_numdoc_from_fields(document[DBDF::number], document[DBDF::suffix])
                                : "da confermare"},
        " ");
}

// A note that was invoiced has moved its goods all the same.
ReturnPaper::ReturnPaper(RecordView<DBDF::Stored> document)
    : number(document[DBDF::internal_number])
    , date(document[DBDF::date])
    , place(place_of(document) + " del " + day_in_words(date))
    , copies_invoice(document[DBDF::takes_back])
{
    const std::string causal = document[DBDF::causal];
    is_note = kind_of(document) == DocumentKind::delivery_note;
    const bool is_credit_note = kind_of(document) == DocumentKind::credit_note;
    was_invoiced = is_note && document[DBDF::invoice_number] != 0;
    const bool moves = !document[DBDF::moved_elsewhere] || was_invoiced;
    // The sign that a quantity has on this paper when goods come back: three crates returned are 3
    // on a credit note or under a return causal, but -3 on an ordinary invoice or note.
    side = is_credit_note || is_return(causal) ? 1 : -1;
    // A credit note counts for the stock only under a return causal; other documents also do so
    // when they buy or sell.
    is_stocked = moves && (is_return(causal) || (!is_credit_note && buys_or_sells(causal)));
    is_credited = !is_note || document[DBDF::to_invoice];
    // Without a return causal the goods may have stayed with the customer. `find` then asks for
    // equal prices too, and `credits_too_many` leaves such a paper's pieces out.
    may_lower_prices = is_credit_note && !is_return(causal);
}

// Judges a single row by its sign, where `brings_back_some` goes by the article's sum: an invoice
// with 2 back and 5 sold has a returning row, yet brings back none on balance.
bool ReturnPaper::brings_back(RecordView<DBRI::Stored> row) const
{
    return rules::names_article(row[DBRI::article]) && row[DBRI::quantity].sign() == side;
}

void ReturnPaper::add(RecordView<DBRI::Stored> row)
{
    if (!rules::names_article(row[DBRI::article]))
        return;
    Goods& its = goods[row[DBRI::article]];
    const Dec pieces = row[DBRI::fiscal_quantity];
    const Dec worth
        = in_account_currency(rules::amount_of(row[DBRI::quantity].typed(), row[DBRI::net_price]));
    // Whatever the side, a sum above zero has come back and one below zero has gone out. An
    // invoice, whose side is -1, with rows of -3 and 10 ends at -7 pieces.
    its.pieces = side > 0 ? its.pieces + pieces : its.pieces - pieces;
    its.worth = side > 0 ? its.worth + worth : its.worth - worth;
    // A plain sale sets this as well. Only together with pieces above zero does it tell of a paper
    // that has the article in both directions.
    its.go_both_ways |= row[DBRI::quantity].sign() == -side;
    // One marked row answers for the article on the whole paper.
    its.were_asked |= (row[DBRI::typed_terms] & row_term::on_no_other_paper) != 0;
}

bool ReturnPaper::brings_back_some() const
{
    return std::ranges::any_of(goods, [](const auto& its) { return its.second.pieces.sign() > 0; });
}

// ---- All papers of a customer

static bool may_have_goods(RecordView<DBDF::Stored> document)
{
    // Relies on the order of the enumeration: a quote and the kinds after it have no goods to
    // compare. An invoice of notes is left out because its goods are on the notes already and
    // would count twice.
    const DocumentKind kind = kind_of(document);
    const std::string causal = document[DBDF::causal];
    return kind != DocumentKind::pro_forma && kind < DocumentKind::quote
        && !rules::is_invoice_of_notes(document)
        && (causal.empty() || is_return(causal) || buys_or_sells(causal));
}

// What a document has moved is on its own paper.
static bool is_return_by_itself(RecordView<DBMV::Stored> movement)
{
    return movement[DBMV::kind] == DBMV::load && movement[DBMV::sales_document] == 0
        && (movement.blank(DBMV::invoice_number) || movement.blank(DBMV::note_number))
        && is_return(movement[DBMV::causal]);
}

std::set<std::string> customers_with_loads_back(DayNumber since)
{
    std::set<std::string> customers;
    for (const auto& load : scan_from(DBMV::by_date(since)))
        if (is_return_by_itself(load))
            customers.insert(load[DBMV::party]);
    return customers;
}

static void read_goods(std::vector<ReturnPaper>& documents)
{
    // Two passes, so that all scans are announced before the first one is read.
    for (const ReturnPaper& paper : documents)
        database::will_scan(DBRI::by_head(paper.number));
    for (ReturnPaper& paper : documents)
        for (const auto& row : scan(DBRI::by_head(paper.number)))
            paper.add(row);
}

// With `first` and `last` both on day 400, `papers` gets days 308 to 431 and `older` gets 34 to
// 307. Neither list is emptied before, so a second call would add the same papers again.
Result ReturnPapers::read(const std::string& party, DayNumber first, DayNumber last)
{
    const auto is_near = [&](DayNumber day) {
        return day >= first - days_with_deliveries && day <= last + days_in_question;
    };
    auto documents = scan(DBDF::by_party(party));
    for (const auto& head : documents) {
        const DayNumber day = head[DBDF::date];
        if (day <= last + days_in_question && day >= first - days_of_older_sales && may_have_goods(head))
            (is_near(day) ? papers : older).emplace_back(head);
    }
    // Must come before the loads are added: their rows are in DBRM, and looking up their numbers
    // in DBRI would bring in the rows of unrelated documents.
    read_goods(papers);
    auto movements = scan(DBMV::by_party(party));
    for (const auto& load : movements) {
        if (!is_near(load[DBMV::date]) || !is_return_by_itself(load))
            continue;
        ReturnPaper& paper = papers.emplace_back();
        paper.number = load[DBMV::number];
        paper.is_load = paper.is_stocked = true;
        paper.date = load[DBMV::date];
        paper.place = "nel carico " + std::to_string(paper.number) + " del " + day_in_words(paper.date);
        database::will_scan(DBRM::by_head(paper.number));
    }
    for (ReturnPaper& paper : papers | std::views::filter(&ReturnPaper::is_load))
        for (const auto& row : scan(DBRM::by_head(paper.number))) {
            // Loads have no worth, just pieces, so a match with one can concern the stock but not
            // the credit.
            Dec& pieces = paper.goods[row[DBRM::article]].pieces;
            pieces = pieces + row[DBRM::fiscal_quantity];
        }
    return documents.result().ok() ? movements.result() : documents.result();
}

// A load keeps no answer, but it is there: whoever wrote the later one of two was asked.
bool ReturnPapers::were_asked(const std::string& article)
{
    // For a load this repeats the search with the load as the paper in question. It uses the
    // `find` for one article, which doesn't call back here; the other one would go round in
    // circles.
    return std::ranges::any_of(papers, [&](const ReturnPaper& paper) {
        const auto its = paper.goods.find(article);
        return its != paper.goods.end()
            && (its->second.were_asked || (paper.is_load && find(article, paper)));
    });
}

// They are read only where the others don't tell.
const std::vector<ReturnPaper>& ReturnPapers::older_papers()
{
    if (!std::exchange(has_read_older, true))
        read_goods(older);
    return older;
}

bool ReturnPapers::has_left(const std::string& article)
{
    const auto has_it = [&](const ReturnPaper& paper) {
        const auto its = paper.goods.find(article);
        return its != paper.goods.end() && its->second.pieces.sign() < 0;
    };
    // The older papers are read only if no nearer one has more going out than coming back.
    return std::ranges::any_of(papers, has_it) || std::ranges::any_of(older_papers(), has_it);
}

// Answers the last such load in the list while some of its pieces are still open, otherwise null.
// All loads since that day share one balance.
const ReturnPaper* ReturnPapers::load_without_credit(const std::string& article, DayNumber since) const
{
    const ReturnPaper* load = nullptr;
    Dec pieces;
    for (const ReturnPaper& paper : papers) {
        const auto its = paper.goods.find(article);
        if (its == paper.goods.end() || paper.date < since)
            continue;
        const bool came_back = its->second.pieces.sign() > 0;
        const bool is_charged = paper.is_credited && its->second.worth.sign() != 0;
        if (paper.is_load)
            load = &paper, pieces = pieces + its->second.pieces;
        else if (came_back == is_charged)
            pieces = pieces - its->second.pieces.absolute();
    }
    return pieces.sign() > 0 ? load : nullptr;
}

static auto order_of(const ReturnPaper& paper)
{
    constexpr std::int32_t last = std::numeric_limits<std::int32_t>::max();
    // Within a day loads come first, then documents by number. A paper without a number isn't
    // stored yet and counts as the latest.
    return std::tuple(paper.date, paper.is_load ? 0 : paper.number == 0 ? last : paper.number);
}

// Of crates he has got about as many since, of plants none, or many more.
bool ReturnPapers::went_out_again(
    const std::string& article, const ReturnPaper& one, const ReturnPaper& other) const
{
    const auto& [first, last] = std::minmax(one, other,
        [](const ReturnPaper& paper, const ReturnPaper& next) { return order_of(paper) < order_of(next); });
    Dec out;
    for (const ReturnPaper& paper : papers)
        if (const auto its = paper.goods.find(article); its != paper.goods.end()
            && its->second.pieces.sign() < 0 && order_of(paper) > order_of(first)
            && order_of(paper) < order_of(last))
            out = out - its->second.pieces;
    const Dec back = first.goods.at(article).pieces;
    // After 10 came back, 10 to 20 sent out before the second paper explain a new return; 9 or 21
    // don't.
    return out.compare(back) >= 0 && out.compare(back + back) <= 0;
}

// Their amounts are rounded.
static bool have_same_price(const ReturnPaper::Goods& one, const ReturnPaper::Goods& other)
{
    // To the cent, 10.00 for 3 pieces gives 3.33, and 3.34 on the other paper still passes. Both
    // need pieces, as they are the divisors.
    const Dec difference = one.worth.over(one.pieces, 2) - other.worth.over(other.pieces, 2);
    return difference.absolute().compare(Dec(1, 2)) <= 0;
}

// More than he has paid for within a year.
bool ReturnPapers::credits_too_many(const std::string& article, const ReturnPaper& paper)
{
    // A balance of credited pieces in which sales are negative. With 5 back here, 5 on another
    // paper and 8 sold, 2 remain to be explained by older sales.
    Dec credited = paper.goods.at(article).pieces;
    const auto add = [&](const ReturnPaper& other) {
        if (const auto its = other.goods.find(article); its != other.goods.end() && other.is_credited
            && !other.may_lower_prices && other.number != paper.number)
            credited = credited + its->second.pieces;
    };
    std::ranges::for_each(papers, add);
    if (credited.sign() <= 0)
        return false;
    const bool was_sold_as_many
        = std::ranges::any_of(older_papers() | std::views::reverse, [&](const ReturnPaper& other) {
              // The test itself changes the balance, and the search stops at the first older paper
              // that brings it down to zero, so still earlier ones no longer matter.
              add(other);
              return credited.sign() <= 0;
          });
    // Where no paper shows the article going out on balance, there is nothing to measure the
    // returns against, and they don't count as too many.
    return !was_sold_as_many && has_left(article);
}

// The office credits what the customer says, and the driver counts or measures. Two fetches differ.
static bool may_be_same(const ReturnPaper& one, const ReturnPaper& other, const std::string& article)
{
    // Between a note and an invoice or credit note the quantities may differ; any other pair, and
    // any with a load, must agree exactly.
    const bool were_said_and_counted = one.is_note != other.is_note && !one.is_load && !other.is_load;
    return were_said_and_counted || other.goods.at(article).pieces == one.goods.at(article).pieces;
}

std::optional<ReturnPapers::Again> ReturnPapers::find(const std::string& article, const ReturnPaper& paper)
{
    const ReturnPaper::Goods& its = paper.goods.at(article);
    for (const ReturnPaper& other : papers) {
        const auto same = other.goods.find(article);
        // Loads and documents have separate numbers, so the number alone doesn't identify a paper.
        const bool is_itself = other.is_load == paper.is_load && other.number == paper.number;
        // Its invoice had taken off what the note brought back, and so does the copy. A note that still
        // awaits its invoice is on none.
        const bool has_taken_it_off = paper.copies_invoice && its.go_both_ways && other.was_invoiced;
        const bool was_offered_the_rest = paper.copies_invoice && other.copies_invoice;
        if (is_itself || has_taken_it_off || was_offered_the_rest || same == other.goods.end()
            || same->second.pieces.sign() <= 0 || std::abs(other.date - paper.date) > days_in_question)
            continue;
        // Where either paper may just lower prices, an equal unit price is needed to take it for
        // the same goods.
        const bool is_credited = paper.is_credited && other.is_credited && its.worth.sign() > 0
            && (have_same_price(its, same->second) || !(paper.may_lower_prices || other.may_lower_prices));
        const bool has_as_many = same->second.pieces == its.pieces;
        const bool may_be_stocked = has_as_many && paper.is_stocked && other.is_stocked;
        // Each delivery takes the empty crates of the one before along. An invoice may have those of a note.
        const bool are_swapped = its.go_both_ways && same->second.go_both_ways && paper.side < 0
            && other.side < 0 && other.date != paper.date && other.is_note == paper.is_note;
        // Different quantities that `may_be_same` rejects still raise the question when more is
        // credited than was sold.
        if ((!is_credited && !may_be_stocked) || are_swapped || went_out_again(article, paper, other)
            || !(may_be_same(paper, other, article) || credits_too_many(article, paper)))
            continue;
        // For an article not kept in stock a second return matters only through its credit, and
        // only if the customer was seen to receive it. The first paper that passes is the answer,
        // documents before loads.
        const bool is_kept = find_record(DBMG::by_code(article))[DBMG::kept_in_stock];
        if (is_kept || (is_credited && has_left(article)))
            return Again {article, &other,
                other.place
                    + (has_as_many ? "" : ", con quantità " + count_in_words(article, same->second.pieces)),
                is_credited};
    }
    return {};
}

std::vector<ReturnPapers::Again> ReturnPapers::find(const ReturnPaper& paper)
{
    std::vector<Again> found;
    // Asks once per article: a mark on this paper or an answer implied by the others silences it.
    for (const auto& [article, its] : paper.goods)
        if (its.pieces.sign() > 0 && !its.were_asked && !were_asked(article))
            if (const auto again = find(article, paper))
                found.push_back(*again);
    return found;
}

std::string question_about(const std::vector<ReturnPapers::Again>& again, const std::string& party)
{
    // Empty means that there is nothing to ask.
    if (again.empty())
        return {};
    std::vector<std::string> lines;
    for (const auto& [article, other, place, is_credited] : again)
        lines.push_back(article + ": è " + place);
    // One credited match is enough to warn of a double credit; the stock is named only when none
    // is credited.
    const bool is_credited = std::ranges::any_of(again, &ReturnPapers::Again::is_credited);
    return find_record(DBCF::by_code(party))[DBCF::CFDE] + " ha già reso"
        + (lines.size() == 1 ? " " + lines.front() + ". " : ":" + first_lines(lines) + "\n")
        + "Se è la stessa merce, toglila da qui, o "
        + (is_credited ? "viene accreditata" : "torna in giacenza")
        + " due volte. Vuoi continuare ugualmente?";
}

}
