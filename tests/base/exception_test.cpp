/*
 * Checks frames that run work and hand a leave to a handler. The handler may start the work again
 * with Kt2ExcRetry or pass the error to the outer frame with Kt2ExcPropagate; code and ID travel
 * with it.
 */
#include "kt4/base/error.h"

#include <gtest/gtest.h>

TEST(Exception, work_that_is_left_is_handled_and_may_begin_anew)
{
    int handled = 0;
    Kt2Exc frame(7);
    const auto work = [&] {
        EXPECT_FALSE(Kt2ExcActive());
        EXPECT_EQ(kt2_exc_env().state, frame.tries > 1);
        // Tries 1 and 2 leave with their number as ID and the third ends, so the handler runs
        // twice.
        if (frame.tries < 3)
            Kt2ExcLeave(-2, frame.tries);
    };
    frame.run(work, [&] {
        EXPECT_TRUE(Kt2ExcActive());
        EXPECT_EQ(Kt2ExcCode(), -2);
        EXPECT_EQ(Kt2ExcID(), ++handled);
        Kt2ExcRetry(frame);
    });
    EXPECT_EQ(frame.tries, 3);
    EXPECT_EQ(handled, 2);
}

TEST(Exception, an_inner_frame_hands_on_what_it_does_not_handle)
{
    std::string seen;
    {
        Kt2Exc outer(1);
        const auto work = [&] {
            Kt2Exc inner(2);
            inner.run([] { Kt2ExcLeave(-43, 5); }, [&] { Kt2ExcPropagate(inner); });
            seen += "never";
        };
        outer.run(work, [&] {
            EXPECT_EQ(Kt2ExcCode(), -43);
            EXPECT_EQ(Kt2ExcID(), 5);
            EXPECT_EQ(Kt2ExcProc(), 2);
            seen += "outer";
        });
    }
    EXPECT_EQ(seen, "outer");
    EXPECT_FALSE(Kt2ExcActive());
    EXPECT_EQ(Kt2ExcCode(), 0);

    Kt2Exc deaf(3);
    // An empty handler does not stop a fatal exit.
    EXPECT_THROW(deaf.run([] { Kt2FatalExit(-1, 0); }, [] {}), FatalExit);
}
