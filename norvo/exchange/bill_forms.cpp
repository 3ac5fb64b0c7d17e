/*
 * Fills one form for one bill from the party's record, its bank's record and the bill itself, then
 * prints it. The amount in words is laid out twice, for a form with one line and for a form with
 * two.
 */
#include "norvo/exchange/bill_forms.h"

#include "database/records.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/trade_print.h"
#include "records/DBBA.h"
#include "rules/amount_in_words.h"

namespace norvo {

// Nothing can be written behind the mark.
static std::string closed(std::string_view words, std::size_t room)
{
    // The mark comes on top of `room`: 89 letters take 90 places.
    return first_letters(words, room) + "#";
}

void print_bill_form(BillForms& report, BillForm kind, BillView bill, std::string_view place_and_date)
{
    using namespace layouts::LIRT;
    // Words of 44 letters end the first line with "#"; words of 50 put 44 and "-" there, then 6
    // and "#" on the second.
    constexpr std::size_t first_line = 44, second_line = 43, on_one_line = 89;
    const std::string amount = amount_in_words(bill[DBEF::amount],
        report.in_euro() ? rules::Currency::euro : rules::Currency::lire, rules::LastThree::in_digits);
    const std::string beginning = first_letters(amount, first_line);
    const std::string rest = amount.substr(beginning.size());

    auto form = report.band(kind == BillForm::draft ? ROE3 : ROE2);
    const auto party = find_record(DBCF::by_code(bill[DBEF::party]));
    form.fill(party)
        .fill(find_record(DBBA::by_code(bank_of(bill))))
        .fill(bill)
        .set(issued, place_and_date)
        .set(documents, documents_of(bill))
        .set(symbol, own_symbol(report))
        .set(words, closed(amount, on_one_line))
        .set(first_words, beginning + (rest.empty() ? "#" : "-"))
        .set(vat_number, whole_vat_number(party[DBCF::CFPI], country_letters(DBCF::CFPI.id, party.bytes())))
        .set(more_words, rest.empty() ? "" : closed(rest, second_line));
    report.print(form);
}

}
