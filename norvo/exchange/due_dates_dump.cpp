/*
 * Adds up per customer what is overdue and what is still to come, and writes one line for each
 * into a text file with tabs. The sums are complete before the first line is written, and a failed
 * scan ends the run without a commit. The panel runs the same and tells the outcome.
 */
#include "norvo/exchange/due_dates_dump.h"

#include "common/exchange.h"
#include "kt4/base/text.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/accounting/prints/due_list.h"
#include "norvo/accounting/prints/dues_on_account.h"
#include "norvo/exchange/out_file.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"

#include <map>

namespace norvo {

namespace {

struct Debt {
    rules::Dec overdue;
    rules::Dec coming;
};

}

// A due date of today already counts as overdue. Money paid on account is taken off the instalment
// it belongs to, by its place in the item. The result is read after the loop, as it tells whether
// the scan got to its end.
static Result sum_debts(std::map<std::string, Debt>& by_customer)
{
    PleaseWait wait("Stampo su disco lo scadenzario...", get_num_in_file(DBPA::code));
    auto items = scan(DBPA::by_document.beginning("C"));
    PartyBills bills;
    DuesOnAccount on_account(money_on_account({"C", "C"}));
    for (const auto& item : items) {
        wait.step();
        const std::vector<ItemDue> dues = dues_to_party(item, bills);
        for (std::size_t place = 0; place < dues.size(); ++place) {
            Debt& debt = by_customer[item[DBPA::party]];
            rules::Dec& sum = dues[place].scheduled.due <= today() ? debt.overdue : debt.coming;
            sum = sum + rules::in_account_currency(dues[place].still_due) - on_account.paid_of(item, place);
        }
    }
    return items.result();
}

static std::string due_dates_path()
{
    return program_folder() + "/dump_scadenzario.txt";
}

Result dump_scadenzario_clienti()
{
    OutFile file(due_dates_path());
    std::map<std::string, Debt> by_customer;
    if (const Result summed = sum_debts(by_customer); !summed.ok())
        return summed;
    file.write("Codice cliente\tRagione sociale\tImporto scaduto\tImporto in scadenza\tImporto totale\r");
    for (const auto& [customer, debt] : by_customer) {
        std::string name = from_utf8(find_record(DBCF::by_code(customer))[DBCF::CFDE]);
        // A tab or a line end inside a name would break the columns, so control characters become
        // blanks.
        std::ranges::replace_if(
            name, [](unsigned char c) { return c < ' '; }, ' ');
        file.write(customer + '\t' + name);
        // The total is added up before its decimals are cut to those of the accounts, so it may
        // differ in the last digit from the two shown beside it.
        for (const rules::Dec& amount : {debt.overdue, debt.coming, debt.overdue + debt.coming})
            file.write('\t' + amount.at(rules::settings().account_decimals()).text());
        file.write("\r");
    }
    return file.commit();
}

// The person has been told of a failure by then, so it goes on as cancelled.
Result DueDatesFile::run(const Options&)
{
    if (!tell_failure(dump_scadenzario_clienti(), MGetString(text_id::SCNO)).ok())
        return database::code::cancelled;
    say_outcome(MGetString(text_id::SCOK, {due_dates_path()}));
    return 0;
}

}
