/*
 * Brings the company's settings from its stored records to the options panel and back. The link_
 * functions pair each option with its place in the status record, and link_all runs them both to
 * fill the panel in load and to write what is wanted in store. In between, grey settles what can
 * be touched and check what is refused. store puts its questions first, then reads the records
 * anew, changes the shared copies in zrt_udp, writes both records in one transaction and reads
 * them back. Its order matters, as colleagues may store settings while the panel is open.
 */
#include "norvo/upkeep/company_settings.h"

#include "common/corrections.h"
#include "common/upkeep.h"
#include "database/client.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/company_records.h"
#include "norvo/session/status.h"
#include "norvo/trade/letter.h"
#include "norvo/upkeep/option_link.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBMV.h"
#include "records/DBMX.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRA.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "records/DBRY.h"
#include "rules/evasion.h"

namespace norvo {

using Options = XAZI::Options;
using Link = OptionLink<Options>;

// ---- Where each option is kept

// A company that has never set them holds blanks or nothing.
static std::int32_t level_digits(std::int32_t stored)
{
    // Two blank characters, 0x20 each, read as one number make 0x2020. That and 0 count as 2
    // digits, while a stored 3 stays 3.
    constexpr std::int32_t two_blanks = 0x2020;
    return stored == two_blanks || stored == 0 ? 2 : stored;
}

static void link_ledger(const Link& link)
{
    link(&Options::posts_documents, SYST::posts_to_accounts);
    link(&Options::posting, SYST::posting_to_accounts, {1, 2});
    link(&Options::transfers_bills, SYST::transfers_bills);
    link(&Options::closes_invoices, SYST::closes_invoices);
    link(&Options::bank_subaccount, SYST::bank_subaccount);
    link(&Options::adds_previous_balances, SYST::adds_previous_balances);
    link(&Options::fixed_due_day, SYST::fixed_due_day);
    link(&Options::automatic_codes, SYST::automatic_codes);
    // These are reached through a pair of functions instead of a field of SYST. The present value
    // is read whenever the links run, also while storing, and the function that sets it goes
    // along.
    link.by_hand(&Options::account_dots, get_current_hSEAU() != 0, set_current_hSEAU);
    // The panel shows 2 here even where nothing is stored, which store has to make up for when the
    // dots are switched on.
    link.by_hand(&Options::master_digits, level_digits(get_current_hNMAS()), set_current_hNMAS);
    link.by_hand(&Options::account_digits, level_digits(get_current_hNCON()), set_current_hNCON);
    link.by_hand(&Options::last_customer, get_current_hULFO(), set_current_hULFO);
    link(&Options::cost_centres, SYST::uses_cost_centres);
    link(&Options::centres_on_all_accounts, SYST::centres_on_all_accounts);
    link(&Options::warns_of_cost_centres, SYST::warns_of_cost_centres);
}

static void link_documents(const Link& link)
{
    link(&Options::document_type, SYST::proposed_document_type);
    link(&Options::checks_credit, SYST::checks_credit);
    link(&Options::checks_tax_numbers, SYST::checks_tax_numbers);
    link(&Options::joins_bills, SYST::joins_bills);
    link(&Options::calculates_weight, SYST::works_out_weight);
    link(&Options::prints_descriptions, SYST::prints_long_description);
    link(&Options::prints_notes, SYST::prints_article_notes);
    link(&Options::quantity_subtotals, SYST::sums_categories);
    link(&Options::kit_description, SYST::kit_description);
    link(&Options::fixed_kit_prices, SYST::fixed_kit_prices);
    link(&Options::charges_rate, SYST::charges_rate_choice, {1, 2, 0, 4});
    link(&Options::charges_vat_code, SYST::proposed_vat_rate);
    link(&Options::transport, SYST::transport_charging, {1, 2, 4});
    link(&Options::agent, SYST::agent_choice, {1, 2});
    link(&Options::agent_of_destination, SYST::agent_of_destination);
    link(&Options::commissions, SYST::commission_calculation, {1, 2, 3, 4, 5});
    link(&Options::commissions_by_whole_discount, SYST::commission_option);
}

static void link_articles(const Link& link)
{
    link(&Options::automatic_article_codes, SYST::automatic_article_codes);
    link(&Options::supplier_code, SYST::supplier_code_option);
    link.by_hand(&Options::last_article, get_current_hULMG(), set_current_hULMG);
    link.either(&Options::price_calculation, SYST::markup_on_cost);
    link(&Options::updates_purchase_price, SYST::updates_purchase_price);
    link(&Options::updates_sale_price, SYST::updates_sale_price);
    link(&Options::updates_price_lists, SYST::updates_price_lists);
    link(&Options::sale_prices_to_step, SYST::sale_prices_to_step);
    link(&Options::prices_with_vat_to_step, SYST::prices_with_vat_to_step);
    link(&Options::price_step, SYST::price_step);
    link(&Options::uses_barcodes, SYST::uses_barcodes);
    link(&Options::article_code_is_ean13, SYST::article_code_is_ean13);
    link(&Options::barcode_is_ean13, SYST::barcode_is_ean13);
    link(&Options::other_code_is_ean13, SYST::other_code_is_ean13);
    link(&Options::automatic_barcodes, SYST::automatic_barcodes);
    link(&Options::barcode_prefix, SYST::barcode_prefix);
    link(&Options::last_barcode, SYST::last_barcode);
}

static void link_orders(const Link& link)
{
    link(&Options::customer_order_recall, SYST::customer_order_recall, {1, 2});
    link(&Options::confirms_customer_orders, SYST::confirms_customer_orders);
    link(&Options::joins_customer_order_rows, SYST::joins_customer_order_rows);
    link(&Options::stock_in_delivery, SYST::delivers_within_stock);
    link(&Options::proposes_all_rows, SYST::proposes_all_rows);
    link(&Options::refers_to_order, SYST::refers_to_order);
    link(&Options::refers_by_internal_number, SYST::refers_by_internal_number);
    link(&Options::refers_by_number, SYST::refers_by_number);
    link(&Options::refers_by_date, SYST::refers_by_date);
    link(&Options::refers_by_customer_number, SYST::refers_by_customer_number);
    link(&Options::supplier_order_recall, SYST::supplier_order_recall, {1, 2});
    // The order of the numbers belongs to the option's choices, here 3, 1, 2. Sorting them would
    // tie the choices to other stored values.
    link(&Options::proposed_price, SYST::proposed_price, {3, 1, 2});
    link(&Options::confirms_supplier_orders, SYST::confirms_supplier_orders);
    link(&Options::joins_supplier_order_rows, SYST::joins_supplier_order_rows);
}

static void link_lots(const Link& link)
{
    link(&Options::lot_kind, SYST::lots_in_documents, {1, 2});
    link(&Options::lot_printing, SYST::lot_printing, {1, 2, 4});
    link(&Options::lot_counter, SYST::lot_counter);
    link(&Options::lots_on_loads, SYST::lots_on_loads);
    link(&Options::lot_needs_code, SYST::lot_needs_code);
    link(&Options::lot_needs_expiry, SYST::lot_needs_expiry);
    link(&Options::lot_needs_production_date, SYST::lot_needs_production_date);
    link(&Options::lots_on_unloads, SYST::lots_on_unloads);
    link(&Options::checks_lot_exists, SYST::checks_lot_exists);
    link(&Options::checks_lot_stock, SYST::checks_lot_stock);
    link(&Options::checks_lot_expiry, SYST::checks_lot_expiry);
    link(&Options::deferred_lot_rows, SYST::deferred_lot_rows);
}

static void link_archive(const Link& link)
{
    link(&Options::quantity_decimals, SYST::quantity_decimals);
    link(&Options::euro_decimals, SYST::euro_decimals);
    link(&Options::euro_price_decimals, SYST::euro_price_decimals);
    link(&Options::lire_decimals, SYST::lire_decimals);
    link(&Options::lire_price_decimals, SYST::lire_price_decimals);
    link(&Options::currency, SYST::currency, {2, 1});
    link(&Options::previous_currency, SYST::previous_year_currency, {2, 1});
    link(&Options::price_currency, SYST::price_currency, {2, 1});
    link(&Options::own_accounts, SYST::own_accounts);
    link(&Options::own_customers, SYST::own_customers);
    link(&Options::own_articles, SYST::own_articles);
    link(&Options::exports, SYST::exports_new_cards);
    // This option is a set of archives and not a single value, so its members are linked one by
    // one.
    link.each(&Options::exported, SYST::exported_archives);
}

static void link_till(const Link& link)
{
    link(&Options::till_price, SYST::till_price);
    link(&Options::till_price_list, SYST::till_price_list);
    link(&Options::till_code, SYST::till_code, {2, SYST::till_knows_barcode, SYST::till_knows_other_code});
    link(&Options::till_normalises_codes, SYST::till_normalises_codes);
    link(&Options::till_long_description, SYST::till_long_description);
    link(&Options::till_scale_codes, SYST::till_scale_codes);
    link(&Options::till_without_receipts, SYST::till_without_receipts);
}

static void link_all(const Link& link)
{
    // Both load and store come through here. A page that isn't in this list would neither be shown
    // nor be stored.
    for (const auto page :
        {link_ledger, link_documents, link_articles, link_orders, link_lots, link_archive, link_till})
        page(link);
}

static Result read_records()
{
    // The common data are read only once the status has been, and the first failure is the answer.
    // Both land in the shared copies of zrt_udp, over whatever was changed there and not written.
    const Result status = ZRTUpdate_Local_Systatus(zrt_udp.status);
    return status.ok() ? ZRTUpdate_Local_CmmnData(zrt_udp.common) : status;
}

// ---- The panel

void CompanySettings::load()
{
    ignore(read_records(), "the copies that are there serve");
    // With the options alone the link fills them from the record. store hands over the wanted and
    // the saved ones to go the other way.
    link_all(Link(zrt_udp.status, options));
}

// Works from the options as they stand in the panel now, so that a detail can be touched only
// while the switch it depends on is set.
void CompanySettings::grey()
{
    Options& o = options;
    // These stay locked for whoever hasn't unlocked the panel, whatever the other options say.
    enable(
        {o.posts_documents, o.own_accounts, o.own_customers, o.own_articles, o.last_customer, o.last_article},
        unlocked());
    enable({o.centres_on_all_accounts, o.warns_of_cost_centres}, o.cost_centres);
    enable(o.charges_vat_code, o.charges_rate == XAZI::ChargesRate::fixed);
    // Either kind of rounding needs the step, so it is greyed only when both are off.
    enable(o.price_step, o.sale_prices_to_step || o.prices_with_vat_to_step);
    enable({o.barcode_prefix, o.last_barcode}, o.automatic_barcodes);
    enable({o.refers_by_internal_number, o.refers_by_number, o.refers_by_date, o.refers_by_customer_number},
        o.refers_to_order);
    enable({o.lot_needs_code, o.lot_needs_expiry, o.lot_needs_production_date}, o.lots_on_loads);
    enable({o.checks_lot_exists, o.checks_lot_stock, o.checks_lot_expiry, o.deferred_lot_rows},
        o.lots_on_unloads);
    enable(o.posting, o.posts_documents);
    // This asks the saved options and not those in the panel: otherwise the lire fields would
    // vanish as soon as somebody chose the euro, before it is stored and with no way back.
    const bool counts_lire = saved.currency == XAZI::Currency::lire
        || saved.previous_currency == XAZI::PreviousCurrency::lire
        || saved.price_currency == XAZI::PriceCurrency::lire;
    for (const OptionPlace& option : {OptionPlace(o.lire_decimals), OptionPlace(o.lire_price_decimals),
             OptionPlace(o.currency), OptionPlace(o.previous_currency), OptionPlace(o.price_currency)})
        show(option, counts_lire || unlocked());
    // They name customers and articles, which would be others there.
    using XAZI::Exported;
    // Only a change of one of the two leads here. Adding the documents switches the export of new
    // cards on, and switching that off while they are still chosen puts it back on. What was
    // stored otherwise is left alone until somebody touches it.
    if ((changed(o.exported) || changed(o.exports))
        && std::ranges::any_of(std::array {Exported::documents, Exported::customer_orders,
                                   Exported::supplier_orders, Exported::entries},
            [&](Exported one) { return o.exported.has(one); }))
        o.exports = true;
    // Nothing reads these yet.
    enable({o.updates_purchase_price, o.updates_sale_price, o.updates_price_lists, o.lot_counter,
               o.till_price, o.till_long_description, o.till_scale_codes, o.till_without_receipts},
        false);
}

template <class Of> static bool has_any(const KeyValue<Of>& all)
{
    // One record is enough, so the scan goes no further than the first.
    auto records = scan(all);
    return records.begin() != records.end();
}

// Their amounts would be taken for others.
static bool has_amounts()
{
    // The archives are asked in turn and the first that holds anything ends the search, so an
    // answer of no takes all eight.
    return has_any(DBPN::by_number()) || has_any(DBDF::by_internal_number()) || has_any(DBMV::by_number())
        || has_any(DBPA::by_number()) || has_any(DBEF::by_number()) || has_any(DBOR::by_internal_number())
        || has_any(DBAQ::by_internal_number()) || has_any(DBOF::by_internal_number());
}

Refusal CompanySettings::check()
{
    // Each row has an option, the range it may have and the refusal if it is outside. The first
    // row that fails is answered along with its option, so the order decides which of several
    // errors the person sees.
    static constexpr struct {
        std::int32_t Options::*option;
        Range<int> allowed;
        std::int32_t refusal;
    } limits[] = {
        {&Options::quantity_decimals, {0, 6}, refusal::too_many_decimals},
        {&Options::euro_decimals, {2, 2}, refusal::euro_has_cents},
        {&Options::euro_price_decimals, {0, 6}, refusal::too_many_decimals},
        {&Options::lire_decimals, {0, 6}, refusal::too_many_decimals},
        {&Options::lire_price_decimals, {0, 6}, refusal::too_many_decimals},
        {&Options::fixed_due_day, {0, 31}, refusal::no_day_of_month},
        {&Options::master_digits, {1, 4}, refusal::wrong_level_digits},
        {&Options::account_digits, {1, 4}, refusal::wrong_level_digits},
        {&Options::till_price, {1, 5}, refusal::no_till_price},
    };
    for (const auto& [option, allowed, why] : limits)
        if (is_outside(option, allowed.from, allowed.to))
            return {why, options.*option};
    // An empty set is let through even if another company exports, as is one that hasn't changed.
    // So the clash comes up only for who starts to export or alters what goes out.
    if (options.exported != saved.exported && options.exported != decltype(options.exported)()
        && another_company_exports())
        return {refusal::another_company_exports, options.exported};
    // has_amounts is asked only after a change, so an unchanged panel doesn't open those archives.
    // With amounts there, the currency stays as it is.
    if (options.currency != saved.currency && has_amounts())
        return {refusal::currency_in_use, options.currency};
    if (options.previous_currency != saved.previous_currency && has_amounts())
        return {refusal::currency_in_use, options.previous_currency};
    return {};
}

namespace {

// `day` is the field in the status record that takes the day, not a day itself. Its type is that
// of LGID, so the other fields handed over have to be of the same type.
struct Beginning {
    bool is_new;
    std::remove_cv_t<decltype(SYST::LGID)> day;
};

}

// Lots and cost centres count from the day on which they are switched on, unless nothing would lack them
// since an earlier one. It is stored as soon as the person has agreed, whatever becomes of the other options.
static Result begin_management(Code question, DayNumber since, std::initializer_list<Beginning> beginnings)
{
    // Nobody is asked if nothing begins, and 0 lets store go on.
    if (std::ranges::none_of(beginnings, &Beginning::is_new))
        return 0;
    if (!agreed(MGetString(question), "A&ttiva"))
        return database::code::cancelled;
    // The question may have stood open for long. The whole status record is written below, so an
    // old copy would undo what others have stored meanwhile.
    if (const Result read = read_records(); !read.ok())
        return read;
    for (const auto& [is_new, day] : beginnings)
        if (is_new)
            company_status().set(day, since);
    return ZRTWrite_Systatus(zrt_udp.status);
}

// "10,375 di LINO", the first that reads as another one with fewer decimals.
static std::string find_rounded_quantity(int decimals_before, int decimals)
{
    std::string found;
    const auto look = [&](const auto& rows, const auto& article, const auto&... quantities) {
        for (const auto& row : scan(rows)) {
            // Once something is found the rest of this archive is skipped, and the later calls of
            // `look` stop at their first row.
            if (!found.empty())
                return;
            // A row may have several quantities, as orders have the ordered and the evaded one.
            // Each is first taken at the decimals it is read with today, so only what the person
            // sees now is compared.
            for (const auto& quantity : {rules::RowQuantity(row[quantities]).typed().at(decimals_before)...})
                if (quantity.at(decimals) != quantity)
                    found = figure_in_words(quantity)
                        + (rules::names_article(row[article]) ? " di " + row[article] : "");
        }
    };
    look(DBRM::by_head(), DBRM::article, DBRM::quantity);
    look(DBRI::by_head(), DBRI::article, DBRI::quantity);
    look(DBRO::by_head(), DBRO::article, DBRO::quantity, DBRO::evaded);
    look(DBRA::by_head(), DBRA::article, DBRA::quantity, DBRA::evaded);
    look(DBRY::by_head(), DBRY::article, DBRY::quantity);
    look(DBMX::by_head(), DBMX::article, DBMX::quantity);
    return found;
}

static bool may_round_quantities(int decimals_before, int decimals)
{
    // The rows are searched only if decimals are taken away. With as many or more nothing is
    // rounded, and no question comes.
    const std::string rounded
        = decimals < decimals_before ? find_rounded_quantity(decimals_before, decimals) : "";
    return rounded.empty()
        || agreed("Con meno decimali si leggono arrotondate anche le quantità già scritte, come " + rounded
                + ". Vuoi continuare?",
            "&Continua");
}

// Who has no second branch would look for his invoices in the ledger: they never come back to it.
static bool may_leave_journal(XAZI::Posting before, XAZI::Posting now)
{
    // Only the change to `exported` is asked about. Whoever has it already, or goes back from it,
    // isn't.
    return now == before || now != XAZI::Posting::exported
        || agreed(
            "I documenti che confermi non entreranno più in questa prima nota, né nella sua IVA: li registra "
            "l'altra sede, che li riceve con lo scambio automatico. Vuoi continuare?",
            "&Continua");
}

// The commit is reached only if both records went through, so that the common data and the status
// don't change one without the other.
static Result write_records()
{
    Transaction transaction;
    Result written = ZRTWrite_CmmnData(zrt_udp.common);
    if (written.ok())
        written = ZRTWrite_Systatus(zrt_udp.status);
    return written.ok() ? transaction.commit() : written;
}

Result CompanySettings::store(const Options& wanted)
{
    // Both questions come before anything is read or changed, so a refusal leaves all as it was.
    // After a no to the first, the second isn't asked.
    if (!may_round_quantities(saved.quantity_decimals, wanted.quantity_decimals)
        || !may_leave_journal(saved.posting, wanted.posting))
        return database::code::cancelled;
    if (const Result read = read_records(); !read.ok())
        return read;
    // A colleague may have switched them on since the panel was opened.
    const auto begins = [&](bool Options::*option, const auto& managed) {
        // An option begins only if it is wanted, was off when the panel was opened and is still
        // off in the record just read. Otherwise the day that a colleague's switch has set would
        // be overwritten by a later one.
        return wanted.*option && !(saved.*option) && !company_status()[managed];
    };
    // Who moves in has his opening stock and the year's first entries still to come.
    const DayNumber first_day = std::min(today(), fiscal_year().from);
    // Where movements are there already, they were written without lots, so the count begins
    // today. An empty archive can count from the first day, as nothing in it lacks them.
    const DayNumber lots_since = has_any(DBMV::by_number()) ? today() : first_day;
    const DayNumber centres_since = has_any(DBPN::by_number()) ? today() : first_day;
    // Loads and unloads share one question, though each has its own day.
    Result ready = begin_management(id("VALO"), lots_since,
        {{begins(&Options::lots_on_loads, SYST::lots_on_loads), SYST::LGID},
            {begins(&Options::lots_on_unloads, SYST::lots_on_unloads), SYST::SLGD}});
    if (ready.ok())
        ready = begin_management(id("AGCR"), centres_since,
            {{begins(&Options::cost_centres, SYST::uses_cost_centres), SYST::RCGI}});
    if (ready.ok())
        ready = read_records();
    if (!ready.ok())
        return ready;
    // This has to be kept before link_all writes the wanted archives over it: begin_exports gets
    // the former set along with the new status.
    const std::uint32_t exported_before
        = static_cast<std::uint32_t>(company_status()[SYST::exported_archives]);
    link_all(Link(zrt_udp.status, wanted, saved));
    // If blanks are stored, level_digits shows 2 both before and after, which is no change to the
    // links. Without these two lines the dots would be switched on while the record still had no
    // digits.
    if (wanted.account_dots && !saved.account_dots) {  // the digits shown may never have been stored
        set_current_hNMAS(wanted.master_digits);
        set_current_hNCON(wanted.account_digits);
    }
    // This comes before the writing, so if it fails neither record is written with the new
    // options.
    Result written = begin_exports(company_status(), exported_before);
    if (written.ok())
        written = write_records();
    // This is done after a failure, too: the copies hold the wanted options by then, and reading
    // puts back what is really stored.
    ignore(read_records(), "the copies that are there serve");
    if (!written.ok())
        return written;
    ignore(read_status(), "it is read again in a moment");
    // Reached only once the options are stored, so that calculations and indexes don't follow
    // settings that were refused or not written.
    set_calculation_settings();
    invalidate_all_indexes();
    return 0;
}

}
