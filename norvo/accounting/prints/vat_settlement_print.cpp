/*
 * Lays out the page of a settlement from figures that were worked out before. The periodic and the
 * annual print each build a SettlementPage and share its print_period, which goes through the
 * registers by VAT code and then through the steps to the period's debit or credit. Each then adds
 * its own lines down to the closing amount. Little is calculated here beyond register totals and a
 * few sums of figures; the names of the codes and the VAT of invoices entered later are looked up
 * while printing.
 */
#include "norvo/accounting/prints/vat_settlement_print.h"

#include "common/lists.h"
#include "norvo/accounting/prints/statutory.h"
#include "records/TBAI.h"
#include "rules/money.h"

namespace norvo {

using namespace layouts::LIQI;
using rules::Dec;
using rules::in_account_currency;

namespace {

// Keeps references into the settlement, which must therefore outlive the page.
class SettlementPage {
public:
    SettlementPage(SettlementReport& report, const Settlement& settlement)
        : report(report)
        , rows(settlement.rows)
        , figures(settlement.figures)
        , activity(settlement.activity)
    {
    }

    void print_period();  // the registers, and what they give together

    void line(std::string_view text, const Dec& value) { print(VOLQ, text, value); }
    void line_if_any(std::string_view text, const Dec& value)
    {
        // Only an exact zero drops the line; a negative amount is printed.
        if (value.sign() != 0)
            line(text, value);
    }
    void print(SettlementReport::Name band, std::string_view text, const Dec& value = {})
    {
        report.print(report.band(band).set(words, text).set(amount, value));
    }

private:
    void print_register(const VatRegister& book);

