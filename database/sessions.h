// Who is connected: sessions with their walks, and the locks they hold on records.
#pragma once

#include "database/clients.h"
#include "database/company_file.h"
#include "database/visitors.h"
#include "kt4/base/date.h"

#include <chrono>
#include <ctime>
#include <map>
#include <set>
#include <string>
#include <tuple>

namespace database {

Moment now();
Moment moment_of(std::time_t time);

using RecordPlace = std::tuple<int, std::int32_t, std::int32_t>;  // archive, home, id
inline RecordPlace place_of(const OwnedArchive& owned, std::int32_t id)
{
    return {owned.archive->number, owned.home, id};
}

struct OpenScan {
    OwnedArchive owned;
    int key = by_id;
    Entry last;                   // before those read ahead
    std::optional<Search> limit;  // the last keys that it gives begin so
    Page ahead;
    std::size_t used = 0;
    int next_page = 1;
    std::int32_t changes = -1;
};

struct OpenTransaction {
    std::int32_t failure = 0;                      // why it couldn't begin
    std::size_t depth = 0;                         // of the file's writes before it
    std::vector<std::function<void()>> to_forget;  // when it is given up
};

using HeldLocks = std::map<RecordPlace, int>;  // each so many times

// What the archive says of a session's user, as it stood at a stamp of the file.
struct Permits {
    std::int64_t stamp = -1;
    bool are_checked = true;               // passwords are on
    std::int32_t company = 0;              // the only one; 0 = all
    std::map<Code, std::uint16_t> rights;  // on archives and commands
};

struct OpenYears {
    DayNumber end = 0;  // of the current one
    bool has_previous = false;
    bool operator==(const OpenYears&) const = default;
};

struct Session {
    bool is_remote() const { return visitor.address != 0; }
    bool is_client() const { return !is_programs_own; }

    std::int32_t id = 0;
    std::int32_t client_type = 0;
    bool is_programs_own = false;  // it is no client, and may do everything
    bool logged_in = false;
    bool administrator = false;  // confirmed by his password in this session
    std::int32_t company = 1;
    std::int32_t warehouse = 0;
    std::int32_t user = 0;
    std::map<std::int32_t, OpenScan> scans;
    std::int32_t last_scan = 0;
    std::int32_t last_card = 0;                               // that was read, and
    OpenScan next_rows;                                       // those of the cards behind it
    std::map<std::int32_t, std::set<std::string>> confirmed;  // who gave his password here, and its hash
    std::string message;                                      // waits for the next status reply
    std::optional<std::chrono::steady_clock::time_point> must_leave;  // since then
    Permits permits;
    bool at_work = false;           // the journal knows
    bool journal = true;            // its writes are journalled
    std::int32_t state = 0;         // what the client says it is doing
    std::int32_t common_flags = 0;  // of long work on the stock
    std::int32_t requests = 0;
    std::vector<OpenTransaction> transactions;  // the outermost first
    std::vector<RecordPlace> to_unlock;         // once that has ended
    Moment connected;
    std::time_t last_request = 0;
    // The shared records as the client's copies have them, by archive.
    std::map<Code, std::vector<std::byte>> copies;
    std::map<Code, std::vector<std::byte>> copies_on_their_way;  // until his next request says that they came
    // Records as this session read them: shared ones, and those it holds a lock on, of a card with the rows
    // behind its head.
    std::map<RecordPlace, std::vector<std::byte>> seen;
    // Notes of a card that isn't written yet, by archive.
    std::map<Code, std::string> notes_of_new_card;
    std::vector<std::byte> status_table;  // as it was told last

    // Of another machine
    Visitor visitor;
    Ticket ticket {};
    int most_clients = INT32_MAX;  // beside whom he may log in
    int most_locks = INT32_MAX;
    std::int32_t last_stored = 0;
    std::int32_t last_lock = 0;  // that it got, and
    std::int32_t last_unlock = 0;
    std::string new_password;  // is to be hashed while others work
    std::string hash_of_new_password;
    std::int64_t stamp_told = 0;
    OpenYears years;                   // its company's, when its connection broke
    HeldLocks lapsed_locks;            // held then, and not taken back yet
    std::set<RecordPlace> lost_locks;  // of cards that another has written since
};

class Locks {
public:
    // Answers the session that holds the record: the asking one when it got it.
    std::int32_t take(const OwnedArchive& owned, std::int32_t id, std::int32_t session);
    // Answers whether the lock is gone: who took it twice gives it back twice.
    bool release(const RecordPlace& place, std::int32_t session);
    HeldLocks release_all(std::int32_t session);
    // Those that nobody has taken meanwhile; the others stay in `locks`.
    void give_back(HeldLocks& locks, std::int32_t session);
    int count(std::int32_t session) const;
    std::int32_t holder(const RecordPlace& place) const;                // 0 = none
    bool is_awaited(const OwnedArchive& owned, std::int32_t id) const;  // somebody else has just asked for it

private:
    struct Held {
        std::int32_t session = 0;
        int times = 0;
        std::chrono::steady_clock::time_point refused;  // to another, the last time
    };
    std::map<RecordPlace, Held> held;
};

}
