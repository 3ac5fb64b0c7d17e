/*
 * Fills the rows of a document from articles or from plain text, and derives VAT, net and fiscal
 * values and commissions from a row's quantity, price and codes. Filling a row from an article
 * ends in the same two steps that follow a later change: first the values are worked out, then the
 * commissions. A commission agreed for one row survives a change because the usual one is compared
 * before and after it. Company settings and the optional functions in `trade.fields` choose how
 * prices and commissions are found. Texts are cut to the width of the description field and
 * inserted as rows of their own.
 */
#include "norvo/trade/trade_rows.h"

#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/row_windows.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/TBAI.h"
#include "records/TBCP.h"
#include "rules/commissions.h"
#include "rules/exact_price.h"
#include "rules/part_of_work.h"
#include "rules/stock_value.h"
#include "rules/vat.h"

namespace norvo {

using rules::Dec;

// Resolves what was typed first, then asks the trade for that article, so `found` points to what
// the trade answers and not to the local record, which ends here. When the lookup refuses, `found`
// is left untouched.
Result find_article(Trade& trade, std::string_view typed, const Article*& found)
{
    Filed<DBMG::Stored> article;
    if (const Result refused = find_sold_article(typed, article); !refused.ok())
        return refused;
    found = trade.article_afresh(article[DBMG::MGCD]);
    return found ? 0 : refusal::not_in_archive;
}

// Only adds bits. The same field also carries `typed_commission`, which `set_commission` takes out
// again, so it must not simply be overwritten.
static void print_everywhere(TradeRow row)
{
    row.set(&OfRow::printed_on, row[&OfRow::printed_on] | printed_on::all);
}

// A reseller keeps the revenues of some customers apart.
static std::string revenue_account(Trade& trade, const Article& article)
{
    constexpr std::string_view by_customer = "40.02";
    std::string account = article[DBMG::sales_account];
    const std::string own = trade.party()[DBCF::CFsk];
    // Both accounts must reach past the group: with "40.07.123" on the customer's card, an
    // article's "40.02.001" becomes "40.07.001". Articles outside 40.02 keep their account.
    if (is_on(program_option::reseller) && own.size() >= by_customer.size()
        && account.starts_with(by_customer))
        account.replace(0, by_customer.size(), own, 0, by_customer.size());
    return account;
}

// A deposit on a crate, or what was paid on somebody's behalf, is no sale.
bool is_excluded_from_vat(std::string_view code)
{
    return find_record(TBAI::by_code(code))[TBAI::AIel] == lrei::excluded;
}

// The code on a card exempts, lowers or says how VAT is deducted. Goods with a reduced rate keep it beside an
// ordinary one, which only says that a party abroad is charged VAT here.
static std::string vat_code_for(RecordView<DBCF::Stored> party, const std::string& of_goods)
{
    const std::string on_card = party[DBCF::CFai];
    if (on_card.empty() || is_excluded_from_vat(of_goods))
        return of_goods;
    const auto vat = find_record(TBAI::by_code(on_card));
    const Dec reduced = find_record(TBAI::by_code(of_goods))[TBAI::rate];
    // The card's code wins unless it is ordinary and the goods have a lower rate above zero. Card
    // 22 and goods 10 give the goods' code; card 0 and goods 10 give the card's, since 0 - 10
    // isn't positive. Equal rates give the card's too.
    const bool is_ordinary = !vat[TBAI::reverse_charge] && vat[TBAI::undeductible].sign() == 0;
    return is_ordinary && reduced.sign() > 0 && (vat[TBAI::rate] - reduced).sign() > 0 ? of_goods : on_card;
}

std::string proposed_vat_code(RecordView<DBCF::Stored> party, const Article& article)
{
    return vat_code_for(party, article[DBMG::vat_code]);
}

// Goods whose card has gone stay taxed as they were.
std::string proposed_vat_code(Trade& trade, TradeRow row)
{
    if (const Article* const article = trade.article_of(row))
        return proposed_vat_code(trade.party(), *article);
    // Without an article, the row's own code counts only if the row stood for an article and the
    // code has a rate above zero; otherwise the company's code for articles takes its place.
    // Either way the party's card still has its say.
    const std::string own = is_article(row) ? row[&OfRow::vat_code] : std::string();
    const bool is_taxed = find_record(TBAI::by_code(own))[TBAI::rate].sign() > 0;
    return vat_code_for(trade.party(), is_taxed ? own : fixed_codes()[TBXF::article_vat_code]);
}

// The rate is read by the code just set, and the commissions come last because they depend on the
// row's VAT code and agent. An agent that was typed stays.
void complete_priced_text(Trade& trade, TradeRow row)
{
    row.set(&OfRow::vat_code, proposed_vat_code(trade, row));
    row.set(&OfRow::vat_rate, find_record(TBAI::by_code(row[&OfRow::vat_code]))[TBAI::rate]);
    forget_typed(row, row_term::vat_code);
    note_typed(row, typed_terms_are_known);
    if (!was_typed(row, row_term::agent))
        row.set(&OfRow::agent, trade.head[&OfHead::agent]);
    provvs_according_config(trade, row);
}

std::string proposed_agent(const Trade& trade, const Article& article)
{
    const std::string own = proposed_agent(article[DBMG::agent]);
    return own.empty() ? trade.head[&OfHead::agent] : own;
}

// A price function of the document type replaces the usual sale price altogether. `price_paid`
// runs after either of them and has no influence on the answer.
bool price_row(Trade& trade, TradeRow row, const Article& article)
{
    const bool is_agreed
        = trade.fields.price ? trade.fields.price(trade, row) : price_for_sale(trade, row, article);
    if (trade.fields.price_paid)
        trade.fields.price_paid(trade, row);
    return is_agreed;
}

// The mark decides in the totals whether a row of a document that keeps its rates bears the footer
// discount.
static void follow_exclusion(TradeRow row, bool is_excluded)
{
    if (is_excluded)
        note_typed(row, row_term::without_whole_discount);
    else
        forget_typed(row, row_term::without_whole_discount);
}

std::string description_of(const Trade& trade, const Article& article)
{
    const bool is_translated = trade.foreign_descriptions && !article.blank(DBMG::foreign_description);
    return article[is_translated ? DBMG::foreign_description : DBMG::description];
}

// Writes over whatever the row held in these fields. The row is complete even when the answer is
// false, so the caller decides what a missing agreement means.
bool scrivo_riga(Trade& trade, TradeRow row, const Article& article)
{
    row.set(&OfRow::article, article[DBMG::MGCD]);
    row.set(&OfRow::article_id, article.id);
    row.set(&OfRow::description, description_of(trade, article));
    row.set(&OfRow::unit, article[DBMG::unit]);
    row.set(&OfRow::quantity, {});
    row.set(&OfRow::fiscal_quantity, {});
    row.set(&OfRow::vat_code, proposed_vat_code(trade.party(), article));
    // Emptied so that `work_out` reads the rate from the table: where rates are kept, it does so
    // only for a rate of zero.
    row.set(&OfRow::vat_rate, {});
    // Needed here because `work_out` leaves this mark alone in a document that keeps its rates.
    follow_exclusion(row, is_excluded_from_vat(row[&OfRow::vat_code]));
    row.set(&OfRow::surcharge, article[DBMG::surcharge]);
    row.set(&OfRow::account, revenue_account(trade, article));
    row.set(&OfRow::category, article[DBMG::category]);
    row.set(&OfRow::typology, article[DBMG::typology]);
    row.set(&OfRow::agent, proposed_agent(trade, article));
    row.set(&OfRow::purchase_price, rules::supplier_price(article));
    row.set(&OfRow::sale_price, sale_price(article, trade.head[&OfHead::date]));
    print_everywhere(row);
    // The price has to be there before the next call, which derives net values and commissions
    // from it.
    const bool is_agreed = price_row(trade, row, article);
    scrivo_rigastato(trade, row);
    return is_agreed;
}

// ---- Values

rules::Units units_of_row(TradeRow row, const Article& article)
{
    // Takes the fiscal quantity as the row holds it now, so ask before `work_out` writes a new
    // one.
    return units_of(article, row[&OfRow::unit], {row[&OfRow::quantity], row[&OfRow::fiscal_quantity]});
}

// What its amount is of the whole, no unit tells.
static bool is_part_of_work(TradeRow row, const rules::Units& made, const Article& article)
{
    // An article that has this second unit on its own card is converted as usual; only one that
    // got it on the row is treated as a share.
    return row[&OfRow::unit] == rules::part_of_work && made.second == rules::part_of_work
        && article[DBMG::second_unit] != rules::part_of_work;
}

static void work_out(Trade& trade, TradeRow row)
{
    // A draft follows the table each time. A document that keeps its rates looks one up only where
    // it is zero: a row at 20 stays at 20 though its code may say 22 by now.
    if (!trade.keeps_rates || row[&OfRow::vat_rate].sign() == 0) {
        const auto vat = find_record(TBAI::by_code(row[&OfRow::vat_code]));
        row.set(&OfRow::vat_rate, vat[TBAI::rate]);
        if (!trade.keeps_rates)
            follow_exclusion(row, vat[TBAI::AIel] == lrei::excluded);
    }
    const rules::RowValues values = getLorScoNet(trade.head, row);
    // Stays at its defaults for a row without an article, which then has no second unit of an
    // article to go by.
    rules::Units units;
    bool has_its_share = false;
    if (const Article* article = trade.article_of(row)) {
        units = units_of_row(row, *article);
        has_its_share = is_part_of_work(row, units, *article);
        row.set(&OfRow::article_id, article->id);
    }
    auto fiscal = fiscal_values(row[&OfRow::unit], row[&OfRow::quantity], values.net_unit, units);
    // The share on the row is kept and the unit value made to fit it. Quantity 1 at a net 500 with
    // a share of 0.25 gives 2000, as 0.25 times 2000 is 500 again.
    if (has_its_share) {
        const Dec share = row[&OfRow::fiscal_quantity];
        fiscal = {share, unit_price_that_gives(row[&OfRow::quantity].at(values.net_unit), share)};
    }
    rules::LireEuro with_vat;
    cl_calcPconiva(with_vat, values.net_unit, row[&OfRow::vat_rate], rules::PriceVat::with_price);
    const rules::LireEuro net = row[&OfRow::quantity].at(values.net_unit);
    // VAT on the row's total can differ from VAT on one piece times the quantity. If 1.01 at 22%
    // became 1.23, three pieces would make 3.69, while 3.03 plus 0.67 is 3.70. The total is what
    // counts, so the price with VAT is then derived back from it.
    const rules::LireEuro gross = sum(net, rules::vat_on(row[&OfRow::vat_rate], net));
    if (in_account_currency(row[&OfRow::quantity].at(with_vat)) != in_account_currency(gross))
        with_vat = unit_price_that_gives(gross, row[&OfRow::quantity].typed());
    row.set(&OfRow::net_price, values.net_unit);
    row.set(&OfRow::net_total, net);
    row.set(&OfRow::price_with_vat, with_vat);
    row.set(&OfRow::fiscal_quantity, fiscal.quantity);
    row.set(&OfRow::fiscal_value, fiscal.unit_value);
}

static std::optional<rules::Commission> commission_of(Trade& trade, TradeRow row);

// Sets the usual commissions outright, even over agreed ones. For a row that was there before,
// `rework_row` is the one that spares them.
void scrivo_rigastato(Trade& trade, TradeRow row)
{
    work_out(trade, row);
    provvs_according_config(trade, row);
}

// Once worked-out figures are in the row, the mark for a typed commission has to go with the old
// ones.
static void set_commission(TradeRow row, const rules::Commission& made)
{
    row.set(&OfRow::fixed_commission, made.fixed);
    row.set(&OfRow::variable_commission, made.variable);
    row.set(&OfRow::printed_on, row[&OfRow::printed_on] & ~typed_commission);
}

// One that was agreed for the row stays where the usual one is the same as before.
static void follow_commission(Trade& trade, TradeRow row, TradeRow before)
{
    // If the usual commission is 5% before and after, an agreed 7% stays; if it turns into 6%, the
    // row gets 6%. Finding none counts as a commission of zero. Both sides are asked with the
    // present head, so only differences between the two rows show.
    const auto usual = commission_of(trade, before);
    const auto now = commission_of(trade, row);
    const rules::Commission none;
    const rules::Commission &old = usual ? *usual : none, &made = now ? *now : none;
    if (old != made)
        set_commission(row, made);
}

// `before` must be a copy of the row's bytes from ahead of the change, not another view of the
// same row, or no difference would ever be found.
void rework_row(Trade& trade, TradeRow row, TradeRow before)
{
    const std::string code = row[&OfRow::vat_code];
    if (trade.keeps_rates && code != before[&OfRow::vat_code])  // else it follows in any case
        follow_exclusion(row, is_excluded_from_vat(code));
    work_out(trade, row);
    follow_commission(trade, row, before);
}

// Leaves commissions as they are, agreed or not. Blank rows are passed over, so they are given no
// figures.
void aggiorna_sip_dopo_dfsc(Trade& trade)
{
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        if (!is_blank(trade.row(i)))
            work_out(trade, trade.row(i));
    }
}

