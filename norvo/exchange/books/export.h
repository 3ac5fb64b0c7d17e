// All books of the archive as files of JSON import commands: one run, and the way a table is written in it.
//
// A table is its columns (columns.h) and a function in the list of tables.cpp. Most are no more than this:
//
//     void dump_DBAC(Export& run)
//     {
//         run.table({.names = {"QX_AccordiQuadro", agreements,
//                        {{"@rows", {"QX_RigheAccordiQuadro", agreement_rows}}}},
//                       .shown = "Accordi Quadro"},
//             [](Table& table) { table.each_card(DBAC::by_code, agreements, agreement_rows); });
//     }
//
// The run goes through the companies, makes and numbers the files, shows how far it is, and stops when the
// person wants. What can't be read is left out and named at the end; any other failure ends the run, and no
// index is written then.
#pragma once

#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/exchange/books/columns.h"
#include "norvo/exchange/books/gathered.h"
#include "norvo/exchange/books/json_row.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_turns.h"
#include "records/TBUT.h"

#include <functional>
#include <future>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

namespace norvo::books {

enum class Companies {
    together,    // no turns
    each,        // a turn for every company, whose code stands in its rows
    shared_once  // the same, unless they share the archive: then once, without a code
};
enum class Files {
    one,         // for the whole table
    one_a_turn,  // made before the first record, so it may stay empty; "@numrec" runs on
    split        // after 512 records, and with each turn; made with the first record, which is number 1
};
enum class Breaks {
    by_names,  // as the names are: with nested rows a record's end stands on a line of its own
    flat       // nested rows, but records parted as if there were none
};
enum class Stops {
    at_once,
    after_table,  // written whole, whatever the archive's count says
    never         // and even when the run was stopped before
};
enum class Year { current, previous };

struct TableForm {
    Names names;
    std::string_view shown;  // after "Esportazione... ", in UTF-8
    Companies companies = Companies::each;
    Files files = Files::split;
    Breaks breaks = Breaks::by_names;
    Stops stops = Stops::at_once;
    std::string_view method = "import";
};

class Table;

class Export {
public:
    // Into this folder. With the reseller's lots these get his numbers (tolvanek_mode).
    enum class Lots { ours, of_reseller };
    Export(Job& job, std::string folder, Lots lots);

    // Tables that would begin after a stop or a failure don't, but for those that never stop.
    void table(const TableForm& form, const std::function<void(Table&)>& write);
    void dump_tables_map();  // the index; last, for it says that all is there

    // ---- What columns ask for

    std::string company_code() const;  // of the turn: 8 characters, with their blanks
    bool is_shared() const { return shared; }
    std::size_t company() const;  // from 0
    int owner_of(Code archive);   // the company, or -1 where it shares the archive with others
    std::string code_esercizio(Year year) const;  // of the company: "00000002"
    // For what a table needs of all companies at once, before it begins its own turns.
    void in_each_company(const std::function<void()>& work);
    // As find_record; what many rows refer to is read once in a while. A failure ends the run, unless it is
    // that of one damaged record: that is named at the end.
    template <class Of> Found<Of> find(const KeyValue<Of>& key)
    {
        const std::tuple place(Of::code, key.number, key_text(key.bytes()));
        if (const auto known = lately_found.find(place); known != lately_found.end()) {
            Found<Of> found;
            found.id = known->second.id;
            stored::put_bytes(found.bytes(), known->second.record);
            return found;
        }
        const Found<Of> found = find_once(key);
        if (found)
            remember(place, {found.id, {found.bytes().begin(), found.bytes().end()}});
        return found;
    }
    // The same for what hardly another row refers to: it isn't remembered in place of others.
    template <class Of> Found<Of> find_once(const KeyValue<Of>& key)
    {
        const database::NamesDamage as_left_out;
        const Found<Of> found = find_record(key);
        if (found.failed())
            note_unreadable(Of::code, found.result, &Unreadable::looked_up, key_text(key.bytes()));
        return found;
    }

    // All records of the company, for tables that cross them with others; those that can't be read are left
    // out.
    template <class Of, class... Values> std::vector<Filed<Of>> all(const TypedKey<Of, Values...>& key)
    {
        return all(KeyValue<Of>(key));
    }
    // Those that have the value; behind a damaged record stand those that come after them too.
    template <class Of> std::vector<Filed<Of>> all(const KeyValue<Of>& value)
    {
        std::vector<Filed<Of>> records;
        const auto take = [&](ConstBytes bytes) {
            stored::put_bytes(records.emplace_back(), bytes);
            return true;
        };
        walk(Of::code, value.number, Of::length, take, value.bytes());
        return records;
    }

