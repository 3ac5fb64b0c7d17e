#include "norvo/sales/batch_print.h"
#include "tests/exchange/two_sides.h"
#include "tests/prints/printed.h"

namespace norvo {
namespace {

// Both deliver, and each makes the month's invoices.
class InvoicingBranches : public BothSides {
protected:
    static void deliver(std::string_view customer, const Sold& sold)
    {
        Document note = draft("DT", 11, customer, {sold});
        note.head.set(DBDF::to_invoice, true);
        confirmed(note);
    }

    // What he is told at the end. Those of this type alone; empty: of any.
    std::string invoice(const std::string& side, const std::string& note_type = {})
    {
        std::string told;
        at(side, [&] {
            Printed printed;
            printed.desk.agrees = [](std::string_view) { return true; };
            BatchPrintPanel panel;
            panel.prepare();
            panel.options.date = march(31);
            panel.options.note_type = note_type;
            EXPECT_EQ(panel.run(panel.options), 0) << testing::PrintToString(printed.desk.said);
            told = printed.desk.said.empty() ? "" : printed.desk.said.back();
        });
        return told;
    }

    // The invoices of a customer, as this side has them.
    std::vector<std::string> invoices(const std::string& side, std::string_view customer)
    {
        std::vector<std::string> found;
        at(side, [&] {
            for (const auto& head : all(DBDF::by_party(customer)))
                if (kind_of(head) == rules::DocumentKind::invoice)
                    found.push_back(reference_of(head));
            std::ranges::sort(found);
        });
        return found;
    }
};

}

TEST_F(InvoicingBranches, charge_each_customer_once)
{
    at("sede1", [] { deliver(bar, {"ZUC", 1}); });
    at("sede2", [] { deliver(hotel, {"ZUC", 2}); });
    exchange();
    EXPECT_NE(invoice("sede1").find("Documenti di trasporto fatturati: 1."), std::string::npos);
    EXPECT_NE(invoice("sede2").find("Documenti di trasporto fatturati: 1."), std::string::npos);
    exchange();
    for (const std::string side : sides) {
        EXPECT_EQ(invoices(side, bar), std::vector<std::string> {"1"}) << side;
        EXPECT_EQ(invoices(side, hotel), std::vector<std::string> {"1/B"}) << side;
        EXPECT_EQ(invoice(side), "Non c'è nessun documento di trasporto da fatturare tra quelli scelti.");
    }
}

// One of them may do it for both.
TEST_F(InvoicingBranches, leave_notes_to_who_asks_for_their_type)
{
    at("sede1", [] { deliver(bar, {"ZUC", 1}); });
    exchange();
    EXPECT_NE(invoice("sede2").find("scegli il loro tipo in «Tipo di DdT»"), std::string::npos);
    EXPECT_EQ(invoices("sede2", bar), std::vector<std::string>());
    invoice("sede2", "DT");
    exchange();
    EXPECT_EQ(invoices("sede1", bar), std::vector<std::string> {"1/B"});
    invoice("sede1");
    EXPECT_EQ(invoices("sede1", bar), std::vector<std::string> {"1/B"});
}

}
