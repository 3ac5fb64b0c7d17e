/*
 * Chooses bills by ranges, state and kind, and turns them into lists, paper forms or a file for
 * the bank. stampa_effetti leads a person through it: doubtful bills come first, then the sender
 * and the file name, then print_bills does the work, and at last the printed bills are offered for
 * marking. print_bills puts no questions, so it can also be called alone. The passes that warn,
 * count what is to be sent and print share is_wanted, so that they speak of the same bills. The
 * panel at the end keeps the options in line with the chosen print.
 */
#include "norvo/exchange/bills_print.h"

#include "common/bills.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/windows/file_box.h"
#include "layouts/LISE.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/credit.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/exchange/bank_file.h"
#include "norvo/exchange/bill_forms.h"
#include "norvo/prints/job.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/records.h"
#include "norvo/trade/letter.h"
#include "rules/money.h"

#include <map>
#include <set>
#include <utility>

namespace norvo {

using Wanted = LIEF::Options;
using Print = LIEF::Print;
using BillList = Report<layouts::LISE::Stored>;

static bool makes_file(Print print)
{
    return print == Print::riba || print == Print::rid;
}

static bool makes_forms(Print print)
{
    return print == Print::receipts || print == Print::drafts;
}

// ---- Which bills

static bool is_in_ranges(BillView bill, const Wanted& wanted)
{
    // An empty `our_bank` leaves the bank open just as `all_banks` does. The bank group narrows
    // files alone, so one left over from an earlier choice doesn't touch a list. It is tested last
    // because it has to look up a record.
    return wanted.due.holds(bill[DBEF::due]) && wanted.numbers.holds(bill[DBEF::number])
        && wanted.customers.holds(bill[DBEF::party])
        && (wanted.all_banks || wanted.our_bank.empty() || bill[DBEF::our_bank] == wanted.our_bank)
        && (!makes_file(wanted.print) || wanted.bank_group.empty()
            || find_record(DBBA::by_code(bank_of(bill)))[DBBA::BAgr] == wanted.bank_group);
}

static bool has_the_state(BillView bill, const Wanted& wanted)
{
    // A list made for deleting takes bills marked paid and not unpaid; any other list takes those
    // that aren't definitive yet.
    if (wanted.print == Print::list)
        return wanted.deletes_paid ? bill[DBEF::paid] && !bill[DBEF::unpaid] : !bill[DBEF::definitive];
    // A promissory note needs only to ask for its money still, while the other kinds must also
    // have been in a list and be definitive.
    if (wanted.print == Print::collection)  // one that came back is paid on its card, which closes its items
        return still_asks(bill)
            && (bill[DBEF::kind] == DBEF::promissory_note || (bill[DBEF::in_list] && bill[DBEF::definitive]));
    // For forms and files this keeps a bill from going out twice, once it has been marked
    // definitive. The flag force_bollati_anyway lifts the rule for all bills at once.
    return !bill[DBEF::definitive] || force_bollati_anyway;
}

static bool has_the_kind(BillView bill, const Wanted& wanted)
{
    const int kind = bill[DBEF::kind];
    // A kind outside this span passes untested, so ranges and state alone decide on it. The test
    // leans on the numeric order of the constants.
    if (kind < DBEF::bank_receipt || kind > DBEF::direct_debit)
        return true;
    // Forms and files take one kind each. For the other prints `only` becomes the bill's own kind,
    // which leaves the choice to `kinds`. That choice counts for forms and files too: drafts with
    // the draft kind switched off give nothing.
    const int only = wanted.print == Print::receipts || wanted.print == Print::riba ? DBEF::bank_receipt
        : wanted.print == Print::drafts                                             ? DBEF::draft
        : wanted.print == Print::rid                                                ? DBEF::direct_debit
                                                                                    : kind;
    return kind == only && wanted.kinds.has(kind);
}

static bool is_wanted(BillView bill, const Wanted& wanted)
{
    return is_in_ranges(bill, wanted) && has_the_state(bill, wanted) && has_the_kind(bill, wanted);
}

// Gives digits with two decimals for messages and not the spelled-out words of the forms.
static std::string money_in_words(const rules::Dec& amount)
{
    return grouped(amount.at(2).text());
}

// Bills are told apart by their number alone.
static bool is_among(const BillNumbers& numbers, BillView bill)
{
    return std::ranges::find(numbers, bill[DBEF::number]) != numbers.end();
}

namespace {

struct NamedBills {
    // The numbers decide what is left out and the lines are what the person reads; adding both
    // here keeps the lists in step.
    void add(BillView bill, const std::string& words)
    {
        numbers.push_back(bill[DBEF::number]);
        lines.push_back(words);
    }

