// An archive whose disk gives out in the middle of some work.
#pragma once

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <string>

// Counts what the archive that is opened next writes, and refuses one write.
class FailingWrite {
public:
    FailingWrite() { sqlite3_auto_extension(reinterpret_cast<void (*)()>(opened)); }
    ~FailingWrite() { sqlite3_reset_auto_extension(); }

    static void refuse_write(int nth)
    {
        for (const std::string table : {"record", "area"})
            for (const std::string event : {"INSERT", "UPDATE"}) {
                const std::string trigger = "CREATE TEMP TRIGGER IF NOT EXISTS " + table + event + " BEFORE "
                    + event + " ON " + table + " WHEN is_refused() BEGIN SELECT RAISE(ABORT, 'refused'); END";
                ASSERT_EQ(sqlite3_exec(connection, trigger.c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
            }
        writes = 0;
        refused = nth;
    }

    static inline int writes = 0;

private:
    static int opened(sqlite3* database, char**, const void*)
    {
        connection = database;
        return sqlite3_create_function(
            database, "is_refused", 0, SQLITE_UTF8, nullptr,
            [](sqlite3_context* call, int, sqlite3_value**) {
                sqlite3_result_int(call, ++writes == refused);
            },
            nullptr, nullptr);
    }

    static inline sqlite3* connection = nullptr;
    static inline int refused = 0;
};
