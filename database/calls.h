// What the engine does for each call, by subject. A procedure answers the call's status; a failure may also
// leave as a LeaveException, and nothing of the call remains.
#pragma once

#include "database/protocol.h"
#include "database/sessions.h"

namespace database {

struct Engine {
    explicit Engine(const std::string& path)
        : path(path)
        , file(path)
    {
    }

    std::string path;
    CompanyFile file;
    Locks locks;
    std::map<std::int32_t, Session> sessions;
    std::int32_t last_session = 0;
    std::int32_t job_session = 0;  // the session whose long job is open, or 0
    std::map<std::int32_t, std::int32_t> company_groups;  // emptied when a company's status record changes

    OwnedArchive owned(const Session& session, const Archive& archive);
};

struct Call {
    Engine& engine;
    CompanyFile& file;
    Session& session;
    const Header& ask;
    ConstBytes data;
    Header& answer;
    std::vector<std::byte>& reply;
    OwnedArchive owned;  // without archive when the call names none

    std::string_view text() const { return {reinterpret_cast<const char*>(data.data()), data.size()}; }
    void append(const void* bytes, std::size_t length)
    {
        const auto* from = static_cast<const std::byte*>(bytes);
        reply.insert(reply.end(), from, from + length);
    }
};

// Single records
std::int32_t put_record(Call& call);
std::int32_t read_record(Call& call);
std::int32_t delete_record(Call& call);
std::int32_t read_by_key(Call& call);
std::int32_t find_key(Call& call);
std::int32_t locate_key(Call& call);

// Walks and lists
std::int32_t open_scan(Call& call);
std::int32_t scan_next(Call& call);
std::int32_t scan_locate(Call& call);
std::int32_t close_scan(Call& call);

}
