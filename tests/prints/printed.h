// Runs reports without windows, and reads their pages.
//
//   Printed printed;
//   list_assets(wanted);
//   EXPECT_TRUE(printed.has_line({"Furgone", "12.000,00"})) << printed.text();
#pragma once

#include "kt4/printing/destinations.h"
#include "norvo/prints/job.h"
#include "norvo/prints/print_session.h"
#include "norvo/prints/print_window.h"
#include "rules/settings.h"

#include <algorithm>

namespace norvo {

// While one lives it takes the pages of all prints.
class Printed {
public:
    // As a destination; only paper makes a print definitive.
    explicit Printed(int counts_as = destination::screen)
    {
        redirection.counts_as = counts_as;
        xx_do_local_set(rules::settings());  // the decimals, also where no company was opened
    }

    // The texts that stand in one line, from the left, with two blanks between them. Pages count from 1.
    std::vector<std::string> lines(std::size_t page) const { return printing::lines_of(pages.at(page - 1)); }
    std::vector<std::string> lines() const
    {
        std::vector<std::string> all;
        for (std::size_t page = 1; page <= pages.size(); ++page)
            std::ranges::copy(lines(page), std::back_inserter(all));
        return all;
    }
    std::string text() const
    {
        std::string all;
        for (const std::string& line : lines())
            all += line + '\n';
        return all;
    }

    // How many lines have these whole texts, in this order, with or without others between them.
    std::ptrdiff_t count(const std::vector<std::string>& texts) const
    {
        return std::ranges::count_if(
            lines(), [&](const std::string& line) { return printing::line_has(line, texts); });
    }
    bool has_line(const std::vector<std::string>& texts) const { return count(texts) > 0; }

    bool picture(const std::string& png, std::size_t page = 1) const
    {
        return platform::save_page_picture(pages.at(page - 1), png);
    }

    std::vector<platform::Page> pages;
    Unattended desk;  // has what the prints said

private:
    PrintRedirection redirection {[this] {
        return printing::page_destination([this](platform::Page&& page) -> Result {
            pages.push_back(std::move(page));
            return 0;
        });
    }};
};

}
