// What the line of an article says beside its cells: whose its prices are, for which unit, and what follows
// from them.
#include "common/documents.h"
#include "common/spreadsheets.h"
#include "kt4/base/text.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/table_values.h"
#include "norvo/trade/trade_head.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/list_line.h"
#include "norvo/upkeep/unit_names.h"
#include "norvo/warehouse/article_pricing.h"
#include "records/DBCF.h"
#include "records/DBLP.h"
#include "records/DBRM.h"
#include "records/TBXF.h"
#include "rules/article_prices.h"
#include "rules/exchange_rates.h"
#include "rules/row_values.h"
#include "rules/stock.h"

#include <algorithm>

namespace norvo {

static bool is_of_supplier(const Field& field)
{
    const auto& last = DBMG::supplier.back();
    return field.offset >= DBMG::supplier.front().offset && field.offset < last.offset + last.length;
}

bool ListLine::complete_article()
{
    const RecordView<DBMG::Stored> article(record);
    auto known = find_record(DBMG::by_code(utf8_to_capitals(article[DBMG::MGCD])));
    if ((counts_in_second_unit(known) && !takes_prices_of_unit(known)) || !finds_place_of_supplier(known))
        return false;
    complete_name(known.bytes(), DBMG::description, DBMG::long_description);
    if (article[DBMG::description].empty() && known)
        leave_out(DBMG::description);  // a list of new prices needn't repeat it
    else if (article[DBMG::description].empty())
        cards.warn(warning::article_without_name);
    if (known)
        take_next_price(known, today());
    // What a supplier has no word on, as a barcode, stays on our card.
    if (known && list.is_of_supplier)
        std::erase_if(given, [this](const Field& field) {
            return is_among(empty, field) && !is_price(field) && !is_of_supplier(field);
        });
    find_content_of_second_unit(known);
    warn_of_prices_of_boxes(known);
    find_price_without_vat(known);
    find_price_by_markup(known);
    return true;
}

// ---- Units

static bool names_pieces(std::string_view unit)
{
    static constexpr std::string_view pieces[]
        = {"PZ", "NR", "N", "NUM", "CAD", "BT", "BOTT", "FL", "LT", "L", "KG", "GR", "MT", "M", "MQ"};
    std::string name = to_capitals(trim(unit));
    std::erase(name, '.');
    return std::ranges::count(pieces, name) > 0;
}

void ListLine::complete_stock()
{
    RecordRef<DBRM::Stored> counted {std::span(record)};
    Filed<DBMG::Stored> article;
    if (!trim(unit).empty() && find_sold_article(utf8_to_capitals(counted[DBRM::article]), article).ok())
        counted.set(DBRM::unit, unit_called(unit, units_of(article)));
}

// A list of ours may have the prices of crates, whose bottles keep their unit.
bool ListLine::counts_in_second_unit(const Found<DBMG::Stored>& known) const
{
    const std::string second = known[DBMG::second_unit];
    return says(DBMG::unit) && !second.empty() && !has(DBMG::second_unit) && !left_from_here()
        && unit_called(RecordView<DBMG::Stored>(record)[DBMG::unit], units_of(known)) == second;
}

// What a supplier counts by, or a list of prices, stays out of the article: the prices become those of its
// own unit.
bool ListLine::takes_prices_of_unit(RecordView<DBMG::Stored> article)
{
    const rules::Units units = units_of(article);
    if (wish.archive->code == DBMG::code)
        unit = RecordView<DBMG::Stored>(record)[DBMG::unit];
    if (units.first.empty())
        return true;
    unit = unit_called(unit, units);
    leave_out(DBMG::unit);
    if (unit.empty() || unit == units.first)
        return true;
    using Price = stored::As<rules::LireEuro>;
    for (const Field& field : given) {
        if (!is_price(field) || !says(field))
            continue;
        if (!has_unit(units, unit)) {
            wrong = {refusal::price_of_other_unit, field.id, "Unità: " + unit + ", da noi " + units.first};
            return false;
        }
        const rules::LireEuro price = Price::read(field.in(ConstBytes(record)));
        Price::write(field.in(std::span(record)), terms_in_unit({price}, unit, units.first, units).price);
    }
    return true;
}

// Some makers say in words alone that their prices are those of a carton. It stays as it is: the person
// knows.
void ListLine::warn_of_prices_of_boxes(const Found<DBMG::Stored>& known)
{
    const rules::Dec fewest(3);  // else it may have become dearer
    const rules::Dec held = known.blank(DBMG::second_unit) ? rules::Dec(known[DBMG::package_quantity])
                                                           : known[DBMG::conversion];
    if (!unit.empty() || says(DBMG::unit) || held.compare(fewest) < 0)
        return;
    using Price = stored::As<rules::LireEuro>;
    for (const Field& field : given) {
        if (!is_price(field) || !says(field))
            continue;
        const rules::Dec listed = rules::in_account_currency(Price::read(field.in(ConstBytes(record)))),
                         before = rules::in_account_currency(Price::read(field.in(known.bytes())));
        const rules::Dec box = before.times(held, before.decimals());
        const rules::Dec quarter = box.times({25, 2}, box.decimals());
        if ((listed - box).absolute().compare(quarter) < 0)
            cards.warn(warning::price_seems_of_box, field.id);
    }
}

// A list says it by what a pack holds. Who has typed another content on the card means that.
void ListLine::find_content_of_second_unit(const Found<DBMG::Stored>& known)
{
    RecordRef<DBMG::Stored> article {std::span(record)};
    const std::string second = has(DBMG::second_unit) ? article[DBMG::second_unit] : known[DBMG::second_unit];
    const std::int32_t held = article[DBMG::package_quantity];
    if (held <= 1 || second.empty() || names_pieces(second) || says(DBMG::conversion) || was_exported()
        || !as_it_left(record).empty())
        return;
    const rules::Dec stays = known[DBMG::conversion];
    if (known && stays != rules::Dec(1) && stays != rules::Dec(known[DBMG::package_quantity])) {
        if (stays != rules::Dec(held) && held != known[DBMG::package_quantity])
            cards.warn(warning::second_unit_stays,
                "Seconda unità: " + second + " da " + stays.text() + ", nel file " + std::to_string(held));
        return;
    }
    article.set(DBMG::conversion, held);
    add(DBMG::conversion);
}

// ---- Suppliers

// The column of one of the article's three.
const Field& ListLine::of_supplier(const Field& field, std::size_t place) const
{
    return *list.field_at(DBMG::supplier[place].offset + field.offset);
}

// The article's catalogue price is that of the supplier in use, whose own price follows from it.
void ListLine::take_price_from_catalogue(RecordView<DBMG::Supplier::Stored> known)
{
    const Field& price = of_supplier(DBMG::Supplier::price);
    if (!has(DBMG::catalogue_price))
        return;
    leave_out(DBMG::catalogue_price);
    if (has(price))
        return;
    RecordRef<DBMG::Stored> article {std::span(record)};
    auto listed = article[DBMG::supplier.front()];
    const std::string discount = has(of_supplier(DBMG::Supplier::discount)) ? listed[DBMG::Supplier::discount]
                                                                            : known[DBMG::Supplier::discount];
    listed.set(DBMG::Supplier::price, rules::discounted_price(article[DBMG::catalogue_price], discount));
    add(price);
}

// In a list of ours, too, whoever has another price or code than the first supplier is another one. Else his
// name is corrected.
bool ListLine::names_other_supplier(const Found<DBMG::Stored>& known) const
{
    if (wish.by != ImportedBy::person || left_from_here() || has(of_supplier(DBMG::Supplier::party, 1))
        || has(of_supplier(DBMG::Supplier::party, 2)))
        return false;
    const RecordView<DBMG::Stored> article(record);
    const std::string code = utf8_to_capitals(article[DBMG::supplier.front()][DBMG::Supplier::party]);
    const auto first = known[DBMG::supplier.front()];
    if (code.empty() || first.blank(DBMG::Supplier::party) || first[DBMG::Supplier::party] == code)
        return false;
    const auto differs = [&](const Field& field) {
        const Field& term = of_supplier(field);
        return says(term) && !is_same(term, record, known.bytes());
    };
    const auto is_on_card = [&](const auto& one) { return known[one][DBMG::Supplier::party] == code; };
    return std::ranges::any_of(DBMG::supplier, is_on_card) || differs(DBMG::Supplier::price)
        || differs(DBMG::Supplier::discount) || differs(DBMG::Supplier::own_code);
}

// His are in the currency that he is paid in, and the article's in the company's.
bool ListLine::takes_prices_of_currency(std::string_view supplier)
{
    const std::string currency
        = list.supplier.currency.value_or(find_record(DBCF::by_code(supplier))[DBCF::CFva]);
    if (!rules::is_foreign(currency))
        return true;
    const rules::Dec exactly(1000);  // as many pieces have his price to the cent when it is converted back
    for (const Field& field : {of_supplier(DBMG::Supplier::price), Field(DBMG::catalogue_price)}) {
        if (!says(field))
            continue;
        if (lacks_rate(currency)) {
            wrong = {refusal::currency_without_rate, field.id, "Valuta: " + currency};
            return false;
        }
        using Price = stored::As<rules::LireEuro>;
        const rules::LireEuro price = Price::read(field.in(ConstBytes(record)));
        Price::write(field.in(std::span(record)), price_at_rates(price, exchange_rates(currency), exactly));
    }
    return true;
}

// An article has three suppliers, and the list's columns are those of the first. False: it has no free place.
bool ListLine::finds_place_of_supplier(const Found<DBMG::Stored>& known)
{
    if (!list.is_of_supplier && !names_other_supplier(known))
        return true;
    RecordRef<DBMG::Stored> article {std::span(record)};
    auto listed = article[DBMG::supplier.front()];
    const std::string named = utf8_to_capitals(listed[DBMG::Supplier::party]);
    const std::string& code = named.empty() ? list.supplier.code : named;
    std::optional<std::size_t> place = rules::place_of_supplier(known, code);
    for (std::size_t free = 0; !place && free < DBMG::supplier.size(); ++free)
        if (known[DBMG::supplier[free]].blank(DBMG::Supplier::party))
            place = free;
    if (!place) {
        wrong = {refusal::article_has_three_suppliers, DBMG::MGCD.id, "Fornitore: " + code};
        return false;
    }
    if (!code.empty()) {
        listed.set(DBMG::Supplier::party, code);
        add(of_supplier(DBMG::Supplier::party));
    }
    const std::string usual = known[DBMG::supplier[*place]][DBMG::Supplier::party];
    if (list.is_of_supplier && !takes_prices_of_currency(code.empty() ? usual : code))
        return false;
    if (*place != rules::supplier_in_use(known))
        take_price_from_catalogue(known[DBMG::supplier[*place]]);
    if (*place == 0)
        return true;
    const std::size_t begin = DBMG::supplier.front().offset;
    const std::size_t end = begin + DBMG::supplier.front().length;
    std::ranges::swap_ranges(listed.bytes(), article[DBMG::supplier[*place]].bytes());
    for (std::vector<Field>* const fields : {&given, &empty})
        for (Field& field : *fields)
            if (field.offset >= begin && field.offset < end)
                field = *list.field_at(field.offset + DBMG::supplier[*place].offset - begin);
    return true;
}

// ---- Sale prices

void ListLine::take_vat_off_price(RecordView<DBMG::Stored> article)
{
    RecordRef<DBLP::Stored> listed {std::span(record)};
    rules::Dec rate;
    PercIva(article[DBMG::vat_code], rate);
    listed.set(DBLP::price, rules::price_without_vat(listed[DBLP::price], rate));
}

// A shop's list may have its prices with VAT alone, which the card only works out. One that is as it left
// stays: else the price without it would be worked out anew.
void ListLine::find_price_without_vat(const Found<DBMG::Stored>& known)
{
    RecordRef<DBMG::Stored> article {std::span(record)};
    if (const std::vector<std::byte> left = as_it_left(record);
        !left.empty() && is_same(DBMG::price_with_vat, record, left))
        leave_out(DBMG::price_with_vat);
    if (says(DBMG::sale_price) && !says(DBMG::price_with_vat)) {  // it follows from the other
        leave_out(DBMG::price_with_vat);
        std::erase_if(empty, [](const Field& field) { return field.id == DBMG::price_with_vat.id; });
    }
    const bool has_price = has(DBMG::sale_price) && (says(DBMG::sale_price) || !says(DBMG::price_with_vat));
    if (!has(DBMG::price_with_vat) || has_price)
        return;
    const bool is_stated = says(DBMG::price_with_vat);
    leave_out(DBMG::price_with_vat);
    leave_out(DBMG::sale_price);
    const bool has_same_price = is_same(DBMG::price_with_vat, article.bytes(), known.bytes());
    if (has_same_price && (!known || !is_stated))
        return;
    const bool says_code = has(DBMG::vat_code) && (known || !article.blank(DBMG::vat_code));
    const bool stays = has_same_price && (!says_code || article[DBMG::vat_code] == known[DBMG::vat_code]);
    if (stays) {
        article.set(DBMG::sale_price, known[DBMG::sale_price]);
    } else {
        rules::Dec rate;
        PercIva(says_code ? article[DBMG::vat_code]
                : known   ? known[DBMG::vat_code]
                          : fixed_codes()[TBXF::article_vat_code],
            rate);
        // A crate's price, too, is the one that the list says.
        const rules::Units units = units_of(known);
        const rules::UnitTerms listed
            = terms_in_unit({article[DBMG::price_with_vat]}, units.first, unit, units);
        article.set(DBMG::sale_price,
            terms_in_unit({rules::price_without_vat(listed.price, rate)}, unit, units.first, units).price);
    }
    add(DBMG::sale_price);
    if (!is_stated)
        empty.push_back(DBMG::sale_price);
}

// The sale price follows what the supplier in use asks, as it does where a person types that, unless the list
// states it.
void ListLine::find_price_by_markup(const Found<DBMG::Stored>& known)
{
    if (std::ranges::none_of(given, is_of_supplier))
        return;
    const std::vector<std::byte> left = as_it_left(record);
    const ConstBytes before = left.empty() ? known.bytes() : ConstBytes(left);
    const auto is_changed = [&](const Field& field) { return !is_same(field, record, before); };
    // Where its cell is empty a person may leave the price as it is.
    const auto may_stay = [&](const Field& field) {
        return wish.by == ImportedBy::person && is_price(field) && is_among(empty, field);
    };
    Record<DBMG::Stored> now = known;
    for (const Field& field : given)
        if (is_changed(field) && !may_stay(field))
            field.copy(record, now.bytes());
    if (now[DBMG::markup] != known[DBMG::markup] && !now.blank(DBMG::markup))  // which wants its price
        now.set(DBMG::sale_price, {});
    const std::size_t in_use = rules::supplier_in_use(now);
    const Field& purchase_price = of_supplier(DBMG::Supplier::price, in_use);
    const Field& discount = of_supplier(DBMG::Supplier::discount, in_use);
    const bool has_new_price = says(purchase_price) && is_changed(purchase_price);
    if (!has_new_price && !(says(discount) && is_changed(discount)))
        return;
    // Beside a new discount, a list that left from here still has the price of the former one.
    const bool keeps_price = has_new_price || (left.empty() && says(purchase_price));
    const auto first = keeps_price ? rules::PricesFrom::sale : rules::PricesFrom::purchase;
    if (!calc_all_prices_file(now, known, first).ok())
        return;
    const auto take_price = [&](const Field& price) {
        price.copy(now.bytes(), record);
        add(price);
    };
    if (!may_stay(purchase_price) || !is_same(purchase_price, now.bytes(), known.bytes()))
        take_price(purchase_price);
    // A stored price can be emptied; one that nobody has typed yet can't.
    const bool has_price = known.blank(DBMG::sale_price) ? says(DBMG::sale_price) : has(DBMG::sale_price);
    if (!has_price && !now.blank(DBMG::markup) && !is_zero(purchase_price.in(now.bytes())))
        take_price(DBMG::sale_price);
}

}
