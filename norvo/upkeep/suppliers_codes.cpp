/*
 * Answers which of our articles a supplier's code means, from an index that all() builds once and
 * doesn't renew afterwards. Each question brings the code into the form of the index with
 * sought(), lets with_zeros() put back zeros that were lost, and then looks it up.
 * article_called() and find() answer only where a single article is left.
 */
#include "norvo/upkeep/suppliers_codes.h"

#include "kt4/base/text.h"
#include "rules/stock.h"

#include <algorithm>
#include <ranges>

namespace norvo {

// As it is looked for: lists have blanks of their own in it, or none.
static std::string sought(std::string_view characters)
{
    std::string code(characters);
    std::erase_if(code, [](char sign) { return kt2isspace(sign) != 0; });
    return to_capitals(code);
}

const SuppliersCodes::Holders& SuppliersCodes::all()
{
    if (holders)
        return *holders;
    holders.emplace();
    // An article with the codes of two suppliers stands here twice, once under each. One code may
    // also lead to several articles, hence the multimap.
    for (const auto& article : scan(DBMG::by_code()))
        for (std::size_t place = 0; place < DBMG::supplier.size(); ++place) {
            const auto his = article[DBMG::supplier[place]];
            if (!article[any_card::deleted] && !his.blank(DBMG::Supplier::own_code))
                holders->emplace(sought(his.characters(DBMG::Supplier::own_code)),
                    Holder {his[DBMG::Supplier::own_code], his[DBMG::Supplier::party], article[DBMG::MGCD],
                        article.id, place == rules::supplier_in_use(article)});
        }
    return *holders;
}

std::string SuppliersCodes::with_zeros(
    const std::string& code, const std::function<bool(const Holder&)>& may_be)
{
    // Zeros are put back only where that leads to a holder whom the caller accepts. An empty
    // answer leaves the code as it is.
    const std::string whole
        = code_with_zeros(code, DBMG::Supplier::own_code.length, [&](const std::string& one) {
              const auto [first, last] = all().equal_range(one);
              return std::any_of(first, last, [&](const auto& holder) { return may_be(holder.second); });
          });
    return whole.empty() ? code : whole;
}

std::vector<SuppliersCodes::Holder> SuppliersCodes::holders_of(std::string_view characters)
{
    const auto [first, last]
        = all().equal_range(with_zeros(sought(characters), [](const Holder&) { return true; }));
    const auto found = std::ranges::subrange(first, last) | std::views::values;
    return {found.begin(), found.end()};
}

std::vector<std::string> SuppliersCodes::suppliers_with(std::string_view characters)
{
    std::vector<std::string> suppliers;
    for (const Holder& holder : holders_of(characters))
        suppliers.push_back(holder.supplier);
    return suppliers;
}

std::string SuppliersCodes::article_called(std::string_view characters)
{
    const std::vector<Holder> called = holders_of(characters);
    // Two suppliers may use the same code for the same article: that is still one.
    const bool is_one = !called.empty()
        && std::ranges::all_of(called, [&](const Holder& one) { return one.article == called[0].article; });
    return is_one ? called[0].article : "";
}

KnownCard SuppliersCodes::find(RecordRef<DBMG::Stored> line, const std::string& supplier, std::int32_t last)
{
    auto listed = line[DBMG::supplier.front()];
    if (listed.blank(DBMG::Supplier::own_code))
        return {};
    // A holder without a supplier fits whichever supplier is asked for. Where none is asked for,
    // just the place that supplies the article now counts.
    const auto may_be = [&](const Holder& holder) {
        const bool is_his = holder.supplier.empty() || holder.supplier == supplier;
        return holder.id <= last && (supplier.empty() ? holder.is_usual : is_his);
    };
    // Keyed by article, so that two places of one article count once; the first code found stays.
    std::map<std::string, std::string> called;  // the articles, and his code as it stands there
    const auto [begin, end]
        = all().equal_range(with_zeros(sought(listed.characters(DBMG::Supplier::own_code)), may_be));
    for (const auto& [own, holder] : std::ranges::subrange(begin, end))
        if (may_be(holder))
            called.emplace(holder.article, holder.code);
    if (called.size() != 1)
        return {};
    const auto& [code, his_code] = *called.begin();
    const auto article = find_record(DBMG::by_code(code));
    // The two barcodes aren't compared: where both sides have one, the supplier's code isn't
    // enough for a match.
    const bool is_other_size = !line.blank(DBMG::barcode) && !article.blank(DBMG::barcode);
    if (!article || is_other_size)
        return {};
    // The line changes only here, behind the last refusal.
    listed.set(DBMG::Supplier::own_code, his_code);
    return {code, article[DBMG::description], true, {DBMG::description}};
}

}
