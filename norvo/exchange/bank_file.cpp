/*
 * Builds the fixed-width records of a bank file, bill by bill, in one of three formats. add()
 * checks both banks, opens the file with a frame before the first bill, and then writes the order,
 * the creditor's name and the records of a receipt or a direct debit. Each line goes through
 * write(), which counts it and remembers an unsound one. close() adds the closing frame from the
 * running count and total, and commits.
 */
#include "norvo/exchange/bank_file.h"

#include "common/bills.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cbi_records.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/session/session.h"
#include "rules/bank_account.h"
#include "rules/settings.h"

namespace norvo {

using fixed::Line;

BankFile::BankFile(OutFile file, BankFormat format, RecordEnd end, const Creditor& creditor)
    : file(std::move(file))
    , format(format)
    , end(end)
    , creditor(creditor)
{
}

bool BankFile::in_euro() const
{
    // A direct debit is in euro whatever the account's currency is; an older receipt never is, and
    // goes out in lire.
    return format == BankFormat::rid
        || (format == BankFormat::riba && get_valuta_di_conto() == rules::Currency::euro);
}

std::string_view BankFile::currency_mark() const
{
    return format == BankFormat::older_riba ? "" : in_euro() ? "E" : "I";
}

rules::Dec BankFile::units_of(BillView bill) const
{
    // Euro amounts go out as whole cents: 12.34 becomes 1234.
    return in_euro() ? bill[DBEF::amount].euro.times(100, 0) : bill[DBEF::amount].lire.at(0);
}

void BankFile::write(const Line& line)
{
    // One unsound line spoils the file for good: nothing sets this back to true, and close() then
    // refuses to commit.
    sound = sound && line.is_sound();
    fa_out(file, line.text(), end);
    ++records;
}

// ---- Records

Line BankFile::frame(std::string_view kind) const
{
    using namespace cbi::frame;
    // Opening and closing frame both come from here. Date and support name are fixed when the
    // object is made, so the two agree even if midnight passes between them.
    return Line(cbi::length)
        .put(cbi::kind, kind)
        .put(sender, creditor.account[DBBZ::BZsi])
        .put(receiver, rules::full_branch_number(creditor.branch[DBBA::BAAB]))
        .put(created, date_text(act_date, 0))
        .put(support, format == BankFormat::older_riba ? "" : nome_supporto)
        .put(currency, currency_mark());
}

Line BankFile::record(std::string_view kind) const
{
    // The records of one bill share its number, so add() must raise the count before it builds the
    // first of them.
    return Line(cbi::length).put(cbi::kind, kind).put(cbi::disposition, prognumric);
}

Line BankFile::order(BillView bill, Customer debtor, Branch branch) const
{
    using namespace cbi::order;
    const std::string day = date_text(bill[DBEF::due], 0);
    // A direct debit opens with a 10, which also names the debtor's account and a first day equal
    // to the due date; receipts open with a 14. The fields below are common to both.
    Line line = format == BankFormat::rid ? record("10")
                                                .put(reason, "50000")
                                                .put(first_day, day)
                                                .put(their_account, rules::full_account(debtor[DBCF::CFCC]))
                                          : record("14").put(reason, "30000");
    return line.put(due, day)
        .put(amount, units_of(bill))
        .put(sign, "-")
        .put(our_abi, rules::full_branch_number(creditor.branch[DBBA::BAAB]))
        .put(our_cab, rules::full_branch_number(creditor.branch[DBBA::BACA]))
        .put(our_account,
            format == BankFormat::older_riba ? "" : rules::full_account(creditor.account[DBBZ::BZCC]))
        .put(their_abi, rules::full_branch_number(branch[DBBA::BAAB]))
        .put(their_cab, rules::full_branch_number(branch[DBBA::BACA]))
        .put(sender, creditor.account[DBBZ::BZsi])
        .put(kind_of_code, "4")
        .put(customer, bill[DBEF::party])
        .put(currency, currency_mark());
}

Line BankFile::address(Customer customer) const
{
    using namespace cbi::address;
    return record("40")
        .put(street, customer[DBCF::CFin])
        .put(postcode, customer[DBCF::CFcp])
        .put(town, customer[DBCF::CFlo])
        .put(province, customer[DBCF::CFpr]);
}

Line BankFile::references(BillView bill) const
{
    using namespace cbi::references;
    const auto& company = creditor.company;
    Line line = record("50").put(our_tax_id, company[company.blank(TBUT::UTpi) ? TBUT::UTcf : TBUT::UTpi]);
    // Traceability takes the first field, so only the document at place 0 still goes along.
    // Without it, places 0 and 1 share the first field and place 2 gets the second.
    if (format == BankFormat::riba && !bill.blank(DBEF::traceability))
        return line.put(first, bill[DBEF::traceability]).put(second, document_of(bill, 0));
    return line.put(first, document_of(bill, 0) + "  " + document_of(bill, 1))
        .put(second, document_of(bill, 2));
}

// ---- Dispositions

void BankFile::gen_riba(BillView bill, Customer customer, Branch branch)
{
    using namespace cbi::party;
    const auto addressed = addressed_by_banks(Record<DBCF::Stored>(customer.bytes()));
    // A single character, such as a lone "-", doesn't count as a number; CFcf goes out instead.
    const bool has_vat_number = trim(customer[DBCF::CFPI]).size() > 1;
    write(record("30")
              .put(name, addressed[DBCF::CFDE])
              .put(short_second_line, addressed[DBCF::CFDX])
              .put(tax_id, customer[has_vat_number ? DBCF::CFPI : DBCF::CFcf]));
    // Only the newer receipt takes the second address here; the older one keeps the customer's
    // own.
    write(address(format == BankFormat::riba ? Customer(addressed) : customer)
              .put(cbi::address::bank, branch[DBBA::BADE]));
    write(references(bill));
    write(record("51")
              .put(cbi::receipt::number, prognumric)
              .put(cbi::receipt::creditor, creditor.company[TBUT::UTDE]));
    write(record("70"));
}

void BankFile::gen_rid(BillView bill, Customer customer)
{
    using cbi::references::running;
    constexpr std::size_t most_records = 5;
    const auto addressed = addressed_by_banks(Record<DBCF::Stored>(customer.bytes()));
    write(record("30")
              .put(cbi::party::name, addressed[DBCF::CFDE])
              .put(cbi::party::second_line, addressed[DBCF::CFDX]));
    write(address(addressed));
    // Cut after the conversion to ASCII, which may change the length. If the field were 90 wide,
    // 200 characters would fill three records, and whatever lies beyond 450 would be dropped.
    const std::string documents = in_ascii(documents_of(bill)).substr(0, most_records * running.width);
    // Text that fits one field, even an empty one, makes a single 50; longer text makes only 60s.
    if (documents.size() <= running.width) {
        write(record("50").put(running, documents));
    } else {
        for (std::size_t at = 0; at < documents.size(); at += running.width)
            write(record("60").put(running, documents.substr(at)));
    }
    write(record("70").put(cbi::closing::cin, customer[DBCF::CFII]));
}

bool has_coordinates(BankFile::Branch branch)
{
    return !branch.blank(DBBA::BAAB) && !branch.blank(DBBA::BACA);
}

BankFault BankFile::add(BillView bill, Customer customer, Branch branch)
{
    // Both banks are checked before the count is raised, so these faults leave the file as it was.
    // The amount fault is found only after the bill's records are written.
    if (!has_coordinates(creditor.branch))
        return BankFault::company_bank;
    if (!has_coordinates(branch))
        return BankFault::customer_bank;
    if (++prognumric == 1)
        write(frame(format == BankFormat::riba ? "IB" : format == BankFormat::rid ? "IR" : "RB"));
    write(order(bill, customer, branch));
    write(record("20").put(cbi::party::name, creditor.company[TBUT::UTDE]));
    if (format == BankFormat::rid)
        gen_rid(bill, customer);
    else
        gen_riba(bill, customer, branch);
    totimp = totimp + units_of(bill);
    // An amount of zero is a fault, and so is an unsound line, even one left by an earlier bill.
    return sound && units_of(bill).sign() != 0 ? BankFault::none : BankFault::amount;
}

Result BankFile::close()
{
    using namespace cbi;
    // The closing frame counts itself, which write() hasn't done yet. One receipt makes 8 records
    // (the opening frame, 14, 20, 30, 40, 50, 51, 70), so 9 is declared.
    if (prognumric > 0)
        write(frame("EF")
                  .put(frame::dispositions, prognumric)
                  .put(frame::total, totimp)
                  .put(frame::credits, "0")
                  .put(frame::records, records + 1));
    return sound ? file.commit() : Result(outside_range);
}

std::string riberr(BankFault fault, const std::string& bills, const std::string& bank)
{
    return fault == BankFault::amount ? MGetString(text_id::RBIM, {bills})
        : bank.empty()                ? MGetString(text_id::RBEF, {bills})
                                      : MGetString(text_id::RBBA, {bank});
}

}
