#include "database/engine.h"

#include "database/aside.h"
#include "database/calls.h"
#include "database/damaged_copy.h"
#include "database/exchanged_cards.h"
#include "database/network/codes.h"
#include "database/network/socket.h"
#include "database/operations.h"
#include "database/program.h"
#include "database/references.h"
#include "database/users.h"
#include "records/SYST.h"

#include <sqlite3.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <list>
#include <memory>
#include <mutex>

namespace database {

// One archive is open at a time; the lock lets the service's threads serve others beside the main thread.
static std::shared_ptr<Engine> engine;
static std::recursive_mutex engine_lock;  // the progress of a backup may ask the database too
static std::condition_variable_any file_is_free;

ArchiveLock::ArchiveLock(const std::string& path)
{
    if (!std::filesystem::exists(path))
        Kt2ExcLeave(file_error::not_found, 0);
    if (const Result taken = held.take(path); !taken.ok())
        Kt2ExcLeave(taken, 0);
}

Result open_archive(const std::string& path)
{
    const std::lock_guard guard(engine_lock);
    if (engine)
        return file_error::busy;
    try {
        engine = std::make_shared<Engine>(path);
        return 0;
    } catch (const LeaveException& failure) {
        return failure.code;
    }
}

Result try_archive(const std::string& path)
{
    std::error_code ignored;
    if (engine && std::filesystem::equivalent(engine->path, path, ignored))
        return 0;
    try {
        const Engine trial(path);
        return 0;
    } catch (const LeaveException& failure) {
        return failure.code;
    }
}

bool tidy_up()
{
    const std::lock_guard guard(engine_lock);
    if (engine && engine->sessions.size() > 1) {
        end_overdue_sessions(*engine);
        file_is_free.notify_all();
    }
    if (!engine || engine->writer != 0)
        return false;
    release_unnamed(*engine);
    if (!engine->released.empty())
        remove_released_card(*engine);
    if (!engine->released.empty() || !engine->unnamed.empty())
        return true;
    engine->file.fold_log();
    return false;
}

void close_archive()
{
    const std::lock_guard guard(engine_lock);
    while (tidy_up()) { }
    engine.reset();
    file_is_free.notify_all();
}

Result create_archive(const std::string& path)
{
    if (std::filesystem::exists(path))
        return file_error::exists;
    try {
        CompanyFile::create(path);
        return 0;
    } catch (const LeaveException& failure) {
        for (const char* beside : {"", "-wal", "-shm", "-journal"})
            std::filesystem::remove(path + beside);
        return failure.code;
    }
}

std::string name_of_open_archive()
{
    const std::lock_guard guard(engine_lock);
    return engine ? std::filesystem::path(engine->path).stem().string() : std::string();
}

std::int64_t identity_of_open_archive()
{
    const std::lock_guard guard(engine_lock);
    try {
        return engine ? engine->file.identity() : 0;
    } catch (const LeaveException&) {  // its name has to do
        return 0;
    }
}

void give_identity_to_open_archive()
{
    const std::lock_guard guard(engine_lock);
    try {
        if (engine)
            engine->file.give_identity();
    } catch (const LeaveException&) {  // its name has to do
    }
}

static constexpr std::string_view keeps_a_year = "keeps a year";

bool open_archive_keeps_a_year()
{
    const std::lock_guard guard(engine_lock);
    try {
        return engine && engine->file.setting(keeps_a_year) != 0;
    } catch (const LeaveException&) {  // then it is like any other
        return false;
    }
}

std::int64_t identity_of_archive(const std::string& path)
{
    return CompanyFile::identity_of(path);
}

static constexpr std::string_view origin = "origin";

std::int64_t origin_of_open_archive()
{
    const std::lock_guard guard(engine_lock);
    try {
        const std::int64_t known = engine ? engine->file.setting(origin) : 0;
        return known == 0 && engine ? engine->file.identity() : known;
    } catch (const LeaveException&) {
        return 0;
    }
}

bool has_origin_of_open_archive(const std::string& path)
{
    const std::int64_t known = CompanyFile::setting_of(path, origin);
    const std::int64_t its_origin = known == 0 ? identity_of_archive(path) : known;
    return its_origin != 0 && its_origin == origin_of_open_archive()
        && CompanyFile::setting_of(path, keeps_a_year) == 0;
}

bool is_lost(const std::string& path)
{
    const Result tried = try_archive(path);
    return tried == file_error::not_found || tried == code::not_an_archive || tried == code::archive_damaged;
}

void forget_identity(const std::string& path)
{
    try {
        CompanyFile file(path);
        if (file.setting(origin) == 0)
            file.store_setting(origin, file.identity());
        file.forget_identity();
    } catch (const LeaveException&) {  // its name has to do
    }
}

void keep_a_year(const std::string& path)
{
    forget_identity(path);
    try {
        CompanyFile(path).store_setting(keeps_a_year, 1);
    } catch (const LeaveException&) {  // then it opens like any other
    }
}

std::string request_since(std::uint64_t copied)
{
    Kt2DateTime now;
    Kt2TimeNow(&now);
    FieldChanges since;
    since.moments[FieldChanges::of_all] = copied;
    since.moments[FieldChanges::taken_back] = as_number(now);
    return std::string(card_change::asks) + since.text();
}

Result note_taken_back(const std::string& path, const Kt2DateTime& copied)
{
    const std::string request = request_since(as_number(copied));
    try {
        CompanyFile file(path);
        const OwnedArchive companies = shared_by_all(SYST::code);
        file.begin();
        for (std::int32_t company = 1; company <= file.last_id(companies); ++company)
            file.let_leave(companies, company, std::as_bytes(std::span(request)));
        file.commit();
    } catch (const LeaveException& failure) {
        return failure.code;
    }
    return 0;
}

ExchangedCards exchanged_by_archive(const std::string& path)
{
    const std::lock_guard guard(engine_lock);
    ExchangedCards exchanged;
    try {
        std::optional<CompanyFile> another;
        CompanyFile& file = engine && engine->path == path ? engine->file : another.emplace(path);
        const OwnedArchive companies = shared_by_all(SYST::code);
        for (std::int32_t company = 1; company <= file.last_id(companies); ++company)
            if (const auto stored = file.record(companies, company)) {
                const RecordView<SYST::Stored> status(*stored);
                exchanged.archives |= static_cast<std::uint32_t>(status[SYST::exported_archives]);
                exchanged.new_cards |= status[SYST::exports_new_cards];
            }
    } catch (const LeaveException&) {  // opening it will tell
    }
    return exchanged;
}

Result each_record_of(const std::string& path, Code archive, int key, ConstBytes value,
    const std::function<void(std::int32_t company, ConstBytes record)>& visit)
{
    try {
        CompanyFile file(path);
        for (std::int32_t company = 1; company <= file.last_id(shared_by_all(SYST::code)); ++company) {
            const OwnedArchive owned {find_archive(archive), company, company};
            file.each(owned, key, text_at(value, 0, value.size()), [&](const Entry& entry, std::int32_t) {
                visit(company, file.listed_record(owned, entry.id));
            });
        }
    } catch (const LeaveException& failure) {
        return failure.code;
    }
    return 0;
}

Result remake_keys(
    Code archive, std::int32_t company, const std::function<void()>& one_done, std::vector<KeyFault>& faults)
{
    const std::lock_guard guard(engine_lock);
    const Archive* const known = find_archive(archive);
    if (!engine || !known)
        return code::no_company;
    CompanyFile& file = engine->file;
    const auto remake = [&](const OwnedArchive& owned) {
        std::ranges::copy(file.remake_keys(owned, one_done), std::back_inserter(faults));
    };
    const std::size_t outside = file.depth();
    try {
        file.begin();
        if (company != 0)
            remake(engine->of_company(company, *known));
        for (std::int32_t home = 0; company == 0 && home <= file.last_id(shared_by_all(id("SYST"))); ++home)
            remake({known, home, std::max(home, 1)});
        file.commit();
        return 0;
    } catch (const LeaveException& failure) {
        file.roll_back_to(outside);
        return failure.code;
    }
}

std::int32_t open_session(std::int32_t client_type)
{
    const std::lock_guard guard(engine_lock);
    return engine ? begin_session(*engine, client_type).id : code::no_company;
}

std::int32_t open_own_session()
{
    const std::lock_guard guard(engine_lock);
    if (!engine)
        return code::no_company;
    Session& session = begin_session(*engine, 0);
    session.is_programs_own = true;
    return session.id;
}

void let_back_in(std::int32_t session, std::int32_t user)
{
    const std::lock_guard guard(engine_lock);
    if (!engine)
        return;
    const auto found = engine->sessions.find(session);
    if (found == engine->sessions.end())
        return;
    found->second.user = user;
    found->second.logged_in = true;
    found->second.confirmed[user].insert(engine->file.password(user));
    found->second.permits = {};
}

void close_session(std::int32_t session)
{
    const std::lock_guard guard(engine_lock);
    if (engine)
        end_session(*engine, session);
    file_is_free.notify_all();
}

Result admit(const Visitor& visitor, Capacity capacity, Admission& admission)
{
    const std::lock_guard guard(engine_lock);
    if (!engine)
        return code::no_company;
    if (!has_place_for_client(*engine, capacity.clients))
        return code::no_free_connection;
    fill_at_random(admission.ticket);
    Session& session = begin_session(*engine, visitor.client_type);
    session.visitor = visitor;
    session.ticket = admission.ticket;
    session.most_clients = capacity.clients;
    session.most_locks = capacity.locks;
    admission.session = session.id;
    return 0;
}

// What another machine has written is on the disk before it hears so; others go on working meanwhile. False
// when nobody can tell what the disk has kept.
static bool waits_for_disk(std::unique_lock<std::recursive_mutex>& guard)
{
    const std::shared_ptr<LogSync> log = engine->file.log_sync();
    const std::weak_ptr<Engine> written = engine;
    guard.unlock();
    if (log->run())
        return true;
    guard.lock();
    return engine && written.lock() == engine && engine->file.mend_log().ok();
}

// He hears what was stored before his connection broke. The disk may still be busy with that.
Result readmit(const Visitor& visitor, const Ticket& ticket, int transactions, Admission& admission)
{
    std::unique_lock guard(engine_lock);
    Session* const session = engine ? bring_session_back(*engine, ticket) : nullptr;
    file_is_free.notify_all();
    if (!session)
        return code::session_ended;
    session->visitor = visitor;
    session->transactions.assign(static_cast<std::size_t>(transactions), {code::connection_lost});
    admission = {session->id, ticket, session->last_stored};
    if (waits_for_disk(guard))
        return 0;
    if (engine)
        end_session(*engine, admission.session);
    return code::session_ended;
}

void suspend_session(std::int32_t session)
{
    const std::lock_guard guard(engine_lock);
    if (engine)
        put_session_away(*engine, session);
    file_is_free.notify_all();
}

static Session* find_session(std::int32_t number)
{
    if (!engine)
        return nullptr;
    const auto found = engine->sessions.find(number);
    return found == engine->sessions.end() ? nullptr : &found->second;
}

Standing standing_of(std::int32_t number)
{
    const std::lock_guard guard(engine_lock);
    const Session* const session = find_session(number);
    if (!session)
        return Standing::gone;
    if (engine->writer == number)
        return Standing::holds_the_file;
    return session->logged_in ? Standing::inside : Standing::at_the_door;
}

// ---- Who works in the file next

using Clock = std::chrono::steady_clock;

// A job that writes in portions takes the file back before those who wait for it have woken up.
static struct {
    int waiting = 0;              // for another session's transaction to end
    Clock::time_point taken;      // when the transaction that is open, or was last, began
    std::int32_t owed_by = 0;     // the session that has just kept others waiting for long
    Clock::time_point last_used;  // by any other
} turns;

static void note_turn(std::int32_t session, bool was_held)
{
    constexpr std::chrono::milliseconds long_for_others {10};
    const bool is_held = engine && engine->writer != 0;
    const auto now = Clock::now();
    if (session != turns.owed_by)
        turns.last_used = now;
    if (is_held && !was_held)
        turns.taken = now;
    if (was_held && !is_held && turns.waiting > 0 && now - turns.taken > long_for_others)
        turns.owed_by = session;
}

// Before he who owes it takes the file again: the others work until they have left it alone for a moment,
// but he isn't kept out either.
static void give_turn(std::int32_t session, const Header& ask)
{
    constexpr std::chrono::milliseconds longest {30};
    constexpr std::chrono::milliseconds break_between {2};
    if (session != turns.owed_by || engine->writer == session
        || !(is_write(ask.operation) || is(ask, Ask::begin_transaction)))
        return;
    const auto end = Clock::now() + longest;
    for (auto now = Clock::now();
         engine && now < end && (turns.waiting > 0 || now - turns.last_used < break_between);
         now = Clock::now())
        file_is_free.wait_for(engine_lock, std::chrono::milliseconds(1));
    turns.owed_by = 0;
}

// Until another session's transaction has ended, unless that can only happen after this has come back, or
// until patience ends.
static void wait_for_file(std::int32_t session)
{
    constexpr std::chrono::seconds longest {30};
    constexpr std::chrono::milliseconds turn {50};
    const auto is_free = [&] {
        return !engine || engine->writer == 0 || engine->writer == session
            || engine->writer_thread == std::this_thread::get_id();
    };
    const auto end = Clock::now() + longest;
    Patience patience(Patience::With::colleague);
    ++turns.waiting;
    while (!file_is_free.wait_for(engine_lock, turn, is_free) && Clock::now() < end && patience.lasts()) { }
    --turns.waiting;
}

// What a program that never closed an archive left beside it belongs into it. Beside a copy that takes its
// place it would be taken for the copy's own.
static void settle(const std::string& path)
{
    if (!std::filesystem::exists(path + "-wal"))
        return;
    try {
        ask_number(connect(path, SQLITE_OPEN_READWRITE).get(), "PRAGMA schema_version");
    } catch (const LeaveException&) {
        // A damaged one has nothing more to give.
    }
    file_system().remove(path + "-wal");
}

Result put_archive_in_place(const std::string& whole, const std::string& path)
{
    settle(path);
    return put_in_place(whole, path);
}

std::string damaged_copy_of(const std::string& path)
{
    const std::filesystem::path whole(path);
    return whole.parent_path() / (whole.stem().string() + "-danneggiato" + whole.extension().string());
}

// That takes as long as the copying, and can't be cut short: meanwhile the program goes on painting, and
// hears whether the user still wants the copy.
static Result look_through(const std::string& copy, const std::function<bool()>& still_wanted)
{
    bool wanted = true;
    if (!do_aside([&] { return CompanyFile::is_sound(copy); }, [&] { wanted = still_wanted() && wanted; }))
        return copied_apart;
    return wanted ? 0 : code::cancelled;
}

// All that it holds is in the archive that it was made of.
static void owe_no_backup(const std::string& copy)
{
    try {
        CompanyFile file(copy);
        file.begin();
        change_common(file, [](auto common) { common.set(CMMN::uncopied_since, 0); });
        file.commit();
    } catch (const LeaveException&) {  // who works on in it makes a backup too many
    }
}

std::int64_t changes_of_archive()
{
    const std::lock_guard guard(engine_lock);
    return engine ? engine->file.all_changes() : 0;
}

// Others work between its steps; what they write comes into the copy too.
Result back_up(const std::string& path, const std::function<bool(int, int)>& progress)
{
    std::unique_lock guard(engine_lock);
    wait_for_file(0);
    const std::shared_ptr<Engine> open = engine;  // even when the company is closed meanwhile
    if (!open)
        return code::no_company;
    std::error_code other_file;
    if (open->writer != 0 || std::filesystem::equivalent(path, open->path, other_file))
        return file_error::busy;
    FileLock place;  // another program may have that file open as its archive
    if (const Result taken = place.take(path); !taken.ok())
        return taken;
    const std::string copy = path + ".new";
    file_system().remove(copy);
    Result copied;
    int pages = 0;
    try {
        copied = open->file.copy_to(copy, [&](int done, int total) {
            constexpr std::chrono::milliseconds their_turn {1};
            pages = total;
            guard.unlock();
            const bool wanted = !progress || progress(done, total);
            std::this_thread::sleep_for(their_turn);
            guard.lock();
            wait_for_file(0);
            return wanted;
        });
        guard.unlock();
        if (copied.ok())
            copied = look_through(copy, [&] { return !progress || progress(pages, pages); });
    } catch (const LeaveException& failure) {
        copied = failure.code;
    }
    if (!copied.ok()) {
        file_system().remove(copy);
        return copied;
    }
    if (copied != copied_apart) {
        owe_no_backup(copy);
        return put_archive_in_place(copy, path);
    }
    const Result kept = put_archive_in_place(copy, damaged_copy_of(path));
    return kept.ok() ? copied : kept;
}

// Answers the user who has proved himself, or the refusal. Others go on working meanwhile.
static std::int32_t check_password(
    std::unique_lock<std::recursive_mutex>& guard, Session& session, ConstBytes data)
{
    std::int32_t answer = 0;
    Claim claim;
    try {
        claim = claim_in(engine->file, session, data);
        guard.unlock();
        answer = prove(claim);
    } catch (const LeaveException& failure) {
        answer = failure.code;
    }
    if (!guard.owns_lock())
        guard.lock();
    const bool is_outdated = answer > 0 && engine && engine->file.password(answer) != claim.hash;
    return is_outdated ? code::wrong_password : answer;
}

// Others go on working meanwhile. Empty when it failed.
static std::string hash_unlocked(std::unique_lock<std::recursive_mutex>& guard, const std::string& password)
{
    std::string hash;
    guard.unlock();
    try {
        hash = hash_of(password);
    } catch (const LeaveException&) {
        // It is empty.
    }
    guard.lock();
    return hash;
}

// ---- Whose turn it is at a record that another holds

// Those who want it, the longest first. One who is told that it is still held asks again and keeps his place.
// Whoever has died or given up isn't here, and is passed over.
struct LockTurn {
    RecordPlace place;
    std::int32_t session = 0;
    Clock::time_point last_here;
    std::condition_variable_any* call = nullptr;  // while he is here
};
static std::list<LockTurn> lock_turns;

static auto next_for_lock(const RecordPlace& place)
{
    return std::ranges::find_if(
        lock_turns, [&](const LockTurn& turn) { return turn.call && turn.place == place; });
}

static bool call_next_for_lock()
{
    for (const LockTurn& turn : lock_turns)
        if (turn.call && engine && engine->locks.holder(turn.place) == 0) {
            turn.call->notify_one();
            return true;
        }
    return false;
}

// Who has waited for a lock goes before those who wait for the file, since others want that lock after him.
// These hear of it with the next request, whosever it is.
static void call_next(const Header& served)
{
    if (!call_next_for_lock() && !is(served, Ask::lock) && engine->writer == 0 && turns.waiting > 0)
        file_is_free.notify_all();
}

// For a moment at most: his window stays alive between two questions.
static void wait_for_lock(std::int32_t number, const Header& ask)
{
    constexpr std::chrono::milliseconds moment {150};
    constexpr std::chrono::seconds kept_for {5};
    const Archive* const archive = find_archive(ask.archive);
    const Session* const session = find_session(number);
    if (!archive || !session || !session->logged_in)
        return;
    const RecordPlace place = place_of(engine->owned(*session, *archive, ask.other), ask.record);
    std::erase_if(lock_turns,
        [&](const LockTurn& turn) { return !turn.call && Clock::now() - turn.last_here > kept_for; });
    auto own = std::ranges::find_if(
        lock_turns, [&](const LockTurn& turn) { return turn.session == number && turn.place == place; });
    if (own == lock_turns.end())
        own = lock_turns.insert(own, {place, number});
    std::condition_variable_any call;
    own->call = &call;
    const bool is_his_turn = call.wait_for(engine_lock, moment, [&] {
        const std::int32_t holder = engine ? engine->locks.holder(place) : 0;
        return holder == number || (holder == 0 && next_for_lock(place) == own);
    });
    own->call = nullptr;
    own->last_here = Clock::now();
    if (is_his_turn)
        lock_turns.erase(own);
}

// Null when it has ended meanwhile.
static Session* wait_for_turn(std::int32_t number, const Header& ask)
{
    if (find_session(number) && !ask.is_guess)
        give_turn(number, ask);
    const Session* const session = find_session(number);
    if (session && !ask.is_guess && must_wait(*engine, *session, ask))
        wait_for_file(number);
    if (is(ask, Ask::lock) && ask.value == waits_in_turn)
        wait_for_lock(number, ask);
    return find_session(number);
}

static Result answer(std::unique_lock<std::recursive_mutex>& guard, std::int32_t number, Request& asked,
    std::vector<std::byte>& reply)
{
    Session* session = wait_for_turn(number, asked.header);
    if (session && is_log_in(asked.header)) {
        asked.proven_user = check_password(guard, *session, asked.data);
        session = find_session(number);
    }
    if (!session)
        return plain_reply(code::no_company, reply);
    const bool was_held = engine->writer != 0;
    Result status = serve(*engine, *session, asked, reply);
    if (session = find_session(number); session && !session->new_password.empty()) {
        const std::string hash = hash_unlocked(guard, std::exchange(session->new_password, {}));
        session = wait_for_turn(number, asked.header);
        if (!session || hash.empty())
            return plain_reply(session ? out_of_memory : code::no_company, reply);
        session->hash_of_new_password = hash;
        reply.assign(request::header_length, std::byte {});
        status = serve(*engine, *session, asked, reply);
        if (session = find_session(number); session)
            session->hash_of_new_password.clear();
    }
    note_turn(number, was_held);
    call_next(asked.header);
    return status;
}

Result handle(std::int32_t number, std::span<const std::byte> request, std::vector<std::byte>& reply,
    Standing* standing)
{
    reply.assign(request::header_length, std::byte {});
    if (request.size() < request::header_length)
        return plain_reply(bad_argument, reply);
    Request asked {read_header(request), request.subspan(request::header_length)};
    std::unique_lock guard(engine_lock);
    const Result status = answer(guard, number, asked, reply);
    if (standing)
        *standing = standing_of(number);
    const Session* const session = find_session(number);
    const bool has_stored = session && session->is_remote() && session->last_stored == asked.header.serial;
    if (!has_stored || waits_for_disk(guard))
        return status;
    if (engine)
        end_session(*engine, number);
    return code::answer_lost;
}

}
