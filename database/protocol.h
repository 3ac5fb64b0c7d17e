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
    touch,
    console,
    put_record = 120,
    read_by_key,
    find_key,
    locate_key,
    open_scan = 130,
    scan_next,
    scan_locate,
    close_scan,
    read_range,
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
    lock_is_awaited,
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
    delete_errors,
    begin_transaction = 190,
    commit_transaction,
    cancel_transaction,
    let_leave = 200,
    next_leaving,
    forget_leaving,
    note_arrived,
    find_arrived,
    keep_sheet,
    kept_sheet,
};

// The header with what single records, walks and locks need beside a card's fields.
struct Header : ZRTHeader {
    std::int32_t key = 0;
    std::int32_t value = 0;       // a row, a count, a scan
    std::int32_t other = 0;       // with an archive: the warehouse whose parts a master shows
    std::int32_t serial = 0;      // counts the requests of a connection
    std::int16_t is_unheard = 0;  // the client goes on without the answer
    std::int16_t is_guess
        = 0;  // nobody needs the answer yet: it waits for no transaction, and changes no session
    // Of a card that is read or written by a job: locks, and what a window has read of it, don't count.
    std::int16_t beside_windows = 0;
};

// The rest of a reply's header tells a session of another machine which archives have changed since its last
// reply: a bit for each, in the order of archives().
inline constexpr std::size_t changed_archives_place = 98;

// In the `value` of a status reply: its counts are not those of before another's open transaction.
inline constexpr std::int32_t status_is_current = 1;
inline constexpr int deepest_transaction = 32;
// The `option` of a check or a write of a card, from a holder who takes in the head of others as well: a
// changed head is refused as changed rows are, and not merged.
inline constexpr std::int32_t takes_in_head = 1;
// The `value` of a lock whose asker waits a moment for the record, behind those who wait already.
inline constexpr std::int32_t waits_in_turn = 1;
// The `key` of an unlock that waits for the end of the open transaction.
inline constexpr std::int32_t after_transaction = 1;

bool is_shared_record(Code archive);  // every session keeps a copy of it
// Whether the operation stores something, when it is not inside a transaction.
bool is_write(std::int32_t operation);

struct Archive;
const Archive* archive_read_beside(const Header& ask);  // a card's rows, its notes; else null

inline bool is(const Header& header, Ask operation)
{
    return (header.operation & ~request::check_only) == static_cast<std::int32_t>(operation);
}

Header read_header(std::span<const std::byte> bytes);
void write_header(const Header& header, std::span<std::byte> bytes);

std::vector<std::byte> request_of(const Header& header, std::span<const std::byte> data = {});
// Makes a reply that says no more than this; answers the status.
Result plain_reply(std::int32_t status, std::vector<std::byte>& reply);

// The session that the client calls of this thread go through.
std::int32_t client_session();
void use_client_session(std::int32_t session);
// Takes a request to that session's engine, in this program or on its server.
Result deliver(std::span<const std::byte> request, std::vector<std::byte>& reply);

}
