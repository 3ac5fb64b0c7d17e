// What the program writes into an archive, noted so that bare SQLite can write the same.
#pragma once

#include "database/sqlite.h"

#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <vector>

namespace bench {

// Of one commit: the last state of each row, by its table and its key.
using Writes = std::map<std::tuple<std::string, std::int64_t, std::string, std::int64_t>, std::string>;

// Opens the firm for the work.
std::vector<Writes> writes_of(const std::string& archive, const std::function<void()>& work);

// An archive as the program holds it, to itself and open for good, for statements written by hand.
database::Connection bare_connection(const std::string& archive);
void write_bare(sqlite3* connection, const std::vector<Writes>& commits);

}
