// Whole cards as lines of text: the head, each of its rows, the lots of its goods, its shares of the cost
// centres. The first field says what a line is: 2v - 1 the head of a card of type v, 2v its rows.
#pragma once

#include "kt4/files/record_text.h"
#include "norvo/cards/card_record.h"

#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

inline constexpr int lot_line = 99;    // article, lot, quantity, row, produced, expires
inline constexpr int share_line = 98;  // a row of the movement of the centres

// As getnamedarchinfo; also receipts, which have no card of their own.
const archinfo* archive_to_exchange(Code archive);

// All that is stored, or what of it has a meaning in another archive too.
enum class Columns { all, for_others };
IEMType columns_of_cards(Code archive, Columns columns = Columns::for_others);
IEMType columns_of_shares();  // without variants

struct CardLines {
    bool all_rows = false;             // of an open item also those that entries have written
    bool lots = false;                 // of a stored card
    bool shares = false;               // likewise
    bool master_on_every_row = false;  // for spreadsheets: such lines can't be read back
    std::string mark = {};             // behind the fields of the head, where readers don't look
    bool names_cards = false;          // likewise those that the head and its rows name
};
// Adds the card to the text, in the program's characters.
Result std_md_export(
    const archinfo& archive, Card& card, const IEMType& type, std::string& text, const CardLines& lines = {});

// ---- What the last field of a head's line says of it

struct HeadMark {
    std::string card;     // see card_marks.h; empty: the line has none
    int company = -1;     // from 0
    std::string columns;  // see sum_of_columns

    std::string text() const;
    static HeadMark in(std::string_view line);
};

// ---- Versions of the program have other columns

std::string sum_of_columns(const IEMType& type);
// A comment that names the columns of these lines; -1: those of an archive without variants. It stands before
// the first of them in each text.
std::string names_of_columns(Code archive, const IEMType& type, int variant);

// The line that names the columns for people, in the program's characters: "TYPE", then "MVDT \ Data" and so
// on.
std::string names_for_people(const IEMType& type, int variant, LineEnd end = LineEnd::cr);

// The comments of a file that say what its lines have, each once.
std::vector<std::string> names_in_file(const FileSpec& file);
// One of them: codes in its lines are those that the other installation has for its cards.
inline constexpr std::string_view codes_are_theirs = "//CODES";

// The columns of all versions whose lines a file has.
class TypesInFile {
public:
    TypesInFile(Code archive, std::span<const std::string> names_in_file);

    // A line of names for people holds from then on, whatever the sums say: columns may have been moved, or
    // left out. The first is that of the first variant, the next that of the second. False: it is no such
    // line.
    bool take_names(std::string_view line);

    const IEMType& own() const { return types.at(own_sum); }
    // Null: they have one that isn't known here. Without a sum they are our own.
    const IEMType* with(const std::string& sum) const;
    const std::string& heading() const { return names; }  // the comments of the file, for its logs
    bool has_codes_of_others() const { return theirs; }

private:
    std::map<std::string, IEMType> types;
    std::set<std::string> unknown;
    IEMType all;
    std::optional<IEMType> named;
    int named_variants = 0;
    std::string own_sum;
    std::string names;
    bool theirs = false;
};

}
