/*
 * Prints the VAT totals of the current VAT year, and of the next if asked, with a subtotal for
 * each run of rows and a larger total above it. print_tbpi walks the records in the order of the
 * chosen key and gives each row to two Total objects. A total is printed when the name of its
 * group changes, so the rows of a group must follow each other.
 */
#include "norvo/tables/vat_totals_print.h"

#include "database/records.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/message_box.h"
#include "layouts/TBPI.h"
#include "norvo/prints/report.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/TBPI.h"

namespace norvo {

namespace {

using namespace layouts::TBPI;

// The rows that follow each other with the same name.
class Total {
public:
    explicit Total(Report<Stored>& report)
        : report(report)
    {
    }

    void add(const Band<Stored>& row, const std::string& its_name)
    {
        name = its_name;
        for (const auto& amount : {PIim, PIiv, PIin, PIue, PIua, PIfc, PIdi, PIrc, PIra, PIdc, PIsi, PIsv})
            sums.add(amount, row[amount]);
    }

    // Call it before add: it closes the old group when the next row has another name. Before the
    // first row the name is empty, so nothing is printed.
    void print_unless_named(const std::string& next)
    {
        if (name.empty() || name == next)
            return;
        // The name is moved into the label and left empty, so a second call prints nothing until a
        // row is added.
        report.band(FOPI).copy(sums.set(label, std::exchange(name, {})));
        report.print(FOPI);
        sums.clear();
    }

private:
    Report<Stored>& report;
    Record<Stored> sums;
    std::string name;
};

void print_tbpi(Report<Stored>& report, int year, const VatTotalsChoice& choice)
{
    auto row = report.band(ROPI);
    Total subtotal(report);
    Total grand_total(report);
    auto all = scan(KeyValue<TBPI::Stored> {choice.key, {}});
    for (const auto& totals : report.walk(all)) {
        // A settlement of 0 marks amounts not yet settled. The choice takes one sort or the other,
        // never both.
        if (totals[TBPI::year] != year || (totals[TBPI::settlement] == 0) != choice.unsettled)
            continue;
        row.fill(totals);
        const std::string settlement = std::to_string(row[PInl]);
        // With key 1 a part is a register and a rate, and the whole is the register. Otherwise a
        // part is a settlement and a register, and the whole is the settlement.
        const std::string group = choice.key == 1 ? "Registro " + row[PIRI] : "Liquidazione " + settlement;
        const std::string part
            = group + (choice.key == 1 ? ", aliquota " + row[PIAI] : ", registro " + row[PIRI]);
        const std::string whole = "Totale " + std::to_string(year) + " · " + group;
        // The smaller total is closed first, so that it stands above the one that includes it.
        subtotal.print_unless_named(part);
        grand_total.print_unless_named(whole);
        if (!choice.totals_only)
            report.print(row);
        subtotal.add(row, part);
        grand_total.add(row, whole);
    }
    // No row follows to close the last groups; an empty name differs from theirs and does it.
    subtotal.print_unless_named({});
    grand_total.print_unless_named({});
}

}

void print_vat_totals(VatTotalsChoice choice)
{
    Report report(
        layouts::TBPI::layout, {.steps = get_num_in_file(TBPI::code) * (choice.with_next_year ? 2 : 1)});
    if (!report)
        return;
    // Holding the command key can turn this on, but never off.
    choice.unsettled |= (platform::held_modifiers() & platform::modifier::command) != 0;
    report.set_selection(choice.unsettled ? "Importi non ancora liquidati" : "Importi liquidati");
    const int year = company_status()[SYST::vat_year];
    report.say_when_empty("Nell'anno IVA in corso, il " + std::to_string(year) + ", non ci sono importi "
        + (choice.unsettled ? "da liquidare." : "liquidati."));
    print_tbpi(report, year, choice);
    // The second call has totals of its own, so the two years aren't added together.
    if (choice.with_next_year)
        print_tbpi(report, year + 1, choice);
    report.finish();
}

void ask_and_print_vat_totals(int key)
{
    const auto says_yes = [](Code question) {
        // Anything but a pressed No counts as yes.
        return message_box::show(message_box::yes_no, MGetString(question)) != message_box::pressed_no;
    };
    const bool totals_only = says_yes(id("PRsi"));
    print_vat_totals({key, totals_only, !says_yes(id("PRai"))});
}

}
