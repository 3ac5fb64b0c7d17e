/*
 * Fits a listed bank account and a long name into the fields of a customer's or supplier's record.
 * An account passes through iban_in, which gives it in capitals without blanks or gives nothing;
 * take_iban then checks that form, finds or adds the bank and fills the account's fields. A name
 * goes its own way through take_long_name, which spreads it over two fields.
 */
#include "norvo/upkeep/party_text.h"
#include "norvo/exchange/plain_text.h"

#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "kt4/base/text.h"
#include "norvo/accounting/banks.h"
#include "norvo/session/session.h"
#include "records/DBBA.h"
#include "rules/bank_account.h"

#include <algorithm>

namespace norvo {

std::string iban_in(std::string_view text)
{
    constexpr std::size_t shortest = 15;
    std::string iban = to_capitals(text);
    std::erase(iban, ' ');
    const auto is_letter = [](char sign) { return sign >= 'A' && sign <= 'Z'; };
    const bool is_one = iban.size() >= shortest && is_letter(iban[0]) && is_letter(iban[1])
        && is_digit(iban[2]) && is_digit(iban[3]);
    return is_one ? iban : std::string();
}

std::int32_t take_iban(RecordRef<DBCF::Stored> party, const std::string& iban, Writing pass)
{
    if (iban.size() != rules::iban_length || !iban.starts_with("IT"))
        return warning::account_abroad;
    if (!rules::is_good_iban(iban))
        return warning::iban_against_its_digits;
    const rules::Iban parts = rules::split_iban(iban);
    const auto named = find_branch(utf8_to_capitals(party[DBCF::CFCB]));
    // The bank on the card stays when both its codes match the IBAN's; otherwise the directory is
    // searched by the IBAN.
    const bool is_its_bank = named && named->abi == parts.abi && named->cab == parts.cab;
    const auto known = is_its_bank ? named : look_for_banca_from_iban(iban);
    std::string bank = known ? known->code : "";
    // Only a committing pass adds the bank; any other leaves the code of an unknown one blank. A
    // failure here returns before the party's fields are touched.
    if (!known && pass == Writing::commit) {
        bank = get_first_good_bacd(bank_code_for(utf8_to_capitals(party[DBCF::CFCD]))).value_or("");
        if (!get_permission(DBBA::code, right::create)
            || !add_branch({bank, "Banca " + bank, parts.country, parts.abi, parts.cab}).ok())
            return warning::bank_missing;
    }
    party.set(DBCF::CFCB, bank)
        .set(DBCF::CFIC, parts.check_digits)
        .set(DBCF::CFII, parts.cin)
        .set(DBCF::CFCC, parts.account);
    return 0;
}

std::int32_t take_long_name(std::span<std::byte> record, ConstBytes stored, const Field& first,
    const Field& second, std::string_view name)
{
    // The blank may stand right after the field's last place: with a length of 11, "ROSSI MARIO E
    // FIGLI" splits into "ROSSI MARIO" and "E FIGLI". A name that fits would be split too, so
    // callers pass only longer ones.
    const std::size_t end = name.rfind(' ', first.length);
    if (end == name.npos || !stored::is_blank(second, record))
        return warning::text_was_cut;
    const std::string_view rest = trim(name.substr(end));
    const std::string_view known = stored::characters(second.in(stored));
    if (!known.empty() && folded(known) != folded(rest))
        return warning::text_was_cut;
    stored::put_characters(first.in(record), trim(name.substr(0, end)));
    stored::put_characters(second.in(record), rest);
    return rest.size() > second.length ? warning::text_was_cut : 0;
}

}
