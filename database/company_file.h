// The file of a company archive: records by their ids, with every key of the archive table kept in order.
//
// Failures leave as LeaveException; whoever opened the transaction goes back to its start.
#pragma once

#include "database/archive.h"
#include "database/keys.h"
#include "database/log_file.h"
#include "database/order.h"
#include "database/page.h"
#include "database/remade_keys.h"
#include "database/sqlite.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

namespace database {

// An archive as one company owns it: home 0 is shared by all, else the company's number from 1. Company and
// warehouse say whose parts a master record shows.
struct OwnedArchive {
    const Archive* archive = nullptr;
    std::int32_t home = 0;
    std::int32_t company = 1;
    std::int32_t warehouse = 0;  // 0 = none
    bool operator==(const OwnedArchive&) const = default;
};

inline OwnedArchive shared_by_all(Code archive)
{
    return {find_archive(archive), 0};
}

// Stands before every entry whose key begins with these bytes.
inline Entry before(std::string key)
{
    return {std::move(key), -1};
}

inline constexpr int archive_shift = 24;  // of its number, in the number of a part of the file
inline constexpr int by_id = 0;           // in place of a key's number: the order of ids

// What is answered when a key that must not repeat is taken.
std::int32_t key_refusal(const Archive& archive);

// One that waits until it leaves for another installation: as text, or by its number alone.
struct LeavingCard {
    std::int32_t place = 0;
    std::int32_t card = 0;
    std::vector<std::byte> text;
};

class CompanyFile {
public:
    static void create(const std::string& path);
    explicit CompanyFile(const std::string& path);
    ~CompanyFile();
    CompanyFile(const CompanyFile&) = delete;
    CompanyFile& operator=(const CompanyFile&) = delete;

    // Appends the record; false when there is none.
    bool read(const OwnedArchive& owned, std::int32_t id, std::vector<std::byte>& out);
    bool exists(const OwnedArchive& owned, std::int32_t id);
    std::optional<std::vector<std::byte>> record(const OwnedArchive& owned, std::int32_t id);

    // One that a key or another record names: the archive is damaged when it isn't there.
    std::vector<std::byte> listed_record(const OwnedArchive& owned, std::int32_t id);

    // A record without number gets the next one. Refuses a key that is taken. Answers the id.
    std::int32_t add(const OwnedArchive& owned, std::int32_t id, std::vector<std::byte> record);
    // `old` is the record as it was read.
    void rewrite(const OwnedArchive& owned, std::int32_t id, ConstBytes old, ConstBytes record);
    // `gone` hears what each was. Of many, each page of the keys is met once.
    void remove(const OwnedArchive& owned, std::span<const std::int32_t> ids,
        const std::function<void(std::int32_t id, ConstBytes old)>& gone = {});
    // Gives a company its own copy of what was shared, under the same ids. Answers false, and does nothing,
    // when it had one before.
    bool separate(const Archive& archive, std::int32_t company);
    void drop_copy(const Archive& archive, std::int32_t company);  // it would be old the next time
    // All keys of an archive, made anew from its records. What stood there for a damaged record stays.
    std::vector<KeyFault> remake_keys(const OwnedArchive& owned, const std::function<void()>& one_done);
    // Whether no other record has one of its keys that must not repeat. A new record may still have id 0.
    bool keys_are_free(const OwnedArchive& owned, std::int32_t id, ConstBytes record);

    // The records after an entry, as many as there are up to `count`.
    void read_after(const OwnedArchive& owned, int key, const Entry& last, int count, Page& page);
    // Those whose keys stand at `from` or after it, and before `end`.
    void read_between(
        const OwnedArchive& owned, int key, std::string_view from, std::string_view end, Page& page);
    std::vector<Entry> entries_after(const OwnedArchive& owned, int key, const Entry& last, int count);
    // The nearest one first; not in the order of ids.
    std::vector<Entry> entries_before(const OwnedArchive& owned, int key, const Entry& next, int count);
    // The first record whose key begins with the value and that fits, or the first one at or after it, alone
    // in its page until the next search. Null when there is none.
    const Page* find(const OwnedArchive& owned, int key, std::string_view native,
        const std::function<bool(ConstBytes)>& fits = {});
    const Page* locate(const OwnedArchive& owned, int key, std::string_view native);
    // All entries whose key begins with the value, in order, each with the number of steps from the first of
    // them.
    template <class Visit>
    void each(const OwnedArchive& owned, int key, std::string_view native, const Visit& visit);

