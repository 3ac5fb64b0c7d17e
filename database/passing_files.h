// The files without a name in which SQLite remembers what it may have to take back: they lie in memory, so
// that a save needs no other disk than its archive's. SQLite can keep them there itself, but then the end of
// each write walks through all that a long transaction around it has changed.
#pragma once

namespace database {

// For all connections that are opened from then on, with `temp_store = FILE`.
bool keep_passing_files_in_memory();

}
