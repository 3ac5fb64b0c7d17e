/*
 * Turns the two opening frames of a session into bytes and back. The client's frame_of puts its
 * data into the fields of an ordinary request header, so `number` is the version mark, `key` says
 * whether the ticket counts and `other` is the number of open transactions; read_greeting undoes
 * this at the other end. The answer is again a header and a ticket, which read_admission takes
 * apart.
 */
#include "database/network/greeting.h"

#include "database/archive.h"
#include "database/keys.h"
#include "database/network/codes.h"
#include "database/protocol.h"

#include <algorithm>

namespace database {

// Both ends must mean the same by an operation, an archive's place in the status, and a record's bytes.
static std::int32_t version()
{
    constexpr std::uint32_t of_protocol = 3;
    std::uint32_t mark = of_protocol;
    // Order counts, as each step mixes a value into the product so far. A change that leaves code,
    // length and number of keys alone doesn't show in the mark; of_protocol has to be raised for
    // it.
    for (const Archive& archive : archives())
        for (const std::size_t value :
            {std::size_t {archive.code}, std::size_t {archive.length}, archive.keys.size()})
            mark = (mark ^ static_cast<std::uint32_t>(value)) * 16777619u;
    return static_cast<std::int32_t>(mark);
}

// Both are a header and a ticket; the greeting goes on with a proof and the machine's name.
static constexpr std::size_t proof_place = request::header_length + sizeof(Ticket);
static constexpr std::size_t name_place = proof_place + sizeof(OwnProof);

static Ticket ticket_in(ConstBytes frame)
{
    Ticket ticket;
    std::copy_n(frame.begin() + request::header_length, ticket.size(), ticket.begin());
    return ticket;
}

std::vector<std::byte> frame_of(const Greeting& greeting)
{
    Header header;
    header.number = version();
    header.key = greeting.ticket.has_value();
    header.value = greeting.client_type;
    header.other = greeting.transactions;
    std::vector<std::byte> frame = request_of(header, greeting.ticket.value_or(Ticket {}));
    std::ranges::copy(greeting.proof, std::back_inserter(frame));
    std::ranges::copy(key_bytes(greeting.machine), std::back_inserter(frame));
    return frame;
}

Result read_greeting(ConstBytes frame, Greeting& greeting)
{
    constexpr std::size_t longest_name = 48;
    if (frame.size() < name_place)
        return bad_argument;
    const Header header = read_header(frame);
    if (header.number != version())
        return code::other_version;
    if (header.other < 0 || header.other > deepest_transaction)
        return bad_argument;
    // A name is cut at 48 bytes: 60 bytes after name_place give 48, none give an empty name. The
    // assignment also clears `proof`, so the proof has to be copied after it.
    greeting = {header.value,
        std::string(text_at(frame, name_place, std::min(frame.size() - name_place, longest_name))),
        header.key != 0 ? std::optional(ticket_in(frame)) : std::nullopt, header.other};
    std::ranges::copy(frame.subspan(proof_place, sizeof(OwnProof)), greeting.proof.begin());
    return 0;
}

std::vector<std::byte> frame_of(Result status, const Admission& admission)
{
    Header header;
    header.status = status;
    header.number = admission.session;
    header.serial = admission.last_stored;
    return request_of(header, admission.ticket);
}

Result read_admission(ConstBytes frame, Admission& admission)
{
    if (frame.size() < proof_place)
        return code::other_version;
    const Header header = read_header(frame);
    // On a refusal the caller's admission stays as it was.
    if (header.status >= 0)
        admission = {header.number, ticket_in(frame), header.serial};
    return header.status;
}

}
