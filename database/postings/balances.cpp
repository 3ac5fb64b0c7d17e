// The debit and credit totals of accounts, customers and suppliers. A summary account has those of all its
// customers or suppliers.
#include "database/postings/ledger.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "database/summary_account.h"
#include "records/TBXF.h"
#include "rules/account_code.h"

#include <map>

namespace database {

namespace {

struct Movement {
    rules::Dec debit;
    rules::Dec credit;
    DayNumber date = 0;  // 0 when it only takes back

    // The later date wins, so a sum counts as posted as soon as one part of it is. Taking back 100
    // and posting 120 on day 5000 gives a debit of 20 with date 5000.
    Movement& operator+=(const Movement& more)
    {
        return *this = {debit + more.debit, credit + more.credit, std::max(date, more.date)};
    }
};

using Movements
    = std::map<std::pair<std::string, std::size_t>, Movement>;  // by account and place of the totals

}

static void move_totals(Filed<DBSK::Stored>& account, std::size_t place, const Movement& movement)
{
    using namespace DBSK::Totals;
    auto totals = account[DBSK::totals[place]];
    totals.add(debit, movement.debit).add(credit, movement.credit);
    // The balance is worked out anew from both totals, so even a movement of nothing puts it
    // right. The date never goes back: taking an entry away lowers the totals but leaves its date.
    totals.set(balance, totals[debit] - totals[credit]).set(date, std::max(totals[date], movement.date));
}

static void move_totals(Record<DBCF::Stored>& party, std::size_t place, const Movement& movement)
{
    using namespace DBCF::Totals;
    auto totals = party[DBCF::totals[place]];
    totals.add(debit, movement.debit).add(credit, movement.credit);
    totals.set(balance, totals[debit] - totals[credit]).set(date, std::max(totals[date], movement.date));
}

// What is only taken back may name an account that is gone.
static void move_account(Books& books, std::string_view code, std::size_t place, const Movement& movement,
    std::int32_t when_missing)
{
    auto account = books.find(DBSK::by_code(code));
    if (!account && movement.date != 0)
        books.refuse(when_missing);
    if (!account)
        return;
    move_totals(*account, place, movement);
    books.write(*account);
}

static void move_party(Books& books, std::string_view code, std::size_t place, const Movement& movement)
{
    auto party = books.find(DBCF::by_code(code));
    if (!party && movement.date != 0)
        books.refuse(refusal::not_in_archive);
    if (!party)
        return;
    move_totals(*party, place, movement);
    books.write(*party);
    move_account(books, summary_account_of(*party, books.fixed_codes()), place, movement,
        refusal::fixed_accounts_missing);
}

enum class Doing { post, take_back };

static void gather(Movements& movements, const StoredEntry& entry, Doing doing)
{
    // The year is part of the key, so an entry that changes year is taken from one set of totals
    // and added to the other.
    const std::size_t place = entry.head[DBPN::previous_year] ? previous_totals : current_totals;
    const DayNumber date = doing == Doing::post ? entry.head[DBPN::date] : DayNumber {0};
    const auto counted = [&](const rules::Dec& amount) { return doing == Doing::post ? amount : -amount; };
    for (const auto& row : entry.rows) {
        movements[{row[DBRN::debit_account], place}] += {counted(row[DBRN::debit]), {}, date};
        movements[{row[DBRN::credit_account], place}] += {{}, counted(row[DBRN::credit]), date};
    }
}

// A new entry has no before, a deleted one no after. Both are netted before anything is written,
// so each code is moved once per year. An account with the same amounts in both nets to 0 but
// keeps the posting date, and so must still exist.
void post_balances(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    Movements movements;
    if (before)
        gather(movements, *before, Doing::take_back);
    if (after)
        gather(movements, *after, Doing::post);
    for (const auto& [where, movement] : movements) {
        const auto& [code, place] = where;
        const rules::AccountKind kind = rules::account_kind(code);
        // Parties come first, as their records lie in another archive. Of the rest only
        // sub-accounts are moved; another code is refused when posted, unless it is empty or
        // special, and ignored when only taken back.
        if (is_party(code))
            move_party(books, code, place, movement);
        else if (kind == rules::AccountKind::sub_account)
            move_account(books, code, place, movement, refusal::not_in_archive);
        else if (!code.empty() && kind != rules::AccountKind::special && movement.date != 0)
            books.refuse(refusal::account_needed);
    }
}

// ---- A customer or supplier that changes its summary account takes its totals along

static void move_between(
    Books& books, const std::string& from, const std::string& to, std::size_t place, const Movement& all)
{
    // Without a date it is 0, so an old summary account that is gone is passed over and the
    // refusal code 0 is never used.
    move_account(books, from, place, {-all.debit, -all.credit}, 0);
    // Here the totals bring their date along, so a missing new account is refused if they have
    // one.
    move_account(books, to, place, all, refusal::fixed_accounts_missing);
}

static Movement totals_of(RecordView<DBCF::Stored> party, std::size_t place)
{
    const auto totals = party[DBCF::totals[place]];
    return {totals[DBCF::Totals::debit], totals[DBCF::Totals::credit], totals[DBCF::Totals::date]};
}

// The totals moved are those of before, while after only tells the new summary account. That lets
// post_party pass another company's record as before together with the card just written.
static void follow_summary(
    Books& books, const Record<DBCF::Stored>& before, const Record<DBCF::Stored>& after)
{
    const auto fixed = books.fixed_codes();
    const std::string from = summary_account_of(before, fixed);
    const std::string to = summary_account_of(after, fixed);
    if (from != to)
        for (const std::size_t place : {current_totals, previous_totals})
            move_between(books, from, to, place, totals_of(before, place));
}

void post_party(Books& books, const Record<DBCF::Stored>* before, Record<DBCF::Stored>* after)
{
    if (!after)
        return;
    // Only totals whose bytes differ are touched. The empty movement adds nothing and, with its
    // date of 0, keeps the date that is there.
    for (const std::size_t place : {current_totals, previous_totals})
        if (!before
            || !std::ranges::equal(
                (*before)[DBCF::totals[place]].bytes(), (*after)[DBCF::totals[place]].bytes()))
            move_totals(*after, place, {});  // totals typed on the card get their balance
    if (!before)
        return;
    follow_summary(books, *before, *after);
    // The other companies share the card but have totals and fixed codes of their own, so each
    // moves what it has. They are visited only when the card's own choice of summary changes.
    if ((*before)[DBCF::summary] != (*after)[DBCF::summary])
        books.each_other_company([&](Books& theirs) {
            if (const auto party = theirs.read<DBCF::Stored>((*before)[any_card::number]))
                follow_summary(theirs, *party, *after);
        });
}

void follow_summary_accounts(Books& books, RecordView<TBXF::Stored> before, RecordView<TBXF::Stored> after)
{
    const auto is_other = [&](const auto& summary) { return before[summary] != after[summary]; };
    if (std::ranges::none_of(TBXF::customer_summaries, is_other)
        && std::ranges::none_of(TBXF::supplier_summaries, is_other))
        return;
    // Summed by old account, new account and year, so each pair is moved once however many parties
    // share it: 300 customers that change together make two moves, one per year, instead of 600.
    std::map<std::tuple<std::string, std::string, std::size_t>, Movement> moving;
    books.each(
        DBCF::by_code.beginning("C"), DBCF::by_code.beginning("F"), [&](const Filed<DBCF::Stored>& party) {
            const std::string from = summary_account_of(party, before);
            const std::string to = summary_account_of(party, after);
            if (from != to)
                for (const std::size_t place : {current_totals, previous_totals})
                    moving[{from, to, place}] += totals_of(party, place);
            return true;
        });
    for (const auto& [way, all] : moving) {
        const auto& [from, to, place] = way;
        move_between(books, from, to, place, all);
    }
}

}
