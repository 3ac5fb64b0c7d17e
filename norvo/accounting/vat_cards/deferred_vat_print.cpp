// What of the deferred VAT has fallen due, and what is outstanding: sales, then purchases.
#include "common/errors.h"
#include "common/lists.h"
#include "common/vat-cards.h"
#include "database/records.h"
#include "layouts/SIVD.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/vat_cards/deferred_vat.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/TBCC.h"
#include "rules/money.h"

namespace norvo {

namespace {

using namespace layouts::SIVD;
using Options = ::SIVD::Options;
using Document = RecordView<DBFD::Stored>;

// The constructor opens the report, and print() goes over the documents twice, for sales and then
// for purchases, which is why the steps are twice the documents on file. The options are held by
// reference and must outlive the object; the period is a copy.
class Situation {
public:
    Situation(const Options& wanted, const Range<DayNumber>& period)
        : wanted(wanted)
        , period(period)
        , report(layout, {.steps = 2 * get_num_in_file(DBFD::code)})
    {
    }
    void print();

private:
    bool is_of_a_year() const { return wanted.kind == ::SIVD::Kind::year; }
    // Expects a row that isn't later than the period, as print_document sees to. In a period from
    // 1 April to 30 June a row of 15 March goes to due_before and one of 10 May to due.
    const auto& column_of(RecordView<DBRD::Stored> row) const
    {
        return period.begins_after(row[DBRD::date]) ? due_before : due;
    }
    bool print_document(Document document, std::string_view heading);
    void print_side(bool purchases);

    const Options& wanted;
    const Range<DayNumber> period;
    decltype(Report(layout)) report;
};

// With the heading over it, if there is one. False when it is left out.
bool Situation::print_document(Document document, std::string_view heading)
{
    auto line = report.band(ROSI);
    line.clear();
    line.fill(document).set(name, account_state(document[DBFD::party]).name).set(rest, document[DBFD::vat]);
    std::vector<Record<DBRD::Stored>> collections;
    auto rows = scan(DBRD::by_document(document[DBFD::number]));
    // A row dated after the period is passed over, so its VAT stays in rest. With VAT of 220, of
    // which 100 fell due before the period and 50 within it, the line shows 100, 50 and 70.
    for (const auto& row : rows)
        if (!period.ends_before(row[DBRD::date])) {
            line.add(column_of(row), row[DBRD::vat]).add(rest, -row[DBRD::vat]);
            collections.push_back(row);
        }
    report.fail(rows.result());
    const bool is_open = rules::in_account_currency(line[rest]).sign() != 0;
    // An open document is printed in any case, also when its rest is negative. A settled one is
    // left out when only open ones are wanted, or when it is older than the period and nothing of
    // it fell due there.
    if (!is_open && (wanted.only_open || (period.begins_after(document[DBFD::date]) && line.blank(due))))
        return false;

    // Printed only now that the document is sure to appear, so a side without documents gets no
    // heading.
    if (!heading.empty())
        report.print_heading(report.band(RSSI).set(name, heading), ROSI);
    report.print(line);
    report.band(TOSI).add_up(line, FDIM, FDIV, due_before, due, rest);
    auto detail = report.band(RISI);
    for (const auto& row : wanted.collections ? collections : decltype(collections)()) {
        // column_of fills one of two columns, so without this the figure of the row before could
        // stay in the other.
        detail.clear();
        detail.set(name, find_record(TBCC::by_code(row[DBRD::reason]))[TBCC::description]);
        report.print(detail.set(day, row[DBRD::date]).set(column_of(row), row[DBRD::vat]));
    }
    return true;
}

void Situation::print_side(bool purchases)
{
    bool begun = false;
    report.band(TOSI).clear();
    // A year's print starts from day zero, to bring in documents of earlier years that are still
    // open or fell due in this one. Otherwise only documents dated within the period are read.
    auto documents = scan_range(DBFD::by_date, Range {is_of_a_year() ? DayNumber() : period.from, period.to});
    for (const auto& document : report.walk(documents))
        if ((document[DBFD::register_kind] == lrvt::purchases) == purchases
            && wanted.conditions.pass(document))
            begun |= print_document(document, begun ? "" : purchases ? "Acquisti" : "Vendite");
    if (begun)
        report.print(TOSI);
}

void Situation::print()
{
    if (!report)
        return;
    if (is_of_a_year())
        report.set_title(MGetString(text_id::DIRA));
    report.set_selection(Selection()
                             .add("Periodo", period)
                             .add("Solo con IVA da esigere", wanted.only_open)
                             .add(wanted.conditions));
    print_side(false);
    print_side(true);
    report.finish();
}

}

void list_situazione_iva_diff(const Options& wanted)
{
    Situation(wanted, wanted.dates).print();
}

void list_riep_anno_iva_diff(const Options& wanted)
{
    Situation(wanted, {Kt2ToDate(wanted.year, 1, 1), Kt2ToDate(wanted.year, 12, 31)}).print();
}

Result DeferredVatPanel::run(const Options& wanted)
{
    wanted.kind == ::SIVD::Kind::year ? list_riep_anno_iva_diff(wanted) : list_situazione_iva_diff(wanted);
    return 0;
}

void DeferredVatPanel::start()
{
    options.year = company_status()[SYST::vat_year];
}

void DeferredVatPanel::rules()
{
    enable(options.dates, options.kind == ::SIVD::Kind::situation);
    enable(options.year, options.kind == ::SIVD::Kind::year);
}

Refusal DeferredVatPanel::check()
{
    // The year is turned into a day and back: one that the calendar can't hold comes back
    // different and is refused.
    const bool exists = calendar_date(Kt2ToDate(options.year, 12, 31)).year == options.year;
    return exists ? Refusal {} : Refusal {refusal::wrong_period, options.year};
}

}
