/*
 * Runs SQL on a SQLite connection and turns its failures into the program's own codes. A Statement
 * is prepared on a connection; each run binds its values from place 1 on and hands out a Run that
 * steps through the rows. When the Run ends it resets the statement, so one Statement serves many
 * runs, but one after the other. The Run doesn't own the statement, which must outlive it.
 */
#include "database/sqlite.h"

#include "database/client.h"
#include "database/passing_files.h"

#include <sqlite3.h>

namespace database {

// Before anybody opens a file, or puts another layer over the disk.
[[maybe_unused]] static const bool passing_files_prepared = keep_passing_files_in_memory();

void CloseConnection::operator()(sqlite3* connection) const
{
    sqlite3_close_v2(connection);
}

std::int32_t code_from_sqlite(int result)
{
    // Extended codes carry the primary one in their low byte: SQLITE_BUSY_SNAPSHOT is 517, or
    // 0x205, and 0x205 & 0xFF = 5 is SQLITE_BUSY.
    switch (result & 0xFF) {
    case SQLITE_OK:
        return 0;
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return file_error::open_for_writing;
    case SQLITE_NOMEM:
        return out_of_memory;
    case SQLITE_READONLY:
    case SQLITE_PERM:
        return file_error::write_protected;
    case SQLITE_FULL:
        return file_error::disk_full;
    case SQLITE_CANTOPEN:
        return file_error::not_found;
    case SQLITE_CORRUPT:
    case SQLITE_ERROR:  // a table that every archive has is missing
        return code::archive_damaged;
    case SQLITE_NOTADB:
        return code::not_an_archive;
    default:
        return file_error::input_output;
    }
}

void leave(sqlite3* connection)
{
    Kt2ExcLeave(code_from_sqlite(sqlite3_errcode(connection)), 0);
}

Connection connect(const std::string& path, int flags)
{
    sqlite3* raw = nullptr;
    const int result = sqlite3_open_v2(path.c_str(), &raw, flags | SQLITE_OPEN_NOMUTEX, nullptr);
    // Owned before the result is looked at, since SQLite usually hands out a connection even when
    // opening fails, and that one must be closed too.
    Connection connection(raw);
    if (const int reason = sqlite3_system_errno(raw); result == SQLITE_CANTOPEN && reason != 0)
        Kt2ExcLeave(code_from_errno(reason), 0);
    if (result != SQLITE_OK)
        Kt2ExcLeave(code_from_sqlite(result), 0);
    sqlite3_extended_result_codes(raw, 1);
    // A file from elsewhere may be made to do harm when it is read.
    sqlite3_db_config(raw, SQLITE_DBCONFIG_DEFENSIVE, 1, nullptr);
    sqlite3_db_config(raw, SQLITE_DBCONFIG_TRUSTED_SCHEMA, 0, nullptr);
    execute(raw, "PRAGMA cell_size_check = ON");
    return connection;
}

void execute(sqlite3* connection, const char* statements)
{
    if (sqlite3_exec(connection, statements, nullptr, nullptr, nullptr) != SQLITE_OK)
        leave(connection);
}

// No row and a stored 0 give the same answer.
std::int64_t ask_number(sqlite3* connection, const char* question)
{
    Statement statement(connection, question);
    Run run = statement.run();
    return run.next() ? run.number(0) : 0;
}

Run::~Run()
{
    sqlite3_reset(statement);
}

bool Run::next()
{
    const int result = sqlite3_step(statement);
    if (result == SQLITE_ROW)
        return true;
    if (result != SQLITE_DONE)
        leave(sqlite3_db_handle(statement));
    return false;
}

std::int64_t Run::number(int column) const
{
    return sqlite3_column_int64(statement, column);
}

// The view points into SQLite's memory and ends with the next step or reset; text() makes a copy
// that may be kept.
std::span<const std::byte> Run::bytes(int column) const
{
    const auto* data = static_cast<const std::byte*>(sqlite3_column_blob(statement, column));
    return {data, static_cast<std::size_t>(sqlite3_column_bytes(statement, column))};
}

std::string Run::text(int column) const
{
    const auto value = bytes(column);
    return {reinterpret_cast<const char*>(value.data()), value.size()};
}

Statement::Statement(sqlite3* connection, const char* text)
{
    if (sqlite3_prepare_v3(connection, text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
        leave(connection);
}

Statement::~Statement()
{
    sqlite3_finalize(statement);
}

void Statement::bind(int place, std::int64_t value)
{
    sqlite3_bind_int64(statement, place, value);
}

// Text is bound as a blob, and SQLite never holds a blob equal to a text value, so this matters
// for every comparison in a statement.
void Statement::bind(int place, std::string_view value)
{
    bind(place, std::as_bytes(std::span(value.data(), value.size())));
}

// An empty value is bound as such, never as nothing.
void Statement::bind(int place, std::span<const std::byte> value)
{
    // A null pointer would be bound as NULL, hence the "" for an empty value. SQLITE_STATIC makes
    // no copy: SQLite reads the caller's memory while the statement runs.
    sqlite3_bind_blob64(statement, place, value.empty() ? "" : static_cast<const void*>(value.data()),
        value.size(), SQLITE_STATIC);
}

}
