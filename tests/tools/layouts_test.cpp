/*
 * Writes one small layout over and over, each time with a second band that breaks a different
 * rule, and expects the build to answer with a single refusal that holds the given words.
 */
#include "tests/tools/scratch_sources.h"

#include <gtest/gtest.h>

TEST(Compiler, refuses_a_layout_that_does_not_fit_or_names_what_is_not_there)
{
    const struct {
        const char* band;
        const char* refusal;
    } cases[] = {
        {"{columns: [amount, name, name, name, name, name]}", ":6: this line is"},
        {"{line: [Totale]}", "words to print stand in quotes"},
        {"{under: RIGA, line: [amount, name]}", "in the order of the columns"},
        {"{blocks: [{y: 0, line: [name]}, {y: 4, line: [amount]}]}", "lies over"},
        {"{x: 400, width: 200, line: [name]}", "passes the right edge"},
        {"{height: 800}", "too high for the page"},
    };
    ScratchSources sources;
    for (const auto& c : cases) {
        // The band under test lands on the sixth line of the source, which is the ":6:" that the
        // first case looks for. A line added above it shifts that number.
        sources.write("layouts/ZZZZ.yaml",
            std::string("layout: ZZZZ\ntitle: Prova\nfields: {name: text 40, amount: pair}\nbands:\n"
                        "  RIGA: {columns: [name, amount]}\n  RIG2: ")
                + c.band);
        const auto refusals = sources.build();
        ASSERT_EQ(refusals.size(), 1u) << c.band;
        EXPECT_NE(refusals[0].find(c.refusal), std::string::npos) << refusals[0];
    }
}
