/*
 * Decides what an article card shows, refuses, asks and stores, for normal articles, for kits and
 * for articles associated with a master. Rules judge the fields as they are typed; check judges
 * again at a save what depends on movements, and then asks its questions. to_form and to_card
 * carry values between the stored record and the form, helped by the objects for codes, suppliers
 * and prices that the card holds. still_right gathers the former prices while the archive still
 * has them, after_save turns them into a message, and idle tells it.
 */
#include "norvo/warehouse/article_card.h"

#include "common/corrections.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/movements.h"
#include "common/stock.h"
#include "common/supplier-service.h"
#include "database/postings/tables.h"
#include "database/records.h"
#include "kt4/forms/form_notes.h"
#include "kt4/windows/button_menu.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/company_records.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/key_strokes.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/supplier_service.h"
#include "norvo/warehouse/article_codes.h"
#include "norvo/warehouse/article_list_price.h"
#include "norvo/warehouse/article_pricing.h"
#include "norvo/warehouse/article_stock.h"
#include "norvo/warehouse/article_suppliers.h"
#include "norvo/warehouse/former_prices.h"
#include "norvo/warehouse/jobs/turnover.h"
#include "norvo/warehouse/kit_card.h"
#include "norvo/warehouse/stock_verification_print.h"
#include "records/DBMX.h"
#include "records/DBRA.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "records/TBCT.h"
#include "records/TBMA.h"
#include "rules/stock.h"

#include <algorithm>
#include <set>
#include <tuple>
#include <utility>

namespace norvo {

using namespace DBMG;
using DBMG::FM01::MGOB;

ArticleCommands& article_commands()
{
    // One instance serves the whole program. Other parts fill in its pointers, so a command may
    // still be null when it is read.
    static ArticleCommands commands;
    return commands;
}

namespace {

constexpr Code buttons_object = id("xbut");
constexpr Code asking_supplier = id("QTOL");

// Numbered from 1, because mask_of shifts by the number less one and the object reports a press by
// the same number.
enum Button { suppliers_button = 1, price_list_button, turnover_button, prints_button };

// The menu of prints takes its order from here: entry 1 of the menu is prints[0]. The permission
// is that of the print, not of the article archive.
constexpr struct {
    const char* title;
    Code permission;
    ArticleCommands::Command ArticleCommands::*command;
} prints[] = {
    {"&Scheda di magazzino", id("SCHE"), &ArticleCommands::mgscheda_from_form},
    {"&Prezzi", id("LILI"), &ArticleCommands::stampa_prezzi},
    {"&Lotti", id("LILO"), &ArticleCommands::lista_lotti_from_form},
    {"Ordini dei &clienti", id("SIAO"), &ArticleCommands::sit_ord_cli_from_form},
    {"Ordini ai &fornitori", id("SIAA"), &ArticleCommands::sit_ord_for_from_form},
};

constexpr std::uint32_t mask_of(Button button)
{
    // The third button, turnover_button, gives 1 << 2 = 4.
    return 1u << (button - 1);
}

// A category of two characters is only a group of others.
std::int32_t check_category(CardLogic& card)
{
    constexpr std::size_t group_length = 2;
    const std::string code = card[DBMG::category];
    // A short code that isn't in the table passes here, as does a blank one: only a group that
    // exists is refused.
    const bool is_group = !code.empty() && code.size() <= group_length && has_record(TBCT::by_code(code));
    return is_group ? refusal::code_too_short : 0;
}

// An associated article has no name or category of its own: both are copied from its master, which
// has to be a normal article and not itself associated or a kit.
std::int32_t take_master(CardLogic& card)
{
    const auto master = find_record(by_code(card[leader]));
    if (!card.blank(leader) && !master)
        return refusal::not_in_archive;
    if (!::rules::is_normal_article(master))
        return refusal::main_article_not_normal;
    card.set(ASSO::MGDK, master[description]);
    card.set(description, master[description]);
    card.set(DBMG::category, master[DBMG::category]);
    return 0;
}

class ArticleCard final : public CardLogic {
    void rules(Rules& r) override;
    void row_rules(RowRules& r) override { kit_row_rules(*this, r); }
    // The record's kind is trusted only for what isn't a normal article; is_normal_article decides
    // first, so several stored values may count as normal.
    int stored_type() override { return ::rules::is_normal_article(stored()) ? normal : stored()[kind]; }
    bool offers_type(int wanted) const override
    {
        return wanted != associated || is_on(program_option::retail);
    }
    void new_card(bool copy) override;
    void filled_from_template() override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    Result still_right() override;
    Result writing() override;
    void after_save(bool was_new) override;
    void idle() override;
    // Once the card is locked for changes, changing stays at yes until to_form shows a stored card
    // again.
    void locked() override { show_buttons(Changing::yes); }
    void currency_changed() override;
    Heading heading() override;
    void command(Code object, int button) override;
    bool key(const platform::Event& event) override;

