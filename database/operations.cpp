/*
 * Takes a client's request from its header to its finished reply. A table ties each request number
 * to a procedure and says what it needs, whether it writes and who may ask. serve checks that the
 * session may stay, let_in tests the request against the table, and perform runs the procedure,
 * for writes mostly between a begin and a commit. All sessions share the engine's file and its one
 * writer, so a read of what another session is changing is put off. A failure rolls the file back
 * to its depth before the request.
 */
#include "database/operations.h"

#include "database/door.h"
#include "database/network/codes.h"
#include "kt4/base/date.h"

#include <array>
#include <exception>

namespace database {

namespace {

enum class Needs { nothing, archive, key };
// Decides the way through perform. Only write and note can leave something behind there by
// themselves; take_file runs without a begin and commit around it, as a transaction goes on after
// its request.
enum class Does {
    read,
    write,
    note,       // writes, but nobody waits until the disk has it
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

}

// Numbers have to lie between 0 and 255 and be unique, since they are places in the array of
// find_operation. What isn't said is taken as a read by a logged-in client, so a procedure that
// writes needs its Does here: without it perform would neither commit nor roll back.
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
    {Ask::touch, touch, Needs::nothing, Does::read, Who::anyone},
    {Ask::console, console},

    {Ask::put_record, put_record, Needs::archive, Does::write},
    {Ask::read_by_key, read_by_key, Needs::key},
    {Ask::find_key, find_key, Needs::key},
    {Ask::locate_key, locate_key, Needs::key},
    {Ask::open_scan, open_scan, Needs::archive},
    {Ask::scan_next, scan_next},
    {Ask::scan_locate, scan_locate},
    {Ask::close_scan, close_scan},
    {Ask::read_range, read_range, Needs::archive},
    {Ask::read_nth, read_nth, Needs::key},
    {Ask::read_next, read_next, Needs::key},
    {Ask::read_block, read_block, Needs::key},
    {Ask::key_info, key_info, Needs::archive},
    {Ask::find_partial, find_partial, Needs::key},
    {Ask::find_conditions, find_conditions, Needs::archive},

    {Ask::lock, lock, Needs::archive},
    {Ask::unlock, unlock, Needs::archive},
    {Ask::lock_is_awaited, is_awaited, Needs::archive},
    {Ask::ask_delete, ask_delete, Needs::archive, Does::try_write},
    {Ask::restore_card, restore_card, Needs::archive, Does::write},
    {Ask::read_notes, read_notes, Needs::archive},
    {Ask::write_notes, write_notes, Needs::archive, Does::write},

