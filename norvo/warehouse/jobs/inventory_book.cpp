/*
 * Compares the stock of the articles with what the inventory book has of its open year, prints the
 * differences, and on request records what is lacking. OpenYear reads both sides of the comparison
 * for the print, the recording and the search for articles that differ. A run prints first,
 * outside a transaction, and keeps what it printed as BookEntry values; record_all then reads the
 * stock again inside one and refuses if it has moved. The years come from the company status,
 * where inventory_years finds them and store_inventory_years puts them back.
 */
#include "norvo/warehouse/jobs/inventory_book.h"

#include "common/inventory.h"
#include "common/meanwhile.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/UTIN.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "norvo/warehouse/unpriced_loads.h"
#include "rules/stock_value.h"

namespace norvo {

using namespace rules;
using YearFigures = Record<DBIN::Year::Stored>;

static int year_number_in_view()
{
    return calendar_date(settings().year().end).year;
}

InventoryYears inventory_years()
{
    const auto status = fresh_status();
    const int first = status[SYST::first_inventory_year];
    const int last = status[SYST::last_inventory_year];
    const FiscalYear& earliest
        = status[SYST::previous_year_open] ? settings().previous_year : settings().this_year;
    // The open year follows the last one stored but can't lie before the earliest year still open:
    // with 2018 and 2020 stored and 2022 the earliest, it is 2022, and the answer is 2018 to 2021.
    // An unused book, with zeros stored and 2022 the earliest, answers 2022 to 2021.
    const int open = std::max({first, last + 1, calendar_date(earliest.end).year});
    return {first != 0 ? first : open, open - 1};
}

Result store_inventory_years(const InventoryYears& years)
{
    Record<SYST::Stored> status;
    if (const Result read = ZRTUpdate_Local_Systatus(status); !read.ok())
        return read;
    status.set(SYST::first_inventory_year, years.first).set(SYST::last_inventory_year, years.last);
    return ZRTWrite_Systatus(status);
}

bool inventory_is_closed()
{
    // With 2021 as the last year, 2021 and those before it are closed, and 2022 is not.
    return inventory_years().last >= year_number_in_view();
}

// Goods that enter the book with nothing but their initial stock have no earlier year to take a cost from.
static YearFigures figures_of(StockView stock, bool is_new_in_book)
{
    namespace Year = DBIN::Year;
    using namespace DBMG::Stock;
    YearFigures year;
    year.set(Year::loaded, stock[purchased] + stock[loaded])
        .set(Year::unloaded, stock[sold] + stock[unloaded]);
    year.set(Year::left, giacenza(stock)).set(Year::last_cost, stock[last_cost]);
    year.set(Year::average_cost, PrezzoMedio(stock, {.other_loads = true}));
    // The two costs are looked at one by one, so one that the figures above have already given
    // stays.
    for (const auto& cost : {Year::average_cost, Year::last_cost})
        if (is_new_in_book && year.blank(cost))
            year.set(cost, average_cost(stock));
    return year;
}

static Record<DBIN::Opening::Stored> opening_of(StockView stock)
{
    Record<DBIN::Opening::Stored> opening;
    opening.set(DBIN::Opening::quantity, stock[DBMG::Stock::initial]);
    return opening.set(DBIN::Opening::value, stock[DBMG::Stock::initial_value]);
}

namespace {

// What the print showed of an article, kept so that the recording can tell whether it still holds.
struct BookEntry {
    std::string article;
    std::string description;
    std::string category;
    YearFigures figures;
    Record<DBIN::Opening::Stored> opening;
};

}

// A year that has its quantity already stays as it is.
static Result record(const BookEntry& entry, int slot)
{
    auto card = find_record(DBIN::by_code(entry.article));
    if (card.failed())
        return card.result;
    auto year = card[DBIN::years[slot]];
    if (!year.blank(DBIN::Year::left))
        return 0;
    // The calculated figures carry no reserved cost, so the one in the card is set aside before
    // they replace the year.
    const LireEuro reserved = year[DBIN::Year::reserved_cost];
    year.assign(entry.figures);
    year.set(DBIN::Year::reserved_cost, reserved);
    card[DBIN::openings[slot]].assign(entry.opening);
    // A new card needs its article, description and category as well; one that exists keeps those
    // it has.
    if (card)
        return store_record(card);
    card.set(DBIN::article, entry.article).set(DBIN::description, entry.description);
    return add_card(card.set(DBIN::category, entry.category));
}

namespace {

// What the company has of an article in the book's open year, also while one works in the next, and what the
// book says of it.
class OpenYear {
public:
    explicit OpenYear(const InventoryYears& years)
        : slot(years.open_slot())
    {
        // The previous year counts while it is open and the book hasn't gone past it: if it ends
        // in 2022, a book open on 2022 works on it, and one open on 2023 works on the current
        // year. The change is made to a copy of the settings.
        settings.works_on_previous_year = company_status()[SYST::previous_year_open]
            && years.open() <= calendar_date(settings.previous_year.end).year;
    }

    Result read(const Filed<DBMG::Stored>& article)
    {
        // One object serves a whole scan, so nothing of the article before may remain when this
        // one returns early.
        stock.clear();
        figures = {};
        const auto card = find_record(DBIN::by_code(article[DBMG::MGCD]));
        if (card.failed())
            return card.result;
        recorded.assign(card[DBIN::years[slot]]);  // also of what is kept in stock no more
        if (!is_normal_article(article) || !article[DBMG::kept_in_stock])
            return 0;
        // In the first slot there is no earlier year to look at, and slot - 1 would be -1.
        const bool is_new_in_book = slot == 0 || card[DBIN::years[slot - 1]].blank(DBIN::Year::left);
        const UsedSettings used(settings);
        const Result read = now.read_everywhere(article.id, stock);
        figures = figures_of(stock, is_new_in_book);
        return read;
    }
    const FiscalYear& days() const { return settings.year(); }
    // A purchase that got its price since leaves as many pieces, at another cost.
    bool is_in_book() const
    {
        namespace Year = DBIN::Year;
        // Without a quantity left the cost isn't compared. 5 pieces at 10 against 5 at 12 differ;
        // none against none agree.
        return figures[Year::left] == recorded[Year::left]
            && (figures.blank(Year::left) || figures[Year::average_cost] == recorded[Year::average_cost]);
    }

