/*
 * Runs a procedure that gives up control while it waits and goes on from a remembered place at the
 * next call. The question and the answer share one line, so the test overwrites it between calls.
 */
#include "kt4/base/resume_point.h"

#include <gtest/gtest.h>

#include <string>

namespace {

struct Till {
    ResumePoint point;
    std::string line;  // to the device and from it
    int receipts = 0;
};

void poll(Till& till)
{
    switch (till.point.resume()) {
    case ResumePoint::start:
        till.line = "receipt?";
        return till.point.wait_at(1);
    case 1:
        // Any other answer waits at the same place without asking again.
        if (till.line != "yes")
            return till.point.wait_at(1);
        ++till.receipts;
        // The next call begins with the question once more.
        return till.point.start_over();
    }
}

}

TEST(ResumePoint, a_procedure_goes_on_where_it_waited)
{
    Till till;
    EXPECT_EQ(till.point.state(), ResumePoint::State::fresh);
    poll(till);
    EXPECT_EQ(till.line, "receipt?");
    till.line = "busy";
    poll(till);
    EXPECT_EQ(till.line, "busy");
    EXPECT_EQ(till.point.state(), ResumePoint::State::waits);
    till.line = "yes";
    poll(till);
    EXPECT_EQ(till.receipts, 1);
    poll(till);
    EXPECT_EQ(till.line, "receipt?");
}
