// The rows of an archive as a list shows them: all its records in the order of a key, or a selection of them.
// Each list has a view of its own; they read no more records than they show.
#pragma once

#include "database/client.h"
#include "norvo/cards/list_logic.h"
#include "norvo/session/session.h"

#include <functional>
#include <optional>
#include <set>
#include <vector>

namespace norvo {

class ListView {
public:
    // `logic` is the name of a lookup that lists the archive in a way of its own.
    explicit ListView(const archinfo& archive, int key = 1, Code logic = 0);

    void refresh();         // counts and reads anew
    bool outdated() const;  // the archive changed since

    int records() const { return total; }  // of the whole archive
    bool is_unread() const { return failure != 0; }
    std::string why_empty() const;  // where it has no rows
    int rows() const { return selected ? static_cast<int>(selection.size()) : in_sight.rows; }
    int key() const { return sort_key; }
    void sort_by(int key);
    void sort_shown_by(int key);              // a selection too
    void sort_by_column(std::size_t column);  // any that it shows, by its values where no key has them
    std::optional<std::size_t> sorted_column() const { return column_order; }  // none: by the key
    void follow_columns(const std::vector<IndexColumn>& former);               // the archive has others now
    void turn();                                                               // the last first
    bool descending() const { return turned; }

    // Rows count from 1. A row that can't be read has no bytes and the id 0.
    std::span<const std::byte> record(int row);
    std::int32_t record_id(int row);
    bool is_damaged(int row);                  // else a row without bytes was deleted since it was selected
    int row_of(std::int32_t record_id);        // 0 = not in the list
    int row_of_code(const RecordSpec& found);  // by the first key
    // The first whose code or name begins so; by numbers and dates, else the next one. Without any, what
    // another column shows, and names that have enough letters within them. 0 = none.
    int row_from(std::string_view typed);
    ListRow cells(int row);

    bool shows_selection() const { return selected && !has_all; }
    void select(std::vector<RecordSpec> found, std::string how = {});
    const std::string& how_selected() const { return selected_by; }  // in words
    void select_all();
    void show_codes(std::string_view beginning);  // in their order, those that begin so; until another order
    void remove(std::int32_t record_id);          // from the selection

    const archinfo& archive;
    const ListLogic& logic;

private:
    std::span<const std::byte> selected_record(int row);
    int in_key(int row) const;
    int row_at(int place) const;  // in the key; 0 = it isn't shown
    void show_whole_key() { in_sight = {0, total}; }
    std::span<std::byte> in_cache(int place);
    std::span<const std::byte> record_in_key(int place);
    void read_from(int first);
    void forget_rows();
    int row_of_value(std::string_view typed);
    int row_that_begins(std::string_view typed);
    int row_called(const SoughtName& name);
    int row_by_shown_keys(const SoughtName& sought);
    bool shows(int row, const SoughtName& name);  // in any of its cells
    int row_that_shows(const SoughtName& within);
    int row_of_party(const SoughtName& party);
    int first_row_among(std::vector<RecordSpec> found);
    int last_row_among(const std::vector<RecordSpec>& found);
    int last_row_of(int key, std::string_view party);
    std::string code_in_key(int key, std::string_view typed) const;
    void sort_rows_by(const IndexColumn& field);
    void sort_rows(const std::function<std::string(ConstBytes record)>& value,
        const std::function<int(std::string_view, std::string_view)>& compare);
    void note_damage(int row);
    int row_by(int key, std::string_view typed);
    bool begins_so(int row, int key, std::string_view typed);

    int sort_key = 1;
    int total = 0;
    std::int32_t failure = 0;  // of the last count
    struct {
        int before = 0;
        int rows = 0;
    } in_sight;  // of the key: codes that begin alike lie together
    std::int32_t rereads = 0;
    bool selected = false;
    std::vector<RecordSpec> selection;
    std::string selected_by;
    bool has_all = false;  // in an order that no key has
    std::optional<std::size_t> column_order;
    bool turned = false;
    struct {
        std::string typed;
        int row = 0;
    } last_shown;                  // found by the columns alone
    std::set<int> damaged;         // among the rows read last, by their places in the key
    std::vector<std::byte> cache;  // consecutive records
    int first_cached = 0;
    int cached = 0;
};

// What names a record to a person: its columns as far as the widest, which has the words. Before the first of
// them the caller lets the list's logic read anew.
std::string record_name(const archinfo& archive, ConstBytes record);
std::string column_text(ConstBytes record, const IndexColumn& column);
// The columns of an archive's list, the one that it is sorted by marked.
std::vector<ListColumn> list_columns(const ListView& view);
// The key that sorts by a column; 0 = none.
int key_of_column(const archinfo& archive, const IndexColumn& column);

}
