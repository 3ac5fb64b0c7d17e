// Which archives the companies of one database share, and which each company keeps for itself.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>
#include <vector>

namespace norvo {

// Companies may share these archives; whether they do is their settings' business.
bool xx_is_common_db(Code archive);
// As the settings have it: bit 1 separates customers and suppliers, 2 the chart of accounts, 4 the articles.
bool xx_is_separate_db(Code archive, int separated);

// An archive of one company, from 0, for work that goes through them all; -1 = the one that all share.
struct ArchiveSpec {
    Code archive = 0;
    std::int16_t company = -1;
    bool operator==(const ArchiveSpec&) const = default;
};

// For one company, or with -1 for all of them. Each answers how many it added.
int add_dbspecs2dh(std::vector<ArchiveSpec>& specs, Code archive, int company, int companies);
int add_cmmn_tble_specs(std::vector<ArchiveSpec>& specs, int company, int companies);  // the shared tables
int add_azie_tble_specs(
    std::vector<ArchiveSpec>& specs, int company, int companies);  // those of each company

}
