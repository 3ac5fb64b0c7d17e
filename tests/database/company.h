// A company archive in a folder of its own, open with one session, gone with its scope.
#pragma once

#include "database/client.h"
#include "database/engine.h"
#include "database/transaction.h"
#include "kt4/base/memory.h"
#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

// Opens an archive with one session; answers that session or the error.
inline Result enter(const std::string& path)
{
    // Login happens just when the load went well. Session numbers are above 0, which is how open
    // tells them from errors.
    const Result opened = ZRTServerLoadCompanyEx(path, 0, 0, 0);
    return opened.ok() ? ZRTInternalLogin(0) : opened;
}

class Company : public testing::Test {
protected:
    Company()
    {
        EXPECT_EQ(database::create_archive(path), 0);
        open();
    }
    ~Company() override { close(); }

    // A function of its own because gtest's fatal assertions need a void function and can't stand
    // in a constructor.
    void open() { ASSERT_GT(enter(path), 0); }
    static void close()
    {
        // Logs out the session that is current at this moment, then unloads the company.
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
    }

    Scratch scratch;
    // Built from scratch, so it must be declared after it. The destructor closes the archive
    // before the folder goes.
    std::string path = scratch / "Prova.norv";
};

using RawRecord = std::vector<std::byte>;

inline void put_text(RawRecord& record, std::size_t at, std::string_view text, std::size_t width)
{
    // Blanks the field first, so a shorter text replaces a longer one completely. Text beyond
    // width is not cut, so it must fit.
    std::fill_n(record.begin() + static_cast<std::ptrdiff_t>(at), width, std::byte {' '});
    std::ranges::copy(
        std::as_bytes(std::span(text.data(), text.size())), record.begin() + static_cast<std::ptrdiff_t>(at));
}

inline std::string text_at(const RawRecord& record, std::size_t at, std::size_t width)
{
    return {reinterpret_cast<const char*>(record.data()) + at, width};
}

inline std::string numbered(char letter, int n)
{
    // Pads to five digits: 7 gives 100007, and without its first digit 00007. Holds for n from 0
    // to 99999.
    return letter + std::to_string(100000 + n).substr(1);
}

inline RawRecord customer(std::string_view code, std::string_view name)
{
    RawRecord record(2176);
    put_text(record, 26, code, 6);
    put_text(record, 32, name, 40);
    return record;
}

// Writes or checks a card; answers the status, and the number that a new one got.
inline std::pair<Result, std::int32_t> send_card(Code archive, int operation, std::int32_t card,
    const RawRecord& master, const std::vector<RawRecord>& rows)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, archive, operation, card);
    header.masters = 1;
    header.master_length = static_cast<std::int32_t>(master.size());
    header.rows = static_cast<std::int16_t>(rows.size());
    // Taken from the first row, so the rows must have equal lengths; without rows there is no
    // first one to ask.
    header.row_length = rows.empty() ? 0 : static_cast<std::int32_t>(rows[0].size());
    ZRTRequest* request = ZRTAppendData2Req(ZRTInitNewReq(header), master);
    // Appending may hand back another request, so the pointer is replaced after each row.
    for (const RawRecord& row : rows)
        request = ZRTAppendData2Req(request, row);
    const Result status = ZRTProcessReq(request);
    const std::int32_t number = ZRTGetHeader(request).number;
    ZRTDestroyReq(request);
    return {status, number};
}
