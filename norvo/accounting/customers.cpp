/*
 * Runs the card of one customer or supplier: it reacts to what is typed, gives out codes, asks
 * about doubtful cards before a save, and decides what can be deleted and which buttons work. A
 * stored record comes in through to_form and goes back through to_card, while rules ties typed
 * fields to the methods that work out the others. On a save, check takes the number, checked asks
 * the person, still_right makes sure that the code is still free and remembers what was stored,
 * and after_save compares with that. Later steps rely on members that earlier ones have set, above
 * all the number in taken. Shared by all cards are the last letter used and the actions that other
 * areas offer for the buttons.
 */
#include "norvo/accounting/customers.h"

#include "common/corrections.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/texts.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/object_calls.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/banks.h"
#include "norvo/accounting/credit.h"
#include "norvo/accounting/customer_years.h"
#include "norvo/accounting/customers_bank.h"
#include "norvo/accounting/fees/payees.h"
#include "norvo/accounting/iban_window.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/key_strokes.h"
#include "norvo/session/text_lines.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/nations.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBLI.h"
#include "records/DBOR.h"
#include "records/TBTC.h"
#include "records/TBZO.h"
#include "rules/account_code.h"
#include "rules/bank_account.h"
#include "rules/exposure.h"
#include "rules/money.h"
#include "rules/vat_number.h"

#include <algorithm>
#include <map>

namespace norvo {

using namespace DBCF;
using namespace DBCF::FM01;

static constexpr int summary_accounts = 5;  // of customers; as many of suppliers are stored behind them

// ---- Codes

// 37 is C00037; the first five digits of a longer number.
static std::string orvo_upd_default_cfcode(std::int32_t number)
{
    return "C" + with_zeros(std::to_string(number).substr(0, 5), 5);
}

// Beyond five digits codes come again: then it is the next free one, or none.
static std::optional<std::string> free_code(char letter, std::int32_t number)
{
    // Up to here a number gives its code unseen: nobody looks whether a record has it already.
    constexpr std::int32_t highest = 99'999;
    // Takes the C off the default code and puts the wanted letter there: F and 37 give F00037.
    const auto with_letter
        = [&](std::int32_t digits) { return letter + orvo_upd_default_cfcode(digits).substr(1); };
    if (number <= highest)
        return with_letter(number);
    // The search starts at the first five digits: 123456 begins at 12345, goes on to 99999 and
    // then from 00001.
    const std::int32_t first = std::stoi(orvo_upd_default_cfcode(number).substr(1));
    // The remainder is taken before 1 is added, so 99999 is followed by 1 and 00000 never comes
    // up. Each code is tried once, and the loop ends even when all are in use.
    for (std::int32_t step = 0; step < highest; ++step)
        if (const auto code = with_letter((first - 1 + step) % highest + 1); !has_record(DBCF::by_code(code)))
            return code;
    return {};
}

// Reads the shared data anew before it looks up the number. Callers add 1 to get the next
// proposal.
static std::int32_t last_number()
{
    for (const Result& read :
        {ZRTUpdate_Local_CmmnData(zrt_udp.common), ZRTUpdate_Local_Systatus(zrt_udp.status)})
        ignore(read, "the number is only a proposal; the right one is taken when the card is saved");
    return get_current_hULFO();
}

// A blank code passes, since the required rule on the same field refuses it.
static bool is_party(CardLogic& card)
{
    return card.blank(CFCD) || database::is_party(card.text(CFCD));
}

// ---- The card

static char last_letter = 'C';  // who writes suppliers goes on with them

namespace {

// One object can serve several cards in turn, so new_card and to_form reset what belongs to the
// card before. Whether there is a window decides if questions and messages come up.
class Customer : public CardLogic {
public:
    void rules(Rules&) override;
    void new_card(bool copy) override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    std::int32_t checked() override;
    Result still_right() override;
    std::int32_t may_delete(std::int32_t party) override;
    void after_save(bool was_new) override;
    void idle() override;
    bool key(const platform::Event& event) override;
    void locked() override;
    Heading heading() override;
    void command(Code object, int button) override;

private:
    void set_start_values();
    void follow_zone();
    void take_letter();
    std::int32_t take_nation_of_number();
    void show_settings();
    void take_shared_rights();
    Result take_number();
    bool is_supplier() const { return text(CFCD).starts_with('F'); }
    char letter() const { return is_supplier() ? 'F' : 'C'; }
    void show_opening_balance();
    void upd_cfsumsa();
    void cfupdfidores();
    void update_iban();
    void update_cin();
    void take_new_iban();
    bool has_no_number() const { return blank(CFPI) && blank(CFcf); }
    std::vector<Record<DBCF::Stored>> others_like_it() const;
    std::string question_about_other_firm() const;
    void show_buttons();

