/*
 * Works out what a document comes to and writes it into its head. The head yields the conditions,
 * such as discount, expenses, payment and advances, the rows yield amounts with their VAT codes,
 * and `add_up` makes the totals of both. Collection and transport charges are fields of the head
 * that these conditions read, so they have to be brought up to date before the totals. Row amounts
 * are remembered in `trade.worked_rows` and worked out again only when a row's bytes change.
 * Parcels, weight and quantities by category are summed from the rows separately.
 */
#include "norvo/trade/trade_totals.h"

#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/cut_numbers.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/table_values.h"
#include "norvo/trade/trade_head.h"
#include "records/DBDF.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "rules/shipping.h"

#include <cstring>
#include <map>

namespace norvo {

using rules::Dec;
using rules::LireEuro;

// Terms that aren't on file give no payment at all, which callers must tell apart from one with
// default terms.
std::optional<rules::Payment> payment_of(std::string_view terms)
{
    const auto record = find_record(TBPG::by_code(terms));
    if (!record)
        return {};
    return rules::Payment {static_cast<rules::PaymentKind>(record[TBPG::CPtp]), payment_terms(record)};
}

static rules::VatCode vat_code(const std::string& code)
{
    return {code, find_record(TBAI::by_code(code))[TBAI::rate]};
}

static rules::ExpenseRule expense_rule(TradeHead head)
{
    const DayNumber date = head[&OfHead::date];
    // Here both ways of spreading the expenses stay off and code 20 alone applies, whatever the
    // company has set.
    if (is_on(program_option::expenses_at_old_rate) && date < day_number(2011, 9, 17))
        return {false, false, vat_code("20")};
    const auto status = company_status();
    rules::ExpenseRule rule {
        status[SYST::charges_at_largest_taxable], status[SYST::charges_at_highest_rate], {}};
    // Without a code of its own the rule leaves `own_code` empty, and the two settings above
    // decide.
    if (!status[SYST::charges_at_own_rate] || status.blank(SYST::proposed_vat_rate))
        return rule;
    const rules::VatCode own = vat_code(status[SYST::proposed_vat_rate]);
    const rules::VatCode on_card = vat_code(find_record(DBCF::by_code(head[&OfHead::party]))[DBCF::CFai]);
    // A party whose card has a code with rate zero gets that code for the expenses too: company 22
    // and card 0 give the card's. A card at 10 changes nothing, and the company's 22 stays.
    const bool is_exempt = own.rate.sign() > 0 && !on_card.code.empty() && on_card.rate.sign() == 0;
    if (is_exempt)
        rule.largest_taxable = true;  // they go with his goods, where there are some
    rule.own_code = is_exempt ? on_card : own;
    return rule;
}

// The causal alone says whether goods are a gift; the program option only decides whether their
// amounts still show.
static rules::Goods goods_of(TradeHead head)
{
    if (!is_gift(head[&OfHead::causal]))
        return rules::Goods::sold;
    return is_on(program_option::free_goods_keep_amounts) ? rules::Goods::given_with_amounts
                                                          : rules::Goods::given;
}

// Repeated groups lie end to end in the head: with the first at offset 200 and a length of 12,
// index 2 starts at 224. Writing to the result writes to the head. Callers check that the length
// isn't zero and keep the index within the places there are.
template <class Group> static RecordRef<Group> nth(TradeHead head, const Field& first, std::size_t index)
{
    return RecordRef<Group>(head.bytes.subspan(first.offset + index * first.length, first.length));
}

rules::Expenses expenses_of(TradeHead head)
{
    return {head[&OfHead::packing], head[&OfHead::transport], head[&OfHead::collection],
        head[&OfHead::other_expenses]};
}

static void take_advances(TradeHead head, rules::DocumentConditions& conditions)
{
    using namespace DBDF::Advance;
    // The deposit and the advances already paid add up: a deposit of 100 with advances of 50 and
    // 30 makes 180. Their VAT is summed apart, and the deposit adds none to it.
    conditions.prepaid = head[&OfHead::paid_deposit];
    for (std::size_t i = 0; i < conditions.advances.size(); ++i) {
        if (head.roles.first_advance.length > 0) {
            const auto advance = nth<Stored>(head, head.roles.first_advance, i);
            conditions.advances[i] = {advance[DBDF::Advance::vat_code], advance[taxable], advance[vat]};
            // One advance with an amount on a delivery note is enough; later empty places don't
            // take it back.
            conditions.advances_wait |= !advance.blank(taxable)
                && kind_of(find_record(TBTD::by_code(head[&OfHead::type])))
                    == rules::DocumentKind::delivery_note;
        }
        if (head.roles.first_paid_advance.length > 0) {
            const auto advance = nth<Stored>(head, head.roles.first_paid_advance, i);
            conditions.prepaid = sum(conditions.prepaid, advance[taxable]);
            conditions.prepaid_vat = sum(conditions.prepaid_vat, advance[vat]);
        }
    }
}

// No bill is made out for what is credited. Whoever takes back an invoice gives back the duty on its bills.
static bool charges_stamp_duty(TradeHead head)
{
    if (!head.has(&OfHead::stamps) || !head[&OfHead::charges_expenses])
        return false;
    const RecordView<DBDF::Stored> document(head.bytes);
    return kind_of(document) != rules::DocumentKind::credit_note || document[DBDF::takes_back];
}

rules::DocumentConditions conditions_of(TradeHead head)
{
    rules::DocumentConditions conditions;
    conditions.date = head[&OfHead::date];
    conditions.footer_discount = head[&OfHead::discount];
    conditions.expenses = expenses_of(head);
    conditions.expense_rule = expense_rule(head);
    take_advances(head, conditions);
    if (head.has(&OfHead::vat))  // an order is worth its goods, however they will leave
        conditions.goods = goods_of(head);
    conditions.payment = payment_of(head);
    conditions.exchange = exchange_of(head);
    conditions.charges_stamp_duty = charges_stamp_duty(head);
    conditions.split_payment = splits_payment(head[&OfHead::reason]);
    // Comes last, so that terms kept with the document prevail over those worked out above.
    take_kept_terms(head, conditions);
    return conditions;
}

rules::RowPrice price_of(TradeRow row)
{
    return {row[&OfRow::quantity], row[&OfRow::price], row[&OfRow::discount], row[&OfRow::surcharge]};
}

// Includes the head's discount, as a single row is worth it. The totals use `row_amounts` instead,
// because there the footer discount is applied by way of the conditions and would otherwise count
// twice.
rules::RowValues getLorScoNet(TradeHead head, TradeRow row)
{
    return rules::row_values(price_of(row), whole_discount_for(head, row));
}

// Needs `worked_rows` to be as long as the document already. The answer refers into it and holds
// until it is resized or the row is worked out again.
static const rules::TaxedRow& amounts_of(Trade& trade, std::size_t index)
{
    const TradeRow row = trade.row(index);
    Trade::WorkedRow& known = trade.worked_rows[index];
    // The whole row is the key, so no caller has to report a change. After an insertion the rows
    // behind it no longer match their places and are simply worked out anew.
    if (known.bytes.size() != row.bytes.size()
        || std::memcmp(known.bytes.data(), row.bytes.data(), row.bytes.size()) != 0) {
        const std::int64_t cut_before = numbers_cut();
        const rules::RowValues values = rules::row_amounts(price_of(row));
        known.bytes.assign(row.bytes.begin(), row.bytes.end());
        // A blank row goes without a code, so that one left in it opens no VAT group.
        known.amounts = {{is_blank(row) ? "" : row[&OfRow::vat_code], row[&OfRow::vat_rate]}, values.gross,
            values.net, amount_of(pieces_of(row), row[&OfRow::cost]),
            !was_typed(row, row_term::without_whole_discount)};
        if (numbers_cut() != cut_before)
            known.bytes.clear();  // so that the save meets the amount too, and refuses it
    }
    return known.amounts;
}

// The VAT on goods from abroad goes to the state, unless the supplier's card says what he charges.
static bool owes_supplier_no_vat(Trade& trade)
{
    return trade.fields.buys && trade.party().blank(DBCF::CFai) && !country_abroad(trade.party()).empty();
}

// Of the rows with one code, the first says its rate. A draft's codes are as the table has them today.
static std::vector<rules::TaxedRow> taxed_rows(Trade& trade)
{
    std::vector<rules::TaxedRow> taxed;
    std::map<std::string, bool> discounted;
    taxed.reserve(trade.row_count());
    // Done before the loop, since `amounts_of` reaches into it by index.
    trade.worked_rows.resize(trade.row_count());
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        rules::TaxedRow& row = taxed.emplace_back(amounts_of(trade, i));
        // The map remembers for each code whether it bears the footer discount, so five rows with
        // one code need a single look at the table.
        const auto [code, is_first] = discounted.try_emplace(row.vat.code, true);
        // Rows that were imported may lack their rate.
        if (is_first && (!trade.keeps_rates || row.vat.rate.sign() == 0)) {
            const auto vat = find_record(TBAI::by_code(row.vat.code));
            row.vat.rate = vat[TBAI::rate];
            code->second = vat[TBAI::AIel] != lrei::excluded;
        }
        // In a draft the table decides for all rows with the code. Where rates are kept, the mark
        // on each row stands, as `amounts_of` read it.
        if (!trade.keeps_rates)
            row.bears_footer_discount = code->second;
    }
    return taxed;
}

