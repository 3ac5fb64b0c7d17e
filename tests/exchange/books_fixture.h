// A firm whose books are exported, and read back by the stand-in for their receiver.
#pragma once

#include "norvo/exchange/books/dump.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/status.h"
#include "records/TBMA.h"
#include "tests/exchange/books_receiver.h"
#include "tests/norvo/card_fixture.h"

namespace norvo {

class Books : public Cards {
protected:
    explicit Books(const std::string& seed = "emilia")
        : Cards(seed)
    {
        zrt_udp.company_file = scratch / "Prova.SOLV";
        EXPECT_GE(read_status(), 0);
        EXPECT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    }

    // Like the first, with a code and a name of its own.
    static void add_company(const std::string& code, const std::string& name)
    {
        ASSERT_GT(store_record(Record<SYST::Stored>(zrt_udp.status), 0), 0);
        ASSERT_GT(store_record(Record<TBXF::Stored>(zrt_udp.fixed_codes), 0), 0);
        Record<TBUT::Stored> company(zrt_udp.company_record);
        const int number = store_record(company.set(TBUT::UTCO, code).set(TBUT::UTDE, name), 0);
        ASSERT_GT(number, 1);
        ASSERT_GE(ZRTWrite_CmmnData(common_data().set(CMMN::companies, number)), 0);
        ASSERT_GE(ZRTClientSetCurrentAzienda(number), 0);
        ASSERT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "0" + std::to_string(number)), 0), 0);
        ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
        ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    }

    // The newest folder of the export.
    std::string folder() const
    {
        std::string newest;
        for (const auto& entry : std::filesystem::directory_iterator(scratch.folder))
            if (entry.is_directory() && entry.path().filename().string().starts_with("Prova"))
                newest = std::max(newest, entry.path().string());
        return newest;
    }
    Result dump() { return dump_data_in_json(books::Export::Lots::ours, DatedBy::day); }

    static std::vector<std::string> files_of(const BooksReceiver& receiver, const std::string& table)
    {
        std::vector<std::string> files = receiver.files;
        std::erase_if(files, [&](const std::string& file) { return !file.ends_with(table + ".json"); });
        return files;
    }

    Unattended desk;
};

}
