/*
 * Fills the form of one article's inventory card from its stored record and writes the yearly
 * figures back into it. No year is read from the slots: show_years lays them out in order,
 * counting up from the book's first year, and to_card finds each slot again by its row's number.
 * The writing step also stores the range of years itself.
 */
#include "norvo/warehouse/inventory_card.h"

#include "common/errors.h"
#include "common/inventory.h"
#include "database/client.h"
#include "norvo/cards/card.h"
#include "norvo/cards/rows.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "records/DBMG.h"

namespace norvo {

using namespace DBIN;

namespace {

class InventoryCard final : public CardLogic {
    void rules(Rules& r) override
    {
        r.required(article, refusal::code_missing).unique(article, refusal::code_taken);
        r.lookup(article, DBMG::code, {{DBMG::description, description}, {DBMG::category, category}});
    }

    void new_card(bool copy) override
    {
        // A copy keeps the rows it has; a new card starts from a blank record, so that its table
        // has a row for each slot.
        if (!copy)
            show_years(Record<Stored>());
    }
    void to_form(bool) override { show_years(Record<Stored>(card->bytes())); }

    void to_card() override
    {
        RecordRef<Stored> stored(card->bytes());
        for (const Row& row : rows_of(FM02::year)) {
            // Rows count from 1 and slots from 0: row 1 belongs to years.at(0).
            auto year = stored[years.at(row.number() - 1)];
            const auto keep = [&](const auto& field, const auto& column) {
                // Equal values are skipped, so a figure that nobody changed isn't set again.
                if (year[field] != row[column])
                    year.set(field, row[column]);
            };
            keep(Year::loaded, FM02::loaded);
            keep(Year::unloaded, FM02::unloaded);
            keep(Year::left, FM02::left);
            keep(Year::average_cost, FM02::average_cost);
            keep(Year::last_cost, FM02::last_cost);
        }
    }

    // From now on the years of a book that was never used no longer follow the open ones.
    Result writing() override
    {
        const Result noted = store_inventory_years(inventory_years());
        // This one failure passes as success; any other result is handed on as it is.
        const bool has_no_status = noted == database::code::key_not_found;
        return has_no_status ? Result(0) : noted;
    }

    Heading heading() override { return {text(description), text(article)}; }

    void show_years(RecordView<Stored> stored)
    {
        Rows& table = rows_of(FM02::year);
        table.clear();
        // With 2020 as the first year, the third slot is shown as 2022.
        int number = inventory_years().first;
        for (const auto& slot : years) {
            Row& row = table.add();
            row.set(FM02::year, number++);
            row.set(FM02::loaded, stored[slot][Year::loaded]);
            row.set(FM02::unloaded, stored[slot][Year::unloaded]);
            row.set(FM02::left, stored[slot][Year::left]);
            row.set(FM02::average_cost, stored[slot][Year::average_cost]);
            row.set(FM02::last_cost, stored[slot][Year::last_cost]);
        }
        table.lock(refusal::inventory_years_fixed);
    }
};

}

std::unique_ptr<CardLogic> new_inventory_card()
{
    return std::make_unique<InventoryCard>();
}

}
