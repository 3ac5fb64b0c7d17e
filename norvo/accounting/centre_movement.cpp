/*
 * Turns a journal entry into a movement of the cost centres, dividing each account's amount among
 * centres. dfpn2movcentricr leads: it fills the head, lists the entry's accounts with signed
 * amounts, finds a template for each, and adds one row for each share before it writes the card.
 * The entry's number, kept in the head and in the rows, is the way back from an entry to its
 * movement. The last two functions use that link: one finds the movement's number, the other
 * deletes by it.
 */
#include "norvo/accounting/centre_movement.h"

#include "common/ledger.h"
#include "database/records.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/company_records.h"
#include "records/DBDR.h"
#include "records/DBRH.h"
#include "records/DBSK.h"
#include "rules/vat.h"

namespace norvo {

using rules::Dec;

Result splitta_valore_nelle_ripartizioni(
    std::int32_t split, const Dec& amount, std::vector<CentreShare>& shares)
{
    shares.clear();
    Dec left = amount;
    auto rows = scan(DBRH::by_split(split));
    for (const auto& row : rows) {
        // The percentage is kept as it was read, even where the value is corrected below.
        shares.push_back(
            {row[DBRH::RHCC], row[DBRH::RHPC], percent(row[DBRH::RHPC], amount, get_valuta_di_conto())});
        left = left - shares.back().value;
    }
    const auto is_smaller = [](const CentreShare& a, const CentreShare& b) {
        return a.value.absolute().compare(b.value.absolute()) < 0;
    };
    // What the percentages leave goes to the largest share, so that the values add up to the
    // amount: 100.00 at three times 33.33 % leaves 0.01, and the first of the equal shares becomes
    // 33.34. Sizes are compared without sign, as amounts may be negative. With no shares there is
    // nothing to correct.
    if (const auto largest = std::ranges::max_element(shares, is_smaller); largest != shares.end())
        largest->value = largest->value + left;
    return rows.result();
}

Record<DBMC::Stored> fill_mc_head_from_pn(const JournalEntry& entry)
{
    const auto& of = entry.head;
    Record<DBMC::Stored> head;
    head.set(DBMC::date, of[DBPN::date]).set(DBMC::entry, entry.number()).set(DBMC::reason, of[DBPN::reason]);
    // Takings get no document, and a general entry gets neither protocol nor party.
    if (!of[DBPN::is_takings])
        head.set(DBMC::document_date, of[DBPN::document_date]).set(DBMC::document, of[DBPN::document]);
    if (of[DBPN::type] != DBPN::general)
        head.set(DBMC::protocol, of[DBPN::protocol])
            .set(DBMC::party, database::is_party(entry.party) ? entry.party : "");
    return head;
}

namespace {

// An account of an entry's row, with its amount as the centres count it.
struct Booked {
    int row;
    int side;
    std::string account;
    Dec amount;
    std::string description;
};

std::vector<Booked> accounts_of(const JournalEntry& entry)
{
    std::vector<Booked> all;
    // Turns the signs of the general rows: normally a debit counts as minus and a credit as plus,
    // with this setting the other way round.
    const bool is_mirrored = company_status()[SYST::centres_on_all_accounts];
    for (int number = 1; const GeneralRow& row : entry.rows) {
        all.push_back({number, DBRB::first_account, row.debit_account, is_mirrored ? row.debit : -row.debit,
            row.description});
        // The number goes up only here, so both accounts of a row carry the same one and the side
        // tells them apart.
        all.push_back({number++, DBRB::second_account, row.credit_account,
            is_mirrored ? -row.credit : row.credit, row.description});
    }
    const bool is_cost
        = !entry.head[DBPN::is_takings] && iva_is_costo(ReadCausCont(entry.head[DBPN::reason])) != 0;
    for (int number = 1; const VatRow& row : entry.vat_rows) {
        // Only sales leave the VAT out entirely. On other entries, a taxable 100 for which
        // Indeducibile gives 11 counts as 111, or as -111 where is_cost holds.
        const Dec amount
            = row.taxable + (entry.head[DBPN::sale] ? Dec() : Indeducibile(row.vat_code, row.vat));
        all.push_back(
            {number++, DBRB::first_account, row.account, is_cost ? -amount : amount, row.description});
    }
    return all;
}

// The account's own template, or the one called as it is, or the company's for costs or for revenues.
std::int32_t split_of(const std::string& account)
{
    // The kind is read from the part before the first point, so "60.01" is looked up as "60"; a
    // code without a point is taken whole.
    const std::int32_t kind = find_record(DBSK::by_code(account.substr(0, account.find('.'))))[DBSK::kind];
    if (kind != lskt::costs && kind != lskt::revenues)
        return 0;
    const std::string own = find_record(DBSK::by_code(account))[DBSK::distribution];
    const std::string usual
        = fixed_codes()[kind == lskt::costs ? TBXF::cost_distribution : TBXF::revenue_distribution];
    // The company's template is tried only where this lookup gives 0, and 0 is also the answer
    // when there is none to try.
    const std::int32_t split = find_record(DBDR::by_code(own.empty() ? account : own))[DBDR::number];
    return split != 0 || usual.empty() ? split : find_record(DBDR::by_code(usual))[DBDR::number];
}

void addmc_rows(CentreMovement& movement, const Booked& booked, const CentreShare& share, DayNumber accrual)
{
    // Reads the entry's number from the head, which must be filled before. Row and side lead back
    // to the exact account in the entry.
    movement.rows.emplace_back()
        .set(DBRB::centre, share.centre)
        .set(DBRB::account, booked.account)
        .set(DBRB::amount, share.value)
        .set(DBRB::description, booked.description)
        .set(DBRB::entry, movement.head[DBMC::entry])
        .set(DBRB::entry_row, booked.row)
        .set(DBRB::side, booked.side)
        .set(DBRB::accrual_from, accrual)
        .set(DBRB::accrual_to, accrual)
        .set(DBRB::off_budget, false)
        .set(DBRB::repeatable, false);
}

}

Result dfpn2movcentricr(const JournalEntry& entry)
{
    const auto status = company_status();
    if (!status[SYST::uses_cost_centres] || !date_is_in_gestione(status[SYST::RCGI], entry.head[DBPN::date]))
        return 0;
    CentreMovement movement;
    movement.head = fill_mc_head_from_pn(entry);
    for (const Booked& booked : accounts_of(entry)) {
        std::vector<CentreShare> shares;
        if (const Result read
            = splitta_valore_nelle_ripartizioni(split_of(booked.account), booked.amount, shares);
            !read.ok())
            return read;
        for (const CentreShare& share : shares)
            addmc_rows(movement, booked, share, database::document_date_of(entry.head));
    }
    // An entry that gives no shares writes nothing, rather than a head without rows.
    return movement.rows.empty() ? Result() : write_card(movement);
}

std::int32_t get_mcnumint_from_pnnumint(std::int32_t entry)
{
    // Looks among the rows, not the heads: this relies on addmc_rows having set the entry in each.
    return find_record(DBRB::by_entry(entry))[DBRB::head];
}

Result kill_movcori_from_numint(std::int32_t movement)
{
    // Wants the movement's own number, as get_mcnumint_from_pnnumint gives it, not the entry's.
    return ZRTKillArchFromRecID(DBMC::code, movement);
}

}