    // Whether a record fits; looks at them in the order of their ids.
    bool any_record(const OwnedArchive& owned, const std::function<bool(ConstBytes)>& fits);
    // Whether a record may hold this code of another card, with its filling. False is certain, and after the
    // first time quick.
    bool may_name(const OwnedArchive& owned, std::string_view code);

    std::optional<Entry> nth(const OwnedArchive& owned, int key, std::int32_t row);  // from 1
    std::int32_t row_of(const OwnedArchive& owned, int key, const Entry& entry);
    std::int32_t count(const OwnedArchive& owned);
    std::int32_t last_id(const OwnedArchive& owned);
    std::int32_t next_id(const OwnedArchive& owned);
    // Grows with every change of the archive's records.
    std::int32_t changes(const OwnedArchive& owned);
    std::int64_t all_changes() const;
    // A clock that goes on whenever a reader could see something else, and its time when that last happened
    // in an archive, of whatever company. A write that is only tried doesn't move it.
    std::int64_t stamp() const { return last_stamp; }
    std::int64_t stamp_of(const Archive& archive) const
    {
        return archive.number < stamps.size() ? stamps[archive.number] : 0;
    }
    bool is_being_changed(const Archive& archive) const;  // by a write that is still open

    // Answers cancelled when the procedure says so. It may let others write meanwhile.
    Result copy_to(const std::string& path, const std::function<bool(int done, int total)>& progress);

    // Its pages hold together, every record has its length and its sum, and the keys are those of the
    // records.
    static bool is_sound(const std::string& path);

    std::int64_t setting(std::string_view name);
    void store_setting(std::string_view name, std::int64_t value);

    // A number that this archive alone has, wherever it lies and whatever its name is.
    std::int64_t identity();  // 0 = none yet
    void give_identity();     // unless it has one
    void forget_identity();
    static std::int64_t identity_of(const std::string& path);
    // Also of one that another program holds; 0 where it can't be read.
    static std::int64_t setting_of(const std::string& path, std::string_view name);
    std::string password(std::int32_t user);  // its hash; empty when the user has none
    void store_password(std::int32_t user, const std::string& hash);

    void let_leave(const OwnedArchive& owned, std::int32_t card, ConstBytes text);
    std::optional<LeavingCard> next_leaving(const OwnedArchive& owned, std::int32_t after);
    void forget_leaving(const OwnedArchive& owned, std::int32_t place);
    // Those that have come from another one, each with its mark.
    void note_arrived(const OwnedArchive& owned, std::int32_t card, std::string_view mark);
    std::string mark_of_arrived(const OwnedArchive& owned, std::int32_t card);    // empty: it was made here
    std::int32_t arrived_card(const OwnedArchive& owned, std::string_view mark);  // 0: it hasn't come
    // See keep_sheet() in exchanged_cards.h.
    void keep_sheet(const OwnedArchive& owned, std::int32_t card, ConstBytes text, std::int32_t instead_of);
    std::optional<LeavingCard> sheet_before(const OwnedArchive& owned, std::int32_t place);  // the next older

