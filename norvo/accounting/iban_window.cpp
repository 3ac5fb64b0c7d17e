#include "norvo/accounting/iban_window.h"

#include "kt4/windows/window.h"
#include "norvo/accounting/banks.h"
#include "norvo/session/field_text.h"
#include "norvo/session/session.h"
#include "rules/bank_account.h"

#include <algorithm>

namespace norvo {

static constexpr int iban_window = 12501;
static constexpr Code form_object = id("FM01");
static constexpr Code buttons_object = id("buts");

static constexpr Code iban_field = id("IBAN");
static constexpr Code code_field = id("BACD");
static constexpr Code name_field = id("BADE");

static constexpr std::int32_t missing = -2001;
static constexpr std::int32_t code_used = -2017;
static constexpr std::int32_t doubtful_iban = -4031;

static std::string text(FMDesc& form, Code field)
{
    return field_text(field_bytes(FMKt2Image(form), field));
}

static void set_text(FMDesc& form, Code field, std::string_view text)
{
    store_text(field_bytes(FMKt2Image(form), field), from_utf8(text));
    ignore(FMFieldUpdate(form, field), "the field is in the form");
}

static void propose_bank(FMDesc& form, const std::string& wanted)
{
    if (const auto code = get_first_good_bacd(wanted)) {
        set_text(form, code_field, *code);
        set_text(form, name_field, "Banca " + *code);
    }
}

// A bank that is known keeps its code and name.
static std::int32_t iban_changed(FMDesc& form, const std::string& proposed_code)
{
    std::string iban = text(form, iban_field);
    std::erase(iban, ' ');
    set_text(form, iban_field, iban);
    const auto known = look_for_banca_from_iban(iban);
    for (const Code field : {code_field, name_field})
        ignore(FMSetOpt(form, field, forms::field_flag::not_editable, known.has_value()),
            "they are in the form");
    if (known) {
        set_text(form, code_field, known->code);
        set_text(form, name_field, known->name);
    } else {
        propose_bank(form, proposed_code);
    }
    return iban.empty() || rules::is_good_iban(iban) ? 0 : doubtful_iban;
}

static std::int32_t cfp_ibanw(FMDesc& form, Code field, int phase, const std::string& proposed_code)
{
    if (phase == form_phase::accept_ends || phase == form_phase::whole)
        return text(form, iban_field).empty() || text(form, code_field).empty() ? missing : 0;
    if (phase <= 0)
        return 0;
    if (field == iban_field)
        return iban_changed(form, proposed_code);
    return field == code_field && find_branch(text(form, code_field)) ? code_used : 0;
}

namespace {

struct Question {
    std::string proposed_code;
    NewIban answer;
};

}

static std::int32_t IBANWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    Question& question = *reinterpret_cast<Question*>(record_owner(record));
    const FormHandle form = object_form(record, form_object);
    if (message == WMMessage::open_layout) {
        WMSetField(
            record, form_object, [&question](FMDesc& form, Code field, int phase, std::span<std::byte>) {
                return cfp_ibanw(form, field, phase, question.proposed_code);
            });
    } else if (message == WMMessage::set && object == 0) {
        propose_bank(*form, question.proposed_code);
        WM_Focus(window, record, form_object, 1);
    } else if (message == WMMessage::idle) {
        constexpr std::uint32_t confirm = 1, cancel = 2;
        WMSendMsg(window, record, buttons_object, WMMessage::hilite, 0,
            FMModified(*form) ? confirm | cancel : cancel);
    } else if (message == WMMessage::action && object == buttons_object) {
        if (data == 2) {
            set_close_request(record, -1);
        } else if (WMGetWindow(window, record) <= 0) {
            question.answer = {text(*form, iban_field), text(*form, code_field), text(*form, name_field)};
            set_close_request(record, 1);
        }
    }
    return 0;
}

std::optional<NewIban> open_cf_ibanw(std::string_view proposed_code)
{
    Question question {std::string(proposed_code), {}};
    WMRecord* window = open_modal({.descriptor = iban_window, .title = "Nuovo IBAN"}, IBANWProc,
        reinterpret_cast<std::intptr_t>(&question));
    return run_modal(window) == 1 ? std::optional(question.answer) : std::nullopt;
}

}
