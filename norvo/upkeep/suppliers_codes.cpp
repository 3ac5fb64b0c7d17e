#include "norvo/upkeep/suppliers_codes.h"

#include "kt4/base/text.h"
#include "rules/stock.h"

#include <algorithm>
#include <ranges>
#include <set>

namespace norvo {

const SuppliersCodes::Holders& SuppliersCodes::all()
{
    if (holders)
        return *holders;
    holders.emplace();
    for (const auto& article : scan(DBMG::by_code()))
        for (std::size_t place = 0; place < DBMG::supplier.size(); ++place) {
            const auto his = article[DBMG::supplier[place]];
            if (!article[any_card::deleted] && !his.blank(DBMG::Supplier::own_code))
                holders->emplace(to_capitals(his[DBMG::Supplier::own_code]),
                    Holder {his[DBMG::Supplier::party], article[DBMG::MGCD], article.id,
                        place == rules::supplier_in_use(article)});
        }
    return *holders;
}

std::string SuppliersCodes::with_zeros(
    const std::string& code, const std::function<bool(const Holder&)>& may_be)
{
    const std::string whole
        = code_with_zeros(code, DBMG::Supplier::own_code.length, [&](const std::string& one) {
              const auto [first, last] = all().equal_range(one);
              return std::any_of(first, last, [&](const auto& holder) { return may_be(holder.second); });
          });
    return whole.empty() ? code : whole;
}

std::vector<std::string> SuppliersCodes::suppliers_with(const std::string& code)
{
    std::vector<std::string> suppliers;
    const auto [first, last] = all().equal_range(with_zeros(code, [](const Holder&) { return true; }));
    for (const auto& [own, holder] : std::ranges::subrange(first, last))
        suppliers.push_back(holder.supplier);
    return suppliers;
}

KnownCard SuppliersCodes::find(RecordRef<DBMG::Stored> line, const std::string& supplier, std::int32_t last)
{
    auto listed = line[DBMG::supplier.front()];
    if (listed.blank(DBMG::Supplier::own_code))
        return {};
    const auto may_be = [&](const Holder& holder) {
        const bool is_his = holder.supplier.empty() || holder.supplier == supplier;
        return holder.id <= last && (supplier.empty() ? holder.is_usual : is_his);
    };
    const std::string code = with_zeros(to_capitals(listed[DBMG::Supplier::own_code]), may_be);
    std::set<std::string> called;
    const auto [begin, end] = all().equal_range(code);
    for (const auto& [own, holder] : std::ranges::subrange(begin, end))
        if (may_be(holder))
            called.insert(holder.article);
    if (called.size() != 1)
        return {};
    const auto article = find_record(DBMG::by_code(*called.begin()));
    const bool is_other_size = !line.blank(DBMG::barcode) && !article.blank(DBMG::barcode);
    if (!article || is_other_size)
        return {};
    listed.set(DBMG::Supplier::own_code, code);
    return {*called.begin(), article[DBMG::description], true, {DBMG::description}};
}

}
