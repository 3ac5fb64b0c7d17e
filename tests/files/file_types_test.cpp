/*
 * Checks that type codes and file extensions lead to each other, whatever the case of the letters
 * in the file name.
 */
#include "kt4/files/file_types.h"

#include <gtest/gtest.h>

TEST(FileTypes, belong_to_extensions)
{
    const struct {
        Code type;
        const char* extension;
        const char* name;
    } cases[] = {
        {id("TEXT"), "txt", "Estratto.TXT"},
        {id("PDIC"), "PDIC", "Plindex.pdic"},
        {id("TX  "), "TX", "a.tx"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(extension_of_type(c.type), c.extension);
        EXPECT_EQ(type_from_name(c.name), c.type) << c.name;
    }
    // Without a dot there is no extension, which gives 0.
    EXPECT_EQ(type_from_name("LEGGIMI"), 0u);
}
