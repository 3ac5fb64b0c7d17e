/*
 * Changes to table records, articles and bank branches are checked here or carried on to the
 * records that depend on them. A change that would give stored figures another meaning is refused
 * while something still uses the record. Others are followed up: due dates are fixed by the former
 * payment terms, account check digits are worked out again, and registers take a renamed activity.
 * Most functions compare the record before and after, where a missing one means that it is new or
 * deleted. Articles, payment terms and branches are followed into the other companies' books too.
 */
#include "database/postings/tables.h"

#include "common/corrections.h"
#include "common/errors-warehouse.h"
#include "common/stock.h"
#include "database/postings/ledger.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBRA.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "records/SYST.h"
#include "records/TBMA.h"
#include "rules/bank_account.h"
#include "rules/due_dates.h"

#include <algorithm>
#include <limits>
#include <map>

namespace database {

// ---- What would turn stored figures round

void post_accounting_reason(Books& books, const Record<TBCC::Stored>* before, Record<TBCC::Stored>* after)
{
    // Reads both records, so it may be called only once both are known to be there. The search for
    // uses comes last, and is made only if one of these fields has changed.
    const auto is_other = [&](const auto& field) { return (*before)[field] != (*after)[field]; };
    if (before && after
        && (is_other(TBCC::kind) || is_other(TBCC::open_items) || is_other(TBCC::vat_handling))
        && books.is_named_in((*before)[any_card::number], {DBPN::code, DBPA::code, DBRP::code, DBDF::code}))
        books.refuse(refusal::reason_in_use);
}

void post_vat_register(Books& books, const Record<TBRV::Stored>* before, Record<TBRV::Stored>* after)
{
    if (before && after && (*before)[TBRV::kind] != (*after)[TBRV::kind]
        && books.is_named_in((*before)[any_card::number], {DBPN::code}))
        books.refuse(refusal::register_in_use);
}

static bool does_other(RecordView<TBCM::Stored> before, RecordView<TBCM::Stored> after)
{
    // Compares what the reasons amount to and not their fields, so a change that leaves type and
    // ownership of the goods alone passes even when the reason is in use.
    const rules::Causal was = rules::causal_of(before);
    const rules::Causal is = rules::causal_of(after);
    return was.type != is.type || was.goods_of_others != is.goods_of_others;
}

void post_stock_reason(Books& books, const Record<TBCM::Stored>* before, Record<TBCM::Stored>* after)
{
    if (before && after && does_other(*before, *after)
        && books.is_named_in((*before)[any_card::number], {DBMV::code, DBDF::code}))
        books.refuse(refusal::reason_in_use);
}

bool holds_goods(rules::StockView stock)
{
    using namespace DBMG::Stock;
    // Stock below zero counts only if goods had come in: -3 after a purchase of 5 does, -3 with
    // nothing ever loaded doesn't.
    const bool has_come = stock[initial].sign() > 0 || stock[purchased].sign() > 0 || stock[loaded].sign() > 0
        || stock[transferred_in].sign() > 0 || stock[initial_value] != rules::LireEuro();
    const int held = giacenza(stock).sign();
    return held > 0 || (held < 0 && has_come);
}

static bool counts_any(rules::StockView stock)
{
    // Here a negative figure counts as well, because another unit would change what it means.
    return giacenza(stock).sign() != 0;
}

// What a closed year had left is in this one, or sold.
static bool is_in_stock(Books& books, std::int32_t article, bool (*counts)(rules::StockView))
{
    // The block of the previous year is looked at only while that year is open.
    const bool has_two_years = books.status()[SYST::previous_year_open];
    bool found = false;
    books.each(TBMA::by_code.beginning(""), TBMA::by_code("ZZ"), [&](const Filed<TBMA::Stored>& warehouse) {
        const auto there = books.read<DBMG::Stored>(article, get_magaref_from_code(warehouse[TBMA::MACD]));
        for (const auto year : {rules::StockYear::current, rules::StockYear::previous})
            found = found
                || (there && (year == rules::StockYear::current || has_two_years)
                    && counts((*there)[rules::live_stock(year)]));
        // Ends the walk at the first warehouse that has some.
        return !found;
    });
    return found;
}

bool is_in_any_stock(Call& call, std::int32_t article)
{
    Books books(call);
    bool found = is_in_stock(books, article, holds_goods);
    // The other companies are still visited after a find, but their stock is no longer searched.
    books.each_other_company(
        [&](Books& theirs) { found = found || is_in_stock(theirs, article, holds_goods); });
    return found;
}

// Who gives a price after the next one's day means that from now on.
static void drop_overtaken_price(const Record<DBMG::Stored>& before, Record<DBMG::Stored>& after)
{
    using namespace DBMG;
    const auto stays = [&](const auto& field) { return after[field] == before[field]; };
    // If a next price has been due since yesterday and somebody types a new sale price, the next
    // price and its day are cleared. If he changes either of these as well, he means them, and
    // they stay.
    const bool has_come = !after.blank(next_price_from) && after[next_price_from] <= today();
    if (has_come && !stays(sale_price) && stays(next_price) && stays(next_price_from))
        after.set(next_price, {}).set(next_price_from, 0);
}

static bool calls_boxes_as_pieces(RecordView<DBMG::Stored> article)
{
    // With the same name for both units and a conversion of 12, a quantity of 2 could be 2 or 24.
    return !article.blank(DBMG::unit) && article[DBMG::unit] == article[DBMG::second_unit]
        && !article.blank(DBMG::conversion) && article[DBMG::conversion] != rules::Dec(1);
}

void post_article(Books& books, const Record<DBMG::Stored>* before, Record<DBMG::Stored>* after)
{
    // Refused only when the change brings it about, so an article that already was so can still be
    // saved.
    if (after && calls_boxes_as_pieces(*after) && !(before && calls_boxes_as_pieces(*before)))
        books.refuse(refusal::units_alike);
    if (!before || !after)
        return;
    drop_overtaken_price(*before, *after);
    // Number and code are those of before, since the stored rows were written under them.
    const std::int32_t number = (*before)[any_card::number];
    const std::string code = (*before)[DBMG::MGCD];
    // Filling in a unit that was blank is not a change of unit.
    const bool counts_otherwise = !before->blank(DBMG::unit) && (*before)[DBMG::unit] != (*after)[DBMG::unit];
    const bool leaves_stock = (*before)[DBMG::kept_in_stock] && !(*after)[DBMG::kept_in_stock];
    if (!counts_otherwise && !leaves_stock)
        return;
    const auto check = [&](Books& of_company) {
        // The search goes through the company at hand, but a refusal is always made to the books
        // in which the article is being saved. A change of unit is also stopped by a mere row that
        // names the article, even with no stock left.
        if (leaves_stock && is_in_stock(of_company, number, holds_goods))
            books.refuse(refusal::stock_left);
        if (counts_otherwise
            && (is_in_stock(of_company, number, counts_any) || of_company.find(DBRM::by_article(code))
                || of_company.find(DBRO::by_article(code)) || of_company.find(DBRA::by_article(code))))
            books.refuse(refusal::unit_in_use);
    };
    check(books);
    books.each_other_company(check);
}

// ---- Payment terms

static void keep_due_dates(Books& books, const Record<TBPG::Stored>& terms)
{
    rules::PaymentTerms agreed = payment_terms(terms.bytes());
    // Terms that give no number of instalments count as one payment.
    agreed.instalments = std::max(agreed.instalments, 1);
    constexpr std::int32_t last = std::numeric_limits<std::int32_t>::max();
    books.each(DBPA::by_number(0), DBPA::by_number(last), [&](Filed<DBPA::Stored>& item) {
        // A first due date other than 0 means that the item has dates of its own. These stay, and
        // an item filled in here is passed over the next time for the same reason.
        if (item[DBPA::terms] != terms[TBPG::CPCD] || item[DBPA::instalments[0]][DBPA::Instalment::due] != 0)
            return true;
        auto place = DBPA::instalments.begin();
        for (const rules::Instalment& instalment :
            fill_scadenze(item[DBPA::document_date], item[DBPA::taxable], item[DBPA::vat], agreed))
            item[*place++]
                .set(DBPA::Instalment::due, instalment.due)
                .set(DBPA::Instalment::amount, instalment.amount);
        books.write(item);
        return true;
    });
}

// All behind the code and the words says when and in what parts one pays.
static bool same_instalments(const Record<TBPG::Stored>& before, const Record<TBPG::Stored>& after)
{
    const auto terms
        = [](const Record<TBPG::Stored>& record) { return record.bytes().subspan(TBPG::CPtp.offset); };
    return std::ranges::equal(terms(before), terms(after));
}

// Items that were opened by earlier versions have no dates of their own yet.
void post_payment_terms(Books& books, const Record<TBPG::Stored>* before, Record<TBPG::Stored>* after)
{
    // The former terms are applied, as the items were agreed under them. It must also be done when
    // the terms are deleted, because afterwards nothing could tell the dates.
    if (!before || (after && same_instalments(*before, *after)))
        return;
    keep_due_dates(books, *before);
    books.each_other_company([&](Books& theirs) { keep_due_dates(theirs, *before); });
}

// ---- Branches of banks

// What its former numbers gave as CIN and check digits follows the new ones. Others stay as they were typed:
// an IBAN that was good stays so.
template <class Of>
static void follow_branch(Books& books, const Record<DBBA::Stored>& before, const Record<DBBA::Stored>& after,
    const KeyValue<Of>& all, const TypedField<Of, std::string>& branch,
    const TypedField<Of, std::string>& number, const TypedField<Of, std::string>& check_digits,
    const TypedField<Of, std::string>& cin)
{
    books.each(all, all, [&](Filed<Of>& account) {
        if (account[branch] != before[DBBA::BACD])
            return true;
        // Both results start from the same account number and differ only by the branch. If the
        // stored CIN and check digits are what the former branch gave, they were derived and may
        // be replaced.
        const rules::Iban was = rules::account_at(before, account[number], account[check_digits]);
        const rules::Iban is = rules::account_at(after, account[number], account[check_digits]);
        // A blank CIN under the new numbers is no result to store, so the account keeps what it
        // has.
        if (was.cin != account[cin] || was.check_digits != account[check_digits] || is.cin == " ")
            return true;
        account.set(cin, is.cin).set(check_digits, is.check_digits);
        books.write(account);
        return true;
    });
}

void post_branch(Books& books, const Record<DBBA::Stored>* before, Record<DBBA::Stored>* after)
{
    const auto stays = [&](const auto& field) { return (*before)[field] == (*after)[field]; };
    // Of the branch's fields, only these three matter here; a change to others leaves the accounts
    // alone.
    if (!before || !after || (stays(DBBA::BAPI) && stays(DBBA::BAAB) && stays(DBBA::BACA)))
        return;
    const auto follow = [&](Books& of_company) {
        follow_branch(
            of_company, *before, *after, DBBZ::by_code(), DBBZ::BZBA, DBBZ::BZCC, DBBZ::BZCH, DBBZ::BZCI);
        follow_branch(
            of_company, *before, *after, DBCF::by_code(), DBCF::CFCB, DBCF::CFCC, DBCF::CFIC, DBCF::CFII);
    };
    follow(books);
    books.each_other_company(follow);
}

// ---- The company's activities

void follow_activities(Books& books, RecordView<TBUT::Stored> before, RecordView<TBUT::Stored> after)
{
    std::map<std::string, std::string> corrected;
    for (const auto& activity : TBUT::UTC) {
        const std::string was = before[activity], is = after[activity];
        // A code that has only changed its place is no correction. From A, B to A, C the registers
        // of B go to C; from A, B to B, A nothing is renamed, as both codes still exist. An
        // unchanged code is left out by the same test.
        const auto moves = [&](const auto& other) { return after[other] == was || before[other] == is; };
        if (!was.empty() && !is.empty() && std::ranges::none_of(TBUT::UTC, moves))
            corrected.emplace(was, is);
    }
    if (corrected.empty())
        return;
    books.each(TBRV::by_code(), TBRV::by_code(), [&](Filed<TBRV::Stored>& book) {
        // Each register is looked up once by its former code, so one correction can't run on into
        // another.
        const auto now = corrected.find(book[TBRV::RVCA]);
        if (now == corrected.end())
            return true;
        book.set(TBRV::RVCA, now->second);
        books.write(book);
        return true;
    });
}

}