    const bool tolvanek_mode;
    Gathered gathered;

    // ---- How it went

    bool goes_on() const { return failure.ok() && !job.stopped(); }
    Result result() const { return failure; }
    void fail(Result why, std::string_view what = {});  // the first counts
    std::string failed_file() const { return failed; }
    int tables_written() const;
    int records_written() const;
    std::string left_out() const;     // "Clienti e fornitori (2), …", each once; empty: nothing
    std::string changed_meanwhile();  // archives that others wrote to; asks every company once more

private:
    friend class Table;
    friend class JsonRow;

    struct IndexEntry {
        std::string table;
        int heads = 0;
        int rows = 0;
        std::vector<std::string> files;
    };

    using Keys = std::set<std::string>;
    struct Unreadable {
        int in_walk = 0;  // in the one that left out most
        Keys looked_up;   // a walk leaves these out too
        Keys cards;       // whose rows can't be read
        Keys notes;
    };

    using FoundBy = std::tuple<Code, int, std::string>;  // archive, key, value
    struct LatelyFound {
        std::int32_t id;
        std::vector<std::byte> record;
    };

    void remember(const FoundBy& place, LatelyFound found);
    static std::string key_text(ConstBytes key)
    {
        return {reinterpret_cast<const char*>(key.data()), key.size()};
    }
    bool go_to(int company);
    void walk(Code archive, int key, std::size_t length, const std::function<bool(ConstBytes)>& take,
        ConstBytes value = {});
    void compare_changes();
    Unreadable& unreadable_of(Code archive);
    void note_unreadable(Code archive, Result why, Keys Unreadable::*among, std::string key);
    void write_file(const std::string& name, std::string& content);  // which is another's then
    void await_file();

    Job& job;
    const std::string folder;
    database::AnswerWatch answers;
    CompanyTurns turns;
    Result failure;
    std::string failed;
    bool shared = false;
    int file_number = 1;
    std::vector<IndexEntry> index;
    std::map<std::pair<Code, int>, Unreadable> unreadable;  // by company; -1: they share the archive
    std::map<FoundBy, LatelyFound> lately_found;            // in this company
    std::map<Code, int> owners;                             // as this company has them
    std::set<Code> read;                                    // archives
    std::map<std::pair<int, Code>, std::int32_t> seen;      // their counters of changes, by company
    std::set<Code> changed;

    // A file goes to the disk while the next one is made.
    std::string name_on_its_way;
    std::string file_on_its_way;
    std::future<Result> written;
};

class Table {
public:
    Table(Export& run, const TableForm& form);
    Table(const Table&) = delete;
    Table& operator=(const Table&) = delete;

    // A head record, with its nested rows.
    template <class Of, std::size_t count, class Source>
    void add(const std::array<ExportColumn<Of>, count>& columns, const Source& source)
    {
        add(columns, source, [](JsonRow&) {});
    }
    template <class Of, std::size_t count, class Source, std::invocable<JsonRow&> Nested>
    void add(const std::array<ExportColumn<Of>, count>& columns, const Source& source, const Nested& nested)
    {
        begin_record();
        JsonRow row(run, file);
        row.put(columns, source, numrec);
        nested(row);
    }

    // All records of an archive, company by company, in the order of the key: take(const Filed<Of>& record).
    template <class Of, class... Values, class Take>
    void each_record(const TypedKey<Of, Values...>& key, const Take& take)
    {
        each_turn(Of::code, [&] { each_in_turn(key, take); });
    }
    // Those of one company, within each_turn.
    template <class Of, class... Values, class Take>
    void each_in_turn(const TypedKey<Of, Values...>& key, const Take& take)
    {
        Filed<Of> record;
        each_stored(Of::code, key.number, Of::length, [&](ConstBytes bytes) {
            stored::put_bytes(record, bytes);
            take(record);
        });
    }
    // Just these, each a head.
    template <class Of, class... Values, std::size_t count>
    void each_record(const TypedKey<Of, Values...>& key, const std::array<ExportColumn<Of>, count>& columns)
    {
        each_record(key, [&](const Filed<Of>& record) { add(columns, record); });
    }
    // The same with their rows, each card as it was at one moment: take(const WholeCard<Head, Row>& card).
    // Only those whose head is wanted are read: wanted(const Filed<Head>& head).
    template <class Row, class Head, class... Values, class Take>
    void each_card(const TypedKey<Head, Values...>& key, const Take& take)
    {
        each_card<Row>(
            key, [](const Filed<Head>&) { return true; }, take);
    }
    template <class Row, class Head, class... Values, class Wanted, class Take>
    void each_card(const TypedKey<Head, Values...>& key, const Wanted& wanted, const Take& take)
    {
        each_record(key, [&](const Filed<Head>& head) {
            WholeCard<Head, Row> card;
            if (wanted(head) && read_whole(head[any_card::number], card))
                take(card);
        });
    }
    // False: there is no such card any more, or it is left out.
    template <class Head, class Row> bool read_whole(std::int32_t number, WholeCard<Head, Row>& card)
    {
        const auto read = [&] {
            const database::NamesDamage as_left_out;
            return read_card(number, card);
        };
        return has_read(Head::code, number, read());
    }

