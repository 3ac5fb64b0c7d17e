/*
 * Prints the situations of orders. Each public function picks an Arrangement and a RowSelection
 * for print(), which collects the rows, sorts them where the walk alone isn't enough, and has
 * Situation print sections, lines and totals. Grouping joins neighbours only, so walk and sort
 * must already have brought together the rows that a section or a line shares. The functions named
 * "from_form" take one party or article to the viewer; the others start in the print window with
 * what a panel chose.
 */
#include "norvo/orders/prints/situations.h"

#include "database/records.h"
#include "layouts/LISO.h"
#include "norvo/orders/order.h"
#include "norvo/orders/prints/ordered_rows.h"
#include "norvo/prints/report.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/prints/article_selection.h"

#include <tuple>

namespace norvo {

namespace {

namespace page = layouts::LISO;
using Rows = std::span<const OrderedRow>;

// What rows have in common that stand in one section, or in one line.
enum class Same { nothing, everything, party, destination, article, order };

// How one kind of situation is laid out: the order in which rows are read, what splits them into
// sections, and what then joins rows into one line. Same::nothing as line prints each row by
// itself; Same::everything as section prints lines without section headings.
struct Arrangement {
    RowOrder walk;
    Same section;
    Same line;
    // Rows are sorted by day before party, so a customer gets a new section whenever another one's
    // rows come between his days.
    bool by_delivery = false;
    bool by_destination = false;
};

// Of the situations by party, as the panels offer them; then of those by article.
constexpr Arrangement of_parties[] = {
    {RowOrder::party_and_article, Same::party, Same::article},
    {RowOrder::party_and_date, Same::party, Same::nothing},
    {RowOrder::party_and_article, Same::everything, Same::party},
    {RowOrder::order, Same::everything, Same::order},
    {.walk = RowOrder::order, .section = Same::party, .line = Same::nothing, .by_delivery = true},
    {.walk = RowOrder::order, .section = Same::party, .line = Same::nothing, .by_destination = true},
};
// The position is the panel's kind less one, as in of_parties: adding or moving an entry changes
// what chosen() returns.
constexpr Arrangement of_articles[] = {
    {RowOrder::article_and_party, Same::article, Same::party},
    {RowOrder::article_and_party, Same::article, Same::nothing},
};

bool have_same(Same what, const OrderedRow& a, const OrderedRow& b)
{
    switch (what) {
    case Same::party:
        return a.party == b.party;
    case Same::destination:
        return a.destination == b.destination;
    case Same::article:
        return a.article == b.article;
    case Same::order:
        return a.order == b.order;
    default:
        // Leaves two cases: everything joins any two rows, nothing joins none.
        return what == Same::everything;
    }
}

// Cuts the rows into runs of neighbours that agree with the first of the run: parties A A B A give
// three groups, of 2, 1 and 1. The groups are views into the caller's rows, which must stay alive
// and unmoved while they are used.
std::vector<Rows> split(Rows rows, Same what)
{
    std::vector<Rows> groups;
    while (!rows.empty()) {
        // Starting at one lets each pass consume a row, even for Same::nothing, which then gives
        // groups of a single row.
        std::size_t size = 1;
        while (size < rows.size() && have_same(what, rows.front(), rows[size]))
            ++size;
        groups.push_back(rows.first(size));
        rows = rows.subspan(size);
    }
    return groups;
}

// Both sorts are stable, so rows with equal keys stay in the order of the walk. Other arrangements
// need no sort, as their index already delivers the rows grouped.
void sort(std::vector<OrderedRow>& rows, const Arrangement& arrangement)
{
    if (arrangement.by_delivery)
        std::ranges::stable_sort(
            rows, {}, [](const OrderedRow& row) { return std::tie(row.delivery, row.party); });
    if (arrangement.by_destination)
        std::ranges::stable_sort(
            rows, {}, [](const OrderedRow& row) { return std::tie(row.party, row.destination); });
}

std::string party_in_words(const std::string& code)
{
    const auto card = find_record(DBCF::by_code(code));
    return joined_words({code, card[DBCF::CFDE], card[DBCF::CFlo]});
}

// Situation isn't a template; it gets this function as a pointer, and with it the tables of the
// right side.
template <class Side> void show_cards_of(BasicReport& report, const OrderedRow& row)
{
    report.show_card(Side::by_internal_number(row.order));
    report.show_card(Side::rows_by_head(row.order, row.row));
    report.show_card(DBCF::by_code(row.party));
    report.show_card(DBMG::by_code(row.article));
}

enum class Pages { run_on, one_each };

// Prints rows that are already collected and in order, from sections down to lines, with a total
// after each level that has a heading and one at the end. It keeps references to the report and
// the arrangement, which must outlive it.
class Situation {
public:
    using ShowCards = void (*)(BasicReport&, const OrderedRow&);

