/*
 * Builds the prints of the payees' fees, each by filling the bands of a layout through a report
 * and closing it with finish. The list and the certificates print while they walk the file, so
 * they count on the order of the scan to keep a month or a payee together. The return first
 * gathers its fees in a map, then prints from it twice, for persons and for the others. The
 * voucher reads no fees and prints the totals it is handed. Bands keep their values between calls
 * for the same report, which makes running sums possible and resets necessary.
 */
#include "norvo/accounting/fees/fee_prints.h"

#include "database/records.h"
#include "layouts/CERT.h"
#include "layouts/LIPM.h"
#include "layouts/PEQD.h"
#include "layouts/VEPE.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/records.h"
#include "records/DBPE.h"
#include "records/TBQC.h"
#include "rules/amount_in_words.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace norvo {

using rules::LireEuro;
using rules::sum;

// Compared with QCqu of a reason; a reason with another value belongs to neither kind.
static constexpr int first_kind_of_reason = 1;
static constexpr int second_kind_of_reason = 2;

std::int32_t vat_year_in_progress()
{
    return fresh_status()[SYST::vat_year];
}

// On a day of 2003 this gives 2002 if the file has a record of that year, and otherwise the VAT
// year in progress.
std::int32_t year_to_certify()
{
    const int last = calendar_date(today()).year - 1;
    return has_record(DBPM::by_year(last)) ? last : vat_year_in_progress();
}

// The one that was withheld, whatever the table says by now: also on fees of earlier versions, and where a
// person has typed the tax. That is rounded to cents, so only one decimal of the rate is certain.
static rules::Dec rate_of(const Fee& fee)
{
    // For instance 20 % of 166.67 is 33.334, stored as 33.33, and that comes back as 19.998 %.
    // Both amounts are taken in the account currency, so that the division doesn't mix two.
    const LireEuro withheld = fee[DBPM::withholding], taxable = fee[DBPM::taxable];
    return rules::exact_incidence(rules::in_account_currency(withheld), rules::in_account_currency(taxable))
        .at(1);
}

// Expenses count as exempt in the list and on the certificates; the return shows the two amounts
// apart.
static LireEuro exempt_part_of(const Fee& fee)
{
    return sum(fee[DBPM::not_taxable], fee[DBPM::expenses]);
}

// Only the tax is taken off here. The certificates subtract the contributions borne by the payee
// from this result.
static LireEuro net_of(const Fee& fee)
{
    return sum(total_of(fee), -fee[DBPM::withholding]);
}

// A reason that isn't in the table passes.
template <class Reasons> static bool has_wanted_reason(const Fee& fee, Reasons wanted)
{
    // Each choice shuts out just the opposite kind, so a reason of neither kind passes both. It is
    // a template because the certificates and the return have each their own Reasons type.
    const int kind = find_record(TBQC::by_code(fee[DBPM::reason]))[TBQC::QCqu];
    return !(wanted == Reasons::first_kind && kind == second_kind_of_reason)
        && !(wanted == Reasons::second_kind && kind == first_kind_of_reason);
}

// Of a person, surname and name.
static std::string name_of_firm()
{
    // A person whose surname is blank gets the firm's description instead.
    const auto firm = company_record();
    return firm[TBUT::UTPF] && !firm.blank(TBUT::UTCG) ? firm[TBUT::UTCG] + " " + firm[TBUT::UTNM]
                                                       : firm[TBUT::UTDE];
}

// ---- The list

static bool check_versamenti(LIPM::Remitted wanted, std::int32_t remittance)
{
    // Compares two truths: with "due" wanted and a remittance of 0 both sides are false, hence
    // equal, and the fee is listed.
    return wanted == LIPM::Remitted::all || (wanted == LIPM::Remitted::done) == (remittance != 0);
}

// Year 0 lets all years through. The filter on what was remitted counts only in the list of
// remittances, whatever the options hold for the other kind.
static bool is_listed(const Fee& fee, const LIPM::Options& wanted)
{
    return !is_remittance(fee) && (wanted.year == 0 || fee[DBPM::reference_year] == wanted.year)
        && wanted.dates.holds(fee[DBPM::document_date]) && wanted.payees.holds(fee[DBPM::payee])
        && (wanted.kind == LIPM::Kind::fees || check_versamenti(wanted.remitted, fee[DBPM::remittance]));
}

// The text is both the heading of a group and its key: a new text starts a new group. So the
// payee's code stands in it to part two payees of the same name, and the year to part the same
// month of two years.
static std::string group_of(const Fee& fee, LIPM::Order order)
{
    if (order == LIPM::Order::payee)
        return fee[DBPM::payee] + " " + payee_name(fee[DBPM::payee]);
    const DayNumber date = fee[DBPM::document_date];
    return date ? month_in_words(calendar_date(date).month, year_of(date)) : "senza data";
}

