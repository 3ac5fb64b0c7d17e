// A firm on 31 March 2026, five past two, whose partners read what it reports.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "tests/exchange/full_disk.h"
#include "tests/partners/damaged_files.h"
#include "tests/partners/distributor_reader.h"
#include "tests/partners/own_folder.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <filesystem>
#include <fstream>

namespace norvo {

using Texts = std::vector<std::string>;

// Prints break off on their first page.
struct BrokenPrinter {
    // Each page handed over is answered with -1, so a test can see what a report does when its
    // print fails.
    PrintRedirection redirection {
        [] { return printing::page_destination([](platform::Page&&) { return Result(-1); }); }};
};

class PartnerReports : public Sales {
protected:
    PartnerReports()
    {
        install_clock([] {
            return DateRecord {.year = 2026, .month = 3, .day = 31, .hour = 14, .minute = 5, .second = 9};
        });
        zrt_udp.company_file = scratch / "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
        // Starts with no agreed value at all, so a setting is missing until a test agrees it.
        agree("");
        set_company_open(true);
    }
    // The clock and the open company are set through free functions and not held by this object,
    // so they are undone here before the next test.
    ~PartnerReports() override
    {
        set_company_open(false);
        install_clock(nullptr);
    }

    static void agree(const std::string& values) { std::ofstream(firm_settings_file()) << values; }

    // Keeps the order of the records, so a test can compare a whole column with one list.
    static Texts all(const std::vector<DistributorRecord>& records, const std::string& field)
    {
        Texts texts;
        for (const DistributorRecord& record : records)
            texts.push_back(record[field]);
        return texts;
    }

    const Unattended nobody;
    // Set up before the constructor's body, whose agree() needs the folder in place.
    const OwnProgramFolder own_folder {scratch.folder};
    SentFile sent;
};

}
