#include "norvo/cards/handed_over.h"

#include "common/errors.h"

namespace norvo {

static HandOver installed = nullptr;

void install_hand_over(HandOver procedure)
{
    installed = procedure;
}

Result hand_over(const archinfo& archive, Card& card, ConstBytes document)
{
    return installed ? installed(archive, card, document) : Result(refusal::not_permitted);
}

}
