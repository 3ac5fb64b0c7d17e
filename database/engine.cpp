#include "database/engine.h"

#include "database/calls.h"
#include "database/program.h"
#include "database/users.h"
#include "kt4/base/memory.h"

#include <sqlite3.h>

#include <array>
#include <condition_variable>
#include <filesystem>
#include <memory>
#include <mutex>

namespace database {

// One archive is open at a time; the lock lets a network thread serve others beside the main thread.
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

bool tidy_up()
{
    const std::lock_guard guard(engine_lock);
    if (!engine || engine->writer != 0 || engine->released.empty())
        return false;
    remove_released_card(*engine);
    return true;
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

std::int32_t open_session(std::int32_t client_type)
{
    const std::lock_guard guard(engine_lock);
    if (!engine)
        return code::no_company;
    try {
        const bool passwords = passwords_are_on(engine->file);
        Session& session = engine->sessions[++engine->last_session];
        session.id = engine->last_session;
        session.client_type = client_type;
        session.logged_in = !passwords;
        session.connected = now();
        tell_when_idle(Event::clients_changed);
        return session.id;
    } catch (const LeaveException& failure) {
        return failure.code;
    }
}

void close_session(std::int32_t session)
{
    const std::lock_guard guard(engine_lock);
    if (!engine)
        return;
    engine->locks.release_all(session);
    if (const auto found = engine->sessions.find(session); found != engine->sessions.end()) {
        while (!found->second.transactions.empty())
            give_up_transaction(*engine, found->second);
        file_is_free.notify_all();
        end_work(*engine, found->second);
        engine->sessions.erase(found);
    }
    tell_when_idle(Event::clients_changed);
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

Result back_up(const std::string& path, const std::function<bool(int, int)>& progress)
{
    const std::lock_guard guard(engine_lock);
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
    try {
        copied = open->file.copy_to(copy, progress);
    } catch (const LeaveException& failure) {
        copied = failure.code;
    }
    if (!copied.ok()) {
        file_system().remove(copy);
        return copied;
    }
    return put_archive_in_place(copy, path);
}

enum class Needs { nothing, archive, key };
enum class Does {
    read,
    write,
    try_write,  // and take it back
    take_file,
};
enum class Who { anyone, logged_in };

struct Operation {
    std::int32_t number;
    std::int32_t (*procedure)(Call&);
    Needs needs = Needs::nothing;
    Does does = Does::read;
    Who who = Who::logged_in;

    constexpr Operation(std::int32_t number, std::int32_t (*procedure)(Call&), Needs needs = Needs::nothing,
        Does does = Does::read, Who who = Who::logged_in)
        : number(number)
        , procedure(procedure)
        , needs(needs)
        , does(does)
        , who(who)
    {
    }
    constexpr Operation(Ask ask, std::int32_t (*procedure)(Call&), Needs needs = Needs::nothing,
        Does does = Does::read, Who who = Who::logged_in)
        : Operation(static_cast<std::int32_t>(ask), procedure, needs, does, who)
    {
    }
};

static constexpr Operation operations[] = {
    {request::add_record, put_record, Needs::archive, Does::write},
    {request::read_master, read_record, Needs::archive},
    {request::write_record, put_record, Needs::archive, Does::write},
    {request::delete_record, delete_record, Needs::archive, Does::write},
    {request::check_new, check_card, Needs::archive, Does::try_write},
    {request::check_existing, check_card, Needs::archive, Does::try_write},
    {request::write_new, write_new_card, Needs::archive, Does::write},
    {request::read_card, read_card, Needs::archive},
    {request::write_existing, rewrite_card, Needs::archive, Does::write},
    {request::delete_card, delete_card, Needs::archive, Does::write},
    {request::count_key, count_key, Needs::archive},
    {request::status, database_status},
    {request::complete_fields, complete_fields},

    {Ask::needs_user_name, needs_user_name, Needs::nothing, Does::read, Who::anyone},
    {Ask::authenticate, authenticate, Needs::nothing, Does::read, Who::anyone},
    {Ask::set_password_mode, set_password_mode, Needs::nothing, Does::write},
    {Ask::set_company, set_company},
    {Ask::set_warehouse, set_warehouse},
    {Ask::set_user, set_user},
    {Ask::client_count, client_count, Needs::nothing, Does::read, Who::anyone},
    {Ask::client_data, client_data},
    {Ask::send_message, send_message},
    {Ask::remove_client, remove_client},
    {Ask::declare_state, declare_state},

    {Ask::put_record, put_record, Needs::archive, Does::write},
    {Ask::read_by_key, read_by_key, Needs::key},
    {Ask::find_key, find_key, Needs::key},
    {Ask::locate_key, locate_key, Needs::key},
    {Ask::open_scan, open_scan, Needs::archive},
    {Ask::scan_next, scan_next},
    {Ask::scan_locate, scan_locate},
    {Ask::close_scan, close_scan},
    {Ask::read_nth, read_nth, Needs::key},
    {Ask::read_next, read_next, Needs::key},
    {Ask::read_block, read_block, Needs::key},
    {Ask::key_info, key_info, Needs::archive},
    {Ask::find_partial, find_partial, Needs::key},
    {Ask::find_conditions, find_conditions, Needs::archive},

    {Ask::lock, lock, Needs::archive},
    {Ask::unlock, unlock, Needs::archive},
    {Ask::ask_delete, ask_delete, Needs::archive, Does::try_write},
    {Ask::restore_card, restore_card, Needs::archive, Does::write},
    {Ask::read_notes, read_notes, Needs::archive},
    {Ask::write_notes, write_notes, Needs::archive, Does::write},

    {Ask::read_shared, read_shared},
    {Ask::write_shared, write_shared, Needs::nothing, Does::write},
    {Ask::next_number, next_number, Needs::nothing, Does::write},
    {Ask::journal_action, journal_action, Needs::nothing, Does::write},
    {Ask::set_journal_mode, set_journal_mode},
    {Ask::set_common_flag, set_common_flag},
    {Ask::add_error, add_error, Needs::nothing, Does::write},
    {Ask::archive_status, archive_status, Needs::archive},
    {Ask::begin_transaction, begin_transaction, Needs::nothing, Does::take_file},
    {Ask::commit_transaction, commit_transaction},
    {Ask::cancel_transaction, cancel_transaction},
};

static const Operation* find_operation(std::int32_t number)
{
    static const auto by_number = [] {
        std::array<const Operation*, 256> all {};
        for (const Operation& operation : operations)
            all[static_cast<std::size_t>(operation.number)] = &operation;
        return all;
    }();
    const auto place = static_cast<std::uint32_t>(number & ~request::check_only);
    return place < by_number.size() ? by_number[place] : nullptr;
}

static std::int32_t perform(const Operation& operation, Call& call)
{
    if (operation.does == Does::read || operation.does == Does::take_file)
        return operation.procedure(call);
    if (const std::int32_t refusal = refusal_of_writes(call.engine, call.session))
        return refusal;
    call.session.last_request = now();
    const std::size_t depth = call.file.depth();
    call.file.begin();
    const std::int32_t status = operation.procedure(call);
    if (status < 0 || operation.does == Does::try_write) {
        call.file.roll_back_to(depth);
        return status;
    }
    call.file.commit();
    if (call.when_written)
        call.when_written();
    return status;
}

static std::int32_t serve(Session& session, ConstBytes bytes, std::vector<std::byte>& reply, Header& answer)
{
    const Header ask = read_header(bytes);
    answer = ask;
    const Operation* operation = find_operation(ask.operation);
    if (!operation)
        return bad_argument;
    if (operation->who == Who::logged_in && !session.logged_in)
        return code::login_refused;
    ++session.requests;
    OwnedArchive owned;
    if (operation->needs != Needs::nothing) {
        const Archive* archive = find_archive(ask.archive);
        if (!archive)
            return bad_argument;
        owned = engine->owned(session, *archive, ask.other);
        if (operation->needs == Needs::key && !has_key(*archive, ask.key))
            return bad_argument;
    }
    Call call {
        *engine, engine->file, session, ask, bytes.subspan(request::header_length), answer, reply, owned, {}};
    return perform(*operation, call);
}

static std::int32_t serve_safely(
    Session& session, ConstBytes bytes, std::vector<std::byte>& reply, Header& answer)
{
    const std::size_t depth = engine->file.depth();
    const auto give_up = [&](std::int32_t code) {
        engine->file.roll_back_to(depth);
        reply.resize(request::header_length);
        return code;
    };
    try {
        return serve(session, bytes, reply, answer);
    } catch (const LeaveException& failure) {
        return give_up(failure.code);
    } catch (const std::bad_alloc&) {
        return give_up(out_of_memory);
    }
}

// A write waits for another session's transaction, unless that can only end after the write has come back.
// When patience ends the write is refused.
static void wait_for_turn(std::int32_t session, ConstBytes request)
{
    constexpr std::chrono::seconds patience {30};
    const auto is_free = [&] {
        return !engine || engine->writer == 0 || engine->writer == session
            || engine->writer_thread == std::this_thread::get_id();
    };
    if (is_free() || request.size() < request::header_length)
        return;
    const Operation* operation = find_operation(read_header(request).operation);
    if (operation && operation->does != Does::read)
        file_is_free.wait_for(engine_lock, patience, is_free);
}

Result handle(std::int32_t session, std::span<const std::byte> request, std::vector<std::byte>& reply)
{
    const std::lock_guard guard(engine_lock);
    wait_for_turn(session, request);
    reply.assign(request::header_length, std::byte {});
    Header answer;
    const auto found = engine ? engine->sessions.find(session) : decltype(engine->sessions.end()) {};
    const bool was_held = engine && engine->writer != 0;
    if (!engine || found == engine->sessions.end())
        answer.status = code::no_company;
    else if (request.size() < request::header_length)
        answer.status = bad_argument;
    else
        answer.status = serve_safely(found->second, request, reply, answer);
    if (was_held && engine->writer == 0)
        file_is_free.notify_all();
    write_header(answer, reply);
    return answer.status;
}

}
