// The log of internal errors is printed and cleared; what comes meanwhile stays.
#include "norvo/upkeep/error_log_print.h"

#include "tests/norvo/card_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {

namespace {

// Notes errors and prints the log, with the answer to the question about clearing left to each
// test.
class ErrorLog : public Cards {
protected:
    ErrorLog()
        : Cards("emilia")
    {
    }

    static void note(std::string_view words)
    {
        EXPECT_GE(ZRTAdd_Internal_Err(id("FILE"), file_error::not_found, id("READ"), words), 0);
    }
    // The callback runs when the desk is asked whether to clear, so it can also do something at
    // that very moment. An empty text means that nothing was printed.
    static std::string print(const std::function<bool()>& clears)
    {
        Printed printed;
        printed.desk.agrees = [&](std::string_view) { return clears(); };
        print_ierr();
        if (const char* png = std::getenv("PICTURE"); png && !printed.pages.empty())
            printed.picture(png);
        return printed.text();
    }
};

}

// The first print keeps the log, the second clears it.
TEST_F(ErrorLog, keeps_an_error_that_came_while_it_was_printed)
{
    EXPECT_EQ(print([] { return true; }), "");
    note("Prima");
    note("Seconda");
    zrt_udp.archive_name = "Prova";
    const std::string both = print([] { return false; });
    EXPECT_NE(both.find("arch:FILE  err:       -43 - "), both.npos) << both;
    EXPECT_NE(both.find("Local OS Seconda"), both.npos) << both;
    EXPECT_NE(both.find("Archivio Prova\n"), both.npos) << both;
    const std::string again = print([] {
        // The third error comes after the pages were made but before the log is cleared. It must
        // be missing from this print and survive for the next.
        note("È la terza");
        return true;
    });
    EXPECT_NE(again.find("Prima"), again.npos) << again;
    EXPECT_EQ(again.find("È la terza"), again.npos) << again;
    const std::string left = print([] { return true; });
    EXPECT_EQ(left.find("Seconda"), left.npos) << left;
    EXPECT_NE(left.find("È la terza"), left.npos) << left;
    // The print before has cleared the last error, too.
    EXPECT_EQ(print([] { return true; }), "");
}

}
