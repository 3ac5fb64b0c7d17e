/*
 * Keeps the integration of a purchase in step when the purchase comes in a sheet. note_in_sheet
 * gathers heads with one of three fixed reasons, and for a new purchase follow asks has_lines
 * whether its integration has lines of its own there; if so, it writes nothing. Otherwise
 * carry_into_mirror does the work, and an updated mirror's earlier state goes to `followed`, where
 * as_it_was finds it. So the heads have to be noted before follow is called.
 */
#include "norvo/exchange/cards/integrations.h"

#include "common/arrivals.h"
#include "database/records.h"
#include "norvo/accounting/journal/mirrors.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/session/company_records.h"

#include <algorithm>
#include <optional>

namespace norvo {

static constexpr const TypedField<TBXF::Stored, std::string>* reasons[]
    = {&TBXF::intra_eu_reason, &TBXF::self_invoice_reason, &TBXF::reverse_charge_reason};

bool Integrations::may_integrate(std::string_view line)
{
    return std::ranges::any_of(reasons, [&](const auto* reason) {
        // An unset code is left out, since it would match wherever two tabs stand side by side.
        const std::string code = fixed_codes()[*reason];
        return !code.empty() && line.find('\t' + code + '\t') != line.npos;
    });
}

void Integrations::note_in_sheet(database::EntryHead entry, const std::string& mark)
{
    if (std::ranges::any_of(
            reasons, [&](const auto* reason) { return entry[DBPN::reason] == fixed_codes()[*reason]; }))
        in_sheet.push_back({Record<DBPN::Stored>(entry.bytes()), mark});
}

// Those of an integration that is here are about another purchase, though it has the same number and day.
bool Integrations::has_lines(const JournalEntry& purchase) const
{
    std::map<std::string, int> lines;  // by their marks
    for (const auto& [entry, mark] : in_sheet)
        if (entry[DBPN::date] == purchase.head[DBPN::date]
            && entry[DBPN::document] == purchase.head[DBPN::document]
            && entry[DBPN::document_date] == purchase.head[DBPN::document_date])
            ++lines[mark];
    // A card that is here accounts for one line with its mark: 1 > 1 is false, while a second line
    // makes 2 > 1. With no card here one line is enough, as 1 > 0.
    return std::ranges::any_of(lines, [](const auto& of) {
        const Result here = of.first.empty() ? Result(0) : card_with_mark(DBPN::code, of.first);
        return of.second > (here > 0 && has_record(DBPN::by_number(here.code)));
    });
}

Result Integrations::follow(
    const JournalEntry& before, const JournalEntry& saved, std::vector<std::int32_t>& warnings)
{
    const bool is_new = before.number() == 0;
    if (is_new && has_lines(saved))
        return 0;
    std::optional<Card> was;
    // Read before carry_into_mirror changes it. If reading fails, the purchase is carried all the
    // same, and as_it_was has nothing to show.
    if (const std::int32_t mirror = is_new ? 0 : mirror_of_purchase(before))
        if (!DBXReadFiles(was.emplace(*getnamedarchinfo(DBPN::code)), mirror).ok())
            was.reset();
    Result updated;
    const Result carried = carry_into_mirror(before, saved, updated);
    if (carried.ok() && updated > 0 && was)
        followed.insert_or_assign(was->number(), *was);
    if (carried.ok() && !updated.ok())
        warnings.push_back(warning::integration_stays);
    return carried;
}

Card* Integrations::as_it_was(std::int32_t entry)
{
    const auto found = followed.find(entry);
    return found == followed.end() ? nullptr : &found->second;
}

bool is_done_with(database::EntryHead integration, std::int32_t purchase)
{
    JournalEntry entry;
    const auto says_the_same = [&](const auto& field) { return integration[field] == entry.head[field]; };
    return read_entry(purchase, entry).ok() && says_the_same(DBPN::document) && says_the_same(DBPN::date)
        && (!needs_mirror(entry) || mirror_of_purchase(entry) != 0);
}

}
