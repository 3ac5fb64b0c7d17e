/*
 * Moves an article's suppliers between its record, its card and a window. write_actualforn copies
 * them into `suppliers` and shows the current one; the card's fields then stand for that entry
 * until keep_current copies them back, as read_actualforn and open_actf do before they use the
 * array. When a supplier is typed on the card, choose switches to him if he has another place in
 * the array; otherwise the discount of his class may replace the one on the card. The window edits
 * copies in its rows and writes them to the same array when it is stored.
 */
#include "norvo/warehouse/article_suppliers.h"

#include "common/cards.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/warehouse/article_pricing.h"
#include "panels/ACTF.h"
#include "records/DBCF.h"
#include "records/TBSC.h"
#include "rules/article_prices.h"
#include "rules/stock.h"

namespace norvo {

using namespace DBMG::BUYS;
namespace Supplier = DBMG::Supplier;

// The discount of the supplier's class; nothing when he has none.
static std::optional<std::string> usual_discount(std::string_view supplier)
{
    // Both the supplier and his class must be found. A class whose discount is empty still gives
    // an answer, an empty string, which isn't the same as nothing.
    const auto party = find_record(DBCF::by_code(supplier));
    const auto entry = find_record(TBSC::by_code(party[DBCF::discount_code]));
    return party && entry ? std::optional(entry[TBSC::SCSC]) : std::nullopt;
}

// `given` is what was handed out last, `before` what stood there until a class replaced it. With
// 10 on the card, a supplier whose class says 20 makes it 20; if the next one has no class, the 20
// is recognised as given and 10 comes back. A discount changed by hand in between no longer equals
// `given` and becomes the new `before`.
std::optional<std::string> DiscountOfClass::follow(const std::string& now, std::string_view supplier)
{
    const bool is_of_former = now == given && given != before;
    if (!is_of_former)
        before = now;
    const auto usual = usual_discount(supplier);
    given = usual.value_or(before);
    return usual || is_of_former ? std::optional(given) : std::nullopt;
}

// ---- The window

namespace {

namespace Column = ACTF::FM02;

// Never blank: all three rows count.
void show_name(Row& row)
{
    const std::string name = find_record(DBCF::by_code(row[Column::party]))[DBCF::CFDE];
    row.set(Column::name, name.empty() ? "Nessuno" : name);
}

// Keeps references to the caller's array and card, so both must outlive it. Its rows are copies,
// and store is what writes them back: leaving the window without storing changes neither.
class SuppliersWindow final : public RowsDialog {
public:
    SuppliersWindow(Suppliers& suppliers, CardLogic& card)
        : suppliers(suppliers)
        , card(card)
    {
    }

private:
    void row_rules(RowRules& r) override;
    void load() override;
    std::int32_t check(Code field) override;
    bool store() override;
    void actfSetMgp_acq(Row& row);

