// What the engine does for each call, by subject. A procedure answers the call's status; a failure may also
// leave as a LeaveException, and nothing of the call remains.
#pragma once

#include "database/filed.h"
#include "database/protocol.h"
#include "database/sessions.h"
#include "kt4/files/replace.h"
#include "records/CMMN.h"

#include <functional>
#include <thread>

namespace database {

// Keeps other programs from the file. Without it a second opening inside this program, by whoever only looks
// at the file, would end SQLite's own lock.
struct ArchiveLock {
    explicit ArchiveLock(const std::string& path);
    FileLock held;
};

struct StoredCard {
    OwnedArchive owned;
    std::int32_t id = 0;
};

struct Engine {
    explicit Engine(const std::string& path)
        : path(path)
        , lock(path)
        , file(path)
    {
    }

    std::string path;
    ArchiveLock lock;
    CompanyFile file;
    Locks locks;
    std::map<std::int32_t, Session> sessions;
    std::map<std::int32_t, Session> away;  // their connection broke, and they may come back
    std::int32_t writer = 0;               // the session whose transaction is open, or 0
    std::thread::id writer_thread;
    std::map<RecordPlace, StoredCard> released;  // marked cards that have lost one who needed them
    std::map<std::tuple<int, std::int32_t, std::string>, OwnedArchive> unnamed;  // codes that a record named

    OwnedArchive owned(const Session& session, const Archive& archive, std::int32_t warehouse = 0);
    OwnedArchive of_company(std::int32_t company, const Archive& archive);

private:
    std::int32_t groups_of(std::int32_t company);         // the archives that it doesn't share
    std::map<std::int32_t, std::int32_t> company_groups;  // as they were read after so many changes
    std::int32_t changes_seen = 0;
};

struct Call {
    Engine& engine;
    CompanyFile& file;
    Session& session;
    const Header& ask;
    ConstBytes data;
    Header& answer;
    std::vector<std::byte>& reply;
    OwnedArchive owned;                  // without archive when the call names none
    std::function<void()> when_written;  // for what must hold in memory once the disk has it
    bool by_posting = false;
    std::int32_t proven_user = 0;  // of a log-in, or its refusal

    // A record as the session wrote it takes the place of what it had read. A save that fails can be tried
    // again: until then all that the user changed still counts as changed.
    template <class Place>
    void knows_when_written(
        std::map<Place, std::vector<std::byte>>& read, const Place& place, std::vector<std::byte> written)
    {
        when_written = [&session = session, &read, place, written = std::move(written)]() mutable {
            std::swap(read[place], written);
            if (!session.transactions.empty())
                session.transactions.back().to_forget.push_back([&read, place, before = std::move(written)] {
                    if (read.contains(place))
                        read[place] = before;
                });
        };
    }

    // The same call at work on another archive.
    Call on(const OwnedArchive& other) const
    {
        return {engine, file, session, ask, data, answer, reply, other, {}, by_posting};
    }