    Situation(Report<page::Stored>& report, const Arrangement& arrangement, Pages pages, ShowCards show_cards)
        : report(report)
        , arrangement(arrangement)
        , pages(pages)
        , show_cards(show_cards)
    {
        // print_line picks its band by the same test, so that the columns stand under the right
        // header. Change both together.
        report.use_header(names_articles() ? page::SOHD : page::SOH2);
    }

    void print(Rows rows)
    {
        // An upper limit: print_lines takes one step for each line, and a line may join several
        // rows.
        report.phase(static_cast<std::int32_t>(rows.size()));
        for (const Rows section : split(rows, arrangement.section))
            arrangement.section == Same::everything ? print_lines(section) : print_section(section);
        // totalled() reads the first row, so it must not be called with none.
        if (!rows.empty())
            report.print(totalled(page::SOF2, rows));
    }

private:
    // True for sections by party, whose lines name articles. Sections by article, and prints
    // without sections, have lines that name the party.
    bool names_articles() const { return arrangement.section == Same::party; }

    // In the unit that all rows have, or else in pieces; the unit stands beside them. Boxes and hours add up
    // to nothing.
    Band<page::Stored> totalled(BandName<page::Stored> name, Rows rows)
    {
        using namespace page;
        auto band = report.band(name);
        // The sums below are added to what the band holds, so it has to start empty. Fields that a
        // caller then leaves unset stay blank.
        band.clear();
        const auto have_one = [&](std::string OrderedRow::*unit) {
            return std::ranges::all_of(
                rows, [&](const OrderedRow& row) { return row.*unit == rows.front().*unit; });
        };
        // Rows of 2 boxes and 3 boxes add up to 5 boxes. With 2 boxes of 12 and 5 single pieces of
        // the same article the units differ, so the sum is 24 + 5 = 29 in the article's own unit.
        const bool in_their_unit = have_one(&OrderedRow::unit);
        const bool adds_up = in_their_unit || have_one(&OrderedRow::unit_of_pieces);
        if (adds_up)
            band.set(unit, in_their_unit ? rows.front().unit : rows.front().unit_of_pieces);
        for (const OrderedRow& row : rows) {
            // Each row converts with its own content, so boxes of 12 and boxes of 6 can share a
            // total in pieces.
            const auto count = [&](const rules::RowQuantity& quantity) {
                return in_their_unit ? quantity.typed() : row.holds.pieces_in(quantity);
            };
            if (adds_up)
                band.add(ordered, count(row.holds.quantity))
                    .add(evaded, count(row.evaded))
                    .add(open, count(row.open));
            // Values are all in the company's currency, so they add up even where quantities
            // don't.
            band.add(evaded_value, row.evaded_value).add(open_value, row.open_value);
        }
        return band;
    }

    // Prints heading, lines and total of one party or article. The code comes from the first row,
    // which is enough because the section was split by it.
    void print_section(Rows rows)
    {
        const OrderedRow& first = rows.front();
        const std::string& code = names_articles() ? first.party : first.article;
        // The first section asks for a new page too.
        if (pages == Pages::one_each)
            report.new_page();
        show_cards(report, first);
        const std::string words = names_articles()
            ? party_in_words(code)
            : joined_words({code, find_record(DBMG::by_code(code))[DBMG::description]});
        report.print_heading(report.band(page::SOCF).set(page::heading, words), page::SOCD, page::SORO);
        arrangement.by_destination ? print_destinations(rows) : print_lines(rows);
        report.print(totalled(page::SOFO, rows).set(page::heading, "Totale " + code));
    }

