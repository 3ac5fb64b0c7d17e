/*
 * Finds the categories, producers and automatic codes that the lines of a supplier's list need,
 * and writes those that are lacking where the settings allow it. load_toklist fills the map that
 * find_category looks in first. What a line makes is only noted in the fields of the line at hand,
 * until settle carries it over to the lasting ones or drops it; so settle has to follow each line,
 * taken or refused. In a checking pass tried remembers the codes made, and leave_out_tried blanks
 * them on articles.
 */
#include "norvo/partners/catalogues/new_cards.h"

#include "common/catalogues.h"
#include "common/errors-warehouse.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/warehouse/article_codes.h"
#include "records/DBCF.h"
#include "records/TBOL.h"

#include <algorithm>

namespace norvo {

// It cuts as well as pads: at width 2, "A" becomes "A " and "ABC" becomes "AB". What is put behind
// it thus begins at a fixed position.
static std::string widened(std::string text, std::size_t width)
{
    text.resize(width, ' ');
    return text;
}

// ---- Categories

static constexpr std::size_t service_code_width = 3;

CategoryTerms terms_of(const Record<TBCT::Stored>& category)
{
    return {
        category[TBCT::CTCD], category[TBCT::CTRI], category[TBCT::CTVP], category[TBCT::purchase_account]};
}

void put_accounts(const CategoryTerms& of_category, Record<DBMG::Stored>& article)
{
    if (!of_category.sales_account.empty())
        article.set(DBMG::sales_account, of_category.sales_account);
    if (!of_category.purchase_account.empty())
        article.set(DBMG::purchase_account, of_category.purchase_account);
}

Result NewCards::load_toklist()
{
    auto known = scan(TBOL::by_code());
    // A service code whose category isn't on file is left out, so find_category treats it as
    // unknown. Where two codes agree in their first three bytes, emplace keeps the first.
    for (const auto& category : known)
        if (const auto of = find_record(TBCT::by_code(category[TBOL::OLCT])))
            categories.emplace(
                utf8_to_capitals(category[TBOL::OLCD].substr(0, service_code_width)), terms_of(of));
    return known.result();
}

Result NewCards::scrivi_categorie(
    const std::string& service_code, const std::string& name, CategoryTerms& terms)
{
    const std::string group = dati_conf_qvlk().text(LinkSettings::category_group);
    const auto parent = find_record(TBCT::by_code(group));
    // A group that isn't there gets a refusal of its own; a failure to read it is passed on as it
    // is.
    if (!parent)
        return parent.missing() ? Result(refusal::category_group_missing) : parent.result;
    Record<TBCT::Stored> category;
    // With the group "G" and the service code "ABC" the category becomes "G ABC".
    category.set(TBCT::CTCD, widened(group, 2) + service_code).set(TBCT::CTDE, name);
    category.set(TBCT::CTVP, parent[TBCT::CTVP]);
    category.set(TBCT::purchase_account, parent[TBCT::purchase_account]);
    category.set(TBCT::CTPC, parent[TBCT::CTPC]).set(TBCT::CTRI, parent[TBCT::CTRI]);
    category.set(TBCT::CTal, parent[TBCT::CTal]);
    // The category may be on file although the service's table doesn't lead to it. Then its own
    // terms count, not those copied from the group.
    const auto stored = find_record(TBCT::by_code(category[TBCT::CTCD]));
    terms = stored ? terms_of(stored) : terms_of(category);
    if (!stored)
        if (const Result added = add_card(category); !added.ok())
            return added;
    // A service code that is on file without a category is linked to this one, instead of getting
    // a second card.
    const auto typed = find_record(TBOL::by_code(service_code));
    if (typed && typed.blank(TBOL::OLCT))
        return change_card<TBOL::Stored>(
            typed.id, [&](auto& card) { return card.set(TBOL::OLCT, terms.category), 0; });
    Record<TBOL::Stored> of_service;
    of_service.set(TBOL::OLCD, service_code).set(TBOL::OLDE, name).set(TBOL::OLCT, terms.category);
    return add_card(of_service);
}

Result NewCards::find_category(const std::string& service_code, const std::string& name, CategoryTerms& terms)
{
    const std::string code = utf8_to_capitals(service_code);
    if (code.empty())
        return refusal::line_without_category;
    if (const auto known = categories.find(code); known != categories.end()) {
        terms = known->second;
        return 0;
    }
    if (dati_conf_qvlk().digit(LinkSettings::creates_categories) != '1')
        return refusal::category_unknown;
    if (name.empty())
        return refusal::category_without_name;
    const Result written = scrivi_categorie(code, name, terms);
    // Noted only, not yet put into the map: the line may still be refused, and the category would
    // go with it.
    if (written.ok())
        new_category = {code, terms};
    // Writing may answer with a positive number, which counts as success. This makes 12 a plain 0
    // and leaves a failure such as -3 as it is.
    return std::min(written.code, 0);
}

// ---- Producers

Result NewCards::scrivi_produttore(
    const std::string& code, const std::string& name, std::string& card, std::string& reference)
{
    constexpr int first_of_suppliers = 6;
    card = widened(dati_conf_qvlk().text(LinkSettings::producer_prefix), 2) + code;
    auto stored = find_record(DBCF::by_code(card));
    if (stored.missing()) {  // earlier programs kept it as the file had it
        card = utf8_to_capitals(card);
        stored = find_record(DBCF::by_code(card));
    }
    if (stored) {
        // A blank reference leaves the caller's string untouched, so a default that he put there
        // stays.
        if (!stored.blank(DBCF::CFRI))
            reference = stored[DBCF::CFRI];
        return 0;
    }
    // A producer that an earlier line of the trial made is no longer on file, but counts as known.
    // Otherwise each of his lines would make him again.
    if (stored.failed() || tried.contains(card))
        return stored.failed() ? stored.result : Result(0);
    if (dati_conf_qvlk().digit(LinkSettings::creates_producers) != '1')
        return refusal::producer_unknown;
    if (name.empty())
        return refusal::producer_without_name;
    Record<DBCF::Stored> producer;
    producer.set(DBCF::CFCD, card).set(DBCF::CFDE, name).set(DBCF::summary, first_of_suppliers);
    const Result added = add_card(producer);
    if (added.ok())
        new_producer = card;
    return std::min(added.code, 0);
}

// ---- Codes

Result NewCards::orvo_upd_default_mgcode_da_qg(Record<DBMG::Stored>& article, std::string_view reference)
{
    constexpr int of_articles = -1;
    // The file is asked until a line with a new code has been taken; from then on last_number
    // carries the count. With 41 as the last number, the search for a free code begins at 42.
    const Result last = last_number != 0 ? Result(last_number) : ZRTUpdateULXX(0, of_articles);
    if (!last.ok())
        return last;
    std::int32_t number = last + 1;
    const std::string code = free_article_code(number, reference, article[DBMG::category]);
    if (code.empty())
        return refusal::codes_used_up;
    article.set(DBMG::MGCD, code);
    new_number = number;
    return std::min(ZRTUpdateULXX(number, of_articles).code, 0);
}

// ---- After a line

void NewCards::settle(bool line_was_taken)
{
    if (line_was_taken) {
        if (new_category) {
            categories.insert(*new_category);
            if (pass == Writing::check)
                tried.insert(new_category->second.category);
        }
        // Only a trial needs this: in a pass that keeps its cards, find_record meets the producer
        // when the next line asks for him.
        if (!new_producer.empty() && pass == Writing::check)
            tried.insert(new_producer);
        if (new_number != 0)
            last_number = new_number;
    }
    // Cleared after refused lines too, or the next line that is taken would carry over what went
    // with this one.
    new_category.reset();
    new_producer.clear();
    new_number = 0;
}

// Outside a trial tried is empty, so nothing is blanked.
template <class Of, class Field>
static void clear_if_tried(const std::set<std::string>& tried, Record<Of>& article, const Field& field)
{
    if (tried.contains(article[field]))
        article.set(field, "");
}

void NewCards::leave_out_tried(Record<DBMG::Stored>& article) const
{
    clear_if_tried(tried, article, DBMG::category);
    clear_if_tried(tried, article, DBMG::producer);
}

void NewCards::leave_out_tried(Record<DBMI::Stored>& article) const
{
    clear_if_tried(tried, article, DBMI::category);
    clear_if_tried(tried, article, DBMI::producer);
}

}
