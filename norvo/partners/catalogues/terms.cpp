/*
 * Holds the steps that imports of suppliers' files share: which supplier and place the settings
 * name, which article a listed code means, and what is written on its card. Whether the company
 * numbers its articles itself decides both where a supplier's code is sought and where it is
 * stored, so the search and put_suppliers_code have to agree on it. The codes gathered by
 * read_coded_by_us serve or_coded_by_us as a second way to an article when the plain search would
 * find none.
 */
#include "norvo/partners/catalogues/terms.h"

#include "common/catalogues.h"
#include "database/shared_keys.h"
#include "kt4/base/text.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/partners/catalogues/catalogue_lines.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/firm_settings.h"
#include "records/DBCF.h"
#include "rules/money.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

// The setting counts places from 1 and the result from 0, so '2' becomes place 1. The supplier is
// filled in before the check, so his place may be used as an index only when the result is good.
// An empty code passes; any other must have a record.
Result read_catalogue_supplier(CatalogueSupplier& supplier)
{
    const LinkSettings& settings = dati_conf_qvlk();
    const char place = settings.digit(LinkSettings::supplier_place);
    supplier = {static_cast<std::size_t>(place - '1'), settings.text(LinkSettings::supplier)};
    const bool is_known = supplier.code.empty() || has_record(DBCF::by_code(supplier.code));
    return place >= '1' && place <= '3' && is_known ? Result(0) : Result(refusal::catalogue_settings);
}

// The card counts its current supplier from 1, unlike supplier.place. Without a code only that
// number changes, and the names and prices in the places stay.
void put_supplier(const CatalogueSupplier& supplier, ArticleLine& line)
{
    using DBMG::Supplier::party;
    auto& article = line.card;
    article.set(DBMG::current_supplier, supplier.place + 1);
    if (supplier.code.empty())
        return;
    auto his = article[DBMG::supplier[supplier.place]];
    // Gives the first place with that code, or the end if there is none; an empty code finds a
    // free place.
    const auto place_of = [&](std::string_view code) {
        return std::ranges::find_if(
            DBMG::supplier, [&](const auto& place) { return article[place][party] == code; });
    };
    if (his[party] != supplier.code) {
        const auto* const other = place_of(supplier.code);
        const auto* const free = place_of("");
        // Whole places are exchanged, so each supplier keeps his own price and code. With A, B and
        // C on the card and C wanted in the first place, the result is C, B, A.
        if (other != DBMG::supplier.end())
            std::ranges::swap_ranges(his.bytes(), article[*other].bytes());
        // A new article has only its model's suppliers. The price stays here, too: the new one's is compared
        // with it, and it holds while he lists none.
        else if (free != DBMG::supplier.end() && !line.is_new && !his.blank(party))
            article[*free].assign(his);
    }
    // If the former supplier was neither exchanged nor moved to a free place, his name is
    // overwritten here.
    his.set(party, supplier.code);
}

bool numbers_articles()
{
    return company_status()[SYST::automatic_article_codes];
}

Sought<DBMG::Stored> sought_by_suppliers_code(std::string code)
{
    if (numbers_articles())
        return {DBMG::by_alternative_code, DBMG::alternative_code, std::move(code)};
    return {DBMG::by_code, DBMG::MGCD, std::move(code)};
}

// Goes through the articles once and maps each code in capitals to the set of articles that it may
// stand for. A set is kept because two articles can share a code, and or_coded_by_us must be able
// to see that.
CodedByUs read_coded_by_us(const CatalogueSupplier& supplier)
{
    CodedByUs ours;
    if (supplier.code.empty())
        return ours;
    const bool are_numbered = numbers_articles();
    look_at_articles([&](const auto& article) {
        for (const auto& place : DBMG::supplier) {
            const auto his = article[place];
            if (his[DBMG::Supplier::party] != supplier.code || article[any_card::deleted])
                continue;
            const std::string own = his[DBMG::Supplier::own_code];
            // The code noted in the supplier's place comes first; the alternative code stands in
            // when that is empty.
            const std::string code = utf8_to_capitals(own.empty() ? article[DBMG::alternative_code] : own);
            const bool is_services = are_numbered && !own.empty() && own == article[DBMG::service_code];
            // Without numbering, a code equal to the article's own is left out, since the plain
            // search finds that article anyway.
            if (!code.empty() && (are_numbered || code != article[DBMG::MGCD]))
                (is_services ? ours.by_services_code : ours.by_code)[code].insert(article[DBMG::MGCD]);
        }
    });
    return ours;
}

