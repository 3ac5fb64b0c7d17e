// What is particular to an archive's lists, finds and lookups. An area gives it only where the plain way
// isn't enough:
//
//   void orders_list(ListLogic& list)
//   {
//       list.columns = {{"Stato", 14, [](ConstBytes order) { return state_in_words(order); }}};
//       list.value = [](ConstBytes order) { return std::to_string(preferred_number(order)); };
//   }
#pragma once

#include "database/client.h"
#include "kt4/forms/list.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace norvo {

struct SoughtName;  // norvo/cards/keys.h

struct ComputedColumn {
    std::string title;
    int width = 10;  // characters
    std::function<std::string(ConstBytes record)> text;
    bool right = false;
    // The records in which it shows what was typed, for names that no key of the archive leads to: see
    // norvo/cards/column_search.h. None: it isn't searched.
    std::function<std::vector<RecordSpec>(const SoughtName& name)> find = {};
    Code names = 0;  // the field whose code it explains, and behind which it stands; 0: it is the last
};

struct ListButton {
    std::string title;                                // '&' before the access letter
    std::function<void(ConstBytes record)> pressed;   // of the current row; the list is read anew afterwards
    std::function<bool(ConstBytes record)> possible;  // none: with any row
};

// In which a field's code is looked for, one after the other.
struct FieldLists {
    std::vector<Code> lists;
    bool has_likelier = false;  // the first: what it has gives way to none of the others
    Code otherwise = 0;         // the last: asked only for what none of the others has
};

// Texts are UTF-8. Whatever is left empty goes the plain way.
struct ListLogic {
    Code archive = 0;  // the one that is listed; a lookup with a name of its own says which

    std::vector<ComputedColumn> columns;  // after the chosen ones, in lookups too
    // Before the records are read anew: what the columns have kept of others may be old.
    std::function<void()> reads_anew = [] {};
    std::function<RowTone(ConstBytes record)> tone;
    // Changes a record, as it was read, into what holds today: a price that has come into force is the price.
    std::function<void(std::span<std::byte> record)> as_of_today;
    // The sign of a record's amounts that are in another currency than the books; empty for the others.
    std::function<std::string(ConstBytes record)> currency;
    // What the column of a field shows in place of its text; empty: that.
    std::function<std::string(ConstBytes record, Code field)> shown;
    // Whether a stored field says nothing yet, such as the number that is only proposed to a draft.
    std::function<bool(ConstBytes record, Code field)> is_open;
    std::vector<ListButton> buttons;  // in the list's foot
    bool begins_at_last = false;      // which is the newest

    // What a lookup writes into the field. The plain way: the first key where that is a text, else the card's
    // number, or the code that its list always shows beside the number.
    std::function<std::string(ConstBytes record)> value;
    // The records that a lookup begins with; a search finds only among them.
    std::function<std::vector<RecordSpec>()> offered;
    std::string none_offered;      // said when there are none
    bool takes_free_text = false;  // in place of a code
    std::string none_called;       // "Nessun cliente", when nothing is called as somebody has typed
    // Which records a lookup shows of those that it finds; none: all.
    std::function<bool(ConstBytes record)> suits;
    std::string codes_begin;  // of those that suit, where that tells them apart: C for customers
    // Those of that field as the open card stands, in place of this one and of its other archives: whom a
    // payment is for, then the accounts, and last who pays us. None: as always.
    std::function<FieldLists(Code field)> in_its_place;

    std::function<int()> first_key;                                   // that a search begins with
    std::function<std::string(int key, std::string typed)> searched;  // what is looked for in its place
};

// For `offered`: those of the records that suit.
template <class Records, class Suits> std::vector<RecordSpec> offer_of(Records&& records, Suits suits)
{
    std::vector<RecordSpec> offered;
    for (const auto& record : records)
        if (suits(record))
            offered.push_back({.id = record.id});
    return offered;
}

struct ListMaker {
    Code code;  // of an archive, or a lookup's own name
    void (*make)(ListLogic& list);
    std::span<const Code> fields = {};  // that are looked up in it, whatever archive their codes are of
};
void install_lists(std::span<const ListMaker> makers);
const ListLogic& list_logic(Code code);  // made when it is first asked for
Code list_of_field(Code field);          // 0 when no maker names it

// What the button Stampa of a table's list does; `key` is the one that it is sorted by.
struct archinfo;
void install_table_print(void (*print)(const archinfo& table, int key));

}
