// What the prints and the bank files need to know of a bill, and the marks that they leave on it.
#pragma once

#include "kt4/base/error.h"
#include "records/DBCF.h"
#include "records/DBEF.h"

#include <span>
#include <string>
#include <vector>

namespace norvo {

using BillView = RecordView<DBEF::Stored>;
using BillNumbers = std::vector<std::int32_t>;
using PrintedBills = std::vector<Record<DBEF::Stored>>;  // as they were printed

// The customer with his second address in the place of his own, where he has one: banks write there.
Record<DBCF::Stored> addressed_by_banks(Record<DBCF::Stored> customer);
// The customer's bank. A bill that was made before he had one goes to that of his card by now.
std::string bank_of(BillView bill);
std::string document_of(BillView bill, std::size_t place);  // "12/A-31/03/26"; empty for a free place
std::string documents_of(BillView bill);                    // all of them, with a blank between

std::string_view letters_of_kind(BillView bill, std::string_view of_direct_debit);  // "RB", "TR", "PG"
bool is_of_kinds(BillView bill, const std::array<bool, 4>& kinds);  // one of no known kind always is

// "Reggio Emilia, 31/03/26" in so many letters at most; the day alone where the company's town doesn't fit.
std::string here_and_now(std::size_t room);

// Takes amounts while they fit under it; one that doesn't leaves room for smaller ones. 0 is no limit.
class Ceiling {
public:
    explicit Ceiling(const rules::Dec& limit);
    bool takes(const rules::LireEuro& amount);

private:
    rules::Dec limit;
    rules::Dec taken;
};

// Asks below the list that the question is about, where that is on the screen. Return takes `leaving`.
bool agreed_after_reading(const std::string& question, std::string_view verb, std::string_view leaving);

enum class BillMark { in_list, definitive, paid, deleted };

// None gets it once a colleague has changed one of them since: the bank, or the paper, has other figures. One
// that is gone or can't be written doesn't keep the others from their mark; the first such failure is the
// answer.
Result flageff(std::span<const Record<DBEF::Stored>> bills, BillMark mark);
// Asks first, unless there is no bill, and tells a failure. Bills get the bank of ours that they were
// `sent_to`, and keep the customer's bank that stood in the file. Return marks these:
// a later file would send them again. Where a colleague has changed one since, the person says whether the
// bank has the file already.
void offer_to_mark(std::span<const Record<DBEF::Stored>> bills, BillMark mark, const std::string& question,
    const std::string& sent_to = {});

}
