#include "norvo/cards/form_services.h"

#include "kt4/base/check.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "kt4/forms/form.h"
#include "norvo/cards/conversions.h"
#include "norvo/cards/lookup.h"
#include "norvo/cards/variant_labels.h"
#include "norvo/session/session.h"
#include "rules/tax_code.h"
#include "rules/vat_number.h"

#include <vector>

namespace norvo {

// ---- The checks that fields name by number

static constexpr int vat_number_check = 16;
static constexpr int tax_code_check = 17;
static constexpr std::int32_t doubtful_vat_number = -4013;
static constexpr std::int32_t doubtful_tax_code = -4014;

// Foreign firms have none, or a plain 0.
static Result vat_number_syntax(std::string_view text, int)
{
    using rules::VatNumber;
    const bool has_none = trim(text).empty() || trim(text) == "0";
    return has_none || rules::check_vat_number(text) == VatNumber::good ? 0 : doubtful_vat_number;
}

static Result tax_code_syntax(std::string_view text, int)
{
    using rules::TaxCode;
    if (trim(text).empty() || rules::check_tax_code(text) == TaxCode::good)
        return 0;
    return trim(text).size() == 11 ? doubtful_vat_number : doubtful_tax_code;
}

// Accounts are typed with whatever separator lies at hand.
static int account_character(std::intptr_t, int, int character)
{
    if (character == ',' || character == ';')
        return '.';
    return character == '=' ? '#' : character;
}

// Day and month alone mean this year.
static void complete_date(std::string& text)
{
    if (text.size() == 4)
        text += date_text(today(), 0).substr(4, 2);
}

static void install_checks()
{
    const Result installed[] = {
        CKSetSyntaxCheck(vat_number_check, {vat_number_syntax, 0}),
        CKSetSyntaxCheck(tax_code_check, {tax_code_syntax, 0}),
        CKSetByCharCheck(vat_number_check, account_character),
        CKSetAdjustProc(field_check::date, {complete_date, nullptr}),
    };
    for (const Result& result : installed)
        if (!result.ok())
            Kt2Err(result, id("FCHK"), {}, 0);
}

void install_form_services()
{
    FormCallbacks callbacks;
    callbacks.alert = [](FMDesc&, std::int32_t code) { return formalert(code); };
    callbacks.reason = refusal_in_words;
    callbacks.list = common_list;
    callbacks.command = [](FMDesc& form, const platform::Event& event) { return form_command(form, event); };
    callbacks.label = label_of_variant;
    FMInit(std::move(callbacks));
    install_checks();
    install_conversions();
}

// ---- Work that waits

static std::vector<std::function<void()>> waiting;

void when_idle(std::function<void()> work)
{
    waiting.push_back(std::move(work));
}

void card_idle()
{
    for (const auto& work : std::exchange(waiting, {}))
        work();
}

}
