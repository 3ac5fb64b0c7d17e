#include "norvo/cards/first_question.h"

#include "kt4/forms/form.h"
#include "norvo/cards/card.h"
#include "norvo/session/session.h"

namespace norvo {

std::int32_t ask_first(const CardLogic& card, std::int32_t answer)
{
    if (!card.window || !warns(answer))
        return answer;
    return formalert(answer) > 0 ? form_answer::enter_again : 0;
}

}
