// What the window of a discount class does with a setting that no story can reach.
#include "database/records.h"
#include "norvo/cards/opening.h"
#include "norvo/session/program_options.h"
#include "norvo/session/status.h"
#include "records/DBCS.h"
#include "records/DBMG.h"
#include "records/DBRL.h"
#include "tests/norvo/desk_fixture.h"

namespace norvo {

using platform::Key;
using platform::modifier::command;

// Works the window by keystrokes on a desk of its own. It changes conf_pgm, which outlives the
// test, so the destructor has to put it back.
class PriceWindows : public Desk {
protected:
    PriceWindows()
        : Desk("counter")
    {
        EXPECT_GE(read_status(), 0);
    }
    ~PriceWindows() override { conf_pgm = configured_before; }

    // Copied before the test's body switches any option on.
    const decltype(conf_pgm) configured_before = conf_pgm;
};

TEST_F(PriceWindows, a_class_row_takes_the_alternative_that_is_chosen)
{
    turn(program_option::offers_alternatives, true);
    auto cups = find_record(DBMG::by_code("TAZ"));
    // "MAC" is now both the code of one article and the alternative code of TAZ.
    cups.set(DBMG::alternative_code, "MAC");
    ASSERT_GE(store_record(cups), 0);
    ASSERT_TRUE(open_and_stack_arch(archive(DBCS::code)));
    // Typing MAC therefore offers a choice, and the arrow down moves on to TAZ.
    play({type("N", command), type("C00002"), key(Key::enter), type("MAC"), key(Key::enter), key(Key::down),
        key(Key::enter), type("5"), key(Key::enter), type("S", command)});

    const auto row = find_record(DBRL::by_head(1));
    EXPECT_EQ(row[DBRL::RLar] + " " + row[DBRL::RLsc], "TAZ 5");
}

}
