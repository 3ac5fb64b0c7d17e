/*
 * Lists what the stock of the inventory book's open year is worth by one of four valuations and,
 * if asked, closes that year afterwards. ClosingStockPanel::run first makes room in the book, then
 * prints. While the cards are read for the print they go into a Fingerprint, and the closing reads
 * them again in its transaction and goes on only if the two agree. The print and the questions to
 * the person come before that transaction, so a change made meanwhile ends in a refusal, not in a
 * closing that differs from the paper.
 */
#include "norvo/warehouse/jobs/closing_stock.h"

#include "common/errors-warehouse.h"
#include "common/inventory.h"
#include "common/meanwhile.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/LIRF.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fingerprint.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "rules/money.h"

#include <optional>

namespace norvo {

using namespace rules;

namespace {

// The pointer to a member lets one loop print and add up whichever value was chosen.
struct Valuation {
    Code name;
    LireEuro YearValue::*value;
    bool shows_all_years;
};

// In the order of the panel's choice.
constexpr Valuation valuations[] = {
    {text_id::RFLF, &YearValue::lifo, true},
    {text_id::RFFF, &YearValue::fifo, true},
    {text_id::RFPM, &YearValue::at_average_cost, false},
    {text_id::RFUC, &YearValue::at_last_cost, false},
};

enum class Valued { not_whole, nothing, below_lifo, well };

}

// Prints one line for each element of values. The slot counts years from first_year: with 2015 as
// first year, slot 3 is printed as 2018.
static void print_years(Report<layouts::LIRF::Stored>& report, RecordView<DBIN::Stored> card,
    std::span<const YearValue> values, const Valuation& valuation, int first_year)
{
    using namespace layouts::LIRF;
    for (const YearValue& worth : values) {
        const auto figures = card[DBIN::years[worth.slot]];
        // LIFO and FIFO have no unit cost of their own here: their lines show the average cost
        // stored on the card for that year.
        const LireEuro unit_cost = valuation.value == &YearValue::at_last_cost ? worth.last_cost
            : valuation.value == &YearValue::at_average_cost                   ? worth.average_cost
                                                             : figures[DBIN::Year::average_cost];
        // Comparing addresses finds the first line only because worth is a reference into the
        // span; a copy would make each line an ROR2.
        auto line = report.band(&worth == &values.front() ? RORF : ROR2);
        line.fill(card).set(year, std::to_string(first_year + worth.slot));
        line.set(loaded, figures[DBIN::Year::loaded]).set(unloaded, figures[DBIN::Year::unloaded]);
        line.set(unit_value, unit_cost);
        report.print(line.set(left, figures[DBIN::Year::left]).set(value, worth.*valuation.value));
    }
}

static Valued list_rimf(const RIMF::Options& wanted, Fingerprint& book)
{
    using namespace layouts::LIRF;
    Report report(layout, {.steps = get_num_in_file(DBIN::code), .action = RIMF::Options::code});
    if (!report)
        return Valued::not_whole;
    // The panel counts its choices from 1: method 1 takes valuations[0], the LIFO one.
    const Valuation& valuation = valuations[static_cast<int>(wanted.method) - 1];
    const InventoryYears years = inventory_years();
    report.set_selection(
        Selection().add("Anno " + std::to_string(years.open())).add(MGetString(valuation.name)));

    LireEuro total;
    LireEuro lifo_total;
    auto cards = scan(DBIN::by_code());
    for (const auto& card : report.walk(cards)) {
        // Added before cards without values are skipped, because close_printed_book adds them too:
        // otherwise the two fingerprints would differ with no change in the data.
        book.add(card);
        const std::vector<YearValue> values = value_years(card, years.open_slot());
        if (values.empty())
            continue;
        // The cost valuations print only the last element, and last(1) needs at least one, which
        // the check above ensures.
        print_years(report, card, std::span(values).last(valuation.shows_all_years ? values.size() : 1),
            valuation, years.first);
        // Only the last element counts in the totals. An article with LIFO lines worth 100 and 250
        // adds 250, not 350.
        total = sum(total, values.back().*valuation.value);
        lifo_total = sum(lifo_total, values.back().lifo);
    }

    // Both totals are compared in the account currency, and equal ones are not below. With LIFO
    // chosen they are the same sum, so this is false.
    const bool is_below = in_account_currency(total).compare(in_account_currency(lifo_total)) < 0;
    const bool is_empty = !report.has_printed();
    // Without a closing an empty list ends here with no foot. With one, the foot is printed even
    // so, as the record of an empty year.
    if (is_empty && !wanted.closes && !report.stopped())
        return Valued::nothing;
    auto foot = report.band(FORF);
    foot.set(year, std::to_string(years.open())).set(value, total);
    foot.set(note, is_below ? MGetString(text_id::FORF) : "");
    if (!is_empty || wanted.closes)
        report.print(foot);
    // The order of the cases matters: a print that didn't finish is not_whole whatever its totals
    // say, and that keeps the year from being closed.
    return !report.finish() ? Valued::not_whole
        : is_empty          ? Valued::nothing
        : is_below          ? Valued::below_lifo
                            : Valued::well;
}

static Result close_printed_book(const Fingerprint& printed, DayNumber date)
{
    Transaction transaction;
    Fingerprint now;
    // Read after the transaction has begun and by the same index as the print, so that the
    // comparison comes right before fineanno works on the data.
    if (const Result read = now.add_all(scan(DBIN::by_code())); !read.ok())
        return read;
    if (now != printed)
        return refusal::printed_data_changed;
    const Result movements = fineanno(date);
    // A commit that fails replaces the result. Otherwise fineanno's own goes back, because its
    // code is the number of movements that close_year tells.
    const Result closed = movements.ok() ? transaction.commit() : movements;
    return closed.ok() ? movements : closed;
}

static std::string book_is_empty()
{
    return MGetString(text_id::RFem, {std::to_string(inventory_years().open())});
}

static Result tell_why_nothing_is_printed()
{
    SomeCodes unlike;
    const Result read = find_articles_unlike_book(unlike);
    if (unlike.empty())
        say_nothing_found();
    else
        say_outcome(book_is_empty());
    return read;
}

// What the person may want to mend first.
static Result doubts_about_book(bool is_empty, std::string& doubts)
{
    SomeCodes unlike;
    if (const Result read = find_articles_unlike_book(unlike); !read.ok())
        return read;
    const std::string sentence
        = unlike.sentence("Giacenza o costo medio non sono quelli del libro inventario per gli articoli");
    // With an empty print the one doubt is that the book is empty while articles have stock or
    // costs; unpriced loads aren't looked for.
    if (is_empty && !sentence.empty()) {
        doubts = book_is_empty() + "\n\n";
        return 0;
    }
    std::vector<std::string> unpriced;
    if (const Result read = find_unpriced_loads_of_open_year(unpriced); !read.ok())
        return read;
    // Here the sentence opens the text instead of following another one, so its first character is
    // dropped.
    if (!sentence.empty())
        doubts = sentence.substr(1) + ' ' + MGetString(text_id::RFLI) + "\n\n";
    if (!unpriced.empty())
        doubts += MGetString(text_id::RFze, {first_lines(unpriced)}) + "\n\n";
    return 0;
}

static Result close_year(const Fingerprint& printed, bool is_empty, DayNumber date)
{
    // Starts without a value, which differs even from an empty text: the question is asked at
    // least once, also when there are no doubts.
    std::optional<std::string> accepted;
    for (;;) {  // a colleague may move goods while the question stands
        std::string doubts;
        if (const Result read = doubts_about_book(is_empty, doubts); !read.ok())
            return read;
        // The doubts are gathered again after each yes. If they read the same as those accepted,
        // the closing goes on; if an article was added meanwhile, the question comes back with the
        // new text.
        if (accepted == doubts)
            break;
        if (!work_is_agreed(doubts + MGetString(text_id::RFCH), "C&hiudi l'inventario"))
            return 0;
        accepted = doubts;
    }
    const Result movements
        = tell_failure(close_printed_book(printed, date), "Nessuna rimanenza è stata riportata.");
    if (!movements.ok())
        return database::code::cancelled;
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "no deposit gets its stock twice");
    set_calculation_settings();
    say_outcome("L'inventario è chiuso. Movimenti di riporto: " + std::to_string(movements.code) + ".\n\n"
        + MGetString(text_id::RFPN));
    return 0;
}

