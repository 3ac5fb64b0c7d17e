// The engine's own door: what a session may read and write, whatever program sends its requests.
#pragma once

#include "database/calls.h"
#include "database/panel_writers.h"

namespace database {

// Brings a session's permits up to date. False when it can't go on: its user was deleted or kept to another
// company, or passwords were switched on and it never gave one.
bool renew_permits(CompanyFile& file, Session& session);
// The only company that a user may work on; 0 = all.
std::int32_t company_limit(CompanyFile& file, std::int32_t user);

bool may_read(const Session& session, const Archive& archive);
bool may_change(const Session& session, const Archive& archive, Change change);
bool may_command(const Session& session, Code command);  // only with a right that was given in so many words

bool may_hold_file(const Session& session);  // who can write nothing keeps nobody else from writing

// Why the call is not let in; 0 when it is.
std::int32_t refusal_at_door(const Call& call);

// A field that is written, or some bits of it.
struct Written {
    constexpr Written(const Field& field)
        : field(field)
    {
    }
    template <class Of>
    constexpr Written(const Bit<Of>& bit)
        : field(bit.word)
        , mask(bit.mask)
    {
    }
    void copy(ConstBytes from, std::span<std::byte> to) const;  // from record to record

    Field field;
    std::uint32_t mask = 0;  // 0 = the whole field
};

// A card or command that writes in an archive which is not its own; or in its own with less than the right to
// it.
struct Writer {
    Code code;
    std::span<const Written> only;  // what it changes; none: everything
};
std::vector<Writer> other_writers(Code archive, Change change);  // none for most

std::span<const Code> readers_of(Code archive);  // the rights that let one read it; none: everybody reads it

std::vector<Code> codes_in(std::string_view words);  // of a line in these tables

}