    // Writes that are stored whole or not at all. They nest, and the outermost one says what it waits for.
    void begin();
    void commit(Until until = Until::on_disk);
    // Brings to the disk what was committed so far. Should that fail, mend_log() does so.
    std::shared_ptr<LogSync> log_sync();
    Result mend_log();
    std::size_t depth() const { return writes.size(); }  // how many are open
    void roll_back_to(std::size_t depth);
    // Moves what was written lately from the log to its place, once it is worth the while. Saves go on
    // without it until the log is very long.
    void fold_log();
    // What hurts nobody when it is lost: it doesn't wait for the disk, and may fail: then false. Not inside
    // another write.
    bool write_lightly(const std::function<void()>& work);

private:
    struct Tally {
        std::int32_t count = 0;
        std::int32_t last_id = 0;
        enum class InFile { right, lacks_new, useless } in_file = InFile::right;
    };
    struct OrderChange {
        enum class Kind { counted, added, removed } kind;
        std::int64_t part;
        Entry entry;
    };
    // What a write has changed in memory.
    struct OpenWrite {
        std::map<std::int64_t, Tally> tallies_before;
        std::map<std::int64_t, std::int32_t> changed_parts;  // with their changes until then
        std::vector<OrderChange> order_changes;
        bool could_be_seen = false;  // a write inside it has ended
    };
    Tally& tally(const OwnedArchive& owned);
    Tally read_tally(const OwnedArchive& owned);
    Tally& tally_to_change(const OwnedArchive& owned, Tally::InFile after);
    void keep_last_id(const OwnedArchive& owned, std::int32_t id);
    void store_tallies();
    ConstBytes image(const OwnedArchive& owned, std::int64_t place, ConstBytes stored);
    void fill(Page& page, const OwnedArchive& owned, Run run);
    void store_parts(const OwnedArchive& owned, std::int64_t place, ConstBytes record);
    bool is_taken(const OwnedArchive& owned, int key, const Entry& entry);
    void watch_log();
    void fold();
    void follow_layouts();
    void lay_out(const Archive& archive, const std::function<void()>& one_done);
    void check_nothing_is_lost() const;
    void note_change(std::int64_t part);
    void note_change(OrderChange change);
    void forget(const OpenWrite& write);
    void stamp_changes(const OpenWrite& write);
    void store(const OwnedArchive& owned, std::int32_t id, ConstBytes record);
    void add_entries(const OwnedArchive& owned, std::int32_t id, ConstBytes record);
    void add_entry(const OwnedArchive& owned, int key, const Entry& entry);
    void remove_entry(const OwnedArchive& owned, int key, const Entry& entry);
    Order& order(const OwnedArchive& owned, int key);
    std::optional<Entry> entry_at(std::int64_t part, const Entry& mark, std::int32_t further);
    bool matches(const OwnedArchive& owned, const Key& key, const Entry& entry, const Search& search);
    bool search_for(const OwnedArchive& owned, int key, std::string_view native,
        const std::function<bool(ConstBytes)>& fits, Page& page);
    // Rules ask for the same few records again and again while a card is checked.
    static constexpr int no_key = -1;
    struct Answer {
        OwnedArchive owned;
        int key = no_key;
        std::string native;
        bool is_there = false;
        Page page;
    };
    std::array<Answer, 16> answers;
    std::size_t oldest_answer = 0;
    std::int64_t answered_after = -1;  // so many changes of the file
    Page found;
    std::vector<std::byte> composed;  // of a record and its parts that lie apart

    int log_length = 0;  // in pages
    bool log_may_have_gap = false;
    std::shared_ptr<LogSync> last_sync;
    Connection connection;
    struct Statements;
    struct DisposeStatements {
        void operator()(Statements* statements) const;
    };
    std::unique_ptr<Statements, DisposeStatements> sql;
    std::map<std::int64_t, Tally> tallies;
    std::map<std::int64_t, std::int32_t> change_counts;
    std::map<std::int64_t, Order> orders;  // of the keys whose rows were asked for
    // By parts and companies: the codes of other cards that their records have held since somebody asked.
    std::map<std::pair<std::int64_t, std::int32_t>, std::set<std::string, std::less<>>> named;
    std::vector<OpenWrite> writes;
    std::vector<std::int64_t> stamps;  // by the archives' numbers
    std::int64_t last_stamp = 0;
};

template <class Visit>
void CompanyFile::each(const OwnedArchive& owned, int key, std::string_view native, const Visit& visit)
{
    const Key& order = key_of(*owned.archive, key);
    const auto search = encode(order, native);
    if (!search)
        return;
    constexpr int first_block = 4;  // a value mostly has one card or a few
    constexpr int longest_block = 256;
    Entry last = before(search->from);
    std::int32_t steps = 0;
    for (int count = first_block;; count = std::min(4 * count, longest_block)) {
        const auto block = entries_after(owned, key, last, count);
        for (const Entry& entry : block) {
            if (!entry.key.starts_with(search->from))
                return;
            if (matches(owned, order, entry, *search))
                visit(entry, steps);
            ++steps;
        }
        if (std::ssize(block) < count)
            return;
        last = block.back();
    }
}

}
