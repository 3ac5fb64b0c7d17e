/*
 * Turns the codes, kinds of document and ways of payment that spreadsheets and other programs
 * write into those of our tables and enums. The functions share no state and change no record.
 * Those for VAT, discounts and currencies first look whether the text is a code of our own, which
 * wins over any reading of it. Where nothing fits, these give back the text, at most tidied, and
 * the kinds come out as unknown or none, so a result isn't proof that a record exists.
 */
#include "norvo/upkeep/foreign_codes.h"

#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/lost_digits.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBSC.h"
#include "records/TBVA.h"

#include <algorithm>

namespace norvo {

// The answer is a view into `text`, whose characters must outlive it.
std::string_view vat_code_in(std::string_view text)
{
    const std::string_view typed = trim(text);
    constexpr std::string_view tax = "IVA ";
    const bool names_tax = strnicmp(typed, tax, tax.size()) == 0;
    std::string_view rate = names_tax ? trim(typed.substr(tax.size())) : typed;
    if (rate.ends_with('%'))
        rate = trim(rate.substr(0, rate.size() - 1));
    const std::size_t end = std::min(rate.find_first_not_of("0123456789"), rate.size());
    const std::string_view rest = rate.substr(end);
    // Nothing but zeros may follow the separator: 22,00 leaves the code 22, while 22,5 is no whole
    // rate and comes back as it was typed.
    const bool is_whole
        = rest.empty() || ((rest[0] == ',' || rest[0] == '.') && rest.find_first_not_of('0', 1) == rest.npos);
    const std::string_view code = rate.substr(0, end);
    const bool is_shorter = end > 0 && is_whole && end < text.size();
    // After "IVA " the digits count only if the table has them, since the whole may be a name:
    // without a code 22, "IVA 22" stays as it is. A plain "22%" becomes 22 even then.
    const bool may_be_name = names_tax && !has_record(TBAI::by_code(code));
    return is_shorter && !may_be_name && !has_record(TBAI::by_code(typed)) ? code : text;
}

std::string discount_code_in(std::string_view text)
{
    std::string typed(trim(text));
    // This comes before any sign is taken away, so that a code which itself holds a blank, a % or
    // ,00 is still found.
    if (typed.empty() || has_card_with_code(TBSC::code, to_capitals(typed)))
        return typed;
    std::erase_if(typed, [](char sign) { return sign == '%' || sign == ' '; });
    // "3,00 %" is "3,00" by now, and becomes 3.
    if (typed.ends_with(",00") || typed.ends_with(".00"))
        typed.resize(typed.size() - 3);
    if (typed == "0")  // other programs' way to say that he has none
        return {};
    // An expression that no discount has comes back without its signs and blanks: "3%" as 3.
    const auto known = find_record(TBSC::by_expression(typed));
    return known ? known[TBSC::SCCD] : typed;
}

std::string currency_in(std::string_view text)
{
    static constexpr std::pair<std::string_view, std::string_view> signs[]
        = {{"€", "EUR"}, {"$", "USD"}, {"£", "GBP"}};
    const std::string sign = to_capitals(trim(text));
    if (sign.empty() || has_card_with_code(TBVA::code, sign))
        return std::string(text);
    // A currency may have either the sign or the letters as its symbol: for € both € and EUR are
    // looked for. The table of signs is UTF-8, and the text has to be converted before it is
    // compared.
    std::string letters = sign;
    for (const auto& [drawn, written] : signs)
        if (to_utf8(sign) == drawn)
            letters = written;
    for (const auto& currency : scan(TBVA::by_code()))
        if (const std::string known = to_capitals(trim(currency.characters(TBVA::symbol)));
            known == sign || known == letters)
            return currency[TBVA::VACD];
    const auto called = find_record(TBVA::by_name(to_utf8(trim(text))));
    return called ? called[TBVA::VACD] : std::string(text);
}

ListedDocument document_in(std::string_view text)
{
    using enum ListedDocument;
    // The first match counts, so TD04 and TD08 must stand before TD, which takes the other TD
    // codes as invoices.
    static constexpr std::pair<std::string_view, ListedDocument> beginnings[] = {{"NC", credit_note},
        {"NDC", credit_note}, {"NOTADICR", credit_note}, {"NOTACR", credit_note}, {"NOTAACR", credit_note},
        {"NOTADIACCR", credit_note}, {"NOTAACCR", credit_note}, {"TD04", credit_note}, {"TD08", credit_note},
        {"FT", invoice}, {"FAT", invoice}, {"PARC", invoice}, {"TD", invoice}, {"CLIENT", unsaid},
        {"FORNIT", unsaid}, {"RIBA", unsaid}, {"RICEVUT", unsaid}, {"BONIF", unsaid}, {"CONTANT", unsaid},
        {"RIMESS", unsaid}, {"ASSEGN", unsaid}};
    // These are too short to be beginnings and must be the whole text: C alone is unsaid, but a
    // word that begins with C isn't.
    static constexpr std::pair<std::string_view, ListedDocument> codes[]
        = {{"FA", invoice}, {"C", unsaid}, {"F", unsaid}, {"RB", unsaid}, {"BB", unsaid}, {"BO", unsaid},
            {"CONT", unsaid}, {"RD", unsaid}, {"RID", unsaid}, {"SDD", unsaid}, {"MAV", unsaid}};
    std::string letters = to_capitals(text);
    std::erase_if(letters, [](char sign) { return sign == '.' || sign == ' ' || sign == '/'; });
    // Words that hint at a credit make any other kind doubtful: "Fatt. accredito" begins as an
    // invoice but has CR in it, and becomes unknown.
    const bool may_give_back = letters.find("CR") != letters.npos || letters.find("STORN") != letters.npos;
    for (const auto& [beginning, document] : beginnings)
        if (letters.starts_with(beginning))
            return may_give_back && document != credit_note ? unknown : document;
    const auto code = std::ranges::find(codes, letters, &std::pair<std::string_view, ListedDocument>::first);
    return code == std::end(codes) ? unknown : code->second;
}

static constexpr std::string_view digits = "0123456789";

bool numbers_credit_note(std::string_view text)
{
    // What stands before the first digit is judged: "NC " of "NC 15". A text without digits, or
    // one that begins with them, is no credit note.
    const std::size_t number = text.find_first_of(digits);
    return number != text.npos && document_in(text.substr(0, number)) == ListedDocument::credit_note;
}

std::string_view document_number_in(std::string_view text, std::size_t length)
{
    text = trim(text);
    // The day is cut off only after a digit, so "Nota del fornitore 15" keeps its words. The place
    // is found in the capitals and used in the text, so both must be equally long.
    if (const std::size_t day = to_capitals(text).find(" DEL"); text.find_first_of(digits) < day)
        text = trim(text.substr(0, day));
    std::size_t blank = text.find(' ');
    // With a length of 10, "Nota di credito n. 15" loses its words up to "n. 15", which fits, and
    // then "n." for its full stop. With a length of 30 it stays whole. A single word that is too
    // long stays so.
    while (blank < text.find_first_of(digits) && (text.size() > length || text[blank - 1] == '.')) {
        text = trim(text.substr(blank));
        blank = text.find(' ');
    }
    return text;
}

bool opens_items_of(char letter, std::string_view reason)
{
    const Reason known = find_record(TBCC::by_code(to_capitals(reason)));
    // Any letter but F stands for customers, whose reasons must not be purchases.
    return known[TBCC::open_items] == lcap::opens && is_purchase(known) == (letter == 'F');
}

std::string reason_of_credit_note(char letter)
{
    const int kind = letter == 'F' ? lcat::purchase_credit_note : lcat::sales_credit_note;
    for (const auto& reason : scan(TBCC::by_code()))
        if (reason[TBCC::kind] == kind && reason[TBCC::open_items] == lcap::opens
            && reason[TBCC::vat_handling] == lcai::ordinary && !reason[any_card::deleted])
            return reason[TBCC::CACD];
    return {};
}

rules::PaymentKind payment_kind_in(std::string_view text)
{
    using enum rules::PaymentKind;
    static constexpr std::pair<std::string_view, rules::PaymentKind> words[] = {{" RIBA", bank_receipt},
        {" RB", bank_receipt}, {" RIC BANC", bank_receipt}, {" RICEVUTA BANC", bank_receipt},
        {" RICEVUTE BANC", bank_receipt}, {" BONIFICO", transfer}, {" BB", transfer}, {" CONTANTI", cash},
        {" SDD", direct_debit}, {" ASSEGN", cheque}, {" CONTRASSEGNO", on_delivery}};
    // The blank in front lets words match at their beginning only, even the first one:
    // CONTRASSEGNO isn't taken for ASSEGN. Without full stops, "R.B. 30" is found as RB.
    std::string letters = ' ' + to_capitals(text);
    std::erase(letters, '.');
    rules::PaymentKind found = none;
    for (const auto& [word, kind] : words)
        if (letters.find(word) != letters.npos && found != kind) {
            // Two words of the same kind agree, as in "RiBa RB"; a second kind makes the text
            // ambiguous.
            if (found != none)
                return none;
            found = kind;
        }
    return found;
}

}
