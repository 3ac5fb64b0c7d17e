// The records of an archive in the order of a key, for work that is of use without a few of them: one that
// can't be read is left out, and counted. Any other failure ends the walk.
#pragma once

#include "database/client.h"

#include <functional>

namespace database {

struct Readable {
    Result result;
    int left_out = 0;
};

// `last` takes in all keys that begin with it. `take` answers false to end the walk.
Readable walk_readable(Code archive, int key, std::size_t record_length,
    const std::function<bool(ConstBytes record)>& take, ConstBytes first = {}, ConstBytes last = {});

}
