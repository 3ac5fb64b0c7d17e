// The table of the engine's operations, and the way of one request through it. The caller holds the engine.
#pragma once

#include "database/calls.h"

namespace database {

struct Request {
    Header header;
    ConstBytes data;
    std::int32_t proven_user = 0;  // of a log-in, or its refusal
};

bool reads(std::int32_t operation);
bool is_log_in(const Header& ask);
// A write waits for another session's transaction, a read only when that has changed what it reads. Who is
// served without having waited is refused.
bool must_wait(const Engine& engine, const Session& session, const Header& ask);
// The reply comes with room for its header. A session that may not go on is gone afterwards; one that leaves
// `new_password` wants its hash, and then to be served again.
Result serve(Engine& engine, Session& session, const Request& asked, std::vector<std::byte>& reply);

}
