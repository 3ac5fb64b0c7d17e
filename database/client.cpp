/*
 * Gives programs the database as plain functions: sessions, single records, walks and lists. Most
 * of them fill a request header, send it with an EngineCall and, when it succeeds, copy the reply
 * into the caller's buffers. deliver takes a finished request to the remote server if there is a
 * session with one, and otherwise to the engine in this process under the thread's session number.
 * It also times the call and counts failures that leave the caller without an answer. Login sets
 * the session number, and logout and unloading the company set it back to 0.
 */
#include "database/client.h"

#include "database/engine.h"
#include "database/engine_call.h"
#include "database/network/codes.h"
#include "database/network/remote.h"
#include "database/operations.h"
#include "database/program.h"
#include "kt4/base/cut_numbers.h"
#include "kt4/base/memory.h"
#include "kt4/files/trace_log.h"

using database::Ask;
using database::EngineCall;

namespace database {

// Kept for each thread; 0 means no session. deliver passes it to the engine in this process, while
// a remote server is reached through its own session object.
static thread_local std::int32_t current_session = 0;

std::int32_t client_session()
{
    return current_session;
}

void use_client_session(std::int32_t session)
{
    current_session = session;
}

static thread_local Load so_far;

// An amount that has lost its highest digits is no answer either.
const Load& load()
{
    constexpr std::int32_t number_too_large = -2920;  // for its field
    // Holds the value last seen in this thread. If it has moved from 2 to 5 since then, one
    // unanswered call is counted, not three, and asking again without a new cut adds nothing.
    static thread_local std::int64_t counted = 0;
    if (const std::int64_t cut = numbers_cut(); std::exchange(counted, cut) != cut)
        so_far.count_unanswered(number_too_large);
    return so_far;
}

// Whoever reads that "the disk is full" looks at his own.
static Result as_told_of_server(Result status)
{
    // Used for remote replies only. A disk error in this process keeps its file_error code, which
    // is why is_unanswered has to know both forms of a failing disk.
    return status == file_error::disk_full   ? Result(code::server_disk_full)
        : status == file_error::input_output ? Result(code::server_disk_fails)
                                             : status;
}

static thread_local int damage_named = 0;  // how many name it

// As long as one of these lives, damaged archives are not counted as unanswered in this thread. It
// is a count and not a flag, so that they can be nested and the inner one's end doesn't switch the
// outer one off.
NamesDamage::NamesDamage()
{
    ++damage_named;
}

NamesDamage::~NamesDamage()
{
    --damage_named;
}

// Whether the caller still doesn't know what he asked for. What fails in a write, he hears from it.
static bool is_unanswered(std::int32_t operation, std::int32_t status)
{
    switch (status) {
    // These two count for writes as well as reads.
    case code::connection_lost:
    case code::session_ended:
        return true;
    // Counts for reads, and only while no NamesDamage lives in this thread.
    case code::archive_damaged:
        return damage_named == 0 && reads(operation);
    case code::not_permitted:
    case code::archive_busy:
    case code::server_disk_fails:
    case file_error::input_output:
    case out_of_memory:
        return reads(operation);
    default:
        return false;
    }
}

// The route is chosen anew at every call. The reply buffer is filled by whoever handles the
// request, and the result is passed on as it came, apart from the server's disk errors.
Result deliver(std::span<const std::byte> request, std::vector<std::byte>& reply)
{
    const Load::Moment start = std::chrono::steady_clock::now();
    Remote* const server = remote_session();
    const Result result = server ? as_told_of_server(server->handle(request, reply))
                                 : handle(current_session, request, reply);
    // Failed calls are timed too, and the clock stops before anything is written to the trace.
    so_far.count_call(start, std::chrono::steady_clock::now());
    // The end of a walk and a missing key are proper answers, so they are neither traced nor
    // counted as unanswered.
    if (result.ok() || result == code::end_of_walk || result == code::key_not_found)
        return result;
    // The header is read back from the request only here, so a call that went well doesn't pay for
    // it.
    const Header asked = read_header(request);
    Kt4MemLog(trace::requests, asked.archive, {asked.operation, asked.record, result});
    if (is_unanswered(asked.operation, result))
        so_far.count_unanswered(result);
    return result;
}

}

