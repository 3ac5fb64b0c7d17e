// A rule or a question whose answer may rest on a record that couldn't be read.
#pragma once

#include "database/network/traffic.h"

namespace database {

// What the call answers, unless something couldn't be read meanwhile: then why.
template <class Call> std::int32_t watched(const Call& call)
{
    const AnswerWatch answers;
    const std::int32_t own = call();
    const std::int32_t lost = answers.result();
    return lost ? lost : own;
}

}
