/*
 * Prints one VAT declaration, found by its number, as a periodic or an annual form. Both go
 * through print_declaration, which prints the declarant's head, one row for each entry of a table
 * of lines, and the foot. The forms differ in title, table and the function that each amount
 * passes through before it is shown. The foot is filled together with the head but printed last,
 * so print_declarant must run before the foot is printed.
 */
#include "norvo/tables/vat_declaration_print.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "layouts/DIVA.h"
#include "norvo/prints/report.h"
#include "records/TBDP.h"

namespace norvo {

using namespace layouts::DIVA;

namespace {

using Declaration = Record<TBDP::Stored>;

// One printed row: its words and the field of the declaration that holds the amount. The order in
// a table is the order on paper.
struct Line {
    std::string_view words;
    TypedField<TBDP::Stored, rules::Dec> amount;
};

// The same field may have other words in the annual list: DP26 is "IVA a debito" here and "IVA
// dovuta" there.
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

void print_declarant(Report<Stored>& report, const Declaration& declared)
{
    const auto box = [&](const auto& answer) { return declared[answer] ? "X" : ""; };
    auto head = report.band(DIIV);
    // fill takes what the record has as it is; the calls of set then add what must be put together
    // or spaced out.
    head.fill(declared);
    // A declarant without DPrs is shown by DPcg and DPnm, with a space between them.
    head.set(declarant,
        declared.blank(TBDP::DPrs) ? declared[TBDP::DPcg] + " " + declared[TBDP::DPnm]
                                   : declared[TBDP::DPrs]);
    head.set(tax_code, string_2_IVAstring(declared[TBDP::DPcf]));
    head.set(vat_number, string_2_IVAstring(declared[TBDP::DPpi]));
    head.set(of_group, box(TBDP::DPgr))
        .set(separate_books, box(TBDP::DPcs))
        .set(exceptional, box(TBDP::DPev));
    report.print(head);

    // Only filled here: print_declaration prints this band by its code after the rows.
    auto foot = report.band(DII2);
    foot.fill(declared);
    foot.set(tax_code, string_2_IVAstring(declared[TBDP::DPc2]));
    foot.set(intermediary, string_2_IVAstring(declared[TBDP::DPin]));
    foot.set(is_signed, box(TBDP::DPfi)).set(by_declarant, box(TBDP::DPt1)).set(by_sender, box(TBDP::DPt2));
    foot.set(sender_signed, box(TBDP::DPf2));
}

// shown is a plain function pointer, so a lambda passed for it can't capture anything.
void print_declaration(std::int32_t number, std::string_view title, std::span<const Line> lines,
    rules::Dec (*shown)(const rules::Dec&))
{
    Report report(layout, {.steps = 3});
    if (!report)
        return;
    const auto declared = find_record(TBDP::by_number(number));
    // The result of the search goes to the report before any field of the record is used.
    report.fail(declared.result);
    report.set_title(title);
    print_declarant(report, declared);
    for (const Line& line : lines)
        report.print(report.band(DIRO).set(words, line.words).set(amount, shown(declared[line.amount])));
    report.print(DII2);
    report.finish();
}

}

// Puts a space before each character, so that they fall into the boxes of a form: "IT12" becomes "
// I T 1 2". Trailing blanks are cut first, and an empty text stays empty. The text leaves UTF-8
// for the loop, since a space inside a character of several bytes would break it.
std::string string_2_IVAstring(std::string_view text)
{
    std::string spaced;
    for (const char character : from_utf8(trim_end(text)))
        spaced += {' ', character};
    return to_utf8(spaced);
}

void print_one_tbdp(std::int32_t number)
{
    // The periodic form shows amounts to the cent, so they pass unchanged.
    print_declaration(
        number, "Dichiarazione IVA periodica", periodic_lines, [](const rules::Dec& exact) { return exact; });
}

void print_one_tbdp2(std::int32_t number)
{
    // Here each amount passes through round_euro_valuneuro on its way to the paper; the record
    // isn't changed.
    print_declaration(number, "Comunicazione annuale dati IVA", annual_lines, round_euro_valuneuro);
}

}
