/*
 * Checks a ring of short notes kept in memory: what it takes, how it looks once written to a file,
 * and whether it holds up under several threads. Each test sets up the ring, writes notes and
 * compares them with what dump() reads back from a scratch file. The ring belongs to the process
 * and not to the fixture, so the destructor removes it after each test.
 */
#include "kt4/files/trace_log.h"

#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <thread>

class TraceLog : public testing::Test {
protected:
    ~TraceLog() override { Kt4MemLogDestroy(); }

    std::string dump(TraceForm form = TraceForm::text)
    {
        std::vector<std::byte> content;
        EXPECT_EQ(Kt4MemLogWriteToFile(scratch / "log.txt", form), 0);
        EXPECT_GE(read_file(scratch / "log.txt", content), 0);
        return {reinterpret_cast<const char*>(content.data()), content.size()};
    }

    Scratch scratch;
};

TEST_F(TraceLog, holds_the_last_notes)
{
    EXPECT_EQ(Kt4MemLogInit(100, 0), 0);
    EXPECT_EQ(Kt4MemLogText("no ring"), nullptr);
    ASSERT_EQ(Kt4MemLogInit(64, trace::lines), 0);
    EXPECT_NE(Kt4MemLogText("abc"), nullptr);
    // The note's 6 bytes, the end mark A5 and 57 unused bytes make up the 64 of the ring.
    EXPECT_EQ(dump(), "<abc>\n\xA5" + std::string(57, '.'));
    EXPECT_EQ(dump(TraceForm::listing).substr(0, 70),
        "  00000000  613C 6362 0A3E 00A5 0000 0000 0000 0000  <abc>.\xA5.........\n");
    Kt4MemLogSetMask(0);
    Kt4MemLog(trace::errors, id("FORM"), {1});
    Kt4MemLogSetMask(1 << trace::errors);
    Kt4MemLog(trace::commands, id("FORM"), {1});
    Kt4MemLog(trace::errors, id("FORM"), {-1, 10});
    Kt4MemLogPrintf("%d", 123456789);
    // 6 bytes, then 37, then 12
    EXPECT_EQ(dump(), "<abc>\n<[00000001]FORM ffffffff 0000000a  >\n<123456789>\n\xA5" + std::string(8, '.'));
    Kt4MemLogText("0123456789");
    // The 13 new bytes start at 55: nine fit, the last four wrap to the front, and the mark lands
    // on the '>' of the oldest note.
    EXPECT_EQ(dump().substr(0, 8), "89>\n\xA5\n<[");
    EXPECT_EQ(Kt4MemLogDisable(), -1);
    EXPECT_EQ(Kt4MemLogText("x"), nullptr);
    EXPECT_EQ(Kt4MemLogEnable(), 0);
}

TEST_F(TraceLog, takes_notes_of_several_threads)
{
    // 1200 notes of 37 bytes take 44400 of the 65536, so none can have been overwritten.
    ASSERT_EQ(Kt4MemLogInit(1 << 16, trace::lines), 0);
    Kt4MemLogSetMask(trace::all);
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 4; ++thread)
        threads.emplace_back([thread] {
            for (int i = 0; i < 300; ++i)
                Kt4MemLog(trace::requests, id("NOTE"), {thread, i});
        });
    for (std::thread& thread : threads)
        thread.join();
    const std::string notes = dump();
    for (int thread = 0; thread < 4; ++thread)
        for (int i = 0; i < 300; ++i)
            EXPECT_NE(notes.find(formatted("<[00000001]NOTE %08x %08x  >\n", thread, i)), notes.npos);
}
