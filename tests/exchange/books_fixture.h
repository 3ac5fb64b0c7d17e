// A firm whose books are exported, and read back by the stand-in for their receiver.
#pragma once

#include "database/archive.h"
#include "database/sqlite.h"
#include "norvo/exchange/books/dump.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/status.h"
#include "records/TBMA.h"
#include "tests/exchange/books_receiver.h"
#include "tests/exchange/second_company.h"
#include "tests/norvo/card_fixture.h"

namespace norvo {

// Sets up a seeded company, exports its books as JSON and checks the export by putting queries to
// a receiver that reads it back. A test may first damage chosen records, which reloads the company
// from its changed file. The check then dumps, picks the newest export folder and compares
// answers, so the steps are linked by the scratch folder.
class Books : public Cards {
protected:
    explicit Books(const std::string& seed = "emilia")
        : Cards(seed)
    {
        zrt_udp.company_file = scratch / "Prova.SOLV";
        // Fatal assertions can't be used in a constructor, so a failure here is recorded and
        // construction goes on.
        EXPECT_GE(read_status(), 0);
        EXPECT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    }

    // These records can't be read any more.
    void damage(std::initializer_list<std::pair<Code, std::int32_t>> records)
    {
        // The company is closed before its file is changed, and loaded again afterwards to work
        // from the damaged rows.
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
        const std::string file = scratch / "Prova.SOLV";
        for (const auto& [archive, record] : records) {
            const std::string place
                = std::to_string(database::find_archive(archive)->number) + ", " + std::to_string(record);
            // A place holds the archive number from bit 48 up and the record in the low 32 bits:
            // (3 << 48) + 5 matches "3, 5". The row stays, with a single zero byte as its data.
            database::execute(database::connect(file, SQLITE_OPEN_READWRITE).get(),
                ("UPDATE record SET data = x'00' WHERE (place >> 48, place & 0xFFFFFFFF) = (" + place + ")")
                    .c_str());
        }
        ASSERT_EQ(ZRTServerLoadCompanyEx(file, 0, 0, 0), 0);
        ASSERT_GT(ZRTInternalLogin(0), 0);
        open_company();
    }

    // The newest folder of the export.
    std::string folder() const
    {
        std::string newest;
        // Newest means greatest as text; without a match the result is empty. The company file
        // shares the prefix, hence the directory test.
        for (const auto& entry : std::filesystem::directory_iterator(scratch.folder))
            if (entry.is_directory() && entry.path().filename().string().starts_with("Prova"))
                newest = std::max(newest, entry.path().string());
        return newest;
    }
    Result dump() { return dump_data_in_json(books::Export::Lots::ours, DatedBy::day); }
    // What the receiver answers to each of these queries.
    void expect(std::initializer_list<std::pair<const char*, const char*>> answers)
    {
        // The message is evaluated only on failure.
        ASSERT_EQ(dump(), 0) << desk.said.back();
        const BooksReceiver receiver(folder());
        for (const auto& [query, answer] : answers)
            EXPECT_EQ(receiver.ask(query), answer) << query;
    }

    static std::vector<std::string> files_of(const BooksReceiver& receiver, const std::string& table)
    {
        std::vector<std::string> files = receiver.files;
        // Matches by suffix, so "lines" would also keep "sublines.json".
        std::erase_if(files, [&](const std::string& file) { return !file.ends_with(table + ".json"); });
        return files;
    }

    Unattended desk;
};

}