// Leaves the head as it is, so it also serves to learn the totals without storing them. When
// `add_up` refuses, its result is passed on and nothing is adjusted.
Result _upd_Castle_and_Tot(Trade& trade, rules::Totals& totals)
{
    std::vector<rules::TaxedRow> rows = taxed_rows(trade);
    rules::DocumentConditions conditions = conditions_of(trade.head);
    if (owes_supplier_no_vat(trade)) {
        // Only the rates go; codes and taxable amounts stay. The expenses' own code has to lose
        // its rate as well, or they alone would bear VAT.
        for (rules::TaxedRow& row : rows)
            row.vat.rate = {};
        if (auto& code = conditions.expense_rule.own_code)
            code->rate = {};
    }
    const Result added = add_up(rows, conditions, totals);
    if (added.ok() && keeps_terms(trade.head)) {
        // The duty in the head prevails over the calculated one, and the difference goes into all
        // three figures. With 2.00 in the head and 0 calculated, total and amount owed rise by
        // 2.00 as well.
        const LireEuro more = sum(trade.head[&OfHead::stamps], -totals.stamp_duty);
        for (LireEuro* with_duty : {&totals.stamp_duty, &totals.total, &totals.owed})
            *with_duty = sum(*with_duty, more);
    }
    return added;
}