    BillNumbers numbers;
    std::vector<std::string> lines;  // one for each
};

// By money and credit notes.
struct CoveredBills {
    NamedBills mostly;  // or wholly
    NamedBills partly;
};

}

static NamedBills past_due(const Wanted& wanted)
{
    NamedBills late;
    auto bills = scan(DBEF::by_due_date());
    for (const auto& bill : bills) {
        // The scan goes by due date, so no bill after this one can be late either. A bill due
        // today isn't late.
        if (bill[DBEF::due] >= today())
            break;
        if (!is_wanted(bill, wanted))
            continue;
        late.add(bill,
            MGetString(text_id::EFSV,
                {std::to_string(bill[DBEF::number]),
                    find_record(DBCF::by_code(bill[DBEF::party]))[DBCF::CFDE],
                    money_in_words(in_account_currency(bill[DBEF::amount])),
                    date_text(bill[DBEF::due], date_form::separators)}));
    }
    return late;
}

// Finds the bills on which the customer owes less than their amount. Those in `left_out` are
// skipped, so that nobody is asked twice about the same bill.
static CoveredBills paid_already(const Wanted& wanted, const BillNumbers& left_out)
{
    CoveredBills covered;
    std::map<std::string, std::map<std::int32_t, rules::Dec>> due_of;
    EntriesWithoutItem entries;
    auto bills = scan(DBEF::by_due_date());
    for (const auto& bill : bills) {
        if (!is_wanted(bill, wanted) || is_among(left_out, bill))
            continue;
        const std::string party = bill[DBEF::party];
        // What a customer still owes is worked out at his first bill and kept for his others,
        // because still_due answers for all his bills at once.
        const auto [of_party, is_new] = due_of.try_emplace(party);
        if (is_new)
            of_party->second = PartysBills(party).still_due(entries);
        // A number that still_due didn't name gets a default amount here, so the bill is still
        // compared and not passed over.
        const rules::Dec due = of_party->second[bill[DBEF::number]];
        const rules::Dec amount = in_account_currency(bill[DBEF::amount]);
        // Doubling the rest saves a division. Of a bill of 100, a rest of 40 counts as mostly
        // covered (80 is below 100), a rest of 50 or 60 as partly covered, and a rest of 100 isn't
        // reported.
        if (due.compare(amount) < 0)
            ((due + due).compare(amount) < 0 ? covered.mostly : covered.partly)
                .add(bill,
                    MGetString(text_id::EFRE,
                        {std::to_string(bill[DBEF::number]), find_record(DBCF::by_code(party))[DBCF::CFDE],
                            money_in_words(amount), money_in_words(due)}));
    }
    return covered;
}

static PrintOrder order_of_bills()
{
    // The steps are all the bills on file and not just the wanted ones, since the walks read the
    // others too before they drop them.
    return {.steps = get_num_in_file(DBEF::code), .action = Wanted::code};
}

// ---- Lists

static Selection selection_of(const Wanted& wanted)
{
    // A file names its own bank even when `all_banks` is on, because that is the bank it goes to.
    return Selection()
        .add((wanted.all_banks && !makes_file(wanted.print)) || wanted.our_bank.empty()
                ? MGetString(text_id::EFTB)
                : find_record(DBBZ::by_code(wanted.our_bank))[DBBZ::BZde])
        .add(MGetString(wanted.deletes_paid ? text_id::EFSO : text_id::EFND), wanted.print == Print::list)
        .add("Scadenze", wanted.due)
        .add("Effetti", wanted.numbers)
        .add("Clienti", wanted.customers);
}

static Code title_of(Print print)
{
    return print == Print::riba      ? text_id::GNRB
        : print == Print::rid        ? text_id::GNRD
        : print == Print::collection ? text_id::PGEF
                                     : text_id::LSEF;
}

// `takes` hears of each bill before it is printed, and may leave it out.
static PrintedBills list_bills(BillList& report, const Wanted& wanted,
    const std::function<bool(BillView, BankFile::Customer, BankFile::Branch)>& takes)
{
    using namespace layouts::LISE;
    report.set_title(MGetString(title_of(wanted.print)));
    report.set_selection(selection_of(wanted));
    auto row = report.band(ROLE);
    auto total = report.band(FOLE);
    PrintedBills listed;
    // Only the plain list follows the order the person chose, and `order` must therefore hold the
    // number of an index. The other prints go by due date.
    const int key = wanted.print == Print::list ? static_cast<int>(wanted.order) : DBEF::by_due_date.number;
    auto bills = scan(KeyValue<DBEF::Stored> {key, {}});
    for (const auto& bill : report.walk(bills)) {
        if (!is_wanted(bill, wanted))
            continue;
        const auto customer = find_record(DBCF::by_code(bill[DBEF::party]));
        const auto branch = find_record(DBBA::by_code(bank_of(bill)));
        // Asked before the row is printed, so that a refused bill shows up neither in the total
        // nor in `listed`. For a bank file this call also adds the bill to the file.
        if (!takes(bill, customer, branch))
            continue;
        // The first document stands for them all, and the dots tell that there is at least a
        // second.
        row.set(documents, document_of(bill, 0) + (document_of(bill, 1).empty() ? "" : " …"));
        row.fill(customer).fill(branch).fill(bill);
        if (makes_file(wanted.print))
            row.set(EFAB, wanted.our_bank);  // which gets it, whatever bank it was meant for
        report.print(row);
        total.add_up(row, EFIM);
        listed.push_back(bill);
    }
    if (listed.empty() && wanted.print == Print::collection)
        return {};  // the report says so; other lists have a file or the banks' page behind them
    // This band takes the place of the rows; the total still follows it, with a count of 0.
    if (listed.empty())
        report.print(NOLE);
    report.print(total.set(bill_count, listed.size()));
    return listed;
}

static void stampa_cast_bancari(BillList& report)
{
    using namespace layouts::LISE;
    report.new_page();
    report.use_header(HSCB);
    report.set_title(MGetString(text_id::EFCA));
    report.set_selection(MGetString(text_id::EFTB));
    // The report was opened with the number of bills as its steps, so the banks need a count of
    // their own.
    report.phase(get_num_in_file(DBBZ::code));
    auto row = report.band(RSCB);
    auto total = report.band(FSCB);
    bool has_any = false;
    auto banks = scan(DBBZ::by_code());
    for (const auto& bank : report.walk(banks)) {
        // The free amounts are worked out here and then totalled like the stored ones. With BZBC
        // at 10000 and BZBU at 4000, 6000 is free; where BZBU is the larger, the result falls
        // below zero.
        row.fill(bank)
            .set(free_to_collect, rules::sum(bank[DBBZ::BZBC], -bank[DBBZ::BZBU]))
            .set(free_to_discount, rules::sum(bank[DBBZ::BZDC], -bank[DBBZ::BZDU]));
        has_any = report.print(row);
        total.add_up(row, BZBC, BZBU, free_to_collect, BZDC, BZDU, free_to_discount);
    }
    if (has_any)
        report.print(total);
}

static PrintedBills print_lists(const Wanted& wanted)
{
    BillList report(layouts::LISE::layout, order_of_bills());
    if (!report)
        return {};
    PrintedBills listed;
    // The page of the banks can be asked for by itself, and then no bill is read. Nothing is
    // refused here, hence the function that answers true to each bill.
    if (wanted.print != Print::banks)
        listed = list_bills(report, wanted, [](auto...) { return true; });
    if (wanted.print != Print::collection)
        stampa_cast_bancari(report);
    // A report that doesn't finish gives back no bills, so that none is offered for marking on the
    // strength of half a print.
    return report.finish() ? listed : PrintedBills();
}

static PrintedBills print_forms(const Wanted& wanted, const BillNumbers& left_out)
{
    BillForms report(layouts::LIRT::layout, order_of_bills());
    if (!report)
        return {};
    PrintedBills printed;
    auto bills = scan(DBEF::by_due_date());
    for (const auto& bill : report.walk(bills)) {
        // The forms have no list_bills to go through, so the bills left out are dropped here.
        if (is_wanted(bill, wanted) && !is_among(left_out, bill)) {
            print_bill_form(report, wanted.print == Print::drafts ? BillForm::draft : BillForm::receipt, bill,
                wanted.issued);
            printed.push_back(bill);
        }
    }
    return report.finish() ? printed : PrintedBills();
}

// ---- Files

static Result read_creditor(const std::string& company_bank, Creditor& creditor)
{
    const auto account = find_record(DBBZ::by_code(company_bank));
    // The id of the company's record is one more than the number held in `zrt_udp`.
    const auto company = record_by_id<TBUT::Stored>(zrt_udp.company + 1);
    // Filled before the results are looked at, so `creditor` may be used only when the answer is
    // ok.
    creditor = {company, account, find_record(DBBA::by_code(account[DBBZ::BZBA]))};
    // An account that doesn't exist gets a refusal of its own; any other failure to read it is
    // passed on as it is. Only with the account in hand does the result for the company count.
    return account.missing() ? Result(refusal::company_bank_missing)
        : account            ? company.result
                             : account.result;
}

// True when the list is whole, also an empty one. Else `fault` may say what stood in its way.
static bool list_into(BankFile& file, const Wanted& wanted, const BillNumbers& left_out, PrintedBills& listed,
    std::string& fault)
{
    BillList report(layouts::LISE::layout, order_of_bills());
    // `fault` stays empty here, and send_to_bank then gives up without a message of its own.
    if (!report)
        return false;
    listed = list_bills(
        report, wanted, [&](BillView bill, BankFile::Customer customer, BankFile::Branch branch) {
            // Has to come before file.add, or the bill would be in the file although it isn't on
            // the list.
            if (is_among(left_out, bill))
                return false;
            const BankFault found = file.add(bill, customer, branch);
            if (found != BankFault::none) {
                // The bank named is ours when the fault lies with the company's bank, and
                // otherwise the one of the bill.
                fault = riberr(found, std::to_string(bill[DBEF::number]),
                    found == BankFault::company_bank ? wanted.our_bank : bank_of(bill));
                // The caller reads `fault` only when finish() answers false, so the print has to
                // be stopped here and not merely the bill refused.
                stop_print();
            }
            // Once a fault is noted, no later bill gets on the list either.
            return fault.empty();
        });
    return report.finish();
}

// All of them at once, by customer, since his card is where his bank belongs; empty when none is missing.
static std::string missing_banks(const Wanted& wanted, const BillNumbers& left_out)
{
    // A customer with several such bills gets one entry with all their numbers, and a bank that
    // many bills share is named once.
    std::map<std::string, std::string> without_bank;
    std::set<std::string> incomplete;
    for (const auto& bill : scan(DBEF::by_due_date())) {
        if (!is_wanted(bill, wanted) || is_among(left_out, bill))
            continue;
        const std::string bank = bank_of(bill);
        // A bill without a bank is put down to its customer. Where the bank is known but lacks its
        // coordinates, the bank itself is named, whoever the customers are.
        if (bank.empty()) {
            std::string& numbers = without_bank[bill[DBEF::party]];
            add_to_list(numbers, std::to_string(bill[DBEF::number]));
        } else if (!has_coordinates(find_record(DBBA::by_code(bank)))) {
            incomplete.insert(bank);
        }
    }
    std::vector<std::string> faults;
    for (const auto& [party, numbers] : without_bank)
        faults.push_back(MGetString(text_id::RBCL,
            {riberr(BankFault::customer_bank, numbers, ""), find_record(DBCF::by_code(party))[DBCF::CFDE]}));
    for (const std::string& bank : incomplete)
        faults.push_back(riberr(BankFault::customer_bank, "", bank));
    if (faults.empty())
        return {};
    // Added only when some customer has no bank at all; incomplete banks alone don't call for it.
    const std::string advice = without_bank.empty() ? "" : MGetString(text_id::RBSC) + '\n';
    // The first character of the joined lines is dropped, as this text opens the message.
    // substr(1) would throw on an empty text, and the return for no faults above keeps an empty
    // list from getting here.
    return first_lines(faults).substr(1) + '\n' + advice;
}

static Result send_to_bank(
    const Wanted& wanted, const std::string& path, const BillNumbers& left_out, PrintedBills& sent)
{
    OutFile out(path);
    Creditor creditor;
    if (const Result read = read_creditor(wanted.our_bank, creditor); !read.ok())
        return read;
    if (const Result placed = out.check_place(); !placed.ok())
        return placed;
    // Looked for before the list is started, so that the person learns of all the gaps in one
    // message and not of the first one halfway through a print.
    if (const std::string missing = missing_banks(wanted, left_out); !missing.empty()) {
        say_outcome(missing + MGetString(text_id::RBNO, {path}));
        return database::code::cancelled;
    }
    // `cbi` chooses between the two riba formats and has no say over a rid file.
    const BankFormat format = wanted.print == Print::rid ? BankFormat::rid
        : wanted.cbi                                     ? BankFormat::riba
                                                         : BankFormat::older_riba;
    // `out` is moved into the file here and must not be used afterwards.
    BankFile file(std::move(out), format, wanted.line_ends ? RecordEnd::crlf : RecordEnd::none, creditor);
    PrintedBills listed;
    if (std::string fault; !list_into(file, wanted, left_out, listed, fault)) {
        // Without a text the list was broken off or never opened, and there is no bill or bank to
        // name.
        if (!fault.empty())
            say_outcome(fault + " " + MGetString(text_id::RBNO, {path}));
        return database::code::cancelled;
    }
    if (listed.empty())  // an earlier file of that name stays
        return 0;
    if (const Result closed = file.close(); !closed.ok())
        return closed;
    // `listed` grew while the list was printed, before the file was known to be good. The caller
    // gets it only now, after close() has succeeded.
    sent = listed;
    return 0;
}

Result print_bills(
    const Wanted& wanted, const std::string& path, PrintedBills& printed, const BillNumbers& left_out)
{
    // Emptied first, so that a failure can't leave bills of an earlier call to be marked.
    printed.clear();
    if (makes_file(wanted.print))
        return send_to_bank(wanted, path, left_out, printed);
    // The lists pay no heed to `left_out`. For forms and lists the answer is 0 even if the print
    // was broken off, and an empty `printed` is then the only sign of it.
    printed = makes_forms(wanted.print) ? print_forms(wanted, left_out) : print_lists(wanted);
    return 0;
}

// ---- With a person

static std::string name_riba(Print print)
{
    // For an archive called ALFA the box proposes "ALFA RIB.txt" or "ALFA RID.txt". An empty path
    // coming back is taken by stampa_effetti as giving up.
    const bool is_riba = print == Print::riba;
    return WPU_PutFileBox({{id("TEXT"), "Text File", "txt"}},
        MGetString(is_riba ? text_id::RBNM : text_id::RDNM),
        zrt_udp.archive_name + (is_riba ? " RIB.txt" : " RID.txt"));
}

// A bill of which most is still owed leaves by a plain Return: nobody else asks for that.
static BillNumbers left_out_by_person(const Wanted& wanted)
{
    BillNumbers left_out;
    const auto leave_out = [&](const NamedBills& bills, const auto& is_wanted_anyway) {
        // An empty group raises no question. The answer holds for the whole group: either all its
        // bills stay or all their numbers are left out.
        if (!bills.numbers.empty() && !is_wanted_anyway(first_lines(bills.lines)))
            left_out.insert(left_out.end(), bills.numbers.begin(), bills.numbers.end());
    };
    const std::string_view leaving = "&Lasciali fuori";
    // Late bills are asked about for files only; forms go straight on to the question of money
    // already received.
    if (makes_file(wanted.print))
        leave_out(past_due(wanted), [&](const std::string& lines) {
            return agreed(MGetString(text_id::EFSC, {lines}), "&Inviali lo stesso", leaving);
        });
    if (!makes_file(wanted.print) && !makes_forms(wanted.print))
        return left_out;
    const CoveredBills covered = paid_already(wanted, left_out);
    leave_out(covered.mostly, [&](const std::string& lines) {
        return agreed(MGetString(text_id::EFRP, {lines}), "&Chiedili lo stesso", leaving);
    });
    leave_out(covered.partly, [&](const std::string& lines) {
        return confirmed(MGetString(text_id::EFRQ, {lines}), "&Chiedili interi", {}, leaving);
    });
    return left_out;
}

// The bank of a new firm may have been made of its IBAN alone.
static bool agreed_to_sender(const std::string& company_bank)
{
    const auto bank = find_record(DBBZ::by_code(company_bank));
    // An account that can't be read raises no question here, because read_creditor reports it
    // later. The person is asked only when the account is there and BZsi is blank.
    return !bank || !bank.blank(DBBZ::BZsi)
        || agreed(MGetString(text_id::EFMI, {company_bank}), "&Scrivilo lo stesso");
}

static int bills_to_send(const Wanted& wanted, const BillNumbers& left_out)
{
    int count = 0;
    // Applies the same two tests as the printing, so that a count of 0 foretells an empty file.
    for (const auto& bill : scan(DBEF::by_due_date()))
        count += is_wanted(bill, wanted) && !is_among(left_out, bill);
    return count;
}

static int bills_sent_before(const Wanted& wanted)
{
    int count = 0;
    // has_the_state is left out on purpose, since it would normally drop the very bills that are
    // definitive. Starting from today keeps out those that are already due.
    for (const auto& bill : scan_from(DBEF::by_due_date(today())))
        count += bill[DBEF::definitive] && is_in_ranges(bill, wanted) && has_the_kind(bill, wanted);
    return count;
}

// A firm with one bank names it, and most of its customers' cards don't. True: their last file was lost, and
// is made again, of what isn't due yet.
static bool goes_on_without_bills(Wanted wanted, const BillNumbers& left_out)
{
    const std::string outcome = MGetString(text_id::RBVU) + ' ';
    // Has to be counted before the next line widens `wanted` to all banks.
    const int sent = bills_sent_before(wanted);
    // Counts again with the bank left open. If it was open already, the first count of 0 covered
    // all banks and there can be no others.
    const int others = std::exchange(wanted.all_banks, true) ? 0 : bills_to_send(wanted, left_out);
    // Bills of other banks come first: with 3 of them the person is told of the 3 and the print
    // ends, however many were sent before.
    if (others == 0 && sent > 0)
        return agreed(outcome + MGetString(text_id::RBRF, {std::to_string(sent)}), "&Continua");
    say_outcome(outcome + (others > 0 ? MGetString(text_id::RBAL, {std::to_string(others)}) : ""));
    return false;
}

// Their customers' cards are older than our account, or name a closed one: nobody misses them beside others.
static std::string about_bills_without_bank(Wanted wanted)
{
    // With all banks wanted, such bills were let into the file anyway and there is nothing to
    // tell. Otherwise the bank has to be opened for the count, or is_in_ranges would drop each
    // bill that doesn't name ours.
    if (std::exchange(wanted.all_banks, true))
        return {};
    int count = 0;
    for (const auto& bill : scan_from(DBEF::by_due_date(today())))
        count += still_asks(bill) && is_wanted(bill, wanted)
            && (bill.blank(DBEF::our_bank) || is_closed_account(bill[DBEF::our_bank]));
    // The blank line at the end parts this from the text that follows it; when there is nothing to
    // tell, nothing is added.
    return count == 0 ? "" : MGetString(text_id::RBSN, {std::to_string(count)}) + "\n\n";
}

static bool awaits_money(BillView paid, PartyBills& bills)
{
    // The due date ties an instalment to this bill. The same item may have other instalments open,
    // which say nothing about this one.
    const auto is_awaited = [&](const ItemDue& due) {
        return due.scheduled.due == paid[DBEF::due] && in_account_currency(due.awaited).sign() != 0;
    };
    // One open instalment among the items of the bill is enough. An item that can't be read is
    // passed over.
    return std::ranges::any_of(instalments_in(paid), [&](const PartOfBill& part) {
        const auto item = find_record(database::item_key(paid[DBEF::party], part.reference));
        return item && std::ranges::any_of(fill_inscadenza(item, bills), is_awaited);
    });
}

// Until the bank's money is entered, the bill alone tells that the customer has paid.
static std::string about_awaited_money(const PrintedBills& paid)
{
    PartyBills bills;
    std::vector<std::string> lines;
    for (const auto& bill : paid)
        if (awaits_money(bill, bills))
            lines.push_back(MGetString(text_id::SOEV,
                {date_text(bill[DBEF::due], date_form::separators),
                    find_record(DBCF::by_code(bill[DBEF::party]))[DBCF::CFDE],
                    money_in_words(in_account_currency(bill[DBEF::amount]))}));
    return lines.empty() ? "" : MGetString(text_id::EFDN, {first_lines(lines)}) + "\n\n";
}

Result stampa_effetti(Wanted wanted)
{
    const BillNumbers left_out = left_out_by_person(wanted);
    // Counted after the questions, so a person who has just left out every bill ends up here as
    // well.
    if (makes_file(wanted.print) && bills_to_send(wanted, left_out) == 0) {
        if (!goes_on_without_bills(wanted, left_out))
            return database::code::cancelled;
        wanted.due.from = std::max(wanted.due.from, today());  // the others were collected long ago
    }
    if (makes_file(wanted.print) && !agreed_to_sender(wanted.our_bank))
        return database::code::cancelled;
    // The name is asked for last, so that nobody chooses one for a file that an earlier answer has
    // called off. For the other prints the path stays empty.
    const std::string path = makes_file(wanted.print) ? name_riba(wanted.print) : "";
    if (makes_file(wanted.print) && path.empty())
        return database::code::cancelled;
    PrintedBills bills;
    if (!tell_failure(print_bills(wanted, path, bills, left_out), MGetString(text_id::RBNO, {path})).ok())
        return database::code::cancelled;
    // What is offered next follows the print: files and forms make their bills definitive, a
    // collection makes them paid, and a list of paid bills deletes them if the person has the
    // right. A plain list offers nothing.
    if (makes_file(wanted.print) && bills.empty())
        say_outcome(MGetString(text_id::RBVU));  // a colleague was quicker
    else if (makes_file(wanted.print))
        offer_to_mark(bills, BillMark::definitive,
            about_bills_without_bank(wanted)
                + MGetString(wanted.print == Print::riba ? text_id::LIE2 : text_id::LIE5, {path}),
            wanted.our_bank);
    else if (makes_forms(wanted.print))
        offer_to_mark(bills, BillMark::definitive, MGetString(text_id::LIE1));
    else if (wanted.print == Print::collection)
        offer_to_mark(bills, BillMark::paid, MGetString(text_id::LIE3));
    else if (wanted.deletes_paid && !bills.empty() && permitted_from_id(DBEF::code, right::remove))
        offer_to_mark(bills, BillMark::deleted, about_awaited_money(bills) + MGetString(text_id::LIE4));
    return 0;
}

void BillsPrint::start()
{
    constexpr std::size_t room = 25;
    options.issued = here_and_now(room);
}

void BillsPrint::rules()
{
    const Print print = options.print;
    // A bank is proposed only at the switch to a file and only into an empty field, so one the
    // person chose is never replaced.
    if (changed(options.print) && makes_file(print) && options.our_bank.empty())
        options.our_bank = proposed_bank();
    if (changed(options.print) || changed(options.deletes_paid))
        propose_last_due();
    enable(
        {options.due, options.numbers, options.customers, options.our_bank, options.all_banks, options.kinds},
        print != Print::banks);
    enable(options.order, print == Print::list);
    // The right is tested again in stampa_effetti before deleting is offered, since this line
    // merely governs the field.
    enable(options.deletes_paid, print == Print::list && get_permission(DBEF::code, right::remove) != 0);
    enable(options.issued, makes_forms(print));
    enable({options.bank_group, options.line_ends}, makes_file(print));
    enable(options.cbi, print == Print::riba);
}

// What isn't due yet can still come back.
void BillsPrint::propose_last_due()
{
    const bool settles
        = options.print == Print::collection || (options.print == Print::list && options.deletes_paid);
    // Collecting and deleting settle bills, so they stop at today; 0 takes the proposal back for
    // the other prints.
    const DayNumber last = settles ? today() : 0;
    // The day is replaced only while the field still holds the last proposal. On going from a
    // plain list to a collection, 0 equals the old 0 and becomes today, while a day typed by hand
    // differs and stays. The new proposal is remembered in both cases.
    if (options.due.to == std::exchange(proposed_last_due, last))
        options.due.to = last;
}

Refusal BillsPrint::check()
{
    // read_creditor can't do without our bank. Elsewhere an empty one is allowed and means that
    // the bank isn't narrowed.
    return makes_file(options.print) && options.our_bank.empty()
        ? Refusal {refusal::company_bank_missing, options.our_bank}
        : Refusal {};
}

}
