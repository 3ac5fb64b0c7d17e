/*
 * Checks how many pieces of an invoice can still be credited, by making credit notes that name one
 * or two invoices in words and then asking for what is left of the first row.
 */
#include "norvo/sales/credited_goods.h"

#include "norvo/sales/document_print.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {

class CreditedGoods : public Sales {
protected:
    static Document invoice(int day, int pieces)
    {
        return confirmed(draft("FT", day, hotel, {{"TAZ", pieces}}));
    }
    static Document note(int pieces, const Document& invoice, const Document& other = {})
    {
        Document note = draft("NC", 20, hotel, {{"TAZ", pieces}});
        const auto name
            = [](DocumentHead sale) { return invoice_in_words(reference_of(sale), sale[DBDF::date]); };
        note.head.set(DBDF::contact, name(invoice.head)).set(DBDF::more_reference, name(other.head));
        return note;
    }
    static Dec left(const Document& invoice) { return pieces_to_credit(invoice).at(0); }
};

TEST_F(CreditedGoods, come_off_one_of_the_invoices_that_their_note_names)
{
    const Document first = invoice(2, 4), second = invoice(3, 3);
    // Three of the four pieces come off the invoice named first and the fourth off the other. A
    // saved draft is enough for this. Later the first has two pieces left and the second none, so
    // three are reported as too many at row 1.
    saved(note(4, second, first));
    EXPECT_EQ(left(first), 3);
    EXPECT_EQ(left(second), 0);
    saved(note(1, first));
    EXPECT_EQ(left(first), 2);
    EXPECT_EQ(credited_beyond(note(2, first, second)).row, 0);
    EXPECT_EQ(credited_beyond(note(3, first, second)).row, 1);
}

TEST_F(CreditedGoods, cost_what_was_paid_whatever_surcharge_their_article_has_by_now)
{
    const Document sale = invoice(2, 4);
    // The surcharge changes after the sale.
    change(DBMG::by_code("TAZ"), DBMG::surcharge, 10);
    EXPECT_EQ(note(4, sale).head[DBDF::total].euro, sale.head[DBDF::total].euro);
}

}
