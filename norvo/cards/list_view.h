// The rows of an archive as a list shows them: all its records in the order of a key, or a selection of them.
// Each list has a view of its own; they read no more records than they show.
#pragma once

#include "database/client.h"
#include "kt4/forms/list.h"
#include "norvo/session/session.h"

#include <vector>

namespace norvo {

class ListView {
public:
    explicit ListView(const archinfo& archive, int key = 1);

    void refresh();         // counts and reads anew
    bool outdated() const;  // the archive changed since

    int records() const { return total; }  // of the whole archive
    int rows() const { return selected ? static_cast<int>(selection.size()) : total; }
    int key() const { return sort_key; }
    void sort_by(int key);

    // Rows count from 1. A row that can't be read has no bytes and the id 0.
    std::span<const std::byte> record(int row);
    std::int32_t record_id(int row);
    int row_of(std::int32_t record_id);    // 0 = not in the list
    int row_from(std::string_view typed);  // the first whose key begins so, or comes after it; 0 = none
    ListRow cells(int row);

    bool shows_selection() const { return selected; }
    void select(std::vector<RecordSpec> found);
    void select_all();
    void remove(std::int32_t record_id);  // from the selection
    void sort_selection(const IndexColumn& column);

    const archinfo& archive;

private:
    std::span<const std::byte> selected_record(int row);

    int sort_key = 1;
    int total = 0;
    std::int32_t changes = 0;
    std::int32_t rereads = 0;
    bool selected = false;
    std::vector<RecordSpec> selection;
    std::vector<std::byte> cache;  // consecutive records
    int first_cached = 0;
    int cached = 0;
};

// The columns of an archive's list, the one that it is sorted by marked.
std::vector<ListColumn> list_columns(const ListView& view);
// The key that sorts by a column; 0 = none.
int key_of_column(const archinfo& archive, const IndexColumn& column);

}
