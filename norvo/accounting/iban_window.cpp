/*
 * Runs a form with an IBAN, a bank code and a bank name. It opens with a proposed code and name,
 * and each check of the IBAN looks its bank up again, which fills the other two fields and locks
 * or opens them. Storing copies the texts into the window's members and adds the bank if it is
 * still unknown. The result is built from those members, so it is asked for only after the dialog
 * was confirmed.
 */
#include "norvo/accounting/iban_window.h"

#include "common/errors.h"
#include "norvo/accounting/banks.h"
#include "norvo/cards/dialog.h"
#include "norvo/session/session.h"
#include "records/DBBA.h"
#include "rules/bank_account.h"

namespace norvo {

static constexpr int iban_window = 12501;

static constexpr Code iban_field = id("IBAN");
static constexpr Code code_field = id("BACD");
static constexpr Code name_field = id("BADE");

namespace {

class IbanWindow final : public FormDialog {
public:
    IbanWindow(std::string_view proposed_code, std::string_view proposed_name)
        : proposed_code(proposed_code)
        , proposed_name(proposed_name)
    {
    }

    NewIban confirmed() const { return {bank_code, rules::split_iban(iban)}; }

private:
    void load() override { propose_bank(); }
    std::int32_t check(Code field) override;
    bool store() override;
    void propose_bank();
    void find_bank();
    bool add_bank();

    const std::string proposed_code;
    const std::string proposed_name;
    std::string iban;  // without blanks; both: as confirmed
    std::string bank_code;
};

}

void IbanWindow::propose_bank()
{
    // When no free code is found, both fields stay as they are. Without a proposed name a code of
    // B7 gives "Banca B7".
    if (const auto code = get_first_good_bacd(proposed_code)) {
        set_text(code_field, *code);
        set_text(name_field, proposed_name.empty() ? "Banca " + *code : proposed_name);
    }
}

// A bank that is known keeps its code and name.
void IbanWindow::find_bank()
{
    // The option is set both ways, so the fields open again when a known bank's IBAN gives way to
    // that of an unknown one.
    const auto known = look_for_banca_from_iban(text(iban_field));
    for (const Code field : {code_field, name_field})
        ignore(FMSetOpt(*form, field, forms::field_flag::not_editable, known.has_value()),
            "they are in the form");
    if (known) {
        set_text(code_field, known->code);
        set_text(name_field, known->name);
    } else {
        // The code and name of a bank found for an earlier IBAN mustn't stay, so the proposal is
        // written over them, and over what was typed there too.
        propose_bank();
    }
}

// Letters show an IBAN in groups.
std::int32_t IbanWindow::check(Code field)
{
    if (field == code_field)
        return find_branch(text(code_field)) ? refusal::code_taken : 0;
    if (field != iban_field)
        return 0;
    // This local text hides the member of the same name, which is set only on storing.
    std::string iban = text(iban_field);
    std::erase(iban, ' ');
    set_text(iban_field, iban);
    find_bank();
    // An empty IBAN passes here and is refused on storing; a wrong one only gets a warning.
    return iban.empty() || rules::is_good_iban(iban) ? 0 : warning::wrong_bank_account;
}

bool IbanWindow::add_bank()
{
    if (!permitted_from_id(DBBA::code, right::create))
        return false;
    const rules::Iban parts = rules::split_iban(iban);
    const Result added = add_branch({bank_code, text(name_field), parts.country, parts.abi, parts.cab});
    if (!added.ok())
        Kt2Err(added, id("IBAN"), bank_code, 0);
    return added.ok();
}

bool IbanWindow::store()
{
    iban = text(iban_field);
    bank_code = text(code_field);
    if (!iban.empty() && !bank_code.empty()) {
        // A bank found now wins over the typed code, or else the same bank would be added twice.
        const auto known = look_for_banca_from_iban(iban);  // perhaps a colleague's, added meanwhile
        if (known)
            bank_code = known->code;
        // Adding reads both members, so they must have been set above.
        return known || add_bank();
    }
    formalert(refusal::code_missing);
    WM_Focus(window, record, id("FM01"), iban.empty() ? 1 : 2);
    return false;
}

std::optional<NewIban> open_cf_ibanw(std::string_view proposed_code, std::string_view proposed_name)
{
    IbanWindow window(proposed_code, proposed_name);
    return window.run(iban_window, "Nuovo IBAN") ? std::optional(window.confirmed()) : std::nullopt;
}

}
