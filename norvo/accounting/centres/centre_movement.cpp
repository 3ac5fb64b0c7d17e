/*
 * Keeps the centre movement of a journal entry in step with the entry. In memory the shares are
 * grouped by place, a row and a side of the entry, and carry the sign of the booking; stored rows
 * may carry the opposite one, so reading and writing both pass through changes_sign. A new entry
 * gets shares from templates, while a changed one has its former shares matched to its rows and
 * adjusted. Both ways end in manage_pn2movcentricr, which adds, replaces or deletes the movement.
 */
#include "norvo/accounting/centres/centre_movement.h"

#include "common/errors-accounting.h"
#include "database/records.h"
#include "norvo/session/company_records.h"
#include "rules/vat.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

static bool is_general(const JournalEntry& entry)
{
    return entry.head[DBPN::type] == DBPN::general;
}

EntryPlace place_on_card(database::EntryHead head, RecordView<DBRN::Stored> row, int side)
{
    // Where has_row_of_party yields 1, ledger row 3 is place 2 on the card. Lines without VAT get
    // row 0, which is no place of the entry. Sides are told apart only in general entries.
    return {row[DBRN::no_vat_line] ? 0 : row[DBRN::row] - database::has_row_of_party(head),
        head[DBPN::type] == DBPN::general ? side : DBRB::first_account};
}

// Places are numbered from 1, and both sides of a general row are listed even if one is unused.
// The order matters to former_places, which pairs equal bookings in it.
static std::vector<EntryPlace> places_of(const JournalEntry& entry)
{
    std::vector<EntryPlace> places;
    for (int row = 1; row <= std::ssize(entry.rows); ++row)
        places.insert(places.end(), {{row, DBRB::first_account}, {row, DBRB::second_account}});
    for (int row = 1; row <= std::ssize(entry.vat_rows); ++row)
        places.push_back({row});
    return places;
}

Dec amount_to_allocate(const VatRow& line, const Reason& reason)
{
    // On a purchase the VAT that cannot be deducted is part of the cost: 100.00 taxable with 11.00
    // from Indeducibile gives 111.00 to divide.
    return line.taxable + (is_purchase(reason) ? Indeducibile(line.terms(), line.vat) : Dec());
}

Booking booking_at(const JournalEntry& entry, EntryPlace place)
{
    const DayNumber date
        = entry.head[DBPN::is_takings] ? entry.head[DBPN::date] : database::document_date_of(entry.head);
    // The place must be one of this entry's own: row 0 or a row past the end has no element here.
    const auto index = static_cast<std::size_t>(place.row - 1);
    if (!is_general(entry)) {
        const VatRow& line = entry.vat_rows.at(index);
        return {line.account, amount_to_allocate(line, find_record(TBCC::by_code(entry.head[DBPN::reason]))),
            date};
    }
    const GeneralRow& row = entry.rows.at(index);
    return place.side == DBRB::first_account ? Booking {row.debit_account, row.debit, date}
                                             : Booking {row.credit_account, row.credit, date};
}

// Where cash and banks are allocated in the place of costs and revenues, what they pay out is the cost.
static bool changes_sign(const JournalEntry& entry, int side)
{
    // Normally a debit of 100.00 is stored as -100.00 and a credit as 100.00. Where centres are
    // kept on all accounts it is the other way round.
    if (is_general(entry))
        return (side == DBRB::first_account) != company_status()[SYST::centres_on_all_accounts];
    return !entry.head[DBPN::is_takings] && iva_is_costo(ReadCausCont(entry.head[DBPN::reason])) != 0;
}

// Undoes the sign that addmc_rows gives on writing. No percentage is set, so whoever needs one has
// to work it out from the values.
static void add_share(Allocations& allocations, const JournalEntry& entry, RecordView<DBRB::Stored> row)
{
    allocations[{row[DBRB::entry_row], row[DBRB::side]}].push_back({.centre = row[DBRB::centre],
        .account = row[DBRB::account],
        .value = changes_sign(entry, row[DBRB::side]) ? -row[DBRB::amount] : row[DBRB::amount],
        .accrual_from = row[DBRB::accrual_from],
        .accrual_to = row[DBRB::accrual_to],
        .off_budget = row[DBRB::off_budget],
        .repeatable = row[DBRB::repeatable],
        .job = row[DBRB::job]});
}

