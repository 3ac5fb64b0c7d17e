// Copies that lie beside others.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/date.h"
#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <string>

namespace database {

// The backup of a damaged archive replaces no whole one.
inline constexpr std::int32_t copied_apart = 1;  // back_up_archive answers it then
std::string damaged_copy_of(const std::string& path);

// An archive made of a backup while the first one is still there: it gets an identity of its own with its
// next backup. Not the open one.
void forget_identity(const std::string& path);

// A copy in which a year can be looked at, while work goes on in the archive that it was made of. It says so
// wherever it is opened, and has an identity of its own. Not the open one.
void keep_a_year(const std::string& path);

// The same for all archives that were made of one by its copies, whatever their identities are by now. Of the
// open one; 0 while it has no identity either.
std::int64_t origin_of_open_archive();
// Of another one too. Not where that one keeps a year.
bool has_origin_of_open_archive(const std::string& path);

// Gone or damaged. Where somebody works it isn't.
bool is_lost(const std::string& path);

// It goes on in the place of an archive of its origin, which had all up to that moment: what was written
// there since is asked for where it was sent to (exchanged_cards.h). Not the open one.
Result note_taken_back(const std::string& path, const Kt2DateTime& copied);
// What waits then with the status of each company.
std::string request_since(std::uint64_t copied);

// By its companies together.
struct ExchangedCards {
    std::uint32_t archives = 0;  // SYST::exported_archives
    bool new_cards = false;      // SYST::exports_new_cards
};
ExchangedCards exchanged_by_archive(const std::string& path);

// Hears each record that has the value, in whichever of its companies. Not of the open archive. The code is
// one of those that every company has for itself.
Result each_record_of(const std::string& path, Code archive, int key, std::span<const std::byte> value,
    const std::function<void(std::int32_t company, std::span<const std::byte> record)>& visit);

}
