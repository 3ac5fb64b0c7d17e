// A list that had left from here changes only what somebody has changed in it since, or since it came last.
// What was corrected here meanwhile stays.
#pragma once

#include "norvo/upkeep/alike_codes.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvo {

class ListMemory {
public:
    // Looks for the one that it was begun as: what the same file said last, unless another one that has left
    // is nearer.
    ListMemory(const archinfo& archive, const FileSpec& file, ListFile& list);
    ListMemory(const ListMemory&) = delete;
    ListMemory& operator=(const ListMemory&) = delete;

    bool has_left() const { return !begun.lines.empty(); }     // else somebody has made it elsewhere
    std::vector<std::byte> as_it_left(ConstBytes line) const;  // empty: that isn't known
    KnownCard find_rewritten(ConstBytes line, std::span<const Field> given)  // see AlikeCodes
    {
        return codes.find(line, given);
    }

    // See CardImport::join.
    Result join(std::span<std::byte> line, std::span<const Field> given, ConstBytes card, Code& at);
    Result may_remove(ConstBytes line, ConstBytes card, Code& at) const;  // see CardImport::may_remove
    bool brings_back = false;  // cards that were deleted here since: else they stay so, also the next time
    int changed_here = 0;      // and not in the list
    int deleted_here = 0;
    // Of the line that was joined last: somebody may want its card back.
    bool is_deleted() const { return at_hand.is_deleted; }
    bool has_corrected() const { return at_hand.has_corrected; }  // or as the list has it
    // Such a correction goes, where he wants what the list says.
    std::function<bool(const Field&)> takes_back = [](const Field&) { return false; };
    void leave_deleted_unasked();  // about them: the next import does
    // It is stored. Its card has this number; 0: the one that it had. What it has told that it didn't take it
    // tells again.
    void note_taken(std::int32_t card, bool has_told);
    Result keep_taken() const;  // once all lines are stored

private:
    using Line = KeptLines::Line;
    struct AtHand {
        std::string key;
        Line left;
        Line says;
        std::vector<Field> touched;  // there
        bool is_known = false;       // as one that had left
        bool is_changed = false;     // or new, in what a list can change
        bool is_deleted = false;
        bool has_corrected = false;  // here
    };
    struct Compared {
        std::string key;
        std::string text;
        std::optional<std::size_t> with = {};  // which text
        std::size_t different = 0;
    };

    bool has_columns_of_export() const;
    void find_begun();
    void learn_numbers();
    std::vector<Compared> compared_lines() const;
    std::size_t differences(const KnownList& known, std::span<Compared> lines) const;
    std::set<std::string> find_copied();
    bool is_copied(const std::string& key);
    void compare(std::span<std::byte> line, std::span<const Field> given);
    bool is_of_another(ConstBytes line, std::span<const Field> given, ConstBytes card) const;
    bool says_one_of_two(ConstBytes line, ConstBytes card) const;
    Result look_for_card(ConstBytes card, Code& at);
    Result keep_corrected(std::span<std::byte> line, std::span<const Field> given, ConstBytes card, Code& at);

    const KeptLines kept;
    const std::string file;  // see mark_of_list
    ListFile& list;
    const std::vector<Field> told;
    KnownList begun;
    AlikeCodes codes;
    // The keys of cards that no changed line may change, once there is such a line.
    std::optional<std::set<std::string>> copied;
    AtHand at_hand;
    std::map<std::string, KeptLines::Taken> taken;  // by their keys
};

}