// ---- Due dates

static constexpr std::size_t due_places = rules::most_instalments;

// Reads up to the first blank date, so instalments must stand without gaps. A head without such
// fields gives none.
std::vector<rules::Instalment> due_dates_of(TradeHead head)
{
    std::vector<rules::Instalment> due;
    for (std::size_t i = 0; head.roles.first_instalment.length > 0 && i < due_places; ++i) {
        const auto instalment = nth<DBDF::Instalment::Stored>(head, head.roles.first_instalment, i);
        if (instalment.blank(DBDF::Instalment::date))
            break;
        due.push_back({instalment[DBDF::Instalment::date], instalment[DBDF::Instalment::amount]});
    }
    return due;
}

// Order matters, as the instalments are compared place by place; a different number of them is a
// difference too.
bool same_due_dates(TradeHead head, const std::vector<rules::Instalment>& others)
{
    return std::ranges::equal(due_dates_of(head), others, [](const auto& one, const auto& other) {
        return one.due == other.due && one.amount == other.amount;
    });
}

void write_due_dates(TradeHead head, std::vector<rules::Instalment> due)
{
    // Filled up with empty instalments so that old ones vanish: when three become two, the third
    // place is cleared. Those beyond the last place are cut off.
    due.resize(due_places);
    for (std::size_t i = 0; head.roles.first_instalment.length > 0 && i < due_places; ++i) {
        nth<DBDF::Instalment::Stored>(head, head.roles.first_instalment, i)
            .set(DBDF::Instalment::date, due[i].due)
            .set(DBDF::Instalment::amount, due[i].amount);
    }
}