// ---- Commissions

// The category of the row's own agreement, or else of the head's, comes before the one given.
static rules::CommissionCategory commission_category(TradeHead head, TradeRow row, std::string code)
{
    // An agreement without a category of its own leaves the given code in force.
    const std::string own = row[&OfRow::agreement];
    if (const std::string agreement = own.empty() ? head[&OfHead::agreement] : own; !agreement.empty()) {
        if (const auto agreed = find_record(DBAC::by_code(agreement)); !agreed.blank(DBAC::ACgr))
            code = agreed[DBAC::ACgr];
    }
    const auto record = find_record(TBCP::by_code(code));
    rules::CommissionCategory category {record[TBCP::PVba], {}, record[TBCP::PVr1], record[TBCP::PVr2],
        record[TBCP::PVp1], record[TBCP::PVp2]};
    // The two field lists run in parallel: the limit and the percentage of a band share an index.
    for (std::size_t i = 0; i < TBCP::PVS.size(); ++i)
        category.bands.push_back({record[TBCP::PVS[i]], record[TBCP::PVP[i]]});
    return category;
}

static rules::Commission by_discount(const Trade& trade, TradeRow row, const std::string& code)
{
    rules::CommissionCategory category = commission_category(trade.head, row, code);
    // A discount larger than the last band's limit then earns that band's percentage.
    if (trade.fields.keeps_last_band)
        category.beyond_bands = category.bands.back().percentage;
    const rules::RowValues values = getLorScoNet(trade.head, row);
    // With this option all that lies between gross and net counts as discount, so 100 gross and 85
    // net make 15. Otherwise only the discount that `row_values` reports is taken.
    const bool counts_surcharge = company_status()[SYST::commission_option] == SYST::by_whole_discount;
    return commission_by_discount(category, in_account_currency(values.gross),
        in_account_currency(counts_surcharge ? sum(values.gross, -values.net) : values.discount));
}