    const int slot;
    Stock stock;
    YearFigures figures;
    YearFigures recorded;

private:
    Settings settings = rules::settings();
    StockAtDate now {0};
};

}

static Result record_all(const std::vector<BookEntry>& entries, const InventoryYears& years)
{
    Transaction transaction;
    // Another user may have moved the book on to another year since the print.
    if (inventory_years().last != years.last)
        return refusal::inventory_year_closed;
    OpenYear now(years);
    for (const BookEntry& entry : entries) {
        const auto article = find_record(DBMG::by_code(entry.article));
        if (const Result read = article.failed() ? article.result : now.read(article); !read.ok())
            return read;
        // One article that differs from its printed figures stops the whole recording; as nothing
        // is committed, the entries already written go too.
        if (now.figures != entry.figures)
            return refusal::printed_data_changed;
        if (const Result written = record(entry, years.open_slot()); !written.ok())
            return written;
    }
    // The last year goes in as the one before the open year, so the recording doesn't close it.
    const Result noted = store_inventory_years(years);
    return noted.ok() ? transaction.commit() : noted;
}

// Answers what the book lacks, after a print that is whole.
static std::vector<BookEntry> list_utin(const InventoryYears& years)
{
    using namespace layouts::UTIN;
    Report report(layout, {.steps = get_num_in_file(DBMG::code)});
    if (!report)
        return {};
    report.set_selection(Selection().add("Anno " + std::to_string(years.open())).add("Tutti i magazzini"));
    report.say_when_empty("Il libro inventario " + std::to_string(years.open()) + " è già aggiornato.");
    OpenYear year(years);
    std::vector<BookEntry> lacking;
    bool any_differs = false;
    auto line = report.band(ROUI);
    auto articles = scan(DBMG::by_code());
    for (const auto& article : report.walk(articles)) {
        report.fail(year.read(article));
        if (year.is_in_book())
            continue;
        // A quantity already in the book is marked and left alone: 8 there against 10 now gets the
        // asterisks, while 10 now against none goes into lacking.
        const bool differs = year.recorded[DBIN::Year::left].sign() != 0;
        line.fill(article)
            .set(on_hand, year.figures[DBIN::Year::left])
            .set(in_book, year.recorded[DBIN::Year::left])
            .set(cost, year.figures[DBIN::Year::average_cost])
            .set(book_cost, year.recorded[DBIN::Year::average_cost]);
        report.print(line.set(mark, differs ? "**" : ""));
        any_differs |= differs;
        if (!differs)
            lacking.push_back({article[DBMG::MGCD], article[DBMG::description], article[DBMG::category],
                year.figures, opening_of(year.stock)});
    }
    if (any_differs)
        report.print(FOUI);
    // A print that didn't finish answers an empty list, as if nothing lacked, and so nothing is
    // recorded.
    return report.finish() ? lacking : std::vector<BookEntry>();
}

Result find_articles_unlike_book(SomeCodes& unlike)
{
    PleaseWait wait("Confronto delle giacenze con il libro inventario", get_num_in_file(DBMG::code));
    OpenYear year(inventory_years());
    auto articles = scan(DBMG::by_code());
    for (const auto& article : articles) {
        wait.step();
        if (const Result read = year.read(article); !read.ok())
            return read;
        if (!year.is_in_book())
            unlike.add(article[DBMG::MGCD]);
    }
    return articles.result();
}

Result find_unpriced_loads_of_open_year(std::vector<std::string>& loads)
{
    const FiscalYear days = OpenYear(inventory_years()).days();
    return find_unpriced_loads(days.start, days.end, loads);
}

// The book keeps their cost.
static bool agrees_with_unpriced_loads()
{
    std::vector<std::string> unpriced;
    const Result read = find_unpriced_loads_of_open_year(unpriced);
    // A failure to read counts as a no; with no unpriced loads, nothing is asked.
    return tell_failure(read, MGetString(text_id::UTNO)).ok()
        && (unpriced.empty()
            || work_is_agreed(MGetString(text_id::UTZE, {first_lines(unpriced)}), "&Registra"));
}

Result InventoryBookPanel::run(const Options& wanted)
{
    if (const Result made = tell_failure(make_room_in_inventory_book(), MGetString(text_id::UTNO));
        !made.ok())
        return made;
    const InventoryYears years = inventory_years();
    const std::vector<BookEntry> lacking = list_utin(years);
    if (wanted.kind != UTIN::Kind::record || lacking.empty())
        return 0;
    if (!agrees_with_unpriced_loads()
        || !tell_failure(record_all(lacking, years), MGetString(text_id::UTNO)).ok())
        return database::code::cancelled;
    say_outcome("Articoli registrati nel libro inventario: " + std::to_string(lacking.size()) + ", anno "
        + std::to_string(years.open()) + ".");
    return 0;
}

Refusal InventoryBookPanel::check()
{
    // A closed year can still be printed.
    const bool is_too_late = options.kind == UTIN::Kind::record && inventory_is_closed();
    return {is_too_late ? refusal::inventory_year_closed : 0, options.kind};
}

}