    std::string_view text() const { return {reinterpret_cast<const char*>(data.data()), data.size()}; }
    void append(ConstBytes bytes) { reply.insert(reply.end(), bytes.begin(), bytes.end()); }
    void append(const void* bytes, std::size_t length)
    {
        append({static_cast<const std::byte*>(bytes), length});
    }
};

// ---- What goes with every write: stamps, passwords, checksum, journal. `action` is the operation that the
// journal names.

std::int32_t add_record(
    Call& call, std::int32_t wanted_id, std::vector<std::byte> record, std::int32_t action);
void change_record(Call& call, std::int32_t id, const std::vector<std::byte>& old,
    std::vector<std::byte> record, std::int32_t action);
void drop_records(Call& call, std::span<const std::int32_t> ids, std::int32_t action);
void add_to_journal(CompanyFile& file, const Session& session, std::int32_t action,
    std::span<const std::int32_t, 4> about, ConstBytes text);

// ---- Single records
std::int32_t put_record(Call& call);
std::int32_t read_record(Call& call);
std::int32_t delete_record(Call& call);
std::int32_t read_by_key(Call& call);
std::int32_t find_key(Call& call);
std::int32_t locate_key(Call& call);

// ---- Cards that leave for another installation, or have come from one
std::int32_t let_leave(Call& call);
std::int32_t next_leaving(Call& call);
std::int32_t forget_leaving(Call& call);
std::int32_t note_arrived(Call& call);
std::int32_t find_arrived(Call& call);
std::int32_t keep_sheet(Call& call);
std::int32_t kept_sheet(Call& call);

// ---- Walks and lists
OpenScan scan_of(const OwnedArchive& owned, int key, std::string_view first, std::string_view last);
std::optional<std::size_t> step(CompanyFile& file, OpenScan& scan);  // the next record's place in `ahead`
std::int32_t open_scan(Call& call);
std::int32_t scan_next(Call& call);
std::int32_t scan_locate(Call& call);
std::int32_t close_scan(Call& call);
std::int32_t read_range(Call& call);
// The entry as lists keep it: its id, its row and the key's own fields.
void append_entry(Call& call, const OwnedArchive& owned, int key, const Entry& entry, std::int32_t row);
std::int32_t read_nth(Call& call);
std::int32_t read_next(Call& call);
std::int32_t read_block(Call& call);
std::int32_t key_info(Call& call);
std::int32_t count_key(Call& call);
std::int32_t find_partial(Call& call);
std::int32_t find_conditions(Call& call);
std::int32_t complete_fields(Call& call);

// ---- Whole cards, with all that they post. `card` comes back as it was stored.
std::optional<CardImage> stored_card(Call& call, std::int32_t number);
// The same for whoever may read one card after the other: their rows are read ahead, while none of them
// changes.
std::optional<CardImage> card_in_turn(Call& call, std::int32_t number);
std::int32_t add_card(Call& call, CardImage& card);  // answers its number
void change_card(Call& call, std::int32_t number, CardImage& card);
void store_card(Call& call, std::int32_t number, CardImage& card);  // posts nothing
void remove_card(Call& call, std::int32_t number);
// To another installation, once the card is stored: those that were changed.
void let_rows_leave(Call& call, std::int32_t number, const CardImage& before, const CardImage& after);
void drop_cards(
    Call& call, std::span<const std::int32_t> numbers, std::int32_t action);  // what they posted stays

// ---- Cards
std::int32_t read_card(Call& call);
std::int32_t check_card(Call& call);
std::int32_t write_new_card(Call& call);
std::int32_t rewrite_card(Call& call);
std::int32_t ask_delete(Call& call);
std::int32_t delete_card(Call& call);
std::int32_t restore_card(Call& call);
void remove_released_card(Engine& engine);  // the first of them, unless it is still needed
std::string notes_text(CompanyFile& file, const OwnedArchive& owned, std::int32_t owner);
std::int32_t read_notes(Call& call);
std::int32_t write_notes(Call& call);
void adopt_notes(Call& call, std::int32_t id);  // those written before the card was
void drop_notes(Call& call, std::int32_t id);
void copy_notes(CompanyFile& file, const Archive& archive, std::int32_t company);  // of the shared cards
void drop_copied_notes(CompanyFile& file, const Archive& archive, std::int32_t company);

// ---- Shared records and counters
void store_checksum(std::span<std::byte> status);
std::vector<std::byte> merged_shared(Code archive, ConstBytes current, ConstBytes seen, ConstBytes written);
// Before a company's status changes: archives that it will no longer share begin as the shared ones are, and
// so do its settings for them.
void follow_sharing(Call& call, std::int32_t company, ConstBytes old, std::span<std::byte> status);
std::int32_t read_shared(Call& call);
std::int32_t write_shared(Call& call);
std::int32_t take_number(Call& call);
std::int32_t take_card_number(Call& call, ConstBytes head);  // it may depend on what the card says
void keep_last_user(CompanyFile& file, std::int32_t number);
std::int32_t next_number(Call& call);
// Of the companies together.
void change_common(CompanyFile& file, const std::function<void(RecordRef<CMMN::Stored>)>& change);

// ---- Sessions, users, locks
Session& begin_session(Engine& engine, std::int32_t client_type);
bool has_place_for_client(Engine& engine, int most);
void end_session(Engine& engine, std::int32_t number);
void put_session_away(Engine& engine, std::int32_t number);
Session* bring_session_back(Engine& engine, const Ticket& ticket);  // null when there is none
void ask_to_leave(Session& session);
void end_overdue_sessions(Engine& engine);
std::int32_t authenticate(Call& call);
std::int32_t needs_user_name(Call& call);
std::int32_t set_password_mode(Call& call);
std::int32_t set_user(Call& call);
std::int32_t set_company(Call& call);
std::int32_t set_warehouse(Call& call);
// The journal names who begins and ends his work.
void begin_work(Engine& engine, Session& session);
void end_work(Engine& engine, Session& session);
std::int32_t client_count(Call& call);
std::int32_t client_data(Call& call);
std::int32_t send_message(Call& call);
std::int32_t remove_client(Call& call);
std::int32_t declare_state(Call& call);
std::int32_t touch(Call& call);
std::int32_t lock(Call& call);
std::int32_t unlock(Call& call);
std::int32_t is_awaited(Call& call);
std::int32_t take_lapsed_lock(Call& call);  // before a write of the record: 0, or why it can't be written
void end_lapsed_locks(Call& call);          // after the write of a card by whoever holds it

// ---- Status and journal
std::int32_t database_status(Call& call);
std::int32_t archive_status(Call& call);
std::int32_t console(Call& call);
std::int32_t journal_action(Call& call);
std::int32_t add_error(Call& call);
std::int32_t delete_errors(Call& call);
std::int32_t set_journal_mode(Call& call);
std::int32_t set_common_flag(Call& call);

// ---- Transactions
std::int32_t begin_transaction(Call& call);
std::int32_t commit_transaction(Call& call);
std::int32_t cancel_transaction(Call& call);
void give_up_transaction(Engine& engine, Session& session);  // its innermost
// Why a session can't write now; 0 when it can.
std::int32_t refusal_of_writes(const Engine& engine, const Session& session);
// For another machine the engine waits until the disk has it, and others work meanwhile.
Until awaited_by(const Session& session);

}