static std::string form_code_of(const Fee& fee)
{
    // A reason found with any kind but the first gives "D1"; one that isn't in the table gives no
    // code.
    const auto reason = find_record(TBQC::by_code(fee[DBPM::reason]));
    return !reason ? "" : reason[TBQC::QCqu] == first_kind_of_reason ? " D" : "D1";
}

static Selection selection_of(const LIPM::Options& wanted)
{
    // The filter is named in the heading under the same condition as is_listed applies it, so keep
    // the two in step.
    const bool filters = wanted.kind == LIPM::Kind::remittances;
    return Selection()
        .add("Anno " + std::to_string(wanted.year), wanted.year != 0)
        .add("Documenti", wanted.dates)
        .add("Percipiente", wanted.payees)
        .add("Ritenute versate", filters && wanted.remitted == LIPM::Remitted::done)
        .add("Ritenute da versare", filters && wanted.remitted == LIPM::Remitted::due);
}

// Fees past the upper limits don't end the walk, they are skipped by is_listed like the others
// left out.
void list_compaterzi(const LIPM::Options& wanted)
{
    using namespace layouts::LIPM;
    const bool with_remittances = wanted.kind == ::LIPM::Kind::remittances;
    Report report(layout,
        {.steps = get_num_in_file(DBPM::code),
            .action = ::LIPM::Options::code,
            .layout = with_remittances ? id("LIP2") : 0});
    if (!report)
        return;
    report.set_selection(selection_of(wanted));
    auto row = report.band(RCOM);
    auto group = report.band(RCO2);
    auto all = report.band(FCOM);
    // The scan must follow the order that group_of uses: a group is closed as soon as its text
    // changes, and in another order its totals would come out in pieces.
    auto fees = wanted.order == ::LIPM::Order::date ? scan_from(DBPM::by_date(wanted.dates.from))
                                                    : scan_from(DBPM::by_payee(wanted.payees.from));
    for (const auto& fee : report.walk(fees)) {
        if (!is_listed(fee, wanted))
            continue;
        // The band itself remembers the current group. At the first fee no group is finished yet,
        // hence the test on has_printed; after that the old totals must be printed before clear
        // wipes them.
        if (const std::string now = group_of(fee, wanted.order); now != group[group_name]) {
            if (report.has_printed())
                report.print(group);
            group.clear();
            group.set(group_name, now);
        }
        // The line number goes up from its last value and isn't reset with the group, so it counts
        // the fees through the whole list.
        row.fill(fee).set(line, row[line] + 1).set(name, payee_name(fee[DBPM::payee]));
        row.set(form_code, form_code_of(fee)).set(total, total_of(fee)).set(exempt, exempt_part_of(fee));
        report.print(row.set(rate, rate_of(fee)).set(net, net_of(fee)));
        // The rate is left out, since rates can't be added.
        group.add_up(row, total, exempt, taxable, withholding, net);
        all.add_up(row, total, exempt, taxable, withholding, net);
        // The remittance is printed below each of its fees, so one that covers three listed fees
        // appears three times.
        if (const auto paid = find_record(DBPM::by_number(fee[DBPM::remittance]));
            with_remittances && is_remittance(paid))
            report.print(report.band(RVC2).fill(paid));
    }
    // No later fee closes the last group, so it is printed here; a list without rows gets no
    // totals.
    if (report.has_printed()) {
        report.print(group);
        report.print(all);
    }
    report.finish();
}

// ---- Certificates

