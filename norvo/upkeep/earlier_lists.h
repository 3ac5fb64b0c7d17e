// What the lists of other programs said last of each card. A cell that says the same again changes nothing:
// what was corrected here meanwhile stays.
#pragma once

#include "norvo/upkeep/kept_lines.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace norvo {

class EarlierLists {
public:
    explicit EarlierLists(const archinfo& archive);
    EarlierLists(const EarlierLists&) = delete;
    EarlierLists& operator=(const EarlierLists&) = delete;

    bool have_brought(const Field& field, ConstBytes card) const;  // what the card has there
    // See CardImport::join.
    void join(std::span<std::byte> line, std::span<const Field> given, ConstBytes card);
    // The line that was joined last is; its card was written under this number, or not at all: 0.
    void note_taken(std::int32_t card);
    Result keep() const { return kept.keep(of_other_programs, known, taken); }  // once all lines are stored

    int changed_here = 0;        // and not in the list
    bool has_corrected = false;  // of the line joined last: its card has something that was corrected here
    // Such a correction goes, where the person wants what the list says.
    std::function<bool(const Field&)> takes_back = [](const Field&) { return false; };

private:
    struct Told {
        std::vector<Field> fields;     // of which lists have said something:
        std::vector<std::byte> said;   // that,
        std::vector<std::byte> taken;  // and what the card made of it
    };
    Told read(const std::string& key) const;
    std::string text_of(const Told& told) const;
    bool was_left_out(const Field& field) const;

    const KeptLines kept;
    const KnownList known;
    Told at_hand;
    std::vector<Field> news;                        // of it
    std::vector<std::byte> before;                  // its card,
    std::vector<std::byte> card;                    // and as it is now
    std::map<std::string, KeptLines::Taken> taken;  // by the keys of their cards
};

}
