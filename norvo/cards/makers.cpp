/*
 * Keeps the makers by archive code; get_extra_proc builds an archive's logic from them, and
 * make_rules fills its rules. They have to be installed first, else an archive gets the plain
 * CardLogic.
 */
#include "norvo/cards/makers.h"

#include "norvo/cards/archive_rules.h"
#include "norvo/cards/card.h"
#include "norvo/session/session.h"

#include <map>

namespace norvo {

static std::map<Code, ArchiveMaker> archive_makers;

void install_archives(std::span<const ArchiveMaker> makers)
{
    for (const ArchiveMaker& maker : makers)
        archive_makers.insert_or_assign(maker.code, maker);
}

static const ArchiveMaker* find_maker(Code archive)
{
    const auto found = archive_makers.find(archive);
    return found == archive_makers.end() ? nullptr : &found->second;
}

std::unique_ptr<CardLogic> get_extra_proc(Code archive)
{
    const ArchiveMaker* maker = find_maker(archive);
    return maker && maker->make ? maker->make() : std::make_unique<CardLogic>();
}

void make_rules(CardLogic& logic)
{
    // Starting from an empty table lets this run again without doubling the rules.
    logic.table = {};
    logic.rules(logic.table);
    if (const ArchiveMaker* maker = find_maker(logic.archive->code); maker && maker->rules)
        maker->rules(logic, logic.table);
}

}
