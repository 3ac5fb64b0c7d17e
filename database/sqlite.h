// SQLite as the archive uses it: one connection, statements prepared once, every failure thrown as a
// LeaveException with the code that callers know.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace database {

struct CloseConnection {
    void operator()(sqlite3* connection) const;
};
using Connection = std::unique_ptr<sqlite3, CloseConnection>;

Connection connect(const std::string& path, int flags);
void execute(sqlite3* connection, const char* statements);
std::int64_t ask_number(sqlite3* connection, const char* question);
std::int32_t code_from_sqlite(int result);
[[noreturn]] void leave(sqlite3* connection);

// One run of a statement; its values stay readable until the next row or the end of the scope.
class Run {
public:
    explicit Run(sqlite3_stmt* statement)
        : statement(statement)
    {
    }
    ~Run();
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;

    bool next();
    std::int64_t number(int column) const;
    std::span<const std::byte> bytes(int column) const;
    std::string text(int column) const;

private:
    sqlite3_stmt* statement;
};

class Statement {
public:
    Statement(sqlite3* connection, const char* text);
    ~Statement();
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    // The values must outlive the run.
    template <class... Values> Run run(const Values&... values)
    {
        int place = 0;
        (bind(++place, values), ...);
        return Run(statement);
    }
    template <class... Values> void operator()(const Values&... values) { run(values...).next(); }

private:
    void bind(int place, std::int64_t value);
    void bind(int place, std::int32_t value) { bind(place, std::int64_t {value}); }
    void bind(int place, std::string_view value);
    void bind(int place, const std::string& value) { bind(place, std::string_view(value)); }
    void bind(int place, std::span<const std::byte> value);

    sqlite3_stmt* statement = nullptr;
};

}
