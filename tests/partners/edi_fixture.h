// A firm and a customer who read each other's files.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/session/firm_settings.h"
#include "tests/partners/damaged_files.h"
#include "tests/partners/edi_reader.h"
#include "tests/partners/own_folder.h"
#include "tests/sales/sales_fixture.h"

#include <fstream>

namespace norvo {

using Texts = std::vector<std::string>;

// Ends with a line break, so that tests can append settings of their own. FT and NC are named here
// as documents that travel with the goods; tests that want otherwise leave this text out.
inline constexpr std::string_view agreed_values = "edi.mittente = 8012345000017\n"
                                                  "edi.accompagnatorie = FT, NC\n"
                                                  "edi.capitale = 10.000,00\n"
                                                  "edi.rea = RE-123456\n";

class EdiPartners : public Sales {
protected:
    EdiPartners()
    {
        zrt_udp.company_file = scratch / "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
        agree(std::string(agreed_values));
        // An invoice row whose article has no barcode is refused, so the articles sold in the
        // tests get one.
        for (const auto& [article, barcode] : {std::pair("MAC", "8001234500011"),
                 std::pair("TAZ", "8001234500028"), std::pair("ZUC", "8001234500035")})
            change(DBMG::by_code(article), [&](auto& card) { card.set(DBMG::barcode, barcode); });
        change(DBCF::by_code(bar), [](auto& card) {
            card.set(DBCF::CFRI, "8098765000013").set(DBCF::CFR3, "8098765000020").set(DBCF::CFuu, "UF7K2Q");
            card.set(DBCF::CFin, "Via Emilia 12").set(DBCF::CFcp, "42121").set(DBCF::CFlo, "Reggio Emilia");
        });
    }
    // Replaces the whole file. The stream is a temporary that closes at the end of the statement,
    // so the values are on disk before the next export reads them.
    static void agree(const std::string& values) { std::ofstream(firm_settings_file()) << values; }

    // Keeps file order and duplicates. The result is empty when no record has the tag, so front()
    // needs a record that is sure to be there.
    static Texts all(const std::vector<EdiRecord>& records, std::string_view tag, std::string_view field)
    {
        Texts texts;
        for (const EdiRecord& record : records)
            if (record.tag == tag)
                texts.push_back(record[field]);
        return texts;
    }
    static Texts tags(const std::vector<EdiRecord>& records)
    {
        Texts texts;
        for (const EdiRecord& record : records)
            texts.push_back(record.tag);
        return texts;
    }

    // Members are built before the constructor's body runs, so this folder is in place before
    // settings and cards are written.
    const OwnProgramFolder own_folder {scratch.folder};
    SentFile sent;
};

}
