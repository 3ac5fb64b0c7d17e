// A firm with goods on its shelves in March 2026, and short ways to its documents.
#pragma once

#include "database/records.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/stock.h"
#include "tests/database/put_card.h"
#include "tests/norvo/card_fixture.h"

namespace rules {

// GoogleTest finds this through argument-dependent lookup, which is why it stands in the namespace
// of Dec; a failed expectation then shows the number as text and not as raw bytes.
inline void PrintTo(const Dec& value, std::ostream* out)
{
    *out << value.text();
}

}

// The text is read as typed input is, so a fraction takes a comma: "1,25"_d is one and a quarter.
inline rules::Dec operator""_d(const char* text, std::size_t length)
{
    return rules::Dec::typed({text, length});
}

namespace norvo {

using rules::Dec;

inline constexpr std::string_view bar = "C00001";  // pays by two bank receipts
inline constexpr std::string_view hotel = "C00002";
inline constexpr std::string_view town = "C00003";

inline DayNumber march(int day)
{
    return static_cast<DayNumber>(day_number(2026, 3, day));
}

inline rules::LireEuro euro(const Dec& amount)
{
    return rules::in_both(amount, rules::Currency::euro);
}

struct Sold {
    std::string article;
    Dec quantity;
    // When empty, draft leaves alone whatever discount the row has after scrivo_riga.
    std::string discount = {};
};

class Sales : public Cards {
protected:
    explicit Sales(const std::string& seed = "counter")
        : Cards(seed)
    {
        zrt_udp.warehouse = get_magaref_from_code("01");
        EXPECT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);
    }
    ~Sales() override { xx_do_local_set({}); }

    // Copies the records out of the scan, so that a test can count them, take the last in key
    // order, or change the archive while it walks the list.
    template <class Of> static std::vector<Record<Of>> all(const KeyValue<Of>& key)
    {
        std::vector<Record<Of>> records;
        for (const auto& record : scan(key))
            records.push_back(record);
        return records;
    }

    // Not yet written.
    static Document draft(
        std::string_view type, int day, std::string_view customer, const std::vector<Sold>& goods)
    {
        Document document = new_document(type, march(day));
        DocumentTrade trade(document);
        document.head.set(DBDF::party, customer);
        EXPECT_EQ(take_party(trade), 0);
        for (const Sold& sold : goods) {
            const TradeRow row = trade.insert_row(trade.row_count());
            // The article fills the row first; quantity and discount are set after it so that they
            // have the last word. The article must exist, since the result is dereferenced
            // unchecked.
            scrivo_riga(trade, row, *trade.article(sold.article));
            row.set(&OfRow::quantity, rules::RowQuantity(sold.quantity));
            if (!sold.discount.empty())
                row.set(&OfRow::discount, sold.discount);
            scrivo_rigastato(trade, row);
        }
        EXPECT_EQ(total_document(document), 0);
        return document;
    }
    // Appends a row that has no article behind it, so price, VAT code and account come from the
    // caller. It doesn't total the document: saved does that.
    static void add_in_words(Document& document, std::string_view words, const Dec& quantity,
        const Dec& price, std::string_view vat_code, std::string_view account = "")
    {
        DocumentTrade trade(document);
        const TradeRow row = trade.insert_row(trade.row_count());
        make_description(row, words);
        row.set(&OfRow::quantity, rules::RowQuantity(quantity));
        row.set(&OfRow::price, euro(price));
        row.set(&OfRow::vat_code, vat_code);
        row.set(&OfRow::account, account);
        scrivo_rigastato(trade, row);
    }
    // Uses the first advance slot, so a second call on the same document replaces the first. The
    // advance must already be saved, because it is referred to by number.
    static void deduct(Document& document, const Document& advance, const Dec& taxable)
    {
        document.head[DBDF::advance[0]]
            .set(DBDF::Advance::document, advance.number())
            .set(DBDF::Advance::taxable, euro(taxable))
            .set(DBDF::Advance::vat_code, advance.head[DBDF::first_vat_code]);
    }
    // Totals again because tests change rows and head after draft. The caller's own variable keeps
    // the unsaved state; only the returned document is the stored one.
    static Document saved(Document document)
    {
        EXPECT_EQ(total_document(document), 0);
        EXPECT_GT(put_card(document), 0);
        return document;
    }
    // Works on the stored document, so it must have been saved before. The callback runs meanwhile
    // and then answers true, which lets a test slip in a change halfway. The document is read
    // again even when the confirmation is refused.
    static Result confirm(
        Document& document, const std::function<void()>& meanwhile = [] {})
    {
        const Result result
            = confirm_document(document.number(), {{}, [&](const Document&) { return meanwhile(), true; }});
        EXPECT_GE(read_card(document.number(), document), 0);
        return result;
    }
    static Document confirmed(Document document)
    {
        document = saved(document);
        EXPECT_EQ(confirm(document), newly_confirmed);
        return document;
    }
    static std::vector<DeferredInvoice> invoiced(
        const std::vector<Document>& notes, DayNumber date = march(31))
    {
        std::vector<DeferredInvoice> invoices;
        // The lock is taken before the next number is read and held until the last invoice is
        // issued, so that the numbers handed out stay valid. An empty list of notes gives no
        // invoices.
        TypeLock numbers;
        EXPECT_GE(numbers.take("FT"), 0);
        EXPECT_EQ(
            group_notes(notes, find_record(TBTD::by_code("FT")), numbers.next_number(), date, invoices), 0);
        for (DeferredInvoice& made : invoices)
            EXPECT_EQ(issue_deferred_invoice(made, numbers), 0);
        return invoices;
    }

    static Dec on_hand(std::string_view article) { return stock_in(find_record(DBMG::by_code(article)), {}); }
};

}