// Only the net amount goes through the document's exchange; the cost is taken as the row has it.
static rules::Commission by_markup(TradeHead head, TradeRow row, const std::string& category)
{
    return commission_by_markup(commission_category(head, row, category),
        in_account_currency(amount_of(pieces_of(row), row[&OfRow::cost])),
        in_account_currency(do_changeval(exchange_of(head), getLorScoNet(head, row).net)));
}

// No value means that no commission can be told, which `provvs_according_config` takes as leave to
// change nothing. A commission of zero is an answer and is written. The document type's own
// function comes before the company's way.
static std::optional<rules::Commission> commission_of(Trade& trade, TradeRow row)
{
    if (const auto paid
        = trade.fields.commission_paid ? trade.fields.commission_paid(trade, row) : std::nullopt)
        return paid;
    const std::int32_t mode = company_status()[SYST::commission_calculation];
    if (mode == SYST::of_agent || mode == SYST::of_agents_category) {
        const auto agent = find_record(DBAG::by_code(row[&OfRow::agent]));
        if (!agent)
            return {};
        if (is_excluded_from_vat(row[&OfRow::vat_code]))  // no sale; an article says itself what it earns
            return rules::Commission();
        return mode == SYST::of_agent ? rules::Commission {agent[DBAG::commission], {}}
                                      : by_discount(trade, row, agent[DBAG::commission_category]);
    }
    // Lets a row without an article go through the same branches, with blank fields in place of a
    // null pointer.
    static const Article none;
    const Article* const known = trade.article_of(row);
    const Article& article = known ? *known : none;
    if (mode == SYST::of_article)
        return rules::Commission {article[DBMG::commission], {}};
    if (mode == SYST::of_articles_category)
        return by_discount(trade, row, article[DBMG::commission_category]);
    if (mode == SYST::of_markup)
        return by_markup(trade.head, row, article[DBMG::commission_category]);
    return {};
}

