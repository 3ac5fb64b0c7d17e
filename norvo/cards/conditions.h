// "Altre condizioni": what a person asks of the records that a print, a job or a find takes, one text for
// each field.
//
//   <10  [10  >10  ]10    less, at most, more, at least     =ROSSI  !ROSSI  &ROS   equal, unlike, begins
//   A\F                   from … to                         A|B|C                  one of these
//   >10~<20               both                              ROSSI                  contains; numbers: equal
#pragma once

#include "kt4/base/error.h"
#include "rules/record.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace norvo {

class Conditions {
public:
    explicit Conditions(std::vector<Code> archives = {});

    const std::vector<Code>& archives() const { return offered; }
    // A blank text takes the condition away; one whose values the field can't hold is refused and changes
    // nothing. `shown` is the field's display word: with it a list's entries can be named by their words.
    Result set(Code archive, const Field& field, std::string_view text, std::uint32_t shown = 0);
    std::string text(Code archive, Code field) const;  // UTF-8
    void clear();

    bool operator==(const Conditions& other) const { return block == other.block; }
    bool any() const { return !block.empty(); }
    bool any(Code archive) const;
    bool pass(Code archive, std::span<const std::byte> record) const;
    template <class Of, class Storage> bool pass(const BasicRecord<Of, Storage>& record) const
    {
        return pass(Of::code, record.bytes());
    }
    // As rules/search_conditions.h and the database take them; empty without conditions.
    std::span<const std::byte> search_desc() const { return block; }

private:
    struct Entry {
        Code archive;
        Code field;
        std::string text;
        std::vector<std::byte> conditions;
    };
    void create_search_desc();

    std::vector<Code> offered;
    std::vector<Entry> entries;
    std::vector<std::byte> block;
};

}
