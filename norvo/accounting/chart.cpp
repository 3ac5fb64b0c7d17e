/*
 * An account's card and its list column, for the three levels of the chart. One class serves them
 * all, and type() decides which rules, totals and fields apply. rules() ties the checks to the
 * fields, to_form() brings the stored totals to the form, and to_card() writes them back to the
 * same places. Both find these by worked_totals() and zrt_udp.previous_year, so the year must not
 * change between the two. The levels hang together by their codes: getconto() cuts a code down to
 * an upper level, and a scan from the code and a point finds what is below.
 */
#include "norvo/accounting/chart.h"

#include "common/accounts.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "common/texts.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/prints/ledger_cards.h"
#include "norvo/cards/card.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/key_strokes.h"
#include "records/DBSK.h"
#include "records/TBCO.h"
#include "records/TBXE.h"
#include "rules/account_code.h"
#include "rules/settings.h"

namespace norvo {

using namespace DBSK::FM03;
using DBSK::code_of_account;

// A code of none of the three kinds gives 0, which stored_type() then raises to the lowest level
// it allows.
static int level_of(std::string_view code)
{
    switch (rules::account_kind(code)) {
    case rules::AccountKind::master:
        return lskl::ledger_group;
    case rules::AccountKind::account:
        return lskl::account;
    case rules::AccountKind::sub_account:
        return lskl::sub_account;
    default:
        return 0;
    }
}

constexpr int level_of_accounts = 4;  // the last one of the balance sheet

// What an account has on its unusual side would be lost on any other.
static std::int32_t check_other_line(CardLogic& card)
{
    // A line that isn't found passes: what is refused is one that exists at another level than the
    // fourth.
    const auto line = find_record(TBXE::by_code(card[DBSK::other_layout_line]));
    return !line || line[TBXE::XEli] == level_of_accounts ? 0 : refusal::group_takes_no_accounts;
}

// Accounts stand in the section of their own kind.
static std::int32_t check_grcee(CardLogic& card)
{
    const auto line = find_record(TBXE::by_code(card[DBSK::layout_line]));
    if (!line)
        return 0;
    if (line[TBXE::XEli] != level_of_accounts)
        return refusal::group_takes_no_accounts;
    // Both codes are cut to their first level, and the section's group is compared with the ledger
    // group's kind. A mismatch gives a warning, not a refusal, and if either record is missing
    // nothing is said.
    const auto section = find_record(TBXE::by_code(getconto(line[TBXE::XECD], 1)));
    const auto group = find_record(DBSK::by_code(getconto(card[code_of_account], 1)));
    return section && group && section[TBXE::XEgr] != group[DBSK::kind] ? warning::line_of_other_section : 0;
}

// That of all sub-accounts of this account, where they share one.
static std::string line_shared_below(const std::string& account)
{
    // Sub-accounts without a line don't count: A, none, A gives A, while A, none, B gives an empty
    // string, as does an account with nothing below it.
    std::string shared;
    // The point keeps neighbours out: from 01.1 the scan takes 01.1.5, but not 01.10.5.
    for (const auto& other : scan(DBSK::by_code.beginning(account + '.'))) {
        const std::string line = other[DBSK::layout_line];
        if (!shared.empty() && !line.empty() && line != shared)
            return {};
        if (!line.empty())
            shared = line;
    }
    return shared;
}

namespace {

class AccountCard final : public CardLogic {
    void rules(Rules& r) override;
    int stored_type() override
    {
        const int level = stored()[DBSK::level];  // a file may bring accounts without it
        // The clamp keeps the answer within the three levels, on which the index in heading()
        // depends.
        return std::clamp<int>(
            level ? level : level_of(stored()[DBSK::code_of_account]), lskl::ledger_group, lskl::sub_account);
    }
    void new_card(bool copy) override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t may_delete(std::int32_t account) override;
    Heading heading() override;
    void locked() override { show_button(); }
    void command(Code object, int button) override;
    bool key(const platform::Event& event) override;

    bool is_sub_account() const { return type() == lskl::sub_account; }
    // This refers to the card's own bytes, so what is set through it changes the record that will
    // be stored.
    RecordRef<DBSK::Stored> stored() const { return RecordRef<DBSK::Stored>(card->bytes()); }
    RecordRef<DBSK::Sheet::Stored> sheet() const
    {
        return stored()[DBSK::sheet[zrt_udp.previous_year ? 1 : 0]];
    }
    std::int32_t setmasconto();
    void show_totals();
    void upd_sumsa();
    void allow_totals(bool editable);
    void show_button()
    {
        // A new card and a copy both make arch_scheda_is_new() other than 0, so neither qualifies:
        // there is no stored account to show yet.
        press(id("xbut"),
            is_sub_account() && !arch_scheda_is_new()
                && get_permission(PART::Options::code, right::any) != 0);
    }

