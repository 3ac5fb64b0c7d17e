// What a journal entry with asset accounts does to the assets: it makes new ones, or moves those that are
// there. Saved again, it revises what it made.
#pragma once

#include "common/assets.h"
#include "norvo/accounting/assets/asset.h"
#include "norvo/accounting/journal_entry.h"

#include <optional>
#include <string>
#include <vector>

namespace norvo {

enum class AssetWork { cards, movements };

// One asset, or one movement.
struct AssetLine {
    int action = lcea::add;
    std::string account;
    rules::LireEuro amount;
    std::int32_t asset = 0;

    std::string description;  // of an asset
    std::string category;
    std::string group;

    int position = 0;  // of a movement, among its asset's
    int kind = 0;
    rules::DepreciationRates rates;
    bool takes_all = false;  // the whole asset leaves the firm with it

    bool operator==(const AssetLine&) const = default;
};

struct AssetProposal {
    std::vector<AssetLine> lines;
    rules::LireEuro total;  // that they should have
    std::string account;    // of the entry's assets, where it has only one
    bool is_revision = false;

    bool operator==(const AssetProposal&) const = default;
};

// What the entry has made so far; where that is nothing, a line for each of its rows with an asset account.
Result propose_assets(const JournalEntry& entry, AssetWork work, AssetProposal& proposal);

// Of a general entry with accounts of assets: it only credits them, as for the depreciation of software or
// the loss on a sale.
bool takes_from_assets(const JournalEntry& entry);

// An entry takes no asset with it that has been depreciated or moved.
Result may_remove_asset(std::int32_t number);

// Those that are there, and of which a new line sells or scraps something.
bool may_take_all(const AssetLine& line);

// The number of an asset that has the same depreciation of that day already; 0 for none.
std::int32_t asset_depreciated_twice(const JournalEntry& entry, const std::vector<AssetLine>& lines);

// The number of an asset in use that these movements would leave with less than nothing; 0 for none.
std::int32_t asset_taken_below_zero(const JournalEntry& entry, std::vector<AssetLine> lines);

struct FailedAssetLine {
    AssetLine line;
    Result why;
};
struct AssetOutcome {
    std::vector<FailedAssetLine> failures;
    Result marked;  // the entry remembers its work once any line is written
};
// A line that fails doesn't keep the others from being written.
AssetOutcome pn2ce_write(const JournalEntry& entry, AssetWork work, std::vector<AssetLine> lines);
// The same for lines that a person has completed. Nothing is written, and nothing answered, once a colleague
// has deleted the entry, or has changed it or its assets so that another proposal follows.
std::optional<AssetOutcome> write_as_proposed(
    std::int32_t entry, AssetWork work, const AssetProposal& proposal, const std::vector<AssetLine>& lines);

// Without work the entry has nothing to do with assets any more.
Result set_cespiti_pnflags(std::int32_t entry, std::optional<AssetWork> done);

}
