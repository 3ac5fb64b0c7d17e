// What never changes about an archive's windows: generated from data/archives, one entry for each archive.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/field.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace norvo {

namespace archive_flag {
inline constexpr std::uint32_t rows = 0x100;
inline constexpr std::uint32_t table = 0x400;  // the plain list window of tables
}

// A form of the card's values; the table of its rows; more of the current row; any other table.
enum class FormRole { values, rows, current_row, table };

struct CardForm {
    Code object = 0;          // in the window
    std::int32_t number = 0;  // 'FORM'
    FormRole role = FormRole::values;
    int page = 1;  // 0: in the foot of all pages
    int most = 0;  // rows of a table; 0 = any number
};

// One kind of an archive's cards.
struct CardType {
    std::span<const CardForm> forms;
    std::span<const Field> unshown;  // stored fields that are among its values although no form has them
};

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
    std::uint32_t flags = 0;
    std::span<const std::int32_t> forms;  // all its 'FORM' numbers
    std::uint16_t notes_key_length = 0;   // 0: notes go by the card's number
    std::uint16_t notes_key_offset = 0;   // in the form's record
    Code menu = 0;                        // the command that opens it: 'DBCF', 'TALI'
    std::span<const Field> fields;        // of the stored record
    std::span<const Field> row_fields;    // of a detail row
    std::span<const CardType> types;
};

// All archives with a card, in the order of data/archives.
std::span<const ArchiveDef> archive_definitions();

}
