/*
 * Looks up, numbers and stores bank branches, and runs the card of an account that the company has
 * with one. On that card the branch comes first: its country and numbers are copied in, and from
 * them follow the full account number, the CIN and then the IBAN. The window for an IBAN fills the
 * same fields in one go. Before the card is saved, checked() copies the branch again and judges
 * the IBAN that results.
 */
#include "norvo/accounting/banks.h"

#include "common/corrections.h"
#include "common/errors.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/iban_window.h"
#include "norvo/session/records.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBEF.h"
#include "rules/bank_account.h"
#include "rules/money.h"

namespace norvo {

// ---- The directory

static Branch read_branch(const Record<DBBA::Stored>& bank)
{
    return {bank[DBBA::BACD], bank[DBBA::BADE], bank[DBBA::BAPI], bank[DBBA::BAAB], bank[DBBA::BACA]};
}

std::optional<Branch> find_branch(std::string_view code)
{
    if (code.empty())
        return {};
    const auto bank = find_record(DBBA::by_code(code));
    return bank ? std::optional(read_branch(bank)) : std::nullopt;
}

// Branches abroad may have the same numbers.
std::optional<Branch> look_for_banca_from_iban(std::string_view iban)
{
    if (iban.size() != rules::iban_length)
        return {};
    const rules::Iban wanted = rules::split_iban(iban);
    // The key holds only the two numbers, so the country is compared record by record, and the
    // first match wins.
    auto same_numbers = scan(DBBA::by_coordinates(wanted.abi, wanted.cab));
    for (const auto& record : same_numbers)
        if (const Branch branch = read_branch(record); branch.country == wanted.country)
            return branch;
    // A scan that broke off ends like one without a match, so its result is looked at before the
    // answer is none.
    check_normal_error_after_scan(same_numbers.result());
    return {};
}

std::optional<std::string> get_first_good_bacd(std::string code)
{
    while (has_record(DBBA::by_code(code))) {
        std::size_t place = code.size();
        // Looks from the end for a character that can still go up, and never touches the first
        // one. What stands to its right isn't set back: B0000A gives B0000B, but B0000Z gives
        // B0001Z. Every step raises a character, so the search comes to an end.
        while (--place > 0 && code[place] > 'Y') { }
        if (place == 0)
            return {};
        ++code[place];
    }
    return code;
}

std::string bank_code_for(std::string party)
{
    // Zeros go at the end, and a code too long for the field is cut: with six places C12 becomes
    // C12000 and then B12000. An empty code is also long enough for substr after this.
    party.resize(DBBA::BACD.length, '0');
    return 'B' + party.substr(1);
}

Result add_branch(const Branch& branch)
{
    Record<DBBA::Stored> bank;
    bank.set(DBBA::BACD, branch.code).set(DBBA::BADE, branch.name).set(DBBA::BAPI, branch.country);
    return store_record(bank.set(DBBA::BAAB, branch.abi).set(DBBA::BACA, branch.cab), 0);
}

void branch_rules(CardLogic&, Rules& r)
{
    r.starts_with(DBBA::BAPI, "IT");
    // The country is among them because only Italian numbers are filled: 3069 typed before IT
    // becomes 03069 when IT is entered.
    for (const FieldId part : {DBBA::BAAB, DBBA::BACA, DBBA::BAPI})
        r.changed(part, [](CardLogic& bank) { return fill_coordinates(bank), 0; });
}

// ---- The company's accounts

namespace {

using namespace DBBZ;
using namespace DBBZ::FM01;

class CompanyBank : public CardLogic {
    void rules(Rules& r) override;
    std::int32_t checked() override;
    std::int32_t may_delete(std::int32_t bank) override;
    void command(Code object, int button) override;

