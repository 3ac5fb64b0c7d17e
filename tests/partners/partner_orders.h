// Orders of a firm whose partners' programs read them.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "tests/exchange/full_disk.h"
#include "tests/orders/orders_fixture.h"
#include "tests/partners/own_folder.h"

#include <fstream>

namespace norvo {

// The body of this constructor runs before that of a derived fixture, so the company file and
// archive name are already set when a test's first order is made.
class PartnerOrders : public Orders {
protected:
    PartnerOrders()
    {
        zrt_udp.company_file = scratch / "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
    }
    static void agree(const std::string& values) { std::ofstream(firm_settings_file()) << values; }

    // The row goes in before the given place and moves the rows from there on up by one: put in at
    // 0, it makes the first article row 2. The place must not lie beyond the end of the rows.
    template <class Side> static void describe(OrderOf<Side>& order, std::size_t place, std::string_view text)
    {
        Record<typename Side::Row> row;
        TradeRow(Side::fields.row, row.bytes()).set(&OfRow::description, text);
        row.set(Side::article, "#");
        order.rows.insert(order.rows.begin() + static_cast<std::ptrdiff_t>(place), row);
    }
    std::string out(const std::string& name) const
    {
        return contents_of(scratch.folder / "Prova_Out" / name);
    }

    // Built before a derived constructor's body runs, so the folder variables already point into
    // scratch when agree() is called there.
    const OwnProgramFolder own_folder {scratch.folder};
    SentFile sent;
};

}
