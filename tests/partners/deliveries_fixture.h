// A firm whose goods a distributor, or the operator of its warehouse, delivers. Its grinders come in boxes of
// twelve, and its machines have serial numbers.
#pragma once

#include "norvo/orders/order_verification.h"
#include "norvo/partners/deliveries/delivery_note.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBLO.h"
#include "tests/database/failing_write.h"
#include "tests/partners/damaged_files.h"
#include "tests/partners/partner_orders.h"
#include "tests/prints/printed.h"

namespace norvo {

class Deliveries : protected FailingWrite, public PartnerOrders {
protected:
    Deliveries()
    {
        // T-ALT is the distributor's name for the cup; his files carry such codes, so what is
        // matched is this field and not the card's own code.
        change(DBMG::by_code("TAZ"),
            [](auto& card) { card.set(DBMG::unit, "PZ").set(DBMG::alternative_code, "T-ALT"); });
        change(DBMG::by_code("MAC"), [](auto& card) {
            card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12).set(DBMG::alternative_code, "M-ALT");
        });
        change(DBMG::by_code("ZUC"),
            [](auto& card) { card.set(DBMG::has_lots, true).set(DBMG::alternative_code, "Z-ALT"); });
    }

    // Binary mode keeps line ends and end marks such as \x1A as the test wrote them. The stream is
    // a temporary and closes with its statement, so the content is on disk before the path is
    // returned.
    std::string file(const std::string& name, const std::string& content) const
    {
        std::ofstream(scratch / name.c_str(), std::ios::binary) << content;
        return scratch / name.c_str();
    }
    // Stores the notes of a file as its import does, and leaves the journal behind.
    DeliveriesTaken store(const DeliveryFile& file, const DeliveryCustoms& customs)
    {
        // A fresh journal for each import, so that says and told speak of the latest one alone.
        journal = PartnerJournal("");
        return store_notes(file.notes, customs, id("QVLK"), journal);
    }
    bool says(std::string_view text) const
    {
        // Searches line by line: a text that runs over a line end is not found.
        return std::ranges::any_of(
            journal.lines(), [&](const std::string& line) { return line.find(text) != line.npos; });
    }
    std::string told() const
    {
        std::string all;
        for (const std::string& line : journal.lines())
            all += line + "\n";
        return all;
    }
    static std::vector<Document> documents()
    {
        std::vector<Document> found;
        // Goes by internal number, which is why tests take back() for the newest document.
        for (const auto& head : scan(DBDF::by_internal_number()))
            EXPECT_GE(read_card(head.id, found.emplace_back()), 0);
        return found;
    }
    static void expect_books_add_up()
    {
        // Anything but 0 fails, negative or positive, yet the test goes on to the other checks.
        EXPECT_EQ(verifica_ordini({}), 0);
        EXPECT_EQ(verifica_giacenze({}), 0);
        EXPECT_EQ(verifica_lotti({}), 0);
    }

    Printed printed;
    PartnerJournal journal {""};
};

}
