#include "database/references.h"

#include "database/marks.h"
#include "kt4/base/memory.h"

#include <algorithm>

namespace database {

using Fits = std::function<bool(const OwnedArchive& owned, ConstBytes record)>;

// 0 = no key begins there.
static int key_beginning_at(const Archive& archive, std::uint16_t offset)
{
    for (int key = 1; key <= static_cast<int>(archive.keys.size()); ++key) {
        if (!has_key(archive, key))
            continue;
        const Segment& first = key_of(archive, key).segments[0];
        if (first.offset == offset || first.second_offset == offset)
            return key;
    }
    return 0;
}

// These keep one record for each company, under its number.
static bool has_record_per_company(const Archive& archive)
{
    return archive.code == id("SYST") || archive.code == id("TBUT") || archive.code == id("TBXF");
}

enum class Through { keys, all_records };

// Whether one fits of the records that hold the code of that archive's card. Where no key leads to them, one
// walk looks at all their fields.
static bool any_referrer_in(CompanyFile& file, const OwnedArchive& referrers, Code archive,
    std::string_view code, const Fits& fits, Through way)
{
    const auto fits_here = [&](ConstBytes record) { return fits(referrers, record); };
    std::vector<std::size_t> offsets;
    for (const Reference& reference : referrers.archive->references) {
        if (reference.archive != archive)
            continue;
        const int key = key_beginning_at(*referrers.archive, reference.offset);
        if (key == 0)
            offsets.push_back(reference.offset);
        else if (way == Through::keys && file.find(referrers, key, code, fits_here))
            return true;
    }
    if (offsets.empty() || way == Through::keys || !file.may_name(referrers, code))
        return false;
    const auto refers_and_fits = [&](ConstBytes record) {
        return std::ranges::any_of(offsets, [&](std::size_t offset) {
            return text_at(record, offset, code.size()) == code;
        }) && fits_here(record);
    };
    if (!has_record_per_company(*referrers.archive))
        return file.any_record(referrers, refers_and_fits);
    const auto record = file.record(referrers, referrers.company);
    return record && refers_and_fits(*record);
}

std::vector<std::int32_t> companies_that_see(Engine& engine, const OwnedArchive& owned)
{
    std::vector<std::int32_t> companies {owned.company};
    if (owned.home != 0)
        return companies;
    const OwnedArchive statuses = shared_by_all(id("SYST"));
    for (const Entry& company :
        engine.file.entries_after(statuses, by_id, before({}), engine.file.count(statuses)))
        if (company.id != owned.company && engine.of_company(company.id, *owned.archive).home == 0)
            companies.push_back(company.id);
    return companies;
}

static bool any_referrer(
    Engine& engine, const StoredCard& card, const Fits& fits,
    const std::function<bool(const Archive&)>& counts = [](const Archive&) { return true; })
{
    const Archive& archive = *card.owned.archive;
    const auto record = engine.file.record(card.owned, card.id);
    if (!record || !has_key(archive, 1))
        return false;
    const std::string_view code = text_at(*record, code_of(archive).offset, code_of(archive).length);
    const auto companies = companies_that_see(engine, card.owned);
    for (const Through way : {Through::keys, Through::all_records})  // most cards are found by the keys
        for (const std::int32_t company : companies)
            for (const Archive& referrers : archives())
                if (counts(referrers)
                    && any_referrer_in(
                        engine.file, engine.of_company(company, referrers), archive.code, code, fits, way))
                    return true;
    return false;
}

bool is_named_in(Engine& engine, const StoredCard& card, std::span<const Code> named_in)
{
    return any_referrer(
        engine, card, [](const OwnedArchive&, ConstBytes) { return true; },
        [&](const Archive& archive) { return std::ranges::count(named_in, archive.code) != 0; });
}

bool is_deleted(CompanyFile& file, const StoredCard& card)
{
    const auto record = file.record(card.owned, card.id);
    return record && is_deleted(*card.owned.archive, *record);
}

std::optional<std::vector<StoredCard>> cards_that_go_with(Engine& engine, const StoredCard& card)
{
    std::vector<StoredCard> going {card};
    std::set<RecordPlace> known {place_of(card.owned, card.id)};
    const auto stays = [&](const OwnedArchive& owned, ConstBytes record) {
        const auto number = load_little<std::int32_t>(record.data());
        if (known.contains(place_of(owned, number)))
            return false;
        if (!is_deleted(*owned.archive, record) || engine.locks.holder(place_of(owned, number)) != 0)
            return true;
        known.insert(place_of(owned, number));
        going.push_back({owned, number});
        return false;
    };
    for (std::size_t i = 0; i < going.size(); ++i)
        if (const StoredCard next = going[i]; any_referrer(engine, next, stays))
            return std::nullopt;
    return going;
}

static void release(Engine& engine, const StoredCard& card)
{
    engine.released.emplace(place_of(card.owned, card.id), card);
}

void release_if_marked(Engine& engine, const StoredCard& card)
{
    if (is_deleted(engine.file, card))
        release(engine, card);
}

// Only codes are noted: of a year's entries, many thousands name the same few cards.
void release_references(Call& call, ConstBytes old, ConstBytes now)
{
    for (const Reference& reference : call.owned.archive->references) {
        const Archive& archive = *find_archive(reference.archive);
        const std::size_t length = code_of(archive).length;
        const std::string_view code = text_at(old, reference.offset, length);
        if (code.empty() || (!now.empty() && code == text_at(now, reference.offset, length)))
            continue;
        const OwnedArchive owned = call.engine.of_company(call.owned.company, archive);
        call.engine.unnamed.try_emplace({archive.number, owned.home, std::string(code)}, owned);
    }
}

void release_unnamed(Engine& engine)
{
    constexpr int most_at_once = 1000;
    for (int looked = 0; looked < most_at_once && !engine.unnamed.empty(); ++looked) {
        const auto unnamed = engine.unnamed.extract(engine.unnamed.begin());
        const OwnedArchive& owned = unnamed.mapped();
        try {
            const Page* found = engine.file.find(owned, 1, std::get<std::string>(unnamed.key()));
            if (found && is_deleted(*owned.archive, found->record(0)))
                release(engine, {owned, found->id(0)});
        } catch (const LeaveException&) {
            // It is damaged: whoever needs the card is told.
        }
    }
}

}
