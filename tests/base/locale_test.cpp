/*
 * Stores locale values under four-character codes; "vers" can be read but not set.
 */
#include "kt4/base/locale.h"

#include <gtest/gtest.h>

TEST(Locale, keeps_what_is_set_and_its_version)
{
    int value = 0;
    EXPECT_EQ(Kt2LocalSet(id("vers"), 7), bad_argument);
    EXPECT_TRUE(Kt2LocalGet(id("vers"), value).ok());
    EXPECT_EQ(value, 100);
    EXPECT_TRUE(Kt2LocalSet(id("pcl6"), 4).ok());
    EXPECT_EQ(class_decimals(6), 4);
    // Puts the starting values back, so the change does not reach other tests.
    Kt2LocalInit();
    EXPECT_EQ(class_decimals(6), 0);
    EXPECT_EQ(decimal_separator(), ',');
    EXPECT_EQ(Kt2LocalGet(id("none"), value), bad_argument);
}