// ---- Start and end

static constexpr std::int32_t library_version = 0x17B00;

std::int32_t ZRTClientGetLibVersion()
{
    return library_version;
}

std::int32_t ZRTServerGetLibVersion()
{
    return library_version;
}

Result ZRTClientInit(ZRTCallback callback)
{
    database::use_program(callback);
    return 0;
}

void ZRTClientEnd()
{
    database::use_program(nullptr);
}

// Tidies up before it delivers events. The number passed in is not used.
void ZRTServerIdle(int)
{
    database::tidy_up();
    database::deliver_events();
}

void ZRTClientIdle()
{
    database::so_far.count_idle_turn();
    // Only a remote session needs to be kept alive; with the engine in this process there is
    // nothing to do but count the turn and deliver events.
    if (database::Remote* server = database::remote_session())
        server->keep_alive();
    database::deliver_events();
}

// Only the path counts; the three numbers are not used.
Result ZRTServerLoadCompanyEx(const std::string& path, int, int, int)
{
    return database::open_archive(path);
}

void ZRTServerUnloadCompany(int, int)
{
    // The archive is closed first, then the calling thread forgets its session.
    database::close_archive();
    database::use_client_session(0);
}

// ---- Session

Result ZRTInternalLogin(std::int32_t client_type)
{
    // Both ways give a session number above 0 or a status. Only a number above 0 replaces the
    // thread's session; anything else goes back to the caller and leaves the old one in place.
    const std::int32_t session = database::has_server() ? database::open_remote_session(client_type).code
                                                        : database::open_session(client_type);
    if (session > 0)
        database::use_client_session(session);
    return session;
}

std::int32_t ZRTNeedsUserName()
{
    return EngineCall(Ask::needs_user_name).send();
}

Result ZRTAuthenticateUser(std::string_view name, std::string_view password, std::int32_t* user_record)
{
    // The name takes up exactly 40 bytes, cut or filled with blanks, and the password follows
    // without a separator. For a name of 4 letters there are 36 blanks, and the password starts at
    // byte 40 all the same.
    constexpr std::size_t name_length = 40;
    std::string both(name.substr(0, name_length));
    both.resize(name_length, ' ');
    both += password;
    EngineCall call(Ask::authenticate);
    const Result result = call.send(key_bytes(both));
    // The user's record is handed out only on success, and a caller who doesn't want it passes
    // null.
    if (result.ok() && user_record)
        *user_record = call.header.record;
    return result;
}

Result ZRTSetTBPUMode(int on)
{
    return EngineCall(Ask::set_password_mode).with(0, on).send();
}

Result ZRTClientSetCurrentAzienda(std::int32_t company)
{
    return EngineCall(Ask::set_company).with(0, company).send();
}

Result ZRTClientSetREF(std::int32_t warehouse)
{
    return EngineCall(Ask::set_warehouse).with(0, warehouse).send();
}

Result ZRTClientSetUserID(std::int32_t user)
{
    return EngineCall(Ask::set_user, 0, user).send();
}

std::int32_t ZRTClientNum()
{
    // A failed call gives a negative status, which would be no use as a number of clients, so it
    // becomes 0.
    return std::max<std::int32_t>(0, EngineCall(Ask::client_count).send());
}

Result ZRTClientDataFromNum(std::span<std::byte> client, std::int32_t n, int)
{
    EngineCall call(Ask::client_data);
    const Result result = call.with(0, n).send();
    if (result.ok())
        call.give(client);
    return result;
}

Result ZRTSendMessage(std::int32_t client, std::string_view text)
{
    return EngineCall(Ask::send_message).with(0, client).send(key_bytes(text));
}

Result ZRTRemoveClient(std::int32_t client)
{
    return EngineCall(Ask::remove_client).with(0, client).send();
}

