/*
 * Links living Unattended objects into a stack, so the last made must go first.
 */
#include "norvo/session/unattended.h"

#include <utility>

namespace norvo {

static Unattended* innermost = nullptr;

Unattended::Unattended()
    : outer(std::exchange(innermost, this))
{
}

Unattended::~Unattended()
{
    innermost = outer;
}

Unattended* unattended()
{
    return innermost;
}

}