    // Lets the button for a new IBAN work: true on a new card and after locked, false again when
    // to_form brings in a record.
    bool can_change = false;
    std::int32_t proposed = 0;  // numbers of new cards; 0 = none
    // The number that was really drawn for this card. It stays after a refused save, so that the
    // next attempt doesn't use up another; 0 means that none is drawn yet.
    std::int32_t taken = 0;
    std::int32_t nation_of_number = 0;  // that a VAT number has said on this card
    std::string original;               // of a copy
    std::string typed_code;             // when another one was saved in its place
    std::string agent_of_zone;          // that a zone has proposed on this card
    // This and the two below hold the stored values that still_right reads and after_save compares
    // with the card.
    std::string former_bank;
    std::string former_terms;
    std::string former_site;
    std::string left_behind;  // to be told once the card says that it is saved
};

}

// Handlers that have nothing to refuse use the comma operator: the call runs, and the handler
// gives back 0.
void Customer::rules(Rules& r)
{
    r.changed(CFCD, [this](CardLogic&) { return take_letter(), 0; });
    r.required(CFCD, refusal::neither_customer_nor_supplier)
        .test(CFCD, is_party, refusal::neither_customer_nor_supplier)
        .unique(CFCD, refusal::code_taken);
    r.on({}, [this](CardLogic&) { show_settings(); });
    r.test(
        summary, [](CardLogic& card) { return card[summary] >= 1 && card[summary] <= summary_accounts; },
        refusal::outside_1_to_5);
    r.changed(CFPV, [](CardLogic& card) { return card.set(CFPF, card[CFPV]), 0; });
    // CFPF alone decides which fields are open. CFPV is listed because the rule above copies it
    // there.
    r.on({CFPV, CFPF}, [](CardLogic& card) {
        card.allow({CFCM, CFNM, CFDN, CFSE, CFCU, CFPN, CFNS}, card[CFPF]);
    });
    r.copy_if_blank(CFDE, CFCM);
    r.changed(CFNM, [](CardLogic& card) {
        // Either order counts: with the first line "Rossi Mario" or "Mario Rossi" nothing is
        // added, with "Rossi" alone the second line gets "Mario".
        const std::string surname = folded(card.text(CFCM)), name = folded(card.text(CFNM));
        const std::string first_line = folded(card.text(CFDE));
        const bool has_both = first_line.find(surname + ' ' + name) != first_line.npos
            || first_line.find(name + ' ' + surname) != first_line.npos;
        if (card.blank(CFDX) && !has_both)  // else the papers would have the name twice
            card.set_text(CFDX, card.text(CFNM));
        return 0;
    });
    r.changed(CFNA, [](CardLogic& card) { return card.set(CFCI, iso_place(card[CFNA])), 0; });
    // Blank is fine; otherwise the code must fill its field to the last character.
    r.test(
        CFuu, [](CardLogic& card) { return card.blank(CFuu) || card.text(CFuu).size() == CFuu.length; },
        refusal::office_code_has_six);
    // CFRE is open for Italy alone, as the rule further down says, so what was chosen there
    // doesn't outlive a change of country.
    for (const FieldId country : {CFNA, CFCI})
        r.changed(country, [](CardLogic& card) { return card.clear(CFRE), 0; });
    r.changed(CFPI, [this](CardLogic&) { return take_nation_of_number(); });
    for (const FieldId typed : std::initializer_list<FieldId> {CFNA, CFCI, CFPI})
        r.changed(typed, [](CardLogic& card) { return take_country_off(card, CFPI, card[CFCI]), 0; });
    r.on({CFCI, CFNA}, [](CardLogic& card) {
        card.allow({CFRE}, card[CFCI] == italian_iso_code);
        check_vat_number_of(card, CFPI, card[CFCI]);
    });
    r.lookup(CFZN, TBZO::code).lookup(CFli, DBLI::code);
    r.changed(CFZN, [this](CardLogic&) { return follow_zone(), 0; });
    r.changed(CFCB, [this](CardLogic&) { return update_cin(), 0; });
    r.changed(CFCC, [this](CardLogic&) { return update_cin(), 0; });
    // The IBAN shown is put together from these four, so a change in any of them builds it again.
    r.on({CFCB, CFCC, CFII, CFIC}, [this](CardLogic&) { update_iban(); });
    r.on({CFD0, CFA0, CFD1, CFA1}, [this](CardLogic&) { upd_cfsumsa(); });
    r.on({CFFI}, [this](CardLogic&) { cfupdfidores(); });
    r.enable({CFPX}, CFPE, yes).protect({CFTZ}, CFE3, yes).enable({CFTV}, CFNL, yes);
    r.on({CFEM}, [this](CardLogic&) { show_buttons(); });
}

// The letter makes the proposed customer a supplier; the digits go on by themselves.
void Customer::take_letter()
{
    // Without a proposed number, as on a stored card or where codes aren't automatic, the typed
    // code stays as it is. So does one that begins with neither letter.
    const std::string typed = text(CFCD);
    const bool has_letter = typed.starts_with('C') || typed.starts_with('F');
    if (!proposed || !has_letter)
        return;
    // A whole code is kept without a window, on a stored card, or when a record has it. What goes
    // on is the letter alone, or a free code typed by hand: with 37 proposed, both F and F12
    // become F00037.
    if (typed.size() > 1 && (!window || !arch_scheda_is_new() || has_record(DBCF::by_code(typed))))
        return;  // one that is taken is refused
    // A number already drawn comes before the proposal, so the letter can still be changed after a
    // refused save without losing it. If no code is free, the typed one stays.
    std::string code = free_code(typed[0], taken ? taken : proposed).value_or(typed);
    // Forgetting the drawn number lets take_number draw another at the next save.
    if (window && has_record(DBCF::by_code(code))) {  // a colleague's by now
        taken = 0;
        proposed = last_number() + 1;
        code = free_code(typed[0], proposed).value_or(typed);
    }
    set(CFCD, code);
    // Told only to someone who typed more than the letter and got something else; a lone letter is
    // the normal way.
    if (CardWindow* const own = typed.size() > 1 && typed != code ? open_card_window(*archive) : nullptr)
        own->tell("Il numero lo dà Norvo: scegli solo la lettera, C o F.");
}

// A number that was another firm's is typed again, and says its country anew.
std::int32_t Customer::take_nation_of_number()
{
    // True while the card's nation is still the one that an earlier number set. That nation then
    // doesn't count as chosen by the person, and 0 is passed on in its place.
    const bool is_by_number = nation_of_number != 0 && (*this)[CFNA] == nation_of_number;
    std::int32_t nation = nation_typed_in(*this, CFPI, is_by_number ? 0 : (*this)[CFCI]);
    // A number without a country that passes the check is Italian. After a German number had set
    // Germany, typing an Italian one brings the card back to Italy; without this Germany would
    // stay.
    if (nation == 0 && is_by_number && rules::check_vat_number(text(CFPI)) == rules::VatNumber::good)
        nation = italy;
    if (nation == 0)
        return 0;
    // Remembered so that the next number typed may replace this nation, while one chosen by hand
    // is left alone.
    nation_of_number = nation;
    set(CFNA, nation);
    return typed(CFNA);
}

// A zone brings its agent where none stands yet. That of a zone which was the wrong one isn't meant.
void Customer::follow_zone()
{
    // If zone A brought agent 01, a change to zone B may replace him; an agent 07 typed by hand
    // stays.
    if (!blank(CFAG) && text(CFAG) != agent_of_zone)
        return;
    // Kept beside the field, as it is the one way to tell a proposed agent from a typed one later.
    agent_of_zone = find_record(TBZO::by_code(text(CFZN)))[TBZO::ZOag];
    set(CFAG, agent_of_zone);
}

void Customer::show_settings()
{
    // The number is put back on the card with whatever letter is there. When no code is free the
    // present one stays.
    if (proposed && arch_scheda_is_new())  // a template brings the letter, not its old number
        set(CFCD, free_code(letter(), proposed).value_or(text(CFCD)));
    const auto status = company_status();
    set(CFW1, status[SYST::vat_year]);
    set(CFW2, status[SYST::vat_year] + 1);
    set(CFW3, status[SYST::vat_lists_year]);
    set(CFW4, status[SYST::vat_lists_updated]);
    // The summary account can be chosen only where documents post to the accounts.
    allow({summary}, status[SYST::posts_to_accounts]);
    // Totals are closed to typing at first; the key handler below opens them for one card.
    allow({CFSA, CFD0, CFA0, CFT0}, false);
    // Comes after the calls to allow, here as in key: those open fields for everyone, this looks
    // at the person's own rights.
    take_shared_rights();
}

// Who may not change totals may not do so in any archive: these rights have names of their own.
void Customer::take_shared_rights()
{
    // One name covers the same total in both years: DARE stands for CFD0 and CFD1 alike.
    static constexpr std::pair<Code, Field> named[] = {{id("DARE"), CFD0}, {id("DARE"), CFD1},
        {id("AVER"), CFA0}, {id("AVER"), CFA1}, {id("DATA"), CFT0}, {id("DATA"), CFT1}, {id("SALD"), CFS0},
        {id("SALD"), CFS1}, {id("CFI1"), CFI5}, {id("CFI2"), CFI6}};
    for (const auto& [name, field] : named)
        check_for_opt_of_misnamed_field(*this, name, field);
}

// ---- New cards

void Customer::set_start_values()
{
    // Each yes-or-no field gets a definite answer here. A copy doesn't come this way and keeps
    // those of its original.
    for (const auto& answer : {CFPV, CFPF, CFPE, CFim, CFwb, CFrd, CFE3, CFNL})
        set(answer, false);
    for (const auto& answer : {CFsp, CFdt, CFal})
        set(answer, true);
    for (const auto& choice : {summary, CFTV})
        set(choice, 1);
    set(CFNA, italy);
    set(CFCI, italian_iso_code);
    // Set only if the table has this record, or the new card would name terms that don't exist.
    static constexpr std::string_view usual_delivery = "01";
    if (has_record(TBTC::by_code(usual_delivery)))
        set(delivery_terms, usual_delivery);
    set(CFbz, proposed_bank());
}

void Customer::new_card(bool copy)
{
    can_change = true;
    taken = 0;
    nation_of_number = 0;
    proposed = 0;
    agent_of_zone.clear();
    typed_code.clear();
    // Must be read before the code is replaced further down; question_about_other_firm finds the
    // original by it.
    original = copy ? text(CFCD) : "";
    // A payee bears the code of the supplier he was made with, so a copy must not keep that of its
    // original.
    if (copy)
        clear(CFPX);
    else
        set_start_values();
    // Proposed stays 0 from here on, and with that take_letter, show_settings and take_number
    // leave the code to the person.
    if (!company_status()[SYST::automatic_codes])
        return;
    // A copy stays what its original was. Without a window the letter is C, whatever was last
    // saved by hand.
    const char first = copy ? letter() : window ? last_letter : 'C';
    // Nothing is drawn yet: a card that is given up uses no number.
    proposed = last_number() + 1;
    set(CFCD, free_code(first, proposed).value_or(""));
}

// Lists that come in have codes of their own; the numbers go on behind the highest.
static Result pass_over(const std::string& code, std::int32_t proposed)
{
    // The std::min keeps substr from throwing on an empty code.
    const std::string digits = code.substr(std::min<std::size_t>(code.size(), 1));
    // A code such as CABC has no number and counts as 0, which moves nothing on.
    const bool is_numbered = !digits.empty() && std::ranges::all_of(digits, is_digit);
    const std::int32_t number = is_numbered ? std::stoi(digits) : 0;
    // With 38 proposed, C00050 moves the numbering on to 50, while C00012 lies behind it and
    // changes nothing.
    return number < proposed ? Result(0) : ZRTUpdateULXX(number, 0);
}

// One number for each new card, however often its save is refused. Another user may have taken the proposed
// one; the first letter stays as it was typed.
Result Customer::take_number()
{
    // Nothing to draw for a stored card, for codes typed by hand, or when an earlier attempt has
    // drawn already.
    if (!arch_scheda_is_new() || !proposed || taken)
        return 0;
    // A code that differs from the proposal came with the import and is kept; the numbering only
    // follows it.
    if (unattended() && text(CFCD) != free_code(letter(), proposed))
        return pass_over(text(CFCD), proposed);
    // The number that comes back may be another than the proposed one, so the code is made anew
    // from it.
    const Result number = ZRTUpdateULXX(proposed, 0);
    if (!number.ok())
        return number;
    const std::string typed = text(CFCD);
    const auto code = free_code(letter(), number.code);
    if (!code)
        return refusal::no_free_party_code;
    // Set only once a code was found, so a failure above leaves the card without a drawn number.
    taken = number;
    if (*code != typed) {
        // The first code is the one the person saw. If C00040 becomes C00041 and then C00042, the
        // message tells of C00040 and C00042.
        if (typed_code.empty())
            typed_code = typed;
        set(CFCD, *code);
    }
    return 0;
}

// Others may have written a card with this code since: an import brings hundreds at a time. A payee that was
// made with the card bears its code.
Result Customer::still_right()
{
    // Read before the save, as afterwards the stored record holds the new values.
    const auto before = record_by_id<DBCF::Stored>(card->id());
    former_bank = before[CFCB];
    former_terms = before[DBCF::payment];
    former_site = before[CF1c];
    // With a payee on the card the code has to stay, because his is made from its digits.
    if (unattended() || !arch_scheda_is_new() || !taken || !blank(CFPX))
        return 0;
    // Each round draws one more number until no record has the code.
    while (has_record(DBCF::by_code(text(CFCD)))) {
        // Without this take_number would return at once and the loop would see the same code
        // again.
        taken = 0;
        if (const Result number = take_number(); !number.ok())
            return number;
        // The bytes to be written were filled before this, so the new code has to go there as well
        // as into the form.
        RecordRef<DBCF::Stored>(card->bytes()).set(CFCD, text(CFCD));
    }
    return 0;
}

void Customer::after_save(bool was_new)
{
    // Imports have no window and leave the person's letter as it was.
    if (was_new && window)
        last_letter = letter();
    if (was_new && window && !typed_code.empty())
        GenericAlert(
            "Il codice Cliente-Fornitore è stato modificato da " + typed_code + " a " + text(CFCD) + ".", 1,
            id("cont"));
    typed_code.clear();
    // What follows concerns places that still use old values, which a new card can't have.
    if (was_new || !window)
        return;
    if (text(CFCB) != former_bank)
        offer_new_bank(text(CFCD), former_bank);
    // Joins what is found into one message, as in "Pagamento di prima in: … . Destinazione di
    // prima in: …". An empty answer adds nothing.
    const auto note = [this](const std::string& what, const std::string& where) {
        if (!where.empty())
            left_behind += (left_behind.empty() ? "" : ". ") + what + " di prima in: " + where;
    };
    if (text(DBCF::payment) != former_terms)
        note("Pagamento", left_on_terms(text(CFCD), former_terms));
    // Asked for customers alone. Where no site was stored, the search goes by CFin as it now
    // stands on the card.
    if (!is_supplier() && text(CF1c) != former_site)
        note("Destinazione", left_at_destination(text(CFCD), former_site.empty() ? text(CFin) : former_site));
}

void Customer::idle()
{
    // The exchange empties the text while handing it over, so it is told once.
    if (!left_behind.empty())
        open_card_window(*archive)->tell(std::exchange(left_behind, {}));
}

// ---- Between record and form

void Customer::to_form(bool copy)
{
    can_change = false;
    nation_of_number = 0;
    agent_of_zone.clear();
    // History goes before years_to_form runs, or the copy would show the totals of its original.
    // The fields cleared by name include the credit already used.
    if (copy) {
        clear_years(*this);
        for (const FieldId field : {CFf1, CFf2, CFf3, CFI1, CFI2, CFI3, CFI4, CFI5, CFI6})
            clear(field);
    }
    years_to_form(*this);
    // Suppliers are stored as 6 to 10 and shown as 1 to 5, so 7 appears as 2. Values outside that
    // range are shown as stored.
    if (const int account = (*this)[summary];
        is_supplier() && account > summary_accounts && account <= 2 * summary_accounts)
        set(summary, account - summary_accounts);
    show_opening_balance();
}

void Customer::to_card()
{
    years_to_card(*this);
    // The way back: 2 on a supplier's form is stored as 7. Only the record's bytes change, since
    // the rule on this field accepts 1 to 5.
    if (const int shown = (*this)[summary]; is_supplier() && shown > 0 && shown <= summary_accounts)
        RecordRef<DBCF::Stored>(card->bytes()).set(summary, shown + summary_accounts);
}

// ---- What the card shows of its own accord

Heading Customer::heading()
{
    // With a town the second line reads "C00037 · Roma", without one just the code.
    const std::string town = blank(CFlo) ? "" : " · " + text(CFlo);
    return {text(CFDE), text(CFCD) + town, is_supplier() ? "Fornitore" : "Cliente"};
}

// Until the previous year is closed its balance may count as this one's opening.
void Customer::show_opening_balance()
{
    const bool adds_previous = adds_previous_balances();
    if (form)
        FMSetNote(*form, CFSA.id, adds_previous ? MGetString(text_id::SKPR) : "");
    // Otherwise the field keeps the opening balance it has.
    if (adds_previous)
        set(CFSA, in_this_years_currency(previous_balance(*this)));
}

// This year counts the opening balance: debit 500, credit 200 and opening 100 give 400. The
// previous year is debit less credit alone.
void Customer::upd_cfsumsa()
{
    set(CFS0, (*this)[CFD0] - (*this)[CFA0] + (*this)[CFSA]);
    set(CFS1, (*this)[CFD1] - (*this)[CFA1]);
}

void Customer::cfupdfidores()
{
    // A record made from the form, so that the credit left follows amounts which aren't saved yet.
    Record<DBCF::Stored> shown;
    shown.set(CFCD, text(CFCD));
    for (const auto& amount : {CFFI, CFf1, CFf2, CFf3})
        shown.set(amount, (*this)[amount]);
    // Worked out even without a limit; the line below then shows zero in its place.
    const rules::LireEuro left = remaining_credit(shown);
    set(CFFR, blank(CFFI) ? rules::LireEuro() : left);
    // What is left, less the limit, plus all that is used: with a limit of 1000, 500 used and 600
    // left, 100 is covered already.
    rules::LireEuro not_owed = rules::sum(left, -(*this)[CFFI]);
    for (const auto& used : {CFf1, CFf2, CFf3})
        not_owed = rules::sum(not_owed, (*this)[used]);
    set(already_covered, not_owed);
    // The sign is read in the currency of the accounts. The mark shows when the credit is
    // overdrawn, but never without a limit.
    const bool passed = (get_valuta_di_conto() == rules::Currency::euro ? left.euro : left.lire).sign() < 0;
    if (record)
        WMShowIf(record, id("FIDO"), passed && !blank(CFFI));
}

// ---- The bank

void Customer::update_cin()
{
    // No account, no control letter; the check digits stay as they are.
    if (blank(CFCC))
        return set(CFII, "");
    const auto bank = find_record(DBBA::by_code(text(CFCB)));
    // With an unknown bank nothing can be worked out, and what was typed remains.
    if (!bank)
        return;
    const rules::Iban account = rules::account_at(bank, text(CFCC), text(CFIC));
    set(CFII, account.cin);
    set(CFIC, account.check_digits);
}

void Customer::update_iban()
{
    // An unknown bank gives empty parts, so the field still shows those that the card itself has.
    const Branch bank = find_branch(text(CFCB)).value_or(Branch());
    const std::string account = rules::full_account(text(CFCC));
    set(XXib, rules::joined({bank.country, text(CFIC), text(CFII), bank.abi, bank.cab, account}));
}

// The caret goes to what the IBAN has filled.
void Customer::take_new_iban()
{
    // The new bank's code is made from this one, and a letter alone isn't enough for that.
    const std::string code = text(CFCD);
    if (code.size() < 2) {
        GenericAlert(
            "E' necessario inserire il codice cliente-fornitore prima di poter creare un nuovo codice IBAN!",
            1, id("fmbt"));
        return;
    }
    // This local name hides the member taken, the drawn number, for the rest of the method. If
    // nothing comes back from the window the card stays as it is.
    const auto taken = open_cf_ibanw(bank_code_for(code));
    if (!taken)
        return;
    set(CFCB, taken->bank_code);
    set(CFIC, taken->parts.check_digits);
    set(CFII, taken->parts.cin);
    set(CFCC, taken->parts.account);
    update_iban();
    // The values came from another window and not from typing here, so the card is marked as
    // changed by hand.
    changed = true;
    WM_Focus(window, record, id("FM01"), FMFieldNumber(*form, CFCB.id));
}

// ---- Saving

std::int32_t Customer::check()
{
    // First, because a card without a code can't be saved. If a later test refuses, the number
    // stays drawn for the next attempt.
    if (const Result number = take_number(); !number.ok())
        return number;
    // The account is tested as control letter, ABI, CAB and account number in a row. A bank that
    // isn't found is not tested, and the person may save in spite of the warning.
    if (const auto bank = find_branch(text(CFCB)))
        if (rules::check_bban(text(CFII) + bank->abi + bank->cab + text(CFCC)) < 0
            && !goes_on(refuse_at(CFCC, warning::wrong_bank_account)))
            return warning::wrong_bank_account;
    // The first field of each list is the addressee; the others make sense only with him.
    const std::vector<FieldId> addresses[]
        = {{CF1a, CF1b, CF1c, CF1d, CF1p, CF1r}, {CF2a, CF2b, CF2c, CF2d, CF2p, CF2r}};
    for (const auto& address : addresses) {
        const bool has_more = std::any_of(
            address.begin() + 1, address.end(), [this](FieldId field) { return !blank(field); });
        if (has_more && blank(address[0]))
            return refuse_at(address[0], warning::addressee_missing);
    }
    return 0;
}

// A site bears its firm's name, or names it as its company.
static bool are_of_same_firm(RecordView<DBCF::Stored> one, RecordView<DBCF::Stored> other)
{
    // "Rossi" and "Rossi Milano" count as one firm, in either order. So do two cards that name the
    // same company, but not two that name none, which is why a blank is ruled out first.
    const std::string name = folded(one[CFDE]);
    const std::string other_name = folded(other[CFDE]);
    return name.starts_with(other_name) || other_name.starts_with(name) || other[CFlk] == one[CFCD]
        || (!one.blank(CFlk) && (one[CFlk] == other[CFCD] || one[CFlk] == other[CFlk]));
}

// Customers beside a customer, and suppliers beside a supplier. A number that the card had before was asked
// about. Who types a new one without any has only the name.
std::vector<Record<DBCF::Stored>> Customer::others_like_it() const
{
    // The stored state, to tell a number typed now from one that was there before.
    const auto before = record_by_id<DBCF::Stored>(card->id());
    std::vector<Record<DBCF::Stored>> others;
    // Looks by one key, and not at all once an earlier key has found someone: VAT number first,
    // then tax code, then name.
    const auto look = [&](const auto& key, const auto& number) {
        const std::string typed = text(number);
        // Blank numbers and those of zeros alone are passed over, as many cards may share them.
        if (!others.empty() || typed == before[number] || typed.find_first_not_of('0') == typed.npos)
            return;
        for (const auto& party : scan(key(typed)))
            if (party[CFCD] != text(CFCD) && party[CFCD].starts_with('F') == is_supplier())
                others.push_back(party);
    };
    look(by_vat_number, CFPI);
    look(by_tax_code, CFcf);
    if (arch_scheda_is_new() == 1 && has_no_number())
        look(by_name, CFDE);
    return others;
}

// Two people write one street in two ways, but not its number.
static bool may_be_same_site(RecordView<DBCF::Stored> one, RecordView<DBCF::Stored> other)
{
    // A blank on either side contradicts nothing; it takes two filled fields that differ to make
    // two sites.
    const auto agrees = [&](const auto& field, const auto& as_compared) {
        return one.blank(field) || other.blank(field) || as_compared(one[field]) == as_compared(other[field]);
    };
    const auto digits = [](const std::string& text) { return string_copy_to_integer_cstring(text); };
    // A card that names its company is a site on purpose and is never taken for a twin.
    return one.blank(CFlk) && other.blank(CFlk) && agrees(CFlo, folded) && agrees(CFin, digits)
        && agrees(CFuu, folded);
}

// What a copy still has of its original, or a new card of the one that was there. Where firms of two names
// have the same number it is a group's, and nobody is asked again.
std::string Customer::question_about_other_firm() const
{
    std::vector<Record<DBCF::Stored>> others = others_like_it();
    // A copy whose numbers match nobody new is still held against its original, which may have
    // left its bank or e-mail behind.
    if (others.empty() && arch_scheda_is_new() && !original.empty())
        others.push_back(find_record(DBCF::by_code(original)));
    if (others.empty())
        return {};
    const auto& other = others.front();
    // Filled from the form, with just the fields that the two comparisons read.
    Record<DBCF::Stored> own;
    for (const auto& field : {CFCD, CFDE, CFlk, CFlo, CFin, CFuu})
        own.set(field, text(field));
    const auto is_of_own = [&](const auto& party) { return are_of_same_firm(own, party); };
    const auto is_of_other = [&](const auto& party) { return are_of_same_firm(other, party); };
    // Typed at two desks, or once more
    const auto twin = std::ranges::find_if(others, [&](const auto& party) {
        return arch_scheda_is_new() == 1 && is_of_own(party) && may_be_same_site(own, party);
    });
    // A likely twin is asked about before anything else, even where the firm is the same.
    if (twin != others.end())
        return "C'è già " + (*twin)[CFDE] + ", " + (*twin)[CFCD]
            + (has_no_number() ? "" : ", con gli stessi dati fiscali")
            + ". Vuoi salvare anche questa scheda?";
    // No question if one of them is the card's own firm, or if they belong to different firms. It
    // goes on when all of them are one other firm.
    if (std::ranges::any_of(others, is_of_own) || !std::ranges::all_of(others, is_of_other))
        return {};
    std::string shared;
    // Names a field only if it is filled and equal on both cards.
    const auto add = [&](std::string_view title, const auto& field) {
        if (!blank(field) && text(field) == other[field])
            shared.append(shared.empty() ? "" : ", ").append(title);
    };
    add("Partita IVA", CFPI);
    add("Codice fiscale", CFcf);
    add("Codice ufficio", CFuu);
    // Many firms use one branch, so the bank counts only together with the same account.
    if (text(CFCC) == other[CFCC])
        add("Banca", CFCB);
    add("E-mail", CFEM);
    return shared.empty() ? shared
                          : "Anche " + other[CFDE] + ", " + other[CFCD] + ", ha questi dati: " + shared
            + ". Se è un'altra ditta, correggili. Vuoi salvare così?";
}

std::int32_t Customer::checked()
{
    // Without a window nobody can answer, so the question isn't even put together.
    if (const std::int32_t answer = window ? ask_before_save(*this, question_about_other_firm(), CFPI) : 0)
        return answer;
    // Payees concern suppliers that are marked for one and have none yet.
    if (!is_supplier() || !(*this)[CFPE] || !blank(CFPX))
        return 0;
    // One who already names this supplier is linked, so that no second is made.
    if (const std::string payee = payee_naming(text(CFCD)); !payee.empty())
        return set(CFPX, payee), 0;
    // Without a payee nothing is withheld from what is paid: Return makes him, and so does an import, unless
    // the supplier was saved without one before.
    const bool was_saved_without = record_by_id<DBCF::Stored>(card->id())[CFPE];
    if (window ? !confirmed(MGetString(text_id::GNRP), "&Crea il percipiente", {}, "&Salva senza")
               : was_saved_without)
        return 0;
    // The link is set after the payee exists; F00037 then points to P00037. A failure is refused
    // at this field.
    if (const Result created = create_perci_from_cf(*this); !created.ok())
        return refuse_at(CFPX, created.code);
    set(CFPX, "P" + text(CFCD).substr(1));
    return 0;
}

// Any balance other than zero counts, also one in the party's favour.
static bool owes(const Record<DBCF::Stored>& party)
{
    const auto is_open = [&](const auto& place) { return party[place][DBCF::Totals::balance].sign() != 0; };
    return std::ranges::any_of(DBCF::totals, is_open) || party[DBCF::open_items] != ::rules::LireEuro()
        || party[CFf2] != ::rules::LireEuro();
}

static bool has_work(const std::string& party)
{
    // Stops at the first open card, and an archive is read only if the ones before it had none.
    const auto has_any = [](auto cards, const auto& is_open) {
        for (const auto& card : cards)
            if (is_open(card))
                return true;
        return false;
    };
    return has_any(scan(DBDF::by_party(party)), [](const auto& document) {
        return !document[DBDF::confirmed] || ::rules::waits_for_invoice(document);
    }) || has_any(scan(DBOR::by_party(party)), [](const auto& order) {
        return !order[DBOR::fully_evaded];
    }) || has_any(scan(DBAQ::by_party(party)), [](const auto& order) { return !order[DBAQ::fully_evaded]; });
}

// What he owes, and his open work, can't be finished while he is marked as deleted.
std::int32_t Customer::may_delete(std::int32_t number)
{
    // Kept outside the function below, so that debts in one company and work in another add up to
    // both.
    bool has_debts = false;
    bool has_open_work = false;
    const Result has_both = in_any_sharing_company(SYST::own_customers, [&] {
        const auto party = record_by_id<DBCF::Stored>(number);
        has_debts = has_debts || owes(party);
        has_open_work = has_open_work || has_work(party[CFCD]);
        // True once both are found, as more companies could add nothing to the answer.
        return has_debts && has_open_work;
    });
    // A failed search comes first: what was gathered until then may be incomplete.
    return !has_both.ok() ? has_both.code
        : has_both > 0    ? warning::party_owes_and_has_work
        : has_debts       ? warning::party_owes
        : has_open_work   ? warning::party_has_work
                          : 0;
}

// ---- Keys and buttons

void Customer::locked()
{
    can_change = true;
    // The buttons depend on can_change, so they are set again.
    show_buttons();
}

// The two buttons of this card come behind the four of CustomerButton, which end at 4.
static constexpr int new_iban_button = 5;
static constexpr int e_mail_button = 6;
static std::map<int, CustomerAction> actions;  // by button

void offer_on_customer_card(CustomerButton button, CustomerAction action)
{
    // A second offer for the same button replaces the first.
    actions[static_cast<int>(button)] = action;
}

void Customer::show_buttons()
{
    // A new IBAN writes all four, so one locked field is enough to grey the button.
    static const std::vector<FieldId> filled = {CFCB, CFIC, CFII, CFCC};
    const bool may_fill = std::ranges::none_of(archive->field_options, [](const FieldOption& locked) {
        return std::ranges::find(filled, locked.field, &FieldId::code) != filled.end();
    });
    std::uint32_t buttons
        = button_bit(new_iban_button, can_change && may_fill) | button_bit(e_mail_button, !blank(CFEM));
    // Other archives can't know a card that isn't stored yet. An action without a right is open to
    // everybody.
    if (!arch_scheda_is_new())
        for (const auto& [button, action] : actions)
            buttons |= button_bit(button, !action.right || get_permission(action.right, right::any) != 0);
    press(id("xbut"), buttons);
}

// Totals come from the accounts; who must correct one unlocks them for this card.
bool Customer::key(const platform::Event& event)
{
    if (key_is_cmd_arrow(event) != up_arrow)
        return false;
    // Opened for all first; the next call then applies the person's own rights to the totals.
    allow({CFSA, CFD0, CFA0, CFT0}, true);
    take_shared_rights();
    return true;
}

// Only the recipients: nothing in the field can add other parts to the message. People write a semicolon
// between two of them, where an address of this kind has a comma.
static std::string mail_address(std::string_view recipients)
{
    // The comma stays as it is because it parts the recipients. Signs such as ? and &, with which
    // a subject or text would begin, are written as codes.
    static constexpr std::string_view plain = "@.-_+,";
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string address = "mailto:";
    // Unsigned, or a byte above 127 could be negative and give a wrong place in digits.
    for (const unsigned char c : recipients) {
        if ((c < 0x80 && kt2isalnum(c)) || plain.find(static_cast<char>(c)) != plain.npos)
            address += static_cast<char>(c);
        else if (c == ';')
            address += ',';
        else
            address += {'%', digits[c >> 4], digits[c & 15]};
    }
    return address;
}

bool agreed_without_invoices(std::string_view doing)
{
    // Where sales post to the accounts the answer is true without a question.
    return company_status()[SYST::posts_to_accounts] || agreed(MGetString(text_id::PNSF), doing);
}

static bool has_invoices_beside_accounts(std::string_view customer)
{
    // One such document is enough, so the scan ends there.
    for (const auto& document : scan(DBDF::by_party(customer)))
        if (document[DBDF::not_in_accounts])
            return true;
    return false;
}

// Whoever has read it once knows it until he leaves the program.
static bool may_show_accounts_of(std::string_view customer)
{
    static bool is_known = false;
    // The scan through the documents comes last, as the two tests before it often spare it.
    if (is_known || company_status()[SYST::posts_to_accounts] || !has_invoices_beside_accounts(customer))
        return true;
    // Only a yes is remembered; after a no the question comes again.
    return is_known = agreed_without_invoices("&Mostra lo stesso");
}

void Customer::command(Code object, int button)
{
    if (object != id("xbut"))
        return;
    // Offered actions are looked up before the card's own two buttons.
    if (const auto offered = actions.find(button); offered != actions.end()) {
        const CustomerAction& action = offered->second;
        // The right is asked for again at the press. A supplier's ledger opens without the
        // question, which is about sales documents.
        if ((!action.right || permitted_from_id(action.right, right::any))
            && (!action.is_of_ledger || is_supplier() || may_show_accounts_of(text(CFCD))))
            action.run(text(CFCD));
    } else if (button == new_iban_button)
        take_new_iban();
    else if (button == e_mail_button && !platform::open_address(mail_address(text(CFEM))))
        platform::beep();
}

std::unique_ptr<CardLogic> new_customer()
{
    return std::make_unique<Customer>();
}

// The kind is a template parameter, so the function stored in the list needs to capture nothing.
template <rules::AccountKind kind> static void lookup_of(ListLogic& list)
{
    list.archive = DBCF::code;
    list.suits = [](ConstBytes party) {
        return rules::account_kind(RecordView<DBCF::Stored>(party)[DBCF::CFCD]) == kind;
    };
}

void customers_lookup(ListLogic& list)
{
    lookup_of<rules::AccountKind::customer>(list);
    list.none_called = "Nessun cliente";
    list.codes_begin = "C";
}

void suppliers_lookup(ListLogic& list)
{
    lookup_of<rules::AccountKind::supplier>(list);
    list.none_called = "Nessun fornitore";
    list.codes_begin = "F";
}

std::pair<Code, Code> lists_of_parties(std::string_view letter)
{
    // Anything but exactly "F" puts customers first, an empty text as well as a whole code such as
    // F00037.
    return letter == "F" ? std::pair(suppliers_list, customers_list)
                         : std::pair(customers_list, suppliers_list);
}

}
