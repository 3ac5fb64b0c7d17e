// The preset company with a second warehouse, and short ways to its articles, movements and orders.
#pragma once

#include "database/postings/orders.h"
#include "database/records.h"
#include "norvo/cards/rows.h"
#include "norvo/session/company_records.h"
#include "norvo/session/status.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/TBMA.h"
#include "tests/database/put_card.h"
#include "tests/norvo/card_fixture.h"

namespace rules {

// GoogleTest finds this by the namespace of its argument, so it must stay in the one of Dec;
// failures then show the number as text.
inline void PrintTo(const Dec& value, std::ostream* out)
{
    *out << value.text();
}

}

namespace norvo {

using database::StockMovement;
using rules::Dec;

// Takes an amount in euro and gives it in both currencies, as price and value fields are set with
// such a pair.
inline rules::LireEuro euro(const Dec& amount)
{
    return rules::in_both(amount, rules::Currency::euro);
}

// Counts from a fixed day instead of today, so that results don't depend on when the tests run. It
// isn't a day of the month: negative numbers and those over 31 are allowed.
inline DayNumber day(int n)
{
    constexpr DayNumber some_day = 40000;
    return static_cast<DayNumber>(some_day + n);
}

// The members are in the order in which tests list them in braces. The row of an order counts from
// 1, while the rows of a card in memory count from 0.
struct Line {
    std::string article;
    Dec quantity;
    Dec value = {};
    rules::OrderReference order = {};
    int order_row = 0;
};

// Typed into as a person does: each answers what the field says.
class TypedSheet : public Sheet {
public:
    using Sheet::Sheet;

    template <class Field> auto operator[](const Field& field) { return fields()[field]; }
    using Sheet::enter;
    template <class Of, class Value>
    std::int32_t enter(int row, const TypedField<Of, Value>& field, stored::Given<Value> value)
    {
        Rows& rows = fields().rows();
        // The row has to be the current one before its field is set, as it would be for a person
        // typing.
        rows.go_to(rows[row]);
        rows[row].set(field, value);
        return rows[row].typed(field);
    }

    // Warnings are passed over.
    Result save()
    {
        // A refusal that remains after the check is returned, and nothing is saved.
        const std::int32_t refusal = card.check([](std::int32_t) { return true; });
        return refusal ? Result(refusal) : card.save();
    }
};

// Makes warehouse 01 the current one and adds warehouse 02 and the transfer causal TRAS, which
// tests need for moving goods. The helpers are static and work on the stored records, so each call
// sees what was last written.
class Stockroom : public Cards {
protected:
    Stockroom()
        : Cards("preset")
    {
        // EXPECT is used here because ASSERT returns from its function, which a constructor
        // doesn't allow.
        EXPECT_GE(read_status(), 0);
        zrt_udp.warehouse = get_magaref_from_code("01");
        EXPECT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);

        EXPECT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "02"), 0), 0);
        Record<TBCM::Stored> transfer;
        transfer.set(TBCM::CMCD, "TRAS").set(TBCM::CMTP, rules::MovementType::between_warehouses);
        EXPECT_GT(store_record(transfer, 0), 0);
    }
    // Puts empty settings back, so that those set by one test don't reach the next.
    ~Stockroom() override { xx_do_local_set({}); }

    // Not stored yet, so a test can set more fields before add(). The code also serves as
    // description.
    static Record<DBMG::Stored> new_article(std::string_view code)
    {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, code).set(DBMG::kind, DBMG::normal);
        article.set(DBMG::unit, "PZ").set(DBMG::vat_code, "22").set(DBMG::kept_in_stock, true);
        return article;
    }
    static void add(Record<DBMG::Stored> article) { ASSERT_GT(add_card(article), 0); }

    // The warehouse decides whose stock the record comes with; without one it is that of 01.
    static Record<DBMG::Stored> article(std::string_view code, std::string_view warehouse = "01")
    {
        return find_record(DBMG::by_code(code), get_magaref_from_code(warehouse));
    }
    static rules::Stock stock(std::string_view code, std::string_view warehouse = "01")
    {
        return rules::Stock(article(code, warehouse)[rules::live_stock(rules::StockYear::current)].bytes());
    }

    // Not yet written; from and to the first deposit of the first warehouse.
    static StockMovement movement(std::string_view causal, int on, const std::vector<Line>& lines)
    {
        StockMovement made;
        made.head.set(DBMV::causal, causal).set(DBMV::date, day(on));
        // With both places the same, the causal alone decides whether goods come in or go out.
        for (const auto& place :
            {DBMV::from_warehouse, DBMV::to_warehouse, DBMV::from_deposit, DBMV::to_deposit})
            made.head.set(place, "01");
        for (const Line& line : lines) {
            auto& row = made.rows.emplace_back();
            row.set(DBRM::article, line.article).set(DBRM::unit, "PZ");
            // Both quantities are equal here. Tests with boxes set the fiscal one afterwards.
            row.set(DBRM::quantity, rules::RowQuantity(line.quantity))
                .set(DBRM::fiscal_quantity, line.quantity);
            row.set(DBRM::unit_value, euro(line.value)).set(DBRM::fiscal_value, euro(line.value));
            row.set(DBRM::order, line.order.to_store()).set(DBRM::order_row, line.order_row);
        }
        return made;
    }

    template <class Orders> static auto order(const std::vector<Line>& lines)
    {
        WholeCard<typename Orders::Head, typename Orders::Row> made;
        made.head.set(Orders::confirmed);
        for (const Line& line : lines)
            made.rows.emplace_back()
                .set(Orders::article, line.article)
                .set(Orders::ordered, rules::RowQuantity(line.quantity));
        return made;
    }

    // Returns the card after it was put, so that its number can be used in other movements.
    template <class Card> static Card written(Card card)
    {
        EXPECT_GT(put_card(card), 0);
        return card;
    }
    // Reads the card again by its number, to see what other cards have changed in it since.
    template <class Card> static Card as_stored(Card card)
    {
        EXPECT_GE(read_card(card.number(), card), 0);
        return card;
    }
};

}
