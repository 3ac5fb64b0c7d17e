// Customers and suppliers as another program's list has them: by its own codes, with names in one line and an
// account as an IBAN.
#include "common/errors.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/trade/nations.h"
#include "norvo/upkeep/list_line.h"
#include "norvo/upkeep/party_text.h"
#include "records/DBPA.h"
#include "records/TBXF.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo {

void ListLine::name_party()
{
    if (list.lines_are != PartyLines::cards)
        take_as_site_or_contact();
    complete_code();
    complete_names();
}

void ListLine::complete_party()
{
    complete_names();  // his card is known now
    complete_nation();
    complete_account();
}

// Of those who are new here.
bool ListLine::knows_or_asks_whose() const
{
    return wish.does == TextImport::Does::store && (list.letter != 0 || wish.by == ImportedBy::person);
}

// As his line says it, or the whole list.
char ListLine::letter_of_kind() const
{
    return letter != 0 ? letter : list.letter;
}

static bool is_plain_code(std::string_view code)
{
    return std::ranges::all_of(
        code, [](char sign) { return is_digit(sign) || kt2isalpha(sign) || sign == '.' || sign == '-'; });
}

// Too long for ours. C0000012 may be one of them that somebody mistyped.
bool ListLine::is_long_code_of_other_program(std::string_view code) const
{
    const bool looks_like_ours = strnicmp(code, "C", 1) == 0 || strnicmp(code, "F", 1) == 0;
    return knows_or_asks_whose() && is_plain_code(code) && !is_too_long(code, DBCF::CFCA.length)
        && !(looks_like_ours && has_only_digits(code.substr(1)));
}

// In the program before, of somebody who has come from it.
static bool is_code_there(const std::string& code)
{
    std::string own = code;
    return find_named_card(DBPA::code, DBPA::party, 0, own) != 0 || own != code;
}

// FER01 is a customer there, and CHI01 a supplier. What left from here has our codes, whatever they are.
bool ListLine::is_of_other_program(const std::string& code) const
{
    if (!knows_or_asks_whose() || code.empty())
        return false;
    if (has_only_digits(code) || !long_code.empty())
        return true;
    if (!is_plain_code(code) || code.size() == 1 || rules::is_numbered_party(code) || left_from_here())
        return false;
    if (const char kind = letter_of_kind())
        return code[0] != kind;
    return !has_card_with_code(DBCF::code, code) && (list.has_codes_of_names || is_code_there(code));
}

// "Cliente" may stand over names or over codes, and these may be the other program's. Whoever is called a
// supplier gets a supplier's code.
void ListLine::complete_code()
{
    using enum rules::AccountKind;
    RecordRef<DBCF::Stored> party {std::span(record)};
    const std::string listed = to_capitals(long_code.empty() ? party.characters(DBCF::CFCD) : long_code);
    if (is_of_other_program(listed)) {
        if (!party.blank(DBCF::CFCA))
            return void(wrong = {refusal::neither_customer_nor_supplier, DBCF::CFCD.id});
        party.set(DBCF::CFCA, to_utf8(listed)).set(DBCF::CFCD, "");
        add(DBCF::CFCA);
    }
    if (!party.blank(DBCF::CFCD))
        return;
    const std::string name = utf8_to_capitals(party[DBCF::CFDE]);
    const rules::AccountKind kind = rules::account_kind(name);
    if ((kind == customer || kind == supplier) && has_only_digits(name.substr(1))) {
        party.set(DBCF::CFCD, name);
        leave_out(DBCF::CFDE);
        if (!has_card_with_code(DBCF::code, name))
            wrong = {refusal::not_in_table, DBCF::CFCD.id};
    } else if (party[DBCF::summary] > static_cast<int>(TBXF::customer_summaries.size())) {
        party.set(DBCF::CFCD, "F");
    } else if (const char listed_kind = letter_of_kind()) {
        party.set(DBCF::CFCD, std::string(1, listed_kind));
    } else if (!party.blank(DBCF::summary)) {
        party.set(DBCF::CFCD, "C");
    }
    add(DBCF::CFCD);
}

// The list of codes has one place for all countries outside the Union: the papers need the name.
void ListLine::complete_nation()
{
    RecordRef<DBCF::Stored> party {std::span(record)};
    if (nation_of_code == 0 || party[DBCF::CFCI] != outside_union || !party.blank(DBCF::CFNA))
        return;
    party.set(DBCF::CFNA, nation_of_code);
    add(DBCF::CFNA);
}

// Private customers may stand in a list by these alone, and firms by a "Nome".
void ListLine::join_names()
{
    RecordRef<DBCF::Stored> party {std::span(record)};
    const bool has_surname = !party.blank(DBCF::CFCM);
    if (!party.blank(DBCF::CFDE) || (!has_surname && party.blank(DBCF::CFNM))
        || has_card_with_code(DBCF::code, to_capitals(party.characters(DBCF::CFCD))))
        return;
    const std::string name(trim(party[DBCF::CFCM] + ' ' + party[DBCF::CFNM]));
    if (is_too_long(from_utf8(name), DBCF::CFDE.length))
        long_name = from_utf8(name);
    else
        party.set(DBCF::CFDE, name);
    add(DBCF::CFDE);
    if (has_surname)
        return;
    party.set(DBCF::CFNM, "");
    leave_out(DBCF::CFNM);
}

void ListLine::complete_names()
{
    join_names();
    const std::string code = utf8_to_capitals(RecordView<DBCF::Stored>(record)[DBCF::CFCD]);
    complete_name(find_record(DBCF::by_code(code)).bytes(), DBCF::CFDE, DBCF::CFDX);
}

void ListLine::complete_account()
{
    if (iban.empty())
        return;
    leave_out(DBCF::CFCC);
    if (const std::int32_t answer = take_iban(RecordRef<DBCF::Stored>(record), iban, wish.pass))
        return cards.warn(answer, DBCF::CFCC.id);
    for (const Field& field : {Field(DBCF::CFCB), Field(DBCF::CFIC), Field(DBCF::CFII), Field(DBCF::CFCC)})
        add(field);
}

}
