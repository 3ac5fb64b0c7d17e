// The client calls for whole cards and for what all sessions share.
#include "database/client.h"

#include "database/engine.h"
#include "database/engine_call.h"
#include "database/many_cards.h"
#include "database/program.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <new>
#include <optional>

using database::Ask;
using database::EngineCall;

// ---- Locks and deletion

Result ZRTLockEx(Code archive, std::int32_t id, std::int32_t* holder)
{
    EngineCall call(Ask::lock, archive, id);
    const Result result = call.send();
    // Set whatever the result, so the caller learns who stands in the way of a refused lock.
    if (holder)
        *holder = call.header.value;
    return result;
}

Result ZRTLock(Code archive, std::int32_t id)
{
    return ZRTLockEx(archive, id, nullptr);
}

void ZRTUnlock(Code archive, std::int32_t id)
{
    ignore(EngineCall(Ask::unlock, archive, id).send(), "a lock that is gone needs no unlocking");
}

Result ZRTAskDelete(Code archive, std::int32_t id)
{
    return EngineCall(Ask::ask_delete, archive, id).send();
}

Result ZRTDeleteArc(Code archive, std::int32_t id)
{
    return EngineCall(request::delete_card, archive, id).send();
}

Result ZRTKillArchFromRecID(Code archive, std::int32_t id)
{
    return EngineCall(request::delete_card, archive, id).with(0, 1).send();
}

// The ids travel as data, four little-endian bytes each: 2000 of them make 8000 bytes.
static Result kill_at_once(Code archive, std::span<const std::int32_t> ids)
{
    std::vector<std::byte> numbers(ids.size() * sizeof(std::int32_t));
    for (std::size_t i = 0; i < ids.size(); ++i)
        store_little<std::int32_t>(&numbers[i * sizeof(std::int32_t)], ids[i]);
    return EngineCall(request::delete_card, archive).with(0, 1).send(numbers);
}

// Deletes in groups and goes card by card through a refused one, so that the cards before the
// faulty one still go and the error is that card's own. This counts on a refused group having left
// its cards in place.
Result ZRTKillArchives(Code archive, std::span<const std::int32_t> ids,
    const std::function<bool(std::int32_t id)>& goes_on, std::size_t* gone)
{
    constexpr std::size_t at_once = 2000;  // the more, the fewer walks through the keys
    std::size_t own_count = 0;
    // Doubles as the loop's position, so the caller's count is right at every return, early ones
    // included.
    std::size_t& count = gone ? *gone : own_count;
    count = 0;
    while (count < ids.size()) {
        const auto next = ids.subspan(count, std::min(at_once, ids.size() - count));
        // The whole group is asked about before any of it goes; a no spares this group, while
        // earlier ones are gone.
        if (goes_on && !std::ranges::all_of(next, std::ref(goes_on)))
            return database::code::cancelled;
        if (kill_at_once(archive, next).ok()) {
            count += next.size();
            continue;
        }
        for (const std::int32_t id : next) {
            // With the third card of the second group refused, the count stands at 2002.
            if (const Result one = ZRTKillArchFromRecID(archive, id); !one.ok())
                return one;
            ++count;
        }
    }
    return 0;
}

Result ZRTKillDeleting(Code archive, std::int32_t id)
{
    return EngineCall(Ask::restore_card, archive, id).send();
}

// ---- Notes

Result ZRTRead_Notes2(Code archive, ConstBytes key, DDS& text)
{
    EngineCall call(Ask::read_notes, archive);
    const Result result = call.send(key);
    if (!result.ok())
        return result;
    // append_to adds to what is there, so the old text goes first, yet not before the read has
    // succeeded.
    const Result emptied = DDSVoid(text);
    return emptied.ok() ? call.append_to(text) : emptied;
}

Result ZRTWrite_Notes(Code archive, std::int32_t id, ConstBytes key, std::int32_t, int, const DDS& text)
{
    // The key's length marks where the text begins: 5 bytes of key and 20 of text go as 25 bytes
    // with the value 5.
    std::vector<std::byte> both(key.begin(), key.end());
    const auto bytes = dds_bytes(text);
    both.insert(both.end(), bytes.begin(), bytes.end());
    return EngineCall(Ask::write_notes, archive, id)
        .with(0, static_cast<std::int32_t>(key.size()))
        .send(both);
}

// ---- Shared records

static Result read_shared(Code archive, RecordBytes copy)
{
    EngineCall call(Ask::read_shared, archive);
    const Result result = call.send();
    // After a failed read the copy keeps what it held.
    if (result.ok())
        call.give(copy);
    return result;
}

Result ZRTUpdate_Local_CmmnData(RecordBytes copy)
{
    return read_shared(id("CMMN"), copy);
}

Result ZRTWrite_CmmnData(ConstBytes copy)
{
    return EngineCall(Ask::write_shared, id("CMMN")).send(copy);
}

Result ZRTUpdate_Local_Systatus(RecordBytes copy)
{
    return read_shared(id("SYST"), copy);
}

Result ZRTWrite_Systatus(ConstBytes copy)
{
    return EngineCall(Ask::write_shared, id("SYST")).send(copy);
}

