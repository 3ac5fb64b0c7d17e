// The columns of cards as lines of text: those that they have, those of other versions of the program, and
// those that a person has named.
#pragma once

#include "kt4/files/record_text.h"
#include "norvo/session/session.h"

#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// All that is stored, or what of it has a meaning in another archive too.
enum class Columns { all, for_others };
IEMType columns_of_cards(Code archive, Columns columns = Columns::for_others);
IEMType columns_of_shares();  // without variants
// Of a head or a row; below 0: of a line without variants. Null: there is no such line.
const std::vector<IEMColumn>* columns_of(const IEMType& type, int variant);

// ---- Versions of the program have other columns

inline constexpr std::size_t columns_digits = 8;  // of their sum
std::string sum_of_columns(const IEMType& type);
// A comment that names the columns of these lines; -1: those of an archive without variants. It stands before
// the first of them in each text.
std::string names_of_columns(Code archive, const IEMType& type, int variant);

// The line that names the columns for people, in the program's characters: "TYPE", then "MVDT \ Data" and so
// on, as column_names.h has them.
std::string names_for_people(const IEMType& type, int variant, LineEnd end = LineEnd::cr);
std::string name_of_column(Code archive, int variant, Code field);  // as that line has it, in UTF-8
inline constexpr std::string_view without_title = "Dato interno";   // the program's own: nobody types it

// The comments of a file that say what its lines have, each once.
std::vector<std::string> names_in_file(const FileSpec& file);
// One of them: codes in its lines are those that the other installation has for its cards.
inline constexpr std::string_view codes_are_theirs = "//CODES";

// What a person has named in such a file and no field is called: it would be passed over.
std::vector<std::string> unknown_columns(Code archive, const FileSpec& file);

// The columns of all versions whose lines a file has.
class TypesInFile {
public:
    // `wanted` are those that are read, and the others are passed over. A file with all columns is a
    // person's, and may come from a spreadsheet.
    TypesInFile(
        Code archive, std::span<const std::string> names_in_file, Columns wanted = Columns::for_others);

    // A line of names for people holds from then on, whatever the sums say: columns may have been moved, or
    // left out. The first is that of the first variant, the next that of the second; the others go by these
    // where they have none. False: it is no such line. `as_it_came` is for the logs.
    bool take_names(std::string_view line, const std::string& as_it_came);
    // A head with a row behind it in the same line, or their names: such files are for spreadsheets alone.
    bool has_row_beside_head(std::string_view line) const;

    const IEMType& own() const { return types.at(own_sum); }
    // Null: they have one that isn't known here. Without a sum they are those that the whole file has, or
    // else our own.
    const IEMType* with(const std::string& sum) const;
    const std::string& sum_of(const std::string& sum) const;  // under which it is known, also without one
    // The lines that say how the others are to be read.
    const std::string& heading() const { return names; }
    std::string heading_of_log() const;
    // Names of columns that no field has.
    const std::vector<std::string>& strangers() const { return unknown_names; }
    bool has_codes_of_others() const { return theirs; }

private:
    std::map<std::string, IEMType> types;
    std::set<std::string> unknown;
    IEMType all;
    IEMType read;
    std::optional<IEMType> named;
    int named_variants = 0;
    std::vector<std::string> unknown_names;
    std::string own_sum;
    std::string sum_of_file;  // where all its lines have the same
    std::string names;
    bool theirs = false;
};

}
