// A list that comes back from a spreadsheet changes only what somebody has changed in it since it left. What
// was corrected here meanwhile stays.
#pragma once

#include "norvo/exchange/cards/sheet_memory.h"
#include "norvo/upkeep/list_file.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace norvo {

Field field_of_code(const archinfo& archive);  // that of the article, where the list has prices

class ListMemory {
public:
    ListMemory(const archinfo& archive, const FileSpec& file);

    // ---- A list that leaves

    void add(std::int32_t number, ConstBytes record);
    Result keep();  // once its file is whole

    // ---- One that comes

    // Looks for the one that it was begun as: what the same file said last, unless another one that has left
    // is nearer. False: it has never left from here.
    bool finds(ListFile& list);
    std::vector<std::byte> as_it_left(ConstBytes line) const;  // by its code; empty: that isn't known
    // Whose code a spreadsheet has made of the line's: see is_rewritten. None: the line's is its own.
    KnownCard find_rewritten(ConstBytes line, std::span<const Field> given) const;

    // See CardImport::join.
    Result join(std::span<std::byte> line, std::span<const Field> given, ConstBytes card, Code& at);
    bool brings_back = false;  // cards that were deleted here since: else they stay so, also the next time
    int changed_here = 0;      // and not in the list
    int deleted_here = 0;
    // Of the line that was joined last: somebody may want its card back.
    bool is_deleted() const { return at_hand.is_deleted; }
    void leave_deleted_unasked();  // about them: the next import does
    // It is stored. Its card has this number; 0: the one that it had. What it has told that it didn't take it
    // tells again.
    void note_taken(std::int32_t card, bool has_told);
    Result keep_taken();  // once all lines are stored

private:
    struct Line {
        std::int32_t card = 0;     // below 0: it is to stay deleted
        bool was_deleted = false;  // and listed all the same
        std::vector<std::byte> record;
    };
    struct AtHand {
        std::string key;
        Line left;
        Line says;
        bool is_new = false;
        bool is_deleted = false;
    };
    struct Kept {
        std::int32_t card;
        std::string text;
    };
    struct Compared {
        std::string key;
        std::string text;
        std::optional<std::size_t> with = {};  // which text
        std::size_t different = 0;
    };

    struct Coded {
        std::string code;
        std::vector<std::byte> left;
        bool stands = false;    // in the list, as no spreadsheet writes it
        bool is_taken = false;  // by a line that says the same
    };

    std::string key_of(ConstBytes record) const;
    std::string text_of(const Line& line) const;
    std::vector<std::byte> record_of(std::string_view text) const;
    bool read(const KnownList& list, std::string_view key, Line& line) const;
    std::vector<Field> told_by(const ListFile& list) const;
    std::vector<Compared> lines_of(const ListFile& list) const;
    void learn_numbers(ListFile& list) const;
    void learn_codes(const ListFile& list);
    bool is_as_it_left(ConstBytes line, std::span<const Field> given, ConstBytes left) const;
    std::size_t differences(
        const KnownList& list, std::span<Compared> lines, std::span<const Field> told) const;
    bool is_listed(const Field& field) const { return listed[field.offset]; }

    const archinfo& archive;
    const std::string file;
    std::vector<Field> fields;  // that a list may change
    std::vector<bool> listed;   // by their places
    std::vector<std::byte> blank;
    LeavingSheet leaving;
    KnownList begun;
    const Field code;
    std::map<std::string, std::vector<Coded>> written_alike;  // of which a spreadsheet has changed some
    AtHand at_hand;
    std::map<std::string, Kept> taken;  // by their keys
};

}
