/*
 * Turns a refusal or a warning into a question where somebody can answer it, and the answer into a
 * code for the calling card. Both forms of ask_before_save that take a field end in the plain one,
 * which asks.
 */
#include "norvo/cards/first_question.h"

#include "kt4/forms/form.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"

namespace norvo {

std::int32_t alert_at_field(std::int32_t code)
{
    if (!warns(code) || unattended())
        return formalert(code);
    return agreed(form_error_text(code), "&Continua") ? -1 : 1;
}

std::int32_t ask_first(const CardLogic& card, std::int32_t answer)
{
    if (!card.window || !warns(answer))
        return answer;
    // Staying at the field (above 0) becomes enter_again; -1, for going on, becomes 0.
    return alert_at_field(answer) > 0 ? form_answer::enter_again : 0;
}

std::int32_t ask_before_save(CardLogic& card, std::int32_t warning, FieldId field, int row)
{
    // The caller gets the warning itself back, not what refuse_at() answered.
    if (!card.window)
        return card.goes_on(card.refuse_at(field, warning, row)) ? 0 : warning;
    return ask_before_save(card, form_error_text(warning), field, row);
}

std::int32_t ask_before_save(CardLogic& card, const std::string& question, FieldId field, int row)
{
    const std::int32_t answer = card.window ? ask_before_save(question) : 0;
    return answer == 0 ? 0 : card.refuse_at(field, answer, row);
}

std::int32_t ask_before_save(const std::string& question)
{
    return question.empty() || agreed(question, "Salva &così") ? 0 : database::code::cancelled;
}

}
