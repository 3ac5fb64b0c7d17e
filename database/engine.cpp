#include "database/engine.h"

#include "database/calls.h"
#include "kt4/base/memory.h"

#include <filesystem>
#include <memory>
#include <mutex>

namespace database {

// One archive is open at a time; the lock lets a network thread serve others beside the main thread.
static std::unique_ptr<Engine> engine;
static std::mutex engine_lock;

// A company's own word says which groups of archives it doesn't share with the others.
static std::int32_t own_groups(CompanyFile& file, std::int32_t company)
{
    constexpr std::size_t place = 804;
    const auto status = file.record({find_archive(id("SYST")), 0}, company);
    return status ? load_little<std::int32_t>(status->data() + place) : 0;
}

OwnedArchive Engine::owned(const Session& session, const Archive& archive)
{
    const auto own_if = [&](std::int32_t bit) {
        const auto [groups, is_new] = company_groups.try_emplace(session.company);
        if (is_new)
            groups->second = own_groups(file, session.company);
        return groups->second & bit ? session.company : 0;
    };
    switch (archive.home) {
    case Home::shared: return {&archive, 0};
    case Home::customers: return {&archive, own_if(1)};
    case Home::accounts: return {&archive, own_if(2)};
    case Home::articles: return {&archive, own_if(4)};
    case Home::company: break;
    }
    return {&archive, session.company};
}

Result open_archive(const std::string& path)
{
    const std::lock_guard guard(engine_lock);
    if (engine)
        return file_error::busy;
    try {
        engine = std::make_unique<Engine>(path);
        return 0;
    } catch (const LeaveException& failure) {
        return failure.code;
    }
}

void close_archive()
{
    const std::lock_guard guard(engine_lock);
    engine.reset();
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

std::int32_t open_session()
{
    const std::lock_guard guard(engine_lock);
    if (!engine)
        return code::no_company;
    const std::int32_t id = ++engine->last_session;
    engine->sessions[id].id = id;
    return id;
}

void close_session(std::int32_t session)
{
    const std::lock_guard guard(engine_lock);
    if (!engine)
        return;
    engine->locks.release_all(session);
    engine->sessions.erase(session);
}

enum class Needs { archive, key, scan, nothing };
enum class Does { read, write };

struct Operation {
    std::int32_t number;
    std::int32_t (*procedure)(Call&);
    Needs needs;
    Does does;
};

static constexpr std::int32_t number(Ask ask)
{
    return static_cast<std::int32_t>(ask);
}

static constexpr Operation operations[] = {
    {request::read_master, read_record, Needs::archive, Does::read},
    {request::delete_record, delete_record, Needs::archive, Does::write},
    {number(Ask::put_record), put_record, Needs::archive, Does::write},
    {number(Ask::read_by_key), read_by_key, Needs::key, Does::read},
    {number(Ask::find_key), find_key, Needs::key, Does::read},
    {number(Ask::locate_key), locate_key, Needs::key, Does::read},
    {number(Ask::open_scan), open_scan, Needs::archive, Does::read},
    {number(Ask::scan_next), scan_next, Needs::nothing, Does::read},
    {number(Ask::scan_locate), scan_locate, Needs::nothing, Does::read},
    {number(Ask::close_scan), close_scan, Needs::nothing, Does::read},
};

static const Operation* find_operation(std::int32_t number)
{
    for (const Operation& operation : operations)
        if (operation.number == number)
            return &operation;
    return nullptr;
}

static std::int32_t perform(const Operation& operation, Call& call)
{
    if (operation.does == Does::read)
        return operation.procedure(call);
    call.file.begin();
    const std::int32_t status = operation.procedure(call);
    if (status < 0)
        call.file.roll_back();
    else
        call.file.commit();
    return status;
}

static std::int32_t serve(Session& session, ConstBytes bytes, std::vector<std::byte>& reply, Header& answer)
{
    const Header ask = read_header(bytes);
    answer = ask;
    const Operation* operation = find_operation(ask.operation);
    if (!operation)
        return bad_argument;
    OwnedArchive owned;
    if (operation->needs == Needs::archive || operation->needs == Needs::key) {
        const Archive* archive = find_archive(ask.archive);
        if (!archive)
            return bad_argument;
        owned = engine->owned(session, *archive);
        if (operation->needs == Needs::key && !has_key(*archive, ask.key))
            return bad_argument;
    }
    Call call {*engine, engine->file, session, ask, bytes.subspan(request::header_length), answer, reply, owned};
    try {
        return perform(*operation, call);
    } catch (const LeaveException& failure) {
        engine->file.roll_back();
        reply.resize(request::header_length);
        return failure.code;
    }
}

Result handle(std::int32_t session, std::span<const std::byte> request, std::vector<std::byte>& reply)
{
    const std::lock_guard guard(engine_lock);
    reply.assign(request::header_length, std::byte {});
    Header answer;
    const auto found = engine ? engine->sessions.find(session) : decltype(engine->sessions.end()) {};
    if (!engine || found == engine->sessions.end())
        answer.status = code::no_company;
    else if (request.size() < request::header_length)
        answer.status = bad_argument;
    else
        answer.status = serve(found->second, request, reply, answer);
    write_header(answer, reply);
    return answer.status;
}

}
