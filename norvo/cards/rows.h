// The rows of a table on a card: any number of them, each with its stored record, the table's own columns
// and whatever else belongs to it. They work with or without a window.
//
//   Row& row = rows().add();
//   row.set(DBRH::RHCC, "NORD");
//   for (const Row& row : rows())
//       sum = sum + row[DBRH::RHPC];
#pragma once

#include "kt4/forms/form_rows.h"
#include "norvo/cards/row_rules.h"

#include <any>
#include <list>
#include <map>
#include <memory>
#include <set>
#include <vector>

namespace norvo {

class Rows;

class Row final : public FormValues {
public:
    explicit Row(Rows& table);
    Row(const Row&) = delete;
    Row& operator=(const Row&) = delete;

    int number() const { return place; }                // from 1, as it is shown: gaps count
    int stored_number() const { return stored_place; }  // in the card as it was read; 0: it is new
    bool filled() const;  // else it is a gap, which no total counts and no save keeps

    template <class Of> RecordView<Of> record() const { return RecordView<Of>(bytes); }
    void assign(std::span<const std::byte> record);  // all its stored fields
    void empty();                                    // a gap, without extras and locks
    // Runs the field's rules as if a person had typed what it holds: 0, or why it is refused.
    std::int32_t typed(FieldId field);
    bool was_typed(Code field) const { return typed_here.contains(field); }  // since the card was shown
    // The field that a gap lacks to be a row, where a person has typed others. 0: a save loses nothing of it,
    // or he has emptied that field himself.
    Code lost_without() const;

    // What else the row has, one of each type, made on first use: lots, allocations. It moves with its row.
    template <class Extra> Extra& extra() const
    {
        for (std::any& kept : extras)
            if (auto* found = std::any_cast<Extra>(&kept))
                return *found;
        return extras.emplace_back().template emplace<Extra>();
    }

    // Whoever types into it, or would remove it, is told this reason; 0 frees it.
    void lock(std::int32_t reason);
    enum class Holds { row, value };  // with its value alone locked, a row can be removed
    void lock(const std::vector<FieldId>& fields, std::int32_t reason, Holds held = Holds::row);

    void show(FieldId field) override;

private:
    friend class Rows;

    Rows& table;
    std::vector<std::byte> bytes;
    std::vector<std::byte> counted;  // as the totals know it; empty while they don't
    mutable std::list<std::any> extras;
    int place = 0;
    int stored_place = 0;
    std::int32_t lock_reason = 0;
    struct FieldLock {
        std::int32_t reason = 0;
        Holds held = Holds::row;
    };
    std::map<Code, FieldLock> field_locks;
    std::set<Code> typed_here;
    bool touched = false;
};

class Rows final : public forms::RowSource {
public:
    // `stored_length` bytes of each row are its record; totals go to the fields of `card`.
    Rows(const forms::Form& definition, std::size_t stored_length, int most, FormValues& card);
    ~Rows() override;

    // A walk passes the gaps, and sees what is added on its way.
    class Walk {
    public:
        Walk(const Rows& rows, int number);
        Row& operator*() const { return (*rows)[number]; }
        Walk& operator++() { return *this = Walk(*rows, number + 1); }
        bool operator==(std::default_sentinel_t) const { return number > rows->count(); }

    private:
        const Rows* rows;
        int number;
    };
    Walk begin() const { return {*this, 1}; }
    std::default_sentinel_t end() const { return {}; }
    bool empty() const { return begin() == end(); }

    int count() const override { return static_cast<int>(all.size()) - 1; }  // with the gaps
    Row& operator[](int number) const { return *all.at(static_cast<std::size_t>(number) - 1); }
    Row& current() const { return (*this)[now]; }  // may be the empty one behind the last

    // A Row& stays good until the next card is shown, wherever its row moves.
    Row& add() { return insert(count() + 1); }
    Row& insert(int number);  // an empty one, which has this number then
    void remove(Row& row);
    void put_back(Row& removed, int number);  // with all that it had
    void clear();
    void close_gaps();
    void go_to(const Row& row, FieldId field = 0);  // with the caret, if that is in the table
    // Brings the totals up to date. It happens by itself after every rule and command, and before a save.
    void settle();

    RowRules rules;

    // ---- For whoever holds the table

    void show_in(FormHandle table, FormHandle current_row = nullptr);
    void start_over();  // no rows, before a card is loaded
    void load(std::span<const std::byte> record);
    // Others have changed the stored rows since they were read. What nobody has typed into here follows them:
    // rows come, go and change.
    using Records = std::span<const std::vector<std::byte>>;
    void take_in(Records read, Records stored);
    void copied();
    void shown();
    void take_as_unchanged();                       // from now on a change counts
    void forget_taken_out() { taken_out.clear(); }  // such a row wouldn't suit the card any more
    bool changed() const { return differs; }
    std::int32_t field_changed(Code field) { return current().typed(field); }
    void lock(std::int32_t reason) { fixed = reason; }  // no row comes or goes by a person's hand
    std::int32_t lock_reason() const { return fixed; }
    std::span<const std::byte> stored(const Row& row) const
    {
        return std::span(row.bytes).first(stored_length);
    }

private:
    friend class Row;
    class CurrentRow;

    bool can_grow() const override { return !fixed && (!most || count() < most); }
    std::span<std::byte> record(int row) override { return (*this)[row].bytes; }
    bool counts(int row) const override { return (*this)[row].filled(); }
    int current_number() const override { return now; }
    void enter(int row) override;
    bool takes_caret(int row, Code field) const override;
    bool lacks(int row, Code field) const override;
    Code typed_first() const override { return rules.typed_first((*this)[1]); }
    std::int32_t lock_of(int row, Code field) const override;
    std::int32_t insert_before(int row) override;
    std::int32_t take_out(int row) override;
    int bring_back() override;

    std::int32_t run_rules(Row& row, Code field);
    void touch(Row& row);
    bool recount(Row& row);  // true: its record has changed
    bool recount_touched();
    void uncount(Row& row);
    Row& place(std::unique_ptr<Row> row, int number);
    void keep_one_empty();
    void renumber(int from);
    void redraw();

    const forms::Form& definition;
    const std::size_t stored_length;
    const int most;
    std::vector<std::byte> blank;
    std::vector<std::unique_ptr<Row>> all;  // the last one is empty: the next row is typed there
    std::vector<std::unique_ptr<Row>> removed;
    struct TakenOut {
        Row* row;
        int number;  // that it had
    };
    std::vector<std::vector<TakenOut>> taken_out;  // by a person's hand, since something was typed
    std::vector<Row*> touched;
    int now = 1;
    int busy = 0;  // rules that are running
    std::int32_t fixed = 0;
    bool differs = false;
    bool unsettled = false;  // rows came or went, or a field was typed
    FormHandle table_form;
    FormHandle row_form;
    std::unique_ptr<CurrentRow> current_row;
};

std::string rows_in_words(const std::vector<int>& numbers);  // "Riga 2", or "Righe 2, 5 e 9"

}
