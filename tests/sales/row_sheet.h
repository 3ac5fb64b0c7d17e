// A new card, whose rows are typed without a window.
#pragma once

#include "norvo/cards/rows.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {

class RowSheet : public Sheet {
public:
    // The new card is started here, so rows can be added at once. The code must belong to a known
    // archive.
    explicit RowSheet(Code archive, int type = 0)
        : Sheet(*getnamedarchinfo(archive))
    {
        card.start_new(type);
    }

    template <class Field, class Value> Row& add(const Field& field, const Value& value)
    {
        Row& row = fields().rows().add();
        EXPECT_EQ(enter(row, field, value), 0);
        return row;
    }
    // Returns the number of the saved card, which is above 0 where the save succeeded.
    std::int32_t save()
    {
        EXPECT_EQ(card.check(), 0);
        const Result saved = card.save();
        EXPECT_GT(saved, 0);
        return saved;
    }
};

}