static void print_certificate(
    decltype(Report(layouts::CERT::layout))& report, const std::vector<Fee>& fees, int of_year)
{
    using namespace layouts::CERT;
    // Values of PETC on the payee's card. The 3 must stay equal to the one that the card sets for
    // reasons with a pension.
    constexpr int for_agents = 2;
    constexpr int for_contributions = 3;
    // The list must hold at least one fee and only fees of one payee, because the first speaks for
    // all.
    const auto payee = find_record(DBPE::by_code(fees.front()[DBPM::payee]));
    const int kind = payee[DBPE::PETC];
    // Header, body and footer are chosen together; any other type, also an unset one, takes the
    // ordinary three.
    const auto [header, body, footer] = kind == for_agents ? std::tuple(HCEN, RCEN, FCEN)
        : kind == for_contributions                        ? std::tuple(HCIN, RCIN, FCIN)
                                                           : std::tuple(HCER, RCER, FCER);
    report.new_page();
    report.use_header(header);
    report.band(header).fill(payee).set(PECD, fees.front()[DBPM::payee]);
    // A card with PENO filled in is greeted as a person's even where the flag isn't set.
    const bool is_person = payee[DBPE::PEPF] || !payee.blank(DBPE::PENO);
    report.band(header).set(greeting, is_person ? "GENTILE" : "SPETTABILE");
    report.band(header).set(certified_year, of_year ? "Anno " + std::to_string(of_year) : "");
    auto row = report.band(body).set(line, 0);
    auto sums = report.band(footer);
    // The footer band serves all certificates of the same type, so without this the second payee's
    // sums would start from the first one's. The line number is set back to 0 for the same reason.
    for (const auto& field :
        {total, exempt, taxable, withholding, enasarco, inps_of_payee, inail_of_payee, net})
        sums.set(field, {});
    for (const Fee& fee : fees) {
        // What the payee bears besides the tax depends on the type of certificate. With a total of
        // 1000, a tax of 200, INPS 40 and INAIL 10, type 3 shows a net of 750 and the ordinary one
        // 800.
        const LireEuro borne = kind == for_agents ? fee[DBPM::enasarco]
            : kind == for_contributions           ? sum(fee[DBPM::inps_of_payee], fee[DBPM::inail_of_payee])
                                                  : LireEuro();
        row.fill(fee).set(line, row[line] + 1).set(total, total_of(fee)).set(exempt, exempt_part_of(fee));
        report.print(row.set(rate, rate_of(fee)).set(net, sum(net_of(fee), -borne)));
        sums.add_up(row, total, exempt, taxable, withholding, enasarco, inps_of_payee, inail_of_payee, net);
    }
    report.print(sums);
}

// The first fee with a wanted reason begins a payee's certificate; all his later ones of the year follow it.
void list_certific(const PECE::Options& wanted)
{
    Report report(
        layouts::CERT::layout, {.steps = get_num_in_file(DBPM::code), .action = PECE::Options::code});
    if (!report)
        return;
    // Holds the fees of one payee at a time; empty means that no certificate has begun.
    std::vector<Fee> certified;
    const auto close_certificate = [&] {
        // The exchange empties the list while it hands the fees over, so the next payee starts
        // afresh and a call with nothing gathered prints nothing.
        if (!certified.empty())
            print_certificate(report, std::exchange(certified, {}), wanted.year);
    };
    auto fees = scan_from(DBPM::by_payee(wanted.payees.from));
    for (const auto& fee : report.walk(fees)) {
        // The scan goes by payee, so the first one past the range ends the work.
        if (wanted.payees.ends_before(fee[DBPM::payee]))
            break;
        if (is_remittance(fee) || (wanted.year != 0 && fee[DBPM::year] != wanted.year))
            continue;
        // This must come before the test below: a list still filled with the former payee's fees
        // would let in the new one's without looking at the reason.
        if (!certified.empty() && certified.front()[DBPM::payee] != fee[DBPM::payee])
            close_certificate();
        if (!certified.empty() || has_wanted_reason(fee, wanted.reasons))
            certified.push_back(fee);
    }
    // The last payee has no successor to close his certificate.
    close_certificate();
    report.finish();
}

// ---- The sections of the return

namespace {

using ReturnReport = decltype(Report(layouts::PEQD::layout));
using SectionBand = decltype(std::declval<ReturnReport>().band(layouts::PEQD::RQDD));
// By payee, then by section and rate
using Sections = std::map<std::string, std::map<std::pair<int, std::string>, std::vector<Fee>>>;

// The amounts that are cut for print and carried into the part's totals. One that print_section
// adds to its line but that is missing here would reach neither.
constexpr std::array section_amounts
    = {layouts::PEQD::total, layouts::PEQD::expenses, layouts::PEQD::not_taxable, layouts::PEQD::taxable,
        layouts::PEQD::withholding, layouts::PEQD::inps_of_payee, layouts::PEQD::net};

}

// Lire are cut to whole thousands, 1,234,999 becoming 1,234, and euros stay as they are. The band
// itself is changed, so anything that needs the exact amounts has to read them before.
static SectionBand& trunc_all_val(SectionBand& band)
{
    for (const auto& field : section_amounts)
        band.set(field, {band[field].lire.over(1000, 0, Rounding::cut), band[field].euro});
    return band;
}

