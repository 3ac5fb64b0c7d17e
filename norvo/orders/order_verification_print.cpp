/*
 * Runs verifica_ordini behind a print and turns each difference it reports into one line. The
 * callbacks that run sets up share `section` and `section_differs`: lines go to REV1 until
 * articles_begin moves them to REV2, while a difference that names a movement goes to REV4 in
 * either section. A section in which nothing differed is closed with REV3 instead.
 */
#include "norvo/orders/order_verification_print.h"

#include "layouts/VERO.h"
#include "norvo/orders/order_verification.h"
#include "norvo/prints/report.h"
#include "norvo/session/records.h"
#include "rules/evasion.h"

namespace norvo {

using namespace layouts::VERO;

static std::pair<std::string_view, std::string_view> tag_and_note(const OrderDifference& difference)
{
    using enum OrderDifference::Kind;
    const bool buys = difference.purchases;
    switch (difference.kind) {
    case names_other_row:
        return {"RMRO", "Il movimento indica la riga di un altro articolo"};
    case evaded:
        return {buys ? "FOR " : "CLI ",
            buys ? "Il ricevuto non è quello dei movimenti" : "L'evaso non è quello dei movimenti"};
    case article_not_ordered:
        return {buys ? "MV F" : "MV C", "L'ordine non ha l'articolo del movimento"};
    case open:
        return {buys ? "FOR " : "CLI ",
            buys ? "In ordine non è ciò che resta da ricevere"
                 : "L'impegnato non è ciò che resta da evadere"};
    case open_without_orders:
        break;
    }
    return {buys ? "MG F" : "MG C",
        buys ? "In ordine, senza ordini a fornitori" : "Impegnato, senza ordini dei clienti"};
}

static void fill_line(Band<Stored> line, const OrderDifference& difference)
{
    const auto [short_name, words] = tag_and_note(difference);
    line.set(tag, short_name).set(note, words).set(article, difference.article);
    line.set(kept, difference.kept).set(found, difference.found);
    line.set(order, difference.order).set(order_row, difference.order_row);
    line.set(movement, difference.movement).set(movement_row, difference.movement_row);
}

Result OrderVerificationPanel::run(const Options& wanted)
{
    Report report(layout, {.steps = get_num_in_file(DBOR::code) + get_num_in_file(DBAQ::code)});
    if (!report)
        return database::code::cancelled;
    report.set_selection(wanted.corrects ? "Con correzione delle schede" : "Senza correzione delle schede");
    auto section = REV1;
    bool section_differs = false;
    // The exchange reads the flag and clears it for the next section in one step, so REV3 comes
    // only when no difference was printed since the section began.
    const auto end_section = [&] {
        if (!std::exchange(section_differs, false))
            report.print(REV3);
    };
    OrderVerification verification {.corrects = wanted.corrects};
    verification.goes_on = [&] { return report.step(); };
    verification.differs = [&](const OrderDifference& difference) {
        const auto line = difference.movement != 0 ? REV4 : section;
        fill_line(report.band(line), difference);
        report.print(line);
        section_differs = true;
    };
    // The orders' section must be closed before `section` changes and T2VO is printed, or its REV3
    // would stand under the articles' title.
    verification.articles_begin = [&] {
        end_section();
        section = REV2;
        report.print(T2VO);
        report.phase(2 * get_num_in_file(DBMG::code));
    };
    report.print(T1VO);
    const Result differences = verifica_ordini(verification);
    // The last section is closed only after a run that ended well. A run stopped from the report
    // is no error, so nothing is shown for it.
    if (differences.ok())
        end_section();
    else if (!report.stopped())
        report.fail(differences);
    report.finish();
    // The number of differences isn't passed on: a run that found some still answers 0.
    return differences.ok() ? 0 : database::code::cancelled;
}

}