void ZRTDeclareClientState(std::int32_t state)
{
    ignore(EngineCall(Ask::declare_state).with(0, state).send(), "others only see it in their list");
}

Result ZRTLogout()
{
    // Without a remote session to close, the session in this process is closed. Its number is
    // needed for that, so it is set to 0 only afterwards. The result is 0 in either case.
    if (!database::close_remote_session())
        database::close_session(database::client_session());
    database::use_client_session(0);
    return 0;
}

// ---- Single records

static std::int32_t key_number(int key)
{
    // Callers may name the key of rows by the code ROWS instead of its number 1. Other values pass
    // unchanged.
    return key == static_cast<int>(id("ROWS")) ? 1 : key;
}

// The general form of reading by key; the functions down to ZRTDBDecode end up here. On failure
// neither the record nor the id is touched. The id may be null.
Result ZRTGetArchDataFromREFKey(
    Code archive, int key, ConstBytes value, std::int32_t warehouse, RecordBytes record, std::int32_t* id)
{
    EngineCall call(Ask::read_by_key, archive);
    const Result result = call.with(key_number(key), 0, warehouse).send(value);
    if (result.ok()) {
        call.give(record);
        if (id)
            *id = call.header.record;
    }
    return result;
}

Result ZRTGetArchFromREFKey(
    Code archive, int key, ConstBytes value, std::int32_t warehouse, RecordBytes record)
{
    return ZRTGetArchDataFromREFKey(archive, key, value, warehouse, record, nullptr);
}

// From here on no warehouse is named, and 0 is sent in its place.
Result ZRTGetRecDataFromKey(Code archive, int key, ConstBytes value, RecordBytes record, std::int32_t* id)
{
    return ZRTGetArchDataFromREFKey(archive, key, value, 0, record, id);
}

Result ZRTGetRecordFromKey(Code archive, int key, ConstBytes value, RecordBytes record)
{
    return ZRTGetRecDataFromKey(archive, key, value, record, nullptr);
}

Result ZRTGetArchFromKey(Code archive, int key, ConstBytes value, RecordBytes record)
{
    return ZRTGetRecDataFromKey(archive, key, value, record, nullptr);
}

Result ZRTGetArchDataFromKey(Code archive, int key, ConstBytes value, RecordBytes record, std::int32_t* id)
{
    return ZRTGetRecDataFromKey(archive, key, value, record, id);
}

Result ZRTDBDecode(Code archive, int key, ConstBytes value, RecordBytes master)
{
    return ZRTGetRecDataFromKey(archive, key, value, master, nullptr);
}

// Reads by record id instead of key, so the key and value fields stay 0 and only the warehouse is
// filled in.
Result ZRTGetArchFromREFRecID(Code archive, std::int32_t id, std::int32_t warehouse, RecordBytes record)
{
    EngineCall call(request::read_master, archive, id);
    const Result result = call.with(0, 0, warehouse).send();
    if (result.ok())
        call.give(record);
    return result;
}

Result ZRTGetRecordFromRecID(Code archive, std::int32_t id, RecordBytes record)
{
    return ZRTGetArchFromREFRecID(archive, id, 0, record);
}

Result ZRTGetArchFromRecID(Code archive, std::int32_t id, RecordBytes record)
{
    return ZRTGetRecordFromRecID(archive, id, record);
}

Result ZRTPutArchFromREFRecID(Code archive, std::int32_t id, std::int32_t warehouse, ConstBytes record)
{
    return EngineCall(Ask::put_record, archive, id).with(0, 0, warehouse).send(record);
}

Result ZRTPutRecordFromRecID(Code archive, std::int32_t id, ConstBytes record)
{
    return ZRTPutArchFromREFRecID(archive, id, 0, record);
}

Result ZRTPutArchFromRecID(Code archive, std::int32_t id, ConstBytes record)
{
    return ZRTPutRecordFromRecID(archive, id, record);
}

