#include "norvo/exchange/cards/company_at_work.h"

#include "norvo/session/company_data.h"
#include "norvo/session/fresh_status.h"

namespace norvo {

CompanyAtWork::CompanyAtWork(int company)
    : session(std::in_place, company + 1)
    , begun(session->result())
{
    if (begun.ok() && company != zrt_udp.company)
        begun = elsewhere.emplace().go_to(company);
}

// The person's own session has copies of the shared records too.
CompanyAtWork::~CompanyAtWork()
{
    const bool has_moved = elsewhere.has_value();
    elsewhere.reset();
    session.reset();
    if (has_moved)
        ignore(read_company_records(), "the last copies serve");
    else
        fresh_status();
}

}
