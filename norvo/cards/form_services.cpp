/*
 * Hands the forms library its callbacks and checks in one call, and keeps a queue of work that
 * card_idle() runs in a later turn.
 */
#include "norvo/cards/form_services.h"

#include "kt4/forms/form.h"
#include "kt4/forms/form_notes.h"
#include "norvo/cards/conversions.h"
#include "norvo/cards/field_checks.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/lookup.h"
#include "norvo/cards/variant_labels.h"
#include "norvo/session/session.h"

#include <vector>

namespace norvo {

void install_form_services()
{
    FormCallbacks callbacks;
    callbacks.alert = [](FMDesc&, std::int32_t code) { return alert_at_field(code); };
    callbacks.reason = refusal_in_words;
    callbacks.list = common_list;
    callbacks.command = [](FMDesc& form, const platform::Event& event) { return form_command(form, event); };
    callbacks.label = label_of_variant;
    FMInit(std::move(callbacks));
    FMSetMeaning(meaning_of);
    FMSetDecimalsAdvice("Quanti sono si sceglie in Manutenzione > Impostazioni dell'azienda, Archivio");
    install_field_checks();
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
    // The queue is emptied before the first piece of work runs. Work that calls when_idle() again
    // therefore waits for the next turn, and can't change the vector that is being walked.
    for (const auto& work : std::exchange(waiting, {}))
        work();
}

}