void provvs_according_config(Trade& trade, TradeRow row)
{
    if (const auto commission = commission_of(trade, row))
        set_commission(row, *commission);
}

void take_agent(Trade& trade)
{
    const std::string agent = trade.head[&OfHead::agent];
    for (std::size_t i = 0; !agent.empty() && i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        if (is_blank(row) || !row[&OfRow::agent].empty())
            continue;
        // `row` is a view, so setting the agent changes the document itself. The old bytes are
        // copied first, and the copy must live until the comparison is done.
        std::vector<std::byte> before(row.bytes.begin(), row.bytes.end());
        row.set(&OfRow::agent, agent);
        follow_commission(trade, row, {row.roles, before});
    }
}

// ---- Descriptions

void make_description(TradeRow row, std::string_view text, std::string_view code)
{
    row.set(&OfRow::article, code);
    row.set(&OfRow::article_id, -1);
    row.set(&OfRow::description, text);
    print_everywhere(row);
}

// Cuts at line breaks and at the field's width, even within a word: 100 characters without a break
// at width 40 make 40, 40 and 20. The width must be at least 1, or the loop would not advance.
static void add_lines(const Trade& trade, std::string_view text, std::vector<std::string>& lines)
{
    const std::size_t width = trade.fields.row.description.length;
    // Converted before cutting, so the width counts characters as the field stores them, not UTF-8
    // bytes. The views in the loop point into this string.
    const std::string all = from_utf8(text);
    for (std::string_view rest = trim_end(all); !rest.empty();) {
        const std::size_t end = std::min({rest.find_first_of("\r\n"), width, rest.size()});
        lines.push_back(to_utf8(rest.substr(0, end)));
        // Takes a whole run of breaks at once, so empty lines inside the text make no rows.
        rest.remove_prefix(std::min(rest.find_first_not_of("\r\n", end), rest.size()));
    }
}

