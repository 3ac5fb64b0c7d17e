// Backups as files: the archive packed to a fraction of its size, behind a head that says what it is.
//
// Those of earlier installations are read too: the same head without our seal, or none at all.
#pragma once

#include "kt4/base/code.h"
#include "kt4/files/file.h"

#include <optional>
#include <string>

namespace norvo {

inline constexpr const char* backup_ending = ".sqzz";
inline const std::string backup_folder_mark = "BackUp ";  // then the archive's name

// Where the copies of an archive lie, one for each day of the week. Archives of one name keep them apart: the
// second one has "BackUp EMILIA (2)".
FileSpec backup_folder(const FileSpec& below, const std::string& archive, std::int64_t identity);

// The copy of today's day of the week, which takes the place of last week's.
FileSpec todays_copy(const FileSpec& folder, const std::string& archive);

struct BackupHeader {
    Code kind = 0;     // 'BKUP'; the rest holds only then
    std::string name;  // of the saved file, without folder; UTF-8
    FAFileInfo about;  // its dates, type and creator

    // What we note beside it, so that nothing is taken for a whole archive that isn't one.
    struct Seal {
        std::uint32_t check = 0;    // CRC-32 of the saved file
        std::uint32_t length = 0;   // its low half
        std::int64_t identity = 0;  // of the archive, wherever it lies and whatever its name is
    };
    std::optional<Seal> seal;
};

// Why a backup can't be read or given back.
namespace backup_error {
inline constexpr std::int32_t destination = -2;  // can't be made there, or is open as an archive
inline constexpr std::int32_t source = -3;       // can't be opened
inline constexpr std::int32_t damaged = -4;      // or cut off
inline constexpr std::int32_t writing = -5;      // as on a full disk
inline constexpr std::int32_t closing = -7;      // the last of it didn't reach the disk
inline constexpr std::int32_t short_head = -8;
}
std::string backup_error_text(std::int32_t code);  // empty for other codes

// A second name for a file, which stays when another one takes the place of the first. Takes no room where
// the disk knows such names.
Result keep_under_another_name(const FileSpec& file, const FileSpec& kept);

// Packs a file that nobody writes; `name` is what it will be called again. The backup that was there stays
// until the new one is whole.
Result write_backup(const FileSpec& source, const FileSpec& destination, const std::string& name,
    std::int64_t identity, const CopyProgress& progress = {});

// A file that doesn't begin as a backup is no error: it may hold packed data alone.
Result read_backup_header(const FileSpec& file, BackupHeader& header);

// Makes the saved file again. It appears under its name when it is whole and safe on the disk; until then,
// and after a failure or a stop by the caller, the file of that name stays. It never replaces an open
// archive. The type is for the desktop, where the head names none. `replaced` is where the file that was
// there stays; without it that one goes.
Result restore_one_backupfile(const FileSpec& source, const FileSpec& destination, Code type,
    const BackupHeader& header, const CopyProgress& progress = {}, const FileSpec& replaced = {});

// The last part of a name that came with a file; `otherwise` for one that can't be used.
std::string plain_file_name(const std::string& name, const std::string& otherwise);

}