    SettlementReport& report;
    const std::vector<VatProgressive>& rows;
    const SettlementFigures& figures;
    const std::string& activity;
};

}

void SettlementPage::print_register(const VatRegister& book)
{
    const auto is_its
        = [&](const VatProgressive& row) { return row[TBPI::vat_register] == book[TBRV::RVCD]; };
    // A register without rows gets neither heading nor total.
    if (std::ranges::none_of(rows, is_its))
        return;
    // Heading, one row and total are asked for together, so that a heading is not left alone at
    // the foot of a page.
    report.keep_together(RGLQ, ROLQ, TOLQ);
    print(RGLQ, "Registro " + register_name(book));
    auto shown = report.band(ROLQ);
    auto total = report.band(TOLQ);
    // The band is summed into row by row, so it has to start from nothing.
    total.clear();
    for (const VatProgressive& row : rows) {
        if (!is_its(row))
            continue;
        shown.set(vat_code, row[TBPI::vat_code])
            .set(name, find_record(TBAI::by_code(row[TBPI::vat_code]))[TBAI::AIDE])
            .set(taxable, in_account_currency(row[TBPI::taxable]))
            .set(vat, in_account_currency(row[TBPI::vat]))
            .set(undeductible, in_account_currency(row[TBPI::undeductible]))
            .set(split_vat, in_account_currency(row[TBPI::split_vat]));
        report.print(shown);
        // Adds the amounts as converted for the row, so the total agrees with the figures printed
        // above it.
        total.add_up(shown, taxable, vat, undeductible, split_vat);
    }
    report.print(total.set(name, "Totale " + book[TBRV::RVCD]));
}

void SettlementPage::print_period()
{
    // Purchase registers go last; the stable partition keeps the given order within both groups.
    auto books = vat_registers();
    std::ranges::stable_partition(
        books, [](const auto& book) { return book[TBRV::kind] != lrvt::purchases; });
    for (const VatRegister& book : books)
        print_register(book);

    const Dec sold = figures[TBLQ::sales_deferred] + figures[TBLQ::cash_sales_deferred];
    const Dec bought = figures[TBLQ::purchases_deferred] + figures[TBLQ::cash_purchases_deferred];
    report.keep_together(SELQ, VOLQ, VOLQ, SULQ);
    print(SELQ, "Liquidazione");
    // The same sum is asked for at two days. For March the first starts from 31 March and gives
    // what was entered later but counts already; the second starts from the last day of February
    // and gives what was entered in March but was counted in February.
    line_if_any(
        "IVA di fatture registrate il mese dopo, compresa", vat_entered_after(figures[TBLQ::to], activity));
    line_if_any("IVA di fatture già liquidate il mese prima, esclusa",
        vat_entered_after(figures[TBLQ::from] - 1, activity));
    line_if_any("IVA in scissione dei pagamenti, non dovuta", figures[TBLQ::split_vat]);
    line_if_any("IVA sulle vendite non ancora esigibile", sold);
    line_if_any("IVA su vendite divenuta esigibile",
        figures[TBLQ::sales_collected] + figures[TBLQ::cash_sales_collected]);
    line_if_any("IVA sugli acquisti non ancora detraibile", bought);
    line_if_any("IVA su acquisti divenuta detraibile",
        figures[TBLQ::purchases_collected] + figures[TBLQ::cash_purchases_collected]);
    line("IVA esigibile", figures[TBLQ::owed]);
    line("IVA detratta", figures[TBLQ::deducted]);
    // Whether the credit field is blank decides, not a sign: a period that comes to nothing with
    // that field blank shows a debit of zero.
    if (figures.blank(TBLQ::credit))
        print(SULQ, "IVA a debito", figures[TBLQ::debit]);
    else
        print(SULQ, "IVA a credito", figures[TBLQ::credit]);
}

void print_settlement(SettlementReport& report, const Settlement& settlement)
{
    const SettlementFigures& figures = settlement.figures;
    SettlementPage page(report, settlement);
    page.print_period();
    page.line_if_any("Debito del periodo precedente", figures[TBLQ::previous_debit]);
    page.line_if_any("Credito del periodo precedente", figures[TBLQ::previous_credit]);
    page.line_if_any("Credito dell'anno precedente usato", figures[TBLQ::credit_used]);
    page.line_if_any("Acconto versato", figures[TBLQ::advance]);
    page.line_if_any("Interessi trimestrali", figures[TBLQ::interest]);
    // One of three closings. Carrying 150 prints a credit of 150, carrying -12 prints a debt of 12
    // with its sign turned, and carrying 0 prints what is to be paid, which may itself be zero.
    const Dec carried = carried_forward(figures);
    if (carried.sign() > 0)
        page.print(ESLQ, "Credito da riportare", carried);
    else if (carried.sign() < 0)
        page.print(ESLQ, "Debito da riportare, sotto il minimo", -carried);
    else
        page.print(ESLQ, "IVA da versare", figures[TBLQ::to_pay]);
    // What is left after both uses: 1000 less 300 and 200 shows 500, and a credit used up shows no
    // line.
    page.line_if_any("Credito dell'anno precedente ancora da usare",
        figures[TBLQ::IDCT] - figures[TBLQ::IUCL] - figures[TBLQ::IUCT]);
}

void print_annual_settlement(SettlementReport& report, const AnnualSettlement& year)
{
    // The whole year is held as one Settlement, so it goes through the same page as a single
    // period.
    SettlementPage page(report, year.whole);
    page.print_period();
    page.line_if_any("IVA dei periodi già liquidati altrove", year.settled_elsewhere);
    page.line("Versamenti periodici e acconto, senza interessi", year.paid);
    page.line_if_any("Credito riportato all'inizio", year.brought_in);
    page.line_if_any("Credito dell'anno precedente usato", year.credit_used);
    // A balance of -250 prints as a credit of 250; zero counts as a balance to pay.
    page.print(ESLQ, year.balance().sign() < 0 ? "Credito dell'anno" : "Saldo da versare",
        year.balance().absolute());
    page.line_if_any("Credito dell'anno precedente ancora da usare", year.credit_left);
}

}
