// An archive's source: its record, keys, list columns, forms and menu line.
#pragma once

#include "tools/compiler/field.h"

#include <optional>
#include <string>
#include <vector>

namespace compiler {

// One piece of a database key.
struct KeyPart {
    char kind = 'c';  // n number, d date, c code, f text without regard to capitals, o document, s side
    int place = 0;
    int length = 0;
    int second_place = 0;  // in a record's second entry; 0 = the same
};

struct Key {
    std::vector<KeyPart> parts;  // none: the number is kept free
    bool repeats = false;
    Code field = 0;    // the first one; 0 = the internal number
    std::string name;  // as the key lists of find and lookup show it
    std::string word;  // what code calls it
};

// Fields that belong together, once or several times: a record within the record.
struct Group {
    Node at;
    std::string name;
    std::string type;  // the namespace of its fields
    int place = 0;
    int length = 0;
    int count = 0;              // 0: it stands once, and takes no index
    std::vector<Field> fields;  // at their places in it
    std::vector<Group> groups;
};

inline constexpr int header_length = 26;  // internal number, dates, people and flags of every master record

// Bytes of a record that each company, or each of its warehouses, has for itself.
struct Area {
    int place = 0;
    int length = 0;
    bool of_warehouse = false;
};

// Where a record holds the code of a card.
struct Reference {
    Node at;
    Code archive = 0;  // the card's
    int place = 0;
};

// Fields that stand in one line of a form as far as they fit.
struct Row {
    Node at;
    std::vector<Field> fields;
};

struct Section {
    std::string title;  // over its column
    bool tab = false;   // begins a page, and stands in the bar that jumps to it
    std::vector<Row> rows;
    std::vector<std::string> headings;  // over each field of its rows, which are a table
};

struct Expectation {
    Node at;
    Code field = 0;    // 0: of the whole record
    std::string what;  // offset, number, image, row
    int value = 0;
};

// A row's record, whose fields a table shows.
struct Layout {
    int length = 0;
    std::vector<Field> fields;
};

// A form of the card's values; the table of its rows; more of the current row; any other table.
enum class FormRole { values, rows, current_row, table };
enum class Zone { page, foot, totals };

struct FormSource {
    Node at;
    std::string object = "FM01";
    std::string page;  // of a window that shows one form at a time: its name there
    int number = 0;    // 'FORM'
    std::vector<Section> sections;
    std::vector<Field> hidden;  // in the record behind all others, not drawn
    std::vector<Expectation> expected;
    std::vector<std::vector<Code>> together;  // neighbours without a gap
    int rows = 0;                             // of a form of rows
    int shown_rows = 0;
    bool enter_presses = false;

    // In a card of several forms
    FormRole role = FormRole::values;
    Zone zone = Zone::page;
    std::string tab;  // it begins a page of this name
    std::string title;
    int length = 0;  // of a table's row: the stored record, then its own columns
    int most = 0;    // rows of a table; 0 = any number
};

// The forms that a kind of card has.
struct CardType {
    struct Member {
        std::size_t form = 0;  // among the archive's
        Code object = 0;       // in the window
        int page = 0;          // from 1; 0 = in the foot of all
    };
    std::string name;
    std::vector<Member> forms;
    std::vector<std::string> pages;
};

struct Archive {
    Node at;
    Code code = 0;
    std::string name;
    int number = 0;  // in the database's file; never given twice
    char home = 0;   // S C A K P
    int length = 0;
    Code rows = 0;  // the archive of its detail rows
    std::vector<Area> areas;
    std::vector<Reference> references;
    int list_member = 0;
    int card_member = 0;
    int list_window = 0;
    int card_window = 0;
    int sort_menu = 0;
    int added_letters = 0;  // in its list, of columns that the program adds to the chosen ones
    int notes_length = 0;
    int notes_place = 0;
    Code menu = 0;  // the command that opens it
    std::vector<Field> fields;
    std::vector<Group> groups;  // their fields stand in `fields` too
    std::vector<Key> keys;
    std::vector<Code> columns;
    std::vector<FormSource> forms;
    std::vector<CardType> types;
    Node card;  // what its card window has beyond the common one

    bool is_table() const { return code >> 16 == ('T' << 8 | 'B'); }
    bool has_card() const { return card_member != 0; }
    bool is_stored() const { return number != 0; }  // or a layout in which cards travel
    bool has_several_forms() const { return forms.size() > 1 && !has_pages(); }
    bool has_pages() const { return !forms.empty() && !forms[0].page.empty(); }
    const Field* field(Code id) const;
    const Field* field(std::string_view name) const { return find_field(fields, name); }
    Code related(const char (&kind)[3]) const;  // 'KSCF', 'ZRCF': a kind and the last two letters of the code
};

// The forms of its card may name the records of other files among the `sources`.
Archive read_archive(const Node& source, const std::string& sources);
Archive read_record_of(const Node& source);  // all but its card

FormSource read_form(const Node& at, std::string object, const std::vector<Field>& stored);
FormSource read_table(const Node& at, std::string object, FormRole role, Layout of);

}
