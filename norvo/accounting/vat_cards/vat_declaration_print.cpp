/*
 * Prints a stored VAT declaration in two forms: a periodic one on two pages, whose figures are
 * spaced to fall in the boxes, and an annual one with plain amounts. The prepare functions fill
 * bands of the report and print nothing; the print functions then put the bands out in the order
 * of the form, with a table of lines giving the rows in between. Both forms share the preparation
 * of the declarant, which fills the head and the foot. Filling has to come before printing, since
 * a band is printed with what it holds at that moment.
 */
#include "norvo/accounting/vat_cards/vat_declaration_print.h"

#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "layouts/DIVA.h"
#include "norvo/prints/report.h"
#include "norvo/session/alerts.h"
#include "rules/money.h"

namespace norvo {

using namespace layouts::DIVA;

// ---- Spaced texts, for forms with a box for each character: a blank comes before every one

static std::string string_2_IVAstring(std::string_view text)
{
    // Converted from UTF-8 first, so that each step of the loop is a whole character and a blank
    // never splits an accented letter. "AB1" becomes " A B 1", and an empty text stays empty.
    std::string with_blanks;
    for (const char character : from_utf8(trim_end(text)))
        with_blanks += {' ', character};
    return to_utf8(with_blanks);
}

static std::string fixed_2_IVAstring(const rules::Dec& figure)
{
    return string_2_IVAstring(figure.text());
}

static std::string num_2_IVAstring(std::int32_t number)
{
    return string_2_IVAstring(std::to_string(static_cast<std::int16_t>(number)));
}

static std::string date_2_IVAstring(DayNumber day)
{
    return string_2_IVAstring(date_text(day, date_form::full_year));
}

// ---- Lines and boxes

namespace {

using Declaration = Record<TBDP::Stored>;

struct Line {
    std::string_view words;
    TypedField<TBDP::Stored, rules::Dec> amount;
};

// Printed from top to bottom as they stand here. A line such as "IVA relativa" belongs to the one
// above it, so the two must stay together.
constexpr Line periodic_lines[] = {{"Operazioni attive", TBDP::DPoa},
    {"di cui cessioni intra UE", TBDP::DPau}, {"Operazioni passive", TBDP::DPpa},
    {"di cui acquisti intra UE", TBDP::DPpu}, {"Importazioni di oro e argento", TBDP::DPoi},
    {"IVA relativa", TBDP::DPov}, {"IVA esigibile", TBDP::DP24}, {"IVA detratta", TBDP::DP25},
    {"IVA a debito", TBDP::DP26}, {"IVA a credito", TBDP::DP27}, {"Variazioni a debito", TBDP::DP28},
    {"Variazioni a credito", TBDP::DP29}, {"IVA non versata", TBDP::DP30},
    {"IVA versata in eccesso", TBDP::DP31}, {"Debito del periodo precedente", TBDP::DP32},
    {"Credito del periodo precedente", TBDP::DP33}, {"Credito compensabile in detrazione", TBDP::DP34},
    {"IVA dovuta per il periodo", TBDP::DP35}, {"Credito del periodo", TBDP::DP36},
    {"Crediti speciali", TBDP::DP37}, {"Interessi", TBDP::DP38}, {"Acconto versato", TBDP::DP39},
    {"Importo da versare", TBDP::DP40}, {"Importo versato", TBDP::DP41}};

// The annual form keeps its capital goods where the periodic one has VAT unpaid and overpaid.
constexpr Line annual_lines[] = {{"Operazioni attive", TBDP::DPoa}, {"di cui non imponibili", TBDP::DPo1},
    {"di cui esenti", TBDP::DPo2}, {"di cui cessioni intra UE", TBDP::DPau},
    {"Operazioni passive", TBDP::DPpa}, {"di cui non imponibili", TBDP::DPp1}, {"di cui esenti", TBDP::DPp2},
    {"di cui acquisti intra UE", TBDP::DPpu}, {"Importazioni di oro e argento", TBDP::DPoi},
    {"IVA relativa", TBDP::DPov}, {"Importazioni di rottami", TBDP::DPri}, {"IVA relativa", TBDP::DPrv},
    {"Cessioni di beni strumentali", TBDP::DP30}, {"Acquisti di beni strumentali", TBDP::DP31},
    {"IVA esigibile", TBDP::DP24}, {"IVA detratta", TBDP::DP25}, {"IVA dovuta", TBDP::DP26},
    {"IVA a credito", TBDP::DP27}};

using DeclarationReport = Report<Stored>;

// What has no room in its boxes is shown as stars: cut, it would read as another figure.
void set_spaced(Band<Stored> band, const TypedField<Stored, std::string>& field, const std::string& text)
{
    // The room is counted in single characters, and each one of the text takes two with its blank.
    // A field of 10 holds five: six figures need 12 and give five stars.
    const std::size_t room = field.length;
    band.set(field, from_utf8(text).size() <= room ? text : string_2_IVAstring(std::string(room / 2, '*')));
}

void set_box(Band<Stored> band, const TypedField<Stored, std::string>& field, bool crossed)
{
    band.set(field, crossed ? "X" : "");
}

// A zero here means not filled in, and leaves the boxes empty.
std::string unless_zero(std::int32_t number)
{
    return number == 0 ? "" : num_2_IVAstring(number);
}

// Fills DICO and DII2, which the callers print where the form wants them.
void prepare_declarant(DeclarationReport& report, const Declaration& declared)
{
    using namespace TBDP;
    auto head = report.band(DICO);
    head.set(declarant, declared.blank(DPrs) ? declared[DPcg] + " " + declared[DPnm] : declared[DPrs]);
    set_spaced(head, tax_code, string_2_IVAstring(declared[DPcf]));
    set_spaced(head, vat_number, string_2_IVAstring(declared[DPpi]));

    const auto foot = report.band(DII2);
    // All the pairs in a list must have one type, so a field that needs other handling gets its
    // own call, as the two below have.
    for (const auto& [field, code] : {std::pair(signer, DPc2), std::pair(declaring_firm, DPcd),
             std::pair(intermediary, DPin), std::pair(tax_centre, DPca)})
        set_spaced(foot, field, string_2_IVAstring(declared[code]));
    set_spaced(foot, office, unless_zero(declared[DPtc]));
    set_spaced(foot, promised_on, declared.blank(DPdp) ? "" : date_2_IVAstring(declared[DPdp]));
    for (const auto& [field, answer] : {std::pair(is_signed, DPfi), std::pair(by_declarant, DPt1),
             std::pair(by_sender, DPt2), std::pair(promises, DPct), std::pair(sender_signed, DPf2)})
        set_box(foot, field, declared[answer]);
}

void prepare_diiv_for_print(DeclarationReport& report, const Declaration& declared)
{
    using namespace TBDP;
    prepare_declarant(report, declared);
    const auto period = report.band(DIIV);
    for (const auto& [field, number] :
        {std::pair(year, DPan), std::pair(month, DPme), std::pair(quarter, DPtr)})
        set_spaced(period, field, unless_zero(declared[number]));
    // One of the two currency boxes is crossed in each case: whatever isn't lire counts as euro.
    const bool lire = declared[DPv1] == static_cast<int>(rules::Currency::lire);
    set_box(period, in_lire, lire);
    set_box(period, in_euro, !lire);
    set_box(period, of_group, declared[DPgr]);
}

void prepare_coiv_for_print(DeclarationReport& report, const Declaration& declared)
{
    using namespace TBDP;
    prepare_declarant(report, declared);
    const auto period = report.band(COIV);
    set_spaced(period, year, unless_zero(declared[DPan]));
    set_spaced(period, activity, string_2_IVAstring(declared[DPat]));
    set_box(period, separate_books, declared[DPcs]);
    set_box(period, of_group, declared[DPgr]);
    set_box(period, exceptional, declared[DPev]);
}

}

// ---- The prints

bool print_periodic_declaration(const Declaration& declared)
{
    Report report(layout, {.steps = 3, .session = id("LIPE")});
    if (!report)
        return false;
    report.set_title("Dichiarazione IVA periodica");
    prepare_diiv_for_print(report, declared);
    report.print(DICO);
    report.print(DIIV);
    // One band serves for all the lines; both of its fields are set each time round, so nothing
    // stays from the line before.
    auto row = report.band(DIRO);
    for (const Line& line : periodic_lines) {
        // Brought to the decimals of the account before spacing, since the spaced text is no
        // longer a figure.
        set_spaced(
            row, spaced, fixed_2_IVAstring(declared[line.amount].at(rules::settings().account_decimals())));
        report.print(row.set(words, line.words));
    }
    // The second page repeats the head, whose band still holds the declarant.
    report.new_page();
    report.print(DICO);
    report.print(DII2);
    return report.finish();
}

void print_one_tbdp(std::int32_t number)
{
    const auto declared = find_record(TBDP::by_number(number));
    // The declaration is read before the report is opened, so a failure is told in a message and
    // no page begins.
    if (declared.failed())
        ignore(tell_failure(declared.result, "La dichiarazione non è stata stampata."), "it is told");
    else
        print_periodic_declaration(declared);
}

void print_one_tbdp2(std::int32_t number)
{
    Report report(layout, {.steps = 3, .session = id("COIV"), .layout = id("COMI")});
    if (!report)
        return;
    const auto declared = find_record(TBDP::by_number(number));
    // Here the report is already open, so it is the report that takes the failure.
    if (declared.failed())
        report.fail(declared.result);
    report.set_title("Comunicazione annuale dati IVA");
    prepare_coiv_for_print(report, declared);
    report.print(DICO);
    report.print(COIV);
    // These amounts go in as figures, not as spaced text, so set_spaced isn't needed.
    for (const Line& line : annual_lines)
        report.print(report.band(CORO)
                         .set(words, line.words)
                         .set(amount, round_euro_valuneuro(declared[line.amount])));
    report.print(DII2);
    report.finish();
}

}