    // Divides a customer's section once more. The rows must be sorted by destination, or the same
    // destination would appear several times.
    void print_destinations(Rows of_customer)
    {
        for (const Rows rows : split(of_customer, Same::destination)) {
            const std::string& code = rows.front().destination;
            // The groups are views into of_customer, so equal addresses mean the first group. It
            // stays on the page that print_section has just begun; each later one gets its own.
            if (pages == Pages::one_each && rows.data() != of_customer.data())
                report.new_page();
            report.show_card(DBCF::by_code(code));
            report.print_heading(
                report.band(page::SOCD)
                    .set(page::heading,
                        code.empty() ? "Senza destinazione" : "Destinazione " + party_in_words(code)),
                page::SORO);
            print_lines(rows);
            report.print(totalled(page::SOTD, rows).set(page::heading, "Totale destinazione " + code));
        }
    }

    void print_lines(Rows rows)
    {
        // The split works inside one section, so an article shared by two customers gives a line
        // under each.
        for (const Rows joined : split(rows, arrangement.line)) {
            if (report.step())
                print_line(joined);
        }
    }

    // The parts of a job share an article, and each says what it is: together they are what their card says.
    static std::string name_of(Rows rows)
    {
        const OrderedRow& first = rows.front();
        const bool are_alike = std::ranges::all_of(
            rows, [&](const OrderedRow& row) { return row.description == first.description; });
        return are_alike ? first.description
                         : std::string(find_record(DBMG::by_code(first.article))[DBMG::description]);
    }

    // A line of several rows names no order, unless it is an order's.
    void print_line(Rows rows)
    {
        using namespace page;
        // A line of several rows offers the cards of its first row, and of that row's order.
        const OrderedRow& first = rows.front();
        show_cards(report, first);
        auto line = totalled(names_articles() ? SORO : SOR2, rows);
        if (names_articles())
            line.set(article, first.article).set(description, name_of(rows));
        else
            line.set(party, first.party).set(name, find_record(DBCF::by_code(first.party))[DBCF::CFDE]);
        // When lines are by order the rows agree on it, so the first one can speak for all.
        if (rows.size() == 1 || arrangement.line == Same::order)
            line.set(order, first.order).set(number, first.number).set(date, first.date);
        // Rows due on different days leave the day blank, as no single one would be true.
        if (std::ranges::all_of(rows, [&](const OrderedRow& row) { return row.delivery == first.delivery; }))
            line.set(delivery, first.delivery);
        report.print(line);
    }