    template <class Head, class... Values, std::size_t count, class Row, std::size_t row_count>
    void each_card(const TypedKey<Head, Values...>& key, const std::array<ExportColumn<Head>, count>& columns,
        const std::array<ExportColumn<Row>, row_count>& row_columns)
    {
        each_card<Row>(key, [&](const auto& card) {
            add(columns, card.head, [&](JsonRow& out) { out.rows(row_columns, card.rows); });
        });
    }

    // For what isn't a walk through one archive: the company turns of the table, those without records of
    // `archive` left out (0: none is), and within one a step for each record.
    void each_turn(Code archive, const std::function<void()>& write);
    // What earlier tables gathered, each in the turn of its company: take(const Element& element, int place),
    // from 1. Without any there is no file.
    template <class Element, class Take>
    void each_gathered(const GatheredList<Element>& list, Code archive, const Take& take)
    {
        if (list.size() == 0)
            return;
        each_turn(archive, [&] {
            phase(static_cast<int>(list.size()));
            int place = 0;
            for (const Element& element : list) {
                if (!step())
                    return;
                ++place;
                if (is_in_turn(element.company))
                    take(element, place);
            }
        });
    }
    void phase(int steps);
    bool step();                           // false once it is to end
    int number() const { return numrec; }  // of the record that was added last
    void leave_out_of_index();             // that record

private:
    friend class Export;
    friend class JsonRow;

    void each_stored(Code archive, int key, std::size_t length, const std::function<void(ConstBytes)>& take);
    bool has_read(Code archive, std::int32_t card, Result read);
    bool is_in_turn(int owner) const;
    void begin_record();
    void begin_file();
    void end_file(std::string_view end_of_last);

    Export& run;
    const TableForm& form;
    const std::size_t place;  // in the index
    const bool on_lines;      // a record's end stands on a line of its own
    std::string file;
    bool is_open = false;
    int numrec = 0;
    int in_file = 0;
};

// ---- Rules that many tables share

template <class Of> void count(JsonRow& out, const Exported<Of>& from)
{
    out.dump_field_bin(from.number);
}

template <class Of> void company(JsonRow& out, const Exported<Of>& from)
{
    if (from.run.is_shared())
        out.dump_field_null();
    else
        out.dump_field_string(from.run.company_code());
}

// Also in a shared table: whose turn it is.
template <class Of> void company_in_turn(JsonRow& out, const Exported<Of>& from)
{
    out.dump_field_string(from.run.company_code());
}

std::string notes_key(Code archive, std::span<const std::byte> record);

template <class Of, class Storage> void write_notes(JsonRow& out, const BasicRecord<Of, Storage>& record)
{
    if (record[any_card::has_notes])
        out.dump_field_notes(Of::code, notes_key(Of::code, record.bytes()));
    else
        out.dump_field_empty();
}

template <class Of> void notes(JsonRow& out, const Exported<Of>& from)
{
    write_notes<Of>(out, from.source);
}

template <auto member> void notes_of(JsonRow& out, const Exported<OwnerOf<member>>& from)
{
    write_notes(out, from.source.*member);
}

template <class Of> void empty(JsonRow& out, const Exported<Of>&)
{
    out.dump_field_empty();
}

template <class Of> void euro(JsonRow& out, const Exported<Of>&)
{
    out.dump_field_string("EUR");
}

template <int number, class Of> void constant(JsonRow& out, const Exported<Of>&)
{
    out.dump_field_bin(number);
}

template <const auto& fields, class Of> void nth(JsonRow& out, const Exported<Nth<Of>>& from)
{
    const Way<Of> field = way(fields.at(from->n));
    field.write(out, field.first.in(from->record.bytes()), {}, field.mask);
}

template <auto member> void value(JsonRow& out, const Exported<OwnerOf<member>>& from)
{
    out.put(from.source.*member);
}

}

// A company's code, 8 characters with their blanks. It lies at the end of its field, or at the beginning.
std::string get_code_azienda(const RecordView<TBUT::Stored>& company);
