// The inventory book takes each article's quantities and costs of its open year, over all warehouses.
#pragma once

#include "norvo/prints/panel.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "panels/UTIN.h"
#include "rules/inventory_years.h"

namespace norvo {

// As the company has them now. A book that was never used begins with the earliest year that is open.
rules::InventoryYears inventory_years();
Result store_inventory_years(const rules::InventoryYears& years);
bool inventory_is_closed();  // that of the year in view
// Those whose stock or average cost isn't what the book has of its open year.
Result find_articles_unlike_book(SomeCodes& unlike);
Result find_unpriced_loads_of_open_year(std::vector<std::string>& loads);

class InventoryBookPanel final : public Panel<UTIN::Options> {
public:
    Result run(const Options& wanted) override;  // it records only after a whole print, and then all

private:
    Refusal check() override;
};

}
