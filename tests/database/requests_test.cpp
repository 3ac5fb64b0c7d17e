// Requests come from other machines too: whatever their bytes say, the engine answers and goes on.
#include "company.h"

#include "database/archive.h"
#include "database/protocol.h"

#include <chrono>
#include <random>

class Requests : public Company { };

// Fills the archives, then sends requests of random content straight to the engine for three
// seconds. The archive must still take a record afterwards.
TEST_F(Requests, that_make_no_sense_do_no_harm)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, RawRecord(946)), 1);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("CMMN"), 1, RawRecord(70)), 1);
    // Gives the requests something to hit. The first two records are put under the number 1, the
    // rest wherever the engine puts them.
    for (const database::Archive& archive : database::archives())
        for (int i = 0; i < 3; ++i)
            ignore(
                ZRTPutRecordFromRecID(archive.code, 0, RawRecord(archive.length)), "some keys don't repeat");

    std::mt19937 random(4);
    // Picks one of the values with equal chances, whatever their types, each cut to 32 bits.
    const auto some = [&](auto... values) {
        const std::int32_t all[] = {static_cast<std::int32_t>(values)...};
        return all[random() % sizeof...(values)];
    };
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
    const auto archives = database::archives();
    std::vector<std::byte> reply;
    int answered = 0;
    for (int round = 0; std::chrono::steady_clock::now() < end; ++round) {
        // The seed is fixed, so the round named in a failure can be reached again.
        SCOPED_TRACE(round);
        database::Header header;
        header.archive = archives[random() % archives.size()].code;
        header.operation = some(random() % 30, 0x8006, 0x8007, 100 + random() % 100);
        // Small numbers that may well exist, mixed with the limits of the range and pure chance.
        const auto any = [&] { return some(0, 1, 2, 3, 17, 300, -1, 0x7FFFFFFF, 0x80000000, random()); };
        header.record = any();
        header.key = some(0, 1, 2, 3, 4, 9, any());
        header.value = any();
        header.other = some(0, 0, any());
        header.option = any();
        header.entries = any();
        header.rows = static_cast<std::int16_t>(any());
        header.master_length = some(10, 100, 2176, any());
        header.row_length = some(10, 100, 378, any());
        RawRecord request;
        // Half of the requests are a bare header, as the last factor is 0 or 1. The others carry
        // up to 3999 bytes more.
        request.resize(static_cast<std::size_t>(request::header_length) + random() % 4000 * (random() % 2));
        for (std::size_t at = request::header_length; at < request.size(); ++at)
            request[at] = static_cast<std::byte>(some(' ', 0, 'A', '1', random()));
        write_header(header, request);
        answered += database::handle(database::client_session(), request, reply).ok();
        // A refusal too must come back with a full header.
        ASSERT_GE(reply.size(), static_cast<std::size_t>(request::header_length));
    }
    // If nearly all were refused at the door, the code behind it wouldn't have been tried.
    EXPECT_GT(answered, 100);
    close();
    open();
    EXPECT_GT(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("Z99999", "still works")), 0);
}
