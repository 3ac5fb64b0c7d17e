// The calls through which the program reaches the open company archive. One session, main thread.
//
// A result of 0 or more is success; the codes below say what a caller can expect. Records are images of fixed
// length, exactly as stored; keys are the bytes of the record's own key fields.
#pragma once

#include "kt4/base/dds.h"
#include "kt4/base/error.h"

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace database::code {
inline constexpr std::int32_t key_not_found = error_code(Package::file_index, -1);
inline constexpr std::int32_t end_of_walk = error_code(Package::file_index, -2);
inline constexpr std::int32_t nothing_found = -7002;
inline constexpr std::int32_t request_too_large = -7003;
inline constexpr std::int32_t login_refused = -7005;
inline constexpr std::int32_t cancelled = -7009;
inline constexpr std::int32_t user_at_limit = -7022;
inline constexpr std::int32_t key_present = -2017;        // of a 'DB..' archive
inline constexpr std::int32_t table_key_present = -2018;  // of a 'TB..' table
inline constexpr std::int32_t locked_by_another = -2020;  // refuses a deletion
inline constexpr std::int32_t not_permitted = -2151;
inline constexpr std::int32_t wrong_password = -2198;  // or no such user
inline constexpr std::int32_t write_refused
    = -2196;  // changed or deleted since it was read, or locked elsewhere
inline constexpr std::int32_t rows_changed = -7030;  // by others, since the holder of the card read them
inline constexpr std::int32_t held_elsewhere = error_code(Package::lock_manager, -1);
inline constexpr std::int32_t no_company = -8388633;  // no archive is open
// Opening an archive that another program holds answers file_error::open_for_writing.
inline constexpr std::int32_t not_an_archive = error_code(Package::small_database, -1);
inline constexpr std::int32_t archive_damaged = error_code(Package::small_database, -2);
inline constexpr std::int32_t archive_too_new = error_code(Package::small_database, -3);
}

// ---- Start and end

// Through it the program shows the progress of long work, and hears in an idle moment what happened
// meanwhile; always on the thread that calls ZRTClientInit.
using ZRTCallback = std::int32_t (*)(
    std::int32_t request, std::intptr_t a, std::intptr_t b, std::intptr_t c, std::intptr_t d);

std::int32_t ZRTClientGetLibVersion();
std::int32_t ZRTServerGetLibVersion();
Result ZRTClientInit(ZRTCallback callback);
void ZRTClientEnd();
void ZRTServerIdle(int unused);  // removes a deleted card that nobody needs any more
void ZRTClientIdle();

// Opens a company archive by its path; it stays locked for other servers until it is unloaded.
Result ZRTServerLoadCompanyEx(const std::string& path, int, int, int);
void ZRTServerUnloadCompany(int, int);

// ---- Session

Result ZRTInternalLogin(std::int32_t client_type);  // the session's id
inline constexpr std::int32_t passwords_off = 2;
std::int32_t ZRTNeedsUserName();  // passwords_off, or another value when user and password are asked
// Answers 0 and the user's record id, or the code of a form error.
Result ZRTAuthenticateUser(std::string_view name, std::string_view password, std::int32_t* user_record);
Result ZRTSetTBPUMode(int on);
Result ZRTClientSetCurrentAzienda(std::int32_t company);  // from 1
Result ZRTClientSetREF(std::int32_t warehouse);
Result ZRTClientSetUserID(std::int32_t user);
Result ZRTLogout();
std::int32_t ZRTClientNum();
inline constexpr int client_record_length = 128;
Result ZRTClientDataFromNum(std::span<std::byte> client, std::int32_t n, int);  // from 1
// A message or the request to leave arrives with the next status reply. -1 = all others.
Result ZRTSendMessage(std::int32_t client, std::string_view text);
Result ZRTRemoveClient(std::int32_t client);
void ZRTDeclareClientState(std::int32_t state);

// ---- Single records. `record` takes or gives the image; a longer buffer keeps its rest.

using RecordBytes = std::span<std::byte>;
using ConstBytes = std::span<const std::byte>;

inline ConstBytes key_bytes(std::string_view text)
{
    return std::as_bytes(std::span(text.data(), text.size()));
}

struct RecordSpec {
    std::int32_t id = 0;
    std::int32_t row = 0;  // in the order of the key that was searched, from 1
};

