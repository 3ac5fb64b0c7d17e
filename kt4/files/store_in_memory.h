// Resource stores that aren't files of their own.
#pragma once

#include "kt4/files/store.h"

// One that was read from somewhere else, such as a container. It can't be changed.
Result open_store(SRResFile& file, std::span<const std::byte> content, int flags);

// The program's own, which nobody writes while it runs: of a large one only what is looked at is read. It
// can't be changed.
Result open_own_store(SRResFile& file, const std::string& path);
