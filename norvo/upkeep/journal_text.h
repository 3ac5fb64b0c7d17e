// A line of the archive's journal in words: who did what to which record.
#pragma once

#include "records/LGLG.h"

#include <functional>

namespace norvo {

// The name of an archive or an action, in UTF-8; empty when it has none.
using NameOf = std::function<std::string(Code code)>;

enum class JournalHeader { without, with };  // number, date, time, user, workstation
std::string convert_logdata_tostring(RecordView<LGLG::Stored> line, const NameOf& archive_name,
    const NameOf& action_name, JournalHeader header);

}
