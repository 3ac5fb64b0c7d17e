// The program's own session in one of the companies: whoever sits at the desk, and whatever he may do. What
// he sees is as before when it ends.
#pragma once

#include "database/program_session.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/session.h"

#include <optional>
#include <vector>

namespace norvo {

class CompanyAtWork {
public:
    explicit CompanyAtWork(int company);  // from 0
    ~CompanyAtWork();
    CompanyAtWork(const CompanyAtWork&) = delete;
    CompanyAtWork& operator=(const CompanyAtWork&) = delete;

    Result result() const { return begun; }

private:
    const decltype(zrt_udp.user) person;           // whose rights the program doesn't have
    const std::vector<FieldOption> locked_fields;  // for him alone
    std::optional<ProgramSession> session;
    std::optional<CompanyTurns> elsewhere;  // than where the person is
    Result begun;
};

}
