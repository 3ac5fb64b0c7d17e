// Journal entries for the SAP system of a firm's head office.
#pragma once

#include "database/entry_facts.h"
#include "norvo/cards/card_record.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>

namespace norvo::sap {

// The head office's chart of accounts, by ours: the pairs of "corrispondenza_pdc.txt", beside the company's
// archive.
class PartnerAccounts {
public:
    // Reads the file unless it is as it was the last time. One that can't be read is reported, and gives
    // none.
    void vkm_open_corrispondenza_pdc();
    std::optional<std::string> vkm_get_corrispondenza_pdc(const std::string& account) const;  // theirs

private:
    std::map<std::string, std::string> accounts;
    std::string path;
    std::optional<std::filesystem::file_time_type> changed;
};

}

std::string vkm_fill_codice_iva(std::string_view vat_code);  // ours, as the head office calls it

// Adds an entry to a file. `document` is the sales document that it is being made of; empty for one that lies
// in the archive, whose document is looked up. What EXCHANGE.CNF lacks refuses it, and is reported by name.
Result vkm_scrivi_primanota(norvo::Card& entry, ConstBytes document, std::string& file);
Result vkm_scrivi_primanota(const database::StoredEntry& entry, ConstBytes document, std::string& file);