Result centriCR2dds(const JournalEntry& entry, Allocations& allocations)
{
    allocations.clear();
    auto rows = scan(DBRB::by_entry(entry.number()));
    for (const auto& row : rows)
        add_share(allocations, entry, row);
    // Goes through the places of the entry and not through the map: stored shares may sit on a row
    // that the entry does not have, and booking_at could not answer for it. Such shares stay in
    // the map without percentages.
    for (const EntryPlace place : places_of(entry))
        if (const auto found = allocations.find(place); found != allocations.end())
            take_percentages_from_values(found->second, booking_at(entry, place).amount);
    return rows.result();
}

void fill_mc_head_from_pn(RecordRef<DBMC::Stored> head, const JournalEntry& entry)
{
    const auto& of = entry.head;
    // Takings carry neither document nor document date; protocol and party are left out of general
    // entries. The empty values are written too, so that a changed head keeps nothing of its
    // earlier state.
    const bool has_document = !of[DBPN::is_takings];
    head.set(DBMC::date, of[DBPN::date])
        .set(DBMC::entry, entry.number())
        .set(DBMC::reason, of[DBPN::reason])
        .set(DBMC::document_date, has_document ? of[DBPN::document_date] : 0)
        .set(DBMC::document, has_document ? of[DBPN::document] : "")
        .set(DBMC::protocol, is_general(entry) ? 0 : of[DBPN::protocol])
        .set(DBMC::party, !is_general(entry) && database::is_party(entry.party) ? entry.party : "");
}

static void addmc_rows(
    CentreMovement& movement, const JournalEntry& entry, EntryPlace place, const Allocation& shares)
{
    // This comes before the loop, because booking_at checks the place, while the descriptions
    // below are read by an unchecked index.
    const std::string account = booking_at(entry, place).account;
    const bool negated = changes_sign(entry, place.side);
    const auto index = static_cast<std::size_t>(place.row - 1);
    for (const CentreShare& share : shares)
        movement.rows.emplace_back()
            .set(DBRB::centre, share.centre)
            .set(DBRB::account, share.account.empty() ? account : share.account)
            .set(DBRB::amount, negated ? -share.value : share.value)
            .set(DBRB::description,
                is_general(entry) ? entry.rows[index].description : entry.vat_rows[index].description)
            .set(DBRB::entry, entry.number())
            .set(DBRB::entry_row, place.row)
            .set(DBRB::side, place.side)
            .set(DBRB::accrual_from, share.accrual_from)
            .set(DBRB::accrual_to, share.accrual_to)
            .set(DBRB::off_budget, share.off_budget)
            .set(DBRB::repeatable, share.repeatable)
            .set(DBRB::job, share.job);
}

Result manage_pn2movcentricr(const JournalEntry& entry, const Allocations& allocations)
{
    // One routine fills a new movement and rewrites a stored one, so both come out alike. Clearing
    // the rows makes the shares given here the whole content.
    const auto fill = [&](CentreMovement& movement) {
        fill_mc_head_from_pn(movement.head, entry);
        movement.rows.clear();
        for (const auto& [place, shares] : allocations)
            addmc_rows(movement, entry, place, shares);
        return 0;
    };
    CentreMovement movement;
    fill(movement);
    const std::int32_t stored = get_mcnumint_from_pnnumint(entry.number());
    // The trial fill shows whether any share is left; empty divisions in the map make no rows. A
    // movement is found through its rows, so one without rows is deleted and not kept empty.
    if (movement.rows.empty())
        return stored ? kill_movcori_from_numint(stored) : Result();
    return stored ? change_card<DBMC::Stored, DBRB::Stored>(stored, fill) : add_card(movement);
}

