// What the company keeps of lists that are longer than a part of their text.
#include "norvo/upkeep/kept_lines.h"
#include "records/DBMG.h"
#include "tests/norvo/card_fixture.h"

#include <limits>

namespace norvo {

namespace {

class LongLists : public Cards {
protected:
    LongLists()
        : Cards("stockroom")
    {
    }

    // Starts from the highest place there can be and asks with the same sheet until none is found,
    // so it ends only because kept_sheet() moves the sheet on.
    static int kept_texts()
    {
        int texts = 0;
        for (WaitingCard sheet {.place = std::numeric_limits<std::int32_t>::max()};
             kept_sheet(DBMG::code, sheet).ok();)
            ++texts;
        return texts;
    }

    const KeptLines kept {*getnamedarchinfo(DBMG::code)};
};

TEST_F(LongLists, keep_each_line_once_when_a_short_one_follows)
{
    constexpr int lines = 5'000;
    const std::string text(1'000, 'x');
    // Numbers from 100000 all have six digits, so the keys sort as the lines do. Together the
    // lines have five million characters, which takes several texts.
    std::map<std::string, KeptLines::Taken> taken;
    for (int line = 0; line < lines; ++line)
        taken[std::to_string(100'000 + line)] = {line, text};
    ASSERT_GE(kept.keep(of_other_programs, {}, taken), 0);
    const int texts = kept_texts();
    EXPECT_GT(texts, 3);

    // The empty one must stay a known line with an empty text, not vanish.
    for (const std::string said : {"changed", "changed again", ""}) {
        ASSERT_GE(
            kept.keep(of_other_programs, kept.of_others(), {{"100007", {7, said}}, {"new", {8, said}}}), 0);
        const KnownList known = kept.of_others();
        // The 5000 and the new one: keeping a line again replaces it.
        EXPECT_EQ(known.lines.size(), lines + 1);
        EXPECT_EQ(known.lines.at("100007").text, said);
        EXPECT_EQ(known.lines.at("new").text, said);
        EXPECT_EQ(known.lines.at("100008").text, text);
        EXPECT_LE(kept_texts(), texts + 1) << "the former ones go";
    }
}

}

}