bool allows_typed_due_dates(TradeHead head)
{
    const auto payment = payment_of(head[&OfHead::payment]);
    return payment && payment->terms.own_intervals;
}

// A field the head doesn't have counts as equal. The comparison is made in the account currency,
// so finer decimals don't matter.
static bool has_amounts_of(TradeHead head, const rules::Totals& totals)
{
    const auto same = [&](OfHead::Amount OfHead::*role, const LireEuro& amount) {
        return !head.has(role) || in_account_currency(head[role]) == in_account_currency(amount);
    };
    return same(&OfHead::total, totals.total) && same(&OfHead::vat, totals.vat);
}

// If the calculation fails, the head keeps its former figures and dates.
Result Upd_Castle_and_Tot(Trade& trade, rules::Totals& totals, DueDates due)
{
    if (const Result calculated = _upd_Castle_and_Tot(trade, totals); !calculated.ok())
        return calculated;
    const TradeHead head = trade.head;
    // Read and compared before the new totals are written below; afterwards the amounts would
    // match in any case and outdated due dates would stay.
    auto typed = due_dates_of(head);
    // Typed dates stay only if asked for, if there are any and if total and VAT are unchanged;
    // beyond that, the document must keep its rates or its payment must allow typed dates. They
    // are in the head already and need no writing.
    if (due == DueDates::typed_stay && !typed.empty() && has_amounts_of(head, totals)
        && (trade.keeps_rates || allows_typed_due_dates(head)))
        totals.due = std::move(typed);
    else
        write_due_dates(head, totals.due);
    head.set(&OfHead::taxable, totals.taxable);
    head.set(&OfHead::vat, totals.vat);
    head.set(&OfHead::stamps, totals.stamp_duty);
    head.set(&OfHead::total, totals.total);
    return 0;
}

// ---- Charges, weight and parcels

static rules::Charges company_charges()
{
    const auto codes = fixed_codes();
    rules::Charges charges {
        {}, codes[TBXF::bank_receipt_charge], codes[TBXF::draft_charge], codes[TBXF::direct_debit_charge]};
    // Limit, `SPP` and `SPT` of one band share an index across three lists of fields.
    for (std::size_t i = 0; i < charges.transport.size(); ++i)
        charges.transport[i] = {codes[TBXF::transport_limits[i]], codes[TBXF::SPP[i]], codes[TBXF::SPT[i]]};
    return charges;
}

bool charges_collection(TradeHead head)
{
    const auto payment = head[&OfHead::charges_expenses] ? payment_of(head[&OfHead::payment]) : std::nullopt;
    return payment && is_collected_by_bank(payment->kind)
        && kind_of(find_record(TBTD::by_code(head[&OfHead::type]))) != rules::DocumentKind::credit_note;
}

LireEuro collection_charge(TradeHead head)
{
    if (!charges_collection(head))
        return {};
    const rules::Payment payment = payment_of(head[&OfHead::payment]).value_or(rules::Payment());
    // Terms that name no instalments are charged as one.
    const int instalments = std::max(payment.terms.instalments, 1);
    return in_currency(fill_spese_incasso(payment.kind, instalments, company_charges()), {}, head);
}

void df_updincasso(TradeHead head)
{
    // Also writes zero, so a charge disappears once the payment no longer calls for it. A head
    // without the field keeps what it has.
    if (head.has(&OfHead::charges_expenses))
        head.set(&OfHead::collection, collection_charge(head));
}