Result ZRTDeleteRecordFromRecID(Code archive, std::int32_t id)
{
    return EngineCall(request::delete_record, archive, id).send();
}

// Answers 0 for any failure, so a caller can't tell a missing key from a call that didn't get
// through. ZRTKeyExists answers false in the same cases.
std::int32_t ZRTKey2RecID(Code archive, int key, ConstBytes value)
{
    EngineCall call(Ask::find_key, archive);
    return call.with(key_number(key)).send(value).ok() ? call.header.record : 0;
}

// Sends 1 where ZRTKey2RecID sends no value, and takes the reply's value along with the id. On
// failure it answers 0 and leaves the spec as it was; on success the spec is written without a
// test for null.
static std::int32_t find_spec(Ask ask, Code archive, int key, ConstBytes value, RecordSpec* spec)
{
    EngineCall call(ask, archive);
    if (!call.with(key_number(key), 1).send(value).ok())
        return 0;
    *spec = {call.header.record, call.header.value};
    return spec->id;
}

std::int32_t ZRTKey2RecSpec(Code archive, int key, ConstBytes value, RecordSpec* spec)
{
    return find_spec(Ask::find_key, archive, key, value, spec);
}

std::int32_t ZRTKeyLocateRecSpec(Code archive, int key, ConstBytes value, RecordSpec* spec)
{
    return find_spec(Ask::locate_key, archive, key, value, spec);
}

bool ZRTKeyExists(Code archive, int key, ConstBytes value)
{
    return ZRTKey2RecID(archive, key, value) > 0;
}

Result ZRTGetNthDetail(Code rows, std::int32_t head, int n, RecordBytes record)
{
    // Laid out like the start of a row: four bytes for the card, two for the place, which counts
    // from 1. Row 2 of card 300 gives 2C 01 00 00 02 00. The place must fit into 16 bits, as it
    // does for any row that number_rows has numbered.
    std::byte key[6];
    store_little<std::int32_t>(key, head);
    store_little<std::int16_t>(key + 4, static_cast<std::int16_t>(n));
    return ZRTGetRecordFromKey(rows, 1, key, record);
}

// ---- Walks

Result ZRTScanArchOpenREF(Code archive, int key, std::int32_t warehouse)
{
    // The caller gets nothing but this result, so the number that the later scan calls ask for has
    // to be taken from it.
    return EngineCall(Ask::open_scan, archive).with(key_number(key), 0, warehouse).send();
}

Result ZRTScanOpen(Code archive, int key)
{
    return ZRTScanArchOpenREF(archive, key, 0);
}

// The key entry comes before the record, for who asks for it.
static Result step(Ask ask, std::int32_t scan, ConstBytes value, RecordBytes record, RecordBytes entry = {})
{
    // The key field serves as a flag here: 1 asks for the key entry too. The entry then fills the
    // front of the reply and the record starts behind it. Without an entry its size is 0, and the
    // record is taken from the very beginning.
    EngineCall call(ask);
    const Result result = call.with(!entry.empty(), scan).send(value);
    if (result.ok()) {
        call.give(entry);
        call.give(record, entry.size());
    }
    return result;
}

Result ZRTScanNext(Code, std::int32_t scan, RecordBytes record)
{
    // The archive isn't sent, here or in the other scan calls, for the scan's number is enough.
    return step(Ask::scan_next, scan, {}, record);
}

Result ZRTScanNextKey(Code, std::int32_t scan, RecordBytes record, KeyEntry& entry)
{
    return step(Ask::scan_next, scan, {}, record, entry);
}

Result ZRTScanLocate(Code, std::int32_t scan, ConstBytes value, RecordBytes record)
{
    return step(Ask::scan_locate, scan, value, record);
}

Result ZRTScanLocateKey(Code, std::int32_t scan, ConstBytes value, RecordBytes record, KeyEntry& entry)
{
    return step(Ask::scan_locate, scan, value, record, entry);
}

void ZRTScanClose(std::int32_t scan)
{
    ignore(EngineCall(Ask::close_scan).with(0, scan).send(), "a scan that is gone needs no closing");
}

