// The lines of cards as people have them in their spreadsheets: what has left, and what has come back since.
// A sheet that comes is compared with them, whatever its file is called and whoever brings it.
#pragma once

#include "database/exchanged_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/former_card.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace norvo {

// Of its place, and of who has it there.
std::string mark_of_sheet(const FileSpec& file);

// What an export writes, to be kept once its file is whole.
class LeavingSheet {
public:
    // `columns`: see sum_of_columns. `file`: see mark_of_sheet.
    LeavingSheet(Code archive, std::string columns, std::string file);

    // `sum`: that of the lines, which stands in them.
    void add(std::int32_t card, const std::string& sum, std::string_view lines);
    void add_packed(std::string part) { packed.push_back(std::move(part)); }  // see KnownList
    static constexpr std::size_t full_part = 1 << 20;                         // its text is longer
    Result keep() { return keep(sheet_begins, {}); }
    Result keep_returned(std::span<const std::int32_t> instead_of)  // see KnownList::places
    {
        return keep(list_returned, instead_of);
    }

private:
    void pack();
    Result keep(std::int32_t as, std::span<const std::int32_t> instead_of);

    const Code archive;
    const std::string columns, file;
    std::string text;
    std::vector<std::string> packed;
};

// A list with a line a card, as somebody had it there last. What tells its cards apart stands in place of the
// lines' sums.
struct KnownList {
    struct Line {
        std::int32_t card = 0;
        std::string_view text;
        std::size_t part = 0;
    };
    std::string file;
    std::unordered_map<std::string_view, Line> lines;
    std::vector<std::string> texts;    // in which they stand: its parts,
    std::vector<std::string> packed;   // as they were kept,
    std::vector<std::int32_t> places;  // and where, in the company's file

    KnownList() = default;
    KnownList(KnownList&&) = default;
    KnownList& operator=(KnownList&&) = default;
};

class KnownLists {
public:
    using Wanted = std::function<bool(std::string_view file)>;  // by its mark: the others are passed over

    KnownLists(Code archive, std::string columns, Wanted wanted);

    // The latest one, then those before it. False behind the first.
    bool next(KnownList& list);

private:
    bool read(KnownList& list);

    const Code archive;
    const std::string columns;
    const Wanted wanted;
    WaitingCard part;
};

struct KnownLines {
    std::vector<LineCells> sheet;  // as somebody had them there,
    std::vector<LineCells> here;   // and the card once they had been taken
    std::string file = {};         // in which they came, or left
    bool has_left = false;
};

// Under what a new card is known that somebody has typed or copied there; in the caller's transaction. A
// later text takes the place of an earlier one for the same.
Result remember(Code archive, const MarkSum& of, std::string_view text);
std::string remembered(Code archive, const MarkSum& of);  // empty: nothing

class SheetMemory {
public:
    SheetMemory(Code archive, std::string columns);

    // All that is known of the card's lines that left with this sum, or of all if the sheet has none any
    // more; the latest first. The last has left. Nothing where that is too long ago, or was in another
    // company.
    std::vector<KnownLines> of(std::int32_t card, const std::string& sum);
    // In the transaction in which the card was written.
    Result note(std::int32_t card, const std::string& sum, const KnownLines& lines) const;
    // In place of what left, where nothing is known of that.
    Result note_first(std::int32_t card, const std::string& sum, const KnownLines& lines) const;

    // New cards that were typed or copied there.
    struct Typed {
        FormerCard card;  // an earlier version has noted no sum
        std::vector<LineCells> lines;
        std::string file;
    };
    std::vector<Typed> typed();  // the latest first
    Result note_typed(const Typed& typed) const;

private:
    struct Part {
        std::int32_t card = 0;  // see keep_sheet()
        std::string packed;     // until somebody asks for it
        std::string text = {};
        struct Lines {
            std::string_view sheet, here, file;
        };
        std::multimap<std::pair<std::int32_t, std::string_view>, Lines> cards = {};

        bool has_left() const;
    };
    void read_parts();
    void unpack(Part& part) const;
    Result keep(std::int32_t as, std::int32_t card, const std::string& sum, const KnownLines& lines) const;

    const Code archive;
    const std::string columns;
    std::vector<std::unique_ptr<Part>> parts;  // the latest first
    bool is_read = false;
};

}