bool charges_transport_by_rows()
{
    const std::int32_t mode = company_status()[SYST::transport_charging];
    return mode == SYST::transport_by_article || mode == SYST::transport_by_value;
}

// By article, the fiscal quantity times the article's costs is summed: 10 at 0.50 make 5.00. By
// value, the net amounts are summed and looked up in the company's bands. The first way reads what
// `work_out` stored, so the rows must be up to date.
void df_upd_spese_trasporto(Trade& trade)
{
    if (!charges_transport_by_rows() || !may_charge_transport(trade.head))
        return;
    const std::int32_t mode = company_status()[SYST::transport_charging];
    LireEuro amount;
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        if (mode == SYST::transport_by_value)
            amount = sum(amount, getLorScoNet(trade.head, row).net);
        else if (const Article* article = trade.article_of(row))
            amount = sum(amount, amount_of(row[&OfRow::fiscal_quantity], (*article)[DBMG::transport_costs]));
    }
    if (in_account_currency(amount).sign() < 0)  // more comes back than leaves
        amount = {};
    // A sum of zero skips the bands, or a document without value would be charged by the lowest
    // one. The sum is changed by the document's exchange for the lookup, and a value that fits no
    // band costs nothing.
    if (mode == SYST::transport_by_value && amount != LireEuro())
        amount = get_spese_trasporto_from_scaglione(
            do_changeval(exchange_of(trade.head), amount), company_charges())
                     .value_or(LireEuro());
    trade.head.set(&OfHead::transport, in_currency(amount, {}, trade.head));
}

// With as many of its decimals as the field has room for.
static std::string weight_in_words(const Dec& weight, std::size_t room)
{
    // Drops a decimal while it is a zero or the text is too long: 12.5000 becomes 12.5, and
    // 1234.5025 with room for 6 becomes 1234.5. Whole digits are never dropped.
    int decimals = weight.decimals();
    while (decimals > 0 && (weight.at(decimals - 1) == weight || weight.at(decimals).text().size() > room))
        --decimals;
    return weight.at(decimals).text();
}

// Replaces parcels and weight in the head, typed ones included, but only where the company has
// them worked out. Rows without an article add nothing.
void calc_pesocolli_scat(Trade& trade)
{
    if (!company_status()[SYST::works_out_weight])
        return;
    constexpr int weight_decimals = 4;
    Dec parcels;
    Dec weight;
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        if (const Article* article = trade.article_of(row)) {
            const Dec pieces = pieces_of(row);
            parcels = parcels + rules::parcels_of(*article, {row[&OfRow::quantity], pieces});
            weight = weight + pieces.times(rules::weight_of_piece(*article), weight_decimals);
        }
    }
    // The head holds whole parcels, so the sum is brought to no decimals first.
    trade.head.set(&OfHead::parcels, std::stoll(parcels.at(0).text()));
    // No weight leaves the field empty instead of showing a zero.
    trade.head.set(
        &OfHead::weight, weight.sign() == 0 ? "" : weight_in_words(weight, trade.head.roles.weight.length));
}

// Categories come in the order they first appear, five at most. Later ones are left out, while
// rows of those already listed still add up. A row without pieces takes no place.
std::vector<CategoryQuantity> quantities_by_category(Trade& trade)
{
    constexpr std::size_t most_categories = 5;
    std::vector<CategoryQuantity> sums;
    for (std::size_t i = 0; company_status()[SYST::sums_categories] && i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        const Dec pieces = pieces_of(row);
        const auto known = std::ranges::find(sums, row[&OfRow::category], &CategoryQuantity::category);
        if (known != sums.end())
            known->quantity = known->quantity + pieces;
        else if (sums.size() < most_categories && pieces.sign() != 0)
            sums.push_back({row[&OfRow::category], pieces});
    }
    return sums;
}

}