// ---- Lists

Result ZRTGetData(Code archive, int key, int mode, std::int32_t n, KeyEntry& entry, RecordBytes record)
{
    // The two nth modes find their place by n alone, so no entry is sent. In other modes the entry
    // goes out as the place to go on from and comes back as the one found, so a caller can pass
    // the same one again and again.
    const bool nth = mode == key_nth || mode == data_nth;
    EngineCall call(nth ? Ask::read_nth : Ask::read_next, archive);
    // Tells the engine how much of the record there is room for; ZRTGetKey passes an empty record
    // and so asks for 0 bytes. It must be set before the call is sent.
    call.header.row_length = static_cast<std::int32_t>(record.size());
    const Result result = call.with(key_number(key), n).send(nth ? ConstBytes() : ConstBytes(entry));
    if (result.ok()) {
        call.give(entry);
        // The reply has the key entry in front, whatever the size of the record asked for.
        call.give(record, sizeof entry);
    }
    return result;
}

// Keys that are codes are also given of a record that can't be read.
Result ZRTGetKey(Code archive, int key, int mode, std::int32_t n, KeyEntry& entry)
{
    return ZRTGetData(archive, key, mode, n, entry, {});
}

Result ZRTGetCache(Code archive, int key, std::int32_t row, KeyEntry& last, RecordBytes slots,
    std::int32_t length, int count)
{
    // Also keeps the division below from dividing by 0.
    if (length < 1 || count < 1)
        return bad_argument;
    EngineCall call(Ask::read_block, archive);
    call.header.row_length = length;
    // Never asks for more than the slots can hold: with a length of 100, 1050 bytes of slots and a
    // count of 20, it asks for 10. If the slots are shorter than one length, it asks for 0.
    call.header.entries = std::min(count, static_cast<int>(slots.size() / static_cast<std::size_t>(length)));
    const Result result = call.with(key_number(key), row).send();
    // A result of 0 brings nothing to copy, so the last entry and the slots keep what they had.
    if (result > 0) {
        call.give(last);
        call.give(slots, sizeof last);
    }
    return result;
}

Result ZRTGetKeyInfo(Code archive, RecordBytes info, std::int32_t* length)
{
    EngineCall call(Ask::key_info, archive);
    const Result result = call.send();
    if (result.ok()) {
        // The length given back is the smaller of reply and buffer: with a reply of 200 bytes and
        // room for 300 it is 200. It is written on success without a test for null.
        call.give(info);
        *length = static_cast<std::int32_t>(std::min(call.data().size(), info.size()));
    }
    return result;
}

// Adds to the specs and doesn't clear them, so results can pile up over several calls. The
// engine's result is passed on unless storing the specs fails; then that failure takes its place.
static Result find_all(EngineCall& call, ConstBytes wanted, DDS& specs)
{
    const Result result = call.send(wanted);
    if (!result.ok())
        return result;
    const Result stored = call.append_to(specs);
    return stored.ok() ? result : stored;
}

Result ZRTFindPartialKeys(Code archive, int key, ConstBytes value, int from_start, DDS& specs, int)
{
    EngineCall call(Ask::find_partial, archive);
    return find_all(call.with(key_number(key), from_start), value, specs);
}

Result ZRTFindFromSD(Code archive, ConstBytes search_desc, DDS& specs)
{
    std::int32_t found = 0;
    std::int32_t row = 0;
    // The engine may answer in parts. Each reply says in its value where the next round has to
    // start, and 0 or less ends the search. If two rounds find 40 and 12, the answer is 52.
    do {
        EngineCall call(Ask::find_conditions, archive);
        const Result some = find_all(call.with(0, row), search_desc, specs);
        // A failure in a later round ends the search, but the specs from earlier rounds stay in
        // the list.
        if (!some.ok())
            return some;
        found += some;
        row = call.header.value;
    } while (row > 0);
    return found > 0 ? found : database::code::nothing_found;
}
