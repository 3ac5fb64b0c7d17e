/*
 * Gives the calling thread a session of its own in one company and puts the earlier one back at
 * the end, so the object must die on the thread that made it.
 */
#include "database/program_session.h"

#include "database/engine.h"
#include "database/network/remote.h"
#include "database/protocol.h"

ProgramSession::ProgramSession(std::int32_t company)
    : before(database::client_session())
    , begun(database::has_server() ? database::code::not_permitted : database::open_own_session())
{
    if (!begun.ok())
        return;
    // `begun` holds the new session's number only up to here; the next line puts the company's
    // status in its place.
    database::use_client_session(begun);
    begun = ZRTClientSetCurrentAzienda(company);
}

ProgramSession::~ProgramSession()
{
    // The sessions are compared, not `begun`: one that was opened must be closed even when its
    // company was refused.
    if (database::client_session() != before)
        database::close_session(database::client_session());
    database::use_client_session(before);
}
