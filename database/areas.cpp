/*
 * Looks up an archive's areas in fixed tables for four master archives; others have none.
 */
#include "database/areas.h"

namespace database {

static constexpr Area customer[] = {{368, 6, false}, {1464, 712, false}};
static constexpr Area account[] = {{112, 136, false}};
static constexpr Area agent[] = {{302, 128, false}};
// The two adjoin, and the second ends with the record: 1012 + 2776 = 3788.
static constexpr Area article[] = {{994, 18, false}, {1012, 2776, true}};

std::span<const Area> areas_of(Code archive)
{
    switch (archive) {
    case id("DBCF"):
        return customer;
    case id("DBSK"):
        return account;
    case id("DBAG"):
        return agent;
    case id("DBMG"):
        return article;
    default:
        return {};
    }
}

}
