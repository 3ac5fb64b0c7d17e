// Archives taken apart into record files, one for each table, and archives made of such files again: those of
// earlier installations, and what can still be read of a damaged one.
//
// A record keeps its number, and so does all that refers to it.
#pragma once

#include "kt4/volumes/storage.h"

#include <string>
#include <vector>

namespace database {

// What didn't come along, or only in part.
enum class Lost {
    all,
    stock_and_balances,
    all_but_new,       // it is now as a new company has it
    perhaps_the_last,  // of a table's records: nobody knows how many there were
    some               // of a table's records, which nothing names any more
};
struct LeftBehind {
    Code archive = 0;          // or one of `beside`
    std::int32_t company = 0;  // 0 = shared by all
    std::int32_t record = 0;   // its number; 0 = the table
    std::int32_t reason = 0;
    Lost lost = Lost::all;
    std::vector<std::byte> beginning = {};  // of a record that was read, but not taken
    std::string code = {};                  // the card's own, where its keys still tell it
};
namespace beside {  // what lies beside the records of our archives
inline constexpr Code area = id("AREA");
inline constexpr Code password = id("PASS");
inline constexpr Code setting = id("SETT");
inline constexpr Code leaving = id("ARLE");  // cards that wait until they leave for another installation
inline constexpr Code arrived = id("ARRI");  // the marks of those that have come from one
}
struct Move {
    CopyProgress progress;  // stopped by it, the answer is code::cancelled
    std::vector<LeftBehind> left;
    std::string preset;  // an archive as a new company has it, for what none opens without
};

// "DShopl.vdic", "hopl", "hopl.TBAI", "hopl001.DBPN" …, in a folder that is there. The archive, of today or
// in a container, is closed; one that is damaged gives all but the records named in `left`.
Result take_apart(const std::string& archive, const std::string& folder, Move& move);

// Whether such files lie there: in a folder or in a container.
bool holds_record_files(const std::string& path);

// Makes a container of a folder's record files, or another folder, with all their indexes. `path` isn't there
// yet.
Result put_together(const std::string& folder, const std::string& path, VolumeKind kind, Move& move);

// Makes an archive of them, with the passwords only where we wrote the files. It takes its place when it is
// whole and sound.
Result make_archive(const std::string& volume, const std::string& archive, Move& move);
inline constexpr std::int32_t without_passwords = 1;  // make_archive answers it when they were left

}
