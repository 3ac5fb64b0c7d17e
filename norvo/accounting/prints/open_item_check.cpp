/*
 * Goes through the entries by number and prints a line for each place where the entry's reason
 * calls for an open item, or for a row in one, and none is stored. check_primanota_paperte picks
 * the entries by date and by their items_unlinked mark. check_entry_items then lets the reason
 * decide between three tests: for an item that the entry opens, for the rows of a general entry,
 * or for one automatic row of any other entry. The tests return their findings as text, so the
 * report is touched in one place.
 */
#include "norvo/accounting/prints/open_item_check.h"

#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "layouts/CKPA.h"
#include "norvo/accounting/reasons.h"
#include "norvo/prints/report.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/DBRP.h"

namespace norvo {

using Findings = std::vector<std::string>;

// Reads the rows of the item and compares their entry, so an item that exists but has rows from
// other entries alone still gives a finding.
static bool has_row_of(std::int32_t item, std::int32_t entry)
{
    for (const auto& row : scan(DBRP::by_item(item)))
        if (row[DBRP::entry] == entry)
            return true;
    return false;
}

static Findings check_rows(std::int32_t entry)
{
    Findings found;
    for (const auto& row : scan(DBRN::by_entry(entry))) {
        // The credit account goes first, and the debit account is taken if that isn't a party. A
        // row with no party on either side has no open item to look for.
        const std::string party
            = row[database::is_party(row[DBRN::credit_account]) ? DBRN::credit_account : DBRN::debit_account];
        if (!database::is_party(party))
            continue;
        const std::string where = std::to_string(entry) + ", riga " + std::to_string(row[DBRN::row]);
        // The order matters: a blank number can't make a key, and the item's own number is known
        // once the item is found. A row thus gives one finding at most.
        if (row.blank(DBRN::open_item))
            found.push_back("Partita aperta non indicata, PN GEN numero: " + where);
        else if (const auto item = find_record(database::item_key(party, row[DBRN::open_item])); !item)
            found.push_back("Partita aperta non trovata, dovrebbe venire movim. da PN numero: " + where);
        else if (!has_row_of(item[DBPA::number], entry))
            found.push_back("Riga autom. partita aperta non trovata, PN GEN numero: " + where);
    }
    return found;
}

// What mirrors a purchase is nobody's to collect, whatever its reason says.
static bool is_mirror(database::EntryHead head)
{
    database::StoredEntry entry;
    // The party comes from the whole entry, not from its head. If the entry can't be read it
    // doesn't count as a mirror, so its finding is printed, not hidden.
    return read_card(head[DBPN::number], entry).ok()
        && database::mirrors_purchase(head, database::party_of(entry), fixed_codes());
}

static Findings check_entry_items(database::EntryHead head)
{
    const std::int32_t entry = head[DBPN::number];
    Reason reason;
    const int kind = ReadCausCont(head[DBPN::reason], &reason);
    // is_mirror stands last because it reads the entry again, which is needed just for those
    // without an item. A missing item ends the tests here, so its rows aren't reported as well.
    if (reason[TBCC::open_items] == lcap::opens && !has_record(DBPA::by_entry(entry)) && !is_mirror(head))
        return {"Partita aperta automatica non trovata PN numero: " + std::to_string(entry)};
    if (!moves_open_items(reason) || kind == lcat::takings)
        return {};
    if (kind == lcat::general)
        return check_rows(entry);
    // One row of this entry in whatever item is enough here; the party and the item aren't
    // compared, as they are in check_rows.
    if (has_record(DBRP::by_entry(entry)) || is_mirror(head))
        return {};
    return {"Riga partita aperta automatica non trovata PN IVA numero: " + std::to_string(entry)};
}

void check_primanota_paperte()
{
    using namespace layouts::CKPA;
    Report report(layout, {.steps = get_num_in_file(DBPN::code)});
    if (!report)
        return;
    report.fail(ZRTUpdate_Local_Systatus(zrt_udp.status));
    // Kept for the whole run, because its place field holds the running number: a finding takes
    // the previous number plus one, across entries.
    auto line = report.band(ROLG);
    auto entries = scan(DBPN::by_number());
    // An entry dated on DUPA itself is left out; the first one looked at is dated the day after.
    for (const auto& entry : report.walk(entries))
        if (entry[DBPN::date] > company_status()[SYST::DUPA] && !entry[DBPN::items_unlinked])
            for (const std::string& words : check_entry_items(entry))
                report.print(line.set(place, line[place] + 1).set(finding, words));
    if (!report.has_printed())
        report.print(FOLG);
    report.finish();
}

}
