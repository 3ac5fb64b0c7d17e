#include "norvo/accounting/banks.h"

#include "database/records.h"
#include "norvo/cards/keys.h"
#include "norvo/session/field_text.h"
#include "norvo/session/records.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "rules/bank_account.h"
#include "rules/money.h"

#include <array>

namespace norvo {

// ---- The directory

static constexpr Code branches = id("DBBA");
using BranchRecord = std::array<std::byte, DBBA::record_length>;

static std::string branch_key(std::string_view code)
{
    return padded(from_utf8(code), DBBA::BACD);
}

static Branch read_branch(std::span<const std::byte> record)
{
    const auto text = [record](const Field& field) { return field_text(field.in(record)); };
    return {text(DBBA::BACD), text(DBBA::BADE), text(DBBA::BAPI), text(DBBA::BAAB), text(DBBA::BACA)};
}

std::optional<Branch> find_branch(std::string_view code)
{
    if (code.empty())
        return {};
    const auto record = record_with_key(branches, key_bytes(branch_key(code)));
    return record.empty() ? std::nullopt : std::optional(read_branch(record));
}

// Branches abroad may have the same numbers.
std::optional<Branch> look_for_banca_from_iban(std::string_view iban)
{
    if (iban.size() != rules::iban_length)
        return {};
    const rules::Iban wanted = rules::split_iban(iban);
    auto same_numbers = scan(DBBA::by_coordinates(wanted.abi, wanted.cab));
    for (const auto& record : same_numbers)
        if (const Branch branch = read_branch(record); branch.country == wanted.country)
            return branch;
    check_normal_error_after_scan(same_numbers.result());
    return {};
}

std::optional<std::string> get_first_good_bacd(std::string code)
{
    while (ZRTKeyExists(branches, 1, key_bytes(branch_key(code)))) {
        std::size_t place = code.size();
        while (--place > 0 && code[place] > 'Y') { }
        if (place == 0)
            return {};
        ++code[place];
    }
    return code;
}

Result add_branch(const Branch& branch)
{
    BranchRecord record {};
    ZeroKt2Image(LockCard(*getnamedarchinfo(branches), record));
    const auto store = [&record](const Field& field, std::string_view text) {
        store_text(field.in(std::span<std::byte>(record)), from_utf8(text));
    };
    store(DBBA::BACD, branch.code);
    store(DBBA::BADE, branch.name);
    store(DBBA::BAPI, branch.country);
    store(DBBA::BAAB, branch.abi);
    store(DBBA::BACA, branch.cab);
    return ZRTPutRecordFromRecID(branches, 0, record);
}

void branch_rules(CardLogic&, Rules& r)
{
    r.starts_with(DBBA::BAPI, "IT");
}

// ---- The company's accounts

namespace {

using namespace DBBZ;
using namespace DBBZ::FM01;

class CompanyBank : public CardLogic {
    void rules(Rules& r) override;
    std::int32_t checked() override;

    void show_branch();
    void propose_cin();
    std::string iban() const;
    void show_available(FieldId available, FieldId granted, FieldId used);
};

void CompanyBank::rules(Rules& r)
{
    CardLogic::rules(r);
    r.on({BZBA}, [this](CardLogic&) { show_branch(); });
    for (const FieldId part : {BZBA, BZCC})
        r.changed(part, [this](CardLogic&) { return propose_cin(), 0; });
    r.on({BZBA, BZCC, BZCI, BZCH}, [this](CardLogic&) { set_text(BZBB, iban()); });
    r.on({BZBC, BZBU}, [this](CardLogic&) { show_available(BZSD, BZBC, BZBU); });
    r.on({BZDC, BZDU}, [this](CardLogic&) { show_available(BZSU, BZDC, BZDU); });
}

// A code that no branch has is refused at its field, and what stood there stays.
void CompanyBank::show_branch()
{
    static constexpr std::pair<Field, Field> shown[]
        = {{BZDE, DBBA::BADE}, {BZIN, DBBA::BAin}, {BZLO, DBBA::BAlo}, {BZCP, DBBA::BAcp}, {BZPV, DBBA::BApr},
            {BZAB, DBBA::BAAB}, {BZCA, DBBA::BACA}, {BZRG, DBBA::BAgr}, {BZPI, DBBA::BAPI}};
    const bool none = blank(BZBA);
    const auto record = none ? std::vector<std::byte>() : record_with_key(branches, value(BZBA));
    if (record.empty() && !none)
        return;
    for (const auto& [field, from] : shown)
        set_text(field, none ? std::string() : field_text(from.in(std::span(record))));
}

void CompanyBank::propose_cin()
{
    const std::string account = text(BZCC);
    const std::string coordinates = text(BZAB) + text(BZCA) + rules::full_account(account);
    set_text(BZCI, account.empty() ? std::string() : std::string(1, rules::calc_cin(coordinates)));
}

std::string CompanyBank::iban() const
{
    return rules::joined({text(BZPI), text(BZCH), text(BZCI), text(BZAB), text(BZCA), text(BZCC)});
}

void CompanyBank::show_available(FieldId available, FieldId granted, FieldId used)
{
    LIEUVal(value(available)) = rules::sum(value(granted), -rules::LireEuro(value(used)));
    show(available);
}

std::int32_t CompanyBank::checked()
{
    if (rules::check_iban(iban()) == 0)
        return 0;
    wrong_field = BZCC.id;
    return doubtful_coordinates;
}

}

std::unique_ptr<CardLogic> new_company_bank()
{
    return std::make_unique<CompanyBank>();
}

}
