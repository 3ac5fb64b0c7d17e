// Records and cards as they lie in the archive. The program reads them through database/records.h, postings
// through database/postings/books.h.
#pragma once

#include "rules/record.h"

#include <vector>

// A record that knows where it lies, so that it can be written back.
template <class Of> struct Filed : Record<Of> {
    std::int32_t id = 0;         // of a card: its number
    std::int32_t warehouse = 0;  // whose stock an article shows; 0 = the session's
};

namespace database {

// A card of any archive, cut into records of their stored lengths.
struct CardImage {
    std::vector<std::byte> head;
    std::vector<std::vector<std::byte>> rows;
};

}

// A card with all its rows: WholeCard<DBPA::Stored, DBRP::Stored>. The database numbers the rows.
template <class Head, class Row> struct WholeCard {
    Record<Head> head;
    std::vector<Record<Row>> rows;

    WholeCard() = default;
    explicit WholeCard(const database::CardImage& image)
        : head(image.head)
    {
        rows.reserve(image.rows.size());
        for (const auto& row : image.rows)
            rows.emplace_back(row);
    }

    std::int32_t number() const { return head[any_card::number]; }  // 0 until it is written

    database::CardImage image() const
    {
        database::CardImage image {{head.bytes().begin(), head.bytes().end()}, {}};
        image.rows.reserve(rows.size());
        for (const auto& row : rows)
            image.rows.emplace_back(row.bytes().begin(), row.bytes().end());
        return image;
    }
};
