// What the company keeps of a list with a line a card: when it comes back, that tells what somebody has
// changed in it.
#pragma once

#include "norvo/exchange/cards/sheet_memory.h"
#include "norvo/upkeep/list_file.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

Field field_of_code(const archinfo& archive);  // that of the article, where the list has prices

class KeptLines {
public:
    explicit KeptLines(const archinfo& archive);

    // Else a line doesn't say whose it is.
    static bool tell_cards_apart(const archinfo& archive);

    struct Line {
        std::int32_t card = 0;     // below 0: it is to stay deleted
        bool was_deleted = false;  // and listed all the same
        std::vector<std::byte> record;
    };
    std::string key_of(ConstBytes record) const;
    std::string text_of(const Line& line) const;
    std::vector<std::byte> record_of(std::string_view text) const;
    // False: the list had none with this key.
    bool read(const KnownList& list, std::string_view key, Line& line) const;
    std::vector<Field> told_by(const ListFile& list) const;  // of those that it can change

    KnownList of_others() const;  // see of_other_programs
    struct Taken {
        std::int32_t card = 0;
        std::string text;
    };
    // Under that name, once all lines are stored: the list as it was, with these lines in place of its own.
    Result keep(
        const std::string& name, const KnownList& before, const std::map<std::string, Taken>& taken) const;

    bool can_change(const Field& field) const { return kinds[field.offset] == Kind::changes; }
    // Also stock, balances and whatever else means nothing elsewhere: no list changes that.
    bool has(const Field& field) const { return kinds[field.offset] != Kind::none; }

    const archinfo& archive;
    const Field code;
    std::vector<Field> fields;
    const std::string columns;  // see LeavingSheet

private:
    enum class Kind : char { none, changes, figure };

    std::vector<Kind> kinds;  // of the fields, by their places
    std::vector<std::byte> blank;
};

class LeavingList {
public:
    LeavingList(const archinfo& archive, const FileSpec& file);
    void add(std::int32_t number, ConstBytes record);
    Result keep() { return sheet.keep(); }  // once its file is whole

private:
    const KeptLines kept;
    LeavingSheet sheet;
};

// Of a list's place, and of who has it there. A spreadsheet saves the same one with another ending: such
// marks have their first half in common.
std::string mark_of_list(const FileSpec& file);
// In its place: what all lists said that had not left from here. See EarlierLists and
// CorrectedLines.
inline constexpr char of_other_programs[] = "others";

}
