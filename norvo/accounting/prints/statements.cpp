/*
 * Prints open items with their movements: as the archive lists them, as statements of account, or
 * as suppliers' invoices or payments. Each print draws its items from each_document, which states
 * the selection and filters by document date; the last two go through each_document_by_day, which
 * sorts the documents of one party before handing them on. Statement takes those sorted items one
 * at a time, notices when the party changes, and gathers balance, payment days, ageing and money
 * on account. It must be finished after the last item, since closing a party is what prints his
 * totals.
 */
#include "norvo/accounting/prints/statements.h"

#include "common/lists.h"
#include "layouts/ECCF.h"
#include "layouts/PAAR.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/accounting/prints/document_currency.h"
#include "norvo/accounting/prints/dues_on_account.h"
#include "norvo/accounting/prints/party_address.h"
#include "norvo/prints/print_window.h"
#include "records/DBCF.h"
#include "records/DBRP.h"
#include "records/TBCC.h"
#include "records/TBPG.h"
#include "rules/bounds.h"
#include "rules/charges.h"

namespace norvo {

using rules::in_account_currency;
using rules::LireEuro;
using Movement = Record<DBRP::Stored>;

// Drops the rows outside the dates and those worth nothing in the account currency, so an empty
// list means that nothing moved. Without dates the range is open.
static std::vector<Movement> movements_of(
    BasicReport& report, ItemHead item, const Range<DayNumber>& dates = {})
{
    std::vector<Movement> movements;
    auto rows = scan(DBRP::by_item(item[DBPA::number]));
    for (const auto& row : rows)
        if (dates.holds(row[DBRP::date]) && in_account_currency(row[DBRP::amount]).sign() != 0)
            movements.push_back(row);
    report.fail(rows.result());
    return movements;
}

// A payment of 100 gives -100 and a movement that raises the item keeps its sign, so adding the
// results to the document's total gives its balance.
static LireEuro signed_amount(const Movement& movement)
{
    return movement[DBRP::lowers] ? -movement[DBRP::amount] : movement[DBRP::amount];
}

// What falls due on this day or before is overdue.
static DayNumber last_day_of_statement(const LIPA::Options& wanted)
{
    // A period up to the 31st, printed in the next month, is judged by the 31st; printed on the
    // 20th of the same month, by the 20th.
    return wanted.dates.ends_before(today()) ? wanted.dates.to : today();
}

// Payments have days of their own: what is paid in March may be an invoice of February.
static void each_document(BasicReport& report, const LIPA::Options& wanted, Counterpart side,
    const std::function<void(ItemHead)>& take)
{
    const bool of_payments = wanted.print == LIPA::Print::payments;
    const bool is_statement = wanted.print == LIPA::Print::customer_statements
        || wanted.print == LIPA::Print::supplier_statements;
    report.set_selection(open_items_selection(wanted, of_payments ? "Pagamenti" : "Documenti",
        is_statement ? last_day_of_statement(wanted) : today()));
    // Payments pass whatever the document's date; lista_fatture_pagamenti then tests the date of
    // each movement.
    const auto within_dates = [&](ItemHead item) {
        if (of_payments || wanted.dates.holds(item[DBPA::document_date]))
            take(item);
    };
    if (wanted.print == LIPA::Print::archive)
        each_item_as_listed(report, wanted, within_dates);
    else
        each_selected_item(report, wanted, side, within_dates);
}

// Those of each party as he reads them, day by day.
static void each_document_by_day(BasicReport& report, const LIPA::Options& wanted, Counterpart side,
    const std::function<void(ItemHead)>& take)
{
    std::vector<Record<DBPA::Stored>> documents;  // of one party
    const auto take_all = [&] {
        std::ranges::sort(documents, [](ItemHead one, ItemHead other) {
            return one[DBPA::document_date] != other[DBPA::document_date]
                ? one[DBPA::document_date] < other[DBPA::document_date]
                : numdoc_cmp(one.characters(DBPA::document), other.characters(DBPA::document)) < 0;
        });
        for (const auto& item : documents)
            take(item);
        documents.clear();
    };
    each_document(report, wanted, side, [&](ItemHead item) {
        // Only a change of party ends a group, so the items of a party must arrive together;
        // scattered ones would be sorted and handed on as several groups.
        if (!documents.empty() && documents.front()[DBPA::party] != item[DBPA::party])
            take_all();
        documents.emplace_back(item.bytes());
    });
    // No further item comes to push out the last party's documents.
    take_all();
}

// ---- The archive

void listarcpa(const LIPA::Options& wanted)
{
    using namespace layouts::PAAR;
    Report report(layout, open_items_order());
    if (!report)
        return;
    if (wanted.conversion)
        report.use_header(HAPS);
    // Shows where the euro balance differs from its lire converted afresh: at 1936.27 lire to the
    // euro and two decimals, 1,000,000 lire make 516.46, so a kept 516.45 prints -0.01. Equal
    // amounts print nothing.
    const auto print_conversion = [&](ItemHead item) {
        const LireEuro balance = item[DBPA::balance];
        const rules::Dec off = balance.euro - rules::to_euro(balance.lire, rules::settings().euro_decimals);
        if (off.sign() != 0)
            report.print(report.band(RAPS).fill(item).set(difference, off));
    };
    const auto print_item = [&](ItemHead item) {
        report.print(report.band(RAPA).fill(item).set(
            note, find_record(DBCF::by_code(item[DBPA::party]))[DBCF::CFDE]));
        const auto movements = movements_of(report, item);
        const auto preset
            = item[DBPA::type] == DBPA::preset ? schedule_of(item) : std::vector<rules::Instalment>();
        // Movements and instalments share a row by position, not because one pays the other: three
        // movements and two instalments make three rows, the last without a due date.
        for (std::size_t n = 0; n < std::max(movements.size(), preset.size()); ++n) {
            auto row = report.band(RAP2);
            // Either half may be missing, and the band would still hold what the row before put
            // there.
            row.clear();
            if (n < movements.size())
                row.set(PADD, movements[n][DBRP::date])
                    .set(PAND, movements[n][DBRP::document])
                    .set(PACA, movements[n][DBRP::reason])
                    .set(note, movements[n][DBRP::description])
                    .set(PAIM, signed_amount(movements[n]));
            if (n < preset.size())
                row.set(due, preset[n].due).set(instalment, preset[n].amount);
            report.print(row);
        }
    };
    each_document(report, wanted, Counterpart::both,
        [&](ItemHead item) { wanted.conversion ? print_conversion(item) : print_item(item); });
    report.finish();
}

// ---- The statement of account

using namespace layouts::ECCF;
using StatementReport = decltype(Report(layout));

static void print_party(StatementReport& report, std::string_view code)
{
    report.print_heading(report.band(RCEC).fill(find_record(DBCF::by_code(code))).set(CFCD, code), REC1);
}

// Each on pages of his own.
static void begin_letter(StatementReport& report, std::string_view code)
{
    const auto party = find_record(DBCF::by_code(code));
    report.new_page();
    report.set_page_number(1);
    report.use_header(HDLE);
    report.band(HDLE).set(currency, currency_of_amounts(report));
    fill_lines(report.band(HDLE).fill(party).set(CFCD, code), addressee, address_of(party));
}

// Leaves the amount to the caller: the statement prints it as signed_amount gives it, the list of
// payments with the sign turned.
static auto line_of(StatementReport& report, const Movement& movement)
{
    std::string words = movement[DBRP::description];
    if (words.empty())  // the reason has proposed them to its entry's first row
        words = find_record(TBCC::by_code(movement[DBRP::reason]))[TBCC::row_text];
    auto line = report.band(RPEC);
    line.set(PADD, movement[DBRP::date]).set(PAND, movement[DBRP::document]);
    return line.set(PACA, movement[DBRP::reason]).set(note, words);
}

// What pays the items of other agents stands on their statements alone: else it comes off each.
static std::map<std::string, rules::Dec> money_on_statements(const LIPA::Options& wanted, Counterpart side)
{
    std::map<std::string, rules::Dec> money
        = money_on_account(beginnings_of_codes(wanted, side), wanted.dates);
    if (wanted.agents.is_open())
        return money;
    DuesOnAccount on_account(money);
    // Of 500 on account, 200 that pay another agent's invoice leave 300 for this statement.
    for (auto& [party, left] : money)
        for (const auto& item : scan(DBPA::by_document(party)))
            if (!wanted.agents.holds(item[DBPA::agent]))
                left = left - on_account.paid_of(item);
    // A party whose money is used up would otherwise still be opened by add_parties_without_items.
    std::erase_if(money, [](const auto& of_party) { return of_party.second.sign() <= 0; });
    return money;
}

namespace {

// Needs the items in ascending order of party code, those of a party together. `party` and the
// ageing band hold the sums of the open party; `on_account` holds the money of those still ahead,
// and is compared with the code of the next item to place parties that have no items.
class Statement {
public:
    Statement(StatementReport& report, const LIPA::Options& wanted, Counterpart side)
        : report(report)
        , wanted(wanted)
        , by_letter(wanted.own_pages && !goes_to_spreadsheet())
        , on_account(money_on_statements(wanted, side))
    {
    }
    void add(ItemHead item);
    void finish();

private:
    struct Party {
        std::string code;
        int documents = 0;
        LireEuro balance;
        rules::Dec on_account;
        rules::PaymentDays days;
        StatementReport::Name ageing = ECES;
    };