// The place moves on with each line, which keeps the text in reading order.
static std::size_t insert_lines(Trade& trade, std::size_t at, const std::vector<std::string>& lines)
{
    for (const std::string& line : lines)
        make_description(trade.insert_row(at++), line);
    return lines.size();
}

std::size_t aggiungi_righe_desc(Trade& trade, std::size_t at, std::string_view text)
{
    std::vector<std::string> lines;
    add_lines(trade, text, lines);
    return insert_lines(trade, at, lines);
}

// Of the row before that place. A kit's part has no notes.
static std::vector<std::string> article_texts(const Trade& trade, std::size_t at, const Article& article)
{
    std::vector<std::string> lines;
    if (company_status()[SYST::prints_long_description])
        add_lines(trade, article[DBMG::long_description], lines);
    // Looks at the row before, so `at` must be at least 1 when notes are printed.
    if (company_status()[SYST::prints_article_notes] && !was_typed(trade.row(at - 1), row_term::of_kit))
        add_lines(trade, get_mg_ext_note(article[DBMG::MGCD]), lines);
    return lines;
}

std::size_t add_article_texts(Trade& trade, std::size_t at, const Article& article)
{
    return insert_lines(trade, at, article_texts(trade, at, article));
}

// Builds the texts afresh from today's article and settings and compares them row by row. One
// difference, an article among them or too few rows gives 0, so a caller never takes part of a
// text for the whole. Blanks at the end don't count.
std::size_t count_article_texts(const Trade& trade, std::size_t at, const Article& article)
{
    const std::vector<std::string> lines = article_texts(trade, at, article);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (at + i >= trade.row_count() || is_article(trade.row(at + i))
            || trim_end(trade.row(at + i)[&OfRow::description]) != trim_end(lines[i]))
            return 0;
    }
    return lines.size();
}

}

std::string get_mg_ext_note(std::string_view article)
{
    constexpr std::size_t most_characters = 1024;
    Buffer text;
    // A failed read answers like an article without notes.
    if (!ZRTRead_Notes2(DBMG::code, DBMG::by_code(article).bytes(), text).ok())
        return {};
    // Cut before the conversion, so the limit applies to stored characters and the UTF-8 text may
    // be longer in bytes.
    return to_utf8(dds_text(text).substr(0, most_characters));
}
