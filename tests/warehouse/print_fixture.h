// The stockroom with a month of movements, and panels that run without their windows.
#pragma once

#include "tests/prints/printed.h"
#include "tests/warehouse/stock_fixture.h"

#include <optional>

namespace norvo {

// Tests post movements, run a panel through print() and look for lines with has(). The print is
// kept in the fixture, so has() may be called only after a print has been made; before that the
// optional is empty.
class WarehousePrints : public Stockroom {
protected:
    static void add_article(std::string_view code, std::string_view category = {})
    {
        add(new_article(code).set(DBMG::category, category));
    }
    static void post(std::string_view causal, int on, const std::vector<Line>& lines)
    {
        written(movement(causal, on, lines));
    }
    // The places are "warehouse/deposit".
    static void post(std::string_view causal, int on, const std::vector<Line>& lines, std::string_view from,
        std::string_view to)
    {
        // Each place needs two characters, a separator and then the deposit: "02/01" gives "02"
        // and "01". substr throws on a text shorter than three characters.
        StockMovement made = movement(causal, on, lines);
        made.head.set(DBMV::from_warehouse, from.substr(0, 2)).set(DBMV::from_deposit, from.substr(3));
        made.head.set(DBMV::to_warehouse, to.substr(0, 2)).set(DBMV::to_deposit, to.substr(3));
        written(made);
    }

    // Eight movements, which leave 4 MAC, 43 TAZ and 60 ZUC. Many tests rest on these sums and
    // days, so a change here changes what they expect.
    static void post_a_month()
    {
        add_article("MAC", "AT");
        add_article("TAZ", "AT");
        add_article("ZUC");
        post("INIZ", 2, {{"MAC", 6, 80}, {"TAZ", 40, 9}, {"ZUC", 20, 14}});
        post("ACQ", 5, {{"TAZ", 60, 10}, {"ZUC", 80, 15}});
        post("VEN", 10, {{"TAZ", 30, 20}, {"ZUC", 30, 26}});
        post("VEN", 12, {{"MAC", 4, 162}, {"TAZ", 12, 19}, {"ZUC", 10, 24}});
        post("RESC", 17, {{"MAC", 1, Dec(16245, 2)}});
        post("VEN", 19, {{"MAC", 3, 190}});
        post("VEN", 23, {{"TAZ", 15, 20}});
        post("ACQ", 24, {{"MAC", 4, 90}});
    }

    static void make_final(int up_to)
    {
        change_settings([up_to](auto status) { status.set(SYST::movements_final_to, day(up_to)); });
    }

    // Only the newest print is kept.
    template <class Class> void print(const typename Class::Options& wanted, int to = destination::screen)
    {
        // The new print must be in place before the panel runs; the former one is destroyed here.
        printed.emplace(to);
        EXPECT_GE(Class().run(wanted), 0);
    }
    testing::AssertionResult has(const std::vector<std::string>& texts) const
    {
        // The whole print goes along as the message, so a failure shows what was there instead.
        return testing::AssertionResult(printed->has_line(texts)) << printed->text();
    }

    std::optional<Printed> printed;
};

}
