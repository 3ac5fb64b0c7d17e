// An archive whose disk gives out in the middle of some work.
#pragma once

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <cstdlib>
#include <functional>
#include <string>

// Counts what the archive that is opened next writes, and refuses one write.
class FailingWrite {
public:
    // SQLite calls opened() for each connection that is opened from now on, so this object has to
    // exist before the archive is opened.
    FailingWrite() { sqlite3_auto_extension(reinterpret_cast<void (*)()>(opened)); }
    ~FailingWrite()
    {
        sqlite3_reset_auto_extension();
        before_write = {};
    }

    static void refuse_write(int nth)
    {
        // The triggers are temporary: they belong to this connection and leave the file as it was.
        // They ask is_refused() once for each row about to be inserted or updated, so deletions do
        // not count.
        for (const std::string table : {"record", "area"})
            for (const std::string event : {"INSERT", "UPDATE"}) {
                const std::string trigger = "CREATE TEMP TRIGGER IF NOT EXISTS " + table + event + " BEFORE "
                    + event + " ON " + table + " WHEN is_refused() BEGIN SELECT RAISE(ABORT, 'refused'); END";
                ASSERT_EQ(sqlite3_exec(connection, trigger.c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
            }
        // With nth 3 the third row from here on fails. With 0 none does, since is_refused() raises
        // writes to 1 before it compares.
        writes = 0;
        refused = nth;
    }

    static void execute(const std::string& statement)
    {
        ASSERT_EQ(sqlite3_exec(connection, statement.c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
    }

    static int count(const char* question)
    {
        // Stays -1 when the question fails or gives no row.
        int found = -1;
        sqlite3_exec(
            connection, question,
            [](void* to, int, char** values, char**) {
                // The 0 after the comma tells SQLite to go on with the next row.
                return *static_cast<int*>(to) = std::atoi(values[0]), 0;
            },
            &found, nullptr);
        return found;
    }

    static inline int writes = 0;
    static inline std::function<void(int nth)> before_write;  // once refuse_write() was called

private:
    static int opened(sqlite3* database, char**, const void*)
    {
        connection = database;
        return sqlite3_create_function(
            database, "is_refused", 0, SQLITE_UTF8, nullptr,
            [](sqlite3_context* call, int, sqlite3_value**) {
                ++writes;
                if (before_write)
                    before_write(writes);
                sqlite3_result_int(call, writes == refused);
            },
            nullptr, nullptr);
    }

    static inline sqlite3* connection = nullptr;
    static inline int refused = 0;
};
