// How a call looks as bytes: a header of 226 bytes, the same for request and reply, then the data.
#pragma once

#include "database/client.h"

#include <vector>

namespace database {

// Beside the operations of cards in client.h. Numbers are never given to another operation.
enum class Ask : std::int32_t {
    needs_user_name = 100,
    authenticate,
    set_password_mode,
    set_company,
    set_warehouse,
    set_user,
    client_count,
    client_data,
    send_message,
    remove_client,
    declare_state,
    put_record = 120,
    read_by_key,
    find_key,
    locate_key,
    open_scan = 130,
    scan_next,
    scan_locate,
    close_scan,
    read_nth = 140,
    read_next,
    read_block,
    key_info,
    find_partial,
    find_conditions,
    lock = 150,
    unlock,
    ask_delete,
    restore_card,
    read_notes = 160,
    write_notes,
    read_shared = 170,
    write_shared,
    next_number,
    journal_action = 180,
    set_journal_mode,
    add_error,
    archive_status,
    set_common_flag,
    begin_transaction = 190,
    commit_transaction,
    cancel_transaction,
};

// The header with what single records, walks and locks need beside a card's fields.
struct Header : ZRTHeader {
    std::int32_t key = 0;
    std::int32_t value = 0;  // a row, a count, a scan
    std::int32_t other = 0;  // with an archive: the warehouse whose parts a master shows
};

Header read_header(std::span<const std::byte> bytes);
void write_header(const Header& header, std::span<std::byte> bytes);

// The session that the client calls of this thread go through.
std::int32_t client_session();
void use_client_session(std::int32_t session);

}