    void bz_display_banca();
    void fill_account();
    void proponi_codice_cin();
    std::string iban() const;
    std::string name_of_bank() const;
};

void CompanyBank::rules(Rules& r)
{
    CardLogic::rules(r);
    r.on({BZBA}, [this](CardLogic&) { bz_display_banca(); });
    // fill_account needs the country and proponi_codice_cin the numbers that bz_display_banca
    // copies from the branch. The account is filled before the CIN is calculated.
    for (const FieldId part : {BZBA, BZCC})
        r.changed(part, [this](CardLogic&) { return fill_account(), proponi_codice_cin(), 0; });
    r.on({BZBA, BZCC, BZCI, BZCH}, [this](CardLogic&) { set_text(BZBB, iban()); });
    r.on({BZBC, BZBU}, [](CardLogic& card) { card.set(BZSD, rules::sum(card[BZBC], -card[BZBU])); });
    r.on({BZDC, BZDU}, [](CardLogic& card) { card.set(BZSU, rules::sum(card[BZDC], -card[BZDU])); });
}

std::int32_t CompanyBank::may_delete(std::int32_t bank)
{
    const std::string code = record_by_id<DBBZ::Stored>(bank)[BZCD];
    // One bill that is neither paid nor in a list is enough to stop the search and give the
    // warning.
    for (const auto& bill : scan(DBEF::by_due_date()))
        if (bill[DBEF::our_bank] == code && !bill[DBEF::in_list] && !bill[DBEF::paid])
            return warning::bank_has_bills;
    return 0;
}

// A code that no branch has is refused at its field, and what stood there stays.
void CompanyBank::bz_display_banca()
{
    static constexpr std::pair<Field, TypedField<DBBA::Stored, std::string>> shown[]
        = {{BZDE, DBBA::BADE}, {BZIN, DBBA::BAin}, {BZLO, DBBA::BAlo}, {BZCP, DBBA::BAcp}, {BZPV, DBBA::BApr},
            {BZAB, DBBA::BAAB}, {BZCA, DBBA::BACA}, {BZRG, DBBA::BAgr}, {BZPI, DBBA::BAPI}};
    const auto bank = find_record(DBBA::by_code(text(BZBA)));
    // A blank code passes too: no record is found then, and its empty fields clear those of the
    // card.
    if (bank || blank(BZBA))
        for (const auto& [field, from] : shown)
            set_text(field, bank[from]);
}

// Files and letters to the bank want an Italian account in full: 4521 is typed, 000000004521 stands there.
void CompanyBank::fill_account()
{
    const std::string account = text(BZCC);
    // An account abroad stays as typed, and one that is long enough isn't touched.
    if (text(BZPI) == "IT" && account.size() < rules::full_account(account).size())
        set_text(BZCC, rules::full_account(account));
}

void CompanyBank::proponi_codice_cin()
{
    const std::string account = text(BZCC);
    // Calculated on the full account even where the field holds a shorter one. Without an account
    // the CIN is cleared.
    const std::string coordinates = text(BZAB) + text(BZCA) + rules::full_account(account);
    set_text(BZCI, account.empty() ? std::string() : std::string(1, rules::calc_cin(coordinates)));
}

std::string CompanyBank::iban() const
{
    return rules::joined({text(BZPI), text(BZCH), text(BZCI), text(BZAB), text(BZCA), text(BZCC)});
}

// Customers at the same branch read it on their invoices: "Conto BPM" is no bank, "Banca BPM" is.
std::string CompanyBank::name_of_bank() const
{
    const std::string account = folded(from_utf8(text(BZde)));
    // A name is replaced only when the card has a code to put after "Banca"; otherwise it stays,
    // account or not.
    const bool names_account = account.find("CONTO") != account.npos || account.find("C/C") != account.npos;
    return names_account && !blank(BZCD) ? "Banca " + text(BZCD) : text(BZde);
}

// BPM proposes BPM000 for a bank that isn't known yet. The caret goes to what the IBAN has filled.
void CompanyBank::command(Code object, int)
{
    if (object != id("xbut") || !holder->edit())
        return;
    std::string proposed_code = blank(BZCD) ? "B" : text(BZCD);
    proposed_code.resize(BZCD.length, '0');
    const auto taken = open_cf_ibanw(proposed_code, name_of_bank());
    if (!taken)
        return;
    set(BZBA, taken->bank_code);
    // Has to follow the new BZBA and precede iban(), which reads the country and the branch
    // numbers that are copied here.
    bz_display_banca();
    set(BZCH, taken->parts.check_digits);
    set(BZCI, taken->parts.cin);
    set(BZCC, taken->parts.account);
    set_text(BZBB, iban());
    changed = true;
    holder->go_to(BZBA);
}

// Invoices ask for the money there. Who has the card open may have corrected the branch meanwhile.
std::int32_t CompanyBank::checked()
{
    bz_display_banca();
    set_text(BZBB, iban());
    if (rules::is_good_iban(iban()))
        return 0;
    // When check_iban finds nothing to object to, the caret goes to the check digits, else to the
    // account.
    return refuse_at(rules::check_iban(iban()) == 0 ? BZCH : BZCC, warning::wrong_bank_account);
}

}

std::unique_ptr<CardLogic> new_company_bank()
{
    return std::make_unique<CompanyBank>();
}

}
