/*
 * Turns the records of all companies into numbered JSON files and an index of them. Export::table
 * goes to the first company and hands a Table to the callback; each_turn then moves through the
 * companies, and added records gather in one buffer until end_file gives it to write_file. Writing
 * goes through std::async, so a failed write shows only when the next file is handed over. The run
 * keeps its first failure, and turns, steps and writes look at it before going on. dump_tables_map
 * must follow the tables, whose entries it lists.
 */
#include "norvo/exchange/books/export.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "database/readable_walk.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/session/company_records.h"
#include "norvo/session/registry.h"
#include "norvo/session/sharing.h"
#include "norvo/session/status.h"

#include <algorithm>
#include <charconv>
#include <numeric>

namespace norvo::books {

// ---- The run

Export::Export(Job& job, std::string folder, Lots lots)
    : tolvanek_mode(lots == Lots::of_reseller)
    , job(job)
    , folder(std::move(folder))
{
    gathered.fiscal_years.resize(static_cast<std::size_t>(number_of_companies()));
}

void Export::table(const TableForm& form, const std::function<void(Table&)>& write)
{
    // A table that never stops overlooks a stop, but an earlier failure holds it back too.
    if (!failure.ok() || (form.stops != Stops::never && !goes_on()))
        return;
    job.phase("Esportazione... " + std::string(form.shown), 0);
    shared = false;
    if (go_to(0)) {
        Table table(*this, form);
        write(table);
    }
}

std::string Export::company_code() const
{
    return get_code_azienda(company_record());
}

std::size_t Export::company() const
{
    return static_cast<std::size_t>(zrt_udp.company);
}

int Export::owner_of(Code archive)
{
    // The status is looked up just for the first question about an archive; the answer stays until
    // go_to empties the map.
    const auto [known, is_new] = owners.try_emplace(archive, zrt_udp.company);
    if (const StatusEntry* const status = is_new ? status_of(archive) : nullptr; status && status->shared)
        known->second = -1;
    return known->second;
}

std::string Export::code_esercizio(Year year) const
{
    const FiscalYears& years = gathered.fiscal_years.at(company());
    return formatted("%08d", year == Year::previous ? years.previous : years.current);
}

void Export::in_each_company(const std::function<void()>& work)
{
    for (int company = 0; company < number_of_companies() && goes_on() && go_to(company); ++company)
        work();
}

bool Export::go_to(int company)
{
    if (!failure.ok())
        return false;
    if (const Result there = turns.go_to(company); !there.ok()) {
        fail(there);
        return false;
    }
    // Neither map has the company in its key, so what the last company had would be taken for this
    // one's.
    lately_found.clear();
    owners.clear();
    compare_changes();
    return true;
}

void Export::remember(const FoundBy& place, LatelyFound found)
{
    constexpr std::size_t most = 500;
    if (lately_found.size() == most)
        lately_found.clear();
    lately_found.emplace(place, std::move(found));
}

// The counters of a company are first seen before anything of it is read.
void Export::compare_changes()
{
    for (const StatusEntry& entry : zrt_udp.status_table) {
        // The first counter stays in place, so later visits are compared with the first: 7 then
        // and 9 now puts the archive into changed.
        const auto [before, is_first] = seen.try_emplace({zrt_udp.company, entry.archive}, entry.changes);
        if (!is_first && before->second != entry.changes)
            changed.insert(entry.archive);
    }
}

void Export::walk(
    Code archive, int key, std::size_t length, const std::function<bool(ConstBytes)>& take, ConstBytes value)
{
    read.insert(archive);
    const database::Readable readable = database::walk_readable(archive, key, length, take, value, value);
    fail(readable.result);
    if (readable.left_out > 0) {
        // Several walks meet the same damaged records, so their counts aren't added: walks that
        // leave out 2, 3 and 3 give 3.
        int& most = unreadable_of(archive).in_walk;
        most = std::max(most, readable.left_out);
    }
}

void Export::fail(Result why, std::string_view what)
{
    if (!failure.ok() || why.ok())
        return;
    failure = why;
    failed = what;
    job.note_failure(why);
}

Export::Unreadable& Export::unreadable_of(Code archive)
{
    // What several companies share goes under -1, so its damaged records aren't counted anew in
    // each of them.
    return unreadable[{archive, owner_of(archive)}];
}

void Export::note_unreadable(Code archive, Result why, Keys Unreadable::*among, std::string key)
{
    if (why == database::code::archive_damaged)
        (unreadable_of(archive).*among).insert(std::move(key));
    else
        fail(why);
}

int Export::tables_written() const
{
    return static_cast<int>(
        std::ranges::count_if(index, [](const IndexEntry& entry) { return !entry.files.empty(); }));
}

int Export::records_written() const
{
    return std::accumulate(
        index.begin(), index.end(), 0, [](int all, const IndexEntry& entry) { return all + entry.heads; });
}

static std::string name_of(Code archive)
{
    const archinfo* const known = getnamedarchinfo(archive);
    return known ? std::string(known->definition->name) : code_text(archive);
}

std::string Export::left_out() const
{
    std::map<Code, std::pair<std::size_t, std::size_t>> counts;  // of cards, and of notes alone
    for (const auto& [place, records] : unreadable) {
        auto& [cards, notes] = counts[place.first];
        // Looked-up records may be among those a walk left out, so the larger number counts: with
        // 3 from a walk, 2 looked up and 1 card it is max(3, 2) + 1 = 4.
        cards += std::max(static_cast<std::size_t>(records.in_walk), records.looked_up.size())
            + records.cards.size();
        notes += records.notes.size();
    }
    std::string all;
    const auto add = [&](const std::string& what, std::size_t count) {
        if (count > 0)
            add_to_list(all, what + " (" + std::to_string(count) + ")");
    };
    for (const auto& [archive, count] : counts) {
        add(name_of(archive), count.first);
        add("note di " + name_of(archive), count.second);
    }
    return all;
}

std::string Export::changed_meanwhile()
{
    for (int company = 0; company < number_of_companies() && go_to(company); ++company) {
        // Who comes anew into a company isn't told what he heard before, but waits for a colleague's
        // transaction. What a longer one changes stays unnamed.
        fail(ZRTClientSetCurrentAzienda(company + 1));
        // Busy is no failure here: the counters are then compared as they stand.
        if (const Result told = read_status(); told != database::code::archive_busy)
            fail(told);
        compare_changes();
    }
    std::string all;
    for (const Code archive : changed) {
        if (read.contains(archive))
            add_to_list(all, name_of(archive));
    }
    return all;
}

// ---- Files

void Export::write_file(const std::string& name, std::string& content)
{
    // The pending write still reads file_on_its_way, and its failure is reported under
    // name_on_its_way, so it must be over before either changes.
    await_file();
    fail(answers.result());
    if (!failure.ok())
        return;
    name_on_its_way = name;
    file_on_its_way.swap(content);
    // The span points into the member, not to a copy. As the last member, written is destroyed
    // first, and its destructor waits for a running write before the buffer goes.
    written = std::async([path = folder + '/' + name, bytes = std::as_bytes(std::span(file_on_its_way))] {
        return replace_file(path, bytes);
    });
}

void Export::await_file()
{
    if (written.valid())
        fail(written.get(), name_on_its_way);
}

void Export::dump_tables_map()
{
    std::string map = "[aziende]\n";
    const auto add_company = [&](ConstBytes record) {
        const RecordView<TBUT::Stored> company(record);
        const auto name = TBUT::UTDE.in(record);
        map += get_code_azienda(company) + ' ';
        map.append(reinterpret_cast<const char*>(name.data()), name.size()) += '\n';
        return true;
    };
    walk(TBUT::code, TBUT::by_code.number, TBUT::record_length, add_company);
    map += '\n';
    for (std::size_t i = 0; i < index.size(); ++i) {
        const IndexEntry& entry = index[i];
        if (entry.files.empty())
            continue;
        std::array<char, 32> digits {};  // with a point, whatever the desktop's language
        // Records per head, the head included, to two significant digits: 3 heads with 7 rows give
        // 10 / 3, written 3.3. Without heads it is 1, which avoids dividing by zero.
        const auto end = std::to_chars(digits.begin(), digits.end(),
            entry.heads ? static_cast<double>(entry.heads + entry.rows) / entry.heads : 1.0,
            std::chars_format::general, 2);
        map += (i ? "\n[" : "[") + entry.table + ' ' + std::to_string(entry.heads) + ' '
            + std::string(digits.data(), end.ptr) + "]\n";
        for (const std::string& file : entry.files)
            map += file + '\n';
    }
    // write_file first collects the last table's file and writes no index if that failed. The
    // index is awaited at once, for no later write would fetch its result.
    write_file("tables.map", map);
    await_file();
}

// ---- A table

static constexpr std::string_view end_at_split = " ]\n";

// place is taken before the entry is pushed, so it is that entry's position; a reference could
// dangle once the vector grows. form is only referred to and must outlive the table.
Table::Table(Export& run, const TableForm& form)
    : run(run)
    , form(form)
    , place(run.index.size())
    , on_lines(!form.names.nested.empty() && form.breaks == Breaks::by_names)
{
    run.index.push_back({form.names.table});
}

void Table::each_turn(Code archive, const std::function<void()>& write)
{
    if (archive)
        run.read.insert(archive);
    const int companies = form.companies == Companies::together ? 1 : number_of_companies();
    bool was_shared = false;
    const auto goes_on = [&] { return form.stops != Stops::at_once || run.goes_on(); };
    for (int company = 0; company < companies && goes_on() && run.go_to(company); ++company) {
        run.shared = form.companies == Companies::shared_once
            && !xx_is_separate_db(archive, company_status()[SYST::separate_archives]);
        // Only the first company that shares the archive gets a turn for it: if 0 and 2 share and
        // 1 is separate, 0 writes the shared records, 1 its own, and 2 is passed over.
        if (run.shared && std::exchange(was_shared, true))
            continue;
        const int records = archive ? numinfile_from_status(archive) : 0;
        if (archive && records <= 0 && form.stops == Stops::at_once)
            continue;
        phase(records);
        if (form.files != Files::split && !is_open)
            begin_file();
        if (form.files == Files::split)
            numrec = 0;
        write();
        if (form.files != Files::one)
            end_file(on_lines ? "\t\t\t]\n" : "]\n");
    }
    // Also reached after a stop, so the file ends as complete JSON. If no turn opened one, nothing
    // is written.
    if (form.files == Files::one)
        end_file(on_lines ? "\t\t\t]\n" : "]\n");
    run.shared = false;
}

bool Table::is_in_turn(int owner) const
{
    // -1 fits only the shared turn, so elements of a shared archive aren't repeated for each
    // company.
    return owner < 0 ? run.shared : owner == zrt_udp.company;
}

void Table::phase(int steps)
{
    run.job.phase("Esportazione... " + std::string(form.shown), steps);
}

bool Table::step()
{
    return run.failure.ok() && (form.stops != Stops::at_once || run.job.step());
}

void Table::each_stored(
    Code archive, int key, std::size_t length, const std::function<void(ConstBytes)>& take)
{
    run.walk(archive, key, length, [&](ConstBytes record) {
        if (!step())
            return false;
        take(record);
        return true;
    });
}

bool Table::has_read(Code archive, std::int32_t card, Result read)
{
    // A card that vanished after its head was walked is passed over silently; a damaged one is
    // noted, and another error ends the run.
    if (!read.ok() && read != database::code::key_not_found)
        run.note_unreadable(archive, read, &Export::Unreadable::cards, std::to_string(card));
    return read.ok();
}

void Table::begin_record()
{
    constexpr int most_in_file = 512;
    // Checked before a record is added, so exactly 512 leave no empty file behind; the 513th
    // closes the full one and is number 1 of the next.
    if (is_open && form.files == Files::split && in_file == most_in_file)
        end_file(end_at_split);
    if (!is_open)
        begin_file();
    // A record's closing bracket waits until the next record begins or the file ends, since nested
    // rows may still follow.
    if (in_file++ > 0)
        file += on_lines ? "\t\t\t],\n" : " ],\n";
    file += "\t\t\t[ ";
    ++numrec;
    ++run.index[place].heads;
}

// The record stays in the file and keeps its number; only the count for tables.map and
// records_written goes down.
void Table::leave_out_of_index()
{
    --run.index[place].heads;
}

void Table::begin_file()
{
    is_open = true;
    in_file = 0;
    if (form.files == Files::split)
        numrec = 0;
    file.clear();  // its room serves the next file
    file += "{\n\t\"dumal\": \"1.0\", \"method\": \"" + std::string(form.method)
        + "\", \"params\": {\n\t\t\"tablename\": \"" + form.names.table + "\",\n" + form.names.json()
        + "\t\t\"values\": [\n";
}

void Table::end_file(std::string_view end_of_last)
{
    if (!is_open)
        return;
    is_open = false;
    if (in_file > 0)
        file += end_of_last;
    file += "\t\t]\n\t}\n}\n";
    // The numbers run on through all tables: as twelfth file, QX_AccordiQuadro gets
    // 0012QX_AccordiQuadro.json.
    const std::string name = formatted("%04d", run.file_number++) + form.names.table + ".json";
    run.index[place].files.push_back(name);
    run.write_file(name, file);
}

// ---- Rules

std::string notes_key(Code archive, std::span<const std::byte> record)
{
    const archinfo* const known = getnamedarchinfo(archive);
    // Without a notes key length the key is the card number in decimal digits, otherwise the
    // untrimmed bytes of the first segment of the archive's first key. The record must reach to
    // the end of that segment, as subspan doesn't check.
    if (!known || known->definition->notes_key_length == 0)
        return std::to_string(database::card_number(record));
    const database::Segment& code = database::find_archive(archive)->keys.front().segments.front();
    const auto place = record.subspan(code.offset, code.length);
    return {reinterpret_cast<const char*>(place.data()), place.size()};
}

}

std::string get_code_azienda(const RecordView<TBUT::Stored>& company)
{
    constexpr std::size_t length = 8;
    std::string code(company.characters(TBUT::UTCO));
    code.erase(0, std::max(code.find_first_not_of(' '), code.size() - std::min(code.size(), length)));
    // At most eight characters are left by now, so this only adds blanks on the right.
    code.resize(length, ' ');
    return code;
}
