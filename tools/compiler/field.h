// The types that a field of a source can have, and what each means for its stored form and for its look.
#pragma once

#include "kt4/base/record.h"
#include "tools/compiler/source.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace compiler {

enum class Kind {
    text,
    code,
    integer,
    date,
    time,
    money,
    pair,
    price,
    quantity,
    percent,
    yes_no,
    list,
    raw,
    bits,
    decimal
};

struct FieldType {
    Kind kind = Kind::text;
    int length = 0;            // bytes
    Code archive = 0;          // of a code: where it is looked up
    std::vector<Code> others;  // and then there
    int decimals = 0;          // of a `dec`
    bool in_row = false;       // a quantity in the unit of its own row
    Code list = 0;             // of a list, and of yes and no
};

struct Field {
    Node at;
    Code id = 0;
    int place = 0;  // in the record; 0 for one that only the form has
    FieldType type;
    std::string title;
    std::string
        help;  // a line shown while the caret stands in the field; $$ at its end names the keys for codes
    bool read_only = false;
    bool capitals = false;
    bool key = false;  // can't change on an existing card
    bool required = false;
    bool hidden = false;        // in the form's record, not drawn
    bool keep = false;          // stored, and known to code alone
    bool local = false;         // means nothing in another archive
    bool passed = false;        // by Return
    bool follows = false;       // what makes a row count before it
    bool always = false;        // its rules run whenever it is left
    bool of_form = false;       // no record stores it
    bool shows_zero = false;    // a quantity of 0 isn't left blank
    bool right = false;         // a text that holds a figure stands as figures do
    bool own_decimals = false;  // a print shows an amount with as many as it has: 1.234
    bool masked = false;        // typed letters don't show
    int show = 0;               // visible width in characters, where the type's own doesn't fit
    int entry_length = 0;       // of the longest entry of its list
    std::uint16_t check = 0;

    // What code calls it
    std::string name;         // its id, or a word
    std::string second_name;  // a word beside the id
    std::string series;       // of all its repetitions together
    std::string second_series;
    std::string which;      // of several with one title it is, for people: "anno precedente"
    bool in_group = false;  // code reaches it through its group
    std::vector<std::pair<std::string, std::int64_t>> bits;  // masks
    std::vector<std::pair<std::string, std::int64_t>> values;
};

// A field is written as an id, four characters that don't begin with a small letter, or as a word. A word's
// id is made of it and of its file's name.
bool is_id(std::string_view name);
bool is_identifier(std::string_view name);
void name_field(Field& field, const Node& at);
void name_field(Field& field, const Node& at, const std::string& name);
const Field* find_field(std::span<const Field> fields, std::string_view name);
std::pair<int, std::string> read_named_number(const Node& at);  // "15 not_in_table", or "15"

FieldType read_type(const Node& at);
void read_option(const Node& name, const Node& value, Field& field);
void read_options(const Node& options, Field& field);

bool has_two_currencies(const FieldType& type);  // an amount or a unit price in lire and euro
std::uint16_t item_type_of(const FieldType& type);
Kt2DisplayItem display_of(const Field& field);
inline constexpr int list_entry_room = 40;  // letters that an entry of a list may have
inline constexpr int widest_in_card = 31;   // letters that fit into one of a card's two columns
int visible_width(const Field& field);      // in a form, in characters
int edit_length(const Field& field);        // the most that can be typed
int column_width(const Field& field);       // in a list
std::uint16_t check_of(const Field& field);

}
