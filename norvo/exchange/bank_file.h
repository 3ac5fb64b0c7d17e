// The file that asks the company's bank to collect bills: bank receipts (RiBa) or direct debits (RID).
//
//     BankFile file(path, BankFormat::riba, RecordEnd::crlf, creditor);
//     for each bill: if (const BankFault fault = file.add(bill, customer, branch); fault != BankFault::none)
//     ... return file.close();
//
// Nothing is on the disk before it is closed.
#pragma once

#include "norvo/exchange/bill.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/session/clock.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/TBUT.h"

namespace norvo {

enum class BankFormat { riba, older_riba, rid };
enum class BankFault { none, company_bank, customer_bank, amount };  // a bank lacks its ABI or CAB

struct Creditor {
    Record<TBUT::Stored> company;
    Record<DBBZ::Stored> account;
    Record<DBBA::Stored> branch;
};

class BankFile {
public:
    using Customer = RecordView<DBCF::Stored>;
    using Branch = RecordView<DBBA::Stored>;

    BankFile(OutFile file, BankFormat format, RecordEnd end, const Creditor& creditor);

    BankFault add(BillView bill, Customer customer, Branch branch);  // after a fault, give the file up
    Result close();                                                  // without any bill the file is empty

private:
    void gen_riba(BillView bill, Customer customer, Branch branch);  // a bank receipt
    void gen_rid(BillView bill, Customer customer);                  // a direct debit

    bool in_euro() const;
    std::string_view currency_mark() const;
    rules::Dec units_of(BillView bill) const;  // cents or lire
    fixed::Line frame(std::string_view kind) const;
    fixed::Line record(std::string_view kind) const;
    fixed::Line order(BillView bill, Customer customer, Branch branch) const;
    fixed::Line address(Customer customer) const;
    fixed::Line references(BillView bill) const;
    void write(const fixed::Line& line);

    OutFile file;
    const BankFormat format;
    const RecordEnd end;
    const Creditor creditor;
    const DayNumber act_date = today();
    const std::string nome_supporto = time_text(time_now(), date_form::seconds);
    std::int32_t prognumric = 0;  // dispositions so far
    std::int32_t records = 0;
    rules::Dec totimp;
    bool sound = true;
};

bool has_coordinates(BankFile::Branch branch);
// In words. `bills` are numbers, and `bank` is the code of the one at fault, if there is any.
std::string riberr(BankFault fault, const std::string& bills, const std::string& bank);

}
