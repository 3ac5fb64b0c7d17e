/*
 * Prints the framework agreements in one of two orders. The panel's rules keep the options in step
 * with the kind that is chosen, and run hands them to one of two reports. One walks the agreements
 * and reads the rows of each by its head; the other walks the rows by article and looks up the
 * head of each row. Both put the head through is_wanted, so that period, range and conditions
 * count alike in the two.
 */
#include "norvo/sales/prices/agreement_prints.h"

#include "database/records.h"
#include "layouts/ANAR.h"
#include "layouts/LIAC.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBRQ.h"

namespace norvo {

namespace {

using Options = ::LIAC::Options;
using ::LIAC::Kind;

bool is_wanted(const Options& wanted, RecordView<DBAC::Stored> head)
{
    const DayNumber end = head[DBAC::ACal];  // 0: it goes on
    // Two spans overlap unless one is over before the other begins. For a period of 1 to 31 March,
    // an agreement from 20 March with no end passes, and one from 1 April doesn't.
    const bool overlaps
        = !wanted.period.ends_before(head[DBAC::ACda]) && (end == 0 || !wanted.period.begins_after(end));
    return overlaps && wanted.agreements.holds(head[DBAC::ACCD]) && wanted.conditions.pass(head);
}

std::string name_of(const std::string& party)
{
    return party.empty() ? "" : party + " " + find_record(DBCF::by_code(party))[DBCF::CFDE];
}

// The articles are named only for the kind that looks at them; the list of agreements takes no
// notice of that range.
Selection selection_of(const Options& wanted)
{
    return Selection()
        .add(range_in_words("Accordi", wanted.agreements))
        .add(period_in_words(wanted.period))
        .add(range_in_words("Articoli", wanted.articles), wanted.kind == Kind::articles)
        .add(wanted.conditions);
}

void print_rows(Report<layouts::LIAC::Stored>& report, std::int32_t agreement)
{
    using namespace layouts::LIAC;
    auto rows = scan(DBRQ::by_head(agreement));
    for (const auto& row : rows) {
        auto line = report.band(RORQ).fill(find_record(DBMG::by_code(row[DBRQ::article]))).fill(row);
        line.set(agreed, row[DBRQ::quantity]).set(bought_at, row[DBRQ::purchase_price]);
        report.print(line.set(sold_at, row[DBRQ::sale_price]));
    }
    report.fail(rows.result());
}

void lista_accordiquadro(const Options& wanted)
{
    using namespace layouts::LIAC;
    Report report(layout, {.steps = get_num_in_file(DBAC::code)});
    if (!report)
        return;
    report.use_header(wanted.with_rows ? H2AC : HDXQ);
    report.set_selection(selection_of(wanted));
    auto heads = scan_range(DBAC::by_code, wanted.agreements);
    for (const auto& head : report.walk(heads)) {
        if (!is_wanted(wanted, head))
            continue;
        // After the test, so that an agreement that is left out doesn't leave an empty page.
        if (!wanted.continuous)
            report.new_page();
        auto line = report.band(wanted.with_rows ? TIAC : ROXQ).fill(head);
        line.set(customer, name_of(head[DBAC::ACcl])).set(supplier, name_of(head[DBAC::ACfo]));
        if (wanted.with_rows) {
            report.print_heading(line, RORQ);
            print_rows(report, head[DBAC::ACNI]);
        } else {
            report.print(line);
        }
    }
    report.finish();
}

// An article that is gone has no heading: its rows say their own code.
void analisi_per_articoli(const Options& wanted)
{
    using namespace layouts::ANAR;
    Report report(layout, {.steps = get_num_in_file(DBRQ::code)});
    if (!report)
        return;
    report.set_selection(selection_of(wanted));
    // The code under whose heading the rows stand. They come by article, so rows of A, A, B print
    // a heading at the first A and at B.
    std::string headed;
    auto rows = scan_range(DBRQ::by_article, wanted.articles);
    for (const auto& row : report.walk(rows)) {
        const auto head = record_by_id<DBAC::Stored>(row[DBRQ::head]);
        const auto article = find_record(DBMG::by_code(row[DBRQ::article]));
        // A row whose head can't be found is left out before is_wanted reads the head.
        if (!head || !is_wanted(wanted, head) || !wanted.conditions.pass(article))
            continue;
        if (!article) {
            report.end_groups();
        } else if (std::exchange(headed, row[DBRQ::article]) != row[DBRQ::article]) {
            if (!wanted.continuous)
                report.new_page();
            report.print_heading(report.band(ROAA).fill(article).fill(row), ROA2);
        }
        auto line = report.band(ROA2).fill(head).fill(row).set(customer, name_of(head[DBAC::ACcl]));
        line.set(agreed, row[DBRQ::quantity]).set(bought_at, row[DBRQ::purchase_price]);
        report.print(line.set(sold_at, row[DBRQ::sale_price]));
    }
    report.finish();
}

}

void AgreementsPanel::rules()
{
    // A new start makes a range of one article; the end can be widened after it.
    if (changed(options.articles.from))
        options.articles.to = options.articles.from;
    enable(options.articles, options.kind == Kind::articles);
    enable(options.with_rows, options.kind == Kind::agreements);
    // The articles' conditions are asked only where analisi_per_articoli tests them.
    ask_conditions_of(options.kind == Kind::articles ? std::vector<Code> {DBAC::code, DBMG::code}
                                                     : std::vector<Code> {DBAC::code});
}

Result AgreementsPanel::run(const Options& wanted)
{
    wanted.kind == Kind::agreements ? lista_accordiquadro(wanted) : analisi_per_articoli(wanted);
    return 0;
}

}