    // Kept to tell a line that the card proposed from one that the user chose. The first may be
    // replaced when the code changes, the second stays.
    std::string proposed_line;  // of the balance sheet
};

// The form's fields for the year as it stands, and up to a date.
constexpr struct {
    // The order matters: the first entry belongs to the place that worked_totals() gives, the
    // second to the one after it. show_totals() and to_card() both count on through the stored
    // totals this way.
    TypedField<DBSK::FM03::Stored, rules::Dec> debit;
    TypedField<DBSK::FM03::Stored, rules::Dec> credit;
    TypedField<DBSK::FM03::Stored, holds::Date> date;
} shown_totals[] = {{DAR0, AVE0, DAT0}, {DAR1, AVE1, DAT1}};

}

void AccountCard::rules(Rules& r)
{
    r.required(code_of_account, refusal::code_missing);
    // A blank code passes here because the required field above already answers for it with its
    // own refusal.
    r.test(
        code_of_account,
        [this](CardLogic&) { return blank(code_of_account) || level_of(text(code_of_account)) == type(); },
        refusal::code_against_level);
    r.unique(code_of_account, refusal::code_taken).changed(code_of_account, [this](CardLogic&) {
        return setmasconto();
    });
    if (type() == lskl::ledger_group)
        r.starts_with(DBSK::kind, lskt::assets);
    // What follows needs fields and totals that the upper levels don't use.
    if (!is_sub_account())
        return;
    r.starts_with(DBSK::movement, lskm::free)
        .starts_with(DBSK::of_assets, no)
        .starts_with(DBSK::is_allocated, no);
    r.changed(code_of_account, [this](CardLogic&) {
        const std::string account = getconto(text(code_of_account), lskl::account);
        if (card->is_new()) {  // it is grouped as its account; older ones may have letters that mean nothing
            const std::string grouping = find_record(DBSK::by_code(account))[DBSK::grouping];
            set(DBSK::grouping, find_record(TBCO::by_code(grouping)) ? grouping : "");
        }
        const std::string line = text(DBSK::layout_line);
        // If the code first led to line X and is then retyped, X is still in the field and gives
        // way to the new proposal, even to an empty one. If the user has put Y there, Y stays.
        if (arch_scheda_is_new() == 1 && (line.empty() || line == proposed_line)) {  // a copy has its line
            proposed_line = line_shared_below(account);
            set(DBSK::layout_line, proposed_line);
        }
        return 0;
    });
    r.changed(DBSK::layout_line, check_grcee);
    r.changed(DBSK::other_layout_line, check_other_line);
    // The balances on the form aren't typed, so each change of a debit or credit works them out
    // again.
    r.on({DAR0, AVE0, DAR1, AVE1}, [this](CardLogic&) { upd_sumsa(); });
}

// Shows the names of the upper levels.
std::int32_t AccountCard::setmasconto()
{
    // The loop stops short of the card's own level, so a ledger group looks for nothing and
    // passes. It doesn't end at a missing level, because both name fields must be set for the code
    // as it is now. A blank code isn't refused here, since rules() requires it.
    bool all_found = true;
    for (int level = lskl::ledger_group; level < type(); ++level) {
        const auto upper = find_record(DBSK::by_code(getconto(text(code_of_account), level)));
        set(level == lskl::ledger_group ? PCMA : PCCO, upper[DBSK::description]);
        all_found = all_found && upper;
    }
    return all_found || blank(code_of_account) ? 0 : refusal::upper_level_missing;
}

void AccountCard::new_card(bool)
{
    allow_totals(false);
    show_button();
}

void AccountCard::to_form(bool copy)
{
    // A copy must not take over amounts that were entered on the original. They are cleared in the
    // record before show_totals() reads it.
    if (copy) {
        for (const auto& totals : DBSK::totals)
            stored()[totals].clear();
        for (const auto& amounts : DBSK::sheet)
            stored()[amounts].clear();
    }
    ignore(setmasconto(), "a stored card is shown as it is");
    if (is_sub_account())
        show_totals();
    allow_totals(false);
    show_button();
}

// ---- The totals

void AccountCard::show_totals()
{
    using namespace DBSK::Totals;
    // This is the place of the first shown total; the second is the next one. to_card() has to
    // start from the same place, or it would overwrite another year.
    std::size_t place = worked_totals();
    for (const auto& shown : shown_totals) {
        const auto kept = stored()[DBSK::totals[place++]];
        set(shown.debit, kept[debit]);
        set(shown.credit, kept[credit]);
        set(shown.date, kept[date]);
    }
    set(PCPS, sheet()[DBSK::Sheet::year_before]);
    set(PXPS, sheet()[DBSK::Sheet::other_amount]);
    // An account that doesn't open with its previous balance gets an opening of 0, not an
    // untouched field, because upd_sumsa() adds it in any case.
    const bool adds_previous = opens_with_previous_balance(text(code_of_account));
    const auto previous = stored()[DBSK::totals[database::previous_totals]];
    set(opening, adds_previous ? in_this_years_currency(previous[debit] - previous[credit]) : ::rules::Dec());
    if (form)
        FMSetNote(*form, opening.id, adds_previous ? MGetString(text_id::SKPR) : "");
}

void AccountCard::to_card()
{
    using namespace DBSK::Totals;
    // Stored for every level, so that stored_type() needn't derive it from the code next time.
    stored().set(DBSK::level, type());
    if (!is_sub_account())
        return;
    const CardLogic& typed = *this;
    // The balance is stored without the opening amount, which upd_sumsa() adds on the form alone.
    // With debit 100, credit 30 and opening 50, the record gets 70 and the form shows 120.
    std::size_t place = worked_totals();
    for (const auto& shown : shown_totals)
        stored()[DBSK::totals[place++]]
            .set(debit, typed[shown.debit])
            .set(credit, typed[shown.credit])
            .set(date, typed[shown.date])
            .set(balance, typed[shown.debit] - typed[shown.credit]);
    sheet().set(DBSK::Sheet::year_before, typed[PCPS]).set(DBSK::Sheet::other_amount, typed[PXPS]);
}

void AccountCard::upd_sumsa()
{
    const CardLogic& shown = *this;
    set(SAL0, shown[DAR0] - shown[AVE0] + shown[opening]);
    set(SAL1, shown[DAR1] - shown[AVE1]);
}

void AccountCard::allow_totals(bool editable)
{
    if (!is_sub_account())
        return;
    // The second pair of totals isn't in this list, so unlocking leaves it as it is.
    allow({PXPS, PCPS, DAR0, AVE0, DAT0}, editable);
    // This one follows the company's setting and not the lock, so it is set anew on every call.
    allow({DBSK::is_allocated}, company_status()[SYST::centres_on_all_accounts]);
    for (const auto& shown : shown_totals) {
        check_for_opt_of_misnamed_field(*this, id("DARE"), shown.debit);
        check_for_opt_of_misnamed_field(*this, id("AVER"), shown.credit);
        check_for_opt_of_misnamed_field(*this, id("DATA"), shown.date);
    }
}

// Totals come from the journal; who must correct one unlocks them for this card.
bool AccountCard::key(const platform::Event& event)
{
    if (!is_sub_account() || key_is_cmd_arrow(event) != up_arrow)
        return false;
    // The lock returns with the next card, since new_card() and to_form() both end by calling this
    // with false.
    allow_totals(true);
    return true;
}

// ---- The rest of the card

// The books wouldn't add up without it.
std::int32_t AccountCard::may_delete(std::int32_t number)
{
    const std::string code = record_by_id<DBSK::Stored>(number)[code_of_account];
    if (has_record(DBSK::by_code.beginning(code + '.')))
        return refusal::has_lower_levels;
    // Debit and credit are tested apart, and for every stored total: an account with 100 on each
    // side has a balance of 0 and has moved all the same. Entries count too, even where the totals
    // are blank.
    const Result has_moved = in_any_sharing_company(SYST::own_accounts, [&] {
        const auto account = record_by_id<DBSK::Stored>(number);
        const auto has_total = [&](const auto& place) {
            return !account[place].blank(DBSK::Totals::debit) || !account[place].blank(DBSK::Totals::credit);
        };
        return has_record(DBRN::by_account(code)) || std::ranges::any_of(DBSK::totals, has_total);
    });
    // A failed search comes first, so an account whose movements couldn't be read isn't taken for
    // one without any.
    return !has_moved.ok() ? has_moved.code : has_moved > 0 ? refusal::account_has_moved : 0;
}

Heading AccountCard::heading()
{
    static constexpr const char* levels[] = {"Mastro", "Conto", "Sottoconto"};
    // The names must stand in the order of the levels, which count from 1.
    return {text(DBSK::description), text(code_of_account), levels[type() - 1]};
}

void AccountCard::command(Code object, int)
{
    // The right is asked for again here and doesn't rest on the state of the button.
    if (object == id("xbut") && permitted_from_id(PART::Options::code, right::any))
        partitari_from_form(text(code_of_account));
}

std::unique_ptr<CardLogic> new_account()
{
    return std::make_unique<AccountCard>();
}

std::string amount_in_list(const rules::Dec& amount)
{
    constexpr Kt2DisplayItem width = 20;
    // to_display() reads stored bytes, so the amount passes through a buffer as long as the
    // balance field, at the decimals set for accounts. Trimming then takes off the padding of the
    // fixed width.
    std::array<std::byte, DBSK::Totals::balance.length> stored;
    amount.at(rules::settings().account_decimals()).store(stored);
    return std::string(trim(to_display(stored, item_type::fixed, width | display::separators)));
}

static std::string balance_in_list(ConstBytes record)
{
    // This is the stored balance of the first shown total, hence without the opening amount that
    // the card adds.
    return amount_in_list(
        RecordView<DBSK::Stored>(record)[DBSK::totals[worked_totals()]][DBSK::Totals::balance]);
}

void accounts_list(ListLogic& list)
{
    list.columns = {{"Saldo", 14, balance_in_list, true}};
    list.none_called = "Nessun conto";
    // The levels above them only add up: no field takes one.
    list.suits = [](ConstBytes account) {
        // An answer of 0 means that it is a sub-account, so the comparison isn't a negation.
        return is_subconto(RecordView<DBSK::Stored>(account)[DBSK::code_of_account]) == 0;
    };
}

}