// Needs at least one fee. All of them share section and rate code, and the first gives the printed
// rate.
static void print_section(ReturnReport& report, int number, const std::vector<Fee>& fees)
{
    using namespace layouts::PEQD;
    auto line = report.band(RQDD);
    line.clear();
    for (const Fee& fee : fees) {
        line.add(total, total_of(fee))
            .add(expenses, fee[DBPM::expenses])
            .add(not_taxable, fee[DBPM::not_taxable]);
        line.add(taxable, fee[DBPM::taxable]).add(withholding, fee[DBPM::withholding]);
        line.add(inps_of_payee, fee[DBPM::inps_of_payee]).add(net, net_of(fee));
    }
    // The totals take the exact amounts, before the line is cut. Two lines of 1,600 lire print as
    // 1 each, and their total as 3.
    for (const auto& field : section_amounts)
        report.band(FQDD).add_up(line, field);
    report.print(trunc_all_val(line).set(section, number).set(rate, rate_of(fees.front())));
}

// A payee of whom the card doesn't say whether he is a person stands in both parts.
static void print_part(
    ReturnReport& report, const Sections& sections, std::string_view title, bool of_persons)
{
    using namespace layouts::PEQD;
    report.new_page();
    report.band(HQDR).set(part, title);
    // Both parts use this same band; uncleared, the second would go on from the sums of the first.
    auto sums = report.band(FQDD);
    sums.clear();
    bool has_any = false;
    for (const auto& [code, lines] : sections) {
        const auto payee = find_record(DBPE::by_code(code));
        if (of_persons ? payee.denies(DBPE::PEPF) : payee[DBPE::PEPF])
            continue;
        // Keeps the payee's heading from being parted from his first section by a page break.
        report.keep_together(RQD2, RQDD);
        report.print(
            report.band(RQD2).fill(payee).set(PECD, code).set(abroad, payee[DBPE::PENR] ? "X " : ""));
        for (const auto& [key, fees] : lines)
            print_section(report, key.first, fees);
        has_any = true;
    }
    if (has_any)
        report.print(trunc_all_val(sums));
}

// The fees are gathered before anything is printed, because the scan goes by year and not by
// payee, and because both parts draw on them.
void list_quadri(const PEQD::Options& wanted)
{
    constexpr int last_section = 6;
    ReturnReport report(layouts::PEQD::layout, {.steps = get_num_in_file(DBPM::code)});
    if (!report)
        return;
    report.set_selection(Selection()
                             .add(name_of_firm())
                             .add("Anno " + std::to_string(wanted.year))
                             .add(wanted.reasons == PEQD::Reasons::first_kind ? "Quadro SC" : "Quadro SF")
                             .add("Importi in migliaia di lire", !report.in_euro()));
    report.say_when_empty("Nessun compenso dell'anno e del quadro ha già la ritenuta versata.");
    Sections sections;
    auto fees = scan(DBPM::by_year(wanted.year));
    for (const auto& fee : report.walk(fees)) {
        // A fee with tax withheld enters once it has a remittance, one without as soon as it is
        // paid.
        if (is_remittance(fee) || fee.blank(DBPM::year)
            || (is_withheld_from(fee) ? fee.blank(DBPM::remittance) : fee.blank(DBPM::paid_on))
            || !has_wanted_reason(fee, wanted.reasons))
            continue;
        // Section numbers outside 0 to 6 fall to 0, so a 7 or a -1 joins the fees without a
        // section.
        const int section
            = fee[DBPM::section] >= 0 && fee[DBPM::section] <= last_section ? fee[DBPM::section] : 0;
        sections[fee[DBPM::payee]][{section, fee[DBPM::rate_code]}].push_back(fee);
    }
    print_part(report, sections, "Persone fisiche", true);
    print_part(report, sections, "Altri percipienti", false);
    report.finish();
}

// ---- The voucher

Result versamento_from_form(RecordView<DBPM::Stored> remittance, std::span<const TributeTotal> tributes)
{
    using namespace layouts::VEPE;
    Report report(layout, {.session = id("VEFF")});
    if (!report)
        return database::code::cancelled;
    report.band(HVER).fill(remittance).set(firm, name_of_firm());
    auto row = report.band(RVER);
    for (const TributeTotal& tribute : tributes) {
        row.set(tribute_code, tribute.code).set(withheld, tribute.amount).set(interest, tribute.interest);
        report.print(row.set(total, tribute.total));
    }
    // Summed once, so that the figures and the words below tell the same amount; the words follow
    // the currency of the report.
    const LireEuro due = total_of(tributes);
    report.print(
        report.band(FVER)
            .set(total, due)
            .set(in_words,
                amount_in_words(due, report.in_euro() ? rules::Currency::euro : rules::Currency::lire)));
    report.finish();
    return 0;
}

}