    void open_party(std::string code);
    void close_party();
    void add_parties_without_items(std::string_view until);
    void add_money_on_account();
    void add_to_ageing(ItemHead item);
    void prsaldo(std::string_view words, const LireEuro& balance, const std::optional<rules::Dec>& days);

    StatementReport& report;
    const LIPA::Options& wanted;
    const bool by_letter;  // a spreadsheet has no pages, and the names above their rows
    std::map<std::string, rules::Dec> on_account;  // of those who come yet
    Party party;
    PartyBills bills;
    // 0 marks the first item; more than 1 calls for an average over all.
    int parties = 0;
    rules::PaymentDays days_of_all;
};

}

void Statement::prsaldo(
    std::string_view words, const LireEuro& balance, const std::optional<rules::Dec>& days)
{
    // No average is not the same as one of 0 days: the first goes to ECS2, the second to ECSA.
    auto line = report.band(days ? ECSA : ECS2);
    report.print(line.set(label, words).set(amount, balance).set(average, days.value_or(0)));
}

void Statement::open_party(std::string code)
{
    // Comes first, because closing still reads the sums in `party` and the ageing band, which are
    // reset below.
    close_party();
    party = {.code = std::move(code)};
    // Taking the entry out keeps add_parties_without_items from opening the same party again, and
    // lets its loop end.
    if (const auto money = on_account.extract(party.code))
        party.on_account = money.mapped();
    ++parties;
    const auto customer = find_record(DBCF::by_code(party.code));
    party.ageing = customer.blank(DBCF::CFFI) ? ECEN : ECES;
    if (wanted.ageing)
        report.ends_with(ECSA, ECS2, party.ageing, ECS3);
    by_letter ? begin_letter(report, party.code) : print_party(report, party.code);
    // The band adds up document after document, and would go on from the sums of the party before.
    report.band(party.ageing).clear();
    report.band(party.ageing).set(credit_left, customer[DBCF::CFFI]);
}

// Also runs before the first party opens, when the blank `party` has neither documents nor money
// and nothing is printed.
void Statement::close_party()
{
    const bool has_money = party.on_account.sign() > 0;
    if (has_money)
        add_money_on_account();
    // Money on account counts as one more entry: a single invoice needs no total, an invoice and
    // an advance do.
    if (party.documents + has_money > 1)
        prsaldo("Saldo Totale", party.balance, party.days.average());
    if (party.documents + has_money > 0 && wanted.ageing)
        report.print(party.ageing);
}

// It pays what falls due first, but for what waits for the invoice of an order; the rest lowers what is
// overdue, as a credit note does.
void Statement::add_money_on_account()
{
    const LireEuro money = rules::in_both(party.on_account);
    auto line = report.band(RPEC);
    line.clear();
    report.print(line.set(note, "In acconto").set(amount, -money));
    party.balance = rules::sum(party.balance, -money);
    if (!wanted.ageing)
        return;
    auto block = report.band(party.ageing);
    // Money that waits for an order's invoice stays out of the ageing, though it has lowered the
    // balance above.
    rules::Dec left = free_to_set_off(party.code, party.on_account);
    block.add(credit_left, rules::in_both(left));
    // Takes no more than the place holds and no more than is left; a place in credit takes
    // nothing. With 300 free, 100 overdue and then 150 and 200 by age, the places end at 0, 0 and
    // 150.
    const auto pay = [&](const auto& place) {
        const rules::Dec part = rules::lesser(rules::not_negative(in_account_currency(block[place])), left);
        block.add(place, rules::in_both(-part));
        left = left - part;
    };
    pay(overdue);
    for (const auto& place : by_age)
        pay(place);
    // With 300 free and nothing but 100 overdue, 200 are left and overdue ends at -200.
    block.add(overdue, rules::in_both(-left));
}

// Who has nothing but money on account stands where his code does.
void Statement::add_parties_without_items(std::string_view until)
{
    // Both branches shorten the map: open_party extracts the entry, the other erases it. An empty
    // `until` takes all who remain.
    while (!on_account.empty() && (until.empty() || on_account.begin()->first < until)) {
        const std::string code = on_account.begin()->first;
        if (is_selected(find_record(DBCF::by_code(code)), wanted))
            open_party(code);
        else
            on_account.erase(code);
    }
}

// What is collected by bills counts whole, whenever it falls due, unless it came back.
void Statement::add_to_ageing(ItemHead item)
{
    const DayNumber day = last_day_of_statement(wanted);
    auto block = report.band(party.ageing);
    const auto way = rules::PaymentKind(find_record(TBPG::by_code(item[DBPA::terms]))[TBPG::CPtp]);
    const bool is_collected = way == rules::PaymentKind::bank_receipt || way == rules::PaymentKind::draft;
    // Starts with the whole balance and gives up only what came back: of a draft for 300 in three
    // equal parts, one returned, 200 stay in bills and 100 go by their due day.
    LireEuro collected = is_collected ? item[DBPA::balance] : LireEuro();
    rules::AmountsByAge coming;
    for (const ItemDue& unpaid : fill_inscadenza(item, bills, wanted.dates.to)) {
        if (is_collected && !unpaid.came_back)
            continue;
        if (is_collected)
            collected = rules::sum(collected, -unpaid.still_due);
        // What falls due on that very day gives 0 and is overdue; the day after gives 1 and goes
        // to the ages.
        if (const int days = unpaid.scheduled.due - day; days < 1)
            block.add(overdue, unpaid.still_due);
        else
            add369o(unpaid.still_due, coming, days);
        block.add(credit_left, -unpaid.still_due);
    }
    // Bills use up credit as well, though they are neither overdue nor placed by age.
    block.add(in_bills, collected).add(credit_left, -collected);
    for (std::size_t age = 0; age < coming.size(); ++age)
        block.add(by_age[age], coming[age]);
}

void Statement::add(ItemHead item)
{
    if (parties == 0 || item[DBPA::party] != party.code) {
        // Before the new party opens, so that the statements stay in order of code.
        add_parties_without_items(item[DBPA::party]);
        open_party(item[DBPA::party]);
    }
    const auto abroad = invoiced_abroad(item);
    if (abroad)
        report.keep_together(REC1, REVA);
    report.print(report.band(REC1).fill(item).set(amount, item[DBPA::total]));
    if (abroad)
        report.print(report.band(REVA).set(invoiced, abroad->total).set(invoiced_currency, abroad->currency));
    LireEuro balance = item[DBPA::total];
    // What payments are measured against: the total plus the movements that raise it.
    rules::Dec due = in_account_currency(balance);
    std::vector<rules::PaymentDays::Payment> payments;
    // Who pays in advance may have done so before the statement begins.
    const std::vector<Movement> movements = movements_of(report, item, {.to = wanted.dates.to});
    // An invoice of 1,000 raised by 50, with 600 paid 30 days after its date, gives a due of
    // 1,050, one payment of 600 at 30 days and a balance of 450. Money paid before the invoice has
    // negative days.
    for (const Movement& movement : movements) {
        const rules::Dec moved = in_account_currency(movement[DBRP::amount]);
        if (movement[DBRP::lowers])
            payments.push_back({moved, movement[DBRP::date] - item[DBPA::document_date]});
        else
            due = due + moved;
        balance = rules::sum(balance, signed_amount(movement));
        report.print(line_of(report, movement).set(amount, signed_amount(movement)));
    }
    // Fed separately, because the party's own sum is lost when the next one opens.
    days_of_all.add_document(due, payments);
    const auto days = party.days.add_document(due, payments);
    if (!movements.empty())
        prsaldo("Saldo", balance, days);
    // The ageing starts from the balance that the movements up to the period's end leave, not from
    // the stored one, which may include later payments.
    if (wanted.ageing)
        add_to_ageing(Record<DBPA::Stored>(item.bytes()).set(DBPA::balance, balance));
    party.balance = rules::sum(party.balance, balance);
    ++party.documents;
}

void Statement::finish()
{
    add_parties_without_items({});
    close_party();
    if (const auto days = days_of_all.average(); days && parties > 1) {
        if (by_letter) {  // the last letter goes to its customer
            report.new_page();
            report.set_page_number(1);
            report.use_header(HDEC);
        }
        report.print(report.band(ECS3).set(average, *days));
    }
    report.finish();
}

void listecpa(const LIPA::Options& wanted, Counterpart side)
{
    Report report(layout, open_items_order());
    if (!report)
        return;
    report.set_title(title_for("Estratto conto", side));
    report.ends_with(ECSA, ECS2, ECS3);
    Statement statement(report, wanted, side);
    // When this returns, the last party's documents have been handed on too; only then may finish
    // close him.
    each_document_by_day(report, wanted, side, [&](ItemHead item) { statement.add(item); });
    statement.finish();
}

void lista_fatture_pagamenti(const LIPA::Options& wanted)
{
    Report report(layout, open_items_order());
    if (!report)
        return;
    const bool of_payments = wanted.print == LIPA::Print::payments;
    report.set_title(of_payments ? "Pagamenti ai fornitori" : "Fatture dei fornitori");
    std::string supplier;
    auto total = report.band(ECST);
    const auto print = [&](auto line, const LireEuro& value) {
        report.print(line.set(amount, value));
        total.add(amount, value);
    };
    each_document_by_day(report, wanted, Counterpart::suppliers, [&](ItemHead item) {
        const std::vector<Movement> payments
            = of_payments ? movements_of(report, item, wanted.dates) : std::vector<Movement>();
        // Leaves before the supplier is noted, so one without payments in these dates gets no
        // heading.
        if (of_payments && payments.empty())
            return;
        // The exchange returns the supplier before and stores the new one, which print_party then
        // uses.
        if (std::exchange(supplier, item[DBPA::party]) != item[DBPA::party])
            print_party(report, supplier);
        if (!of_payments)
            return print(report.band(REC1).fill(item), item[DBPA::total]);
        // Turned round, as signed_amount makes payments negative: 200 paid prints as 200, a
        // movement that raises the invoice as a negative amount.
        for (const Movement& movement : payments)
            print(line_of(report, movement), -signed_amount(movement));
    });
    if (report.has_printed())
        report.print(total);
    report.finish();
}

}
