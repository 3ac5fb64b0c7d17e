/*
 * Prints a balance sheet and, where a path is given, writes the same statement as an XBRL
 * instance. The panel presets and checks the options, and its run() asks for the file name and
 * passes it to list_bilcee(). That function checks the file's place, prints, and writes the file
 * from the statement that the print hands back.
 */
#include "norvo/exchange/balance_sheet_filing.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/year-books.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/platform/desktop.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/xbrl.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/year_question.h"
#include "records/TBXE.h"

namespace norvo {

static Result write_instance(const FinancialStatement& statement, OutFile& file)
{
    // Tested before the first write, so a bad element leaves nothing to commit; the person is told
    // the code of the line.
    if (const rules::SheetLine* line = line_with_bad_element(statement)) {
        say_outcome(formatted(MGetString(text_id::XEBN), line->code));
        return database::code::cancelled;
    }
    file.write(xbrl_instance(statement, company_record()));
    const Result written = file.commit();
    if (written.ok())
        say_outcome(formatted(MGetString(text_id::XEOK), file.path()));
    return written;
}

Result list_bilcee(const STCE::Options& wanted, const std::string& xbrl_path)
{
    if (!balance_sheet_can_be_made(wanted))
        return database::code::cancelled;
    OutFile file(xbrl_path);
    // An unusable place is found before the print is made, not after it.
    if (const Result placed = xbrl_path.empty() ? Result() : file.check_place(); !placed.ok())
        return placed;
    const auto statement = print_balance_sheet(wanted);
    if (!statement)
        return database::code::cancelled;
    return xbrl_path.empty() ? Result() : write_instance(*statement, file);
}

void BalanceSheetPanel::start()
{
    constexpr std::string_view usual_result = "85.05";
    // Preselected only where the table has this code; otherwise the option keeps its value.
    if (has_record(TBXE::by_code(usual_result)))
        options.result = usual_result;
}

void BalanceSheetPanel::rules()
{
    enable(options.date, options.basis == STCE::Basis::to_date);
    enable(options.skips_zero, options.kind == STCE::Kind::with_accounts);
    enable(options.balances_result, !options.exact);
    enable(options.result, !options.exact && options.balances_result);
}

Refusal BalanceSheetPanel::check()
{
    // The year counts only for a sheet up to a date; on another basis its result is ignored.
    if (const Result year = check_year(options.date); options.basis == STCE::Basis::to_date && !year.ok())
        return {year, options.date};
    // The register knows a firm by nothing else.
    const bool is_nameless = options.xbrl && company_record().blank(TBUT::UTcf);
    return {is_nameless ? refusal::company_tax_code_missing : 0, options.xbrl};
}

// Who cancels the file's dialog gets the print alone.
Result BalanceSheetPanel::run(const Options& wanted)
{
    if (!wanted.xbrl)
        return list_bilcee(wanted);
    // list_bilcee() asks this again; here it keeps the file dialog from opening for a sheet that
    // can't be made.
    if (!balance_sheet_can_be_made(wanted))
        return database::code::cancelled;
    const auto path
        = platform::ask_save_file("Nomina il file da generare", {"XBRL File", {".xbrl"}}, "istanza_.xbrl");
    return list_bilcee(wanted, path.value_or(""));
}

}