    {Ask::read_shared, read_shared},
    {Ask::write_shared, write_shared, Needs::nothing, Does::write},
    {Ask::next_number, next_number, Needs::nothing, Does::write},
    {Ask::journal_action, journal_action, Needs::nothing, Does::note},
    {Ask::set_journal_mode, set_journal_mode},
    {Ask::set_common_flag, set_common_flag},
    {Ask::add_error, add_error, Needs::nothing, Does::write},
    {Ask::delete_errors, delete_errors, Needs::nothing, Does::write},
    {Ask::archive_status, archive_status, Needs::archive},
    {Ask::begin_transaction, begin_transaction, Needs::nothing, Does::take_file},
    {Ask::commit_transaction, commit_transaction},
    {Ask::cancel_transaction, cancel_transaction},
    {Ask::let_leave, let_leave, Needs::archive, Does::write},
    {Ask::next_leaving, next_leaving, Needs::archive},
    {Ask::forget_leaving, forget_leaving, Needs::archive, Does::write},
    {Ask::note_arrived, note_arrived, Needs::archive, Does::write},
    {Ask::find_arrived, find_arrived, Needs::archive},
    {Ask::keep_sheet, keep_sheet, Needs::archive, Does::note},
    {Ask::kept_sheet, kept_sheet, Needs::archive},
};

static const Operation* find_operation(std::int32_t number)
{
    // Built once, at the first call; numbers that no operation has stay null.
    static const auto by_number = [] {
        std::array<const Operation*, 256> all {};
        for (const Operation& operation : operations)
            all[static_cast<std::size_t>(operation.number)] = &operation;
        return all;
    }();
    // The check_only bit is cleared first, so a request with it finds the same operation. A number
    // that is still negative becomes huge as an unsigned one and finds none.
    const auto place = static_cast<std::uint32_t>(number & ~request::check_only);
    return place < by_number.size() ? by_number[place] : nullptr;
}

bool is_write(std::int32_t number)
{
    const Operation* operation = find_operation(number);
    return operation && operation->does == Does::write;
}

// lock stands in the table as a read, so that perform begins nothing for it, but it doesn't count
// as one here.
bool reads(std::int32_t number)
{
    const Operation* operation = find_operation(number);
    return operation && operation->does == Does::read && operation->procedure != lock;
}

bool is_log_in(const Header& ask)
{
    return is(ask, Ask::authenticate);
}

// ---- Nobody sees what another hasn't committed

static const Archive* archive_read(const Session& session, const Header& ask)
{
    // These requests carry the number of their scan and not its archive. An unknown scan gives
    // null, so it doesn't wait and the procedure answers it.
    if (is(ask, Ask::scan_next) || is(ask, Ask::scan_locate)) {
        const auto scan = session.scans.find(ask.value);
        return scan == session.scans.end() ? nullptr : scan->second.owned.archive;
    }
    // Null means that no record is read whose change could matter, so locks needn't wait for
    // another's transaction.
    if (is(ask, Ask::lock) || is(ask, Ask::unlock))
        return nullptr;
    // Logging in depends on TBPU, whatever archive the header names.
    return find_archive(is_log_in(ask) ? id("TBPU") : ask.archive);
}

static bool would_see_changes(const CompanyFile& file, const Session& session, const Header& ask)
{
    // With an empty status table the request waits for another's transaction, whichever archives
    // that changes; with a filled one it doesn't.
    if (ask.operation == request::status)
        return session.status_table.empty();
    const Archive* archive = archive_read(session, ask);
    if (!archive)
        return false;
    // Some requests read a second archive, and a change in either is enough to wait.
    const Archive* beside = archive_read_beside(ask);
    return file.is_being_changed(*archive) || (beside && file.is_being_changed(*beside));
}

static bool is_held_by_another(const Engine& engine, const Session& session)
{
    // A writer of 0 means that nobody holds the file. A session never waits for itself and sees
    // its own changes.
    return engine.writer != 0 && engine.writer != session.id;
}

bool must_wait(const Engine& engine, const Session& session, const Header& ask)
{
    if (!is_held_by_another(engine, session))
        return false;
    const Operation* operation = find_operation(ask.operation);
    // While another holds the file, everything but reads has to wait, and reads only when they
    // touch what is being changed. An unknown number doesn't wait, as let_in refuses it.
    return operation && (operation->does != Does::read || would_see_changes(engine.file, session, ask));
}

// ---- One request

// From today there is some that no backup has. A company has nothing to lose until the first day is noted for
// its backups.
static void note_work(const Call& call)
{
    if (!call.owned.archive && (!is(call.ask, Ask::write_shared) || call.ask.archive == CMMN::code))
        return;
    change_common(call.file, [](auto common) {
        // Only the first write sets the day; later ones find it set and leave it.
        if (common[CMMN::last_backup] != 0 && common[CMMN::uncopied_since] == 0)
            common.set(CMMN::uncopied_since, today());
    });
}

static std::int32_t perform(const Operation& operation, Call& call)
{
    if (operation.does == Does::read && must_wait(call.engine, call.session, call.ask))
        return code::archive_busy;
    if (operation.does == Does::read || operation.does == Does::take_file)
        return operation.procedure(call);
    if (const std::int32_t refusal = refusal_of_writes(call.engine, call.session))
        return refusal;
    if (const std::int32_t refusal = call.owned.archive ? take_lapsed_lock(call) : 0)
        return refusal;
    // Taken before begin, so that going back to it undoes this request alone. Within a client's
    // transaction of depth 1 a failed write returns to 1, and the client's earlier changes stay.
    const std::size_t depth = call.file.depth();
    // Inside a transaction a note is written like any other change, so that it is kept or undone
    // together with the rest.
    if (operation.does == Does::note && depth == 0) {
        std::int32_t status = 0;
        return call.file.write_lightly([&] { status = operation.procedure(call); }) ? status
                                                                                    : code::write_refused;
    }
    call.file.begin();
    const std::int32_t status = operation.procedure(call);
    // A trial is undone even when it succeeds; its status is all that the client gets to know of
    // it.
    if (status < 0 || operation.does == Does::try_write) {
        call.file.roll_back_to(depth);
        return status;
    }
    // This comes before the commit, so the day is stored together with the write or not at all.
    note_work(call);
    call.file.commit(awaited_by(call.session));
    // Only now is the write certain to stand. Work such as dropping the waiting notes of a new
    // card mustn't happen for one that was rolled back.
    if (call.when_written)
        call.when_written();
    return status;
}

static std::int32_t let_in(
    Engine& engine, Session& session, const Request& asked, std::vector<std::byte>& reply, Header& answer)
{
    const Header& ask = asked.header;
    const Operation* operation = find_operation(ask.operation);
    if (!operation)
        return bad_argument;
    // This comes before the archive and key are looked at, so a client that isn't logged in learns
    // nothing about them.
    if (operation->who == Who::logged_in && !session.logged_in)
        return code::login_refused;
    ++session.requests;
    // Copies count as the session's own only from its next request that isn't a guess. The
    // exchange empties the list, so that each is moved once.
    if (!ask.is_guess && !session.copies_on_their_way.empty())
        for (auto& [archive, copy] : std::exchange(session.copies_on_their_way, {}))
            session.copies[archive] = std::move(copy);
    // It stays without an archive when none is needed; perform and note_work tell such requests by
    // that.
    OwnedArchive owned;
    if (operation->needs != Needs::nothing) {
        const Archive* archive = find_archive(ask.archive);
        if (!archive)
            return bad_argument;
        owned = engine.owned(session, *archive, ask.other);
        if (operation->needs == Needs::key && !has_key(*archive, ask.key))
            return bad_argument;
    }
    Call call {engine, engine.file, session, ask, asked.data, answer, reply, owned, {}};
    call.proven_user = asked.proven_user;
    if (const std::int32_t refusal = refusal_at_door(call))
        return refusal;
    return perform(*operation, call);
}

// Permits that a transaction is changing hold as they are until it ends.
static bool may_stay(Engine& engine, Session& session)
{
    // A negative stamp means that the permits have to be read even while a transaction runs.
    return (engine.writer != 0 && session.permits.stamp >= 0) || renew_permits(engine.file, session);
}

// What a client needs to keep copies of what it read, and to learn the fate of a write.
static void note_for_client(const Engine& engine, Session& session, const Header& answer, RecordBytes reply)
{
    const bool is_final = is_write(answer.operation) || is(answer, Ask::commit_transaction);
    // Inside a transaction a write isn't final. If writes 7 and 8 are followed by commit 9, only 9
    // is noted, once no transaction is left.
    if (is_final && answer.status >= 0 && session.transactions.empty())
        session.last_stored = answer.serial;
    const std::int64_t told = std::exchange(session.stamp_told, engine.file.stamp());
    // Each archive has one bit, by its place in archives: number 10 is bit 2 of byte 1. Both sides
    // need the same order. With an unchanged stamp the loop doesn't run.
    for (std::size_t i = 0; told != session.stamp_told && i < archives().size(); ++i)
        if (engine.file.stamp_of(archives()[i]) > told)
            reply[changed_archives_place + i / 8] |= std::byte {1} << i % 8;
}

Result serve(Engine& engine, Session& session, const Request& asked, std::vector<std::byte>& reply)
{
    Header answer = asked.header;
    const std::size_t depth = engine.file.depth();
    // Undoes what the request had begun and cuts the reply to its header, so that no half-made
    // data go out with a failure.
    const auto give_up = [&](std::int32_t code) {
        engine.file.roll_back_to(depth);
        reply.resize(request::header_length);
        answer.status = code;
    };
    try {
        // The reply is given at once, since nothing further down may use a session that has ended.
        if (!may_stay(engine, session)) {
            end_session(engine, session.id);
            return plain_reply(code::no_company, reply);
        }
        answer.status = let_in(engine, session, asked, reply, answer);
    } catch (const LeaveException& failure) {
        give_up(failure.code);
    } catch (const std::bad_alloc&) {
        // bad_alloc is a std::exception too, so it has to be caught before the general case to
        // keep its own code.
        give_up(out_of_memory);
    } catch (const std::exception&) {
        give_up(bad_argument);
    }
    if (!session.new_password.empty())
        return answer.status;
    // Procedures can change the answer until they return, so the header is written only after
    // them.
    write_header(answer, reply);
    // A client that sends only these two doesn't count as active, and its last request keeps its
    // time.
    if (answer.operation != request::status && !is(answer, Ask::touch))
        session.last_request = std::time(nullptr);
    if (session.is_remote())
        note_for_client(engine, session, answer, reply);
    return answer.status;
}

}
