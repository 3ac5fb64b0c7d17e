// Work that goes through the companies of the archive, one after the other: the session stands in each of
// them as if it had been opened there. At the end it is again in the person's company, year and warehouse,
// also after a failure.
//
//     if (!may_enter_all_companies())
//         return refusal::company_not_permitted;
//     CompanyTurns companies;
//     for (int company = 0; company < number_of_companies(); ++company)
//         if (const Result there = companies.go_to(company); !there.ok())
//             return there;
//     return companies.go_home();
//
// Windows of the company would show another one's data meanwhile: with more than one company close them first
// (MBExecSons(company_member, MBMessage::close)).
#pragma once

#include "kt4/base/error.h"
#include "records/SYST.h"

#include <cstdint>
#include <functional>

namespace norvo {

int number_of_companies();
int company_limit();  // the one that the user is kept to, from 1; 0 = he may work in all of them
bool may_enter_all_companies();

class CompanyTurns {
public:
    CompanyTurns();
    ~CompanyTurns();
    CompanyTurns(const CompanyTurns&) = delete;
    CompanyTurns& operator=(const CompanyTurns&) = delete;

    // From 0. In its current year and its first warehouse, with its records as they are now.
    Result go_to(int company);
    Result go_home();

private:
    const std::int32_t company;
    const std::int32_t warehouse;
    const bool previous_year;
    std::int32_t now = -1;  // none yet
};

// Asks in this company, then in all that share the archive with it, until one says yes. `own` marks those
// that have their own cards. Who may not enter all companies asks in his alone. Answers 1 for yes, 0 for no,
// or why one of them couldn't be asked.
Result in_any_sharing_company(const Bit<SYST::Stored>& own, const std::function<bool()>& is_so);

}
