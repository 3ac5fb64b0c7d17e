/*
 * Checks which archives the companies share and which they keep apart, then the list of archives
 * to open that follows from it.
 */
#include "norvo/session/sharing.h"

#include <gtest/gtest.h>

using namespace norvo;

TEST(Sharing, follows_the_settings_of_the_companies)
{
    // The same archive can be common and separate: DBCF is separate at setting 1 but not at 6.
    const struct {
        Code archive;
        int separated;
        bool common;
        bool separate;
    } cases[] = {
        {id("TBUT"), 7, true, false},
        {id("DBCF"), 6, true, false},
        {id("DBCF"), 1, true, true},
        {id("DBSK"), 2, true, true},
        {id("DBMG"), 3, true, false},
        {id("DBMG"), 4, true, true},
        {id("DBPN"), 0, false, true},
        {id("TBMA"), 0, false, true},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(xx_is_common_db(c.archive), c.common) << code_text(c.archive);
        EXPECT_EQ(xx_is_separate_db(c.archive, c.separated), c.separate) << code_text(c.archive);
    }
    // The calls append to one list. With -1 and 2, TBTD gets the companies 0 and 1; with 2 and 5
    // just company 2. TBUT stays at -1, and DBMP adds nothing.
    std::vector<ArchiveSpec> specs;
    EXPECT_EQ(add_dbspecs2dh(specs, id("TBUT"), -1, 5), 1);
    EXPECT_EQ(add_dbspecs2dh(specs, id("TBTD"), -1, 2), 2);
    EXPECT_EQ(add_dbspecs2dh(specs, id("TBTD"), 2, 5), 1);
    EXPECT_EQ(add_dbspecs2dh(specs, id("DBMP"), -1, 5), 0);
    const std::vector<ArchiveSpec> expected
        = {{id("TBUT"), -1}, {id("TBTD"), 0}, {id("TBTD"), 1}, {id("TBTD"), 2}};
    EXPECT_EQ(specs, expected);
    EXPECT_EQ(add_azie_tble_specs(specs, -1, 3), 18);
}
