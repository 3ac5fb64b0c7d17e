#include "database/client.h"

#include "database/engine.h"
#include "database/protocol.h"
#include "kt4/base/memory.h"

#include <algorithm>

using database::Ask;
using database::Header;

namespace database {

static std::int32_t current_session = 0;

std::int32_t client_session()
{
    return current_session;
}

void use_client_session(std::int32_t session)
{
    current_session = session;
}

}

// One call to the engine. Its buffers are kept from call to call.
namespace {

class Exchange {
public:
    Exchange(std::int32_t operation, Code archive, std::int32_t record = 0)
    {
        header.archive = archive;
        header.operation = operation;
        header.record = record;
        sent().resize(request::header_length);
    }
    Exchange(Ask operation, Code archive = 0, std::int32_t record = 0)
        : Exchange(static_cast<std::int32_t>(operation), archive, record)
    {
    }

    Exchange& with(std::int32_t key, std::int32_t value = 0, std::int32_t other = 0)
    {
        header.key = key;
        header.value = value;
        header.other = other;
        return *this;
    }

    Result send(ConstBytes data = {})
    {
        sent().insert(sent().end(), data.begin(), data.end());
        write_header(header, sent());
        const Result result = database::handle(database::client_session(), sent(), received());
        header = database::read_header(received());
        return result;
    }

    ConstBytes data() const { return ConstBytes(received()).subspan(request::header_length); }

    // Copies as much of the answer as the caller has room for.
    void give(RecordBytes record) const
    {
        const auto from = data();
        std::copy_n(from.begin(), std::min(from.size(), record.size()), record.begin());
    }

    Header header;

private:
    static std::vector<std::byte>& sent()
    {
        static std::vector<std::byte> bytes;
        return bytes;
    }
    static std::vector<std::byte>& received()
    {
        static std::vector<std::byte> bytes;
        return bytes;
    }
};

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

static ZRTCallback program_callback = nullptr;

Result ZRTClientInit(ZRTCallback callback)
{
    program_callback = callback;
    return 0;
}

void ZRTClientEnd()
{
    program_callback = nullptr;
}

void ZRTServerIdle(int) { }

void ZRTClientIdle() { }

Result ZRTServerLoadCompanyEx(const std::string& path, int, int, int)
{
    return database::open_archive(path);
}

void ZRTServerUnloadCompany(int, int)
{
    database::close_archive();
    database::use_client_session(0);
}

// ---- Session

Result ZRTInternalLogin(std::int32_t)
{
    const std::int32_t session = database::open_session();
    if (session > 0)
        database::use_client_session(session);
    return session;
}

Result ZRTLogout()
{
    database::close_session(database::client_session());
    database::use_client_session(0);
    return 0;
}

// ---- Single records

static std::int32_t key_number(int key)
{
    return key == static_cast<int>(id("ROWS")) ? 1 : key;
}

Result ZRTGetRecDataFromKey(Code archive, int key, ConstBytes value, RecordBytes record, std::int32_t* id)
{
    Exchange exchange(Ask::read_by_key, archive);
    const Result result = exchange.with(key_number(key)).send(value);
    if (result.ok()) {
        exchange.give(record);
        if (id)
            *id = exchange.header.record;
    }
    return result;
}

Result ZRTGetRecordFromKey(Code archive, int key, ConstBytes value, RecordBytes record)
{
    return ZRTGetRecDataFromKey(archive, key, value, record, nullptr);
}

Result ZRTGetArchFromKey(Code archive, int key, ConstBytes value, RecordBytes record)
{
    return ZRTGetRecDataFromKey(archive, key, value, record, nullptr);
}

Result ZRTGetRecordFromRecID(Code archive, std::int32_t id, RecordBytes record)
{
    Exchange exchange(request::read_master, archive, id);
    const Result result = exchange.send();
    if (result.ok())
        exchange.give(record);
    return result;
}

Result ZRTGetArchFromRecID(Code archive, std::int32_t id, RecordBytes record)
{
    return ZRTGetRecordFromRecID(archive, id, record);
}

Result ZRTPutRecordFromRecID(Code archive, std::int32_t id, ConstBytes record)
{
    return Exchange(Ask::put_record, archive, id).send(record);
}

Result ZRTDeleteRecordFromRecID(Code archive, std::int32_t id)
{
    return Exchange(request::delete_record, archive, id).send();
}

std::int32_t ZRTKey2RecID(Code archive, int key, ConstBytes value)
{
    Exchange exchange(Ask::find_key, archive);
    return exchange.with(key_number(key)).send(value).ok() ? exchange.header.record : 0;
}

static std::int32_t find_spec(Ask ask, Code archive, int key, ConstBytes value, RecordSpec* spec)
{
    Exchange exchange(ask, archive);
    if (!exchange.with(key_number(key), 1).send(value).ok())
        return 0;
    *spec = {exchange.header.record, exchange.header.value};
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
    std::byte key[6];
    store_little<std::int32_t>(key, head);
    store_little<std::int16_t>(key + 4, static_cast<std::int16_t>(n));
    return ZRTGetRecordFromKey(rows, 1, key, record);
}

// ---- Walks

Result ZRTScanOpen(Code archive, int key)
{
    return Exchange(Ask::open_scan, archive).with(key_number(key)).send();
}

Result ZRTScanNext(Code, std::int32_t scan, RecordBytes record)
{
    Exchange exchange(Ask::scan_next);
    const Result result = exchange.with(0, scan).send();
    if (result.ok())
        exchange.give(record);
    return result;
}

Result ZRTScanLocate(Code, std::int32_t scan, ConstBytes value, RecordBytes record)
{
    Exchange exchange(Ask::scan_locate);
    const Result result = exchange.with(0, scan).send(value);
    if (result.ok())
        exchange.give(record);
    return result;
}

void ZRTScanClose(std::int32_t scan)
{
    ignore(Exchange(Ask::close_scan).with(0, scan).send(), "a scan that is gone needs no closing");
}