Result dfpn2movcentricr(const JournalEntry& entry)
{
    if (!date_is_in_gest_cori(entry.head[DBPN::date]))
        return 0;
    Allocations allocations;
    // The shares of all places are gathered before anything is written, so a failed read leaves no
    // half-made movement.
    for (const EntryPlace place : places_of(entry)) {
        const Booking booking = booking_at(entry, place);
        const CentreKind kind = kind_by_ledger_group(booking.account);
        if (kind == CentreKind::none)
            continue;
        if (const Result proposed = riempieDDSCostiRicavi(allocations[place], booking, kind); !proposed.ok())
            return proposed;
    }
    return manage_pn2movcentricr(entry, allocations);
}

static bool is_booked_alike(const Booking& one, const Booking& other)
{
    // The date is left out: a booking that has only changed its date is still the same one, and
    // follow_booking moves the shares.
    return one.account == other.account && one.amount.compare(other.amount) == 0;
}

// Rows that were taken out or put between them leave the others their own.
static std::map<EntryPlace, EntryPlace> former_places(const JournalEntry& before, const JournalEntry& entry)
{
    // The first pass pairs bookings with the same side, account and amount, the second those at
    // the same place. If C is put before A and B, A is found again at 2 and B at 3; the old place
    // 1 is then taken, so C has no former place.
    std::vector<EntryPlace> left = places_of(before);
    std::map<EntryPlace, EntryPlace> former;
    for (const bool unchanged : {true, false})
        for (const EntryPlace place : places_of(entry)) {
            const auto old = std::ranges::find_if(left, [&](const EntryPlace one) {
                return unchanged ? one.side == place.side
                        && is_booked_alike(booking_at(before, one), booking_at(entry, place))
                                 : one == place;
            });
            // An old place is used up once paired, so two rows cannot inherit the same shares. The
            // first pass has precedence over the second.
            if (!former.contains(place) && old != left.end()) {
                former.emplace(place, *old);
                left.erase(old);
            }
        }
    return former;
}

static bool is_divided_alike(const Allocation& one, const Allocation& other)
{
    // The order of the shares does not matter, but repeated ones must occur equally often.
    return std::ranges::is_permutation(one, other, [](const CentreShare& share, const CentreShare& like) {
        return share.centre == like.centre && share.value == like.value;
    });
}

// `stored`: the shares that the booking has had.
static std::int32_t follow_booking(
    Allocation& shares, const Allocation& stored, const Booking& was, const Booking& is)
{
    // Accrual dates that were the booking's own move with it; a date typed differently stays.
    for (CentreShare& share : shares)
        for (DayNumber* date : {&share.accrual_from, &share.accrual_to})
            if (*date == was.date)
                *date = is.date;
    if (shares.empty() || check_val_cori(is.amount, shares) == 0)
        return 0;
    // Percentages are taken of what the shares really add up to, so they make 100 and the new
    // amount is divided in full. Shares of 60.00 and 40.00 become 90.00 and 60.00 when the amount
    // rises to 150.00.
    const Dec divided = allocated(shares);
    take_percentages_from_values(shares, divided);
    // This has to follow the line above, which would overwrite the template's finer percentages,
    // and precede the next, which uses them.
    recall_percentages(shares, {was.account, divided, was.date});
    riempieDDSCostiRicavifromImporto(shares, is.amount);
    // If the booking has not changed, the adjusted shares must equal the stored ones. With 60.00
    // and 40.00 stored on 100.00, shares of 30.00 and 20.00 scale back to them and pass; 50.00 and
    // 40.00 do not and are refused.
    return is_booked_alike(was, is) && !is_divided_alike(shares, stored) ? refusal::centres_incomplete : 0;
}

// What somebody has typed beside a row that he has added, or given another account, names that account.
static const Allocation* typed_for(const Allocations& came, EntryPlace place, const std::string& account)
{
    const auto typed = came.find(place);
    // One share that names another account, or none, disqualifies the whole division, and the
    // caller goes on to the templates.
    return typed != came.end() && !typed->second.empty()
            && std::ranges::all_of(
                typed->second, [&](const CentreShare& share) { return share.account == account; })
        ? &typed->second
        : nullptr;
}

