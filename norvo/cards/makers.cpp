#include "norvo/cards/makers.h"

#include "norvo/cards/card.h"

#include <map>

namespace norvo {

static std::map<Code, ArchiveMaker> archive_makers;

void install_archives(std::span<const ArchiveMaker> makers)
{
    for (const ArchiveMaker& maker : makers)
        archive_makers.insert_or_assign(maker.code, maker);
}

namespace {

struct RuledLogic : CardLogic {
    void (*more)(CardLogic&, Rules&) = nullptr;

    void rules(Rules& table) override
    {
        CardLogic::rules(table);
        more(*this, table);
    }
};

}

static const ArchiveMaker* find_maker(Code archive)
{
    const auto found = archive_makers.find(archive);
    return found == archive_makers.end() ? nullptr : &found->second;
}

std::unique_ptr<CardLogic> get_extra_proc(Code archive)
{
    const ArchiveMaker* maker = find_maker(archive);
    if (!maker)
        return std::make_unique<CardLogic>();
    if (maker->make)
        return maker->make();
    auto logic = std::make_unique<RuledLogic>();
    logic->more = maker->rules;
    return logic;
}

}
