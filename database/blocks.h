// All records of an archive as they lie on the disk, a few hundred at once.
//
//     return in_blocks<DBRM::Stored>([&](auto rows) { return count(rows); });
//
// It is for a long walk that looks again, under a transaction, at whatever it would change: a block may be as
// it was before a change. All others walk with a Scan (database/records.h).
#pragma once

#include "database/client.h"
#include "database/filed.h"

#include <functional>
#include <span>
#include <vector>

namespace database {
Result read_in_blocks(Code archive, const std::function<Result(std::span<const ConstBytes>)>& visit);
}

// An answer of `visit` other than success ends it.
template <class Of> Result in_blocks(const std::function<Result(std::span<const RecordView<Of>>)>& visit)
{
    std::vector<RecordView<Of>> records;
    return database::read_in_blocks(Of::code, [&](std::span<const ConstBytes> block) {
        records.clear();
        for (const ConstBytes record : block)
            records.emplace_back(record);
        return visit(records);
    });
}