// Works out the shares of the changed entry without writing any. `stored` is the division in the
// database, `came` the one handed in, and `follow` the result by the places of the new entry.
static Result followed_shares(const JournalEntry& before, const JournalEntry& entry,
    std::span<const Record<DBRB::Stored>> shares, Allocations& follow)
{
    Allocations stored;
    if (const Result read = centriCR2dds(before, stored); !read.ok())
        return read;
    Allocations came;
    // Read against the entry before the change, since places and signs of the shares handed in
    // refer to that one.
    for (const Record<DBRB::Stored>& share : shares)
        add_share(came, before, share);
    for (const auto& [place, division] :
        stored)  // a row that was added since the text was written has none there
        if (came[place].empty())
            came[place] = division;
    const auto former = former_places(before, entry);
    const bool keeps_centres = date_is_in_gest_cori(entry.head[DBPN::date]);
    for (const EntryPlace place : places_of(entry)) {
        const Booking booking = booking_at(entry, place);
        const auto old = former.find(place);
        const Booking was = old == former.end() ? Booking() : booking_at(before, old->second);
        const CentreKind kind = keeps_centres ? kind_to_allocate(booking.account) : CentreKind::none;
        // True when no row has inherited the old place of this number, so shares handed in under
        // it belong to no other row.
        const bool is_new
            = std::ranges::none_of(former, [&](const auto& one) { return one.second == place; });
        const Allocation* const typed = old != former.end() ? typed_for(came, old->second, booking.account)
            : is_new                                        ? typed_for(came, place, booking.account)
                                                            : nullptr;
        Result result;
        // Shares on an unchanged account are followed whatever its kind and date, so they survive
        // where nothing would be proposed any more.
        if (old != former.end() && was.account == booking.account)
            result = follow_booking(follow[place] = came[old->second], stored[old->second], was, booking);
        else if (kind != CentreKind::none && typed)
            result = follow_booking(follow[place] = *typed, {}, booking, booking);
        else if (kind != CentreKind::none)
            result = riempieDDSCostiRicavi(follow[place], booking, kind);
        if (!result.ok())
            return result;
    }
    return 0;
}

Result follow_changed_entry(
    const JournalEntry& before, const JournalEntry& entry, std::span<const Record<DBRB::Stored>> shares)
{
    Allocations follow;
    // A refusal or a failed read returns before the stored movement is touched.
    const Result followed = followed_shares(before, entry, shares, follow);
    return followed.ok() ? manage_pn2movcentricr(entry, follow) : followed;
}

// Compares what is stored for the entry with what following the change would write. A failed read
// or a refusal counts as a difference.
bool has_shares(
    const JournalEntry& before, const JournalEntry& entry, std::span<const Record<DBRB::Stored>> shares)
{
    Allocations stored;
    Allocations follow;
    if (!centriCR2dds(entry, stored).ok() || !followed_shares(before, entry, shares, follow).ok())
        return false;
    for (Allocations* const all : {&stored, &follow}) {
        // Looking up a place creates an empty division, which would make equal results look
        // different. Percentages are cleared next because they are worked out and not stored.
        std::erase_if(*all, [](const auto& one) { return one.second.empty(); });
        for (auto& [place, division] : *all)
            for (CentreShare& share : division)
                share.percentage = {};
    }
    // Places must agree one by one, while the shares within a place may be in any order; here
    // every other member counts, dates and job included.
    return std::ranges::equal(stored, follow, [](const auto& one, const auto& other) {
        return one.first == other.first && std::ranges::is_permutation(one.second, other.second);
    });
}

std::int32_t get_mcnumint_from_pnnumint(std::int32_t entry)
{
    // The link to the entry is looked up on the rows, not on the head. The caller above takes 0 as
    // no movement.
    return find_record(DBRB::by_entry(entry))[DBRB::head];
}

Result kill_movcori_from_numint(std::int32_t movement)
{
    return ZRTKillArchFromRecID(DBMC::code, movement);
}

}