// The first record whose key begins with the bytes given.
Result ZRTGetRecordFromKey(Code archive, int key, ConstBytes value, RecordBytes record);
Result ZRTGetRecDataFromKey(Code archive, int key, ConstBytes value, RecordBytes record, std::int32_t* id);
Result ZRTGetArchFromKey(Code archive, int key, ConstBytes value, RecordBytes record);
Result ZRTGetArchDataFromKey(Code archive, int key, ConstBytes value, RecordBytes record, std::int32_t* id);
Result ZRTGetRecordFromRecID(Code archive, std::int32_t id, RecordBytes record);
Result ZRTGetArchFromRecID(Code archive, std::int32_t id, RecordBytes record);
Result ZRTPutRecordFromRecID(Code archive, std::int32_t id, ConstBytes record);  // id 0 adds; answers the id
Result ZRTPutArchFromRecID(Code archive, std::int32_t id, ConstBytes record);
Result ZRTDeleteRecordFromRecID(Code archive, std::int32_t id);

// The same for a master as one warehouse has it: its own stock, the rest shared. 0 = the session's own.
Result ZRTGetArchFromREFKey(
    Code archive, int key, ConstBytes value, std::int32_t warehouse, RecordBytes record);
Result ZRTGetArchDataFromREFKey(
    Code archive, int key, ConstBytes value, std::int32_t warehouse, RecordBytes record, std::int32_t* id);
Result ZRTGetArchFromREFRecID(Code archive, std::int32_t id, std::int32_t warehouse, RecordBytes record);
Result ZRTPutArchFromREFRecID(Code archive, std::int32_t id, std::int32_t warehouse, ConstBytes record);

std::int32_t ZRTKey2RecID(Code archive, int key, ConstBytes value);                      // below 1: none
std::int32_t ZRTKey2RecSpec(Code archive, int key, ConstBytes value, RecordSpec* spec);  // 0: none
std::int32_t ZRTKeyLocateRecSpec(
    Code archive, int key, ConstBytes value, RecordSpec* spec);  // first at or after
bool ZRTKeyExists(Code archive, int key, ConstBytes value);
// Finds a code to show what it means; a card marked for deletion still answers.
Result ZRTDBDecode(Code archive, int key, ConstBytes value, RecordBytes master);
Result ZRTGetNthDetail(Code rows, std::int32_t head, int n, RecordBytes record);

// ---- Lists, walks, finds

// An entry of a key, as lists keep it; BTGetReference and BTGetCount of kt4/files/keys.h read it.
using KeyEntry = std::array<std::byte, 112>;

inline constexpr int key_nth = 14;
inline constexpr int key_next = 17;
inline constexpr int data_next = 26;
inline constexpr int data_nth = 27;

Result ZRTGetKey(Code archive, int key, int mode, std::int32_t n, KeyEntry& entry);
Result ZRTGetData(Code archive, int key, int mode, std::int32_t n, KeyEntry& entry, RecordBytes record);
// Consecutive records from a row on, each in a slot of `length` bytes; answers how many.
Result ZRTGetCache(Code archive, int key, std::int32_t row, KeyEntry& last, RecordBytes slots,
    std::int32_t length, int count);
Result ZRTGetKeyInfo(Code archive, RecordBytes info, std::int32_t* length);  // answers the number of keys

Result ZRTScanOpen(Code archive, int key);  // a scan's id, above 0
Result ZRTScanArchOpenREF(Code archive, int key, std::int32_t warehouse);
Result ZRTScanNext(Code archive, std::int32_t scan, RecordBytes record);
Result ZRTScanNextKey(Code archive, std::int32_t scan, RecordBytes record, KeyEntry& entry);
Result ZRTScanLocate(Code archive, std::int32_t scan, ConstBytes value, RecordBytes record);
Result ZRTScanLocateKey(
    Code archive, std::int32_t scan, ConstBytes value, RecordBytes record, KeyEntry& entry);
void ZRTScanClose(std::int32_t scan);

// The same walks under the names that master archives use.
inline Result ZRTScanArchOpen(Code archive, int key)
{
    return ZRTScanOpen(archive, key);
}
inline Result ZRTScanArchNext(Code archive, std::int32_t scan, RecordBytes record)
{
    return ZRTScanNext(archive, scan, record);
}
inline Result ZRTScanArchNextKey(Code archive, std::int32_t scan, RecordBytes record, KeyEntry& entry)
{
    return ZRTScanNextKey(archive, scan, record, entry);
}
inline Result ZRTScanArchLocate(Code archive, std::int32_t scan, ConstBytes value, RecordBytes record)
{
    return ZRTScanLocate(archive, scan, value, record);
}

// In place of `from_start`: see rules/said_code.h.
inline constexpr int codes_as_said = 2;
// Appends a RecordSpec for every hit; answers their count, or nothing_found.
Result ZRTFindPartialKeys(Code archive, int key, ConstBytes value, int from_start, DDS& specs, int);
// The same for the records that meet the conditions of a block as in rules/search_conditions.h; their rows
// are those of key 1.
Result ZRTFindFromSD(Code archive, ConstBytes search_desc, DDS& specs);

