/*
 * Sets or varies the prices of chosen articles in one destination: a price list, or the catalogue,
 * purchase or sale price on their cards. The panel's rules and check settle the options, and run
 * hands them to variazione_listini, which works under one lock and one transaction. For an article
 * that qualifies, a PriceWriter finds the starting price, varies it or takes the fixed one, and
 * stores the result. An article that fails is logged and passed over, while a failure of the scan
 * or of the list itself gives up the run. A run that the user stops keeps the prices varied so
 * far.
 */
#include "norvo/warehouse/jobs/price_variation.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/cards/open_card.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/table_values.h"
#include "norvo/trade/trade_head.h"
#include "norvo/warehouse/article_pricing.h"
#include "norvo/warehouse/failure_log.h"
#include "norvo/warehouse/former_prices.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/SYST.h"
#include "rules/article_prices.h"
#include "rules/price_variation.h"
#include "rules/row_values.h"
#include "rules/stock_value.h"

namespace norvo {

using namespace rules;
using Kind = VARL::Destination;
using Article = Filed<DBMG::Stored>;

static bool starts_from_another(const VARL::Options& wanted)
{
    // A fixed price has no origin, so what the panel still holds of one doesn't count.
    return wanted.varies && wanted.starts_from == VARL::StartsFrom::another;
}

// Prices that were typed stay in a list that is made of others.
static bool keeps_typed(const VARL::Options& wanted)
{
    return wanted.destination == Kind::list && starts_from_another(wanted) && wanted.keeps_typed
        && !find_record(DBLI::by_number(wanted.destination_list)).blank(DBLI::LITR);
}

static bool is_made_of_origin(const VARL::Options& wanted, RecordView<DBLI::Stored> list)
{
    // The kind of origin has to agree, and for a list its number too: a list made of list 2
    // doesn't count when it is varied from list 3.
    return wanted.destination == Kind::list && starts_from_another(wanted)
        && list[DBLI::LITR] == static_cast<int>(wanted.origin)
        && (wanted.origin != VARL::Origin::list || list[DBLI::LILR] == wanted.origin_list);
}

static std::string currency_of_list(std::int32_t list)
{
    return find_record(DBLI::by_number(list))[DBLI::currency];
}

namespace {

// Holds what is the same for the whole run, worked out once in the constructor. Its methods are
// const, so no article leaves anything behind for the next.
class PriceWriter {
public:
    explicit PriceWriter(const VARL::Options& wanted);
    bool passes_over(const Article& article) const;  // its price was typed
    Result determina_origine(const Article& article, LireEuro& price) const;
    Result vary(Article& article, const LireEuro& from) const;

private:
    bool is_typed_with_vat() const;
    LireEuro fixed_price(const Article& article) const;
    Result scrivi_destinazione(Article& article, const LireEuro& price) const;
    Result write_list_price(const Article& article, const LireEuro& price) const;