    Report<page::Stored>& report;
    const Arrangement& arrangement;
    const Pages pages;
    const ShowCards show_cards;
};

enum class Start { in_print_window, in_viewer };

// Runs one situation from start to finish. Side decides the tables and, with the kind of section,
// the names under which the report runs.
template <class Side>
void print(
    const Arrangement& arrangement, const RowSelection& wanted, Start start, Pages pages = Pages::run_on)
{
    struct Names {
        Code action, layout;
        const char* title;
    };
    // First index: 0 for customers' orders, 1 for those to suppliers. Second: 0 by party, 1 by
    // article. Purchases by article therefore take all[1][1], "Articoli ordinati ai fornitori".
    constexpr Names all[2][2] = {{{SIOR::Options::code, id("LISO"), "Situazione degli ordini clienti"},
                                     {SIAO::Options::code, id("LSAO"), "Articoli ordinati dai clienti"}},
        {{SIAQ::Options::code, id("LISA"), "Situazione degli ordini a fornitori"},
            {SIAA::Options::code, id("LSAA"), "Articoli ordinati ai fornitori"}}};
    const Names& names = all[Side::purchases][arrangement.section == Same::article];
    // The steps are the count of the whole row table, more than are walked when a range narrows
    // the scan.
    Report report(page::layout,
        {.steps = get_num_in_file(Side::Row::code),
            .action = names.action,
            .layout = names.layout,
            .to_viewer = start == Start::in_viewer});
    if (!report)
        return;
    report.set_title(names.title);
    report.set_selection(wanted.in_words());
    if (start == Start::in_viewer)
        report.say_when_empty("Nessun ordine da evadere.");
    // Situation works on views into this vector, so it has to stay unchanged from the sort until
    // print returns.
    std::vector<OrderedRow> rows = ordered_rows<Side>(wanted, arrangement.walk, report);
    sort(rows, arrangement);
    Situation(report, arrangement, pages, show_cards_of<Side>).print(rows);
    report.finish();
}

// Turns a panel's options into a selection. The agent isn't among them: list_cli_sitord adds it,
// since it depends on the arrangement.
template <class Options> RowSelection selection_of(const Options& wanted)
{
    RowSelection selection {.rows = static_cast<RowSelection::Rows>(wanted.rows),
        .numbers = wanted.numbers,
        .period = wanted.period,
        .conditions = wanted.conditions};
    // Decided at compile time by the type of options: those with a range of articles take that
    // alone, the others have parties, delivery days and the choice of uncounted rows.
    if constexpr (requires { wanted.articles; }) {
        selection.articles = wanted.articles;
    } else {
        selection.with_uncounted = wanted.with_uncounted;
        selection.parties = wanted.parties;
        selection.deliveries = wanted.deliveries;
    }
    return selection;
}

// Kinds count from 1, so kind 2 gives all[1]. The result refers into the table passed, which must
// outlive the print; both tables here are constants of the program.
const Arrangement& chosen(std::span<const Arrangement> all, auto kind)
{
    return all[static_cast<std::size_t>(kind) - 1];
}

// A range whose two ends are the same code.
Range<std::string> only(std::string_view code)
{
    return {std::string(code), std::string(code)};
}

}

void list_cli_sitord(const SIOR::Options& wanted)
{
    const Arrangement& arrangement = chosen(of_parties, wanted.kind);
    RowSelection selection = selection_of(wanted);
    // The two arrangements that regroup single rows look at the agent on the row; the other four
    // look at the one on the order.
    const bool by_rows_agent = arrangement.by_delivery || arrangement.by_destination;
    (by_rows_agent ? selection.agent_of_row : selection.agent_of_order) = wanted.agent;
    // By delivery day a customer may have many short sections, so there the choice of a page for
    // each is ignored.
    print<Selling>(arrangement, selection, Start::in_print_window,
        wanted.page_each && !arrangement.by_delivery ? Pages::one_each : Pages::run_on);
}

// Without an agent or a page for each supplier: the selection keeps its empty agents, and print()
// runs sections on.
void list_forn_sitord(const SIAQ::Options& wanted)
{
    print<Buying>(chosen(of_parties, wanted.kind), selection_of(wanted), Start::in_print_window);
}

void list_cli_sitart(const SIAO::Options& wanted)
{
    print<Selling>(chosen(of_articles, wanted.kind), selection_of(wanted), Start::in_print_window);
}

void list_forn_sitart(const SIAA::Options& wanted)
{
    print<Buying>(chosen(of_articles, wanted.kind), selection_of(wanted), Start::in_print_window);
}

// What isn't named keeps RowSelection's defaults: open rows that count as ordered, whatever their
// number or day.
void situazione_ord_from_form(std::string_view customer)
{
    print<Selling>(chosen(of_parties, SIOR::Kind::rows), {.parties = only(customer)}, Start::in_viewer);
}

void situazione_acq_from_form(std::string_view supplier)
{
    print<Buying>(chosen(of_parties, SIAQ::Kind::rows), {.parties = only(supplier)}, Start::in_viewer);
}

// The arrangements by article walk the index by article, so this range limits the rows read to
// those of one article.
void sit_ord_cli_from_form(std::string_view article)
{
    print<Selling>(chosen(of_articles, SIAO::Kind::rows), {.articles = only(article)}, Start::in_viewer);
}

void sit_ord_for_from_form(std::string_view article)
{
    print<Buying>(chosen(of_articles, SIAA::Kind::rows), {.articles = only(article)}, Start::in_viewer);
}

}