    Suppliers& suppliers;
    CardLogic& card;
};

void SuppliersWindow::actfSetMgp_acq(Row& row)
{
    // Without a catalogue price there is nothing to take the discount from, and the price in the
    // row stays.
    if (!blank(ACTF::FM01::MGLI))
        row.set(Column::price, rules::discounted_price((*this)[ACTF::FM01::MGLI], row[Column::discount]));
}

void SuppliersWindow::row_rules(RowRules& r)
{
    r.changed(Column::party, [this](Row& row) {
        show_name(row);
        const std::string discount = row[Column::discount];
        // Each row remembers its own class discount, so a slip in one row is undone without
        // touching the others. The price comes last because it is worked out from the new
        // discount.
        const auto of_class = row.extra<DiscountOfClass>().follow(discount, row[Column::party]);
        row.set(Column::discount, of_class.value_or(discount));
        return actfSetMgp_acq(row), 0;
    });
    r.discount(Column::discount).changed(Column::discount, [this](Row& row) {
        return actfSetMgp_acq(row), 0;
    });
}

void SuppliersWindow::load()
{
    set(ACTF::FM01::MGLI, card[DBMG::catalogue_price]);
    set(ACTF::FM01::current, suppliers.current + 1);
    for (const auto& supplier : suppliers.all) {
        Row& row = rows().add();
        row.set(Column::party, supplier[Supplier::party]);
        row.set(Column::own_code, supplier[Supplier::own_code]);
        row.set(Column::discount, supplier[Supplier::discount]);
        row.set(Column::price, supplier[Supplier::price]);
        row.set(Column::terms_date, supplier[Supplier::terms_date]);
        show_name(row);
    }
    // store finds each supplier by the number of his row, so rows must not be added, removed or
    // moved.
    rows().lock(refusal::rows_are_fixed);
}

std::int32_t SuppliersWindow::check(Code field)
{
    // The window counts the current supplier from 1, the array from 0.
    if (field == ACTF::FM01::current.id)
        return number(field) >= 1 && number(field) <= rows().count() ? 0 : refusal::invalid_value;
    set(ACTF::FM01::MGLI, typed_catalogue_price((*this)[ACTF::FM01::MGLI], card[DBMG::vat_code]));
    // A new catalogue price changes the price in each row; a blank one leaves them as they are.
    for (Row& row : rows())
        actfSetMgp_acq(row);
    return 0;
}

bool SuppliersWindow::store()
{
    card.set(DBMG::catalogue_price, (*this)[ACTF::FM01::MGLI]);
    // Keeps the place within the array whatever the field holds: of three rows, 0 gives place 0
    // and 5 gives place 2.
    suppliers.current = std::clamp((*this)[ACTF::FM01::current], 1, rows().count()) - 1;
    for (const Row& row : rows()) {
        auto& supplier = suppliers.all.at(row.number() - 1);
        supplier.set(Supplier::party, row[Column::party]).set(Supplier::own_code, row[Column::own_code]);
        supplier.set(Supplier::discount, row[Column::discount]).set(Supplier::price, row[Column::price]);
        supplier.set(Supplier::terms_date, row[Column::terms_date]);
    }
    return true;
}

}

// ---- The card

void ArticleSuppliers::add_rules(Rules& r)
{
    r.changed(MGCF, [this](CardLogic&) {
        // Once choose has shown his own terms, the field that determines them is treated as typed:
        // the price if he has one, otherwise the discount. The two fields differ in type, hence
        // the FieldId.
        if (choose(card[MGCF]))
            return card.typed(card.blank(purchase_price) ? FieldId(MGSA) : FieldId(purchase_price));
        const auto discount = of_class.follow(card[MGSA], card[MGCF]);
        if (!discount)
            return 0;
        card.set(MGSA, *discount);
        return card.typed(MGSA);
    });
    r.changed(suppliers_code, [](CardLogic& card) {
        if (company_status()[SYST::supplier_code_option] == SYST::supplier_code_is_alternative)
            card.set(DBMG::alternative_code, card[suppliers_code]);
        return 0;
    });
    r.on({}, [](CardLogic& card) { check_for_opt_of_misnamed_field(card, id("MGS1"), MGSA); });
}

void ArticleSuppliers::show_current()
{
    // The remembered class discount belongs to the supplier shown before and must not be taken for
    // one given to this supplier.
    of_class = {};
    const auto& supplier = suppliers.all[suppliers.current];
    card.set(MGCF, supplier[Supplier::party]);
    card.set(suppliers_code, supplier[Supplier::own_code]);
    card.set(MGSA, supplier[Supplier::discount]);
    card.set(purchase_price, supplier[Supplier::price]);
    card.set(MGD1, supplier[Supplier::terms_date]);
}

void ArticleSuppliers::keep_current()
{
    // Has to run before `current` moves or the array is read; otherwise what was typed on the card
    // is missing there.
    auto& supplier = suppliers.all[suppliers.current];
    supplier.set(Supplier::party, card[MGCF]).set(Supplier::own_code, card[suppliers_code]);
    supplier.set(Supplier::discount, card[MGSA]).set(Supplier::price, card[purchase_price]);
    supplier.set(Supplier::terms_date, card[MGD1]);
}

// Who is one of the three has his own price and code already, and the one before him keeps his. Without a
// price, or a discount that gives it, he has had the terms of that one until now, and keeps them.
bool ArticleSuppliers::choose(const std::string& party)
{
    for (std::size_t place = 0; place < suppliers.all.size(); ++place)
        if (!party.empty() && place != suppliers.current && suppliers.all[place][Supplier::party] == party) {
            // The card isn't kept first: its MGCF holds the new supplier already, and keep_current
            // would write him into the former one's place as well.
            suppliers.current = place;
            const auto& his = suppliers.all[place];
            const bool has_discount = !his.blank(Supplier::discount) && !card.blank(DBMG::catalogue_price);
            // A blank price will do if a discount and a catalogue price can give one. Otherwise
            // false sends the rule on to the discount of his class. `current` has moved by then,
            // so the price and discount left on the card go into his entry at the next
            // keep_current.
            if (his.blank(Supplier::price) && !has_discount) {
                card.set(suppliers_code, his[Supplier::own_code]);
                return false;
            }
            show_current();
            return true;
        }
    return false;
}

void ArticleSuppliers::write_actualforn(RecordView<DBMG::Stored> article)
{
    for (std::size_t i = 0; i < suppliers.all.size(); ++i)
        suppliers.all[i].assign(article[DBMG::supplier[i]]);
    suppliers.current = rules::supplier_in_use(article);
    show_current();
    const std::int32_t trend = article[DBMG::price_trend];
    card.set(VARI, trend > 0 ? "In aumento" : trend < 0 ? "In calo" : "Stabile");
}

void ArticleSuppliers::read_actualforn(RecordRef<DBMG::Stored> article)
{
    keep_current();
    for (std::size_t i = 0; i < suppliers.all.size(); ++i)
        article[DBMG::supplier[i]].assign(suppliers.all[i]);
    // The record counts from 1. The field is written only where the record leads to another
    // supplier than the current one, so a valid 0 isn't turned into 1.
    if (rules::supplier_in_use(article) != suppliers.current)  // the first may stand there as 0
        article.set(DBMG::current_supplier, suppliers.current + 1);
}

// Shows the array again at the end, so what was typed on the card since the last keep_current is
// replaced.
void ArticleSuppliers::forget_codes()
{
    for (auto& supplier : suppliers.all)
        supplier.set(Supplier::own_code, "");
    show_current();
}

void ArticleSuppliers::open_actf()
{
    // The window loads from the array, so the card's fields have to be in it first.
    keep_current();
    if (!SuppliersWindow(suppliers, card).run(ACTF::window, "Fornitori dell'articolo"))
        return;
    show_current();
    card.changed = true;
    // Treats the purchase price as typed, so that what depends on it follows. A failure here is
    // told and doesn't undo the choice of suppliers.
    ignore(tell_failure(card.typed(purchase_price), "Il prezzo di vendita è rimasto com'era."), "it is told");
}

}