    const VARL::Options& wanted;
    const bool spares_typed;
    const Kind origin;
    const std::int32_t origin_list;
    const std::string currency;  // of the destination
    PriceVariation variation;
};

}

// Without another origin, the destination is varied from its own price. The cast needs
// VARL::Origin and VARL::Destination to give the same numbers to the same kinds.
PriceWriter::PriceWriter(const VARL::Options& wanted)
    : wanted(wanted)
    , spares_typed(keeps_typed(wanted))
    , origin(starts_from_another(wanted) ? static_cast<Kind>(wanted.origin) : wanted.destination)
    , origin_list(starts_from_another(wanted) ? wanted.origin_list : wanted.destination_list)
    , currency(wanted.destination == Kind::list ? currency_of_list(wanted.destination_list) : "")
    , variation {.step = {wanted.lire_step, wanted.euro_step},
          .rounding = wanted.rounding == VARL::Rounding::up ? Rounding::up : Rounding::cut}
{
    ignore(read_markup(wanted.variation, variation.change), "the panel has refused what can't be read");
    // Prices that start from a list in the destination's own currency need no rate; others reach a
    // foreign list by way of the account currency.
    const bool is_in_that_currency = origin == Kind::list && currency_of_list(origin_list) == currency;
    if (is_foreign(currency) && !is_in_that_currency) {
        const LireEuro rates = exchange_rates(currency);
        variation.rate = {rates.lire, rates.euro};
    }
}

Result PriceWriter::determina_origine(const Article& article, LireEuro& price) const
{
    if (origin == Kind::list) {
        const auto listed = find_record(DBLP::by_list(origin_list, article.id));
        const std::string from = listed[DBLP::currency];
        price = listed_price(listed, article, today());
        // A price already in the destination's currency goes over as it is, as from a line in
        // dollars to a list in dollars; another one is exchanged first.
        if (from != currency)
            price = exchanged(price, exchange_rates(from), {}, Figure::unit_price);
        // An article without a line in the origin list is no failure; the caller goes by whether
        // the price is zero.
        return listed.failed() ? listed.result : Result(0);
    }
    price = origin == Kind::catalogue ? article[DBMG::catalogue_price]
        : origin == Kind::purchase    ? supplier_price(article)
                                      : sale_price(article, today());
    return 0;
}

// Who types sale prices with their VAT on the cards does so here, too.
bool PriceWriter::is_typed_with_vat() const
{
    return !wanted.varies && wanted.destination == Kind::sale && is_on(program_option::sale_prices_with_vat);
}

LireEuro PriceWriter::fixed_price(const Article& article) const
{
    const std::string vat_code = article[DBMG::vat_code];
    if (wanted.destination == Kind::catalogue)
        return typed_catalogue_price(wanted.fixed_price, vat_code);
    if (!is_typed_with_vat())
        return wanted.fixed_price;
    Dec rate;
    PercIva(vat_code, rate);
    // A typed 122 with a rate of 22 gives 100.
    return price_without_vat(wanted.fixed_price, rate);
}

Result PriceWriter::write_list_price(const Article& article, const LireEuro& price) const
{
    auto listed = find_record(DBLP::by_list(wanted.destination_list, article.id));
    if (listed.failed())
        return listed.result;
    if (!listed) {
        listed.set(DBLP::price_list, wanted.destination_list).set(DBLP::article, article.id);
        listed.set(DBLP::currency, currency);
    }
    take_typed_price(listed, price);
    return store_record(listed, listed ? listed.id : 0);
}

// The former price, and the one that has followed it.
static void keep_both_prices(Article& article, RecordView<DBMG::Stored> before)
{
    article.set(DBMG::sale_price, before[DBMG::sale_price])
        .set(DBMG::price_with_vat, before[DBMG::price_with_vat])
        .set(DBMG::next_price, before[DBMG::next_price])
        .set(DBMG::next_price_from, before[DBMG::next_price_from]);
}

Result PriceWriter::scrivi_destinazione(Article& article, const LireEuro& price) const
{
    const Record<DBMG::Stored> before(article);
    // A next price whose day has come is taken first, so that the variation works on prices as of
    // today; before still has them as stored.
    take_next_price(article, today());
    const Record<DBMG::Stored> as_of_today(article);
    // Where the recalculation starts; the cases below set it to suit the price they change.
    PricesFrom derived = PricesFrom::with_vat;
    switch (wanted.destination) {
    case Kind::list:
        // For a list the card isn't stored, so what was taken from the next price above stays in
        // memory.
        return write_list_price(article, price);
    case Kind::catalogue:
        article.set(DBMG::catalogue_price, price);
        derived = PricesFrom::purchase;
        break;
    case Kind::purchase:
        article[DBMG::supplier[supplier_in_use(article)]].set(DBMG::Supplier::price, price);
        derived = PricesFrom::sale;
        break;
    case Kind::sale:
        article.set(DBMG::sale_price, price);
        if (is_typed_with_vat()) {
            // The price with VAT stays exactly as typed, beside the net one that fixed_price got
            // from it.
            article.set(DBMG::price_with_vat, wanted.fixed_price);
            derived = PricesFrom::net;
        }
        break;
    }
    const Result made = wanted.recalculates ? calc_all_prices_file(article, as_of_today, derived) : Result(0);
    // If the sale price comes out as it was today, the former price and the next one go back in
    // place. With 10 on the card and 12 due since yesterday, a change of the catalogue price that
    // leaves 12 stores 10 and 12 again, not 12 alone.
    if (wanted.destination != Kind::sale && article[DBMG::sale_price] == as_of_today[DBMG::sale_price])
        keep_both_prices(article, before);
    return made.ok() ? store_record(article) : made;
}

bool PriceWriter::passes_over(const Article& article) const
{
    return spares_typed && listed_article(article).is_typed(wanted.destination_list);
}

Result PriceWriter::vary(Article& article, const LireEuro& from) const
{
    if (!wanted.varies)
        return scrivi_destinazione(article, fixed_price(article));
    PriceVariation of_article = variation;
    of_article.units = units_of(article);
    const LireEuro varied = of_article.calcola_prezzo(from);
    // A price that falls below zero is refused, but zero itself passes: 5 less 8 is refused, 5
    // less 5 isn't.
    const bool takes_more = in_account_currency(from).sign() > 0 && in_account_currency(varied).sign() < 0;
    return takes_more ? Result(refusal::discount_too_large) : scrivi_destinazione(article, varied);
}

namespace {

// The goods of a run. A list that is made for those chosen has no others, and is varied for its own.
enum class Scope { all, chosen, chosen_alone, listed };

}

static Scope scope_of(const VARL::Options& wanted, const ArticleSelection& selection, std::int32_t new_list,
    RecordView<DBLI::Stored> list)
{
    // A selection with nothing to say in words is taken as no selection.
    const bool has_all = selection.in_words().empty();
    if (wanted.destination != Kind::list || (has_all && !list[DBLI::for_some_goods]))
        return has_all ? Scope::all : Scope::chosen;
    // A list for some goods, varied with no selection, keeps to the articles it has.
    // Scope::chosen_alone needs both a list still new and a variation from the list's own origin;
    // else the articles outside the selection keep their lines.
    if (has_all)
        return Scope::listed;
    return wanted.destination_list == new_list && is_made_of_origin(wanted, list) ? Scope::chosen_alone
                                                                                  : Scope::chosen;
}

static std::string what_it_will_do(
    const VARL::Options& wanted, const ArticleSelection& selection, Scope scope)
{
    // In the order of the destination's numbers, which begin at 1: catalogue, purchase, sale,
    // list.
    constexpr const char* names[] = {"di catalogo", "di acquisto", "di vendita", "del listino "};
    const std::string which = selection.in_words();
    // A fixed price of zero is how a price is removed, so the question says so.
    const bool takes_away = !wanted.varies && wanted.fixed_price == LireEuro();
    return std::string(takes_away ? "Norvo cancella il prezzo " : "Norvo riscrive il prezzo ")
        + names[static_cast<int>(wanted.destination) - 1]
        + (wanted.destination == Kind::list ? std::to_string(wanted.destination_list) : "")
        + (scope == Scope::all           ? " per tutti gli articoli."
                : scope == Scope::listed ? " per gli articoli che contiene."
                                         : ". " + which + ".")
        + (scope == Scope::chosen_alone ? " Gli altri articoli restano fuori dal listino." : "");
}

// A list that is made anew of its own origin follows that so from now on.
static Result keep_rule(const VARL::Options& wanted, Scope scope, Filed<DBLI::Stored> list)
{
    // The list is a copy, so the caller still has the former rule and can put it back.
    list.set(DBLI::for_some_goods, scope != Scope::all);
    const LireEuro rates = exchange_rates(list[DBLI::currency]);
    list.set(DBLI::LISC, wanted.variation)
        .set(DBLI::euro_step, wanted.euro_step)
        .set(DBLI::lire_step, wanted.lire_step);
    list.set(DBLI::rounding, wanted.rounding == VARL::Rounding::down ? DBLI::down : DBLI::up);
    list.set(DBLI::lire_rate, rates.lire).set(DBLI::exchange_rate, rates.euro);
    return store_record(list, list.id);
}

static Result take_out_others(std::int32_t list, const ArticleSelection& selection)
{
    auto prices = scan(DBLP::by_list(list));
    for (const auto& price : prices) {
        const auto article = record_by_id<DBMG::Stored>(price[DBLP::article]);
        const Result done = article.failed() ? article.result
            : selection.matches(article)     ? Result(0)
                                             : remove_record(price);
        if (!done.ok())
            return done;
    }
    return prices.result();
}

// Where a catalogue price with a discount goes before the purchase price.
static bool is_ordered_by_catalogue(const Article& article)
{
    const auto current = article[DBMG::supplier[supplier_in_use(article)]];
    // Compares what an order to the supplier in use would propose with the purchase price: 100 in
    // the catalogue less 40% is 60, which differs from a purchase price of 55.
    const UnitTerms ordered = proposed_purchase(article, std::string(current[DBMG::Supplier::party]));
    return in_account_currency(discounted_price(ordered.price, ordered.discount))
        != in_account_currency(current[DBMG::Supplier::price]);
}

// A list is new until all its prices are varied.
static Result variazione_listini(const VARL::Options& wanted, std::int32_t& new_list)
{
    const ArticleSelection selection {.codes = wanted.articles,
        .category = wanted.category,
        .supplier = wanted.supplier,
        .typology = wanted.typology};
    const Scope scope
        = scope_of(wanted, selection, new_list, find_record(DBLI::by_number(wanted.destination_list)));
    RecordLock prices;  // two who are asked at the same time would both add their ten per cent
    constexpr std::int32_t all_of_them = -1;
    if (const Result taken = prices.take(DBLP::code, all_of_them, nullptr); !taken.ok())
        return taken == database::code::held_elsewhere ? Result(refusal::prices_being_varied) : taken;
    // The question comes after the lock and before the transaction, so a refusal has nothing to
    // undo.
    Job job(VARL::Options::code, what_it_will_do(wanted, selection, scope), get_num_in_file(DBMG::code));
    if (!job)
        return database::code::cancelled;
    Transaction transaction;
    const auto list = find_record(DBLI::by_number(wanted.destination_list));
    // With Scope::chosen the other articles may still have prices by the former rule, so the list
    // keeps it.
    const bool has_new_rule = scope != Scope::chosen && is_made_of_origin(wanted, list);
    if (const Result kept = has_new_rule ? keep_rule(wanted, scope, list) : Result(0); !kept.ok())
        return kept;
    const PriceWriter writer(wanted);
    SomeCodes by_catalogue;
    int varied = 0;
    std::string last;
    std::string interruption;
    bool is_whole = true;
    SomeCodes failed;
    SomeCodes kept;
    SomeCodes without_origin;
    FormerPrices former;
    auto articles = selection.articles();
    for (auto& article : articles) {
        // Stopping leaves the loop without an error, so what was varied up to here is still
        // committed.
        if (!job.step(article[DBMG::MGCD])) {
            is_whole = false;
            interruption = last.empty() ? "" : " Hai interrotto: l'ultimo articolo variato è " + last + ".";
            break;
        }
        if (!is_normal_article(article) || !selection.matches(article)
            || (scope == Scope::listed && !has_record(DBLP::by_list(wanted.destination_list, article.id))))
            continue;
        if (writer.passes_over(article)) {
            kept.add(article[DBMG::MGCD]);
            continue;
        }
        LireEuro origin;
        const Result read = wanted.varies ? writer.determina_origine(article, origin) : Result(0);
        const bool has_no_origin = read.ok() && wanted.varies && origin == LireEuro();
        // A zero starting price is reported when it comes from elsewhere or goes to a list. A card
        // whose own price is zero goes on to vary without a mention.
        if (has_no_origin && (starts_from_another(wanted) || wanted.destination == Kind::list)) {
            without_origin.add(article[DBMG::MGCD]);
            if (wanted.destination != Kind::list)  // a list has a line for it, and sells at the sale price
                continue;
        }
        const Record<DBMG::Stored> before(article);
        // One article's failure is logged and named at the end, and the run goes on.
        if (const Result written = read.ok() ? writer.vary(article, origin) : read; !written.ok()) {
            log_failure(wanted.destination == Kind::list ? DBLP::code : DBMG::code, written,
                FailedAt::price_variation, article[DBMG::MGCD]);
            failed.add(article[DBMG::MGCD]);
            continue;
        }
        if (wanted.destination == Kind::purchase && before != article && is_ordered_by_catalogue(article))
            by_catalogue.add(article[DBMG::MGCD]);
        former.add(before, article);
        // In a list the lines that had a starting price count, even if the price is the same as
        // before; on cards those that really changed.
        varied += wanted.destination == Kind::list ? !has_no_origin : before != article;
        last = article[DBMG::MGCD];
    }
    Result done = articles.result();
    // list still has the rule from before keep_rule. After an interruption part of the prices may
    // follow the old rule, so that one goes back.
    if (done.ok() && has_new_rule && !is_whole)
        done = store_record(list, list.id);
    // The others go only once the chosen ones are through, since an interrupted run leaves the
    // list new.
    if (done.ok() && scope == Scope::chosen_alone && is_whole)
        done = take_out_others(wanted.destination_list, selection);
    if (done.ok())
        done = transaction.commit();
    if (!done.ok())
        return done;
    // The panel's own number is cleared through the reference, so that the next run with this list
    // varies what it has and drops no articles. After an interruption it stays, and the list still
    // counts as new.
    if (is_whole && wanted.destination == Kind::list && wanted.destination_list == new_list)
        new_list = 0;
    const std::string kits = former.kits();
    job.finish("Prezzi variati: " + std::to_string(varied) + "." + interruption
        + by_catalogue.sentence("Gli ordini a fornitori hanno ancora il prezzo di catalogo, meno lo sconto")
        + failed.sentence("Non è stato possibile variare") + kept.sentence("Scritti a mano, restano")
        + without_origin.sentence(wanted.destination == Kind::list
                ? "Senza il prezzo di partenza, vale quello di vendita"
                : "Senza il prezzo di partenza, resta quello di prima")
        + former.left_behind()
        + (kits.empty() ? "" : " Per aggiornarli usa «Variazione» nella loro scheda."));
    return 0;
}

Result PriceVariationPanel::run(const Options& wanted)
{
    return variazione_listini(wanted, new_list);
}

void PriceVariationPanel::rules()
{
    // A markup that names an entry of a table is replaced by the expression found there.
    if (Discount entry; read_markup(options.variation, entry).ok() && entry.kind == DiscountKind::from_table)
        options.variation = entry.expression;
    const bool to_list = options.destination == Kind::list;
    enable(options.destination_list, to_list);
    enable(options.keeps_typed, to_list && starts_from_another(options));
    enable(options.recalculates, !to_list);
    enable(options.fixed_price, !options.varies);
    enable({options.starts_from, options.variation, options.euro_step, options.lire_step, options.rounding},
        options.varies);
    show(options.lire_step, company_status()[SYST::price_currency] == static_cast<int>(Currency::lire));
    enable(options.origin, starts_from_another(options));
    enable(options.origin_list, starts_from_another(options) && options.origin == VARL::Origin::list);
}

// Prices of another currency can't be worked out without its rate.
static Refusal check_rates(const VARL::Options& options)
{
    const bool to_list = options.destination == Kind::list;
    const bool from_list = starts_from_another(options) && options.origin == VARL::Origin::list;
    const std::string to = to_list ? currency_of_list(options.destination_list) : "";
    const std::string from = from_list ? currency_of_list(options.origin_list) : "";
    // Two lists in the same currency need no rate, and a variation from the destination's own
    // price isn't checked for one. From dollars to francs both rates are needed, and the refusal
    // points to the list whose rate is lacking.
    if (!starts_from_another(options) || from == to)
        return {};
    if (lacks_rate(to))
        return {refusal::currency_without_rate, options.destination_list};
    return lacks_rate(from) ? Refusal {refusal::currency_without_rate, options.origin_list} : Refusal();
}

static Refusal cfp_variaz(const VARL::Options& options)
{
    Discount change;
    // The markup is read in either case, but an unreadable one counts only if it is used.
    if (const Result read = read_markup(options.variation, change); options.varies && !read.ok())
        return {read.code, options.variation};
    if (options.destination == Kind::list && !has_record(DBLI::by_number(options.destination_list)))
        return {refusal::no_source_list, options.destination_list};
    if (starts_from_another(options) && options.origin == VARL::Origin::list
        && !has_record(DBLI::by_number(options.origin_list)))
        return {refusal::no_source_list, options.origin_list};
    // Comes last, as it reads the currency of lists that the checks above have found.
    return check_rates(options);
}

Refusal PriceVariationPanel::check()
{
    return cfp_variaz(options);
}

void open_varl(const VARL::Options& preset, std::int32_t new_list)
{
    auto panel = std::make_unique<PriceVariationPanel>();
    // Set before the panel opens, as run uses it to tell a list just made from an older one.
    panel->new_list = new_list;
    panel->options = preset;
    open_panel_afresh(std::move(panel));
}

}
