/*
 * Lends the shared session state to the program and gives it back. Construction takes the person
 * and field options out of it, opens a session and moves to another company if need be;
 * destruction puts them back before both are closed.
 */
#include "norvo/exchange/cards/company_at_work.h"

#include "norvo/session/company_data.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/registry.h"
#include "rules/user_operations.h"

namespace norvo {

// Sessions count from 1 and companies from 0, so company 0 opens session 1.
CompanyAtWork::CompanyAtWork(int company)
    : person(zrt_udp.user)
    , locked_fields(std::exchange(zrt_udp.field_options, {}))
    , session(std::in_place, company + 1)
    , begun(session->result())
{
    rules::list_operations(RecordRef<TBPU::Stored>(zrt_udp.user), {});  // who has no list may do everything
    refresh_registry();
    if (begun.ok() && company != zrt_udp.company)
        begun = elsewhere.emplace().go_to(company);
}

// The person's own session has copies of the shared records too.
CompanyAtWork::~CompanyAtWork()
{
    zrt_udp.user = person;
    zrt_udp.field_options = locked_fields;
    const bool has_moved = elsewhere.has_value();
    elsewhere.reset();
    session.reset();
    refresh_registry();
    if (has_moved)
        ignore(read_company_records(), "the last copies serve");
    else
        fresh_status();
}

}