Result ClosingStockPanel::run(const Options& wanted)
{
    if (const Result made = tell_failure(make_room_in_inventory_book(), MGetString(text_id::UTNO));
        !made.ok())
        return made;
    // An obstacle stops only the closing: it is told before the print, and run ends after it.
    const std::int32_t obstacle = wanted.closes ? carry_over_obstacle(wanted.date) : 0;
    if (obstacle != 0)
        say_outcome(failure_in_words(obstacle) + " La stampa prosegue senza la chiusura.");
    Fingerprint book;
    const Valued valued = list_rimf(wanted, book);
    if (valued == Valued::nothing && !wanted.closes)
        return tell_why_nothing_is_printed();
    if (valued == Valued::below_lifo) {  // without a closing, too: the journal gets this value next
        say_outcome(MGetString(text_id::FORF) + " " + failure_in_words(refusal::closing_impossible));
        return 0;
    }
    // A print that was stopped or failed can't be closed, since the person hasn't got the whole
    // list.
    if (!wanted.closes || obstacle != 0 || valued == Valued::not_whole)
        return 0;
    return close_year(book, valued == Valued::nothing, wanted.date);
}

void ClosingStockPanel::start()
{
    const FiscalYear& year = settings().year();
    const bool is_last_years = inventory_years().open() < calendar_date(year.end).year;
    // With a fiscal year that ends on 31 December 2024 and the book open on 2023, the day proposed
    // is the start of that fiscal year; with the book open on 2024 it is 1 January 2025.
    const auto next_year = is_last_years ? year.start : static_cast<DayNumber>(year.end + 1);
    options.date = std::max(next_year, company_status()[SYST::movements_final_to]);  // January's may be final
}

void ClosingStockPanel::rules()
{
    // Set again whenever the rules run, so the panel shows the book's open year whatever the
    // option held before.
    options.year = inventory_years().open();
    enable(options.date, options.closes);
}

}