// ---- Locks, deletion, notes

Result ZRTLock(Code archive, std::int32_t id);
Result ZRTLockEx(Code archive, std::int32_t id, std::int32_t* holder);
void ZRTUnlock(Code archive, std::int32_t id);
Result ZRTAskDelete(Code archive, std::int32_t id);  // negative refuses; 3 asks for the stronger question
Result ZRTDeleteArc(Code archive, std::int32_t id);
Result ZRTKillDeleting(Code archive, std::int32_t id);       // takes back a marked deletion
Result ZRTKillArchFromRecID(Code archive, std::int32_t id);  // head and rows, at once; what it posted stays
Result ZRTRead_Notes2(Code archive, ConstBytes key, DDS& text);
Result ZRTWrite_Notes(
    Code archive, std::int32_t id, ConstBytes key, std::int32_t number, int, const DDS& text);

// ---- Shared records, journal, status

Result ZRTUpdate_Local_CmmnData(RecordBytes copy);
Result ZRTWrite_CmmnData(ConstBytes copy);
Result ZRTUpdate_Local_Systatus(RecordBytes copy);
Result ZRTWrite_Systatus(ConstBytes copy);
Result ZRTUpdate_Local_CoFix(RecordBytes copy);
Result ZRTUpdateULXX(
    std::int32_t number, int kind);  // kind 0 customers, -1 articles; answers the number taken
// Nobody uses up so many numbers: a counter that was typed higher counts as this one.
inline constexpr std::int32_t highest_counted = 999'999'999;
Result ZRTAdd2Journal(
    Code action, std::int32_t a, std::int32_t b, std::int32_t c, std::int32_t d, std::string_view text);
// Clears the log of internal errors up to this one; for administrators.
Result ZRTDelAdminJourn(std::int32_t last);
Result ZRTAdd_Internal_Err(Code source, std::int32_t error, Code place, std::string_view text);
Result ZRTSetJournalMode(int on);
// While a session has such a flag set, no other may write movements of stock.
inline constexpr int stock_is_rebuilt = 4;
inline constexpr int movements_are_deleted = 8;
Result ZRTSetCommonFlag(int flag);
Result ZRTClearCommonFlag(int flag);
Result ZRTGetDBStatus(Code archive, int, RecordBytes reply);

// ---- Backup

// Copies the open archive into a new file, also while others work. The procedure hears how much is done and
// may stop the copy; without one the program's progress window does. An existing file is replaced only by a
// whole copy.
Result back_up_archive(
    const std::string& path, const std::function<bool(int done, int total)>& progress = {});

// ---- Requests: cards with their rows. The header lies at the start of request and reply alike.

namespace request {
inline constexpr int header_length = 226;
enum Operation : std::int32_t {
    add_record = 2,
    read_master = 3,
    write_record = 4,
    delete_record = 5,
    check_new = 6,
    check_existing = 7,
    write_new = 8,
    read_card = 9,
    write_existing = 10,
    delete_card = 11,
    count_key = 13,
    status = 18,
    complete_fields = 25
};
inline constexpr std::int32_t rows_alone = 1;       // option of read_card: its holder takes in others' rows
inline constexpr std::int32_t check_only = 0x8000;  // with the checks of cards built outside forms
}

struct ZRTHeader {
    Code archive = 0;
    std::int32_t operation = 0;
    std::int32_t record = 0;
    std::int32_t status = 0;   // reply
    std::int32_t number = 0;   // reply: the internal number of a new card
    std::int16_t variant = 0;  // -1 = any
    std::int32_t option = 0;   // the key number to count; for writes -1 or 0; rows_alone
    std::int32_t entries = 0;
    std::int16_t masters = 0;
    std::int16_t rows = 0;
    std::int32_t master_length = 0;
    std::int32_t row_length = 0;
};

struct ZRTRequest;  // header and data, growing

void ZRTFillSimpleHeader(ZRTHeader& header, Code archive, std::int32_t operation, std::int32_t record);
ZRTRequest* ZRTInitNewReq(const ZRTHeader& header);
ZRTRequest* ZRTAppendData2Req(ZRTRequest* request, ConstBytes data);  // null: no room, the request is gone
Result ZRTProcessReq(ZRTRequest* request);  // the reply takes the request's place; answers its status
const ZRTHeader& ZRTGetHeader(const ZRTRequest* request);
std::span<const std::byte> ZRTGetMasterPtr(const ZRTRequest* request);
std::span<const std::byte> ZRTGetDetailPtr(const ZRTRequest* request);
std::span<const std::byte> ZRTGetRAWDataPtr(const ZRTRequest* request);
void ZRTDestroyReq(ZRTRequest* request);