    // What a save was going to write, once it has been refused.
    RecordRef<Stored> stored() const { return RecordRef<Stored>(card->bytes()); }
    Result rename_associated();
    Found<Stored> in_archive() const { return record_by_id<Stored>(card->id()); }
    // Reads the archive afresh, since stored() already holds the new values during a save. A new
    // card has nothing to compare with, so the answer is false.
    bool is_as_stored(const auto& field) { return !card->is_new() && (*this)[field] == in_archive()[field]; }
    bool is_normal() const { return type() == normal; }
    void normal_rules(Rules& r);
    void start_values(Rules& r);
    void leave_what_is_originals();
    std::int32_t take_category();
    std::int32_t check_lots();
    std::int32_t check_unit();
    std::int32_t check_kept();
    std::int32_t ask_about_next_price();
    std::int32_t check_moved_goods();
    std::int32_t ask_about_second_unit();
    std::int32_t ask_about_barcode();
    std::int32_t check_offers();
    enum class Changing { no, yes };
    void show_buttons(Changing now);
    void work_out_turnover();
    void choose_print();
    std::string code_for_service() const;
    void ask_supplier();
    void ask_to_forget_consolidated();

    ArticleCodes codes {*this};
    ArticlePricing pricing {*this};
    ArticleSuppliers suppliers {*this};
    ArticleListPrice list_price {*this};
    PriceOfToday price_of_today;
    FormerPrices former_prices;
    // Waits here between after_save and idle. The text begins with a separator, which idle cuts
    // off.
    std::string left_behind;
    // While it is yes the form may hold typed values that aren't stored, so the card must not be
    // shown again from the archive.
    Changing changing = Changing::no;
    // Only a wish until to_card carries it out; to_form drops it.
    bool forgets_consolidated = false;
    // Raw bytes of one field before the category wrote to it and after, so that fields of
    // different types can be compared and put back alike.
    struct OfCategory {
        FieldId field;
        std::vector<std::byte> before, given;
    };
    std::vector<OfCategory> of_category;  // what the one typed last has given
};

// ---- Rules

void ArticleCard::rules(Rules& r)
{
    figures_follow = true;
    ean13_rules(r);
    CardLogic::rules(r);
    r.changed(DBMG::category, check_category);
    r.links({committed, on_order});
    if (is_normal()) {
        normal_rules(r);
    } else if (type() == kit) {
        kit_rules(r);
    } else {
        // The typed leader is turned into its EAN-13 form in a rule of its own, as take_master
        // looks it up by the full code.
        r.changed(
            leader, [](CardLogic& card) { return as_ean13(card, leader, SYST::article_code_is_ean13); });
        r.changed(leader, take_master);
        r.on({}, [](CardLogic& card) {
            const auto master = find_record(by_code(card[leader]));
            card.set(ASSO::MGDK, master[description]);
            if (master)  // an import may have renamed it
                card.set(description, master[description]);
        });
    }
}

void ArticleCard::normal_rules(Rules& r)
{
    start_values(r);
    if (form)  // three packets of 0,375 kg leave as 0,38 each
        FMSetCounted(*form, conversion.id, display::first_class >> 1 | display::round);
    r.copy_if_blank(receipt_description, description);
    r.links({supplier_has, supplier_expects, supplier_asked_on});
    // Zero and negative conversions are both refused.
    r.test(
        conversion, [](CardLogic& card) { return card[conversion].sign() > 0; }, refusal::conversion_is_zero);
    r.test(
        second_unit,  // an import is judged as a whole
        [](CardLogic& card) { return !card.window || card.blank(unit) || card[unit] != card[second_unit]; },
        refusal::units_alike);
    // A price would be typed there by who expects the next field. Parcels are counted by it, second unit or
    // not.
    r.changed(second_unit, [](CardLogic& card) {
        if (card.window && card.blank(second_unit))
            card.set(conversion, ::rules::Dec(1));
        return 0;
    });
    r.on({second_unit}, [](CardLogic& card) {
        const bool holds_none = card.blank(conversion) || card[conversion] == ::rules::Dec(1);
        // With a blank second unit and a conversion of 1 the field is closed. With a conversion of
        // 12 it stays open, so that the value can still be corrected. Without a window it is
        // always open.
        card.allow({conversion}, !card.window || !card.blank(second_unit) || !holds_none);
    });
    r.changed(DBMG::category, [this](CardLogic&) { return take_category(); });
    r.changed(DBMG::producer, [this](CardLogic&) { return codes.proponi_default_mgcode(), 0; });
    r.changed(sales_account,
        [](CardLogic& card) { return card.blank(sales_account) ? 0 : cpartck(card[sales_account]); });
    // These three checks run again at a save through check_moved_goods, so an answer given while
    // typing isn't the last word.
    r.changed(has_lots, [this](CardLogic&) { return check_lots(); });
    r.changed(unit, [this](CardLogic&) { return check_unit(); });
    r.changed(kept_in_stock, [this](CardLogic&) { return check_kept(); });
    suppliers.add_rules(r);
    pricing.add_rules(r);
    list_price.add_rules(r);
    stock_rules(*this, r);
}

void ArticleCard::start_values(Rules& r)
{
    // A conversion that began at zero would be refused by the test in normal_rules.
    for (const FieldId quantity : {conversion, minimum_purchase, minimum_sale})
        r.starts_with(quantity, ::rules::Dec(1));
    for (const FieldId answer :
        std::initializer_list<FieldId> {priced_by_weight, in_packages, has_lots, MGOB})
        r.starts_with(answer, no);
    for (const FieldId answer : {has_labels, is_fiscal, kept_in_stock, in_price_lists, on_the_web})
        r.starts_with(answer, yes);
    r.starts_with(parcels, 1);
    // The VAT code and both accounts start from the fixed codes of the company; a category may
    // replace the accounts afterwards.
    r.starts_with(DBMG::vat_code, fixed_codes()[TBXF::article_vat_code]);
    r.starts_with(sales_account, fixed_codes()[TBXF::article_sales_account]);
    r.starts_with(purchase_account, fixed_codes()[TBXF::article_purchase_account]);
}

// What the category leaves blank stays as it was before another one was typed.
std::int32_t ArticleCard::take_category()
{
    const auto bytes_of = [this](FieldId field) {
        const auto bytes = value(field);
        return std::vector<std::byte>(bytes.begin(), bytes.end());
    };
    const auto give = [&](const auto& field, const auto& given) {
        // The bytes are read before and after the value is set, so what is remembered as given is
        // what the field really holds, after any conversion or cutting to its length.
        std::vector<std::byte> before = bytes_of(field);
        set(field, given);
        of_category.push_back({field, std::move(before), bytes_of(field)});
    };
    // Taken before the old category is undone, so that prices are worked out again only if the
    // markup differs in the end.
    const std::string former_markup = text(markup);
    // Say the markup was 20 and the first category gave 30. If it still holds 30 when another is
    // typed, it returns to 20 before the new one gives its own; if somebody typed 35 meanwhile, 35
    // stays. The exchange empties the list first, so that it then collects only what the new
    // category gives.
    for (const auto& [field, before, given] : std::exchange(of_category, {})) {
        if (bytes_of(field) != given)
            continue;  // typed since
        std::ranges::copy(before, value(field).begin());
        show(field);
    }
    const auto of = find_record(TBCT::by_code(text(DBMG::category)));
    if (of)
        give(commission, of[TBCT::CTPC]);
    // An article that is already stored keeps its answer about lots, because movements may depend
    // on it.
    if (card->is_new() && !of.blank(TBCT::CTLO))
        give(has_lots, of[TBCT::CTLO]);
    // Accounts are left alone unless the company posts to accounts, and a blank account in the
    // category doesn't erase one.
    for (const auto& [account, from] :
        {std::pair(sales_account, TBCT::CTVP), std::pair(purchase_account, TBCT::purchase_account)})
        if (company_status()[SYST::posts_to_accounts] && !of.blank(from))
            give(account, of[from]);
    if (of)
        codes.orvo_upd_default_mgcode();
    if (!of.blank(TBCT::CTRI))
        give(markup, of[TBCT::CTRI]);
    // Two categories with the same markup leave the prices untouched, even though the markup was
    // undone and given again in between.
    return text(markup) == former_markup ? 0 : pricing.reprice(::rules::PricesFrom::sale);
}

// Movements that were made while the company kept lots would be left without them.
std::int32_t ArticleCard::check_lots()
{
    const auto status = company_status();
    // Only turning lots on is judged: without lots, or with lots already stored, there is nothing
    // to refuse.
    if (!(*this)[has_lots] || (!card->is_new() && in_archive()[has_lots]))
        return 0;
    // Returning the warning here skips no refusal: with both settings off, loaded and unloaded
    // below would be false anyway. Without a window nobody could answer, so nothing is said.
    if (window && !status[SYST::lots_on_loads] && !status[SYST::lots_on_unloads])
        return warning::lots_not_managed;
    if (card->is_new())
        return 0;
    // Each side is looked up against its own date, and only if lots are kept on that side.
    const bool loaded
        = status[SYST::lots_on_loads] && used_in_dbmv_before_date(text(MGCD), status[SYST::LGID]);
    const bool unloaded
        = status[SYST::lots_on_unloads] && used_in_dbmv_before_date(text(MGCD), status[SYST::SLGD]);
    return loaded || unloaded ? refusal::lots_after_movements : 0;
}

static bool is_in_kit(const std::string& article)
{
    // Reads the rows of all kits until one names the article. It is slow in a large archive, which
    // is why check_unit asks it last.
    for (const auto& part : scan(DBMX::by_head()))
        if (part[DBMX::article] == article)
            return true;
    return false;
}

// The second unit may change: rows keep the conversion that they were made with.
std::int32_t ArticleCard::check_unit()
{
    if (card->is_new())
        return 0;
    const auto article = in_archive();
    // A negative result of the read is passed on, while std::min turns a positive one into 0, so
    // that it isn't taken for a warning or refusal of the unit.
    if (article.blank(unit) || text(unit) == article[unit])
        return std::min(article.result.code, 0);
    // The code as stored, not as it stands in the form: rows and movements refer to that one.
    const std::string code = article[MGCD];
    // Stock below zero counts too, as any figure other than zero was reckoned in the old unit.
    const bool is_counted = !article.blank(committed) || !article.blank(on_order)
        || giacenza(::rules::stock_on_hand(article)).sign() != 0;
    if (is_counted || has_record(DBRM::by_article(code)) || has_record(DBRO::by_article(code))
        || has_record(DBRA::by_article(code)))
        return refusal::unit_in_use;
    return is_in_kit(code) ? refusal::unit_of_kit : 0;
}

// Goods don't leave the stock unsold; what was sold as work enters it below zero.
std::int32_t ArticleCard::check_kept()
{
    const bool is_kept = (*this)[kept_in_stock];
    if (card->is_new())
        return 0;
    const auto article = in_archive();
    // As in check_unit, an unchanged answer ends the check and a failed read gives its negative
    // code.
    if (!article || is_kept == article[kept_in_stock])
        return std::min(article.result.code, 0);
    // Goods are looked for in each warehouse on its own, because 5 pieces in one and -5 in another
    // would add up to zero and hide both.
    for (const auto& warehouse : scan(TBMA::by_code())) {
        const auto there = find_record(by_code(article[MGCD]), get_magaref_from_code(warehouse[TBMA::MACD]));
        const ::rules::Stock stock = ::rules::stock_on_hand(there);
        // Turning the field off is refused if a warehouse holds goods. Turning it on with stock
        // below zero gives only a warning, from the first such warehouse.
        if (!is_kept && database::holds_goods(stock))
            return refusal::stock_left;
        if (is_kept && giacenza(stock).sign() < 0)
            return warning::sold_without_stock;
    }
    return 0;
}

// Goods may have moved since the field was typed. Warnings were answered then.
std::int32_t ArticleCard::check_moved_goods()
{
    if (!is_normal())
        return 0;
    // All three answers are worked out before the loop starts; the first refusal in this order is
    // shown at its own field.
    for (const auto& [field, answer] : {std::pair<FieldId, std::int32_t> {has_lots, check_lots()},
             {unit, check_unit()}, {kept_in_stock, check_kept()}})
        if (answer != 0 && !warns(answer))
            return refuse_at(field, answer);
    return 0;
}

// Ten crates would be sold for the price of ten bottles. Asked once.
std::int32_t ArticleCard::ask_about_second_unit()
{
    if (!is_normal() || blank(unit) || blank(second_unit) || text(unit) == text(second_unit)
        || (*this)[conversion] != ::rules::Dec(1))
        return 0;
    const auto before = in_archive();
    // An article stored with this same second unit and a conversion of 1 was accepted before, so
    // changing something else doesn't bring the question back.
    const bool is_as_before = !card->is_new() && text(second_unit) == before[second_unit]
        && before[conversion] == ::rules::Dec(1);
    return is_as_before ? 0 : ask_before_save(*this, warning::second_unit_holds_one, conversion);
}

// Without its day it never comes.
std::int32_t ArticleCard::ask_about_next_price()
{
    // Judged by the price alone: a stored price without its day raises no question until the price
    // itself is changed.
    if (!is_normal() || blank(next_price) || !blank(next_price_from) || is_as_stored(next_price))
        return 0;
    return ask_before_save(*this,
        "Il prossimo prezzo non ha il giorno da cui è in vigore: nelle vendite non varrà. Vuoi salvare così?",
        next_price_from);
}

// The scanner would sell one for the other.
std::int32_t ArticleCard::ask_about_barcode()
{
    const std::string code = (*this)[barcode];
    if (code.empty() || is_as_stored(barcode))
        return 0;
    // The card's own record and deleted ones don't count. The first other article found is enough
    // to ask.
    for (const auto& article : scan(by_barcode(code)))
        if (article.id != card->id() && !article[any_card::deleted])
            return ask_before_save(*this, warning::barcode_of_another, barcode);
    return 0;
}

// One that ends before it begins would never hold. A stored one holds up no other change.
std::int32_t ArticleCard::check_offers()
{
    if (!is_normal())
        return 0;
    // An offer from the 10th to the 5th is refused, one that begins and ends on the 10th passes,
    // and a blank end isn't judged.
    for (const auto& [first, last] :
        {std::pair(sale_offer_from, sale_offer_to), std::pair(purchase_offer_from, purchase_offer_to)})
        if (!blank(last) && (*this)[last] < (*this)[first] && !(is_as_stored(first) && is_as_stored(last)))
            return refuse_at(last, refusal::end_before_start);
    return 0;
}

// Refusals that need no answer come first, so that nobody answers questions for a card that is
// then turned down. The question about the second unit concerns normal articles and the test of
// the leader associated ones, so those two never meet.
std::int32_t ArticleCard::check()
{
    if (const std::int32_t refusal = check_moved_goods())
        return refusal;
    if (const std::int32_t refusal = check_offers())
        return refusal;
    if (const std::int32_t answer = ask_about_second_unit())
        return answer;
    if (card->is_new() && type() == associated && !blank(leader) && !has_record(by_code((*this)[leader])))
        return refuse_at(leader, refusal::not_in_archive);
    // Comes after the refusals and before the last questions, so a card refused above leaves the
    // codes as they were.
    codes.keep_free();
    if (const std::int32_t answer = ask_about_next_price())
        return answer;
    return ask_about_barcode();
}

// ---- Between record and forms

// Codes name one article, unless alternatives are found by those that they share; by his own a supplier would
// send the original. Whoever copies what is obsolete makes what comes after it.
void ArticleCard::leave_what_is_originals()
{
    clear(service_code);
    if (!is_on(program_option::offers_alternatives)) {
        clear(DBMG::barcode);
        if (type() != kit || !is_on(program_option::kit_priced_as_one))  // there it names who bears the price
            clear(alternative_code);
    }
    if (!is_normal())
        return;
    set(MGOB, false);
    // Supplier codes exist for normal articles only, so the other types have returned by now.
    suppliers.forget_codes();
}

void ArticleCard::new_card(bool copy)
{
    // A copy keeps the values of the original except those cleared here; an empty card is shown
    // through to_form. Codes are proposed last, because to_form makes codes forget what it had.
    if (copy)
        leave_what_is_originals();
    else
        to_form(false);
    if (is_normal())
        codes.propose();
}

// It has the codes that were next when it was made.
void ArticleCard::filled_from_template()
{
    if (is_normal())
        codes.propose();
}

void ArticleCard::to_form(bool)
{
    if (window)
        ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the last copy of the settings serves");
    // What belongs to the record shown before is dropped here. If of_category survived, typing a
    // category would put values of another article into this one.
    codes.forget();
    of_category.clear();
    forgets_consolidated = false;
    show_buttons(card->is_new() ? Changing::yes : Changing::no);
    if (!is_normal())
        return;
    set(MGOB, stored()[obsolete]);
    suppliers.write_actualforn(stored());
    list_price.load();
    price_of_today.show(*this);
    show_stock(*this);
    // Closed on stored articles; the command key with the up arrow opens it, and check_lots still
    // judges the change.
    allow({has_lots}, card->is_new());
    hide({priced_by_weight}, !is_on(program_option::retail));
    hide({sales_account, purchase_account}, !company_status()[SYST::posts_to_accounts]);
}

void ArticleCard::to_card()
{
    RecordRef<Stored> article = stored();
    // Stored for each type, before the return that leaves kits and associated articles without the
    // figures below.
    article.set(kind, type());
    if (!is_normal())
        return;
    article.set(obsolete, (*this)[MGOB]);
    suppliers.read_actualforn(article);
    price_of_today.keep_former(article);
    keep_counted(*this);
    // Overwrites the consolidated counters of the year in view with an empty Stock. It happens
    // here so that giving up the changes also gives up the erasure.
    if (forgets_consolidated)
        ::rules::take_counters(
            article[::rules::consolidated_stock(::rules::year_in_view())], ::rules::Stock());
}

// Articles that are associated with it are listed under its name. A list may have thousands of one name:
// those of an import keep theirs until they are saved.
Result ArticleCard::rename_associated()
{
    const auto before = in_archive();
    // An unchanged description leaves at once, which spares the scan at an ordinary save.
    if (unattended() || !before || is_as_stored(description))
        return 0;
    // The associated articles still have the old description, so they are searched under that one;
    // kind and leader then tell them from strangers with the same name.
    for (const auto& article : scan(by_description(before[description])))
        if (article[kind] == associated && article[leader] == before[MGCD]) {
            const Result renamed = change_card<Stored>(
                article.id, [this](auto& card) { return card.set(description, stored()[description]), 0; });
            if (!renamed.ok())
                return renamed;
        }
    return 0;
}

Result ArticleCard::still_right()
{
    if (const Result renamed = rename_associated(); !renamed.ok())
        return renamed;
    // Emptied first, so that prices of an earlier save aren't told again. The archive must be read
    // here, while it still has the old prices.
    former_prices = {};
    if (window && is_normal() && !card->is_new())
        former_prices.add(in_archive(), stored());
    // The goods are judged once more, as somebody else may have moved them while the questions of
    // check were waiting for an answer.
    return check_moved_goods();
}

Result ArticleCard::writing()
{
    // List prices are written only if counting the codes went well; otherwise its failure is the
    // result.
    const Result counted = codes.count();
    return counted.ok() && is_normal() ? list_price.write() : counted;
}

// Who changes the prices of many articles reads once a day that a list stays behind.
void ArticleCard::after_save(bool)
{
    if (type() == kit) {
        left_behind = total_at_lists(*this);
        return;
    }
    // Shared by all article cards until the program ends. The day is part of the key, so a list
    // can be told again tomorrow, and the company file keeps one company from silencing another.
    static std::set<std::tuple<std::string, DayNumber, std::int32_t>> told;  // by archive
    // True leaves the list out. emplace reports false in second when the same company, day and
    // list were already there, so the second article repriced today is silent about that list. A
    // list whose price was typed isn't entered in told at all.
    left_behind = former_prices.left_behind([this](std::int32_t list) {
        return list_price.is_typed(list) || !told.emplace(zrt_udp.company_file, today(), list).second;
    });
    if (is_normal())
        left_behind += list_price.left_behind();
}

void ArticleCard::idle()
{
    // The text is emptied before it is told, so it appears once even if idle runs again meanwhile.
    // It isn't empty here, which substr(1) needs.
    if (!left_behind.empty())
        open_card_window(*archive)->tell(std::exchange(left_behind, {}).substr(1));
}

void ArticleCard::currency_changed()
{
    if (is_normal())
        show_average_markup(*this);
}

Heading ArticleCard::heading()
{
    Heading heading = CardLogic::heading();
    // Follows the field in the form, so the chip can change before the card is saved.
    if (is_normal() && (*this)[MGOB])
        heading.chip = "Obsoleto";
    return heading;
}

// ---- Buttons and keys

// An article that isn't stored yet has nothing to print.
void ArticleCard::show_buttons(Changing now)
{
    changing = now;
    const bool may_write = get_permission(DBMG::code, right::modify) != 0;
    // For a stored article that may be modified the mask is 2 + 4 + 8 = 14 at rest and 2 + 1 + 8 =
    // 11 while it is being changed: suppliers and turnover take turns. A new one has 2 + 1 = 3.
    const std::uint32_t buttons = mask_of(price_list_button)
        | (now == Changing::yes ? mask_of(suppliers_button)
                : may_write     ? mask_of(turnover_button)
                                : 0)
        | (card->is_new() ? 0 : mask_of(prints_button));
    // The other types get an empty mask, so none of these buttons works for them.
    press(buttons_object, is_normal() ? buttons : 0);
    press(asking_supplier, may_write && !card->is_new() ? 1 : 0);
    if (record)
        WMShowIf(record, asking_supplier, is_normal() && has_supplier_service());
}

void ArticleCard::work_out_turnover()
{
    // The turnover is worked out by code, apart from this form, and the card is then shown again,
    // which would lose what is being typed.
    if (changing == Changing::yes)
        return;
    turnover_from_form(text(MGCD));
    holder->show_again();
    holder->go_to(turnover_days);
}

void ArticleCard::choose_print()
{
    std::vector<platform::MenuItem> items;
    for (const auto& print : prints)
        items.push_back({.title = print.title,
            .command = static_cast<int>(items.size()) + 1,
            .enabled = article_commands().*print.command != nullptr
                && get_permission(print.permission, right::any) != 0});
    const int chosen = WMButtonMenu(record, buttons_object, prints_button, items);
    if (chosen != 0 && permitted_from_id(prints[chosen - 1].permission, right::any))
        (article_commands().*prints[chosen - 1].command)(text(MGCD));
}

// One supplier of the reseller gives codes of his own.
std::string ArticleCard::code_for_service() const
{
    // The supplier's own code is used only for a reseller and only if the article's supplier is
    // the one named in the settings. Otherwise the alternative code serves where article codes are
    // automatic, and the article code elsewhere.
    const std::string supplier = text(BUYS::MGCF);
    if (is_on(program_option::reseller) && !supplier.empty()
        && supplier == FirmSettings("servizio").value("fornitore"))
        return text(service_code);
    return text(company_status()[SYST::automatic_article_codes] ? alternative_code : MGCD);
}

// What the answer changes is stored at once; what a person is typing stays his.
void ArticleCard::ask_supplier()
{
    const std::string code = code_for_service();
    std::vector<std::optional<SupplierStock>> answers;
    // Without a code the service isn't asked, and the refusal is told like any other failure.
    Result result
        = code.empty() ? Result(refusal::no_code_for_service) : supplier_service().ask({code}, answers);
    if (result.ok()) {
        // Changes three fields of the stored record and nothing else, so other values typed in the
        // form aren't stored along with them.
        result = change_card<Stored>(card->number(), [&](Record<Stored>& article) {
            article.set(supplier_has, answers[0]->available).set(supplier_expects, answers[0]->expected);
            article.set(supplier_asked_on, today());
            return Result(0);
        });
    }
    if (!tell_failure(result, MGetString(text_id::SVNO, {std::to_string(result.code)})).ok())
        return;
    // At rest the card is simply read again. During a change the answers are also set in the form,
    // or the next save would write the older figures back over them.
    if (changing == Changing::no) {
        holder->show_again();
    } else {
        set(supplier_has, answers[0]->available);
        set(supplier_expects, answers[0]->expected);
        set(supplier_asked_on, today());
    }
    holder->go_to(supplier_has);
}

void ArticleCard::command(Code object, int button)
{
    // Tested before the numbers, because it is an object of its own and its button number could
    // match one of the row of buttons.
    if (object == asking_supplier)
        ask_supplier();
    else if (button == suppliers_button)
        suppliers.open_actf();
    else if (button == price_list_button)
        list_price.open_lisat();
    else if (button == turnover_button)
        work_out_turnover();
    else if (button == prints_button)
        choose_print();
}

void ArticleCard::ask_to_forget_consolidated()
{
    // Works only while a stored card is being changed, since the erasure is carried out by the
    // save. Marking the card as changed makes sure that there is something to save.
    if (changing == Changing::yes && !card->is_new()
        && agreed("Volete azzerare i dati dell'ultima ripresa giacenze?", "A&zzera"))
        forgets_consolidated = changed = true;
}

// True means that the key was used up here; for any other key the answer is false. Kits and
// associated articles use none of them.
bool ArticleCard::key(const platform::Event& event)
{
    if (!is_normal())
        return false;
    if (key_is_cmd_arrow(event) == up_arrow) {
        allow({has_lots}, true);
    } else if (key_is_cmd_char(event, '*')) {
        work_out_turnover();
    } else if (key_is_cmd_char(event, '/')) {
        ask_to_forget_consolidated();
    } else if (key_is_cmd_char(event, '|') && !card->is_new()) {
        verif_giacenza_singolo(text(MGCD));
        // The verification works on the article by its code, so the card is read again to show its
        // outcome, unless that would drop what is being typed.
        if (changing == Changing::no)
            holder->show_again();
    } else {
        return false;
    }
    return true;
}

}

std::unique_ptr<CardLogic> new_article_card()
{
    return std::make_unique<ArticleCard>();
}

}
