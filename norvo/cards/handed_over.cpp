/*
 * Keeps two procedures that are installed from elsewhere, so that cards can call them without
 * knowing who provides them. Until then hand_over() refuses and as_it_left() answers with an empty
 * text; installing nullptr brings that back.
 */
#include "norvo/cards/handed_over.h"

#include "common/errors.h"

namespace norvo {

static HandOver installed = nullptr;
static AsItLeft installed_as_it_left = nullptr;

void install_hand_over(HandOver procedure)
{
    installed = procedure;
}

Result hand_over(const archinfo& archive, Card& card, ConstBytes document)
{
    return installed ? installed(archive, card, document) : Result(refusal::not_permitted);
}

void install_as_it_left(AsItLeft procedure)
{
    installed_as_it_left = procedure;
}

std::string as_it_left(const archinfo& archive, std::int32_t card)
{
    return installed_as_it_left ? installed_as_it_left(archive, card) : std::string();
}

}
