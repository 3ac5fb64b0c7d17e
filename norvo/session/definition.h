// What never changes about an archive's windows: generated from data/archives, one entry for each archive.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/field.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace norvo {

namespace archive_flag {
inline constexpr std::uint32_t form1 = 0x4;  // forms 'FM01' to 'FM04' are present
inline constexpr std::uint32_t form2 = 0x8;
inline constexpr std::uint32_t form3 = 0x10;
inline constexpr std::uint32_t form4 = 0x20;
inline constexpr std::uint32_t rows = 0x100;
inline constexpr std::uint32_t table = 0x400;  // the plain list window of tables
}

struct ArchiveDef {
    Code code = 0;
    std::string_view name;  // "Clienti e fornitori"
    std::uint16_t list_member = 0;
    std::uint16_t card_member = 0;
    std::uint16_t list_window = 0;  // 'WCDA'
    std::uint16_t card_window = 0;
    std::uint16_t sort_menu = 0;
    Code copy_list = 0;
    Code rows = 0;  // the archive of its detail rows
    std::uint32_t flags = archive_flag::form1;
    std::span<const std::int32_t> forms;  // 'FORM' numbers of FM01 to FM04
    std::uint16_t notes_key_length = 0;   // 0: notes go by the card's number
    std::uint16_t notes_key_offset = 0;   // in the form's record
    Code menu = 0;                        // the command that opens it: 'DBCF', 'TALI'
    std::span<const Field> fields;        // of the stored record
    std::span<const Field> row_fields;    // of a detail row
};

// All archives with a card, in the order of data/archives.
std::span<const ArchiveDef> archive_definitions();

}
