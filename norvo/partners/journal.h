// What became of a partner's file, line by line. It is shown once the work is done and its last transaction
// is closed: the first line says how much was taken, the last where the file is now.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

class PartnerJournal {
public:
    explicit PartnerJournal(std::string title)
        : title(std::move(title))
    {
    }

    void add(std::string text, std::int32_t record = 0);  // of the file, from 1, where it is about one
    const std::vector<std::string>& lines() const { return all; }
    void show(std::string_view summary, std::string_view file) const;  // in the viewer

private:
    struct Stamp {
        std::int32_t record;
        Kt2DateTime at;
    };

    std::string title;
    std::vector<std::string> all;
    std::vector<Stamp> stamps;  // of each
};

}

void print_generic_prnt_line(norvo::PartnerJournal& journal, std::string_view text);
void print_kpz_error_line(
    norvo::PartnerJournal& journal, std::int32_t code, std::string_view text, std::int32_t record = 0);