// The codes of his service are tried only when his own code gives nothing. An empty services_code
// finds nothing, because empty codes are not gathered.
Sought<DBMG::Stored> or_coded_by_us(
    Sought<DBMG::Stored> sought, const CodedByUs& coded_by_us, std::string_view services_code)
{
    const auto find = [](const auto& known, std::string_view code) {
        const auto found = known.find(utf8_to_capitals(code));
        return found == known.end() ? std::set<std::string>() : found->second;
    };
    std::set<std::string> ours = find(coded_by_us.by_code, sought.code);
    if (ours.empty())
        ours = find(coded_by_us.by_services_code, services_code);
    // None or several leave the search as it was: a code shared by two articles does not tell
    // which is meant.
    if (ours.size() != 1)
        return sought;
    const auto bearer = find_in_use(as_on_file(sought.key, sought.code));
    // A card that bears the code itself goes before the gathered ones, unless it is deleted. If no
    // card in use bears code X and only article 0007 is gathered under it, the search becomes one
    // for 0007 by its own code.
    const bool has_bearer = !bearer.missing() && !bearer[any_card::deleted];
    return has_bearer ? sought : Sought<DBMG::Stored> {DBMG::by_code, DBMG::MGCD, *ours.begin()};
}

// Only a new card gets an article code here; one already on file keeps its own, and at most its
// alternative code changes. With numbering, the result of making the new code is passed on, so the
// caller must check it.
Result put_suppliers_code(
    ArticleLine& line, const std::string& code, std::string_view reference, NewCards& made)
{
    // Where articles are numbered, another code there is the shop's own.
    const bool takes_alternative = numbers_articles()
        ? line.card.blank(DBMG::alternative_code)
        : company_status()[SYST::supplier_code_option] == SYST::supplier_code_is_alternative;
    if (takes_alternative)
        line.card.set(DBMG::alternative_code, code);
    if (line.is_new && numbers_articles())
        return made.orvo_upd_default_mgcode_da_qg(line.card, reference);
    if (line.is_new)
        line.card.set(DBMG::MGCD, code);
    return 0;
}

std::string catalogue_vat_code()
{
    const std::string agreed = FirmSettings("listini").value("iva");
    return agreed.empty() ? fixed_codes()[TBXF::article_vat_code] : agreed;
}

void put_usual_values(ArticleLine& line)
{
    auto& article = line.card;
    // These values and the answers below are written on existing cards too, over whatever they
    // held.
    article.set(DBMG::minimum_purchase, Dec(1)).set(DBMG::minimum_sale, Dec(1)).set(DBMG::parcels, 1);
    for (const auto& answer : {DBMG::in_packages, DBMG::priced_by_weight})
        article.set(answer, false);
    for (const auto& answer :
        {DBMG::has_labels, DBMG::is_fiscal, DBMG::kept_in_stock, DBMG::in_price_lists, DBMG::on_the_web})
        article.set(answer, true);
    if (line.is_new)  // a model's box would hold one piece of it
        article.set(DBMG::second_unit, "").set(DBMG::conversion, Dec(1)).set(DBMG::has_lots, false);
}

void put_unit(std::string_view unit, ArticleLine& line)
{
    if (line.is_new || line.card.blank(DBMG::unit))
        line.card.set(DBMG::unit, utf8_to_capitals(unit));
}

// The caller has to pass the old price as it was before the new one was stored. Going from 10 to
// 12 gives 1, from 10 to 8 gives -1, and an equal price or a new article gives 0. The date is set
// even when the price has not moved.
void put_price_trend(ArticleLine& line, const rules::LireEuro& before, const rules::LireEuro& now)
{
    const int change = rules::in_account_currency(now).compare(rules::in_account_currency(before));
    line.trend = line.is_new ? 0 : (change > 0) - (change < 0);
    line.card.set(DBMG::price_trend, line.trend).set(DBMG::catalogue_date, today());
}

}