Result ZRTUpdate_Local_CoFix(RecordBytes copy)
{
    return read_shared(id("TBXF"), copy);
}

Result ZRTUpdateULXX(std::int32_t number, int kind)
{
    return EngineCall(Ask::next_number, 0, number).with(0, kind).send();
}

// ---- Journal and status

Result ZRTAdd2Journal(
    Code action, std::int32_t a, std::int32_t b, std::int32_t c, std::int32_t d, std::string_view text)
{
    const std::int32_t about[] = {a, b, c, d};
    // The four numbers fill bytes 0 to 15 in the machine's byte order; the text runs from byte 16
    // to the end, without a length.
    std::vector<std::byte> data(sizeof about);
    std::memcpy(data.data(), about, sizeof about);
    const ConstBytes rest = key_bytes(text);
    data.insert(data.end(), rest.begin(), rest.end());
    return EngineCall(Ask::journal_action).with(0, static_cast<std::int32_t>(action)).send(data);
}

Result ZRTAdd_Internal_Err(Code source, std::int32_t error, Code place, std::string_view text)
{
    // key_bytes only views the converted text, so conversion and sending must stay in one
    // statement.
    return EngineCall(Ask::add_error, source)
        .with(0, error, static_cast<std::int32_t>(place))
        .send(key_bytes(from_utf8(text)));
}

Result ZRTDelAdminJourn(std::int32_t last)
{
    return EngineCall(Ask::delete_errors).with(0, last).send();
}

Result ZRTSetJournalMode(int on)
{
    return EngineCall(Ask::set_journal_mode).with(0, on).send();
}

Result ZRTSetCommonFlag(int flag)
{
    return EngineCall(Ask::set_common_flag).with(0, flag, 1).send();
}

Result ZRTClearCommonFlag(int flag)
{
    return EngineCall(Ask::set_common_flag).with(0, flag, 0).send();
}

Result ZRTGetDBStatus(Code archive, int, RecordBytes reply)
{
    EngineCall call(Ask::archive_status, archive);
    const Result result = call.send();
    if (result.ok())
        call.give(reply);
    return result;
}

Result back_up_archive(const std::string& path, const std::function<bool(int done, int total)>& progress)
{
    if (progress)
        return database::back_up(path, progress);
    // Made at the first report, when the total is known, and kept out here to last until the copy
    // ends.
    std::optional<database::Progress> window;
    return database::back_up(path, [&](int done, int total) {
        if (!window)
            window.emplace(database::Work::backup, total);
        return window->go_on(done);
    });
}

// ---- Requests

struct ZRTRequest {
    ZRTHeader header;
    std::vector<std::byte> data;
};

void ZRTFillSimpleHeader(ZRTHeader& header, Code archive, std::int32_t operation, std::int32_t record)
{
    // Clears every field, so option, counts and lengths must be set after this call.
    header = {};
    header.archive = archive;
    header.operation = operation;
    header.record = record;
}

ZRTRequest* ZRTInitNewReq(const ZRTHeader& header)
{
    // Null when memory is short; ZRTAppendData2Req and ZRTProcessReq take that null, so one check
    // of the result is enough, but the readers below need a real request.
    return new (std::nothrow) ZRTRequest {header, {}};
}

ZRTRequest* ZRTAppendData2Req(ZRTRequest* request, ConstBytes data)
{
    constexpr std::size_t largest = 64 << 20;
    // The limit of 64 MiB is for all data together: 60 there and 5 more are refused, exactly 64
    // pass. After a refusal the old pointer is dead.
    if (!request || request->data.size() + data.size() > largest) {
        ZRTDestroyReq(request);
        return nullptr;
    }
    request->data.insert(request->data.end(), data.begin(), data.end());
    return request;
}

Result ZRTProcessReq(ZRTRequest* request)
{
    if (!request)
        return database::code::request_too_large;
    EngineCall call(request->header.operation, request->header.archive, request->header.record);
    static_cast<ZRTHeader&>(call.header) = request->header;
    const Result result = call.send(request->data);
    // Done after a failure too, so the caller can read the status of a refused request.
    request->header = call.header;
    request->data.assign(call.data().begin(), call.data().end());
    return result;
}

const ZRTHeader& ZRTGetHeader(const ZRTRequest* request)
{
    return request->header;
}

std::span<const std::byte> ZRTGetMasterPtr(const ZRTRequest* request)
{
    // A negative length counts as 0, one beyond the data is cut: 300 with 200 bytes there gives
    // 200 and no rows.
    const auto length = static_cast<std::size_t>(std::max(request->header.master_length, 0));
    return ConstBytes(request->data).first(std::min(length, request->data.size()));
}

std::span<const std::byte> ZRTGetDetailPtr(const ZRTRequest* request)
{
    // Starts where the clipped master ends, so both parts together are the whole data.
    return ConstBytes(request->data).subspan(ZRTGetMasterPtr(request).size());
}

std::span<const std::byte> ZRTGetRAWDataPtr(const ZRTRequest* request)
{
    // Like the views above, it is void after ZRTAppendData2Req, ZRTProcessReq or ZRTDestroyReq.
    return request->data;
}

void ZRTDestroyReq(ZRTRequest* request)
{
    delete request;
}
